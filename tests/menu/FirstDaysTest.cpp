/*
 * Plays early days of a player on a simulated phone. The server's data is set first and the game
 * is started again afterwards, so that it begins with that data. Two of the tests keep a Diary,
 * which gathers views, taps and commands in one text, so their order is tested as well as their
 * presence. The third tries points at the edges of a wide screen instead.
 */
#include <regex>

#include "FollowTheHand.h"
#include "account/SkipTutorial.h"
#include "engine/device/Device.h"
#include "engine/interface/PointerInput.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/server/Rewards.h"
#include "server/GameServer.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// What a player sees at home and does there, what their game asks the server, and what the server knows of them: one
// list.
struct Diary {
    Phone& phone;
    std::string day;

    // The callback writes into this object, so the destructor has to take it away again. A phone
    // has one such callback: a second Diary on the same phone would take the place of the first.
    explicit Diary(Phone& phone) : phone(phone) {
        phone.way.isAsked = [this](const std::string& message) {
            // Finds the commands in the raw text of a message: "type":"SelectClubCommand" is
            // written as SelectClub, and types that begin with Log are passed over. Several
            // commands in one message give a line each, in their order.
            static const std::regex command(R"re("type":"(?!Log)(\w+)Command")re");
            for (std::sregex_iterator it(message.begin(), message.end(), command), end; it != end; ++it)
                write("  asks: " + (*it)[1].str());
        };
    }
    ~Diary() { phone.way.isAsked = nullptr; }

    // From here on: after a start, the interface is another one.
    void watch() {
        World::Scope inHand(phone.world);
        for (auto type : {LayerType::Screen, LayerType::Popups, LayerType::FTUE, LayerType::Notification}) {
            UILayer& layer = *UIManager::instance()->getUILayer(type);
            // A view that already stands there is written at once, as the subscription below tells
            // only of those shown from now on.
            if (const UIView* view = layer.getCurrentView()) sees(*view);
            layer.onViewShow.subscribe(&layer, [this](UIView* view) { sees(*view); });
        }
    }
    void taps(const std::string& name) {
        const std::string line = "taps " + name;
        // The same tap twice in a row gives one line, so the number of cards in a bag does not
        // matter. A view or command in between makes the line appear again, as with "taps next"
        // around the SelectClub lines. The line is written before the tap, so what the tap causes
        // stands under it.
        if (!day.ends_with(line + "\n")) write(line);  // card after card
        phone.tap(name, 2);
    }
    void write(const std::string& line) { day += line + "\n"; }

private:
    // Keeps what follows the last slash. A path without one stays whole, because npos + 1 is 0.
    void sees(const UIView& view) { write("sees " + view.path.substr(view.path.rfind('/') + 1)); }
};

// Asks the server's user and not the game's, so it tells whether the commands took effect there. A
// user without rewards counts as having 0 to claim.
std::string stateOf(Phone& phone) {
    const User& user = phone.onServer().get<User>();
    return "has " + std::to_string(user.mysteryBoxUserData->entries.size()) + " bags, " +
           std::to_string(user.rewards ? user.rewards->rewardsToClaim.size() : 0) + " rewards to claim";
}

}

// No window, no offer, no notice: the first bag with the hand on it, and the flag.
TEST(FirstDays, LeadFromTheFirstBagToAMatch) {
    Phone ada({.player = Phone::Player::IsNew});
    ada.asServer([](ServerCall& call) {  // the first match has been played
        knowTheGame(call.player.change<User>());
        // A bag is won only if there is none yet, as the script below expects exactly one.
        if (call.player.get<User>().mysteryBoxUserData->entries.empty())
            EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
    });
    ada.killAndStart();
    Diary first(ada);
    first.watch();
    ada.rest(5);
    first.write(stateOf(ada));
    // Follows the hand until it points at nothing. The bound of 40 makes a lesson that goes in
    // circles end in a failed comparison instead of running forever.
    for (int taps = 0; taps < 40; ++taps) {
        const char* next = pointedAt(ada);
        if (!next) break;
        first.taps(next);
    }
    ada.rest(5);
    first.write(stateOf(ada));
    EXPECT_TRUE(ada.canTap("qSchoolCard")) << ada.whatIsThere();
    for (const char* way : {"playButton", "headToHeadButton", "playFlag"}) first.taps(way);
    // The bag is tapped twice: the first time its unlocking is started, the second time it is sped
    // up and opened. So the count goes from 1 bag to 0.
    EXPECT_EQ(first.day, R"(sees MainMenuScreen
sees TapMysteryBagFTUE
has 1 bags, 0 rewards to claim
taps tapBag
sees MysteryBoxUnlockModal
sees MysteryBagModalFTUE
taps flagButton
  asks: UnlockMysteryBox
  asks: UpdateClientSettings
sees TapMysteryBagFTUE
taps tapBag
sees MysteryBoxUnlockModal
sees MysteryBagModalFTUE
taps priceButton
  asks: SpeedUpMysteryBox
  asks: UpdateClientSettings
sees OpenMysteryRewardsModal
taps next
  asks: SelectClub
  asks: SelectClub
  asks: SelectClub
  asks: SelectClub
taps next
has 0 bags, 0 rewards to claim
taps playButton
sees ModeSelectScreen
taps headToHeadButton
sees TourSelectionScreen
taps playFlag
sees LoadingVsMatch
)");
}

// On a wide screen the interface is a column in the middle. What stands beside that is dark, too, and takes no touch.
TEST(FirstDays, TheFirstBagIsAllThatCanBeTappedOnAWideScreen) {
    struct Wide final : Device {
        Screen screen() const override { return {.width = 1920, .height = 1080}; }
    };
    Phone ada({.device = std::make_shared<Wide>(), .player = Phone::Player::IsNew});
    ada.asServer([](ServerCall& call) {
        knowTheGame(call.player.change<User>());
        if (call.player.get<User>().mysteryBoxUserData->entries.empty())
            EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
    });
    ada.killAndStart();
    for (const char* pointedAt : {"tapBag", "flagButton"}) {
        ASSERT_TRUE(ada.runUntil([&] { return ada.canTap(pointedAt); })) << ada.whatIsThere();
        World::Scope inHand(ada.world);
        // Fetched anew for each target, since the tap at the end of the loop may bring another
        // view.
        const UIView* lesson = UIManager::instance()->getUILayer(LayerType::FTUE)->getCurrentView();
        ASSERT_TRUE(lesson);
        // One column of points 2 from each edge, with y from 2 to 1052 in steps of 30: 36 points
        // on each side.
        for (const float x : {2.0f, 1918.0f})
            for (float y = 2; y < 1080; y += 30) {
                const Node* touched = ada.world.part<PointerInput>().nodeAt({x, y});
                // Hitting nothing fails, too: the dark margin has to catch the touch itself, not
                // merely have no button there.
                EXPECT_TRUE(touched && touched->isInside(lesson->node())) << pointedAt << " " << x << "," << y;
            }
        ada.tap(pointedAt, 2);
    }
}

// The message of the day, a bag that is ready, and above the flag what runs today.
TEST(FirstDays, TheSecondOneBeginsWithABag) {
    Phone ada;
    ada.asServer([](ServerCall& call) {
        EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
        auto& bag = *call.player.change<User>().mysteryBoxUserData->entries[0];
        // The bag is on its way with three hours to go. The thirty frames of 3600 below go well
        // past that, so it is ready at the next start, and a day has gone by.
        bag.locked = false, bag.openTime = call.server.now() + 3h;
    });
    for (int hour = 0; hour < 30; ++hour) ada.world.frame(3600);
    ada.killAndStart();
    Diary second(ada);
    second.watch();
    ada.rest(5);
    second.write(stateOf(ada));
    while (ada.canTap("closeButton")) second.taps("closeButton");  // what came by itself
    EXPECT_TRUE(ada.runUntil([&] { return ada.canTap("MiniGamesToaster"); }, 60)) << ada.whatIsThere();
    second.taps("bagButton");
    while (ada.canTap("next")) second.taps("next");
    second.write(stateOf(ada));
    for (const char* way : {"playButton", "headToHeadButton", "playFlag"}) second.taps(way);
    // Neither an unlock nor a speed-up is asked for here, as the bag was ready: a single claim
    // opens it.
    EXPECT_EQ(second.day, R"(sees MainMenuScreen
sees MOTDModal
has 1 bags, 0 rewards to claim
taps closeButton
  asks: UpdateMessagingState
taps bagButton
  asks: ClaimMysteryBoxReward
sees OpenMysteryRewardsModal
taps next
  asks: SelectClub
  asks: SelectClub
  asks: SelectClub
  asks: SelectClub
taps next
has 0 bags, 0 rewards to claim
taps playButton
sees ModeSelectScreen
taps headToHeadButton
sees TourSelectionScreen
taps playFlag
sees LoadingVsMatch
)");
}
