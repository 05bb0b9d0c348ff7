#pragma once
#include <vector>

#include "engine/content/asset.h"
#include "game/items/items_config.h"

namespace game {

// The looks whose unlock conditions the GameplayEventsManager starts. A look that is in neither list stays locked.
class GameplayEventsConfig : public Asset {
    REFLECTED(GameplayEventsConfig, Asset)
    static void Describe(Fields<GameplayEventsConfig>& fields);

public:
    const std::vector<Ref<ItemData>>& EmojiUnlockItems() const { return _emojiUnlockItems; }
    const std::vector<Ref<ItemData>>& CostomizayionUnlockItems() const { return _costomizayionUnlockItems; }

private:
    std::vector<Ref<ItemData>> _emojiUnlockItems;
    std::vector<Ref<ItemData>> _costomizayionUnlockItems;  // hair and faces
};

}  // namespace game
