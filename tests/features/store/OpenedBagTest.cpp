/*
 * Drives the window that reveals what a bag or a grant held, by taps on a whole phone with a
 * server behind it. Reveal opens the window, either with finished rewards or with grants that are
 * claimed while it is open. The tests then tap on, hurry, take the window away or start a round in
 * the middle. Two things have to hold however it ends: the screen is free and silent again, and
 * the player has each reward exactly once, on the phone and on the server.
 */
#include "../../HeardSounds.h"
#include "../../Phone.h"
#include "OtherServices.h"
#include "account/UserServiceApi.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/rewards/MysteryRewardController.h"
#include "features/store/rewards/ShownBag.h"
#include "features/store/server/Rewards.h"
#include "menu/HolesToPlay.h"
#include "menu/ModeSelectScreenController.h"
#include "models/FeatureRecords.h"
#include "models/GameDataServiceApi.h"
#include "presentation/audio/GameSoundManager.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/OwnCurrency.h"

using namespace Game;

namespace {

// A phone with helpers for the reward window. Methods that use the global instances first take the
// world in hand with a World::Scope, which ends with the method.
struct Reveal : Phone {
    Reveal() { rest(2); }
    void open(OpenMysteryRewardsLoadData data) {
        World::Scope inHand(world);
        loadWindow(openMysteryRewardsModal, std::move(data));
    }
    void openGrants(int count, const RewardedItem& each) {
        // The grants are made on the server, and the window gets those that the player's data then
        // holds. The count below fails if earlier grants are still unclaimed, as they would spoil
        // the sums.
        asServer([&](ServerCall& call) {
            for (int i = 0; i < count; ++i) {
                auto grant = std::make_shared<MysteryBoxRewardGrant>();
                grant->reason = GrantReason::mysteryBox, grant->numberOfRewards = 2;
                addGrant(call, grant, each);
            }
        });
        OpenMysteryRewardsLoadData data;
        for (auto& grant : user()->rewards->rewardsToClaim) data.rewardGrants.push_back(grant);
        EXPECT_EQ(data.rewardGrants.size(), std::size_t(count));
        open(std::move(data));
        rest(1);
    }
    UIView* window() {
        World::Scope inHand(world);
        return UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }
    // Whatever a finger does at this place, without waiting for anything.
    void hit(const std::string& name) {
        World::Scope inHand(world);
        // If nothing of that name can be tapped, the finger comes down where it last was, as a
        // hurried player's would.
        if (auto place = placeToTap(world, name)) at = *place;
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
            world.part<Input>().push({.kind = kind, .pointer = 1, .position = at});
        frame();
    }
    std::size_t tilesThatAreSeen() {
        // A tile counts only at scale 1, so those still growing are left out. Without a window the
        // result is 0.
        std::size_t seen = 0;
        if (UIView* view = window())
            for (auto* card : view->node().findAllBelow<MysteryRewardController>())
                seen += card->name() == "RewardTile" && card->node().localScale().x == 1;
        return seen;
    }
    // A round begins, whatever is open, and ends again.
    void playsMeanwhile() {
        // Loading a game mode has to close the window. The round goes on until a shot can be
        // played, so that anything the window left unfinished has time to show, and then the menu
        // must be usable again.
        World::Scope inHand(world);
        HoleToPlay::next(world, *getService<GameDataServiceApi>().getCachedGlobalGameData())->choose();
        FlowManager::instance()->loadGameMode(testSinglePlayerGameMode);
        EXPECT_TRUE(shows(testSinglePlayerGameMode)) << whatIsThere();
        EXPECT_FALSE(window());
        EXPECT_TRUE(runUntil([&] { return canTap("shootButton"); })) << whatIsThere();
        FlowManager::instance()->loadFrontEndScreen(mainMenuScreen);
        EXPECT_TRUE(shows(mainMenuScreen)) << whatIsThere();
        rest(1);
        expectSilenceAndAFreeScreen();
    }
    // Checks for what an interrupted window could leave behind: a lock on the input, the sound of
    // counting coins still playing, or something over the play button.
    void expectSilenceAndAFreeScreen() {
        World::Scope inHand(world);
        EXPECT_FALSE(InputLockManager::instance()->isLocked());
        const auto count = GameSoundManager::getClip(SoundClipTypes::UI_BagCashCoinsRollup);
        ASSERT_TRUE(count);
        EXPECT_FALSE(SoundManager::instance()->isPlaying(count));
        EXPECT_TRUE(canTap("playButton")) << whatIsThere();
    }
    Vec2 at{0};
};

// Coins, gems, three clubs and one ball make six cards, the number of tiles that the test with the
// quick taps expects.
RewardedItem sixThings() {
    RewardedItem won;
    won.virtualCoins = 500, won.premium = 12;
    won.clubCardPacks = {{"putter_steady_hand", 80}, {"wedge_feather", 5}, {"short_iron_merlin", 1}};
    won.ballCardPacks = {{"dewdrop", 3}};
    return won;
}

}

TEST(OpenedBag, StandsThereAtOnce) {
    Reveal ada;
    // Taken before the window is asked for, so that its loading counts too: it must be fully
    // opaque within 0.3 seconds.
    const double asked = ada.world.time.real;
    ada.open({.mysteryBagType = BagType::gold, .rewardedItems = {sixThings()}});
    EXPECT_TRUE(ada.runUntil([&] { return ada.window() && ada.window()->canvasGroup->alpha() == 1; }));
    EXPECT_LE(ada.world.time.real - asked, 0.3);
}

TEST(OpenedBag, KeepsItsOwnPictureWhenNoOtherOneComes) {
    Reveal ada;
    ada.open({.mysteryBagType = BagType::platinum, .rewardedItems = {sixThings()}, .bagImageUrl = "no-such-bag.png"});
    ada.rest(1);
    ASSERT_TRUE(ada.window());
    const auto* bag = ada.window()->node().findBelow<ClosedBag>();
    ASSERT_TRUE(bag);
    EXPECT_EQ(bag->node().child("bagPicture/bagImage")->get<Picture>()->spriteName().path,
              "Images/bags/open/mysteryBag_platinum");
    EXPECT_TRUE(bag->node().child("bagContent")->isActive()) << "the things that look out of it";
}

TEST(OpenedBag, ShowsTheCardsOneByOneThenTogether) {
    Reveal ada;
    // Both rewards hold the same club: 2 and 3 cards become one card of x5, which comes before the
    // x500 coins. That leaves two tiles, and the last tap closes the window.
    RewardedItem two;
    two.virtualCoins = 500, two.clubCardPacks = {{"wedge_feather", 2}};
    RewardedItem more;
    more.clubCardPacks = {{"wedge_feather", 3}};
    ada.open({.rewardedItems = {two, more}});
    ada.rest(1);
    ada.tap("next", 3);
    EXPECT_EQ(ada.textOf("amount"), "x5") << "equal cards are one";
    EXPECT_TRUE(ada.canTap("QuietButton")) << "all can be shown from the first card on";
    ada.tap("next", 3);
    EXPECT_EQ(ada.textOf("amount"), "x500");
    ada.tap("next", 3);
    EXPECT_EQ(ada.tilesThatAreSeen(), 2u);
    ada.tap("next", 1);
    ada.expectSilenceAndAFreeScreen();
}

// Players tap from flag to flag: whoever does that plays with what they have won.
TEST(OpenedBag, TheLastFlagPutsNewClubsIntoPlay) {
    Reveal ada;
    ada.asServer([&](ServerCall& call) {
        EXPECT_TRUE(winBag(call, {BagType::gold, 1}));
        auto& bag = *call.player.change<User>().mysteryBoxUserData->entries[0];
        // Puts the end of the wait one second into the past, so that the bag can be opened now.
        bag.locked = false, bag.openTime = call.server.now() - 1s;
    });
    ada.rest(1);
    const auto inPlay = [&] { return ada.onServer().get<User>().inventory->selectedBag().selectedClubIds; };
    // A copy from the server, taken before the bag opens. Nothing in it may change until the flag
    // for the new clubs is tapped.
    const auto before = inPlay();
    const auto owned = ada.user()->inventory->getExistingClubAndBallIds();
    ada.tapText("common", "open-imperative");
    ada.tap("next", 3);
    ada.tap("QuietButton", 4);
    ASSERT_TRUE(ada.shows("openMystery", "play-new")) << ada.whatIsThere();
    EXPECT_EQ(inPlay(), before);
    EXPECT_FALSE(ada.shows("ballInfo", "selected"));
    ada.tap("next", 3);
    EXPECT_NE(inPlay(), before);
    EXPECT_EQ(inPlay().size(), before.size());
    // A club in play was there before or is newly won. One that the player owned but had left out
    // must not slip in.
    for (auto& club : inPlay()) EXPECT_TRUE(before.contains(club) || !owned.contains(club)) << club;
    EXPECT_TRUE(ada.shows("ballInfo", "selected")) << "the new clubs say that they are in the bag";
    EXPECT_TRUE(ada.shows("common", "collect")) << ada.whatIsThere();
    ada.tap("next", 1);
    ada.expectSilenceAndAFreeScreen();
}

TEST(OpenedBag, TwentyTapsASecondEndWithAllCardsShown) {
    Reveal ada;
    // Each value catches the reveal at another point: after the first tap this many frames pass,
    // at 60 a second, before the quick taps begin.
    for (int wait : {0, 3, 10, 25, 60, 100}) {  // frames before the round begins
        SCOPED_TRACE(wait);
        ada.open({.mysteryBagType = BagType::gold, .rewardedItems = {sixThings()}});
        ada.rest(0.5);
        ada.tap("next", double(wait) / 60);
        std::size_t seen = 0;
        // One hit and two more frames make three of 60, thus twenty taps a second. 200 taps give
        // the window ten seconds to end.
        for (int taps = 0; taps < 200 && ada.window(); ++taps) {
            ada.hit("next");
            ada.frame(), ada.frame();
            // Keeps the largest number seen at one time: all tiles must stand at full size at
            // least once, although the taps go on.
            seen = std::max(seen, ada.tilesThatAreSeen());
        }
        EXPECT_FALSE(ada.window());
        EXPECT_EQ(seen, 6u);
        ada.rest(1);
        ada.expectSilenceAndAFreeScreen();
    }
}

TEST(OpenedBag, CanBeTakenAwayAtAnyMoment) {
    Reveal ada;
    // From 0 to 99 frames in steps of 9, after 1 to 7 quick taps: 99 / 15 is 6, and the tap loop
    // runs once more than that.
    for (int wait = 0; wait < 100; wait += 9) {
        SCOPED_TRACE(wait);
        ada.open({.mysteryBagType = BagType::gold, .rewardedItems = {sixThings()}});
        ada.rest(0.5);
        for (int tap = 0; tap <= wait / 15; ++tap) ada.hit("next");
        for (int i = 0; i < wait; ++i) ada.frame();
        {
            World::Scope inHand(ada.world);
            UIManager::instance()->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
        }
        ada.rest(1);
        ada.expectSilenceAndAFreeScreen();
    }
}

// A match that goes on, or a link: whatever leads to a hole closes all windows.
TEST(OpenedBag, AGameModeMayBeginMeanwhile) {
    Reveal ada;
    // Counts in cards, so that a new club and points for an owned one weigh the same: a new club
    // with 4 points is 5 cards.
    const auto clubCards = [](const Inventory& inventory) {
        int cards = 0;
        for (auto& [id, club] : inventory.clubs) cards += club->upgradePoints;
        return cards + int(inventory.clubs.size());  // the first card is the club itself
    };
    const struct {
        const char* name;
        // How often "next" is tapped. -1 means one tap and then the button that shows all.
        int taps;
        double wait;  // after the last one
    } moments[] = {
        {"closed", 0, 0.5}, {"a card comes out", 1, 0.05}, {"a card lies there", 2, 1.5}, {"all at once", -1, 0.1}};
    for (auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        const int before = clubCards(*ada.user()->inventory);
        int won = 0;
        ada.asServer([&](ServerCall& call) {
            EXPECT_TRUE(winBag(call, {BagType::gold, 1}));
            auto& bag = *call.player.change<User>().mysteryBoxUserData->entries[0];
            bag.locked = false, bag.openTime = call.server.now() - 1s;
            // Read before the bag is opened. Each round must add exactly this number to the
            // inventory on the phone and on the server, wherever the window was cut off.
            won = bag.numClubCards;
        });
        ada.rest(1);
        ada.tapText("common", "open-imperative");
        ASSERT_TRUE(ada.shows(openMysteryRewardsModal)) << ada.whatIsThere();
        for (int tap = 0; tap < std::abs(moment.taps); ++tap) ada.tap("next", moment.wait);
        if (moment.taps < 0) ada.tap("QuietButton", moment.wait);
        ada.playsMeanwhile();
        EXPECT_GT(won, 0);
        EXPECT_EQ(clubCards(*ada.user()->inventory), before + won);
        EXPECT_EQ(clubCards(*ada.onServer().get<User>().inventory), before + won);
    }
}

// The player gets what the window had not claimed by then once they are home again.
TEST(OpenedBag, NorIsAGrantLostToAGameMode) {
    Reveal ada;
    // Three grants of 7 gems must bring 21 in the end, no matter how many of them the window had
    // claimed. A time of 0 below means that there is no tap at all.
    constexpr int grants = 3, gems = 7;
    for (const double afterTheFirstTap :
         {0.0, 0.02, 1.5}) {  // seconds: none is claimed, one is on its way, one is here
        SCOPED_TRACE(afterTheFirstTap);
        const auto before = ada.user()->globalProgress->premium;
        RewardedItem things;
        things.premium = gems, things.virtualCoins = 100;
        ada.openGrants(grants, things);
        if (afterTheFirstTap > 0) ada.tap("next", afterTheFirstTap);
        ada.playsMeanwhile();
        EXPECT_TRUE(ada.user()->rewards->rewardsToClaim.empty());
        EXPECT_EQ(ada.user()->globalProgress->premium, before + grants * gems);
        EXPECT_EQ(ada.onServer().get<User>().globalProgress->premium, before + grants * gems);
    }
}

TEST(OpenedBag, WhoDoesNotWaitForTheServerComesOutAndLosesNothing) {
    Reveal ada;
    constexpr int grants = 3, gems = 7;
    const auto before = ada.user()->globalProgress->premium;
    RewardedItem things;
    things.premium = gems, things.virtualCoins = 100;
    ada.openGrants(grants, things);
    ada.server.faults.heldCommands = {"ClaimGlobalRewardGrantsCommand"};
    ada.tap("next", 5);
    ada.tap("goOnButton");
    ada.tap("next");
    EXPECT_FALSE(ada.window()) << ada.whatIsThere();
    // The hold is lifted before the held commands go out, so that later claims are answered too.
    // The late answer and the claims made afterwards must still add up to 21 gems and no more.
    ada.server.faults.heldCommands.clear(), ada.server.releaseCommands();
    ada.playsMeanwhile();
    EXPECT_TRUE(ada.user()->rewards->rewardsToClaim.empty());
    EXPECT_EQ(ada.user()->globalProgress->premium, before + grants * gems);
    EXPECT_EQ(ada.onServer().get<User>().globalProgress->premium, before + grants * gems);
}

// The wallet has the coins before the cards show them.
TEST(OpenedBag, ThePillTellsTheGainWhenTheWindowHasClosed) {
    Reveal ada;
    auto pill = [&] {
        World::Scope inHand(ada.world);
        return ada.world.findAll<OwnCurrency>()[0]->node().findBelow<Label>(Inactive::Include)->text();
    };
    const std::string first = pill();
    HeardSounds heard(ada.world);
    RewardedItem coins;
    coins.virtualCoins = 500, coins.premium = 3;
    ada.open({.rewardedItems = {coins}});
    // The wallet gets the coins while the window is open, yet the pill keeps its old text and no
    // roll is heard until the window has closed.
    ada.asServer([&](ServerCall& call) { giveReward(call, coins); });
    ada.rest(2);
    EXPECT_EQ(pill(), first);
    EXPECT_TRUE(heard.take("Roll").empty());
    while (ada.window()) ada.tap("next", 1.5);
    ada.rest(1);
    EXPECT_NE(pill(), first);
    EXPECT_TRUE(ada.findsText("+500"));
    EXPECT_EQ(heard.take("Roll").size(), 1u) << "coins and gems at once";
    ada.rest(4);
    EXPECT_FALSE(ada.canTap("+500"));
}

namespace {

// Claims as the test says: "" fails.
struct Claims final : RewardServiceApi {
    // Attempts by the first id of a request, refused ones included.
    std::map<std::int64_t, int> tries;
    // The id that is refused on each try; 0 matches none of the grants used here.
    std::int64_t broken = 0;
    std::optional<RewardItem> rewardItemFromRewardId(const std::string&) const override { return {}; }
    std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const override { return {}; }
    Promise<std::vector<RewardedItem>> claimPinsEarned() override { return {}; }
    Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& ids,
                                                                     GrantReason) override {
        using Answer = Promise<std::vector<ClaimedRewardGrant>>;
        // Counted before the refusal. Only the first id is looked at, which is enough as long as
        // grants are claimed one at a time; at() throws on an empty list.
        ++tries[ids.at(0)];
        if (ids[0] == broken) return Answer::rejected(std::runtime_error("refused"));
        RewardedItem reward;
        reward.premium = 7, reward.virtualCoins = 100 * ids[0];
        return Answer::resolved(std::vector<ClaimedRewardGrant>{{ids[0], reward}});
    }
};

}

TEST(OpenedBag, AGrantThatAlwaysFailsDoesNotHoldThePlayer) {
    Reveal ada;
    World::Scope inHand(ada.world);
    ada.world.unhandledRejectionFilter = [](const Failure&) { return false; };
    OtherServices services;
    const auto claims = std::make_shared<Claims>();
    services.own.registerService<RewardServiceApi>(claims);
    services.keep<UserServiceApi, InventoryServiceApi, MysteryBoxServiceApi, GameDataServiceApi>();
    for (const bool isShowingAll : {false, true}) {
        SCOPED_TRACE(isShowingAll);
        claims->broken = 2, claims->tries.clear();
        OpenMysteryRewardsLoadData data;
        for (int id = 1; id <= 3; ++id) {
            auto grant = std::make_shared<MysteryBoxRewardGrant>();
            grant->grantId = id, grant->numberOfRewards = 2;
            data.rewardGrants.push_back(grant);
        }
        ada.open(std::move(data));
        ada.rest(1);
        ada.tap("next", 2);
        EXPECT_EQ(claims->tries.size(), 1u) << "the others are claimed when their turn comes";
        if (isShowingAll) ada.tap("QuietButton", 2);
        for (int taps = 0; taps < 20 && !ada.tilesThatAreSeen(); ++taps) ada.tap("next", 1.5);
        // The refused grant is tried once more and then passed over, so that grant 3 still gets
        // its turn.
        EXPECT_EQ(claims->tries, (std::map<std::int64_t, int>{{1, 1}, {2, 2}, {3, 1}}));
        // Grants 1 and 3 bring gems and coins each, and equal currencies of different grants stay
        // apart: 2 + 2 tiles.
        EXPECT_EQ(ada.tilesThatAreSeen(), 4u);
        ada.tap("next", 1);
        EXPECT_FALSE(ada.window());
    }
}
