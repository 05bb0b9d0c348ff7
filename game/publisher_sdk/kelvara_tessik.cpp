#include "game/publisher_sdk/kelvara_tessik.h"

#include "engine/application.h"
#include "engine/content/content.h"
#include "engine/scene/container.h"
#include "game/publisher_sdk/publisher_kit.h"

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

// ---- remote items

std::shared_ptr<Object> KelvaraTessik::FindItem(const Type& type) {
    return PublisherKit::Current().IsReady() ? Content::Load<RemoteItems>("publisher_sdk/remote_items").Find(type)
                                             : nullptr;
}

}  // namespace game
