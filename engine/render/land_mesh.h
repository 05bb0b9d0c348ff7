#pragma once
// One mesh with the ground up to the horizon, and with what stands on it in great numbers. Content describes the ground
// by areas, of which each changes what the ones before it have made:
//
//     { "type": "LandMesh", "from": [-300, -300], "to": [300, 500], "fine": [[0, 0], [0, 200]], "areas": [
//         { "size": [900, 900], "soft": 0, "color": [0.5, 0.6, 0.3, 1], "rough": 3, "grain": 40 },
//         { "at": [120, 300], "size": [160, 120], "raise": 60, "rough": 20, "grain": 25 },
//         { "at": [0, 0], "size": [40, 40], "soft": 0.3, "level": 0, "room": 0.5 } ],
//       "things": [ { "mesh": "arenas/pine", "count": 200, "scale": [0.8, 1.3] } ] }
//
// The mesh's own triangles are the ground, which a renderer draws in tiles with its first material. The things are
// further pieces, drawn with its second material.
#include <optional>

#include "engine/render/mesh.h"
#include "engine/space/color.h"
#include "engine/space/math.h"

namespace engine {

// An oval area of the ground.
struct LandArea {
    vec2 at{0};                  // x and z of its middle
    vec2 size{20};               // metres from side to side
    float soft = 1;              // the share of the way to its middle on which its effect grows to the full
    float ragged = 0;            // how many metres its border strays
    float rough = 0;             // the height of bumps, in metres
    float grain = 30;            // the distance between bumps, in metres
    float raise = 0;             // how much it raises the ground, in metres
    std::optional<float> level;  // the height to which it levels the ground
    Color color{1, 1, 1, 0};     // is mixed in by its alpha
    std::optional<float> room;   // Things that are higher than so many metres don't stand here.

    // Returns the strength of the area's effect at a point, from 0 to 1.
    float GetWeight(const vec2& point) const;
    static void Describe(Fields<LandArea>& fields);
};

struct LandThings {
    Ref<Mesh> mesh;
    int count = 10;
    vec2 at{0}, size{200};  // the rectangle in which they stand
    vec2 scale{0.8f, 1.2f};
    float steepest = 30;  // degrees
    float shade = 0.4f;   // how much darker the ground is below them
    uint8_t submesh = 1;  // the renderer's material for their first submesh

    static void Describe(Fields<LandThings>& fields);
};

class LandMesh : public Mesh {
    REFLECTED(LandMesh, Mesh)
    static void Describe(Fields<LandMesh>& fields);
    void AfterRead();

public:
    float GetHeight(const vec2& point) const;

    bool HasPieces() const override { return true; }
    std::vector<MeshPiece> GetPieces() override;

protected:
    std::vector<MeshLevel> BuildLevels() const override { return {}; }  // Each tile has its own.

private:
    std::vector<float> GetLines(int axis) const;
    void PlaceThings(const LandThings& things, uint64_t number, MeshData& ground);
    MeshData CutTile(size_t firstColumn, size_t firstRow) const;

    vec2 _from{-100}, _to{100};
    std::vector<vec2> _fine{vec2(0)};  // The ground has its smallest triangles around these points.
    float _step = 1;                   // the size of those triangles, in metres
    Color _steepColor{0.5f, 0.45f, 0.4f, 1};
    Color _highColor{0.95f, 0.96f, 1, 1};
    float _highFrom = 1000;  // metres
    std::vector<LandArea> _areas;
    std::vector<LandThings> _things;

    size_t _columns = 0;  // of the ground's vertices
    std::vector<MeshPiece> _placedThings;
    std::vector<std::unique_ptr<Mesh>> _tiles;
};

}  // namespace engine
