#pragma once
#include <memory>

#include "game/core/attributes/attributable.h"
#include "game/core/ids/uid.h"

namespace game {

class IReward;

// A stack of one item in an inventory: the item's id in StaticsTag, how many there are and marks such as "new" and
// "equipped" in DynamicsTag. Everything else about the item is in its definition (ItemsManager::GetItemData).
class Item : public Attributable {
    REFLECTED(Item, Attributable)
public:
    Item() : Item(0) {}
    explicit Item(int32_t id, int32_t amount = 0);
    // The stack copies the id of a definition or of another stack. It has no id when the source is none or has none.
    explicit Item(const IAttributable* source, int32_t amount = 0);

    int32_t Id() const;      // 0 when it has none
    int32_t Amount() const;  // may be negative
    void SetAmount(int32_t amount);
    void ChangeAmount(int32_t difference);

private:
    void AddAmount(int32_t amount);
};

// A stack of something that the player owns for the first time and hasn't looked at yet.
class NewItemAttribute : public DistinctValueAttribute<NewItemAttribute, std::shared_ptr<IReward>> {
    REFLECTED(NewItemAttribute, Attribute)
public:
    void SetInstance(const Attribute& other) override;  // raises OnChanged even for the same reward
    bool Equals(const Attribute& other) const override { return this == &other; }
};

}  // namespace game
