#include "../../Phone.h"
#include "../../account/SkipTutorial.h"
#include "account/UserServiceApi.h"
#include "assets/BlueprintPaths.h"
#include "core/events/Published.h"
#include "core/services/ServiceLocator.h"
#include "engine/blueprint/States.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "engine/random/Random.h"
#include "features/ads/AdvertisingServiceApi.h"
#include "features/ads/WatchAndEarnServiceApi.h"
#include "features/ads/WatchAndEarnUserData.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/server/QSchoolPage.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/store/MysteryBoxServiceApi.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/RewardServiceApi.h"
#include "features/store/StoreServiceApi.h"
#include "features/store/boxes/PinsEarnedMysteryBox.h"
#include "features/store/rewards/FreeRewardItem.h"
#include "features/store/rewards/MysteryRewardController.h"
#include "features/store/server/Rewards.h"
#include "features/store/shop/StoreScreenController.h"
#include "menu/HolesToPlay.h"
#include "models/GameDataServiceApi.h"
#include "presentation/audio/GameSoundManager.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/OwnCurrency.h"

using namespace Game;

namespace {

using Lessons = GolfFTUEManager;

void happens(Phone& phone, const std::function<void(ServerCall&)>& event) {
    EXPECT_FALSE(
        phone.server.attempt("a test", [&] { event(phone.server.callOf(phone.server.player(phone.user()->id))); }));
    phone.rest(0.5);
}

std::size_t bagsOf(Phone& phone) { return phone.onServer().get<User>().mysteryBoxUserData->entries.size(); }

// Somebody who has just won his first match, and sees home for the first time.
struct Newcomer : Phone {
    Newcomer() : Phone(Options{.player = Player::IsNew}) {
        happens(*this, [](ServerCall& call) {
            knowTheGame(call.player.change<User>());
            finishQSchool(call.server, call.player);  // the free bag is open to him
            if (call.player.get<User>().mysteryBoxUserData->entries.empty())
                EXPECT_TRUE(winBag(call, {BagType::bronze, 1}));
        });
        gems = user()->globalProgress->premium;
        clubs = user()->inventory->clubs.size();
        killAndStart();
        rest(2);
    }
    // What he is shown, he taps.
    bool follows() {
        for (const char* shown : {"tapBag", "flagButton", "priceButton", "next"})
            if (canTap(shown)) return tap(shown, 2), true;
        return false;
    }
    bool knowsAll() {
        World::Scope inHand(world);
        return Lessons::knowsAll();
    }
    std::int64_t gems = 0;
    std::size_t clubs = 0;
};

}

TEST(Bags, TheFirstOneIsOpenedByTouchesAloneAndSurvivesAKill) {
    constexpr int lessons = 4;
    for (int killAfter = 0; killAfter <= lessons + 1; ++killAfter) {
        SCOPED_TRACE("killed after tap " + std::to_string(killAfter));
        Newcomer ada;
        EXPECT_TRUE(ada.canTap("tapBag")) << ada.whatIsThere();
        EXPECT_FALSE(ada.canTap("playButton")) << "all else is dark";
        int taps = 0;
        for (; taps < 40 && ada.follows(); ++taps)
            if (taps + 1 == killAfter) ada.killAndStart(), ada.rest(2);
        EXPECT_LT(taps, 40);
        ada.rest(2);
        EXPECT_EQ(bagsOf(ada), 0u) << ada.whatIsThere();
        EXPECT_TRUE(ada.knowsAll());
        EXPECT_TRUE(ada.canTap("playButton")) << ada.whatIsThere();
        const User& document = ada.onServer().get<User>();
        EXPECT_EQ(document.globalProgress->premium, ada.user()->globalProgress->premium);
        EXPECT_LT(document.globalProgress->premium, ada.gems);
        EXPECT_GE(document.globalProgress->premium, ada.gems - 12) << "he has paid once";
        EXPECT_GT(ada.user()->inventory->clubs.size(), ada.clubs);
        if (killAfter) continue;
        ada.killAndStart();
        ada.rest(2);
        EXPECT_TRUE(ada.knowsAll() && ada.canTap("playButton")) << "each lesson comes once";

        ada.tap("FreeRewardsButton", 2);
        ada.tap("claimReward", 2);
        EXPECT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
        while (ada.canTap("next")) ada.tap("next");
        EXPECT_FALSE(ada.canTap("claimReward")) << "the next free bag takes its time";
    }
}

TEST(Bags, AnotherOneOpensAfterItsTimeWithoutAPrice) {
    Phone ada;
    for (int i = 0; i < 2; ++i) happens(ada, [](ServerCall& call) { EXPECT_TRUE(winBag(call, {BagType::bronze, 1})); });
    const auto gems = ada.user()->globalProgress->premium;
    ada.tapText("common", "label-tap-to-unlock");
    ada.tap("flagButton", 2);
    for (int hour = 0; hour < 3; ++hour) ada.world.frame(3601);
    ada.rest(15);
    ada.tapText("common", "open-imperative");
    EXPECT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(bagsOf(ada), 1u);
    EXPECT_EQ(ada.user()->globalProgress->premium, gems);
}

// He went for gems, and meanwhile the time was over.
TEST(Bags, OneThatIsReadyAfterTheWayThroughTheStoreCostsNothing) {
    Phone ada;
    happens(ada, [](ServerCall& call) {
        EXPECT_TRUE(winBag(call, {BagType::silver, 1}));
        User& user = call.player.change<User>();
        auto& bag = *user.mysteryBoxUserData->entries[0];
        bag.locked = false, bag.openTime = call.server.now() + 40s;
        user.globalProgress->virtualCoins = 500'000, user.globalProgress->premium = 0;
        call.sideband().globalProgress = std::make_shared<GlobalProgress>(*user.globalProgress);
    });
    ada.tap("bagButton");
    ada.tap("priceButton");
    ASSERT_TRUE(ada.shows(BlueprintPaths::OOCModal)) << ada.whatIsThere();
    ada.tap("getMoreButton");
    ASSERT_TRUE(ada.shows(BlueprintPaths::StoreScreen));
    ada.rest(45);
    World::Scope inHand(ada.world);
    auto* store = UIManager::instance()->getUILayer(LayerType::Popups)->getView<StoreScreenController>();
    store->choose(getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::PREMIUM_PACK).at(0));
    ASSERT_TRUE(ada.shows(BlueprintPaths::ConfirmPurchaseModal));
    ada.tap("price", 6);
    EXPECT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(bagsOf(ada), 0u);
    const auto& pack = *getService<StoreServiceApi>().getItemsByStoreType(StoreItemType::PREMIUM_PACK).at(0);
    EXPECT_EQ(ada.user()->globalProgress->premium, pack.metadata->quantity);
}

// Its window opens by the time that it has then. Whatever ends the wait, the button opens the bag for nothing.
TEST(Bags, OneWhoseTimeIsOverOpensFromItsWindow) {
    constexpr Duration longWait = 3h;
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
        const auto setWait = [&](Duration left) {
            happens(ada, [&](ServerCall& call) {
                if (bagsOf(ada) == 0) ASSERT_TRUE(winBag(call, {BagType::silver, 1}));
                const auto& bags = call.player.change<User>().mysteryBoxUserData;
                bags->entries[0]->locked = false, bags->entries[0]->openTime = call.server.now() + left;
                call.sideband().mysteryBoxUserData = bags;
            });
        };
        const auto gems = ada.user()->globalProgress->premium;
        constexpr Duration untilTheWindow = 500ms;  // `happens` waits that long
        setWait(each.left + (each.left == longWait ? Duration() : untilTheWindow));
        {
            World::Scope inHand(ada.world);
            UIManager::instance()->loadViewIntoLayer(BlueprintPaths::MysteryBoxUnlockModal, LayerType::Popups, 0);
        }
        EXPECT_TRUE(ada.shows(BlueprintPaths::MysteryBoxUnlockModal));
        if (each.isHurriedUp) setWait(Duration(-1s));
        ada.rest(each.lookedAt);
        EXPECT_FALSE(ada.canTap("priceButton")) << "nothing is left to pay for";
        ada.tap("flagButton", 2);
        EXPECT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
        EXPECT_EQ(bagsOf(ada), 0u);
        EXPECT_GE(ada.user()->globalProgress->premium, gems);
    }
}

// The moment at which a wait ends is neither before nor after it.
TEST(Bags, ASlotLoadsAtTheInstantAtWhichItsWaitEnds) {
    Phone ada;
    happens(ada, [](ServerCall& call) { EXPECT_TRUE(winBag(call, {BagType::gold, 1})); });
    World::Scope inHand(ada.world);
    auto& bag = *ada.user()->mysteryBoxUserData->entries[0];
    bag.locked = false, bag.openTime = TimeUtil::now();
    const auto row = UIManager::instance()->loadViewIntoLayer("Blueprints/Components/MysteryBoxes", LayerType::Popups);
    for (int i = 0; i < 30 && row.isPending(); ++i) ada.world.frame(0);
    ASSERT_TRUE(row.isResolved());
    auto* slot = row.value()->node().findAllBelow<MysteryBoxSlotApi>()[0];
    EXPECT_EQ(slot->getCurrentState(), MysteryBoxSlotState::DEFAULT);
    ada.rest(2);
    EXPECT_EQ(slot->getCurrentState(), MysteryBoxSlotState::READY);
}

// --- the window of cards

namespace {

struct Reveal : Phone {
    Reveal() { rest(2); }
    void open(OpenMysteryRewardsLoadData data) {
        World::Scope inHand(world);
        UIManager::instance()->loadViewIntoLayer(BlueprintPaths::OpenMysteryRewardsModal, LayerType::Popups,
                                                 std::move(data));
    }
    UIView* window() {
        World::Scope inHand(world);
        return UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView();
    }
    // Whatever a finger does at this place, without waiting for anything.
    void hit(const std::string& name) {
        World::Scope inHand(world);
        if (auto place = placeToTap(world, name)) at = *place;
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
            world.part<Input>().push({.kind = kind, .pointer = 1, .position = at});
        frame();
    }
    std::size_t tilesThatAreSeen() {
        std::size_t seen = 0;
        if (UIView* view = window())
            for (auto* card : view->node().findAllBelow<MysteryRewardController>())
                seen += card->name() == "RewardTile" && card->node().localScale().x == 1;
        return seen;
    }
    // A round begins, whatever is open, and ends again.
    void playsMeanwhile() {
        World::Scope inHand(world);
        HoleToPlay::next(world, *getService<GameDataServiceApi>().getCachedGlobalGameData())->choose();
        FlowManager::instance()->loadGameMode(BlueprintPaths::TestSinglePlayerGameMode);
        EXPECT_TRUE(shows(BlueprintPaths::TestSinglePlayerGameMode)) << whatIsThere();
        EXPECT_FALSE(window());
        EXPECT_TRUE(runUntil([&] { return canTap("shootButton"); })) << whatIsThere();
        FlowManager::instance()->loadFrontEndScreen(BlueprintPaths::MainMenuScreen);
        EXPECT_TRUE(shows(BlueprintPaths::MainMenuScreen)) << whatIsThere();
        rest(1);
        expectSilenceAndAFreeScreen();
    }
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
    const double asked = ada.world.time.real;
    ada.open({.mysteryBagType = BagType::gold, .rewardedItems = {sixThings()}});
    EXPECT_TRUE(ada.runUntil([&] { return ada.window() && ada.window()->canvasGroup->alpha() == 1; }));
    EXPECT_LE(ada.world.time.real - asked, 0.3);
}

TEST(OpenedBag, ShowsTheCardsOneByOneThenTogether) {
    Reveal ada;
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

TEST(OpenedBag, TwentyTapsASecondEndWithAllCardsShown) {
    Reveal ada;
    for (int wait : {0, 3, 10, 25, 60, 100}) {  // frames before he begins
        SCOPED_TRACE(wait);
        ada.open({.mysteryBagType = BagType::gold, .rewardedItems = {sixThings()}});
        ada.rest(0.5);
        ada.tap("next", double(wait) / 60);
        std::size_t seen = 0;
        for (int taps = 0; taps < 200 && ada.window(); ++taps) {
            ada.hit("next");
            ada.frame(), ada.frame();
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
    const auto clubCards = [](const Inventory& inventory) {
        int cards = 0;
        for (auto& [id, club] : inventory.clubs) cards += club->upgradePoints;
        return cards + int(inventory.clubs.size());  // the first card is the club itself
    };
    const struct {
        const char* name;
        int taps;
        double wait;  // after the last one
    } moments[] = {
        {"closed", 0, 0.5}, {"a card comes out", 1, 0.05}, {"a card lies there", 2, 1.5}, {"all at once", -1, 0.1}};
    for (auto& moment : moments) {
        SCOPED_TRACE(moment.name);
        const int before = clubCards(*ada.user()->inventory);
        int won = 0;
        happens(ada, [&](ServerCall& call) {
            EXPECT_TRUE(winBag(call, {BagType::gold, 1}));
            auto& bag = *call.player.change<User>().mysteryBoxUserData->entries[0];
            bag.locked = false, bag.openTime = call.server.now() - 1s;
            won = bag.numClubCards;
        });
        ada.rest(1);
        ada.tapText("common", "open-imperative");
        ASSERT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
        for (int tap = 0; tap < std::abs(moment.taps); ++tap) ada.tap("next", moment.wait);
        if (moment.taps < 0) ada.tap("QuietButton", moment.wait);
        ada.playsMeanwhile();
        EXPECT_GT(won, 0);
        EXPECT_EQ(clubCards(*ada.user()->inventory), before + won);
        EXPECT_EQ(clubCards(*ada.onServer().get<User>().inventory), before + won);
    }
}

// What the window had not claimed by then is his when he is home again.
TEST(OpenedBag, NorIsAGrantLostToAGameMode) {
    Reveal ada;
    constexpr int grants = 3, gems = 7;
    for (const double afterTheFirstTap :
         {0.0, 0.02, 1.5}) {  // seconds: none is claimed, one is on its way, one is here
        SCOPED_TRACE(afterTheFirstTap);
        const auto before = ada.user()->globalProgress->premium;
        happens(ada, [&](ServerCall& call) {
            RewardedItem things;
            things.premium = gems, things.virtualCoins = 100;
            for (int i = 0; i < grants; ++i) {
                auto grant = std::make_shared<MysteryBoxRewardGrant>();
                grant->reason = GrantReason::mysteryBox, grant->numberOfRewards = 2;
                addGrant(call, grant, things);
            }
        });
        OpenMysteryRewardsLoadData data;
        for (auto& grant : ada.user()->rewards->rewardsToClaim) data.rewardGrants.push_back(grant);
        EXPECT_EQ(data.rewardGrants.size(), std::size_t(grants));
        ada.open(std::move(data));
        ada.rest(1);
        if (afterTheFirstTap > 0) ada.tap("next", afterTheFirstTap);
        ada.playsMeanwhile();
        EXPECT_TRUE(ada.user()->rewards->rewardsToClaim.empty());
        EXPECT_EQ(ada.user()->globalProgress->premium, before + grants * gems);
        EXPECT_EQ(ada.onServer().get<User>().globalProgress->premium, before + grants * gems);
    }
}

// The wallet has the coins before the cards show them.
TEST(OpenedBag, ThePillTellsTheGainWhenTheWindowHasClosed) {
    Reveal ada;
    auto pill = [&] {
        World::Scope inHand(ada.world);
        return ada.world.findAll<OwnCurrency>()[0]->node().findBelow<Label>(Inactive::Include)->text();
    };
    const std::string first = pill();
    RewardedItem coins;
    coins.virtualCoins = 500;
    ada.open({.rewardedItems = {coins}});
    happens(ada, [&](ServerCall& call) { giveReward(call, coins); });
    ada.rest(2);
    EXPECT_EQ(pill(), first);
    while (ada.window()) ada.tap("next", 1.5);
    ada.rest(1);
    EXPECT_NE(pill(), first);
    EXPECT_TRUE(ada.findsText("+500"));
    ada.rest(4);
    EXPECT_FALSE(ada.canTap("+500"));
}

namespace {

// Claims as the test says: "" fails.
struct Claims final : RewardServiceApi {
    std::map<std::int64_t, int> tries;
    std::int64_t broken = 0;
    std::optional<RewardItem> rewardItemFromRewardId(const std::string&) const override { return {}; }
    std::vector<std::shared_ptr<RewardGrant>> getFilteredRewardsToClaim() const override { return {}; }
    Promise<std::vector<RewardedItem>> claimPinsEarned() override { return {}; }
    Promise<std::vector<ClaimedRewardGrant>> claimGlobalRewardGrants(const std::vector<std::int64_t>& ids,
                                                                     GrantReason) override {
        using Answer = Promise<std::vector<ClaimedRewardGrant>>;
        ++tries[ids.at(0)];
        if (ids[0] == broken) return Answer::rejected(std::runtime_error("refused"));
        RewardedItem reward;
        reward.premium = 7, reward.virtualCoins = 100 * ids[0];
        return Answer::resolved(std::vector<ClaimedRewardGrant>{{ids[0], reward}});
    }
};

template <class T>
void alsoServes(ServiceLocator& services, ServiceLocator& old) {
    services.registerService<T>(std::shared_ptr<T>(std::shared_ptr<void>(), &old.getService<T>()));
}

}

TEST(OpenedBag, AGrantThatAlwaysFailsDoesNotHoldThePlayer) {
    Reveal ada;
    World::Scope inHand(ada.world);
    ada.world.unhandledRejectionFilter = [](const Failure&) { return false; };
    ServiceLocator& old = *ServiceLocator::instance();
    auto& services = Node::create("services of a test").add<ServiceLocator>();
    auto claims = std::make_shared<Claims>();
    services.registerService<RewardServiceApi>(claims);
    alsoServes<UserServiceApi>(services, old), alsoServes<InventoryServiceApi>(services, old);
    alsoServes<MysteryBoxServiceApi>(services, old), alsoServes<GameDataServiceApi>(services, old);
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
        EXPECT_EQ(claims->tries, (std::map<std::int64_t, int>{{1, 1}, {2, 2}, {3, 1}}));
        EXPECT_EQ(ada.tilesThatAreSeen(), 4u);
        ada.tap("next", 1);
        EXPECT_FALSE(ada.window());
    }
    services.node().destroy();
}

namespace {

// Films that are always there, and end as the test says.
struct Films final : AdvertisingServiceApi, WatchAndEarnServiceApi {
    AdResult::ResultCode end{};
    int claims = 0;
    Published<WatchAndEarnDataUpdatedEvent> changed{[](auto& tell) { tell({}); }};
    Promise<AdResult> showRewardAd(const std::string& placement) override {
        return Promise<AdResult>::resolved(AdResult{placement, end});
    }
    Promise<bool> isRewardAdReady(const std::string&) override { return Promise<bool>::resolved(true); }
    bool validate() override { return true; }
    void registerCallback(Object*, std::function<void()>) override {}
    bool isPlacementSupported(const std::string&) const override { return true; }
    Promise<RewardedItem> claimWatchAndEarnReward(const std::string&, Instant) override {
        ++claims;
        RewardedItem reward;
        reward.premium = 5;
        return Promise<RewardedItem>::resolved(reward);
    }
};

}

TEST(FreeRewards, AFilmSeenToItsEndBringsTheNextReward) {
    Reveal ada;
    ada.tap("FreeRewardsButton", 2);
    EXPECT_FALSE(ada.shows("freeRewards", "films-title") && ada.canTap("watchButton")) << "there are no films yet";
    ada.tap("backButton", 2);
    World::Scope inHand(ada.world);
    ServiceLocator& old = *ServiceLocator::instance();
    auto& services = Node::create("services of a test").add<ServiceLocator>();
    auto films = std::make_shared<Films>();
    services.registerService<AdvertisingServiceApi>(films);
    services.registerService<WatchAndEarnServiceApi>(films);
    alsoServes<UserServiceApi>(services, old), alsoServes<InventoryServiceApi>(services, old);
    alsoServes<MysteryBoxServiceApi>(services, old), alsoServes<GameDataServiceApi>(services, old);
    alsoServes<RewardServiceApi>(services, old), alsoServes<StoreServiceApi>(services, old);
    WatchAndEarnUserData::ProgressiveRewardTrackState track;
    track.id = "morning_walk", track.nextToClaimIndex = 2, track.startTime = TimeUtil::now(), track.duration.days = 1;
    ada.user()->watchAndEarnUserData = std::make_shared<WatchAndEarnUserData>();
    ada.user()->watchAndEarnUserData->progressiveRewards.emplace().currentRewardTrack = track;
    ada.tap("FreeRewardsButton", 2);
    std::string seen;  // of seven places for five rewards
    for (auto* item : ada.window()->node().findAllBelow<FreeRewardItem>(Inactive::Include)) {
        const auto* states = item->node().get<States>();
        seen += !item->node().isActive()           ? "-"
                : states->current() == "onWatched" ? "w"
                : states->current() == "onWatch"   ? "n"
                                                   : "l";
    }
    EXPECT_EQ(seen, "w--wnll");
    ada.drag("claimReward", {0, -600});
    for (auto end : {AdResult::ResultCode::USER_CANCELLED, AdResult::ResultCode::USER_SEEN}) {
        films->end = end;
        ada.tap("watchButton", 2);
        const bool isSeen = end == AdResult::ResultCode::USER_SEEN;
        EXPECT_EQ(films->claims, isSeen);
        EXPECT_TRUE(ada.shows(isSeen ? BlueprintPaths::OpenMysteryRewardsModal : BlueprintPaths::GenericModal));
        if (!isSeen) ada.tap("closeButton", 2);
    }
    services.node().destroy();
}

TEST(PinChest, FillsWithThePinsWonAndOpensWhenItIsFull) {
    Reveal ada;
    World::Scope inHand(ada.world);
    const auto view = UIManager::instance()->loadViewIntoLayer(BlueprintPaths::FreeRewardsScreen, LayerType::Popups);
    ada.rest(1);
    ASSERT_TRUE(view.isResolved());
    auto& chest = *view.value()->node().findBelow<PinsEarnedMysteryBox>();
    const int needed = getService<UserServiceApi>().getPinsRequired();
    auto filled = [&] {
        const auto all = chest.node().findAllBelow<PinChestSegment>();
        EXPECT_EQ(int(all.size()), needed);
        return std::ranges::count_if(all, [](auto* segment) { return segment->isFilled(); });
    };
    auto win = [&](int pins) {
        happens(ada, [pins](ServerCall& call) {
            Reward reward;
            reward.pinsEarned = pins;
            giveReward(call, reward);
        });
        ada.rest(1);
    };
    win(needed - 1);
    EXPECT_EQ(filled(), needed - 1);
    chest.removeLastPin();
    EXPECT_EQ(filled(), needed - 2);
    chest.manualAddPin();
    EXPECT_EQ(filled(), needed - 1);
    EXPECT_FALSE(chest.getIsClaimable());
    win(1);
    EXPECT_TRUE(chest.getIsClaimable());
    ada.tap("button", 2);
    EXPECT_TRUE(ada.shows(BlueprintPaths::OpenMysteryRewardsModal)) << ada.whatIsThere();
    EXPECT_EQ(ada.user()->numberOfPinsEarned, 0) << "it fills anew";
}

// Somebody touches whatever there is, while bags are won and hours pass. RANDOM_USE="4711 1" plays that hour again.
TEST(RandomUse, AnHourWithBags) {
    int first = 0, count = 2;
    if (const char* wanted = std::getenv("RANDOM_USE")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("hour " + std::to_string(seed));
        Newcomer ada;
        Random random(std::uint64_t(seed) + 1);
        std::string story;
        for (int step = 0; step < 100 && !testing::Test::HasFailure(); ++step) {
            if (random.unit() < 0.15f)
                happens(ada, [&](ServerCall& call) {
                    (void)winBag(call, {BagType(random.between(0, 5)), 1});
                    giveReward(call, Reward(RewardedItem{.premium = random.between(0, 20)}));
                });
            if (random.unit() < 0.1f) ada.world.frame(random.between(60.0f, 20'000.0f));
            if (random.unit() < 0.1f) ada.press(Key::Back);
            if (random.unit() < 0.02f) ada.killAndStart();
            const auto names = ada.choices();
            if (names.empty()) {
                ada.rest(1);
                continue;
            }
            const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            if (ada.canTap(name)) ada.tap(name, random.between(0.05f, 3.0f));
            World::Scope inHand(ada.world);
            ASSERT_TRUE(ada.runUntil([] { return !InputLockManager::instance()->isLocked(); }, 30))
                << story << ada.world.part<InputLocks>().held()[0].key;
        }
        ada.rest(5);
        EXPECT_EQ(ada.onServer().get<User>().globalProgress->premium, ada.user()->globalProgress->premium);
        EXPECT_EQ(bagsOf(ada), ada.user()->mysteryBoxUserData->entries.size());
    }
}
