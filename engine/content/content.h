#pragma once
// Content loads the authored text files below content/. Each file is read once, when something first needs it, and
// shared.
//
//     auto& config = Content::Load<ItemsConfig>("configs/items");
//     SceneObject::Instantiate(Content::Load<SceneObject>("props/plank"));
//
// A file names its class first, { "type": "ItemsConfig", ... }, or it is a template (template.h). A member that is a
// Ref is written as the name of its target:
//     "configs/items"                 another file, without its ending
//     "props/plank"                   of a template: its root, or the first fitting component of the root
//     "#Splinters:ParticleEffect"     in the same template: an object by its path below the root or by its name alone,
//                                     and a component of it
//     "#Splinters", "#:Plank", "#"    the component may be left out where the member's class tells it; # is the root
//     "props/plank#Splinters"         the same in another template
// and a Call adds a method: "#Screen:LoadingScreen.Close".
//
// A class may read files of another kind by a static FromFile(path) that returns a std::unique_ptr to it, or find what
// it refers to by a static FindByName(name) of its own.
//
// Mistakes are FormatErrors that name file, place and name, all mistakes at once.
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/map.h"
#include "engine/tasks/task.h"

namespace engine {

class Template;

class Content {
public:
    explicit Content(std::filesystem::path folder) : _folder(std::move(folder)) {}

    // Finds whatever a Ref<T> may refer to.
    template <class T>
    static T& Load(std::string_view name) {
        Ref<T> found;
        Current().LoadReference(name, &found, *ValueTypeOf<Ref<T>>());
        return *found;
    }
    // Like Load, but the file does not have to stay for the whole run: GiveBack frees it as soon as no Ref holds it. A
    // file that anybody has got with Load, or that other content refers to, always stays.
    template <class T>
    static T& Borrow(std::string_view name) {
        Ref<T> found;
        Current().LoadReference(name, &found, *ValueTypeOf<Ref<T>>(), Stay::UntilGivenBack);
        return *found;
    }
    static void GiveBack(std::string_view name);
    // Frees this file and all files below the folder of its name, but for assets that a Ref from elsewhere still holds.
    // The folder's templates are freed in any case.
    static void Free(std::string_view name);
    static bool IsLoaded(std::string_view name) { return Current()._loaded.Contains(name); }
    // Every file below the folder that is a T, by name.
    template <class T>
    static std::vector<T*> LoadAll(std::string_view folder) {
        std::vector<T*> all;
        for (Object* object : Current().LoadFolder(folder, *ValueTypeOf<Ref<T>>())) all.push_back(Cast<T>(object));
        return all;
    }
    // The entries of class T in the templates below a folder (see template.h), by the names of the templates. This only
    // skims the texts and loads no template. A broken entry is logged and left out.
    template <class T>
    static Map<std::string, std::shared_ptr<T>> FindEntries(std::string_view folder) {
        Map<std::string, std::shared_ptr<T>> entries;
        for (const auto& [name, entry] : Current().ReadEntries(folder))
            if (T* fitting = Cast<T>(entry.get())) entries[name] = std::shared_ptr<T>(entry, fitting);
        return entries;
    }
    static bool Contains(std::string_view name) { return Current().GetFiles().Contains(name); }
    static bool IsLoading() { return Current()._isLoading; }  // while something authored is being read
    // Reads the file and its dependencies ahead of time, a little each frame, so that a loading screen keeps moving.
    // `onProgress` is told how much is done, 0 to 1, before each further frame. Mistakes are left to whoever loads it.
    static Task<> Prepare(std::string name, std::function<void(float)> onProgress = {});

    // For tests: Prepare takes so many frames for a file that isn't read yet. A virtual clock would never make it wait.
    int framesForEachLoad = 0;

    // Notes a reference to a file that will be loaded later. A missing file is reported as a mistake at once, and the
    // content check also loads the file.
    static void Expect(std::string_view name, const ValueType& type, std::function<void()> load);

    // Reads all content and returns the mistakes. It makes two passes, so that the second one can check each file
    // against all the others.
    std::vector<std::string> Check();
    static const Map<std::string, std::shared_ptr<Object>>& GetKnown() { return Current()._known; }  // else empty

private:
    friend class ContentReader;

    enum class Stay { Forever, UntilGivenBack };

    static Content& Current();
    void LoadReference(std::string_view name, void* reference, const ValueType& type, Stay stay = Stay::Forever);
    void FreeGivenBack();
    std::vector<Object*> LoadFolder(std::string_view folder, const ValueType& type);
    Map<std::string, std::shared_ptr<Object>> ReadEntries(std::string_view folder);

    // Throws the mistakes of everything that `load` needs, and forgets what has them.
    void Load(const std::function<void()>& load);
    std::vector<std::string> CollectMistakes(const std::function<void()>& load);
    // `here` is the template whose file names it, if it is one.
    void SetReference(std::string_view name, Template* here, void* value, const ValueType& type,
                      Stay stay = Stay::Forever);
    // What is in a file, read now if it wasn't yet; `type` is what needs it.
    Object& GetFile(const std::string& name, const ValueType& type);
    struct Needed {
        std::string file;
        const ValueType* type;
    };
    // Reads a file, unless others must be read before it: then it returns these.
    std::vector<Needed> ReadAlone(const Needed& needed);
    const Map<std::string, std::filesystem::path>& GetFiles();
    std::string DescribeMissing(std::string_view name);

    const std::filesystem::path _folder;
    Map<std::string, std::filesystem::path> _files;     // by name, relative to the folder
    Map<std::string, std::shared_ptr<Object>> _loaded;  // by name
    std::unordered_set<const Object*> _staying;         // loaded files that are never freed
    std::vector<std::string> _givenBack;                // files that are freed when their last Ref has gone
    // ---- the load that is going on
    bool _isLoading = false;
    std::vector<std::string> _loading;  // names
    std::vector<std::string> _mistakes;
    std::vector<Needed>* _postponed = nullptr;  // set: files that others need are noted here instead of read
    // ---- the check
    std::vector<std::pair<std::string, std::function<void()>>> _expected;  // by name
    Map<std::string, std::shared_ptr<Object>> _known;                      // when it reads for the second time
};

}  // namespace engine
