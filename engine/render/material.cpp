/*
 * Loads a material's values and keeps its switches sorted, so that IsOn and Switch can search by
 * halves. A changed shader or set of switches raises _shaderVersion.
 */
#include "engine/render/material.h"

#include <algorithm>

#include "engine/base/register.h"
#include "engine/render/texture.h"

namespace engine {

REGISTER(Material)
void Material::Describe(Fields<Material>& fields) {
    fields("shader", &Material::_shader);
    fields("switches", &Material::_switches);
    FIELDS(name, blend, faces, order, writesDepth, testsDepth, depthOffset, isVolume);
    fields("floats", &Material::_floats);
    fields("vectors", &Material::_vectors);
    fields("textures", &Material::_textures);
}
void Material::AfterRead() {
    // Content may list switches in any order, in which a binary search would miss names.
    std::ranges::sort(_switches);
    ++_version;
    ++_shaderVersion;
}

void Material::SetShader(std::string shader) {
    _shader = std::move(shader);
    ++_shaderVersion;
}

bool Material::IsOn(std::string_view name) const {
    return std::binary_search(_switches.begin(), _switches.end(), name);
}

void Material::Switch(std::string_view name, bool on) {
    // Without this, switching on twice would insert a duplicate, and switching off an absent name
    // would erase another one.
    if (IsOn(name) == on) return;
    const auto place = std::lower_bound(_switches.begin(), _switches.end(), name);
    if (on)
        _switches.emplace(place, name);
    else
        _switches.erase(place);
    ++_shaderVersion;
}

}  // namespace engine
