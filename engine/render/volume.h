#pragma once
// A scene chooses the settings of effects on the whole picture by volumes. A volume counts everywhere while it is
// enabled:
//
//     { "type": "Volume", "settings": [ { "type": "GodRaysVolumeComponent", "enableEffect": true } ] }
//
// It overrides only the settings that it names. The others keep what the volumes below it gave them, or their defaults.
#include <algorithm>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/type.h"
#include "engine/scene/component.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

// One setting of an effect.
template <class T>
struct VolumeParameter {
    T value{};
    bool isOverridden = false;  // Content sets it by naming the setting.

    operator const T&() const { return value; }
    void Clamp(T least, T most) { value = std::clamp(value, least, most); }

    // A switch has no values in between, so it follows every volume that has any weight.
    void BlendTowards(const VolumeParameter& other, float share) {
        if (!other.isOverridden) return;
        if constexpr (std::is_same_v<T, bool>)
            value = other.value;
        else if constexpr (std::is_integral_v<T>)
            value = T(Lerp(float(value), float(other.value), share));
        else
            value = Lerp(value, other.value, share);
    }
};

// Content writes a parameter like an optional value.
template <class T>
struct ValueTypeFor<VolumeParameter<T>> {
    using Parameter = VolumeParameter<T>;
    static constexpr ValueType value = [] {
        ValueType type = detail::Basic<Parameter>(Shape::Optional);
        type.element = &ValueTypeFor<T>::value;
        type.count = [](const void* one) -> size_t { return static_cast<const Parameter*>(one)->isOverridden; };
        type.data = [](void* one) -> void* { return &static_cast<Parameter*>(one)->value; };
        type.resize = [](void* one, size_t count) { static_cast<Parameter*>(one)->isOverridden = count > 0; };
        return type;
    }();
};

// The parameters of one effect. A derived class has `void BlendTowards(const Self& other, float share)`, which blends
// each of them.
class VolumeSettings : public Object {
    REFLECTED(VolumeSettings, Object)
};

class Volume : public Component {
    REFLECTED(Volume, Component)
    static void Describe(Fields<Volume>& fields);

public:
    float weight = 1;    // 0 to 1: how far it moves the settings from those of the volumes below it to its own
    float priority = 0;  // greater is blended in later
    std::vector<std::shared_ptr<VolumeSettings>> settings;

    // The defaults of this class with all enabled volumes blended in; none when no volume has such settings.
    template <class T>
    static std::optional<T> GetBlended() {
        std::optional<T> blended;
        for (const Volume* volume : GetByPriority())
            for (const auto& one : volume->settings)
                if (const T* own = Cast<T>(one.get())) {
                    if (!blended) blended.emplace();
                    blended->BlendTowards(*own, std::min(volume->weight, 1.f));
                }
        return blended;
    }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static std::vector<const Volume*> GetByPriority();  // those that have any weight
};

}  // namespace engine
