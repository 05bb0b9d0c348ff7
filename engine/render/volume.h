#pragma once
// A scene chooses the settings of effects on the whole picture by volumes. A volume counts everywhere while it is
// enabled:
//
//     { "type": "Volume", "settings": [ { "type": "GodRaysVolumeComponent", "enableEffect": true } ] }
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/type.h"
#include "engine/scene/component.h"

namespace engine {

// The settings of one effect. A derived class has `void BlendTowards(const Self& other, float weight)`.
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
