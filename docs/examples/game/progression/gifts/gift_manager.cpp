#include "game/progression/gifts/gift_manager.h"

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {

namespace {
constexpr std::string_view SaveKey = "Gift";
}

REGISTER(GiftConfig)
void GiftConfig::Describe(Fields<GiftConfig>& fields) { FIELDS(_reward, _intervalHours); }

// A record spells out its names, so that renaming a member can't lose a player's data.
REGISTER(GiftRecord)
void GiftRecord::Describe(Fields<GiftRecord>& fields) { fields("_nextGiftAt", &GiftRecord::_nextGiftAt); }

REGISTER(GiftManager)

void GiftManager::Initialize() {
    if (auto saved = _databaseManager->Find<GiftRecord>(SaveKey)) _record = std::move(saved);
}

bool GiftManager::IsReady() const { return Clock::Current().GetUtcNow() >= _record->_nextGiftAt; }

Task<bool> GiftManager::TryTake() {
    if (!IsReady()) co_return false;

    // The gift counts as taken before the wait, so that a second tap can't take it again.
    const DateTime before = _record->_nextGiftAt;
    SetNextGiftAt(Clock::Current().GetUtcNow() + _config->GetInterval());
    const bool isGranted = co_await _rewardsManager->TryReceive(_config->GetReward(), InventoryRewardSource());
    if (!isGranted) SetNextGiftAt(before);
    co_return isGranted;
}

// All queued records are written in one step, so the saves hold this date and the reward together or neither.
void GiftManager::SetNextGiftAt(DateTime moment) {
    _record->_nextGiftAt = moment;
    _databaseManager->ProvideByQueue(SaveKey, _record);
}

}  // namespace game
