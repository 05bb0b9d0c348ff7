#pragma once
// Reads one file of content. Its mistakes go into a list, and reading goes on behind them.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/serializer.h"
#include "engine/content/content.h"
#include "engine/content/entries.h"
#include "engine/content/template.h"

namespace engine {

// What "Path/Of/Object:Component" means below `root` to a reference of this type. Without a component it is the object,
// its transform or the first component that fits.
Object& FindPart(SceneObject& root, std::string_view part, const ValueType& type);

class ContentReader : private ReferenceReader {
public:
    ContentReader(Content& content, std::string_view text, std::vector<std::string>& mistakes)
        : _content(content), _text(text), _reader(text, JsonSource::Authored, this) {
        _reader.errors = &mistakes;
    }

    // Begins the file, which names its class or is a template.
    const Type& ReadClass();
    // The rest of it.
    void ReadInto(Object& object);
    // Instead of those two: reads a template up to its entry. Returns none when it has no entry.
    std::shared_ptr<Object> ReadEntryOnly();

    // Calls `read` for authored text that lies outside the folder. Mistakes in it are errors, as they are in a file.
    static void ReadAsContent(const std::function<void()>& read) { Content::Current().Load(read); }

    // Takes the text "folder/*#section" from `config` and calls `read` for each file that has the section (entries.h),
    // with that file's reader before the section's value.
    static void Gather(ObjectReader& config, const std::function<void(ContentReader&)>& read);
    ObjectReader& GetReader() { return _reader; }

private:
    // A component whose members are read when all objects are there: they may refer to any of them.
    struct Waiting {
        Component* component;
        JsonReader::Place members;
    };

    void SetReference(std::string_view name, void* value, const ValueType& type) override {
        _content.SetReference(name, _template, value, type);
    }

    void NoteSections(Entries& entries);
    void SeekSection(std::string_view section);
    void ReadTemplate();
    std::shared_ptr<Object> ReadEntry();

    void ReadWaiting();
    SceneObject& MakeObject(SceneObject* parent);
    SceneObject::Owner<SceneObject> CloneAsDerived();
    void ReadMembers(SceneObject& object);
    void ReadParts(SceneObject& object, void (ContentReader::*read)(SceneObject&));
    void ReadChild(SceneObject& parent);
    void ReadComponent(SceneObject& object);
    void ReadSet(SceneObject& object);
    void Postpone(Component& component);

    Content& _content;
    const std::string_view _text;
    ObjectReader _reader;
    Template* _template = nullptr;
    SceneObject::Owner<SceneObject> _root;
    std::vector<Waiting> _waiting;
};

}  // namespace engine
