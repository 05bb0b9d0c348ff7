/*
 * Restores saved quests, makes the missing ones from the config, and starts them one by one. Each
 * quest's events are passed on with its id, and they also drive saving and payment.
 * QuestCompletedCondition closes the circle: it listens to the manager's completion event, so one
 * quest can wait for another.
 */
#include "game/progression/quests/quests_manager.h"

#include <algorithm>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards_manager.h"
#include "game/services/saves/database_manager.h"

namespace game {

REGISTER(QuestData)
REGISTER(QuestsConfig)
REGISTER(QuestsManager)

void QuestsManager::Initialize() {
    if (_databaseManager->Contain(_config->QuestsDatabaseKey)) {
        const auto saved = _databaseManager->Find<Quests>(_config->QuestsDatabaseKey);
        // When the key exists but nothing can be read from it, no quest is made or started, so
        // this call writes nothing over the entry.
        if (!saved) return;
        // Drops empty quests and ids that the config doesn't have.
        for (const auto& [id, quest] : *saved)
            if (quest && GetQuestData(id)) _quests[id] = quest;
    }
    // Starts quests only after all saved ones are in _quests. Starting can already trigger Save,
    // which writes the whole map and would lose those not yet restored.
    for (const auto& data : _config->Datas()) {
        const int32_t id = data->Id().Id();
        if (!_quests.Contains(id)) _quests[id] = Make<Quest>(*data);
        Start(id, *GetQuest(id));
    }
}

void QuestsManager::Start(int32_t id, Quest& quest) {
    _container->Inject(quest);
    _subscriptions.Add(quest.OnActivated.Subscribe([this, id](Quest&) {
        OnQuestActivated.Raise(id);
        Save();
    }));
    _subscriptions.Add(quest.OnProgressChanged.Subscribe([this, id](Quest&) {
        OnQuestProgressChanged.Raise(id);
        Save();
    }));
    _subscriptions.Add(quest.OnCompleted.Subscribe([this, id](Quest&) {
        Pay(id);
        OnQuestCompleted.Raise(id);
    }));
    // Comes after the subscriptions, since the quest may be activated and completed within this
    // call.
    quest.Initialize();
}

// The save is queued first. A reward that is written at once takes it along, so a kill can't pay the quest twice.
void QuestsManager::Pay(int32_t id) {
    Save();
    if (const auto* reward = GetQuestData(id)->GetAttribute<StaticsTag, RewardAttribute>())
        _rewardsManager->TryReceive(reward->Value(), InventoryRewardSource{}).Forget();
}

void QuestsManager::Save() {
    // Quests that haven't begun are left out. Initialize makes them anew from the config.
    Quests begun;
    for (const auto& [id, quest] : _quests)
        if (quest->IsActivated() || quest->IsCompleted()) begun[id] = quest;
    _databaseManager->ProvideByQueue(_config->QuestsDatabaseKey, begun);
}

Quest* QuestsManager::GetQuest(int32_t id) const {
    const auto* quest = _quests.Find(id);
    return quest ? quest->get() : nullptr;
}

int32_t QuestsManager::ActiveSequence() const {
    return std::ranges::any_of(_quests, [](const auto& entry) { return entry.value->IsActivated(); }) ? 1 : 0;
}

Quest* QuestsManager::GetCurrentQuest() const {
    if (ActiveSequence() == 0) return nullptr;
    // The quest found may itself not be activated yet, as a single activated quest anywhere passes
    // the check above.
    for (const auto& [id, quest] : _quests)
        if (!quest->IsCompleted()) return quest.get();
    return nullptr;
}

REGISTER(QuestCompletedCondition)
void QuestCompletedCondition::Describe(Fields<QuestCompletedCondition>& fields) {
    fields("_questId", &QuestCompletedCondition::_questId);
}

bool QuestCompletedCondition::IsSatisfying() const {
    const Quest* const quest = _questsManager->GetQuest(_questId);
    return quest && quest->IsCompleted();
}

void QuestCompletedCondition::Listen() {
    // Reacts to the completion of any quest and ignores the id, as IsSatisfying looks up its own
    // quest.
    Keep(_questsManager->OnQuestCompleted.Subscribe([this](int32_t) { Check(); }));
}

}  // namespace game
