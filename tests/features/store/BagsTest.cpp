/*
 * Opens bags in all the ways a player can: in the first lesson, after a wait, by way of the store,
 * from a window that is already open, and at random. The tests first put a bag into the server's
 * document with winBag() or change its wait there, then touch the phone. Afterwards they compare
 * the number of bags and gems, mostly as the server has them, with what was there before. A bag
 * that opens has to leave the document once, and gems may be taken only while its wait lasts.
 */
#include "../../FollowTheHand.h"
#include "../../RandomUser.h"
#include "../../account/SkipTutorial.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/States.h"
#include "engine/input/Input.h"
#include "features/ads/film/FilmPlayer.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/StoreWindows.h"
#include "features/store/server/Rewards.h"
#include "features/store/shop/StoreScreenController.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

using Lessons = GolfFTUEManager;

// Counts what the server has kept, not the phone's copy, so a bag that only seems to be gone is
// still counted.
std::size_t bagsOf(Phone& phone) { return phone.onServer().get<User>().mysteryBoxUserData->entries.size(); }

// A player who has just won the first match, and sees home for the first time.
struct Newcomer : Phone {
    Newcomer() : Phone(Options{.player = Player::IsNew}) {
        asServer([](ServerCall& call) {
            knowTheGame(call.player.change<User>());
            finishQSchool(call.server, call.player);  // the free bag is open to the player
            // Wins a bag only if there is none yet, so the player has something to open either
            // way.
            if (call.player.get<User>().mysteryBoxUserData->entries.empty())
                EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
        });
        // Gems and clubs are noted before the new start, so that a test can tell later what the
        // bag has cost and brought.
        gems = user()->globalProgress->premium;
        clubs = user()->inventory->clubs.size();
        // The game starts again with the document that was just changed, so home is what the
        // player sees first.
        killAndStart();
        rest(2);
    }
    bool knowsAll() {
        // The question below names no phone, so this phone's world is taken in hand for as long as
        // it is asked.
        World::Scope inHand(world);
        return Lessons::knowsAll();
    }
    std::int64_t gems = 0;
    std::size_t clubs = 0;
};

}

TEST(Bags, TheFirstOneIsOpenedByTouchesAloneAndSurvivesAKill) {
    constexpr int lessons = 4;
    // With 0 the game is never killed, as taps are counted from 1. The other rounds kill it once,
    // after tap 1 to 5.
    for (int killAfter = 0; killAfter <= lessons + 1; ++killAfter) {
        SCOPED_TRACE("killed after tap " + std::to_string(killAfter));
        Newcomer ada;
        EXPECT_TRUE(ada.canTap("tapBag")) << ada.whatIsThere();
        EXPECT_FALSE(ada.canTap("playButton")) << "all else is dark";
        int taps = 0;
        // The tap has been made when the body runs, so taps + 1 is its number: for killAfter 3 the
        // game ends when taps is 2. The loop is over when the hand shows nothing more to touch; 40
        // taps mean that it never did.
        for (; taps < 40 && followsTheHand(ada); ++taps)
            if (taps + 1 == killAfter) ada.killAndStart(), ada.rest(2);
        EXPECT_LT(taps, 40);
        ada.rest(2);
        EXPECT_EQ(bagsOf(ada), 0u) << ada.whatIsThere();
        EXPECT_TRUE(ada.knowsAll());
        EXPECT_TRUE(ada.canTap("playButton")) << ada.whatIsThere();
        const User& document = ada.onServer().get<User>();
        // The phone and the server must agree on the gems, even when a kill came between the tap
        // and the answer.
        EXPECT_EQ(document.globalProgress->premium, ada.user()->globalProgress->premium);
        EXPECT_LT(document.globalProgress->premium, ada.gems);
        EXPECT_GE(document.globalProgress->premium, ada.gems - 12) << "they have paid once";
        EXPECT_GT(ada.user()->inventory->clubs.size(), ada.clubs);
        // What follows looks at the time after the lessons and is the same for each round, so only
        // the one without a kill goes on.
        if (killAfter) continue;
        ada.killAndStart();
        ada.rest(2);
        EXPECT_TRUE(ada.knowsAll() && ada.canTap("playButton")) << "each lesson comes once";

        ada.tap("FreeRewardsButton", 2);
        ada.tap("claimReward", 2);
        EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
        while (ada.canTap("next")) ada.tap("next");
        EXPECT_FALSE(ada.canTap("claimReward")) << "the next free bag takes its time";
    }
}

TEST(Bags, AnotherOneOpensAfterItsTimeWithoutAPrice) {
    Phone ada;
    // Two bags, so that one is left when the other has been opened.
    for (int i = 0; i < 2; ++i) ada.asServer([](ServerCall& call) { EXPECT_TRUE(winBag(call, {BagType::bronze, 1})); });
    const auto gems = ada.user()->globalProgress->premium;
    ada.tapText("common", "label-tap-to-unlock");
    ada.tap("flagButton", 2);
    // Each frame is a second longer than an hour, so 10,803 seconds pass, a little more than three
    // hours.
    for (int hour = 0; hour < 3; ++hour) ada.world.frame(3601);
    ada.rest(15);
    ada.tapText("common", "open-imperative");
    EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(bagsOf(ada), 1u);
    EXPECT_EQ(ada.user()->globalProgress->premium, gems);
}

// The player went for gems, and meanwhile the time was over.
TEST(Bags, OneThatIsReadyAfterTheWayThroughTheStoreCostsNothing) {
    Phone ada;
    ada.asServer([](ServerCall& call) {
        EXPECT_TRUE(winBag(call, {BagType::silver, 1}));
        User& user = call.player.change<User>();
        auto& bag = *user.mysteryBoxUserData->entries[0];
        // The wait has 40 seconds left when the player goes to the store, and the 45 seconds of
        // rest there outlast it.
        bag.locked = false, bag.openTime = call.server.now() + 40s;
        // Without gems the price cannot be paid, and the button leads to the window that offers
        // more.
        user.globalProgress->virtualCoins = 500'000, user.globalProgress->premium = 0;
        // A copy of its own, so that later changes to the document's sums do not reach into what
        // is sent.
        call.sideband().globalProgress = std::make_shared<GlobalProgress>(*user.globalProgress);
    });
    ada.tap("bagButton");
    ada.tap("priceButton");
    ASSERT_TRUE(ada.shows(oocModal)) << ada.whatIsThere();
    ada.tap("getMoreButton");
    ASSERT_TRUE(ada.shows(storeScreen));
    ada.rest(45);
    World::Scope inHand(ada.world);
    auto* store = UIManager::instance()->getUILayer(LayerType::Popups)->getView<StoreScreenController>();
    store->choose(getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::PREMIUM_PACK).at(0));
    ASSERT_TRUE(ada.shows(confirmPurchaseModal));
    ada.tap("price", 6);
    EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(bagsOf(ada), 0u);
    const auto& pack = *getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::PREMIUM_PACK).at(0);
    // The player had no gems, so all that the pack brings must still be there. A price taken after
    // the purchase would leave less.
    EXPECT_GE(ada.user()->globalProgress->premium, pack.metadata->quantity) << "there may be some in the bag, too";
}

// The wait may end before the window opens or while it is open: its button opens the bag for nothing.
TEST(Bags, OneWhoseTimeIsOverOpensFromItsWindow) {
    constexpr Duration longWait = 3h;
    // Each case ends the wait at another moment: before the window is asked for, while it loads,
    // while it is open, and by news from the server.
    const struct {
        const char* name;
        Duration left;     // when the window is asked for
        double lookedAt;   // seconds, before the button is tapped
        bool isHurriedUp;  // meanwhile, by the server
    } cases[] = {{"over before", Duration(-1s), 1, false},
                 {"over while the window opens", std::chrono::milliseconds(60), 1, false},
                 {"over while it stands there", Duration(3s), 5, false},
                 {"over by what the server says", longWait, 1, true}};
    for (auto& each : cases) {
        SCOPED_TRACE(each.name);
        Phone ada;
        // The first call wins the bag, a later one only moves the end of its wait. The sideband
        // carries the bags along, so the phone hears of the new time as well.
        const auto setWait = [&](Duration left) {
            ada.asServer([&](ServerCall& call) {
                if (bagsOf(ada) == 0) ASSERT_TRUE(winBag(call, {BagType::silver, 1}));
                const auto& bags = call.player.change<User>().mysteryBoxUserData;
                bags->entries[0]->locked = false, bags->entries[0]->openTime = call.server.now() + left;
                call.sideband().mysteryBoxUserData = bags;
            });
        };
        const auto gems = ada.user()->globalProgress->premium;
        constexpr Duration untilTheWindow = 500ms;  // `happens` waits that long
        // A wait of 60 ms is set as 560 ms, so that 60 are left when the window is asked for. The
        // long wait needs nothing added, since the server ends it later.
        setWait(each.left + (each.left == longWait ? Duration() : untilTheWindow));
        {
            World::Scope inHand(ada.world);
            loadWindow(mysteryBoxUnlockModal, 0);
        }
        EXPECT_TRUE(ada.shows(mysteryBoxUnlockModal));
        // The window is open with three hours to go, and now the end lies a second back.
        if (each.isHurriedUp) setWait(Duration(-1s));
        ada.rest(each.lookedAt);
        EXPECT_FALSE(ada.canTap("priceButton")) << "nothing is left to pay for";
        ada.tap("flagButton", 2);
        EXPECT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
        EXPECT_EQ(bagsOf(ada), 0u);
        // Not equal but at least as many, as the bag itself may hold gems.
        EXPECT_GE(ada.user()->globalProgress->premium, gems);
    }
}

// The player has the cards, and only the answer that lists them cannot be read.
TEST(Bags, OneThatDoesNotOpenIsTold) {
    Phone ada;
    ada.asServer([](ServerCall& call) {
        EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
        call.player.change<User>().mysteryBoxUserData->entries[0]->locked = false;
    });
    // The list becomes the number 7, and its content moves on to a field called "other". The
    // brackets still match, so the answer can be parsed, but rewardedItems is no longer a list.
    ada.way.said = "rewardedItems\":[", ada.way.heard = "rewardedItems\":7,\"other\":[";
    ada.tap("bagButton", 2);
    EXPECT_TRUE(ada.shows("common", "we-sorry")) << ada.whatIsThere();
    ada.way.said.clear();
    ada.tapText("common", "ok");
    // The server had opened the bag before its answer was spoilt, so it is gone in spite of the
    // message.
    EXPECT_EQ(bagsOf(ada), 0u);
    EXPECT_TRUE(ada.canTap("playButton"));
}

// The moment at which a wait ends is neither before nor after it.
TEST(Bags, ASlotLoadsAtTheInstantAtWhichItsWaitEnds) {
    Phone ada;
    ada.asServer([](ServerCall& call) { EXPECT_TRUE(winBag(call, {BagType::gold, 1})); });
    World::Scope inHand(ada.world);
    // The phone's own copy is changed here, not the server's document, as only the slot on the
    // screen is looked at.
    auto& bag = *ada.user()->mysteryBoxUserData->entries[0];
    bag.locked = false, bag.openTime = TimeUtil::now();
    const auto row = UIManager::instance()->loadViewIntoLayer("Blueprints/Components/MysteryBoxes", LayerType::Popups);
    // Frames of no length let the loading go on while the clock stands still. If time passed here,
    // the slot would load after the end of its wait and not at it.
    for (int i = 0; i < 30 && row.isPending(); ++i) ada.world.frame(0);
    ASSERT_TRUE(row.isResolved());
    auto* slot = row.value()->node().findAllBelow<MysteryBoxSlotApi>()[0];
    EXPECT_EQ(slot->getCurrentState(), MysteryBoxSlotState::DEFAULT);
    // Once time moves on, the slot has to notice by itself that the wait is over.
    ada.rest(2);
    EXPECT_EQ(slot->getCurrentState(), MysteryBoxSlotState::READY);
}

// While bags are won and hours pass.
TEST(RandomUse, AnHourWithBags) {
    eachRandomUser([](RandomUser& user) {
        Newcomer ada;
        Random& random = user.random;
        for (int step = 0; step < 100 && !testing::Test::HasFailure(); ++step) {
            // In about one step of seven a bag and some gems are given while the player is in the
            // middle of something. Whether the bag was really won makes no difference here.
            if (random.unit() < 0.15f)
                ada.asServer([&](ServerCall& call) {
                    (void)winBag(call, {BagType(random.between(0, 5)), 1});
                    RewardedItem gems;
                    gems.premium = random.between(0, 20);
                    giveReward(call, gems);
                });
            // One step in ten lets a single long frame pass, from a minute to about five and a
            // half hours, so waits end in any window.
            if (random.unit() < 0.1f) ada.world.frame(random.between(60.0f, 20'000.0f));
            if (random.unit() < 0.02f) ada.killAndStart();
            user.touchSomething(ada);
            World::Scope inHand(ada.world);
            // Touches may be locked for a while, but not for good. A film that is playing is the
            // one reason to stay locked.
            auto isFree = [&] { return !InputLockManager::instance()->isLocked() || ada.world.find<FilmPlayer>(); };
            // The text is put together only when the check fails. The input is then still locked,
            // so there is a first lock to name.
            ASSERT_TRUE(ada.runUntil(isFree, 30)) << user.story << ada.world.part<InputLocks>().held()[0].key;
        }
        // Gives the last answers time to arrive, before the phone's gems and bags must be those of
        // the server.
        ada.rest(5);
        EXPECT_EQ(ada.onServer().get<User>().globalProgress->premium, ada.user()->globalProgress->premium);
        EXPECT_EQ(bagsOf(ada), ada.user()->mysteryBoxUserData->entries.size());
    });
}
