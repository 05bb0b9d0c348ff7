#pragma once
// This fixture plays the sample `skirmish`. Most tests clear its yard first, and then put in the units that they need.

#include "engine/content/content.h"
#include "engine/navigation/nav_mesh_agent.h"
#include "engine/scene/scenes.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/samples/framework/fighting/combat_target_finder.h"
#include "game/samples/framework/spawning/units_factory.h"
#include "game/samples/show_sample.h"
#include "game/services/factories/factories_manager.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

class SkirmishTest : public GameTest {
protected:
    SkirmishTest() {
        ShowSample("samples/skirmish");
        PassUntil([this] { return application->scenes->FindObject("Skirmish/Player"); });
        player = Find("Skirmish/Player").GetComponent<Unit>();
        PassUntil([this] { return player->GetValue<VariablesTag, DeviceAttribute>().Get(); });
    }

    // Removes all enemies, and keeps the player from looking for a target.
    void ClearYard() {
        Find("Spawn points").SetActive(false);
        Find("Guards").SetActive(false);
        Pass(0.1);
        for (Unit* unit : application->scenes->FindComponents<Unit>())
            if (unit != player.Get()) unit->Release();
        player->GetComponent<CombatTargetFinder>()->SetEnabled(false);
        Pass(1);
    }

    // The unit faces the player's side of the yard. One that doesn't think never looks for a target.
    Unit& Spawn(std::string_view kind, const vec3& position, bool thinks = true) {
        auto& factory = Get<FactoriesManager>().GetFactory<UnitsFactory>();
        const Task<Unit*> spawning = factory.SpawnUnit(UID::Hash(kind), position, Euler(0, 180, 0));
        PassUntil([&] { return spawning.IsDone(); });
        Unit& unit = *spawning.GetResult();
        unit.GetComponent<CombatTargetFinder>()->SetEnabled(thinks);
        return unit;
    }

    // Adds a child with one component, which has the fields that content would give it.
    template <class T>
    static T& AddTo(SceneObject& object, const char* fields) {
        SceneObject& child = SceneObject::Create("Added", &object);
        child.SetActive(false);
        T& component = child.AddComponent<T>();
        for (const std::string& mistake : ReadAuthored(fields, component)) ADD_FAILURE() << mistake;
        child.SetActive(true);
        return component;
    }

    // Returns the seconds that it took.
    double PassUntil(const std::function<bool()>& condition, double atMost = 20) {
        const double start = application->clock->GetTime();
        while (!condition()) {
            if (application->clock->GetTime() - start > atMost) throw std::runtime_error("waited in vain");
            application->Frame();
        }
        return application->clock->GetTime() - start;
    }

    SceneObject& Find(std::string_view path) {
        return *Ref<SceneObject>(application->scenes->FindObject(path, Inactive::Include));
    }
    static vec3 Position(const Unit& unit) { return unit.GetTransform().GetPosition(); }
    static HealthAttribute& Health(const Unit& unit) {
        return *unit.GetAttribute<CharacteristicsTag, HealthAttribute>();
    }
    static bool IsHurt(const Unit& unit) { return Health(unit).Value() < Health(unit).MaxValue(); }
    static Device& Weapon(const Unit& unit) { return *unit.GetValue<VariablesTag, DeviceAttribute>(); }
    static void Aim(Unit& unit, const Unit& target) {
        unit.SetValue<VariablesTag, CombatTargetAttribute>(target.GetValue<ParametersTag, AttackerAttribute>());
    }

    Ref<Unit> player;  // He begins at (0, 0, -9), with free ground all around him.
};

class EmptyYardTest : public SkirmishTest {
protected:
    EmptyYardTest() { ClearYard(); }
};

}  // namespace game
