#pragma once
// The lines on a case's card that count what it drops: "X3 Rare card". A tap opens the summary of those cards. Their
// templates name the case, and they ignore the data that a container hands them.
#include <string_view>

#include "game/screens/cards/chances/drop_chances.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class AlphaGroup;
class Label;
}  // namespace engine

namespace game {

class DropAmountView : public AbstractDataView {
    REFLECTED(DropAmountView, AbstractDataView)
    static void Describe(Fields<DropAmountView>& fields);

public:
    DataRef LastData() const override { return {}; }
    void Initialize(DataRef) override {}
    void Initialize();  // The view calls it whenever it is enabled.

protected:
    explicit DropAmountView(std::string_view nameKey) : _nameKey(nameKey) {}

    Ref<CaseData> _caseData;
    Ref<AlphaGroup> _canvasGroup;  // The card, which is invisible while the summary is open.

private:
    virtual int32_t CountCards() const = 0;
    // Returns false when the screen wasn't shown.
    virtual Task<bool> ShowSummary() = 0;

    void OnEnable() override;
    Task<> OpenInfo();

    Ref<Label> _amountLabel;
    Ref<Button> _button;
    std::string_view _nameKey;
};

// The view counts the random cards.
class DropAllRewardAmountView : public DropAmountView {
    REFLECTED(DropAllRewardAmountView, DropAmountView)
    static void Describe(Fields<DropAllRewardAmountView>& fields);

public:
    DropAllRewardAmountView() : DropAmountView("Meta.RandomCard") {}

private:
    int32_t CountCards() const override;
    Task<bool> ShowSummary() override;

    bool _isLegend = false;  // The summary has a place for the legendary pool.
};

// The view counts the guaranteed cards of one rarity.
class GuaranteedAmountView : public DropAmountView {
    REFLECTED(GuaranteedAmountView, DropAmountView)
protected:
    GuaranteedAmountView(RarityInfo rarity, std::string_view nameKey) : DropAmountView(nameKey), _rarity(rarity) {}

private:
    void Construct(Needs needs) { needs(_itemsManager); }
    int32_t CountCards() const override;
    Task<bool> ShowSummary() override;

    RarityInfo _rarity;
    const ItemsManager* _itemsManager = nullptr;
};

class DropRareRewardAmountView : public GuaranteedAmountView {
    REFLECTED(DropRareRewardAmountView, GuaranteedAmountView)
public:
    DropRareRewardAmountView() : GuaranteedAmountView(RarityInfo::Rare, "Meta.RareCard") {}
};

class DropEpicRewardAmountView : public GuaranteedAmountView {
    REFLECTED(DropEpicRewardAmountView, GuaranteedAmountView)
public:
    DropEpicRewardAmountView() : GuaranteedAmountView(RarityInfo::Epic, "Meta.EpicCard") {}
};

class LegendaryRewardAmountView : public GuaranteedAmountView {
    REFLECTED(LegendaryRewardAmountView, GuaranteedAmountView)
public:
    LegendaryRewardAmountView() : GuaranteedAmountView(RarityInfo::Legendary, "Meta.LegendaryCard") {}
};

}  // namespace game
