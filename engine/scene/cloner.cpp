/*
 * Copies trees in two passes. MakeTree first creates all objects and components and pairs them
 * with their originals, whose anchors point to the copies for the time being. Then CopyFields goes
 * through the pairs, so a reference finds its copy even if it lies further on in the trees. Data
 * objects are copied when a field leads to them, and _data remembers them. The anchors are shared
 * state, so two clonings of the same originals must not overlap.
 */
#include "engine/scene/cloner.h"

#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

// Whether copying a value takes more than its assignment, because it may lead to objects that are copied as well.
bool LeadsToObjects(const ValueType& type, int depth = 0) {
    switch (type.shape) {
        case Shape::Owned:
        case Shape::Reference:
        case Shape::Call:
            return true;
        case Shape::List:
        case Shape::Map:
            return LeadsToObjects(*type.element, depth + 1);
        case Shape::Struct:
            // Such types would be followed without end. True only sends the value to CopyValue,
            // which follows the actual values instead of the types.
            if (depth > 8) return true;  // a struct that holds lists of itself
            for (const Field& field : type.fields().fields)
                if (LeadsToObjects(*field.type, depth + 1)) return true;
            return false;
        default:
            return false;
    }
}

}  // namespace

// How the fields of one class are copied: neighbouring plain ones as one run of bytes.
class CopyPlan {
public:
    // Without a type the step is a plain copy of `size` bytes; with one, `size` is 0 and the
    // type's own functions do the copying.
    struct Step {
        std::ptrdiff_t offset;
        size_t size;  // of a run of bytes, when there is no type
        const ValueType* type;
        bool leadsToObjects;
    };
    std::vector<Step> steps;
    bool callsAfterRead = false;

    // The plan is made at the first copy of a class and kept in its type, so fields described
    // after that would not be copied.
    static const CopyPlan& Of(const Type& type) {
        if (!type.copyPlan) {
            auto* plan = new CopyPlan;
            for (const Field& field : type.GetFields()) plan->Add(field);
            for (int level = 0; level <= type.depth; ++level)
                plan->callsAfterRead |= type.ancestors[level]->afterRead != nullptr;
            type.copyPlan = plan;
        }
        return *type.copyPlan;
    }

private:
    void Add(const Field& field) {
        const auto end = [](const auto& of) { return of.offset + static_cast<std::ptrdiff_t>(of.type->size); };
        for (const Step& step : steps) {
            const std::ptrdiff_t stepEnd = step.type ? end(step) : step.offset + static_cast<std::ptrdiff_t>(step.size);
            if (step.offset <= field.offset && end(field) <= stepEnd) return;  // another name of the same member
        }
        if (!field.type->plain) {
            // What LeadsToObjects finds is kept in the step, so the types aren't searched again
            // for each copied object.
            steps.push_back({field.offset, 0, field.type, LeadsToObjects(*field.type)});
        } else if (!steps.empty() && !steps.back().type &&
                   steps.back().offset + static_cast<std::ptrdiff_t>(steps.back().size) == field.offset) {
            // Plain fields of 4 bytes at offsets 16 and 20 become one run of 8 bytes. A next one
            // at 28 starts a new run, because the gap may hold a member that isn't described and
            // must keep its own value.
            steps.back().size += field.type->size;
        } else {
            steps.push_back({field.offset, field.type->size, nullptr, false});
        }
    }
};

std::vector<SceneObject::Owner<SceneObject>> Cloner::Clone(const std::vector<const SceneObject*>& originals) {
    Cloner cloner;
    std::vector<SceneObject::Owner<SceneObject>> copies;
    copies.reserve(originals.size());
    for (const SceneObject* original : originals) copies.push_back(cloner.MakeTree(*original));
    // CopyFields may add to _data but not to _pairs, so this loop can go through the list
    // directly.
    for (const auto& [from, to] : cloner._pairs) cloner.CopyFields(*from, *to);
    return copies;
}

SceneObject::Owner<SceneObject> Cloner::CloneAs(const SceneObject& original, const Type& derived) {
    Cloner cloner;
    SceneObject::Owner<SceneObject> copy = cloner.MakeTree(original, &derived);
    // MakeTree took the flag from the original, which knows nothing of a hook that only `derived`
    // has.
    copy->_hasMovedHook |= (derived.hooks & HookMoved) != 0;
    for (const auto& [from, to] : cloner._pairs) cloner.CopyFields(*from, *to);
    return copy;
}

std::shared_ptr<Object> Cloner::CloneData(const Object& original) {
    Cloner cloner;
    return cloner.CopyData(original);
}

// This also runs when an exception ends the cloning. An anchor that kept its copy would make later
// clonings lead references to this old one.
Cloner::~Cloner() {
    for (Anchor* anchor : _anchors) anchor->copy = nullptr;
}

SceneObject::Owner<SceneObject> Cloner::MakeTree(const SceneObject& original, const Type* derived) {
    SceneObject::Owner<SceneObject> copy(new SceneObject(original.GetTransform().GetType()));
    Pair(original, *copy);
    Pair(original.GetTransform(), copy->GetTransform());
    copy->_hasMovedHook = original._hasMovedHook;
    copy->_components.reserve(original._components.size());
    for (const auto& component : original._components) {
        // Only a direct base counts. The children are made without `derived`, so the exchange
        // stays with the root.
        const Type& type = derived && derived->base == &component->GetType() ? *derived : component->GetType();
        auto* made = static_cast<Component*>(type.create());
        made->_object = copy.get();
        copy->_components.emplace_back(made);
        Pair(*component, *made);
    }
    copy->_children.reserve(original._children.size());
    for (const auto& child : original._children) {
        copy->_children.push_back(MakeTree(*child));
        copy->_children.back()->_parent = copy.get();
    }
    return copy;
}

void Cloner::Pair(const Object& original, Object& copy) {
    _pairs.emplace_back(&original, &copy);
    // An object without an anchor has no references to it, so none has to be led to its copy.
    if (original.HasAnchor()) {
        _anchors.push_back(&original.GetAnchor());
        original.GetAnchor().copy = &copy;
    }
}

void Cloner::CopyFields(const Object& from, Object& to) {
    // The plan is that of the original's class. In CloneAs the copy may be of a derived class,
    // whose additional fields keep their defaults.
    const CopyPlan& plan = CopyPlan::Of(from.GetType());
    const char* source = reinterpret_cast<const char*>(&from);
    char* target = reinterpret_cast<char*>(&to);
    for (const CopyPlan::Step& step : plan.steps) {
        if (!step.type)
            std::memcpy(target + step.offset, source + step.offset, step.size);
        else if (!step.leadsToObjects)
            step.type->copy(source + step.offset, target + step.offset);
        else
            CopyValue(*step.type, source + step.offset, target + step.offset);
    }
    // By now this object has all its described fields, but objects further on in _pairs may still
    // have their defaults.
    if (plan.callsAfterRead)
        for (const Type* level : std::span(to.GetType().ancestors, to.GetType().depth + 1))
            if (level->afterRead) level->afterRead(to);
}

void Cloner::CopyValue(const ValueType& type, const void* from, void* to) {
    switch (type.shape) {
        case Shape::Owned:
            // When the original owns nothing, the copy keeps what its constructor made.
            if (const Object* original = type.get(from)) type.setOwned(to, CopyData(*original));
            break;
        case Shape::Reference: {
            Object* original = type.get(from);
            // The anchor has a copy only for objects within the cloned trees; references to others
            // are shared.
            if (original && original->GetAnchor().copy)
                type.setReference(to, original->GetAnchor().copy);
            else
                type.copy(from, to);
            break;
        }
        case Shape::Call: {
            // The whole call is copied first, and then only its object is exchanged if that was
            // cloned too.
            type.copy(from, to);
            Object* original = type.get(from);
            if (original && original->GetAnchor().copy) type.setReference(to, original->GetAnchor().copy);
            break;
        }
        case Shape::Struct:
            type.copy(from, to);  // also what its description leaves out
            for (const Field& field : type.fields().fields) CopyValue(*field.type, field.In(from), field.In(to));
            break;
        case Shape::List: {
            const size_t count = type.count(from);
            // The size has to be set before the data is asked for, since resizing may move the
            // elements.
            type.resize(to, count);
            const char* source = static_cast<const char*>(type.data(const_cast<void*>(from)));
            char* target = static_cast<char*>(type.data(to));
            for (size_t i = 0; i < count; ++i)
                CopyValue(*type.element, source + i * type.element->size, target + i * type.element->size);
            break;
        }
        case Shape::Map:
            // Emptying removes entries that the constructor may have made. Keys are handed on as
            // they are, and only values go through CopyValue.
            type.resize(to, 0);
            for (size_t i = 0, count = type.count(from); i < count; ++i)
                CopyValue(*type.element, type.valueAt(const_cast<void*>(from), i),
                          type.insert(to, type.keyAt(from, i)));
            break;
        default:
            type.copy(from, to);
    }
}

std::shared_ptr<Object> Cloner::CopyData(const Object& original) {
    for (const auto& [from, copy] : _data)
        if (from == &original) return copy;
    const Type& type = original.GetType();
    if (!type.create)
        throw std::logic_error(std::string(type.name) + " can't be copied: it has no default constructor");
    std::shared_ptr<Object> copy(type.create(), Retirer{});
    // The copy is noted before its fields are copied. If A holds B and B holds A, the second visit
    // to A finds this entry and the recursion ends.
    _data.emplace_back(&original, copy);
    CopyFields(original, *copy);
    return copy;
}

}  // namespace engine
