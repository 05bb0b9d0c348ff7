#pragma once
#include "engine/space/color.h"
#include "game/ui/buttons/button.h"

namespace engine {
class Image;
class RectTransform;
class Sprite;
}  // namespace engine

namespace game {

class ArenaManager;
class CasesManager;
class EquipmentsManager;
class IReward;
class ItemsManager;

// This panel of the home screen shows the player's arena, how far he has come in it, and whether he is strong enough.
class TempArenaController : public Component {
    REFLECTED(TempArenaController, Component)
    static void Describe(Fields<TempArenaController>& fields);

public:
    // Hides the marker of the next reward at once, and shows the arena a frame later.
    Task<> UpdatePanel();
    void SelectArena() { UpdatePanel().Forget(); }
    // Puts the marker on the bar when a reward of the road is near, and hides it otherwise.
    void NextRewardView(bool withAnimations);
    // Red when the player is more than 20 % below the recommended power, green when more than 20 % above, else yellow.
    static Color GetPowerColor(float recommendedPower, float currentPower);

protected:
    void OnEnable() override;
    void OnDisable() override { ++_updateVersion; }

private:
    void Construct(Needs needs) { needs(_arenaManager, _equipmentsManager, _itemsManager, _casesManager); }
    void ShowArena();
    Sprite* FindIcon(const IReward* reward) const;

    Ref<Label> _arenaName, _arenaLevel, _recommendedPower, _progressText;
    Ref<SceneObject> _reward, _complete;
    Ref<Image> _bar, _arenaBG;
    Ref<RectTransform> _follower;  // The marker. Its ClipPlayer has a default clip and "Show Reward".
    std::vector<Ref<Image>> _rewardIcons;
    Ref<Button> _roadmapButton;
    float _showRewardDelta = 0.3f;  // A reward is near within this part of the way to it.

    int _updateVersion = 0;  // An update that finds it changed writes nothing.

    ArenaManager* _arenaManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
    ItemsManager* _itemsManager = nullptr;
    CasesManager* _casesManager = nullptr;
};

}  // namespace game
