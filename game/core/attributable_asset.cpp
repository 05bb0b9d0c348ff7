/*
 * Finishes authored attribute stores once they are read: formula numbers learn which entry they
 * belong to, and an entry without an id gets one made from its name.
 */
#include "game/core/attributable_asset.h"

#include "engine/base/register.h"
#include "engine/base/visit.h"
#include "game/config/formula_value.h"
#include "game/core/tags.h"
#include "game/core/uid_attribute.h"

namespace game {
REGISTER(AttributableAsset)
REGISTER(AttributableScriptableData)

void AttributableAsset::Describe(Fields<AttributableAsset>& fields) { DescribeAttributes(fields); }

void AttributableAsset::AfterRead() {
    VisitValues<FormulaValue>(*this, [this](FormulaValue& number) { number.SetOwner(this); });
}

const UID& AttributableScriptableData::Id() const {
    const auto* id = GetAttribute<StaticsTag, UIDAttribute>();
    return id ? id->Value() : UID::Empty;
}

void AttributableScriptableData::SetId(const UID& id) { AddAttribute<StaticsTag, UIDAttribute>(id); }

void AttributableScriptableData::AfterRead() {
    // An id that is there already wins over the name. With neither, the entry stays without one.
    if (Id().IsEmpty() && !GetName().empty()) SetId(UID::FromName(GetName()));
}

}  // namespace game
