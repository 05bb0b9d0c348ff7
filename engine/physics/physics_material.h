#pragma once
#include "engine/base/object.h"

namespace engine {

// What a collider is made of, as far as it slides and bounces. Also tells effects and sounds what was hit.
class PhysicsMaterial : public Object {
    REFLECTED(PhysicsMaterial, Object)
    static void Describe(Fields<PhysicsMaterial>& fields);

public:
    float friction = 0.6f;  // of two that touch, both factors are multiplied
    float bounciness = 0;   // 0 to 1, likewise
};

}  // namespace engine
