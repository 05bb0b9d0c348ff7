/*
 * Counts won duels and purchases in a map that is saved, and sends an attribution event when a
 * count equals a configured milestone. Initialize takes over the saved counts,
 * CreateAnalyticsEvent raises one and queues the map for saving, and SendCustomEvent logs an event
 * and passes it to the publisher's kit.
 */
#include "game/services/analytics/analytics_manager.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"
#include "game/publisher_sdk/kelvara_tessik.h"
#include "game/services/saves/database_manager.h"

namespace game {
REGISTER(AnalyticsConfig)
REGISTER(AnalyticsManager)

void AnalyticsData::Describe(Fields<AnalyticsData>& fields) {
    fields("_count", &AnalyticsData::Count)("_eventType", &AnalyticsData::EventType);
    fields("_androidEventToken", &AnalyticsData::AndroidEventToken)("_iosEventToken", &AnalyticsData::IosEventToken);
}

void AnalyticsConfig::Describe(Fields<AnalyticsConfig>& fields) { FIELDS(_analyticsData, _databaseKey); }

// The count must match exactly. A milestone of 10 is found at the tenth event and not at the
// eleventh, so each one is met once as the counter rises.
const AnalyticsData* AnalyticsConfig::FindMilestone(AnalyticsEventType type, int count) const {
    const auto isIt = [&](const AnalyticsData& data) { return data.EventType == type && data.Count == count; };
    const auto found = std::ranges::find_if(_analyticsData, isIt);
    return found == _analyticsData.end() ? nullptr : &*found;
}

void AnalyticsManager::Initialize() {
    // Without a saved record the empty map from the header stays in use. This must run before the
    // first event, since a loaded map replaces whatever was counted until then.
    if (const auto saved = _databaseManager->Find<Counts>(_config->DatabaseKey())) _sentEvents = saved;
}

void AnalyticsManager::CreateAnalyticsEvent(AnalyticsEventType type) {
    const bool isPurchase = type == AnalyticsEventType::Purchase;
    // A new event type isn't counted until it gets a key of its own here.
    if (!isPurchase && type != AnalyticsEventType::DuelWon) return;
    const std::string key(isPurchase ? AnalyticsConfig::PurchaseEventKey : AnalyticsConfig::DuelWonEventKey);
    // A missing key starts at 0, so the first event gives 1. Adding 1.0 makes the sum a double,
    // which can't overflow as an int would at its highest value.
    const int count = ToInteger((*_sentEvents)[key] + 1.0);
    (*_sentEvents)[key] = count;
    if (const AnalyticsData* milestone = _config->FindMilestone(type, count)) {
        using enum AnalyticsProvider;
        // The number goes on the side of the key's underscore, which gives "3_purchase" but
        // "duels_won_10".
        const std::string name = isPurchase ? std::to_string(count) + key : key + std::to_string(count);
        const std::string& token = milestone->AndroidEventToken;
        // The token serves as the event's name, and the readable name travels only as a property.
        SendCustomEvent(token, {{"event name", name}, {"token", token}}, "attribution",
                        {Partner1, Partner2, Kelvara, Partner3});
    }
    // Saved after each count and not only at milestones, or the progress between them would be
    // lost on a restart.
    _databaseManager->ProvideByQueue(_config->DatabaseKey(), _sentEvents);
}

// Only the log uses this form; the kit gets the values unchanged. Text is written without quotes.
static std::string ToLogText(const Json& value) {
    if (value.GetKind() == Json::Kind::Bool) return value.GetBool() ? "True" : "False";
    return value.IsText() ? value.GetText() : ToText(value);
}

void AnalyticsManager::SendCustomEvent(const std::string& name, const AnalyticsProperties& properties,
                                       const std::string& type, const std::vector<AnalyticsProvider>& destinations) {
    std::string listed;
    // Properties level 3 and first true are listed as "level=3, first=True", in the order in which
    // the container yields them.
    for (const auto& [key, value] : properties) listed += (listed.empty() ? "" : ", ") + key + "=" + ToLogText(value);
    Log::Info("[Debug Analytics] Send event " + name + " | " + listed);
    KelvaraTessik::TrackCustomEventWithContext(name, properties, type, destinations);
}

}  // namespace game
