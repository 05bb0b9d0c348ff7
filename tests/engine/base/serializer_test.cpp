/*
 * Checks how described objects are written as JSON and read back, and which errors faulty text
 * gives. Shelf gathers the kinds of members to cover: enums, lists, maps with several kinds of
 * keys, shared objects of derived classes and members limited to some uses. MakeShelf fills one,
 * the writing test fixes its exact text, and the other tests read that text or short pieces of it.
 * Errors arrive as FormatError, whose message ErrorOf hands to the expectations. The last test
 * damages a valid save at random and accepts either an object or a FormatError.
 */
#include "engine/base/serializer.h"

#include <gmock/gmock.h>

#include <random>

#include "engine/base/date_time.h"
#include "engine/base/map.h"
#include "engine/base/numbers.h"
#include "engine/base/register.h"

namespace game {
namespace {

using namespace engine;
using testing::HasSubstr;

// The underlying type sets the range of a saved number: 256 is refused as outside 0 to 255.
enum class Wood : uint8_t { Oak, Pine, Birch };

// A key made of the id alone. Equality, the hash and ToKey all leave the name out, so a name
// doesn't survive being written as a key: {213690853, "a"} becomes "213690853".
struct PlankId {
    int id = 0;
    std::optional<std::string> name;
    static void Describe(Fields<PlankId>& fields) { fields("_id", &PlankId::id)("_name", &PlankId::name); }
    bool operator==(const PlankId& other) const { return id == other.id; }
    std::string ToKey() const { return std::to_string(id); }
    // Text that is no integer throws, while an integer too large for an int is clamped by
    // ToInteger: "abc" is an error, "3000000000" becomes INT32_MAX.
    void FromKey(std::string_view key) {
        const auto number = ParseInteger(key);
        if (!number) throw FormatError("Invalid key: '" + std::string(key) + "'.");
        id = ToInteger(static_cast<double>(*number));
    }
};

class Mark : public Object {
    REFLECTED(Mark, Object)
};

class Paint : public Mark {
    REFLECTED(Paint, Mark)
    static void Describe(Fields<Paint>& fields) {
        // One member under two names: both are written, but "Layers" is skipped on reading, so it
        // can't overwrite what "_layers" gave.
        fields("_layers", &Paint::layers)("Layers", &Paint::layers, Use::WriteOnly);
        // An older name that is still read but no longer written; optional, so that AfterRead can
        // tell whether the text had it.
        fields("_oldLayers", &Paint::_oldLayers, Use::ReadOnly);
    }
    // Runs once the members are read, so the old name wins wherever it stands in the text. The
    // check comes second and thus covers the old value too.
    void AfterRead() {
        if (_oldLayers) layers = *_oldLayers;
        if (layers < 0) throw FormatError("less than no paint");
    }

public:
    int layers = 1;

private:
    std::optional<int> _oldLayers;
};

class Shelf : public Object {
    REFLECTED(Shelf, Object)
    static void Describe(Fields<Shelf>& fields) {
        fields("wood", &Shelf::wood)("sizes", &Shelf::sizes)("place", &Shelf::place)("made", &Shelf::made);
        // MapAsPairs writes items as a list of Key and Value objects, although an int key could
        // also be a member name. Reading then expects a list as well.
        fields("marks", &Shelf::marks)("counts", &Shelf::counts)("items", &Shelf::items, Use::Everywhere, &MapAsPairs);
        fields("byMark", &Shelf::byMark)("byClass", &Shelf::byClass)("best", &Shelf::best);
        // Saves hold note but not price, and authored text holds price but not note.
        fields("note", &Shelf::note, Use::Saved)("price", &Shelf::price, Use::Authored);
    }

public:
    Wood wood = Wood::Oak;
    std::vector<float> sizes;
    glm::vec3 place{0, 0, 0};
    DateTime made;
    std::vector<std::shared_ptr<Mark>> marks;
    Map<PlankId, int64_t> counts;
    Map<int, std::string> items;
    Map<std::shared_ptr<Mark>, int> byMark;
    Map<const Type*, bool> byClass;
    std::shared_ptr<Paint> best;
    std::string note;
    int price = 5;
};

REGISTER(Mark)
REGISTER(Paint)
REGISTER(Shelf)

}  // namespace
}  // namespace game

// A specialisation of std::hash can't stand inside game, so the namespaces are closed and opened
// again around it.
template <>
struct std::hash<game::PlankId> {
    // Has to use the same member as operator==, since equal keys must have equal hashes.
    size_t operator()(const game::PlankId& id) const { return id.id; }
};

namespace game {
namespace {

// Gives the message of a FormatError, or "no error". An exception of another type isn't caught and
// fails the test.
std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const FormatError& error) {
        return error.what();
    }
    return "no error";
}

// Chosen for edge cases: a float that isn't exact in binary, a null and a derived class within a
// list, a key without a name, the smallest int64, quotes to escape. The price stays at its default
// of 5.
Shelf MakeShelf() {
    Shelf shelf;
    shelf.wood = Wood::Birch;
    shelf.sizes = {0.1f, 2};
    shelf.place = {1, 2, 0.5f};
    shelf.made = DateTime(2026, 3, 1, DateTime::Kind::Utc);
    shelf.marks = {Make<Mark>(), nullptr, Make<Paint>()};
    shelf.counts = {{{213690853, "a"}, 2}, {{-7, {}}, INT64_MIN}};
    shelf.items = {{7, "seven"}, {-3, "\"quoted\""}};
    shelf.byMark[Make<Paint>()] = 4;
    shelf.byClass = {{&Paint::type, true}};
    shelf.note = "kept";
    return shelf;
}

TEST(Serializer, WritesTheFormsOfSaves) {
    const Shelf shelf = MakeShelf();
    // Members come in the order of Describe and map entries in the order they were put in, so
    // 213690853 stands before -7. Maps whose keys are objects become lists of pairs. The price is
    // missing, as it isn't for saves.
    EXPECT_EQ(ToJson(shelf),
              R"({"$type":"Shelf","wood":2,"sizes":{"$type":"List","$values":[0.1,2.0]},"place":[1.0,2.0,0.5],)"
              R"("made":"2026-03-01T00:00:00.0000000Z",)"
              R"("marks":{"$type":"List","$values":[{"$type":"Mark"},null,{"$type":"Paint","_layers":1,"Layers":1}]},)"
              R"("counts":{"$type":"Map","213690853":2,"-7":-9223372036854775808},)"
              R"("items":{"$type":"List","$values":[{"Key":7,"Value":"seven"},{"Key":-3,"Value":"\"quoted\""}]},)"
              R"("byMark":{"$type":"List","$values":[{"Key":{"$type":"Paint","_layers":1,"Layers":1},"Value":4}]},)"
              R"("byClass":{"$type":"Map","Paint":true},"best":null,"note":"kept"})");
    // The list is declared to hold Mark, so a plain Mark needs no tag, and only the Paint has to
    // name its class.
    EXPECT_THAT(ToJson(shelf, {.tags = TypeTags::WhereNeeded}),
                HasSubstr(R"("marks":[{},null,{"$type":"Paint","_layers":1,"Layers":1}])"));
    EXPECT_THAT(ToJson(shelf, {.tags = TypeTags::None}), testing::Not(HasSubstr("$")));
}

TEST(Serializer, ReadsEveryFormItWrites) {
    const Shelf shelf = MakeShelf();
    for (const JsonLayout layout : {JsonLayout::Compact, JsonLayout::Indented})
        for (const TypeTags tags : {TypeTags::Everywhere, TypeTags::WhereNeeded}) {
            const auto read = FromJson<std::shared_ptr<Shelf>>(ToJson(shelf, {tags, layout}));
            // Shelf has no comparison, so the fully tagged texts are compared, whichever form was
            // read.
            EXPECT_EQ(ToJson(*read), ToJson(shelf));
            EXPECT_EQ(read->made.GetKind(), DateTime::Kind::Utc);
        }
}

TEST(Serializer, FillsWhatIsThere) {
    Shelf shelf = MakeShelf();
    shelf.best = Make<Paint>();
    shelf.best->layers = 9;
    // Kept to show that reading fills the object already there instead of making another.
    const Paint* best = shelf.best.get();
    // Unknown members are skipped, and so is price in this kind of text. A list is replaced, not
    // added to, and null empties a string. Members that aren't named, such as wood, keep their
    // values.
    ReadJson(R"({"unknown": {"a": [1]}, "price": 8, "sizes": [3], "best": {"x": 1}, "note": null})", shelf);
    EXPECT_EQ(shelf.sizes, std::vector{3.0f});
    EXPECT_EQ(shelf.best.get(), best);
    EXPECT_EQ(best->layers, 9);
    EXPECT_EQ(shelf.price, 5);
    EXPECT_EQ(shelf.note, "");
    EXPECT_EQ(shelf.wood, Wood::Birch);

    // "_layers" stores 2, "Layers" is skipped, and AfterRead then puts the 4 of "_oldLayers" in
    // its place.
    ReadJson(R"({"best": {"_layers": 2, "_oldLayers": 4, "Layers": 5}})", shelf);
    EXPECT_EQ(best->layers, 4);
}

TEST(Serializer, SaysWhatIsWrongAndWhere) {
    // Each error is only a part of the message. The first case shows the position too: column 17
    // is where the name "$type" begins in the second object of the list.
    const struct {
        std::string text, error;
    } cases[] = {
        {R"({"marks": [{}, {"$type": "Shelf"}]})",
         "line 1, column 17, at marks[1].$type of Shelf: expected one of the classes Mark, Paint"},
        {R"({"marks": [{"$type": "Plnk"}]})", "at marks[0].$type of Shelf: there is no class Plnk"},
        {R"({"marks": [{"$type": "Paint", "_layers": "2"}]})",
         "at marks[0]._layers of Paint: expected a number, not \"2\""},
        {R"({"best": {"_layers": -1}})", "less than no paint"},
        {R"({"wood": 256})", "at wood of Shelf: expected an integer from 0 to 255"},
        {R"({"wood": "Elm"})", "expected one of Oak, Pine, Birch"},
        {R"({"place": [1, 2]})", "expected 3 numbers"},
        {R"({"place": [1, 2, 3, 4]})", "expected 3 numbers"},
        {R"({"made": "yesterday"})", "at made of Shelf"},
        {R"({"counts": {"12": 1, "abc": 2}})", "at counts.abc of Shelf: Invalid key: 'abc'."},
        {R"({"items": {"99999999999": ""}})", "expected a list"},
        {R"({"items": [{"Key": 1, "Value": ""}, {"Key": 1, "Value": ""}]})", "this key is here twice"},
        {R"({"items": null})", "expected a list, not null"},
        {R"({"sizes": 1})", "at sizes of Shelf: expected a list, not 1"},
        {R"({"$type": "Mark"})", "expected the class Shelf"},
        {"[]", "expected an object"},
    };
    for (const auto& [text, error] : cases)
        EXPECT_THAT(ErrorOf([&] { FromJson<Shelf>(text); }), HasSubstr(error)) << text;
    // A plain int key out of range is an error, not clamped as in PlankId::FromKey.
    EXPECT_THAT(ErrorOf([&] { FromJson<Map<int, int>>(R"({"99999999999": 1})"); }), HasSubstr("expected an integer"));
}

TEST(Serializer, IsStrictWithAuthoredText) {
    // Authored text may have comments, names enum values and gives the class as "type" instead of
    // "$type".
    const auto read = [](std::string_view text) {
        Shelf shelf;
        ObjectReader reader(text, JsonSource::Authored);
        reader.ReadInto(shelf);
        return shelf;
    };
    const Shelf shelf =
        read(R"({"wood": "Pine", /* in coins */ "price": 8, "marks": [{"type": "Paint", "_layers": 3}]})");
    EXPECT_EQ(shelf.wood, Wood::Pine);
    EXPECT_EQ(shelf.price, 8);
    // The cast holds only because "type" made this mark a Paint; the list itself promises no more
    // than a Mark.
    EXPECT_EQ(static_cast<Paint&>(*shelf.marks[0]).layers, 3);
    EXPECT_THAT(ErrorOf([&] { read(R"({"prise": 8})"); }), HasSubstr("there are: wood, sizes"));
    EXPECT_THAT(ErrorOf([&] { read(R"({"note": "x"})"); }), HasSubstr("at note of Shelf: there is no such member"));
}

// A saved form that people edit: what the class has is skipped where it isn't read, what it lacks is an error.
TEST(Serializer, FindsMistakesInCheckedText) {
    const auto read = [](std::string_view text) {
        Paint paint;
        ObjectReader(text, JsonSource::Checked).ReadInto(paint);
        return paint.layers;
    };
    EXPECT_EQ(read(R"({"_layers": 3, "Layers": 7})"), 3);
    EXPECT_THAT(ErrorOf([&] { read(R"({"_leyers": 3})"); }), HasSubstr("there is no such member; there are: _layers"));
}

TEST(Serializer, EnumsAreKeysByNumberAndByName) {
    // "2" is read as the number of Birch, and "Pine" by its name.
    EXPECT_EQ((FromJson<Map<Wood, int>>(R"({"Pine": 3, "2": 4})")),
              (Map<Wood, int>{{Wood::Pine, 3}, {Wood::Birch, 4}}));
    EXPECT_THAT(ErrorOf([] { FromJson<Map<Wood, int>>(R"({"Elm": 3})"); }),
                HasSubstr("expected an integer, not \"Elm\""));
}

// Whatever a broken or forged save holds, reading it ends with an object or an error.
TEST(Serializer, SurvivesBrokenText) {
    // A fixed seed, so that a failing round comes back on the next run.
    std::mt19937 random(7);
    const std::string original = ToJson(MakeShelf());
    const std::string parts[] = {"{",
                                 "}",
                                 "[",
                                 "]",
                                 "null",
                                 "-1",
                                 "1e400",
                                 "\"\\ud800\"",
                                 "\"$type\":\"Paint\",",
                                 "\"$type\":\"Shelf\",",
                                 "\"$values\"",
                                 "99999999999999999999",
                                 "\"NaN\"",
                                 ","};
    int read = 0;
    for (int round = 0; round < 4000; ++round) {
        std::string text = original;
        // Makes one to four changes. Each erases at most 11 characters, far fewer in all than the
        // save has, so the text never gets empty and the remainder below never divides by zero.
        for (int change = random() % 4; change >= 0; --change) {
            const size_t place = random() % text.size();
            switch (random() % 4) {
                case 0:
                    text[place] = static_cast<char>(random());
                    break;
                case 1:
                    text.erase(place, random() % 12);
                    break;
                case 2:
                    text.insert(place, parts[random() % std::size(parts)]);
                    break;
                default:
                    text.insert(place, text.substr(random() % text.size(), random() % 60));
            }
        }
        // Other exceptions aren't caught here and end the test as a failure.
        try {
            FromJson<std::shared_ptr<Shelf>>(text);
            ++read;
        } catch (const FormatError&) {
        }
    }
    // If no damaged text could be read, the rounds would have tried nothing but the error paths.
    EXPECT_GT(read, 0);
}

}  // namespace
}  // namespace game
