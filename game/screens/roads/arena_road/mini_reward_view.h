#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/screens/roads/road_parts.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class CaseData;
class CasesManager;
class FormulaContext;
class IReward;
class ItemsManager;
class RarityAttribute;

// Returns 0 for common, 1 for rare and 2 for epic. The road has no rank for any other rarity.
std::optional<int> GetRarityRank(const RarityAttribute* rarity);

// A node or a section of the arena road, which the marker can pass.
class IRoudmapUpgrade {
public:
    virtual ~IRoudmapUpgrade() = default;
    // Plays the completion. It grants nothing.
    virtual Task<> UpgradeLevel() = 0;
};

// This view is one node of the arena road: a reward on the way, or the end of a section.
class MiniRewardView : public UiElement, public IRoudmapUpgrade {
    REFLECTED(MiniRewardView, UiElement, IRoudmapUpgrade)
    static void Describe(Fields<MiniRewardView>& fields);

public:
    // The node stands at `trophy` cups in section `level`, and counts as claimed when `currentTrophy` has reached it.
    // The reward may be none.
    void SetTrophy(int trophy, int currentTrophy, std::shared_ptr<IReward> reward, int level);
    // It plays once after each SetTrophy.
    Task<> UpgradeLevel() override;

    RectTransform& ProgressPoint() const { return *_progressPoint; }
    int Trophies() const { return _trophiesAmount; }

private:
    void Construct(Needs needs);
    void ShowCase(const CaseData& data, const FormulaContext& context);
    void ShowTemplateLook();
    void ShowRarity(const CaseData& data);

    Ref<Label> _value, _trophies;
    Ref<Label> _name, _info;  // The name and description of a case. Each may be unset.
    Ref<Image> _icon;         // It may be unset.
    std::vector<Ref<SceneObject>> _completeIcons;
    Ref<RectTransform> _progressPoint;
    std::vector<UpgradeGroup> _upgradeGroups;
    std::vector<Ref<SceneObject>> _particles;  // For a common, a rare and an epic pack of cards.

    std::shared_ptr<IReward> _reward;
    Ref<Sprite> _templateIcon;
    int _level = 0;
    int _trophiesAmount = 0;
    bool _isUpgrade = false;

    ItemsManager* _itemsManager = nullptr;
    CasesManager* _casesManager = nullptr;
};

}  // namespace game
