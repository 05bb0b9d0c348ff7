#pragma once
// Views of what an item's next level adds to a characteristic. They don't look at the item's maximum level.
// _hideSingleItem tests the present value, not the gain.
#include "game/screens/cards/views/item_view.h"

namespace game {

// Without a gain, the label is empty and the panel behind it is passive.
class PanelGainView : public AttributableNumberView {
    REFLECTED(PanelGainView, AttributableNumberView)
    static void Describe(Fields<PanelGainView>& fields);

protected:
    template <class TAttribute>
    void ShowGain(const IAttributable& item) const;

private:
    Ref<Image> _panel;
    Ref<Sprite> _activePanel, _passivePanel;
};

class AttributableDamageDeltaView : public PanelGainView {
    REFLECTED(AttributableDamageDeltaView, PanelGainView)
    void Show(const IAttributable& item) override;
};

class AttributableAimDeltaView : public PanelGainView {
    REFLECTED(AttributableAimDeltaView, PanelGainView)
    void Show(const IAttributable& item) override;
};

class AttributableHeathDeltaView : public AttributableNumberView {
    REFLECTED(AttributableHeathDeltaView, AttributableNumberView)
    void Show(const IAttributable& item) override;
};

class AttributablePowerDeltaView : public AttributableNumberView {
    REFLECTED(AttributablePowerDeltaView, AttributableNumberView)
    void Show(const IAttributable& item) override;
};

}  // namespace game
