/*
 * Turns each loss of health into a brief white flash on the unit. The handler compares every new
 * health value with the last one and, when it is lower, runs a sequence that takes "_Whiteness"
 * down to 0 through the property block controllers. The follower reads the same value from its
 * leading renderer in the late update and copies it to the renderers below its own object.
 */
#include "game/figures/hit_effects/render_damage_vfx_handler.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/presentation/effects/property_block_controller.h"

namespace game {
REGISTER(RenderDamageVFXHandler)
REGISTER(WhitenessFollower)

constexpr std::string_view Whiteness = "_Whiteness";

void RenderDamageVFXHandler::Describe(Fields<RenderDamageVFXHandler>& fields) {
    FIELDS(_propertyBlockControllers, _duration);
}

void RenderDamageVFXHandler::OnEnable() {
    AttributeHandler::OnEnable();
    const auto& health = _attributable->GetOrAddAttribute<CharacteristicsTag, HealthAttribute>();
    // With the field's initial 0, a first change from 100 to 80 would not count as a loss.
    _lastHealth = health.Value();
    SetWhiteness(0);
    WhileEnabled(health.OnValueChanged.Subscribe([this](float value) { HandleHealthChanges(value); }));
}

void RenderDamageVFXHandler::HandleHealthChanges(float health) {
    if (health < _lastHealth) {
        // Two flashes at once would overwrite each other's level, so a new hit starts again from
        // full white.
        StopSequence(_lastRoutine);
        if (GetObject().IsActive()) _lastRoutine = StartSequence(Flash());
    }
    _lastHealth = health;
}

Task<> RenderDamageVFXHandler::Flash() {
    constexpr float ShortestDuration = 0.001f;
    // With 0.5 s the level falls by 2 a second, so a frame of 0.1 s takes it from 1 to 0.8. The
    // lower bound prevents a division by zero.
    const float speed = 1 / std::max(_duration, ShortestDuration);
    for (float level = 1; level > 0;) {
        level = MoveToward(level, 0.f, Clock::Current().GetDelta() * speed);
        SetWhiteness(level);
        co_await NextFrame();
    }
}

void RenderDamageVFXHandler::SetWhiteness(float value) {
    for (const auto& controller : _propertyBlockControllers) controller->SetFloat(Whiteness, Clamp01(value));
    for (const auto& controller : _propertyBlockControllers) controller->ApplyPropertyBlocks();
}

// ---- WhitenessFollower

void WhitenessFollower::Describe(Fields<WhitenessFollower>& fields) { FIELDS(_leader); }

void WhitenessFollower::OnLateUpdate() { Show(_leader->GetValues(0).GetFloat(Whiteness)); }

void WhitenessFollower::Show(float whiteness) {
    // The list is rebuilt in each late update, so a renderer that has left the figure loses its
    // whiteness here and a new one gets it below.
    for (const auto& renderer : _whitened)
        if (renderer) renderer->GetValues().Remove(Whiteness);
    _whitened.clear();
    if (whiteness == 0) return;
    for (Renderer* renderer : GetObject().GetComponentsInChildren<Renderer>()) {
        renderer->GetValues().SetFloat(Whiteness, whiteness);
        _whitened.emplace_back(renderer);
    }
}

}  // namespace game
