#pragma once
// The bases of the item views. Each view shows one thing about an item, a reward, a case or an offer, and changes nothing
// in the game. The templates in content/ui/items combine them into cards, tiles and rows (docs/ui.md).
#include <string>

#include "game/core/attributes/attributable.h"
#include "game/ui/framework/data_view.h"

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace game {

class AbstractItemView : public AbstractDataView {
    REFLECTED(AbstractItemView, AbstractDataView)
public:
    DataRef LastData() const override { return _lastData; }

protected:
    // Returns 0 for a store without an id.
    static int32_t GetItemId(const IAttributable& item);

    // These lay out the row in which the label stands, because its text has another width now.
    static void RebuildLayout(const Label& label);
    Task<> RebuildLayoutNextFrame(Ref<Label> label);

    DataRef _lastData;
};

// The view shows an attribute store and then remembers it. It ignores any other data.
class AttributableView : public AbstractItemView {
    REFLECTED(AttributableView, AbstractItemView)
public:
    void Initialize(DataRef data) override;

protected:
    virtual void Show(const IAttributable& item) = 0;
};

// The same, but the view remembers the store before it shows it.
class RememberFirstView : public AttributableView {
    REFLECTED(RememberFirstView, AttributableView)
public:
    void Initialize(DataRef data) override;
};

// The fields of the views that write one number between a prefix and a suffix.
class NumberLabel {
protected:
    template <class TOwner>
    static void DescribeNumber(Fields<TOwner>& fields) {
        fields("_amountLabel", &NumberLabel::_amountLabel)("_hideSingleItem", &NumberLabel::_hideSingleItem);
        fields("_prefix", &NumberLabel::_prefix)("_suffix", &NumberLabel::_suffix);
    }

    // `tested` is the value by which _hideSingleItem decides.
    void Write(int32_t number, float tested) const;
    void Write(float number, float tested) const;
    template <class TNumber>
    void Write(TNumber number) const {
        Write(number, static_cast<float>(number));
    }
    bool IsHidden(float tested) const { return _hideSingleItem && tested <= 1; }

    Ref<Label> _amountLabel;
    std::string _prefix, _suffix;
    bool _hideSingleItem = false;  // The label stays empty for a value of 1 or less.
};

class AttributableNumberView : public AttributableView, public NumberLabel {
    REFLECTED(AttributableNumberView, AttributableView)
    static void Describe(Fields<AttributableNumberView>& fields);
};

}  // namespace game
