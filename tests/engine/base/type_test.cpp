/*
 * Checks what the engine knows of a class at run time: finding it by name, creating it, asking for
 * its bases and interfaces, and reaching its fields and methods through their descriptions. A
 * small family of boards supplies inheritance, interfaces and a nested struct. The other tests
 * cover lifetime: a Ref doesn't keep its object alive but turns empty when it goes, and a pin
 * keeps the memory usable after the last owner has let go.
 */
#include "engine/base/type.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/base/register.h"

namespace game {
using engine::Cast;
using engine::Field;
using engine::Fields;
using engine::Is;
using engine::Make;
using engine::Object;
using engine::Ref;
using engine::Type;

struct ICrackable {
    virtual ~ICrackable() = default;
    virtual int Crack() = 0;
};
struct IBurnable {
    virtual ~IBurnable() = default;
};

struct Grain {
    int rings = 3;
    std::vector<float> widths;
    static void Describe(Fields<Grain>& fields) { fields("rings", &Grain::rings)("widths", &Grain::widths); }
};

class Board : public Object {
    REFLECTED(Board, Object)
    static void Describe(Fields<Board>& fields);

protected:
    int _length = 2;
    Grain _grain;
};

// The interfaces don't derive from Object and lie at other addresses within the board, so Cast and
// Ref have to adjust the pointer and not just reinterpret it.
class OakBoard : public Board, public IBurnable, public ICrackable {
    REFLECTED(OakBoard, Board, IBurnable, ICrackable)
    static void Describe(Fields<OakBoard>& fields);

public:
    int Crack() override { return --_length; }
    void Break() { _length = 0; }

private:
    std::shared_ptr<Board> _inner;
    Ref<ICrackable> _neighbour;
};

// Describes nothing itself; its fields and its method come from its bases.
class PlainOak final : public OakBoard {
    REFLECTED(PlainOak, OakBoard)
};

REGISTER(Board)
REGISTER(OakBoard)
REGISTER(PlainOak)
void Board::Describe(Fields<Board>& fields) { fields("_length", &Board::_length)("_grain", &Board::_grain); }
void OakBoard::Describe(Fields<OakBoard>& fields) {
    fields("_inner", &OakBoard::_inner)("_neighbour", &OakBoard::_neighbour);
    fields.Call<&OakBoard::Break>("Break");
}

TEST(Type, KnowsClassesInterfacesAndFieldsByName) {
    const Type* oak = Type::Find("PlainOak");
    ASSERT_NE(oak, nullptr);
    // The object from create belongs to the caller.
    std::unique_ptr<Object> object(oak->create());
    EXPECT_TRUE(Is<Board>(object.get()));
    EXPECT_TRUE(oak->IsA(Board::type));
    EXPECT_FALSE(Board::type.IsA(*oak));
    EXPECT_TRUE(Is<IBurnable>(object.get()));
    // _length starts at 2, so the first Crack gives 1, which the field below then shows as well.
    EXPECT_EQ(Cast<ICrackable>(object.get())->Crack(), 1);

    // Two fields from Board and two from OakBoard.
    ASSERT_EQ(oak->GetFields().size(), 4u);
    const Field& length = *oak->FindField("_length");
    // In gives an untyped address, so the cast must name the exact type of the field.
    EXPECT_EQ(*static_cast<int*>(length.In(object.get())), 1);
    oak->FindMethod("Break")->call(*object);
    EXPECT_EQ(*static_cast<int*>(length.In(object.get())), 0);
    EXPECT_EQ(oak->FindField("_none"), nullptr);
    EXPECT_EQ(oak->FindField("_grain")->type->fields().fields.size(), 2u);
}

TEST(Type, RefsReadEmptyOnceTheObjectIsGone) {
    auto* oak = new OakBoard;
    // One Ref goes through an interface and one through a base class; both must notice the
    // deletion.
    Ref<ICrackable> crack(oak);
    Ref<Board> board(oak);
    EXPECT_EQ(crack->Crack(), 1);
    delete oak;
    EXPECT_FALSE(crack);
    EXPECT_FALSE(board);
    EXPECT_THROW(*Ref<Board>(), std::logic_error);
}

TEST(Type, MemoryWaitsForPins) {
    auto shared = Make<OakBoard>();
    Ref<Board> ref(shared.get());
    OakBoard* raw = shared.get();
    // The pin has to come before the reset, which gives up the only owner.
    raw->Pin();
    shared.reset();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(raw->IsExpired());
    EXPECT_EQ(raw->Crack(), 1);  // still there
    // raw must not be used after this, as nothing holds the object any more.
    raw->Unpin();
}

}  // namespace game
