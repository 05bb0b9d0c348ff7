/*
 * Builds loot out of two assets, a holder for the kind of loot and a model for the item. The
 * public spawn methods choose both contracts and a function that records the reward or the item,
 * and SpawnHolder receives them as one order. It fetches the holder, lets SetUp add the model and
 * fill the attributes, and then puts the holder under its final parent. If the set-up fails, the
 * holder is released before the exception travels on.
 */
#include "game/figures/loot/loot_factory.h"

#include <stdexcept>

#include "engine/base/register.h"
#include "engine/content/entries.h"
#include "game/combat/combat_attributes.h"
#include "game/core/attributes/tags.h"
#include "game/items/item_attributes.h"
#include "game/items/items_manager.h"
#include "game/items/rewards/reward_attributes.h"
#include "game/items/rewards/rewards.h"

namespace game {

REGISTER(LootFactory)
void LootFactory::Describe(Fields<LootFactory>& fields) {
    fields("_itemObjectsContracts", &LootFactory::_itemObjectsContracts, Use::Authored, &Gathered);
    FIELDS(_defaultItemObjectContract, _tradebleItemInstanceContract, _collectableItemInstanceContract);
    FIELDS(_decorativeItemInstanceContract);
}

template <class TAttribute>
static void SetIfPresent(ItemInstance& holder, ValueOf<TAttribute> value) {
    // A holder without the attribute is left as it is. Its content must therefore declare each
    // attribute that the loot is to carry.
    if (auto* attribute = holder.GetAttribute<VariablesTag, TAttribute>()) attribute->SetValue(std::move(value));
}

const LootFactory::ModelContract& LootFactory::GetModelContract(int32_t itemId) const {
    const ModelContract* contract = _itemObjectsContracts.Find(itemId);
    return contract ? *contract : _defaultItemObjectContract;
}

// ---- loot with a reward

Task<ItemInstance*> LootFactory::SpawnLoot(std::shared_ptr<IReward> reward, vec3 position, quat rotation,
                                           SceneObject* parent) {
    return SpawnReward(_collectableItemInstanceContract, std::move(reward), position, rotation, parent);
}

Task<ItemInstance*> LootFactory::SpawnLoot(int32_t itemId, int32_t amount, vec3 position, quat rotation,
                                           SceneObject* parent) {
    return SpawnLoot(Make<ItemReward>(itemId, amount), position, rotation, parent);
}

Task<ItemInstance*> LootFactory::SpawnTradeLoot(std::shared_ptr<IReward> reward, vec3 position, quat rotation,
                                                SceneObject* parent) {
    return SpawnReward(_tradebleItemInstanceContract, std::move(reward), position, rotation, parent);
}

Task<ItemInstance*> LootFactory::SpawnTradeLoot(int32_t itemId, int32_t amount, vec3 position, quat rotation,
                                                SceneObject* parent) {
    return SpawnTradeLoot(Make<ItemReward>(itemId, amount), position, rotation, parent);
}

Task<ItemInstance*> LootFactory::SpawnReward(const HolderContract& holder, std::shared_ptr<IReward> reward,
                                             vec3 position, quat rotation, SceneObject* parent) {
    const auto* items = Cast<ItemReward>(reward.get());
    const ModelContract& model = items ? GetModelContract(items->ItemId()) : _defaultItemObjectContract;
    // The function owns a share of the reward, because it runs only after the assets have arrived,
    // when the caller may have dropped its own.
    const auto fill = [reward](ItemInstance& instance) { SetIfPresent<RewardAttribute>(instance, reward); };
    return SpawnHolder({holder, model, position, rotation, fill}, parent);
}

// ---- decorative loot

Task<ItemInstance*> LootFactory::SpawnDecorativeLoot(const ItemData& data, vec3 position, quat rotation,
                                                     SceneObject* parent) {
    // Only the number is captured. The function runs after the waits, when the reference to the
    // data may no longer be valid.
    const int32_t itemId = data.Id();
    const auto fill = [itemId](ItemInstance& instance) { SetIfPresent<ItemAttribute>(instance, itemId); };
    return SpawnHolder({_decorativeItemInstanceContract, GetModelContract(itemId), position, rotation, fill}, parent);
}

Task<ItemInstance*> LootFactory::SpawnDecorativeLoot(int32_t itemId, vec3 position, quat rotation,
                                                     SceneObject* parent) {
    const ItemData* data = _itemsManager->GetItemData(itemId);
    if (!data) throw std::invalid_argument("there is no item " + std::to_string(itemId));
    co_return co_await SpawnDecorativeLoot(*data, position, rotation, parent);
}

Task<ItemInstance*> LootFactory::SpawnDecorativeLoot(const ItemData& data, SceneObject& parent) {
    // The loot takes the parent's place and rotation in the world, and also becomes its child.
    return SpawnDecorativeLoot(data, parent.GetTransform().GetPosition(), parent.GetTransform().GetRotation(), &parent);
}

// ---- all kinds

Task<ItemInstance*> LootFactory::SpawnHolder(Order order, SceneObject* parent) {
    // Both assets are requested before the first wait, so the request for the model doesn't have
    // to wait for the holder.
    GetAssets().EnqueueContract(order.model);
    GetAssets().EnqueueContract(order.holder);
    const Ref<ItemInstance> holder =
        co_await GetAssets().GetAsset(order.holder, parent ? parent : &GetSpawnContainer());
    // A missing holder gives null, while a failure during the set-up throws. Callers have to
    // expect both.
    if (!holder) co_return nullptr;
    try {
        co_await SetUp(holder, std::move(order));
    } catch (...) {
        // Without this a half-built holder would stay in the scene. Its Release also hands back
        // the model if SetUp had already recorded it.
        ReleaseUnit(holder.Get());
        throw;
    }
    // Without a parent the holder leaves the spawn container here.
    holder->GetObject().SetParent(parent);
    co_await StartOfFrame();
    co_return holder.Get();
}

Task<> LootFactory::SetUp(Ref<ItemInstance> holder, Order order) {
    // The model hangs on this point, so a holder that lacks it can't be used at all.
    const Ref<Transform> spawnPoint = holder->GetValue<ParametersTag, SpawnPointAttribute>();
    if (!spawnPoint) throw std::runtime_error("the loot " + holder->AssetGUID + " has no SpawnPointAttribute");
    const Ref<SceneObjectInstance> model = co_await GetAssets().GetAsset(order.model, &spawnPoint->GetObject());
    holder->GetTransform().SetPositionAndRotation(order.position, order.rotation);
    // A pooled model may still have the offset and rotation of its last use. Zero puts it exactly
    // on the spawn point.
    model->GetTransform().SetLocalPosition(vec3(0));
    model->GetTransform().SetLocalRotation(NoRotation);
    // ItemInstance::ReleaseModel finds the model through this attribute when the loot ends.
    SetIfPresent<SceneObjectInstanceAttribute>(*holder, model);
    // The content comes last, so whoever reacts to it finds the loot placed and its model
    // recorded.
    order.fill(*holder);
}

}  // namespace game
