#include "game/duel/shots/collectable.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/shots/collectables.h"
#include "game/services/scene_data/data_manager.h"

namespace game::Legacy {

REGISTER(Collectable)
void Collectable::Describe(Fields<Collectable>& fields) {
    fields("_type", &Collectable::_type)("_visualContainer", &Collectable::_visualContainer);
    fields("_canvasGroup", &Collectable::_canvasGroup)("_text", &Collectable::_text);
}

void Collectable::Init(const vec3& position) {
    _basePos = position;
    _pickedUp = false;
    _time = position.x;                 // so that they don't float in step
    Tween::KillAll(*_visualContainer);  // it may just have vanished
    _visualContainer->SetLocalPosition(vec3(0));
    _visualContainer->SetLocalScale(vec3(1));
    _canvasGroup->GetObject().SetActive(false);
    OnUpdate();
    GetObject().SetActive(true);
}

void Collectable::OnUpdate() {
    if (_pickedUp) return;
    constexpr float Pace = 1.5f, Height = 0.1f, Swing = 0.2f, Turn = 40;
    _time += Clock::Current().GetDelta() * Pace;
    const float wave = static_cast<float>(std::sin(_time));
    GetTransform().SetPosition(_basePos + vec3(0, Height + Swing * wave, 0));
    _visualContainer->SetLocalEulerAngles({0, Repeat(static_cast<float>(_time) * Turn, 360), 0});
}

void Collectable::OnTriggerEnter(Collider& other) {
    const Unit* unit = other.GetObject().GetComponentInParents<Unit>();
    if (_pickedUp || !unit || unit->Phase() == UnitPhase::GotHit) return;
    _pickedUp = true;
    StartSequence(Vanish(GetObject().GetComponentInParents<Collectables>()->PickedUp(_type)));
}

Task<> Collectable::Vanish(int32_t value) {
    constexpr float Duration = 0.25f, Growing = 0.3f;  // of it
    MoveLocalTo(*_visualContainer, {0, 0.5f, 0}, Duration).With(Ease::Linear);
    co_await ScaleTo(*_visualContainer, 1.3f, Duration * Growing).With(Ease::Linear);
    co_await ScaleTo(*_visualContainer, 0, Duration * (1 - Growing)).With(Ease::Linear);

    constexpr float Appearing = 0.25f, Rising = 1, Fading = 0.5f;
    Transform& view = _canvasGroup->GetTransform();
    if (const auto* head = _dataManager->GetData<Transform>("PlayerHeadTransform"))
        view.SetPosition(head->GetPosition());
    _text->SetText(Format("+{0}", value));
    _text->GetTransform().SetLocalScale(vec3(0));
    _canvasGroup->SetAlpha(1);
    _canvasGroup->GetObject().SetActive(true);
    co_await ScaleTo(_text->GetTransform(), 1, Appearing);
    MoveTo(view, view.GetPosition() + WorldUp, Rising).With(Ease::Linear);
    co_await FadeTo(*_canvasGroup, 0, Fading).With(Ease::Linear).After(Appearing);
    GetObject().SetActive(false);
}

}  // namespace game::Legacy
