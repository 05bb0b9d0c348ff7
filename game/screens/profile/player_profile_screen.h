#pragma once
// On this screen the player chooses his name and his avatar, and sees his cups, wins and losses.
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/buttons/button.h"

namespace engine {
class TextInput;
}

namespace game {

class ArenaManager;
class AvatarSelectItemView;
class InventoriesManager;
class ProgressManager;

class PlayerProfileScreen : public AbstractScreen {
    REFLECTED(PlayerProfileScreen, AbstractScreen)
    static void Describe(Fields<PlayerProfileScreen>& fields);

public:
    void SetStats();
    void SetWinRatio(int32_t percent);

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_arenaManager, _inventoriesManager, _progressManager); }
    void OnAvatarSelected(int32_t avatarId);
    void OnNameChanged(const std::string& text);
    void OnAvatarChangeButtonClicked();
    void OnAvatarChangeCloseButtonClicked();
    void PlaceRatioText(float borderX);

    Ref<Image> _avatarImage;
    Ref<TextInput> _nameInput;
    Ref<Label> _combatPower;  // Its own view writes it.
    Ref<Label> _trophies, _ratio, _wins, _loses;
    // The losses fill the bar from its right end. The effect and the ratio's text are children of this image.
    Ref<Image> _ratioLoseFill;
    Ref<SceneObject> _ratioWinFill;  // It lies behind the losses.
    Ref<Button> _avatarChangeButton, _avatarChangeCloseButton;
    Ref<AvatarSelectItemView> _avatarChoiceTemplate;
    Ref<SceneObject> _avatarSelectionWindow, _avatarsContentArea;
    float _ratioPadding = 0;  // This is the distance between the ratio's text and the border of wins and losses.
    Ref<SceneObject> _fillParticle, _particleScaleX;

    std::vector<Ref<AvatarSelectItemView>> _avatarSelectItemViews;

    ArenaManager* _arenaManager = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    ProgressManager* _progressManager = nullptr;
};

}  // namespace game
