#pragma once
#include <string>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Label;
}

namespace game {

class UnitData;

// Shows one parameter of a unit's health formula, such as what each level adds.
class HealthAttributeParameterView : public Component {
    REFLECTED(HealthAttributeParameterView, Component)
    static void Describe(Fields<HealthAttributeParameterView>& fields);

    void OnEnable() override;

    Ref<UnitData> _unitData;
    std::string _parameterKey;
    Ref<Label> _text;
};

}  // namespace game
