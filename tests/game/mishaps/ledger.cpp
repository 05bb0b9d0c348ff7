/*
 * Keeps a running account of one career and checks it against the game's own counters. Events of
 * the inventories and task lists fill _books while the game runs. When a file that holds the
 * newest state lands on the disk, the lists are read, the account is audited, and _books is copied
 * to _saved together with the player's belongings. Each later start puts _saved back, compares the
 * belongings with those the game has loaded, and audits again. Mistakes are gathered as text and
 * stop nothing here.
 */
#include "tests/game/mishaps/ledger.h"

#include "engine/base/format.h"
#include "engine/base/json.h"
#include "engine/base/settings_store.h"
#include "engine/content/content.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_config.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/items_manager.h"
#include "game/items/prices/price_attribute.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/cases_manager.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/levels/progress_manager.h"
#include "game/progression/quests/quests_config.h"
#include "game/progression/quests/quests_manager.h"
#include "game/progression/upgrades/affordable_upgrades.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_formula_nodes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/shop/offers/offers_manager.h"
#include "game/tasks/daily_offers_manager.h"
#include "game/tasks/tasks_manager.h"
#include "game/tokens/tokens_manager.h"
#include "game/wall_meta/wall_manager.h"

namespace game {

namespace {

constexpr double LongestDelay = 2;  // seconds until a change is on the disk

// Adds up one item over all places, so it doesn't matter where in the game the item was spent.
int64_t SumAmounts(const auto& flows, int32_t item) {
    int64_t sum = 0;
    for (const auto& [key, flow] : flows)
        if (key.second == item) sum += flow.amount;
    return sum;
}

// Counts events of any item at one place, not amounts: a single payment of 500 coins adds 1.
int CountPayments(const auto& flows, std::string_view place) {
    int count = 0;
    for (const auto& [key, flow] : flows)
        if (key.first == place) count += flow.count;
    return count;
}

}  // namespace

// Bundles are opened recursively, so only their leaves count. A bundle of two items and a bundle
// with one case gives 2 items and 1 case.
void Ledger::Parts::Add(const IReward* reward) {
    if (const auto* parts = Cast<ComplexReward>(reward))
        for (const auto& part : parts->Rewards()) Add(part.get());
    else
        ++(Is<CaseReward>(reward) ? cases : items);
}

Ledger::Parts Ledger::Sum(const std::map<std::string, Parts>& rewards) {
    Parts sum;
    for (const auto& [name, parts] : rewards) {
        sum.items += parts.items;
        sum.cases += parts.cases;
    }
    return sum;
}

// Listen is called here for the run under way; later starts reach it through WakeUp.
Ledger::Ledger(playtest::Phone& phone) : _phone(phone) {
    _onStarted = phone.OnStarted.Subscribe([this] { WakeUp(); });
    Listen();
    _saved = _books;
}

// The books go back first, because changes counted after the last save are lost on the disk too.
// If they stayed, the audit below would find rewards that the loaded game knows nothing of.
void Ledger::WakeUp() {
    _books = _saved;
    _unsavedSince.reset();
    Listen();
    const std::string changes = Compare(_saved.belongings, CaptureBelongings(*_phone.GetApplication().container));
    if (!changes.empty()) Complain("The phone has woken up with " + changes);
    Audit();
}

std::array<TasksManager*, 2> Ledger::GetTaskLists() {
    return {&_phone.Get<DailyTasksManager>(), &_phone.Get<MainTasksManager>()};
}

// The handlers keep references to _books.got and _books.paid. These stay valid because _books is
// only ever assigned to as a whole and never replaced by another object.
void Ledger::Listen() {
    const auto count = [this](Flows& flows) {
        return [this, &flows](int32_t, int32_t item, int32_t amount, const PlacementInfo& placement) {
            Flow& flow = flows[{placement.PlacementId, item}];
            ++flow.count;
            flow.amount += amount;
            // Only the first change after a save sets the time, so NoteDeath measures the age of
            // the oldest unsaved change.
            if (!_unsavedSince) _unsavedSince = _phone.GetTime();
        };
    };
    // The old subscriptions go before new ones are made, or a change could be counted twice.
    _subscriptions = {};
    _subscriptions.Add(_phone.Get<InventoriesManager>().OnItemAdded.Subscribe(count(_books.got)));
    _subscriptions.Add(_phone.Get<InventoriesManager>().OnItemRemoved.Subscribe(count(_books.paid)));
    for (TasksManager* tasks : GetTaskLists())
        _subscriptions.Add(tasks->OnTaskClaimed.Subscribe([this, tasks](const TaskPtr& task) {
            // The start of the list is part of the name, so the same task in a later list is a new
            // claim and not a repeated one.
            const std::string name = Format("{0} {1} of {2}", tasks->GetType().name, task->Id().ToText(),
                                            tasks->ActualTasksConfig()->StartDateTime().ToText());
            if (_books.tasks.contains(name)) Complain("Claimed twice: " + name);
            _books.tasks[name].Add(task->Reward().get());
        }));
}

void Ledger::NoteFile(const std::filesystem::path& file) {
    // The pending file holds the newest state until its records have their own files.
    const auto isPending = [](const auto& other) { return other.path().extension() == ".pending"; };
    // This looks at the folder after the move, so a pending file that has just arrived is found as
    // well.
    const bool isAnyPending = std::ranges::any_of(std::filesystem::directory_iterator(file.parent_path()), isPending);
    if (file.extension() == ".json") NoteCharges();
    // A database file alone proves a complete save only when no pending file is left beside it.
    if (file.extension() == ".pending" || (file.extension() == ".database" && !isAnyPending)) NoteSaved();
}

void Ledger::NoteCharges() {
    const std::string text = _phone.GetApplication().settingsStore->GetText("KelvaraTessik.TestStore");
    if (text.empty()) return;
    const Json books = ParseJson(text);
    // The whole list is read each time, and the set drops what is already known. AuditStore cuts
    // at the first colon, so a product must not contain one, while an id may.
    for (const Json& transaction : books["transactions"].GetList())
        _charged.insert(transaction["product"].GetText() + ":" + transaction["id"].GetText());
}

// The order matters: Audit needs the milestones and league ends from NoteLists, and the belongings
// must be in _books before the copy, since WakeUp compares with the saved ones.
void Ledger::NoteSaved() {
    NoteLists();
    Audit();
    _books.belongings = CaptureBelongings(*_phone.GetApplication().container);
    _saved = _books;
    _unsavedSince.reset();
}

void Ledger::NoteDeath() {
    ++_deaths;
    if (_unsavedSince && _phone.GetTime() - *_unsavedSince > LongestDelay)
        Complain(Format("A change has been unsaved for {0} s", _phone.GetTime() - *_unsavedSince));
}

void Ledger::AuditStore() {
    int committed = 0;
    for (const std::string& transaction : _charged) {
        const size_t colon = transaction.find(':');
        const bool isCommitted = _phone.Get<OffersManager>().IsInAppTransactionCommitted(transaction.substr(0, colon),
                                                                                         transaction.substr(colon + 1));
        if (!isCommitted) Complain("Paid and not delivered: " + transaction);
        committed += isCommitted;
    }
    // The first pack counts twice. All free gems of the shop together are fewer than one pack.
    constexpr int Pack = 80;
    // With 3 transactions, 4 packs are expected, that is 320 to 399 gems. The division drops a
    // remainder below 80, which leaves room for the free gems.
    Check("packs of gems", committed == 0 ? 0 : committed + 1, Got("shop", Constants::HardCurrencyId).amount / Pack);
}

// Reading the same list again is harmless: a milestone entry is replaced, not added to, and the
// set holds each league end once. Entries of earlier lists stay, as their rewards remain in the
// flows.
void Ledger::NoteLists() {
    for (TasksManager* tasks : GetTaskLists()) {
        const auto& list = tasks->ActualTasksConfig();
        if (!list) continue;  // before the first visit of the menu
        Parts claimed;
        for (const auto& [points, milestone] : list->DailyTasksRewards())
            if (milestone->IsClaimed()) claimed.Add(milestone->Reward().get());
        _books.milestones[Format("{0} of {1}", tasks->GetType().name, list->StartDateTime().ToText())] = claimed;
    }
    if (const SaveLeagueData* league = _phone.Get<LeaguesManager>().SaveLeaguesData())
        _books.leagueEnds.insert(league->LeagueEndDateTime.GetTicks());
}

// ---- the balance

void Ledger::Audit() {
    const ArenaManager& arenas = _phone.Get<ArenaManager>();
    const ProgressManager& levels = _phone.Get<ProgressManager>();
    const CasesManager& cases = _phone.Get<CasesManager>();
    // Most checks compare how often something was received, not how much, so they hold whatever
    // the amounts are.
    const int duels = arenas.GetTotalGames(GameResult::Total);
    Check("coins of duels", duels, Got("match_finished", Constants::SoftCurrencyId).count);
    Check("bricks of duels", duels, Got("match_finished", Constants::BricksCurrencyId).count);

    int opened = 0;
    for (const auto& [id, count] : cases.CasesOpeningsCounts()) opened += count;
    Check("what was in cases", opened, Got("item_open_case", Constants::SoftCurrencyId).count);
    Check("experience of cases", opened, Got("item_open_case", Constants::ExpItemId).count);
    // A promised case is either opened or still waiting in the queue.
    Check("cases", CountPromisedCases(), opened + std::ssize(cases.CaseIdToObtainQueue()));

    Check("coins of levels", levels.LastRewardedLevel(), Got("level_up", Constants::SoftCurrencyId).count);
    int levelsPaid = 0;
    // Experience is removed once for each level gained, so a player at level 4 must have 4 such
    // removals.
    for (const auto& [key, flow] : _books.paid) levelsPaid += key.second == Constants::ExpItemId ? flow.count : 0;
    Check("levels for experience", levels.CurrentLevel(), levelsPaid);

    Check("tasks", Sum(_books.tasks).items, CountPayments(_books.got, "task"));
    Check("milestones", Sum(_books.milestones).items, CountPayments(_books.got, "task_milestone"));
    // The newest end belongs to a league that hasn't paid yet: 3 known ends mean 2 rewards.
    // Without the lower bound, an empty set would promise -1.
    Check("leagues", std::max<int64_t>(std::ssize(_books.leagueEnds) - 1, 0),
          Got("league_reward", Constants::SoftCurrencyId).count);
    Check("arenas", arenas.SelectedLeagueIndex(), Got("arena_complete", Constants::HardCurrencyId).count);
    int quests = 0;
    for (const auto& data : Content::Load<QuestsConfig>("configs/quests").Datas())
        quests += _phone.Get<QuestsManager>().GetQuest(data->Id().Id())->IsCompleted();
    Check("quests", quests, CountPayments(_books.got, "quest"));
    AuditWall();
    AuditUpgrades();
}

// The wall stands a little way when a new player comes, and its tutorial gives him one level.
void Ledger::AuditWall() {
    const WallManager& wall = _phone.Get<WallManager>();
    // What remains is the levels that no payment explains. With slots that add up to 4, 1 job and
    // 3 paid builds, it is 1 - 3 + 4 = 2.
    int levels = wall.JobCount() - Find(_books.paid, "wall_build", Constants::BricksCurrencyId).count;
    for (const int level : wall.State().Slots) levels += level;
    // The first audit sets the base. It lies outside the books, so a death doesn't reset it.
    if (!_firstLevels) _firstLevels = levels;
    // The clamp accepts the base or one more. Anything else differs from its nearest bound and is
    // reported.
    Check("levels of the wall", std::clamp(levels, *_firstLevels, *_firstLevels + 1), levels);
}

void Ledger::AuditUpgrades() {
    const UpgradeManager& upgrades = _phone.Get<UpgradeManager>();
    const ItemsManager& items = _phone.Get<ItemsManager>();
    int64_t coins = 0;
    for (const auto& item : _phone.Get<InventoriesManager>().GetItems()) {
        const ItemData* data = items.GetItemData(item->Id());
        const auto* key = data ? data->GetAttribute<StaticsTag, UpgradeKeyAttribute>() : nullptr;
        const auto price = key ? GetUpgradeCurrencyPrice(*data) : nullptr;
        // Items without data, an upgrade key or a price in currency are left out.
        if (!price) continue;
        int64_t cards = 0;
        // Replays the upgrades already made, each at the level it started from: an item at level 3
        // has paid the prices of levels 0, 1 and 2.
        for (int level = 0; level < upgrades.GetUpgradeLevel(key->Value()); ++level) {
            const FormulaContext context = FormulaContext().Set<SelfUpgradeLevel>(static_cast<float>(level));
            coins += price->GetValueWithContext(context);
            cards += data->GetAttribute<StaticsTag, UpgradeSelfRequirementAttribute>()->GetValueWithContext(context);
        }
        // Cards are checked for each item by itself, while coins are summed over all items and
        // checked once after the loop.
        Check(data->Id().Name().c_str(), cards, SumAmounts(_books.paid, item->Id()));
    }
    Check("upgrades", coins, Find(_books.paid, "card_upgrade", Constants::SoftCurrencyId).amount);
}

// Adds up each source of cases separately, so a new source in the game needs a term here, or Audit
// reports more cases received than promised.
int Ledger::CountPromisedCases() {
    const ArenaManager& arenas = _phone.Get<ArenaManager>();
    const auto& stages = arenas.ArenaConfig().IntermediateABRewards;
    int road = 0;
    for (int arena = 0; arenas.GetFirstCup(arena) <= arenas.LastTrophy(); ++arena)
        for (size_t i = 0; i < stages.size(); ++i) {
            const int first = arenas.GetFirstCup(arena);
            const int cups = GetStageCups(first, arenas.GetFirstCup(arena + 1), i, stages.size());
            // Adds 1 for a stage that the cups have reached and whose reward is itself a case.
            road += cups <= arenas.LastTrophy() && Is<CaseReward>(FindStageReward(stages[i], arena).get());
        }
    const int completed = arenas.SelectedLeagueIndex();

    int bought = _phone.Get<OffersManager>().CheckExecution(UID::Hash("FirstIronCase"));  // This one is free.
    // Each payment in the shop counts as one case, whatever its price.
    bought += CountPayments(_books.paid, "shop");
    const int ofTasks = Sum(_books.tasks).cases + Sum(_books.milestones).cases;
    const int ofLeagues = std::max<int>(static_cast<int>(_books.leagueEnds.size()) - 1, 0);

    constexpr int LevelsForCase = 3;
    // Rewarded levels 2, 5 and 8 bring the first, second and third case; level 4 still gives (4 +
    // 1) / 3 = 1.
    const int ofLevels = (_phone.Get<ProgressManager>().LastRewardedLevel() + 1) / LevelsForCase;

    // The first shotgun comes once, whenever the player has seen its popup.
    const CasesManager& cases = _phone.Get<CasesManager>();
    const CaseRef shotgun(UID::Hash("ShotgunCase"));
    const int* openings = cases.CasesOpeningsCounts().Find(shotgun);
    // Opened or queued, it counts as 1 at most.
    const int weapons = (openings && *openings > 0) || std::ranges::count(cases.CaseIdToObtainQueue(), shotgun) > 0;
    return road + completed + bought + ofTasks + ofLeagues + ofLevels + weapons +
           _phone.Get<DailyOffersManager>().RewardsClaimedTotal();
}

void Ledger::Check(const char* name, int64_t promised, int64_t received) {
    if (promised != received) Complain(Format("{0}: {1} promised, {2} received", name, promised, received));
}

// The text before the first colon identifies a mistake, so an imbalance seen again at every save
// gives one line, even when its numbers have changed. A text without a colon is compared whole.
void Ledger::Complain(const std::string& mistake) {
    if (!_complaints.insert(mistake.substr(0, mistake.find(':'))).second) return;
    _mistakes += Format("after {0} kills, at {1} s: {2}\n", _deaths, _phone.GetTime(), mistake);
}

// A flow that never happened comes back as zeros, and the map gains no entry.
Ledger::Flow Ledger::Find(const Flows& flows, std::string_view place, int32_t item) {
    const auto flow = flows.find({std::string(place), item});
    return flow == flows.end() ? Flow() : flow->second;
}

}  // namespace game
