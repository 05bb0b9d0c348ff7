#pragma once
// Draws from a list in proportion to weights: rarities and cards of loot cases, pickups of the duel.
//
//     if (CaseDropData* pool = WeightedRandomSelector::SelectRandomItem(pools)) Open(*pool);
//
// Lists hold the items or pointers to them.
#include <memory>
#include <stdexcept>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/map.h"
#include "engine/base/random.h"
#include "game/names.h"

namespace game {

// Items that can be drawn derive from this. Missed draws make an item heavier. The game doesn't count them: content may
// give an item some, which last until it is picked.
struct WeightedItem {
    float Weight = 1;
    float AmountWeightMultiplier = 1;  // for each missed draw
    int32_t DropsAmount = 0;           // missed draws

    float GetEffectiveWeight() const { return Weight + AmountWeightMultiplier * static_cast<float>(DropsAmount); }

    template <class T>
    static void DescribeWeight(Fields<T>& fields) {
        fields("_weight", &WeightedItem::Weight)("_amountWeightMultiplier", &WeightedItem::AmountWeightMultiplier);
        fields("_dropsAmount", &WeightedItem::DropsAmount);
    }
};

class WeightedRandomSelector {
public:
    // Returns null for an empty list.
    template <class TList>
    static auto* SelectRandomItem(TList& items) {
        double total = 0;
        for (auto& item : items) total += Item(item)->GetEffectiveWeight();
        auto* picked = ItemAt(items, Random::Current().Range(0.f, static_cast<float>(total)));
        if (picked) picked->DropsAmount = 0;
        return picked;
    }

    // The `Id` of the picked item, or the default id for an empty list.
    template <class TList>
    static auto SelectRandom(TList& items) {
        return IdOf(SelectRandomItem(items));
    }
    template <class TList>
    static auto SelectRandomRepeating(TList& items, int amount) {
        return IdsOf(SelectRandomItemsRepeating(items, amount));
    }
    template <class TList>
    static auto SelectRandomNoRepeating(TList& items, int amount) {
        return IdsOf(SelectRandomItemsNoRepeating(items, amount));
    }

    // Draws a key of a map of weights, and returns the default key when nothing has a weight.
    template <class TKey, class TWeight>
    static TKey SelectKey(const Map<TKey, TWeight>& weights, RandomStream& random = Random::Current()) {
        double total = 0;
        for (const auto& [key, weight] : weights) total += weight;
        double draw = total * random.Fraction();
        TKey last{};
        for (const auto& [key, weight] : weights) {
            if (weight <= 0) continue;
            last = key;
            if (draw < weight) break;
            draw -= weight;
        }
        return last;
    }

    // Draws from the whole list each time, so that an item can come again.
    template <class TList>
    static auto SelectRandomItemsRepeating(TList& items, int amount) {
        std::vector<decltype(SelectRandomItem(items))> picked;
        for (int i = 0; i < amount; ++i) picked.push_back(SelectRandomItem(items));
        return picked;
    }

    // Draws different items, and throws when the list has too few.
    template <class TList>
    static auto SelectRandomItemsNoRepeating(TList& items, int amount) {
        if (amount > static_cast<int>(items.size()))
            throw std::invalid_argument("More items are requested than transferred in the list.");
        std::vector<decltype(SelectRandomItem(items))> rest, picked;
        for (auto& item : items) rest.push_back(Item(item));
        for (int i = 0; i < amount; ++i) {
            picked.push_back(SelectRandomItem(rest));
            std::erase(rest, picked.back());
        }
        return picked;
    }

    // The first item up to which the weights add up to `draw`. Where rounding leaves the sum below it, the last one
    // that has a weight.
    template <class TList>
    static auto* ItemAt(TList& items, float draw) {
        decltype(Item(*items.begin())) last = nullptr;
        float sum = 0;
        for (auto& item : items) {
            const float weight = Item(item)->GetEffectiveWeight();
            sum += weight;
            if (weight > 0 || !last) last = Item(item);
            if (draw <= sum) return Item(item);
        }
        return last;
    }

private:
    template <class TItem>
    static auto IdOf(const TItem* item) {
        return item ? item->Id : decltype(item->Id){};
    }
    template <class TItem>
    static auto IdsOf(const std::vector<TItem*>& items) {
        std::vector<decltype(TItem::Id)> ids;
        for (const TItem* item : items) ids.push_back(IdOf(item));
        return ids;
    }

    template <class TItem>
    static auto* Item(TItem& item) {
        if constexpr (std::derived_from<TItem, WeightedItem>)
            return &item;
        else
            return std::to_address(item);
    }
};

}  // namespace game
