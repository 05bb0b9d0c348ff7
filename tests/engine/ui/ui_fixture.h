/*
 * Gives UI tests a running application with one canvas and lets them play a finger on it. Rects
 * are added under the canvas or under another rect, and touches are fed to the input and then
 * carried through real frames, so a test can look at the outcome as soon as a call returns.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui.h"

namespace engine {

// A canvas on a screen of half the reference size: two units are one pixel.
class UiTest : public testing::Test {
protected:
    UiTest() {
        application.screen.size = {540, 960};
        SceneObject& object = SceneObject::Create("Canvas");
        object.ReplaceTransform<RectTransform>();
        canvas = &object.AddComponent<Canvas>();
    }

    RectTransform& Add(std::string name, RectTransform* parent = nullptr) {
        return RectTransform::Create(std::move(name), parent ? parent->GetObject() : canvas->GetObject());
    }

    // The sample has to be fed before the frame, or this frame would still run with the previous
    // one.
    void Touch(glm::vec2 position, bool touching = true) {
        application.input->Feed(FingerSample{.touching = touching, .position = position});
        application.Frame();
    }
    // Takes two frames: the finger is down in the first and lifted at the same place in the
    // second.
    void Tap(glm::vec2 position) {
        Touch(position);
        Touch(position, false);
    }

    Application application{{}};
    Canvas* canvas;
};

}  // namespace engine
