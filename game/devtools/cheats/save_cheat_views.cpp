// The menu's entries that write, list and load snapshots. Their templates are in content/devtools/cheats.
#include "engine/base/register.h"
#include "engine/ui/list_box.h"
#include "engine/ui/text_input.h"
#include "game/devtools/cheats/cheats_manager.h"
#include "game/devtools/cheats/save_cheats.h"
#include "game/ui/buttons/button.h"

namespace game {

namespace {

// Passes the typed name and the button's press to CheatCreatePersonalSave, and passes the news of
// a new file on to CheatsManager. LoadPersonalSavesCheatView listens to that manager, so the two
// views needn't know each other.
class CreatePersonalSaveCheatView : public BaseCheatView {
    REFLECTED(CreatePersonalSaveCheatView, BaseCheatView)
    static void Describe(Fields<CreatePersonalSaveCheatView>& fields) { FIELDS(_useButton, _inputField); }

public:
    void Initialize(CheatBase& base) override {
        // Comes before GetCheat, which needs the cheat that the base takes over here.
        BaseCheatView::Initialize(base);
        auto& cheat = GetCheat<CheatCreatePersonalSave>();
        // `cheat` is itself a reference, so the lambda refers to the cheat and not to a local of
        // this method. WhileAlive ties the subscription to the life of the view.
        WhileAlive(_useButton->OnButtonClick.Subscribe([&cheat](Button&) { cheat.Guard([&] { cheat.Use(); }); }));
        WhileAlive(_inputField->OnChanged.Subscribe([this, &cheat](const std::string& text) {
            // The name is stored first, so that RefreshName already works with the new text.
            cheat.SaveName = text;
            RefreshName();
        }));
        WhileAlive(cheat.OnSaveCreated.Subscribe([this] { _cheatsManager->UpdatePersonalSaves(); }));
    }

private:
    void Construct(Needs needs) { needs(_cheatsManager); }

    Ref<Button> _useButton;
    Ref<TextInput> _inputField;
    CheatsManager* _cheatsManager = nullptr;
};
REGISTER(CreatePersonalSaveCheatView)

// A list of snapshots with a button that loads the chosen one, and a switch that loads it at every start.
class LoadProjectSavesCheatView : public BaseCheatView {
    REFLECTED(LoadProjectSavesCheatView, BaseCheatView)
    static void Describe(Fields<LoadProjectSavesCheatView>& fields) { FIELDS(_loadButton, _toggleAuto, _dropdown); }

public:
    void Initialize(CheatBase& cheat) override {
        BaseCheatView::Initialize(cheat);
        WhileAlive(_loadButton->OnButtonClick.Subscribe([this](Button&) { LoadSelected(); }));
        WhileAlive(_toggleAuto->OnChanged.Subscribe([this](bool isOn) {
            // The switch acts on the snapshot chosen in the list. Switching off clears the stored
            // choice even if it was another one.
            if (const LoadContainer* selected = GetSelected()) selected->SetAutoload(isOn);
        }));
        // The list is filled before the switch is set, because ShowAutoload goes by the selected
        // row.
        ShowSaves();
        ShowAutoload();
    }

protected:
    void OnEnable() override {
        // The view can be enabled before Initialize has given it a cheat, and GetSelected can't
        // work without one.
        if (_cheat) CheckSavesCount();
    }

    // Returns null when the list is empty.
    const LoadContainer* GetSelected() const {
        // The result points into the cheat's own vector, so it must not be kept past the next
        // UpdateSavesList, which clears that vector.
        const std::vector<LoadContainer>& saves = GetCheat<CheatLoadSave>().Saves();
        const int index = _dropdown->GetIndex();
        // Both ends are checked. With three snapshots, index 2 gives the last one, while -1 and 3
        // give null.
        return index >= 0 && index < std::ssize(saves) ? &saves[index] : nullptr;
    }

    void ShowSaves() {
        // The names keep the order of Saves(), since GetSelected uses the row as an index into
        // that vector.
        std::vector<std::string> names;
        for (const LoadContainer& snapshot : GetCheat<CheatLoadSave>().Saves()) names.push_back(snapshot.FileName);
        _dropdown->SetChoices(std::move(names));
        CheckSavesCount();
    }

    // Choosing another snapshot doesn't move the switch, so the tester can switch off whichever one is loaded.
    void ShowAutoload() {
        const LoadContainer* selected = GetSelected();
        // With a notification, showing "off" for the selected snapshot would call
        // SetAutoload(false) and wipe the stored choice of a different one.
        _toggleAuto->SetOn(selected && selected->Autoload(), Notify::No);
    }

    // Virtual so that ShowSaves and OnEnable also reach the delete button of the personal view.
    virtual void CheckSavesCount() {
        const LoadContainer* selected = GetSelected();
        _toggleAuto->GetObject().SetActive(selected);
        _loadButton->SetActive(selected);
    }

private:
    void LoadSelected() {
        if (const LoadContainer* selected = GetSelected()) _cheat->Guard([&] { selected->Load(); });
    }

    Ref<Button> _loadButton;
    Ref<Toggle> _toggleAuto;
    Ref<ListBox> _dropdown;
};
REGISTER(LoadProjectSavesCheatView)

// Personal snapshots can also be deleted, and new ones appear in the list at once.
class LoadPersonalSavesCheatView : public LoadProjectSavesCheatView {
    REFLECTED(LoadPersonalSavesCheatView, LoadProjectSavesCheatView)
    static void Describe(Fields<LoadPersonalSavesCheatView>& fields) { FIELDS(_deleteButton); }

public:
    void Initialize(CheatBase& cheat) override {
        Base::Initialize(cheat);
        WhileAlive(_deleteButton->OnButtonClick.Subscribe([this](Button&) { DeleteSelected(); }));
        WhileAlive(_cheatsManager->OnPersonalSaveCreated.Subscribe([this] { UpdateSavesList(); }));
    }

private:
    void Construct(Needs needs) { needs(_cheatsManager); }

    void CheckSavesCount() override {
        // After a snapshot is added or deleted the same row may stand for another file, so the
        // switch is set again each time the list is checked.
        ShowAutoload();
        Base::CheckSavesCount();
        _deleteButton->SetActive(GetSelected());
    }

    void UpdateSavesList() {
        // The folder is read before the list is shown. The other way round, the rows would no
        // longer match the vector that GetSelected indexes.
        GetCheat<CheatLoadPersonalSave>().UpdateSavesList();
        ShowSaves();
    }

    void DeleteSelected() {
        const LoadContainer* selected = GetSelected();
        if (!selected) return;
        _cheat->Guard([&] { selected->Delete(); });
        // This clears the vector that `selected` points into, so `selected` must not be used after
        // it.
        UpdateSavesList();
    }

    Ref<Button> _deleteButton;
    CheatsManager* _cheatsManager = nullptr;
};
REGISTER(LoadPersonalSavesCheatView)

}  // namespace

}  // namespace game
