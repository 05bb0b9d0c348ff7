#pragma once
// Panels that show one data object, such as an item, a reward or an offer: a container hands it to one view for each
// thing that is to be seen of it.
#include "game/core/data_ref.h"
#include "game/ui/framework/ui_element.h"

namespace game {

class IDataView {
public:
    virtual ~IDataView() = default;
    // The data that the view accepted last, or none. The view keeps it alive until it accepts other data.
    virtual DataRef LastData() const = 0;
    virtual void Initialize(DataRef data) = 0;
};

// A screen that is told after its show which item, offer or case it is about. Previews fill it through this interface.
class IDataScreen {
public:
    virtual ~IDataScreen() = default;
    virtual void Initialize(DataRef data) = 0;
};

// Derived classes show their part of the data.
class AbstractDataView : public UiElement, public IDataView {
    REFLECTED(AbstractDataView, UiElement, IDataView)
};

class BaseDataContainer : public AbstractDataView {
    REFLECTED(BaseDataContainer, AbstractDataView)
    static void Describe(Fields<BaseDataContainer>& fields);

public:
    DataRef LastData() const override { return _lastData; }
    // Hands the data to the views in their order. A view that throws leaves the later ones with their old data.
    void Initialize(DataRef data) override;

protected:
    std::vector<Ref<AbstractDataView>> _views;
    DataRef _lastData;
};

}  // namespace game
