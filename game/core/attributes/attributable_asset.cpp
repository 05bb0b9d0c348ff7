/*
 * Gives authored attribute stores their ids and the references by which they are found again.
 * GetReference writes a path, or a config path with "#" and an entry name, and FromReference takes
 * such a string apart. The id is itself an attribute in the StaticsTag group, so lookups by id
 * read the store.
 */
#include "game/core/attributes/attributable_asset.h"

#include "engine/base/register.h"
#include "engine/base/visit.h"
#include "engine/content/content.h"
#include "game/core/attributes/tags.h"
#include "game/core/formulas/formula_value.h"
#include "game/core/ids/uid_attribute.h"
#include "game/core/overrides.h"

namespace game {
REGISTER(AttributableAsset)
REGISTER(AttributableScriptableData)

void AttributableAsset::Describe(Fields<AttributableAsset>& fields) { DescribeAttributes(fields); }

void AttributableAsset::AfterRead() {
    VisitValues<FormulaValue>(*this, [this](FormulaValue& number) { number.SetOwner(this); });
}

AttributableAsset& AttributableAsset::FromReference(std::string_view reference) {
    const size_t hash = reference.find('#');
    if (hash == reference.npos) return Content::Load<AttributableAsset>(reference);
    // "configs/items#Sparrow" loads "configs/items" and looks up the id made from "Sparrow". An
    // asset that is no config ends in the same error as an unknown entry.
    const auto* config = Cast<IOverridableDataContainer>(&Content::Load<Asset>(reference.substr(0, hash)));
    AttributableAsset* entry = config ? config->FindEntry(UID::FromName(reference.substr(hash + 1))) : nullptr;
    if (!entry) throw FormatError("there is no entry \"" + std::string(reference) + "\"");
    return *entry;
}

std::string AttributableScriptableData::GetReference() const {
    return _config && !_config->GetPath().empty() ? _config->GetPath() + "#" + Id().Name() : GetPath();
}

const UID& AttributableScriptableData::Id() const {
    const auto* id = GetAttribute<StaticsTag, UIDAttribute>();
    return id ? id->Value() : UID::Empty;
}

void AttributableScriptableData::SetId(const UID& id) { AddAttribute<StaticsTag, UIDAttribute>(id); }

void AttributableScriptableData::AfterRead() {
    // An id that was read wins over the name. With neither, the store has no id attribute and
    // GetStoreId throws.
    if (Id().IsEmpty() && !GetName().empty()) SetId(UID::FromName(GetName()));
}

const UID& GetStoreId(const IAttributable& store) {
    const auto* id = store.GetAttribute<StaticsTag, UIDAttribute>();
    if (!id) throw std::invalid_argument("the attribute store has no id");
    return id->Value();
}

}  // namespace game
