/*
 * Checks the text of the wind indicator and how far an uncertain wind strays. The fixture builds
 * the widget from a small blueprint written in place, and the tests hand it a wind through
 * setWind() and let frames pass before they read the label.
 */
#include "play/ui/WindIndicator.h"

#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

struct WindIndicatorTest : WidgetFixture {
    engine::Node& made = build(
        "WindIndicator  at=center size=168,172\n"
        "  Node windArrowRect  size=92,92\n"
        "  Label windSpeedLabel\n");
    WindIndicator& indicator = *made.get<WindIndicator>();
    const std::string& shown() const { return made.child("windSpeedLabel")->get<engine::Label>()->text(); }
};

}

TEST_F(WindIndicatorTest, ShowsTheWindWithOneDecimal) {
    // 12.25 is exact in binary, and the tie goes to the even digit, 12.2. The float nearest to
    // 12.35 lies slightly above it and gives 12.4.
    const struct {
        float speed;
        const char* text;
    } cases[] = {{12.25f, "12.2"}, {12.35f, "12.4"}, {0, "0.0"}};
    for (auto& [speed, text] : cases) {
        indicator.setWind({.speed = speed}, {}, false);
        run(0.1);
        EXPECT_EQ(shown(), text + std::string(" game.wind.unit"));
    }
}

TEST_F(WindIndicatorTest, AnUncertainWindWandersWithinTheRangeOfItsSeed) {
    const Wind wind{.angle = 30, .speed = 2};
    const WindIndicatorParameters uncertain{.angleJitter = 40, .magnitudeJitter = 6, .jitterSeed = 17};
    const auto range = WindIndicator::generateWindRange(wind, uncertain);
    const auto again = WindIndicator::generateWindRange(wind, uncertain);
    EXPECT_TRUE(range.first.isEquals(again.first) && range.second.isEquals(again.second));
    EXPECT_GE(range.first.speed, 0);
    // Centred on a speed of 2, a range 6 wide would begin at -1. It has to start at 0 or above and
    // still keep its full width.
    EXPECT_FLOAT_EQ(range.second.speed - range.first.speed, 6);
    EXPECT_LE(range.first.angle, wind.angle);
    EXPECT_GE(range.second.angle, wind.angle);

    indicator.setWind(wind, uncertain, false);
    std::set<std::string> seen;
    for (int i = 0; i < 60 * 60; ++i) {
        world.frame();
        seen.insert(shown());
        ASSERT_GE(indicator.getWind().speed, range.first.speed);
        ASSERT_LE(indicator.getWind().speed, range.second.speed);
    }
    EXPECT_GT(seen.size(), 5u);
}
