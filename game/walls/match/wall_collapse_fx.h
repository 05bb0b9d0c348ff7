#pragma once
// The blocks that fall out of the walls: boxes that fly, tumble, bounce on the ground and shrink away. All of them are one
// mesh, whose object appears with the first piece.
#include <array>
#include <memory>
#include <span>

#include "engine/base/random.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "engine/space/rotation.h"
#include "game/names.h"

namespace game {

class WallCollapseFX : public Component {
    REFLECTED(WallCollapseFX, Component)
public:
    static constexpr size_t MaxPieces = 256;

    // Its places and speeds are those of the world.
    struct Piece {
        vec3 Pos{0};
        vec3 Vel{0};
        vec3 AngVel{0};  // the axis times the radians per second
        vec3 Size{0};
        quat Rot = NoRotation;
        vec4 Uv{0};  // uMin, vMin, uMax, vMax
        ColorBytes Col;
        float LocalY = 0;  // its height in its wall
        float Delay = 0;   // seconds until it moves
        float Age = 0;     // seconds since then
        float GroundY = 0;
        bool Alive = false;
        bool Pending = false;  // It is queued, but not launched yet.
    };

    static WallCollapseFX* Instance();  // or none

    // The piece waits in its place for the launch. It is dropped while all slots are taken.
    static void Queue(const vec3& worldCenter, const vec3& size, const quat& rotation, const vec4& uv, ColorBytes color,
                      float localY, float groundY);
    // All queued pieces burst apart as one, the lowest first.
    static void Launch(const vec3& shotDirection);
    static void Clear();

    std::span<const Piece> Pieces() const { return _pieces; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    static WallCollapseFX& Ensure();
    void LaunchPiece(Piece& piece, const vec3& center, const vec3& forward);
    float RandomSigned() { return _rnd.Range(-1.f, 1.f); }

    std::array<Piece, MaxPieces> _pieces;
    RandomStream _rnd{4321};
    size_t _next = 0;  // the slot to try first
    int32_t _alive = 0;
    bool _meshEmpty = true;
    Mesh _mesh;
};

}  // namespace game
