/*
 * Turns the sums in an attribute store into texts for the player's power, damage, health and aim.
 * Begin waits for the sums, lets the subclass subscribe through Listen, and makes the first
 * UpdateStat. Afterwards upgrades and the subclass's equipment events lead through UpdateWhenValid
 * to further ones. CardsPowerView also remembers its last total and last difference, which
 * AnimateStat plays back, so UpdateStat has to run before AnimateStat.
 */
#include "game/screens/cards/equipment_stat_views.h"

#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/particles/particle_effect.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/ui.h"
#include "engine/ui/ui_tweens.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/equipment/equipments_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/upgrades/best_weapon.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {

REGISTER(EquipmentStatView)
REGISTER(CardsPowerView)
REGISTER(CardsStatView)

// ---- EquipmentStatView

bool EquipmentStatView::IsValid() const { return ContainAttribute<EffectsTag, InitializedEffectAttribute>(); }

Task<> EquipmentStatView::Begin() {
    co_await Until([this] { return IsValid(); }, UntilDisabled());
    WhileEnabled(_upgradeManager->OnUpgraded.Subscribe([this](const auto&) { UpdateWhenValid().Forget(); }));
    // Listen comes first because CardsPowerView sets _playerBasicHealth there, and its UpdateStat
    // adds that value. The other way round, the first total would lack the health.
    Listen();
    UpdateStat();
}

Task<> EquipmentStatView::UpdateWhenValid() {
    // A change can arrive while the sums aren't marked as initialized, and GetSum throws when a
    // sum is missing.
    co_await Until([this] { return IsValid(); });
    UpdateStat();
}

// The template's body is in this .cpp, so a view in another one can't use it without an explicit
// instantiation here.
template <class TAttribute>
float EquipmentStatView::GetSum() const {
    if (const auto* sum = GetAttribute<CharacteristicsTag, TAttribute>()) return sum->Value();
    throw std::runtime_error(Format("{0} has no {1}.", GetObject().GetPath(), TypeOf<TAttribute>().name));
}

float EquipmentStatView::GetBasicHealth() const {
    const auto players = _unitsManager->GetPlayerDatas();
    if (!players.empty())
        if (const auto* health = players.front()->GetAttribute<CharacteristicsTag, HealthAttribute>())
            return health->Value();
    throw std::runtime_error("The units config has no player with a HealthAttribute.");
}

// ---- CardsPowerView

void CardsPowerView::Describe(Fields<CardsPowerView>& fields) {
    FIELDS(_power, _delta, _nonAnimated, _particleSystem, _icon, _upSprite, _downSprite);
}

void CardsPowerView::Listen() {
    // A weapon's screen puts the weapon into the figure's hands right after equipping it. An update for that slot would
    // erase the change before it is animated.
    WhileEnabled(_equipmentsManager->OnItemEquipped.Subscribe([this](const EquipmentAttribute& slot, bool) {
        if (!Is<FakeWeaponAttribute>(&slot)) UpdateWhenValid().Forget();
    }));
    WhileEnabled(_progressManager->OnLevelUpdate.Subscribe([this] { UpdateStatForLevel(); }));
    _playerBasicHealth = GetBasicHealth();
}

void CardsPowerView::OnDisable() {
    // An interrupted animation can leave a partial scale and alpha, so both are put back. The zero
    // scale is what hides an animated view.
    GetFader().SetAlpha(1);
    if (!_nonAnimated) GetTransform().SetLocalScale(vec3(0));
    _tween.Kill();
}

AlphaGroup& CardsPowerView::GetFader() {
    auto* fader = GetComponent<AlphaGroup>();
    return fader ? *fader : GetObject().AddComponent<AlphaGroup>();
}

void CardsPowerView::UpdateStat() {
    const float total = _playerBasicHealth + GetSum<PowerAttribute>();
    // With a steady 100 health, a rise in power from 50 to 70 takes the total from 150 to 170 and
    // stores a difference of 20. A second call without a change stores 0, and AnimateStat then
    // does nothing.
    _lastDelta = total - _lastValue;
    _lastValue = total;
    _playerBasicHealth = GetBasicHealth();
    UpdateStatForLevel();
}

// This rewrites only the text. _lastValue and _lastDelta stay as they are, so a level update
// doesn't erase a change that is still to be animated.
void CardsPowerView::UpdateStatForLevel() { _power->SetText(ToText(GetBasicHealth() + GetSum<PowerAttribute>())); }

void CardsPowerView::AnimateStat() {
    if (_nonAnimated || _lastDelta == 0) return;
    const float previous = _lastValue - _lastDelta;
    // The label gives the size of the change without its sign; the icon's sprite tells a gain from
    // a loss.
    _delta->SetText(ToText(std::abs(_lastDelta)));
    _power->SetText(ToText(previous));
    if (_icon) _icon->SetSprite((_lastDelta < 0 ? _downSprite : _upSprite).Get());
    Ui::Current().layout.Rebuild(_delta->GetRect());
    GetFader().SetAlpha(1);
    GetTransform().SetLocalScale(vec3(0));

    // An older sequence would go on writing the same scale, alpha and text. The new one takes 0.35
    // + 0.7 + 0.4 = 1.45 seconds.
    _tween.Kill();
    const auto show = [this](int power) { ShowCount(power); };
    _tween = TweenSequence(*this)
                 .Append(ScaleTo(GetTransform(), 1, 0.35f).With(Ease::OutBack, 1.5f))
                 .Append(Tween::Between(*this, ToInteger(previous), ToInteger(_lastValue), 0.7f, show))
                 .Append(FadeTo(GetFader(), 0, 0.4f).With(Ease::InQuad))
                 .Unscaled();
    _particleSystem->Play();
}

void CardsPowerView::ShowCount(int power) {
    _power->SetText(std::to_string(power));
    Legacy::AudioManager::Play("UI_ItemCount");
    // The number can change its width while it counts, as from 99 to 100, so the layout is rebuilt
    // at each step.
    Ui::Current().layout.Rebuild(_power->GetRect());
}

// ---- CardsStatView

void CardsStatView::Describe(Fields<CardsStatView>& fields) { FIELDS(_damage, _aim, _health); }

void CardsStatView::Listen() {
    for (const auto* changed : {&_equipmentsManager->OnEquipmentChanged, &_equipmentsManager->OnItemEquipped,
                                &_equipmentsManager->OnItemUnequipped})
        WhileEnabled(changed->Subscribe([this](const auto&...) { UpdateWhenValid().Forget(); }));
}

void CardsStatView::UpdateStat() {
    // Without a best weapon the damage falls back to the store's own DamageAttribute sum.
    if (const auto weapon = BestWeapon::Find(true, *_equipmentsManager, *_itemsManager, *_enemyProfileManager))
        _damage->SetText(
            std::to_string(BestWeapon::GetTotalDamage(*weapon, true, *_itemsManager, *_enemyProfileManager)));
    else
        _damage->SetText(ToText(GetSum<DamageAttribute>()));
    _health->SetText(ToText(GetBasicHealth() + GetSum<HealthAttribute>()));
    _aim->SetText(ToText(GetSum<AimStabilityAttribute>()));
}

}  // namespace game
