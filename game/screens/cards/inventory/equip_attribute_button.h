#pragma once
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

}  // namespace game
