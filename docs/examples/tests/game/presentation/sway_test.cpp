/*
 * Checks on the sample's tree that Sway leans an object to one side and later to the other.
 */
#include "game/presentation/sway.h"

#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "tests/game/game_test.h"

namespace game {

struct SwayTest : GameTest {};

TEST_F(SwayTest, TurnsItsObjectThereAndBack) {
    const SceneObject& tree = *SceneObject::Instantiate(Content::Load<SceneObject>("samples/wind")).Find("Tree");
    Pass(0.5);
    // A positive turn about z moves the up vector towards negative x. Sway's default of 4 degrees
    // would give only about -0.07, so the sample needs a wider angle.
    EXPECT_LT(tree.GetTransform().GetUp().x, -0.1f);
    Pass(1);
    EXPECT_GT(tree.GetTransform().GetUp().x, 0.1f);
}

}  // namespace game
