#pragma once
// The controller swaps the view of a body for a variant of it whose loose pieces fly off.
#include <vector>

#include "engine/scene/component.h"
#include "game/names.h"

namespace engine {
class Renderer;
class Rigidbody;
}  // namespace engine

namespace game {

// A loose piece, and the bone at which it starts.
struct BoneRigidbodyPair {
    Ref<Transform> bone;
    Ref<Rigidbody> rigidbody;

    static void Describe(Fields<BoneRigidbodyPair>& fields);
};

struct MemberVariant {
    Ref<Renderer> view;  // It stands on an object of its own, which is shown and hidden.
    std::vector<BoneRigidbodyPair> rigidbodyPairs;

    static void Describe(Fields<MemberVariant>& fields);
};

class DismembermentController : public Component {
    REFLECTED(DismembermentController, Component)
    static void Describe(Fields<DismembermentController>& fields);

public:
    // Every variant is as likely as the others, the intact one too.
    void Execute();
    void Reset();
    void DisableRigidbodies();

protected:
    void OnEnable() override;
    void OnDisable() override { Reset(); }

private:
    Ref<SceneObject> _container;          // It holds the pieces.
    float force = 1, torqueForce = 1;     // impulses
    std::vector<MemberVariant> variants;  // The first one is the intact view.
};

}  // namespace game
