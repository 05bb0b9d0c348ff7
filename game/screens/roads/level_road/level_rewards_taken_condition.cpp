#include "engine/base/register.h"
#include "game/core/conditions/condition.h"
#include "game/progression/levels/progress_manager.h"

namespace game {

// No level's reward waits for the player. The tutorial about them may begin long after it was requested, and he may have
// found his way to the reward meanwhile.
class LevelRewardsTakenCondition : public Condition {
    REFLECTED(LevelRewardsTakenCondition, Condition)

public:
    bool IsSatisfying() const override {
        return _progressManager->LastRewardedLevel() == _progressManager->CurrentLevel();
    }

private:
    void Construct(Needs needs) { needs(_progressManager); }

    const ProgressManager* _progressManager = nullptr;
};
REGISTER(LevelRewardsTakenCondition)

}  // namespace game
