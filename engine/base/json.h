#pragma once
// A JSON value, for documents that no class describes. Objects with described fields are read and written by
// serializer.h.
//
//     Json plank = Json::Map{{"name", "Plank"}, {"size", Json::List{2, 0.2}}};
//     plank["layer"] = 6;
//     for (const Json& side : plank["size"].GetList()) volume *= side.GetNumber();
//     std::string text = ToText(plank);
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/map.h"

namespace engine {

// Text or data from outside that isn't what it should be: a broken file, a value of the wrong kind, an unknown class.
class FormatError : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

// The text is no JSON at all, so that nothing behind the error can be read.
class SyntaxError : public FormatError {
public:
    using FormatError::FormatError;
};

class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Integer, BigInteger, Float, Text, List, Map };
    using List = std::vector<Json>;
    using Map = engine::Map<std::string, Json>;  // in the order of the document

    Json() = default;
    Json(std::nullptr_t) {}
    template <std::same_as<bool> B>
    Json(B value) : _kind(Kind::Bool), _value{.boolean = value} {}
    template <std::integral I>
        requires(!std::same_as<I, bool>)
    Json(I value) : _kind(Kind::Integer), _value{.integer = static_cast<int64_t>(value)} {
        if (std::is_unsigned_v<I> && _value.integer < 0) _kind = Kind::BigInteger;
    }
    Json(double value) : _kind(Kind::Float), _value{.number = value} {}
    Json(float value);  // 0.1f stays 0.1
    Json(std::string value);
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    Json(List value);
    Json(Map value);
    Json(const Json& other);
    Json(Json&& other) noexcept : _kind(other._kind), _value(other._value) { other._kind = Kind::Null; }
    Json& operator=(Json other) noexcept {
        std::swap(_kind, other._kind);
        std::swap(_value, other._value);
        return *this;
    }
    ~Json() {
        if (_kind >= Kind::Text) Free();
    }

    Kind GetKind() const { return _kind; }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsMap() const { return GetKind() == Kind::Map; }
    bool IsNumber() const { return GetKind() >= Kind::Integer && GetKind() <= Kind::Float; }

    // Each throws a FormatError when the value is of another kind.
    bool GetBool() const;
    int64_t GetInteger() const;  // also of a float without a fraction; throws when it is too large
    uint64_t GetUnsigned() const;
    double GetNumber() const;
    const std::string& GetText() const;
    const List& GetList() const;
    const Map& GetMap() const;
    List& GetList() { return const_cast<List&>(std::as_const(*this).GetList()); }
    Map& GetMap() { return const_cast<Map&>(std::as_const(*this).GetMap()); }

    // A member of a map: null when it isn't there. Writing adds it, and makes a map of null.
    const Json& operator[](std::string_view name) const;
    Json& operator[](std::string_view name);
    // Returns none when it isn't there or this is no map.
    const Json* Find(std::string_view name) const;
    // Makes a list of null.
    void Add(Json element);

    bool operator==(const Json& other) const;

private:
    void Free();

    // This union is written by hand: nearly every file includes this one, and a std::variant takes long to compile.
    union Value {
        bool boolean;
        int64_t integer;  // also holds the bits of a BigInteger
        double number;
        std::string* text;
        List* list;
        Map* map;
    };
    Kind _kind = Kind::Null;
    Value _value{};
};

enum class JsonSource : uint8_t {
    Data,      // of two members with one name the last counts
    Checked,   // the same in a file that people edit: a member that no class has is an error
    Authored,  // comments are allowed, two members with one name aren't
};

// Throws a FormatError that names line and column. Depth and size are limited.
Json ParseJson(std::string_view text, JsonSource source = JsonSource::Data);

enum class JsonLayout : uint8_t { Compact, Indented };

// Numbers are written in their shortest form that reads back equal, floats always with a point or an exponent. What
// isn't finite becomes a text ("NaN", "Infinity", "-Infinity") that GetNumber understands.
std::string ToText(const Json& json, JsonLayout layout = JsonLayout::Compact);

}  // namespace engine
