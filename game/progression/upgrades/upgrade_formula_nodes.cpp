/*
 * Formula nodes that turn facts about content into numbers. Two read a level from the
 * UpgradeManager, one through the owner's upgrade key and one through a fixed id, while the third
 * picks one of its arguments by the owner's rarity. Where the owner or its attribute is absent,
 * they fall back to a default.
 */
#include "game/progression/upgrades/upgrade_formula_nodes.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/register.h"
#include "game/core/attributes/tags.h"
#include "game/core/ids/uid_attribute.h"
#include "game/items/item_attributes.h"
#include "game/progression/upgrades/upgrade_attributes.h"
#include "game/progression/upgrades/upgrade_manager.h"

namespace game {
REGISTER(SelfUpgradeLevel)
REGISTER(GetUpgradeLevel)
REGISTER(RarityAttributeSwitchNode)

float SelfUpgradeLevel::GetValue(const FormulaScope& scope, std::span<const float>) const {
    const auto* key = scope.owner ? scope.owner->GetAttribute<StaticsTag, UpgradeKeyAttribute>() : nullptr;
    if (key) return static_cast<float>(_upgradeManager->GetUpgradeLevel(key->Value()));
    const auto* id = scope.owner ? scope.owner->GetAttribute<StaticsTag, UIDAttribute>() : nullptr;
    Log::Error(Format("Upgrade key not found at {0}", id ? id->Value().ToText() : ""));
    return 0;
}

float GetUpgradeLevel::GetValue(const FormulaScope&, std::span<const float>) const {
    return static_cast<float>(_upgradeManager->GetUpgradeLevel(_upgradeId));
}

float RarityAttributeSwitchNode::GetValue(const FormulaScope& scope, std::span<const float> arguments) const {
    const auto* rarity = scope.owner ? scope.owner->GetAttribute<StaticsTag, RarityAttribute>() : nullptr;
    // An owner without a rarity counts as tier 0 and gets the first argument. A tier beyond the
    // arguments gives 0: with three of them, tier 4 yields 0.
    const size_t tier = rarity ? GetRarityTier(rarity->GetType()) : 0;
    return tier < arguments.size() ? arguments[tier] : 0;
}

}  // namespace game
