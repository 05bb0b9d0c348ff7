/*
 * Tests Attributable, a store that keeps attributes in groups by tag, with one entry per exact
 * class in each group. The fixture's crate records the additions and removals it announces, and
 * the tests compare these records with what lookups return. They cover finding, adding, removing,
 * replacing and copying, and a handler that changes the store during an addition.
 */
#include "game/core/attributes/attributable.h"

#include <gtest/gtest.h>

#include "engine/base/register.h"
#include "game/core/attributes/tags.h"

namespace game {

// TitleAttribute below derives from this class, and the tests use the pair to tell a lookup that
// accepts derived classes from one for the exact class.
class LabelAttribute : public AbstractValueAttribute<LabelAttribute, std::string> {
    REFLECTED(LabelAttribute, Attribute)
public:
    LabelAttribute() = default;
    explicit LabelAttribute(std::string value) { _value = std::move(value); }
};
REGISTER(LabelAttribute)
ATTRIBUTE(TitleAttribute, LabelAttribute)
REGISTER(TitleAttribute)
ATTRIBUTE(DoomAttribute, Attribute)
REGISTER(DoomAttribute)

class TicketAttribute : public Attribute {
    REFLECTED(TicketAttribute, Attribute)
public:
    // Two tickets are never equal, so removal by a sample has to go by the class instead.
    bool Equals(const Attribute& other) const override { return this == &other; }
};
REGISTER(TicketAttribute)

class Crate : public Attributable {
    REFLECTED(Crate, Attributable)
};
REGISTER(Crate)

struct AttributableTest : testing::Test {
    // Has to stand before the subscriptions, which are made from it while the members are built.
    Crate crate;
    // The pointers are compared by address and not followed, since an attribute may be gone by
    // then.
    std::vector<std::pair<const Type*, const Attribute*>> added, removed;
    Subscription onAdded = crate.OnAttributeAdded.Subscribe(
        [this](const Type& tag, Attribute& attribute) { added.emplace_back(&tag, &attribute); });
    Subscription onRemoved = crate.OnAttributeRemoved.Subscribe(
        [this](const Type& tag, Attribute& attribute) { removed.emplace_back(&tag, &attribute); });

    // Takes the first group whatever its tag, so it suits a crate that has StaticsTag alone. With
    // no group at all there is nothing to take.
    const std::vector<std::shared_ptr<Attribute>>& Statics() { return crate.Attributes().begin()->value; }
};

TEST_F(AttributableTest, FindsTheFirstOfAClassByTypeAndTheExactClassBySample) {
    EXPECT_EQ((crate.GetAttribute<StaticsTag, LabelAttribute>()), nullptr);
    EXPECT_TRUE(crate.Attributes().empty());

    const auto title = crate.AddAttribute<StaticsTag, TitleAttribute>("Oak crate");
    // The template lookup accepts derived classes, so the title is found as a label, but just
    // within the given tag.
    EXPECT_EQ((crate.GetAttribute<StaticsTag, LabelAttribute>()), title.get());
    EXPECT_EQ((crate.GetAttribute<DynamicsTag, LabelAttribute>()), nullptr);
    // The lookup by Type object wants the exact class, and a title is not one.
    EXPECT_EQ(crate.GetAttribute(StaticsTag::type, LabelAttribute::type), nullptr);
    EXPECT_EQ(crate.GetAttribute(StaticsTag::type, TitleAttribute::type), title.get());

    const auto label = crate.AddAttribute<StaticsTag, LabelAttribute>("Box");  // a class of its own: stands beside it
    // The order is that of the additions.
    EXPECT_EQ((crate.GetAttributes<StaticsTag, LabelAttribute>()),
              (std::vector<std::shared_ptr<LabelAttribute>>{title, label}));
    EXPECT_EQ((crate.GetAttributes<StaticsTag>().size()), 2u);
    EXPECT_EQ(added, (decltype(added){{&StaticsTag::type, title.get()}, {&StaticsTag::type, label.get()}}));
}

TEST_F(AttributableTest, AddingAPresentClassUpdatesItAndCountsAsNoAddition) {
    const auto first = crate.AddAttribute<StaticsTag, LabelAttribute>("Box");
    std::vector<std::string> values;
    const Subscription changed =
        first->OnValueChanged.Subscribe([&](const std::string& value) { values.push_back(value); });

    // Returns the attribute already there with the new value copied in, so earlier pointers and
    // subscriptions keep working.
    EXPECT_EQ((crate.AddAttribute<StaticsTag, LabelAttribute>("Chest")), first);
    EXPECT_EQ((crate.AddAttribute<StaticsTag, LabelAttribute>()), first);  // a fresh one resets the values
    EXPECT_EQ(values, (std::vector<std::string>{"Chest", ""}));
    // Three calls have left one entry and one announcement.
    EXPECT_EQ(Statics().size(), 1u);
    EXPECT_EQ(added.size(), 1u);
}

TEST_F(AttributableTest, RemovesTheExactClassFirst) {
    const auto label = crate.AddAttribute<StaticsTag, LabelAttribute>("Box");
    const auto title = crate.AddAttribute<StaticsTag, TitleAttribute>("Oak crate");
    const auto ticket = crate.AddAttribute<StaticsTag, TicketAttribute>();

    // No attribute of this class is present, so nothing goes and nothing is announced.
    DoomAttribute absent;
    crate.RemoveAttribute(StaticsTag::type, absent);
    EXPECT_TRUE(removed.empty());

    // The label stands first and is a base class of the sample, yet the title goes. The sample's
    // value differs from "Oak crate", so the value does not matter.
    TitleAttribute sample;
    crate.RemoveAttribute(StaticsTag::type, sample);
    EXPECT_EQ(Statics(), (std::vector<std::shared_ptr<Attribute>>{label, ticket}));
    TicketAttribute otherTicket;  // equals only itself: the one of its class goes, and the event names that one
    crate.RemoveAttribute(StaticsTag::type, otherTicket);
    crate.RemoveAttribute<StaticsTag, LabelAttribute>();
    // For the title the event names the sample that was passed in, not the stored attribute; for
    // the ticket it names the stored one.
    EXPECT_EQ(removed,
              (decltype(removed){
                  {&StaticsTag::type, &sample}, {&StaticsTag::type, ticket.get()}, {&StaticsTag::type, label.get()}}));
    EXPECT_TRUE(crate.ContainTag(StaticsTag::type));  // an empty group stays
    EXPECT_TRUE(Statics().empty());
}

TEST_F(AttributableTest, ReplacesInPlace) {
    const auto label = crate.AddAttribute<StaticsTag, LabelAttribute>("Box");
    const auto title = crate.AddAttribute<DynamicsTag, TitleAttribute>("Oak crate");
    const auto replacement = Make<TitleAttribute>("Pine crate");

    // A title cannot take the place of a label, even though it derives from it, and the refusal
    // leaves the label where it is.
    EXPECT_FALSE(crate.ReplaceAttribute(*label, replacement));
    // No tag is passed: the group is found from the attribute itself, and both events name it.
    EXPECT_TRUE(crate.ReplaceAttribute(*title, replacement));
    EXPECT_EQ((crate.GetAttribute<DynamicsTag, TitleAttribute>()), replacement.get());
    EXPECT_EQ((crate.GetAttribute<StaticsTag, LabelAttribute>()), label.get());
    EXPECT_EQ(removed.back(), (std::pair<const Type*, const Attribute*>(&DynamicsTag::type, title.get())));
    EXPECT_EQ(added.back(), (std::pair<const Type*, const Attribute*>(&DynamicsTag::type, replacement.get())));
}

// A request that its handler carries out and removes while it is being added.
TEST_F(AttributableTest, AnAttributeMayGoWhileItIsAdded) {
    // Runs inside AddAttribute, so the attribute leaves the store before that call has returned.
    const Subscription handler = crate.OnAttributeAdded.Subscribe(
        [this](const Type& tag, Attribute& attribute) { crate.RemoveAttribute(tag, attribute); });
    const auto doom = crate.AddAttribute<EffectsTag, DoomAttribute>();
    // The returned pointer is the sole owner, so the store has kept no reference, and the
    // attribute is still valid for the caller.
    EXPECT_EQ(doom.use_count(), 1);
    EXPECT_FALSE((crate.ContainAttribute<EffectsTag, DoomAttribute>()));
}

TEST_F(AttributableTest, TakesOverTheValuesOfAnotherStore) {
    Crate entry;
    entry.AddAttribute<StaticsTag, LabelAttribute>("Entry");
    const auto title = entry.AddAttribute<ParametersTag, TitleAttribute>("Oak crate");
    entry.AddAttribute<ParametersTag, DoomAttribute>();
    const auto own = crate.AddAttribute<ParametersTag, DoomAttribute>();

    // Copying twice must give the same as copying once. The tags in the list are left out.
    for (int i = 0; i < 2; ++i) crate.CopyAttributes(entry, {&StaticsTag::type});
    EXPECT_FALSE(crate.ContainTag(StaticsTag::type));
    // The crate's own doom and the copied title; the second doom has not been added beside the
    // first.
    EXPECT_EQ((crate.GetAttributes<ParametersTag>().size()), 2u);
    EXPECT_EQ((crate.GetAttribute<ParametersTag, DoomAttribute>()), own.get());
    auto* copy = crate.GetAttribute<ParametersTag, TitleAttribute>();
    // Changing the copy must not reach the source, so the values are copied and the attribute is
    // not shared.
    copy->SetValue("Pine crate");
    EXPECT_EQ(title->Value(), "Oak crate");
}

}  // namespace game
