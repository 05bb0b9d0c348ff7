#pragma once
#include "game/core/attributes/attribute_handler.h"

namespace game {

namespace Legacy {
class HPPanel;
}
class HealthAttribute;

// Shows a fighter's health on his panel, and marks him as dead when nothing is left of it.
class HealthAttributeHandler : public AttributeHandler {
    REFLECTED(HealthAttributeHandler, AttributeHandler)
    static void Describe(Fields<HealthAttributeHandler>& fields);

protected:
    void OnEnable() override;

private:
    Task<> Follow(CancelToken untilDisabled);
    HealthAttribute& GetHealth() const;
    bool IsHealthKnown() const;
    void OnHealthValueChanged();

    Ref<Legacy::HPPanel> _hPPanel;  // or none
};

}  // namespace game
