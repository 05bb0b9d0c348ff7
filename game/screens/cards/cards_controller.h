#pragma once
// The grid of weapons and garments. Its tabs filter the cards by type, and one more tab shows another list instead.
#include "game/screens/cards/card_grid.h"

namespace game {

class CardsPowerView;

class CardsController : public CardGrid {
    REFLECTED(CardsController, CardGrid)
    static void Describe(Fields<CardsController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Tab {
        static void Describe(Fields<Tab>& fields);

        Ref<game::Button> Button;
        Types Attributes;
    };

    void OnTypeSwitch(const Button& clicked);
    void OnSecondSwitch();
    void Select(const Button& selected);

    Task<> RebuildCards() override;
    void NewHideAllCards() { HideTiles(_cardViews); }
    void EquipChange() override { ShowEquipChange().Forget(); }
    Task<> ShowEquipChange();

    std::vector<Tab> _buttons;
    Ref<Button> _secondaryButton;
    Ref<SceneObject> _secondaryScroll, _mainScroll;  // Exactly one of them is shown.
    Ref<CardsPowerView> _cardsPowerView;
    Ref<SceneObject> _loading;

    Tiles _cardViews;
};

}  // namespace game
