/*
 * Runs a card grid with tabs that filter by equipment type and a secondary tab that swaps the main
 * scroll for another. A click on a type tab sets `_currentTypes` and requests a rebuild, which
 * places the listed cards in batches behind a loading sign. Enabling the grid acts like a click on
 * `_mainButton`, so it fills at once.
 */
#include "game/screens/cards/cards_controller.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/rect_transform.h"
#include "game/screens/cards/card_container.h"
#include "game/screens/cards/equipment_stat_views.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(CardsController)
void CardsController::Describe(Fields<CardsController>& fields) {
    FIELDS(_buttons, _secondaryButton, _secondaryScroll, _mainScroll, _cardsPowerView, _loading);
}
void CardsController::Tab::Describe(Fields<Tab>& fields) {
    fields("Button", &Tab::Button)("Attributes", &Tab::Attributes);
}

void CardsController::OnEnable() {
    SubscribeToChanges();
    for (const Tab& tab : _buttons)
        WhileEnabled(tab.Button->OnButtonClick.Subscribe([this](Button& clicked) { OnTypeSwitch(clicked); }));
    WhileEnabled(_secondaryButton->OnButtonClick.Subscribe([this](Button&) { OnSecondSwitch(); }));
    OnTypeSwitch(*_mainButton);
}

void CardsController::OnDisable() {
    for (const Tab& tab : _buttons) DisableTab(tab.Button);
    if (_secondaryScroll) _secondaryScroll->SetActive(false);
    DisableTab(_secondaryButton);
    NewHideAllCards();
}

void CardsController::OnTypeSwitch(const Button& clicked) {
    Select(clicked);
    // A button that is not among the tabs leaves the previous types in force.
    for (const Tab& tab : _buttons)
        if (tab.Button.Get() == &clicked) _currentTypes = tab.Attributes;
    NewCardUpdate();
}

// The types stay as they are and no rebuild is requested, since only the visible scroll changes.
void CardsController::OnSecondSwitch() { Select(*_secondaryButton); }

void CardsController::Select(const Button& selected) {
    for (const Tab& tab : _buttons) ShowTab(*tab.Button, tab.Button.Get() == &selected);
    const bool isSecondary = _secondaryButton.Get() == &selected;
    ShowTab(*_secondaryButton, isSecondary);
    _secondaryScroll->SetActive(isSecondary);
    _mainScroll->SetActive(!isSecondary);
}

Task<> CardsController::RebuildCards() {
    _loading->SetActive(true);
    NewHideAllCards();
    co_await NextFrame();

    size_t created = 0;
    for (const Card& card : ListCards()) {
        // When no tile can be shown, the loop stops, and the cards placed so far remain.
        if (!co_await PlaceCard(&_cardViews, &TypeOf<NewCardContainer>(), created, created, card.item)) break;
        // With 40 cards it waits after the 15th and the 30th, which spreads the work over frames.
        if (++created % YieldEvery == 0) co_await NextFrame();
    }
    HideTiles(_cardViews, created);
    // Children without a NewCardContainer are destroyed, so nothing else that should last may be
    // put under `_content`.
    for (const auto& child : _content->GetObject().GetChildren())
        if (!child->GetComponent<NewCardContainer>()) child->Destroy();
    RebuildLayout();
    _loading->SetActive(false);
}

Task<> CardsController::ShowEquipChange() {
    co_await NextFrame();
    NewCardUpdate();
    // NewCardUpdate does not wait for the rebuild, so the animation starts half a second after the
    // request, whether or not the tiles are finished.
    co_await Seconds(0.5);
    _cardsPowerView->AnimateStat();
}

}  // namespace game
