/*
 * Looks up the name of a failure reason with its value as the index, so the enum's values must run
 * from 0 without gaps.
 */
#include "game/publisher_sdk/purchasing.h"

#include "engine/base/register.h"

namespace game {

std::string_view GetName(PurchaseFailureReason reason) {
    return ValueTypeOf<PurchaseFailureReason>()->names[static_cast<size_t>(reason)];
}

}  // namespace game
