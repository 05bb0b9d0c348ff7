#pragma once
#include <memory>

#include "game/core/attributes/attribute.h"
#include "game/items/prices/price.h"

namespace game {

// What an entry costs: a card's upgrade, a level.
class PriceAttribute : public Attribute {
    REFLECTED(PriceAttribute, Attribute)
    static void Describe(Fields<PriceAttribute>& fields);

public:
    Event<const std::shared_ptr<IPrice>&> OnValueChanged;  // after OnChanged

    PriceAttribute() = default;
    explicit PriceAttribute(std::shared_ptr<IPrice> price) : _value(std::move(price)) {}

    const std::shared_ptr<IPrice>& Value() const { return _value; }
    // Tells only when it is another one.
    void SetValue(std::shared_ptr<IPrice> price);
    // Shares the other's price.
    void SetInstance(const Attribute& other) override;
    // It equals only itself.
    bool Equals(const Attribute& other) const override { return this == &other; }
    bool IsOverridable() const override { return true; }

private:
    std::shared_ptr<IPrice> _value;
};

}  // namespace game
