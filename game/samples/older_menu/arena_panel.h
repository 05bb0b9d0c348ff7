#pragma once
// The older menu's summary of an arena: how far the player is, and what a duel there brings.
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Image;
class Label;
class Slider;
}  // namespace engine

namespace game {
class ArenaInfo;
class ArenaManager;
class InventoriesManager;
}  // namespace game

namespace game::Legacy {

class ArenaPanel : public Component {
    REFLECTED(ArenaPanel, Component)
    static void Describe(Fields<ArenaPanel>& fields);

public:
    // The numbers are those of the arena that the player fights in.
    void SetPanel(const ArenaInfo& info);

private:
    void Construct(Needs needs) { needs(_arenaManager, _inventoriesManager); }

    Ref<Image> _icon;
    Ref<Label> _arenaName, _cups;
    Ref<Slider> _cupsSlider;
    Ref<Label> _cupsPerWin, _moneyPerWin, _cupsPerLose, _moneyPerLose;
    Ref<SceneObject> _bulletIcon, _shellIcon, _missileIcon;

    const ArenaManager* _arenaManager = nullptr;
    const InventoriesManager* _inventoriesManager = nullptr;
};

}  // namespace game::Legacy
