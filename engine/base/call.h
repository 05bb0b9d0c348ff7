#pragma once
// An operation of another object, bound by its name in content:
//
//     "_whenPushed": "#Screen:LoadingScreen.Close"       // LoadingScreen described it with fields.Call<...>("Close")
#include "engine/base/fields.h"

namespace engine {

class Call {
public:
    // Does nothing when none is bound or the object is gone.
    void operator()() const {
        if (Object* target = _target.Get()) _method->call(*target);
    }
    explicit operator bool() const { return static_cast<bool>(_target); }

private:
    friend struct ValueTypeFor<Call>;
    Ref<Object> _target;
    const Method* _method = nullptr;
};

template <>
struct ValueTypeFor<Call> {
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<Call>(Shape::Call);
        type.accepts = [](const Type&) { return true; };
        type.get = [](const void* call) { return static_cast<const Call*>(call)->_target.Get(); };
        type.setReference = [](void* call, Object* target) { static_cast<Call*>(call)->_target = target; };
        type.setMethod = [](void* call, const Method* method) { static_cast<Call*>(call)->_method = method; };
        return type;
    }();
};

}  // namespace engine
