#pragma once
// The factory puts items into the scene. A piece of loot is a holder with the item's model at its spawn point.
#include "engine/space/rotation.h"
#include "game/core/ids/uid.h"
#include "game/figures/loot/item_instance.h"
#include "game/services/factories/abstract_factory_config.h"

namespace game {

class IReward;
class ItemData;
class ItemsConfig;
class ItemsManager;

class LootFactory : public AbstractFactoryConfig {
    REFLECTED(LootFactory, AbstractFactoryConfig)
    static void Describe(Fields<LootFactory>& fields);

public:
    // Each spawn places the holder exactly there in the world, and returns it one frame later. An item without a model
    // of its own, and a reward that is no item, get the default model.

    // This loot waits for somebody to collect it.
    Task<ItemInstance*> SpawnLoot(std::shared_ptr<IReward> reward, vec3 position, quat rotation,
                                  SceneObject* parent = nullptr);
    Task<ItemInstance*> SpawnLoot(int32_t itemId, int32_t amount, vec3 position, quat rotation,
                                  SceneObject* parent = nullptr);
    // This loot flies to the receiver that the caller gives it.
    Task<ItemInstance*> SpawnTradeLoot(std::shared_ptr<IReward> reward, vec3 position, quat rotation,
                                       SceneObject* parent = nullptr);
    Task<ItemInstance*> SpawnTradeLoot(int32_t itemId, int32_t amount, vec3 position, quat rotation,
                                       SceneObject* parent = nullptr);
    // This loot is only seen. An unknown item is an error.
    Task<ItemInstance*> SpawnDecorativeLoot(const ItemData& data, vec3 position, quat rotation,
                                            SceneObject* parent = nullptr);
    Task<ItemInstance*> SpawnDecorativeLoot(int32_t itemId, vec3 position, quat rotation,
                                            SceneObject* parent = nullptr);
    Task<ItemInstance*> SpawnDecorativeLoot(const ItemData& data, SceneObject& parent);

    void ReleaseUnit(ItemInstance* instance) {
        if (instance) instance->Release();
    }

private:
    using HolderContract = AddressableInstantiateContract<ItemInstance>;
    using ModelContract = AddressableInstantiateContract<AttributableSceneObjectInstance>;
    struct Order {
        HolderContract holder;
        ModelContract model;
        vec3 position;
        quat rotation;
        std::function<void(ItemInstance&)> fill;  // It writes into the holder what the loot is.
    };

    void Construct(Needs needs) { needs(_itemsManager); }
    const ModelContract& GetModelContract(int32_t itemId) const;
    Task<ItemInstance*> SpawnReward(const HolderContract& holder, std::shared_ptr<IReward> reward, vec3 position,
                                    quat rotation, SceneObject* parent);
    Task<ItemInstance*> SpawnHolder(Order order, SceneObject* parent);
    Task<> SetUp(Ref<ItemInstance> holder, Order order);

    Map<UIDRef<ItemsConfig>, ModelContract> _itemObjectsContracts;
    ModelContract _defaultItemObjectContract;
    HolderContract _tradebleItemInstanceContract, _collectableItemInstanceContract, _decorativeItemInstanceContract;
    const ItemsManager* _itemsManager = nullptr;
};

}  // namespace game
