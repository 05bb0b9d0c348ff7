/*
 * Moves an object in fixed steps and checks that frames of other lengths show it advancing evenly.
 * A task adds 0.1 per step, which at 50 steps a second is a speed of 5, so each frame must show 5
 * / rate. A position set from outside must show at once instead of being glided to.
 */
#include "engine/render/smooth_motion.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/device/window.h"
#include "engine/render/graphics.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"

namespace engine {

static Task<> RunForEver(Ref<Transform> runner) {
    while (true) {
        co_await FixedStep();
        runner->SetLocalPosition(runner->GetLocalPosition() + vec3(0.1f, 0, 0));
    }
}

TEST(SmoothMotionTest, IsSeenMovingEvenlyAndLeapingAtOnce) {
    Application application{{.data = {}, .content = "content"}};
    const Window window{{.title = "test", .size = {8, 8}, .inMemory = true}};
    application.graphics->Open();
    SceneObject& object = SceneObject::Create("Runner");
    object.AddComponent<SmoothMotion>();
    RunForEver(&object.GetTransform()).Forget();
    const auto getX = [&] { return object.GetTransform().GetLocalPosition().x; };
    for (int frame = 0; frame < 4; ++frame) application.Frame(1.0 / 60);
    // Without smoothing a frame would show whole steps: at 90 frames a second 0 or 0.1 instead of
    // 0.056.
    for (const double rate : {60, 60, 60, 60, 60, 60, 60, 28, 28, 28, 90, 90, 90, 90}) {
        const float before = getX();
        application.Frame(1 / rate);
        EXPECT_NEAR(getX() - before, 5 / rate, 1e-3) << rate;
    }
    object.GetTransform().SetLocalPosition({50, 0, 0});
    application.Frame(1.0 / 60);
    // One step of 0.1 may still fall into this frame, hence the tolerance.
    EXPECT_NEAR(getX(), 50, 0.11f);
    application.graphics->Close();
}

}  // namespace engine
