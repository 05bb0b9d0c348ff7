#include "engine/base/register.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/label.h"
#include "engine/ui/pointers.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/layers.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/opponents/chance.h"
#include "game/duel/opponents/scanners/bot_safe_zone_scanner.h"
#include "game/duel/opponents/smurf.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/samples/old_cover/bot_hiding.h"
#include "game/walls/object_to_hit.h"

namespace game {

// Leads the older hider's turns, and shoots where the screen is tapped. A shot ends at the first thing that it meets. Once
// the hider is wounded, it may pass the wall as a smurf's does.
class OldCoverSample : public Component, public IClickHandler {
    REFLECTED(OldCoverSample, Component, IClickHandler)
    static void Describe(Fields<OldCoverSample>& fields) { FIELDS(_camera, _hider, _scanner, _status, _wallHack); }

    static constexpr float Range = 100, HoleRadius = 0.36f, ImpactForce = 2;
    static constexpr double SecondsOnTheGround = 3;

    void OnStart() override {
        WhileAlive(_hider->GotHit.Subscribe([this](bool, int32_t) { StartSequence(LetHimGetUp()); }));
        StartSequence(Begin());
    }

    Task<> Begin() {
        co_await NextFrame();  // The hider gives the scanner its map when he starts.
        _scanner->StartScanning();
        _hider->StartHidingPhase();
    }

    Task<> LetHimGetUp() {
        _status->SetText("He is knocked out");
        co_await Seconds(SecondsOnTheGround);
        _status->SetText("He is hiding");
        GetHealth().SetValue(GetHealth().MaxValue() / 2);
        _hider->StartHidingPhase();
    }

    void OnClick(PointerEvent& event) override {
        Legacy::AudioManager::Play("Weapon_SniperShot");
        const Ray ray = _camera->ScreenToRay(event.position);
        std::optional<RayHit> hit;
        if (Legacy::Percent() < _wallHack.CanWallHackShot(GetHealth().Value(), GetHealth().MaxValue()))
            hit = PhysicsWorld::Current().RayCast(ray, Range, LayerBit(BodyLayer));
        if (!hit) hit = PhysicsWorld::Current().RayCast(ray, Range);
        if (!hit) return;
        _hider->IveBeenShot(hit->point - _hider->GetTransform().GetPosition());
        if (auto* cover = hit->object->GetComponent<IObjectToHit>()) {
            cover->Hit(*hit, ray.direction, HoleRadius, ImpactForce);
            _status->SetText(cover->BodyType() == HitBodyType::Ground ? "You hit the ground" : "You hit the wall");
        } else if (auto* part = hit->object->GetComponent<Legacy::HitCollider>()) {
            // The shot does no damage, so that he can get up for ever. It goes round the hit box, which would count it for
            // the player's tasks.
            const auto attack = Make<AttackData>();
            attack->AddAttribute<DynamicsTag, DamageAttribute>();
            _hider->OnBodyHit(*part, *hit, ImpactForce, attack, true);
        }
    }

    HealthAttribute& GetHealth() const {
        return *_hider->GetComponent<Legacy::Unit>()->GetAttribute<CharacteristicsTag, HealthAttribute>();
    }

    Ref<Camera> _camera;
    Ref<Legacy::BotHiding> _hider;
    Ref<Legacy::BotSafeZoneScanner> _scanner;
    Ref<Label> _status;
    SmurfWallHackParameters _wallHack;
};
REGISTER(OldCoverSample)

}  // namespace game
