#pragma once
// Runs the quests of the config, pays their rewards and saves those that are activated. Quests have no screen: their
// rewards just arrive.
#include "engine/scene/container.h"
#include "game/progression/quests/quest.h"
#include "game/progression/quests/quests_config.h"

namespace game {

class DatabaseManager;
class RewardsManager;

class QuestsManager : public Object, public IInitializable {
    REFLECTED(QuestsManager, Object, IInitializable)
public:
    // Each passes the id of the quest.
    Event<int32_t> OnQuestActivated{Failures::Logged};
    Event<int32_t> OnQuestCompleted{Failures::Logged};
    Event<int32_t> OnQuestProgressChanged{Failures::Logged};

    void Initialize() override;

    // Both return none for an unknown id.
    const QuestData* GetQuestData(int32_t id) const { return _config->GetData(id); }
    Quest* GetQuest(int32_t id) const;

    // All quests form one sequence, which has the number 1 from the first activation on. Before that it is 0.
    int32_t ActiveSequence() const;
    // The first quest that isn't completed, or none. It is also none while there is no active sequence.
    Quest* GetCurrentQuest() const;

private:
    using Quests = Map<int32_t, std::shared_ptr<Quest>>;

    void Construct(Needs needs) { needs(_container, _config, _databaseManager, _rewardsManager); }
    void Start(int32_t id, Quest& quest);
    void Pay(int32_t id);
    void Save();

    Container* _container = nullptr;
    const QuestsConfig* _config = nullptr;
    DatabaseManager* _databaseManager = nullptr;
    RewardsManager* _rewardsManager = nullptr;

    Quests _quests;
    Subscriptions _subscriptions;
};

// A quest is completed.
class QuestCompletedCondition : public Condition {
    REFLECTED(QuestCompletedCondition, Condition)
    static void Describe(Fields<QuestCompletedCondition>& fields);

public:
    bool IsSatisfying() const override;

protected:
    void Listen() override;

private:
    void Construct(Needs needs) { needs(_questsManager); }

    UIDRef<QuestsConfig> _questId;
    const QuestsManager* _questsManager = nullptr;
};

}  // namespace game
