#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <ranges>
#include <set>

#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "game/combat/status_effects_manager.h"
#include "game/items/equipment/units_manager.h"
#include "game/items/items_manager.h"
#include "game/presentation/effects/vfx_factory.h"
#include "game/presentation/effects/vfx_instance.h"
#include "game/progression/arenas/location_data.h"
#include "game/services/assets/assets_manager.h"
#include "game/services/factories/factories_manager.h"
#include "game/walls/phys_obj.h"
#include "game/walls/plank.h"
#include "game/walls/procedural_cutout_wall.h"
#include "game/walls/procedural_wall_hit_receiver.h"
#include "tests/game/authored.h"
#include "tests/game/duel/idle_controller.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

constexpr int CoverLayer = 6;

struct Barricades : GameWith<AssetsManager, ItemsManager, StatusEffectsManager, UnitsManager, FactoriesManager> {
    Legacy::IdleController controller{*application->container};
    Legacy::GameManager& duel = controller;

    // A wall 10 m long and 2 m high at the origin, with more members.
    ProceduralCutoutWall& AddWall(std::string members = "") {
        SceneObject& object = SceneObject::Create("Wall");
        object.SetActive(false);
        object.SetLayer(CoverLayer);
        object.AddComponent<MeshRenderer>();
        object.AddComponent<MeshCollider>();
        auto& wall = object.AddComponent<ProceduralCutoutWall>();
        EXPECT_THAT(
            ReadAuthored(R"({ "width": 10, "height": 2, "density": 10, "enableFakeShadow": false)" + members + "}",
                         wall),
            testing::IsEmpty());
        object.AddComponent<Legacy::ProceduralWallHitReceiver>();
        object.SetActive(true);
        return wall;
    }
    // Straight through whatever cover there is, as a bullet goes. Returns how much it crossed.
    int Shoot(const vec2& at, float radius = 0.2f) {
        const std::vector<RayHit> crossed = application->physics->RayCastAll({vec3(at, -5), WorldForward}, 20);
        for (const RayHit& hit : crossed) hit.object->GetComponent<IObjectToHit>()->Hit(hit, WorldForward, radius, 1);
        return static_cast<int>(crossed.size());
    }
    std::vector<const SceneObject*> GetEffects() const {
        std::vector<const SceneObject*> effects;
        for (const auto& root : application->scenes->GetActive().GetRoots())
            if (root->IsActive() && root->GetComponent<VFXInstance>()) effects.push_back(&*root);
        return effects;
    }
};

TEST_F(Barricades, ShotsLeaveHoles) {
    ProceduralCutoutWall& wall = AddWall();
    const int version = wall.MeshGenerationVersion();
    EXPECT_EQ(Shoot({1, 1}), 1);
    EXPECT_EQ(Shoot({3, 1}, 0), 1);
    EXPECT_EQ(Shoot({1.05f, 1.05f}), 1) << "the wall changes a moment later";
    Pass(0.05);
    EXPECT_EQ(wall.MeshGenerationVersion(), version + 1);
    EXPECT_EQ(Shoot({1.05f, 1.05f}), 0);
    EXPECT_EQ(Shoot({1.5f, 1}), 1);
    EXPECT_EQ(Shoot({3, 1}), 1) << "a shot without an impact cuts nothing";
    EXPECT_EQ(wall.RuntimeCutoutCount(), 2);

    for (int pellet = 0; pellet < 8; ++pellet) Shoot({-4 + pellet * 0.3f, 0.5f});
    Pass(0.05);
    EXPECT_EQ(wall.RuntimeCutoutCount(), 12);
    EXPECT_EQ(wall.MeshGenerationVersion(), version + 2) << "what comes together is cut together";
    EXPECT_TRUE(wall.IsPointMasked({-4, 0.5f}));

    wall.ClearRuntimeCutouts(true);
    EXPECT_EQ(Shoot({1, 1}), 1) << "the next ray in the same call meets the new wall";
}

TEST_F(Barricades, AWallThatWasSwitchedOffMeanwhileIsStillCut) {
    ProceduralCutoutWall& wall = AddWall();
    for (const bool alone : {false, true}) {
        const float x = alone ? 2.f : -2.f;
        const auto activate = [&](bool active) {
            alone ? wall.SetEnabled(active) : wall.GetObject().SetActive(active);
        };
        const int version = wall.MeshGenerationVersion();
        Shoot({x, 1});
        activate(false);
        Pass(0.1);
        activate(true);
        Pass(0.1);
        EXPECT_EQ(wall.MeshGenerationVersion(), version + 1);
        EXPECT_EQ(Shoot({x + 1, 1}), 1);
        Pass(0.1);
        EXPECT_EQ(wall.MeshGenerationVersion(), version + 2);
    }
    EXPECT_EQ(wall.RuntimeCutoutCount(), 4);
}

TEST_F(Barricades, OnlyTheBodyTypeWallThrowsDebris) {
    ProceduralCutoutWall& wall = AddWall();
    Shoot({1, 1});
    Pass(0.1);
    ASSERT_EQ(GetEffects().size(), 1u);
    EXPECT_NEAR(GetEffects()[0]->GetTransform().GetForward().y, -1, 1e-4f);

    auto& receiver = *wall.GetComponent<Legacy::ProceduralWallHitReceiver>();
    EXPECT_THAT(ReadAuthored(R"({ "_bodyType": "Wood" })", receiver), testing::IsEmpty());
    Shoot({3, 1});
    Pass(0.1);
    EXPECT_EQ(wall.RuntimeCutoutCount(), 2);
    EXPECT_EQ(GetEffects().size(), 1u);
}

TEST(BarricadeMasks, CutTheWall) {
    const struct {
        const char* name;
        std::string members;
        std::vector<vec2> cut, kept;
    } cases[] = {
        {"plain", "", {{-0.5f, 1}, {-1, 1.5f}, {-0.01f, 0.5f}}, {{0.5f, 1}, {-1.01f, 1}, {-0.5f, 1.6f}}},
        {"turned_round", R"(, "rotation": 180)", {{0.5f, 1}}, {{-0.5f, 1}}},
        {"turned_clockwise", R"(, "rotation": 90)", {{0, 1.5f}, {-0.3f, 1.9f}}, {{0, 0.5f}, {-0.9f, 1}}},
        {"repeated",
         R"(, "isArray": true, "arrayCount": [2, 1], "arraySpacingInMeters": [3, 0])",
         {{-0.5f, 1}, {2.5f, 1}},
         {{3.5f, 1}, {-3.5f, 1}}},
        {"repeated_never", R"(, "isArray": true, "arrayCount": [0, 3])", {}, {{-0.5f, 1}}},
        {"not_really_random",
         R"(, "useRandom": true, "randomScale": 0, "randomRotation": 0)",
         {{-0.5f, 1}},
         {{0.5f, 1}}},
    };
    TemporaryFolder content;
    const auto write = [&](const char* name, const std::string& members) {
        ReplaceFile(content.path / (std::string(name) + ".json"),
                    R"({ "components": [ { "type": "ProceduralCutoutWall", "height": 2, )" + members + "} ] }");
    };
    ReplaceFile(content.path / "half.json",
                R"({ "type": "LetterTexture", "rows": [".#", ".#"] })");  // the left one cuts
    for (const auto& wall : cases)
        write(wall.name,
              R"("additionalSlots": [ { "maskTexture": "half", "sizeInMeters": [2, 1], "offsetInMeters": [0, 1])" +
                  wall.members + "} ]");
    write("ends", R"("edgeMask": "half", "edgeWidthInMeters": 2)");

    const Application application({.data = {}, .content = content.path});
    const auto getWall = [&](const char* name) {
        return SceneObject::Instantiate(Content::Load<SceneObject>(name)).GetComponent<ProceduralCutoutWall>();
    };
    for (const auto& [name, members, cut, kept] : cases) {
        SCOPED_TRACE(name);
        const auto* wall = getWall(name);
        for (const vec2& point : cut) EXPECT_TRUE(wall->IsPointMasked(point)) << point.x << " " << point.y;
        for (const vec2& point : kept) EXPECT_FALSE(wall->IsPointMasked(point)) << point.x << " " << point.y;
    }
    std::string standing;
    for (float x = -4.5f; x < 5; ++x) standing += getWall("ends")->IsPointMasked({x, 1}) ? '.' : '#';
    EXPECT_EQ(standing, ".########.") << "the right end mirrors the left one";
}

TEST_F(Barricades, PlanksSplinterOnce) {
    SceneObject& object = SceneObject::Create("Plank");
    object.SetLayer(CoverLayer);
    auto& renderer = object.AddComponent<MeshRenderer>();
    object.AddComponent<BoxCollider>();
    object.AddComponent<Legacy::Plank>();

    EXPECT_EQ(Shoot({0, 0}), 1);
    Pass(0.1);
    EXPECT_FALSE(renderer.IsEnabled());
    EXPECT_EQ(GetEffects().size(), 1u);
    EXPECT_EQ(Shoot({0, 0}), 1) << "the collider stays";
    Pass(0.1);
    EXPECT_EQ(GetEffects().size(), 1u);

    duel.OnPhaseChanged.Raise(Legacy::GamePhase::PlayerHiding);
    Pass(1.4);
    EXPECT_EQ(GetEffects().size(), 1u);
    Pass(0.2);
    EXPECT_EQ(GetEffects().size(), 0u);

    // Somebody else has the effect now.
    Get<FactoriesManager>().GetFactory<VFXFactory>().SpawnVFX("Wood Fracture", {}).Forget();
    duel.OnPhaseChanged.Raise(Legacy::GamePhase::PlayerShooting);
    Pass(1.7);
    EXPECT_EQ(GetEffects().size(), 1u);
}

TEST_F(Barricades, ThingsFlyAwayFromTheMiddle) {
    for (const float z : {0.f, 10.f, 11.f}) {
        SceneObject& object = SceneObject::Create("Barrel");
        object.GetTransform().SetPosition({0, 0, z});
        object.AddComponent<BoxCollider>();
        auto& body = object.AddComponent<Rigidbody>();
        body.SetKinematic(true);
        auto& barrel = object.AddComponent<Legacy::PhysObj>();
        int told = 0;
        const auto subscription = barrel.OnHit.Subscribe([&](Legacy::PhysObj& hit) { told += &hit == &barrel; });
        Pass(0.05);
        barrel.Hit({.point = {0, 0, z}, .normal = {1, 0, 0}}, WorldForward, 1, 1);
        EXPECT_EQ(told, 1);
        EXPECT_GT(body.GetVelocity().y, 1);
        EXPECT_LT(body.GetVelocity().x, -1) << "away from where it was hit";
        EXPECT_EQ(body.GetVelocity().z > 0, z > 10) << z;
    }
}

// Whoever hides has places to choose from where he can duck, and few to stand upright: then his shots and those at him
// are guesses, and the duel doesn't end.
TEST_F(Barricades, OfAllLocationsGiveAChoice) {
    std::set<std::string> names;
    for (auto* location : Content::LoadAll<Legacy::LocationData>("arenas")) {
        EXPECT_GE(location->Barricade().size(), 3u) << location->GetPath();
        for (const auto& barricade : location->Barricade()) names.insert(barricade.GetName());
    }
    EXPECT_EQ(names.size(), 3u);
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        SceneObject& barricade = SceneObject::Instantiate(Content::Load<SceneObject>(name));
        const auto isCovered = [&](float x, float y) {
            return application->physics->RayCast({{x, y, -5}, WorldForward}, 10, LayerBit(CoverLayer)).has_value();
        };
        float safe = 0, high = 0;  // metres
        int stretches = 0;
        for (float x = -11; x < 11; x += 0.25f) {
            EXPECT_FALSE(isCovered(x, 2.45f)) << x;
            const bool isSafe = isCovered(x, 1) && isCovered(x, 0.3f);
            stretches += isSafe && !isCovered(x - 0.25f, 1);
            safe += isSafe * 0.25f;
            high += isCovered(x, 1.5f) * 0.25f;
        }
        EXPECT_FALSE(application->physics->RayCast({{0, 1, -0.5f}, -WorldUp}, 1, LayerBit(CoverLayer)))
            << "a shot into the ground meets the shadow";
        EXPECT_GE(stretches, 2);
        EXPECT_GT(safe, 5);
        EXPECT_LT(safe, 16);
        EXPECT_LT(high, 4);

        // Small holes at the foot. Where the shadows of both sides overlapped, the ground would be black.
        for (auto* wall : barricade.GetComponentsInChildren<ProceduralCutoutWall>()) {
            const float width = wall->GetSize().x;
            for (float x = 0.5f - width / 2; x < width / 2; x += 1) wall->AddCutoutLocal({x, 0}, 0.1f);
            wall->GenerateWall();
            const MeshData& mesh = wall->GetComponent<MeshRenderer>()->GetMesh()->GetData();
            const std::vector<uint32_t>& shadow = mesh.submeshes.back();
            float end = -width;
            for (size_t i = 0; i < shadow.size(); i += 6) {  // for each cell, from the left
                const auto [left, right] =
                    std::ranges::minmax(std::span(shadow).subspan(i, 6) | std::views::transform([&](uint32_t vertex) {
                                            return mesh.positions[vertex].x;
                                        }));
                EXPECT_GE(left, end - 1e-4f);
                end = right;
            }
        }
        barricade.DestroyNow();
    }
}

}  // namespace
}  // namespace game
