#pragma once
// Writes the text of a JSON document piece by piece: what ToText(Json) and the serializer share.
#include <string>
#include <string_view>

#include "engine/base/json.h"

namespace engine {

class JsonWriter {
public:
    explicit JsonWriter(JsonLayout layout) : _indented(layout == JsonLayout::Indented) {}

    void BeginMap() { Begin('{'); }
    void EndMap() { End('}'); }
    void BeginList() { Begin('['); }
    void EndList() { End(']'); }
    void Name(std::string_view name);

    void Null() { Raw("null"); }
    void Bool(bool value) { Raw(value ? "true" : "false"); }
    void Integer(int64_t value);
    void Unsigned(uint64_t value);
    void Number(double value);
    void Number(float value);
    void Text(std::string_view value);
    void Value(const Json& value);

    std::string& GetText() { return _text; }

private:
    void Begin(char bracket);
    void End(char bracket);
    void Separate();
    void NewLine();
    void Raw(std::string_view text) {
        Separate();
        _text += text;
    }
    void Quote(std::string_view text);
    template <class T>
    void Digits(T value);
    template <class T>
    void FloatingPoint(T value);

    std::string _text;
    int _depth = 0;
    bool _indented;
    bool _first = true;  // nothing yet in the innermost list or map
    bool _afterName = false;
};

}  // namespace engine
