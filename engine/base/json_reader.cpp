#include "engine/base/json_reader.h"

#include <algorithm>
#include <charconv>

#include "engine/base/numbers.h"
#include "engine/base/utf8.h"

namespace engine {

namespace {
constexpr int MaxDepth = 256;
constexpr size_t MaxSize = 32 << 20;
}  // namespace

JsonReader::JsonReader(std::string_view text, JsonSource source)
    : _start(text.data()), _next(_start), _end(_start + text.size()), _source(source) {
    if (text.size() > MaxSize) FailSyntax("the text is too long");
    if (text.starts_with("\xEF\xBB\xBF")) _next += 3;
}

// ---- values

Json::Kind JsonReader::Peek() {
    switch (NextCharacter()) {
        case '{':
            return Json::Kind::Map;
        case '[':
            return Json::Kind::List;
        case '"':
            return Json::Kind::Text;
        case 't':
        case 'f':
            return Json::Kind::Bool;
        case 'n':
            return Json::Kind::Null;
        case '-':
        case '0' ... '9':
            return Json::Kind::Integer;
        default:
            FailSyntax("expected a value");
    }
}

bool JsonReader::TakeNull() {
    if (NextCharacter() != 'n') return false;
    TakeWord("null");
    return true;
}

bool JsonReader::ReadBool() {
    if (Peek() != Json::Kind::Bool) FailKind("true or false");
    const bool value = *_next == 't';
    TakeWord(value ? "true" : "false");
    return value;
}

Json JsonReader::ReadNumber() {
    if (Peek() != Json::Kind::Integer) FailKind("a number");
    const char* at = _next;
    const auto digits = [&] {
        const char* const first = at;
        while (at < _end && *at >= '0' && *at <= '9') ++at;
        return at > first;
    };
    const bool isNegative = *at == '-';
    at += isNegative;
    const char* const first = at;
    if (!digits()) FailSyntax("expected a value");
    if (*first == '0' && at - first > 1) FailSyntax("a number starts with 0");
    bool isInteger = true;
    if (at < _end && *at == '.') {
        isInteger = false;
        ++at;
        if (!digits()) FailSyntax("a number ends with its point");
    }
    if (at < _end && (*at == 'e' || *at == 'E')) {
        isInteger = false;
        ++at;
        if (at < _end && (*at == '+' || *at == '-')) ++at;
        if (!digits()) FailSyntax("a number has no exponent");
    }
    Json number;
    if (isInteger) {
        int64_t value;
        uint64_t large;
        if (std::from_chars(_next, at, value).ec == std::errc())
            number = value;
        else if (!isNegative && std::from_chars(_next, at, large).ec == std::errc())
            number = large;
    }
    if (number.IsNull()) {
        const auto value = ParseNumber({_next, at});
        if (!value) FailSyntax("the number is too large or too small");
        number = *value;
    }
    _next = at;
    return number;
}

std::string_view JsonReader::ReadText() {
    if (Peek() != Json::Kind::Text) FailKind("a text");
    const char* part = ++_next;
    bool hasEscapes = false;
    for (;; ++_next) {
        if (_next == _end) FailSyntax("a text has no end");
        const char c = *_next;
        if (c == '"') break;
        if (static_cast<unsigned char>(c) < 0x20) FailSyntax("a text goes over the end of its line");
        if (c == '\\') {
            if (!hasEscapes) _text.clear();
            hasEscapes = true;
            _text.append(part, _next++);
            ReadEscape();
            part = _next + 1;
        }
    }
    const std::string_view rest(part, _next++);
    return hasEscapes ? std::string_view(_text += rest) : rest;
}

Json JsonReader::ReadValue() {
    switch (Peek()) {
        case Json::Kind::Null:
            TakeWord("null");
            return nullptr;
        case Json::Kind::Bool:
            return ReadBool();
        case Json::Kind::Text:
            return ReadText();
        case Json::Kind::List: {
            Json::List list;
            for (BeginList(); NextElement();) list.push_back(ReadValue());
            return list;
        }
        case Json::Kind::Map: {
            Json::Map map;
            std::string_view name;
            for (BeginMap(); NextMember(name);) {
                Json& value = map[name];
                value = ReadValue();
            }
            return map;
        }
        default:
            return ReadNumber();
    }
}

void JsonReader::Skip() {
    switch (Peek()) {
        case Json::Kind::Null:
            return TakeWord("null");
        case Json::Kind::Bool:
            ReadBool();
            return;
        case Json::Kind::Text:
            ReadText();
            return;
        case Json::Kind::List:
            for (BeginList(); NextElement();) Skip();
            return;
        case Json::Kind::Map: {
            std::string_view name;
            for (BeginMap(); NextMember(name);) Skip();
            return;
        }
        default:
            ReadNumber();
    }
}

// ---- lists and maps

void JsonReader::BeginList() { Begin('[', "a list"); }
bool JsonReader::NextElement() { return Continue(']', "expected a comma or ]"); }

void JsonReader::BeginMap() {
    Begin('{', "an object");
    if (_source == JsonSource::Authored) {
        _names.resize(std::max<size_t>(_names.size(), _depth + 1));
        _names[_depth].clear();
    }
}
bool JsonReader::NextMember(std::string_view& name) {
    if (!Continue('}', "expected a comma or }")) return false;
    if (NextCharacter() != '"') FailSyntax("expected a name in quotes");
    const Place place = GetPlace();
    name = ReadText();
    if (_source == JsonSource::Authored && !_names[_depth].emplace(name).second) {
        Return(place);
        FailSyntax("\"" + std::string(name) + "\" is here twice");
    }
    Expect(':', "expected a colon");
    return true;
}

bool JsonReader::TakeMember(std::string_view name) {
    if (NextCharacter() != '"') return false;
    const std::string_view rest(_next + 1, _end);
    return rest.starts_with(name) && rest.substr(name.size()).starts_with('"') && NextMember(name);
}

void JsonReader::EndMap() {
    for (std::string_view name; NextMember(name);) Skip();
}

void JsonReader::Begin(char bracket, const char* kind) {
    if (NextCharacter() != bracket) FailKind(kind);
    if (++_depth > MaxDepth) FailSyntax("nested too deeply");
    ++_next;
    _isFirst = true;
}
bool JsonReader::Continue(char bracket, const char* message) {
    const char next = NextCharacter();
    if (next == bracket) {
        ++_next;
        --_depth;
        _isFirst = false;
        return false;
    }
    if (!_isFirst) Expect(',', message);
    _isFirst = false;
    return true;
}

void JsonReader::ExpectEnd() {
    if (NextCharacter() != 0 || _next != _end) FailSyntax("expected the end of the text");
}

void JsonReader::Return(const Place& place) {
    _next = place.next;
    _depth = place.depth;
    _isFirst = place.isFirst;
    if (_names.size() > static_cast<size_t>(_depth)) _names[_depth].clear();
}

// ---- characters

// The next one that matters; 0 at the end.
char JsonReader::NextCharacter() {
    for (; _next < _end; ++_next) {
        const char c = *_next;
        if (c == ' ' || c == '\n' || c == '\r' || c == '\t') continue;
        if (c != '/' || _source != JsonSource::Authored) return c;
        SkipComment();
    }
    return 0;
}
// Leaves _next at the comment's last character.
void JsonReader::SkipComment() {
    const std::string_view rest(_next, _end);
    if (rest.starts_with("//")) {
        _next += std::min(rest.find('\n'), rest.size() - 1);
    } else {
        const size_t end = rest.starts_with("/*") ? rest.find("*/", 2) : 0;
        if (end == 0) FailSyntax("unexpected /");
        if (end == rest.npos) FailSyntax("the comment has no end");
        _next += end + 1;
    }
}
void JsonReader::Expect(char expected, const char* message) {
    if (NextCharacter() != expected) FailSyntax(message);
    ++_next;
}
void JsonReader::TakeWord(std::string_view word) {
    if (!std::string_view(_next, _end).starts_with(word)) FailSyntax("expected a value");
    _next += word.size();
}

// Leaves _next at the last character of the escape.
void JsonReader::ReadEscape() {
    switch (_next < _end ? *_next : 0) {
        case '"':
            _text += '"';
            break;
        case '\\':
            _text += '\\';
            break;
        case '/':
            _text += '/';
            break;
        case 'b':
            _text += '\b';
            break;
        case 'f':
            _text += '\f';
            break;
        case 'n':
            _text += '\n';
            break;
        case 'r':
            _text += '\r';
            break;
        case 't':
            _text += '\t';
            break;
        case 'u': {
            uint32_t code = ReadUnit();
            if (code >= 0xD800 && code < 0xDC00 && std::string_view(_next + 1, _end).starts_with("\\u")) {
                const char* const before = _next;
                _next += 2;
                const uint32_t low = ReadUnit();
                if (low >= 0xDC00 && low < 0xE000)
                    code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
                else
                    _next = before;
            }
            AppendCharacter(_text, code >= 0xD800 && code < 0xE000 ? ReplacementCharacter : code);
            break;
        }
        default:
            FailSyntax("unknown escape");
    }
}
// The four digits behind the u that _next is at; leaves it at the last of them.
uint32_t JsonReader::ReadUnit() {
    uint32_t code = 0;
    const char* const first = _next + 1;
    if (_end - first < 4 || std::from_chars(first, first + 4, code, 16).ptr != first + 4)
        FailSyntax("expected four hexadecimal digits");
    _next += 4;
    return code;
}

// ---- errors

namespace {

std::string LineAndColumn(const char* start, const char* place) {
    const auto line = 1 + std::count(start, place, '\n');
    const char* lineStart = place;
    while (lineStart > start && lineStart[-1] != '\n') --lineStart;
    return "line " + std::to_string(line) + ", column " + std::to_string(place - lineStart + 1);
}

}  // namespace

void JsonReader::FailSyntax(const std::string& message) const {
    const bool isCutOff = std::string_view(_next, _end).find_first_not_of(" \t\r\n") == std::string_view::npos;
    throw SyntaxError(LineAndColumn(_start, _next) + ": " + message + (isCutOff ? ", but the file ends here" : ""));
}

void JsonReader::Fail(const std::string& message) const {
    std::string place = LineAndColumn(_start, _next);
    if (const std::string path = FindPath(); !path.empty()) place += ", at " + path;
    if (!className.empty()) place += " of " + std::string(className);
    throw FormatError(place + ": " + message);
}

void JsonReader::FailKind(std::string_view expected) {
    const Place place = GetPlace();
    Skip();  // fails when there is no value at all
    std::string value(place.next, _next);
    if (value.size() > 40) value = value.substr(0, 40) + "...";
    Return(place);
    Fail("expected " + std::string(expected) + ", not " + value);
}

// "components[1].size": read anew from the start, so that reading itself needs no memory of it.
std::string JsonReader::FindPath() const {
    JsonReader walker({_start, _end}, _source);
    std::string path;
    std::string_view name;
    for (;;) {
        const Json::Kind kind = walker.Peek();
        if (walker._next >= _next || (kind != Json::Kind::Map && kind != Json::Kind::List)) return path;
        // Into the element or member that ends behind our place.
        const bool isMap = kind == Json::Kind::Map;
        isMap ? walker.BeginMap() : walker.BeginList();
        for (int index = 0;; ++index) {
            if (!(isMap ? walker.NextMember(name) : walker.NextElement())) return path;
            const std::string step =
                isMap ? (path.empty() ? "" : ".") + std::string(name) : "[" + std::to_string(index) + "]";
            const Place place = walker.GetPlace();
            try {
                walker.Skip();
                if (walker._next < _next) continue;
            } catch (const FormatError&) {  // broken further on
            }
            walker.Return(place);
            path += step;
            break;
        }
    }
}

}  // namespace engine
