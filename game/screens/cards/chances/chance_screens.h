#pragma once
// The summaries of what a case can drop. A drop view opens one and makes its own card invisible (drop_views.h); the
// summary shows that card again when it closes. Its button opens the full table.
#include <vector>

#include "engine/base/map.h"
#include "game/screens/cards/chances/drop_chances.h"
#include "game/ui/framework/ui_element.h"

namespace engine {
class AlphaGroup;
class Label;
}  // namespace engine

namespace game {

class ChanceScreen : public AbstractScreen {
    REFLECTED(ChanceScreen, AbstractScreen)
    static void Describe(Fields<ChanceScreen>& fields);

protected:
    // Begins a new summary, whose table has no groups yet. The card may be none.
    void Begin(const CaseData& data, AlphaGroup* card, bool isRandom);
    void WriteAmount(std::string_view key, int32_t amount) const;

    std::vector<RarityInfo> _rarityList;  // The groups of the table.

private:
    void OnEnable() override;
    void OnDisable() override;
    Task<> OpenInfo();

    Ref<Label> _amountLabel;
    Ref<Button> _cnanceButton;

    Ref<const CaseData> _caseData;
    Ref<AlphaGroup> _parentCanvasGroup;
    bool _isRandom = false;
};

// The guaranteed cards of one rarity. For the common rarity, the text stays as it is and the table is empty.
class SoloChanceScreen : public ChanceScreen {
    REFLECTED(SoloChanceScreen, ChanceScreen)
    static void Describe(Fields<SoloChanceScreen>& fields);

public:
    void Initialize(const CaseData& data, RarityInfo rarity, AlphaGroup* card);

private:
    void Construct(Needs needs) { needs(_itemsManager); }

    Map<RarityInfo, Ref<SceneObject>> _pictures;  // Only that of the shown rarity is active.
    const ItemsManager* _itemsManager = nullptr;
};

// The random cards: how many there are, and the chance of each rarity.
class RandomChanceScreen : public ChanceScreen {
    REFLECTED(RandomChanceScreen, ChanceScreen)
    static void Describe(Fields<RandomChanceScreen>& fields);

public:
    virtual void Initialize(const CaseData& data, AlphaGroup* card) = 0;

protected:
    // The table gets a group for each pool of one of these rarities whose weight is above 0.
    void Summarize(const CaseData& data, AlphaGroup* card, std::initializer_list<RarityInfo> rarities);

private:
    Ref<Label> _commonAmountLabel, _rareAmountLabel, _epicAmountLabel;
};

class MultiChanceScreen : public RandomChanceScreen {
    REFLECTED(MultiChanceScreen, RandomChanceScreen)
    static void Describe(Fields<MultiChanceScreen>& fields);

public:
    void Initialize(const CaseData& data, AlphaGroup* card) override;

private:
    // An epic pool shows them, or hides them when it has no weight. A case without one leaves them as they are.
    std::vector<Ref<SceneObject>> _epicElements;
};

class LegendMultiChanceScreen : public RandomChanceScreen {
    REFLECTED(LegendMultiChanceScreen, RandomChanceScreen)
    static void Describe(Fields<LegendMultiChanceScreen>& fields);

public:
    void Initialize(const CaseData& data, AlphaGroup* card) override;

private:
    Ref<Label> _legendAmountLabel;
};

}  // namespace game
