#include <algorithm>

#include "engine/base/register.h"
#include "game/core/conditions/condition.h"
#include "game/screens/wall/wall_screen_view.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

// The wall's tutorial has no job of its own, and the open wall screen has no slot on which it could start one, because
// each is finished, locked or busy. The steps about building could never end then, so this condition skips them.
class NothingToBuildCondition : public Condition {
    REFLECTED(NothingToBuildCondition, Condition)

public:
    bool IsSatisfying() const override {
        const WallScreenView* view = WallScreenView::Current();
        if (!view || view->TryGetTutorialSlot()) return false;
        return std::ranges::none_of(WallManager::Instance()->Jobs(), &WallJob::Tutorial);
    }
};
REGISTER(NothingToBuildCondition)

}  // namespace game
