#pragma once
// A config that lists entries, each an attribute store with an id:
//
//     class ItemsConfig : public BaseConfigWithIds<ItemData> {
//         REFLECTED(ItemsConfig, BaseConfigWithIds<ItemData>)
//     };
//
//     const ItemData* item = config.GetData(Constants::GoldKey);      // or none
//     for (const auto& item : config.Datas()) ...
//
// Content names each entry. The name is its id, by which all other content refers to it:
//
//     { "type": "ItemsConfig",
//       "entries": {
//           "SniperRifle": { "StaticsTag": { "EpicRarityAttribute": {} }, "CharacteristicsTag": { "DamageAttribute": 25 } },
//           "GoldKey": { "StaticsTag": { "NameAttribute": "Gold key" } } } }
//
// What entries have in common stands once. "template" comes first in an entry and names what it begins as a copy of: a
// template or an entry above it.
//
//     "templates": { "Key": { "StaticsTag": { "CommonRarityAttribute": {} } } },
//     "GoldKey": { "template": "Key", "StaticsTag": { "NameAttribute": "Gold key" } }
#include "engine/base/register.h"
#include "game/core/attributes/attributable_asset.h"
#include "game/core/overrides.h"

namespace game {

extern const JsonConverter& AuthoredEntries;

template <class T>
class BaseConfigWithIds : public Asset, public IUIDContainer, public IOverridableDataContainer {
    REFLECTED_TEMPLATE(BaseConfigWithIds, Asset, IUIDContainer, IOverridableDataContainer)
    static void Describe(Fields<BaseConfigWithIds>& fields) {
        fields("entries", &BaseConfigWithIds::_datas, Use::Authored, &AuthoredEntries);
    }

public:
    // In the order of the file.
    const std::vector<std::shared_ptr<T>>& Datas() const { return _datas; }
    const std::vector<std::shared_ptr<T>>& GetDatas() const { return _datas; }
    // Returns none when no entry has this id.
    T* GetData(int32_t id) const {
        T* const* data = _byId.Find(id);
        return data ? *data : nullptr;
    }
    std::vector<UIDInfo> GetIds() const override {
        std::vector<UIDInfo> ids;
        for (const auto& data : _datas) ids.emplace_back(data->Id(), "", data.get());
        return ids;
    }
    std::vector<AttributableScriptableData*> GetEntries() const override {
        std::vector<AttributableScriptableData*> entries;
        for (const auto& data : _datas) entries.push_back(data.get());
        return entries;
    }

private:
    void AfterRead() {
        _byId.clear();
        for (const auto& data : _datas) {
            _byId.Add(data->Id(), data.get());
            data->SetConfig(*this);
        }
    }

    std::vector<std::shared_ptr<T>> _datas;
    Map<int32_t, T*> _byId;
};

}  // namespace game
