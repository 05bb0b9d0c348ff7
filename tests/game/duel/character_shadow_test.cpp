/*
 * Checks the box that carries a fighter's shadow: where it stands, when it is drawn, how large its
 * mask is and how much it darkens the floor. The fixture sets up camera, floor and projector, but
 * the player comes with AddPlayer, so a test can first look at a projector that has no target.
 * Tests change fields of the projector or the scene and mostly let some time pass before they read
 * the result. The last test also opens the graphics and compares the brightness of drawn pictures.
 */
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/duel/fighters/unit.h"
#include "game/duel/view/character_shadow_projector.h"
#include "tests/game/duel/duel_test.h"
#include "tests/game/presentation/drawn_test.h"

namespace game {
namespace {

// The camera looks along z at the place of the player, who stands on a floor.
struct CharacterShadow : Drawn<DuelTest> {
    CharacterShadow() {
        camera.GetTransform().SetPosition({0, 3, -4});
        camera.GetTransform().LookAt({0, 0, 1});
        AddBlock({0, -0.5f, 0}, {20, 1, 20});
    }
    SceneObject& AddBlock(const vec3& position, const vec3& size) {
        SceneObject& block = SceneObject::Create("Block");
        block.GetTransform().SetPosition(position);
        block.GetTransform().SetLocalScale(size);
        block.AddComponent<BoxCollider>();
        auto& renderer = block.AddComponent<MeshRenderer>();
        renderer.SetMesh(&Graphics::Current().GetCube());
        renderer.SetSharedMaterial(&Content::Load<Material>("materials/lamp"));
        return block;
    }
    void AddPlayer() {
        player = Create("duel/player").GetComponent<Legacy::Unit>();
        Pass(0.3);
    }

    // These are initialised in this order and before the constructor's body, which already moves
    // the camera; box and place are taken from projector and must stay below it.
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    CharacterShadowProjector& projector = *Create("duel/character_shadow").GetComponent<CharacterShadowProjector>();
    MeshRenderer& box = *projector.GetComponent<MeshRenderer>();
    const Transform& place = projector.GetTransform();
    Legacy::Unit* player = nullptr;
};

TEST_F(CharacterShadow, FindsItsFighterStandsBeyondHimAndHidesWhenCoverHidesHim) {
    Create("duel/opponent", {5, 0, 0});
    Pass(0.3);
    EXPECT_FALSE(box.IsEnabled());
    AddPlayer();
    EXPECT_EQ(projector.target, &player->GetTransform());
    EXPECT_TRUE(box.IsEnabled());
    EXPECT_TRUE(camera.needsDepth);
    // The centre lies 0.9 m above his feet. The direction has length 1.107, so 1.62 m along it
    // leads to about (0.22, 0.24, 1.46), behind him as the camera sees it.
    EXPECT_LT(glm::distance(place.GetPosition(), vec3(0, 0.9f, 0) + Normalize(vec3(0.15f, -0.45f, 1)) * 1.62f), 1e-3f);

    // A zero direction has no length to divide by, so the box has to look straight down, with z as
    // its up. The block reaches up to 2.5 m and cuts the line from the camera to his chest at
    // about 1.95 m.
    projector.worldDirection = vec3(0);
    AddBlock({0, 1, -2}, {2, 3, 0.2f});
    Pass(0.1);
    EXPECT_FALSE(box.IsEnabled());
    EXPECT_LT(glm::distance(place.GetForward(), -WorldUp) + glm::distance(place.GetUp(), WorldForward), 1e-3f);
}

TEST_F(CharacterShadow, FollowsTheFallenBodyAndGrowsWithinItsLimits) {
    AddPlayer();
    // The width of 0.1 is raised to the least one, 0.25, while 5 and 3 are kept.
    projector.volumeSize = {0.1f, 5, 3};
    player->SetPhase(Legacy::UnitPhase::GotHit);
    Pass(3);
    EXPECT_EQ(place.GetLocalScale(), vec3(0.25f, 5, 3));
    EXPECT_LT(place.GetForward().y, -0.99f);
    // Going back the 1.62 m along the box's direction gives the centre it follows, which must have
    // gone down with the hips.
    const vec3 centre = place.GetPosition() - place.GetForward() * 1.62f;
    EXPECT_LT(glm::distance(centre, player->GetObject().FindBelow("Hips")->GetTransform().GetPosition()), 0.6f);
    EXPECT_GT(centre.y, 0.025f);
}

TEST_F(CharacterShadow, TheMaskIsAPowerOfTwo) {
    AddPlayer();
    // 80 is nearer to 64 than to 128, and 96, halfway between, goes up. 1000 and 30 end at the
    // limits 512 and 64.
    for (const auto [wanted, size] : {std::pair(100, 128), {80, 64}, {96, 128}, {1000, 512}, {30, 64}}) {
        projector.silhouetteResolution = wanted;
        Pass(0.1);
        EXPECT_EQ(box.GetValues().GetTexture("_ShadowMask")->GetWidth(), size) << wanted;
    }
    projector.SetEnabled(false);
    EXPECT_FALSE(box.GetValues().GetTexture("_ShadowMask"));
}

TEST_F(CharacterShadow, DarkensTheGroundAlsoWithWhatHeGetsLaterButNotWithoutDepthTextures) {
    projector.opacity = 1;
    camera.GetTransform().SetPosition({3, 3, 1});
    camera.GetTransform().LookAt({0, 0, 1});
    AddPlayer();
    OpenGraphics();
    // Draws the same moment with and without the box; a positive difference is what the shadow
    // takes from the brightness.
    const auto darkening = [&] {
        Pass(0.05);
        const float with = DrawBrightness();
        box.isHidden = true;
        const float without = DrawBrightness();
        box.isHidden = false;
        return without - with;
    };
    const float alone = darkening();
    EXPECT_GT(alone, 0.001f);
    SceneObject& shield = AddBlock({0.4f, 0.9f, -0.2f}, {0.5f, 1.5f, 0.1f});
    // Switched off while it changes its parent, the shield becomes active as a part of the player.
    shield.SetActive(false);
    shield.SetParent(&player->GetObject());
    shield.SetActive(true);
    EXPECT_GT(darkening(), alone * 1.2f);
    Graphics::Current().hasDepthTextures = false;
    EXPECT_NEAR(darkening(), 0, 0.0005f);
}

}  // namespace
}  // namespace game
