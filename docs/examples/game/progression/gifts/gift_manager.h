#pragma once
#include "engine/base/date_time.h"
#include "engine/content/asset.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/items/rewards/rewards.h"

namespace game {

class DatabaseManager;
class RewardsManager;

// Designers set these values in content/configs/gift.json.
class GiftConfig : public Asset {
    REFLECTED(GiftConfig, Asset)
    static void Describe(Fields<GiftConfig>& fields);

public:
    const std::shared_ptr<ItemReward>& GetReward() const { return _reward; }
    TimeSpan GetInterval() const { return TimeSpan::FromHours(_intervalHours); }

private:
    std::shared_ptr<ItemReward> _reward;
    float _intervalHours = 24;
};

// The record holds what the manager saves.
class GiftRecord : public Object {
    REFLECTED(GiftRecord, Object)
    static void Describe(Fields<GiftRecord>& fields);
    friend class GiftManager;

    DateTime _nextGiftAt;  // In UTC. The default lies in the past, so a new player has a gift waiting.
};

// The manager gives the player a free reward every few hours.
class GiftManager : public Object, public IInitializable {
    REFLECTED(GiftManager, Object, IInitializable)
public:
    void Initialize() override;

    int32_t GetAmount() const { return _config->GetReward()->Amount(); }
    bool IsReady() const;
    // Grants the gift. Returns false when it isn't ready or can't be granted.
    Task<bool> TryTake();

private:
    void Construct(Needs needs) { needs(_config, _databaseManager, _rewardsManager); }
    void SetNextGiftAt(DateTime moment);

    const GiftConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    std::shared_ptr<GiftRecord> _record = Make<GiftRecord>();
};

}  // namespace game
