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

class AnimatorEventsListener;
class EquipmentAttribute;
class EquipmentsManager;
class EventsManager;
class ItemsManager;
class UiManager;

class MainMenuUnitAnimationsHandler : public Component {
    REFLECTED(MainMenuUnitAnimationsHandler, Component)
    static void Describe(Fields<MainMenuUnitAnimationsHandler>& fields);

protected:
    void OnCreate() override;

private:
    void Construct(Needs needs) { needs(_equipmentsManager, _itemsManager, _uiManager, _eventsManager); }
    void ShowScreen(const Type& screen);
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
    // Triggers of the animator. A screen without one lets the next one begin its pose anew.
    Map<const Type*, std::string> _screenPoses;
    Map<const Type*, std::string> _garmentPoses;

    int32_t _animationType = 1;
    const Type* _screen = nullptr;      // the last one that has a pose
    bool _showWeaponAnimation = false;  // he has just taken a weapon, and shows it
};

}  // namespace game
