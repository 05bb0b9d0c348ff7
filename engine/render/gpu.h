#pragma once
// Gpu is the only class that calls the graphics driver. It hands over textures, meshes and shaders when they are first
// drawn, and again after a change. Code outside of engine/render uses Graphics.
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/device/screen.h"
#include "engine/render/draw_counts.h"
#include "engine/render/gpu_handle.h"
#include "engine/render/material.h"
#include "engine/space/math.h"

namespace engine {

class Mesh;
class RenderTexture;
class Texture;
class UiBatch;

// A compiled shader with one set of switches.
struct Program {
    struct Number {
        std::string name;
        int location;
        unsigned type;
        int count;  // of an array
        std::vector<float> standard;
    };
    struct Picture {
        std::string name;
        int unit;
        Texture* standard;
    };

    GpuHandle handle;
    int world = -1;  // the location of the mesh's matrix
    bool readsDepth = false;
    std::vector<Number> numbers;
    std::vector<Picture> pictures;
};

struct IndexRange {
    int ring;  // DrawList::GetRing; inner ones are drawn first
    uint32_t first, count;
    auto operator<=>(const IndexRange&) const = default;
};

// Some ranges of a long list of indices. The GPU gets them again only when other ranges are chosen.
struct IndexSelection {
    const std::vector<uint32_t>* indices;
    std::vector<IndexRange> ranges;

    std::vector<IndexRange> sentRanges;
    GpuHandle buffer;
};

class Gpu {
public:
    // These texture units are reserved for the shadow maps and for _CameraDepth.
    static constexpr int ShadowUnit = 7, DepthUnit = 6;
    static constexpr int MaxBones = 128;
    using Bones = std::vector<glm::mat3x4>;  // transposed: rows of 4

    // Needs a context that is current for as long as this object lives.
    explicit Gpu(std::filesystem::path shaders);
    ~Gpu();

    // Frees the driver's copies of destroyed objects, and assumes nothing about the state of the context.
    void BeginFrame();

    // Values that count where neither renderer nor material has one.
    const ShaderValues* globals = nullptr;
    // Each draw call is added here, until the reader clears the list.
    DrawCounts counts;

    // Whether the driver can draw into a depth texture that shaders read.
    bool SupportsDepthTextures();

    // ---- targets

    // All further calls draw into this texture, or on the screen when it is null.
    void SetTarget(RenderTexture* target, const Screen& screen);
    // Merges the samples of each pixel. Call it before the texture is read.
    void Resolve(RenderTexture& target);
    // Says that its depth and its samples aren't needed any more. This spares phones from writing them into memory.
    void DropScratch(RenderTexture& target);
    // Clears the colour unless it is null, and the depth if asked to.
    void Clear(const Color* color, bool depth);
    // Copies the picture into the texture's pixels.
    void ReadBack(RenderTexture& source);
    void ReadScreen(const Screen& screen, Texture& pixels);

    // ---- drawing

    void SetView(const void* block, size_t size);  // the shaders' View
    // The shadow pass compiles each shader with the switch SHADOW.
    enum class Pass { Picture, Shadow, Volume };

    // Compiles a shader at its first use. Returns none for a broken one, which is logged once.
    const Program* FindProgram(const std::string& shader, const std::vector<std::string>& switches, Pass pass,
                               bool skinned);

    struct Draw {
        Mesh* mesh;
        int submesh;
        const mat4* matrix;
        Material* material;
        const ShaderValues* slotValues = nullptr;
        const ShaderValues* rendererValues = nullptr;
        const Bones* bones = nullptr;
        IndexSelection* selection = nullptr;  // replaces the submesh's indices
        const Renderer* owner = nullptr;
        int materialPass = 0;
    };
    // These hand over textures, shaders and meshes before they are drawn.
    void Prepare(Texture& texture) { BindTexture(texture, 0); }
    void Prepare(Material& material, int materialPass, bool skinned);
    void Prepare(const Draw& draw, Pass pass);
    // Draws nothing when the shader is broken, which is logged once.
    void DrawMesh(const Draw& draw, Pass pass);
    // Covers the whole target, or with `isBehind` only the pixels on which nothing has been drawn yet.
    void DrawScreen(Material& material, int materialPass, bool isBehind);
    void DrawUi(const UiBatch& batch, const glm::ivec2& size);

    // Chooses a layer of the depth texture that holds all shadow maps.
    void SetShadowTarget(int size, int layers, int layer);
    void BindShadows();
    // The depth of this texture becomes _CameraDepth when a shader first asks for it, or at KeepDepth. While none is
    // offered, such shaders draw nothing.
    void OfferDepth(RenderTexture* source);
    void KeepDepth();
    // The source is about to lose its depth. What has been kept stays.
    void WithdrawDepth() { _depthSource = nullptr; }

private:
    struct State {
        Blend blend;
        Faces faces;
        bool writesDepth, testsDepth;
        float depthOffset;
        bool operator==(const State&) const = default;
    };

    GpuHandle Make(GpuKind kind);
    std::unique_ptr<Program> Compile(const std::string& shader, const std::string& defines);
    std::string ReadShader(const std::string& name, int depth = 0) const;
    const Program* Use(Material& material, const ShaderValues* slot, const ShaderValues* renderer, Pass pass,
                       bool skinned, int materialPass = 0);
    void SetNumber(const Program::Number& number, std::span<const float> value);
    void SetState(const State& state);
    void UseProgram(const Program& program);
    void BindLayout(unsigned name);
    void BindTexture(Texture& texture, int unit);
    void BindMesh(Mesh& mesh);
    void Upload(Texture& texture);
    void Upload(Mesh& mesh);
    int BindSelection(IndexSelection& selection);  // returns the number of its indices
    void UploadUi(const UiBatch& batch, std::span<const uint8_t> slots);
    void MakeDepthTexture(const glm::ivec2& size);
    void MakeFrame(RenderTexture& target);
    void MakeShadowMaps(int size, int layers);

    const std::filesystem::path _shaders;
    const std::string _precisionOfHalves;  // what HALF means in shaders
    const std::shared_ptr<GpuTrash> _trash = std::make_shared<GpuTrash>();
    std::set<std::pair<GpuKind, unsigned>> _names;                           // all that were made and not deleted yet
    std::map<std::string, std::unique_ptr<Program>, std::less<>> _programs;  // none for a broken one
    std::unique_ptr<Texture> _white, _black;
    GpuHandle _view, _bones, _noLayout;
    GpuHandle _uiLayout, _uiVertices, _uiSlots, _uiIndices;
    GpuHandle _shadowMaps, _shadowFrame;
    int _shadowSize = 0, _shadowLayers = 0;
    GpuHandle _depth, _depthFrame;
    glm::ivec2 _depthSize{0};
    RenderTexture* _depthSource = nullptr;
    bool _isDepthKept = false;
    unsigned _frame = 0;       // the framebuffer that SetTarget chose
    glm::ivec2 _corner{0, 0};  // where the picture begins in it
    std::unique_ptr<Material> _uiMaterial, _sceneMaterial;
    std::vector<uint32_t> _selectedIndices;

    State _state{};
    bool _isStateKnown = false;
    const Program* _program = nullptr;
    unsigned _layout = 0;
    unsigned _textures[8] = {};
    const Bones* _boundBones = nullptr;
};

}  // namespace engine
