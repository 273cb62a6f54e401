/*
 * Watches what a phone shows of the opponent while a match is being set up. Both tests start from
 * the head to head menu and then use runUntil with a condition that is never true, so that it
 * looks again and again until the time is up. What was seen is gathered in a map or a set and
 * judged at the end, which also catches something that was there only for a moment.
 */
#include "EndedHole.h"
#include "PhoneInMatch.h"
#include "core/text/Translation.h"
#include "features/h2h/search/VersusPlayer.h"
#include "features/social/ProfilePicController.h"
#include "play/ui/PlayerHudElementController.h"

using namespace Game;

static std::string nameOf(const VersusPlayer& player) {
    for (Label* label : player.node().findAllBelow<Label>(Inactive::Include))
        if (label->name() == "nameLabel") return label->text();
    return "";
}

TEST(OpponentSeen, StaysWhereTheyStandInARematch) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 12);
    endHole(phone.server, phone.user()->id, 1);
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("nextButton"); }, 8)) << phone.whatIsThere();
    phone.tap("nextButton", 0);
    const std::string unknown = translate("common", "retrieving");
    std::map<VersusPlayer*, std::string> names;
    int gone = 0;
    phone.runUntil(
        [&] {
            for (VersusPlayer* player : phone.world.findAll<VersusPlayer>()) {
                const std::string name = nameOf(*player);
                std::string& before = names[player];
                // Only the change from a real name back to the placeholder counts. A new player
                // starts with an empty entry, so "" to the placeholder adds nothing; "Bob" to the
                // placeholder adds one, and staying there adds no more, because before is then the
                // placeholder itself.
                gone += name == unknown && !before.empty() && before != unknown;
                before = name;
            }
            return false;
        },
        14);
    EXPECT_EQ(names.size(), 4u) << "both on the results, and both before the rematch";
    EXPECT_EQ(gone, 0);
}

// The link hangs as soon as there is an opponent, so that nobody says who it is.
TEST(OpponentSeen, HasNobodyElsesFaceOnTheCourse) {
    Phone phone;
    phone.play("headToHeadButton");
    phone.tap("playFlag", 0);
    ASSERT_TRUE(phone.runUntil([&] { return !matchOf(phone).empty(); }, 15));
    phone.link->weather().isHanging = true;
    std::set<std::string> faces;
    phone.runUntil(
        [&] {
            for (auto* panel : phone.world.findAll<PlayerHudElementController>())
                if (auto* picture = panel->node().findBelow<ProfilePicController>())
                    faces.insert(picture->getProfilePicWebImage()->image->spriteName().path);
            return false;
        },
        30);
    // The sets must be equal: a third path would be somebody else's face, and a missing one would
    // mean that a picture was never looked at.
    const std::set<std::string> unknownAndOwn{"Images/UserPhotoDefault", ""};
    EXPECT_EQ(faces, unknownAndOwn) << "the player's own picture comes from the server";
}
