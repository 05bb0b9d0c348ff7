#pragma once
// Reads the text of a JSON document piece by piece, in its order: what ParseJson, the serializer and content share.
//
//     std::string_view name;
//     for (reader.BeginMap(); reader.NextMember(name);)
//         if (name == "size") size = reader.ReadNumber().GetNumber();
//         else reader.Skip();
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/base/json.h"

namespace engine {

class JsonReader {
public:
    // The text stays where it is until the reader is done.
    explicit JsonReader(std::string_view text, JsonSource source = JsonSource::Data);

    // The kind of the next value; Integer for any number.
    Json::Kind Peek();
    bool TakeNull();  // when it is one
    bool ReadBool();
    Json ReadNumber();
    std::string_view ReadText();  // valid until the next call
    Json ReadValue();             // of any kind
    void Skip();

    // Next... is false behind the last one, which ends the list or map.
    void BeginList();
    bool NextElement();
    void BeginMap();
    bool NextMember(std::string_view& name);  // valid until the next call
    bool TakeMember(std::string_view name);   // only when the first member has this name
    void EndMap();                            // skips the members that are left
    void ExpectEnd();                         // of the document

    // Throws a FormatError that says where the reader is: line, column and the path to the value.
    [[noreturn]] void Fail(const std::string& message) const;
    [[noreturn]] void FailKind(std::string_view expected);  // "expected a text, not 12"

    std::string_view className;  // whose members are being read; for messages

    // To come back to a value later.
    struct Place {
        const char* next;
        int depth;
        bool isFirst;
    };
    Place GetPlace() const { return {_next, _depth, _isFirst}; }
    void Return(const Place& place);

private:
    char NextCharacter();
    void SkipComment();
    void Expect(char expected, const char* message);
    void TakeWord(std::string_view word);
    void Begin(char bracket, const char* kind);
    bool Continue(char bracket, const char* message);
    void ReadEscape();
    uint32_t ReadUnit();
    [[noreturn]] void FailSyntax(const std::string& message) const;
    std::string FindPath() const;

    const char* const _start;
    const char* _next;
    const char* const _end;
    const JsonSource _source;
    int _depth = 0;
    bool _isFirst = true;                                 // nothing read yet in the innermost list or map
    std::string _text;                                    // the last text, when it has escapes
    std::vector<std::unordered_set<std::string>> _names;  // authored documents: of the maps that are open
};

}  // namespace engine
