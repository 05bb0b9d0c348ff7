#pragma once
// This fixture runs the game's services in an empty scene, on the game's content together with templates that the test writes.
#include <fstream>

#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "game/combat/attack.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/services/factories/factories_manager.h"
#include "game/ui/loading/loading_manager.h"
#include "tests/game/game_test.h"

namespace game {

class SceneTest : public GameTest {
protected:
    SceneTest() {
        using Copy = std::filesystem::copy_options;
        std::filesystem::copy(std::filesystem::absolute(GetContentFolder()), _content.path, Copy::recursive);
        // The game lists its files once, when it starts, and reads each when it is first needed.
        for (int number = 1; number <= MostTemplates; ++number) std::ofstream(GetFile(number)) << "{}";
        settings.content = _content.path;
        AddAll();
        Restart();
        Get<LoadingManager>().ReplaceFirstSet([] { Scenes::Current().SetActive(Scenes::Current().Create("Test")); });
        for (int frame = 0; frame < 100 && !Scenes::Current().Find("Test"); ++frame) application->Frame();
    }

    // Writes a template, and returns its name.
    std::string Write(std::string_view text) {
        const std::filesystem::path file = GetFile(++_written);
        std::ofstream(file) << text;
        return file.stem();
    }
    SceneObject& Place(std::string_view text) {
        return SceneObject::Instantiate(Content::Load<SceneObject>(Write(text)));
    }
    template <class T>
    static std::vector<T*> FindActive() {
        return Scenes::Current().FindComponents<T>();
    }
    // The unit learns of an attack, but keeps its health.
    static void Attack(IAttributable& unit, float damage, ICombatTarget* attacker = nullptr) {
        const auto attack = Make<AttackData>();
        attack->SetValue<DynamicsTag, DamageAttribute>(damage);
        if (attacker) attack->SetValue<DynamicsTag, AttackerAttribute>(attacker);
        unit.SetValue<VariablesTag, LastAttackAttribute>(attack);
    }

private:
    static constexpr int MostTemplates = 10;
    std::filesystem::path GetFile(int number) const {
        return _content.path / ("test_" + std::to_string(number) + ".json");
    }

    TemporaryFolder _content;
    int _written = 0;
};

inline testing::AssertionResult IsNear(const vec3& actual, const vec3& expected, float tolerance = 1e-3f) {
    if (glm::distance(actual, expected) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << actual.x << ", " << actual.y << ", " << actual.z;
}

}  // namespace game
