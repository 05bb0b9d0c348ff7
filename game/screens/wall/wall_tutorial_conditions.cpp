#include <algorithm>

#include "engine/base/register.h"
#include "game/core/conditions/condition.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

static bool HasTutorialJob() { return std::ranges::any_of(WallManager::Instance()->Jobs(), &WallJob::Tutorial); }

// The player has begun the free build of the wall's tutorial. A tap alone is not enough, because a build that can't be
// saved is taken back.
class TutorialJobCondition : public Condition {
    REFLECTED(TutorialJobCondition, Condition)

public:
    bool IsSatisfying() const override { return HasTutorialJob(); }

protected:
    void Listen() override {
        Keep(WallManager::Instance()->OnChanged.Subscribe([this] { Check(); }));
    }
};
REGISTER(TutorialJobCondition)

// The wall's tutorial has no job of its own, and the open wall screen has no slot on which it could start one, because
// each is finished, locked or busy. The steps about building could never end then, so this condition skips them.
class NothingToBuildCondition : public Condition {
    REFLECTED(NothingToBuildCondition, Condition)

public:
    bool IsSatisfying() const override {
        const WallScreenView* view = WallScreenView::Current();
        return view && !view->TryGetTutorialSlot() && !HasTutorialJob();
    }
};
REGISTER(NothingToBuildCondition)

}  // namespace game
