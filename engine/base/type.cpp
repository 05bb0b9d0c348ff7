/*
 * Finds classes by name, collects what they describe, and manages how objects end. Registrations
 * fill one registry; fields and methods are gathered along the chain of ancestors at the first
 * request and then kept. An Anchor, made on demand, can outlive its object: it counts the pins
 * that delay deletion, and its object pointer becomes null once the object counts as gone.
 */
#include "engine/base/type.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/register.h"

namespace engine {

void FailEmptyRef() { throw std::logic_error("an empty reference is used"); }

// constinit makes this a constant, so static initialisers in other files can already use it.
// Object is its own ancestor at depth 0, which spares IsA a special case.
constinit const Type Object::type = [] {
    Type type;
    type.name = "Object";
    type.ancestors[0] = &Object::type;
    type.interfaces = TypeAccess::InterfaceTable<Object, std::tuple<>>::entries;
    return type;
}();

Object::~Object() {
    if (!_anchor) return;
    if (_anchor->pins > 0) {
        std::fprintf(stderr, "an object was freed under a running coroutine: create it with Make<T>()\n");
        std::abort();
    }
    // Cleared before Release, because whoever still holds the anchor learns from the null that the
    // object is gone.
    _anchor->object = nullptr;
    _anchor->Release();
}

void Object::Expire() { GetAnchor().object = nullptr; }

void Object::Unpin() const {
    if (--_anchor->pins == 0 && _anchor->retired) delete this;
}

void Object::Retire(const Object* object) {
    if (!object) return;
    // A pinned object can't be deleted yet. It counts as gone from here on, and the Unpin that
    // brings pins to 0 deletes it.
    if (object->_anchor && object->_anchor->pins > 0) {
        object->_anchor->object = nullptr;
        object->_anchor->retired = true;
    } else {
        delete object;
    }
}

Anchor& Object::GetAnchor() const {
    if (!_anchor) _anchor = new Anchor{const_cast<Object*>(this)};
    return *_anchor;
}

namespace {

struct Registry {
    std::unordered_map<std::string_view, const Type*> byName;
    std::vector<std::string_view> twice;
};
// A static inside a function is made at its first use, so registering works in whatever order the
// files are initialised.
Registry& TheRegistry() {
    static Registry registry;
    return registry;
}

template <class Member>
const Member* FindByName(const std::vector<Member>& members, std::string_view name) {
    // From the back: a class may describe a method anew.
    for (auto i = members.rbegin(); i != members.rend(); ++i)
        if (i->name == name) return &*i;
    return nullptr;
}

const FieldList& AllFields(const Type& type) {
    if (!type.allFields) {
        auto* list = new FieldList;
        for (int level = 0; level <= type.depth; ++level) {
            const auto describe = type.ancestors[level]->describe;
            if (!describe) continue;
            // Taken out first, so that describe fills an empty list and the names can be compared.
            // A base with a, b and a class with b, c give a, b, c, where b is the class's own.
            std::vector<Field> inherited = std::exchange(list->fields, {});
            describe(*list);
            // A class may describe anew what its base has described.
            std::erase_if(inherited, [&](const Field& field) { return FindByName(list->fields, field.name); });
            list->fields.insert(list->fields.begin(), inherited.begin(), inherited.end());
        }
        type.allFields = list;
    }
    return *type.allFields;
}

}  // namespace

Registration::Registration(const Type& type) {
    // The first class keeps the name. A second one is only noted, and CheckNames throws for it
    // later.
    if (!TheRegistry().byName.emplace(type.name, &type).second) TheRegistry().twice.push_back(type.name);
}

bool Type::IsA(const Interface& interface) const {
    for (const Type* type = this; type; type = type->base)
        for (const auto& entry : type->interfaces)
            if (entry.interface == &interface) return true;
    return false;
}

void* Type::CastTo(const Interface& interface, Object& object) const {
    for (const Type* type = this; type; type = type->base)
        for (const auto& entry : type->interfaces)
            if (entry.interface == &interface) return entry.cast(object);
    return nullptr;
}

const std::vector<Field>& Type::GetFields() const { return AllFields(*this).fields; }
const Field* Type::FindField(std::string_view fieldName) const {
    return FindByName(AllFields(*this).fields, fieldName);
}
const Method* Type::FindMethod(std::string_view methodName) const {
    return FindByName(AllFields(*this).methods, methodName);
}

const Type* Type::Find(std::string_view typeName) {
    const auto& types = TheRegistry().byName;
    const auto found = types.find(typeName);
    return found == types.end() ? nullptr : found->second;
}

std::vector<const Type*> Type::FindAll(const Type& base) {
    std::vector<const Type*> found;
    for (const auto& [name, type] : TheRegistry().byName)
        if (type->IsA(base)) found.push_back(type);
    // The hash map has no dependable order, so the result is sorted.
    std::sort(found.begin(), found.end(), [](const Type* a, const Type* b) { return a->name < b->name; });
    return found;
}

void Type::CheckNames() {
    if (!TheRegistry().twice.empty())
        throw std::logic_error("two classes are named " + std::string(TheRegistry().twice.front()));
}

}  // namespace engine
