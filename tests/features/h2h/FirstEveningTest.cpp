/*
 * Plays a new player's first rounds, from the lesson through nine matches, by tapping what the
 * game offers. Each match's place is noted in seen, its hole is ended on the server instead of
 * being played out, and followsToTheNextMatch() finds the way on. In the end the places must vary
 * enough, and a hole longer than par 3 must have come early.
 */
#include "../../Phone.h"
#include "../tutorial/Newcomer.h"
#include "EndedHole.h"
#include "PhoneInMatch.h"
#include "features/progression/FtueServiceApi.h"
#include "server/GameDataPage.h"

using namespace Game;

namespace {

// The defaulted comparison gives both the equality used between neighbours and the order that
// std::set needs.
struct SeenHole {
    std::string course;
    int hole = 0, tee = 0, pin = 0;
    auto operator<=>(const SeenHole&) const = default;
};

// The player taps what the game offers first, until the next match is there.
bool followsToTheNextMatch(Phone& phone) {
    // One tap at most for each look at the match. The names are tried in their order, so an
    // earlier one wins when several can be tapped; after 60 rounds without a match it gives up.
    for (int taps = 0; taps < 60; ++taps) {
        if (phone.runUntil([&] { return !matchOf(phone).empty(); }, 1)) return true;
        for (const char* way : {"tapBag", "flagButton", "priceButton", "next", "nextButton", "playFlag",
                                "headToHeadButton", "playButton", "closeButton", "quietButton"})
            if (phone.canTap(way)) {
                phone.tap(way);
                break;
            }
    }
    return false;
}

}

// From the lesson on, as the game itself leads from one round to the next.
TEST(FirstEvening, ShowsNewPlacesAndSoonNeedsTheDriver) {
    constexpr int rounds = 10, soon = 4;
    Phone ada({.player = Phone::Player::IsNew});
    World::Scope inHand(ada.world);
    const CourseHoleInfo lesson = getService<FtueServiceApi>().getTutorialCourseInfo();
    // The lesson counts as the first place, so ten rounds mean nine matches, and the first match
    // is already compared with it.
    std::vector<SeenHole> seen{{lesson.courseId, lesson.hole, int(lesson.tee), int(lesson.pin)}};
    Newcomer hands(ada.world);
    ASSERT_TRUE(hands.playsUntil([&] { return hands.now() == Newcomer::Moment::Match; }, 600)) << ada.whatIsThere();
    int firstDrive = 0;
    std::string list;
    while (int(seen.size()) < rounds) {
        ASSERT_TRUE(followsToTheNextMatch(ada)) << "after" << list << ": " << ada.whatIsThere();
        const auto& its = getService<H2HServiceApi>().getCurrentMatchSession()->matchInfo->matchCourseInfo.holes[0];
        const SeenHole place{its.course, its.hole, its.tee, its.pin};
        list += " " + its.course + " " + std::to_string(its.hole) + "/" + std::to_string(its.pin);
        EXPECT_NE(place, seen.back()) << list;
        // Between matches the hole's number has to change too, even on another course. The first
        // match is exempt, as only the lesson comes before it.
        if (seen.size() > 1) EXPECT_NE(its.hole, seen.back().hole) << list;
        seen.push_back(place);
        const int par = (*gameDataOf(ada.server).courseConfig.get(its.course))->getHoleInfo(its.hole)->par;
        // Counted after push_back, with the lesson as 1: a par 4 in the first match gives 2, and
        // the limit of 4 is the third match. Zero means none so far.
        if (par > 3 && !firstDrive) firstDrive = int(seen.size());
        ada.rest(8);
        // Wins and losses alternate: at the first match seen holds 2 places, so the player needs
        // one stroke less than the other; at the next it holds 3, and one more.
        endHole(ada.server, ada.user()->id, seen.size() % 2 ? 1 : -1);
        ada.rest(8);
    }
    EXPECT_GE(std::set(seen.begin(), seen.end()).size(), 6u) << list;
    EXPECT_TRUE(firstDrive && firstDrive <= soon) << list;
}
