#include "engine/base/json.h"

#include <charconv>
#include <cmath>

#include "engine/base/json_reader.h"
#include "engine/base/json_writer.h"
#include "engine/base/numbers.h"

namespace engine {

namespace {

[[noreturn]] void FailKind(const char* expected, const Json& json) {
    std::string text = ToText(json);
    if (text.size() > 60) text = text.substr(0, 60) + "...";
    throw FormatError(std::string("expected ") + expected + ", not " + text);
}

}  // namespace

Json::Json(float value) : Json(static_cast<double>(value)) {
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    if (const auto shortest = ParseNumber({digits, end})) _value.number = *shortest;
}
Json::Json(std::string value) : _kind(Kind::Text), _value{.text = new std::string(std::move(value))} {}
Json::Json(List value) : _kind(Kind::List), _value{.list = new List(std::move(value))} {}
Json::Json(Map value) : _kind(Kind::Map), _value{.map = new Map(std::move(value))} {}

Json::Json(const Json& other) : _kind(other._kind), _value(other._value) {
    if (IsText()) _value.text = new std::string(*other._value.text);
    if (IsList()) _value.list = new List(*other._value.list);
    if (IsMap()) _value.map = new Map(*other._value.map);
}
void Json::Free() {
    if (IsText()) delete _value.text;
    if (IsList()) delete _value.list;
    if (IsMap()) delete _value.map;
}

bool Json::operator==(const Json& other) const {
    if (_kind != other._kind) return false;
    switch (_kind) {
        case Kind::Null:
            return true;
        case Kind::Bool:
            return _value.boolean == other._value.boolean;
        case Kind::Integer:
        case Kind::BigInteger:
            return _value.integer == other._value.integer;
        case Kind::Float:
            return _value.number == other._value.number;
        case Kind::Text:
            return *_value.text == *other._value.text;
        case Kind::List:
            return *_value.list == *other._value.list;
        case Kind::Map:
            return *_value.map == *other._value.map;
    }
}

bool Json::GetBool() const {
    if (_kind == Kind::Bool) return _value.boolean;
    FailKind("true or false", *this);
}

int64_t Json::GetInteger() const {
    if (_kind == Kind::Integer) return _value.integer;
    if (_kind == Kind::Float && std::trunc(_value.number) == _value.number && std::abs(_value.number) < 0x1p63)
        return static_cast<int64_t>(_value.number);
    FailKind("an integer", *this);
}

uint64_t Json::GetUnsigned() const {
    if (_kind == Kind::BigInteger) return static_cast<uint64_t>(_value.integer);
    if (const int64_t value = GetInteger(); value >= 0) return static_cast<uint64_t>(value);
    FailKind("an integer that isn't negative", *this);
}

double Json::GetNumber() const {
    if (_kind == Kind::Integer) return static_cast<double>(_value.integer);
    if (_kind == Kind::BigInteger) return static_cast<double>(GetUnsigned());
    if (_kind == Kind::Float) return _value.number;
    if (IsText()) {
        if (*_value.text == "NaN") return std::numeric_limits<double>::quiet_NaN();
        if (*_value.text == "Infinity") return std::numeric_limits<double>::infinity();
        if (*_value.text == "-Infinity") return -std::numeric_limits<double>::infinity();
    }
    FailKind("a number", *this);
}

const std::string& Json::GetText() const {
    if (IsText()) return *_value.text;
    FailKind("a text", *this);
}

const Json::List& Json::GetList() const {
    if (IsList()) return *_value.list;
    FailKind("a list", *this);
}

const Json::Map& Json::GetMap() const {
    if (IsMap()) return *_value.map;
    FailKind("an object", *this);
}

const Json& Json::operator[](std::string_view name) const {
    static const Json null;
    if (IsNull()) return null;
    const Json* found = GetMap().Find(name);
    return found ? *found : null;
}

Json& Json::operator[](std::string_view name) {
    if (IsNull()) *this = Map();
    return GetMap()[name];
}

const Json* Json::Find(std::string_view name) const { return IsMap() ? _value.map->Find(name) : nullptr; }

void Json::Add(Json element) {
    if (IsNull()) *this = List();
    GetList().push_back(std::move(element));
}

Json ParseJson(std::string_view text, JsonSource source) {
    JsonReader reader(text, source);
    Json document = reader.ReadValue();
    reader.ExpectEnd();
    return document;
}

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
