#pragma once
// A game test that can draw, by software into a small surface in memory.
#include "engine/device/window.h"
#include "engine/render/graphics.h"
#include "engine/render/texture.h"
#include "engine/scene/scene_object.h"
#include "tests/game/authored.h"
#include "tests/game/game_test.h"

namespace game {

// Adds an authored component to an object that is not active yet.
template <class T>
T& AddAuthored(SceneObject& object, std::string_view fields) {
    T& component = object.AddComponent<T>();
    EXPECT_EQ(ReadAuthored(fields, component), std::vector<std::string>());
    return component;
}

inline SceneObject& CreateInactive(std::string name) {
    SceneObject& object = SceneObject::Create(std::move(name));
    object.SetActive(false);
    return object;
}

template <class Fixture>
struct Drawn : Fixture {
    void OpenGraphics() {
        if (!window) window.emplace(Window::Settings{.title = "test", .size = {100, 64}, .inMemory = true});
        this->application->screen = window->GetScreen();
        Graphics::Current().Open();
    }
    void TearDown() override {
        Graphics::Current().Close();
        Fixture::TearDown();
    }
    // Returns the brightness of the whole picture, 0 to 1. No time passes.
    float DrawBrightness() {
        Graphics::Current().DrawFrame();
        const std::unique_ptr<Texture> picture = Graphics::Current().TakePicture();
        float sum = 0;
        for (const uint8_t byte : picture->GetPixels()) sum += byte;
        return (sum / float(picture->GetPixels().size()) / 255 * 4 - 1) / 3;  // without the opaque alpha
    }

    std::optional<Window> window;
};

}  // namespace game
