#include "engine/base/json.h"

#include <charconv>
#include <cmath>

#include "engine/base/json_writer.h"

namespace engine {

namespace {

constexpr int MaxDepth = 256;
constexpr size_t MaxSize = 32 << 20;

[[noreturn]] void FailKind(const char* expected, const Json& json) {
    std::string text = ToText(json);
    if (text.size() > 60) text = text.substr(0, 60) + "...";
    throw FormatError(std::string("expected ") + expected + ", not " + text);
}

}  // namespace

bool Json::GetBool() const {
    if (const bool* value = std::get_if<bool>(&_value)) return *value;
    FailKind("true or false", *this);
}

int64_t Json::GetInteger() const {
    if (const int64_t* value = std::get_if<int64_t>(&_value)) return *value;
    if (const double* value = std::get_if<double>(&_value))
        if (std::trunc(*value) == *value && std::abs(*value) < 0x1p63) return static_cast<int64_t>(*value);
    FailKind("an integer", *this);
}

uint64_t Json::GetUnsigned() const {
    if (const uint64_t* value = std::get_if<uint64_t>(&_value)) return *value;
    if (const int64_t value = GetInteger(); value >= 0) return static_cast<uint64_t>(value);
    FailKind("an integer that isn't negative", *this);
}

double Json::GetNumber() const {
    switch (GetKind()) {
        case Kind::Integer:
            return static_cast<double>(std::get<int64_t>(_value));
        case Kind::BigInteger:
            return static_cast<double>(std::get<uint64_t>(_value));
        case Kind::Float:
            return std::get<double>(_value);
        case Kind::Text: {
            const std::string& text = std::get<std::string>(_value);
            if (text == "NaN") return std::numeric_limits<double>::quiet_NaN();
            if (text == "Infinity") return std::numeric_limits<double>::infinity();
            if (text == "-Infinity") return -std::numeric_limits<double>::infinity();
            break;
        }
        default:
            break;
    }
    FailKind("a number", *this);
}

const std::string& Json::GetText() const {
    if (const std::string* value = std::get_if<std::string>(&_value)) return *value;
    FailKind("a text", *this);
}

const Json::List& Json::GetList() const {
    if (const List* value = std::get_if<List>(&_value)) return *value;
    FailKind("a list", *this);
}

const Json::Map& Json::GetMap() const {
    if (const Map* value = std::get_if<Map>(&_value)) return *value;
    FailKind("an object", *this);
}

const Json& Json::operator[](std::string_view name) const {
    static const Json null;
    if (IsNull()) return null;
    const Json* found = GetMap().Find(name);
    return found ? *found : null;
}

Json& Json::operator[](std::string_view name) {
    if (IsNull()) _value = Map();
    return GetMap()[name];
}

const Json* Json::Find(std::string_view name) const {
    const Map* map = std::get_if<Map>(&_value);
    return map ? map->Find(name) : nullptr;
}

void Json::Add(Json element) {
    if (IsNull()) _value = List();
    GetList().push_back(std::move(element));
}

// ---- reading text

namespace {

class Parser {
public:
    Parser(std::string_view text, JsonSource source)
        : _start(text.data()), _next(_start), _end(_start + text.size()), _authored(source == JsonSource::Authored) {}

    Json ParseDocument() {
        if (_end - _next > static_cast<std::ptrdiff_t>(MaxSize)) Fail("the text is too long");
        if (std::string_view(_next, _end).starts_with("\xEF\xBB\xBF")) _next += 3;
        Json document;
        ParseValue(document);
        if (Peek() != 0 || _next != _end) Fail("expected the end of the text");
        return document;
    }

private:
    [[noreturn]] void Fail(const std::string& message) const {
        int line = 1;
        const char* lineStart = _start;
        for (const char* at = _start; at < _next; ++at)
            if (*at == '\n') {
                ++line;
                lineStart = at + 1;
            }
        throw FormatError("line " + std::to_string(line) + ", column " + std::to_string(_next - lineStart + 1) + ": " +
                          message);
    }

    // The next character that matters; 0 at the end.
    char Peek() {
        for (; _next < _end; ++_next) {
            const char c = *_next;
            if (c == ' ' || c == '\n' || c == '\r' || c == '\t') continue;
            if (c != '/' || !_authored) return c;
            SkipComment();
        }
        return 0;
    }
    // Leaves _next at the comment's last character.
    void SkipComment() {
        const std::string_view rest(_next, _end);
        size_t length;
        if (rest.starts_with("//")) {
            length = std::min(rest.find('\n'), rest.size() - 1) + 1;
        } else if (rest.starts_with("/*")) {
            length = rest.find("*/", 2) + 2;
            if (length < 4) Fail("the comment has no end");
        } else {
            Fail("unexpected /");
        }
        _next += length - 1;
    }
    void Expect(char expected, const char* message) {
        if (Peek() != expected) Fail(message);
        ++_next;
    }
    void Word(std::string_view word) {
        if (!std::string_view(_next, _end).starts_with(word)) Fail("expected a value");
        _next += word.size();
    }

    void ParseValue(Json& json) {
        switch (Peek()) {
            case '{':
                return ParseMap(json);
            case '[':
                return ParseList(json);
            case '"':
                json = ParseText();
                return;
            case 't':
                Word("true");
                json = true;
                return;
            case 'f':
                Word("false");
                json = false;
                return;
            case 'n':
                Word("null");
                return;
            default:
                json = ParseNumber();
        }
    }

    void ParseMap(Json& json) {
        Enter();
        Json::Map map;
        if (Peek() != '}') {
            do {
                if (Peek() != '"') Fail("expected a name in quotes");
                const char* const nameStart = _next;
                std::string name = ParseText();
                Expect(':', "expected a colon");
                const size_t count = map.size();
                Json& value = map[name];
                if (map.size() == count) {
                    if (_authored) {
                        _next = nameStart;
                        Fail("\"" + name + "\" is here twice");
                    }
                    value = nullptr;
                }
                ParseValue(value);
            } while (SkipComma());
        }
        Leave('}', "expected a comma or }");
        json = std::move(map);
    }

    void ParseList(Json& json) {
        Enter();
        Json::List list;
        if (Peek() != ']') {
            do ParseValue(list.emplace_back());
            while (SkipComma());
        }
        Leave(']', "expected a comma or ]");
        json = std::move(list);
    }

    void Enter() {
        if (++_depth > MaxDepth) Fail("nested too deeply");
        ++_next;
    }
    bool SkipComma() {
        if (Peek() != ',') return false;
        ++_next;
        return true;
    }
    void Leave(char bracket, const char* message) {
        Expect(bracket, message);
        --_depth;
    }

    Json ParseNumber() {
        const char* at = _next;
        const auto digits = [&] {
            const char* first = at;
            while (at < _end && *at >= '0' && *at <= '9') ++at;
            return at > first;
        };
        const bool negative = at < _end && *at == '-';
        at += negative;
        const char* const first = at;
        if (!digits()) Fail("expected a value");
        if (*first == '0' && at - first > 1) Fail("a number starts with 0");
        bool integer = true;
        if (at < _end && *at == '.') {
            integer = false;
            ++at;
            if (!digits()) Fail("a number ends with its point");
        }
        if (at < _end && (*at == 'e' || *at == 'E')) {
            integer = false;
            ++at;
            if (at < _end && (*at == '+' || *at == '-')) ++at;
            if (!digits()) Fail("a number ends with its exponent's sign");
        }
        const char* const start = std::exchange(_next, at);
        if (integer) {
            int64_t value;
            if (std::from_chars(start, at, value).ec == std::errc()) return value;
            uint64_t large;
            if (!negative && std::from_chars(start, at, large).ec == std::errc()) return large;
        }
        double value = 0;
        if (std::from_chars(start, at, value).ec == std::errc::result_out_of_range) {
            _next = start;
            Fail("the number is too large or too small");
        }
        return value;
    }

    std::string ParseText() {
        const char* part = ++_next;
        std::string text;
        for (;; ++_next) {
            if (_next == _end) Fail("a text has no end");
            const char c = *_next;
            if (c == '"') break;
            if (static_cast<unsigned char>(c) < 0x20) Fail("a text goes over the end of its line");
            if (c == '\\') {
                text.append(part, _next);
                ++_next;
                ParseEscape(text);
                part = _next + 1;
            }
        }
        text.append(part, _next++);
        return text;
    }
    // Leaves _next at the last character of the escape.
    void ParseEscape(std::string& text) {
        switch (_next < _end ? *_next : 0) {
            case '"':
                text += '"';
                break;
            case '\\':
                text += '\\';
                break;
            case '/':
                text += '/';
                break;
            case 'b':
                text += '\b';
                break;
            case 'f':
                text += '\f';
                break;
            case 'n':
                text += '\n';
                break;
            case 'r':
                text += '\r';
                break;
            case 't':
                text += '\t';
                break;
            case 'u': {
                uint32_t code = ParseUnit();
                if (code >= 0xD800 && code < 0xDC00 && std::string_view(_next + 1, _end).starts_with("\\u")) {
                    const char* const before = _next;
                    _next += 2;
                    const uint32_t low = ParseUnit();
                    if (low >= 0xDC00 && low < 0xE000)
                        code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
                    else
                        _next = before;
                }
                AppendCharacter(text, code >= 0xD800 && code < 0xE000 ? 0xFFFD : code);
                break;
            }
            default:
                Fail("unknown escape");
        }
    }
    // The four digits behind the u that _next is at; leaves it at the last of them.
    uint32_t ParseUnit() {
        uint32_t code = 0;
        const char* const first = _next + 1;
        if (_end - first < 4 || std::from_chars(first, first + 4, code, 16).ptr != first + 4)
            Fail("expected four hexadecimal digits");
        _next += 4;
        return code;
    }
    static void AppendCharacter(std::string& text, uint32_t code) {
        const auto tail = [&](int shift) { text += static_cast<char>(0x80 | ((code >> shift) & 0x3F)); };
        if (code < 0x80) {
            text += static_cast<char>(code);
        } else if (code < 0x800) {
            text += static_cast<char>(0xC0 | (code >> 6));
            tail(0);
        } else if (code < 0x10000) {
            text += static_cast<char>(0xE0 | (code >> 12));
            tail(6);
            tail(0);
        } else {
            text += static_cast<char>(0xF0 | (code >> 18));
            tail(12);
            tail(6);
            tail(0);
        }
    }

    const char* const _start;
    const char* _next;
    const char* const _end;
    const bool _authored;
    int _depth = 0;
};

}  // namespace

Json ParseJson(std::string_view text, JsonSource source) { return Parser(text, source).ParseDocument(); }

// ---- writing text

std::string ToText(const Json& json, JsonLayout layout) {
    JsonWriter writer(layout);
    writer.Value(json);
    return std::move(writer.GetText());
}

void JsonWriter::Value(const Json& value) {
    switch (value.GetKind()) {
        case Json::Kind::Null:
            return Null();
        case Json::Kind::Bool:
            return Bool(value.GetBool());
        case Json::Kind::Integer:
            return Integer(value.GetInteger());
        case Json::Kind::BigInteger:
            return Unsigned(value.GetUnsigned());
        case Json::Kind::Float:
            return Number(value.GetNumber());
        case Json::Kind::Text:
            return Text(value.GetText());
        case Json::Kind::List:
            BeginList();
            for (const Json& element : value.GetList()) Value(element);
            return EndList();
        case Json::Kind::Map:
            BeginMap();
            for (const auto& [name, member] : value.GetMap()) {
                Name(name);
                Value(member);
            }
            return EndMap();
    }
}

void JsonWriter::Separate() {
    if (std::exchange(_afterName, false)) return;
    if (!std::exchange(_first, false)) _text += ',';
    if (_indented && _depth > 0) NewLine();
}
void JsonWriter::NewLine() {
    _text += '\n';
    _text.append(2 * _depth, ' ');
}
void JsonWriter::Begin(char bracket) {
    Separate();
    _text += bracket;
    ++_depth;
    _first = true;
}
void JsonWriter::End(char bracket) {
    --_depth;
    if (_indented && !_first) NewLine();
    _text += bracket;
    _first = false;
}

void JsonWriter::Name(std::string_view name) {
    Separate();
    Quote(name);
    _text += _indented ? ": " : ":";
    _afterName = true;
}
void JsonWriter::Text(std::string_view value) {
    Separate();
    Quote(value);
}

void JsonWriter::Quote(std::string_view text) {
    _text += '"';
    size_t written = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto c = static_cast<unsigned char>(text[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        _text += text.substr(written, i - written);
        written = i + 1;
        _text += '\\';
        switch (c) {
            case '\b':
                _text += 'b';
                break;
            case '\f':
                _text += 'f';
                break;
            case '\n':
                _text += 'n';
                break;
            case '\r':
                _text += 'r';
                break;
            case '\t':
                _text += 't';
                break;
            case '"':
            case '\\':
                _text += static_cast<char>(c);
                break;
            default:
                _text += "u00";
                _text += "01"[c >> 4];
                _text += "0123456789abcdef"[c & 15];
        }
    }
    _text += text.substr(written);
    _text += '"';
}

template <class T>
void JsonWriter::Digits(T value) {
    char digits[32];
    Raw({digits, std::to_chars(digits, digits + sizeof digits, value).ptr});
}
void JsonWriter::Integer(int64_t value) { Digits(value); }
void JsonWriter::Unsigned(uint64_t value) { Digits(value); }

template <class T>
void JsonWriter::FloatingPoint(T value) {
    if (std::isnan(value)) return Text("NaN");
    if (std::isinf(value)) return Text(value > 0 ? "Infinity" : "-Infinity");
    const size_t start = _text.size();
    Digits(value);
    if (_text.find_first_of(".e", start) == _text.npos) _text += ".0";
}
void JsonWriter::Number(double value) { FloatingPoint(value); }
void JsonWriter::Number(float value) { FloatingPoint(value); }

}  // namespace engine
