/*
 * Tracks the cards of one showing and gives them back when the next begins. Restart cancels the
 * old token and releases the listed cards, while a load still under way notices the cancelled
 * token and releases its own card.
 */
#include "game/screens/shop/views/spawned_views.h"

#include "game/services/assets/assets_manager.h"

namespace game {

CancelToken SpawnedViews::Restart() {
    std::exchange(_showing, {}).Cancel();
    // A card hands itself back when its screen is hidden, and may serve another parent by now.
    for (const auto& [view, parent] : std::exchange(*_cards, {}))
        if (view && view->GetObject().GetParent() == parent.Get()) view->Release();
    return _showing.GetToken();
}

Task<> SpawnedViews::Add(AssetsManager& assets, Contract contract, SceneObject* parent, DataRef data,
                         CancelToken showing) {
    return Load(assets, std::move(contract), parent, std::move(data), std::move(showing), _cards);
}

// Static, with a shared list, so a load in progress does not depend on the SpawnedViews object
// still existing.
Task<> SpawnedViews::Load(AssetsManager& assets, Contract contract, SceneObject* parent, DataRef data,
                          CancelToken showing, Cards cards) {
    assets.EnqueueContract(contract);
    BaseDataContainer* const view = co_await assets.GetAsset(contract, parent);
    // Release must precede Check, which ends the task here when the showing is over.
    if (view && showing.IsCancelled()) view->Release();
    showing.Check();
    if (!view) co_return;
    SceneObject& object = view->GetObject();
    cards->push_back({view, object.GetParent()});
    view->Initialize(std::move(data));
    object.SetSiblingIndex(std::numeric_limits<int>::max());
}

}  // namespace game
