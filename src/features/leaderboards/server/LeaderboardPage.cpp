/*
 * Keeps the board in step with players who come, go and play matches, and answers requests for
 * parts of it. The requests refresh the board before reading it, and their answers carry its size
 * beside the entries. A timer refreshes it too while somebody is connected.
 */
#include "features/leaderboards/leaderboards/LeaderboardCommands.h"
#include "features/leaderboards/server/Board.h"
#include "features/progression/Deeds.h"
#include "models/User.h"
#include "server/CommandAsked.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

constexpr int mostEntries = 200;  // of one answer

class LeaderboardPage : public ServerPage {
public:
    explicit LeaderboardPage(GameServer& server) : board(server) {
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) {
            // Players without a User yet are not put on the board.
            if (player.has<User>()) board.update(player);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { board.leave(player); });
        // First the place that the player had, then the one that the match has brought them to.
        server.hear<MatchPlayed>([this, &server](ServerCall& call, const MatchPlayed& played) {
            if (findResident(server, played.opponentId)) board.residentHasPlayed();
            const auto tell = [this](ServerCall& call) {
                call.sideband().updatedLeaderboardEntry = {std::make_shared<LeaderboardEntry>(own(call)), board.size()};
            };
            // Has to come before the update, or the old place would be lost. The same closure is
            // run again later for the new one.
            tell(call);
            board.update(call.player);
            laterFor(server, call.player.id, [tell, &server](ServerPlayer& player) { tell(server.callOf(player)); });
        });
        // Made ahead of time, so that nobody has to wait for it.
        server.every(Board::lifetime, [this, &server] {
            if (!server.connectedPlayers().empty()) board.refresh();
        });
        server.on<GetUserLeaderboardEntryCommand>([this](ServerCall& call, const Empty&) {
            return GetUserLeaderboardEntryCommand::Result{{own(call), board.size()}};
        });
        server.on<GetLeaderboardEntriesRangeCommand>(
            [this](ServerCall&, const GetLeaderboardEntriesRangeCommand::Params& params) {
                board.refresh();
                // The upper limit is one past the end, which also keeps the bounds in order for an
                // empty board. A request for 50 to 1000 on a long board is cut to 50 to 249.
                const int first = std::clamp(params.minRank, 1, board.size() + 1);
                return answer(board.between(first, std::min(params.maxRank, first + mostEntries - 1)));
            });
        server.on<GetLocalLeaderboardEntriesCommand>([this](ServerCall& call,
                                                            const GetLocalLeaderboardEntriesCommand::Params& params) {
            const int rank = own(call).rank;
            // At most 100 to either side, and a negative number counts as 0.
            const auto within = [](int number) { return std::clamp(number, 0, mostEntries / 2); };
            return answer(board.between(rank - within(params.numEntriesAbove), rank + within(params.numEntriesBelow)));
        });
        server.on<GetFriendsLeaderboardEntriesCommand>(
            [this](ServerCall& call, const GetFriendsLeaderboardEntriesCommand::Params& params) {
                board.refresh();
                const auto others = once(params.uids);
                // A set, so that an id given twice, or the player's own, counts once.
                std::set<std::string> all(others.begin(), others.end());
                all.insert(call.player.id);
                return answer(board.amongThemselves(all));
            });
    }

private:
    LeaderboardEntry own(ServerCall& call) {
        board.refresh();
        // A player who is not on the board gets an entry with just their id and default values.
        return board.find(call.player.id).value_or(LeaderboardEntry{.userId = call.player.id});
    }
    LeaderboardEntriesResult answer(std::vector<LeaderboardEntry> entries) const {
        return {std::move(entries), board.size()};
    }
    Board board;
};
const ServerPageClass<LeaderboardPage> leaderboardPage;

}

}
