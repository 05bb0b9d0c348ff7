#pragma once
// The generators learn about the project's classes from its headers, so they run without a build of the game.
#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Experimental {

// One class, as far as the generators need it.
struct ClassInfo {
    std::string name;
    std::string header;  // As an #include writes it.
    std::vector<std::string> templateParameters;
    std::string base;  // The first base class, without its template arguments. It may be empty.
    std::vector<std::string> baseArguments;
    std::string body;
};

class ClassIndex {
public:
    // Reads all headers below these folders of the project.
    ClassIndex(const std::filesystem::path& project, const std::vector<std::string>& folders);

    const ClassInfo* Find(const std::string& name) const;  // Returns null for an unknown class.
    // Returns the class and its ancestors, the root class last.
    std::vector<const ClassInfo*> GetLineage(const ClassInfo& info) const;
    // Returns the type of the class's Value(), or an empty text when it has none.
    std::string GetValueType(const ClassInfo& info) const;
    // Whether the class or an ancestor declares a member of this name.
    bool HasMember(const ClassInfo& info, const std::string& name) const;

private:
    void AddClasses(const std::string& header, const std::string& source);

    std::map<std::string, ClassInfo> _classes;
};

}  // namespace Experimental
