#pragma once
// The cards that a view has taken from the asset service for one showing:
//
//     const CancelToken showing = _cards.Restart();
//     for (const auto& reward : rewards) co_await _cards.Add(*_assetsManager, _contract, &parent, reward, showing);
#include <vector>

#include "game/services/assets/asset_contract.h"
#include "game/ui/framework/data_view.h"

namespace game {

class AssetsManager;

class SpawnedViews {
public:
    using Contract = AddressableInstantiateContract<BaseDataContainer>;

    // Hands back the cards of the earlier showing, also those that are still loading. The token ends with the new one.
    CancelToken Restart();
    // Makes a card the parent's last child and lets it show the data. It ends as cancelled when the showing is over.
    Task<> Add(AssetsManager& assets, Contract contract, SceneObject* parent, DataRef data, CancelToken showing);

private:
    struct Card {
        Ref<BaseDataContainer> view;
        Ref<SceneObject> parent;
    };
    using Cards = std::shared_ptr<std::vector<Card>>;  // A load that is under way shares the list.

    static Task<> Load(AssetsManager& assets, Contract contract, SceneObject* parent, DataRef data, CancelToken showing,
                       Cards cards);

    Cards _cards = std::make_shared<std::vector<Card>>();
    CancelSource _showing;
};

}  // namespace game
