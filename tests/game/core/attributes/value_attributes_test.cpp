/*
 * Checks when value attributes announce a change and what they take over from another attribute.
 * The rules differ by kind, so Watched counts the announcements of whichever attribute it wraps.
 * SetInstance takes the value of another attribute, and UpdateInstance adds it. The later tests
 * cover ids, sets of attributes by level, and a change made from inside an announcement.
 */
#include "game/core/attributes/value_attributes.h"

#include <gtest/gtest.h>

#include "engine/application.h"
#include "engine/base/register.h"
#include "game/core/attributes/attributes_set.h"
#include "game/core/attributes/common_attributes.h"
#include "game/core/ids/uid_attribute.h"

namespace game {

// How often an attribute told of a change.
template <class TAttribute>
struct Watched : TAttribute {
    using TAttribute::TAttribute;
    int changes = 0;
    // Declared after changes, so the subscription ends before the counter goes away. The callback
    // holds this, so the object must not move.
    Subscription subscription = this->OnChanged.Subscribe([this](const Attribute&) { ++changes; });
};

TEST(ValueAttributes, TellWhatTheirKindTells) {
    Watched<BoolAttribute> flag;
    // For a bool, SetValue announces even an equal value, while SetInstance with an equal copy
    // below stays silent.
    flag.SetValue(true);
    flag.SetValue(true);
    EXPECT_EQ(flag.changes, 2);
    flag.SetInstance(*flag.CopyInstance());
    EXPECT_EQ(flag.changes, 2);

    Watched<ColorAttribute> color;
    ColorAttribute other;
    // A difference of one millionth in a channel counts as the same color, so SetInstance tells
    // nothing.
    other.SetValue(color.Value() - Color{1e-6f, 0, 0, 0});
    color.SetInstance(other);
    EXPECT_EQ(color.changes, 0);
    other.SetValue(Color::Black);
    color.SetInstance(other);
    EXPECT_EQ(color.Value(), Color::Black);

    Watched<Vector3Attribute> vector;
    Vector3Attribute step;
    step.SetValue({10, 20, 30});
    // The step is added twice, giving 20, 40, 60. The flag is of another kind, so the third call
    // neither adds nor tells.
    vector.UpdateInstance(step);
    vector.UpdateInstance(step);
    vector.UpdateInstance(flag);
    EXPECT_EQ(vector.Value(), vec3(20, 40, 60));
    EXPECT_EQ(vector.changes, 2);

    Watched<NamesAttribute> names;
    names.SetValue({"Anna", "Boris"});
    names.SetValue({"Clara", "Dmitri"});  // as many: ignored
    EXPECT_EQ(names.Value().front(), "Anna");
    EXPECT_EQ(Cast<NamesAttribute>(names.CopyInstance())->Value(), names.Value());

    Watched<StringAttribute> text;
    text.SetValue("");
    text.SetValue("Oak");
    text.SetValue("Oak");
    EXPECT_EQ(text.changes, 2);
}

TEST(UIDAttribute, CopiesItsIdAndTellsWhereItCameFrom) {
    Application application({});
    const UIDAttribute source(UID::FromString("Base"));
    UIDAttribute id(5);
    EXPECT_EQ(id.Value().ToText(), "Unnamed ID (5)");
    // Remembers the address passed to the event, which turns out to be the attribute copied from
    // and not the one that changed.
    const Attribute* told = nullptr;
    const Subscription subscription = id.OnChanged.Subscribe([&](const Attribute& from) { told = &from; });
    id.SetInstance(IntAttribute(3));
    EXPECT_EQ(told, nullptr);
    id.SetInstance(source);
    EXPECT_EQ(told, &source);
    // The number is written out, so a change in how names become ids fails here.
    EXPECT_EQ(id.Value().ToText(), "Base (-1531171848)");
    // Two attributes built without an id must not share one.
    EXPECT_NE(UIDAttribute().Value(), UIDAttribute().Value());
}

TEST(AttributesSetAttribute, HoldsASetForEachLevelAndSharesItWithCopies) {
    AttributesSetAttribute levels;
    for (int level = 1; level <= 2; ++level) {
        const auto set = Make<AttributesSet>();
        EXPECT_TRUE(set->Add(Make<MaxLevelAttribute>(level)));
        // A set refuses a second attribute of a class it already has and keeps the first.
        EXPECT_FALSE(set->Add(Make<MaxLevelAttribute>(7)));
        EXPECT_TRUE(set->Add(Make<LevelAttribute>(level)));
        levels.Add(set);
    }
    // The index counts from 0, so 1 means the set of level 2. Asking for IntAttribute finds an
    // attribute of a derived class.
    EXPECT_EQ(levels.GetIndexValue<IntAttribute>(1)->Value(), 2);
    EXPECT_EQ(levels.GetIndexValue<NameAttribute>(1), nullptr);
    for (const int outside : {-1, 2}) EXPECT_EQ(levels.GetIndexValue<LevelAttribute>(outside), nullptr);
    EXPECT_EQ(AttributesSetAttribute().GetLastValue<LevelAttribute>(), nullptr);

    // Taking over from itself must keep the sets; clearing the list before reading the source
    // would lose them.
    levels.SetInstance(levels);
    const auto copy = Cast<AttributesSetAttribute>(levels.CopyInstance());
    // The 9 written through the copy shows in the original, so the attributes in the sets are not
    // cloned.
    copy->GetLastValue<LevelAttribute>()->SetValue(9);
    EXPECT_EQ(levels.GetLastValue<LevelAttribute>()->Value(), 9);
}

TEST(ValueHolder, AnnouncesEachValueWhenASubscriberSetsAnother) {
    BoolAttribute flag;
    std::vector<bool> heard;
    // This runs inside SetValue(true), and its own SetValue(false) is announced to the end before
    // the outer call goes on. The outer call then passes on its true although the flag already
    // holds false, so the listener hears false first. The test of Value() stops the nesting after
    // one step.
    const Subscription resets = flag.OnChanged.Subscribe([&](const Attribute&) {
        if (flag.Value()) flag.SetValue(false);
    });
    const Subscription listens = flag.OnValueChanged.Subscribe([&](bool value) { heard.push_back(value); });
    flag.SetValue(true);
    EXPECT_EQ(heard, (std::vector{false, true}));
}

}  // namespace game
