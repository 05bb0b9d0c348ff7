#pragma once
// The player's figure behind the menu: it stands as the screen and its weapon want it, and shows what he puts on.
#include "engine/base/map.h"
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"

namespace engine {
class Animator;
}

namespace game {

class AbstractScreen;
class AnimatorEventsListener;
class EquipmentAttribute;
class EquipmentsManager;
class EventsManager;
class ItemsManager;
class UiManager;

// Stands beside a screen's component and says which pose the figure takes when the screen is shown.
class MenuFigurePose : public Component {
    REFLECTED(MenuFigurePose, Component)
    static void Describe(Fields<MenuFigurePose>& fields);

public:
    // A trigger of the figure's animator. A screen that hides the figure leaves it empty: the next screen then begins its
    // pose anew.
    std::string Trigger;
};

class MainMenuUnitAnimationsHandler : public Component {
    REFLECTED(MainMenuUnitAnimationsHandler, Component)
    static void Describe(Fields<MainMenuUnitAnimationsHandler>& fields);

protected:
    void OnCreate() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _itemsManager, _uiManager, _eventsManager); }
    void ShowScreen(const AbstractScreen& screen);
    void ShowEquipped(const EquipmentAttribute& slot);
    void TakeWeapon(int32_t itemId);
    void Pose(const std::string& trigger, bool withWeapon = true);

    EquipmentsManager* _equipmentsManager = nullptr;
    const ItemsManager* _itemsManager = nullptr;
    UiManager* _uiManager = nullptr;
    EventsManager* _eventsManager = nullptr;

    Ref<Animator> _animator;
    Ref<AnimatorEventsListener> _animatorEventsListener;
    Ref<SceneObject> _weaponContainer;
    vec3 _weaponType1Position{0}, _weaponType1Rotation{0};  // before him, in both hands
    vec3 _weaponType2Position{0}, _weaponType2Rotation{0};  // on his shoulder
    Map<const Type*, std::string> _garmentPoses;            // triggers of the animator, by slot

    int32_t _animationType = 1;
    const Type* _screen = nullptr;      // the last one that has a pose
    bool _showWeaponAnimation = false;  // he has just taken a weapon, and shows it
};

}  // namespace game
