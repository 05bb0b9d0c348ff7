/*
 * Registers the attributes that refer to engine objects and defines how the two that hold lists
 * take over another's list.
 */
#include "engine/base/register.h"

#define REGISTER_FAMILY REGISTER
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/sprite.h"
#include "engine/ui/video_player.h"
#include "game/core/attributes/reference_attributes.h"
#include "game/core/scene_object_instance.h"

namespace game {
REGISTER(SpriteAttribute)
REGISTER(ABTestSpriteAttribute)
REGISTER(VideoAttribute)
REGISTER(EnemyVideoAttribute)
REGISTER(SceneObjectAttribute)
REGISTER(MaterialAttribute)
REGISTER(MeshAttribute)
REGISTER(MaterialsAttribute)
REGISTER(MeshFilterAttribute)
REGISTER(RendererAttribute)
REGISTER(SkinnedMeshRendererAttribute)
REGISTER(TransformAttribute)
REGISTER(SceneObjectInstanceAttribute)
REGISTER(ClothCollidersAttribute)

void MaterialsAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<MaterialsAttribute>(&other);
    // SetValue would raise its events for an equal list too, hence the comparison.
    if (same && same->Value() != Value()) SetValue(same->Value());
}

void ClothCollidersAttribute::SetInstance(const Attribute& other) {
    const auto* same = Cast<ClothCollidersAttribute>(&other);
    if (!same) return;
    SetValue(same->Value());
    // SetValue is silent in this class, so the event is raised here, even for an equal list.
    // Subscribers get the other attribute as the argument, not this one.
    OnChanged.Raise(other);
}

}  // namespace game
