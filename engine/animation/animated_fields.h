#pragma once
// The bones and fields below one object that animations move; animation.h tells how they are named.
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/object.h"
#include "engine/space/math.h"

namespace engine {

class Animation;
class SceneObject;
struct Field;

class AnimatedFields {
public:
    static constexpr int None = -1;

    // The targets of one animation.
    struct Parts {
        Ref<const Animation> animation;
        std::vector<int> targets;  // indices; None for a missing target, which has been logged
        std::vector<vec4> values;  // the buffer into which the animation is sampled
    };
    // Adds targets that are new. The result is valid until the next call.
    Parts& Find(SceneObject& root, const Animation& animation);
    int GetCount() const { return int(_targets.size()); }
    void Clear();

    // The value that the target had when it was found.
    const vec4& GetRest(int index) const { return _targets[index].rest; }
    // The scene object to which the target belongs, or null once that is destroyed.
    SceneObject* GetObject(int index) const { return _targets[index].object.Get(); }
    vec4 Mix(int index, const vec4& from, const vec4& to, float t) const;
    // Does nothing when the target is destroyed.
    void Write(int index, const vec4& value);

private:
    enum class Kind : uint8_t { Position, Rotation, Scale, Active, Field };
    struct Target {
        std::string name;
        Kind kind = Kind::Field;
        Ref<SceneObject> object;
        Ref<Object> owner;  // of the field: a component, or the object's transform
        const Field* field = nullptr;
        vec4 rest{0};
        vec4 written{0};

        bool Resolve(SceneObject& root);
        vec4 Read() const;
    };

    int Find(SceneObject& root, const std::string& name);

    std::vector<Target> _targets;
    std::vector<Parts> _parts;
};

}  // namespace engine
