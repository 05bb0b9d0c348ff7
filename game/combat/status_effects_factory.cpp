/*
 * Supplies status effects by id and reuses the returned ones. A request takes the oldest pooled
 * instance or copies the configured original, then gives it the values of its data, injects it and
 * adds the stacks attribute. A returned effect is reset and filed under the id that it carries
 * itself.
 */
#include "game/combat/status_effects_factory.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"

namespace game {

REGISTER(StatusEffectsFactory)
void StatusEffectsFactory::Describe(Fields<StatusEffectsFactory>& fields) { FIELDS(_statusEffects); }

std::shared_ptr<IStatusEffect> StatusEffectsFactory::GetStatusEffect(int32_t id, int /*level*/) {
    const auto* original = _statusEffects.Find(id);
    if (!original) return nullptr;
    const StatusEffectData* data = _statusEffectsManager->GetStatusEffectData(id);
    // An unknown id gives none, but an effect that is configured without values is a mistake in
    // the content.
    if (!data) throw std::runtime_error("no values for the status effect " + std::to_string(id));

    std::shared_ptr<BasicStatusEffect> effect;
    if (auto& pool = _pooledStatusEffects[id]; !pool.empty()) {
        effect = std::move(pool.front());
        pool.erase(pool.begin());
    } else {
        effect = std::dynamic_pointer_cast<BasicStatusEffect>((*original)->CopyInstance());
    }
    // Pooled effects pass here too, so they start from the configured values like new ones.
    effect->CopyAttributes(*data);
    _container->Inject(*effect);
    effect->AddAttribute<DynamicsTag, StacksAmountAttribute>();
    return effect;
}

void StatusEffectsFactory::ReleaseStatusEffect(const std::shared_ptr<IStatusEffect>& effect) {
    const auto released = std::dynamic_pointer_cast<BasicStatusEffect>(effect);
    if (!released) return;
    const auto* id = released->GetAttribute<StaticsTag, UIDAttribute>();
    if (!id) return;
    auto& pool = _pooledStatusEffects[id->Value().Id()];
    // An effect released twice is pooled once; otherwise two units could be handed the same
    // instance.
    if (std::ranges::find(pool, released) != pool.end()) return;
    released->Release();
    pool.push_back(released);
}

}  // namespace game
