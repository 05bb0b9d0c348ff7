#pragma once
#include "game/ui/framework/data_view.h"

namespace game {

class Button;
class ItemsManager;

// The card of a stack that the player has received. A tap opens the item's card screen as a popup.
class RewardCardContainer : public BaseDataContainer {
    REFLECTED(RewardCardContainer, BaseDataContainer)
    static void Describe(Fields<RewardCardContainer>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    Task<> HandleButtonClick();

    Ref<Button> _button;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
