#pragma once
// A card of the list of arenas. All of them tell of the arena that the player fights in.
#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "game/names.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class ArenaManager;
class EquipmentsManager;

class ArenaControllers : public Component {
    REFLECTED(ArenaControllers, Component)
    static void Describe(Fields<ArenaControllers>& fields);

public:
    // Shows the arena with this index. The task ends a frame later, when the layout has settled.
    Task<> UpdatePanel(int id);
    // Red when the player is more than 15 % below the recommended power, green when more than 15 % above, else yellow.
    static Color GetPowerColor(float recommendedPower, float currentPower);

private:
    void Construct(Needs needs) { needs(_arenaManager, _equipmentsManager); }

    Ref<Label> _arenaName, _arenaLevel, _recommendedPower;
    Ref<SceneObject> _lock, _completed;
    Ref<Image> _icon, _back;
    Ref<Sprite> _activeBack, _pasiveBack;

    ArenaManager* _arenaManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
};

}  // namespace game
