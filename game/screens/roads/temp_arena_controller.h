#pragma once
// The arena on the home screen: how far the player has come in it, and whether he is strong enough.
#include "engine/space/color.h"
#include "game/ui/buttons/button.h"

namespace engine {
class Image;
}

namespace game {

class ArenaManager;
class EquipmentsManager;

class TempArenaController : public Component {
    REFLECTED(TempArenaController, Component)
    static void Describe(Fields<TempArenaController>& fields);

public:
    void SelectArena() { UpdatePanel(); }
    // Red when the player is more than 20 % below the recommended power, green when more than 20 % above, else yellow.
    static Color GetPowerColor(float recommendedPower, float currentPower);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_arenaManager, _equipmentsManager); }
    void UpdatePanel();

    Ref<Label> _arenaName, _arenaLevel, _recommendedPower;
    Ref<Image> _bar, _arenaBG;

    ArenaManager* _arenaManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
};

}  // namespace game
