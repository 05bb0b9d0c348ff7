#pragma once
// The publisher's services: analytics, the store, adverts and values that are tuned from afar. All game code calls them
// here. What answers for now works on this device alone: events go to a file, purchases and adverts are tests that say so.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/publisher_sdk/analytics.h"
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

    static void OnGameStarted(const GameStartedParameters& parameters);
    static void OnGameFinished(const GameFinishedParameters& parameters);
    static void OnItemTransaction(const ItemTransactionParameters& parameters);
    static void TrackNoAdsClick();
    static void OnRewardedVideoButtonShown(const std::string& rewardedType);
    // An event of the game's own, to the usual destinations when none are named.
    static void TrackCustomEventWithContext(const std::string& name, AnalyticsProperties properties,
                                            const std::string& type = {},
                                            std::vector<AnalyticsProvider> destinations = {});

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

}  // namespace game
