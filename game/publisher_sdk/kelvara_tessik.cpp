#include "game/publisher_sdk/kelvara_tessik.h"

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "game/publisher_sdk/kit_window.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/test_adverts.h"
#include "game/publisher_sdk/test_store.h"
#include "game/services/localization/localization.h"

namespace game {

namespace {
template <class T>
T& Get() {
    return Application::Current().container->GetOrRegister<T>();
}
}  // namespace

void KelvaraTessik::SubscribeOnInitFinishedEvent(InitCallback callback) {
    PublisherKit::Current().CallWhenReady(std::move(callback));
}
void KelvaraTessik::OnGameInteractable() { Get<Analytics>().Track("game_interactable", {}); }

// ---- analytics

void KelvaraTessik::OnGameStarted(const GameStartedParameters& parameters) {
    AnalyticsProperties properties = parameters.eventContextProperties;
    properties["level"] = parameters.level;
    Get<Analytics>().Track("game_started", std::move(properties));
}

void KelvaraTessik::OnGameFinished(const GameFinishedParameters& parameters) {
    AnalyticsProperties properties = parameters.eventContextProperties;
    properties["level"] = parameters.level;
    properties["status"] = parameters.status;
    properties["score"] = parameters.score;
    Get<TestAdverts>().CountGame();
    Get<Analytics>().Track("game_finished", std::move(properties));
}

void KelvaraTessik::OnItemTransaction(const ItemTransactionParameters& parameters) {
    AnalyticsProperties properties = parameters.eventContextProperties;
    properties["itemType"] = parameters.itemType == ItemType::soft_currency ? "soft_currency" : "hard_currency";
    properties["itemName"] = parameters.itemName;
    properties["nbUnits"] = parameters.nbUnits;
    properties["transactionType"] = parameters.transactionType == TransactionType::In ? "In" : "Out";
    if (parameters.balance) properties["balance"] = *parameters.balance;
    properties["level"] = parameters.level;
    properties["placement"] = parameters.placement;
    Get<Analytics>().Track("item_transaction", std::move(properties));
}

void KelvaraTessik::TrackNoAdsClick() { Get<Analytics>().Track("no_ads_click", {}); }

void KelvaraTessik::OnRewardedVideoButtonShown(const std::string& rewardedType) {
    Get<Analytics>().Track("rewarded_video_button_shown", {{"rewardedType", rewardedType}});
}

void KelvaraTessik::TrackCustomEventWithContext(const std::string& name, AnalyticsProperties properties,
                                                const std::string& type, std::vector<AnalyticsProvider> destinations) {
    Get<Analytics>().Track(name, std::move(properties), type, destinations);
}

// ---- store

void KelvaraTessik::RegisterIAPListener(IPurchaseListener& listener) { Get<TestStore>().SetListener(listener); }
void KelvaraTessik::Purchase(const Bundle& bundle) { Get<TestStore>().Buy(bundle); }
void KelvaraTessik::RestorePurchases() { Get<TestStore>().Restore(); }
LocalizedPriceInfo KelvaraTessik::GetLocalizedProductPriceInfo(const std::string& productId) {
    return Get<TestStore>().GetPrice(productId);
}
void KelvaraPurchasing::SendPendingPurchases(IPurchaseListener& listener) {
    Get<TestStore>().DeliverUnfinished(listener);
}

// ---- adverts

bool KelvaraTessik::InterstitialCanBeShown() { return Get<TestAdverts>().CanShowInterstitial(); }
bool KelvaraTessik::IsRewardedVideoAvailable() { return Get<TestAdverts>().IsRewardedReady(); }
void KelvaraTessik::EnablePremium() { Get<TestAdverts>().EnablePremium(); }

void KelvaraTessik::ShowInterstitial(AdvertCompletion completion, bool ignoreConditions, const std::string& type) {
    Get<Analytics>().Track("interstitial", {{"type", type}});
    Get<TestAdverts>().ShowInterstitial(std::move(completion), ignoreConditions);
}
void KelvaraTessik::ShowRewardedVideo(AdvertCompletion completion, const std::string& type) {
    Get<Analytics>().Track("rewarded_video", {{"type", type}});
    Get<TestAdverts>().ShowRewarded(std::move(completion));
}

const Event<>& InterstitialEvents::OnInterstitialVideo() { return Get<TestAdverts>().OnInterstitialShown; }
const Event<>& RewardedEvents::OnRewardedVideo() { return Get<TestAdverts>().OnRewardedShown; }
const Event<const std::string&>& RewardedEvents::OnRewardReceived() { return Get<TestAdverts>().OnRewardReceived; }

// ---- consent

static Task<> ShowConsent(std::function<void()> whenClosed) {
    KitWindow& window =
        KitWindow::Open(Localization::GetTranslation("Kit.Privacy"), Localization::GetTranslation("Kit.PrivacyText"));
    window.SetAnswers(Localization::GetTranslation("Kit.Close"), {});
    const Completion<bool> answer = window.GetAnswer();
    co_await answer;
    if (whenClosed) whenClosed();
}
void KelvaraTessik::ShowGDPRSettings(std::function<void()> whenClosed) { ShowConsent(std::move(whenClosed)).Forget(); }

// ---- remote items

std::shared_ptr<Object> KelvaraTessik::FindItem(const Type& type) {
    return PublisherKit::Current().IsReady() ? Content::Load<RemoteItems>("publisher_sdk/remote_items").Find(type)
                                             : nullptr;
}

}  // namespace game
