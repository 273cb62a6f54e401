/*
 * Shows that a list can display plain values, here golfers, through a row class that only says how
 * to show one. makeList builds a scroll with a GolferList and a Row button whose click calls
 * greet; the tests then tap rows and read what greet noted.
 */
#include "ui/lists/ListViewController.h"

#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct Golfer {
    std::string name;
};

struct GolferRow : ListRow<Golfer> {
    // Static, so it outlives the rows and the test; makeList empties it for that reason.
    static inline std::string greeted;
    Ref<Label> name;
    void show(const Golfer& golfer) override { name->setText(golfer.name); }
    void greet() { greeted = value().name; }
    // The blueprint relies on these names: onClick=greet and the Label called name.
    static void describe(Fields<GolferRow>& f) {
        f("name", &GolferRow::name);
        f.method("greet", &GolferRow::greet);
    }
};
const ComponentClass<GolferRow> golferRow("GolferRow");
const ComponentClass<ListOf<GolferRow>> golferList("GolferList");

struct ListRowTest : WidgetFixture {
    Node& makeList() {
        GolferRow::greeted = "";
        return build(R"(
Scroll  at=topLeft size=600,1000 sample=Row*3
  + GolferList
    templates  blueprint=Row

Button Row  size=fill,160 onClick=greet
  + GolferRow
  Image  at=fill
  Label name  at=fill
)");
    }
};

}

TEST_F(ListRowTest, OneClassShowsAnyValue) {
    auto& list = *makeList().findBelow<ListOf<GolferRow>>();
    list.showAll(std::vector<Golfer>{{"Ada"}, {"Bob"}});
    run(0.1);
    auto* second = list.rowOf(*list.getData()[1]);
    ASSERT_TRUE(second);
    EXPECT_EQ(second->name->text(), "Bob");
    tap(middle(*Element::of(second->node())));
    EXPECT_EQ(GolferRow::greeted, "Bob");
}

TEST_F(ListRowTest, ASampleCanBeTapped) {
    // Set before the build, because the three rows of sample=Row*3 are expected as soon as build
    // returns.
    world.part<Blueprints>().isPreview = true;
    auto rows = makeList().findAllBelow<GolferRow>();
    ASSERT_EQ(rows.size(), 3u);
    tap(middle(*Element::of(rows[1]->node())));  // it has no golfer
    EXPECT_EQ(GolferRow::greeted, "");
}
