#include "engine/content/content_reader.h"

#include "engine/base/register.h"
#include "engine/scene/cloner.h"

namespace engine {

REGISTER(Asset)
REGISTER(Template)

Object& FindPart(SceneObject& root, std::string_view part, const ValueType& type) {
    const size_t colon = std::min(part.find(':'), part.size());
    const std::string path(part.substr(0, colon)), className(part.substr(std::min(colon + 1, part.size())));
    SceneObject* object = path.empty() ? &root : root.Find(path);
    if (!object) object = root.FindBelow(path);
    if (!object) {
        std::string known;
        for (const auto& child : root.GetChildren())
            known += (known.empty() ? "; there are " : ", ") + child->GetName();
        throw FormatError("there is no object " + path + " below " + root.GetName() + known);
    }
    if (!className.empty()) {
        const Type* const wanted = Type::Find(className);
        if (!wanted) throw FormatError("there is no class " + className);
        for (const auto& component : object->GetComponents())
            if (component->GetType().IsA(*wanted)) return *component;
        throw FormatError(object->GetName() + " has no " + className);
    }
    if (type.accepts(SceneObject::type)) return *object;
    if (type.accepts(object->GetTransform().GetType())) return object->GetTransform();
    for (const auto& component : object->GetComponents())
        if (type.accepts(component->GetType())) return *component;
    throw FormatError(object->GetName() + " has no " + std::string(type.target));
}

const Type& ContentReader::ReadClass() {
    _reader.json.BeginMap();
    const Type* type = _reader.ReadTag();
    if (type && !type->create) _reader.json.Fail("there can't be an object of this class");
    return type ? *type : Template::type;
}

void ContentReader::ReadInto(Object& object) {
    _template = Cast<Template>(&object);
    _template ? ReadTemplate() : _reader.ReadMembers(object);
    _reader.json.ExpectEnd();
}

std::shared_ptr<Object> ContentReader::ReadEntryOnly() {
    _reader.json.BeginMap();
    for (std::string_view name; _reader.json.NextMember(name); _reader.json.Skip())
        if (name == "entry") return ReadEntry();
    return nullptr;
}

std::shared_ptr<Object> ContentReader::ReadEntry() {
    std::shared_ptr<Object> entry;
    _reader.Read(&entry, *ValueTypeOf<std::shared_ptr<Object>>());
    return entry;
}

void ContentReader::ReadTemplate() {
    ReadMembers(MakeObject(nullptr));
    _template->_root = std::move(_root);  // not before: nobody gets half a tree
    const JsonReader::Place end = _reader.json.GetPlace();
    for (const Waiting& waiting : _waiting) {
        _reader.json.Return(waiting.members);
        try {
            _reader.ReadMembers(*waiting.component);
        } catch (const SyntaxError&) {
            throw;
        } catch (const FormatError& error) {
            _reader.errors->push_back(error.what());
        }
    }
    _reader.json.Return(end);
}

// The object's map is open; what it begins as may be told by its first member.
SceneObject& ContentReader::MakeObject(SceneObject* parent) {
    if (_reader.json.TakeMember("template")) {
        Ref<SceneObject> original;
        _reader.Read(&original, *ValueTypeOf<Ref<SceneObject>>());
        if (original && parent) return SceneObject::Instantiate(*original, parent);
        if (original) return *(_root = std::move(Cloner::Clone({original.Get()}).front()));
    }
    if (!parent) return *(_root = SceneObject::Owner<SceneObject>(new SceneObject));
    SceneObject& object = SceneObject::Create("", parent);
    const Type& transform = parent->GetTransform().GetType();
    if (&transform != &Transform::type) object.ReplaceTransform(transform);
    return object;
}

void ContentReader::ReadMembers(SceneObject& object) {
    JsonReader& json = _reader.json;
    for (std::string_view name; json.NextMember(name);) {
        if (name == "components") {
            for (json.BeginList(); json.NextElement();) _reader.Guard([&] { ReadComponent(object); });
        } else if (name == "children") {
            for (json.BeginList(); json.NextElement();)
                _reader.Guard([&] {
                    json.BeginMap();
                    ReadMembers(MakeObject(&object));
                });
        } else if (name == "set") {
            _reader.Guard([&] { ReadSet(object); });
        } else if (name == "entry" && &object == _root.get()) {
            _reader.Guard([&] { ReadEntry(); });  // The entry is read here only to find its mistakes.
        } else if (name == "transform") {
            const Type* type = nullptr;
            _reader.Read(&type, *ValueTypeOf<const Type*>());
            if (type && type->IsA(Transform::type)) object.ReplaceTransform(*type);
        } else if (!_reader.ReadMember(object, name) && !_reader.ReadMember(object.GetTransform(), name)) {
            _reader.Guard([&] { json.Fail("a scene object has no such member"); });
        }
    }
}

void ContentReader::ReadComponent(SceneObject& object) {
    _reader.json.BeginMap();
    const Type* type = _reader.ReadTag();
    if (!type) _reader.json.Fail("expected \"type\" first");
    if (!type->IsA(Component::type) || !type->create) _reader.json.Fail("this class is no component");
    Postpone(object.AddComponent(*type));
}

// { "Path/Of/Object": { members }, "Path:Component": { members } }
void ContentReader::ReadSet(SceneObject& object) {
    JsonReader& json = _reader.json;
    json.BeginMap();
    for (std::string_view name; json.NextMember(name);) {
        _reader.Guard([&] {
            Object* target = nullptr;
            _reader.Located(json.GetPlace(),
                            [&] { target = &FindPart(object, name, *ValueTypeOf<Ref<SceneObject>>()); });
            json.BeginMap();
            if (auto* component = Cast<Component>(target))
                Postpone(*component);
            else
                ReadMembers(static_cast<SceneObject&>(*target));
        });
    }
}

void ContentReader::Postpone(Component& component) {
    _waiting.push_back({&component, _reader.json.GetPlace()});
    _reader.json.EndMap();
}

}  // namespace engine
