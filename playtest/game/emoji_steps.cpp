// The opponent's emojis in finger scripts.
#include "engine/content/content.h"
#include "game/items/items_config.h"
#include "game/progression/opponent_profiles/enemy_profile_config.h"
#include "game/ui/framework/data_view.h"
#include "playtest/game/services.h"

namespace playtest {
namespace {

using namespace game;

// Leaves the named pattern as the only one with a weight. It edits the loaded config itself, so
// whatever reads these weights afterwards sees the change.
Task<> EmojiPattern(FingerScript& script, Step step) {
    using enum EnemyEmojiPattern;
    static constexpr std::pair<std::string_view, EnemyEmojiPattern> Patterns[] = {
        {"Disable", Disable},   {"RandomAnswer", RandomAnswer}, {"Passive", Passive},
        {"Friendly", Friendly}, {"Emotional", Emotional},       {"Unfriendly", Unfriendly}};
    auto& weights = Content::Load<EnemyProfileConfig>("configs/opponents").EmojiPatternsWeight;
    // The old weights go before the name is looked up, so a name that isn't in the table leaves
    // the map empty, and that is how the mistake is noticed below.
    weights.clear();
    for (const auto& [name, pattern] : Patterns)
        if (name == step.name) weights[pattern] = 1;
    if (weights.empty()) script.Fail(step, "there is no such pattern");
    co_return;
}

// Returns the item in the opponent's bubble, once that has popped in.
const ItemData* FindShownEmoji() {
    for (const char* name : {"Enemy says/Video", "Enemy says/Phrase"})
        for (const SceneObject* view : FindActive(name))
            if (view->Find("Bubble")->GetTransform().GetLocalScale().x >= 1)
                return view->GetComponent<BaseDataContainer>()->LastData().As<ItemData>();
    return nullptr;
}

Task<> WaitEmoji(FingerScript& script, Step step) {
    co_await WaitUntilClear(script, step, UsualPatience, [&] {
        const ItemData* item = FindShownEmoji();
        // The spaces on both sides make it match whole words: with the text "Laugh Cry" the item
        // "Cry" is found in " Laugh Cry ", but "Cr" isn't.
        const bool isNamed = item && (" " + step.text + " ").find(" " + item->Id().Name() + " ") != std::string::npos;
        return isNamed ? "" : "the opponent shows none of these";
    });
}

const Verbs verbs{{"emoji-pattern", "n", EmojiPattern}, {"wait-emoji", "t", WaitEmoji}};

}  // namespace
}  // namespace playtest
