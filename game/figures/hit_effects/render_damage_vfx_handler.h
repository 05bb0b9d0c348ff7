#pragma once
// A unit flashes white when it loses health. Its shaders blend toward white by "_Whiteness".
#include <vector>

#include "engine/tasks/task.h"
#include "game/core/attributes/attribute_handler.h"

namespace engine {
class Renderer;
}

namespace game {

class PropertyBlockController;

class RenderDamageVFXHandler : public AttributeHandler {
    REFLECTED(RenderDamageVFXHandler, AttributeHandler)
    static void Describe(Fields<RenderDamageVFXHandler>& fields);

public:
    void SetWhiteness(float value);  // 0 to 1

protected:
    void OnEnable() override;

private:
    void HandleHealthChanges(float health);
    Task<> Flash();

    std::vector<Ref<PropertyBlockController>> _propertyBlockControllers;
    float _duration = 0.5f;  // seconds
    SequenceId _lastRoutine = 0;
    float _lastHealth = 0;
};

// Content can't list the clothes, hair and weapon that a figure gets while the game runs. This component gives all
// renderers below its object the whiteness of one that content does list.
class WhitenessFollower : public Component {
    REFLECTED(WhitenessFollower, Component)
    static void Describe(Fields<WhitenessFollower>& fields);

protected:
    void OnLateUpdate() override;
    void OnDisable() override { Show(0); }

private:
    void Show(float whiteness);

    Ref<Renderer> _leader;
    std::vector<Ref<Renderer>> _whitened;  // They may have left the figure meanwhile.
};

}  // namespace game
