/*
 * Builds a screen out of pages that are found by their registered type. Open replaces a screen
 * that is already there; OnStart then creates and sorts the pages, and each adds its rows through
 * Label, Button and Toggle, which copy template rows. Rows with changing content leave a callback
 * that RefreshWidgets runs after setup and after each click or switch.
 */
#include "game/publisher_sdk/debug_screen.h"

#include <algorithm>
#include <memory>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/label.h"

namespace game {

REGISTER(Screen)
REGISTER(CustomDebugger)

void Screen::Describe(Fields<Screen>& fields) { FIELDS(_close, _titleRow, _labelRow, _buttonRow, _toggleRow); }

void Screen::Open() {
    Scene& kept = Scenes::Current().GetKept();
    for (const auto& root : kept.GetRoots())
        if (root->GetComponent<Screen>()) root->Destroy();
    SceneObject::Instantiate(Content::Load<SceneObject>("publisher_sdk/debug_screen"), kept);
}

void Screen::OnStart() {
    WhileAlive(_close->OnPushed.Subscribe([this] { GetObject().Destroy(); }));
    for (const Type* type : Type::FindAll(CustomDebugger::type))
        if (type->create) _pages.emplace_back(static_cast<CustomDebugger*>(type->create()), Retirer{});
    // The title decides between equal indexes: "Ads" and "Timers", both at 0, appear in that
    // order.
    std::ranges::sort(_pages, {}, [](const auto& page) { return std::pair(page->GetOrderIndex(), page->GetTitle()); });
    // A page that throws is logged and the next one goes on. Its title and the rows it had added
    // stay visible.
    for (const auto& page : _pages) try {
            AddRow(*_titleRow, page->GetTitle());
            Application::Current().container->Inject(*page);
            page->SetupScreen(*this);
        } catch (const std::exception&) {
            Log::Exception("KelvaraTessik/Debug: the page " + page->GetTitle() + " failed");
        }
    RefreshWidgets();
}

SceneObject& Screen::AddRow(const SceneObject& original, const std::string& text) {
    SceneObject& row = SceneObject::Instantiate(original, original.GetParent());
    // The copy may still be inactive here, so the search has to include inactive objects. The text
    // is set before the row is shown.
    row.GetComponentInChildren<engine::Label>(Inactive::Include)->SetText(text);
    row.SetActive(true);
    return row;
}

void Screen::Label(const std::string& label, std::function<std::string()> refresh) {
    auto* shown = AddRow(*_labelRow, label).GetComponentInChildren<engine::Label>();
    if (refresh) _refreshes.push_back([=] { shown->SetText(label + ": " + refresh()); });
}

void Screen::Button(const std::string& label, std::function<void()> onClick) {
    auto* button = AddRow(*_buttonRow, label).GetComponentInChildren<PushButton>();
    WhileAlive(button->OnPushed.Subscribe([this, onClick = std::move(onClick)] {
        onClick();
        RefreshWidgets();
    }));
}

void Screen::Toggle(const std::string& label, bool value, std::function<void(bool)> onChanged,
                    std::function<bool()> refresh) {
    auto* toggle = AddRow(*_toggleRow, label).GetComponentInChildren<engine::Toggle>();
    toggle->SetOn(value, Notify::No);
    WhileAlive(toggle->OnChanged.Subscribe([this, onChanged = std::move(onChanged)](bool isOn) {
        onChanged(isOn);
        RefreshWidgets();
    }));
    // Notify::No is essential: a notification would call onChanged and RefreshWidgets, which would
    // run this callback again.
    if (refresh) _refreshes.push_back([=] { toggle->SetOn(refresh(), Notify::No); });
}

void Screen::RefreshWidgets() {
    for (const auto& refresh : _refreshes) refresh();
}

}  // namespace game
