#pragma once
// The controller opens and closes the panel from which the player sends an emoji during a duel.
#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "engine/tasks/task.h"
#include "engine/tween/tween.h"
#include "game/names.h"

namespace engine {
class AlphaGroup;
class RectTransform;
}  // namespace engine

namespace game {

class Button;
class EventsManager;

namespace Legacy {
class GameManager;
}

class GameplayEmojiController : public Component {
    REFLECTED(GameplayEmojiController, Component)
    static void Describe(Fields<GameplayEmojiController>& fields);

public:
    // A slot calls this when it has sent its emoji.
    void CloseEmoji();
    // The result screen calls this. An open panel closes, because it would lie over the rewards.
    void DisableEmojiButton();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void Construct(Needs needs) { needs(_eventsManager, _gameManager); }
    void OpenEmoji();
    void CloseIfOpen();
    void SetOpen(bool isOpen);
    void Show();
    Task<> ShowButton();

    Ref<Button> _openButton, _closeButton;
    Ref<AlphaGroup> _openButtonCanvasGroup;
    Ref<SceneObject> _emojiPanel;
    Ref<AlphaGroup> _canvasGroup;
    Ref<RectTransform> _window;
    float _duration = 0.25f;  // The window slides in for so many seconds.
    float _moveOffset = 150;  // It begins so far below its place.

    EventsManager* _eventsManager = nullptr;
    const Legacy::GameManager* _gameManager = nullptr;
    Tween _sequence;
    vec2 _targetPosition{0};
};

}  // namespace game
