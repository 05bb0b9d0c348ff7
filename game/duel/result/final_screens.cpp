/*
 * Turns the end of a duel into booked earnings and a timed presentation. Show runs once: inside a
 * single save step it marks the match as finished, counts the earnings, books them and starts two
 * parallel sequences, one for the background and one for the lines. If the preparation throws, a
 * plain fallback screen appears instead. A winner is then offered videos that double his
 * currencies, and the continue button leads to the menu. The flag _isTransitioningToMeta is shared
 * by both ways on: once the player leaves, no video can start.
 */
#include "game/duel/result/final_screens.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/ids/constants.h"
#include "game/core/localization/translator.h"
#include "game/duel/emojis/gameplay_emoji_controller.h"
#include "game/duel/game_manager.h"
#include "game/duel/shots/collectables.h"
#include "game/duel/view/location_manager.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/shop/adverts/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/buttons/button.h"
#include "game/ui/loading/scene_loading.h"
#include "game/wall_meta/wall_feature.h"

namespace game::Legacy {

namespace {

// The times of the presentation, in seconds.
constexpr double BeforeBackground = 1.5;
constexpr float BackgroundFade = 0.5f;
constexpr double BeforeTopPanel = 0.2;
constexpr double BeforeGems = 0.1;
constexpr double BetweenLines = 1;
constexpr double BeforeContinue = 1.5;
constexpr double ContinueHidesAfterVideo = 1;

void PlayAppearance() { AudioManager::Play("UI_SpawnItem"); }

void ShowAmount(FinalScreenRewardTab& line, int32_t amount, const char* offerId) {
    line.Show(amount, offerId);
    PlayAppearance();
}

}  // namespace

REGISTER(FinalScreens)
void FinalScreens::Describe(Fields<FinalScreens>& fields) {
    FIELDS(_screen, _background, _startBackColor, _finalBackColor, _winTopPanel, _loseTopPanel, _loseText);
    FIELDS(_softCurrency, _hardCurrency, _bricks, _commonCase, _uncommonCase, _superCase, _rareCase, _epicCase);
    FIELDS(_placementInfo, _doublePlacementInfo, _continue, _collectables, _locationManager, _gameplayEmojiController);
}

void FinalScreens::OnEnable() {
    WhileEnabled(_continue->OnButtonClick.Subscribe([this](Button&) { ContinueClicked().Forget(); }));
}

void FinalScreens::OnStart() {
    // The result is dropped on purpose: the call stores the stakes now, so that Show later counts
    // with the values from the start of the duel.
    GetStakes();
    for (const auto& line :
         {_softCurrency, _hardCurrency, _bricks, _commonCase, _uncommonCase, _superCase, _rareCase, _epicCase})
        if (line) line->Hide();
    // Only these two lines get the managers, because OfferDouble offers videos for no others.
    _softCurrency->SetManagers(*_advertisementManager, *_tokensManager);
    _hardCurrency->SetManagers(*_advertisementManager, *_tokensManager);
}

const FinalScreens::Stakes& FinalScreens::GetStakes() {
    if (!_stakes)
        _stakes = {.cupsPerWin = _arenaManager->GetCupsPerGame(true)->Amount(),
                   .moneyPerWin = _arenaManager->GetMoneyPerGame(true)->Amount(),
                   .cupsPerLose = _arenaManager->GetCupsPerGame(false)->Amount(),
                   .moneyPerLose = _arenaManager->GetMoneyPerGame(false)->Amount()};
    return *_stakes;
}

// ---- booking

void FinalScreens::Show(bool victory) {
    // The flag is set before any work, so a failure further down can't lead to a second booking.
    if (std::exchange(_isShown, true)) return;
    if (_gameplayEmojiController) _gameplayEmojiController->DisableEmojiButton();
    _isTransitioningToMeta = false;
    _continue->SetIsInteractable(true);
    if (_loseText && _gameManager->LostConnection()) _loseText->SetKey("Duel.WaitedInVain");
    Log::Info(Format("[SupportDiagnostics] Final screen flow entered; victory={0}", victory));
    // The finished status and the earnings change within the same step, so they are provided to
    // the database together.
    _matchBooking->SaveInOneStep([&] {
        // Comes first, so that the match counts as finished even if one of the later steps throws.
        _matchBooking->MarkFinished();
        // This has a try of its own because a failure to end the location must not cost the player
        // his earnings.
        try {
            if (_locationManager) _locationManager->LevelEnd();
        } catch (const std::exception&) {
            Log::Error("[SupportDiagnostics] Location audio cleanup failed; final screen flow will continue");
            Log::Exception();
        }
        try {
            ShowInternal(victory);
        } catch (const std::exception&) {
            Log::Error(Format(
                "[SupportDiagnostics] Final screen preparation failed; victory={0}; fallback will be shown", victory));
            Log::Exception();
            // Without the fallback the player would be left with no result and no button to leave
            // by.
            ShowFallback(victory);
        }
    });
}

// Only a winner keeps what he has picked up.
MatchEarnings FinalScreens::CountEarnings(bool victory) {
    const Stakes& stakes = GetStakes();
    MatchEarnings earnings{.Victory = victory,
                           .Cups = victory ? stakes.cupsPerWin : stakes.cupsPerLose,
                           .Money = victory ? stakes.moneyPerWin : stakes.moneyPerLose};
    if (victory && _collectables) {
        // A win worth 100 with 30 picked up brings 130. After a defeat the 30 are ignored.
        earnings.Money += _collectables->MoneyPickedUp();
        earnings.Gems = _collectables->HardPickedUp();
    }
    // Bricks are counted after a defeat too, with the amount for that result.
    if (WallFeature::IsEnabled()) earnings.Bricks = _arenaManager->GetBricksPerGame(victory)->Amount();
    return earnings;
}

void FinalScreens::ShowInternal(bool victory) {
    const MatchEarnings earnings = CountEarnings(victory);
    // Booking comes before the presentation, so what the lines show doesn't depend on how long the
    // player stays to watch.
    const QueuedCases cases = _matchBooking->Book(earnings, _placementInfo);
    StartSequence(ChangeBackgroundColor(BackgroundFade));
    StartSequence(ShowRewards(earnings, cases));
}

// ---- presentation

void FinalScreens::ShowFallback(bool victory) {
    // Each reference is tested, because a missing one may be the very reason why the preparation
    // failed.
    if (_winTopPanel) _winTopPanel->SetActive(victory);
    if (_loseTopPanel) _loseTopPanel->SetActive(!victory);
    if (_screen) _screen->SetActive(true);
    if (_background) {
        // The final colour is set at once, without the fade, and the continue button below appears
        // without a delay.
        _background->SetColor(_finalBackColor);
        _background->SetCatchesPointers(true);
    }
    if (_continue) _continue->GetObject().SetActive(true);
    Log::Info(Format("[SupportDiagnostics] Final screen fallback shown; victory={0}", victory));
}

Task<> FinalScreens::ChangeBackgroundColor(float duration) {
    co_await Seconds(BeforeBackground);
    _screen->SetActive(true);
    _background->SetColor(_startBackColor);
    // From here on the background takes the touches, so they don't reach what lies behind it.
    _background->SetCatchesPointers(true);
    ColorTo(*_background, _finalBackColor, duration).With(Ease::Linear);
}

void FinalScreens::TryExecutePresentationStep(const std::function<void()>& action, const std::string& stage) {
    try {
        // The action runs to its end inside the try, so it can't contain a wait. The waits stay in
        // ShowRewards, between the steps.
        action();
    } catch (const std::exception&) {
        Log::Error("[SupportDiagnostics] Final screen presentation step failed; stage=" + stage);
        Log::Exception();
    }
}

Task<> FinalScreens::ShowRewards(MatchEarnings earnings, QueuedCases cases) {
    // Both parameters are copies, since this task outlives the call of ShowInternal. With no gems,
    // bricks or cases the panel comes at 0.2 s, the money at 1.2 s, the offer at 2.2 s and the
    // continue button at 3.7 s. Each further line moves what follows it.
    co_await Seconds(BeforeTopPanel);
    TryExecutePresentationStep([&] { (earnings.Victory ? _winTopPanel : _loseTopPanel)->SetActive(true); },
                               "top_panel");
    if (earnings.Gems < 1) {
        TryExecutePresentationStep([&] { _hardCurrency->Hide(); }, "hide_hard_currency");
    } else {
        co_await Seconds(BeforeGems);
        TryExecutePresentationStep([&] { ShowAmount(*_hardCurrency, earnings.Gems, "end_level_hard_bonus"); },
                                   "hard_currency");
    }
    co_await Seconds(BetweenLines);
    // The money line appears even for an amount of 0, unlike gems and bricks.
    TryExecutePresentationStep([&] { ShowAmount(*_softCurrency, earnings.Money, "end_level_soft_bonus"); },
                               "soft_currency");
    if (earnings.Bricks >= 1 && _bricks) {
        co_await Seconds(BetweenLines);
        TryExecutePresentationStep([&] { ShowAmount(*_bricks, earnings.Bricks, "end_level_wall_bricks"); },
                                   "wall_bricks");
    }

    // The table lives in the task and holds its own Refs, so it stays valid across the waits of
    // the loop.
    const struct {
        bool isQueued;
        Ref<FinalScreenRewardTab> line;
        const char* stage;
    } caseLines[] = {{cases.containsCommonCase, _commonCase, "common_case"},
                     {cases.containsUncommonCase, _uncommonCase, "uncommon_case"},
                     {cases.containsSuperCase, _superCase, "super_case"},
                     {cases.containsRareCase, _rareCase, "rare_case"},
                     {cases.containsEpicCase, _epicCase, "epic_case"}};
    for (const auto& kind : caseLines) {
        // Skipped before the wait, so a rarity that isn't queued leaves no gap. Several cases of
        // one rarity share a single line.
        if (!kind.isQueued) continue;
        co_await Seconds(BetweenLines);
        TryExecutePresentationStep(
            [&] {
                kind.line->Show();
                PlayAppearance();
            },
            kind.stage);
    }

    co_await Seconds(BetweenLines);
    // A loser gets no offer but still waits the same time for the button.
    if (earnings.Victory) TryExecutePresentationStep([&] { OfferDouble(earnings.Gems); }, "double_rewards");
    co_await Seconds(BeforeContinue);
    TryExecutePresentationStep([&] { _continue->GetObject().SetActive(true); }, "continue_button");
}

void FinalScreens::OfferDouble(int32_t hardAmount) {
    // This value only sets the first look of the button. Afterwards each line asks `check` for
    // itself.
    const bool available = _advertisementManager->IsAdRewardsAvailable();
    const std::function<bool()> check = _advertisementManager->CheckingAdRewardsAvailable();
    const auto offer = [&](FinalScreenRewardTab& line, int32_t itemId, const char* stage) {
        // The callback below copies this lambda and the stage, because it runs long after
        // OfferDouble has returned. The captured reference leads to the line itself, not to a
        // local variable.
        const auto hideContinue = [this, &line] {
            if (line.HaveDoubleReward()) CurrencyDoubleHideButton().Forget();
        };
        line.ShowDouble(
            available, check, [=] { TryExecutePresentationStep(hideContinue, stage); }, itemId, _doublePlacementInfo,
            [this] { return CanStartRewardedAd(); });
        PlayAppearance();
    };
    // A duel without gems has its line hidden, so there is nothing to double.
    if (hardAmount > 0) offer(*_hardCurrency, Constants::HardCurrencyId, "hard_double_reward");
    offer(*_softCurrency, Constants::SoftCurrencyId, "soft_double_reward");
}

Task<> FinalScreens::CurrencyDoubleHideButton() {
    _tokensManager->RegisterToken(Constants::WatchX2AD);
    // The button is away for 1 s, longer than the 0.7 s in which the line counts up to the doubled
    // amount.
    _continue->GetObject().SetActive(false);
    co_await Seconds(ContinueHidesAfterVideo, UntilDisabled());
    _continue->GetObject().SetActive(true);
}

Task<> FinalScreens::ContinueClicked() {
    // A tap during a rewarded video is ignored, so the scene isn't left before the video has
    // reported its result.
    if (_isTransitioningToMeta || _advertisementManager->IsItemRewardedAdInProgress()) co_return;
    // Set before the advertisement and the wait below, so that a second tap in between returns
    // above and the menu is loaded once.
    _isTransitioningToMeta = true;
    _continue->SetIsInteractable(false);
    _advertisementManager->ShowInterstitial({}, false, "interstitial_end_level");
    co_await NextFrame();
    _screen->SetActive(false);
    _sceneLoading->LoadMetaScene();
}

}  // namespace game::Legacy
