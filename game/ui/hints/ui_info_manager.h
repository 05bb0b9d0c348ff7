#pragma once
// A hint is a pointer on a screen, such as a hand over a button. It appears on request and goes with the player's next
// touch. A step asks for it by its id, without knowing the screen.
#include <vector>

#include "engine/scene/component.h"
#include "engine/tasks/task.h"
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class InputManager;
class UiInfoManager;

class UiInfoData : public AttributableScriptableData {
    REFLECTED(UiInfoData, AttributableScriptableData)
};

class UiInfoConfig : public BaseConfigWithIds<UiInfoData> {
    REFLECTED(UiInfoConfig, BaseConfigWithIds<UiInfoData>)
};

using UiInfoRef = UIDRef<UiInfoConfig>;

class PlayableUiInfo : public Component {
    REFLECTED(PlayableUiInfo, Component)
    static void Describe(Fields<PlayableUiInfo>& fields);

public:
    const UiInfoRef& Id() const { return _value; }
    void Play();  // In a list that scrolls, the hint is brought into view.
    void Stop();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Construct(Needs needs) { needs(_uiInfoManager, _inputManager); }

    UiInfoRef _value;
    Ref<SceneObject> _info;  // what the player sees

    UiInfoManager* _uiInfoManager = nullptr;
    InputManager* _inputManager = nullptr;
};

class UiInfoManager : public Object {
    REFLECTED(UiInfoManager, Object)
public:
    void RegisterInfo(PlayableUiInfo& hint) { _registredInfo.push_back(&hint); }
    void UnregisterInfo(PlayableUiInfo& hint);

    // Waits at least a frame, and until a hint with this id is enabled; then shows the first one. Only the token ends
    // the wait for a hint that never comes.
    Task<> PlayInfo(UiInfoRef id, CancelToken token = {});

private:
    PlayableUiInfo* Find(const UiInfoRef& id) const;

    std::vector<PlayableUiInfo*> _registredInfo;
};

}  // namespace game
