#pragma once
// What the game tells about how it is played: one JSON object a line in the file KelvaraAnalyticsSDK/events.txt of the
// player's data. Nothing leaves the device.
#include <functional>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/object.h"
#include "game/names.h"

namespace game {

using AnalyticsProperties = Json::Map;

// Where events go: to the publisher's own analytics, and to three services that it works with.
enum class AnalyticsProvider : uint8_t { Kelvara, Partner1, Partner2, Partner3 };

struct GameStartedParameters {
    std::string level = {};
    AnalyticsProperties eventContextProperties = {};
};

struct GameFinishedParameters {
    std::string level = {};
    bool status = false;  // won
    float score = 0;      // cups after the match
    AnalyticsProperties eventContextProperties = {};
};

enum class ItemType : uint8_t { soft_currency, hard_currency };
enum class TransactionType : uint8_t { In, Out };

struct ItemTransactionParameters {
    ItemType itemType = ItemType::soft_currency;
    std::string itemName = {};
    int nbUnits = 0;
    TransactionType transactionType = TransactionType::In;
    std::optional<int> balance = {};  // after the transaction
    std::string level = {};
    std::string placement = {};
    AnalyticsProperties eventContextProperties = {};
};

// Adds what every event shall carry.
struct ParametersAnalyticsContext {
    static void SetProvider(std::function<AnalyticsProperties()> provider);
};

class Analytics : public Object {
    REFLECTED(Analytics, Object)
public:
    Analytics();

    std::function<AnalyticsProperties()> context;

    void Track(const std::string& name, AnalyticsProperties properties, const std::string& type = {},
               const std::vector<AnalyticsProvider>& destinations = {});

private:
    std::shared_ptr<std::ostream> _file;  // none when the run keeps nothing
};

}  // namespace game
