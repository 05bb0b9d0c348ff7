// Samples add these components to the units of the framework (docs/units.md).
#include "engine/animation/animator.h"
#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "game/combat/active_skills_attribute.h"
#include "game/combat/combat_attributes.h"
#include "game/figures/devices/devices_factory.h"
#include "game/figures/effects.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/items_config.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/samples/framework/death_handlers.h"
#include "game/samples/framework/unit.h"
#include "game/services/factories/factories_manager.h"

namespace game {

// The component does for a unit that stands in a scene what the factory and a spawn point do for others. It gives the
// unit the values of its kind, and brings it back to its first place some time after each death.
class PlacedUnit : public DeathHandler {
    REFLECTED(PlacedUnit, DeathHandler)
    static void Describe(Fields<PlacedUnit>& fields) { FIELDS(_returnTime, _immortalTime); }

public:
    void Kill() override { Return().Forget(); }

protected:
    void OnCreate() override {
        _position = GetTransform().GetPosition();
        _rotation = GetTransform().GetRotation();
        ApplyKind();
    }

private:
    void Construct(Needs needs) { needs(_unitsManager); }

    void ApplyKind() const {
        Unit& unit = *GetComponent<Unit>();
        const UnitData* kind = _unitsManager->GetUnitData(unit.GetValue<ParametersTag, UnitAttribute>());
        if (!kind) throw std::runtime_error("the unit's UnitAttribute names no kind");
        unit.ApplyDataAttributes(*kind);
    }

    Task<> Return() {
        co_await Seconds(_returnTime, UntilDisabled());
        GetObject().SetActive(false);
        GetTransform().SetPositionAndRotation(_position, _rotation);
        ApplyKind();
        GetObject().SetActive(true);
        if (_immortalTime <= 0) co_return;
        GetComponent<Unit>()->ToggleImmortal(true);
        co_await Seconds(_immortalTime);
        GetComponent<Unit>()->ToggleImmortal(false);
    }

    float _returnTime = 3;    // seconds
    float _immortalTime = 0;  // seconds after its return
    vec3 _position{0};
    quat _rotation{NoRotation};
    const UnitsManager* _unitsManager = nullptr;
};
REGISTER(PlacedUnit)

// The component activates spawn points at its start. Spawned units go into the active scene, and while a scene is being
// loaded that is still the one before it, in which they would stay behind.
class SpawnPointsStarter : public Component {
    REFLECTED(SpawnPointsStarter, Component)
    static void Describe(Fields<SpawnPointsStarter>& fields) { FIELDS(_spawnPoints); }

protected:
    void OnStart() override { _spawnPoints->SetActive(true); }

private:
    Ref<SceneObject> _spawnPoints;  // Content leaves it inactive.
};
REGISTER(SpawnPointsStarter)

// The component gives a unit a weapon and skills without equipment slots, which would follow what the player wears.
class Loadout : public AttributeHandler {
    REFLECTED(Loadout, AttributeHandler)
    static void Describe(Fields<Loadout>& fields) { FIELDS(_weapon, _weaponContainer, _skills); }

protected:
    void OnEnable() override {
        AttributeHandler::OnEnable();
        Equip(UntilDisabled()).Forget();
    }

    void OnDisable() override {
        if (!_device) return;
        for (const auto& skill : _skills) GetSkills().RemoveValue(skill);
        _attributable->SetValue<VariablesTag, DeviceAttribute>(nullptr);
        _devicesFactory->ReleaseDevice(std::exchange(_device, nullptr).Get());
    }

private:
    void Construct(FactoriesManager& factories) { _devicesFactory = &factories.GetFactory<DevicesFactory>(); }

    ActiveSkillsAttribute& GetSkills() const {
        return *RequireAttribute<VariablesTag, ActiveSkillsAttribute>(*_attributable);
    }

    // The skills come last, because a grenade watches the weapon that its owner holds when he gets it.
    Task<> Equip(CancelToken untilDisabled) {
        Device* device = co_await _devicesFactory->SpawnDevice(_weapon, _weaponContainer.Get());
        if (untilDisabled.IsCancelled()) co_return _devicesFactory->ReleaseDevice(device);
        _device = device;
        _attributable->SetValue<VariablesTag, DeviceAttribute>(device);
        for (const auto& skill : _skills) GetSkills().AddValue(skill);
    }

    UIDRef<ItemsConfig> _weapon;
    Ref<SceneObject> _weaponContainer;
    std::vector<UIDRef<ItemsConfig>> _skills;
    DevicesFactory* _devicesFactory = nullptr;
    Ref<Device> _device;
};
REGISTER(Loadout)

// The cue makes an effect of a store heard and seen: each time it is added, with any of a sound, a visual effect and a
// trigger of an animator.
class EffectCue : public AttributeHandler {
    REFLECTED(EffectCue, AttributeHandler)
    static void Describe(Fields<EffectCue>& fields) { FIELDS(_effect, _sound, _vfx, _point, _animator, _trigger); }

protected:
    void HandleAttributeAdding(const Type& tag, Attribute& attribute) override {
        if (!tag.IsA(TypeOf<EffectsTag>()) || !attribute.GetType().IsA(*_effect)) return;
        if (!_sound.empty()) Legacy::AudioManager::Play(_sound);
        if (_point) _vfxFactory->SpawnVFXRotation(_vfx, *_point).Forget();
        if (_animator) _animator->SetTrigger(_trigger);
    }

private:
    void Construct(FactoriesManager& factories) { _vfxFactory = &factories.GetFactory<VFXFactory>(); }

    const Type* _effect = &TypeOf<DeathAttribute>();
    std::string _sound, _vfx, _trigger;
    Ref<Transform> _point;  // where the visual effect appears
    Ref<Animator> _animator;
    VFXFactory* _vfxFactory = nullptr;
};
REGISTER(EffectCue)

// The bar floats above a unit that has lost health, and faces the camera.
class OverheadHealthBar : public AttributeHandler {
    REFLECTED(OverheadHealthBar, AttributeHandler)
    static void Describe(Fields<OverheadHealthBar>& fields) { FIELDS(_bar, _fill); }

protected:
    void OnEnable() override {
        AttributeHandler::OnEnable();
        const auto& health = *RequireAttribute<CharacteristicsTag, HealthAttribute>(*_attributable);
        WhileEnabled(health.OnValueChanged.Subscribe([this, &health](float) { Show(health); }));
        Show(health);
    }

    void OnLateUpdate() override {
        if (!_bar->IsActiveSelf()) return;
        if (const Camera* camera = Camera::GetMain())
            _bar->GetTransform().SetRotation(camera->GetTransform().GetRotation());
    }

private:
    void Show(const HealthAttribute& health) const {
        const float share = InverseLerp(0, health.MaxValue(), health.Value());
        _bar->SetActive(share > 0 && share < 1);
        if (share > 0) _fill->SetLocalScale({share, 1, 1});
    }

    Ref<SceneObject> _bar;
    Ref<Transform> _fill;  // Its origin is its left end.
};
REGISTER(OverheadHealthBar)

}  // namespace game
