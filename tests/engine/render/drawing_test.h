/*
 * Gives drawing tests an application, an in-memory window of 100 by 64, a camera and a cube mesh
 * that AddBox places in the scene. Setup hands the window's screen to the application before the
 * graphics open, and the destructor closes them while the window still exists. Glow, vignette and
 * the unlit material's fog are off, so a pixel shows the colour that a test asked for.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/device/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/render/mesh_shape.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Draws by software into a surface in memory, which is wider than the square that shows the game. Anything that is logged
// fails the test.
struct Drawing : testing::Test {
    Drawing() {
        application.screen = window.GetScreen();
        graphics.Open();
        graphics.quality.glow = graphics.quality.vignette = 0;
        camera.background = Camera::Background::Color;
        camera.backgroundColor = Color::Black;
        unlit.Switch("NO_FOG", true);
    }
    ~Drawing() override { graphics.Close(); }

    MeshRenderer& AddBox(const vec3& position, Color color) {
        MeshRenderer& box = SceneObject::Create("box").AddComponent<MeshRenderer>();
        box.GetTransform().SetPosition(position);
        box.SetMesh(&cube);
        box.SetSharedMaterial(&unlit);
        // The colour belongs to this renderer alone; set on the shared material it would recolour
        // the other boxes too.
        box.GetValues().SetColor("_Color", color);
        return box;
    }
    // Counts from the lower left of the game's square, so x 0 is the window's column 18. Each call
    // takes a whole new picture.
    ColorBytes At(int x, int y) { return graphics.TakePicture()->GetPixel(x, y); }

    Application application{{.data = {}, .content = "content"}};
    std::shared_ptr<const void> listener =
        application.log->Listen([](const LogMessage& message) { ADD_FAILURE() << message.text; });
    Window window{{.title = "test", .size = {100, 64}, .inMemory = true}};
    Graphics& graphics = *application.graphics;
    Mesh cube{MeshShape{}.Build()};
    Material unlit{"unlit"};
    Camera& camera = SceneObject::Create("Main Camera").AddComponent<Camera>();
};

inline constexpr ColorBytes Red{255, 0, 0}, Green{0, 255, 0}, Blue{0, 0, 255}, Black{0, 0, 0};

}  // namespace engine
