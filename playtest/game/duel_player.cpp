/*
 * Plays a duel by feeding touches to the game's input, with one decision for each call of Play.
 * While the scope is active Aim steers it with swipes and shoots by lifting the finger; while the
 * joystick is active Hide pushes it towards a pickup or a covered place; otherwise the finger is
 * off the screen. What he sees goes through a queue of looks, so that he acts on it only after his
 * reaction time. All times are those of the game's clock, and a zero in `_hidesSince` or
 * `_isOnTargetSince` means that the state hasn't begun.
 */
#include "playtest/game/duel_player.h"

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/physics/physics_world.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "engine/ui/rect_transform.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/opponents/scanners/player_scanner.h"
#include "game/duel/shots/collectable.h"
#include "game/duel/turns/square_joystick.h"

namespace game {

namespace {

constexpr int Cover = 6, Body = 7;  // layers
constexpr float OpponentZ = 200;
constexpr float FollowsWithin = 0.2f;  // seconds in which the finger makes up for most of what is missing
constexpr float ScopeFollows = 0.1f;   // and the scope after it
constexpr float TimeForPickups = 6;    // seconds: he dares to be late

}  // namespace

DuelPlayer::DuelPlayer(Application& application, uint64_t seed, Skill skill)
    : _application(application), _chance(seed), _skill(skill) {}

double DuelPlayer::Now() const { return _application.clock->GetTime(); }

void DuelPlayer::Touch(vec2 position) {
    _finger = position;
    _application.input->Feed(FingerSample{.touching = true, .position = position});
}

void DuelPlayer::Lift() {
    // The last sample repeats the place of the last touch, so lifting adds no swipe. Without a
    // finger on the screen nothing is fed, and a second call does no harm.
    if (_finger) _application.input->Feed(FingerSample{.touching = false, .position = *_finger});
    _finger.reset();
}

// A search of the scenes walks through every block of both walls, which is too slow for each frame.
void DuelPlayer::FindDuel() {
    // Scope and joystick take turns at being active, so inactive objects must be searched too.
    const Scenes& scenes = *_application.scenes;
    _scope = scenes.FindObject("Hud/Scope", Inactive::Include);
    _player = scenes.FindObject("Duel/Player", Inactive::Include);
    _opponent = scenes.FindObject("Duel/Opponent", Inactive::Include);
    _joystick = scenes.FindComponents<Legacy::SquareJoystick>(Inactive::Include).at(0);
}

void DuelPlayer::Play() {
    if (!_scope) FindDuel();
    if (_scope->IsActive()) return Aim();
    // Old looks would otherwise pass for things seen a moment ago when the scope opens again.
    _looks.clear();
    _target.reset();
    if (_joystick->GetObject().IsActive() && _joystick->IsActive()) return Hide();
    _hidesSince = 0;
    Lift();
}

// ---- in the scope

std::optional<vec3> DuelPlayer::FindOpponent() const {
    const vec3 eye = Camera::GetMain()->GetTransform().GetPosition();
    for (const char* part : {"Chest", "Head", "Hips", "LeftUpperLeg", "RightUpperLeg", "LeftUpperArm", "RightUpperArm",
                             "LeftLowerLeg", "RightLowerLeg"}) {
        const vec3 point = _opponent->FindBelow(part)->GetTransform().GetPosition() + vec3(0, 0.15f, 0);
        const auto hit = _application.physics->RayCast({eye, Normalize(point - eye)}, PhysicsWorld::Endless,
                                                       LayerBit(Cover) | LayerBit(Body));
        // The first thing that the ray meets must be a body, and on the far side: one nearer than
        // z = 100 isn't the opponent.
        if (!hit || hit->layer != Body || hit->point.z < OpponentZ / 2) continue;
        constexpr float BelowHead = 0.35f;  // wood and stone don't stop a bullet, and there is more to hit
        return std::string_view(part) == "Head" ? hit->point - vec3(0, BelowHead, 0) : hit->point;
    }
    return {};
}

// Who can't be seen is where the cover is high.
vec3 DuelPlayer::Guess() {
    const vec3 eye = Camera::GetMain()->GetTransform().GetPosition();
    // Draws places for a head until cover hides one, then aims 0.5 to 0.8 below it, at a height of
    // 0.6 to 0.9. After 100 failures he takes the middle.
    for (int i = 0; i < 100; ++i) {
        const vec3 head(_chance.Range(-8.f, 8.f), 1.4f, OpponentZ);
        if (_application.physics->RayCast({eye, Normalize(head - eye)}, OpponentZ, LayerBit(Cover)))
            return head - vec3(0, _chance.Range(0.5f, 0.8f), 0);
    }
    return {0, 0.7f, OpponentZ};
}

// How far the opponent will have run until a bullet is there, as far as a moment tells.
float DuelPlayer::GetLead() const {
    constexpr size_t Moment = 5;    // frames
    constexpr float Flight = 0.3f;  // seconds
    if (_looks.size() <= Moment || !_looks[Moment].opponent) return 0;
    const auto seconds = static_cast<float>(_looks[Moment].time - _looks[0].time);
    // The speed is that of his middle, because the visible part can change from look to look. With
    // the default reaction the delays add up to 0.85 s, so an opponent who runs 2 metres a second
    // is led by 1.7 metres.
    return (_looks[Moment].x - _looks[0].x) / seconds * (_skill.reaction + FollowsWithin + ScopeFollows + Flight);
}

void DuelPlayer::Aim() {
    constexpr float DegreesOfScreen = 6;    // that a swipe over the whole screen turns
    constexpr float CloseEnough = 0.2f;     // metres
    constexpr float NobodyWaitsLonger = 5;  // seconds: then he dares more and more
    const Clock& clock = *_application.clock;
    const float seconds = clock.GetDelta();

    _looks.push_back({Now(), FindOpponent(), _opponent->GetTransform().GetPosition().x});
    // The front becomes the newest look that is at least as old as his reaction: with 0.25 s and
    // 30 frames a second, the one of 8 frames ago. Until there is one he has seen nothing.
    std::optional<vec3> seen;
    while (_looks.size() > 1 && _looks[1].time <= Now() - _skill.reaction) _looks.pop_front();
    if (_looks.front().time <= Now() - _skill.reaction) seen = _looks.front().opponent;
    if (seen) seen->x += GetLead();
    // This comes after the looks are gathered, so he keeps watching while his finger rests.
    if (Now() < _restsUntil) return;

    const vec2 screen(_application.screen.size);
    if (!_finger) {
        Touch(screen * vec2(0.5f, 0.35f));
        // The error is drawn once for each touch, so the aim is off but doesn't tremble. Two draws
        // are added to make small errors likelier: with 0.2 it is at most 0.4 metres along each
        // axis.
        _error = vec2(_chance.Range(-1.f, 1.f) + _chance.Range(-1.f, 1.f),
                      _chance.Range(-1.f, 1.f) + _chance.Range(-1.f, 1.f)) *
                 _skill.aimError;
        _targetTime = Now();
        _isOnTargetSince = 0;
        _aimsSince = Now();
        _target.reset();
        return;
    }
    if (seen) {
        _target = seen;
        _targetTime = Now();
    }
    const bool isImpatient = Now() - _targetTime > _skill.patience;
    // A target that has gone out of sight is kept, and he shoots at where he last believed it. He
    // guesses only when this touch has had none.
    if (!_target && isImpatient) _target = Guess();
    if (!_target) return Touch(*_finger);

    const Camera& camera = *Camera::GetMain();
    const auto& dot = static_cast<const RectTransform&>(_scope->FindBelow("Dot")->GetTransform());
    const vec3 wanted = camera.WorldToScreen(*_target + vec3(_error, 0));
    const vec2 missing = vec2(wanted) - dot.LocalToScreen(dot.GetRect().GetCenter());
    const float pixelsPerMetre = camera.WorldToScreen(*_target + vec3(0, 1, 0)).y - camera.WorldToScreen(*_target).y;
    // Pixels become degrees, and the swipe below turns these into a part of the screen. At a field
    // of 10 degrees and a height of 1000, 50 pixels are 0.5 degrees, a twelfth of the screen, of
    // which a frame of 1/30 s covers a sixth.
    const vec2 degrees = missing * (camera.fieldOfView / screen.y);

    // Stays 1 for five seconds. After ten it is 2, and its square widens the tolerance from 0.2 to
    // 0.8 metres.
    const float daring = std::max(1.f, static_cast<float>(Now() - _aimsSince) / NobodyWaitsLonger);
    const bool isOnTarget = glm::length(missing) < CloseEnough * daring * daring * pixelsPerMetre;
    if (!isOnTarget) _isOnTargetSince = 0;
    if (isOnTarget && _isOnTargetSince == 0) _isOnTargetSince = Now();
    if (isOnTarget && Now() - _isOnTargetSince > 0.05 && (seen || isImpatient)) {
        Lift();
        _restsUntil = Now() + _chance.Range(0.6f, 1.2f);
        return;
    }
    Touch(*_finger + degrees / DegreesOfScreen * screen * std::min(1.f, seconds / FollowsWithin));
}

// ---- behind his cover

float DuelPlayer::ChoosePlace() {
    const float x = _player->GetTransform().GetPosition().x;
    if (Now() - _hidesSince < TimeForPickups) {
        std::optional<float> nearest;
        for (const Legacy::Collectable* pickup : _application.scenes->FindComponents<Legacy::Collectable>()) {
            const float place = pickup->GetTransform().GetPosition().x;
            // Pickups 7 or more from the middle are left alone. If none remains, he looks for
            // cover at once.
            if (std::abs(place) < 7 && (!nearest || std::abs(place - x) < std::abs(*nearest - x))) nearest = place;
        }
        if (nearest) return *nearest;
    }
    const bool wantsToStand = _chance.Range(0, 2) == 1;
    const auto covered = _application.scenes->FindComponents<Legacy::PlayerScanner>().at(0)->GetMap().GetSafeSegments(
        wantsToStand ? 0.5f : 0, 0.5f);
    if (covered.empty()) return 0;
    const auto distance = [x](const Legacy::Segment& segment) { return Legacy::GetDistanceToSegment(x, segment); };
    const Legacy::Segment place = *std::ranges::min_element(covered, {}, distance);
    // Keeps 0.4 away from both ends: a segment from 1 to 3 gives 1.4 to 2.6. One that is too short
    // for that, such as 1 to 1.5, gives just 1.4.
    return _chance.Range(place.x + 0.4f, std::max(place.x + 0.4f, place.y - 0.4f));
}

void DuelPlayer::Hide() {
    if (_hidesSince == 0) {
        _hidesSince = Now();
        _nextMove = Now() + _skill.reaction;
        return Lift();
    }
    if (Now() >= _nextMove) {
        _place = ChoosePlace();
        const bool isLooting = Now() - _hidesSince < TimeForPickups;
        // During the time for pickups he chooses anew every 0.3 s, since they can appear or be
        // gone; later he stays for 2 to 5 s.
        _nextMove = isLooting ? Now() + 0.3 : Now() + _chance.Range(2.f, 5.f);
    }
    const float x = _player->GetTransform().GetPosition().x;
    const float way = _place - x;
    // Within 0.25 of the place he stops going sideways, or he would sway around it. The stick
    // points down as soon as he is nearer than 1.5, so he covers the last stretch with it lowered.
    const vec2 direction(std::abs(way) < 0.25f ? 0.f : way > 0 ? 1.f : -1.f, std::abs(way) < 1.5f ? -1.f : 0.6f);
    const auto& pad = static_cast<const RectTransform&>(_joystick->GetTransform());
    // The edge of the pad is at 0.5 of its size from the centre, so 0.45 keeps the finger just
    // inside.
    Touch(pad.LocalToScreen(pad.GetRect().GetCenter() + direction * pad.GetRect().GetSize() * 0.45f));
}

}  // namespace game
