#pragma once
// The health panel of one fighter: name, picture, power, and what a hit has taken.
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace engine {
class AlphaGroup;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game::Legacy {

class HPPanel : public Component {
    REFLECTED(HPPanel, Component)
    static void Describe(Fields<HPPanel>& fields);

public:
    void SetInfo(const std::string& nickname, Sprite* avatar, int32_t totalCups);
    // Sets the health that is left to the same number. It is at least 1.
    void SetMaxHP(int32_t maxHP);
    void Change(int32_t currentHp);
    int32_t MaxHP() const { return _maxHP; }
    int32_t CurrentHP() const { return _currentHP; }

protected:
    void OnDisable() override { _previousValue = 0; }

private:
    void ShowHealth();
    void ShowDelta(std::string text, const Color& color);
    Task<> AddDamageUp();

    Ref<Image> _hpBar;
    std::vector<Ref<Label>> _nickname;
    Ref<Label> _hpText, _hpDeltaText, _cups;
    Ref<Image> _avatar;
    Ref<AlphaGroup> _hpDeltaCanvasGroup;
    Color _healColor, _damageColor;
    float _bounceDuration = 0.35f, _visibleDuration = 0.9f, _fadeDuration = 0.35f;  // seconds

    int32_t _maxHP = 1;
    int32_t _currentHP = 1;
    int32_t _previousValue = 0;  // negative: the damages that are shown as one
    Tween _sequence;
};

}  // namespace game::Legacy
