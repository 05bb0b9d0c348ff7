/*
 * Replaces the cover of a barricade with a block wall and remembers the wall of each side. Spawn
 * hides the old cover, creates an object in its place, chooses the levels of the slots and builds
 * the wall from them. The opponent's wall comes first in a match, so its spawn also clears what
 * the last match left behind, while the player's spawn reports the start of the match to the
 * manager. Developer switches can override the feel and the levels.
 */
#include "game/walls/match/wall_match.h"

#include "engine/application.h"
#include "engine/base/random.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/container.h"
#include "engine/scene/scene_object.h"
#include "game/wall_meta/wall_feature.h"
#include "game/wall_meta/wall_manager.h"
#include "game/wall_meta/wall_prefs.h"
#include "game/wall_meta/wall_tuning.h"
#include "game/walls/blocks/block_wall.h"
#include "game/walls/match/barrel_stack_controller.h"
#include "game/walls/match/wall_bot_builder.h"
#include "game/walls/match/wall_collapse_fx.h"
#include "game/walls/match/wall_sounds.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/phys_obj.h"
#include "game/walls/plank.h"
#include "game/walls/procedural_cutout_wall.h"
#include "game/walls/wall_shot.h"

namespace game {

namespace {

constexpr std::string_view FeelKey = "Cheat_WallFeel", ForcedStateKey = "Cheat_WallForceState";

void WriteCheat(std::string_view key, int32_t value) {
    Application::Current().settingsStore->SetInt(key, value);
    // The getters read through WallPrefs and not from the store, so it has to be invalidated after
    // the write.
    WallPrefs::Invalidate();
}

// The object itself stays active, and with it its children and other components. For the barricade
// this matters, as the new wall may become its child.
void SwitchOffLookAndShape(const SceneObject& object) {
    for (const auto& component : object.GetComponents())
        if (Is<Renderer>(component.get()) || Is<Collider>(component.get())) component->SetEnabled(false);
}

// Only the barrel stacks stay.
void HideOwnCover(SceneObject& barricade, ProceduralCutoutWall* cutout) {
    // The cut-out wall may sit on the barricade itself. Deactivating that object would take the
    // barrels and the new wall with it, so just its parts are switched off; a separate object can
    // go as a whole.
    if (cutout && &cutout->GetObject() == &barricade) {
        SwitchOffLookAndShape(barricade);
        cutout->SetEnabled(false);
    } else if (cutout) {
        cutout->GetObject().SetActive(false);
    }
    for (const Legacy::Plank* plank : barricade.GetComponentsInChildren<Legacy::Plank>(Inactive::Include))
        SwitchOffLookAndShape(plank->GetObject());
    for (const Legacy::PhysObj* prop : barricade.GetComponentsInChildren<Legacy::PhysObj>(Inactive::Include))
        if (!prop->GetObject().GetComponentInParents<BarrelStackController>()) prop->GetObject().SetActive(false);
}

// The block wall stands where the cut-out wall stood.
SceneObject& CreateWallObject(SceneObject& barricade, const ProceduralCutoutWall* cutout, bool isPlayerWall) {
    const char* name = isPlayerWall ? "BlockWall_Player" : "BlockWall_Enemy";
    // Without a separate cut-out object the barricade becomes the parent. Otherwise the wall is
    // made a sibling of the cut-out wall, because a child would vanish with its deactivated
    // parent. Under the same parent, the copied local position and rotation give the same place.
    if (!cutout || &cutout->GetObject() == &barricade) return SceneObject::Create(name, &barricade);
    SceneObject& object = SceneObject::Create(name, cutout->GetObject().GetParent());
    object.GetTransform().SetLocalPosition(cutout->GetTransform().GetLocalPosition());
    object.GetTransform().SetLocalRotation(cutout->GetTransform().GetLocalRotation());
    return object;
}

WallBuildState ChooseState(const WallLayout& layout, bool isPlayerWall) {
    const WallManager* manager = WallManager::Instance();
    // The player's state is needed for either side, since the opponent's points are derived from
    // it. It is a clone, or the starter wall without a manager.
    WallBuildState player = manager ? manager->State().Clone() : WallBuildState::CreateStarter(layout);
    if (isPlayerWall) return player;
    RandomStream random(Random::Current().Range(0, std::numeric_limits<int32_t>::max()));
    // With no matches played this is match 1, which is also the number without a manager.
    const int32_t match = manager ? manager->MatchesPlayed() + 1 : 1;
    return WallBotBuilder::Create(layout, player, WallMatch::CurrentLeague(), match, random);
}

WallBuildState CreateUniformState(const WallLayout& layout, int32_t level) {
    WallBuildState state(layout.SlotCount());
    // Slots that the layout doesn't use are left as the new state has them.
    for (int32_t column = 0; column < std::ssize(layout.Columns); ++column)
        for (int32_t row = 0; row < WallLayout::Rows; ++row)
            if (layout.IsSlotUsable(column, row)) state.Set(column, row, level);
    return state;
}

}  // namespace

REGISTER(WallMatch)

WallMatch& WallMatch::Current() { return Application::Current().container->GetOrRegister<WallMatch>(); }

BlockWall* WallMatch::PlayerWall() { return Current()._playerWall.Get(); }
BlockWall* WallMatch::EnemyWall() { return Current()._enemyWall.Get(); }

int32_t WallMatch::CurrentLeague() { return WallManager::Instance() ? WallManager::Instance()->League() : -1; }

int32_t WallMatch::FeelCheat() { return WallPrefs::GetInt(FeelKey, 0); }
void WallMatch::SetFeelCheat(int32_t feel) { WriteCheat(FeelKey, feel); }
int32_t WallMatch::ForcedStateCheat() { return WallPrefs::GetInt(ForcedStateKey, -1); }
void WallMatch::SetForcedStateCheat(int32_t level) { WriteCheat(ForcedStateKey, level); }

BlockWall* WallMatch::Spawn(SceneObject* barricade, bool isPlayerWall) {
    if (!WallFeature::IsEnabled() || !barricade) return nullptr;
    // Without a stored switch the tuning keeps its own feel. A stored value is forced into range,
    // so 7 counts as 2.
    if (WallPrefs::HasKey(FeelKey))
        WallTuning::Current().Feel = static_cast<WallFeelVariant>(std::clamp(FeelCheat(), 0, 2));

    // This has to include inactive objects, and the result is used twice: to hide the old wall and
    // to place the new one.
    auto* cutout = barricade->GetComponentInChildren<ProceduralCutoutWall>(Inactive::Include);
    HideOwnCover(*barricade, cutout);
    SceneObject& object = CreateWallObject(*barricade, cutout, isPlayerWall);

    const WallLayout& layout = WallLayout::Default();
    if (isPlayerWall && WallManager::Instance()) WallManager::Instance()->BeginMatch();
    WallSounds::Prewarm();
    WallBuildState state = ChooseState(layout, isPlayerWall);
    // A forced level of 0 or more replaces the chosen state for both walls; the default of -1
    // leaves it alone.
    if (ForcedStateCheat() >= 0) state = CreateUniformState(layout, ForcedStateCheat());

    auto& wall = object.AddComponent<BlockWall>();
    wall.MergeColumns = true;
    wall.Build(layout, state, isPlayerWall, WallAssets::BlockMaterial());

    if (isPlayerWall) {
        Current()._playerWall = &wall;
    } else {
        // Pieces and pellets are dropped with the first wall of a match, so that the second spawn
        // doesn't wipe anything.
        WallCollapseFX::Clear();
        WallShot::ForgetPellets();
        Current()._enemyWall = &wall;
    }
    BarrelStackController::SetWall(isPlayerWall ? BarrelStackWall::Player : BarrelStackWall::Enemy, &wall);
    return &wall;
}

float WallBotRules::BlindLuckCap(const vec3& playerChestWorld, float legacyCap) {
    const BlockWall* wall = WallFeature::IsEnabled() ? WallMatch::PlayerWall() : nullptr;
    // With the feature off or no wall there is no block to ask, so the old cap holds. A block that
    // was found implies a wall, which makes the last line valid.
    const int32_t block = wall ? wall->BlockAt(playerChestWorld) : NoBlock;
    return block == NoBlock ? legacyCap : wall->BlindLuckCapOf(block);
}

}  // namespace game
