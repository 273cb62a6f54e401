#include "../../modes/tournament/RoundByTouches.h"
#include "../store/Tally.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Canvas.h"
#include "features/store/RewardPage.h"
#include "features/tournaments/standings/TournamentStandingsRow.h"

using namespace Game;

namespace {

struct TournamentWays : testing::Test {
    Phone phone;
    Finger finger{phone.world, [this] { phone.frame(); }};

    static TournamentGameModeController* round() {
        return dynamic_cast<TournamentGameModeController*>(GameModeManager::getCurrentGameMode());
    }
    void openHub() {
        phone.reachMenu();
        phone.play("TournamentWidget");
        ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    }
    void openTournament(const char* name = "The Heron Nine") {
        phone.tap(name);
        ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
    }
    bool standsOnTheCourse() {
        return phone.runUntil([&] { return round() && (finger.canAim() || finger.canPutt()); }, 60);
    }
};

}

TEST_F(TournamentWays, FromHomeToTheTeeAndBack) {
    openHub();
    openTournament();
    if (HasFatalFailure()) return;
    phone.tap("continueButton");
    ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
    finger.shoot();
    for (int i = 0; i < 600 && !finger.canSwing(); ++i) phone.frame();
    finger.swing();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canAim() || finger.canPutt(); }, 90)) << phone.whatIsThere();

    // The pause menu leads to the table and back, and home by way of the tournament, where the round waits.
    phone.press(Key::Back);
    ASSERT_TRUE(phone.shows(BlueprintPaths::PauseModal)) << phone.whatIsThere();
    phone.tap("viewStandingsButton");
    ASSERT_TRUE(phone.shows(BlueprintPaths::StandingsScorecardModal)) << phone.whatIsThere();
    EXPECT_TRUE(phone.canTap("TournamentStandingsRow"));
    phone.tap("backButton");
    phone.press(Key::Back);
    phone.tap("saveExitButton", 4);
    ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.findsText("Continue round")) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(BlueprintPaths::TournamentHubScreen)) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.shows(BlueprintPaths::MainMenuScreen)) << phone.whatIsThere();
}

namespace {

// A tournament from the menu to what its place has paid.
struct WholeTournament : TournamentWays {
    RoundByTouches round{phone};
    TournamentInfoPointer played;

    TournamentServiceApi& service() { return getService<TournamentServiceApi>(); }
    // The open one that ends first; the hub shows it first.
    TournamentInfoPointer playing() {
        for (const auto& info : service().getActiveTournaments())
            if (info->isActive()) return info;
        return nullptr;
    }
    void playToTheEnd() {
        ASSERT_TRUE(standsOnTheCourse()) << phone.whatIsThere();
        played = playing();
        ASSERT_TRUE(played) << phone.whatIsThere();
        round.tally.clear();
        while (round.waitForTurn()) {
            const auto before = round.tally;
            round.hit();
            ASSERT_TRUE(phone.runUntil([&] { return round.tally != before || !round.mode(); }, 10));
        }
        ASSERT_EQ(round.tally.size(), played->config->divisions[0].stages[0].holeInfo.size());
        ASSERT_TRUE(phone.shows(BlueprintPaths::TournamentInfoScreen)) << phone.whatIsThere();
    }
    int place(const std::string& id) {
        const auto asked = service().getTournamentLeaderboard(id, std::nullopt);
        phone.runUntil([&] { return !asked.isPending(); }, 20);
        if (asked.isResolved() && asked.value())
            for (const auto& row : asked.value()->entries)
                if (row.userId == phone.user()->id) return row.rank.value_or(0);
        return 0;
    }
    BagRewardPreview::RewardDefn promised(const TournamentInfo& info, int place) {
        for (const auto& row : info.config->divisions.front().scaledRewardPreview->rewards)
            if (place <= row.maxRank) return row;
        return {};
    }
    Duration untilEnd() { return played->config->getEndTime() - TimeUtil::gameTimeNow() + 30s; }
};

}

TEST_F(WholeTournament, FromTheMenuToItsReward) {
    openHub();
    openTournament();
    phone.tap("continueButton");
    playToTheEnd();
    std::cout << ::testing::PrintToString(round.tally) << " place " << place(played->id) << " " << phone.whatIsThere() << std::endl;
    const auto before = holdings(phone.onServer().get<User>());
    phone.killAndStart(untilEnd());
    phone.rest(3);
    std::cout << phone.whatIsThere() << std::endl;
    phone.tap("goOn", 3);
    std::cout << phone.whatIsThere() << std::endl;
    phone.tap("closeButton", 3);
    std::cout << phone.whatIsThere() << std::endl;
    while (phone.canTap("next")) phone.tap("next", 1);
    phone.rest(3);
    std::cout << phone.whatIsThere() << std::endl;
    for (auto& [what, count] : holdings(phone.onServer().get<User>()))
        if (!before.contains(what) || before.at(what) != count) std::cout << what << " " << count << std::endl;
}
