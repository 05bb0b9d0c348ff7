#include "engine/base/base64.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Base64, WritesAndReadsAnyBytes) {
    const std::pair<std::string, const char*> cases[] = {
        {"", ""},        {"f", "Zg=="},          {"fo", "Zm8="},
        {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {std::string("\x00\xff\xfe\x80", 4), "AP/+gA=="},
    };
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes) << text;
    }
    for (const char* text : {"Zg", "Z===", "Zm9v!AAA", "Zm 9v", "=Zg="})
        EXPECT_EQ(FromBase64(text), std::nullopt) << text;
}

}  // namespace engine
