#pragma once
// A material says how a surface is drawn: by which shader, with which values and switches, and how it mixes with what
// is behind it. Renderers may share one. A copy begins with the same values.
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/render/gpu_handle.h"
#include "engine/render/shader_values.h"

namespace engine {

// The order in which kinds of surfaces are drawn.
enum class Blend : uint8_t {
    Opaque,
    Alpha,     // mixes by the alpha of the shader's colour
    Add,       // glows; black changes nothing
    Multiply,  // darkens; white changes nothing
    Weighted,  // like Alpha, for colours that are already multiplied by their alpha, as in render textures
};
enum class Faces : uint8_t { Front, Back, Both };

class Material : public Object, public ShaderValues {
    REFLECTED(Material, Object)
    static void Describe(Fields<Material>& fields);
    void AfterRead();

public:
    Material() = default;
    // `shader` names a file below content/shaders, without its ending: "lit", "unlit", ...
    explicit Material(std::string shader) : _shader(std::move(shader)) {}

    const std::string& GetShader() const { return _shader; }
    void SetShader(std::string shader);

    // A shader may have several passes, of which the caller of Graphics chooses one. Renderers draw pass 0; the others
    // are compiled with the switches PASS_1 and PASS_2.
    static constexpr int MaxPasses = 3;

    // A switch is a define of the shader, such as "CUTOUT". A shader ignores switches that it doesn't know.
    bool IsOn(std::string_view name) const;
    void Switch(std::string_view name, bool on);

    std::string name;  // for debug panels and logs
    Blend blend = Blend::Opaque;
    Faces faces = Faces::Front;
    bool writesDepth = true;  // Only opaque materials do so at all.
    bool testsDepth = true;   // When off, it covers everything that was drawn before.
    float depthOffset = 0;    // brings a surface that lies on another one, such as a decal, nearer to the camera
    int order = 0;            // Materials with a greater order are drawn later, transparent ones at any distance.
    // The mesh is a box, in which the shader works on the opaque surfaces that it finds in _CameraDepth.
    bool isVolume = false;

private:
    friend class Gpu;
    friend class DrawList;
    struct Compiled {
        const struct Program* program = nullptr;
        std::shared_ptr<GpuTrash> owner;
        uint32_t version = 0;
    };

    std::string _shader = "lit";
    std::vector<std::string> _switches;  // sorted
    uint32_t _shaderVersion = 1;         // of shader and switches
    // One material's surfaces are drawn together, in the order in which the materials were first seen. A copy has
    // another place.
    struct Place {
        uint32_t number = 0;
        Place() = default;
        Place(const Place&) {}
        Place& operator=(const Place&) { return *this; }
    } _place;
    Compiled _compiled[MaxPasses][4];  // with and without shadow and bones
};

}  // namespace engine
