#pragma once
// Named numbers, colours and textures that shaders read. Renderers and materials have their own, and Graphics::values
// holds those for everything. A shader asks the renderer first, then the material and then Graphics. When none of them
// knows the name, it uses the default that it states itself.
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>
#include <span>
#include <string>
#include <vector>

#include "engine/base/map.h"
#include "engine/base/object.h"
#include "engine/space/color.h"

namespace engine {

class Texture;

class ShaderValues {
public:
    // For an unknown name these return 0 or null.
    float GetFloat(std::string_view name) const;
    glm::vec4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Texture* GetTexture(std::string_view name) const;
    bool Has(std::string_view name) const;

    void SetFloat(std::string_view name, float value);
    void SetVector(std::string_view name, const glm::vec4& value);
    void SetColor(std::string_view name, const Color& color) { SetVector(name, {color.r, color.g, color.b, color.a}); }
    void SetTexture(std::string_view name, Texture* texture);
    void SetVectors(std::string_view name, std::span<const glm::vec4> values);  // an array
    void SetMatrix(std::string_view name, const glm::mat4& matrix);
    void Remove(std::string_view name);
    void Clear();
    bool IsEmpty() const { return _floats.empty() && _vectors.empty() && _textures.empty() && _arrays.empty(); }
    bool HasSameValues(const ShaderValues& other) const;

    // Grows with every change.
    uint32_t GetVersion() const { return _version; }

    // For the drawing code: returns the floats of a value, or an empty span for an unknown name.
    std::span<const float> FindNumbers(std::string_view name) const;
    const Ref<Texture>* FindTexture(std::string_view name) const { return _textures.Find(name); }

protected:
    Map<std::string, float> _floats;
    Map<std::string, glm::vec4> _vectors;
    Map<std::string, Ref<Texture>> _textures;
    Map<std::string, std::vector<glm::vec4>> _arrays;
    uint32_t _version = 1;
};

}  // namespace engine
