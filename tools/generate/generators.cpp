/*
 * Builds the text of new C++ classes line by line and writes each one as a header and a source
 * file. Each of the three generators checks its arguments, then fills an IndentedStringBuilder
 * through BeginClass, the calls that append members, and EndClass, and passes it to WriteClass.
 * Two of them ask the ClassIndex for headers, value types and overridable methods, while the
 * simple one works from the given names and fixed lists. HandlerCode appends to the builder of its
 * generator, so the order of the calls is the order of the members in the written class.
 */
#include "tools/generate/generators.h"

#include <algorithm>
#include <fstream>
#include <regex>
#include <set>
#include <stdexcept>

namespace Experimental {

namespace fs = std::filesystem;

namespace {

using Lines = std::vector<std::string>;

// Indentation is added at the moment a line is appended, so a change of the level affects only the
// lines after it.
class IndentedStringBuilder {
public:
    explicit IndentedStringBuilder(std::string lineBreak = "\n") : _lineBreak(std::move(lineBreak)) {}

    // An empty text gives a line of indentation only.
    void AppendLine(const std::string& text = {}) { _text += std::string(_indentLevel, '\t') + text + _lineBreak; }
    // Unlike AppendLine without a text, this leaves no tabs before the line break.
    void AppendEmptyLine() { _text += _lineBreak; }
    void IncreaseIndent() { ++_indentLevel; }
    // The level stops at 0, since a negative one would turn into a huge length for the string of
    // tabs and throw.
    void DecreaseIndent() { _indentLevel = std::max(_indentLevel - 1, 0); }
    const std::string& ToString() const { return _text; }

    // The head is written before the level rises and Close lowers it before writing the end, so
    // both stand in the same column. Each Open needs its Close.
    void Open(const std::string& head) {
        AppendLine(head + " {");
        IncreaseIndent();
    }
    void Close(const std::string& end = "}") {
        DecreaseIndent();
        AppendLine(end);
    }
    // Puts an access label one level left of the members around it. It has to be called inside an
    // open block: at level 0 the decrease does nothing, and the increase would then leave the
    // level at 1.
    void AppendLabel(const std::string& access) {
        DecreaseIndent();
        AppendLine(access + ":");
        IncreaseIndent();
    }
    // An empty string in the body becomes a bare line break, so a body of {""} gives a method with
    // one blank line.
    void AppendMethod(const std::string& head, const Lines& body) {
        Open(head);
        for (const std::string& line : body) line.empty() ? AppendEmptyLine() : AppendLine(line);
        Close();
    }

private:
    const std::string _lineBreak;
    std::string _text;
    int _indentLevel = 0;
};

// ---- Arguments.

void Require(bool holds, const std::string& message, const std::string& argument) {
    // A failed check leaves the caller by this exception, so the code after a Require may rely on
    // its condition, for example dereference a pointer that was checked.
    if (!holds) throw std::invalid_argument(message + " (" + argument + ")");
}

void RequireFolder(const fs::path& folder) {
    Require(!folder.empty(), "Output directory cannot be null or empty.", "outputDirectory");
}

// A class's name also becomes that of its files, so anything else could write outside the folder.
void RequireIdentifier(const std::string& name, const std::string& argument) {
    // Being static, the expression is compiled once. It is matched against the whole name, so
    // "class" is refused but "classic" passes.
    static const std::regex keyword(
        "alignas|alignof|and|and_eq|asm|auto|bitand|bitor|bool|break|case|catch|char|char8_t|char16_t|char32_t|"
        "class|compl|concept|const|consteval|constexpr|constinit|const_cast|continue|co_await|co_return|co_yield|"
        "decltype|default|delete|do|double|dynamic_cast|else|enum|explicit|export|extern|false|float|for|friend|"
        "goto|if|inline|int|long|mutable|namespace|new|noexcept|not|not_eq|nullptr|operator|or|or_eq|private|"
        "protected|public|register|reinterpret_cast|requires|return|short|signed|sizeof|static|static_assert|"
        "static_cast|struct|switch|template|this|thread_local|throw|true|try|typedef|typeid|typename|union|"
        "unsigned|using|virtual|void|volatile|wchar_t|while|xor|xor_eq");
    // "GunHeat" and "_heat2" pass. "2Heat", "../Gun" and an empty name fail the first pattern.
    const bool isIdentifier = std::regex_match(name, std::regex(R"([A-Za-z_]\w*)")) && !std::regex_match(name, keyword);
    Require(isIdentifier, '"' + name + "\" is no identifier.", argument);
}

// The empty name is tested first so that it gets a message of its own instead of the one about
// identifiers.
void RequireClassName(const std::string& name) {
    Require(!name.empty(), "New class name cannot be null or empty.", "newClassName");
    RequireIdentifier(name, "newClassName");
}

// The outer group is optional, so an empty name passes and stands for the global namespace.
// "game::guns" passes too, while "game::" and "::game" fail.
void RequireNamespace(const std::string& name) {
    Require(std::regex_match(name, std::regex(R"(([A-Za-z_]\w*(::[A-Za-z_]\w*)*)?)")),
            '"' + name + "\" is no namespace.", "namespaceName");
}

// ---- Files.

// "GunHeatAttribute" becomes "gun_heat_attribute".
std::string GetFileName(const std::string& className) {
    // An underscore goes only between a small letter or digit and a capital, so a run of capitals
    // stays together: "HPAttribute" becomes "hpattribute".
    std::string name = std::regex_replace(className, std::regex("([a-z0-9])([A-Z])"), "$1_$2");
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return name;
}

// Binary mode keeps the line breaks as the builder made them; text mode on Windows would turn
// "\r\n" into "\r\r\n". The flush comes before the test so that an error on writing the buffered
// text is noticed, as is a file that couldn't be opened.
void WriteFile(const fs::path& path, const std::string& text) {
    std::ofstream file(path, std::ios::binary);
    if (!(file << text).flush()) throw std::runtime_error(path.string() + " can't be written.");
}

// Writes the pair of files side by side, which is why the source can include the header by its
// bare name. "GunHeat" gives gun_heat.h and gun_heat.cpp.
void WriteClass(const fs::path& folder, const std::string& className, const std::string& namespaceName,
                const IndentedStringBuilder& header) {
    const std::string name = GetFileName(className);
    WriteFile(folder / (name + ".h"), header.ToString());
    // The registration names the class without its namespace, so it has to stand inside the same
    // namespace as the class.
    std::string registration = "REGISTER(" + className + ")\n";
    if (!namespaceName.empty()) registration = "namespace " + namespaceName + " {\n" + registration + "}\n";
    WriteFile(folder / (name + ".cpp"),
              "#include \"" + name + ".h\"\n\n#include \"engine/base/register.h\"\n\n" + registration);
}

// Adds the headers of a class, of its ancestors below the root class, and of the classes in their template arguments.
void AddHeaders(const ClassIndex& classes, const ClassInfo* info, std::set<const ClassInfo*>& visited,
                std::set<std::string>& headers) {
    static const std::regex word(R"(\w+)");
    // Null arrives here for an empty base or a word that is no class of the project, such as
    // "float". The visited set ends the recursion when classes refer to each other, as in a class
    // Gun that derives from Base<Gun>.
    if (!info || info->name == "Object" || !visited.insert(info).second) return;
    headers.insert(info->header);
    AddHeaders(classes, classes.Find(info->base), visited, headers);
    // An argument may itself be a template, so it is split into words: "Ref<Gun>" looks up both
    // "Ref" and "Gun".
    for (const std::string& argument : info->baseArguments)
        for (std::sregex_iterator match(argument.begin(), argument.end(), word), end; match != end; ++match)
            AddHeaders(classes, classes.Find(match->str()), visited, headers);
}

// Returns the given headers and those that the class needs, in alphabetical order.
Lines CollectHeaders(const ClassIndex& classes, const ClassInfo& info, std::set<std::string> headers) {
    // The headers come by value in a set, which sorts them and drops a given header that the class
    // needs as well.
    std::set<const ClassInfo*> visited;
    AddHeaders(classes, &info, visited, headers);
    return {headers.begin(), headers.end()};
}

// Answers the project's classes that a type names.
Lines FindClasses(const ClassIndex& classes, const std::string& type) {
    // "std::vector<Gun*>" is split into "std", "vector" and "Gun", and those known to the index
    // are kept. A class named twice is listed twice, which does no harm because a
    // using-declaration may be repeated in a namespace.
    static const std::regex word(R"(\w+)");
    Lines names;
    for (std::sregex_iterator match(type.begin(), type.end(), word), end; match != end; ++match)
        if (classes.Find(match->str())) names.push_back(match->str());
    return names;
}

// `usedClasses` are those that the engine may have too, so that their names alone would mean nothing outside `game`.
void BeginClass(IndentedStringBuilder& code, const Lines& headers, const std::string& namespaceName,
                const std::string& className, const std::string& baseName, const Lines& usedClasses = {}) {
    code.AppendLine("#pragma once");
    for (const std::string& header : headers) code.AppendLine("#include \"" + header + '"');
    code.AppendLine();
    // This block is opened only for a named namespace, so EndClass has to get the same name to
    // close as many blocks as were opened.
    if (!namespaceName.empty()) code.Open("namespace " + namespaceName);
    if (namespaceName != "game") code.AppendLine("using namespace game;");
    // Code in a namespace nested in game, such as game::guns, finds the names of game by itself
    // and needs no using-declarations.
    if (!namespaceName.starts_with("game"))
        for (const std::string& name : usedClasses) code.AppendLine("using game::" + name + ";");
    code.Open("class " + className + " : public " + baseName);
    code.AppendLine("REFLECTED(" + className + ", " + baseName + ")");
}

void EndClass(IndentedStringBuilder& code, const std::string& namespaceName) {
    code.Close("};");
    if (!namespaceName.empty()) code.Close();
}

// ---- Attributes.

const Lines AllOverrides{"CopyInstance", "Equals", "GetHashCode"};

// Returns those of AllOverrides that a derived class may override, in the order of their first declarations.
Lines GetOverridable(const ClassIndex& classes, const ClassInfo& base) {
    // Group 1 is the optional "virtual", group 2 the method's name, and group 3 what stands
    // between the parameters and the ";" or "{", such as " const override final".
    static const std::regex method(R"((virtual )?[\w:<>]+ (CopyInstance|Equals|GetHashCode)\([^)]*\)([^;{]*))");
    const std::vector<const ClassInfo*> lineage = classes.GetLineage(base);
    Lines names;
    // The lineage has the root last, so it is walked backwards. A "final" must be met after the
    // "virtual" that it ends; in the other order the root's declaration would add the name again.
    for (auto ancestor = lineage.rbegin(); ancestor != lineage.rend(); ++ancestor) {
        const std::string& body = (*ancestor)->body;
        for (std::sregex_iterator match(body.begin(), body.end(), method), end; match != end; ++match) {
            // If the root declares a virtual Equals and a class between declares it final, Equals
            // is added and then erased. An override with neither word changes nothing, and the
            // count keeps a repeated "virtual" from listing a method twice.
            if (match->str(3).find("final") != std::string::npos)
                std::erase(names, match->str(2));
            else if ((*match)[1].matched && std::ranges::count(names, match->str(2)) == 0)
                names.push_back(match->str(2));
        }
    }
    return names;
}

// A name other than CopyInstance and Equals gets the text of GetHashCode, so the list may hold
// only names from AllOverrides. With an empty list no label is written either.
void AppendOverrides(IndentedStringBuilder& code, const std::string& className, const Lines& methods) {
    if (!methods.empty()) code.AppendLabel("public");
    for (const std::string& method : methods) {
        if (method == "CopyInstance")
            code.AppendMethod("std::shared_ptr<Attribute> CopyInstance() const override",
                              {"auto copy = Make<" + className + ">();", "copy->SetInstance(*this);", "return copy;"});
        else if (method == "Equals")
            code.AppendMethod("bool Equals(const Attribute& other) const override",
                              {"return Is<" + className + ">(&other);"});
        else
            code.AppendMethod("int32_t GetHashCode() const override", {"return UID::Hash(\"" + className + "\");"});
        code.AppendLine();
    }
}

// ---- Handlers.

// The members of a handler. The two generators put different lines between them.
struct HandlerCode {
    // The reference lets the const methods below append to the generator's builder, which has to
    // outlive this object.
    IndentedStringBuilder& code;
    std::string attribute;
    std::string valueType;  // It is empty for an attribute without a value, whose handler gets the attribute itself.
    // The default reads valueType, so it has to be declared after it. The simple generator relies
    // on this default, while the other one passes what the index found.
    bool hasValueEvent = !valueType.empty();  // Some attributes tell of a new value by OnChanged alone.

    std::string GetField() const {
        // "GunHeat" becomes "_gunheat", without the underscores between words that GetFileName
        // adds.
        std::string field = "_" + attribute;
        for (char& letter : field) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
        return field;
    }
    // A pointer is passed as it is, "Gun* value", and another type by reference, "const float&
    // value". Without a value type the result is "const Object& value".
    std::string GetParameter() const {
        if (valueType.ends_with('*')) return valueType + " value";
        return "const " + (valueType.empty() ? "Object" : valueType) + "& value";
    }
    // With a value but no event for it, the written lambda ignores its argument and reads Value()
    // from the field. Otherwise it hands on what the event delivers, so its parameter is the same
    // text as that of OnValueChangedHandler.
    std::string GetSubscription() const {
        if (!valueType.empty() && !hasValueEvent)
            return "OnChanged.Subscribe([this](const Attribute&) { OnValueChangedHandler(" + GetField() +
                   "->Value()); })";
        return std::string(hasValueEvent ? "OnValueChanged" : "OnChanged") + ".Subscribe([this](" + GetParameter() +
               ") { OnValueChangedHandler(value); })";
    }

    // This has to be the first of the members, because the label it writes makes those after it
    // protected.
    void AppendTag() const {
        code.AppendLine("static void Describe(Fields<" + attribute + "Handler>& fields) { FIELDS(_tag); }");
        code.AppendLabel("protected");
        code.AppendLine("const Type* _tag = nullptr;");
    }
    void AppendField() const {
        code.AppendLine("Ref<" + attribute + "> " + GetField() + ";");
        code.AppendLine("Subscription _subscription;");
    }
    // The written Initialize looks the attribute up by its tag only while the field is empty, so
    // one that is already set is kept. If none is found, it doesn't subscribe.
    void AppendInitialize() const {
        const std::string field = GetField();
        code.AppendLine("template <std::derived_from<" + attribute + "> T>");
        code.AppendMethod("void Initialize()",
                          {"if (!" + field + " && _tag) " + field + " = _attributable->GetAttribute<T>(*_tag);",
                           "if (" + field + ") _subscription = " + field + "->" + GetSubscription() + ";"});
    }
    void AppendEnable() const {
        code.AppendMethod("void OnEnable() override",
                          {"AttributeHandler::OnEnable();", "Initialize<" + attribute + ">();"});
    }
    // The written OnDisable ends the subscription but keeps the field, so the next OnEnable
    // subscribes again without another lookup.
    void AppendDisable() const {
        code.AppendMethod("void OnDisable() override",
                          {"AttributeHandler::OnDisable();", "if (" + GetField() + ") _subscription.Unsubscribe();"});
    }
    // The written body doesn't use its parameter, hence the [[maybe_unused]], which spares the new
    // class a compiler warning.
    void AppendReaction(const std::string& bodyLine) const {
        code.AppendMethod("virtual void OnValueChangedHandler([[maybe_unused]] " + GetParameter() + ")", {bodyLine});
    }
};

const std::string FieldsHeader = "engine/base/fields.h", IdsHeader = "game/core/ids/uid.h";
const std::string HandlerHeader = "game/core/attributes/attribute_handler.h";

}  // namespace

void AttributeGenerator::Generate(const ClassIndex& classes, const ClassInfo* baseClassType,
                                  const fs::path& outputDirectory, const std::string& newClassName,
                                  const std::string& namespaceName) {
    Require(baseClassType, "The base class is missing.", "baseClassType");
    RequireFolder(outputDirectory);
    RequireClassName(newClassName);
    RequireNamespace(namespaceName);
    // BeginClass writes the base by its name alone, which wouldn't compile for a template that
    // needs arguments.
    Require(baseClassType->templateParameters.empty(), "The base class is a template.", "baseClassType");

    IndentedStringBuilder code;
    BeginClass(code, CollectHeaders(classes, *baseClassType, {IdsHeader}), namespaceName, newClassName,
               baseClassType->name);
    AppendOverrides(code, newClassName, GetOverridable(classes, *baseClassType));
    EndClass(code, namespaceName);
    // The folder is created only after the checks and the whole text are done, so a wrong argument
    // leaves no empty folder behind.
    fs::create_directories(outputDirectory);
    WriteClass(outputDirectory, newClassName, namespaceName, code);
}

void HandleCodeGenerator::GenerateAttributeHandler(const ClassIndex& classes, const ClassInfo* attributeType,
                                                   const fs::path& outputDirectory, const std::string& namespaceName) {
    Require(attributeType, "The attribute is missing.", "attributeType");
    RequireFolder(outputDirectory);
    RequireNamespace(namespaceName);
    // The written handler falls back on OnChanged when there is no event for the value, so this
    // member is what makes a class usable here. An inherited one counts.
    Require(classes.HasMember(*attributeType, "OnChanged"), "The class is no attribute.", "attributeType");
    Require(attributeType->templateParameters.empty(), "The attribute is a template.", "attributeType");

    const std::string className = attributeType->name + "Handler";
    IndentedStringBuilder code;
    // An attribute with a float value but no OnValueChanged member gets a handler that listens to
    // OnChanged and reads the float itself.
    const HandlerCode handler{code, attributeType->name, classes.GetValueType(*attributeType),
                              classes.HasMember(*attributeType, "OnValueChanged")};
    BeginClass(code, CollectHeaders(classes, *attributeType, {FieldsHeader, HandlerHeader}), namespaceName, className,
               "AttributeHandler", FindClasses(classes, handler.valueType));
    handler.AppendTag();
    code.AppendLine();
    handler.AppendField();
    code.AppendLine();
    handler.AppendInitialize();
    handler.AppendEnable();
    code.AppendLine();
    handler.AppendDisable();
    code.AppendLine();
    handler.AppendReaction("// Add your logic here");
    code.AppendLine();
    EndClass(code, namespaceName);
    WriteClass(outputDirectory, className, namespaceName, code);
}

void SimpleAttributeGenerator::Generate(const fs::path& outputDirectory, const std::string& attributeClassName,
                                        const std::string& baseAttributeClassName, bool generateHandler,
                                        const std::string& handlerValueTypeName) {
    const std::string namespaceName = "Experimental", lineBreak = "\r\n";
    RequireFolder(outputDirectory);
    RequireClassName(attributeClassName);
    // Without an index the base can't be looked up, so only its spelling is checked.
    RequireIdentifier(baseAttributeClassName, "baseAttributeClassName");

    IndentedStringBuilder attribute(lineBreak);
    BeginClass(attribute,
               {"game/core/attributes/numeric_attributes.h", "game/core/attributes/value_attributes.h", IdsHeader},
               namespaceName, attributeClassName, baseAttributeClassName);
    // All three overrides are written unseen, so the base must leave each of them virtual and not
    // final, or the new class won't compile.
    AppendOverrides(attribute, attributeClassName, AllOverrides);
    EndClass(attribute, namespaceName);
    fs::create_directories(outputDirectory);
    WriteClass(outputDirectory, attributeClassName, namespaceName, attribute);
    if (!generateHandler) return;

    const std::string className = attributeClassName + "Handler";
    IndentedStringBuilder code(lineBreak);
    const HandlerCode handler{code, attributeClassName, handlerValueTypeName};
    // The handler goes into the same folder as the attribute, so the attribute's header is
    // included by its file name alone.
    BeginClass(code, {FieldsHeader, HandlerHeader, GetFileName(attributeClassName) + ".h"}, namespaceName, className,
               "AttributeHandler");
    // The members are appended in the order of this list, and AppendTag has to stay at its front
    // because of the label it writes.
    for (const auto append : {&HandlerCode::AppendTag, &HandlerCode::AppendField, &HandlerCode::AppendInitialize,
                              &HandlerCode::AppendEnable, &HandlerCode::AppendDisable}) {
        (handler.*append)();
        code.AppendEmptyLine();
    }
    handler.AppendReaction("");
    EndClass(code, namespaceName);
    WriteClass(outputDirectory, className, namespaceName, code);
}

}  // namespace Experimental
