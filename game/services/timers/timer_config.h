#pragma once
// The timers that there are, and how entries of other configs name one.
#include "engine/base/date_time.h"
#include "game/core/attributes/attribute.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class TimerConfig : public Asset, public IUIDContainer {
    REFLECTED(TimerConfig, Asset, IUIDContainer)
    static void Describe(Fields<TimerConfig>& fields);

public:
    // Where named and real-time timers are saved.
    const std::string& TimersDatabaseKey() const { return _timersDatabaseKey; }
    const std::string& TimersUIDDatabaseKey() const { return _timersUIDDatabaseKey; }
    // How many seconds each named timer lasts.
    const Map<std::string, float>& Timers() const { return _timers; }
    // The ids of the real-time timers.
    std::vector<UIDInfo> GetIds() const override { return {_realTimersUID.begin(), _realTimersUID.end()}; }

private:
    std::string _timersDatabaseKey = "Timers";
    std::string _timersUIDDatabaseKey = "TimersUID";
    Map<std::string, float> _timers;
    std::vector<UID> _realTimersUID;
};

using TimerRef = UIDRef<TimerConfig>;

// How long something lasts.
class CooldownAttribute : public Attribute {
    REFLECTED(CooldownAttribute, Attribute)
    static void Describe(Fields<CooldownAttribute>& fields);

public:
    TimeSpan Duration() const { return _duration; }
    void SetDuration(TimeSpan duration);

    // A store that holds one keeps its values when it is given another.
    std::shared_ptr<Attribute> CopyInstance() const override { return Make<CooldownAttribute>(*this); }

private:
    TimeSpan _duration;
};

// The attribute says which timer starts, and for how long.
class TimerAttribute : public Attribute {
    REFLECTED(TimerAttribute, Attribute)
    static void Describe(Fields<TimerAttribute>& fields);

public:
    const TimerRef& Id() const { return _id; }
    void SetId(const TimerRef& id);
    TimeSpan Duration() const { return _duration; }
    void SetDuration(TimeSpan duration);

    std::shared_ptr<Attribute> CopyInstance() const override { return Make<TimerAttribute>(*this); }

private:
    TimerRef _id;
    TimeSpan _duration;
};

}  // namespace game
