#pragma once
// The buttons that lead into the inventory and into its slots.
#include "game/core/attributes/attributable.h"
#include "game/ui/buttons/button.h"

namespace engine {
class VideoPlayer;
}

namespace game {

class EquipmentAttribute;

// The button stands for one equipment slot while the player chooses where an emoji goes. The video and the container
// must not lie below it, because they are seen while it is deactivated.
class EquipAttributeButton : public Button {
    REFLECTED(EquipAttributeButton, Button)
    static void Describe(Fields<EquipAttributeButton>& fields);

public:
    const EquipmentAttribute* EquipAttribute() const;
    VideoPlayer* EmojiAnimation() const { return _emojiAnimation.Get(); }
    SceneObject* Container() const { return _dataContainer.Get(); }

private:
    Ref<IAttributable> _attributable;  // It names the slot in its statics group.
    Ref<VideoPlayer> _emojiAnimation;
    Ref<SceneObject> _dataContainer;  // It shows what is in the slot.
};

// The handler opens the inventory tab when the finger is lifted, even after a drag.
class OpenInventoryButtonHandler : public Component {
    REFLECTED(OpenInventoryButtonHandler, Component)
    static void Describe(Fields<OpenInventoryButtonHandler>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_uiManager); }
    void PointerUpHandle();

    Ref<Interactable> _button;
    UiManager* _uiManager = nullptr;
};

}  // namespace game
