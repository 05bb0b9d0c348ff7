#pragma once
// One square block of the older wall. It keeps the density map that cuts lower, and has its meshes rebuilt after each cut.
// Cuts are given in the world's x and y.
#include <span>

#include "engine/scene/component.h"
#include "engine/space/math.h"
#include "game/names.h"
#include "game/samples/old_cover/density_map.h"

namespace game::Legacy {

struct CircleToCut {
    vec2 Position{0};
    float Radius = 0;
};

class RegionGenerator : public Component {
    REFLECTED(RegionGenerator, Component)

public:
    static constexpr float Emptied = -1;

    bool IsEnemys = false;  // The block is turned by 180 degrees, so the world's x runs against its own.
    float SideSize = 1;     // its thickness

    void SetBlockMap(DensityMap map, float gridStep);
    const DensityMap& GetMap() const { return _map; }

    // The value `Emptied` empties the circles. Any other one leaves a smooth rim at 0.9 of the radius.
    void Cut(std::span<const CircleToCut> circles, float value);
    void CutRectangle(vec2 worldPosition, float rectWidth, float rectHeight, float rotationZ);

private:
    vec2 ToMap(vec2 worldPosition) const;  // in metres from the first node
    void GenerateMesh();

    DensityMap _map;
    float _scale = 1;  // the distance between nodes
    vec2 _offset{0};   // from the first node to the block's origin
};

// Cuts a fixed hole into the wall above it in the hierarchy, once, just after that wall is built.
class Stamp : public Component {
    REFLECTED(Stamp, Component)
    static void Describe(Fields<Stamp>& fields);

public:
    enum class CutterType { Circle, Rectangle };

    void CutStamp(RegionGenerator& region) const;

    vec3 leftTop() const { return Corner(-1, 1); }
    vec3 rightTop() const { return Corner(1, 1); }
    vec3 leftBottom() const { return Corner(-1, -1); }
    vec3 rightBottom() const { return Corner(1, -1); }

    CutterType cutterType = CutterType::Circle;
    float radius = 0;  // of a circle
    vec2 size{0};      // of a rectangle

private:
    vec3 Corner(float right, float up) const;
};

}  // namespace game::Legacy
