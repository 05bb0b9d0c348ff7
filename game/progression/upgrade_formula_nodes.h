#pragma once
// What formulas of content read about the entry that they belong to.
#include "game/config/formula.h"

namespace game {

class UpgradeManager;

// The level that the player has brought the item to.
class SelfUpgradeLevel : public FormulaNode {
    REFLECTED(SelfUpgradeLevel, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;

private:
    void Construct(UpgradeManager& upgrades) { _upgrades = &upgrades; }

    const UpgradeManager* _upgrades = nullptr;
};

// Of six arguments the one for the entry's rarity, common first.
class RarityAttributeSwitchNode : public FormulaNode {
    REFLECTED(RarityAttributeSwitchNode, FormulaNode)
public:
    float GetValue(const FormulaScope& scope, std::span<const float> arguments) const override;
};

}  // namespace game
