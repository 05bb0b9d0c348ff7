/*
 * Keeps the state of the shot that is hitting, in one WallHitContext and one WallDamageReduction,
 * which the container makes on first use. WallShot::Begin sets the weapon, shot id, blast id and
 * shooter, and the DamageMultiplier functions then weigh the crossed cover and store what it took.
 * Each shot overwrites the last, so cover has to be hit before the next Begin. Pellets of a shell
 * carry a tag until they begin, which gives them their common blast id.
 */
#include "game/walls/wall_shot.h"

#include <algorithm>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/combat/attack.h"
#include "game/combat/unit_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/projectiles/projectile.h"
#include "game/wall_meta/wall_feature.h"

namespace game {

REGISTER(WallHitContext)
REGISTER(WallDamageReduction)

WallHitContext& WallHitContext::Current() { return Application::Current().container->GetOrRegister<WallHitContext>(); }
WallDamageReduction& WallDamageReduction::Current() {
    return Application::Current().container->GetOrRegister<WallDamageReduction>();
}

bool WallShot::IsPlayerShot(const Projectile* projectile) {
    const auto* attacker = projectile ? projectile->GetAttribute<VariablesTag, AttackerAttribute>() : nullptr;
    return attacker && attacker->Value() &&
           attacker->Value()->Attributable().ContainAttribute<ParametersTag, PlayerTypeAttribute>();
}

void WallHitContext::BeginShot(WallWeapon weapon) {
    WallHitContext& context = Current();
    context._weapon = weapon;
    ++context._shotId;
    // The pellets of a shell each begin a shot but share one blast, so a shotgun shot must not
    // open its own.
    if (weapon != WallWeapon::Shotgun) BeginBlast();
}

int32_t WallHitContext::BeginBlast() {
    WallHitContext& context = Current();
    // After blasts 1 and 2, a late pellet can set _blastId back to 1; the next blast is still 3.
    return context._blastId = ++context._lastBlastId;
}

void WallShot::Begin(const Projectile* projectile, WallWeapon weapon) {
    WallHitContext::BeginShot(weapon);
    WallHitContext& context = WallHitContext::Current();
    // A pellet without a tag keeps the blast that was current.
    if (weapon == WallWeapon::Shotgun) context._blastId = context.TakeTag(projectile).value_or(context._blastId);
    context._shooterIsPlayer = IsPlayerShot(projectile);
}

void WallShot::TagPellet(const Projectile* projectile, int32_t blastId) {
    if (!projectile) return;
    WallHitContext& context = WallHitContext::Current();
    context.TakeTag(projectile);  // A pooled pellet that missed still has the tag of its last flight.
    context._pelletBlast.push_back({projectile, blastId});
}

void WallShot::ForgetPellets() { WallHitContext::Current()._pelletBlast.clear(); }

std::optional<int32_t> WallHitContext::TakeTag(const Projectile* pellet) {
    const auto tag = std::ranges::find_if(_pelletBlast, [&](const PelletTag& held) { return held.Pellet == pellet; });
    if (!pellet || tag == _pelletBlast.end()) return std::nullopt;
    const int32_t blastId = tag->BlastId;
    _pelletBlast.erase(tag);
    return blastId;
}

float WallShot::DamageMultiplier(const std::vector<IObjectToHit*>& crossed) {
    // A shot that crosses nothing must not leave the last reduction behind. The level and the
    // frame stay as they were.
    WallDamageReduction::Current()._lastReduction = 0;
    return crossed.empty() ? 1 : 1 - WallDamageReduction::FromHits(crossed);
}

float WallShot::DamageMultiplierSingle(IObjectToHit* crossed) {
    WallDamageReduction::Current()._lastReduction = 0;
    const auto* reducer = dynamic_cast<const IWallDamageReducer*>(crossed);
    if (!reducer || !WallFeature::IsEnabled()) return 1;
    WallDamageReduction::Remember(reducer->DamageReduction(), reducer->WallLevel());
    return 1 - reducer->DamageReduction();
}

void WallShot::MarkReduction(float reduction, int32_t level) {
    if (WallFeature::IsEnabled()) WallDamageReduction::Remember(reduction, level);
}

bool WallHitContext::TryConsumeChunkRoll(int32_t blastId) {
    WallHitContext& context = Current();
    // This is a ring of 16 ids, in which the seventeenth replaces the oldest. Its zeros at the
    // start make id 0 count as used; BeginBlast counts from 1.
    if (std::ranges::count(context._consumed, blastId)) return false;
    context._consumed[context._consumedNext] = blastId;
    context._consumedNext = (context._consumedNext + 1) % context._consumed.size();
    return true;
}

float WallDamageReduction::FromHits(const std::vector<IObjectToHit*>& objectsHit) {
    if (!WallFeature::IsEnabled()) return 0;
    const IWallDamageReducer* strongest = nullptr;
    for (const IObjectToHit* object : objectsHit) {
        const auto* reducer = dynamic_cast<const IWallDamageReducer*>(object);
        // The cast gives null for null entries and for cover that is no reducer, and both are
        // passed over; of equals the first stays. With 0.3 and 0.5 the result is 0.5, so half of
        // the damage remains.
        if (reducer && (!strongest || reducer->DamageReduction() > strongest->DamageReduction())) strongest = reducer;
    }
    const float reduction = strongest ? strongest->DamageReduction() : 0;
    Remember(reduction, strongest ? strongest->WallLevel() : 0);
    return reduction;
}

void WallDamageReduction::Remember(float reduction, int32_t level) {
    WallDamageReduction& last = Current();
    last._lastReduction = reduction;
    last._lastLevel = level;
    last._lastReductionFrame = Clock::Current().GetFrame();
}

}  // namespace game
