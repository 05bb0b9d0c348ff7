/*
 * Builds the meshes that the wall preview adds to the wall: the floor, the wooden frames around
 * built modules, and the glass boxes on slots that are empty or have a job. The floor is made
 * once, with the object. Frames are appended to a mesh of the wall that the caller is editing,
 * while the glass is a separate object that SyncGhost replaces when the levels or jobs change. All
 * shapes come down to GlassQuad, which takes corners clockwise as seen from the front and colours
 * them by vertex. Lengths are in the preview's space, where x is already halved.
 */
#include "game/screens/wall/preview/wall_preview_meshes.h"

#include "engine/content/content.h"
#include "engine/render/graphics.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/core/layers.h"
#include "game/screens/wall/kit/wall_ui_assets.h"
#include "game/screens/wall/preview/wall_preview.h"
#include "game/screens/wall/wall_hashes.h"
#include "game/wall_meta/wall_layout.h"
#include "game/wall_meta/wall_manager.h"
#include "game/walls/mesh/wall_assets.h"
#include "game/walls/mesh/wall_atlas.h"

namespace game {

namespace {

using Quad = std::array<vec3, 4>;  // clockwise as seen from its front

constexpr float Tolerance = 0.0001f;  // metres

constexpr Color FloorNear{0.16f, 0.40f, 0.66f, 1}, FloorUnderWall{0.06f, 0.19f, 0.32f, 1};
constexpr Color GridColor{0.36f, 0.63f, 0.83f, 1};
constexpr Color FrameTop{0.72f, 0.49f, 0.25f, 1}, FrameSide{0.27f, 0.16f, 0.085f, 1};
constexpr Color GlassTop{0.65f, 1, 1, 0.3f}, GlassSide{0.16f, 0.64f, 0.73f, 0.22f},
    GlassFront{0.38f, 0.89f, 0.91f, 0.2f};
constexpr Color GlassOutline{0.65f, 1, 1, 0.98f};

// Each quad gets its own four points, so neighbours can differ in colour and normal. Positions and
// colours grow together and must have equal counts beforehand. In a mesh with 8 points, the new
// triangles are 8, 9, 10 and 8, 10, 11.
void GlassQuad(MeshData& mesh, const Quad& corners, const Color& color) {
    const auto first = uint32_t(mesh.positions.size());
    mesh.positions.insert(mesh.positions.end(), corners.begin(), corners.end());
    mesh.colors.insert(mesh.colors.end(), corners.size(), color);
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) mesh.submeshes[0].push_back(first + corner);
}

// The corners of a rectangle that faces the camera, from the lower left one on.
Quad Upright(const Rect& rect, float z) {
    return {{{rect.min, z}, {rect.min.x, rect.max.y, z}, {rect.max, z}, {rect.max.x, rect.min.y, z}}};
}

// Fills the room between two quads with four mitred strips: left, top, right and bottom.
void AddBorder(MeshData& mesh, const Quad& outer, const Quad& inner, const Color& top, const Color& others) {
    for (int edge = 0; edge < 4; ++edge) {
        const int next = (edge + 1) % 4;
        // Both quads must list their corners in the same order. Edge 1 runs from corner 1 to
        // corner 2, which in an Upright quad is the top.
        GlassQuad(mesh, {outer[edge], outer[next], inner[next], inner[edge]}, edge == 1 ? top : others);
    }
}

// The floor fades into the background, and has a soft dark patch under the wall. `patch` is half the size of its core.
Color FloorColor(const vec3& point, vec2 patch, const Color& background) {
    constexpr float FadeDistance = 12, PatchStrength = 0.38f, PatchFalloff = 0.7f;
    const vec2 away(std::abs(point.x), std::abs(point.z));
    // The larger of the two distances counts, so the fade has a square outline.
    const Color base = Lerp(FloorNear, background, SmoothStep(std::max(away.x, away.y) / FadeDistance));
    const vec2 outside = glm::max(away - patch, 0.f);
    // Within the core `outside` is 0 and the patch has its full strength of 0.38. One metre beyond
    // the core, exp(-0.7) leaves about 0.19.
    return Lerp(base, FloorUnderWall, PatchStrength * std::exp(-PatchFalloff * glm::dot(outside, outside)));
}

void GroundQuad(MeshData& mesh, vec2 from, vec2 to, vec2 patch, const Color& background) {
    constexpr float Height = -0.07f;
    const size_t first = mesh.positions.size();
    GlassQuad(mesh, {{{from.x, Height, from.y}, {from.x, Height, to.y}, {to.x, Height, to.y}, {to.x, Height, from.y}}},
              background);
    // The colour depends only on the position, so cells that share a corner agree there and no
    // seam shows. The colour passed to GlassQuad is only a placeholder.
    for (size_t i = first; i < mesh.positions.size(); ++i)
        mesh.colors[i] = FloorColor(mesh.positions[i], patch, background);
}

// Returns the material of the wall's effects, changed so that it shows nothing but the colours of a mesh's front faces.
std::unique_ptr<Material> CreatePlainMaterial() {
    auto material = std::make_unique<Material>(*WallAssets::FxMaterial());
    material->Clear();
    for (const char* look : {"ROUND", "SMOKE"}) material->Switch(look, false);
    // The sides of a glass box that face away from the camera are thus left out, and do not show
    // through the near ones.
    material->faces = Faces::Front;
    return material;
}

std::unique_ptr<Material> CreateGroundMaterial() {
    const bool hasResource = Content::Contains(WallUiAssets::FloorGridResource);
    const std::string shader(WallUiAssets::FloorGridShader);
    // The material from the content comes first, then one made from the shader. If neither is
    // available, the floor keeps its vertex colours but has no grid.
    if (!hasResource && !Graphics::Current().SupportsShader(shader)) return CreatePlainMaterial();
    auto material = hasResource ? std::make_unique<Material>(Content::Load<Material>(WallUiAssets::FloorGridResource))
                                : std::make_unique<Material>(shader);
    material->SetFloat("_GridSpacing", WallPreview::GridSpacing);
    material->SetFloat("_GridOpacity", WallPreview::GridOpacity);
    material->SetFloat("_GridWidth", 0.018f);
    material->SetColor("_GridColor", GridColor);
    material->SetFloat("_FadeNear", 18);
    material->SetFloat("_FadeFar", 55);
    return material;
}

// Without an outline, its width is 0.
void GlassFace(MeshData& mesh, const Quad& corners, float outline, bool isFilled) {
    const auto& [a, b, c, d] = corners;
    const vec3 normal = Normalize(glm::cross(b - a, c - a));
    // Clockwise corners make this normal point outwards. The back and the bottom pass neither test
    // and take the front's colour.
    const Color color = normal.y > 0.5f ? GlassTop : std::abs(normal.x) > 0.5f ? GlassSide : GlassFront;
    if (outline == 0) return GlassQuad(mesh, corners, color);

    const auto inset = [outline](const vec3& edge) {
        // The outline takes at most a fifth of an edge from each side, so the inner quad cannot
        // turn inside out. An outline of 0.01 on an edge of 0.02 shrinks to 0.004.
        return Normalize(edge) * std::min(outline, 0.2f * glm::length(edge));
    };
    const vec3 u = inset(d - a), v = inset(b - a);
    // Valid for rectangles only: u runs from a to d, v from a to b, and c is the corner opposite
    // a.
    const Quad inner{a + u + v, b + u - v, c - u - v, d - u + v};
    if (isFilled) GlassQuad(mesh, inner, color);
    // The border is drawn even when the face is not filled, which lets AddSlotGlass outline a slot
    // whose filling consists of several pieces.
    AddBorder(mesh, corners, inner, GlassOutline, GlassOutline);
}

// The box is as deep as the wall.
void GlassBox(MeshData& mesh, const Rect& rect, float outline, bool isFilled) {
    const Quad f = Upright(rect, WallPreview::FrontDepth()), b = Upright(rect, WallPreview::PreviewDepth() / 2);
    // Corners 0 to 3 are lower left, upper left, upper right and lower right. Each face lists them
    // clockwise as seen from outside the box; another order would turn its normal inwards and hide
    // it, as only front faces are drawn.
    const Quad faces[] = {f,
                          {f[1], b[1], b[2], f[2]},   // top
                          {b[0], b[1], f[1], f[0]},   // left
                          {f[3], f[2], b[2], b[3]},   // right
                          {b[3], b[2], b[1], b[0]},   // back
                          {b[0], f[0], f[3], b[3]}};  // bottom
    for (const Quad& face : faces) GlassFace(mesh, face, outline, isFilled);
}

// A window column's glass leaves out the opening.
void AddSlotGlass(MeshData& mesh, int column, int row, float pixel) {
    const WallLayout& layout = WallLayout::Default();
    const Rect slot = WallPreview::PreviewSlotRect(column, row);
    // The window's height is cut to this slot. For a slot from 0 to 1 and a window from 1.2 to 2,
    // both limits become 1, nothing is left of the opening, and the slot gets a plain box.
    const float bottom = std::clamp(layout.WindowCenterY - layout.WindowSize.y / 2, slot.min.y, slot.max.y);
    const float top = std::clamp(layout.WindowCenterY + layout.WindowSize.y / 2, slot.min.y, slot.max.y);
    if (layout.Columns[column].Kind != WallColumnKind::Window || top - bottom <= Tolerance)
        return GlassBox(mesh, slot, pixel, true);

    const float halfOpening = layout.WindowSize.x * WallPreview::PresentationWidth / 2;
    const float left = slot.GetCenter().x - halfOpening, right = slot.GetCenter().x + halfOpening;
    // Four pieces surround the opening: below, above, left and right. They have no outline, since
    // it would draw the seams between them; the call after the loop outlines the slot as a whole.
    for (const Rect& piece : {Rect{slot.min, {slot.max.x, bottom}}, Rect{{slot.min.x, top}, slot.max},
                              Rect{{slot.min.x, bottom}, {left, top}}, Rect{{right, bottom}, {slot.max.x, top}}})
        GlassBox(mesh, piece, 0, true);
    GlassBox(mesh, slot, pixel, false);

    // The opening has no bar where it goes on in the other row.
    const float bar = 2 * pixel;
    // In a slot from 0 to 2 with a window from 1.5 to 2.5, `top` is cut to 2, so there is a sill
    // but no lintel, and the side bars run up to the slot's edge.
    const bool hasSill = bottom > slot.min.y + Tolerance, hasLintel = top < slot.max.y - Tolerance;
    const float low = hasSill ? bottom - bar : bottom, high = hasLintel ? top + bar : top;
    // A millimetre before the glass, so that bars and glass do not compete for the same depth.
    const float front = WallPreview::FrontDepth() - 0.001f;
    const auto addBar = [&](vec2 from, vec2 to) { GlassQuad(mesh, Upright({from, to}, front), GlassOutline); };
    // The side bars take in the corners, and the sill and lintel only fill the room between them.
    // So no two bars overlap, which would show in the translucent colour.
    addBar({left - bar, low}, {left, high});
    addBar({right, low}, {right + bar, high});
    if (hasSill) addBar({left, low}, {right, bottom});
    if (hasLintel) addBar({left, top}, {right, high});
}

}  // namespace

WallPreviewMeshes::WallPreviewMeshes(SceneObject& rig) : _rig(&rig) { BuildGround(); }

// The renderer is given pointers to the mesh and the material. Both stay with the caller and have
// to live as long as the object.
SceneObject& WallPreviewMeshes::AddMeshObject(std::string name, Mesh& mesh, Material& material) {
    SceneObject& object = SceneObject::Create(std::move(name), _rig.Get());
    // The preview's camera draws this layer only.
    object.SetLayer(CoverLayer);
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(&mesh);
    renderer.SetSharedMaterial(&material);
    renderer.castsShadow = false;
    return object;
}

// ---- floor and frames

void WallPreviewMeshes::BuildGround() {
    constexpr int Cells = 32, Middle = Cells / 2;  // each way
    constexpr float Extent = 60;                   // The outermost cells stretch so far.
    constexpr float PatchInset = 0.35f, PatchDepthShare = 0.35f;
    const auto boundary = [](int i) {
        return i == 0 ? -Extent : i == Cells ? Extent : float(i - Middle) * WallPreview::GridSpacing;
    };
    // The core is kept smaller than the wall's footprint, because the patch fades out beyond it.
    const vec2 patch(WallPreview::CanonicalBounds().GetWidth() / 2 - PatchInset,
                     PatchDepthShare * WallPreview::PreviewDepth());
    MeshData floor;
    floor.positions.reserve(Cells * Cells * 4);
    floor.colors.reserve(Cells * Cells * 4);
    floor.submeshes[0].reserve(Cells * Cells * 6);
    for (int z = 0; z < Cells; ++z)
        for (int x = 0; x < Cells; ++x)
            GroundQuad(floor, {boundary(x), boundary(z)}, {boundary(x + 1), boundary(z + 1)}, patch,
                       WallPreview::Background);
    _groundMesh = std::make_unique<Mesh>(std::move(floor));
    _groundMaterial = CreateGroundMaterial();
    AddMeshObject("WallPreviewGround", *_groundMesh, *_groundMaterial);
}

void WallPreviewMeshes::AddModuleFrames(MeshData& mesh, const WallBuildState& state, float pixel) {
    const WallLayout& layout = WallLayout::Default();
    // In front of the glass, which starts at 0.045 before the wall's face, and still within the
    // box that FitCanonical frames, which ends at 0.08.
    const float z = -WallPreview::PreviewDepth() / 2 - 0.075f;
    for (int column = 0; column < std::ssize(layout.Columns); ++column)
        for (const int row : {0, 1}) {
            if (!layout.IsSlotUsable(column, row) || state.Get(column, row) <= 0) continue;
            const Rect rect = WallPreview::PreviewSlotRect(column, row);
            // At most a tenth of the shorter side, so a frame leaves the middle of a small slot
            // open. With a pixel of 0.01, a slot 1 metre wide and high gets 0.015.
            const float width = std::min(1.5f * pixel, 0.1f * std::min(rect.GetWidth(), rect.GetHeight()));
            AddBorder(mesh, Upright(rect, z), Upright({rect.min + width, rect.max - width}, z), FrameTop, FrameSide);
        }
    const vec4 white = WallAtlas::WhiteCell;
    // GlassQuad adds no texture coordinates, so they are filled up after the last border. resize
    // leaves the wall's own points alone and gives the new ones the middle of the white cell, away
    // from its neighbours in the atlas.
    mesh.uv.resize(mesh.positions.size(), vec2(white.x + white.z, white.y + white.w) / 2.f);
    // A second set is filled up only if the mesh has one.
    if (!mesh.uv2.empty()) mesh.uv2.resize(mesh.positions.size(), vec2(0));
}

// ---- glass

bool WallPreviewMeshes::SyncGhost(WallManager& manager, float pixel) {
    // The key sums up the levels and each job's slot and target, so the glass is rebuilt only when
    // one of these changes. A job at column 3, row 1 with target 2 adds 312.
    int32_t key = HashLevels(manager.State());
    for (const auto& job : manager.Jobs()) key = HashStep(key, job->Column * 100 + job->Row * 10 + job->Target);
    if (key == _ghostKey) return false;

    ClearGhost();
    // Set after ClearGhost, which resets the key to -1.
    _ghostKey = key;
    _ghostMaterial = CreatePlainMaterial();

    MeshData glass;
    for (const glm::ivec2 slot : WallPreview::ShownSlots())
        if (manager.State().Get(slot.x, slot.y) == 0 || manager.JobAt(slot.x, slot.y))
            AddSlotGlass(glass, slot.x, slot.y, pixel);
    glass.RecalculateNormals();
    _ghostMesh = std::make_unique<Mesh>(std::move(glass));
    _ghost = &AddMeshObject("PreviewSlotGhosts", *_ghostMesh, *_ghostMaterial);
    return true;
}

// The object goes before the mesh and the material that its renderer points to. It may be called
// when there is no glass.
void WallPreviewMeshes::ClearGhost() {
    if (_ghost) {
        _ghost->SetActive(false);
        _ghost->Destroy();
    }
    _ghost = nullptr;
    _ghostMesh.reset();
    _ghostMaterial.reset();
    // Makes the next SyncGhost build the glass again, even if levels and jobs are the same as
    // before.
    _ghostKey = -1;
}

}  // namespace game
