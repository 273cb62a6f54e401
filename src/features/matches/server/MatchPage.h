#pragma once
#include "features/matches/MatchEvents.h"
#include "features/matches/MatchUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

// What all matches have in common on the server, whoever judges them: matches of two, rounds of a tournament, battles.
// A match belongs to the page that made up its id. Clients ask by the same commands for all of them, and that page
// answers:
//
//     server.hear<MatchAsked>([this](ServerCall& call, const MatchAsked& asked) {
//         if (isMine(asked.matchId)) asked.info = describe(asked.matchId);
//     });
//     server.hear<MatchFollowed>(...);  // events: all that he has missed
//     server.hear<MatchActed>(...);     // a shot, a forfeit ...
//
//     openMatchTicket(call, {.token = token, .matchId = id, .createTime = server.now()});
//     tellMatch(server, id, {"player-1", "player-2"}, events);
namespace Game {

using SentMatchEvents = std::vector<std::shared_ptr<MatchEvent>>;

// A player wants to know what the match is like.
struct MatchAsked {
    const std::string& matchId;
    std::optional<MatchInfo>& info;  // none: there is no such match, or it is not his
};
// A player listens from now on. Whoever was killed and has come back does so again.
struct MatchFollowed {
    const std::string& matchId;
    SentMatchEvents& events;  // that he gets at once
};
// A player no longer listens. After a match's last event that says that he has read it.
struct MatchLeft {
    const std::string& matchId;
};
// A player has done something. It is his own action, or a computer golfer's, whom his client plays: `userId` then names
// that one, and the page looks whether he is one.
struct MatchActed {
    const std::shared_ptr<UserMatchAction>& action;
};

// A player as the others see him, with a copy of his bag. His trophies by tour stand in his document.
MatchPlayerInfo matchPlayerOf(ServerPlayer& player, bool usesMasteryPin);
void takeStanding(MatchPlayerInfo& info, const Map<int, TourEntry>& entries);

// The list of matches in the player's document.
void openMatchTicket(ServerCall& call, MatchTicket ticket);
void closeMatchTicket(ServerCall& call, const std::string& token);

// Whether the player's present run of the client listens. It may be cut off at the moment: then it hears all later.
bool isListening(ServerPlayer& player, const std::string& matchId);
// Goes out in one message to each of these players who listens; others, such as computer golfers, are left out.
void tellMatch(GameServer& server, const std::string& matchId, const std::vector<std::string>& userIds,
               const SentMatchEvents& events);

// A player's next shot on a hole, and whether it was in time. What comes again, or was judged without it, is known by
// its number.
struct AwaitedShot {
    enum class Verdict { Unexpected, InTime, TooLate };
    // A shot is made when its flight has been computed, which takes a moment; then it has to get here.
    static constexpr Duration computing = std::chrono::seconds(1), underWay = std::chrono::seconds(5);

    int holeIndex = 0, shotIndex = 0;
    std::optional<Instant> inputStart, inputEnd;  // his clock; none before he was ready

    void begin(Instant start, Duration length) { inputStart = start, inputEnd = start + length; }
    void next() { ++shotIndex, inputStart.reset(), inputEnd.reset(); }
    bool isMeant(const UserShotAction& action) const {
        return action.stageIndex == holeIndex && action.shotIndex == shotIndex;
    }
    Verdict judge(const UserShotTakenAction& shot) const;
    // Nothing can come any more from somebody who is there since then.
    bool isOver(Instant now, Instant thereSince) const {
        return inputEnd && now > std::max(*inputEnd, thereSince) + underWay;
    }
    static void describe(Fields<AwaitedShot>& f);
};

}
