/*
 * Checks that members found by name through a RecordType work on a whole object even when a base
 * declares them, and that enum values turn into their names and back. Derived takes over the
 * members of Base with inherit, and the test then reaches them through untyped pointers, as a
 * caller would who knows only the description.
 */
#include "engine/describe/Fields.h"

#include <gtest/gtest.h>

#include "engine/describe/Json.h"

using namespace engine;

namespace {

enum class Ground { Tee, Fairway, Green };

struct Base {
    int first = 1;
    int count = 0;
    void add(int more) { count += more; }
    static void describe(Fields<Base>& f) {
        f("first", &Base::first);
        f.method("add", &Base::add);
    }
};
// Stands before Base among the bases, so that Base does not begin at the address of Derived. A
// lookup that forgot this offset would touch the wrong bytes.
struct Padding {
    double padding = 0;
};
struct Derived : Padding, Base {
    std::vector<Derived> inner;
    float angle() const { return turned; }
    void setAngle(float angle) { turned = angle; }
    float turned = 0;
    static void describe(Fields<Derived>& f) {
        f.inherit<Base>();
        f("inner", &Derived::inner);
        f.property("angle", &Derived::angle, &Derived::setAngle);
    }
};

}

TEST(Fields, MembersOfBasesAreFoundAtTheirPlace) {
    const auto& members = static_cast<const RecordType&>(typeOf<Derived>()).get();
    Derived object;
    object.first = 7;
    EXPECT_EQ(*static_cast<const int*>(members.field("first")->in(&object)), 7);
    int more = 3;
    (*members.method("add"))(&object, &more);
    EXPECT_EQ(object.count, 3);
    float angle = 30, read = 0;
    const Field& property = *members.field("angle");
    property.set(&object, &angle);
    property.get(&object, &read);
    EXPECT_EQ(object.turned, 30);
    EXPECT_EQ(read, 30);
}

TEST(Enumerations, NamesComeFromTheCompiler) {
    EXPECT_EQ(enumText(Ground::Fairway), "Fairway");
    EXPECT_EQ(enumValue<Ground>("Green"), Ground::Green);
    EXPECT_EQ(enumValue<Ground>("green"), std::nullopt);
    EXPECT_EQ(enumTable<Ground>().size(), 3u);
}
