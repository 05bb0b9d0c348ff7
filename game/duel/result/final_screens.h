#pragma once
// The end of every duel: books what it has brought, shows that line by line, and leads back to the menu.
#include <optional>

#include "engine/space/color.h"
#include "game/duel/result/final_screen_reward_tab.h"
#include "game/duel/result/match_booking.h"

namespace engine {
class Image;
}

namespace game {

class GameplayEmojiController;
class SceneLoading;
class Translator;

namespace Legacy {

class Collectables;
class GameManager;
class LocationManager;

class FinalScreens : public Component {
    REFLECTED(FinalScreens, Component)
    static void Describe(Fields<FinalScreens>& fields);

public:
    // Only the first call counts, so that a duel is booked once.
    void Show(bool victory);

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    // What a duel in this arena is played for.
    struct Stakes {
        int32_t cupsPerWin, moneyPerWin, cupsPerLose, moneyPerLose;
    };

    void Construct(Needs needs) {
        needs(_sceneLoading, _arenaManager, _advertisementManager, _tokensManager, _matchBooking, _gameManager);
    }
    const Stakes& GetStakes();  // as they were when they were first asked for
    MatchEarnings CountEarnings(bool victory);
    void ShowInternal(bool victory);
    void ShowFallback(bool victory);

    Task<> ChangeBackgroundColor(float duration);
    Task<> ShowRewards(MatchEarnings earnings, QueuedCases cases);
    // A step that fails is logged, and the next one follows.
    static void TryExecutePresentationStep(const std::function<void()>& action, const std::string& stage);
    void OfferDouble(int32_t hardAmount);
    bool CanStartRewardedAd() const { return !_isTransitioningToMeta; }
    Task<> CurrencyDoubleHideButton();
    Task<> ContinueClicked();

    Ref<SceneObject> _screen;
    Ref<Image> _background;
    Color _startBackColor, _finalBackColor;
    Ref<SceneObject> _winTopPanel, _loseTopPanel;
    Ref<Translator> _loseText;  // what the loser is told
    Ref<FinalScreenRewardTab> _softCurrency, _hardCurrency;
    Ref<FinalScreenRewardTab> _bricks;  // without it the bricks are granted unseen
    Ref<FinalScreenRewardTab> _commonCase, _uncommonCase, _superCase, _rareCase, _epicCase;
    PlacementInfo _placementInfo;        // of what the duel brings
    PlacementInfo _doublePlacementInfo;  // of what a video adds
    Ref<Button> _continue;
    Ref<Collectables> _collectables;
    Ref<LocationManager> _locationManager;
    Ref<GameplayEmojiController> _gameplayEmojiController;

    SceneLoading* _sceneLoading = nullptr;
    const ArenaManager* _arenaManager = nullptr;
    AdvertisementManager* _advertisementManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    MatchBooking* _matchBooking = nullptr;
    const GameManager* _gameManager = nullptr;

    std::optional<Stakes> _stakes;
    bool _isShown = false;
    bool _isTransitioningToMeta = false;
};

}  // namespace Legacy
}  // namespace game
