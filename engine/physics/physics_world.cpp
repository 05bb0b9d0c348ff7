/*
 * Keeps the list of colliders, answers ray, sphere and grid queries, and passes on the contacts of
 * each simulation step. Changes are only collected as they happen; the next query calls Refresh,
 * which places the changed shapes and brings the tree up to date. The tree then proposes colliders
 * by their number in the list, and the exact shapes decide. Numbers follow the order of joining,
 * which settles ties and makes results independent of the order of the search. After a step, Tell
 * calls the components on both sides of each contact.
 */
#include "engine/physics/physics_world.h"

#include <algorithm>
#include <bit>

#include "engine/application.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigidbody.h"
#include "engine/physics/simulation.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// How many times the items of the tree may have moved until it is built anew.
constexpr size_t MovesPerItem = 8;

// Disabled colliders stay in the list and the tree, so each query has to leave them out here.
bool IsMet(const Collider& collider, uint32_t layers, Triggers triggers) {
    return collider.IsActiveAndEnabled() && (triggers == Triggers::Include || !collider.IsTrigger()) &&
           layers & LayerBit(collider.GetObject().GetLayer());
}

// The distance leads to the centre of the sphere at the moment of touching; from there the surface
// lies one radius against the normal. This needs a normal of length one unless the radius is 0.
RayHit ToRayHit(const Ray& ray, float radius, Collider& collider, const ShapeHit& hit) {
    SceneObject& object = collider.GetObject();
    return {&collider,  &object,     object.GetLayer(), ray.At(hit.distance) - hit.normal * radius,
            hit.normal, hit.distance};
}

}  // namespace

int GridBits::Count() const {
    int count = 0;
    for (const uint64_t word : _words) count += std::popcount(word);
    return count;
}

PhysicsWorld::PhysicsWorld() : _simulation(std::make_unique<Simulation>(*this)) {}
PhysicsWorld::~PhysicsWorld() = default;
PhysicsWorld& PhysicsWorld::Current() { return *Application::Current().physics; }

void PhysicsWorld::Add(Collider& collider) {
    if (collider._number < 0) {
        collider._number = static_cast<int>(_colliders.size());
        collider._joined = ++_lastJoined;
        _colliders.push_back(&collider);
        // The tree has no leaf for the new number, so the next Refresh must build it anew instead
        // of moving boxes.
        _isTreeComplete = false;
    }
    MarkChanged(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    if (collider._number < 0) return;
    _simulation->Remove(collider);
    std::erase(_unsimulated, &collider);
    // The place is emptied, not erased, because the other colliders, _changed and the tree still
    // use their numbers. Refresh closes the gaps when it rebuilds the tree.
    _colliders[collider._number] = nullptr;
    collider._number = -1;
}

void PhysicsWorld::MarkChanged(Collider& collider) {
    // The flag keeps a collider from being listed twice, however often it moves between two
    // refreshes.
    if (collider._number < 0 || collider._isChanged) return;
    collider._isChanged = true;
    _changed.push_back(collider._number);
}

void PhysicsWorld::Refresh() {
    if (_changed.empty()) return;
    for (const int number : _changed) {
        Collider* collider = _colliders[number];
        if (!collider) continue;
        collider->_isChanged = false;
        collider->_shape = collider->Place();
        if (_isTreeComplete) _tree.Move(number, collider->_shape.GetBounds());
        // The second flag lets a collider wait in _unsimulated only once, even over several
        // refreshes.
        if (!collider->_isUnsimulated) _unsimulated.push_back(collider);
        collider->_isUnsimulated = true;
    }
    _movesInTree += _changed.size();
    _changed.clear();
    // Moved boxes make the tree looser, so it is rebuilt after enough moves: with 100 colliders,
    // once 800 have been counted.
    if (_isTreeComplete && _movesInTree < _colliders.size() * MovesPerItem) return;

    // Erasing keeps the order, so a lower number still means an earlier collider. All numbers
    // change together with the tree, and _changed, which holds old ones, has already been emptied.
    std::erase(_colliders, nullptr);
    std::vector<Bounds> bounds;
    bounds.reserve(_colliders.size());
    for (Collider* collider : _colliders) {
        collider->_number = static_cast<int>(bounds.size());
        bounds.push_back(collider->_shape.GetBounds());
    }
    _tree.Build(bounds);
    _isTreeComplete = true;
    _movesInTree = 0;
}

template <class Found>
void PhysicsWorld::Cast(const Ray& ray, float radius, float& length, uint32_t layers, Triggers triggers,
                        const Found& found) {
    Refresh();
    if (ray.direction == vec3(0)) return;
    // The length is passed by reference all the way, so a callback that shortens it also narrows
    // the rest of the search.
    _tree.Along(ray, radius, length, [&](int number) {
        Collider* collider = _colliders[number];
        if (!collider || !IsMet(*collider, layers, triggers)) return;
        const auto hit =
            radius > 0 ? collider->_shape.SphereCast(ray, radius, length) : collider->_shape.RayCast(ray, length);
        if (hit) found(*collider, *hit);
    });
}

std::optional<RayHit> PhysicsWorld::SphereCast(const Ray& given, float radius, float length, uint32_t layers,
                                               Triggers triggers) {
    // With a direction of length one, distances are in world units.
    const Ray ray{given.origin, Normalize(given.direction)};
    Collider* nearest = nullptr;
    ShapeHit nearestHit;
    Cast(ray, radius, length, layers, triggers, [&](Collider& collider, const ShapeHit& hit) {
        // Of two at the same distance it is the one that was there first, whatever the order of the search.
        if (nearest && hit.distance == length && nearest->_number < collider._number) return;
        nearest = &collider;
        nearestHit = hit;
        length = hit.distance;
    });
    if (!nearest) return std::nullopt;
    return ToRayHit(ray, radius, *nearest, nearestHit);
}

std::optional<RayHit> PhysicsWorld::RayCast(const Ray& ray, float length, uint32_t layers, Triggers triggers) {
    return SphereCast(ray, 0, length, layers, triggers);
}

std::vector<RayHit> PhysicsWorld::SphereCastAll(const Ray& given, float radius, float length, uint32_t layers,
                                                Triggers triggers) {
    const Ray ray{given.origin, Normalize(given.direction)};
    std::vector<RayHit> hits;
    Cast(ray, radius, length, layers, triggers,
         [&](Collider& collider, const ShapeHit& hit) { hits.push_back(ToRayHit(ray, radius, collider, hit)); });
    // Here the length is never shortened, so hits arrive in the rough order of the tree and need
    // sorting.
    std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
        return a.distance < b.distance || (a.distance == b.distance && a.collider->_number < b.collider->_number);
    });
    return hits;
}

std::vector<RayHit> PhysicsWorld::RayCastAll(const Ray& ray, float length, uint32_t layers, Triggers triggers) {
    return SphereCastAll(ray, 0, length, layers, triggers);
}

std::vector<Collider*> PhysicsWorld::OverlapSphere(const vec3& center, float radius, uint32_t layers,
                                                   Triggers triggers) {
    Refresh();
    std::vector<Collider*> found;
    // The box around the sphere reaches further at its corners than the sphere does, so each shape
    // is tested exactly afterwards.
    _tree.Touching(Bounds::Around(center, vec3(radius * 2)), [&](int number) {
        Collider* collider = _colliders[number];
        if (collider && IsMet(*collider, layers, triggers) && collider->_shape.TouchesSphere(center, radius))
            found.push_back(collider);
    });
    std::sort(found.begin(), found.end(), [](Collider* a, Collider* b) { return a->_number < b->_number; });
    return found;
}

// For each cell, a parallel ray starts from the grid's plane. The nearest collider among the
// layers decides the bit, which tells whether it is in a wanted layer; a nearer unwanted one thus
// hides a wanted one behind it.
GridBits PhysicsWorld::CastGrid(const RayGrid& grid, uint32_t layers, uint32_t wanted) {
    Refresh();
    GridBits met(grid.columns, grid.rows);
    const vec3 direction = Normalize(grid.direction);
    const glm::mat3 steps(grid.columnStep, grid.rowStep, direction);
    // Without cells there is nothing to do, and steps that lie in one plane with the direction
    // have no inverse.
    if (grid.columns < 1 || grid.rows < 1 || glm::determinant(steps) == 0) return met;

    // Each collider is tried only against the cells that lie before it: its bounds in the space of the grid tell which.
    const glm::mat3 toGrid = glm::inverse(steps);
    const vec3 last(grid.columns - 1, grid.rows - 1, 0);
    Bounds area;
    for (int corner = 0; corner < 4; ++corner) {
        const vec3 start = grid.origin + steps * vec3(corner & 1 ? last.x : 0, corner & 2 ? last.y : 0, 0);
        area.Include(start);
        // The limit keeps the box finite for an endless grid, since infinity * 0 would be no
        // number.
        area.Include(start + direction * std::min(grid.length, 1e6f));
    }
    std::vector<int> inArea;
    _tree.Touching(area, [&](int number) { inArea.push_back(number); });
    std::sort(inArea.begin(), inArea.end());
    std::vector<float> distances(grid.columns * grid.rows, grid.length);
    for (const int number : inArea) {
        Collider* collider = _colliders[number];
        if (!collider || !IsMet(*collider, layers, Triggers::Skip)) continue;
        const bool isWanted = wanted & LayerBit(collider->GetObject().GetLayer());
        const Bounds bounds = collider->_shape.GetBounds();
        const vec3 center = toGrid * (bounds.Center() - grid.origin), half = bounds.Size() * 0.5f;
        // Half the extent of the world box along each axis of the grid. With column steps of 2
        // along x, a box from x = 2 to 8 past the origin has centre 2.5 and reach 1.5, so columns
        // 1 to 4 are tried. A box beside the grid leaves an empty range.
        const vec3 reach = glm::abs(toGrid[0]) * half.x + glm::abs(toGrid[1]) * half.y + glm::abs(toGrid[2]) * half.z;
        const vec3 from = glm::max(glm::ceil(center - reach), vec3(0));
        const vec3 to = glm::min(glm::floor(center + reach), last);
        for (int row = int(from.y); row <= int(to.y); ++row)
            for (int column = int(from.x); column <= int(to.x); ++column) {
                float& distance = distances[row * grid.columns + column];
                const vec3 start = grid.origin + grid.columnStep * float(column) + grid.rowStep * float(row);
                const auto hit = collider->_shape.RayCast({start, direction}, distance);
                // At equal distance the earlier collider keeps the cell, as inArea is sorted by
                // number. A first hit exactly at the full length still counts.
                if (!hit || (hit->distance == distance && distance < grid.length)) continue;
                distance = hit->distance;
                met.Set(column, row, isWanted);
            }
    }
    return met;
}

void PhysicsWorld::Step(float seconds) {
    const auto changes = _simulation->Step(seconds);
    // Ends come first, so whoever passes from one trigger to another in a step leaves the old one
    // before entering the new.
    for (const Contact& contact : changes.ended) Tell(contact, false);
    for (const Contact& contact : changes.begun) Tell(contact, true);
}

void PhysicsWorld::Tell(const Contact& contact, bool hasBegun) {
    // Solid contacts are reported only when they begin.
    if (!contact.isTrigger && !hasBegun) return;
    // Any of those who are told may end any other.
    const auto tell = [&](const Ref<Collider>& own, const Ref<Collider>& other, const vec3& normal) {
        if (!own) return;
        // The listeners are gathered before the first call, since a call may change the components
        // of the objects. Each reference is tested again before its turn.
        std::vector<Ref<Component>> listeners;
        const auto add = [&](const SceneObject& object) {
            for (const auto& component : object.GetComponents()) listeners.push_back(component.get());
        };
        add(own->GetObject());
        // A body on the collider's own object is already covered, and adding it again would tell
        // its components twice.
        if (Rigidbody* body = own->GetRigidbody(); body && &body->GetObject() != &own->GetObject())
            add(body->GetObject());
        for (const Ref<Component>& listener : listeners) {
            if (!own || !other || !listener || !listener->IsActiveAndEnabled()) continue;
            try {
                if (!contact.isTrigger)
                    listener->OnCollisionEnter({*own, *other, contact.point, normal, contact.impulse});
                else if (hasBegun)
                    listener->OnTriggerEnter(*other);
                else
                    listener->OnTriggerExit(*other);
            } catch (...) {
                Log::Exception(own->GetObject().GetPath() + ": a contact failed");
            }
        }
    };
    tell(contact.first, contact.second, contact.normal);
    // The normal is turned round because for each receiver it points away from the other collider.
    tell(contact.second, contact.first, -contact.normal);
}

}  // namespace engine
