#include "../../PassTime.h"
#include "../../server/OwnEvents.h"
#include "RoundClient.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/cup/CrestalCupCommands.h"
#include "features/leaderboards/server/CrestalCupPage.h"
#include "features/store/service/StoreCommands.h"

using namespace Game;

// Two tournaments that are open to some: the one for who knows a code, the other for the best of a cup.
TEST(EntryRules, ACodeAndACupOpenTheirTournaments) {
    std::string text = Folder("content/events").read("tournaments.json").value();
    const auto put = [&text](std::string_view what, std::string_view by, std::size_t behind = 0) {
        const std::size_t at = text.find(what, behind);
        ASSERT_NE(at, text.npos) << what;
        text.replace(at, what.size(), by);
    };
    put(R"("vale-four": {)", R"("first-light": {)");
    put(R"("config": {)", R"("config": {"entryRequirements": [{"type": "PromoCodeRule"}],)", text.find("first-light"));
    put(R"("config": {)", R"("config": {"entryRequirements": [
        {"type": "CrestalCupFinishesRule", "quantity": 1, "maxFinalRank": 100}],)");
    OwnEvents own("tournaments.json", text);
    GameServer& server = *own;

    const struct {
        const char* tournament;
        std::function<void(RoundClient&)> qualify;
    } ways[] = {{"first-light",
                 [](RoundClient& ada) { (void)ada.connection->runCommand<RedeemPromoCodeCommand>({"FIRSTLIGHT"}); }},
                {"heron-nine", [](RoundClient& ada) {
                     ada.asServer([](ServerCall& call) {
                         std::optional<CrestalCupStats> stats;
                         call.server.tell(call, CupBattleEnded{1, 3, 6000, stats});
                         call.player.change<User>().permissions.insert(UserPermission::SUPERUSER);  // ends the cup
                     });
                     (void)ada.connection->runCommand<EndCrestalCupCommand>();
                 }}};
    for (auto& way : ways) {
        SCOPED_TRACE(way.tournament);
        RoundClient ada(way.tournament, {.server = &server});
        passTimeUntil(*ada.clock, *readInstant("2026-05-13T13:00:00Z")), ada.run(5);
        ada.asServer([](ServerCall& call) { call.player.change<User>().leagueUserData->maxDivisionIdReached = 2; });
        ada.run(61);
        const auto open = ada.running(way.tournament);
        ASSERT_TRUE(open);
        EXPECT_NE(ada.play(open->id), "");
        way.qualify(ada);
        ada.run(2);
        EXPECT_EQ(ada.play(open->id), "");
    }
}
