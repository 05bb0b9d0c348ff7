/*
 * Static entry points that pass calls on to the objects doing the work: the tracker in the
 * application's container, and the store and adverts that PublisherKit provides. They keep no
 * state themselves. Analytics calls flatten their parameter structs into one property map for the
 * tracker, and showing an advert records an event first. Remote items are looked up in content
 * once the kit is ready, and the consent window is handled by a task that waits for its answer.
 */
#include "game/publisher_sdk/kelvara_tessik.h"

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "game/core/localization/localization.h"
#include "game/publisher_sdk/adverts.h"
#include "game/publisher_sdk/kit_window.h"
#include "game/publisher_sdk/publisher_kit.h"
#include "game/publisher_sdk/store.h"

namespace game {

namespace {
// The tracker is created on first use. ParametersAnalyticsContext::SetProvider reaches the same
// object, so the provider may be set before or after the first event, but earlier events lack its
// properties.
Analytics& Tracker() { return Application::Current().container->GetOrRegister<Analytics>(); }
IStore& Store() { return PublisherKit::GetStore(); }
IAdverts& Adverts() { return PublisherKit::GetAdverts(); }
}  // namespace

void KelvaraTessik::SubscribeOnInitFinishedEvent(InitCallback callback) {
    PublisherKit::Current().CallWhenReady(std::move(callback));
}
void KelvaraTessik::OnGameInteractable() { Tracker().Track("game_interactable", {}); }

// ---- analytics

void KelvaraTessik::OnGameStarted(const GameStartedParameters& parameters) {
    // The caller's properties are copied first and the named fields written over them, so a
    // "level" among them gives way to the one in the struct. The other events with parameter
    // structs follow the same order.
    AnalyticsProperties properties = parameters.eventContextProperties;
    properties["level"] = parameters.level;
    Tracker().Track("game_started", std::move(properties));
}

void KelvaraTessik::OnGameFinished(const GameFinishedParameters& parameters) {
    AnalyticsProperties properties = parameters.eventContextProperties;
    properties["level"] = parameters.level;
    properties["status"] = parameters.status;
    properties["score"] = parameters.score;
    // A game counts towards the next interstitial whether it was won or lost.
    Adverts().CountGame();
    Tracker().Track("game_finished", std::move(properties));
}

void KelvaraTessik::OnItemTransaction(const ItemTransactionParameters& parameters) {
    AnalyticsProperties properties = parameters.eventContextProperties;
    // Whatever isn't soft_currency is written as hard_currency, so a further item type would need
    // its own text here.
    properties["itemType"] = parameters.itemType == ItemType::soft_currency ? "soft_currency" : "hard_currency";
    properties["itemName"] = parameters.itemName;
    properties["nbUnits"] = parameters.nbUnits;
    properties["transactionType"] = parameters.transactionType == TransactionType::In ? "In" : "Out";
    // An unknown balance is left out, so that it can't be mistaken for a balance of 0.
    if (parameters.balance) properties["balance"] = *parameters.balance;
    properties["level"] = parameters.level;
    properties["placement"] = parameters.placement;
    Tracker().Track("item_transaction", std::move(properties));
}

void KelvaraTessik::TrackNoAdsClick() { Tracker().Track("no_ads_click", {}); }

void KelvaraTessik::OnRewardedVideoButtonShown(const std::string& rewardedType) {
    Tracker().Track("rewarded_video_button_shown", {{"rewardedType", rewardedType}});
}

void KelvaraTessik::TrackCustomEventWithContext(const std::string& name, AnalyticsProperties properties,
                                                const std::string& type, std::vector<AnalyticsProvider> destinations) {
    // Destinations only end up as numbers in the written event. With an empty list the event has
    // no such field.
    Tracker().Track(name, std::move(properties), type, destinations);
}

// ---- store

void KelvaraTessik::RegisterIAPListener(IPurchaseListener& listener) { Store().SetListener(listener); }
void KelvaraTessik::Purchase(const Bundle& bundle) { Store().Buy(bundle); }
bool KelvaraTessik::IsStoreOpen() { return Store().IsWindowOpen(); }
void KelvaraTessik::RestorePurchases() { Store().Restore(); }
LocalizedPriceInfo KelvaraTessik::GetLocalizedProductPriceInfo(const std::string& productId) {
    return Store().GetPrice(productId);
}
Task<> KelvaraPurchasing::StartOnlineServices(std::string environment) {
    return Store().Connect(std::move(environment));
}
void KelvaraPurchasing::SendPendingPurchases(IPurchaseListener& listener) { Store().DeliverUnfinished(listener); }

// ---- adverts

bool KelvaraTessik::InterstitialCanBeShown() { return Adverts().CanShowInterstitial(); }
bool KelvaraTessik::IsAdvertOpen() { return Adverts().IsWindowOpen(); }
bool KelvaraTessik::IsRewardedVideoAvailable() { return Adverts().IsRewardedReady(); }
void KelvaraTessik::EnablePremium() { Adverts().EnablePremium(); }

void KelvaraTessik::ShowInterstitial(AdvertCompletion completion, bool ignoreConditions, const std::string& type) {
    // Recorded before the outcome is known, so this counts requests, including those that end
    // without an advert. The same holds for rewarded videos below.
    Tracker().Track("interstitial", {{"type", type}});
    Adverts().ShowInterstitial(std::move(completion), ignoreConditions);
}
void KelvaraTessik::ShowRewardedVideo(AdvertCompletion completion, const std::string& type) {
    Tracker().Track("rewarded_video", {{"type", type}});
    Adverts().ShowRewarded(std::move(completion));
}

// The event belongs to the adverts object, so the reference is valid only as long as that object
// lives.
const Event<>& InterstitialEvents::OnInterstitialVideo() { return Adverts().OnInterstitialShown; }
const Event<>& RewardedEvents::OnRewardedVideo() { return Adverts().OnRewardedShown; }
const Event<const std::string&>& RewardedEvents::OnRewardReceived() { return Adverts().OnRewardReceived; }

// ---- consent

static Task<> ShowConsent(std::function<void()> whenClosed) {
    KitWindow& window =
        KitWindow::Open(Localization::GetTranslation("Kit.Privacy"), Localization::GetTranslation("Kit.PrivacyText"));
    window.SetAnswers(Localization::GetTranslation("Kit.Close"), {});
    const Completion<bool> answer = window.GetAnswer();
    // Only the fact of an answer matters here: its value isn't read, and whenClosed runs in either
    // case.
    co_await answer;
    if (whenClosed) whenClosed();
}
// Nobody awaits the task, so whenClosed is the caller's only notice that the window has been
// answered.
void KelvaraTessik::ShowGDPRSettings(std::function<void()> whenClosed) { ShowConsent(std::move(whenClosed)).Forget(); }

// ---- remote items

std::shared_ptr<Object> KelvaraTessik::FindItem(const Type& type) {
    // Before the kit is ready the result is null even for an item that exists. Callers that ask
    // early have to ask again later rather than keep that first result.
    return PublisherKit::Current().IsReady() ? Content::Load<RemoteItems>("publisher_sdk/remote_items").Find(type)
                                             : nullptr;
}

std::shared_ptr<const KelvaraConfig> OrvantaConfigurationManager::GetCurrentConfig() const {
    return KelvaraTessik::GetItem<KelvaraConfig>();
}

}  // namespace game
