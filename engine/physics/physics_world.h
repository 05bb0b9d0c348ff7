#pragma once
// The physics world finds what rays, spheres and triggers meet, and moves the bodies. A query sees every earlier change
// of an object's place, of a collider or of an enabled flag, even within the same call. Runs are repeatable.
//
//     if (auto hit = PhysicsWorld::Current().RayCast({muzzle, direction}, 1000)) hit->object->...
//
// A ray or sphere doesn't meet a collider in which it starts. A triangle mesh is met on its front side only.
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/bounds_tree.h"

namespace engine {

class Collider;
class PlacedShape;
class SceneObject;
class Simulation;
struct Contact;

inline constexpr uint32_t AllLayers = ~0u;
// Rays pass through the objects of layer 2, unless they name that layer.
inline constexpr uint32_t RayLayers = ~(1u << 2);
constexpr uint32_t LayerBit(int layer) { return 1u << layer; }

enum class Triggers : uint8_t { Skip, Include };

// A hit is valid during the call that gets it: it holds raw pointers.
struct RayHit {
    Collider* collider = nullptr;
    SceneObject* object = nullptr;  // of the collider
    int layer = 0;                  // of the object
    vec3 point{0};
    vec3 normal{0};      // of the surface, length 1
    float distance = 0;  // how far the ray, or the centre of the sphere, went
};

// Parallel rays side by side: that of cell (column, row) starts at origin + column * columnStep + row * rowStep.
struct RayGrid {
    int columns = 0, rows = 0;
    vec3 origin{0}, columnStep{0}, rowStep{0};
    vec3 direction{0, 0, 1};
    float length = std::numeric_limits<float>::infinity();
};

// A yes or no for each cell of a grid, 64 columns to a word.
class GridBits {
public:
    GridBits() = default;
    GridBits(int columns, int rows) : _wordsPerRow((columns + 63) / 64), _words(_wordsPerRow * rows) {}

    bool Get(int column, int row) const { return _words[row * _wordsPerRow + column / 64] >> column % 64 & 1; }
    void Set(int column, int row, bool value) {
        uint64_t& word = _words[row * _wordsPerRow + column / 64];
        word = (word & ~(uint64_t{1} << column % 64)) | uint64_t{value} << column % 64;
    }
    std::span<const uint64_t> GetRow(int row) const { return {&_words[row * _wordsPerRow], size_t(_wordsPerRow)}; }
    std::span<uint64_t> GetRow(int row) { return {&_words[row * _wordsPerRow], size_t(_wordsPerRow)}; }
    int Count() const;

private:
    int _wordsPerRow = 0;
    std::vector<uint64_t> _words;
};

class PhysicsWorld {
public:
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    PhysicsWorld();
    ~PhysicsWorld();
    static PhysicsWorld& Current();

    // Directions may have any length. A ray without a direction hits nothing.
    std::optional<RayHit> RayCast(const Ray& ray, float length = Endless, uint32_t layers = RayLayers,
                                  Triggers triggers = Triggers::Skip);
    std::optional<RayHit> SphereCast(const Ray& ray, float radius, float length = Endless, uint32_t layers = RayLayers,
                                     Triggers triggers = Triggers::Skip);
    // One hit for each collider on the way, nearest first.
    std::vector<RayHit> RayCastAll(const Ray& ray, float length = Endless, uint32_t layers = RayLayers,
                                   Triggers triggers = Triggers::Skip);
    std::vector<RayHit> SphereCastAll(const Ray& ray, float radius, float length = Endless, uint32_t layers = RayLayers,
                                      Triggers triggers = Triggers::Skip);
    // The colliders that contact a sphere, in the order in which they joined the world.
    std::vector<Collider*> OverlapSphere(const vec3& center, float radius, uint32_t layers = AllLayers,
                                         Triggers triggers = Triggers::Skip);
    // The cells whose ray first meets something of the `wanted` layers; the other `layers` can hide it.
    GridBits CastGrid(const RayGrid& grid, uint32_t layers, uint32_t wanted = AllLayers);

    // Called by the application's frame after each OnFixedUpdate: bodies move, then components hear of contacts.
    void Step(float seconds);

private:
    friend class Collider;
    friend class Rigidbody;
    friend class Joint;
    friend class Simulation;

    void Add(Collider& collider);     // A collider is added when it is first enabled, and stays while it is disabled.
    void Remove(Collider& collider);  // It is removed when it is destroyed.
    void MarkChanged(Collider& collider);
    void Refresh();  // brings the shapes and the tree in line with all changes
    void Tell(const Contact& contact, bool hasBegun);
    template <class Found>
    void Cast(const Ray& ray, float radius, float& length, uint32_t layers, Triggers triggers, const Found& found);

    std::vector<Collider*> _colliders;  // in the order in which they joined; null where one was removed
    std::vector<int> _changed;          // numbers of those that changed since the last query
    BoundsTree _tree;                   // of all colliders, also those that are switched off
    bool _isTreeComplete = true;
    size_t _movesInTree = 0;
    uint64_t _lastJoined = 0;
    std::vector<Collider*> _unsimulated;  // changed since the last step
    std::unique_ptr<Simulation> _simulation;
};

}  // namespace engine
