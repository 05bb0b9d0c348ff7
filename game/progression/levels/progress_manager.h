#pragma once
// Who the player is, and how far he has come.
//
// Experience is an item. Whenever there is enough of it, it becomes levels. What these bring waits until the player has
// seen them (TryReceiveProgressRewards).
#include "engine/base/event.h"
#include "engine/scene/container.h"
#include "engine/tasks/task.h"
#include "game/core/formulas/service_number.h"
#include "game/core/purchase_state.h"
#include "game/progression/levels/progress_config.h"

namespace game {

class DatabaseManager;
class InventoriesManager;
class RewardsManager;
class TokensManager;
struct PlacementInfo;

// What is saved. Levels count from 0.
class ProgressSaveData : public Object {
    REFLECTED(ProgressSaveData, Object)
    static void Describe(Fields<ProgressSaveData>& fields);

public:
    int32_t CurrentLevel = 0;
    int32_t LastRewardedLevel = 0;
    int32_t AvatarId = 0;
    std::string PlayerName = "Player#5294";
    // What the experience bar showed when levels were last rewarded.
    int32_t LastRewardedExp = 0;
    int32_t LastRewardedMaxExp = 0;
};

class ProgressManager : public Object, public IInitializable, public IPurchaseState {
    REFLECTED(ProgressManager, Object, IInitializable, IPurchaseState)
public:
    Event<int32_t> OnLevelUp{Failures::Logged};  // the new level
    Event<> OnLevelUpdate{Failures::Logged};     // levels are rewarded
    Event<const std::string&> OnNameChanged{Failures::Logged};
    Event<int32_t> OnAvatarChanged{Failures::Logged};

    void Initialize() override;

    const game::ProgressData& ProgressData() const { return *_config->ProgressData; }
    const game::ProgressSettings& ProgressSettings() const { return _config->ProgressSettings; }

    int32_t CurrentLevel() const { return _record->CurrentLevel; }
    int32_t MaxLevel() const;
    int32_t CurrentExp() const;
    int32_t MaxExp() const;  // that the next level takes; 1 when the content gives less or no finite number

    int32_t LastRewardedLevel() const { return _record->LastRewardedLevel; }
    int32_t LastRewardedExp() const { return _record->LastRewardedExp; }
    int32_t LastRewardedMaxExp() const { return _record->LastRewardedMaxExp; }
    // Pays each level since the last time, and never a second time.
    void TryReceiveProgressRewards();

    const std::string& PlayerName() const { return _record->PlayerName; }
    void SetPlayerName(const std::string& name);
    int32_t AvatarId() const { return _record->AvatarId; }
    void SetAvatar(int32_t avatarId);

    std::string CapturePurchaseState() const override;
    void RestorePurchaseState(std::string_view state) override;

private:
    void Construct(Needs needs) {
        needs(_config, _inventoriesManager, _rewardsManager, _databaseManager, _tokensManager);
    }
    void TurnIntoLevels(const PlacementInfo& placement);
    Task<> ReceiveRewards();
    void Save();

    const ProgressConfig* _config = nullptr;
    InventoriesManager* _inventoriesManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    TokensManager* _tokensManager = nullptr;
    std::shared_ptr<ProgressSaveData> _record = std::make_shared<ProgressSaveData>();
    bool _isRewarding = false;
    Subscription _onItemAdded;
};

// In formulas: the player's level.
class GetTotalLevel : public ServiceNumber<&ProgressManager::CurrentLevel> {
    REFLECTED(GetTotalLevel, ServiceNumber)
};

// In formulas: the level that was rewarded last. While one is being rewarded, the one before it.
class GetRewardedLevel : public ServiceNumber<&ProgressManager::LastRewardedLevel> {
    REFLECTED(GetRewardedLevel, ServiceNumber)
};

}  // namespace game
