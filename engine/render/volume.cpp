/*
 * Enters volumes in a list of the current Graphics while they are enabled, and sorts those with
 * weight by priority on each request.
 */
#include "engine/render/volume.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/graphics.h"

namespace engine {

REGISTER(VolumeSettings)

REGISTER(Volume)
void Volume::Describe(Fields<Volume>& fields) { FIELDS(weight, priority, settings); }

void Volume::OnEnable() { Graphics::Current()._volumes.push_back(this); }
void Volume::OnDisable() { std::erase(Graphics::Current()._volumes, this); }

std::vector<const Volume*> Volume::GetByPriority() {
    std::vector<const Volume*> volumes;
    // The upper bound puts a volume behind those of equal priority, so of two equals the one
    // enabled later is blended later.
    for (const Volume* volume : Graphics::Current()._volumes)
        if (volume->weight > 0)
            volumes.insert(std::ranges::upper_bound(volumes, volume->priority, {}, &Volume::priority), volume);
    return volumes;
}

}  // namespace engine
