#pragma once
// Lets sunlight fall in shafts through the holes of the cut-out wall on its object. Only enclosed holes count, not those
// that reach the wall's edge. WallGodRaysRendererFeature draws the shafts.
#include <memory>
#include <vector>

#include "engine/render/renderer.h"
#include "game/names.h"

namespace game {

class ProceduralCutoutWall;

class WallGodRaysSource : public Component {
    REFLECTED(WallGodRaysSource, Component)
    static void Describe(Fields<WallGodRaysSource>& fields);

public:
    // The enabled sources, in the order in which they were enabled.
    static std::vector<WallGodRaysSource*> Active();

    ProceduralCutoutWall* Wall() const { return wall.Get(); }
    Mesh* WallMesh() const { return meshFilter ? meshFilter->GetMesh() : nullptr; }
    // A square in the wall's plane for each cell of an enclosed hole and of the rim around it. It is built again when
    // the wall has changed. None without a wall.
    Mesh* ApertureMesh();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Rebuild(int columns, int rows);

    Ref<ProceduralCutoutWall> wall;  // none: the one on this object
    Ref<MeshRenderer> meshFilter;    // none: the one on this object
    std::unique_ptr<Mesh> apertureMesh;
    int version = -1;  // of the wall's mesh, when the aperture mesh was built
    int cachedX = 0, cachedY = 0;
    int _placeInActive = 0;  // from 1 on; 0 while it is disabled
};

}  // namespace game
