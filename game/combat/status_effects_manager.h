#pragma once
// What status effects there are, and their values: content/configs/status_effects.json.
#include "game/core/ids/base_config_with_ids.h"

namespace game {

class StatusEffectData : public AttributableScriptableData {
    REFLECTED(StatusEffectData, AttributableScriptableData)
};

class StatusEffectsConfig : public BaseConfigWithIds<StatusEffectData> {
    REFLECTED(StatusEffectsConfig, BaseConfigWithIds<StatusEffectData>)
};

class StatusEffectsManager : public Object {
    REFLECTED(StatusEffectsManager, Object)
public:
    // Returns none when there is no such effect.
    const StatusEffectData* GetStatusEffectData(int32_t id) const { return _config->GetData(id); }

private:
    void Construct(Needs needs) { needs(_config); }
    StatusEffectsConfig* _config = nullptr;
};

}  // namespace game
