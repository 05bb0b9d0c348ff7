/*
 * Asks the player a question over the game and turns the push of a button into a completed answer.
 * Open makes the window and fills in its texts, SetAnswers labels the buttons and hides those
 * without a text, and both buttons lead to Close. The time scale is held at 0 as long as the
 * window updates.
 */
#include "game/publisher_sdk/kit_window.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"

namespace game {

REGISTER(KitWindow)
void KitWindow::Describe(Fields<KitWindow>& fields) { FIELDS(_title, _text, _yes, _no); }

KitWindow& KitWindow::Open(std::string_view title, std::string text) {
    SceneObject& object =
        SceneObject::Instantiate(Content::Load<SceneObject>("publisher_sdk/window"), Scenes::Current().GetKept());
    KitWindow& window = *object.GetComponent<KitWindow>();
    window._title->SetText(std::string(title));
    window._text->SetText(std::move(text));
    return window;
}

void KitWindow::SetAnswers(std::string_view yes, std::string_view no) {
    for (const auto& [button, text] : {std::pair(_yes, yes), std::pair(_no, no)}) {
        button->GetObject().SetActive(!text.empty());
        // The search has to include inactive objects, since the line above may just have switched
        // this button off.
        button->GetObject().GetComponentInChildren<Label>(Inactive::Include)->SetText(std::string(text));
    }
}

void KitWindow::OnCreate() {
    WhileAlive(_yes->OnPushed.Subscribe([this] { Close(true); }));
    WhileAlive(_no->OnPushed.Subscribe([this] { Close(false); }));
}

// In each frame, because scenes that change behind the window set the time's scale too.
void KitWindow::OnUpdate() { Clock::Current().SetTimeScale(0); }
// The scale becomes 1, whatever it was before the window opened.
void KitWindow::OnDisable() { Clock::Current().SetTimeScale(1); }

void KitWindow::Close(bool answer) {
    GetObject().SetActive(false);
    GetObject().Destroy();
    // Set last, so that whoever awaits the answer finds the window already switched off.
    _answer.Set(answer);
}

}  // namespace game
