#pragma once
// Attribute stores that are authored: the entries of configs, and data that has a file of its own.
#include "engine/content/asset.h"
#include "game/core/attributes/attributable.h"
#include "game/core/ids/uid.h"

namespace game {

class AttributableAsset : public Asset, public IAttributable {
    REFLECTED(AttributableAsset, Asset, IAttributable)
    static void Describe(Fields<AttributableAsset>& fields);

public:
    // The name by which a save refers to this asset. It is empty for an asset that code has made.
    virtual std::string GetReference() const { return GetPath(); }
    // Throws a FormatError when content has no such asset.
    static AttributableAsset& FromReference(std::string_view reference);

protected:
    // The formulas of its numbers read its level, rarity and so on.
    void AfterRead();
};

// One with an id, which is the name that its config or its file gives it.
class AttributableScriptableData : public AttributableAsset {
    REFLECTED(AttributableScriptableData, AttributableAsset)
public:
    const UID& Id() const;  // UID::Empty when it has none
    void SetId(const UID& id);

    // An entry is referred to through the config that lists it: "configs/items#Sparrow".
    std::string GetReference() const override;
    void SetConfig(const Asset& config) { _config = &config; }

private:
    void AfterRead();

    Ref<const Asset> _config;
};

// The id in the StaticsTag group of a store. It throws for a store without one.
const UID& GetStoreId(const IAttributable& store);

// The first store with this id in a list of pointers to stores, or none.
template <class TList>
TList::value_type FirstOrDefaultById(const TList& stores, int32_t id) {
    for (const auto& store : stores)
        if (GetStoreId(*store).Id() == id) return store;
    return nullptr;
}

}  // namespace game
