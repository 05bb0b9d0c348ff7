// The ready-made buttons of content/ui/buttons.
#include "engine/content/content.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/ui/buttons/button.h"
#include "tests/game/game_test.h"

namespace game {
namespace {

struct ReadyButtonsTest : GameTest {
    ReadyButtonsTest() {
        AddAll();
        Start();
    }
    // Lists what is visible of the button, with the colour of each label.
    static std::string GetLook(const SceneObject& button) {
        std::string look;
        // Adds the name and the green channel of each graphic, so a white one called Icon gives
        // "Icon1.000000 ". Two looks are equal when the same graphics follow in the same order
        // with the same green.
        for (const Graphic* graphic : button.GetComponentsInChildren<Graphic>())
            look += graphic->GetObject().GetName() + std::to_string(graphic->GetColor().g) + " ";
        return look;
    }
};

// Guards against a state that leaves something switched on or coloured for the next one. For each
// state the look is noted once, then the button goes to each of the four states and back, which
// has to give the same look again.
TEST_F(ReadyButtonsTest, EachStateHasItsLookWhateverStateCameBefore) {
    using enum ButtonState;
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    for (const std::string name : {"green", "price", "tab"}) {
        SceneObject& object = SceneObject::Instantiate(Content::Load<SceneObject>("ui/buttons/" + name), &canvas);
        Button& button = *object.GetComponent<Button>();
        std::set<std::string> looks;
        for (const ButtonState state : {Active, Lock, NoCurrency, Passive}) {
            button.SetState(state);
            const std::string look = GetLook(object);
            // A set keeps equal looks once, so its size is the number of states a player can tell
            // apart.
            looks.insert(look);
            for (const ButtonState before : {Active, Lock, NoCurrency, Passive}) {
                button.SetState(before);
                button.SetState(state);
                EXPECT_EQ(GetLook(object), look) << name;
            }
        }
        EXPECT_EQ(looks.size(), name == "tab" ? 3u : 4u) << name;  // A tab shows NoCurrency as Passive.
    }
}

}  // namespace
}  // namespace game
