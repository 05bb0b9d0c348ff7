#pragma once
// The kit's own window, over everything that the game shows: a text, and an answer or two to push. The game stands still
// meanwhile, as it does below an advert or the store of a phone.
#include <string>
#include <string_view>

#include "engine/scene/component.h"
#include "engine/tasks/completion.h"
#include "game/names.h"

namespace engine {
class Label;
class PushButton;
}  // namespace engine

namespace game {

class KitWindow : public Component {
    REFLECTED(KitWindow, Component)
    static void Describe(Fields<KitWindow>& fields);

public:
    // It closes with the answer.
    static KitWindow& Open(std::string_view title, std::string text);

    // An empty one isn't there.
    void SetAnswers(std::string_view yes, std::string_view no);
    // Copies can be awaited when the window is gone.
    const Completion<bool>& GetAnswer() const { return _answer; }

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Close(bool answer);

    Ref<Label> _title, _text;
    Ref<PushButton> _yes, _no;
    Completion<bool> _answer;
};

}  // namespace game
