/*
 * Turns experience items into levels, pays the rewards of those levels later, and keeps the
 * player's name and avatar. Added experience reaches TurnIntoLevels through the subscription made
 * in Initialize, which raises CurrentLevel; TryReceiveProgressRewards then lets LastRewardedLevel
 * catch up. The gap between the two is what is still owed. Both live in one shared record, which
 * is queued for saving after each step.
 */
#include "game/progression/levels/progress_manager.h"

#include <algorithm>
#include <cmath>
#include <exception>

#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/scope_guard.h"
#include "engine/base/serializer.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/services/installer.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(ProgressSaveData)
REGISTER(ProgressManager)
REGISTER(GetTotalLevel)
REGISTER(GetRewardedLevel)

// Tells the log when the player's progress becomes part of the game.
class ProgressManagerInstaller : public Installer {
    REFLECTED(ProgressManagerInstaller, Installer)

    void Install(Container& container) const override {
        Log::Info("ProgressManagerInstaller");
        Installer::Install(container);
    }
};
REGISTER(ProgressManagerInstaller)

void ProgressSaveData::Describe(Fields<ProgressSaveData>& fields) {
    fields("CurrentLevel", &ProgressSaveData::CurrentLevel);
    fields("LastRewardedLevel", &ProgressSaveData::LastRewardedLevel);
    fields("AvatarId", &ProgressSaveData::AvatarId)("PlayerName", &ProgressSaveData::PlayerName);
    fields("LastRewardedExp", &ProgressSaveData::LastRewardedExp);
    fields("LastRewardedMaxExp", &ProgressSaveData::LastRewardedMaxExp);
}

void ProgressManager::Initialize() {
    // Nobody gets so far by playing. Today's highest level is no limit: another version of the game may have had more.
    constexpr int32_t MostLevels = 1000;
    if (auto saved = _databaseManager->Find<ProgressSaveData>(_config->ProgressDatabaseKey)) {
        _record = std::move(saved);
        _record->CurrentLevel = std::clamp(_record->CurrentLevel, 0, MostLevels);
        // Has to follow the clamp of CurrentLevel, which is its upper bound. A saved 15 with a
        // current level of 12 becomes 12, so nothing is owed.
        _record->LastRewardedLevel = std::clamp(_record->LastRewardedLevel, 0, _record->CurrentLevel);
    }
    _onItemAdded = _inventoriesManager->OnItemAdded.Subscribe(
        [this](int32_t, int32_t itemId, int32_t, const PlacementInfo& placement) {
            if (itemId == Constants::ExpItemId) TurnIntoLevels(placement);
        });
}

std::string ProgressManager::CapturePurchaseState() const { return ToJson(*_record); }
void ProgressManager::RestorePurchaseState(std::string_view state) {
    *_record = *FromJson<std::shared_ptr<ProgressSaveData>>(state);
}

void ProgressManager::Save() { _databaseManager->ProvideByQueue(_config->ProgressDatabaseKey, _record); }

// ---- levels

int32_t ProgressManager::MaxLevel() const {
    return _config->ProgressData->GetAttribute<StaticsTag, MaxLevelAttribute>()->Value();
}

int32_t ProgressManager::CurrentExp() const { return _inventoriesManager->GetItemAmount(Constants::ExpItemId); }

int32_t ProgressManager::MaxExp() const {
    const float experience = _config->ProgressData->GetAttribute<StaticsTag, ExperienceRequired>()->Value();
    // At least 1, since a requirement of 0 would let TurnIntoLevels climb to the highest level
    // without any experience.
    return std::isfinite(experience) ? std::max(1, ToInteger(experience)) : 1;
}

void ProgressManager::TurnIntoLevels(const PlacementInfo& placement) {
    while (CurrentExp() >= MaxExp() && CurrentLevel() < MaxLevel()) {
        // The price is taken before the level rises, as the next level may cost more. At a steady
        // 100, 250 experience gives two levels and leaves 50. At the highest level experience just
        // piles up.
        _inventoriesManager->RemoveItem(Constants::ExpItemId, MaxExp(), placement);
        ++_record->CurrentLevel;
        OnLevelUp.Raise(CurrentLevel());
        Save();
        _tokensManager->RegisterToken(Constants::LevelUp);
    }
}

void ProgressManager::TryReceiveProgressRewards() {
    if (!_isRewarding) ReceiveRewards().Forget();
}

Task<> ProgressManager::ReceiveRewards() {
    _isRewarding = true;
    // Clears the flag when a grant throws, too; otherwise no later call could pay.
    const ScopeGuard end([this] { _isRewarding = false; });
    const auto* reward = _config->ProgressData->GetAttribute<StaticsTag, RewardAttribute>();
    // The number is fixed at the start, so levels gained during a grant wait for the next call.
    // From 3 to 5, two rewards are paid, with 3 and then 4 as their source.
    for (int32_t levels = CurrentLevel() - LastRewardedLevel(); levels > 0; --levels) {
        // A grant that throws may already have given a part of the reward, so its level counts as paid too.
        std::exception_ptr failure;
        try {
            co_await _rewardsManager->TryReceive(reward->Value(), ProgressRewardSource{LastRewardedLevel()});
        } catch (const std::exception&) {
            failure = std::current_exception();
        }
        // Counted and saved level by level, so an interruption cannot make earlier ones be paid
        // again. After a failure the remaining levels stay owed, and the lines after the loop are
        // skipped.
        ++_record->LastRewardedLevel;
        Save();
        if (failure) std::rethrow_exception(failure);
    }
    _record->LastRewardedExp = CurrentExp();
    _record->LastRewardedMaxExp = MaxExp();
    Save();
    OnLevelUpdate.Raise();
}

// ---- the profile

void ProgressManager::SetPlayerName(const std::string& name) {
    // Raised before the record changes: a listener gets the new name as its argument, while
    // PlayerName() still returns the old one. SetAvatar does the same.
    OnNameChanged.Raise(name);
    _record->PlayerName = name;
    Save();
}

void ProgressManager::SetAvatar(int32_t avatarId) {
    OnAvatarChanged.Raise(avatarId);
    _record->AvatarId = avatarId;
    Save();
}

}  // namespace game
