/*
 * Plays the game through a simulated phone and compares three views of the same gear: what the
 * screen shows, what the golfer uses and what the server's document holds. The fixture stocks the
 * server's user before the phone starts anew; its helpers then open pages, put pins on and reach
 * the first shot. The golfer and the window can be asked for only after reachesTheTee has
 * succeeded. The last test borrows the fixture for random touches and compares the same three once
 * everything has come to rest.
 */
#include "../../Switches.h"
#include "../../play/Finger.h"
#include "Phone.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/MasteryWindows.h"
#include "features/equipment/PinWindows.h"
#include "features/equipment/balls/BallChangeController.h"
#include "features/equipment/pins/BagInventoryPinController.h"
#include "features/equipment/pins/PinSlotItem.h"
#include "features/store/StoreWindows.h"
#include "models/User.h"
#include "play/modes/GolfGameModeBaseDriver.h"
#include "play/ui/AimSwingStateUI.h"

// Balls and pins are chosen by touches, in the bag and before a shot: the next shot has them, and so has the player's
// document.
using namespace Game;

namespace {

struct PinsByTouches : testing::Test {
    Phone phone;
    // Declared after phone, because it is built from phone.world and moves time on by
    // phone.frame().
    Finger finger{phone.world, [this] { phone.frame(); }};

    // The pins and the ball go into the server's document first, and startAnew comes last, so the
    // phone begins with them. Only ids and quantities are given here.
    void SetUp() override {
        auto& inventory = *phone.onServer().change<User>().inventory;
        for (auto& [id, quantity] : std::map<std::string, int>{
                 {"compass_1", 3}, {"compass_2", 1}, {"tailwind_2", 2}, {"candle_1", 1}, {"songbird_1", 4}})
            inventory.pins[id] = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = quantity});
        inventory.balls["marigold"] =
            std::make_shared<InventoryBall>(InventoryBall{.ballId = "marigold", .quantity = 9});
        phone.startAnew();
    }
    // Returns a copy, so a result kept in a variable still shows the old state after later
    // touches. An empty place is an empty string.
    std::vector<std::string> pinsOnServer() {
        return phone.onServer().get<User>().inventory->selectedBag().selectedPinIds;
    }
    // One entry for each active slot, with a space after every one, so three empty places read "-
    // - - " including the last space.
    std::string placesShow() {
        std::string pins;
        for (auto* slot : phone.world.findAll<PinSlotItem>())
            if (slot->isActive()) pins += slot->hasPinEquipped() ? slot->getPinEquipped()->pinId + " " : "- ";
        return pins;
    }
    // The assertion leaves only this helper, not the test that called it; a pin that could not be
    // put on is noticed there by the next check of the places.
    void putOn(const std::string& name) {
        phone.tap(name);
        ASSERT_TRUE(phone.shows(pinSelectModal)) << phone.whatIsThere();
        phone.tap("equipButton", 2);
    }
    // Gives a bool instead of asserting, so that the test itself can stop when the tee is not
    // reached.
    bool reachesTheTee() {
        phone.play("practiceButton");
        return phone.runUntil([&] { return finger.canAim(); }, 60);
    }
    // Looked up anew at each call and dereferenced without a check, so a game mode has to be
    // running.
    const Golfer& golfer() { return *GolfGameModeBaseDriver::running()->getGolfer(); }
    ShotAdjustWindowController& window() { return *phone.world.find<ShotAdjustWindowController>(); }
    // The button is touched only while the window is closed, so a test can go from one page to
    // another without leaving the window.
    void openPage(const char* text) {
        if (!window().isShowing) phone.tap("ballAdjustButton");
        phone.tapText("game", text);
    }
};

}

TEST_F(PinsByTouches, OnTheBagAreWornInTheNextShot) {
    phone.tap("bag");
    phone.tapText("game", "pins");
    EXPECT_EQ(placesShow(), "- - - ");
    putOn("Candle");
    putOn("Compass");
    EXPECT_EQ(placesShow(), "candle_1 compass_1 - ");
    EXPECT_EQ(pinsOnServer(), (std::vector<std::string>{"candle_1", "compass_1", ""}));

    // A second one of the kind is refused, and nothing changes.
    const auto before = pinsOnServer();
    // Found by its id, since a touch on "Compass" has led to compass_1 above. Cards without a pin
    // are passed over before their id is read.
    for (auto* card : phone.world.findAll<InventoryItemController>())
        if (card->isActive() && card->inventoryPin() && card->inventoryPin()->pinId == "compass_2")
            finger.tap(Element::on(card->node()));
    phone.rest();
    phone.tap("equipButton", 2);
    EXPECT_TRUE(phone.shows("pins", "has-stat-title")) << phone.whatIsThere();
    phone.tapText("common", "ok");
    EXPECT_EQ(pinsOnServer(), before);

    phone.tap("home");
    ASSERT_TRUE(reachesTheTee()) << phone.whatIsThere();
    // Places count as well as ids: the golfer must have the same order as the server, with the
    // empty third place.
    EXPECT_EQ(golfer().getEquippedPinIds(), before);
    const auto* club = golfer().selectedClub->config();
    // The two pins together add exactly 5 to the accuracy of the club itself.
    EXPECT_EQ(golfer().getClubStat(ClubStatType::Accuracy, club), float(club->accuracy + 5));
}

// A pin's own window leads on to the store screen, without the pin being put on.
TEST_F(PinsByTouches, LeadToTheShop) {
    phone.tap("bag");
    phone.tapText("game", "pins");
    phone.tap("Compass");
    phone.tap("storeButton", 2);
    EXPECT_TRUE(phone.shows(storeScreen)) << phone.whatIsThere();
}

TEST_F(PinsByTouches, BeforeAShotAreFeltInIt) {
    ASSERT_TRUE(reachesTheTee()) << phone.whatIsThere();
    std::vector<std::string> played;
    engine::Object listener;
    eventBus().Subscribe<BallSelectedEvent>(&listener, [&](const auto& event) { played.push_back(event.ballId); });

    int picks = 0;
    // Counts previews, so that the refresh below can be told from a touch: updateUI has to keep
    // the pick of Marigold without announcing it a second time.
    eventBus().Subscribe<SelectBallPreviewEvent>(&listener, [&](const auto&) { ++picks; });

    openPage("ball");
    phone.tap("Marigold", 0.1);
    phone.world.find<BallChangeController>()->updateUI();  // as when some balls have come meanwhile
    phone.rest();
    EXPECT_EQ(picks, 1);
    EXPECT_EQ(phone.textOf("selectedBallText"), "Marigold");
    EXPECT_EQ(golfer().inventoryBall->ballId, "basic") << "picked only";
    phone.tap("equipButton", 2);
    EXPECT_EQ(golfer().inventoryBall->ballId, "marigold");
    EXPECT_EQ(phone.onServer().get<User>().inventory->selectedBag().selectedBallId, "marigold");
    EXPECT_EQ(played, std::vector<std::string>{"marigold"});
    EXPECT_EQ(window().getCurrentView(), ShotAdjustWindowController::AimSwingStateView::spinAdjust);

    // Taken after the ball has changed, so that the differences below come from the pin alone.
    const float power = golfer().getBallStat(BallStatType::PowerMulti);
    openPage("pins");
    putOn("Tailwind");
    EXPECT_EQ(placesShow(), "tailwind_2 - - ");
    EXPECT_GT(golfer().getBallStat(BallStatType::PowerMulti), power);

    // In practice the next shot may have others.
    phone.tap("closeButton");
    finger.shoot();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }));
    finger.swing();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim() || finger.canPutt(); }, 60));
    // The rest is then skipped, as the pins page is opened from the window before a full shot.
    if (!finger.canAim()) return;  // it lies on the green, where nobody spins a ball
    openPage("pins");
    // Relies on the first slot found being the one that holds tailwind_2.
    finger.tap(Element::on(phone.world.find<PinSlotItem>()->node()));
    phone.rest();
    phone.tap("unequipButton", 2);
    EXPECT_EQ(placesShow(), "- - - ");
    EXPECT_FLOAT_EQ(golfer().getBallStat(BallStatType::PowerMulti), power);
}

// What the bag shows is what the server has, and the dot of the mastery pin goes once it has been looked at.
TEST_F(PinsByTouches, TheBagsPageIsRightOnEachVisit) {
    phone.tap("bag");
    phone.tapText("game", "pins");
    phone.tapText("inventory", "balls");
    phone.tapText("game", "pins");
    // Emptied on the server alone, after the phone has loaded its pins, so the phone still offers
    // Candle and only the server can refuse it. The place has to be empty again afterwards.
    phone.onServer().change<User>().inventory->pins.at("candle_1")->quantity = 0;
    putOn("Candle");
    EXPECT_EQ(placesShow(), "- - - ") << "the server has refused it";

    int told = 0;
    engine::Object listener;
    // By now the pins page has been opened twice. If each visit left a listener of its own behind,
    // one change of tab could be told twice.
    eventBus().Subscribe<PinSortUpdateEvent>(&listener, [&](const auto&) { ++told; });
    phone.tapText("pins", "tab-props");
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(phone.findsText("Songbird"));

    // Kept across the visit to the mastery screen, so the same page has to be there after Back.
    // The dot counts as gone when no element of that name is found below it.
    const Node* page = &phone.world.find<BagInventoryPinController>()->node();
    auto hasDot = [&] {
        for (auto* element : page->findAllBelow<Element>())
            if (element->node().name() == "masteryPinGrowl") return true;
        return false;
    };
    EXPECT_TRUE(hasDot()) << "they have never seen it";
    phone.tapText("pins", "mastery-about");
    ASSERT_TRUE(phone.shows(courseMasteryScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    phone.rest(2);
    EXPECT_FALSE(hasDot());
}

// Where a hole is played with what it began with, the window says so.
TEST_F(PinsByTouches, SettledOnesAreToldInWords) {
    ASSERT_TRUE(reachesTheTee()) << phone.whatIsThere();
    auto& gear = GolfGameModeBaseDriver::running()->gear();
    // Publishes the ball and pins that the golfer already has, so only the flag changes, not the
    // gear.
    auto settle = [&](bool isSettled) {
        gear.publishSelectedGamePlayBallEvent(golfer().inventoryBall, isSettled);
        gear.publishSelectedGamePlayPinEvent(golfer().equippedPins, isSettled);
        phone.rest();
    };
    openPage("ball");
    settle(true);
    EXPECT_TRUE(phone.shows("game", "settled"));
    phone.tapText("game", "ball");
    EXPECT_EQ(window().getCurrentView(), ShotAdjustWindowController::AimSwingStateView::spinAdjust);
    openPage("pins");
    EXPECT_TRUE(phone.shows("game", "settled"));
    // Plain touches instead of putOn, which would demand that pinSelectModal opens. The places
    // must stay empty whatever the touches do.
    phone.tap("Candle");
    phone.tap("equipButton", 2);
    EXPECT_EQ(placesShow(), "- - - ");
    phone.press(Key::Back);
    settle(false);
    EXPECT_FALSE(phone.shows("game", "settled"));
    openPage("ball");
    EXPECT_EQ(window().getCurrentView(), ShotAdjustWindowController::AimSwingStateView::ballChange);
}

// A player who cannot decide: whatever they touch before the shot, golfer, bag and server agree in the end.
// RANDOM_USE="4711 1" ./test RandomUse plays that one again.
TEST(RandomUse, BeforeAShot) {
    // Without the switch, players 0 and 1 are tried. With "4711 1" the loop runs once, for seed
    // 4711.
    int first = 0, count = 2;
    switches::randomUse.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("player " + std::to_string(seed));
        // Made before SetUp, so that errors logged while the phone starts count too.
        LogCapture log;
        Random random{std::uint64_t(seed)};
        // Makes the fixture usable as a plain object inside a loop. TestBody is pure virtual in
        // testing::Test and needs a body, and SetUp must be called by hand, since the framework
        // does not run this object.
        struct Indecisive : PinsByTouches {
            void TestBody() override {}
            using PinsByTouches::SetUp;
        } player;
        player.SetUp();
        Phone& phone = player.phone;
        ASSERT_TRUE(player.reachesTheTee()) << phone.whatIsThere();
        std::string story;
        for (int step = 0; step < 60; ++step) {
            auto names = phone.choices();
            // Without these two the player neither leaves the hole nor takes the shot, so golfer,
            // bag and server can still be compared at the end.
            std::erase_if(names, [](const std::string& name) { return name == "exitButton" || name == "shootButton"; });
            if (names.empty()) {
                phone.rest();
                continue;
            }
            // Needs a range that excludes its upper end: with 5 names the index runs from 0 to 4.
            // A step that taps draws two numbers, and another draw in between would change what a
            // known seed plays.
            const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            // About four touches in ten are followed after 0.05 instead of 1, so that the next one
            // can come while the last is still at work.
            phone.tap(name, random.unit() < 0.4f ? 0.05 : 1);
        }
        // Closes whatever the random touches left open, in at most 12 tries, until the shot can be
        // taken again.
        for (int i = 0; i < 12 && !phone.canTap("shootButton"); ++i)
            phone.canTap("closeButton") ? phone.tap("closeButton") : phone.rest();
        ASSERT_TRUE(player.finger.canAim()) << phone.whatIsThere() << " after " << story;
        // Gives late changes time to arrive before the golfer is compared with the server.
        phone.rest(2);
        const InventoryBag& bag = phone.onServer().get<User>().inventory->selectedBag();
        EXPECT_EQ(player.golfer().inventoryBall->ballId, bag.selectedBallId) << story;
        EXPECT_EQ(player.golfer().getEquippedPinIds(), bag.selectedPinIds) << story;
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line << " after " << story;
    }
}
