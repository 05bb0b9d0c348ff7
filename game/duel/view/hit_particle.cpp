/*
 * Turns a reported hit into a plaque on the screen, a landing in the statistics and, for most
 * parts, a hit count and a token. A missile goes to RocketShot, and a chest or limb hit on a
 * hidden opponent goes to BlindShot. BeginHit then raises _isHitted, and the sequence run by Show
 * waits, shows the plaque and lowers the flag again. Wall figures are read at the moment of the
 * hit, since they are fresh for just a few frames, and are carried along to the label change. The
 * plaque for the player's own wall runs beside this, with a counter instead of the flag.
 */
#include "game/duel/view/hit_particle.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"
#include "engine/tasks/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/localization.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/duel/view/scene_singleton.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/services/factories/factories_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_types.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "HitParticle";
}

REGISTER(HitParticle)
void HitParticle::Describe(Fields<HitParticle>& fields) {
    FIELDS(_headShotVfx, _bodyShotVfx, _headIcon, _chestIcon, _handIcon, _legIcon, _blindIcon, _missShotIcon);
    FIELDS(_rocketShotIcon, _blindMultText);
}

void HitParticle::Construct(Needs needs, FactoriesManager& factories) {
    needs(_tokensManager, _dataManager);
    _vfxFactory = &factories.GetFactory<VFXFactory>();
}

void HitParticle::OnEnable() { BecomeSingleton(*this, Id); }
HitParticle* HitParticle::Instance() { return FindSingleton<HitParticle>(Id); }

// A plaque whose sequence is cut short would stay for good and block all later ones.
void HitParticle::OnDisable() {
    StopSequences();
    _isHitted = false;
    for (const Ref<SceneObject>& plaque :
         {_headIcon, _chestIcon, _handIcon, _legIcon, _blindIcon, _missShotIcon, _rocketShotIcon, _playerWallBox})
        if (plaque) plaque->SetActive(false);
}

// ---- walls

static bool CrossedWall() {
    // The last reduction stays stored after its shot, so its age tells whether it belongs to this
    // one. A reduction made in frame 100 counts through frame 103, and is ignored from 104 on.
    constexpr int64_t Frames = 3;
    return WallFeature::IsEnabled() &&
           Clock::Current().GetFrame() - WallDamageReduction::LastReductionFrame() <= Frames;
}
float HitParticle::FreshWallReduction() { return CrossedWall() ? WallDamageReduction::LastReduction() : 0; }
int32_t HitParticle::FreshWallLevel() { return CrossedWall() ? WallDamageReduction::LastLevel() : 0; }

static std::string DescribeWall(float reduction) {
    return Format("<size=40>{0}</size>\n<size=60>-{1}%</size>", Localization::GetTranslation("Wall.Wall"),
                  RoundToInteger(reduction * 100));
}

static bool ReadsAsMultiplier(std::string_view text) {
    // For blank text the search finds nothing and gives a huge position; the minimum turns that
    // into the whole length, which leaves an empty view. So " x1.5" and "X.5" pass, while "x",
    // "extra" and "" do not.
    text.remove_prefix(std::min(text.find_first_not_of(" \t\n"), text.size()));
    return text.size() >= 2 && (text[0] == 'x' || text[0] == 'X') &&
           ((text[1] >= '0' && text[1] <= '9') || text[1] == '.');
}

void HitParticle::ApplyWallLabels(const SceneObject& plaque, WallShare wall) {
    if (!WallFeature::IsEnabled()) return;
    for (Label* label : plaque.GetComponentsInChildren<Label>(Inactive::Include)) {
        if (label == _blindMultText.Get()) continue;
        // Once a label shows the wall's text it no longer reads as a multiplier, so the map is
        // what finds it again. The first text seen is kept, and a later hit with no wall puts it
        // back.
        if (!_modifierText.contains(label) && !ReadsAsMultiplier(label->GetText())) continue;
        const std::string& own = _modifierText.try_emplace(label, label->GetText()).first->second;
        ChangeLabel(*label, wall, own);
    }
}

const HitParticle::ModifierStyle& HitParticle::RememberStyle(const Label& label) {
    const ModifierStyle now{label.GetFontSize(), label.HasAutomaticSize(), label.Wraps(), label.GetCharacterSpacing(),
                            label.GetLineSpacing()};
    // An existing entry is left as it is, so this must run before the label's first change;
    // otherwise the wall's style would be remembered as the authored one.
    return _modifierStyle.try_emplace(&label, now).first->second;
}

void HitParticle::ChangeLabel(Label& label, WallShare wall, const std::string& ownText) {
    constexpr float WallFontSize = 60;
    const bool showsWall = wall.reduction > 0;
    if (auto* image = label.GetObject().GetParent()->GetComponent<Image>()) {
        const Background now{image->GetSprite(), image->GetRect().GetSize()};
        const Background& own = _plaqueSprite.try_emplace(image, now).first->second;
        Sprite* wallPlaque = showsWall ? WallTypes::HitPlaque(wall.level) : nullptr;
        // A level without a plaque sprite of its own keeps the authored background and size. The
        // size goes with the sprite, so both are restored together when the reduction is 0.
        image->SetSprite(wallPlaque ? wallPlaque : own.sprite.Get());
        const vec2 size = wallPlaque ? wallPlaque->GetSize() : own.size;
        image->GetRect().SetSize(Axis::Horizontal, size.x);
        image->GetRect().SetSize(Axis::Vertical, size.y);
    }
    const ModifierStyle& style = RememberStyle(label);
    // The wall's text borrows its spacing from the blind multiplier, if there is one. The second
    // lookup may insert into the map, but references to the entries of a std::map stay valid.
    const ModifierStyle& spaced = showsWall && _blindMultText ? RememberStyle(*_blindMultText) : style;
    label.SetSpacing(spaced.characterSpacing, spaced.lineSpacing);
    label.SetWraps(!showsWall && style.wraps);
    label.SetAutomaticSize(!showsWall && style.hasAutomaticSize);
    label.SetFontSize(showsWall ? WallFontSize : style.fontSize);
    label.SetText(showsWall ? DescribeWall(wall.reduction) : ownText);
}

// The plaque is a copy of the blind plaque's multiplier, and lies in the same place.
void HitParticle::BuildPlayerWallBox() {
    SceneObject& label = _blindMultText->GetObject();
    // A label directly under the blind icon is copied alone. One with an object in between is
    // copied along with that object, so that its background comes too.
    const SceneObject& source = label.GetParent() == _blindIcon.Get() ? label : *label.GetParent();
    SceneObject& box = SceneObject::InstantiateInactive(source, _blindIcon->GetParent());
    box.SetName("PlayerWallHit");
    if (const auto* from = Cast<const RectTransform>(&source.GetTransform())) {
        auto& rect = static_cast<RectTransform&>(box.GetTransform());
        // With both anchors at the same point, the size delta is the full size, whatever anchors
        // the source had. The position is then carried from the source's centre through world
        // space into the new parent's space.
        rect.SetAnchor(vec2(0.5f)).SetPivot(vec2(0.5f)).SetSizeDelta(from->GetSize());
        rect.SetLocalScale(vec3(1));
        rect.SetLocalRotation(NoRotation);
        const vec3 center = from->ToWorld({from->GetRect().GetCenter(), 0});
        rect.SetLocalPosition({vec2(box.GetParent()->GetTransform().ToLocal(center)), 0});
    }
    _playerWallBox = &box;
    _playerWallText = box.GetComponentInChildren<Label>(Inactive::Include);
}

void HitParticle::PlayerWallHit(float wall) {
    if (!WallFeature::IsEnabled() || wall <= 0 || !_blindMultText || !_blindIcon) return;
    if (!_playerWallBox) BuildPlayerWallBox();
    // The reduction is above 0 here, so the label takes the wall's text, and the empty own text is
    // not used.
    ChangeLabel(*_playerWallText, {wall, WallDamageReduction::LastLevel()}, "");
    _playerWallBox->SetSiblingIndex(std::numeric_limits<int>::max());  // in front of the other plaques
    _playerWallBox->SetActive(true);
    StartSequence(HidePlayerWall(++_playerWallShow));
}

Task<> HitParticle::HidePlayerWall(int32_t show) {
    co_await Seconds(2);
    // A later hit raises the counter and so keeps the box up. With hits at 0 and 1.5 seconds, the
    // first sequence wakes at 2, finds 2 instead of its own 1 and leaves the box; the second hides
    // it at 3.5.
    if (_playerWallShow == show) _playerWallBox->SetActive(false);
}

// ---- the opponent's parts

bool HitParticle::Begin() { return !std::exchange(_isHitted, true); }

bool HitParticle::BeginHit() {
    if (!Begin()) return false;
    if (auto* statistics = FindStatistics()) statistics->RegisterLanding();
    return true;
}

GameplayEventController* HitParticle::FindStatistics() const {
    return _dataManager->GetData<GameplayEventController>(GameplayEventController::Id);
}

void HitParticle::Count(HitType hitType, int32_t token) const {
    if (auto* statistics = FindStatistics()) statistics->RegisterHit(hitType);
    // A token of 0 means that the hit goes into the statistics alone, as a chest shot does.
    if (token != 0) _tokensManager->RegisterToken(token);
}

void HitParticle::HeadShot(const RayHit& hit, AmmoType ammoType) {
    // The missile is handed on before BeginHit. Once the flag was raised, RocketShot would take
    // its own plaque for a second one and return.
    if (ammoType == AmmoType::Missile) return RocketShot();
    if (!BeginHit()) return;
    Count(HitType::HeadShot, Constants::HeadShot);
    ShowBurst(_headShotVfx, hit.point).Forget();
    StartSequence(ShowPart(_headIcon, "Hit_HeadShotVoice"));
}

void HitParticle::ChestShot(const RayHit& hit, AmmoType ammoType) {
    if (ammoType == AmmoType::Missile) return RocketShot();
    if (_visibleLevel == VisibleLevel::Hidden) return BlindShot(1);
    if (!BeginHit()) return;
    Count(HitType::BodyShot, 0);
    ShowBurst(_bodyShotVfx, hit.point).Forget();
    StartSequence(ShowPart(_chestIcon));
}

void HitParticle::LimbShot(bool hand, AmmoType ammoType) {
    if (ammoType == AmmoType::Missile) return RocketShot();
    // The number is just the text on the plaque: 0.5 for a limb, 1 for the chest.
    if (_visibleLevel == VisibleLevel::Hidden) return BlindShot(0.5f);
    if (BeginHit()) StartSequence(ShowLimb(hand));
}

Task<> HitParticle::ShowLimb(bool hand) {
    // The limb is counted after its plaque has gone, unlike the head and the chest, which are
    // counted at once. A sequence stopped before that leaves it uncounted.
    co_await ShowPart(hand ? _handIcon : _legIcon);
    Count(hand ? HitType::ArmShot : HitType::LegShot, hand ? Constants::ArmShot : Constants::LegShot);
}

void HitParticle::BlindShot(float multiplier) {
    // The icon is checked first, so that a duel without one neither raises the flag nor registers
    // a landing.
    if (!_blindIcon || !BeginHit()) return;
    const WallShare wall = FreshWallShare();
    Count(HitType::BlindShot, Constants::BlindShot);
    StartSequence(Show(_blindIcon, [this, wall, multiplier] {
        if (_blindMultText) ChangeLabel(*_blindMultText, wall, Format("x{0}", multiplier));
    }));
}

void HitParticle::RocketShot() {
    if (_rocketShotIcon && BeginHit()) StartSequence(ShowPart(_rocketShotIcon));
}

void HitParticle::MissShot() {
    // Begin instead of BeginHit: a miss takes the place of a plaque, but is no landing. Listeners
    // hear of it just when the plaque is going to be shown.
    if (!_missShotIcon || !Begin()) return;
    OnNearMiss.Raise();
    StartSequence(Show(_missShotIcon));
}

Task<> HitParticle::ShowPart(Ref<SceneObject> plaque, std::string sound) {
    // The wall's share is captured as the lambda is made, before the delay in Show. By the time
    // the lambda runs, half a second later, the reduction would be too old to count.
    const auto label = [this, plaque, wall = FreshWallShare()] { ApplyWallLabels(*plaque, wall); };
    return Show(plaque, label, std::move(sound));
}

Task<> HitParticle::Show(Ref<SceneObject> plaque, std::function<void()> prepare, std::string sound) {
    constexpr double Delay = 0.5, Duration = 3;  // seconds
    // A hit at 0 seconds is shown from 0.5 to 3.5 and holds the flag all that time. Another at 2
    // seconds is dropped, and one at 4 gets its plaque.
    co_await Seconds(Delay);
    if (prepare) prepare();
    plaque->SetActive(true);
    if (!sound.empty()) AudioManager::Play(sound);
    co_await Seconds(Duration);
    plaque->SetActive(false);
    _isHitted = false;
}

Task<> HitParticle::ShowBurst(std::string effect, vec3 point) {
    constexpr vec3 BehindIt{0, 0, 0.1f};
    co_await _vfxFactory->SpawnVFX(effect, point + BehindIt);
}

}  // namespace game::Legacy
