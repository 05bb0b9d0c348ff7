/*
 * An event is looked up by its type, and the view found for it is filled with the data, switched
 * on and given its sound. The controller hands over the view it played before, so that the new one
 * can first clear away a predecessor whose type it lists.
 */
#include "game/duel/emojis/gameplay_event_views.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/scene/scene_object.h"
#include "game/presentation/audio/audio_manager.h"
#include "game/ui/framework/data_view.h"

namespace game {

REGISTER(GameplayEventView)
void GameplayEventView::Describe(Fields<GameplayEventView>& fields) {
    FIELDS(_stopedType, _viewType, _baseDataContainer, _soundId);
}

void GameplayEventView::Play(GameplayEventView* lastView, const DataRef& data) {
    // A view that lists its own type goes off and on again here when it is repeated.
    if (lastView && std::ranges::count(_stopedType, lastView->ViewType()) > 0) lastView->Stop();
    _baseDataContainer->Initialize(data);
    GetObject().SetActive(true);
    if (!_soundId.empty()) Legacy::AudioManager::Play(_soundId);
}

void GameplayEventView::Stop() { GetObject().SetActive(false); }

REGISTER(GameplayEventViewController)
void GameplayEventViewController::Describe(Fields<GameplayEventViewController>& fields) { FIELDS(_gameplayEventViews); }

void GameplayEventViewController::OnEnable() {
    WhileEnabled(_gameplayEventsManager->GameplayEvent.Subscribe(
        [this](GameplayEventType type, const DataRef& data) { GameplayEvent(type, data); }));
}

void GameplayEventViewController::GameplayEvent(GameplayEventType type, const DataRef& data) {
    const Ref<GameplayEventView>* view = _gameplayEventViews.Find(type);
    if (!view) return;
    (*view)->Play(_lastType.Get(), data);
    // Events without a view returned above, so they leave the remembered view as it was.
    _lastType = *view;
}

}  // namespace game
