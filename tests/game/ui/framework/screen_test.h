#pragma once
// A game with a screen of the test's own.
#include "engine/base/files.h"
#include "engine/content/content.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "tests/game/game_test.h"

namespace game {

struct ScreenTest : GameTest {
    // Something authored that Show will find.
    void Write(const std::string& name, const std::string& text) {
        settings.content = folder.path / "content";
        ReplaceFile(settings.content / (name + ".json"), text);
    }
    // On a canvas of 1080 x 1920 units, of which two are one pixel.
    void Show(const std::string& elements) {
        Write("canvas", R"({ "name": "Canvas", "transform": "RectTransform", "components": [ { "type": "Canvas" } ],
                             "children": [ )" +
                            elements + "] }");
        Restart();
        canvas = &SceneObject::Instantiate(Content::Load<SceneObject>("canvas"));
        application->Frame();
    }
    template <class T>
    T& Find(const std::string& name) {
        SceneObject& object = *canvas->FindBelow(name);
        if constexpr (std::derived_from<T, Transform>)
            return static_cast<T&>(object.GetTransform());
        else
            return *object.GetComponent<T>();
    }
    void Touch(glm::vec2 position, bool touching = true) {
        application->input->Feed(FingerSample{.touching = touching, .position = position});
        application->Frame();
    }

    SceneObject* canvas = nullptr;
};

}  // namespace game
