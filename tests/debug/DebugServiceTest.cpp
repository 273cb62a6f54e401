/*
 * Logs lines on the client and reads them back from the player's file on the server, which keeps a
 * limited number of limited length.
 */
#include "debug/DebugService.h"

#include "debug/server/DebugPage.h"
#include "engine/text/PlainText.h"
#include "net/LocalGame.h"

using namespace Game;

TEST(DebugService, TheServerKeepsThePlayersLastLines) {
    LocalGame game;
    DebugService::logInfo("lost: nobody is connected");
    game.signInAs("Ada");
    game.run(1);
    std::string umlauts;
    // An ä takes two bytes in UTF-8, so the limit must count characters.
    for (std::size_t i = 0; i < ClientLog::longestLine + 5; ++i) umlauts += "ä";
    DebugService::logInfo("first");
    // With "first", the long line and "last" this makes one line more than fits, so "first" drops
    // out and "2" leads.
    for (std::size_t i = 2; i < ClientLog::mostLines; ++i) DebugService::logInfo(std::to_string(i));
    DebugService::logInfo(umlauts);
    // Once this call is answered, the earlier lines are there too.
    const auto last = getService<DebugServiceApi>().serverLog("last");
    ASSERT_TRUE(game.runUntil([&] { return last.isResolved(); }));

    const auto& lines = game.player().get<ClientLog>(ClientLog::file).lines;
    ASSERT_EQ(lines.size(), ClientLog::mostLines);
    EXPECT_EQ(lines.front().message, "2");
    EXPECT_EQ(decodeUtf8(lines[lines.size() - 2].message).size(), ClientLog::longestLine);
    EXPECT_EQ(lines.back().message, "last");
    EXPECT_GT(lines.back().clientTime, Instant());
}
