/*
 * Keeps the queue of cases waiting to be opened, draws what comes out of them and counts the
 * openings. Initialize has to run first, because it restores the queue and gives each configured
 * case its count. OpenCaseSpecific draws cards under the area, upgrade and tutorial rules, scales
 * their stacks and adds currencies, while OpenPurchasedCase draws single cards without those
 * rules. Both end in Finish, which grants, counts, saves and raises the event. Neither touches the
 * queue, so the caller removes the opened case. CaseRewardHandler fills the queue from rewards.
 */
#include "game/progression/cases/cases_manager.h"

#include <algorithm>
#include <cmath>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "engine/base/serializer.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/constants.h"
#include "game/items/inventories/inventories_manager.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/progression/arenas/arena_manager.h"
#include "game/progression/cases/case_attributes.h"
#include "game/progression/leagues/leagues_manager.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"
#include "game/services/saves/database_manager.h"
#include "game/tokens/tokens_manager.h"

namespace game {
REGISTER(CasesManager)
REGISTER(CaseRewardHandler)

namespace {

// Counts are saved and looked up under this key, so changing it makes all counts start at 0 again.
constexpr std::string_view OpeningsKey = "OpenedCasesCount";
constexpr std::string_view DropWeightsKey = "DropWeights";
constexpr const char* OpenCasePlacement = "item_open_case";
constexpr int32_t MostOpenings = 1'000'000'000;  // a saved count is cut to this, which leaves room to count on
// Saved tasks hold their rewards, so a damaged save may ask for more cases than the memory holds.
constexpr int32_t MostCasesOfOneReward = 100;

std::string_view GetRarityName(const CaseDropData& pool) { return pool.Id ? pool.Id->name : ""; }

}  // namespace

// ---- the queue

void CasesManager::Initialize() {
    LoadQueue();
    LoadOpenings();
    // This copies pointers, not pools, so the weights that later draws change are the ones
    // SaveOpenings writes. Guaranteed pools are not part of this map.
    for (const auto& data : _config->Datas()) (*_dropWeights)[data->Id()] = data->DropDatas;
    // This must follow LoadOpenings, or empty counts would replace the saved ones.
    SaveOpenings();
}

void CasesManager::LoadQueue() {
    const std::string& key = _config->QueuedCasesSaveKey;
    const auto saved = _databaseManager->Find<std::vector<CaseRef>>(key);
    if (!saved) return;
    std::string unknown;
    for (const CaseRef& caseId : *saved) {
        // A saved case may be gone from the config by now. Those that remain keep their order, and
        // the others are gathered for one log line.
        if (GetCaseData(caseId))
            _queue->push_back(caseId);
        else
            unknown += (unknown.empty() ? "" : ",") + caseId.ToText();
    }
    if (unknown.empty()) return;
    Log::Error(
        Format("[SupportDiagnostics] Removed invalid cases from persisted queue; caseIds={0}; queueCountBefore={1}",
               unknown, saved->size()));
    // The queue is written back only when something was dropped, so the same cases are not
    // reported at the next start.
    SaveQueue();
}

void CasesManager::AddCaseToQueue(const CaseRef& caseId) {
    if (!GetCaseData(caseId))
        return Log::Error(Format("[SupportDiagnostics] Invalid case reward rejected; caseId={0}", caseId.ToText()));
    _queue->push_back(caseId);
    Log::Info(Format("[SupportDiagnostics] Case queued; caseId={0}; queueCount={1}", caseId.ToText(), _queue->size()));
    SaveQueue();
}

void CasesManager::RemoveCaseFromQueue(const CaseRef& caseId) {
    // Erases one entry at most: from A, B, A, removing A leaves B, A. A case that isn't queued
    // changes nothing, though the log line and the save still follow.
    if (const auto found = std::ranges::find(*_queue, caseId); found != _queue->end()) _queue->erase(found);
    Log::Info(Format("[SupportDiagnostics] Case removed from queue; caseId={0}; queueCount={1}", caseId.ToText(),
                     _queue->size()));
    SaveQueue();
}

void CasesManager::SaveQueue() { _databaseManager->ProvideByQueue(_config->QueuedCasesSaveKey, _queue); }

std::string CasesManager::CapturePurchaseState() const { return ToJson(*_queue); }
// Fills the existing vector instead of replacing the pointer, since SaveQueue hands that same
// pointer to the database manager. Nothing is saved here.
void CasesManager::RestorePurchaseState(std::string_view state) { *_queue = FromJson<std::vector<CaseRef>>(state); }

// ---- counting

void CasesManager::LoadOpenings() {
    using Counts = Map<int32_t, int32_t>;
    const auto saved = _databaseManager->Find<Counts>(OpeningsKey);
    for (const auto& data : _config->Datas()) {
        // Walking over the config rather than the save gives new cases a 0 and leaves out counts
        // of cases that no longer exist. A negative saved count becomes 0.
        const int32_t* count = saved ? saved->Find(data->Id()) : nullptr;
        (*_openings)[data->Id()] = count ? std::clamp(*count, 0, MostOpenings) : 0;
    }
}

void CasesManager::SaveOpenings() {
    _databaseManager->ProvideByQueue(OpeningsKey, _openings);
    _databaseManager->ProvideByQueue(DropWeightsKey, _dropWeights);
}

// ---- opening

CasesManager::Rewards CasesManager::OpenCaseSpecific(int32_t caseId) {
    Log::Info(Format("[SupportDiagnostics] Case opening started; caseId={0}; queueCount={1}", caseId, _queue->size()));
    const CaseData* data = GetCaseData(caseId);
    // An unknown case ends here, before anything is granted, counted or announced.
    if (!data) return {};
    const Cards cards = DrawCards(*data);
    Rewards rewards(cards.begin(), cards.end());
    AddCurrencies(rewards, *data);
    Finish(caseId, rewards);
    Log::Info(
        Format("[SupportDiagnostics] Case rewards dispatched; caseId={0}; rewardsCount={1}", caseId, rewards.size()));
    return rewards;
}

CasesManager::Cards CasesManager::DrawCards(const CaseData& data) const {
    Cards cards;
    for (const auto& pool : data.GuaranteedDropDatas) {
        Log::Info(Format("generate Guaranteed: {0}", GetRarityName(*pool)));
        RandomizeFromPool(cards, *pool, data);
    }
    const int32_t draws = data.GetValue<StaticsTag, RequiredCardsAmountAttribute>();
    // Guaranteed draws use up part of the number: with 5 draws and 2 guaranteed pools, 3 more
    // follow. When there are more guaranteed pools than draws, each of them still gets its draw. A
    // draw that finds no card is not repeated.
    for (auto drawn = static_cast<int32_t>(data.GuaranteedDropDatas.size()); drawn < draws; ++drawn)
        if (CaseDropData* pool = WeightedRandomSelector::SelectRandomItem(data.DropDatas))
            RandomizeFromPool(cards, *pool, data);
    // Scaling needs the sum of all stacks, so it waits for the last draw. With a limit of 1 or
    // more, the stack sizes decide only how the limit is shared out.
    ScaleToLimit(cards, data.GetValue<StaticsTag, MaxCardsAmountAttribute>());
    return cards;
}

bool CasesManager::HasUsefulCards(int32_t caseId) const {
    const CaseData* data = GetCaseData(caseId);
    const auto isUseful = [this](const auto& pool) { return IsUseful(*pool); };
    return data &&
           (std::ranges::any_of(data->DropDatas, isUseful) || std::ranges::any_of(data->GuaranteedDropDatas, isUseful));
}

// Looks at the upgrade level alone, not at area or tutorial, so a useful pool can still leave
// RandomizeFromPool without a candidate.
bool CasesManager::IsUseful(const CaseDropData& pool) const {
    return std::ranges::any_of(pool.ItemsToDrop, [this](const WeightedItemDrop& drop) {
        const ItemData* item = _itemsManager->GetItemData(drop.Id);
        return item && AllowedByUpgradeLevel(*item);
    });
}

// When all cards of a pool are at their last level, the next rarer pool of the case takes its place.
CaseDropData& CasesManager::GetUsefulPool(CaseDropData& pool, const CaseData& data) const {
    if (IsUseful(pool)) return pool;
    const auto getTier = [](const CaseDropData& one) { return one.Id ? GetRarityTier(*one.Id) : 0; };
    // Only the pointers are copied, so the case's own list stays whole and the returned reference
    // outlives this vector.
    CaseDropDatas rarer = data.DropDatas;
    rarer.insert(rarer.end(), data.GuaranteedDropDatas.begin(), data.GuaranteedDropDatas.end());
    // Only a strictly higher tier counts. If the drawn pool has tier 1 and tiers 2 and 4 are
    // useful, tier 2 is taken. A pool without a rarity class has tier 0.
    std::erase_if(rarer, [&](const auto& one) { return getTier(*one) <= getTier(pool) || !IsUseful(*one); });
    const auto next = std::ranges::min_element(rarer, {}, [&](const auto& one) { return getTier(*one); });
    // With no useful replacement the drawn pool comes back, and RandomizeFromPool then finds no
    // candidate in it.
    return next == rarer.end() ? pool : **next;
}

void CasesManager::RandomizeFromPool(Cards& cards, CaseDropData& drawnPool, const CaseData& data) const {
    CaseDropData& pool = GetUsefulPool(drawnPool, data);
    // Pointers into the pool let the selector work on the pool's own weights instead of on copies.
    std::vector<WeightedItemDrop*> candidates;
    for (WeightedItemDrop& drop : pool.ItemsToDrop)
        if (const ItemData* item = _itemsManager->GetItemData(drop.Id); item && TotalAllowed(*item, data))
            candidates.push_back(&drop);

    const auto isOwned = [&](const WeightedItemDrop* drop) { return _inventoriesManager->GetItemAmount(drop->Id) > 0; };
    // The roll is one of 0 to 99, so a chance of 30 succeeds for 30 of the 100 values, 0 never
    // does and 100 always does.
    const bool prefersNew = Random::Current().Range(0, 100) < data.GetValue<StaticsTag, NewCardDropChanceAttribute>();
    // If the player owns all candidates, they stay, since removing them would leave nothing to
    // draw.
    if (prefersNew && !std::ranges::all_of(candidates, isOwned)) std::erase_if(candidates, isOwned);
    // A card comes at most once per opening, also when two pools hold it.
    std::erase_if(candidates, [&](const WeightedItemDrop* drop) {
        return std::ranges::any_of(cards, [&](const auto& card) { return card->ItemId() == drop->Id; });
    });

    const WeightedItemDrop* drop = WeightedRandomSelector::SelectRandomItem(candidates);
    // The draw then brings no card, and DrawCards goes on with the next one.
    if (!drop) return Log::Error(Format("No more candidates to drop from {0} pool.", GetRarityName(pool)));
    const int32_t amount = GetStackSize(pool);
    Log::Info(Format("Generated Reward {0} amount: {1} [{2}-{3}]", _itemsManager->GetItemData(drop->Id)->Id().Name(),
                     amount, pool.MinQuantity(), pool.MaxQuantity()));
    cards.push_back(Make<ItemReward>(drop->Id, amount, OpenCasePlacement));
}

int32_t CasesManager::GetStackSize(const CaseDropData& pool) const {
    // Range leaves out its upper end, hence the 1: quantities 2 to 4 ask for Range(2, 5).
    const int32_t size = Random::Current().Range(pool.MinQuantity(), pool.MaxQuantity() + 1);
    const LeagueData* league = _leaguesManager->GetCurrentLeagueData();
    const auto* bonus = league ? league->GetAttribute<StaticsTag, BonusPercentAttribute>() : nullptr;
    // The league's bonus is rounded up, so a small stack gains from it too: 5 cards with 10
    // percent give 0.5, which counts as 1, and the stack becomes 6.
    return bonus ? size + ToInteger(std::ceil(static_cast<float>(size) * 0.01f * bonus->Value())) : size;
}

// Each stack gets the whole part of its share, and what is left over goes one by one to the
// largest remainders. Stacks of 5, 3 and 2 with a total of 7 have shares of 3.5, 2.1 and 1.4; they
// get 3, 2 and 1, and the one left goes to the first, giving 4, 2 and 1.
void CasesManager::ScaleToLimit(const Cards& rewards, int32_t total) {
    int64_t sum = 0;
    for (const auto& reward : rewards) sum += reward->Amount();
    // A total below 1 means no limit, and a sum of 0 would divide by zero. The amounts then stay
    // as they are.
    if (total < 1 || sum == 0) return;

    std::vector<std::pair<double, int>> remainders;  // with the place in the list, negative: the first of equals wins
    int64_t rest = total;
    for (int i = 0; i < static_cast<int>(rewards.size()); ++i) {
        const double exact = static_cast<double>(rewards[i]->Amount()) / static_cast<double>(sum) * total;
        rewards[i]->SetAmount(ToInteger(exact));
        rest -= rewards[i]->Amount();
        remainders.emplace_back(exact - rewards[i]->Amount(), -i);
    }
    std::ranges::sort(remainders, std::greater());
    for (const auto& [remainder, place] : remainders)
        if (rest-- > 0) rewards[-place]->SetAmount(rewards[-place]->Amount() + 1);
}

void CasesManager::AddCurrencies(Rewards& rewards, const CaseData& data) const {
    const float deviation = _config->CurrencyDeviationMultiplier;
    // One factor serves both currencies, so they rise and fall together. A deviation of 0.5 gives
    // 0.5 to 1.5, which turns 100 coins into 50 to 150.
    const float factor = 1 + Random::Current().Range(-deviation, deviation);
    for (const auto& currency : {data.SoftCurrencyReward, data.HardCurrencyReward})
        if (currency)
            rewards.push_back(Make<ItemReward>(currency->ItemId(),
                                               RoundToInteger(factor * static_cast<float>(currency->Amount())),
                                               currency->PlacementInfo()));
}

CasesManager::Rewards CasesManager::OpenPurchasedCase(int32_t caseId) {
    const CaseData* data = GetCaseData(caseId);
    if (!data) return {};
    const Rewards rewards = GenerateRewardsRepeating(*data);
    Finish(caseId, rewards);
    return rewards;
}

// Draws from DropDatas alone and adds repeats to the first reward of that card: A, B, A gives 2 of
// A and 1 of B, in that order.
CasesManager::Rewards CasesManager::GenerateRewardsRepeating(const CaseData& data) {
    Rewards rewards;
    Map<int32_t, ItemReward*> cards;
    for (int32_t draw = data.GetValue<StaticsTag, RequiredCardsAmountAttribute>(); draw > 0; --draw) {
        CaseDropData* pool = WeightedRandomSelector::SelectRandomItem(data.DropDatas);
        const auto* drop = pool ? WeightedRandomSelector::SelectRandomItem(pool->ItemsToDrop) : nullptr;
        if (!drop) continue;
        // The reference is to the map's entry, which is null for a card not seen yet, so assigning
        // to it below records the new reward. The raw pointers stay valid because the list owns
        // the rewards.
        if (ItemReward*& card = cards[drop->Id]) {
            card->SetAmount(card->Amount() + 1);
        } else {
            const auto reward = Make<ItemReward>(drop->Id, 1, OpenCasePlacement);
            card = reward.get();
            rewards.push_back(reward);
        }
    }
    return rewards;
}

void CasesManager::Finish(int32_t caseId, const Rewards& rewards) {
    // The results are not awaited or looked at, so a refused reward still stays in the returned
    // list and the opening still counts.
    for (const auto& reward : rewards) _rewardsManager->TryReceive(reward, InventoryRewardSource()).Forget();
    // Both callers have checked the case, so LoadOpenings has already made its entry.
    ++(*_openings)[caseId];
    SaveOpenings();
    // Raised last, so listeners find the new count.
    OnCaseOpened.Raise(caseId);
}

// ---- which cards a case may hold

bool CasesManager::TotalAllowed(const ItemData& item, const CaseData& data) const {
    return AllowedByArea(item) && AllowedByUpgradeLevel(item) && (data.IgnoreTutorial || AllowedByTutorial(item));
}

bool CasesManager::AllowedByArea(const ItemData& item) const {
    // A card without this attribute is refused. With a restriction of 3, the selected index must
    // be 3 or more.
    const auto* restriction = item.GetAttribute<StaticsTag, AreaLevelRestrictionAttribute>();
    return restriction && _arenaManager->SelectedLeagueIndex() >= restriction->Value();
}

bool CasesManager::AllowedByUpgradeLevel(const ItemData& item) const {
    // A card that has no upgrade key can't be upgraded, so it never drops here.
    return item.ContainAttribute<StaticsTag, UpgradeKeyAttribute>() && !_upgradeManager->IsComplete(item);
}

bool CasesManager::AllowedByTutorial(const ItemData& item) const {
    // Rockets are checked first, so an item with both attributes needs only the rocket token.
    // Items with neither pass.
    if (item.ContainAttribute<StaticsTag, RocketTypeAttribute>())
        return _tokensManager->GetTokenAmount(Constants::GetRocketTokenId) > 0;
    if (item.ContainAttribute<StaticsTag, ShotgunTypeAttribute>())
        return _tokensManager->GetTokenAmount(Constants::GetShotgunTokenId) > 0;
    return true;
}

// ---- rewards

Task<bool> CaseRewardHandler::CanReceive(std::shared_ptr<IReward> reward, RewardSource) {
    const auto& cases = static_cast<const CaseReward&>(*reward);
    // The lower bound also refuses the smallest integer that stands for a formula without a finite
    // result.
    co_return cases.Amount() >= 1 && cases.Amount() <= MostCasesOfOneReward &&
        _casesManager->GetCaseData(cases.CaseId());
}

Task<bool> CaseRewardHandler::TryReceive(std::shared_ptr<IReward> reward, RewardSource source) {
    // Checks again itself, so a caller that skipped CanReceive can't queue an unknown case or too
    // many.
    if (!co_await CanReceive(reward, source)) co_return false;
    const auto& cases = static_cast<const CaseReward&>(*reward);
    Log::Info(Format("[SupportDiagnostics] Case reward received; caseId={0}; source={1}", cases.CaseId().ToText(),
                     GetName(source)));
    // An amount of 3 makes three entries, each of which is logged and saved on its own.
    for (int32_t i = 0; i < cases.Amount(); ++i) _casesManager->AddCaseToQueue(cases.CaseId());
    co_return true;
}

}  // namespace game
