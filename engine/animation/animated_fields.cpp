/*
 * Lets animations move very different things in one way: a bone's transform, an active flag or a
 * described field is read, mixed and written as a vec4. Find turns the target names of an
 * animation into indices of _targets; a name is resolved when it first occurs, and animations that
 * use the same name share its index. The value read at that moment becomes the resting value, so
 * targets have to be found before anything moves them. Mix and Write work by index until Clear,
 * which voids all earlier indices.
 */
#include "engine/animation/animated_fields.h"

#include <algorithm>
#include <cstring>

#include "engine/animation/animation.h"
#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"
#include "engine/space/rotation.h"

namespace engine {

namespace {

vec4 ToVector(const quat& rotation) { return {rotation.x, rotation.y, rotation.z, rotation.w}; }
// The constructor of quat takes w first, whereas the vector keeps it last.
quat ToRotation(const vec4& value) { return {value.w, value.x, value.y, value.z}; }

// Values travel in a vec4, so a run of floats has to fit into its 16 bytes, or the copies below
// would run past its end.
bool IsAnimatable(const ValueType& type) {
    return type.shape == Shape::Bool || type.shape == Shape::Integer || type.shape == Shape::Float ||
           (type.shape == Shape::Floats && type.size <= sizeof(vec4));
}

// Numbers of any kind as a run of floats and back.
vec4 ReadField(const ValueType& type, const void* from) {
    vec4 value(0);
    if (type.shape == Shape::Floats) {
        std::memcpy(&value, from, type.size);
    } else if (type.shape == Shape::Float) {
        value.x = type.size == sizeof(float) ? *static_cast<const float*>(from)
                                             : static_cast<float>(*static_cast<const double*>(from));
    } else {
        int64_t whole = 0;
        std::memcpy(&whole, from, type.size);
        const size_t unused = 64 - 8 * type.size;
        // Extends the sign: a one-byte -1 arrives as 255 in the zeroed 64 bits, and shifting by 56
        // to the left and back makes it -1 again.
        if (type.isSigned) whole = whole << unused >> unused;
        value.x = static_cast<float>(whole);
    }
    return value;
}
void WriteField(const ValueType& type, void* to, const vec4& value) {
    if (type.shape == Shape::Floats) {
        std::memcpy(to, &value, type.size);
    } else if (type.shape == Shape::Float) {
        if (type.size == sizeof(float))
            *static_cast<float*>(to) = value.x;
        else
            *static_cast<double*>(to) = value.x;
    } else {
        // Rounds, because cutting off would still give 2 when a mix has reached 2.9 on its way to
        // 3. A flag is on from one half.
        const int64_t whole = type.shape == Shape::Bool ? value.x >= 0.5f : std::llround(value.x);
        std::memcpy(to, &whole, type.size);
    }
}

}  // namespace

bool AnimatedFields::Target::Resolve(SceneObject& root) {
    std::string_view path = name;
    // "Panel:CanvasGroup._alpha" is split into the field "_alpha", the path "Panel" and the
    // component "CanvasGroup".
    const size_t dot = path.rfind('.');
    if (dot == path.npos) return false;
    const std::string_view what = path.substr(dot + 1);
    path = path.substr(0, dot);
    std::string_view component;
    if (const size_t colon = path.find(':'); colon != path.npos) {
        component = path.substr(colon + 1);
        path = path.substr(0, colon);
    }

    SceneObject* found = path.empty() ? &root : root.Find(path);
    if (!found && !path.empty()) found = root.FindBelow(path);
    if (!found) return false;
    object = found;

    if (component.empty()) {
        constexpr std::pair<std::string_view, Kind> Known[] = {{"position", Kind::Position},
                                                               {"rotation", Kind::Rotation},
                                                               {"scale", Kind::Scale},
                                                               {"active", Kind::Active}};
        for (const auto& [known, knownKind] : Known) {
            if (what != known) continue;
            kind = knownKind;
            return true;
        }
        // Other names without a component are looked up among the described fields of the
        // transform. The kind then keeps its default, Field.
        owner = &found->GetTransform();
    } else {
        for (const auto& candidate : found->GetComponents())
            if (candidate->GetType().name == component) owner = candidate.get();
    }
    if (!owner) return false;
    field = owner->GetType().FindField(what);
    return field && IsAnimatable(*field->type);
}

vec4 AnimatedFields::Target::Read() const {
    const Transform& transform = object->GetTransform();
    switch (kind) {
        case Kind::Position:
            return vec4(transform.GetLocalPosition(), 0);
        case Kind::Rotation:
            return ToVector(transform.GetLocalRotation());
        case Kind::Scale:
            return vec4(transform.GetLocalScale(), 0);
        case Kind::Active:
            return vec4(object->IsActiveSelf());
        case Kind::Field:
            break;
    }
    return ReadField(*field->type, field->In(owner.GetObject()));
}

AnimatedFields::Parts& AnimatedFields::Find(SceneObject& root, const Animation& animation) {
    for (Parts& parts : _parts)
        if (parts.animation == &animation) return parts;
    // Entries whose animation is gone are dropped when a new animation comes. Their targets stay,
    // so that indices held elsewhere remain right.
    std::erase_if(_parts, [](const Parts& parts) { return !parts.animation; });
    Parts parts{&animation, {}, {}};
    // A missing target takes its place as None, which keeps targets[i] and values[i] in step with
    // the animation's own list.
    for (const std::string& name : animation.GetTargets()) parts.targets.push_back(Find(root, name));
    parts.values.resize(parts.targets.size());
    return _parts.emplace_back(std::move(parts));
}

void AnimatedFields::Clear() {
    _targets.clear();
    _parts.clear();
}

int AnimatedFields::Find(SceneObject& root, const std::string& name) {
    const auto same = std::find_if(_targets.begin(), _targets.end(), [&](auto& target) { return target.name == name; });
    if (same != _targets.end()) return int(same - _targets.begin());
    Target target;
    target.name = name;
    if (!target.Resolve(root)) {
        Log::Warning("an animation of " + root.GetPath() + " finds no \"" + name + "\"");
        return None;
    }
    // As both start equal, Write leaves a field alone until an animation gives it another value.
    target.rest = target.written = target.Read();
    _targets.push_back(std::move(target));
    return GetCount() - 1;
}

vec4 AnimatedFields::Mix(int index, const vec4& from, const vec4& to, float t) const {
    if (t <= 0) return from;
    if (t >= 1) return to;
    const Target& target = _targets[index];
    if (target.kind == Kind::Rotation) return ToVector(Nlerp(ToRotation(from), ToRotation(to), t));
    if (target.kind == Kind::Active) return t < 0.5f ? from : to;
    return from + (to - from) * t;
}

void AnimatedFields::Write(int index, const vec4& value) {
    Target& target = _targets[index];
    if (!target.object) return;
    Transform& transform = target.object->GetTransform();
    switch (target.kind) {
        case Kind::Position:
            return transform.SetLocalPosition(vec3(value));
        case Kind::Rotation:
            return transform.SetLocalRotation(ToRotation(value));
        case Kind::Scale:
            return transform.SetLocalScale(vec3(value));
        case Kind::Active:
            return target.object->SetActive(value.x >= 0.5f);
        case Kind::Field:
            break;
    }
    Object* owner = target.owner.Get();
    // The component may be gone while its object lives. Skipping an unchanged value spares the
    // afterRead calls, so what other code puts into the field stays until the animated value
    // changes.
    if (!owner || value == target.written) return;
    target.written = value;
    WriteField(*target.field->type, target.field->In(owner), value);
    const Type& type = owner->GetType();
    // Goes from level 0 to the type's own depth, so that the reaction of a base class isn't
    // missed.
    for (int level = 0; level <= type.depth; ++level)
        if (const auto afterRead = type.ancestors[level]->afterRead) afterRead(*owner);
}

}  // namespace engine
