#pragma once
// The tile of a weapon or a garment. It hands its stack to its views, and a tap opens the card's screen.
#include "game/ui/framework/data_view.h"

namespace game {

class ItemsManager;
class UpgradeManager;

class CardContainer : public BaseDataContainer {
    REFLECTED(CardContainer, BaseDataContainer)
    static void Describe(Fields<CardContainer>& fields);

public:
    void Initialize(DataRef data) override;

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_upgradeManager, _itemsManager); }
    Task<> HandleButtonClick();

    Ref<Button> _button;          // optional
    Ref<SceneObject> _amountBar;  // optional; it is hidden once the card has its last level

    const UpgradeManager* _upgradeManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};

// The card grid asks for this class, which has a template of its own.
class NewCardContainer : public CardContainer {
    REFLECTED(NewCardContainer, CardContainer)
};

}  // namespace game
