#pragma once
#include "engine/base/object.h"

namespace engine {

// Says how a collider slides and bounces. Effects and sounds also tell by it what was hit.
class PhysicsMaterial : public Object {
    REFLECTED(PhysicsMaterial, Object)
    static void Describe(Fields<PhysicsMaterial>& fields);

public:
    float friction = 0.6f;  // Where two colliders touch, their values are multiplied.
    float bounciness = 0;   // 0 to 1; multiplied in the same way
};

}  // namespace engine
