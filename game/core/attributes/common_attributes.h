#pragma once
// Attributes that are used all over the game and differ from their base by their meaning only.
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/value_attributes.h"

namespace game {

ATTRIBUTE(NameAttribute, StringAttribute)  // the display name of an entry
ATTRIBUTE(DescriptionAttribute, StringAttribute)
ATTRIBUTE(PushIconAttribute, StringAttribute)     // the small icon of a local notification
ATTRIBUTE(SetAttribute, StringAttribute)          // the equipment set that an item belongs to
ATTRIBUTE(BonusPercentAttribute, FloatAttribute)  // of a league
ATTRIBUTE(LevelAttribute, IntAttribute)
ATTRIBUTE(MaxLevelAttribute, IntAttribute)
ATTRIBUTE(WeaponAnimationAttribute, IntAttribute)       // which animations go with a weapon
ATTRIBUTE(InitializedEffectAttribute, SignalAttribute)  // the characteristics are final, not being added up

// The item is equipped.
class SelectedStatusAttribute : public SignalAttribute {
    REFLECTED(SelectedStatusAttribute, SignalAttribute)
public:
    virtual std::string_view Name() const { return "Selected"; }
};

}  // namespace game
