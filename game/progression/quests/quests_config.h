#pragma once
// The quests that there are. An entry holds in its StaticsTag group the conditions that activate it
// (ActivateConditionAttribute), those that complete it (CompleteConditionAttribute) and a RewardAttribute.
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class QuestData : public AttributableScriptableData {
    REFLECTED(QuestData, AttributableScriptableData)
};

class QuestsConfig : public BaseConfigWithIds<QuestData> {
    REFLECTED(QuestsConfig, BaseConfigWithIds<QuestData>)
    static void Describe(Fields<QuestsConfig>& fields) { FIELDS(QuestsDatabaseKey); }

public:
    std::string QuestsDatabaseKey;
};

}  // namespace game
