#pragma once
#include "game/core/scene_object_instance.h"
#include "game/units/wardrobe/look_attribute_handler.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace game {

class HairInstance : public SceneObjectInstance {
    REFLECTED(HairInstance, SceneObjectInstance)
    static void Describe(Fields<HairInstance>& fields);

public:
    // By its first blend shape, 0 to 100. Hair without one stays as it is.
    void SetBlandShape(float weight);

private:
    Ref<SkinnedMeshRenderer> _skinnedMeshRenderer;
};

// What belongs to a face: a ring, a scar, a moustache.
class EarringsInstance : public SceneObjectInstance {
    REFLECTED(EarringsInstance, SceneObjectInstance)
};

class HairAttributeHandler : public LookAttributeHandler {
    REFLECTED(HairAttributeHandler, LookAttributeHandler)
public:
    HairAttributeHandler();
    HairInstance* HairObject() const;  // or none
    // Of the hair that it has and of any other that comes.
    void SetBlandShape(float weight);

protected:
    void PutOn() override { SetBlandShape(_blendShape); }

private:
    float _blendShape = 0;
};

// One head has all faces: each item brings the blend shape that has its name to bear.
class FaceAttributeHandler : public LookAttributeHandler {
    REFLECTED(FaceAttributeHandler, LookAttributeHandler)
    static void Describe(Fields<FaceAttributeHandler>& fields);

public:
    FaceAttributeHandler();

protected:
    void PutOn() override;

private:
    void Shape(const ItemData* item, float weight) const;

    Ref<SkinnedMeshRenderer> _skinnedMeshRenderer;
    const ItemData* _shapedItem = nullptr;
};

}  // namespace game
