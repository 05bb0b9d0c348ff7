#pragma once
// Views that accept data of any kind and show nothing themselves.
#include <vector>

#include "game/screens/cards/views/item_view.h"

namespace game {

class ConvertersManager;

// The view switches two lists of objects, one on and the other off. It never remembers its data.
class SwitchingView : public AbstractItemView {
    REFLECTED(SwitchingView, AbstractItemView)
    static void Describe(Fields<SwitchingView>& fields);

protected:
    void Switch(bool isOn) const;

private:
    std::vector<Ref<SceneObject>> _objectsToActivate, _objectsToDeactivate;
};

// The view is on when it is given any data at all.
class ActivityView : public SwitchingView {
    REFLECTED(ActivityView, SwitchingView)
public:
    void Initialize(DataRef data) override { Switch(static_cast<bool>(data)); }
};

// The view is on when its data carries a bonus reward.
class BonusRewardExistView : public SwitchingView {
    REFLECTED(BonusRewardExistView, SwitchingView)
public:
    void Initialize(DataRef data) override;
};

// Hands its views what the data stands for: an item's definition (ItemData) or its stack (Item).
class ConverterView : public AbstractItemView {
    REFLECTED(ConverterView, AbstractItemView)
    static void Describe(Fields<ConverterView>& fields);

public:
    void Initialize(DataRef data) override;

private:
    void Construct(Needs needs) { needs(_convertersManager); }

    const Type* _expectedType = nullptr;
    std::vector<Ref<AbstractDataView>> _views;
    const ConvertersManager* _convertersManager = nullptr;
};

}  // namespace game
