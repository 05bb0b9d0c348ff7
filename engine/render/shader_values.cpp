/*
 * Stores values by name in four maps: floats, vectors, textures and arrays of vectors. Colours are
 * kept as vectors and matrices as arrays. The maps are independent, so setting a name in one
 * leaves the same name in another. Each change raises a version by which readers can tell that
 * their copy is old, even when the new value equals the old one.
 */
#include "engine/render/shader_values.h"

#include <algorithm>
#include <glm/gtc/type_ptr.hpp>

#include "engine/render/texture.h"

namespace engine {

float ShaderValues::GetFloat(std::string_view name) const {
    const float* value = _floats.Find(name);
    return value ? *value : 0;
}
glm::vec4 ShaderValues::GetVector(std::string_view name) const {
    const glm::vec4* value = _vectors.Find(name);
    return value ? *value : glm::vec4(0);
}
Color ShaderValues::GetColor(std::string_view name) const {
    const glm::vec4 value = GetVector(name);
    return {value.r, value.g, value.b, value.a};
}
// Null also comes back for a name that was set to null, for which Has is still true.
Texture* ShaderValues::GetTexture(std::string_view name) const {
    const Ref<Texture>* texture = _textures.Find(name);
    return texture ? texture->Get() : nullptr;
}
bool ShaderValues::Has(std::string_view name) const {
    return _floats.Contains(name) || _vectors.Contains(name) || _textures.Contains(name) || _arrays.Contains(name);
}

// Versions are left out, since equal contents can have different histories.
bool ShaderValues::HasSameValues(const ShaderValues& other) const {
    return std::ranges::equal(_floats, other._floats) && std::ranges::equal(_vectors, other._vectors) &&
           std::ranges::equal(_textures, other._textures) && std::ranges::equal(_arrays, other._arrays);
}

void ShaderValues::SetFloat(std::string_view name, float value) {
    _floats[name] = value;
    ++_version;
}
void ShaderValues::SetVector(std::string_view name, const glm::vec4& value) {
    _vectors[name] = value;
    ++_version;
}
void ShaderValues::SetTexture(std::string_view name, Texture* texture) {
    _textures[name] = texture;
    ++_version;
}
void ShaderValues::SetVectors(std::string_view name, std::span<const glm::vec4> values) {
    _arrays[name].assign(values.begin(), values.end());
    ++_version;
}
// The four columns follow each other in memory, so they can be read as an array of four vectors.
void ShaderValues::SetMatrix(std::string_view name, const glm::mat4& matrix) { SetVectors(name, {&matrix[0], 4}); }
void ShaderValues::Remove(std::string_view name) {
    _floats.Remove(name);
    _vectors.Remove(name);
    _textures.Remove(name);
    _arrays.Remove(name);
    ++_version;
}
void ShaderValues::Clear() {
    _floats.clear();
    _vectors.clear();
    _textures.clear();
    _arrays.clear();
    // Counts on instead of starting over, so that an old version number can't match again.
    ++_version;
}

// The span points into the maps and is good only until the value is changed or removed. A float
// hides a vector of the same name, and a vector hides an array. A matrix gives 4 * 4 = 16 floats.
std::span<const float> ShaderValues::FindNumbers(std::string_view name) const {
    if (const float* value = _floats.Find(name)) return {value, 1};
    if (const glm::vec4* value = _vectors.Find(name)) return {glm::value_ptr(*value), 4};
    if (const auto* values = _arrays.Find(name)) return {glm::value_ptr(values->front()), values->size() * 4};
    return {};
}

}  // namespace engine
