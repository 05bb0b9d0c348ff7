/*
 * Runs a quest through two stages, activation and completion, each with its own list of
 * conditions. The constructor copies the attributes from the data, Construct fills the lists from
 * them, and Initialize starts the stage that the saved flags call for, so the calls must come in
 * that order. A satisfied condition leaves its list, and the stage ends when the last one has
 * gone.
 */
#include "game/progression/quests/quest.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/container.h"
#include "game/core/attributes/tags.h"
#include "game/core/conditions/condition_attributes.h"
#include "game/core/ids/uid_attribute.h"
#include "game/progression/quests/quests_config.h"

namespace game {

namespace {

// Handlers remove conditions from their list, so loops go over a copy.
std::vector<std::shared_ptr<Condition>> Copy(const auto& watched) {
    std::vector<std::shared_ptr<Condition>> conditions;
    for (const auto& one : watched) conditions.push_back(one.condition);
    return conditions;
}

void Remove(auto& watched, const Condition& condition) {
    std::erase_if(watched, [&](const auto& one) { return one.condition.get() == &condition; });
}

}  // namespace

REGISTER(Quest)
void Quest::Describe(Fields<Quest>& fields) {
    // Initialize chooses the list to watch by these flags, so they must be restored before it
    // runs.
    fields("_isActivated", &Quest::_isActivated)("_isCompleted", &Quest::_isCompleted);
}

Quest::Quest(const QuestData& data) {
    // AddAttribute would merge the conditions of one class into one.
    AttributeGroup& statics = const_cast<AttributeGroups&>(Attributes())[&TypeOf<StaticsTag>()];
    const auto copy = [&](const auto& attributes) {
        for (const auto& attribute : attributes) statics.push_back(attribute->CopyInstance());
    };
    // Only these three kinds of attributes are copied; a quest doesn't carry the other statics of
    // its data.
    copy(data.GetAttributes<StaticsTag, UIDAttribute>());
    copy(data.GetAttributes<StaticsTag, ActivateConditionAttribute>());
    copy(data.GetAttributes<StaticsTag, CompleteConditionAttribute>());
}

void Quest::Construct(Container& container) {
    const auto take = [&](const auto& attributes, Conditions& conditions) {
        for (const auto& attribute : attributes)
            if (const auto& condition = attribute->Value()) {
                // Start queries and initializes what the lists hold, so a condition gets its
                // dependencies before it is listed.
                container.Inject(*condition);
                conditions.push_back({condition});
            }
    };
    take(GetAttributes<StaticsTag, ActivateConditionAttribute>(), _activateConditions);
    take(GetAttributes<StaticsTag, CompleteConditionAttribute>(), _completeConditions);
}

// Satisfied conditions have left the list and count neither here nor in Required. With one at 3 of
// 5 and another just finished at 10 of 10, the two sums are 3 and 5.
float Quest::Progress() const {
    float sum = 0;
    for (const Watched& one : _completeConditions) sum += one.condition->Progress();
    return sum;
}

float Quest::Required() const {
    float sum = 0;
    for (const Watched& one : _completeConditions) sum += one.condition->Required();
    return sum;
}

void Quest::Initialize() {
    if (_isCompleted) return;
    if (_isActivated)
        Start(_completeConditions, &Quest::HandleCompletion);
    else
        Start(_activateConditions, &Quest::HandleActivation);
}

void Quest::Start(Conditions& conditions, void (Quest::*onSatisfied)(Condition&)) {
    for (const auto& condition : Copy(conditions)) {
        const auto watched = std::ranges::find(conditions, condition, &Watched::condition);
        // A handler in an earlier round may have removed this condition, which the copy still
        // holds.
        if (watched == conditions.end()) continue;
        // A condition that was satisfied before the save would never say so again.
        if (condition->WasSatisfied()) {
            (this->*onSatisfied)(*condition);
            // The handler has erased the entry, so `watched` is no longer valid here.
            continue;
        }
        watched->onSatisfied = condition->OnSatisfied.Subscribe(std::bind_front(onSatisfied, this));
        if (&conditions == &_completeConditions)
            watched->onChanged = condition->OnChanged.Subscribe([this] { OnProgressChanged.Raise(*this); });
        // Comes after subscribing, so that a condition satisfied at once is heard. Its handler
        // then erases the entry, so `watched` must not be used after this call.
        condition->Initialize();
    }
}

void Quest::Complete() {
    // Treats each open condition as satisfied, whatever its progress, so the quest ends the same
    // way as in play.
    for (const auto& condition : Copy(_completeConditions)) HandleCompletion(*condition);
}

void Quest::HandleActivation(Condition& condition) {
    Remove(_activateConditions, condition);
    if (!_activateConditions.empty()) return;
    Start(_completeConditions, &Quest::HandleCompletion);
    _isActivated = true;
    OnActivated.Raise(*this);
}

void Quest::HandleCompletion(Condition& condition) {
    Remove(_completeConditions, condition);
    // The exchange lets OnCompleted be raised only once, even if a handler is called again when
    // the list is already empty.
    if (!_completeConditions.empty() || std::exchange(_isCompleted, true)) return;
    OnCompleted.Raise(*this);
}

}  // namespace game
