/*
 * Drives the mini game screens on a phone by taps and checks what they show. The fixture's
 * asServer changes shots and gems on the server and hands them to the phone, so a test can set a
 * state without playing up to it. Some tests open a window directly, with data or with a play
 * object that counts; the last one plays a shot with a finger, from the menu to the wallet.
 */
#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "features/equipment/BallWindows.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/screens/LuckyShotRewardsListItemController.h"
#include "features/minigames/screens/MiniGamesScreenController.h"
#include "features/store/OpenMysteryRewards.h"
#include "features/store/StoreWindows.h"
#include "models/User.h"
#include "play/Finger.h"
#include "server/GameDataPage.h"
#include "server/GameServer.h"
#include "ui/localization/GameLocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

struct MiniGameScreens : testing::Test {
    Phone phone;
    const LuckyShotUserData& shots() { return *phone.user()->luckyShotUserData; }
    // Changes the server's user, then puts both parts into the sideband of the call, so that the
    // phone's copy, which shots() reads, follows.
    void asServer(const std::function<void(LuckyShotUserData&, GlobalProgress&)>& change) {
        phone.asServer([&](ServerCall& call) {
            User& user = call.player.change<User>();
            change(*user.luckyShotUserData, *user.globalProgress);
            call.sideband().luckyShotUserData = user.luckyShotUserData;
            call.sideband().globalProgress = user.globalProgress;
        });
    }
    void leaveShots(int free, int paid) {
        asServer([=](LuckyShotUserData& shots, GlobalProgress&) {
            shots.freeShotsRemaining = free, shots.paidShotsRemaining = paid;
        });
    }
    void setGems(int gems) {
        asServer([=](LuckyShotUserData&, GlobalProgress& progress) { progress.premium = gems; });
    }
};

// Counts what the screen asks of its play and starts no shot. The purchase flag stays set until a
// test clears it.
struct LuckyPlay : Object, ILuckyShotPlay {
    int played = 0, left = 0;
    bool hasBought = false;
    void exit() override { ++left; }
    void play() override { ++played; }
    void purchaseHasOccurred() override { hasBought = true; }
    bool didAPurchaseOccur() const override { return hasBought; }
    int getRingClearedLastShot() const override { return 1; }
};

}

TEST_F(MiniGameScreens, LieBehindTheMainMenu) {
    phone.play("MiniGamesCard");
    EXPECT_TRUE(phone.shows(miniGamesScreen));
    EXPECT_EQ(phone.textOf("courseLabel"), "Heron Lake");
    const auto lane = getService<MiniGamesServiceApi>().getCurrentMiniGamesEventData();
    EXPECT_TRUE(phone.shows("miniGameSelect", std::string(enumText(lane->config.difficulty)) + "-today"))
        << phone.whatIsThere();
    // The label has to follow the language while the screen stays open. German stays set
    // afterwards, so the rest goes by names of nodes and windows instead of texts.
    for (auto [language, name] : {std::pair("ja", "ヘロンレイク"), std::pair("de", "Heron Lake")}) {
        World::Scope inHand(phone.world);
        GameLocManager::instance()->setLanguage(language).ifPossible();
        EXPECT_EQ(phone.textOf("courseLabel"), name);
    }
    phone.tap("backButton");
    EXPECT_TRUE(phone.shows(modeSelectScreen));
    phone.tap("MiniGamesCard");
    EXPECT_TRUE(phone.shows(miniGamesScreen));
    phone.press(Key::Back);
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(mainMenuScreen));
}

TEST_F(MiniGameScreens, AreAnnouncedByWhatIsFree) {
    leaveShots(3, 18);
    phone.tap("playButton");
    const auto& golf = phone.user()->miniGamesUserData->miniGolf;
    // The card adds up the free shots of both games, and the mini golf state may be absent. With 5
    // free putts it has to end with 8; 26 would include the 18 paid shots.
    const int free = 3 + (golf ? golf->freeShotsRemaining : 0);
    const std::string card = phone.textOf("MiniGamesCard");
    EXPECT_TRUE(phone.shows("menu", "mode.label.free-shot-available"));
    EXPECT_TRUE(card.ends_with(std::to_string(free)) && !card.ends_with(std::to_string(18 + free))) << card;
}

TEST_F(MiniGameScreens, BetweenShotsFollowWhatIsLeft) {
    LuckyPlay play;
    auto open = [&] {
        loadWindow(miniGamePlayScreen, {Ref<IMiniGamePlay>(&play)});
        phone.rest();
        return phone.shows(miniGamePlayScreen);
    };
    ASSERT_TRUE(open());
    EXPECT_EQ(phone.textOf("titleLabel"), "Lucky shot");
    phone.tap("playButton");
    EXPECT_EQ(play.played, 1);
    EXPECT_FALSE(play.hasBought);

    // With paid shots alone the title changes, and opening the screen already reports a purchase
    // to the play, though nothing was bought here.
    leaveShots(0, 2);
    ASSERT_TRUE(open());
    EXPECT_EQ(phone.textOf("titleLabel"), "Golden shot");
    EXPECT_TRUE(play.hasBought);

    // Nothing left: more can be bought, and a player with too few gems is led to more.
    leaveShots(0, 0);
    phone.rest(0.5);
    EXPECT_FALSE(phone.canTap("playButton"));
    // One gem is too few for the price, so paying opens the other window; closing that leads back
    // to the confirmation.
    setGems(1);
    phone.tap("buyButton");
    ASSERT_TRUE(phone.shows(confirmPurchaseModal));
    phone.tap("price");
    ASSERT_TRUE(phone.shows(oocModal));
    phone.tap("closeButton");
    ASSERT_TRUE(phone.shows(confirmPurchaseModal)) << "they can try again";
    setGems(1000);
    // The golden shot above has set the flag, so without this the check below would hold even if
    // nothing was bought.
    play.hasBought = false;
    phone.tap("price", 3);
    EXPECT_TRUE(play.hasBought);
    EXPECT_GT(shots().paidShotsRemaining, 0);
    EXPECT_TRUE(phone.canTap("playButton"));
    phone.tap("backButton");
    EXPECT_EQ(play.left, 1);

    // With no shots left and the event over, the screen leaves by itself. The back button has made
    // `left` 1, so the check asks for more than that.
    asServer([](LuckyShotUserData& shots, GlobalProgress&) {
        shots.freeShotsRemaining = shots.paidShotsRemaining = 0;
        *shots.eventEndTime -= std::chrono::days(2);  // new shots wait outside
    });
    phone.rest(0.5);
    EXPECT_GT(play.left, 1);
}

TEST_F(MiniGameScreens, ARingShowsAllThatItPays) {
    auto& popups = UIManager::instance()->getUILayer(LayerType::Popups)->node();
    auto& ring = *Blueprint::load(phone.world, "Components/RingReward")
                      ->instantiate(&popups)
                      .get<LuckyShotRewardsListItemController>();
    BagRewardPreview::RewardDefn pays{.coins = 1500, .premium = 7, .masteryPins = 2};
    // The unknown pin must be left out: no "X 9" appears in the amounts below, while the pin pack
    // is shown as "X 1".
    pays.pinDefn = {.pins = {{"compass_1", 4}, {"nobody knows it", 9}}, .pinPackIds = {"pins.silver"}};
    pays.specialPins = {{SpecialPin::PRACTICE_PIN, 3}};
    pays.ballDefn = {.balls = {{"dewdrop", 5}}};
    ring.updateData(pays);
    std::vector<std::string> amounts;
    for (auto* item : ring.node().findAllBelow<RingRewardItem>()) amounts.push_back(item->amount->text());
    EXPECT_EQ(amounts, (std::vector<std::string>{"X 1", "X 4", "X 2", "X 3", "X 5", "x1,500", "x7"}));
    phone.tap("X 5");
    EXPECT_TRUE(phone.shows(ballInfoModal)) << phone.whatIsThere();
}

TEST_F(MiniGameScreens, ABagIsOpenedByTaps) {
    RewardedItem won, more;
    won.virtualCoins = 500;
    // The driver comes in both items, with 2 and 3 cards, yet gets one title: the four wins make
    // three titles below.
    won.clubCardPacks = {{"driver_northwind", 2}, {"wedge_feather", 5}};
    more.clubCardPacks = {{"driver_northwind", 3}};
    OpenMysteryRewardsLoadData data{.mysteryBagType = BagType::gold, .rewardedItems = {won, more}};
    data.previousUserClubAndBallIds = std::set<std::string>{"wedge_feather"};
    loadWindow(openMysteryRewardsModal, data);
    ASSERT_TRUE(phone.shows(openMysteryRewardsModal));
    std::vector<std::string> titles;
    for (int i = 0; i < 3; ++i) {
        phone.tap("next", 0.1);  // quicker than the cards turn
        titles.push_back(phone.textOf("title"));
    }
    EXPECT_EQ(titles, (std::vector<std::string>{"Northwind", "Feather", "Coins"}));
    // The fourth tap shows everything together, and the longer wait proves that it does not close
    // by itself; the fifth tap closes it.
    phone.tap("next", 2);
    EXPECT_TRUE(phone.canTap("next")) << "all of them together stay until the player has seen them";
    phone.tap("next");
    EXPECT_FALSE(phone.canTap("next"));
}

// Cards of clubs that cannot grow any more become coins, so a ring may pay nothing else.
TEST_F(MiniGameScreens, CoinsAloneFlyToTheWallet) {
    // Gives the player each club at its last level. This changes the server's user directly, so
    // the phone learns of it by starting anew below.
    auto& owned = phone.onServer().change<User>().inventory->clubs;
    for (auto& [id, levels] : gameDataOf(phone.server).clubProgressionConfig)
        owned[id] = std::make_shared<InventoryClub>(InventoryClub{id, levels.back()->level});
    phone.startAnew();
    phone.play("MiniGamesCard");
    phone.tap("playFlag");
    ASSERT_TRUE(phone.shows(miniGamePlayScreen)) << phone.whatIsThere();
    const auto coins = phone.user()->globalProgress->virtualCoins;
    phone.tap("playButton");
    Finger finger(phone.world, [this] { phone.frame(); });
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim(); }));
    finger.shoot();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }));
    finger.swing();
    // Either button ends the wait: "playButton" when the screen between shots returns, "next" when
    // a bag opens. The check after it accepts the first alone.
    ASSERT_TRUE(phone.runUntil([&] { return phone.canTap("playButton") || phone.canTap("next"); }, 60));
    EXPECT_TRUE(phone.shows(miniGamePlayScreen)) << phone.whatIsThere();
    phone.rest(1);
    // Taken from the wallet, so the test need not know which ring the ball has reached.
    const auto won = phone.user()->globalProgress->virtualCoins - coins;
    EXPECT_GT(won, 0);
    EXPECT_NE(phone.textOf("coins").find("+" + std::to_string(won)), std::string::npos) << phone.textOf("coins");
}
