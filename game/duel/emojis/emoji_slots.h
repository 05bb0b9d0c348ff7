#pragma once
// The slots of the emoji panel. A tap on one sends its emoji and closes the panel.
#include "game/core/attributes/attribute_handler.h"

namespace game {

class BaseDataContainer;
class Button;
class EquipmentsManager;
class GameplayEmojiController;
class GameplayEventsManager;
class Item;
class ItemData;

// The slot shows an equipped emoji. The template names which one: "StaticsTag": { "Emoji1Attribute": {} }.
class GameplayEmojiSlotController : public AttributableComponent {
    REFLECTED(GameplayEmojiSlotController, AttributableComponent)
    static void Describe(Fields<GameplayEmojiSlotController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _gameplayEventsManager); }
    void CardUpdate();
    void ButtonClick();

    Ref<BaseDataContainer> _cardView;
    Ref<GameplayEmojiController> _gameplayEmojiController;
    Ref<Button> _activateButton;
    bool _isPlayerEquipment = true;  // When it is off, the slot shows the opponent's equipment.

    const EquipmentsManager* _equipmentsManager = nullptr;
    GameplayEventsManager* _gameplayEventsManager = nullptr;
    std::shared_ptr<Item> _equipmentItemCard;  // An empty slot has none, and sends nothing.
};

// The slot shows a fixed phrase, which every player has.
class GameplayTextEmojiSlotController : public Component {
    REFLECTED(GameplayTextEmojiSlotController, Component)
    static void Describe(Fields<GameplayTextEmojiSlotController>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_gameplayEventsManager); }
    void CardUpdate();
    void ButtonClick();

    Ref<BaseDataContainer> _cardView;
    Ref<ItemData> _emojiData;
    Ref<GameplayEmojiController> _gameplayEmojiController;
    Ref<Button> _activateButton;

    GameplayEventsManager* _gameplayEventsManager = nullptr;
};

}  // namespace game
