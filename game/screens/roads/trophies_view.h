#pragma once
#include "engine/tween/tween.h"
#include "game/core/attributes/attribute_handler.h"

namespace engine {
class AlphaGroup;
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class ArenaManager;
class CurrencyAnimationsController;
class DataManager;
class UiManager;

// This badge pops up after a duel, when the cups have flown in, and counts from the old number of cups to the new one.
class TrophiesView : public AttributableComponent {
    REFLECTED(TrophiesView, AttributableComponent)
    static void Describe(Fields<TrophiesView>& fields);

public:
    Task<> AnimateStat();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_arenaManager, _dataManager, _uiManager); }
    Task<> AnimateAfterLoading();
    bool IsCupsClaimed() const;
    void ShowDelta(int delta);
    AlphaGroup& GetGroup() const;

    Ref<Label> _delta, _value;
    Ref<Image> _icon;  // It may be unset.
    Ref<Sprite> _upSprite, _downSprite;

    Ref<CurrencyAnimationsController> _currencyAnimationsController;
    Tween _tween;
    int _animationVersion = 0;  // An animation that finds it changed writes nothing.

    ArenaManager* _arenaManager = nullptr;
    DataManager* _dataManager = nullptr;
    UiManager* _uiManager = nullptr;
};

}  // namespace game
