// The small components of the sample "ballistics".
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/tween/transform_tweens.h"
#include "engine/ui/controls.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/figures/projectiles/collision_detectors.h"
#include "game/figures/ragdolls/ragdoll_controller.h"
#include "game/presentation/effects/effect_parts.h"
#include "game/samples/framework/destroyable.h"
#include "game/services/scene_data/data_manager.h"

namespace game {

// The board counts what has happened to the targets, and its switch slows the game down.
class RangeBoard : public Component {
    REFLECTED(RangeBoard, Component)
    static void Describe(Fields<RangeBoard>& fields) { FIELDS(_labels, _slowSwitch, _slowTimeScale, _confetti); }

public:
    static constexpr const char* Id = "RangeBoard";
    enum class Outcome { Broken, KnockedOut, GotUp };

    void Count(Outcome outcome) {
        _labels[outcome]->SetText(Format("{0}", ++_counts[outcome]));
        if (outcome == Outcome::GotUp) _confetti->TryPlayOnce().Forget();
    }

private:
    void Construct(DataManager& dataManager) { dataManager.SetData(Id, this); }
    void OnEnable() override {
        WhileEnabled(_slowSwitch->OnChanged.Subscribe(
            [this](bool isSlow) { Clock::Current().SetTimeScale(isSlow ? _slowTimeScale : 1); }));
    }
    void OnDisable() override { Clock::Current().SetTimeScale(1); }

    Map<Outcome, Ref<Label>> _labels;
    Map<Outcome, int> _counts;
    Ref<Toggle> _slowSwitch;
    float _slowTimeScale = 0.25f;
    Ref<AwaitableParticleSystem> _confetti;
};
REGISTER(RangeBoard)

// The component tells the board what happens to the prop or the figure on its object.
class RangeTarget : public Component {
    REFLECTED(RangeTarget, Component)
    using Outcome = RangeBoard::Outcome;

    void Construct(Needs needs) { needs(_dataManager); }
    void OnCreate() override {
        if (const auto* prop = GetComponent<Destroyable>())
            WhileAlive(prop->OnDestroyed.Subscribe([this](Destroyable&) { Report(Outcome::Broken); }));
        if (const auto* figure = GetComponent<RagdollController>()) {
            WhileAlive(figure->OnKilled.Subscribe([this] { Report(Outcome::KnockedOut); }));
            WhileAlive(figure->OnAbleChanged.Subscribe([this](bool isFalling) {
                if (!isFalling) Report(Outcome::GotUp);
            }));
        }
    }
    void Report(Outcome outcome) {
        if (auto* board = _dataManager->GetData<RangeBoard>(RangeBoard::Id)) board->Count(outcome);
    }

    DataManager* _dataManager = nullptr;
};
REGISTER(RangeTarget)

// The pieces of a broken prop belong to nobody any more. This component lets them shrink away and destroys them.
class Debris : public Component {
    REFLECTED(Debris, Component)
    static void Describe(Fields<Debris>& fields) { FIELDS(_lifeSeconds); }

    void OnEnable() override { StartSequence(Vanish()); }
    Task<> Vanish() {
        constexpr float ShrinkSeconds = 0.3f, LastScale = 0.05f;
        co_await Seconds(_lifeSeconds);
        for (const auto& piece : GetObject().GetChildren())
            ScaleTo(piece->GetTransform(), piece->GetTransform().GetLocalScale() * LastScale, ShrinkSeconds);
        co_await Seconds(ShrinkSeconds);
        GetObject().Destroy();
    }

    float _lifeSeconds = 4;
};
REGISTER(Debris)

// The component marks its projectile as having reached the target when the detector finds something.
class ShotHitMarker : public Component {
    REFLECTED(ShotHitMarker, Component)

    void OnEnable() override {
        WhileEnabled(
            GetComponent<ProjectileCollisionDetector>()->OnCollisionDetected.Subscribe([this](const ColliderHit&) {
                GetComponent<IAttributable>()->AddAttribute<EffectsTag, ShotDoHitAttribute>();
            }));
    }
};
REGISTER(ShotHitMarker)

}  // namespace game
