/*
 * Takes two opponents from the end of one match into the next, or lets them part. A request is
 * kept in the `rematch` of its side; once both sides hold one, or a resident's pause is over,
 * playAgain hands the entrants to the matchmaker and marks both sides as gone. Other departures go
 * through leaveResults, which tells the opponent and refuses a request that nobody is left to
 * accept. goOn has to be called repeatedly, because the resident's answer and the removal of
 * disconnected players depend on the time that has passed.
 */
#include "features/h2h/server/Rematches.h"

#include "features/clubs/server/ChatPage.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/social/server/SocialPage.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"

namespace Game {

using Status = H2HOpponentRematchStatusMessage::Status;

static constexpr Duration residentConsiders = 1500ms;
static constexpr Duration leavesResultsAfter = 10s;  // without a link
// A match that the player's game has not heard of costs nothing for so long. Who stays away longer has kept the other
// one waiting, and loses.
static constexpr Duration calledOffWithin = 10s;

// --- what the other one hears

void Rematches::say(const std::string& matchId, const H2HSide& side, const char* phrase) {
    // Names and pictures are the same in anybody's call, and a resident has none.
    ServerPlayer* player = server.findPlayer(side.userId);
    // For a side without a ServerPlayer, the opponent's call does the lookup; one of the two has
    // to be found.
    if (!player) player = server.findPlayer(matchOf(matchId).other(side).userId);
    const auto shown = socialInfoOf(server.callOf(*player), side.userId);
    sayInChat(server, matchId, {side.userId, shown ? shown->name : "", shown ? shown->imageUrl : ""},
              std::make_shared<PreCannedTextChatItem>(phrase));
}

// The message names the side that has decided, but goes to its opponent. If the server finds no
// player for that opponent, nothing is sent.
void Rematches::tellOther(const std::string& matchId, const H2HSide& side, Status status) {
    H2HOpponentRematchStatusMessage message;
    message.matchId = matchId;
    message.userId = side.userId;
    message.status = status;
    if (ServerPlayer* other = server.findPlayer(matchOf(matchId).other(side).userId))
        other->push<H2HTopic>(std::move(message));
}

// --- once more

static Opponents opponentsOf(const H2HMatch& match) {
    return match.isBetweenFriends ? Opponents::Friends : Opponents::Found;
}

// All checks come before anything is stored, so a refused request leaves no wish behind and the
// opponent hears nothing of it.
void Rematches::ask(ServerCall& call, const std::string& matchId, const H2HEntrant& entrant) {
    if (!isInMatch(server, matchId, entrant.userId)) return matchmaker.refuse(entrant, "REJECTED_MATCH_REQUEST");
    H2HMatch& match = matchOf(matchId);
    H2HSide& side = *match.sideOf(entrant.userId);
    const H2HSide& other = match.other(side);
    const bool isClosed = server.shared().get<Maintenance>().isClosedTo(entrant.userId);
    if (!match.endedAt || isClosed || side.hasLeft || other.hasLeft)
        return matchmaker.refuse(entrant, "REJECTED_MATCH_REQUEST");
    const auto fee = feeOf(*gameDataOf(server).h2hConfig.at(match.tour), entrant.currency, opponentsOf(match));
    if (!fee || !Matchmaker::canPay(call, *fee)) return matchmaker.refuse(entrant, "NOT_ENOUGH_CURRENCY");
    side.rematch = entrant;
    say(matchId, side, H2HServiceApi::requestedRematchChatId);
    tellOther(matchId, side, Status::ACCEPTED);
    // Against a resident, goOn completes the request about 1.5 seconds later. Between two players
    // the first request just waits; the second finds `other.rematch` set and starts the match at
    // once.
    if (other.isResident)
        match.residentAnswersAt = server.now() + residentConsiders;
    else if (other.rematch)
        playAgain(matchId);
}

void Rematches::playAgain(const std::string& matchId) {
    H2HMatch& match = matchOf(matchId);
    std::array<H2HEntrant, 2> entrants;
    for (std::size_t i = 0; i < 2; ++i) {
        H2HSide& side = match.sides[i];
        // A side without a request of its own, such as a resident, enters with nothing but its id.
        entrants[i] = side.rematch.value_or(H2HEntrant{.userId = side.userId});
        // The requests are taken out before the matchmaker answers them, so that nothing answers
        // them again from here. With hasLeft set, ask turns down further requests for this match,
        // even if begin fails.
        side.rematch.reset();
        side.hasLeft = true;
    }
    if (!matchmaker.begin(*gameDataOf(server).h2hConfig.at(match.tour), entrants, opponentsOf(match)))
        for (const H2HEntrant& entrant : entrants)
            matchmaker.refuse(entrant, "REJECTED_MATCH_REQUEST");  // one was told why
    H2HReferee::tidyUp(server, matchId);
}

// --- elsewhere

void Rematches::leaveResults(const std::string& matchId, const std::string& userId) {
    H2HMatch& match = matchOf(matchId);
    H2HSide& side = *match.sideOf(userId);
    H2HSide& other = match.other(side);
    // Only the first departure counts: a repeated call finds hasLeft set and merely tidies up, so
    // the opponent is told once.
    const bool wasThere = !std::exchange(side.hasLeft, true);
    if (wasThere && !other.isResident && !other.hasLeft) {
        say(matchId, side, H2HServiceApi::rejectedRematchChatId);
        tellOther(matchId, side, Status::REJECTED);
        if (const auto wish = std::exchange(other.rematch, std::nullopt))
            matchmaker.refuse(*wish, "REJECTED_MATCH_REQUEST");
    }
    H2HReferee::tidyUp(server, matchId);
}

void Rematches::leaveMatches(const std::string& userId) {
    for (auto& id : matchesOf(server, userId)) leaveMatch(id, userId);
}
void Rematches::leaveMatch(const std::string& matchId, const std::string& userId) {
    // A match without an end is forfeited first. The side is looked up only afterwards, since the
    // referee works on the same match.
    if (!matchOf(matchId).endedAt) H2HReferee(server, matchId).forfeit(userId);
    H2HSide& side = *matchOf(matchId).sideOf(userId);
    // hasReadTheEnd sees to it that the match is closed for this player once, however often they
    // leave.
    if (!std::exchange(side.hasReadTheEnd, true)) closeMatch(server.callOf(server.player(userId)), side.token);
    leaveResults(matchId, userId);
}

void Rematches::callOff(const std::string& userId) {
    for (auto& id : matchesOf(server, userId)) {
        H2HSide& side = *matchOf(id).sideOf(userId);
        const bool hasHeardOfIt = side.thereSince != Instant() || isListening(server.player(userId), id);
        // A waiting request is withdrawn and the results are left too, so that the opponent
        // doesn't go on waiting for an answer.
        if (const auto wish = std::exchange(side.rematch, std::nullopt)) {
            matchmaker.refuse(*wish, "CANCELLED_MATCH_REQUEST");
            leaveResults(id, userId);
        } else if (!matchOf(id).endedAt && !hasHeardOfIt) {
            // Without awaySince the absence counts as zero, which is in time. After 4 seconds away
            // the match is called off before the player leaves; after 12 seconds leaveMatch makes
            // them forfeit.
            const bool isInTime = server.now() - side.awaySince.value_or(server.now()) <= calledOffWithin;
            if (isInTime) H2HReferee(server, id).callOff(userId);
            leaveMatch(id, userId);
        }
    }
}

void Rematches::goOn(const std::string& matchId) {
    H2HMatch& match = matchOf(matchId);
    if (match.residentAnswersAt && server.now() >= *match.residentAnswersAt) {
        // Cleared before anything else, so that the answer falls due once, even when the request
        // is gone by then.
        match.residentAnswersAt.reset();
        const auto& [first, second] = match.sides;
        if (!first.rematch && !second.rematch) return;  // the player has withdrawn the request
        say(matchId, first.isResident ? first : second, H2HServiceApi::requestedRematchChatId);
        return playAgain(matchId);
    }
    // The first pass that finds a player disconnected starts the clock, a connection clears it,
    // and a pass at least 10 seconds later takes the player out.
    for (H2HSide& side : match.sides) {
        if (side.isResident || side.hasLeft) continue;
        if (server.player(side.userId).isConnected())
            side.awaySince.reset();
        else if (!side.awaySince)
            side.awaySince = server.now();
        else if (server.now() - *side.awaySince >= leavesResultsAfter)
            return leaveResults(matchId, side.userId);
    }
}

}
