#pragma once
// Panels that show one data object, such as an item, a reward or an offer: a container hands it to one view for each
// thing that is to be seen of it.
#include "game/ui/ui_element.h"

namespace game {

class IDataView {
public:
    virtual ~IDataView() = default;
    virtual Object* LastData() const = 0;
    virtual void Initialize(Object* data) = 0;
};

// Derived classes show their part of the data.
class AbstractDataView : public UiElement, public IDataView {
    REFLECTED(AbstractDataView, UiElement, IDataView)
};

class BaseDataContainer : public AbstractDataView {
    REFLECTED(BaseDataContainer, AbstractDataView)
    static void Describe(Fields<BaseDataContainer>& fields);

public:
    Object* LastData() const override { return _lastData.Get(); }
    void Initialize(Object* data) override;

private:
    std::vector<Ref<AbstractDataView>> _views;
    Ref<Object> _lastData;
};

}  // namespace game
