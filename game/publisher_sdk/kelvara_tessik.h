#pragma once
// The publisher's services: analytics, the store, adverts and values that are tuned from afar. All game code calls them
// here. What answers for now works on this device alone: events go to a file, purchases and adverts are tests that say so.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/type.h"
#include "engine/tasks/task.h"
#include "game/publisher_sdk/analytics.h"
#include "game/publisher_sdk/purchasing.h"
#include "game/publisher_sdk/remote_items.h"

namespace game {

struct KelvaraTessikInitCallbackResult {};

class KelvaraTessik {
public:
    // ---- start

    using InitCallback = std::function<void(const KelvaraTessikInitCallbackResult&)>;
    // Called when the kit is ready: within this call when it is already.
    static void SubscribeOnInitFinishedEvent(InitCallback callback);
    // The player can use the main menu.
    static void OnGameInteractable();

    // ---- analytics

    using AnalyticsProvider = game::AnalyticsProvider;
    static void OnGameStarted(const GameStartedParameters& parameters);
    static void OnGameFinished(const GameFinishedParameters& parameters);
    static void OnItemTransaction(const ItemTransactionParameters& parameters);
    static void TrackNoAdsClick();
    static void OnRewardedVideoButtonShown(const std::string& rewardedType);
    // An event of the game's own, to the usual destinations when none are named.
    static void TrackCustomEventWithContext(const std::string& name, AnalyticsProperties properties,
                                            const std::string& type = {},
                                            std::vector<AnalyticsProvider> destinations = {});

    // ---- the store

    // It calls the listener with the outcome of each purchase, on the main thread.
    static void RegisterIAPListener(IPurchaseListener& listener);
    static void Purchase(const Bundle& bundle);
    static bool IsStoreOpen();  // Its own window covers the game.
    // Delivers what the player bought for good to the listener again.
    static void RestorePurchases();
    static LocalizedPriceInfo GetLocalizedProductPriceInfo(const std::string& productId);

    // ---- adverts

    // What kind it is goes into the analytics. The completion may be none.
    using AdvertCompletion = std::function<void(bool)>;
    static bool InterstitialCanBeShown();
    // `completion` is told whether it was shown.
    static void ShowInterstitial(AdvertCompletion completion, bool ignoreConditions, const std::string& type);
    static bool IsAdvertOpen();
    static bool IsRewardedVideoAvailable();
    // `completion` is told whether the reward is earned.
    static void ShowRewardedVideo(AdvertCompletion completion, const std::string& type);
    // No more interstitials.
    static void EnablePremium();

    // ---- consent

    // A window over the game; `whenClosed` may be none.
    static void ShowGDPRSettings(std::function<void()> whenClosed = {});

    // ---- values that are tuned from afar (remote_items.h)

    // Shared and kept by the kit; none when there is no such item, or not yet.
    template <class T>
    static std::shared_ptr<T> GetItem() {
        return Cast<T>(FindItem(TypeOf<T>()));
    }
    // The same: a class that has defaults uses them when it gets none.
    template <class T>
    static std::shared_ptr<T> GetItemOrDefault() {
        return GetItem<T>();
    }

private:
    static std::shared_ptr<Object> FindItem(const Type& type);
};

// The publisher's service for remote configuration.
struct OrvantaConfigurationManager {
    // The tests and segments that this player is in; none before the kit is ready.
    std::shared_ptr<const KelvaraConfig> GetCurrentConfig() const;
};
struct OrvantaManager {
    static OrvantaConfigurationManager GetConfigurationManager() { return {}; }
};

struct KelvaraPurchasing {
    // Nothing can be bought before this has ended. It throws when the services can't be started.
    static Task<> StartOnlineServices(std::string environment);
    // Delivers every purchase that no listener has confirmed.
    static void SendPendingPurchases(IPurchaseListener& listener);
};

// An advert was shown.
struct InterstitialEvents {
    static const Event<>& OnInterstitialVideo();
};
struct RewardedEvents {
    static const Event<>& OnRewardedVideo();
    // The reward is earned; the player still has to close the advert. The argument is the id of the ad unit.
    static const Event<const std::string&>& OnRewardReceived();
};

}  // namespace game
