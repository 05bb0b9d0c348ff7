#pragma once
// These write the code of a new attribute, or of a handler that follows one. A class becomes a header named after it,
// and beside that the source file that registers it. Existing files are replaced.
//
// A wrong argument throws a std::invalid_argument before anything is written.
#include <filesystem>
#include <string>

#include "tools/generate/class_index.h"

namespace Experimental {

struct AttributeGenerator {
    // The new class overrides those of CopyInstance, Equals and GetHashCode that its base lets it. The namespace may be
    // empty, and the folder is created.
    static void Generate(const ClassIndex& classes, const ClassInfo* baseClassType,
                         const std::filesystem::path& outputDirectory, const std::string& newClassName,
                         const std::string& namespaceName);
};

struct HandleCodeGenerator {
    // The folder must exist.
    static void GenerateAttributeHandler(const ClassIndex& classes, const ClassInfo* attributeType,
                                         const std::filesystem::path& outputDirectory,
                                         const std::string& namespaceName);
};

// This one works from names alone, so the base has to be one of the general attributes of game/core/attributes.
struct SimpleAttributeGenerator {
    static void Generate(const std::filesystem::path& outputDirectory, const std::string& attributeClassName,
                         const std::string& baseAttributeClassName, bool generateHandler,
                         const std::string& handlerValueTypeName);
};

}  // namespace Experimental
