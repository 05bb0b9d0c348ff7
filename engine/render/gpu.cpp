/*
 * Draws with OpenGL ES shaders and keeps track of what the context holds, so that equal bindings
 * and states aren't sent twice. A frame begins with BeginFrame, then SetTarget and SetView prepare
 * a picture and the draw methods fill it. Each draw goes through Use, which finds or compiles the
 * program and sets its uniforms and textures, and through SetState. Textures and meshes are
 * uploaded when they are first bound or have changed. Handles that were let go gather in the
 * trash, and BeginFrame deletes their names.
 */
#include "engine/render/gpu.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <fstream>
#include <sstream>

#include "engine/base/log.h"
#include "engine/base/type.h"
#include "engine/render/mesh.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer.h"
#include "engine/render/ui_batch.h"
#include "engine/render/ui_runs.h"

namespace engine {

namespace {

// These numbers are the attribute locations. No name is bound to them here, so the shaders have to
// declare the same ones. The UI has no bones and uses the last two for its growth and its texture
// slots.
enum Attribute { Position, Normal, Uv, Uv2, ColorValue, BoneIndices, BoneShares };
enum Block { ViewBlock, BonesBlock };

void Delete(GpuKind kind, unsigned name) {
    switch (kind) {
        case GpuKind::Buffer:
            return glDeleteBuffers(1, &name);
        case GpuKind::Texture:
            return glDeleteTextures(1, &name);
        case GpuKind::VertexArray:
            return glDeleteVertexArrays(1, &name);
        case GpuKind::Framebuffer:
            return glDeleteFramebuffers(1, &name);
        case GpuKind::Renderbuffer:
            return glDeleteRenderbuffers(1, &name);
        case GpuKind::Program:
            return glDeleteProgram(name);
    }
}

void LogDriverMessage(GLenum, GLenum type, GLuint, GLenum, GLsizei, const GLchar* text, const void*) {
    if (type == GL_DEBUG_TYPE_ERROR) Log::Error(std::string("[Drawing] ") + text);
}

// Software would widen each half for every step and narrow it again, which takes twice as long.
std::string GetPrecisionOfHalves() {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return renderer.starts_with("llvmpipe") ? "highp" : "mediump";
}

// Grows a buffer in steps, so that a mesh that changes often keeps its memory.
void Reserve(GLenum target, size_t bytes, uint32_t& room, bool changesOften) {
    // 1000 bytes of a mesh that changes often get room for 1500. 1200 bytes then fit without a
    // change of size, while 300 are less than a quarter of the room and shrink it to 450.
    if (bytes > room || bytes < room / 4) room = uint32_t(changesOften ? bytes + bytes / 2 : bytes);
    // Passing no data gives the buffer new storage, so the driver needn't wait for draws that
    // still read the old one. The contents are lost, so the caller must send them all again.
    glBufferData(target, room, nullptr, changesOften ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}

}  // namespace

void GpuTrash::Empty() {
    for (const auto& [kind, name] : names) Delete(kind, name);
    names.clear();
}

Gpu::Gpu(std::filesystem::path shaders) : _shaders(std::move(shaders)), _precisionOfHalves(GetPrecisionOfHalves()) {
    if (epoxy_has_gl_extension("GL_KHR_debug")) {
        glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS);
        glDebugMessageCallback(&LogDriverMessage, nullptr);
    }
    const auto plain = [](ColorBytes color) {
        auto texture = std::make_unique<Texture>(1, 1);
        texture->SetPixel(0, 0, color);
        return texture;
    };
    _white = plain({255, 255, 255, 255});
    _black = plain({0, 0, 0, 0});

    _view = Make(GpuKind::Buffer);
    _bones = Make(GpuKind::Buffer);
    glBindBuffer(GL_UNIFORM_BUFFER, _bones.Get());
    glBufferData(GL_UNIFORM_BUFFER, MaxBones * sizeof(glm::mat3x4), nullptr, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, ViewBlock, _view.Get());
    glBindBufferBase(GL_UNIFORM_BUFFER, BonesBlock, _bones.Get());
    _noLayout = Make(GpuKind::VertexArray);

    _uiMaterial = std::make_unique<Material>("ui");
    _uiMaterial->blend = Blend::Alpha;
    _uiMaterial->faces = Faces::Both;
    _uiMaterial->testsDepth = false;
    // This copy must be made before MIXED is switched on below, so that each of the two materials
    // has just its own switch and shares the rest.
    _sceneMaterial = std::make_unique<Material>(*_uiMaterial);
    _sceneMaterial->Switch("WEIGHTED", true);
    _sceneMaterial->blend = Blend::Weighted;
    _uiMaterial->Switch("MIXED", true);
}

// The context may be used again, and textures and meshes outlive this object. So their names are deleted here as well.
Gpu::~Gpu() {
    // Names that wait in the trash are still in this set, since BeginFrame takes them out just
    // before it deletes them. So this loop deletes those too.
    for (const auto& [kind, name] : _names) Delete(kind, name);
}

GpuHandle Gpu::Make(GpuKind kind) {
    GLuint name = 0;
    switch (kind) {
        case GpuKind::Buffer:
            glGenBuffers(1, &name);
            break;
        case GpuKind::Texture:
            glGenTextures(1, &name);
            break;
        case GpuKind::VertexArray:
            glGenVertexArrays(1, &name);
            break;
        case GpuKind::Framebuffer:
            glGenFramebuffers(1, &name);
            break;
        case GpuKind::Renderbuffer:
            glGenRenderbuffers(1, &name);
            break;
        case GpuKind::Program:
            name = glCreateProgram();
            break;
    }
    // The name stays in this set until BeginFrame finds it in the trash, so the destructor can
    // delete what is still held elsewhere. The handle carries the trash, by which IsFrom tells
    // whether it belongs to this Gpu.
    _names.emplace(kind, name);
    return GpuHandle(kind, name, _trash);
}

void Gpu::BeginFrame() {
    // This must come before Empty, which clears the list. Otherwise the destructor would delete
    // the name again, though the driver may have given it to something new by then.
    for (const auto& name : _trash->names) _names.erase(name);
    _trash->Empty();
    // From here everything remembered about the context is forgotten. Other code may have changed
    // it since the last frame, and a deleted name may come back for a new object, which the caches
    // would take for the old one.
    _isStateKnown = false;
    _program = nullptr;
    _layout = 0;
    glBindVertexArray(0);
    std::fill(std::begin(_textures), std::end(_textures), 0);
    _boundBones = nullptr;
    glFrontFace(GL_CW);
    glDepthFunc(GL_LEQUAL);
    // Rows are packed without gaps. The standard alignment of 4 would expect a row of 5 one-byte
    // pixels to take 8 bytes and read past the data.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glDisable(GL_SCISSOR_TEST);
    glBindBufferBase(GL_UNIFORM_BUFFER, ViewBlock, _view.Get());
    glBindBufferBase(GL_UNIFORM_BUFFER, BonesBlock, _bones.Get());
    // All vertices have these values when their mesh brings none.
    glVertexAttrib4f(Normal, 0, 1, 0, 0);
    glVertexAttrib4f(Uv, 0, 0, 0, 0);
    glVertexAttrib4f(Uv2, 0, 0, 0, 0);
    glVertexAttrib4f(ColorValue, 1, 1, 1, 1);
}

// ---- textures

// Returns a picture of half the size, but at least one pixel wide and high.
template <int PixelSize>
static std::vector<uint8_t> Halve(const uint8_t* pixels, int width, int height) {
    const int halfWidth = std::max(width / 2, 1), halfHeight = std::max(height / 2, 1);
    std::vector<uint8_t> half(size_t(halfWidth) * halfHeight * PixelSize);
    // A picture one pixel wide has no right neighbour, so the offset is 0 and the same pixel
    // counts twice. A single row is treated alike through low and high.
    const int right = width > 1 ? PixelSize : 0;
    for (int y = 0; y < halfHeight; ++y) {
        const int from = (2 * y + 1) * height / (2 * halfHeight) - (height > 1);  // odd sizes don't shift the picture
        const uint8_t* low = pixels + size_t(from) * width * PixelSize;
        const uint8_t* high = height > 1 ? low + size_t(width) * PixelSize : low;
        uint8_t* to = half.data() + size_t(y) * halfWidth * PixelSize;
        for (int x = 0; x < halfWidth; ++x)
            for (int c = 0; c < PixelSize; ++c) {
                const int at = 2 * x * PixelSize + c;
                to[x * PixelSize + c] = uint8_t((low[at] + low[at + right] + high[at] + high[at + right] + 2) / 4);
            }
    }
    return half;
}

// Makes the mipmaps here, because some drivers take a tenth of a second for those of a large texture.
static void UploadMipmaps(const Texture& texture, GLenum format) {
    int width = texture.GetWidth(), height = texture.GetHeight();
    std::vector<uint8_t> smaller;
    const uint8_t* pixels = texture.GetPixels().data();
    // A picture of 8 by 2 gets levels of 4 by 1, 2 by 1 and 1 by 1. The chain must reach 1 by 1,
    // or the texture is incomplete for a mipmap filter.
    for (int level = 1; width > 1 || height > 1; ++level) {
        smaller = format == GL_RGBA ? Halve<4>(pixels, width, height) : Halve<1>(pixels, width, height);
        pixels = smaller.data();
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
        glTexImage2D(GL_TEXTURE_2D, level, format == GL_RGBA ? GL_RGBA8 : GL_R8, width, height, 0, format,
                     GL_UNSIGNED_BYTE, pixels);
    }
}

void Gpu::Upload(Texture& texture) {
    const GLenum format = texture._format == Texture::Format::Color ? GL_RGBA : GL_RED;
    const bool hasMipmaps = texture.filter == Texture::Filter::Mipmaps && !texture._pixels.empty();
    const bool isNew = !texture._gpu.IsFrom(_trash);
    if (isNew) texture._gpu = Make(GpuKind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture._gpu.Get());
    if (isNew) {
        glTexImage2D(GL_TEXTURE_2D, 0, format == GL_RGBA ? GL_RGBA8 : GL_R8, texture._width, texture._height, 0, format,
                     GL_UNSIGNED_BYTE, texture._pixels.empty() ? nullptr : texture._pixels.data());
        // The one channel holds opacity: shaders then read white with this value as alpha, so
        // one-byte and four-byte textures can be used alike.
        if (format == GL_RED) {
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
        }
        const bool smooth = texture.filter != Texture::Filter::Nearest;
        const GLint reduced = hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : smooth ? GL_LINEAR : GL_NEAREST;
        const GLint wrap = texture.wrap == Texture::Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, reduced);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    } else {
        // Just the changed rows are sent: from 10 to 14 means rows 10 to 13. The filter and the
        // wrap were set when the name was made and aren't sent again.
        const size_t row = size_t(texture._width) * texture.GetPixelSize();
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._changedFrom, texture._width,
                        texture._changedTo - texture._changedFrom, format, GL_UNSIGNED_BYTE,
                        texture._pixels.data() + texture._changedFrom * row);
    }
    if (hasMipmaps) UploadMipmaps(texture, format);
    texture._changedFrom = texture._changedTo = 0;
}

void Gpu::BindTexture(Texture& texture, int unit) {
    const bool isCurrent = texture._gpu.IsFrom(_trash) && texture._changedFrom >= texture._changedTo;
    if (isCurrent && _textures[unit] == texture._gpu.Get()) return;
    glActiveTexture(GL_TEXTURE0 + unit);
    if (!isCurrent)
        Upload(texture);
    else
        glBindTexture(GL_TEXTURE_2D, texture._gpu.Get());
    _textures[unit] = texture._gpu.Get();
}

void Gpu::MakeFrame(RenderTexture& target) {
    if (target._frame.IsFrom(_trash)) return;
    // Binding makes the texture's name if there is none yet; it is attached below, so it has to
    // exist.
    BindTexture(target, 0);
    const RenderTexture::Settings& settings = target._settings;
    const int width = target._width, height = target._height;
    const auto addBuffer = [&](GLenum attachment, GLenum format, int samples) {
        GpuHandle buffer = Make(GpuKind::Renderbuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer.Get());
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Get());
        return buffer;
    };
    // With several samples, drawing goes into renderbuffers of a second framebuffer, because a
    // plain texture holds one sample per pixel, and Resolve copies the colours over. Depth belongs
    // to the framebuffer that is drawn into, so the plain one has depth just when there is no
    // second.
    const bool isSmooth = settings.samples > 1;
    target._frame = Make(GpuKind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target._frame.Get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target._gpu.Get(), 0);
    if (settings.hasDepth && !isSmooth) target._depth = addBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, 0);
    if (!isSmooth) return;

    target._smoothFrame = Make(GpuKind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target._smoothFrame.Get());
    const GLenum format = settings.format == Texture::Format::Color ? GL_RGBA8 : GL_R8;
    target._smoothColor = addBuffer(GL_COLOR_ATTACHMENT0, format, settings.samples);
    if (settings.hasDepth) target._smoothDepth = addBuffer(GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24, settings.samples);
}

void Gpu::SetTarget(RenderTexture* target, const Screen& screen) {
    glDisable(GL_SCISSOR_TEST);
    // DrawMesh knows bones by their address. The matrices there may change between pictures, so
    // forgetting the address makes it send them again.
    _boundBones = nullptr;
    // DrawUi adds this corner to its clips, since the scissor counts from the framebuffer's corner
    // and not from the viewport's.
    _corner = target ? glm::ivec2(0) : screen.corner;
    if (!target) {
        _frame = 0;
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(_corner.x, _corner.y, screen.size.x, screen.size.y);
        return;
    }
    MakeFrame(*target);
    const bool isSmooth = target->_settings.samples > 1;
    _frame = (isSmooth ? target->_smoothFrame : target->_frame).Get();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glViewport(0, 0, target->_width, target->_height);
}

void Gpu::Resolve(RenderTexture& target) {
    if (target._settings.samples <= 1 || !target._frame.IsFrom(_trash)) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, target._smoothFrame.Get());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target._frame.Get());
    glBlitFramebuffer(0, 0, target._width, target._height, 0, 0, target._width, target._height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
    // The smooth framebuffer is bound again, so that drawing can go on after a copy.
    glBindFramebuffer(GL_FRAMEBUFFER, target._smoothFrame.Get());
}

void Gpu::DropScratch(RenderTexture& target) {
    const bool isSmooth = target._settings.samples > 1;
    // Depth stands first, so that a count of 1 drops depth alone and keeps the colours of a plain
    // target. For a smooth target its many samples are dropped too, so Resolve must come before.
    const GLenum parts[] = {GL_DEPTH_ATTACHMENT, GL_COLOR_ATTACHMENT0};
    glBindFramebuffer(GL_FRAMEBUFFER, (isSmooth ? target._smoothFrame : target._frame).Get());
    glInvalidateFramebuffer(GL_FRAMEBUFFER, isSmooth ? 2 : 1, parts);
}

void Gpu::Clear(const engine::Color* color, bool depth) {
    // OpenGL clears no depth while depth writes are off, and the last draw may have turned them
    // off. As this goes past SetState, the remembered state no longer holds.
    if (depth) {
        glDepthMask(GL_TRUE);
        _isStateKnown = false;
    }
    if (color) glClearColor(color->r, color->g, color->b, color->a);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
}

void Gpu::ReadBack(RenderTexture& source) {
    // Resolve leaves the smooth framebuffer bound, and pixels can't be read from several samples,
    // so the plain one is bound for reading. It stays bound, so SetTarget must come before further
    // draws.
    Resolve(source);
    MakeFrame(source);
    glBindFramebuffer(GL_FRAMEBUFFER, source._frame.Get());
    std::vector<uint8_t>& pixels = source._pixels;
    pixels.resize(size_t(source._width) * source._height * 4);
    glReadPixels(0, 0, source._width, source._height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    if (source._format == Texture::Format::Color) return;
    // The value is in the red byte. Moving forward, pixel i is written at i and read at 4 * i, so
    // nothing is overwritten before it was read.
    for (size_t i = 0; i < pixels.size() / 4; ++i) pixels[i] = pixels[i * 4];
    pixels.resize(pixels.size() / 4);
}

void Gpu::ReadScreen(const Screen& screen, Texture& pixels) {
    const auto [width, height] = std::pair(screen.size.x, screen.size.y);
    pixels.Resize(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(screen.corner.x, screen.corner.y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels._pixels.data());
}

void Gpu::MakeDepthTexture(const glm::ivec2& size) {
    if (_depthSize == size) return;
    _depthSize = size;
    // Storage made by glTexStorage2D has a fixed size, so another size needs a new texture. It has
    // a unit of its own, so the bindings that _textures remembers stay true.
    _depth = Make(GpuKind::Texture);
    _depthFrame = Make(GpuKind::Framebuffer);
    glActiveTexture(GL_TEXTURE0 + DepthUnit);
    glBindTexture(GL_TEXTURE_2D, _depth.Get());
    // Depth can be copied between equal formats alone, so this must be the same one as in
    // MakeFrame.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size.x, size.y);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glBindFramebuffer(GL_FRAMEBUFFER, _depthFrame.Get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _depth.Get(), 0);
}

bool Gpu::SupportsDepthTextures() {
    MakeDepthTexture({1, 1});
    glBindFramebuffer(GL_FRAMEBUFFER, _depthFrame.Get());
    const bool isComplete = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    return isComplete;
}

void Gpu::OfferDepth(RenderTexture* source) {
    // This just remembers where depth could come from. The copy waits until a material reads it,
    // so pictures without such materials don't pay for it. Without depth, Use refuses those
    // materials.
    _depthSource = source && source->_settings.hasDepth ? source : nullptr;
    _isDepthKept = false;
}

void Gpu::KeepDepth() {
    // One offer gives at most one copy. What is drawn afterwards isn't in it, so the order of
    // draws decides what a shader finds there.
    if (_isDepthKept || !_depthSource) return;
    const RenderTexture& source = *_depthSource;
    const glm::ivec2 size(source._width, source._height);
    MakeDepthTexture(size);
    // A shader may not read the depth buffer that is being drawn with, so it gets a copy.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, (source._settings.samples > 1 ? source._smoothFrame : source._frame).Get());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _depthFrame.Get());
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    // This happens in the middle of a picture, so the target of SetTarget is bound again for the
    // draw that asked.
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glActiveTexture(GL_TEXTURE0 + DepthUnit);
    glBindTexture(GL_TEXTURE_2D, _depth.Get());
    _isDepthKept = true;
}

void Gpu::MakeShadowMaps(int size, int layers) {
    if (_shadowSize == size && _shadowLayers == layers) return;
    _shadowSize = size;
    _shadowLayers = layers;
    _shadowMaps = Make(GpuKind::Texture);
    _shadowFrame = Make(GpuKind::Framebuffer);
    glActiveTexture(GL_TEXTURE0 + ShadowUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _shadowMaps.Get());
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_DEPTH_COMPONENT16, size, size, layers);
    // A lookup returns the result of comparing depths and not the depth, and the linear filter
    // below blends the results of neighbouring texels, which softens the shadows' borders.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void Gpu::SetShadowTarget(int size, int layers, int layer) {
    MakeShadowMaps(size, layers);
    glBindFramebuffer(GL_FRAMEBUFFER, _shadowFrame.Get());
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, _shadowMaps.Get(), 0, layer);
    glViewport(0, 0, size, size);
}

void Gpu::BindShadows() {
    if (!_shadowMaps.Get()) MakeShadowMaps(1, 1);
    glActiveTexture(GL_TEXTURE0 + ShadowUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _shadowMaps.Get());
}

// ---- meshes

void Gpu::Upload(Mesh& mesh) {
    // A mesh lies in one buffer, list after list and not vertex by vertex. A list counts when it
    // is as long as the positions; for others the attribute is turned off, and the standard values
    // of BeginFrame apply.
    const MeshData& data = mesh._data;
    const bool isNew = !mesh._layout.IsFrom(_trash);
    if (isNew) {
        mesh._layout = Make(GpuKind::VertexArray);
        mesh._vertices = Make(GpuKind::Buffer);
        mesh._indices = Make(GpuKind::Buffer);
        mesh._vertexRoom = mesh._indexRoom = 0;
    }
    // The layout comes first, because the index buffer bound below becomes part of it.
    BindLayout(mesh._layout.Get());
    glBindBuffer(GL_ARRAY_BUFFER, mesh._vertices.Get());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh._indices.Get());

    const size_t count = data.positions.size();
    size_t bytes = 0;
    const auto measure = [&](const auto& list) { bytes += list.size() == count ? list.size() * sizeof(list[0]) : 0; };
    measure(data.positions);
    measure(data.normals);
    measure(data.uv);
    measure(data.uv2);
    measure(data.colors);
    measure(data.weights);
    Reserve(GL_ARRAY_BUFFER, bytes, mesh._vertexRoom, !isNew);

    // 100 positions of 12 bytes put the normals at byte 1200. Each list moves the offset by its
    // own size, and an absent one moves it by nothing.
    size_t offset = 0;
    const auto send = [&](const auto& list, Attribute attribute, int size, GLenum type, bool isShare) {
        if (list.empty() || list.size() != count) return glDisableVertexAttribArray(attribute);
        glBufferSubData(GL_ARRAY_BUFFER, GLintptr(offset), GLsizeiptr(count * sizeof(list[0])), list.data());
        glVertexAttribPointer(attribute, size, type, isShare, sizeof(list[0]), reinterpret_cast<void*>(offset));
        glEnableVertexAttribArray(attribute);
        offset += count * sizeof(list[0]);
    };
    // The weights must be sent last, because their place is counted from the end.
    const size_t weights = bytes - (data.weights.size() == count ? count * sizeof(BoneWeights) : 0);
    send(data.positions, Position, 3, GL_FLOAT, false);
    send(data.normals, Normal, 3, GL_FLOAT, false);
    send(data.uv, Uv, 2, GL_FLOAT, false);
    send(data.uv2, Uv2, 2, GL_FLOAT, false);
    send(data.colors, ColorValue, 4, GL_UNSIGNED_BYTE, true);
    send(data.weights, BoneShares, 4, GL_UNSIGNED_BYTE, true);
    // The call above has copied the weights as one list. Here they are described again as two
    // attributes in it: the bones as whole numbers, and the shares as 0 to 1. send doesn't touch
    // the attribute of the bones, so the other branch turns it off.
    if (data.weights.size() == count && count > 0) {
        const auto at = [&](size_t member) { return reinterpret_cast<void*>(weights + member); };
        glVertexAttribIPointer(BoneIndices, 4, GL_UNSIGNED_BYTE, sizeof(BoneWeights), at(offsetof(BoneWeights, bones)));
        glVertexAttribPointer(BoneShares, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(BoneWeights),
                              at(offsetof(BoneWeights, weights)));
        glEnableVertexAttribArray(BoneIndices);
    } else {
        glDisableVertexAttribArray(BoneIndices);
    }

    size_t indices = 0;
    for (const auto& triangles : data.submeshes) indices += triangles.size();
    mesh._hasShortIndices = count <= 0x10000;
    const size_t size = mesh._hasShortIndices ? 2 : 4;
    Reserve(GL_ELEMENT_ARRAY_BUFFER, indices * size, mesh._indexRoom, !isNew);
    std::vector<uint16_t> shorts;
    size_t place = 0;
    for (const auto& triangles : data.submeshes) {
        const void* source = triangles.data();
        if (mesh._hasShortIndices) {
            shorts.assign(triangles.begin(), triangles.end());
            source = shorts.data();
        }
        if (!triangles.empty())
            glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(place), GLsizeiptr(triangles.size() * size), source);
        place += triangles.size() * size;
    }
    mesh._gpuVersion = mesh._version;
}

void Gpu::BindLayout(unsigned name) {
    if (_layout == name) return;
    glBindVertexArray(name);
    _layout = name;
}

void Gpu::BindMesh(Mesh& mesh) {
    if (mesh._gpuVersion == mesh._version && mesh._layout.IsFrom(_trash))
        BindLayout(mesh._layout.Get());
    else
        Upload(mesh);
}

int Gpu::BindSelection(IndexSelection& selection) {
    const bool isNew = !selection.buffer.IsFrom(_trash);
    if (isNew) selection.buffer = Make(GpuKind::Buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, selection.buffer.Get());
    // The buffer is filled again only when the ranges differ from those sent last. Ranges of 3
    // indices from 6 and 6 indices from 30 give 9 indices side by side, which one draw call can
    // use.
    if (isNew || selection.ranges != selection.sentRanges) {
        selection.sentRanges = selection.ranges;
        _selectedIndices.clear();
        for (const IndexRange& range : selection.ranges) {
            const auto first = selection.indices->begin() + range.first;
            _selectedIndices.insert(_selectedIndices.end(), first, first + range.count);
        }
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(_selectedIndices.size() * sizeof(uint32_t)),
                     _selectedIndices.data(), GL_DYNAMIC_DRAW);
    }
    int count = 0;
    for (const IndexRange& range : selection.ranges) count += int(range.count);
    return count;
}

// ---- shaders

// Reads a shader, and replaces each line `#include "name"` by that file.
std::string Gpu::ReadShader(const std::string& name, int depth) const {
    const std::filesystem::path file = _shaders / name;
    std::ifstream stream(file);
    if (!stream || depth > 8) throw std::runtime_error("can't read the shader " + file.string());
    std::string text, line;
    while (std::getline(stream, line)) {
        constexpr std::string_view include = "#include \"";
        if (line.starts_with(include))
            text += ReadShader(line.substr(include.size(), line.rfind('"') - include.size()), depth + 1);
        else
            text += line + '\n';
    }
    return text;
}

std::unique_ptr<Program> Gpu::Compile(const std::string& shader, const std::string& defines) {
    // Both stages are compiled from the same text, and VERTEX tells them apart. The version must
    // be the first line, and the line directive makes messages count from the start of the
    // shader's own text.
    const std::string source = ReadShader(shader + ".glsl");
    auto program = std::make_unique<Program>();
    program->handle = Make(GpuKind::Program);
    const GLuint name = program->handle.Get();

    for (const GLenum stage : {GL_VERTEX_SHADER, GL_FRAGMENT_SHADER}) {
        const std::string text =
            std::string("#version 300 es\n") +
            "precision highp float;\nprecision highp int;\nprecision highp sampler2DArrayShadow;\n" + "#define HALF " +
            _precisionOfHalves + "\n" + (stage == GL_VERTEX_SHADER ? "#define VERTEX\n" : "") + defines + "#line 1\n" +
            source;
        const char* pointer = text.c_str();
        const GLuint part = glCreateShader(stage);
        glShaderSource(part, 1, &pointer, nullptr);
        glCompileShader(part);
        GLint isFine = 0;
        glGetShaderiv(part, GL_COMPILE_STATUS, &isFine);
        if (!isFine) {
            char message[2000];
            glGetShaderInfoLog(part, sizeof message, nullptr, message);
            glDeleteShader(part);
            throw std::runtime_error(message);
        }
        glAttachShader(name, part);
        glDeleteShader(part);
    }
    glLinkProgram(name);
    GLint isFine = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isFine);
    if (!isFine) {
        char message[2000];
        glGetProgramInfoLog(name, sizeof message, nullptr, message);
        throw std::runtime_error(message);
    }
    for (const auto& [block, place] : {std::pair("View", ViewBlock), std::pair("Bones", BonesBlock)}) {
        const GLuint index = glGetUniformBlockIndex(name, block);
        if (index != GL_INVALID_INDEX) glUniformBlockBinding(name, index, place);
    }

    // The words behind "uniform TYPE NAME;  // ="
    const auto standard = [&](const std::string& uniform) {
        std::istringstream lines(source);
        for (std::string line; std::getline(lines, line);) {
            const size_t value = line.find("// = ");
            if (value != std::string::npos && line.starts_with("uniform") && line.find(" " + uniform + ";") < value)
                return std::istringstream(line.substr(value + 5));
        }
        return std::istringstream();
    };

    // The calls to glUniform1i below write to the program in use.
    UseProgram(*program);
    GLint count = 0;
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    int unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char text[200];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(name, GLuint(i), sizeof text, nullptr, &size, &type, text);
        std::string uniform = text;
        // An array is reported as name[0]. The values are looked up without the bracket, while
        // OpenGL gets the full text.
        if (const size_t bracket = uniform.find('['); bracket != std::string::npos) uniform.resize(bracket);
        const GLint location = glGetUniformLocation(name, text);
        if (location < 0) continue;  // It is part of a uniform block.
        if (uniform == "_World") {
            program->world = location;
        } else if (uniform == "_ShadowMaps") {
            glUniform1i(location, ShadowUnit);
        } else if (uniform == "_CameraDepth") {
            glUniform1i(location, DepthUnit);
            program->readsDepth = true;
        } else if (type == GL_SAMPLER_2D) {
            // Each picture gets its own unit, counted from 0, once and for all; Use then just
            // binds textures to it. The standard picture is white unless the shader's comment says
            // black.
            std::string color;
            standard(uniform) >> color;
            glUniform1i(location, unit);
            program->pictures.push_back({uniform, unit++, color == "black" ? _black.get() : _white.get()});
        } else {
            Program::Number number{uniform, location, type, size, {}};
            auto words = standard(uniform);
            for (float value; words >> value;) number.standard.push_back(value);
            // Zeros fill the list to 16 numbers for each element, as many as a matrix has, the
            // largest type that SetNumber sends. So it finds enough even when the comment gives
            // fewer: a vec3 with the comment 1 0.5 becomes 1, 0.5, 0.
            number.standard.resize(std::max<size_t>(number.standard.size(), size_t(size) * 16), 0);
            program->numbers.push_back(std::move(number));
        }
    }
    if (unit > DepthUnit) throw std::runtime_error("more than " + std::to_string(DepthUnit) + " textures");
    return program;
}

const Program* Gpu::FindProgram(const std::string& shader, const std::vector<std::string>& switches, Pass pass,
                                bool skinned) {
    std::string defines;
    for (const std::string& name : switches) defines += "#define " + name + "\n";
    if (pass == Pass::Shadow) defines += "#define SHADOW\n";
    if (skinned) defines += "#define SKINNED\n";
    // The shader and its defines are the key. A shader that fails keeps an empty entry, so it is
    // compiled and logged once and its draws are left out.
    const auto [place, isNew] = _programs.try_emplace(shader + "\n" + defines);
    if (isNew) {
        try {
            place->second = Compile(shader, defines);
        } catch (const std::exception& error) {
            Log::Error("[Drawing] shader \"" + shader + "\": " + error.what());
        }
    }
    return place->second.get();
}

void Gpu::UseProgram(const Program& program) {
    if (_program == &program) return;
    glUseProgram(program.handle.Get());
    _program = &program;
}

void Gpu::SetNumber(const Program::Number& number, std::span<const float> value) {
    const auto send = [&](auto set, int size) {
        // A list may be shorter or longer than the shader's array: 10 numbers for an array of 4
        // vec4 set 10 / 4 = 2 elements. Less than one element sets nothing.
        const int count = std::min(number.count, int(value.size()) / size);
        if (count > 0) set(number.location, count, value.data());
    };
    switch (number.type) {
        case GL_FLOAT:
            return send(glUniform1fv, 1);
        case GL_FLOAT_VEC2:
            return send(glUniform2fv, 2);
        case GL_FLOAT_VEC3:
            return send(glUniform3fv, 3);
        case GL_FLOAT_VEC4:
            return send(glUniform4fv, 4);
        case GL_FLOAT_MAT4:
            return send(
                [](int location, int count, const float* data) { glUniformMatrix4fv(location, count, 0, data); }, 16);
        default:
            // Whole numbers and switches take the first number, so value mustn't be empty. Use
            // makes sure of that.
            return glUniform1i(number.location, int(value[0]));
    }
}

const Program* Gpu::Use(Material& material, const ShaderValues* slot, const ShaderValues* renderer, Pass pass,
                        bool skinned, int materialPass) {
    assert(materialPass >= 0 && materialPass < Material::MaxPasses);
    // The four places are 0 for pictures, 1 for shadows, and 2 and 3 for the same with bones. A
    // found program is kept until the material's shader version or the Gpu changes.
    Material::Compiled& compiled = material._compiled[materialPass][(pass == Pass::Shadow ? 1 : 0) + (skinned ? 2 : 0)];
    if (compiled.version != material._shaderVersion || compiled.owner != _trash) {
        std::vector<std::string> switches = material._switches;
        if (materialPass > 0) switches.push_back("PASS_" + std::to_string(materialPass));
        compiled.program = FindProgram(material._shader, switches, pass, skinned);
        compiled.version = material._shaderVersion;
        compiled.owner = _trash;
    }
    if (!compiled.program) return nullptr;
    const Program& program = *compiled.program;
    if (program.readsDepth) KeepDepth();
    if (program.readsDepth && !_isDepthKept) return nullptr;
    UseProgram(program);

    // The first source that has a value wins: the slot before the renderer, then the material,
    // then the globals, and at last the shader's standard.
    const ShaderValues* sources[] = {slot, renderer, &material, globals};
    // All numbers are set for each draw, because a program keeps the values of the draw before,
    // which may belong to another material.
    for (const Program::Number& number : program.numbers) {
        std::span<const float> value = number.standard;
        for (const ShaderValues* values : sources) {
            if (!values || values->IsEmpty()) continue;
            if (const auto found = values->FindNumbers(number.name); !found.empty()) {
                value = found;
                break;
            }
        }
        SetNumber(number, value);
    }
    for (const Program::Picture& picture : program.pictures) {
        Texture* texture = picture.standard;
        for (const ShaderValues* values : sources) {
            if (!values || values->IsEmpty()) continue;
            if (const Ref<Texture>* found = values->FindTexture(picture.name); found && *found) {
                texture = found->Get();
                break;
            }
        }
        BindTexture(*texture, picture.unit);
    }
    return &program;
}

void Gpu::SetState(const State& state) {
    if (_isStateKnown && state == _state) return;
    const auto enable = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    enable(GL_BLEND, state.blend != Blend::Opaque);
    switch (state.blend) {
        case Blend::Opaque:
            break;
        case Blend::Alpha:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
        case Blend::Add:
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
            break;
        case Blend::Multiply:
            glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
            break;
        case Blend::Weighted:
            // The colour is taken as it comes, so the shader has to multiply it by its opacity.
            // Alpha 0 with a colour then adds light, and alpha 1 covers what lies behind.
            glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            break;
    }
    enable(GL_CULL_FACE, state.faces != Faces::Both);
    glCullFace(state.faces == Faces::Back ? GL_FRONT : GL_BACK);
    enable(GL_DEPTH_TEST, state.testsDepth);
    glDepthMask(state.writesDepth);
    enable(GL_POLYGON_OFFSET_FILL, state.depthOffset != 0);
    // The sign is turned, so a positive offset moves a surface towards the camera. Shadows use -2,
    // which becomes 2 and moves them away from the light, so that surfaces don't shade themselves.
    glPolygonOffset(-state.depthOffset, -state.depthOffset);
    _state = state;
    _isStateKnown = true;
}

// ---- drawing

void Gpu::SetView(const void* block, size_t size) {
    _boundBones = nullptr;
    glBindBuffer(GL_UNIFORM_BUFFER, _view.Get());
    // OpenGL copies the block here, so the caller may change or free it afterwards. Its bytes must
    // lie as the shaders' View block expects.
    glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(size), block, GL_STREAM_DRAW);
}

void Gpu::Prepare(Material& material, int materialPass, bool skinned) {
    // Compiling ahead of the first draw avoids a pause when it comes. The result is ignored, since
    // a failed shader is logged already.
    Use(material, nullptr, nullptr, Pass::Picture, skinned, materialPass);
}

void Gpu::Prepare(const Draw& draw, Pass pass) {
    Use(*draw.material, draw.slotValues, draw.rendererValues, pass, draw.bones != nullptr);
    BindMesh(*draw.mesh);
}

void Gpu::DrawMesh(const Draw& draw, Pass pass) {
    const MeshData& data = draw.mesh->GetData();
    if (!draw.selection && (draw.submesh >= int(data.submeshes.size()) || data.submeshes[draw.submesh].empty())) return;
    Material& material = *draw.material;
    const Program* program =
        Use(material, draw.slotValues, draw.rendererValues, pass, draw.bones != nullptr, draw.materialPass);
    if (!program) return;

    // The cases go from special to general. A surface that blends writes no depth, whatever its
    // material says, so that it can't hide others drawn later.
    const bool isOpaque = material.blend == Blend::Opaque;
    if (pass == Pass::Shadow)
        SetState({Blend::Opaque, material.faces, true, true, -2});
    else if (material.isVolume && draw.materialPass > 0)  // The other passes draw into masks.
        SetState({Blend::Opaque, Faces::Both, false, false, 0});
    else if (pass == Pass::Volume)  // Only the back faces are drawn, so that the camera may be inside.
        SetState({isOpaque ? Blend::Alpha : material.blend, Faces::Back, false, false, 0});
    else
        SetState({material.blend, material.faces, isOpaque && material.writesDepth, material.testsDepth,
                  material.depthOffset});
    // Slots of one renderer can share their bones, which are sent once while the address stays the
    // same. Bones beyond MaxBones are left out, because the buffer ends there.
    if (draw.bones && draw.bones != _boundBones) {
        glBindBuffer(GL_UNIFORM_BUFFER, _bones.Get());
        const size_t count = std::min<size_t>(draw.bones->size(), MaxBones);
        glBufferSubData(GL_UNIFORM_BUFFER, 0, GLsizeiptr(count * sizeof(glm::mat3x4)), draw.bones->data());
        _boundBones = draw.bones;
    }
    if (program->world >= 0) glUniformMatrix4fv(program->world, 1, GL_FALSE, &(*draw.matrix)[0][0]);
    BindMesh(*draw.mesh);

    // With submeshes of 300 and 60 indices the second starts at index 300, which is byte 600 with
    // short indices and 1200 with long ones. A selection from AddSelection uses long ones and
    // starts at 0.
    size_t first = 0;
    for (int i = 0; i < draw.submesh; ++i) first += data.submeshes[i].size();
    const int count = draw.selection ? BindSelection(*draw.selection) : int(data.submeshes[draw.submesh].size());
    const bool isShort = draw.mesh->_hasShortIndices && !draw.selection;
    glDrawElements(GL_TRIANGLES, count, isShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(first * (isShort ? 2 : 4)));
    counts.calls.push_back({draw.owner, &material, count / 3, pass == Pass::Shadow});
}

void Gpu::DrawScreen(Material& material, int materialPass, bool isBehind) {
    if (!Use(material, nullptr, nullptr, Pass::Picture, false, materialPass)) return;
    SetState({material.blend, Faces::Both, false, isBehind, 0});
    // No vertices are sent: the shader has to derive three corners from the vertex number. OpenGL
    // still needs a layout, and an empty one keeps the attributes of a mesh out.
    BindLayout(_noLayout.Get());
    glDrawArrays(GL_TRIANGLES, 0, 3);
    counts.calls.push_back({nullptr, &material, 1});
}

void Gpu::UploadUi(const UiBatch& batch, std::span<const uint8_t> slots) {
    if (!_uiLayout.Get()) {
        _uiLayout = Make(GpuKind::VertexArray);
        _uiVertices = Make(GpuKind::Buffer);
        _uiSlots = Make(GpuKind::Buffer);
        _uiIndices = Make(GpuKind::Buffer);
        BindLayout(_uiLayout.Get());
        glBindBuffer(GL_ARRAY_BUFFER, _uiVertices.Get());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _uiIndices.Get());
        const auto attribute = [](int place, int count, GLenum type, size_t offset) {
            glVertexAttribPointer(GLuint(place), count, type, type == GL_UNSIGNED_BYTE, sizeof(UiVertex),
                                  reinterpret_cast<void*>(offset));
            glEnableVertexAttribArray(GLuint(place));
        };
        attribute(Position, 2, GL_FLOAT, offsetof(UiVertex, position));
        attribute(Uv, 2, GL_FLOAT, offsetof(UiVertex, uv));
        attribute(ColorValue, 4, GL_UNSIGNED_BYTE, offsetof(UiVertex, color));
        attribute(BoneIndices, 2, GL_FLOAT, offsetof(UiVertex, growth));
        glBindBuffer(GL_ARRAY_BUFFER, _uiSlots.Get());
        glVertexAttribPointer(BoneShares, 1, GL_UNSIGNED_BYTE, GL_FALSE, 0, nullptr);
        glEnableVertexAttribArray(BoneShares);
    }
    // The index buffer is part of the layout, so binding the layout also chooses where the indices
    // go below.
    BindLayout(_uiLayout.Get());
    const auto& vertices = batch.GetVertices();
    const auto& indices = batch.GetIndices();
    glBindBuffer(GL_ARRAY_BUFFER, _uiVertices.Get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(UiVertex)), vertices.data(), GL_STREAM_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, _uiSlots.Get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(slots.size()), slots.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STREAM_DRAW);
}

void Gpu::DrawUi(const UiBatch& batch, const glm::ivec2& size) {
    if (batch.GetDraws().empty()) return;
    const UiRuns runs(batch);
    UploadUi(batch, runs.slots);

    ShaderValues values;
    // With a width of 800, 2 / 800 = 0.0025 per pixel stretches the picture over the 2 units from
    // -1 to 1.
    values.SetVector("_Screen", {2.0f / size.x, 2.0f / size.y, 0, 0});
    glEnable(GL_SCISSOR_TEST);
    for (const UiRuns::Run& run : runs.runs) {
        const glm::vec2 full = size;
        // Clips are cut to the picture first. A clip from -10 to 50.4 becomes 0 to 50, and one
        // that lies outside becomes empty and is skipped, since a negative scissor size is an
        // error.
        const glm::ivec2 from = glm::round(glm::clamp(run.clip.min, vec2(0), full));
        const glm::ivec2 to = glm::round(glm::clamp(run.clip.max, vec2(0), full));
        if (from.x >= to.x || from.y >= to.y) continue;

        constexpr const char* Names[UiRuns::MaxTextures] = {"_MainTex", "_SecondTex", "_ThirdTex", "_FourthTex"};
        vec4 areGlyphs(0);
        for (int slot = 0; slot < UiRuns::MaxTextures; ++slot) {
            Texture* texture = run.textures[slot];
            // The values are shared by all runs, so empty slots are set too; otherwise a texture
            // of the run before would stay.
            values.SetTexture(Names[slot], texture);
            areGlyphs[slot] = texture && texture->GetFormat() == Texture::Format::Distance;
        }
        values.SetVector("_AreGlyphs", areGlyphs);
        Material& material = run.material ? *run.material : run.isMixed ? *_uiMaterial : *_sceneMaterial;
        if (!Use(material, &values, nullptr, Pass::Picture, false)) continue;

        glScissor(_corner.x + from.x, _corner.y + from.y, to.x - from.x, to.y - from.y);
        SetState({material.blend == Blend::Opaque ? Blend::Alpha : material.blend, Faces::Both, false, false, 0});
        glDrawElements(GL_TRIANGLES, GLsizei(run.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<void*>(size_t(run.firstIndex) * 4));
        counts.calls.push_back({nullptr, &material, int(run.indexCount / 3)});
    }
    // Left on, the scissor would also cut later clears and blits.
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace engine
