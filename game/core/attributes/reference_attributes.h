#pragma once
// Attributes that refer to something of the engine. Copies refer to the same.
#include <vector>

#include "game/core/attributes/attribute.h"

namespace engine {
class Collider;
class Material;
class Mesh;
class MeshRenderer;
class Renderer;
class Sprite;
class VideoClip;
}  // namespace engine

namespace game {

class SceneObjectInstance;

// ---- things of content

template <class TAttribute, class T>
class ReferenceAttribute : public ValueHolderAttribute<TAttribute, Ref<T>> {
    using Holder = ValueHolderAttribute<TAttribute, Ref<T>>;

public:
    // Raises OnValueChanged alone.
    void SetValue(Ref<T> value) override {
        this->_value = std::move(value);
        this->OnValueChanged.Raise(this->_value);
    }
    // Tells only of another object.
    void SetInstance(const Attribute& other) override {
        const auto* same = Cast<TAttribute>(&other);
        if (same && same->Value() != this->_value) Holder::SetValue(same->Value());
    }
};

class SpriteAttribute : public ReferenceAttribute<SpriteAttribute, Sprite> {
    REFLECTED(SpriteAttribute, Attribute)
};
class ABTestSpriteAttribute : public ReferenceAttribute<ABTestSpriteAttribute, Sprite> {
    REFLECTED(ABTestSpriteAttribute, Attribute)
};
// The video that the player's views of an item play.
class VideoAttribute : public ReferenceAttribute<VideoAttribute, VideoClip> {
    REFLECTED(VideoAttribute, Attribute)
};
// The video that the opponent's views of an item play.
class EnemyVideoAttribute : public ReferenceAttribute<EnemyVideoAttribute, VideoClip> {
    REFLECTED(EnemyVideoAttribute, Attribute)
};
class SceneObjectAttribute : public ReferenceAttribute<SceneObjectAttribute, SceneObject> {
    REFLECTED(SceneObjectAttribute, Attribute)
};
class MaterialAttribute : public ReferenceAttribute<MaterialAttribute, Material> {
    REFLECTED(MaterialAttribute, Attribute)
};
class MeshAttribute : public ReferenceAttribute<MeshAttribute, Mesh> {
    REFLECTED(MeshAttribute, Attribute)
};
class MaterialsAttribute : public ValueHolderAttribute<MaterialsAttribute, std::vector<Ref<Material>>> {
    REFLECTED(MaterialsAttribute, Attribute)
public:
    void SetInstance(const Attribute& other) override;
};

// ---- parts of a scene object; a copy in another store refers to none

template <class TAttribute, class T>
class PartAttribute : public ValueHolderAttribute<TAttribute, Ref<T>> {
public:
    void SetInstance(const Attribute&) override {}
};

class MeshFilterAttribute : public PartAttribute<MeshFilterAttribute, MeshRenderer> {  // what shows a mesh
    REFLECTED(MeshFilterAttribute, Attribute)
};
class RendererAttribute : public PartAttribute<RendererAttribute, Renderer> {
    REFLECTED(RendererAttribute, Attribute)
};
class TransformAttribute : public PartAttribute<TransformAttribute, Transform> {
    REFLECTED(TransformAttribute, Attribute)
};

class SkinnedMeshRendererAttribute : public RendererAttribute {
    REFLECTED(SkinnedMeshRendererAttribute, RendererAttribute)
};

// The spawned object that shows an item.
class SceneObjectInstanceAttribute
    : public AbstractValueAttribute<SceneObjectInstanceAttribute, Ref<SceneObjectInstance>> {
    REFLECTED(SceneObjectInstanceAttribute, Attribute)
};

// What hair and garments of a unit collide with. Setting it tells nobody; taking another's tells with that one.
class ClothCollidersAttribute : public ValueHolderAttribute<ClothCollidersAttribute, std::vector<Ref<Collider>>> {
    REFLECTED(ClothCollidersAttribute, Attribute)
public:
    void SetValue(std::vector<Ref<Collider>> colliders) override { _value = std::move(colliders); }
    void SetInstance(const Attribute& other) override;
};

}  // namespace game
