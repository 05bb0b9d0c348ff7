/*
 * Turns the text of one authored file into its object. ReadClass opens the file's map and has to
 * come first; ReadInto goes on in that map and notes sections, builds a template's tree or reads
 * plain members. A tree takes two rounds: objects and components are made first, while the place
 * of each component's members goes into _waiting, and then the reader jumps back to read those
 * members. So a component can refer to an object that stands further down in the file.
 */
#include "engine/content/content_reader.h"

#include <list>

#include "engine/base/register.h"
#include "engine/scene/cloner.h"

namespace engine {
namespace {

// The value of a root's "template" where it is a map: `from` is the template to clone, `as` a
// class derived from one of its root's components.
struct DerivedTemplate {
    static void Describe(Fields<DerivedTemplate>& fields) {
        fields("from", &DerivedTemplate::from)("as", &DerivedTemplate::as);
    }

    Ref<SceneObject> from;
    const Type* as = nullptr;
};

}  // namespace

REGISTER(Asset)
REGISTER(Template)

Object& FindPart(SceneObject& root, std::string_view part, const ValueType& type) {
    // Both positions are clipped to the length, so a part without a colon gives an empty class
    // name: for "Splinters" colon is 9, and substr(9) is empty where substr(10) would throw.
    const size_t colon = std::min(part.find(':'), part.size());
    const std::string path(part.substr(0, colon)), className(part.substr(std::min(colon + 1, part.size())));
    SceneObject* object = path.empty() ? &root : root.Find(path);
    if (!object) {  // The path may begin anywhere in the tree.
        // For "A/B/C" this looks for A anywhere below the root and then for "B/C" from there. Only
        // the one A that FindBelow returns is tried.
        const size_t slash = path.find('/');
        object = root.FindBelow(path.substr(0, slash));
        if (object && slash != path.npos) object = object->Find(path.substr(slash + 1));
    }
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
    // The object comes before its transform and components, so a Ref<SceneObject> without a class
    // name gets the object. ReadSet relies on that.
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
    if (auto* entries = Cast<Entries>(&object)) return NoteSections(*entries);
    // Set before any member is read, because SetReference passes it on as the template that the
    // names are written in.
    _template = Cast<Template>(&object);
    _template ? ReadTemplate() : _reader.ReadMembers(object);
    _reader.json.ExpectEnd();
}

std::shared_ptr<Object> ContentReader::ReadEntryOnly() {
    _reader.json.BeginMap();
    // Skip runs only after other names, so ReadEntry finds the reader right before the entry's
    // value. What follows the entry isn't read.
    for (std::string_view name; _reader.json.NextMember(name); _reader.json.Skip())
        if (name == "entry") return ReadEntry();
    return nullptr;
}

std::shared_ptr<Object> ContentReader::ReadEntry() {
    std::shared_ptr<Object> entry;
    _reader.Read(&entry, *ValueTypeOf<std::shared_ptr<Object>>());
    return entry;
}

void ContentReader::NoteSections(Entries& entries) {
    Map<std::string, bool> sections;
    for (std::string_view name; _reader.json.NextMember(name); _reader.json.Skip()) sections[name] = false;
    _reader.json.ExpectEnd();
    entries._text = _text;
    entries._isGathered = std::move(sections);  // A file that is no JSON gets no sections.
}

void ContentReader::SeekSection(std::string_view section) {
    ReadClass();
    // Ends right before the section's value, since Skip runs only for other names. The reader must
    // not have begun its file yet, as ReadClass opens the map.
    for (std::string_view name; _reader.json.NextMember(name) && name != section;) _reader.json.Skip();
}

void ContentReader::Gather(ObjectReader& config, const std::function<void(ContentReader&)>& read) {
    constexpr std::string_view Separator = "/*#";
    const std::string source(config.json.ReadText());
    const size_t separator = source.find(Separator);
    if (separator == source.npos) config.json.Fail("expected the entries themselves, or \"folder/*#section\"");
    const std::string folder = source.substr(0, separator), section = source.substr(separator + Separator.size());
    const std::vector<Entries*> files = Content::LoadAll<Entries>(folder);
    if (files.empty()) config.json.Fail("there is no file of entries below " + folder);

    Content& content = Content::Current();
    std::vector<std::string> mistakes;
    // A list, because a ContentReader gives its own address to its ObjectReader and so must not
    // move when further ones are added.
    std::list<ContentReader> readers;
    for (Entries* file : files) {
        // A file without the section is passed over. If no file has it, `read` is never called,
        // and that is no mistake.
        bool* const isGathered = file->_isGathered.Find(section);
        if (!isGathered) continue;
        *isGathered = true;
        ContentReader& reader = readers.emplace_back(content, file->_text, mistakes);
        reader.SeekSection(section);
        reader._reader.Guard([&] { read(reader); });
        // The exchange empties the shared list after each file, so that every mistake is reported
        // under the file it came from.
        for (const std::string& mistake : std::exchange(mistakes, {}))
            content._mistakes.push_back("content/" + file->GetPath() + ".json: " + mistake);
    }
}

void ContentReader::ReadTemplate() {
    ReadMembers(MakeObject(nullptr));
    _template->_root = std::move(_root);  // not before: nobody gets half a tree
    // Comes after the root has moved into the template, since references in these members are
    // resolved with that template at hand.
    ReadWaiting();
}

void ContentReader::ReadWaiting() {
    // The jumps below leave the reader somewhere in the middle, but ReadInto still has to check
    // the end of the file from here.
    const JsonReader::Place end = _reader.json.GetPlace();
    for (const Waiting& waiting : _waiting) {
        _reader.json.Return(waiting.members);
        // Broken syntax ends the reading, while any other mistake is noted and the next component
        // still gets its members.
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
        if (!parent && _reader.json.Peek() == Json::Kind::Map) return *(_root = CloneAsDerived());
        // If the Ref stays empty, a new object takes the place of the clone below, so that the
        // members that follow can still be read.
        Ref<SceneObject> original;
        _reader.Read(&original, *ValueTypeOf<Ref<SceneObject>>());
        if (original && parent) return SceneObject::Instantiate(*original, parent);
        if (original) return *(_root = std::move(Cloner::Clone({original.Get()}).front()));
    }
    if (!parent) return *(_root = SceneObject::Owner<SceneObject>(new SceneObject));
    SceneObject& object = SceneObject::Create("", parent);
    // A child starts with its parent's class of transform. Its own "transform" member may still
    // replace it.
    const Type& transform = parent->GetTransform().GetType();
    if (&transform != &Transform::type) object.ReplaceTransform(transform);
    return object;
}

SceneObject::Owner<SceneObject> ContentReader::CloneAsDerived() {
    DerivedTemplate derived;
    _reader.Read(&derived, *ValueTypeOf<DerivedTemplate>());
    // Only a direct base counts: if the root has a Plank, a class whose base is Plank fits, but
    // one derived from that class doesn't.
    if (derived.from && derived.as && derived.as->create)
        for (const auto& component : derived.from->GetComponents())
            if (derived.as->base == &component->GetType()) return Cloner::CloneAs(*derived.from, *derived.as);
    _reader.json.Fail("expected a template, and a class that directly derives from a component of its root");
}

void ContentReader::ReadMembers(SceneObject& object) {
    JsonReader& json = _reader.json;
    for (std::string_view name; json.NextMember(name);) {
        if (name == "components") {
            ReadParts(object, &ContentReader::ReadComponent);
        } else if (name == "children") {
            ReadParts(object, &ContentReader::ReadChild);
        } else if (name == "set") {
            _reader.Guard([&] { ReadSet(object); });
        } else if (name == "entry" && &object == _root.get()) {
            // The root is recognized by _root, which ReadTemplate moves away only after this loop.
            // In a child, "entry" is looked up like an ordinary member.
            _reader.Guard([&] { ReadEntry(); });  // The entry is read here only to find its mistakes.
        } else if (name == "transform") {
            const Type* type = nullptr;
            _reader.Read(&type, *ValueTypeOf<const Type*>());
            if (type && type->IsA(Transform::type)) object.ReplaceTransform(*type);
        } else if (!_reader.ReadMember(object, name) && !_reader.ReadMember(object.GetTransform(), name)) {
            // Reached when neither the object nor its transform has the member. The object is
            // asked first, so it wins a name that both have.
            _reader.Guard([&] { json.Fail("a scene object has no such member"); });
        }
    }
}

// Reads a list of components or children. Gathered ones are complete at once, so they can't refer into the template.
void ContentReader::ReadParts(SceneObject& object, void (ContentReader::*read)(SceneObject&)) {
    // The reader is a parameter because gathered elements lie in another file's text, while
    // `object` stays the one of this template.
    const auto readList = [&](ContentReader& file) {
        JsonReader& json = file._reader.json;
        for (json.BeginList(); json.NextElement();) file._reader.Guard([&] { (file.*read)(object); });
    };
    if (_reader.json.Peek() != Json::Kind::Text) return readList(*this);
    _reader.Guard([&] {
        // The places that `file` has noted belong to its own text, so `file` itself must read its
        // waiting members, and do so before Gather destroys it.
        Gather(_reader, [&](ContentReader& file) {
            readList(file);
            file.ReadWaiting();
        });
    });
}

void ContentReader::ReadChild(SceneObject& parent) {
    _reader.json.BeginMap();
    ReadMembers(MakeObject(&parent));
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
            // Only what has been made so far is found, so "set" has to stand behind the "children"
            // or "template" that brings its targets. The result is a component or the object
            // itself, which makes the cast below valid.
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

// Needs the component's map to be open; the noted place is inside it, behind a "type" that was
// already taken. A component can wait twice, and as the order is kept, members from "set" are read
// after its own.
void ContentReader::Postpone(Component& component) {
    _waiting.push_back({&component, _reader.json.GetPlace()});
    _reader.json.EndMap();
}

}  // namespace engine
