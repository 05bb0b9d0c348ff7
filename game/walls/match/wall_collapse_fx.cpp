/*
 * Moves and draws the loose blocks of broken walls in a fixed array of 256 slots. Queue fills a
 * free slot with a piece that stands still until Launch gives all waiting pieces their speeds and
 * start delays. From then on OnLateUpdate moves the launched pieces once a frame, ends those that
 * are too old and writes the rest into the mesh. Each slot owns the same 24 vertices for good, so
 * the triangles laid down in OnCreate stay as they are. The single instance is held by
 * SharedWallState: Queue creates it on demand, while Launch and Clear do nothing without it.
 */
#include "game/walls/match/wall_collapse_fx.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/register.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/core/layers.h"
#include "game/walls/blocks/shared_wall_state.h"
#include "game/walls/mesh/wall_assets.h"

namespace game {

namespace {

using Piece = WallCollapseFX::Piece;

constexpr float Gravity = 9.81f;
constexpr float CollapseDuration = 0.15f;  // seconds between the start of the lowest piece and that of the highest
constexpr vec2 RadialSpeed(0.4f, 0.8f), UpSpeed(2, 3.2f), ShotSpeed(0.6f, 1.2f);  // the least and the most
constexpr vec2 Spin(2.5f, 5);                                                     // in radians per second
constexpr float Restitution = 0.25f;
constexpr float GroundFriction = 0.6f;  // the share of its speed that a piece keeps in each frame on the ground
constexpr float Life = 2.2f, FadeTime = 0.35f;
constexpr float EdgeUvFraction = 0.2f;  // the middle strip of a face's picture, which the sides show
constexpr float Tiny = 0.0001f;

constexpr size_t FaceCorners = 4, BoxCorners = 6 * FaceCorners;

vec3 Horizontal(const vec3& vector) { return {vector.x, 0, vector.z}; }
bool IsWaiting(const Piece& piece) { return piece.Alive && piece.Pending; }

void Simulate(Piece& piece, float seconds) {
    if (piece.Delay > 0) {
        // The frame in which the delay runs out is used in part: with 0.01 s left and a frame of
        // 0.016 s, the piece moves for the remaining 0.006 s. This keeps the stagger independent
        // of the frame rate.
        piece.Delay -= seconds;
        if (piece.Delay > 0) return;
        seconds = -piece.Delay;
    }
    piece.Vel.y -= Gravity * seconds;
    piece.Age += seconds;
    piece.Pos += piece.Vel * seconds;
    // A spin near zero is skipped, since the axis is found by dividing by it.
    if (const float spin = glm::length(piece.AngVel); spin > 0.001f)
        piece.Rot = glm::angleAxis(spin * seconds, piece.AngVel / spin) * piece.Rot;

    const glm::mat3 axes = glm::mat3_cast(piece.Rot);
    // Half the height of the turned box: the upward share of each of its axes, weighted by its
    // size. A box of 0.4 x 0.2 x 0.2 gives 0.1 while it lies flat and 0.2 when it stands on end.
    const float halfHeight = glm::dot(glm::abs(vec3(axes[0].y, axes[1].y, axes[2].y)), piece.Size) / 2;
    if (piece.Pos.y >= piece.GroundY + halfHeight) return;
    piece.Pos.y = piece.GroundY + halfHeight;
    // Only a falling piece bounces, at a quarter of its speed: 4 m/s down becomes 1 m/s up. One
    // that rises while a turning corner dips into the ground keeps its upward speed.
    if (piece.Vel.y < 0) piece.Vel.y *= -Restitution;
    piece.Vel *= vec3(GroundFriction, 1, GroundFriction);
    piece.AngVel *= GroundFriction;
}

struct Face {
    vec3 Center;
    vec3 Across, Up;  // half of its extent
    vec3 Normal;
    vec4 Uv;
};

void WriteFace(MeshData& mesh, size_t first, const Face& face, ColorBytes color) {
    constexpr vec2 Corners[FaceCorners] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    // The triangles of OnCreate run counterclockwise round across x up, so that product has to
    // point along the normal. Otherwise the face would be seen from inside the box.
    const vec3 across = glm::dot(glm::cross(face.Across, face.Up), face.Normal) < 0 ? -face.Across : face.Across;
    for (size_t i = 0; i < FaceCorners; ++i) {
        const vec2 corner = Corners[i];
        mesh.positions[first + i] = face.Center + across * corner.x + face.Up * corner.y;
        mesh.uv[first + i] = {corner.x < 0 ? face.Uv.x : face.Uv.z, corner.y < 0 ? face.Uv.y : face.Uv.w};
        mesh.normals[first + i] = face.Normal;
        mesh.colors[first + i] = color;
    }
}

void WriteBox(MeshData& mesh, size_t slot, const Piece& piece, float scale) {
    const glm::mat3 axes = glm::mat3_cast(piece.Rot);
    const vec3 half = piece.Size * scale / 2.f;
    const vec3 u = axes[0] * half.x, v = axes[1] * half.y, w = axes[2] * half.z;

    const vec4 uv = piece.Uv;
    // The narrow sides show a strip through the middle of the picture instead of all of it
    // squeezed. For a picture from 0 to 1, top and bottom take v from 0.4 to 0.6, and left and
    // right take u from 0.4 to 0.6.
    const vec2 middle = vec2(uv.x + uv.z, uv.y + uv.w) / 2.f;
    const vec2 strip = vec2(uv.z - uv.x, uv.w - uv.y) * EdgeUvFraction / 2.f;
    const vec4 level(uv.x, middle.y - strip.y, uv.z, middle.y + strip.y);
    const vec4 upright(middle.x - strip.x, uv.y, middle.x + strip.x, uv.w);

    const Face faces[] = {{piece.Pos + w, -u, v, axes[2], uv},     {piece.Pos - w, u, v, -axes[2], uv},
                          {piece.Pos + v, u, w, axes[1], level},   {piece.Pos - v, u, -w, -axes[1], level},
                          {piece.Pos + u, w, v, axes[0], upright}, {piece.Pos - u, -w, v, -axes[0], upright}};
    for (size_t i = 0; i < std::size(faces); ++i)
        WriteFace(mesh, slot * BoxCorners + i * FaceCorners, faces[i], piece.Col);
}

// The corners of a free slot all lie in the origin, where its triangles cover nothing.
void ClearBox(MeshData& mesh, size_t slot) {
    const std::span corners = std::span(mesh.positions).subspan(slot * BoxCorners, BoxCorners);
    // Two corners stand for all 24, so a slot that is already clear isn't written again in each
    // frame.
    if (corners.front() != vec3(0) || corners.back() != vec3(0)) std::ranges::fill(corners, vec3(0));
}

}  // namespace

REGISTER(WallCollapseFX)

WallCollapseFX* WallCollapseFX::Instance() { return SharedWallState::Current().Collapse.Get(); }

WallCollapseFX& WallCollapseFX::Ensure() {
    Ref<WallCollapseFX>& instance = SharedWallState::Current().Collapse;
    if (instance) return *instance;
    SceneObject& object = SceneObject::Create("WallCollapseFX");
    object.SetLayer(CoverLayer);
    instance = &object.AddComponent<WallCollapseFX>();
    return *instance;
}

void WallCollapseFX::OnCreate() {
    constexpr uint32_t Corners = MaxPieces * BoxCorners;
    MeshData& mesh = _mesh.Edit();
    mesh.positions.assign(Corners, vec3(0));
    mesh.normals.assign(Corners, WorldUp);
    mesh.uv.assign(Corners, vec2(0));
    mesh.colors.resize(Corners);
    std::vector<uint32_t>& indices = mesh.submeshes[0];
    // Two triangles for each face, in the corner order of WriteFace. These indices are not touched
    // again; a slot is shown or hidden by its positions alone.
    for (uint32_t first = 0; first < Corners; first += FaceCorners)
        indices.insert(indices.end(), {first, first + 2, first + 1, first, first + 3, first + 2});

    auto& renderer = GetObject().AddComponent<MeshRenderer>();
    renderer.SetMesh(&_mesh);
    renderer.SetSharedMaterial(WallAssets::BlockMaterial());
    renderer.castsShadow = false;
    renderer.GetValues().SetFloat("_ReceiveShadows", 0);
    renderer.isHidden = true;
}

void WallCollapseFX::Queue(const vec3& worldCenter, const vec3& size, const quat& rotation, const vec4& uv,
                           ColorBytes color, float localY, float groundY) {
    WallCollapseFX& effect = Ensure();
    // The search starts behind the slot that was filled last and wraps round, so slot 0 follows
    // slot 255. A full array ends the loop without a change.
    for (size_t tried = 0; tried < MaxPieces; ++tried) {
        const size_t slot = (effect._next + tried) % MaxPieces;
        if (effect._pieces[slot].Alive) continue;
        effect._next = (slot + 1) % MaxPieces;
        effect._pieces[slot] = {.Pos = worldCenter,
                                .Size = size,
                                .Rot = rotation,
                                .Uv = uv,
                                .Col = {color.r, color.g, color.b},
                                .LocalY = localY,
                                .GroundY = groundY,
                                .Alive = true,
                                .Pending = true};
        // The count has to rise here, or OnLateUpdate would return early and the waiting piece
        // would not be drawn.
        ++effect._alive;
        return;
    }
}

void WallCollapseFX::Launch(const vec3& shotDirection) {
    WallCollapseFX* effect = Instance();
    if (!effect) return;

    vec3 moment(0);
    float mass = 0, lowest = std::numeric_limits<float>::max(), highest = -lowest;
    for (const Piece& piece : effect->_pieces) {
        if (!IsWaiting(piece)) continue;
        // Volume serves as weight, so large pieces pull the centre towards them. The lower bound
        // keeps the total above zero for flat pieces.
        const float weight = std::max(piece.Size.x * piece.Size.y * piece.Size.z, Tiny);
        moment += piece.Pos * weight;
        mass += weight;
        lowest = std::min(lowest, piece.LocalY);
        highest = std::max(highest, piece.LocalY);
    }
    // A second pass is needed because the centre and the height range must be known before the
    // first launch, which ends that piece's waiting. If nothing waits, the division by the mass is
    // not reached.
    for (Piece& piece : effect->_pieces) {
        if (!IsWaiting(piece)) continue;
        // Heights of 0, 1 and 2 m give delays of 0, 0.075 and 0.15 s. Pieces of equal height all
        // get 0, as the lower bound keeps the divisor from being zero.
        piece.Delay = (piece.LocalY - lowest) / std::max(highest - lowest, Tiny) * CollapseDuration;
        effect->LaunchPiece(piece, moment / mass, Normalize(Horizontal(shotDirection)));
    }
}

void WallCollapseFX::LaunchPiece(Piece& piece, const vec3& center, const vec3& forward) {
    const auto draw = [this](const vec2& range) { return _rnd.Range(range.x, range.y); };
    piece.Pending = false;

    vec3 outward = Horizontal(piece.Pos - center);
    // A piece right above, below or at the centre has no direction of its own and gets a random
    // one.
    if (glm::dot(outward, outward) <= Tiny) outward = {RandomSigned(), 0, RandomSigned()};
    piece.Vel = Normalize(outward) * draw(RadialSpeed);
    piece.Vel += forward * draw(ShotSpeed);
    piece.Vel += WorldUp * draw(UpSpeed);

    const vec3 axis{RandomSigned(), RandomSigned(), RandomSigned()};
    piece.AngVel = (glm::dot(axis, axis) <= Tiny ? WorldUp : Normalize(axis)) * draw(Spin);
}

void WallCollapseFX::Clear() {
    WallCollapseFX* effect = Instance();
    if (!effect) return;
    // The mesh still shows the old boxes. As _meshEmpty stays false, the next OnLateUpdate clears
    // them and hides the renderer.
    effect->_pieces.fill({});
    effect->_alive = 0;
}

void WallCollapseFX::OnLateUpdate() {
    if (_alive == 0 && _meshEmpty) return;
    MeshData& mesh = _mesh.Edit();
    const float seconds = Clock::Current().GetDelta();
    _alive = 0;
    for (size_t slot = 0; slot < MaxPieces; ++slot) {
        Piece& piece = _pieces[slot];
        if (piece.Alive && !piece.Pending) Simulate(piece, seconds);
        // Age grows only in Simulate, so a piece that waits for its launch can't run out of life.
        if (piece.Age >= Life) piece.Alive = false;
        if (piece.Alive) {
            // The box keeps its full size up to an age of 1.85 s, has half of it at 2.025 s and is
            // gone at 2.2 s.
            WriteBox(mesh, slot, piece, Clamp01((Life - piece.Age) / FadeTime));
            ++_alive;
        } else {
            ClearBox(mesh, slot);
        }
    }
    _meshEmpty = _alive == 0;
    GetComponent<MeshRenderer>()->isHidden = _meshEmpty;
}

}  // namespace game
