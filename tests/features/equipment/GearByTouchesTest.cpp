/*
 * These tests drive the whole game by taps and swings and then compare three places: the cards on
 * the screen, the golfer on the course and the player's document on the server. The fixture gives
 * the player a club, a ball and a pin on the server and starts the game again so that it loads
 * them. Its helpers start from particular screens, so a test has to go home before it plays a
 * practice hole. The tests upgrade and equip, change their mind while the network hangs, swap a
 * club during a round and look at a putter's window.
 */
#include "../../play/Finger.h"
#include "../replay/Keeper.h"
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "features/equipment/ClubWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/bag/InventoryItemController.h"
#include "models/User.h"
#include "play/input/Golfer.h"
#include "play/states/GameState.h"

// What a player does with clubs and balls shows on their cards, in the next shot and in the player's document. It is
// the same everywhere, also after a hole and after the game has started anew.
using namespace Game;

namespace {

// The ids are what the documents and tables use, the names are what the cards show and what gets
// tapped.
constexpr const char *clubId = "driver_long_morning", *clubName = "Long Morning", *ballId = "marigold",
                     *ballName = "Marigold", *pinId = "compass_1", *pinName = "Compass";

// A phone with a player whose gear is known, and a finger that plays on it.
struct GearByTouches : testing::Test {
    Phone phone;
    // The finger needs frames to pass while it moves, and gets them from the phone. That is why
    // the phone is declared first.
    Finger finger{phone.world, [this] { phone.frame(); }};

    void SetUp() override {
        auto& user = phone.onServer().change<User>();
        // Enough for one upgrade with something left to check: 1000 coins less 150 make 850, and 5
        // cards less 3 make 2.
        user.globalProgress->virtualCoins = 1000;
        user.inventory->clubs[clubId] =
            std::make_shared<InventoryClub>(InventoryClub{.clubId = clubId, .level = 1, .upgradePoints = 5});
        user.inventory->balls[ballId] = std::make_shared<InventoryBall>(InventoryBall{.ballId = ballId, .quantity = 9});
        user.inventory->pins[pinId] = std::make_shared<InventoryPin>(InventoryPin{.pinId = pinId, .quantity = 9});
        // The gear was written straight into the server's document, past the running game, so the
        // game has to load it by starting again.
        phone.startAnew();
    }

    const InventoryClub& clubOnServer() { return *phone.onServer().get<User>().inventory->clubs.at(clubId); }
    // The figure of the card with this name, or nothing.
    std::string cardSays(const std::string& name) {
        // Other kinds of cards have no club and are passed over. If no card fits, the text is
        // empty, which equals no level and so fails a comparison.
        for (auto* card : phone.world.findAll<InventoryItemController>())
            if (card->clubProgressionItem() && card->clubProgressionItem()->getName() == name && card->inventoryClub())
                return std::to_string(card->inventoryClub()->level);
        return {};
    }
    bool opensTheBag() {
        phone.tap("bag");
        return phone.shows(bagInventoryScreen);
    }

    // The next shot is played with what the cards say, and the player's document says the same.
    void expectInPlay(int level) {
        SCOPED_TRACE("level " + std::to_string(level));
        const auto& tables = getService<InventoryServiceApi>();
        // The table for this very level, so a game that still plays with the values of level 1
        // after an upgrade is found out.
        const auto config = tables.getClubProgressionItem(clubId, level);
        // Only pins of this kind raise a club's figure, so the cast must succeed before the amount
        // can be used below.
        const auto pin = std::dynamic_pointer_cast<StatPinProgressionItem>(tables.getPinProgressionItem(pinId));
        ASSERT_TRUE(config && pin);
        const InventoryBag& bag = phone.onServer().get<User>().inventory->selectedBag();
        EXPECT_EQ(clubOnServer().level, level);
        EXPECT_TRUE(bag.selectedClubIds.contains(clubId));
        EXPECT_EQ(bag.selectedBallId, ballId);
        // The pin must sit in one place, neither missing nor worn twice.
        EXPECT_EQ(std::ranges::count(bag.selectedPinIds, pinId), 1);
        phone.play("practiceButton");
        ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
        const auto* golfer = phone.world.find<Golfer>();
        ASSERT_TRUE(golfer && golfer->inventoryBall);
        EXPECT_EQ(golfer->inventoryBall->ballId, ballId);
        // The loop compares only if it meets the club. Without this flag, a bag that lacks the
        // club would pass unnoticed.
        bool isInTheirBag = false;
        for (auto& club : golfer->clubBag->clubs)
            if (club->config() && club->config()->clubId == clubId) {
                isInTheirBag = true;
                // The golfer's accuracy must be the sum of the club's own at this level and what
                // the pin adds, which shows that both have reached the course.
                EXPECT_EQ(golfer->getClubStat(ClubStatType::Accuracy, club->config()),
                          float(config->accuracy) + pin->increaseClubAmount);
            }
        EXPECT_TRUE(isInTheirBag);
    }
    // The practice hole is over once its result is the current state.
    bool isHoled() const {
        return dynamic_cast<PracticeResultState*>(GameStateManager::instance()->getCurrentState()) != nullptr;
    }
    // Plays until the result shows, putting where the finger can putt and taking a full swing
    // elsewhere. The result is looked for before each shot, so the hole has to end within nine
    // shots to count.
    bool playsTheHole() {
        for (int shots = 0; shots < 10; ++shots) {
            phone.runUntil([&] { return finger.canAim() || finger.canPutt() || isHoled(); }, 60);
            if (isHoled()) return true;
            if (finger.canPutt()) {
                finger.putt();
            } else {
                finger.shoot();
                // The swing can begin only some time after the shot was started, and the game
                // needs frames until then.
                phone.runUntil([&] { return finger.canSwing(); }, 20);
                finger.swing();
            }
            phone.rest();
        }
        return false;
    }
};

}

// Follows one club, ball and pin from the bag to the hole, and once more after the game was
// killed.
TEST_F(GearByTouches, WhatIsChosenAndUpgradedIsPlayedWith) {
    ASSERT_TRUE(opensTheBag()) << phone.whatIsThere();
    EXPECT_EQ(cardSays(clubName), "1");
    phone.tap(clubName);
    ASSERT_TRUE(phone.shows(clubInfoModal)) << phone.whatIsThere();
    phone.tap("upgradeButton", 3);
    EXPECT_EQ(clubOnServer().level, 2);
    EXPECT_EQ(clubOnServer().upgradePoints, 2) << "three cards are used up";
    EXPECT_EQ(phone.onServer().get<User>().globalProgress->virtualCoins, 850);
    // The first upgrade took three of the five cards, and the next level can't be paid with the
    // two that remain.
    EXPECT_FALSE(phone.canTap("upgradeButton")) << "two cards are left";
    phone.tap("selectButton");
    ASSERT_TRUE(phone.shows(bagInventoryScreen)) << phone.whatIsThere();
    EXPECT_EQ(cardSays(clubName), "2");

    phone.tapText("inventory", "balls");
    phone.tap(ballName);
    phone.tap("selectButton");
    phone.tapText("game", "pins");
    phone.tap(pinName);
    phone.tap("equipButton");
    // The practice button is on the home screen, so the bag has to be left first.
    phone.tap("home");
    expectInPlay(2);
    EXPECT_TRUE(playsTheHole());

    // Nothing that the game held in memory survives this. What the cards and the golfer show
    // afterwards can only come from what was stored.
    phone.killAndStart();
    ASSERT_TRUE(opensTheBag());
    EXPECT_EQ(cardSays(clubName), "2");
    phone.tap("home");
    expectInPlay(2);
}

// The player chooses a ball, another one and the first one again, and doesn't wait for the server.
TEST_F(GearByTouches, TheLastChoiceCounts) {
    // The setup has already started the game, so this further ball needs another start to be seen.
    phone.onServer().change<User>().inventory->balls["dewdrop"] =
        std::make_shared<InventoryBall>(InventoryBall{.ballId = "dewdrop", .quantity = 9});
    phone.startAnew();
    ASSERT_TRUE(opensTheBag()) << phone.whatIsThere();
    phone.tapText("inventory", "balls");
    // From here the choices pile up without an answer, until the weather is set back below.
    phone.link->weather().isHanging = true;
    // The first and the last choice are the same ball. If the last were dropped as a repetition,
    // or an earlier answer were to win, Dewdrop would be left in the bag.
    for (const char* name : {ballName, "Dewdrop", ballName}) {
        phone.tap(name);
        phone.tap("selectButton", 3);
        phone.tap("goOnButton");
        phone.press(Key::Back);
    }
    phone.link->weather() = {};
    // Time for the held messages to arrive. Afterwards the server and the game must agree on the
    // ball.
    phone.rest(5);
    EXPECT_EQ(phone.onServer().get<User>().inventory->selectedBag().selectedBallId, ballId);
    EXPECT_EQ(phone.user()->inventory->selectedBag().selectedBallId, ballId);
}

// In a round, the club's panel opens the bag, and the next aim is the new club's. A kept shot has the club that hit it.
TEST_F(GearByTouches, InARoundThePlayerTakesAnotherClub) {
    phone.play("TournamentWidget");
    // The course may lie further down the list, so the list is dragged up until the row can be
    // tapped, at most twenty times.
    for (int i = 0; i < 20 && !phone.canTap("The Heron Nine"); ++i) phone.drag("tournaments", {0, -300});
    phone.tap("The Heron Nine");
    phone.tap("continueButton");
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 60)) << phone.whatIsThere();
    const auto& inHand = phone.world.find<Golfer>()->selectedClub;
    ASSERT_EQ(inHand->clubType, ClubType::Driver);
    // The round must begin with another driver, or the check after the change would prove nothing.
    EXPECT_NE(inHand->config()->clubId, clubId);
    phone.tap("clubButton");
    ASSERT_TRUE(phone.shows(bagInventoryInGame)) << phone.whatIsThere();
    phone.tap(clubName);
    ASSERT_TRUE(phone.shows(clubInfoModal)) << phone.whatIsThere();
    phone.tap("selectButton", 2);
    // Goes back through however many windows are still open, at most three, until the shot can be
    // played again.
    for (int i = 0; i < 3 && !phone.canTap("shootButton"); ++i) phone.press(Key::Back);
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }, 10)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("shootButton")) << phone.whatIsThere();
    EXPECT_EQ(phone.world.find<Golfer>()->selectedClub->config()->clubId, clubId);
    finger.shoot();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }, 10));
    finger.swing();
    ASSERT_TRUE(phone.runUntil(isFlying, 10)) << phone.whatIsThere();
    // The shot can be kept while the ball is flying, so the test waits for the flight and not for
    // the ball to rest.
    phone.tap("keepButton");
    ASSERT_TRUE(phone.runUntil([&] { return finger.canPlay(); }, 60)) << phone.whatIsThere();
    const auto kept = keptShots(phone);
    ASSERT_EQ(kept.size(), 1u);
    // The kept shot carries an inventory of its own, and the club must be in the bag of that one.
    EXPECT_TRUE(keptShot(phone, kept[0]->replayId)->inventory->selectedBag().selectedClubIds.contains(clubId));

    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    // The way from the round to the list of replays may lead over several screens, so it goes back
    // until the button is there.
    for (int i = 0; i < 5 && !phone.canTap("replaysButton"); ++i) phone.press(Key::Back);
    phone.tap("replaysButton");
    phone.tap("ReplaysRow", 5);
    phone.tap("watchButton");
    ASSERT_TRUE(phone.runUntil(isFlying, 60)) << phone.whatIsThere();
    EXPECT_EQ(phone.world.find<Golfer>()->selectedClub->config()->clubId, clubId) << "seen again with the first club";
}

TEST_F(GearByTouches, APuttersWindowLeavesOutWhatNoPutterHas) {
    ASSERT_TRUE(opensTheBag());
    phone.tap("First Light Putter");
    ASSERT_TRUE(phone.shows(clubInfoModal)) << phone.whatIsThere();
    // The accuracy is there to show that the window lists figures at all. Without it, an empty
    // window would pass the checks below.
    EXPECT_TRUE(phone.shows("inventory", "stat.accuracy"));
    for (const char* key : {"stat.top-spin", "stat.back-spin", "stat.draw"})
        EXPECT_FALSE(phone.shows("inventory", key)) << key;
}
