#pragma once
// The attributes of the items that stand for the wall's levels (content/configs/items/walls.json). Nobody owns such an
// item. It gives its level a name and a plaque, and its balance too where the level's preset asks for that.
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/items/item_attributes.h"
#include "game/wall_meta/wall_materials.h"

namespace game {

// ---- Under StaticsTag.

class WallItemTypeAttribute : public ItemTypeAttribute {
    REFLECTED(WallItemTypeAttribute, ItemTypeAttribute)
public:
    bool Equals(const Attribute& other) const override { return &other.GetClass() == &GetClass(); }
};

class WallLevelAttribute : public IntAttribute {
    REFLECTED(WallLevelAttribute, IntAttribute)
};

// The background of the plaque that tells of a shot through a block of this level.
class WallHitPlaqueAttribute : public SpriteAttribute {
    REFLECTED(WallHitPlaqueAttribute, SpriteAttribute)
public:
    void SetInstance(const Attribute& other) override;
};

// ---- Under CharacteristicsTag.

// The reduction is in percent.
class WallDamageReductionAttribute : public FloatAttribute {
    REFLECTED(WallDamageReductionAttribute, FloatAttribute)
};

class WallPartAttribute : public Attribute, public WallPartStats {
    REFLECTED(WallPartAttribute, Attribute)
    static void Describe(Fields<WallPartAttribute>& fields);

public:
    WallPartAttribute();

    WallPartStats ToStats() const { return *this; }
    void FromStats(const WallPartStats& stats);
    void SetInstance(const Attribute& other) override;
};

class WallLowerPartAttribute : public WallPartAttribute {
    REFLECTED(WallLowerPartAttribute, WallPartAttribute)
};
class WallUpperPartAttribute : public WallPartAttribute {
    REFLECTED(WallUpperPartAttribute, WallPartAttribute)
};

}  // namespace game
