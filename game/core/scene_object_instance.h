#pragma once
// Scene objects that the asset service makes from an asset and takes back.
#include <string>

#include "engine/scene/component.h"
#include "game/core/attributes/attributable.h"

namespace game {

class IAssetInstance {
public:
    virtual ~IAssetInstance() = default;

    // Told when the instance is handed back; the asset service then keeps it for the next user.
    Event<IAssetInstance&> OnReleased;
    virtual SceneObject& AssetObject() const = 0;

    // ---- set by the asset service

    std::string AssetGUID;  // the asset it was made from
    Subscription returnsToPool;
    bool isPooled = false;  // it waits for its next user
};

class SceneObjectInstance : public Component, public IAssetInstance {
    REFLECTED(SceneObjectInstance, Component, IAssetInstance)
public:
    SceneObject& AssetObject() const override { return GetObject(); }
    virtual void Release() { OnReleased.Raise(*this); }
};

// A spawned object that is an attribute store: units, devices, projectiles, loot.
class AttributableSceneObjectInstance : public SceneObjectInstance, public IAttributable {
    REFLECTED(AttributableSceneObjectInstance, SceneObjectInstance, IAttributable)
    static void Describe(Fields<AttributableSceneObjectInstance>& fields);

public:
    // Takes over the values of a config entry, except what it is (StaticsTag) and its run-time values (DynamicsTag).
    void ApplyDataAttributes(const IAttributable& data);
};

}  // namespace game
