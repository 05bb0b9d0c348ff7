#pragma once
// A character that can fall has two skeletons: one that its animator moves, and one of rigid bodies in a container. The
// controller shows one of them at a time. The template figures/falling is such a character.
#include <string>
#include <vector>

#include "engine/content/asset.h"
#include "engine/scene/component.h"
#include "engine/space/rotation.h"
#include "engine/tasks/task.h"
#include "game/names.h"

namespace engine {
class Animator;
class Rigidbody;
}  // namespace engine

namespace game {

struct BoneTransform {
    BoneTransform() = default;
    BoneTransform(const vec3& position, const quat& rotation) : position(position), rotation(rotation) {}
    explicit BoneTransform(const Rigidbody& body);  // its local pose

    vec3 position{0};
    quat rotation{NoRotation};
};

// One get-up animation: the animator's state, and the name of the animation that this state plays.
struct AnimatorNames {
    std::string state, clip;

    static void Describe(Fields<AnimatorNames>& fields);
};

// The values from which an author builds one body and its joint. The limits are degrees.
struct JointParams {
    float mass = 1, drag = 0;
    vec3 axis{1, 0, 0}, swingAxis{0, 1, 0};
    float lowTwistLimit = 0, highTwistLimit = 0, swing1Limit = 0, swing2Limit = 0;

    static void Describe(Fields<JointParams>& fields);
};

// The preset serves authors only; the running game doesn't read it.
class RagdollPreset : public Asset {
    REFLECTED(RagdollPreset, Asset)
    static void Describe(Fields<RagdollPreset>& fields);

public:
    std::vector<JointParams> jointParams;
};

class RagdollController : public Component {
    REFLECTED(RagdollController, Component)
    static void Describe(Fields<RagdollController>& fields);

public:
    Event<bool> OnAbleChanged;  // It is raised before the character falls (true) or gets up (false).
    Event<> OnKilled, OnHitted;

    // A recoverable character gets up after every hit. Kill ends that, until the component is enabled again.
    bool isRecoverable = false;

    // Lets the character fall with a push of so many newton seconds, which always lifts. The bodies within the radius of
    // the position share the push, and the nearest one gets it whole besides. The task ends when the character begins to
    // get up, or with the next hit.
    Task<> Hit(vec3 position, vec3 direction, float force, float radius);
    void Kill(const vec3& position, const vec3& direction, float force, float radius);
    Task<> StandUp() { return SetAble(false); }
    // Switches to the ragdoll at once (true), or blends back to the get-up animation where the ragdoll lies (false).
    Task<> SetAble(bool value);
    void DisableRigidbodies() { SetKinematic(true); }

    // A fall begins in the pose of the bones. This gives them the pose of a ragdoll that lies already.
    void MoveBonesToBodies();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { CancelGetUp(); }

private:
    void CancelGetUp();
    void SetKinematic(bool isKinematic);
    void MoveBodiesToBones();
    void AddForce(const vec3& position, const vec3& direction, float force, float radius);
    void PlaceRoot(bool isFlipped);
    void StorePoses(const std::string& clip);
    Task<> BlendToAnimation(bool isFlipped, CancelToken token);

    uint32_t groundLayerMask = 1;
    float timeOut = 1;  // The seconds for which the character lies.
    // It gets up with the second when its hips face the ground, and with the first otherwise.
    AnimatorNames forwardAnimatorNames, backwardAnimatorNames;
    Ref<SceneObject> container;  // Content leaves it active, so that its joints are created in the pose of rest.
    Ref<RagdollPreset> ragdollPreset;
    Ref<Transform> rootTransform;  // It is moved below the hips when the character gets up.
    Ref<Animator> animator;        // It must keep its state while its object is hidden.
    Ref<Rigidbody> hips;
    std::vector<Ref<Rigidbody>> rigidbodies;  // There is one for each bone, in the same order, parents first.
    std::vector<Ref<Transform>> bones;

    bool _isRecoverable = false;
    CancelSource _source;  // of the pending get-up
    std::vector<BoneTransform> _animationBoneTransforms, _ragdollBoneTransforms;
};

// The component keeps a lying character down when it is hit again. Without it, each fall begins from the last animated
// pose, and the character jumps upright for a moment.
class RagdollPoseKeeper : public Component {
    REFLECTED(RagdollPoseKeeper, Component)
protected:
    void OnCreate() override;
};

}  // namespace game
