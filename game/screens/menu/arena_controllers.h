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
    // As the card of this arena on the road.
    void UpdatePanel(int id);
    // Red: too weak for an arena; green: more than strong enough. In between by no more than this part of its power.
    static Color GetPowerColor(int recommendedPower, int currentPower, float tolerance);

private:
    void Construct(ArenaManager& arenaManager, EquipmentsManager& equipmentsManager);

    Ref<Label> _arenaName, _arenaLevel, _recommendedPower;
    Ref<SceneObject> _lock, _completed;
    Ref<Image> _icon, _back;
    Ref<Sprite> _activeBack, _pasiveBack;

    ArenaManager* _arenaManager = nullptr;
    EquipmentsManager* _equipmentsManager = nullptr;
};

}  // namespace game
