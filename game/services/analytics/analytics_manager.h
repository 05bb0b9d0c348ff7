#pragma once
// Events of the game's own for the publisher's analytics:
//
//     _analytics->SendCustomEvent("Wall Claimed", {{"level", 3}});
//
// It also counts what advertisers pay for, and reports it at the counts that content/configs/analytics.json lists.
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/container.h"
#include "game/publisher_sdk/analytics.h"

namespace game {

class DatabaseManager;

enum class AnalyticsEventType { DuelWon, Purchase };

// A count to be reported, under the name that the advertisers know.
struct AnalyticsData {
    int Count = 0;
    AnalyticsEventType EventType = AnalyticsEventType::DuelWon;
    std::string AndroidEventToken;  // the game sends this one on every platform
    std::string IosEventToken;

    static void Describe(Fields<AnalyticsData>& fields);
};

class AnalyticsConfig : public Asset {
    REFLECTED(AnalyticsConfig, Asset)
    static void Describe(Fields<AnalyticsConfig>& fields);

public:
    // The names of the two counters in the saved record.
    static constexpr std::string_view DuelWonEventKey = "duels_won_", PurchaseEventKey = "_purchase";

    const std::string& DatabaseKey() const { return _databaseKey; }
    // The first such one, or none.
    const AnalyticsData* FindMilestone(AnalyticsEventType type, int count) const;

private:
    std::vector<AnalyticsData> _analyticsData;
    std::string _databaseKey;
};

class AnalyticsManager : public Object, public IInitializable {
    REFLECTED(AnalyticsManager, Object, IInitializable)
public:
    // Reports that this has happened once more.
    void CreateAnalyticsEvent(AnalyticsEventType type);
    // The event goes to the publisher's usual destinations when none are named.
    void SendCustomEvent(const std::string& name, const AnalyticsProperties& properties, const std::string& type = {},
                         const std::vector<AnalyticsProvider>& destinations = {});

    void Initialize() override;

private:
    using Counts = Map<std::string, int>;

    void Construct(Needs needs) { needs(_config, _databaseManager); }

    const AnalyticsConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    std::shared_ptr<Counts> _sentEvents = std::make_shared<Counts>();
};

}  // namespace game
