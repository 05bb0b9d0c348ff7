#pragma once
// Attribute stores that are authored: the entries of configs, and data that has a file of its own.
#include "engine/content/asset.h"
#include "game/core/attributable.h"
#include "game/core/uid.h"

namespace game {

class AttributableAsset : public Asset, public IAttributable {
    REFLECTED(AttributableAsset, Asset, IAttributable)
    static void Describe(Fields<AttributableAsset>& fields);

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

private:
    void AfterRead();
};

}  // namespace game
