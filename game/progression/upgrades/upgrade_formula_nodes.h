#pragma once
// What formulas of content read about the entry that they belong to.
#include "game/core/formulas/formula.h"
#include "game/core/ids/uid.h"

namespace game {

class UpgradeConfig;
class UpgradeManager;

// The level that the player has brought the item to.
class SelfUpgradeLevel : public FormulaNode {
    REFLECTED(SelfUpgradeLevel, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;

private:
    void Construct(Needs needs) { needs(_upgradeManager); }

    const UpgradeManager* _upgradeManager = nullptr;
};

// The level of a fixed upgrade entry, whoever owns the formula: GetUpgradeLevel[Sparrow].
class GetUpgradeLevel : public FormulaNode {
    REFLECTED(GetUpgradeLevel, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;
    bool NeedsEntry() const override { return true; }
    void SetEntry(std::string_view name) override { _upgradeId.FromJson(std::string(name)); }

private:
    void Construct(Needs needs) { needs(_upgradeManager); }

    UIDRef<UpgradeConfig> _upgradeId;
    const UpgradeManager* _upgradeManager = nullptr;
};

// Chooses one of six arguments by the entry's rarity. The first is for common entries.
class RarityAttributeSwitchNode : public FormulaNode {
    REFLECTED(RarityAttributeSwitchNode, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;
};

}  // namespace game
