#pragma once
// What the preview adds to the wall: a floor, frames around the built slots, and glass boxes on the slots that are
// empty or have a job.
//
// A `pixel` is the width in metres of one pixel of the picture at zoom 1, on a screen that is 540 pixels wide.
#include <memory>

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"
#include "game/names.h"

namespace game {

class WallManager;
struct WallBuildState;

class WallPreviewMeshes {
public:
    explicit WallPreviewMeshes(SceneObject& rig);  // The floor lies there from the beginning.

    static void AddModuleFrames(MeshData& mesh, const WallBuildState& state, float pixel);
    // Returns whether the glass has changed.
    bool SyncGhost(WallManager& manager, float pixel);
    void ClearGhost();

private:
    SceneObject& AddMeshObject(std::string name, Mesh& mesh, Material& material);
    void BuildGround();

    Ref<SceneObject> _rig;
    std::unique_ptr<Material> _groundMaterial, _ghostMaterial;
    std::unique_ptr<Mesh> _groundMesh, _ghostMesh;
    Ref<SceneObject> _ghost;
    int32_t _ghostKey = -1;  // a hash of the levels and jobs for which the ghost was built
};

}  // namespace game
