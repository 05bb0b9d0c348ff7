/*
 * Spawns up to MaxImages icons at a start point, fades and scales them in together, then sends
 * each one on its own flight to a target in the world. CurrencyAnimation::Initialize builds the
 * icons and starts PopUpAndFly, which gives each icon a callback that counts landings. Once all
 * have landed the object deactivates itself, which destroys the icons through OnDisable, and then
 * runs the caller's callback. A CurrencyImage needs its target from Initialize before Move is
 * called.
 */
#include "game/items/counters/currency_animation.h"

#include <algorithm>
#include <numbers>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "engine/tween/transform_tweens.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/items_config.h"
#include "game/presentation/audio/audio_manager.h"

namespace game {

REGISTER(CurrencyImage)
REGISTER(CurrencyAnimation)

namespace {
// From 0 to 1 with a gentle start and end.
float Smooth(float t) { return t * t * (3 - 2 * t); }
}  // namespace

// ---- CurrencyImage

void CurrencyImage::Describe(Fields<CurrencyImage>& fields) { FIELDS(_rect, _image, _particle, _extraParticle); }

// Switches the image on because Fly ends by switching it off, and hides both particle effects
// until Fly picks one.
void CurrencyImage::OnEnable() {
    _image->SetEnabled(true);
    _rect->SetLocalRotation(Euler(0, 0, Random::Current().looks.Range(0.f, 360.f)));
    for (const auto& particle : {_particle, _extraParticle})
        if (particle) particle->GetObject().SetActive(false);
}

void CurrencyImage::Initialize(const ItemData& item, const glm::vec3& target) {
    _targetPosition = target;
    // An item without a sprite attribute keeps the sprite of the template.
    if (const auto* icon = item.GetAttribute<StaticsTag, SpriteAttribute>()) _image->SetSprite(icon->Value().Get());
}

void CurrencyImage::Move(std::function<void()> landed, int index, int max, bool extra) {
    StartSequence(Fly(std::move(landed), index, max, extra));
}

Task<> CurrencyImage::Fly(std::function<void()> landed, int index, int max, bool extra) {
    RandomStream& random = Random::Current().looks;
    const float duration = 0.8f + random.Range(-0.1f, 0.1f), radius = random.Range(0.5f, 2.f);
    const float pause = random.Range(0.15f, 0.25f);
    // With max 4, index 1 gets 90 degrees, give or take 10. The test also keeps a single icon,
    // which has index 0 and max 0, from dividing by zero.
    const float degrees = max > 0 ? 360.f * float(index) / float(max) + random.Range(-10.f, 10.f) : 0;
    if (ParticleEffect* particle = (extra ? _extraParticle : _particle).Get()) {
        particle->GetObject().SetActive(true);
        particle->Play();
    }

    // All lengths are those of the world. One icon alone stays where it is.
    constexpr float KickSeconds = 0.65f;
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const glm::vec3 start = _rect->GetPosition();
    const glm::vec3 kick = max > 0 ? radius * glm::vec3(std::cos(angle), std::sin(angle), 0) : glm::vec3(0);
    co_await Tween::Between(*this, 0.f, 1.f, KickSeconds,
                            [=, this](float t) { _rect->SetPosition(start + kick * Smooth(t)); })
        .With(Ease::Linear)
        .Unscaled();
    co_await Seconds(pause);

    // Each axis has its own pace, which bends the way. In the second half it shrinks to a quarter.
    const glm::vec3 from = _rect->GetPosition(), way = _targetPosition - from;
    const glm::vec3 scale = _image->GetTransform().GetLocalScale();
    co_await Tween::Between(
        *this, 0.f, 1.f, duration,
        [=, this](float t) {
            // At t = 0.5, x has covered 0.875 of its way but y and z only half of theirs. All
            // three reach 1 together, so the bent path still ends on the target.
            _rect->SetPosition(from + way * glm::vec3(Eased(Ease::OutCubic, t), Eased(Ease::InOutSine, t), t));
            // The factor is 1 up to t = 0.5, 0.625 at t = 0.75 and 0.25 at the end.
            _image->GetTransform().SetLocalScale(scale * (1 - 0.75f * std::clamp((t - 0.5f) * 2, 0.f, 1.f)));
        })
        .With(Ease::Linear)
        .Unscaled();
    _rect->SetPosition(_targetPosition);
    _image->SetEnabled(false);
    landed();
}

// ---- CurrencyAnimation

void CurrencyAnimation::Describe(Fields<CurrencyAnimation>& fields) {
    FIELDS(_currencyImageTemplate, _alphaGroup, _scaleCurve);
}

void CurrencyAnimation::Initialize(const ItemData& item, int amount, Transform& start, const glm::vec3& target,
                                   Completed complete, std::optional<ProggresInfo> lastValue, bool extra) {
    _completeAction = std::move(complete);
    _lastValue = lastValue;
    _extra = extra;
    // Stopping must come first, or it would end the run that starts next. The icons are added
    // after that start, which works because PopUpAndFly waits at least one frame before it counts
    // the list.
    StopSequences();
    StartSequence(PopUpAndFly());
    for (int i = 0; i < std::min(amount, MaxImages); ++i) {
        SceneObject& object = SceneObject::Instantiate(_currencyImageTemplate->GetObject(), &GetObject());
        auto& image = *object.GetComponent<CurrencyImage>();
        image.Initialize(item, target);
        RectTransform& rect = image.GetRect();
        rect.SetAnchoredPosition({0, 0});
        // The icon goes under `start` just to take its place: zeroed there, then moved back with
        // its world position kept. With an inactive `start` it begins at the zero position of this
        // object instead.
        if (start.GetObject().IsActive()) {
            object.SetParent(&start.GetObject(), Keep::World);
            rect.SetAnchoredPosition({0, 0});
            object.SetParent(&GetObject(), Keep::World);
        }
        rect.SetLocalRotation(Euler(0, 0, Random::Current().looks.Range(-15.f, 15.f)));
        _currencyImagesList.emplace_back(&image);
    }
    Legacy::AudioManager::Play("UI_SpawnCurrency");
}

void CurrencyAnimation::SetLook(float opacity, float scale) {
    _alphaGroup->SetAlpha(opacity);
    for (const auto& image : _currencyImagesList) image->GetRect().SetLocalScale(glm::vec3(scale));
}

Task<> CurrencyAnimation::PopUpAndFly() {
    constexpr float PopUpSeconds = 0.5f;
    // Opacity runs from 0 at the start through 0.5 when 0.25 seconds remain. The curve turns that
    // opacity, not the time, into the scale.
    for (float remaining = PopUpSeconds; remaining > 0;) {
        const float opacity = 1 - Smooth(remaining / PopUpSeconds);
        SetLook(opacity, _scaleCurve.At(opacity));
        remaining -= Clock::Current().GetUnscaledDelta();
        co_await NextFrame();
    }
    // The loop ends before it shows a finished state, so the full look is set here, whatever value
    // the curve ends on.
    SetLook(1, 1);

    _moveCompleteCount = 0;
    const int count = int(_currencyImagesList.size());
    for (int i = 0; i < count; ++i)
        _currencyImagesList[i]->Move([this] { ++_moveCompleteCount; }, i, count - 1, _extra);
    // With an amount of 0 or less there are no icons, and the animation still completes after the
    // pop-up.
    if (count > 0) co_await Until([this, count] { return _moveCompleteCount >= count; });

    // Deactivation hands the fly-in back, and the next user may begin within the callback.
    const Completed complete = std::exchange(_completeAction, {});
    const std::optional<ProggresInfo> lastValue = _lastValue;
    GetObject().SetActive(false);
    if (complete) complete(lastValue);
}

void CurrencyAnimation::OnDisable() {
    Release();
    // Initialize only appends to the list, so it has to be empty before the next use.
    for (; !_currencyImagesList.empty(); _currencyImagesList.pop_back())
        if (const auto& image = _currencyImagesList.back()) image->GetObject().Destroy();
}

}  // namespace game
