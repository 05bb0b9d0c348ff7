/*
 * Loads authored files by name into shared objects and resolves the names by which they refer to
 * each other. SetReference splits a name and GetFile reads the file, which can ask for further
 * files, so one load may bring in a whole graph. The outermost Load runs this under
 * CollectMistakes, which discards all files of the batch after a mistake. Loaded objects stay in
 * _loaded until GiveBack or Free finds that nothing else holds them; those in _staying are exempt
 * from GiveBack.
 */
#include "engine/content/content.h"

#include <unordered_set>

#include "engine/application.h"
#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/similar.h"
#include "engine/content/content_reader.h"
#include "engine/content/entries.h"
#include "engine/content/palette.h"
#include "engine/tasks/waits.h"

namespace engine {

Content& Content::Current() { return *Application::Current().content; }

// ---- references

void Content::SetReference(std::string_view name, Template* here, void* value, const ValueType& type, Stay stay) {
    if (type.shape == Shape::Floats) {
        if (&type != &ValueTypeFor<Color>::value) throw FormatError("expected numbers");
        *static_cast<Color*>(value) = Palette::Find(name);
        return;
    }
    // In "ui/menu#Screen:LoadingScreen.Close" the file is ui/menu, the part Screen:LoadingScreen
    // and the operation Close. Without a # the hash is the length of the name, and the part is
    // empty.
    const size_t hash = std::min(name.find('#'), name.size());
    const std::string fileName(name.substr(0, hash));
    std::string_view part = name.substr(std::min(hash + 1, name.size()));

    const Method* method = nullptr;
    std::string_view methodName;
    if (type.shape == Shape::Call) {
        const size_t dot = part.rfind('.');
        if (dot == part.npos) throw FormatError("expected an operation, as in #Screen:LoadingScreen.Close");
        methodName = part.substr(dot + 1);
        part = part.substr(0, dot);
    }

    Object* target;
    if (!fileName.empty())
        target = &GetFile(fileName, type);
    else if (here)
        target = here;
    else
        throw FormatError("this file has no objects to refer to");
    if (stay == Stay::Forever && !fileName.empty()) _staying.insert(target);
    // A template that is wanted as such is taken whole. With a #, or when the type doesn't accept
    // a template, the reference leads to a part of it, which needs a _root.
    if (const auto* asset = Cast<Template>(target); asset && (hash < name.size() || !type.accepts(Template::type))) {
        if (!asset->_root) throw FormatError(fileName + " needs itself");
        target = &FindPart(*asset->_root, part, type);
    }

    const Type& found = target->GetType();
    if (!type.accepts(found))
        throw FormatError("expected a " + std::string(type.target) + ", not a " + std::string(found.name));
    // The operation is looked up in the class that was found, not in the declared one, so those of
    // a derived class can be named too.
    if (type.shape == Shape::Call) {
        method = found.FindMethod(methodName);
        if (!method) throw FormatError(std::string(found.name) + " has no operation " + std::string(methodName));
        type.setMethod(value, method);
    }
    type.setReference(value, target);
}

// ---- files

const Map<std::string, std::filesystem::path>& Content::GetFiles() {
    if (_files.empty())
        for (const std::filesystem::path& file : ListFiles(_folder)) {
            // The key has no extension. Where items.json and items.png share a name, the .json
            // wins in whatever order they are listed.
            std::filesystem::path& known = _files[(file.parent_path() / file.stem()).generic_string()];
            if (known.empty() || file.extension() == ".json") known = file;
        }
    return _files;
}

std::string Content::DescribeMissing(std::string_view name) {
    const std::string missing = "there is no content \"" + std::string(name) + "\"";
    if (GetFiles().empty()) return missing + " in " + _folder.string();
    if (GetFiles().Contains("sprites/" + std::string(name))) return missing + " until the next build draws that sprite";
    std::vector<std::string_view> names;
    for (const auto& [known, file] : GetFiles()) names.push_back(known);
    return missing + DidYouMean(name, names);
}

Object& Content::GetFile(const std::string& name, const ValueType& type) {
    if (type.declared && type.declared->findByName)
        if (Object* found = type.declared->findByName(name)) return *found;
    if (const auto* loaded = _loaded.Find(name)) return **loaded;
    const std::filesystem::path* const file = GetFiles().Find(name);
    if (!file) throw FormatError(DescribeMissing(name));
    // During ReadAlone only the first file is read. What it needs goes on the list instead, and
    // the noted mistake makes CollectMistakes drop the unfinished object.
    if (_postponed && !_loading.empty()) {
        _postponed->push_back({name, &type});
        _mistakes.push_back(name + " comes first");
        throw FormatError(_mistakes.back());
    }

    std::vector<std::string> mistakes;
    Object* object = nullptr;
    // Enters the object in _loaded before its members are read, so that a circle of references
    // finds it there instead of reading the file without end.
    const auto keep = [&](Object* made) {
        object = made;
        _loaded[name] = std::shared_ptr<Object>(made, Retirer{});
        _loading.push_back(name);
    };
    try {
        if (file->extension() == ".json") {
            const std::string text = ReadFile(_folder / *file);
            ContentReader reader(*this, text, mistakes);
            const Type& found = reader.ReadClass();
            keep(found.create());  // now, because what it refers to may refer back to it
            if (auto* asset = Cast<Asset>(object)) asset->_path = name;
            reader.ReadInto(*object);
        } else if (type.declared && type.declared->fromFile) {
            keep(type.declared->fromFile((_folder / *file).string()));
        } else {
            mistakes.push_back("this is no " + std::string(type.target));
        }
    } catch (const std::exception& error) {
        mistakes.push_back(error.what());
    }
    for (const std::string& mistake : mistakes) _mistakes.push_back("content/" + file->string() + ": " + mistake);
    // An object with mistakes is still returned, so that reading goes on and can find more;
    // CollectMistakes removes it afterwards.
    if (!object) throw FormatError("\"" + name + "\" can't be read");
    return *object;
}

std::vector<std::string> Content::CollectMistakes(const std::function<void()>& load) {
    _isLoading = true;
    try {
        load();
    } catch (const FormatError& error) {
        _mistakes.push_back(error.what());
    }
    _isLoading = false;
    const std::vector<std::string> names = std::exchange(_loading, {});
    // Files of one batch may refer to each other, so a single mistake discards them all. A later
    // load reads them afresh.
    if (!_mistakes.empty())
        for (const std::string& name : names) _loaded.Remove(name);
    return std::exchange(_mistakes, {});
}

void Content::Load(const std::function<void()>& load) {
    // Only the outermost call collects and throws. A nested one would discard files that are still
    // being read.
    if (_isLoading) return load();  // something that is being read needs more
    std::string text;
    for (const std::string& mistake : CollectMistakes(load)) text += (text.empty() ? "" : "\n") + mistake;
    if (!text.empty()) throw FormatError(text);
}

void Content::LoadReference(std::string_view name, void* reference, const ValueType& type, Stay stay) {
    if (!_givenBack.empty()) std::erase(_givenBack, name.substr(0, name.find('#')));
    Load([&] { SetReference(name, nullptr, reference, type, stay); });
}

void Content::GiveBack(std::string_view name) {
    Current()._givenBack.emplace_back(name.substr(0, name.find('#')));
    Current().FreeGivenBack();
}

void Content::FreeGivenBack() {
    // True takes a name off the list: it isn't loaded, it stays, or it has just been freed. One
    // that others still hold remains, and the next GiveBack or Prepare tries it again.
    std::erase_if(_givenBack, [this](const std::string& name) {
        const auto* loaded = _loaded.Find(name);
        if (!loaded || _staying.contains(loaded->get())) return true;
        if ((*loaded)->GetAnchor().refs > 1) return false;  // the object itself holds the first reference
        _loaded.Remove(name);
        return true;
    });
}

void Content::Free(std::string_view name) {
    const std::string root(name), folder = root + "/";  // The name may be part of what is freed.
    auto& loaded = Current()._loaded;
    // Names are gathered first, because removing entries would disturb the loop over the map. An
    // object held only by another one has 2 references in the first round and 1 in the next, when
    // its holder is gone.
    std::vector<std::string> unused;
    do {  // What is freed held others.
        unused.clear();
        for (const auto& [file, object] : loaded)
            if ((file == root || file.starts_with(folder)) && object->GetAnchor().refs == 1) unused.push_back(file);
        for (const std::string& file : unused) {
            Current()._staying.erase(loaded.Find(file)->get());
            loaded.Remove(file);
        }
    } while (!unused.empty());
}

std::vector<Object*> Content::LoadFolder(std::string_view folder, const ValueType& type) {
    std::vector<Object*> found;
    Load([&] {
        for (const auto& [name, file] : GetFiles()) {
            if (file.extension() != ".json" || !name.starts_with(std::string(folder) + "/")) continue;
            Object& object = GetFile(name, type);
            // Exempt from GiveBack, because the caller gets plain pointers, which hold no
            // reference.
            _staying.insert(&object);
            if (type.accepts(object.GetType())) found.push_back(&object);
        }
    });
    return found;
}

// The entries go to the caller and not into _loaded. A file with mistakes is logged and left out,
// and the others are still read.
Map<std::string, std::shared_ptr<Object>> Content::ReadEntries(std::string_view folder) {
    const std::string prefix = std::string(folder) + "/";
    Map<std::string, std::shared_ptr<Object>> entries;
    for (const auto& [name, file] : GetFiles()) {
        if (!name.starts_with(prefix) || file.extension() != ".json") continue;
        std::vector<std::string> mistakes;
        try {
            const std::string text = ReadFile(_folder / file);
            if (text.find("\"entry\"") == text.npos) continue;
            std::shared_ptr<Object> entry = ContentReader(*this, text, mistakes).ReadEntryOnly();
            if (entry && mistakes.empty()) entries[name] = std::move(entry);
        } catch (const std::exception& error) {
            mistakes.push_back(error.what());
        }
        for (const std::string& mistake : mistakes) Log::Error("content/" + file.string() + ": " + mistake);
    }
    return entries;
}

// Tries one file and returns those that it needs and that aren't loaded yet. When it returns none,
// the file is loaded or has mistakes of its own.
std::vector<Content::Needed> Content::ReadAlone(const Needed& needed) {
    std::vector<Needed> before;
    _postponed = &before;
    CollectMistakes([&] { GetFile(needed.file, *needed.type); });
    _postponed = nullptr;
    return before;
}

// Loads a file and what it needs over several frames. The parameters are taken by value because
// the coroutine goes on after the caller's statement has ended. Mistakes aren't reported here: a
// failed file isn't kept, so a later Load reads it again and throws.
Task<> Content::Prepare(std::string name, std::function<void(float)> onProgress) {
    constexpr double SecondsOfAFrame = 0.025;
    if (!Current()._loaded.Contains(name.substr(0, name.find('#'))))
        for (int frame = 0; frame < Current().framesForEachLoad; ++frame) co_await NextFrame();
    std::erase(Current()._givenBack, name);
    Current().FreeGivenBack();
    const Clock& clock = Clock::Current();
    double frameEnd = clock.GetRealTime() + SecondsOfAFrame;
    std::vector<Needed> waiting{{name.substr(0, name.find('#')), ValueTypeOf<Ref<Object>>()}};
    std::unordered_set<std::string> tried;
    float progress = 0;
    // A stack: what a file needs goes on top and is read before it. If A needs B and B needs A, it
    // grows from A to A, B and then A, B, A. The last A was tried before, so it is now read
    // together with B, and the two below are found loaded.
    for (float done = 0; !waiting.empty();) {
        const Needed next = waiting.back();
        if (tried.insert(next.file).second) {
            const std::vector<Needed> before = Current().ReadAlone(next);
            waiting.insert(waiting.end(), before.begin(), before.end());
        } else {
            // All that it needs is there, or needs it in turn.
            Current().CollectMistakes([&] { Current().GetFile(next.file, *next.type); });
            waiting.pop_back();
            ++done;
        }
        if (clock.GetRealTime() < frameEnd) continue;
        // Newly found files would make the bar go back: 3 done and 1 waiting give 0.75, but with 3
        // more waiting only 3 / 7. The maximum prevents that.
        progress = std::max(progress, done / (done + static_cast<float>(waiting.size())));
        if (onProgress) onProgress(progress);
        co_await NextFrame();
        frameEnd = clock.GetRealTime() + SecondsOfAFrame;
    }
}

void Content::Expect(std::string_view name, const ValueType& type, std::function<void()> load) {
    if (!Application::Exists() || !Current()._isLoading) return;  // a save may name what is no more
    Content& content = Current();
    const bool hasOwnNames = type.declared && type.declared->findByName;
    if (!hasOwnNames && !content.GetFiles().Contains(name.substr(0, name.find('#'))))
        throw FormatError(content.DescribeMissing(name));
    // _known is filled only during the second pass of Check, so other loads collect nothing here.
    if (!content._known.empty()) content._expected.push_back({std::string(name), std::move(load)});
}

std::vector<std::string> Content::Check() {
    if (GetFiles().empty()) return {"there is no content in " + _folder.string()};
    const auto readAll = [this] {
        for (const auto& [name, file] : GetFiles()) {
            if (file.extension() != ".json") continue;
            try {
                GetFile(name, *ValueTypeOf<Ref<Object>>());
            } catch (const FormatError&) {
                // its mistakes are noted
            }
        }
    };
    std::vector<std::string> mistakes = CollectMistakes([&] {
        readAll();
        // Everything is read twice. The first pass only fills _known, which makes Expect collect
        // its loads in the second; its mistakes are dropped because the second pass starts with an
        // empty _loaded and finds them again.
        _known = std::exchange(_loaded, {});
        _mistakes.clear();
        readAll();
        for (const auto& [name, object] : _loaded)
            if (const auto* entries = Cast<Entries>(object.get()))
                for (const std::string& section : entries->GetUnusedSections())
                    _mistakes.push_back("content/" + name + ".json: no config gathers the section \"" + section + "\"");
        // Runs after all files have been read. The list is taken out of the member first, since a
        // load can reach Expect, which adds to it.
        for (const auto& [name, load] : std::exchange(_expected, {})) try {
                load();
            } catch (const FormatError& error) {
                _mistakes.push_back("where \"" + name + "\" is needed: " + error.what());
            }
    });
    _known.clear();
    return mistakes;
}

}  // namespace engine
