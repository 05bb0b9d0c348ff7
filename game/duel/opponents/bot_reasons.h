#pragma once
#include <cstdint>

namespace game::Legacy {

// Why the hiding opponent moves. Nothing sets HeMightKnow.
enum class BotActionReason : int32_t { StartIntention, Exposed, HeMightKnow, WantToChange, None };

// How he gets out of sight when he is seen.
enum class ExpStrategy : int32_t { HideNearby, Run, TrickRun, Fever };

}  // namespace game::Legacy
