/*
 * Checks how names become 32-bit ids and how those ids travel through JSON. A UID is written with
 * its id and name but can also be read from a bare name, while a UIDRef serves as a map key in
 * decimal text. Input that yields no id has to end in a FormatError.
 */
#include "game/core/ids/uid.h"

#include <gtest/gtest.h>

#include "engine/base/serializer.h"
#include "game/core/ids/constants.h"

namespace game {

TEST(UID, IsTheHashOfAName) {
    const std::pair<std::string_view, uint32_t> cases[] = {
        {"", 0x811C9DC5}, {"a", 0xE40C292C}, {"Base", 0xA4BC2BF8}, {"base", 0x3DDC94D8}, {"Ж", 0x79C348DB}};
    // Hashes above 0x7FFFFFFF, such as 0xE40C292C, turn negative in the cast, because ids are
    // compared as signed numbers.
    for (const auto& [name, id] : cases) EXPECT_EQ(UID::FromString(name).Id(), static_cast<int32_t>(id)) << name;
    EXPECT_EQ(Constants::BaseInventoryId, UID::FromString("Base"));
    EXPECT_EQ(Constants::CupsMultiplierGemsTokenId, static_cast<int32_t>(0x978B0CC9));
}

TEST(UID, IsWrittenWithItsNameAndReadFromANameAlone) {
    const auto read = [](const Json& json) {
        UID uid;
        uid.FromJson(json);
        return uid;
    };
    EXPECT_EQ(ToText(UID::FromId(7, "Oak").ToJson()), R"({"_id":7,"_name":"Oak"})");
    EXPECT_EQ(read(UID::FromId(7, "Oak").ToJson()).ToText(), "Oak (7)");
    EXPECT_EQ(read(UID().ToJson()).ToText(), " (0)");
    EXPECT_EQ(read("Sniper Rifle"), UID::FromString("Sniper Rifle"));
    EXPECT_EQ(read("SoftCurrencyId").Id(), Constants::SoftCurrencyId);
    EXPECT_THROW(read(Json::Map{{"_id", "seven"}}), FormatError);
    // Five billion does not fit in 32 bits and must be refused, not cut down.
    EXPECT_THROW(read(Json::Map{{"_id", 5'000'000'000}}), FormatError);
}

TEST(UIDRef, KeysAMapByItsDecimalId) {
    using Counts = Map<UIDRef<void>, int>;
    const Counts counts = {{213690853, 2}, {-635773302, 1}};
    const std::string text = ToJson(counts, {TypeTags::None});
    EXPECT_EQ(text, R"({"213690853":2,"-635773302":1})");
    EXPECT_EQ(FromJson<Counts>(text), counts);
    // Spaces and a plus sign are accepted, so "+5" and "5" are one key, and the later value, 2,
    // stays.
    EXPECT_EQ(FromJson<Counts>(R"({" -7 ": 1, "+5": 1, "5": 2})"), (Counts{{-7, 1}, {5, 2}}));
    EXPECT_EQ(FromJson<Counts>(R"([{"Key": "Oak", "Value": 3}])"), (Counts{{UID::FromString("Oak"), 3}}));
    try {
        FromJson<Counts>(R"({"12": 1, "abc": 2})");
        ADD_FAILURE();
    } catch (const FormatError& error) {
        EXPECT_NE(std::string(error.what()).find("Invalid UIDRef key: 'abc'."), std::string::npos);
    }
}

}  // namespace game
