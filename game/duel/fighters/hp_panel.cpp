/*
 * SetMaxHP fills the panel, and Change then compares each new health with the one shown to get the
 * number that pops up. Damages that follow closely are added up in _previousValue, while a heal is
 * shown alone and leaves that sum untouched. A new number replaces the animation of the one
 * before.
 */
#include "game/duel/fighters/hp_panel.h"

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui_tweens.h"

namespace game::Legacy {

REGISTER(HPPanel)
void HPPanel::Describe(Fields<HPPanel>& fields) {
    FIELDS(_hpBar, _nickname, _hpText, _hpDeltaText, _cups, _avatar, _hpDeltaCanvasGroup, _healColor, _damageColor);
    FIELDS(_bounceDuration, _visibleDuration, _fadeDuration);
}

void HPPanel::SetInfo(const std::string& nickname, Sprite* avatar, int32_t totalCups) {
    for (const Ref<Label>& label : _nickname) label->SetText(nickname);
    _cups->SetText(std::to_string(totalCups));
    _avatar->SetSprite(avatar);
}

void HPPanel::SetMaxHP(int32_t maxHP) {
    // At least 1, because ShowHealth divides by it.
    _maxHP = _currentHP = std::max(maxHP, 1);
    ShowHealth();
    _hpDeltaCanvasGroup->SetAlpha(0);
}

void HPPanel::ShowHealth() {
    _hpText->SetText(std::to_string(_currentHP));
    _hpBar->SetFillAmount(static_cast<float>(_currentHP) / static_cast<float>(_maxHP));
}

void HPPanel::Change(int32_t currentHp) {
    // Taken before the health is cut off at 0, so a change from 10 to -5 counts as -15.
    const int32_t delta = currentHp - _currentHP;
    _currentHP = std::max(currentHp, 0);
    if (delta > 0) {
        ShowDelta("+" + std::to_string(delta), _healColor);
        Log::Info("Heal: " + std::to_string(delta));
    } else if (delta < 0) {
        // A sum of 0 means that no second is running, so this must be asked before the damage is
        // added. From 100 to 80 shows -20, and on to 65 within the second shows -35.
        if (_previousValue == 0) StartSequence(AddDamageUp());
        _previousValue += delta;
        ShowDelta(std::to_string(_previousValue), _damageColor);
        Log::Info("Damage: " + std::to_string(_previousValue));
    }
    ShowHealth();
}

// All damage within a second of the first one is shown as one number.
Task<> HPPanel::AddDamageUp() {
    co_await Seconds(1);
    _previousValue = 0;
}

void HPPanel::ShowDelta(std::string text, const Color& color) {
    const float up = 0.7f * _bounceDuration, down = 0.3f * _bounceDuration;
    // Otherwise the old animation would go on changing the same scale, colour and alpha.
    _sequence.Kill();
    _hpDeltaText->SetText(std::move(text));
    _hpDeltaText->SetColor(color);
    _hpDeltaCanvasGroup->SetAlpha(1);
    Transform& transform = _hpDeltaText->GetTransform();
    transform.SetLocalScale(vec3(0));
    // With the default times it grows for 0.245 seconds, settles for 0.105, stays for 0.9 and
    // fades for 0.35. The colour runs along with the scale.
    _sequence = TweenSequence(*this)
                    .Append(ScaleTo(transform, 1.2f, up).With(Ease::OutBack))
                    .Join(ColorTo(*_hpDeltaText, Color::White, up).With(Ease::OutSine))
                    .Append(ScaleTo(transform, 1, down).With(Ease::InOutSine))
                    .Join(ColorTo(*_hpDeltaText, color, down).With(Ease::InSine))
                    .Wait(_visibleDuration)
                    .Append(FadeTo(*_hpDeltaCanvasGroup, 0, _fadeDuration));
}

}  // namespace game::Legacy
