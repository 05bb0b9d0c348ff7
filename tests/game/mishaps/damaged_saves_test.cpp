// The saves of a player who is well into the game meet a failing phone, or somebody with a text editor.
#include <gmock/gmock.h>

#include <fstream>

#include "engine/base/clock.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "tests/game/mishaps/veteran_test.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Records = Map<std::string, std::string>;  // the texts by the names of their files

struct SavesTest : VeteranTest {
    // The game may tell of what it can't use, but nothing may fail.
    void AllowDamage() {
        AllowError("can't be read; it is kept as");
        AllowError("[Wall] save read failed");
        AllowError("No more candidates to drop");  // Cases bring no card whose damaged level is its last.
    }
    Records ReadRecords() const {
        Records records;
        for (const fs::path& file : ListFiles(folder.path))
            if (file.extension() == ".database") records[file.string()] = ReadFile(folder.path / file);
        return records;
    }
    std::vector<std::string> ListSetAside() const {
        std::vector<std::string> names;
        for (const fs::path& file : ListFiles(folder.path))
            if (file.extension().string().starts_with(".unreadable")) names.push_back(file.stem().string());
        return names;
    }
    // Each start happens at the same moment of the calendar.
    void StartWith(const Records& records) {
        for (const fs::path& file : ListFiles(folder.path)) fs::remove(folder.path / file);
        for (const auto& [name, text] : records) std::ofstream(folder.path / name) << text;
        application->clock->SetUtcNow(savedAt);
        log.clear();
        KillAndRestart();
    }

    const Records saved = ReadRecords();
    const DateTime savedAt = application->clock->GetUtcNow();
};

// ---- Damage.

using Edit = std::function<void(const std::string& name, Json& value)>;

// Calls `edit` for each value, the inner ones first. A value in a list has the name of the list.
void Visit(Json& value, const std::string& name, const Edit& edit) {
    if (value.IsMap())
        for (auto& [key, member] : value.GetMap()) Visit(member, key, edit);
    else if (value.IsList())
        for (Json& element : value.GetList()) Visit(element, name, edit);
    edit(name, value);
}

std::string Edited(const std::string& text, const Edit& edit) {
    Json record = ParseJson(text);
    Visit(record, "", edit);
    return record == ParseJson(text) ? text : ToText(record);
}

bool IsDate(const Json& value) { return value.IsText() && DateTime::Parse(value.GetText()); }

struct Damage {
    const char* name;
    std::function<std::string(const std::string& text)> apply;
    bool mayEarnRewards = false;  // A task whose numbers have changed may be done, and pays into other records.
};

// The ids stay, because the game would otherwise never look at the numbers beside them.
Damage Numbers(const char* name, int64_t number) {
    return {name,
            [=](const std::string& text) {
                return Edited(text, [=](const std::string& field, Json& value) {
                    if (value.IsNumber() && field != "_id" && !field.ends_with("Id")) value = number;
                });
            },
            true};
}

Damage Dates(const char* name, const char* date, int64_t ticks) {
    return {name, [=](const std::string& text) {
                return Edited(text, [=](const std::string& field, Json& value) {
                    if (IsDate(value)) value = date;
                    if (field.ends_with("Ticks")) value = ticks;
                });
            }};
}

Damage Classes(const char* name, const char* type) {
    return {name, [=](const std::string& text) {
                return Edited(text, [=](const std::string& field, Json& value) {
                    if (field == "$type" && value.GetText() != "Map" && value.GetText() != "List") value = type;
                });
            }};
}

// A few values of the record, whatever they are, become absurd ones of their kind.
std::string Scramble(const std::string& text, RandomStream& random) {
    static const Json::List numbers{0, -1, 7, 1000, 1'000'000, INT32_MAX, INT32_MIN};
    static const Json::List dates{"0001-01-01T00:00:00Z", "1970-01-01T00:00:00Z", "9999-12-31T23:59:59Z"};
    const float share = random.Range(0.02f, 0.3f);
    return Edited(text, [&](const std::string& field, Json& value) {
        if (field == "$type" || field == "$values" || random.Value() > share) return;
        if (value.IsNumber())
            value = random.Pick(numbers);
        else if (IsDate(value))
            value = random.Pick(dates);
        else if (value.GetKind() == Json::Kind::Bool)
            value = !value.GetBool();
        else if (value.IsMap() && random.Value() < 0.2f)
            value = nullptr;
    });
}

const Damage Damages[] = {
    {"CutOff", [](const std::string& text) { return text.substr(0, text.size() / 2); }},
    {"Emptied", [](const std::string&) { return ""; }},
    Numbers("HighestNumbers", INT32_MAX),
    Numbers("LowestNumbers", INT32_MIN),
    Dates("FirstDates", "0001-01-01T00:00:00Z", INT64_MIN),
    Dates("LastDates", "9999-12-31T23:59:59Z", INT64_MAX),
    Classes("UnknownClasses", "NoSuchClass"),
    Classes("WrongClasses", "VoidCondition"),
};

struct DamagedSavesTest : SavesTest, testing::WithParamInterface<Damage> {
    DamagedSavesTest() { AllowDamage(); }

    // Starts the game once for each record that the damage changes, with only that record damaged.
    void ForEachRecord(const std::function<void(const std::string& name)>& check) {
        for (const auto& [name, text] : saved) {
            Records records = saved;
            records[name] = GetParam().apply(text);
            if (records[name] == text) continue;
            SCOPED_TRACE(name);
            EXPECT_NO_THROW(StartWith(records); check(name));
        }
    }
};

TEST_P(DamagedSavesTest, OneRecordCostsNoOtherAndAllTogetherLeaveAGame) {
    const auto quit = [this] {
        application->OnQuit.Raise();
        return ReadRecords();
    };
    StartWith(saved);
    const Records undamaged = quit();
    ForEachRecord([&](const std::string& damaged) {
        const Records records = quit();
        for (const std::string& name : ListSetAside()) {
            EXPECT_EQ(name, damaged);
            EXPECT_THAT(log, testing::HasSubstr(name + " can't be read; it is kept as"));
        }
        for (const auto& [name, text] : undamaged) {
            if (name == damaged) continue;
            ASSERT_TRUE(records.Contains(name)) << name;
            EXPECT_TRUE(GetParam().mayEarnRewards || *records.Find(name) == text) << name << " has changed.";
        }
    });

    Records records = saved;
    for (auto& [name, text] : records) text = GetParam().apply(text);
    StartWith(records);
    PlayDuel();
}

// This runs with `./test long/damaged_saves`.
TEST_P(DamagedSavesTest, DISABLED_ADuelCanBePlayedWhicheverRecordIsHit) {
    ForEachRecord([&](const std::string&) {
        VisitScreens();
        PlayDuel();
    });
}

INSTANTIATE_TEST_SUITE_P(Saves, DamagedSavesTest, testing::ValuesIn(Damages),
                         [](const auto& test) { return test.param.name; });

TEST_F(SavesTest, RecordsThatHoldNullLeaveAGame) {
    AllowDamage();
    Records records = saved;
    for (auto& [name, text] : records) text = "null";
    StartWith(records);
    PlayDuel();
}

// The parameter is a seed.
struct ScrambledSavesTest : SavesTest, testing::WithParamInterface<int> {};

TEST_P(ScrambledSavesTest, TheGameStartsAndADuelCanBePlayed) {
    AllowDamage();
    AllowError("Task with id");  // A chest whose id has changed is missing until the next day.
    AllowError("Unclaimed task reward was not received");  // It may ask for a million cases.
    RandomStream random(GetParam());
    Records records = saved;
    for (auto& [name, text] : records)
        if (random.Value() < 0.5f) text = Scramble(text, random);
    StartWith(records);
    VisitScreens();
    PlayDuel(GetParam() % 2 == 0);
}
INSTANTIATE_TEST_SUITE_P(Short, ScrambledSavesTest, testing::Range(1, 3));
INSTANTIATE_TEST_SUITE_P(DISABLED_Long, ScrambledSavesTest, testing::Range(100, 300),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace game
