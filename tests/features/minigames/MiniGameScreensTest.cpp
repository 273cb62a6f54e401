#include "../../app/GameStart.h"
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/input/Input.h"
#include "features/minigames/LuckyShotUserData.h"
#include "features/minigames/MiniGamePlay.h"
#include "features/store/OpenMysteryRewards.h"

using namespace Game;

namespace {

// The whole game, from the main menu on.
struct MiniGameScreens : testing::Test {
    StartServer server;
    GameStart start{server, server.disk.part<engine::DataFolder>().at("player")};

    void SetUp() override {
        start.begin();
        ASSERT_TRUE(start.reachesTheMenu());
    }
    bool shows(LayerType layer, std::string_view path) {
        return start.runUntil([&] { return start.shown(layer) && start.shown(layer)->path == path; }, 10);
    }
    std::string text(LayerType layer, std::string_view name) {
        for (auto* label : start.shown(layer)->node().findAllBelow<engine::Label>())
            if (label->node().name() == name) return label->text();
        return "";
    }
    LuckyShotUserData& shots() { return *getService<UserServiceApi>().getUser()->luckyShotUserData; }
};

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
    start.run(1);
    ASSERT_TRUE(start.press(LayerType::Screen, "miniGames"));
    ASSERT_TRUE(shows(LayerType::Screen, BlueprintPaths::MiniGamesScreen));
    EXPECT_EQ(text(LayerType::Screen, "courseLabel"), "Heron Lake");
    ASSERT_TRUE(start.press(LayerType::Screen, "backButton"));
    EXPECT_TRUE(start.reachesTheMenu());

    ASSERT_TRUE(start.press(LayerType::Screen, "miniGames"));
    ASSERT_TRUE(shows(LayerType::Screen, BlueprintPaths::MiniGamesScreen));
    for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
        start.world.part<Input>().push({.kind = kind, .key = Key::Back});
    EXPECT_TRUE(start.reachesTheMenu());
}

TEST_F(MiniGameScreens, BetweenShotsFollowWhatIsLeft) {
    LuckyPlay play;
    auto open = [&] {
        UIManager::instance()->loadViewIntoLayer(BlueprintPaths::MiniGamePlayScreen, LayerType::Screen,
                                                 MiniGamePlayData{Ref<IMiniGamePlay>(&play)});
        start.run(1);
        return shows(LayerType::Screen, BlueprintPaths::MiniGamePlayScreen);
    };
    ASSERT_TRUE(open());
    EXPECT_EQ(text(LayerType::Screen, "titleLabel"), "Lucky shot");
    ASSERT_TRUE(start.press(LayerType::Screen, "playButton"));
    EXPECT_EQ(play.played, 1);
    EXPECT_FALSE(play.hasBought);

    shots().freeShotsRemaining = 0, shots().paidShotsRemaining = 2;
    ASSERT_TRUE(open());
    EXPECT_EQ(text(LayerType::Screen, "titleLabel"), "Golden shot");
    EXPECT_TRUE(play.hasBought);

    // Nothing left, and nothing to buy yet: the player is told, and stays where he can go on.
    shots().paidShotsRemaining = 0;
    start.run(1.5f);
    EXPECT_FALSE(start.button(LayerType::Screen, "playButton"));
    ASSERT_TRUE(start.press(LayerType::Screen, "buyButton"));
    EXPECT_TRUE(shows(LayerType::Popups, BlueprintPaths::GenericModal));
    ASSERT_TRUE(start.press(LayerType::Screen, "backButton"));
    EXPECT_EQ(play.left, 1);

    shots().eventEndTime = TimeUtil::now() - 5s;  // new shots wait outside
    start.run(1.5f);
    EXPECT_GT(play.left, 1);
}

TEST_F(MiniGameScreens, ABagIsOpenedByTaps) {
    RewardedItem won, more;
    won.virtualCoins = 500;
    won.clubCardPacks = {{"driver_northwind", 2}, {"wedge_feather", 5}};
    more.clubCardPacks = {{"driver_northwind", 3}};
    OpenMysteryRewardsLoadData data{.mysteryBagType = BagType::gold, .rewardedItems = {won, more}};
    data.previousUserClubAndBallIds = std::set<std::string>{"wedge_feather"};
    auto open = [&] {
        UIManager::instance()->loadViewIntoLayer(BlueprintPaths::OpenMysteryRewardsModal, LayerType::Popups, data);
        return shows(LayerType::Popups, BlueprintPaths::OpenMysteryRewardsModal);
    };
    ASSERT_TRUE(open());
    std::vector<std::string> titles;
    for (int i = 0; i < 3; ++i) {  // quicker than the cards turn
        ASSERT_TRUE(start.press(LayerType::Popups, "next"));
        start.run(0.1f);
        titles.push_back(text(LayerType::Popups, "title"));
    }
    EXPECT_EQ(titles, (std::vector<std::string>{"Northwind", "Feather", "Coins"}));
    ASSERT_TRUE(start.press(LayerType::Popups, "next"));
    start.run(2);
    ASSERT_TRUE(start.shown(LayerType::Popups)) << "all of them together stay until the player has seen them";
    ASSERT_TRUE(start.press(LayerType::Popups, "next"));
    EXPECT_TRUE(start.runUntil([&] { return !start.shown(LayerType::Popups); }, 5));
}
