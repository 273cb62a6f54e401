#include "../HolesOnly.h"
#include "../Phone.h"
#include "OwnContent.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/QSchoolUserData.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"

using namespace Game;

namespace {

// One player, before and after the game was released with other content.
struct ChangedContent : testing::Test {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    std::optional<GameServer> server;
    std::optional<Phone> phone;

    void release(const std::string& content, Phone::Player player = Phone::Player::KnowsTheGame) {
        phone.reset(), server.reset();
        server.emplace(GameServer::Settings{.folder = disk.inside("state"),
                                            .content = content,
                                            .made = holesOnly(disk),
                                            .bundles = disk.at("bundles").string()});
        phone.emplace(Phone::Options{.server = &*server, .folder = disk.at("phone"), .player = player});
    }
    static std::string replaced(const char* file, const std::string& what, const std::string& by) {
        std::string text = Folder("content").read(file).value();
        const auto at = text.find(what);
        EXPECT_NE(at, text.npos);
        return text.replace(at, what.size(), by);
    }
};

}

TEST_F(ChangedContent, ABallThatIsNoMoreIsNotPlayed) {
    const char* balls = "gamedata/balls.json";
    const std::string first = R"("basic": {)", retired = R"("retired": {
      "ballId": "retired", "cardType": "common", "refillType": "refillable", "powerMult": 1, "dateReleased": "2025-03-01T00:00:00Z",
      "metadata": {"orderId": 99, "name": "Retired", "categories": [{"ballId": "classic"}]}
    },
    )" + first;
    release(contentWith(disk, {{balls, replaced(balls, first, retired)}}));
    phone->asServer([](ServerCall& call) {
        Reward reward;
        reward.ballChances.push_back({.ballId = "retired", .quantity = 3, .percentChance = 100});
        giveReward(call, reward);
    });
    const auto selected = [this] { return phone->user()->inventory->selectedBag().selectedBallId; };
    {
        World::Scope inHand(phone->world);
        getService<InventoryServiceApi>().selectBall(*phone->user(), "retired", "a test").ifPossible();
    }
    phone->rest();
    ASSERT_EQ(selected(), "retired");
    release("content");
    EXPECT_EQ(selected(), "basic");
}

TEST_F(ChangedContent, AStepThatAsksForFewerMatchesIsDone) {
    const char* school = "gamedata/qschool.json";
    const std::string now = R"("warm_up",      2)", harder = R"("warm_up",      5)";
    release(contentWith(disk, {{school, replaced(school, now, harder)}}), Phone::Player::HasLearned);
    for (int match = 0; match < 3; ++match)
        phone->asServer([](ServerCall& call) { call.server.tell(call, MatchPlayed{.end = MatchPlayed::End::Won}); });
    ASSERT_EQ(phone->user()->qSchool->activeItemId, "warm_up");
    release("content", Phone::Player::HasLearned);
    const QSchoolUserData& progress = *phone->user()->qSchool;
    EXPECT_TRUE(progress.isDone("warm_up"));
    EXPECT_TRUE(progress.isDone("lucky_day")) << "with the match that was left over";
}
