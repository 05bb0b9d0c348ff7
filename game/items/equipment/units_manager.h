#pragma once
#include "game/combat/unit_attributes.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

// A kind of unit: its side, its characteristics, what it drops.
class UnitData : public AttributableScriptableData {
    REFLECTED(UnitData, AttributableScriptableData)
public:
    // A tool begins a new kind with this: it has health, both speeds and an attack distance, all 0.
    static std::shared_ptr<UnitData> Create();

    // A template refers to a unit by its name, "_unitData": "Player", or to one that has a file of its own by its path.
    static UnitData* FindByName(std::string_view name) {
        if (name.find('/') != name.npos) return nullptr;
        return Cast<UnitData>(&FromReference("configs/units#" + std::string(name)));
    }
};

class UnitsConfig : public BaseConfigWithIds<UnitData> {
    REFLECTED(UnitsConfig, BaseConfigWithIds<UnitData>)
};

class UnitsManager : public Object {
    REFLECTED(UnitsManager, Object)
public:
    UnitData* GetUnitData(int32_t id) const { return id == 0 ? nullptr : _config->GetData(id); }  // or none

    // In the order of the config; the first one of the player is the one that fights duels.
    std::vector<UnitData*> GetPlayerDatas() const { return GetUnitByType(TypeOf<PlayerTypeAttribute>()); }
    std::vector<UnitData*> GetEnemyDatas() const { return GetUnitByType(TypeOf<EnemyTypeAttribute>()); }
    std::vector<UnitData*> GetUnitByType(const Type& type) const;  // also of derived types

private:
    void Construct(Needs needs) { needs(_config); }

    const UnitsConfig* _config = nullptr;
};

}  // namespace game
