/*
 * Finds classes by reading headers as plain text with regular expressions, and answers questions
 * about their bases and members. The constructor gathers the headers and hands their text to
 * AddClasses, which files each class under its bare name. The queries then walk from a class to
 * its base by name and search the stored bodies on the way. Only the first base of a class is
 * followed, so what comes from its other bases isn't seen.
 */
#include "tools/generate/class_index.h"

#include <algorithm>
#include <fstream>
#include <regex>
#include <sstream>

#include "engine/base/strings.h"

namespace Experimental {

namespace {

// Returns the header's text without its comments.
std::string ReadSource(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string source;
    // Every line gets its line break, even a last one that had none. The loop in AddClasses needs
    // this: a search that finds no break would send it back to the start of the text.
    for (std::string line; std::getline(stream, line);) source += line.substr(0, line.find("//")) + '\n';
    return source;
}

// Splits at the commas that lie outside angle brackets.
std::vector<std::string> SplitList(std::string_view list) {
    // Starts with one part, so that an empty list gives one empty string and SetBase can always
    // take the front.
    std::vector<std::string> parts(1);
    int depth = 0;
    for (const char letter : list) {
        // "A, Ref<B, C>" gives "A" and "Ref<B, C>": the second comma is met at depth 1.
        depth += (letter == '<') - (letter == '>');
        if (letter == ',' && depth == 0)
            parts.emplace_back();
        else
            parts.back() += letter;
    }
    for (std::string& part : parts) part = std::string(engine::Trim(part));
    return parts;
}

// "typename T" gives "T". Without a space rfind returns npos, which plus one is 0, so the whole
// text is kept.
std::string GetLastWord(const std::string& text) { return text.substr(text.rfind(' ') + 1); }

// Takes the first base of a list such as "public Holder<A, Ref<B>>, public IOther".
void SetBase(ClassInfo& info, std::string_view bases) {
    const std::string first = SplitList(bases).front();
    const size_t open = first.find('<');
    info.base = GetLastWord(first.substr(0, open));
    // The last '>' closes the list, so "public Holder<A, Ref<B>>" gives the base "Holder" with the
    // arguments "A" and "Ref<B>".
    if (open != first.npos) info.baseArguments = SplitList(first.substr(open + 1, first.rfind('>') - open - 1));
}

std::string Substitute(const std::string& type, const std::map<std::string, std::string>& arguments) {
    std::string result, word;
    // The added space ends the last word, so that it is replaced too; it is taken off again below.
    // Only whole words change: with T as int, "Ref<T>" becomes "Ref<int>" but "Tag" stays.
    for (const char letter : type + ' ') {
        if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_') {
            word += letter;
            continue;
        }
        result += (arguments.contains(word) ? arguments.at(word) : word) + letter;
        word.clear();
    }
    result.pop_back();
    return result;
}

}  // namespace

ClassIndex::ClassIndex(const std::filesystem::path& project, const std::vector<std::string>& folders) {
    std::vector<std::filesystem::path> headers;
    for (const std::string& folder : folders)
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project / folder))
            if (entry.path().extension() == ".h") headers.push_back(entry.path());
    // A folder is listed in no certain order. As the first class of a name wins, sorting keeps the
    // result the same on each run.
    std::ranges::sort(headers);
    for (const auto& header : headers) AddClasses(header.lexically_relative(project).string(), ReadSource(header));
}

// The project's layout puts each class at the start of a line and ends it with "};" at the start of another.
void ClassIndex::AddClasses(const std::string& header, const std::string& source) {
    // The bases may hold neither '{' nor ';', so a forward declaration doesn't match.
    static const std::regex classHead(R"((?:template <([^\n]*)>\n)?class (\w+)\s*(?::([^{;]*))?\{)");
    // "ATTRIBUTE(Speed, Holder<float>)" counts as a class Speed with the base Holder<float>. Its
    // body stays empty, so its value type comes from its ancestors.
    static const std::regex familyMember(R"(ATTRIBUTE\((\w+), ([^\n]*)\))");
    for (size_t line = 0; line < source.size(); line = source.find('\n', line) + 1) {
        const std::string_view rest = std::string_view(source).substr(line);
        if (!rest.starts_with("template <") && !rest.starts_with("class ") && !rest.starts_with("ATTRIBUTE(")) continue;
        const auto matches = [&](const std::regex& pattern, std::smatch& match) {
            // The match must begin at this very line; otherwise the search would run on to a later
            // class.
            return std::regex_search(source.begin() + line, source.end(), match, pattern,
                                     std::regex_constants::match_continuous);
        };
        ClassInfo info;
        info.header = header;
        if (std::smatch match; matches(familyMember, match)) {
            info.name = match[1];
            SetBase(info, match.str(2));
        } else if (matches(classHead, match)) {
            info.name = match[2];
            if (match[1].matched)
                for (const std::string& parameter : SplitList(match.str(1)))
                    info.templateParameters.push_back(GetLastWord(parameter));
            SetBase(info, match.str(3));
            // The body begins right after the brace and keeps the line break there, which the
            // pattern in GetValueType needs to find a getter on the first line.
            info.body = rest.substr(match.length(), rest.find("\n};") - match.length());
        } else {
            continue;
        }
        _classes.try_emplace(info.name, info);
    }
}

const ClassInfo* ClassIndex::Find(const std::string& name) const {
    const auto found = _classes.find(name);
    return found == _classes.end() ? nullptr : &found->second;
}

std::vector<const ClassInfo*> ClassIndex::GetLineage(const ClassInfo& info) const {
    std::vector<const ClassInfo*> lineage;
    // Ends at a base that isn't in the index, or at a class already in the list, so that names
    // that lead in a circle don't loop forever.
    for (const ClassInfo* next = &info; next && std::ranges::count(lineage, next) == 0; next = Find(next->base))
        lineage.push_back(next);
    return lineage;
}

std::string ClassIndex::GetValueType(const ClassInfo& info) const {
    static const std::regex getter(R"(\n    (?:virtual )?(?:const )?([^\n(]*?)&? Value\(\) const)");
    std::vector<std::string> given;  // The template arguments that the class before has given to this one.
    for (const ClassInfo* ancestor : GetLineage(info)) {
        std::map<std::string, std::string> arguments;
        // Parameters that were given no argument, such as those with a default, keep their own
        // names.
        for (size_t index = 0; index < std::min(given.size(), ancestor->templateParameters.size()); ++index)
            arguments[ancestor->templateParameters[index]] = given[index];
        // The nearest getter wins. If Speed derives from Holder<float> and Holder<T> has "const T&
        // Value() const", the pattern takes "T" without const and reference, and the result is
        // "float".
        if (std::smatch match; std::regex_search(ancestor->body, match, getter)) return Substitute(match[1], arguments);
        given.clear();
        // Arguments are translated before the next step up, since they are written in terms of
        // this class's own parameters.
        for (const std::string& argument : ancestor->baseArguments) given.push_back(Substitute(argument, arguments));
    }
    return {};
}

bool ClassIndex::HasMember(const ClassInfo& info, const std::string& name) const {
    // The name goes into the pattern as it is, so it must be a plain identifier. "speed" is found
    // in "float speed = 1;" but not in "float speedLimit;".
    const std::regex declaration(R"([>,\w] )" + name + R"(\b[^\n]*;)");
    return std::ranges::any_of(
        GetLineage(info), [&](const ClassInfo* ancestor) { return std::regex_search(ancestor->body, declaration); });
}

}  // namespace Experimental
