// These components belong to the sample `skirmish`.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"
#include "game/figures/devices/device.h"
#include "game/figures/effects.h"
#include "game/items/inventories/inventory.h"
#include "game/items/items_config.h"
#include "game/presentation/markers/markers_controller.h"
#include "game/samples/framework/death_handlers.h"
#include "game/samples/framework/unit.h"
#include "game/samples/framework/utility_ai/utility_actions.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

// The display shows the player's health, magazine and loot, and counts the enemies that fall.
class SkirmishHud : public Component {
    REFLECTED(SkirmishHud, Component)
    static void Describe(Fields<SkirmishHud>& fields) {
        FIELDS(_player, _inventory, _lootItem, _healthBar, _health, _rounds, _loot, _defeated);
    }

public:
    static constexpr std::string_view Id = "Skirmish Hud";

    void CountDefeat() { _defeated->SetText(std::to_string(++_defeats)); }

protected:
    void OnUpdate() override {
        const auto& health = *RequireAttribute<CharacteristicsTag, HealthAttribute>(*_player);
        _healthBar->SetValue(InverseLerp(0, health.MaxValue(), health.Value()));
        _health->SetText(std::to_string(ToInteger(health.Value())));
        _loot->SetText(std::to_string(_inventory->GetItemAmount(_lootItem)));
        if (const Ref<Device> weapon = _player->GetValue<VariablesTag, DeviceAttribute>())
            _rounds->SetText(HasAnyEffect<ReloadEffectAttribute>(*weapon)
                                 ? "..."
                                 : std::to_string(weapon->GetValue<CharacteristicsTag, MagazineCapacityAttribute>()));
    }

private:
    void Construct(DataManager& dataManager) { dataManager.SetData(Id, this); }

    Ref<Unit> _player;
    Ref<Inventory> _inventory;
    UIDRef<ItemsConfig> _lootItem;
    Ref<Slider> _healthBar;
    Ref<Label> _health, _rounds, _loot, _defeated;
    int _defeats = 0;
};
REGISTER(SkirmishHud)

// The enemy has an off-screen marker while it lives, and its death is counted.
class SkirmishEnemy : public DeathHandler {
    REFLECTED(SkirmishEnemy, DeathHandler)
    static void Describe(Fields<SkirmishEnemy>& fields) { FIELDS(_markerTarget); }

public:
    void Kill() override {
        RemoveMarker();
        if (auto* hud = _dataManager->GetData<SkirmishHud>(SkirmishHud::Id)) hud->CountDefeat();
    }

protected:
    // All enemies of a kind are copies of one template, so each needs an id of its own.
    void OnCreate() override { _markerTarget->SetId(std::to_string(Random::Current().ids.Bits())); }

    void OnEnable() override {
        DeathHandler::OnEnable();
        _markers = _dataManager->GetData<MarkersController>("Markers");
        if (_markers) _markers->Register(*_markerTarget);
    }

    void OnDisable() override { RemoveMarker(); }

private:
    void Construct(Needs needs) { needs(_dataManager); }
    void RemoveMarker() const {
        if (_markers) _markers->UnRegister(*_markerTarget);
    }

    Ref<MarkerTarget> _markerTarget;
    DataManager* _dataManager = nullptr;
    Ref<MarkersController> _markers;
};
REGISTER(SkirmishEnemy)

// The unit strikes around itself whenever its target comes within its own attack distance, as often as its own attack
// rate allows.
class CloseCombat : public AttributeHandler {
    REFLECTED(CloseCombat, AttributeHandler)
protected:
    void OnUpdate() override {
        IAttributable& unit = *_attributable;
        _sinceStrike.Tick(Clock::Current().GetDelta());
        const Ref<ICombatTarget> target = unit.GetValue<VariablesTag, CombatTargetAttribute>();
        if (!target || !_sinceStrike.Check(unit.GetValue<CharacteristicsTag, AttackRateAttribute>())) return;
        const float reach = unit.GetValue<CharacteristicsTag, AttackDistanceAttribute>();
        if (GetGap(GetTransform().GetPosition(), *target) > reach) return;
        _sinceStrike.Reset();
        unit.AddAttribute<EffectsTag, AttackEffectAttribute>();
    }

private:
    StopWatch _sinceStrike;
};
REGISTER(CloseCombat)

// The agent patrols, chases and fires its device. The attack actions only add a shoot request to the unit, so the agent
// answers that request with a use of the device, and reloads the device when it is empty.
class GunnerUtilityAIAgent : public BasicUtilityAIAgent {
    REFLECTED(GunnerUtilityAIAgent, BasicUtilityAIAgent)
    static void Describe(Fields<GunnerUtilityAIAgent>& fields) { FIELDS(_patrolPoints, _patrolRate); }

protected:
    Task<> SetupActions() override {
        constexpr float PatrolWeight = 0.5f;
        constexpr float FarAway = 20;  // metres
        Device& device = *co_await WaitForDevice();
        const float range = device.GetValue<CharacteristicsTag, AttackDistanceAttribute>();
        const float reach = _unit->GetValue<CharacteristicsTag, AttackDistanceAttribute>();
        AddAction(Make<PatrolAction>(*_unit, PatrolWeight, _patrolPoints, _patrolRate));
        AddAction(Make<MeleeAttackAction>(*_unit, device));
        AddAction(Make<RangeAttackAction>(*_unit, device, reach / 2, range));
        AddAction(Make<ChasingAction>(*_unit, device, 0, FarAway));
        WhileAlive(_unit->OnAttributeAdded.Subscribe([this](const Type& tag, Attribute& attribute) {
            if (IsEffect<ShootEffectAttribute>(tag, attribute)) Fire();
        }));
    }

private:
    // The device adds a shoot request to its owner too. That one arrives while the use is still under way.
    void Fire() const {
        const Ref<Device> device = _unit->GetValue<VariablesTag, DeviceAttribute>();
        if (!device || HasAnyEffect<UseEffectAttribute>(*_unit)) return;
        _unit->AddAttribute<EffectsTag, UseEffectAttribute>();
        if (HasAnyEffect<ReloadRequiredAttribute>(*device)) _unit->AddAttribute<EffectsTag, RefreshEffectAttribute>();
    }

    std::vector<Ref<Transform>> _patrolPoints;
    float _patrolRate = 2;  // seconds at each point
};
REGISTER(GunnerUtilityAIAgent)

}  // namespace game
