#pragma once
// The base of all components that draw something in the world.
#include <memory>
#include <vector>

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"
#include "engine/space/shapes.h"

namespace engine {

class Camera;
class DrawList;
class MergedMeshes;

class Renderer : public Component {
    REFLECTED(Renderer, Component)
    static void Describe(Fields<Renderer>& fields);

public:
    bool castsShadow = true;
    bool isHidden = false;

    // One material for each submesh. The shared ones may be drawn by others too.
    const std::vector<Ref<Material>>& GetSharedMaterials() const { return _materials; }
    void SetSharedMaterials(std::vector<Ref<Material>> materials) { _materials = std::move(materials); }
    Material* GetSharedMaterial(size_t slot = 0) const;
    void SetSharedMaterial(Material* material, size_t slot = 0);
    // Returns a material that only this renderer uses. The first call copies the shared one and puts the copy in its
    // place. Returns null for an empty slot.
    Material* GetMaterial(size_t slot = 0);

    // Values that take precedence over those of the materials, for all slots or for one. Content can't set them.
    ShaderValues& GetValues() { return _values; }
    ShaderValues& GetValues(size_t slot);

    bool HasValues() const;

    // The bounds are in the world's space.
    virtual Bounds GetBounds() const = 0;
    virtual Mesh* GetMesh() const { return nullptr; }

    // Adds what is to be drawn for this camera.
    virtual void Collect(DrawList& list) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class DrawList;

    std::vector<Ref<Material>> _materials;
    std::vector<std::unique_ptr<Material>> _own;
    ShaderValues _values;
    std::vector<std::unique_ptr<ShaderValues>> _slotValues;
};

// Draws a mesh at the place of its object.
class MeshRenderer : public Renderer {
    REFLECTED(MeshRenderer, Renderer)
    static void Describe(Fields<MeshRenderer>& fields);

public:
    void SetMesh(Mesh* mesh) { _mesh = mesh; }

    Mesh* GetMesh() const override { return _mesh.Get(); }
    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

    // True when it draws each submesh once, opaque and without values of its own, so that it can be merged with others.
    bool IsPlain() const;

private:
    friend class MergedMeshes;

    Ref<Mesh> _mesh;
    std::shared_ptr<MergedMeshes> _merged;  // null while it is drawn alone
    size_t _memberNumber = 0;               // its index among the merged ones
    mutable Bounds _bounds;                 // for the two versions below
    mutable uint32_t _placeVersion = 0, _meshVersion = 0;
};

}  // namespace engine
