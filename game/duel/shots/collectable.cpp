/*
 * Runs an item through its life: Init places it and lets it bob, a touch by the player's unit
 * collects it, and Vanish shrinks it, shows its value and returns it to the pool. One animation
 * runs at a time, and starting another stops the one before. The flag for being picked up guards
 * against collecting twice, and Init clears it for the next use.
 */
#include "game/duel/shots/collectable.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/collectable_pool.h"
#include "game/duel/shots/collectables.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

REGISTER(Collectable)
void Collectable::Describe(Fields<Collectable>& fields) {
    FIELDS(_type, _size, _trigger, _uiView, _text, _visualContainer, _canvasGroup);
}

void Collectable::Init(const vec3& position, CollectablePool& pool, DataManager& dataManager) {
    _pool = &pool;
    _dataManager = &dataManager;
    _basePos = position;
    // Items at x 1 and x 3 are 2 radians apart in their bobbing and 80 degrees in their turning.
    _floatPhase = position.x;
    _pickedUp = false;
    GetTransform().SetPosition(position);
    GetTransform().SetLocalScale(vec3(_size));
    _visualContainer->SetLocalScale(vec3(1));
    _trigger->SetEnabled(true);
    _uiView->GetObject().SetActive(false);
    // ShowValue leaves the text faded out, so a reused item would show nothing without this.
    _canvasGroup->SetAlpha(1);
    Animate(Bob());
}

void Collectable::Activate(bool active) {
    if (active) return;
    constexpr vec3 FarAway{-1000, 100, 100};
    // Bob writes the position every frame and would bring the item back from where it is parked.
    StopSequence(_animRoutine);
    GetTransform().SetPosition(FarAway);
    _visualContainer->SetLocalScale(vec3(1));
    _visualContainer->SetLocalPosition(vec3(0));
    _uiView->SetLocalPosition(vec3(0));
    _pickedUp = true;
    _trigger->SetEnabled(false);
}

void Collectable::Animate(Task<> animation) {
    StopSequence(_animRoutine);
    _animRoutine = StartSequence(std::move(animation));
}

Task<> Collectable::Bob() {
    constexpr float Pace = 1.5f, Height = 0.1f, Swing = 0.2f, Turn = 40;
    for (float time = 0;;) {
        time += Clock::Current().GetDelta() * Pace;
        // The item moves between 0.1 below and 0.3 above its base position.
        GetTransform().SetPosition(_basePos + vec3(0, Height + Swing * std::sin(time + _floatPhase), 0));
        _visualContainer->SetLocalEulerAngles({0, Repeat((time + _floatPhase) * Turn, 360), 0});
        co_await NextFrame();
    }
}

void Collectable::OnTriggerEnter(Collider& other) {
    const Unit* unit = other.GetObject().GetComponentInParents<Unit>();
    // The opponent, and a player who has just been hit, collect nothing.
    if (_pickedUp || !unit || unit->IsEnemy() || unit->Phase() == UnitPhase::GotHit) return;
    // Set before anything else happens, so that a second touch is ignored.
    _pickedUp = true;
    _trigger->SetEnabled(false);
    _collectables->PickedUp(*this);
    // Replaces Bob, which would go on moving the item.
    Animate(Vanish());
}

Task<> Collectable::Vanish() {
    constexpr float Duration = 0.25f, Height = 0.5f, Peak = 1.3f;
    constexpr float Growing = 0.3f;  // of the duration
    const vec3 start = _visualContainer->GetPosition();
    for (float time = 0; time < Duration; time += Clock::Current().GetDelta()) {
        const float t = time / Duration;
        // Swells to 1.3 in the first 30% of the time, then shrinks to nothing: the scale is 1.15
        // at t 0.15 and 0.65 at t 0.65.
        const float scale = t < Growing ? Lerp(1.f, Peak, t / Growing) : Lerp(Peak, 0.f, InverseLerp(Growing, 1, t));
        _visualContainer->SetPosition(start + WorldUp * (Height * t));
        _visualContainer->SetLocalScale(vec3(scale));
        co_await NextFrame();
    }
    // The loop ends before t reaches 1, so the scale may not have come down to 0 yet.
    _visualContainer->SetLocalScale(vec3(0));
    co_await ShowValue();
    // Comes last because Activate(false) stops the running animation, and the text is part of it.
    _pool->Return(*this);
}

Task<> Collectable::ShowValue() {
    constexpr float Appearing = 0.25f, Rising = 1;  // seconds
    // Without a head in the data, the text rises from where it already is.
    if (const auto* head = _dataManager->GetData<Transform>("PlayerHeadTransform"))
        _uiView->SetPosition(head->GetPosition());
    _text->SetText(Format("+{0}", Value));
    _uiView->GetObject().SetActive(true);
    for (float time = 0; time < Appearing; time += Clock::Current().GetDelta()) {
        _uiView->SetLocalScale(vec3(time / Appearing));
        co_await NextFrame();
    }
    _uiView->SetLocalScale(vec3(1));

    const vec3 start = _uiView->GetPosition();
    for (float time = 0; time < Rising; time += Clock::Current().GetDelta()) {
        _uiView->SetPosition(start + WorldUp * time);
        // The text stays opaque for the first 0.25 s and is gone at 0.75 s, before it stops
        // rising.
        _canvasGroup->SetAlpha(Clamp01(1.5f - 2 * time));
        co_await NextFrame();
    }
    _uiView->GetObject().SetActive(false);
}

}  // namespace game::Legacy
