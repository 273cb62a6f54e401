/*
 * Drives a placement meter built from its blueprint through the ranks of a match and checks what a
 * player would see and hear. The fixture puts its own sound hook into the world, so that played
 * sounds end up as words in `heard`, and counts the meter's update events in `told`. The test
 * alternates calls to the meter with run(), because the marker, the bar and the closing sounds
 * need time to settle.
 */
#include "play/ui/PlacementMeter.h"

#include "ui/theme/UISounds.h"
#include "ui/widgets/WidgetFixture.h"

namespace Game {

namespace {

struct PlacementMeterTest : WidgetFixture {
    // Members are built in the order of their declaration, so the bus already exists when the
    // meter is instantiated.
    EventBus& bus = Node::create("managers").add<EventBusRef>().eventBus;
    Node& made = Blueprint::load(world, "Components/PlacementMeter")->instantiate(&root);
    PlacementMeter& meter = *made.get<PlacementMeter>();
    std::string heard;
    int told = 0;

    PlacementMeterTest() {
        // Keeps what follows the last underscore: "x_MeterBarUp" becomes "MeterBarUp ". Without an
        // underscore rfind gives npos, npos + 1 is 0, and the whole name stays.
        world.part<UISounds>().play = [this](std::string_view sound) {
            heard += std::string(sound.substr(sound.rfind('_') + 1)) + " ";
        };
        bus.Subscribe<PlacementMeter::PlacementMeterUpdateEvent>(&meter, [this](auto&) { ++told; });
    }
    Element& part(const char* name) { return *Element::of(made.child(name)); }
    std::string text() { return made.child("currentRankRect/currentRankField")->get<Label>()->text(); }
    float marker() { return part("currentRankRect").anchoredPosition().y; }
};

}

TEST_F(PlacementMeterTest, FollowsAMatch) {
    constexpr float full = 640;
    meter.setNumPayers(0);
    EXPECT_EQ(told, 0);
    meter.reset();
    meter.setNumPayers(10);
    meter.setMinPlacementRank(4);
    // Ten payers leave nine steps between the ranks. Rank 4 lies six steps above the last, at 640
    // * 6 / 9 = 426.7.
    EXPECT_FLOAT_EQ(part("cutLineRect").anchoredPosition().y, full * 6 / 9);
    // `atOnce` is heard from the call on, `atTheEnd` only between 0.4 and 0.6 seconds later. The
    // repeated first place moves nothing and so makes no sound.
    const struct {
        int rank;
        const char *text, *atOnce, *atTheEnd;
    } match[] = {{5, "5th", "", "TopTenReached "},
                 {4, "4th", "MeterBarUp ", ""},
                 {2, "2nd", "MeterBarUp ", ""},
                 {1, "1st", "MeterBarUp ", "FirstPlaceReached "},
                 {1, "1st", "", ""},
                 {10, "10th", "MeterBarDown ", ""}};
    for (auto& [rank, shown, atOnce, atTheEnd] : match) {
        heard.clear();
        meter.setCurrentRank(rank);
        EXPECT_EQ(heard, atOnce) << rank;
        run(0.4);
        EXPECT_EQ(heard, atOnce) << rank;
        run(0.2);
        EXPECT_EQ(heard, std::string(atOnce) + atTheEnd) << rank;
        EXPECT_EQ(text(), shown);
        EXPECT_NEAR(marker(), full * float(10 - rank) / 9, 0.1f);
        EXPECT_NEAR(part("placementBarRect").height(), full * float(10 - rank) / 9, 0.1f);
        EXPECT_EQ(made.child("placementBarRect")->get<Graphic>()->color(),
                  rank > 4 ? meter.colorNotPlacing : meter.colorPlacing);
    }
    // The calls before the loop account for two events, and each of the six ranks for one, even
    // the repeated one.
    EXPECT_EQ(told, 2 + 6);

    heard.clear();
    meter.setHighestAndCurrentRank(1, 3);
    run(0.2);
    // The meter ends on 6 after a rise towards 2, hence one Up and one Down; the pair cut off
    // after 0.2 seconds adds just its opening Up.
    meter.setHighestAndCurrentRank(6, 2);  // the first one goes no further
    run(1.2);
    EXPECT_EQ(heard, "MeterBarUp MeterBarUp MeterBarDown ");
    EXPECT_EQ(text(), "6th");

    meter.setMinPlacementRank(10);
    EXPECT_FALSE(made.child("cutLineRect")->isActive()) << "all go through";
    // With one payer there are 1 - 1 = 0 steps to divide by, so this rank needs a place of its
    // own: the top.
    meter.setNumPayers(1);
    meter.setCurrentRank(1);
    run(0.6);
    EXPECT_FLOAT_EQ(marker(), full) << "alone at the top";
}

}
