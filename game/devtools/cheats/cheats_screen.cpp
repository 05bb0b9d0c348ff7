/*
 * Builds the hidden cheat menu and decides when it shows. On creation the cheats are sorted into
 * foldable groups and the tabs are tied to their pages; the stored switches are applied
 * separately, some seconds after loading is done. Taps on the two hidden areas run through one
 * counter, and enough quick ones open a page. Showing and hiding both end in SetActiveContainer,
 * while the fold state of each group lives in the settings store.
 */
#include "game/devtools/cheats/cheats_screen.h"

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/base/settings_store.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/controls.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/devtools/cheats/cheats_manager.h"
#include "game/devtools/debug_console.h"
#include "game/services/cheats/cheats_config.h"
#include "game/services/scene_data/data_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/loading/loading_manager.h"

namespace game {

// The switches are applied so long after the first scenes, by when the things that they switch exist.
static constexpr float InitializeDelaySeconds = 3;

REGISTER(CheatsGroupView)
void CheatsGroupView::Describe(Fields<CheatsGroupView>& fields) {
    FIELDS(_groupNameText, _foldToggle, _content, _onArrow, _offArrow);
}

void CheatsGroupView::OnCreate() {
    WhileAlive(_foldToggle->OnPushed.Subscribe([this] { ToggleFoldOut(); }));
}

void CheatsGroupView::Initialize(const std::string& groupName, const std::vector<CheatBase*>& cheats) {
    _groupNameText->SetText(groupName);
    _groupName = groupName;
    GetObject().SetName("CheatGroup_" + groupName);
    // Each view is created under its own Guard, so the cheats are handled one by one. The entries
    // appear in the order of the list.
    for (CheatBase* cheat : cheats) cheat->Guard([&] { cheat->CreateView(*_content); });
    SettingsStore& settings = *Application::Current().settingsStore;
    // The store holds 1 for open and 0 for folded. A new group gets 1, so the ToggleFoldOut below
    // finds it open, folds it and stores 0. The next start finds 0 and opens it.
    if (!settings.Contains(GetFoldKey())) settings.SetInt(GetFoldKey(), 1);
    ToggleFoldOut();
}

void CheatsGroupView::ToggleFoldOut() {
    SettingsStore& settings = *Application::Current().settingsStore;
    const bool isOpen = settings.GetInt(GetFoldKey()) != 1;
    _onArrow->SetActive(isOpen);
    _offArrow->SetActive(!isOpen);
    _content->SetActive(isOpen);
    // Views without a name would all share one key, so their state is not stored.
    if (!_groupName.empty()) settings.SetInt(GetFoldKey(), isOpen);
}

REGISTER(CheatsScreen)
void CheatsScreen::Page::Describe(Fields<Page>& fields) { FIELDS(tab, container); }
void CheatsScreen::Describe(Fields<CheatsScreen>& fields) {
    FIELDS(_closeButton, _canvasGroup, _cheatsArea, _debugArea, _tapTreshold, _tapsCount, _cheatsConfig,
           _cheatsGroupPrefab, _groupsPrefabs, _groupsTransform, _debugGroups);
}

void CheatsScreen::Construct(LoadingManager& loadingManager, DataManager& dataManager) {
    dataManager.SetData("CheatsScreen", this);
    if (loadingManager.IsInitialized())  // The menu was unlocked in this run.
        InitializeOnLoad().Forget();
    else
        WhileAlive(loadingManager.OnInitialized.Subscribe([this] { InitializeOnLoad().Forget(); }));
}

void CheatsScreen::OnCreate() {
    AbstractScreen::OnCreate();
    CreateGroups();
    for (const Page& page : _debugGroups) {
        // The handler keeps a reference into _debugGroups, so the vector must not grow or shrink
        // after this.
        WhileAlive(page.tab->OnChanged.Subscribe([this, &page](bool isOn) { ShowPage(page, isOn); }));
        // OnChanged tells only of later changes, so the page is matched to its tab once by hand.
        ShowPage(page, page.tab->IsOn());
    }
    WhileAlive(_cheatsArea->OnPushed.Subscribe([this] { HandleCheatsActivationClick(); }));
    WhileAlive(_debugArea->OnPushed.Subscribe([this] { HandleDebugActivationClick(); }));
    if (CheatsManager::RuntimeModeActive()) DebugConsole::Start();
}

void CheatsScreen::OnEnable() {
    AbstractScreen::OnEnable();
    SetActiveContainer(false, nullptr);
    // OnEnable can run many times. WhileEnabled ends the subscription with each disabling, so a
    // press is not handled twice.
    WhileEnabled(_closeButton->OnPointerDown.Subscribe([this] { HandleDeactivationClick(); }));
}

void CheatsScreen::CreateGroups() {
    Map<std::string, std::vector<CheatBase*>> groups;  // It keeps the order in which the groups first appear.
    _cheatsConfig->ForEach([&](CheatBase& cheat) {
        // A cheat without a group gets no entry in the menu, but InitializeOnLoad still reaches
        // it.
        if (!cheat.CheatGroup().empty()) groups[cheat.CheatGroup()].push_back(&cheat);
    });
    for (const auto& [name, cheats] : groups) {
        // A group whose own template is listed but left empty falls back to the common one.
        const Ref<SceneObject>* own = _groupsPrefabs.Find(name);
        SceneObject& group =
            SceneObject::Instantiate(own && *own ? **own : *_cheatsGroupPrefab, _groupsTransform.Get());
        group.GetComponent<CheatsGroupView>()->Initialize(name, cheats);
    }
}

void CheatsScreen::ShowPage(const Page& page, bool isOn) {
    if (page.container) page.container->SetActive(isOn);
    // Switching the other tabs off can call this method again for them. Those calls stop here, so
    // there is no endless round.
    if (!isOn) return;
    for (const Page& other : _debugGroups)
        if (&other != &page) other.tab->SetOn(false);
}

Task<> CheatsScreen::InitializeOnLoad() {
    co_await Seconds(InitializeDelaySeconds);
    // For a ToggleCheat this applies the stored state without storing or announcing it again.
    _cheatsConfig->ForEach(&CheatBase::OnInitialize);
}

void CheatsScreen::CountTap(std::string_view tabPrefix) {
    if (!CheatsManager::RuntimeModeActive()) return;
    const double now = Clock::Current().GetRealTime();
    // The exchange leaves the present time behind for the next tap, so each gap is measured from
    // the tap just before. With 0.5 seconds and three taps, 10.0, 10.4 and 10.8 count 1, 2, 3 and
    // open the menu; a tap at 11.5 starts again at 1. Both areas share the counter, and the last
    // one tapped chooses the page.
    if (now - std::exchange(_lastTapTime, now) > _tapTreshold) _taps = 0;
    if (++_taps < _tapsCount) return;
    for (const Page& page : _debugGroups)
        if (page.tab->GetObject().GetName().starts_with(tabPrefix)) return SetActiveContainer(true, page.tab.Get());
}

void CheatsScreen::SetActiveContainer(bool isActive, Toggle* tab) {
    _canvasGroup->SetAlpha(isActive ? 1 : 0);
    _canvasGroup->SetInteractable(isActive);
    _canvasGroup->SetCatchesPointers(isActive);
    // The tab's handlers may switch pages here, so the loop below comes last and has the final
    // word, also when the tab was already on.
    if (tab) tab->SetOn(isActive);
    for (const Page& page : _debugGroups)
        if (page.container) page.container->SetActive(isActive && page.tab.Get() == tab);
}

}  // namespace game
