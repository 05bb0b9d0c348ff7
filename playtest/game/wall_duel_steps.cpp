// Block walls in the duels of finger scripts.
#include "engine/base/format.h"
#include "engine/base/register.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/scene/scenes.h"
#include "game/duel/fighters/hit_collider.h"
#include "game/duel/turns/magazine.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/match/wall_match.h"
#include "game/walls/wall_shot.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

using namespace game;

// A mark for the step `aim`. It lies on a part of the opponent that is seen through a hole of his wall. While there is
// none, it lies on a block near the place where he stood first, but beside him, so that he is never hit in another way.
class HoleMark : public Component {
    REFLECTED(HoleMark, Component)
protected:
    // Until the wall, the opponent and the main camera all exist, the mark stays where it is.
    // After that it is placed anew in every update, since the opponent moves and blocks break.
    void OnUpdate() override {
        const BlockWall* wall = WallMatch::EnemyWall();
        const SceneObject* opponent = Scenes::Current().FindObject("Opponent/Figure");
        if (!wall || !opponent || !Camera::GetMain()) return;
        const vec3 feet = opponent->GetTransform().GetPosition();
        if (!_firstPlace) _firstPlace = feet;
        const std::optional<vec3> part = FindPartInHole(*wall, *opponent);
        GetTransform().SetPosition(part ? *part : FindBlockBeside(*wall, feet));
    }

private:
    // Whether the camera sees the point through the middle of a hole, where a shaky shot still passes.
    static bool IsInHole(const BlockWall& wall, const vec3& point) {
        constexpr float Margin = 0.06f;
        const vec3 eye = Camera::GetMain()->GetTransform().GetPosition();
        // How far along the line from the eye to the point the wall's plane is crossed, measured
        // in depth only. With the eye at z -10, the wall at 0 and the point at 10 it is 10 / 20 =
        // 0.5, so `mix` takes the middle of the line. The eye and the point must differ in z.
        const float share = (wall.GetTransform().GetPosition().z - eye.z) / (point.z - eye.z);
        const vec2 onWall = wall.GetTransform().ToLocal(glm::mix(eye, point, share));
        bool isInHole = false;
        // Being in a broken block isn't enough: an intact block nearer than the margin rules the
        // point out, whatever the order of the blocks. At 0.05 from an intact neighbour the result
        // is false, at 0.07 it is true. A point outside all blocks is in no hole either.
        for (const WallBlock& block : wall.Blocks()) {
            const float distance = RectDistance(onWall, block);
            if (!block.Broken && distance < Margin) return false;
            isInHole |= distance == 0;
        }
        return isInHole;
    }

    // Tests only the centre of each hit collider, so a part that shows just its edge through a
    // hole doesn't count. The first match in the order of the children wins, not the one nearest
    // to the middle of a hole.
    static std::optional<vec3> FindPartInHole(const BlockWall& wall, const SceneObject& opponent) {
        for (const Legacy::HitCollider* part : opponent.GetComponentsInChildren<Legacy::HitCollider>())
            if (const vec3 center = part->GetComponent<Collider>()->GetBounds().Center(); IsInHole(wall, center))
                return center;
        return std::nullopt;
    }

    // Picks the intact block nearest to the belly at the first place, but leaves out those within
    // 0.8 sideways of where the opponent stands now. With his feet at x 2, a block at 2.5 is
    // skipped and one at 3 may be taken.
    vec3 FindBlockBeside(const BlockWall& wall, const vec3& feet) const {
        constexpr float BellyHeight = 1, Clearance = 0.8f;
        const vec3 belly = *_firstPlace + WorldUp * BellyHeight;
        // This start value is also the result when no block qualifies: the mark then hangs 10
        // above the belly. Blocks that are 10 or more away are never chosen.
        vec3 nearest = belly + WorldUp * 10.f;
        for (int32_t i = 0; i < std::ssize(wall.Blocks()); ++i) {
            const vec3 center = wall.BlockWorldCenter(i);
            if (wall.IsBroken(i) || std::abs(center.x - feet.x) < Clearance) continue;
            if (glm::distance(center, belly) < glm::distance(nearest, belly)) nearest = center;
        }
        return nearest;
    }

    // Set in the first update that finds a wall, an opponent and a camera, and not reset
    // afterwards. FindBlockBeside needs it, so OnUpdate fills it first.
    std::optional<vec3> _firstPlace;
};
REGISTER(HoleMark)

Task<> GivenWall(FingerScript& script, Step step) {
    WallManager* wall = co_await GetService<WallManager>(script, step);
    wall->CheatSetAll(static_cast<int>(step.numbers[0]));
    // Begins and finishes matches without playing them until the player has as many behind him as
    // BotStarterMatches asks for. The loop ends only because finished matches raise MatchesPlayed.
    // A player who has enough already gets no further match.
    while (wall->MatchesPlayed() < WallTuning::Current().BotStarterMatches) {
        wall->BeginMatch();
        wall->OnMatchFinished();
    }
}

Task<> WallsOff(FingerScript&, Step) {
    WallFeatureData::Current().wallEnabled = false;
    co_return;
}

// The object bears the name from the step, so later steps can find the mark by it. It outlives a
// change of scene, and can therefore be made before the duel is loaded.
Task<> MarkHoles(FingerScript&, Step step) {
    SceneObject& mark = SceneObject::Create(step.name);
    mark.KeepAcrossScenes();
    mark.AddComponent<HoleMark>();
    co_return;
}

// The kind is a template argument, so that each verb gets a plain function of its own while both
// share this body.
template <Legacy::CollectableType Kind>
Task<> Load(FingerScript& script, Step step) {
    const SceneObject* object = Scenes::Current().FindObject(step.name);
    auto* magazine = object ? object->GetComponent<Legacy::Magazine>() : nullptr;
    if (!magazine) script.Fail(step, "there is no such magazine");
    magazine->SetBullet(Kind);
    co_return;
}

// Passes when at least the given number of blocks is gone. Of 20 blocks with 17 intact 3 are
// broken: `3` passes and `4` fails.
Task<> ExpectBroken(FingerScript& script, Step step) {
    const SceneObject* object = Scenes::Current().FindObject(step.name);
    const BlockWall* wall = object ? object->GetComponent<BlockWall>() : nullptr;
    if (!wall) script.Fail(step, "there is no such wall");
    const auto broken = static_cast<int32_t>(wall->Blocks().size()) - wall->IntactCount();
    if (broken < step.numbers[0]) script.Fail(step, Format("it has lost {0} blocks", broken));
    co_return;
}

// The step looks at the blocks that stand in the duel, and not at the record from which they were built.
Task<> ExpectWallSlot(FingerScript& script, Step step) {
    const BlockWall* wall = WallMatch::PlayerWall();
    if (!wall) script.Fail(step, "the player stands behind no wall of blocks");
    const Rect slot = wall->Layout().SlotRect(static_cast<int>(step.numbers[0]), static_cast<int>(step.numbers[1]));
    // Probes the slot at 15% of its width and 55% of its height, counted from its lower corner,
    // and not in its middle. A slot from (2, 0) to (4, 1) is probed at (2.3, 0.55).
    const vec2 besideWindow = slot.min + slot.GetSize() * vec2(0.15f, 0.55f);
    const int32_t block = wall->BlockAt(wall->GetTransform().ToWorld({besideWindow, 0}));
    // A place without an intact block counts as level 0, so a script expects a gap with 0 as its
    // third number.
    const int32_t level = wall->HasIntact(block) ? wall->LevelOf(block) : 0;
    if (level != step.numbers[2]) script.Fail(step, Format("its level is {0}", level));
    co_return;
}

// Judges by the damage reduction recorded for the last shot: anything above zero means that a
// block took part of the damage.
Task<> ExpectFreeShot(FingerScript& script, Step step) {
    if (WallDamageReduction::LastReduction() > 0) script.Fail(step, "the last shot crossed a block");
    co_return;
}

const Verbs verbs{{"given wall", "#", GivenWall},
                  {"walls-off", "", WallsOff},
                  {"mark-holes", "n", MarkHoles},
                  {"load-shell", "n", Load<Legacy::CollectableType::Shell>},
                  {"load-rocket", "n", Load<Legacy::CollectableType::Missile>},
                  {"expect-broken", "n#", ExpectBroken},
                  {"expect-wall-slot", "###", ExpectWallSlot},
                  {"expect-free-shot", "", ExpectFreeShot}};

}  // namespace
}  // namespace playtest
