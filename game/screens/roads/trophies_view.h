#pragma once
// Pops up below the cups when there are more or fewer than the menu has shown, and counts from those to these.
#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class AlphaGroup;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class ArenaManager;
class DataManager;
class UiManager;

class TrophiesView : public Component {
    REFLECTED(TrophiesView, Component)
    static void Describe(Fields<TrophiesView>& fields);

protected:
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_arenaManager, _dataManager, _uiManager); }
    Task<> AnimateStat();

    Ref<Label> _delta, _value;
    Ref<Image> _icon;
    Ref<Sprite> _upSprite, _downSprite;
    Ref<AlphaGroup> _group;

    ArenaManager* _arenaManager = nullptr;
    DataManager* _dataManager = nullptr;
    UiManager* _uiManager = nullptr;
};

}  // namespace game
