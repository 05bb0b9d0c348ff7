/*
 * Fills a card grid for the selected tab and moves the preview camera to match. Enabling selects
 * the main button's tab with an instant camera move, and later clicks go through the same
 * OnTypeSwitch with an animated one. That method stores the tab's attributes and asks for a card
 * update. RebuildCards places the tiles from two pools, one for emojis and one for the other
 * cards.
 */
#include "game/screens/cards/customization_cards_controller.h"

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_config.h"
#include "game/screens/cards/castomization_container.h"
#include "game/screens/cards/previews/preview_spawner.h"
#include "game/screens/shell/menu_events.h"
#include "game/services/events/events_manager.h"
#include "game/ui/buttons/button.h"

namespace game {

REGISTER(CustomizationCardsController)
void CustomizationCardsController::Describe(Fields<CustomizationCardsController>& fields) {
    FIELDS(_buttons, _previewSpawner);
}
void CustomizationCardsController::TypeInfo::Describe(Fields<TypeInfo>& fields) {
    fields("Button", &TypeInfo::Button)("Attributes", &TypeInfo::Attributes)("StateObject", &TypeInfo::StateObject);
    fields("RawImage", &TypeInfo::RawImage)("CameraPosition", &TypeInfo::CameraPosition);
    fields("CameraRotation", &TypeInfo::CameraRotation);
}

void CustomizationCardsController::OnEnable() {
    _eventsManager->Fire(OpenCustomizationWindowEvent{.IsOpen = true});
    SubscribeToChanges();
    // WhileEnabled ties each subscription to the current enable, so the next enable doesn't give a
    // button a second handler.
    for (const TypeInfo& tab : _buttons)
        WhileEnabled(tab.Button->OnButtonClick.Subscribe(
            [this](Button& clicked) { OnTypeSwitch(clicked, CameraMove::Animated); }));
    OnTypeSwitch(*_mainButton, CameraMove::Instant);
}

void CustomizationCardsController::OnDisable() {
    _eventsManager->Fire(OpenCustomizationWindowEvent{.IsOpen = false});
    for (const TypeInfo& tab : _buttons) DisableTab(tab.Button);
    NewHideAllCards();
    if (_previewSpawner) _previewSpawner->ResetPosition();
}

void CustomizationCardsController::OnTypeSwitch(const Button& clicked, CameraMove move) {
    const TypeInfo* selected = nullptr;
    for (const TypeInfo& tab : _buttons) {
        const bool isSelected = tab.Button.Get() == &clicked;
        ShowTab(*tab.Button, isSelected);
        if (isSelected)
            selected = &tab;
        else
            tab.StateObject->SetActive(false);
    }
    if (!selected) throw std::runtime_error("The main button is not one of the grid's tabs.");
    _currentTypes = selected->Attributes;
    // This comes after the loop, so a state object shared by two tabs ends up shown, whichever of
    // them comes last.
    selected->StateObject->SetActive(true);
    if (selected->RawImage)
        _previewSpawner->SetSetup(*selected->RawImage, selected->CameraPosition, Euler(selected->CameraRotation),
                                  move == CameraMove::Instant);
    NewCardUpdate();
}

Task<> CustomizationCardsController::RebuildCards() {
    co_await NextFrame();
    NewHideAllCards();

    // Each pool has its own index, while created counts both. For a hairstyle, an emoji and a
    // face, normalIndex ends at 2, emojiIndex at 1 and created at 3.
    size_t created = 0, normalIndex = 0, emojiIndex = 0;
    for (const Card& card : ListCards()) {
        const bool isEmoji = card.data->ContainAttribute<StaticsTag, EmojiTypeAttribute>();
        const Type& tileType = isEmoji ? TypeOf<EmojiContainer>() : TypeOf<CastomizationContainer>();
        size_t& index = isEmoji ? emojiIndex : normalIndex;
        // When PlaceCard returns false, the index isn't advanced, so the clean-up below starts at
        // that card's own tile.
        if (!co_await PlaceCard(isEmoji ? &_emojiViews : &_cardViews, &tileType, index, created, card.item)) break;
        ++index;
        // Spreads a long list over several frames, with a pause after every YieldEvery placed
        // cards of either kind.
        if (++created % YieldEvery == 0) co_await NextFrame();
    }
    HideTiles(_cardViews, normalIndex);
    HideTiles(_emojiViews, emojiIndex);
    RebuildLayout();
}

}  // namespace game
