#pragma once
// The screen of the Gear tab. It has a panel for the equipment and one for the looks. In equip mode the player chooses
// the slot for an emoji, which flies there and plays its video.
#include "game/ui/framework/data_view.h"

namespace engine {
class ClipPlayer;
class VideoPlayer;
}  // namespace engine

namespace game {

class EquipAttributeButton;
class EquipmentsManager;
class EquipmentTypeAttribute;
class InputManager;
class InventoriesManager;
class ItemsManager;

class NewInventoryScreen : public AbstractScreen {
    REFLECTED(NewInventoryScreen, AbstractScreen)
    static void Describe(Fields<NewInventoryScreen>& fields);

public:
    // Opens equip mode for the item. The screen's buttons name the slots, whatever the type is.
    void StartEquip(const EquipmentTypeAttribute& type, int32_t itemId);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_inputManager, _equipmentsManager, _inventoriesManager, _itemsManager); }
    void OpenCustomization();
    void CloseCustomization();

    void Close(const InputData& data);
    Task<> EquipItem(EquipAttributeButton& button);
    static Task<> WaitVideoEnd(VideoPlayer& player);
    void ResetSlots(bool showsButtons);
    void HideEquipMode();
    void StopAnimations();

    std::vector<Ref<EquipAttributeButton>> _weaponEquipButtons;
    std::vector<Ref<ClipPlayer>> _weaponEquipAnimations;  // They draw the eye to the slots in equip mode.
    Ref<SceneObject> _weaponEquipPanel;
    Ref<BaseDataContainer> _weaponView;      // It shows the item that is being equipped.
    Ref<BaseDataContainer> _weaponMoveView;  // This copy of it flies to the chosen slot.
    Ref<Button> _customizationButton, _inventoryButton;
    Ref<SceneObject> _customizationPanel, _inventoryPanel;

    int32_t _itemId = 0;
    int _openingTaps = 0;  // The series of taps that began the choice.
    Subscriptions _whileChoosing;

    InputManager* _inputManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
