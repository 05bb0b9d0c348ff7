#pragma once
// How items change the figures that wear them, in StaticsTag of their definitions. A garment names its template with a
// SceneObjectAttribute; hair and faces name theirs with a SceneObjectContractAttribute.
#include "game/core/attributes/numeric_attributes.h"
#include "game/core/attributes/value_attributes.h"
#include "game/services/assets/asset_contract.h"

namespace game {

class SceneObjectInstance;

// SetValue stores silently. SetInstance raises OnChanged when another attribute of the class has a different value.
template <class TAttribute, class TValue>
class LookAttribute : public AbstractValueAttribute<TAttribute, TValue> {
public:
    void SetValue(TValue value) override { this->_value = std::move(value); }
    void SetInstance(const Attribute& other) override {
        const auto* same = Cast<TAttribute>(&other);
        if (!same || same->Value() == this->_value) return;
        SetValue(same->Value());
        this->OnChanged.Raise(*this);
    }
};

// The triangle groups of the body that a garment hides.
class MeshGroupIdsAttribute : public LookAttribute<MeshGroupIdsAttribute, std::vector<std::string>> {
    REFLECTED(MeshGroupIdsAttribute, Attribute)
};

// The override groups of the body that are seen only with the garment.
class OverrideMeshGroupIdsAttribute : public LookAttribute<OverrideMeshGroupIdsAttribute, std::vector<std::string>> {
    REFLECTED(OverrideMeshGroupIdsAttribute, Attribute)
};

class PhysicsGarmentAttribute
    : public LookAttribute<PhysicsGarmentAttribute, AddressableInstantiateContract<SceneObjectInstance>> {
    REFLECTED(PhysicsGarmentAttribute, Attribute)
};

// A weight from 0 to 100. A face gives it to the blend shape that has the item's name, and a garment for the chest to
// the first one of the hair.
ATTRIBUTE(BlendShapeAttribute, FloatAttribute)

}  // namespace game
