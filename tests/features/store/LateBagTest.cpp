/*
 * Checks what becomes of a bag whose answer from the server comes late, after the player has gone
 * on to another screen. Each Source brings a fresh Player up to the tap that asks the server; that
 * tap is made while the link hangs, the player leaves, and the answer is let through afterwards.
 * Player counts the bag windows as they open, so the tests can tell none, one and two apart. The
 * last test leaves two requests open at the same time.
 */
#include "../../PhoneHands.h"
#include "../../account/SkipTutorial.h"
#include "../tournaments/ReachedGoal.h"
#include "core/services/ServiceLocator.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/Deeds.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/PromoCodeServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "features/store/shop/StoreScreenController.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "models/FeatureRecords.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// A phone past the tutorial with a full wallet, which counts the bag windows from its start.
struct Player : Phone {
    Player() {
        // Calls that go straight to an instance() or a service, and not through a tap, need this
        // phone's world to be entered first.
        World::Scope inHand(world);
        GolfFTUEManager::instance()->debugMarkAllStepsComplete();
        // Counts when a window opens, not whether it is open at the end, so a bag shown twice is
        // noticed even if both windows are closed again.
        UIManager::instance()->getUILayer(LayerType::Popups)->onViewShow.subscribe(&eyes, [this](UIView* window) {
            bags += window->path == openMysteryRewardsModal;
        });
        asServer([](ServerCall& call) {
            auto& wallet = *call.player.change<User>().globalProgress;
            wallet.virtualCoins = 50'000, wallet.premium = 5000;
            call.sideband().globalProgress = std::make_shared<GlobalProgress>(wallet);
        });
        rest(2);
    }
    void follow(const char* link) {
        World::Scope inHand(world);
        FlowManager::instance()->loadHyperlink(link).ifPossible();
        rest(2);
    }
    // Goes only as far as choosing the first item of the type; paying is left to the tap on
    // "price". The store has to be opened first, since its window is looked up among the popups.
    void buy(const char* type) {
        tap("store", 2);
        World::Scope inHand(world);
        auto* store = UIManager::instance()->getUILayer(LayerType::Popups)->getView<StoreScreenController>();
        store->choose(getService<StoreServiceApi>().getItemsByStoreType(type).at(0));
        rest(2);
    }
    void winBag(Duration left) {
        asServer([&](ServerCall& call) {
            // The qualified name is needed, as this method hides the free function of the same
            // name.
            EXPECT_TRUE(Game::winBag(call, {BagType::silver, 1}));
            const auto& bags = call.player.change<User>().mysteryBoxUserData;
            // Sets the bag in the first slot to open after the given time: with -1s it is ready at
            // once, with 1h it has to be paid for to open early.
            bags->entries[0]->locked = false, bags->entries[0]->openTime = call.server.now() + left;
            call.sideband().mysteryBoxUserData = bags;
        });
    }
    // Closes what home shows.
    void lookAtHome() {
        // Ends after three looks in a row without a "next" button. A tap sets the count to 0 and
        // the loop step makes it 1, so two quiet looks are enough after a window was closed.
        for (int quiet = 0; quiet < 3; ++quiet, rest(1))
            if (canTap("next")) tap("next", 2), quiet = 0;
        EXPECT_TRUE(canTap("playButton")) << whatIsThere();
    }
    int bags = 0;  // that were shown
    Object eyes;
};

RewardItem oneBag() {
    RewardItem bag;
    bag.clubPackIds = {"reward.clubPack.highest-unlocked-tier.silver"};
    return bag;
}

// One way to a bag. prepare brings the player to the right screen or state, and taps must hold at
// least one button, since the last one is made apart from the others.
struct Source {
    const char* name;
    std::function<void(Player&)> prepare;
    std::vector<std::string> taps;  // the last one asks the server
};
const std::vector<Source> sources{
    {"the free bag", [](Player&) {}, {"FreeRewardsButton", "claimReward"}},
    {"the chest of pins",
     [](Player& ada) {
         // Fills the chest on the server beforehand, so that the tap on its button can ask for the
         // bag.
         ada.asServer([](ServerCall& call) {
             Reward pins;
             pins.pinsEarned = 10;
             giveReward(call, pins);
         });
     },
     {"FreeRewardsButton", "button"}},
    {"a slot", [](Player& ada) { ada.winBag(Duration(-1s)); }, {"bagButton"}},
    {"a slot opened early", [](Player& ada) { ada.winBag(Duration(1h)); }, {"bagButton", "priceButton"}},
    {"a bag from the store", [](Player& ada) { ada.buy(StoreItemType::CLUB_PACK); }, {"price"}},
    {"an offer", [](Player& ada) { ada.buy(StoreItemType::SPECIAL_OFFER); }, {"price"}},
    {"the season",
     [](Player& ada) {
         ada.asServer([](ServerCall& call) {
             RewardedItem points;
             points.rewardSeasonPoints = 300;
             giveReward(call, points);
         });
         ada.follow("season");
     },
     {"collectAll"}},
    {"a challenge's goal",
     [](Player& ada) {
         ada.asServer([](ServerCall& call) { reachGoal(call, Reward(oneBag())); });
         ada.follow("tournaments/challenge/whisper_sprint");
     },
     {"claimRewardButton"}},
    {"a gift",
     [](Player& ada) {
         ada.asServer([](ServerCall& call) {
             auto grant = std::make_shared<AdminRewardGrant>();
             grant->reason = GrantReason::adminGrant, grant->messageBody = "For your patience";
             addGrant(call, grant, Reward(oneBag()));
         });
         ada.follow("news");
         ada.tapText("news", "adminGrant-header");
     },
     {"Collect"}},
    {"a code",
     [](Player& ada) {
         // The window is opened directly, without a tap, so the world has to be entered here too.
         World::Scope inHand(ada.world);
         (void)loadWindow(promoCodeScreen);
         ada.rest(1);
         ada.write("inputField", "FIRSTLIGHT");
     },
     {"submitButton"}},
};

}

// The player goes on without waiting for the answer, and is told at home what they have got.
TEST(LateBag, IsShownAtHomeOnce) {
    for (auto& source : sources) {
        SCOPED_TRACE(source.name);
        // A new player for each source, so that bags starts at 0 and nothing is left over from the
        // one before.
        Player ada;
        source.prepare(ada);
        // Makes all taps but the last; a source with a single tap skips this loop.
        for (std::size_t i = 0; i + 1 < source.taps.size(); ++i) ada.tap(source.taps[i], 2);
        // Set after the preparing taps, which still need their answers, and before the one whose
        // answer is to be late.
        ada.link->weather().isHanging = true;
        ada.tap(source.taps.back(), 6);
        EXPECT_TRUE(ada.canTap("goOnButton")) << ada.whatIsThere();
        ada.tap("goOnButton", 1);
        goBackTo(ada);
        ada.tap("bag", 2);
        // Lets the answer through while the player is on another screen, where it must not open a
        // window. Only the way home may do that.
        ada.link->weather() = {};
        ada.rest(6);
        EXPECT_EQ(ada.bags, 0) << "elsewhere";
        ada.tap("home", 2);
        ada.lookAtHome();
        // Exactly one: 0 would mean that the bag was lost on the way, 2 that it was shown again.
        EXPECT_EQ(ada.bags, 1);
    }
}

// Both were asked for before the first answer came, and the player waits at home.
TEST(LateBag, TwoAreShownOneAfterTheOther) {
    Player ada;
    ada.buy(StoreItemType::CLUB_PACK);
    ada.link->weather().isHanging = true;
    ada.tap("price", 6);
    ada.tap("goOnButton", 1);
    goBackTo(ada);
    // The link is still hanging, so this second request goes out while the first is unanswered.
    ada.tap("FreeRewardsButton", 2);
    ada.tap("claimReward", 6);
    ada.tap("goOnButton", 1);
    goBackTo(ada);
    ada.link->weather() = {};
    ada.rest(2);
    // Closes the first bag's windows, which makes room for the second, and waits long enough for
    // it to appear.
    ada.lookAtHome();
    EXPECT_EQ(ada.bags, 2);
}
