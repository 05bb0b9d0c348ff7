/*
 * Describes the timer config and its attributes for serialization, and lets the attributes report
 * changes. Each setter stores the new value before raising OnChanged, so listeners read the new
 * state.
 */
#include "game/services/timers/timer_config.h"

#include "engine/base/register.h"

namespace game {

REGISTER(TimerConfig)
REGISTER(CooldownAttribute)
REGISTER(TimerAttribute)

void TimerConfig::Describe(Fields<TimerConfig>& fields) {
    FIELDS(_timersDatabaseKey, _timersUIDDatabaseKey, _timers, _realTimersUID);
}

void CooldownAttribute::Describe(Fields<CooldownAttribute>& fields) {
    fields("_duration", &CooldownAttribute::_duration);
}

void CooldownAttribute::SetDuration(TimeSpan duration) {
    // An equal value raises nothing, so a listener that sets the same duration again starts no
    // endless round.
    if (duration == _duration) return;
    _duration = duration;
    OnChanged.Raise(*this);
}

void TimerAttribute::Describe(Fields<TimerAttribute>& fields) {
    fields("_id", &TimerAttribute::_id)("_duration", &TimerAttribute::_duration);
}

void TimerAttribute::SetId(const TimerRef& id) {
    // The id and the duration report separately: changing both raises OnChanged twice, the first
    // time with one old value.
    if (id == _id) return;
    _id = id;
    OnChanged.Raise(*this);
}

void TimerAttribute::SetDuration(TimeSpan duration) {
    if (duration == _duration) return;
    _duration = duration;
    OnChanged.Raise(*this);
}

}  // namespace game
