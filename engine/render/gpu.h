#pragma once
// The graphics driver's copies of our textures, meshes and shaders. Everything is handed over when it is first drawn,
// and again after a change. Part of the drawing code: others use Graphics.
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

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
    int world = -1;  // the matrix of what is drawn
    bool readsDepth = false;
    std::vector<Number> numbers;
    std::vector<Picture> pictures;
};

struct IndexRange {
    uint32_t first, count;
    bool operator==(const IndexRange&) const = default;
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
    // Units that hold the same texture for a whole frame.
    static constexpr int ShadowUnit = 7, DepthUnit = 6;
    static constexpr int MaxBones = 128;
    using Bones = std::vector<glm::mat3x4>;  // transposed: rows of 4

    // Needs a current context, which stays current while this lives.
    explicit Gpu(std::filesystem::path shaders);
    ~Gpu();

    // Frees what was destroyed since the last call, and forgets what state the context was in.
    void BeginFrame();

    // Values that count where neither renderer nor material has one.
    const ShaderValues* globals = nullptr;
    // Each draw adds itself; whoever reads them clears them.
    DrawCounts counts;

    // Whether the driver can draw into a depth texture that shaders read.
    bool SupportsDepthTextures();

    // ---- what is drawn on

    // None: the screen. Everything after this is drawn there, on the whole of it.
    void SetTarget(RenderTexture* target, const glm::ivec2& screenSize);
    // Several samples become one: call it before the texture is read.
    void Resolve(RenderTexture& target);
    // Nobody needs its depth and its samples any more: phones then don't write them into memory.
    void DropScratch(RenderTexture& target);
    // Each part only when it is given.
    void Clear(const Color* color, bool depth);
    // Into the texture's pixels.
    void ReadBack(RenderTexture& source);
    void ReadScreen(const glm::ivec2& size, Texture& pixels);

    // ---- drawing

    void SetView(const void* block, size_t size);  // the shaders' View
    // Switches on top of those of the materials.
    enum class Pass { Picture, Shadow, Volume };

    // Compiles a shader at its first use. Answers none for a broken one, which is logged once.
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
        IndexSelection* selection = nullptr;  // in place of the submesh
        const Renderer* owner = nullptr;
        int materialPass = 0;
    };
    // Compiles its shader and hands over its mesh and textures, without drawing.
    void PrepareDraw(const Draw& draw, Pass pass);
    // Nothing when the shader is broken, which is logged once.
    void DrawMesh(const Draw& draw, Pass pass);
    // A triangle that covers all; with `isBehind` only what nothing has been drawn on.
    void DrawScreen(Material& material, int materialPass, bool isBehind);
    void DrawUi(const UiBatch& batch, const glm::ivec2& size);

    // One depth texture in layers, for shadows.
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
    int BindSelection(IndexSelection& selection);  // answers the number of its indices
    void UploadUi(const UiBatch& batch, std::span<const uint8_t> slots);
    void MakeDepthTexture(const glm::ivec2& size);
    void Prepare(RenderTexture& target);
    void MakeShadowMaps(int size, int layers);

    const std::filesystem::path _shaders;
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
    unsigned _frame = 0;  // the framebuffer that SetTarget chose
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
