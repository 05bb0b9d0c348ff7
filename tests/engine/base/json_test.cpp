#include "engine/base/json.h"

#include <gmock/gmock.h>

#include <clocale>
#include <cmath>

namespace engine {
namespace {

using testing::HasSubstr;

std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const FormatError& error) {
        return error.what();
    }
    return "no error";
}

TEST(Json, ReadsBackWhatItWrites) {
    const Json json = Json::Map{
        {"zebra", Json::List{1, -2, UINT64_MAX, INT64_MIN, 0.1, 1.0, 5e-324, 1.7976931348623157e308, true, nullptr}},
        {"text", "a\"b\\c\n\x01 \xC3\xA4 \xF0\x9F\x98\x80"},
        {"", Json::Map{}},
        {"apple", Json::List{}}};
    const std::string text = ToText(json);
    EXPECT_EQ(text,
              R"({"zebra":[1,-2,18446744073709551615,-9223372036854775808,0.1,1.0,5e-324,1.7976931348623157e+308,)"
              "true,null],\"text\":\"a\\\"b\\\\c\\n\\u0001 \xC3\xA4 \xF0\x9F\x98\x80\",\"\":{},\"apple\":[]}");
    EXPECT_EQ(ParseJson(text), json);
    EXPECT_EQ(ParseJson(ToText(json, JsonLayout::Indented)), json);
    EXPECT_EQ(ToText(Json::Map{{"a", Json::List{1, Json::List{}}}, {"b", 2}}, JsonLayout::Indented),
              "{\n  \"a\": [\n    1,\n    []\n  ],\n  \"b\": 2\n}");
}

TEST(Json, KeepsNumbersWhateverTheyAre) {
    for (const double number : {HUGE_VAL, -HUGE_VAL}) EXPECT_EQ(ParseJson(ToText(Json(number))).GetNumber(), number);
    EXPECT_TRUE(std::isnan(ParseJson(ToText(Json(std::nan("")))).GetNumber()));
    EXPECT_TRUE(std::signbit(ParseJson(ToText(Json(-0.0))).GetNumber()));
    EXPECT_EQ(ParseJson("6.0").GetInteger(), 6);
    EXPECT_EQ(ParseJson("12").GetNumber(), 12.0);
}

TEST(Json, UnderstandsWhatOthersWrite) {
    EXPECT_EQ(ParseJson("\xEF\xBB\xBF [\"\\ud83d\\ude00\\u00e4\\/\", \"\\ud83d!\"] ").GetList()[0].GetText(),
              "\xF0\x9F\x98\x80\xC3\xA4/");
    EXPECT_EQ(ParseJson(R"({"a": 1, "b": 2, "a": 3})"), (Json(Json::Map{{"a", 3}, {"b", 2}})));
    EXPECT_EQ(ParseJson("// one\n{ /* two */ \"a\": 1 // three\n} // four", JsonSource::Authored)["a"], 1);
}

TEST(Json, NamesThePlaceOfAnError) {
    const struct {
        std::string text, error;
    } cases[] = {
        {"", "line 1, column 1: expected a value"},
        {"{\n  \"a\": tru\n}", "line 2, column 8: expected a value"},
        {"{\"a\" 1}", "column 6: expected a colon"},
        {"[1, 2", "column 6: expected a comma or ]"},
        {"[1] 2", "column 5: expected the end"},
        {"\"abc", "column 5: a text has no end"},
        {"\"a\nb\"", "over the end of its line"},
        {"\"\\u12\"", "four hexadecimal digits"},
        {"\"\\u12", "four hexadecimal digits"},
        {"\"\\", "unknown escape"},
        {"-", "expected a value"},
        {"1.", "ends with its point"},
        {"01", "starts with 0"},
        {"1e999", "too large"},
        {"// comment", "expected a value"},
        {std::string(100000, '['), "column 257: nested too deeply"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ErrorOf([&] { ParseJson(text); }), HasSubstr(error)) << text.substr(0, 50);
    EXPECT_THAT(ErrorOf([] { ParseJson("{\"a\": 1,\n \"a\": 2}", JsonSource::Authored); }),
                HasSubstr("line 2, column 2: \"a\" is here twice"));
    EXPECT_THAT(ErrorOf([] { ParseJson("/* a", JsonSource::Authored); }), HasSubstr("no end"));
    EXPECT_THAT(ErrorOf([] { Json("12").GetInteger(); }), HasSubstr("expected an integer, not \"12\""));
    EXPECT_THAT(ErrorOf([] { Json(1e30).GetInteger(); }), HasSubstr("expected an integer"));
}

}  // namespace
}  // namespace engine
