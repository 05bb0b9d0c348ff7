/*
 * Takes a finished duel from its result to the menu. Show books the earnings and then starts
 * Present, which fades the background in, lets ShowEarnings reveal the rewards one by one and at
 * last shows the continue button. After a win the currency tabs also get an offer to double them
 * by a video, whose callbacks come back here. The button starts Leave, and from then on the
 * transition flag blocks further taps and new videos.
 */
#include "game/duel/final_screens.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/waits.h"
#include "engine/ui/ui_tweens.h"
#include "game/core/constants.h"
#include "game/core/tags.h"
#include "game/duel/shots/collectables.h"
#include "game/duel/view/location_manager.h"
#include "game/items/item_attributes.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/progression/cases_manager.h"
#include "game/services/loading/scene_loading.h"
#include "game/shop/advertisement_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/ui/button.h"

namespace game::Legacy {
REGISTER(FinalScreens)

void FinalScreens::Describe(Fields<FinalScreens>& fields) {
    fields("_screen", &FinalScreens::_screen)("_background", &FinalScreens::_background);
    fields("_startBackColor", &FinalScreens::_startBackColor)("_finalBackColor", &FinalScreens::_finalBackColor);
    fields("_winTopPanel", &FinalScreens::_winTopPanel)("_loseTopPanel", &FinalScreens::_loseTopPanel);
    fields("_softCurrency", &FinalScreens::_softCurrency)("_hardCurrency", &FinalScreens::_hardCurrency);
    fields("_bricks", &FinalScreens::_bricks)("_cases", &FinalScreens::_cases);
    fields("_continue", &FinalScreens::_continue)("_collectables", &FinalScreens::_collectables);
    fields("_locationManager", &FinalScreens::_locationManager);
}

void FinalScreens::Construct(MatchBooking& matchBooking, CasesManager& casesManager,
                             AdvertisementManager& advertisementManager, TokensManager& tokensManager,
                             SceneLoading& sceneLoading) {
    _matchBooking = &matchBooking;
    _casesManager = &casesManager;
    _advertisementManager = &advertisementManager;
    _tokensManager = &tokensManager;
    _sceneLoading = &sceneLoading;
}

void FinalScreens::OnEnable() {
    WhileEnabled(_continue->OnButtonClick.Subscribe([this](Button&) {
        // A tap during a rewarded video is ignored too, so the scene isn't left while the video's
        // result is still to come.
        if (!_isTransitioningToMeta && !_advertisementManager->IsItemRewardedAdInProgress()) StartSequence(Leave());
    }));
}

void FinalScreens::Show(bool victory) {
    if (std::exchange(_isShown, true)) return;
    Log::Info(Format("[SupportDiagnostics] Final screen flow entered; victory={0}", victory));
    const MatchEarnings pickedUp{.Money = _collectables ? _collectables->MoneyPickedUp() : 0,
                                 .Gems = _collectables ? _collectables->HardPickedUp() : 0};
    // Booked before anything is shown, so the earnings don't depend on the presentation running to
    // its end.
    const MatchEarnings earnings = _matchBooking->Book(victory, pickedUp);
    if (_locationManager) _locationManager->LevelEnd();
    StartSequence(Present(victory, earnings));
}

Task<> FinalScreens::Present(bool isVictory, MatchEarnings earnings) {
    co_await Seconds(1);
    _screen->SetActive(true);
    _background->SetColor(_startBackColor);
    ColorTo(*_background, _finalBackColor, 0.5f).With(Ease::Linear);
    // A failure among the rewards is logged and stops here, because without the continue button
    // the player couldn't leave the screen.
    try {
        co_await ShowEarnings(isVictory, earnings);
    } catch (const std::exception&) {
        Log::Exception("[SupportDiagnostics] Final screen presentation failed");
    }
    _continue->GetObject().SetActive(true);  // whatever happens
}

Task<> FinalScreens::ShowEarnings(bool isVictory, MatchEarnings earnings) {
    (isVictory ? _winTopPanel : _loseTopPanel)->SetActive(true);
    co_await Seconds(0.2f);
    if (earnings.Gems > 0) {
        ShowReward(*_hardCurrency, earnings.Gems);
        co_await Seconds(1);
    }
    // Money gets its line even when it is 0, while gems and bricks are shown from 1 on.
    ShowReward(*_softCurrency, earnings.Money);
    if (earnings.Bricks > 0) {
        co_await Seconds(1);
        ShowReward(*_bricks, earnings.Bricks);
    }
    for (FinalScreenRewardTab* tab : FindCaseTabs()) {
        co_await Seconds(1);
        tab->Show();
        AudioManager::Play("UI_SpawnItem");
    }
    co_await Seconds(1);
    if (isVictory) {
        // Without gems their tab wasn't shown above, so there is nothing to double.
        if (earnings.Gems > 0) OfferDouble(*_hardCurrency, Constants::HardCurrencyId, "end_level_hard_bonus");
        OfferDouble(*_softCurrency, Constants::SoftCurrencyId, "end_level_soft_bonus");
    }
    // Present shows the continue button after this wait, so the offers stand without it for 1.5
    // seconds.
    co_await Seconds(1.5f);
}

void FinalScreens::ShowReward(FinalScreenRewardTab& tab, int32_t amount) {
    tab.Show(amount);
    AudioManager::Play("UI_SpawnItem");
}

// One for each rarity of the cases that wait to be opened.
std::vector<FinalScreenRewardTab*> FinalScreens::FindCaseTabs() const {
    std::vector<FinalScreenRewardTab*> tabs;
    // The rarities form the outer loop, so the tabs come in the order of the map and not of the
    // queue. The break leaves one tab for each rarity: two waiting cases of one rarity and one of
    // another give two tabs.
    for (const auto& [rarity, tab] : _cases)
        for (const CaseRef& waiting : _casesManager->CaseIdToObtainQueue()) {
            const CaseData* data = _casesManager->GetCaseData(waiting);
            const auto* found = data ? data->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
            // Cases without data or without a rarity are passed over. Rarities are compared by the
            // address of their type.
            if (!found || &found->GetType() != rarity) continue;
            tabs.push_back(tab.Get());
            break;
        }
    return tabs;
}

void FinalScreens::OfferDouble(FinalScreenRewardTab& tab, int32_t itemId, const char* videoType) {
    // The tab asks canStartRewardedAd at the moment of the click, so a video can't begin once
    // Leave has started. onDoubled comes after the tab has begun to count up.
    tab.ShowDouble({.itemId = itemId,
                    .videoType = videoType,
                    .placement = "match_finished_double",
                    .canStartRewardedAd = [this] { return !_isTransitioningToMeta; },
                    .onDoubled =
                        [this] {
                            _tokensManager->RegisterToken(Constants::WatchX2AD);
                            StartSequence(HideContinueForAMoment());
                        }});
    AudioManager::Play("UI_SpawnItem");
}

Task<> FinalScreens::HideContinueForAMoment() {
    // The second without the button covers the 0.7 seconds in which the tab counts up to the
    // doubled amount.
    _continue->GetObject().SetActive(false);
    co_await Seconds(1);
    _continue->GetObject().SetActive(true);
}

Task<> FinalScreens::Leave() {
    // Set before the interstitial and the wait for a frame, so that a second tap meanwhile doesn't
    // start Leave again.
    _isTransitioningToMeta = true;
    _continue->SetIsInteractable(false);
    _advertisementManager->ShowInterstitial({}, false, "interstitial_end_level");
    co_await NextFrame();
    _screen->SetActive(false);
    _sceneLoading->LoadMetaScene();
}

}  // namespace game::Legacy
