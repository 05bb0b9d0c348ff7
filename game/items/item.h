#pragma once
#include <memory>

#include "game/core/attributable.h"
#include "game/core/uid.h"

namespace game {

class IReward;

// A stack of one item in an inventory: the item's id in StaticsTag, how many there are and marks such as "new" and
// "equipped" in DynamicsTag. What the item is, its definition says (ItemsManager::GetItemData).
class Item : public Attributable {
    REFLECTED(Item, Attributable)
public:
    Item() = default;
    explicit Item(UID id, int32_t amount = 0);

    int32_t Id() const;      // 0 when it has none
    int32_t Amount() const;  // may be negative
    void SetAmount(int32_t amount);
    void ChangeAmount(int32_t difference);
};

// A stack of something that the player owns for the first time and hasn't looked at yet.
class NewItemAttribute : public AbstractValueAttribute<NewItemAttribute, std::shared_ptr<IReward>> {
    REFLECTED(NewItemAttribute, Attribute)
};

}  // namespace game
