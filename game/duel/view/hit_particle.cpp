#include "game/duel/view/hit_particle.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "game/core/constants.h"
#include "game/duel/gameplay_event_controller.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/services/factories/vfx_factory.h"
#include "game/services/localization/localization.h"
#include "game/services/scene_data/data_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/walls/wall_feature.h"
#include "game/walls/wall_shot.h"

namespace game::Legacy {

namespace {
constexpr const char* Id = "HitParticle";
}

REGISTER(HitParticle)
void HitParticle::Plaque::Describe(Fields<Plaque>& fields) {
    fields("object", &Plaque::object)("multiplier", &Plaque::multiplier)("seconds", &Plaque::seconds);
}
void HitParticle::Describe(Fields<HitParticle>& fields) {
    fields("_headShotVfx", &HitParticle::_headShotVfx)("_bodyShotVfx", &HitParticle::_bodyShotVfx);
    fields("_headIcon", &HitParticle::_headIcon)("_chestIcon", &HitParticle::_chestIcon);
    fields("_handIcon", &HitParticle::_handIcon)("_legIcon", &HitParticle::_legIcon);
    fields("_blindIcon", &HitParticle::_blindIcon)("_missShotIcon", &HitParticle::_missShotIcon);
    fields("_rocketShotIcon", &HitParticle::_rocketShotIcon)("_playerWall", &HitParticle::_playerWall);
}

void HitParticle::Construct(FactoriesManager& factories, TokensManager& tokens, DataManager& dataManager) {
    _vfxFactory = &factories.GetFactory<VFXFactory>();
    _tokens = &tokens;
    _dataManager = &dataManager;
    dataManager.SetData(Id, this);
}

HitParticle* HitParticle::Instance() {
    DataManager* dataManager = Application::Current().container->Find<DataManager>();
    return dataManager ? dataManager->GetData<HitParticle>(Id) : nullptr;
}

void HitParticle::OnDisable() {
    _isHitted = false;
    for (const Plaque* plaque :
         {&_headIcon, &_chestIcon, &_handIcon, &_legIcon, &_blindIcon, &_missShotIcon, &_rocketShotIcon, &_playerWall})
        if (plaque->object) plaque->object->SetActive(false);
}

// ---- walls

static bool CrossedWall() {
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

void HitParticle::PlayerWallHit(float wall) {
    if (!WallFeature::IsEnabled() || wall <= 0) return;
    _playerWall.multiplier->SetText(DescribeWall(wall));
    _playerWall.object->SetActive(true);
    StopSequence(_playerWallShow);
    _playerWallShow = StartSequence(ShowPlayerWall());
}

Task<> HitParticle::ShowPlayerWall() {
    co_await Seconds(2);
    _playerWall.object->SetActive(false);
}

// ---- the opponent's parts

bool HitParticle::Begin() { return !std::exchange(_isHitted, true); }

void HitParticle::Count(HitType hitType, int32_t token) const {
    if (auto* statistics = _dataManager->GetData<GameplayEventController>(GameplayEventController::Id))
        statistics->RegisterHit(hitType);
    if (token != 0) _tokens->RegisterToken(token);
}

void HitParticle::HeadShot(const RayHit& hit, AmmoType ammoType, float multiplier) {
    if (ammoType == AmmoType::Missile) return RocketShot();
    if (!Begin()) return;
    Count(HitType::HeadShot, Constants::HeadShot);
    ShowBurst(_headShotVfx, hit.point).Forget();
    StartSequence(Show(_headIcon, multiplier, "Hit_HeadShotVoice"));
}

void HitParticle::ChestShot(const RayHit& hit, AmmoType ammoType, float multiplier) {
    if (ammoType == AmmoType::Missile) return RocketShot();
    if (_visibleLevel == VisibleLevel::Hidden) return BlindShot(multiplier);
    if (!Begin()) return;
    Count(HitType::BodyShot, 0);
    ShowBurst(_bodyShotVfx, hit.point).Forget();
    StartSequence(Show(_chestIcon, multiplier));
}

void HitParticle::LimbShot(bool hand, AmmoType ammoType, float multiplier) {
    if (ammoType == AmmoType::Missile) return RocketShot();
    if (_visibleLevel == VisibleLevel::Hidden) return BlindShot(multiplier);
    if (Begin()) StartSequence(ShowLimb(hand, multiplier));
}

Task<> HitParticle::ShowLimb(bool hand, float multiplier) {
    co_await Show(hand ? _handIcon : _legIcon, multiplier);
    Count(hand ? HitType::ArmShot : HitType::LegShot, hand ? Constants::ArmShot : Constants::LegShot);
}

void HitParticle::BlindShot(float multiplier) {
    if (!Begin()) return;
    Count(HitType::BlindShot, Constants::BlindShot);
    StartSequence(Show(_blindIcon, multiplier));
}

void HitParticle::RocketShot() {
    if (Begin()) StartSequence(Show(_rocketShotIcon));
}

void HitParticle::MissShot() {
    if (!Begin()) return;
    OnNearMiss.Raise();
    StartSequence(Show(_missShotIcon));
}

Task<> HitParticle::Show(Plaque plaque, float multiplier, std::string sound) {
    const float wall = FreshWallReduction();
    co_await Seconds(0.5);
    if (plaque.multiplier) plaque.multiplier->SetText(wall > 0 ? DescribeWall(wall) : Format("x{0}", multiplier));
    plaque.object->SetActive(true);
    if (!sound.empty()) AudioManager::Play(sound);
    co_await Seconds(plaque.seconds);
    plaque.object->SetActive(false);
    _isHitted = false;
}

Task<> HitParticle::ShowBurst(std::string effect, vec3 point) {
    constexpr vec3 BehindIt{0, 0, 0.1f};
    co_await _vfxFactory->SpawnVFX(effect, point + BehindIt);
}

}  // namespace game::Legacy
