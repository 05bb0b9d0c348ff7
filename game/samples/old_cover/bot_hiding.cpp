/*
 * Runs a bot's turn of dodging as sequences. StartHidingPhase starts Loop, which twice a second
 * asks the scanner how visible the bot is and lets random rolls choose a reaction. Shots are only
 * noted by IveBeenShot and weighed in the next pass, while OnBodyHit acts at once. When the
 * scanner finds no safe position at all, the bot falls back on Fever, a chain of random dashes.
 * The end of the phase or a knock-out stops the sequences.
 */
#include "game/samples/old_cover/bot_hiding.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "game/combat/combat_attributes.h"
#include "game/combat/damage.h"
#include "game/core/attributes/tags.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/opponents/chance.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"

namespace game::Legacy {

namespace {

constexpr double PassInterval = 0.5, RestAfterMove = 2;  // in seconds
constexpr float NearShot = 3, NearbyRadius = 1;          // in metres
constexpr int MostStupid = 20;

}  // namespace

REGISTER(BotHiding)
void BotHiding::Describe(Fields<BotHiding>& fields) { FIELDS(zoneScanner, _simpleDamageReceiver, _unit); }

void BotHiding::OnStart() {
    constexpr float ScanZ = -5, CellsPerMetre = 10;
    // The scan covers 20 by 3 metres, which at 10 cells a metre makes 200 by 30 cells.
    zoneScanner->SetMapBounds({-10, 10}, {0, 3}, ScanZ, CellsPerMetre);
    _unit->SetPhase(UnitPhase::Move);
    _fever = false;
}

void BotHiding::StartHidingPhase() {
    _isMoving = _shooted = _knockedOut = false;
    _firstHide = true;
    _unit->SetPhase(UnitPhase::Move);
    StartSequence(Loop());
    // Negative draws become 0, so in about half of the turns he has no whims. Loop waits before it
    // first reads the value, so it may be drawn after the start.
    _stupid = std::max(0, Random::Current().Range(-MostStupid, MostStupid));
}

void BotHiding::EndHidingPhase() {
    _isMoving = false;
    StopSequences();
}

void BotHiding::IveBeenShot(vec2 offset) {
    _shootOffset = offset;
    _shooted = true;
}

void BotHiding::OnBodyHit(HitCollider& col, const RayHit& hit, float impactForce,
                          const std::shared_ptr<AttackData>& attackData, bool knockOut) {
    // Once he is knocked out, further hits do nothing until StartHidingPhase clears the flag.
    if (_knockedOut) return;
    // The rest of the health is worked out before the damage is dealt; read afterwards, it could
    // count the damage twice. Health 30 and damage 45 give -15, which GotHit reports as it is.
    const float left =
        _unit->GetValue<CharacteristicsTag, HealthAttribute>() - attackData->GetValue<DynamicsTag, DamageAttribute>();
    _simpleDamageReceiver->ReceiveDamage(attackData);
    // A knock-out ends the turn even if health is left.
    if (left > 0 && !knockOut) return;
    _knockedOut = true;
    _unit->SetPhase(UnitPhase::GotHit);
    col.ApplyForce(hit, impactForce);
    GotHit.Raise(false, ToInteger(left));
    StopSequences();
}

// ---- deciding

Task<> BotHiding::Loop() {
    while (true) {
        co_await Seconds(PassInterval);
        const VisibleLevel level = zoneScanner->Visible();
        // While he moves, he doesn't count as seen. The flag is taken before the reactions,
        // whereas the whim below reads _isMoving afresh, because a reaction may have set him
        // moving.
        const bool isSeen = level != VisibleLevel::Hidden && !_isMoving;
        const bool isShotNear = _shooted && std::abs(_shootOffset.x) <= NearShot;
        const int whim = Percent();
        if (isSeen) Log::Info(level == VisibleLevel::FullyVisible ? "FullyVisible" : "PartiallyVisible");

        // An earlier search found no safe place, so this turn goes straight to dashing and the
        // loop ends. The flag stays set for later turns until OnStart.
        if (_firstHide && _fever) {
            RestartFever();
            co_return;
        }
        if (_firstHide) HideAnywhere();
        if (isShotNear) ReactToNearShot(level);
        if (isSeen) ReactToBeingSeen(level);
        if (whim < _stupid && !_isMoving) HideOnAWhim(level);
        // A shot counts for one pass only, and the search of the first pass isn't repeated.
        _shooted = _firstHide = false;
    }
}

void BotHiding::ReactToNearShot(VisibleLevel level) {
    const int roll = Percent();
    if (level == VisibleLevel::Hidden && roll <= 20) HideNearby();
    // One roll serves all three cases, and the level lets at most one apply. At a roll of 70 a
    // standing bot reacts here, but a moving one doesn't.
    if (level == VisibleLevel::PartiallyVisible && roll <= (_isMoving ? 50 : 90)) HideNearby();
    // A bot that stands in full view reacts whatever the roll; on the move he does so up to 80.
    if (level == VisibleLevel::FullyVisible && (roll <= 80 || !_isMoving)) HideAnywhere();
}

void BotHiding::ReactToBeingSeen(VisibleLevel level) {
    // This roll is separate from that of ReactToNearShot, so a near shot at a visible bot may
    // trigger both in one pass.
    const int roll = Percent();
    if (level == VisibleLevel::PartiallyVisible && roll <= 80) HideNearby();
    if (level == VisibleLevel::FullyVisible && roll <= 90) HideAnywhere();
}

void BotHiding::HideOnAWhim(VisibleLevel level) {
    const int roll = Percent();
    if (level == VisibleLevel::Hidden && roll <= 20) HideNearby();
    if (level == VisibleLevel::PartiallyVisible && roll <= 50) HideNearby();
    if (level == VisibleLevel::FullyVisible && roll <= 80) HideAnywhere();
}

void BotHiding::HideNearby() {
    if (!zoneScanner->FindNearbySafePositions(GetTransform().GetPosition(), NearbyRadius).empty()) return;
    Log::Info("Нет безопасных точек поблизости — fallback на HideAnywhere");
    HideAnywhere();
}

void BotHiding::HideAnywhere() {
    if (!zoneScanner->FindAnySafePositions().empty()) return;
    Log::Warning("Нет ни одной безопасной позиции на карте!");
    RestartFever();
    _fever = true;
}

std::optional<BotPosePlace> BotHiding::SelectByDirectionPreference(vec2 currentPosition,
                                                                   const std::vector<BotPosePlace>& candidates) {
    return SelectPoseByDirection(currentPosition.x, candidates);
}

// ---- moving

void BotHiding::RestartFever() {
    // The previous dash is stopped first, so that two sequences don't steer the unit at once.
    StopSequence(_feverCoroutine);
    _feverCoroutine = StartDash();
}

SequenceId BotHiding::StartDash() { return StartSequence(Fever()); }

Task<> BotHiding::Fever() {
    constexpr float LowestPosture = -0.6f, ShortDash = 2, Border = 9, LongDash = 8;
    Random& random = Random::Current();
    const float posture = random.Range(LowestPosture, 1.f);
    // The usual dash is short and starts from where he stands: from 8.5, an offset of 1.5 gives
    // 10, cut to 9. The less likely one, whose chance grows with _stupid, picks a point anywhere
    // within 8 metres of the middle.
    const float targetX = Percent() > _stupid
                              ? std::clamp(GetX() + random.Range(-ShortDash, ShortDash), -Border, Border)
                              : random.Range(-LongDash, LongDash);
    co_await WalkTo(targetX, posture);
    StartDash();  // Only the end of the turn stops the dashes after the first.
}

Task<> BotHiding::MoveTo(float targetX, vec2 finalPose, float walkY) {
    co_await WalkTo(targetX, walkY);
    _unit->SetMoveDirection(finalPose, true);
    co_await Seconds(RestAfterMove);
    _isMoving = false;
}

// He faces the player, so his right is the world's left.
Task<> BotHiding::WalkTo(float targetX, float walkY) {
    const float direction = targetX < GetX() ? 1 : -1;
    // The flag stays set when the walk ends, so between dashes Loop still doesn't count him as
    // seen.
    _isMoving = true;
    do {
        _unit->SetMoveDirection({direction, walkY}, false);
        co_await FixedStep();
    } while ((GetX() - targetX) * direction > 0);
}

float BotHiding::GetX() const { return GetTransform().GetPosition().x; }

}  // namespace game::Legacy
