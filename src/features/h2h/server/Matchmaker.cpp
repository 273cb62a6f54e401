/*
 * Brings two players together, or a player and a resident, and sets up their match. A search is
 * kept in shared state until another player asks for the same tour or goOn finds that the wait has
 * lasted long enough and brings a resident. Both ways lead to begin, which checks both fees before
 * it takes either, ends the searches, has make build the match and sends the same MatchInfo to
 * both. make fills the shared match and its info step by step, so its order matters.
 */
#include "features/h2h/server/Matchmaker.h"

#include "account/server/Newcomers.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/server/MatchHoles.h"
#include "features/h2h/server/ResidentOpponents.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/h2h/service/ZeroTrophiesLost.h"
#include "features/store/server/Rewards.h"
#include "net/services/server/Maintenance.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration anotherPlayerTakes = 10s;  // a free player may look for the same tour at any moment
// The shorter wait, used when nobody else is free: a search begun 4 seconds ago gets a resident
// then, but goes on until 10 seconds if someone is free.
constexpr Duration residentTakes = 3s;
constexpr Duration longestMatch = std::chrono::days(30);  // the server may sleep in the middle of it
constexpr int shotsOverPar = 4;

struct H2HMatchCount {
    int begun = 0;
    static void describe(Fields<H2HMatchCount>& f) { f("begun", &H2HMatchCount::begun); }
};

}

std::optional<CurrencyPrice> feeOf(const H2HConfigItem& tour, CurrencyType currency, Opponents opponents) {
    // The amounts stand in the order of Opponents: found, friends, a star's guest.
    const int coins = entryFor(opponents, {tour.coinCost, tour.friendChallengeCoinCost, 0});
    if (currency == CurrencyType::Virtual) return CurrencyPrice{float(coins), currency};
    const bool takesTickets = tour.sponsorshipCost > 0;
    // A ticket cost of 0 means that the tour takes no tickets, not that entry is free, so there is
    // no fee to return.
    if (currency != CurrencyType::SponsorshipTicketsH2H || !takesTickets) return std::nullopt;
    return CurrencyPrice{float(tour.sponsorshipCost), currency};
}

// --- the search

bool Matchmaker::canPay(ServerCall& call, const CurrencyPrice& fee) {
    // Tries the real payment and undoes it, so the check follows the same rules as the payment
    // that comes later in begin.
    if (!pay(call, fee)) return false;
    giveBack(call, fee);
    return true;
}

void Matchmaker::search(const H2HConfigItem& tour, const H2HEntrant& entrant) {
    auto& searches = server.shared().change<H2HSearches>().all;
    // Looks before the new search is added, so that this search cannot match itself. New ones go
    // to the end, so the first hit is the one listed longest; searches of disconnected players are
    // passed over but stay listed.
    const auto other = std::ranges::find_if(searches, [&](const H2HSearch& search) {
        return search.tour == tour.tour && server.player(search.entrant.userId).isConnected();
    });
    // Copied out because push_back may move the list and leave `other` invalid.
    const auto opponent = other == searches.end() ? std::nullopt : std::optional(other->entrant);
    searches.push_back({entrant, tour.tour, server.now()});
    // A first match is played against a resident even if a person is waiting. The search has to be
    // listed already, since bringResident looks it up there.
    if (isFirstMatchOf(server, entrant.userId))
        bringResident(entrant.userId);
    else if (opponent)
        begin(tour, {*opponent, entrant}, Opponents::Found);
}

void Matchmaker::stop(const std::string& userId) {
    auto& searches = server.shared().change<H2HSearches>().all;
    std::erase_if(searches, [&](const H2HSearch& search) { return search.entrant.userId == userId; });
}

void Matchmaker::callOff(const std::string& userId) {
    // The refusal needs the entrant's request, so it is sent before stop erases the search.
    for (const H2HSearch& search : server.shared().get<H2HSearches>().all)
        if (search.entrant.userId == userId) refuse(search.entrant, "CANCELLED_MATCH_REQUEST");
    stop(userId);
}

void Matchmaker::goOn() {
    // The work is put off because callOff and bringResident erase from the list this loop walks.
    // Each task takes copies of the id and the time, as the search may be gone when it runs.
    for (auto& search : server.shared().get<H2HSearches>().all)
        server.later({}, [this, userId = search.entrant.userId, since = search.since] {
            if (server.shared().get<Maintenance>().isClosedTo(userId)) return callOff(userId);
            // Judged anew on each round, so the wait shortens from 10 to 3 seconds once the last
            // free player enters a match.
            const Duration patience = isAnotherFree(userId) ? anotherPlayerTakes : residentTakes;
            if (server.player(userId).isConnected() && server.now() - since >= patience) bringResident(userId);
        });
}

bool Matchmaker::isAnotherFree(const std::string& userId) {
    const auto isOver = [this](auto& id) { return server.shared().get<H2HMatch>(id).endedAt.has_value(); };
    return std::ranges::any_of(Newcomers::othersThan(server, userId), [&](ServerPlayer* player) {
        // A player without any matches counts as free, as all_of holds for an empty list.
        return std::ranges::all_of(matchesOf(server, player->id), isOver);
    });
}

void Matchmaker::bringResident(const std::string& userId) {
    const auto& searches = server.shared().get<H2HSearches>().all;
    const auto found =
        std::ranges::find_if(searches, [&](const H2HSearch& each) { return each.entrant.userId == userId; });
    if (found == searches.end()) return;  // the player has a match, or no longer looks for one
    // A copy, because begin erases the search that `found` points to.
    const H2HSearch search = *found;
    const auto* tour = gameDataOf(server).h2hConfig.get(search.tour);
    if (!tour) return callOff(userId);  // the game was released without it meanwhile
    const H2HEntrant resident{.userId = residentFor(server, userId, search.tour)};
    begin(**tour, {search.entrant, resident}, Opponents::Found);
}

// --- two who have found each other

void Matchmaker::answer(const H2HEntrant& entrant, std::shared_ptr<MatchInfo> info, const char* refusal) {
    // Residents have no player record, so nothing is sent to them.
    ServerPlayer* player = server.findPlayer(entrant.userId);
    if (!player) return;
    JoinH2HMatchResponse response;
    response.requestId = entrant.requestId;
    response.matchInfo = std::move(info);
    if (refusal) response.exception = ServiceException{"", refusal, "h2h"};
    player->push<H2HTopic>(std::move(response));
}

bool Matchmaker::begin(const H2HConfigItem& tour, std::array<H2HEntrant, 2> entrants, Opponents opponents) {
    const auto canEnter = [&](const H2HEntrant& entrant) {
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (!player) return true;                                   // a resident
        const auto fee = feeOf(tour, entrant.currency, opponents);  // none if the tour has changed since they asked
        return fee ? canPay(server.callOf(*player), *fee) : false;
    };
    // Both are checked before anything is taken, so nobody pays for a match that the other cannot
    // enter. Whoever fails loses their search and is told why; the other's search stays listed.
    for (const H2HEntrant& entrant : entrants) {
        if (canEnter(entrant)) continue;
        stop(entrant.userId);
        refuse(entrant, "NOT_ENOUGH_CURRENCY");
        return false;
    }
    for (H2HEntrant& entrant : entrants) {
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (!player) continue;
        ServerCall& call = server.callOf(*player);
        (void)pay(call, feeOf(tour, entrant.currency, opponents).value());  // they can
        // Becomes false if the pins could not be taken, and make then builds the side without
        // them.
        if (entrant.usesMasteryPin)
            entrant.usesMasteryPin = takeMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server)));
        stop(entrant.userId);
    }
    const auto info = std::make_shared<MatchInfo>(make(tour, entrants, opponents));
    for (const H2HEntrant& entrant : entrants) answer(entrant, info);
    return true;
}

// The player's document names the match at once.
static void openMatch(ServerCall& call, const H2HConfigItem& tour, const H2HSide& side) {
    // A reference to the pointer in the document, so a standing created here is stored there too.
    auto& standing = call.player.change<User>().h2hUserData;
    if (!standing) standing = std::make_shared<H2HUserData>();
    standing->getTourEntry(tour.tour);
    standing->activeMatch = ActiveMatchData{.matchConfigId = tour.matchConfigId,
                                            .matchToken = side.token,
                                            .consumedBallId = {},
                                            .escrow = int(side.fee.price),
                                            .consumedPinIds = {}};
    call.sideband().h2hUserData = standing;
}

// The match's own hole and the first one after a tie, as their courses have them.
static std::array<CourseConfigItem::HoleInfo, 2> firstHoles(GameServer& server, const MatchInfo& match) {
    // Relies on chooseHoles putting the match's own hole first and tie-breakers after it, and on
    // it dropping holes that the course data lacks; otherwise the dereference below would fail.
    std::array<CourseConfigItem::HoleInfo, 2> holes;
    for (std::size_t i = 0; i < holes.size(); ++i) {
        const MatchHoleInfo& played = match.matchCourseInfo.holes[i];
        holes[i] = *gameDataOf(server).courseConfig.at(played.course)->getHoleInfo(played.hole);
    }
    return holes;
}

MatchInfo Matchmaker::make(const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants, Opponents opponents) {
    ServerState& shared = server.shared();
    // The count goes up before it is used, so the first match gets number 1 and no two share an
    // id.
    const std::string id = std::string(H2HMatch::idBegins) + std::to_string(++shared.change<H2HMatchCount>().begun);
    H2HMatch& match = shared.change<H2HMatch>(id);
    match.tour = tour.tour;
    match.isBetweenFriends = opponents != Opponents::Found;
    // A challenge between friends does not count as a first match, even for a new player.
    match.isFirstMatch = !match.isBetweenFriends && std::ranges::any_of(entrants, [this](const H2HEntrant& entrant) {
        return isFirstMatchOf(server, entrant.userId);
    });
    MatchInfo& info = shared.change<MatchInfo>(id);
    info.id = info.chatChannelId = id;
    info.isFriendMatch = match.isBetweenFriends;
    info.manifestId = keepGround(server, id, server.now() + longestMatch).manifestId;
    info.matchCourseInfo = chooseHoles(server, tour.matchConfig, entrants, match.isFirstMatch);
    const auto holes = firstHoles(server, info);
    // On a par 3 this allows 7 shots. Only the match's own hole counts here, not the tie-breaker.
    info.maxAllowedShots = holes[0].par + shotsOverPar;
    info.scorecard = std::make_shared<MatchScorecard>();
    info.shotTimerDuration.time = H2HMatch::clock;
    // Decided once for both players, however long they play, because they were told so before they entered.
    info.zeroTrophiesToLose = ZeroTrophiesLostSchedule::of(remoteConfiguration(server)).isInEffect(server.now());
    // Sides and info.players are filled in the same order as the entrants. The fee must be set
    // before openMatch, which stores it as the escrow.
    for (std::size_t i = 0; i < 2; ++i) {
        const H2HEntrant& entrant = entrants[i];
        H2HSide& side = match.sides[i];
        side.userId = entrant.userId;
        side.usesMasteryPin = entrant.usesMasteryPin;
        // value() throws for a currency the tour does not take; begin has checked this for
        // players, while a resident's entrant carries its default currency.
        side.fee = feeOf(tour, entrant.currency, opponents).value();
        MatchReferee::enter(server, id, side);
        info.scorecard->playerScorecards[side.userId];
        ServerPlayer* player = server.findPlayer(side.userId);
        info.players.push_back(player ? matchPlayerOf(*player, side.usesMasteryPin)
                                      : residentPlayerOf(server, side.userId, entrants[1 - i].userId, info, holes));
        if (player) openMatch(server.callOf(*player), tour, side);
    }
    // Comes last, when both sides, the scorecards and the holes are in place.
    H2HReferee(server, id).beginMatch();
    return info;
}

}
