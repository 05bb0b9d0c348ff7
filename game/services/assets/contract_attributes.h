#pragma once
// Attributes that say what to spawn.
#include "game/core/attributes/attribute.h"
#include "game/core/scene_object_instance.h"
#include "game/services/assets/asset_contract.h"

namespace game {

// Each attribute equals only itself. It raises its events only when it gets another contract.
template <class TAttribute, class T>
class InstantiateContractAttribute : public DistinctValueAttribute<TAttribute, AddressableInstantiateContract<T>> {
public:
    void UpdateValue(AddressableInstantiateContract<T> contract) { this->SetValue(std::move(contract)); }
    void UpdateInstance(const Attribute& other) { this->SetInstance(other); }
    bool Equals(const Attribute& other) const override { return this == &other; }

protected:
    // Content names the contract. Saves leave it out.
    static void Describe(Fields<TAttribute>& fields) {
        fields("_value", &InstantiateContractAttribute::_value, Use::Authored);
    }
};

class SceneObjectContractAttribute
    : public InstantiateContractAttribute<SceneObjectContractAttribute, SceneObjectInstance> {
    REFLECTED(SceneObjectContractAttribute, Attribute)
};

class AttributableSceneObjectContractAttribute
    : public InstantiateContractAttribute<AttributableSceneObjectContractAttribute, AttributableSceneObjectInstance> {
    REFLECTED(AttributableSceneObjectContractAttribute, Attribute)
};

// What shows a cosmetic item.
class ObjectificationAttribute : public InstantiateContractAttribute<ObjectificationAttribute, SceneObject> {
    REFLECTED(ObjectificationAttribute, Attribute)
public:
    bool Equals(const Attribute& other) const override { return Attribute::Equals(other); }
};

}  // namespace game
