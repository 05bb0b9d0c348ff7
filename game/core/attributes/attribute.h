#pragma once
// An attribute is one typed value, or a marker without any, inside an attribute store (attributable.h). Its class gives
// it its meaning: a store looks attributes up by class and holds one of each.
//
// A marker, and an attribute that differs from its base by its meaning only, cost one line in the header of their
// family:
//
//     ATTRIBUTE(DeathAttribute, Attribute)       // a dead unit
//     ATTRIBUTE(PowerAttribute, FloatAttribute)  // the power rating of an item
//
// The family's .cpp registers them all; therefore the header of one family never includes that of another:
//
//     #include "engine/base/register.h"
//
//     #define REGISTER_FAMILY REGISTER
//     #include "game/combat/combat_attributes.h"
#include <cstdint>
#include <memory>

#include "engine/base/event.h"
#include "engine/base/fields.h"
#include "game/names.h"

namespace game {

class Attribute : public Object {
    REFLECTED(Attribute, Object)
public:
    // Raised after the values have changed. The argument is the attribute itself, unless its class documents another.
    Event<const Attribute&> OnChanged;

    // The object that a store keeps when this attribute is added.
    Attribute& GetInstance() { return *this; }
    // Takes the values of another attribute of this class; any other is ignored.
    virtual void SetInstance(const Attribute& other);
    // A new attribute of the same class that took these values.
    virtual std::shared_ptr<Attribute> CopyInstance() const;

    // Stores and sets compare attributes with this. By default, attributes of the same class are equal.
    virtual bool Equals(const Attribute& other) const;
    virtual int32_t GetHashCode() const;

    // Whether remote files and tables may change it.
    virtual bool IsOverridable() const { return false; }

    // GetType without a virtual call: stores ask each entry for its class.
    const Type& GetClass() const { return _class ? *_class : *(_class = &GetType()); }

    void TriggerChanges() { OnChanged.Raise(*this); }

private:
    mutable const Type* _class = nullptr;
};

// This marker raises OnChanged each time it is set, and passes the attribute that it was set from.
class SignalAttribute : public Attribute {
    REFLECTED(SignalAttribute, Attribute)
public:
    void SetInstance(const Attribute& other) override { OnChanged.Raise(other); }
};

// The base of all attributes that hold one value. A copy shares the held object. SetValue raises both events, even when
// the value is the same.
template <class TAttribute, class TValue>
class ValueHolderAttribute : public Attribute {
public:
    Event<const TValue&> OnValueChanged;  // after OnChanged

    const TValue& Value() const { return _value; }
    virtual void SetValue(TValue value) {
        _value = value;
        TriggerValueChanges(value);
    }
    // All subscribers get this value, also when one of them sets another meanwhile.
    void TriggerValueChanges(const TValue& value) {
        TriggerChanges();
        OnValueChanged.Raise(value);
    }
    void SetInstance(const Attribute& other) override {
        if (const auto* same = Cast<TAttribute>(&other)) SetValue(same->Value());
    }

protected:
    static void Describe(Fields<TAttribute>& fields) { fields("_value", &ValueHolderAttribute::_value); }

    TValue _value{};
};

// The value holder that features derive their attributes from. Saves write its value a second time, as "Value".
//
//     class LastAttackAttribute : public AbstractValueAttribute<LastAttackAttribute, std::shared_ptr<AttackData>> {
//         REFLECTED(LastAttackAttribute, Attribute)
//     };
template <class TAttribute, class TValue>
class AbstractValueAttribute : public ValueHolderAttribute<TAttribute, TValue> {
protected:
    static void Describe(Fields<TAttribute>& fields) {
        ValueHolderAttribute<TAttribute, TValue>::Describe(fields);
        fields("Value", &AbstractValueAttribute::_value, Use::WriteOnly);
    }
};

// A value holder that ignores the value that it already has.
template <class TAttribute, class TValue>
class DistinctValueAttribute : public ValueHolderAttribute<TAttribute, TValue> {
public:
    void SetValue(TValue value) override {
        if (!(value == this->_value)) ValueHolderAttribute<TAttribute, TValue>::SetValue(std::move(value));
    }
};

}  // namespace game

#ifndef REGISTER_FAMILY
#define REGISTER_FAMILY(Class)
#endif
#define ATTRIBUTE(Class, ...)          \
    class Class : public __VA_ARGS__ { \
        REFLECTED(Class, __VA_ARGS__)  \
    public:                            \
        using Base::Base;              \
    };                                 \
    REGISTER_FAMILY(Class)
