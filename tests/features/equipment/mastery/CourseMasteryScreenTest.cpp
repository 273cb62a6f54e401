/*
 * Plays rounds against a test server and checks that the course mastery screen, the phone's copy
 * of the user and the server's agree on points, goals, tiers and streaks. Holes are reported on
 * the server side, then the rewards are collected by touch and the figures read from the labels.
 * Other tests spoil an answer on its way, claim rewards out of order, show another player's
 * summary, or tap at random while the link fails. Progress builds up within a test, so the order
 * of rounds and claims matters.
 */
#include "../../../Switches.h"
#include "../../../server/OwnServer.h"
#include "Phone.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryWindows.h"
#include "features/equipment/mastery/CourseMasteryMissionRow.h"
#include "features/progression/Deeds.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// The par of each hole, by course. A round's scores may not be longer than its course's list,
// because play() looks up the par by the hole's index without a check.
const std::map<std::string, std::vector<int>> pars{{"heron", {4, 4, 3, 5, 4, 4, 3, 4, 5}}, {"whisper", {4, 5, 3, 3}}};

// A round, and what stands on the screen when all that it has brought was collected.
struct MasteryRound {
    std::string course, scores;  // hole by hole: + one over par, = par, - one below, e two below
    float drive, wind, putt;     // yards, mph, feet, the same on each hole
    int points, challenges, tiers, perCent;
    int parStreak, birdieStreak;  // on this course
};

struct MasteryScreen : testing::Test {
    explicit MasteryScreen(Phone::Options options = {}) : phone(std::move(options)) {}
    Phone phone;

    // Turns each sign into a hole reported to the server. An e on a par 4 gives 2 strokes; par or
    // better also counts as a green in regulation. The shots are there for their lengths and kinds
    // and need not match the strokes: a par on a par 4 has 4 strokes but three shots here.
    void play(const MasteryRound& round) {
        phone.asServer([&](ServerCall& call) {
            for (std::size_t i = 0; i < round.scores.size(); ++i) {
                const int par = pars.at(round.course)[i];
                const int score = std::map<char, int>{{'+', 1}, {'=', 0}, {'-', -1}, {'e', -2}}.at(round.scores[i]);
                HolePlayed hole{.on = {.course = round.course, .hole = int(i), .par = par},
                                .strokes = par + score,
                                .isGreenInRegulation = score <= 0};
                // A par 3 has no drive, so heron brings seven drives a round and whisper two.
                if (par > 3)
                    hole.shots.push_back({.kind = ShotPlayed::Kind::Drive,
                                          .yards = round.drive,
                                          .wind = round.wind,
                                          .isForTheRecord = true});
                hole.shots.push_back({.yards = 120, .wind = round.wind});
                // Shots are measured in yards, putts in the table in feet: 6 feet become 2 yards.
                hole.shots.push_back({.kind = ShotPlayed::Kind::Putt, .yards = round.putt / 3, .isHoled = true});
                call.server.tell(call, hole);
            }
        });
    }

    void openScreen() {
        // Works from the main menu. A failed assertion here leaves this method but not the test
        // that called it.
        phone.tap("CourseMasteryToaster");
        ASSERT_TRUE(phone.shows(courseMasteryScreen)) << phone.whatIsThere();
    }
    // What stands beside a title.
    std::string figure(const std::string& title) {
        for (Label* label : phone.world.findAll<Label>())
            if (label->text() == title)
                for (Label* other : label->node().parent()->findAllBelow<Label>())
                    if (other != label) return other->text();
        return "no " + title;
    }
    bool listsCourse(const std::string& course) {
        return std::ranges::any_of(phone.world.findAll<Label>(), [&](Label* label) {
            return label->text() == course && label->node().name() == "courseNameText" &&
                   label->node().isActiveInTree();
        });
    }
    // The arrow and the device's key lead the same way.
    void goBack(int number) {
        if (number % 2)
            phone.tap("backButton");
        else
            phone.press(Key::Back);
    }
    // From the top of the list to its end.
    void collectAll() {
        int isAtEnd = 0;
        while (isAtEnd < 4) {
            if (phone.canTap("Collect")) {
                phone.tap("Collect");
                while (phone.canTap("next")) phone.tap("next", 0.3);  // what is in a bag
                continue;
            }
            phone.drag("courseCardChallengeList", {0, -500});
            ++isAtEnd;
        }
    }
};

}

// A challenge of bronze is worth 10 points, of silver 20, of gold 30: 360 on each of two courses.
TEST_F(MasteryScreen, TwentyRoundsStandThereAsCountedByHand) {
    const MasteryRound rounds[] = {
        {"heron", "+=++=+=++", 220, 1, 6, 10, 1, 0, 1, 0, 0},   // all holes
        {"heron", "=+=-=++==", 235, 3, 8, 40, 4, 0, 5, 2, 0},   // 3 pars in a row, 3 drives, 8 greens
        {"whisper", "+-=+", 240, 3, 12, 80, 8, 0, 11, 0, 0},    // all holes, a birdie, 2 putts, 960 yards in a breeze
        {"heron", "===+-==+=", 240, 2, 9, 90, 9, 0, 12, 1, 0},  // 16 pars
        {"whisper", "--=+", 250, 6, 18, 110, 11, 1, 15, 0, 0},  // 2 birdies in a row, 120 feet: whisper is bronze
        {"heron", "=-====-=+", 252, 4, 11, 170, 14, 2, 23, 0, 0},  // 4 birdies: so is heron; 8 pars in a row, 12 drives
        {"heron", "====+==-=", 255, 4, 7, 210, 16, 2, 29, 4, 0},
        {"whisper", "=-=-", 255, 6, 22, 210, 16, 2, 29, 4, 1},
        {"heron", "-=-==+===", 261, 5, 10, 250, 18, 2, 34, 3, 0},
        {"whisper", "---=", 262, 11, 25, 360, 23, 2, 50, 8, 0},
        {"heron", "=========", 262, 5, 12, 360, 23, 2, 50, 12, 0},
        {"heron", "==-==--==", 272, 8, 9, 360, 23, 2, 50, 21, 0},
        {"whisper", "----", 270, 12, 31, 360, 23, 2, 50, 12, 4},
        {"heron", "-=-=--=-=", 274, 8, 13, 380, 24, 3, 52, 30, 0},
        {"whisper", "e-=-", 275, 12, 33, 400, 25, 3, 55, 16, 1},
        {"heron", "=-=e-=-==", 276, 9, 9, 400, 25, 3, 55, 39, 0},
        {"heron", "--=-=-==-", 278, 9, 8, 400, 25, 3, 55, 48, 1},
        {"whisper", "-==-", 280, 11, 35, 420, 26, 4, 58, 20, 1},
        {"heron", "=--=---=-", 281, 9, 15, 450, 27, 4, 62, 57, 1},
        {"heron", "--e-=--=-", 283, 9, 21, 480, 28, 4, 66, 66, 1},
    };
    int number = 0;
    for (const MasteryRound& round : rounds) {
        SCOPED_TRACE("round " + std::to_string(++number));
        play(round);
        openScreen();
        // Each course has its own card, and the card has to be open before its rewards can be
        // collected.
        phone.tap(round.course == "heron" ? "Heron Lake" : "Whisper Vale");
        collectAll();
        phone.tapText("pins", "mastery.statistics");
        phone.drag("courseCardStatsList", {0, -900});
        EXPECT_EQ(figure("Pars or better"), std::to_string(round.parStreak));
        EXPECT_EQ(figure("Birdies or better"), std::to_string(round.birdieStreak));
        // Odd rounds leave by the arrow and even rounds by the key, from the card as well as from
        // the screen.
        goBack(number);
        EXPECT_EQ(figure("Points"), std::to_string(round.points) + " / 720");
        EXPECT_EQ(figure("Goals"), std::to_string(round.challenges) + " / 36");
        EXPECT_EQ(figure("Tiers"), std::to_string(round.tiers) + " / 6");
        EXPECT_EQ(phone.textOf("perCent"), std::to_string(round.perCent) + "%");
        goBack(number);
        EXPECT_TRUE(phone.shows(mainMenuScreen));
        EXPECT_EQ(phone.user()->courseMastery->getClaimableItems(), 0);
        // Each round builds on those before, so one wrong figure would make the later ones fail
        // too.
        if (HasFailure()) return;
    }
    // Each course has brought 3 pins for bronze and 6 for silver, 18 in all, which fits the 4
    // tiers of the last round.
    constexpr int pinsOfTiers = 2 * (3 + 6);  // two courses are silver
    EXPECT_EQ(phone.user()->courseMastery->masteryPinCount, pinsOfTiers);
    EXPECT_EQ(phone.onServer().get<User>().courseMastery->masteryPinCount, pinsOfTiers);
}

// The server has paid, but its answer cannot be read.
TEST_F(MasteryScreen, AClaimThatFailsCanBeRepeatedAndPaysOnce) {
    // Nine holes one over par complete just the bronze challenge for playing all holes, so there
    // is a single claim, worth 10 points.
    play({.course = "heron", .scores = "+++++++++"});
    openScreen();
    phone.tap("Heron Lake");
    // A list arrives where the phone expects a number. The server has already booked the claim by
    // then, so the second try must be answered without paying again.
    phone.way.said = "pointsEarned\":10", phone.way.heard = "pointsEarned\":[]";
    phone.tap("Collect");
    EXPECT_TRUE(phone.shows("common", "we-sorry")) << "they are told";
    phone.tapText("common", "ok");
    EXPECT_TRUE(phone.canTap("Collect")) << "the button works again";
    // With nothing left to look for, answers come through unchanged.
    phone.way.said.clear();
    phone.tap("Collect");
    EXPECT_FALSE(phone.canTap("Collect"));
    phone.tap("backButton");
    // Ten points and not 20 show that the repeated claim was paid once; 10 of 720 is 1%.
    EXPECT_EQ(figure("Points"), "10 / 720");
    EXPECT_EQ(phone.onServer().get<User>().courseMastery->percentageCompleted, 1);
    EXPECT_EQ(phone.onServer().get<User>().courseMastery->getClaimableItems(), 0);
}

// A course with one challenge in two tiers, which the player has completed.
struct MasteryRewards : testing::Test {
    // A fixture with an empty test body can be created as an ordinary object, here with options
    // that point to the test's own server.
    struct Player : MasteryScreen {
        using MasteryScreen::MasteryScreen;
        void TestBody() override {}
    };
    // Declared before ada, whose phone is given its address, so that it is also destroyed after
    // her. Nine holes played are more than the 1 and 2 that the tiers ask for, so both are
    // complete after one round.
    OwnServer server{OwnServer::Files{
        {"mastery/challenges.json", R"({"heron": {"course": "heron", "holeCount": 9, "challengeList": [{
        "id": "walk", "missionType": "HOLES_PLAYED", "scoreType": "total",
        "requirements": {"BRONZE": 1, "SILVER": 2}, "coursePoints": {"BRONZE": 10, "SILVER": 20}}]}})"}}};
    Player ada{Phone::Options{.server = &*server}};
    // The order of the rows in the card, used as an index into those found on the screen. It holds
    // while the card lists both tiers with their rewards.
    enum Row { BronzeHead, Bronze, BronzeReward, SilverHead, Silver, SilverReward };

    MasteryRewards() {
        ada.play({.course = "heron", .scores = "========="});
        ada.openScreen();
        ada.phone.tap("Heron Lake");
    }
    void claim(Row row) {
        // Calls the row's handler directly instead of tapping, so a claim can also be sent out of
        // turn. A row that is not there throws.
        ada.phone.world.findAll<CourseMasteryMissionRow>().at(row)->onClaimBtn();
        ada.phone.rest(2);
    }
    int left() { return ada.phone.onServer().get<User>().courseMastery->getClaimableItems(); }
};

// A tier is only complete after those below it.
TEST_F(MasteryRewards, OfSilverWaitForBronze) {
    int bags = 0;
    // The silver reward is asked for twice: before bronze was claimed, and again once it has been.
    for (Row row : {Silver, SilverReward, Bronze, BronzeReward, SilverReward}) {
        claim(row);
        // Counts one for each claim that opens a bag, however many taps it takes to go through it.
        // Two bags from three reward claims mean that one of them brought nothing.
        bags += ada.phone.canTap("next");
        while (ada.phone.canTap("next")) ada.phone.tap("next", 1);
    }
    EXPECT_EQ(bags, 2);
    EXPECT_EQ(left(), 0);
}

TEST_F(MasteryRewards, OfSilverComeIntoTheOpenCard) {
    claim(Silver);
    ada.phone.tap("backButton");
    ada.phone.tap("Heron Lake");  // the card has no row for a reward that waits
    // Bronze is still to be claimed. Once it is, the silver reward must appear in the card that is
    // already open, or collectAll() would leave it behind.
    ada.collectAll();
    EXPECT_EQ(left(), 0);
}

TEST_F(MasteryScreen, OpensWithoutTheCoursesAndAsksAgain) {
    // Heron is the course with 9 holes, so its description becomes unreadable and the screen has
    // to open without the courses.
    phone.way.said = "holeCount\":9", phone.way.heard = "holeCount\":[]";
    openScreen();
    EXPECT_TRUE(phone.shows("pins", "mastery-unknown"));
    phone.tap("backButton");
    phone.way.said.clear();
    // The courses must be asked for afresh here; a failure that was remembered would leave the
    // list empty.
    openScreen();
    EXPECT_TRUE(phone.canTap("Heron Lake")) << phone.whatIsThere();
}

// Somebody else's courses stand there as figures only.
TEST_F(MasteryScreen, OfOthersShowsOnlyWhatEverybodyMayKnow) {
    UserCourseMasterySummary summary{
        .percentageCompleted = 55, .coursesCompleted = 1, .totalPoints = 400, .tiersCompleted = 4};
    // There are 36 goals on two courses, 18 on each: heron is complete and whisper half done. The
    // sum gives 27, and the filter for mastered courses may leave only heron.
    summary.challengesCompleted = {{"heron", 18}, {"whisper", 9}};
    summary.masteryPinTier = CourseMasteryTier::GOLD;
    loadWindow(courseMasteryScreen, {UserSummary(), SocialUserInfo{.name = "Olu"}, "somebody", summary});
    ASSERT_TRUE(phone.shows(courseMasteryScreen));
    EXPECT_EQ(phone.textOf("masteryTierText"), "Gold");
    EXPECT_EQ(figure("Goals"), "27 / 36");
    EXPECT_EQ(figure("Points"), "400 / 720");
    phone.tapText("pins", "mastery.dropdown-mastered");
    EXPECT_TRUE(listsCourse("Heron Lake"));
    EXPECT_FALSE(listsCourse("Whisper Vale"));
    phone.tap("Heron Lake");
}

// Somebody collects in a hurry and touches whatever there is, while rounds are counted and the link is cut.
// RANDOM_USE="4711 1" plays that one again.
TEST(RandomUse, OfWhatWasMastered) {
    // Without the switch, players 0 and 1 are tried. The number seeds all the choices, so the same
    // number makes them again.
    int first = 0, count = 2;
    switches::randomUse.read(first, count);
    struct Player : MasteryScreen {
        void TestBody() override {}
    };
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        // Created before the player, so that it also catches what is logged while the phone
        // starts.
        LogCapture log;
        Random random(std::uint64_t(seed) + 7);
        Player player;
        Phone& phone = player.phone;
        std::string story;
        for (int step = 0; step < 50; ++step) {
            // The upper bound is not included, as the index into the four signs below shows, so a
            // round comes in about one step of five.
            if (random.between(0, 5) == 0) {
                MasteryRound round{
                    .course = random.between(0, 2) ? "heron" : "whisper", .drive = 260, .wind = 6, .putt = 20};
                for (int i = 0; i < int(pars.at(round.course).size()); ++i)
                    round.scores += "+=--"[random.between(0, 4)];
                player.play(round);
            }
            if (phone.canTap("CourseMasteryToaster")) phone.tap("CourseMasteryToaster", 0.3);
            // Lets one to three more messages through before the link is cut, so the cut can fall
            // between a claim and its answer.
            if (random.between(0, 6) == 0) phone.link->weather().messagesUntilCut = random.between(1, 4);
            const auto names = phone.choices();
            if (names.empty()) {
                phone.rest(2);
                continue;
            }
            // Half the time a reward is preferred when there is one; otherwise any choice on the
            // screen will do, so that claims are frequent without being the only thing tried.
            const std::string name = phone.canTap("Collect") && random.unit() < 0.5f
                                         ? "Collect"
                                         : names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            // Half of the taps leave just 0.05 for the answer, so the next touch often comes while
            // something is still under way.
            if (phone.canTap(name)) phone.tap(name, random.unit() < 0.5f ? 0.05 : 1);
            if (random.between(0, 12) == 0) phone.press(Key::Back);
        }
        // However deep the player has got, twelve steps back must be enough to reach the main
        // menu. The story lists the taps that led there.
        for (int i = 0; i < 12 && !phone.canTap("playButton"); ++i) {
            if (phone.canTap("next")) phone.tap("next");  // a bag stays until it has been seen
            phone.press(Key::Back), phone.rest(2);
        }
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << " after " << story;
        // The link must work again before the two sides are compared, or the phone could not catch
        // up.
        phone.link->weather() = {};
        phone.rest(5);  // what was counted while the link was cut comes with the next one
        const auto& known = phone.onServer().get<User>().courseMastery;
        ASSERT_TRUE(known && phone.user()->courseMastery) << story;
        // Compares everything that is written out, so a claim booked on one side only shows up
        // whichever field it touched.
        EXPECT_EQ(writeJson(*phone.user()->courseMastery), writeJson(*known)) << story;
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }
}
