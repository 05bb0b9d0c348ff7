#pragma once
// A cheat is an entry of content/configs/cheats.json. Its class decides what it does, and its view how the cheat menu
// shows it. The kinds of cheats and the menu itself are in game/devtools/cheats.
#include <functional>
#include <memory>
#include <string>

#include "engine/content/asset.h"
#include "engine/content/asset_reference.h"
#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game {

class Screen;

class CheatBase : public Asset {
    REFLECTED(CheatBase, Asset)
    static void Describe(Fields<CheatBase>& fields);

public:
    virtual std::string CheatName() const { return _cheatName; }  // A cheat that has a state may show it here.
    const std::string& CheatGroup() const { return _cheatGroup; }

    // Adds the cheat's entry to the menu. A cheat without a view has none.
    void CreateView(SceneObject& parent);
    // Adds the cheat's controls to the game's page of the debug screen. A cheat without controls isn't shown there.
    virtual void CreateKelvaraDebugView(Screen& /*screen*/) {}

    virtual void OnInitialize() {}  // The menu calls it once, a little after the first scenes are loaded.
    virtual void Reset() {}

    // Returns a cheat that content doesn't list and that follows this one in the menu, or null.
    virtual std::shared_ptr<CheatBase> CreateCompanion() const { return nullptr; }

    // Runs an action of this cheat. A failure is logged, so that the other cheats and the game go on.
    void Guard(const std::function<void()>& action) const;

protected:
    void TakePlaceOf(const CheatBase& other);  // Takes its group and its view.

private:
    std::string _cheatName;
    std::string _cheatGroup;  // A cheat without a group isn't in the menu.
    AssetReference<SceneObject> _view;
};

// The entry of one cheat in the menu.
class BaseCheatView : public Component {
    REFLECTED(BaseCheatView, Component)
    static void Describe(Fields<BaseCheatView>& fields);

public:
    virtual void Initialize(CheatBase& cheat);
    void RefreshName();

protected:
    // Returns the cheat as the kind that this view shows, and throws when content has paired them wrongly.
    template <class Kind>
    Kind& GetCheat() const {
        if (Kind* cheat = Cast<Kind>(_cheat.Get())) return *cheat;
        FailOnKind(TypeName<Kind>());
    }

    Ref<CheatBase> _cheat;

private:
    [[noreturn]] void FailOnKind(std::string_view kind) const;

    Ref<Label> _nameText;
};

}  // namespace game
