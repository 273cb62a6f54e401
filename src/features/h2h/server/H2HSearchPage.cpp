/*
 * Pairs players who look for a match of two, takes their fees and starts the match, then keeps it
 * going until both have left its results. A request becomes a stored search or goes to a lobby or
 * an old match; two searches for the same tour meet at once, and one that waits too long gets a
 * resident. Both ways, and rematches and lobbies too, end in bringTogether, where the fees are
 * taken. A timer drives searches, matches and resident answers. The records live in the server's
 * shared data, and a match is removed through H2HReferee::tidyUp, so references into it must not
 * be used after a call that may reach that.
 */
#include "account/server/Newcomers.h"
#include "features/clubs/server/ChatPage.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/equipment/MasteryPinCost.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/HighestTour.h"
#include "features/h2h/MatchDebugOptions.h"
#include "features/h2h/server/FriendLobbies.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/server/H2HStakes.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchUserData.h"
#include "features/matches/server/MatchOfTicket.h"
#include "features/social/server/SocialPage.h"
#include "models/TourOfMatch.h"
#include "net/services/server/Maintenance.h"
#include "server/GameDataPage.h"
#include "server/Testers.h"

namespace Game {

namespace {

constexpr Duration step = 250ms;              // between two looks at what is due
constexpr Duration anotherPlayerTakes = 10s;  // a free player may look for the same tour at any moment
constexpr Duration residentTakes = 3s;
constexpr Duration residentConsiders = 1500ms;  // a rematch
constexpr Duration leavesResultsAfter = 10s;    // without a link
// How often lastSeen is written while there are matches. It can be this old without any pause, so
// noteTheTime takes a gap for sleep only beyond twice this value.
constexpr Duration notesTheTime = 10s;
// The host may end the server for a repair. Until it runs again nobody can come back, so the match waits for that long.
constexpr Duration longestRepair = 1h;
// A match that the player's game has not heard of costs nothing for so long. Who stays away longer has kept the other
// one waiting, and loses.
constexpr Duration calledOffWithin = 10s;

// One player's wait for an opponent. A player has at most one, because join calls off the earlier
// search before it adds another.
struct H2HSearch {
    // Keeps the id of the request, so that the answer can still be matched to it when an opponent
    // turns up later.
    H2HEntrant entrant;
    int tour = 0;
    Instant since{};
    static void describe(Fields<H2HSearch>& f) {
        f("entrant", &H2HSearch::entrant), f("tour", &H2HSearch::tour), f("since", &H2HSearch::since);
    }
};
struct H2HSearches {
    // In order of arrival: join adds at the end and takes the first fit, so whoever has waited
    // longest for a tour is served first.
    std::vector<H2HSearch> all;
    Instant lastSeen{};  // when the server was last running, and matches went on
    static void describe(Fields<H2HSearches>& f) { f("all", &H2HSearches::all), f("lastSeen", &H2HSearches::lastSeen); }
};

using Status = H2HOpponentRematchStatusMessage::Status;

// Brings two players together for a match, and again for a rematch.
class H2HSearchPage : public ServerPage {
public:
    explicit H2HSearchPage(GameServer& gameServer) : server(gameServer) {
        // The referee is handed out only to one of the two players of the match. For others there
        // is none, so a foreign match id in a request leads nowhere.
        judgeMatches<H2HReferee>(server, [this](ServerCall& call, const std::string& matchId) {
            return isIn(matchId, call.player.id) ? std::optional<H2HReferee>(std::in_place, server, matchId)
                                                 : std::nullopt;
        });
        // Several listeners may have a say here, so this one only adds a permission and never
        // takes one away.
        server.hear<ChatEntered>([this](ServerCall& call, const ChatEntered& entry) {
            entry.isAllowed |= isIn(entry.channelId, call.player.id);
        });
        server.hear<MatchUnderWayAsked>([this](ServerCall& call, const MatchUnderWayAsked& asked) {
            for (auto& id : matchesOf(call.player.id)) asked.isUnderWay |= !server.shared().get<H2HMatch>(id).endedAt;
        });
        server.receive<JoinH2HMatchRequest>(
            [this](ServerCall& call, const JoinH2HMatchRequest& request) { join(call, request); },
            [](ServerPlayer& player, const JoinH2HMatchRequest& request, const ServiceException& why) {
                // A failure while joining becomes an ordinary answer with the id of the request,
                // so that it reaches the client like any other refusal.
                JoinH2HMatchResponse response;
                response.requestId = request.id;
                response.exception = why;
                player.push<H2HTopic>(std::move(response));
            });
        server.receive<CancelH2HMatchRequest>(
            [this](ServerCall& call, const CancelH2HMatchRequest&) { cancel(call.player.id); });
        server.receive<RejectH2HRematchMatchRequest>(
            [this](ServerCall& call, const RejectH2HRematchMatchRequest& request) {
                // Turning down a rematch makes sense only once the match has ended. For a match
                // still under way the request is ignored, and so nobody loses by it.
                if (isIn(request.matchId, call.player.id) && matchOf(request.matchId).endedAt)
                    leaveResults(request.matchId, call.player.id);
            });
        server.on<SetTourValueCommand>(
            [this](ServerCall& call, const SetTourValueCommand::Params& values) { return setTour(call, values); });
        server.on<SetH2HMatchDebugOptionsCommand>(
            [this](ServerCall& call, const SetH2HMatchDebugOptionsCommand::Params& params) {
                return steerResident(call, params);
            });
        server.when(PlayerMoment::Came, [this](ServerPlayer& player) { begins(player); });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) {
            // The search is dropped without an answer, unlike in callOffSearch, as the player is
            // going. Leaving the matches comes with it and forfeits those still under way.
            stopSearching(player.id);
            lobbies.forget(player.id);
            leaveMatches(player.id);
        });
        server.every(step, [this] { goOn(); });
    }

private:
    // --- matches that there are
    H2HMatch& matchOf(const std::string& id) { return server.shared().change<H2HMatch>(id); }
    bool isIn(const std::string& matchId, const std::string& userId) {
        // Ids can come straight from a client. The prefix and the existence of the record are
        // checked before the record is read, and the other methods rely on this check before they
        // call matchOf.
        return matchId.starts_with(H2HReferee::idBegins) && server.shared().has<H2HMatch>(matchId) &&
               std::ranges::count(server.shared().get<H2HMatch>(matchId).sides, userId, &H2HSide::userId);
    }
    // Null when there is no such match or the player is not in it. The pointer leads into the
    // shared record and is good only as long as the match is there.
    H2HSide* sideIn(const std::string& matchId, const std::string& userId) {
        return isIn(matchId, userId) ? matchOf(matchId).sideOf(userId) : nullptr;
    }
    // Returns a list of its own, so callers may remove matches while they go through it. It looks
    // at all matches of the server.
    std::vector<std::string> matchesOf(const std::string& userId) {
        auto ids = server.shared().names<H2HMatch>();
        std::erase_if(ids, [&](auto& id) { return !isIn(id, userId); });
        return ids;
    }

    // --- answers
    void answer(const H2HEntrant& entrant, std::shared_ptr<MatchInfo> info, const char* refusal = nullptr) {
        // A resident has no ServerPlayer, so the answer for that side is simply dropped. Callers
        // can therefore answer both entrants alike.
        ServerPlayer* player = server.findPlayer(entrant.userId);
        if (!player) return;
        JoinH2HMatchResponse response;
        response.requestId = entrant.requestId;
        response.matchInfo = std::move(info);
        if (refusal) response.exception = ServiceException{"", refusal, "h2h"};
        player->push<H2HTopic>(std::move(response));
    }
    void refuse(const H2HEntrant& entrant, const char* why) { answer(entrant, nullptr, why); }

    // --- finding somebody
    bool canPay(ServerCall& call, const CurrencyPrice& fee) {
        // Tries the payment for real and returns it at once, so the check follows the same rules
        // as the payment in bringTogether. Between the two the player may have spent the money,
        // which is why bringTogether checks again.
        if (!pay(call, fee)) return false;
        giveBack(call, fee);
        return true;
    }

    void join(ServerCall& call, const JoinH2HMatchRequest& request) {
        const H2HEntrant entrant{call.player.id, request.id, request.currencyType, request.usingMasteryPin};
        // Comes before anything else, so that a new request replaces the old one and the player
        // cannot be found as their own opponent below.
        callOffSearch(call.player.id);
        if (request.matchIdForRematch) return askForRematch(call, *request.matchIdForRematch, entrant);
        if (request.userLobbyId) {
            leaveMatches(call.player.id);
            return lobbies.join(call, *request.userLobbyId, entrant);
        }
        lobbies.leave(call.player.id);
        // The checks run from here to the fee before the player's matches are given up: a refused
        // request must not cost somebody a match that is under way.
        const auto tour = tourOfMatch(gameDataOf(server), request.matchConfigId.value_or(""));
        const auto fee = tour ? feeOf(*tour, entrant.currency, Opponents::Found) : std::nullopt;
        if (!fee) return refuse(entrant, "INVALID_DATA");
        if (!isTourOpen(gameDataOf(server), *tour, call.player.get<User>())) return refuse(entrant, "FEATURE_LOCKED");
        if (!canPay(call, *fee)) return refuse(entrant, "NOT_ENOUGH_CURRENCY");
        leaveMatches(call.player.id);  // the player has walked away from them

        // A copy of the entrant, not a pointer into the list, because push_back below may move the
        // list's elements.
        std::optional<H2HEntrant> other;
        auto& searches = server.shared().change<H2HSearches>().all;
        for (const H2HSearch& search : searches)
            if (!other && search.tour == tour->tour && server.player(search.entrant.userId).isConnected())
                other = search.entrant;
        // The search is added even when an opponent is at hand. If the other one turns out unable
        // to pay, this player stays in the list and goes on waiting; when the match begins,
        // bringTogether takes both searches out.
        searches.push_back({entrant, tour->tour, server.now()});
        // A first match is always against a resident and without a wait, even if somebody else is
        // looking for the same tour.
        if (isFirstMatchOf(server, call.player.id))
            bringResident(entrant.userId);
        else if (other)
            bringTogether(*tour, {*other, entrant}, Opponents::Found);
    }

    void stopSearching(const std::string& userId) {
        auto& searches = server.shared().change<H2HSearches>().all;
        std::erase_if(searches, [&](const H2HSearch& search) { return search.entrant.userId == userId; });
    }
    // Answers a request that is still waiting, by refusing it.
    void callOffSearch(const std::string& userId) {
        for (const H2HSearch& search : server.shared().get<H2HSearches>().all)
            if (search.entrant.userId == userId) refuse(search.entrant, "CANCELLED_MATCH_REQUEST");
        stopSearching(userId);
    }
    // The player's client asks for this only while it has heard of no match.
    void cancel(const std::string& userId) {
        // A client cancels without saying what, so the possible places are tried in turn: the
        // search, the lobby, and then the player's matches, for a rematch wish or a match the
        // client has not heard of.
        callOffSearch(userId);
        if (lobbies.cancel(userId)) return;
        for (auto& id : matchesOf(userId))
            if (auto& wish = matchOf(id).sideOf(userId)->rematch) {
                refuse(*wish, "CANCELLED_MATCH_REQUEST");
                // The wish is cleared before leaveResults, since the reference points into the
                // match and that call may remove it.
                wish.reset();
                leaveResults(id, userId);
            } else if (!matchOf(id).endedAt && !H2HReferee::hasHeard(server, id, userId)) {
                // Without a time of absence the player counts as away for zero seconds. Away for 4
                // s, the match is called off and the fee returned; away for 12 s, it is more than
                // the 10 s allowed and the player forfeits.
                const bool isTooLate =
                    server.now() - matchOf(id).sideOf(userId)->awaySince.value_or(server.now()) > calledOffWithin;
                if (isTooLate) {
                    leaveMatch(id, userId);
                } else {
                    H2HReferee(server, id).callOff(userId);
                    leaveResults(id, userId);
                }
            }
    }

    // Returns true when the match has begun. Nobody pays for a match that has not.
    bool bringTogether(const H2HConfigItem& tour, std::array<H2HEntrant, 2> entrants, Opponents opponents) {
        // What has been taken so far, so that it can be returned if the second entrant cannot pay.
        // Residents are skipped and pay nothing.
        std::vector<std::pair<ServerCall*, CurrencyPrice>> paid;
        for (H2HEntrant& entrant : entrants) {
            ServerPlayer* player = server.findPlayer(entrant.userId);
            if (!player) continue;
            ServerCall& call = server.callOf(*player);
            // Expects a currency that has a fee on this tour, as value() throws otherwise. Join
            // and askForRematch check that before they keep an entrant.
            const CurrencyPrice fee = feeOf(tour, entrant.currency, opponents).value();
            if (!pay(call, fee)) {
                // Only the one who could not pay loses their search. The other gets the money back
                // and, if they came through a search, keeps waiting.
                for (auto& [other, payment] : paid) giveBack(*other, payment);
                stopSearching(entrant.userId);
                refuse(entrant, "NOT_ENOUGH_CURRENCY");
                return false;
            }
            paid.emplace_back(&call, fee);
        }
        // Pins are taken only after both fees are in, so a failed payment costs nobody pins. From
        // here on usesMasteryPin no longer means that the player wished for it but that the pins
        // were really taken.
        for (auto& [call, fee] : paid) {
            auto& entrant = entrants[0].userId == call->player.id ? entrants[0] : entrants[1];
            entrant.usesMasteryPin =
                entrant.usesMasteryPin && takeMasteryPins(*call, MasteryPinCost::ofMatch(gameDataOf(server)));
            stopSearching(call->player.id);
        }
        const auto info = std::make_shared<MatchInfo>(H2HReferee::begin(server, tour, entrants, opponents));
        for (const H2HEntrant& entrant : entrants) answer(entrant, info);
        return true;
    }

    void bringResident(const std::string& userId) {
        const auto& searches = server.shared().get<H2HSearches>().all;
        const auto found =
            std::ranges::find_if(searches, [&](const H2HSearch& each) { return each.entrant.userId == userId; });
        // Also the normal end for a timed call that comes after the player has cancelled or been
        // paired.
        if (found == searches.end()) return;  // the player has a match, or no longer looks for one
        // Copied, because bringTogether removes the search from the very list that found points
        // into.
        const H2HSearch search = *found;
        const auto* tour = gameDataOf(server).h2hConfig.get(search.tour);
        if (!tour) return callOffSearch(userId);  // the game was released without it meanwhile
        bringTogether(**tour, {search.entrant, H2HEntrant{.userId = residentFor(server, userId, search.tour)}},
                      Opponents::Found);
    }

    bool isAnotherFree(const std::string& userId) {
        // True when another player has no match under way; finished matches whose results are
        // still open do not count. Then it pays to wait longer before a resident steps in.
        return std::ranges::any_of(Newcomers::othersThan(server, userId), [&](ServerPlayer* player) {
            return std::ranges::none_of(matchesOf(player->id),
                                        [&](auto& id) { return !server.shared().get<H2HMatch>(id).endedAt; });
        });
    }

    // --- after a match
    void say(const std::string& matchId, const std::string& userId, const char* phrase) {
        // The chat needs a call of a real player, also when the phrase comes from a resident. So
        // the call may belong to one side and the words to the other.
        ServerPlayer& anybody = server.player(humanIn(matchId));
        const auto shown = socialInfoOf(server.callOf(anybody), userId);
        sayInChat(server, matchId, {userId, shown ? shown->name : "", shown ? shown->imageUrl : ""},
                  std::make_shared<PreCannedTextChatItem>(phrase));
    }
    // With two people it gives the first side. It relies on at least one of the two being a
    // person.
    const std::string& humanIn(const std::string& matchId) {
        const auto& [first, second] = matchOf(matchId).sides;
        return server.findPlayer(first.userId) ? first.userId : second.userId;
    }
    void tellOther(const std::string& matchId, const H2HSide& side, Status status) {
        H2HOpponentRematchStatusMessage message;
        message.matchId = matchId;
        message.userId = side.userId;
        message.status = status;
        if (ServerPlayer* other = server.findPlayer(matchOf(matchId).other(side).userId))
            other->push<H2HTopic>(std::move(message));
    }

    // For a rematch, players are asked about mastery pins only when the new match exists.
    void useMasteryPin(ServerCall& call, const std::string& matchId, H2HSide& side) {
        // Taking the pins stands last in the condition because it spends them: nothing is taken if
        // the side already uses pins or has played.
        if (side.usesMasteryPin || side.hasPlayed() ||
            !takeMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server))))
            return;
        side.usesMasteryPin = true;
        // The match info was made before the pins were used, so the tier is added to this player's
        // entry afterwards.
        for (MatchPlayerInfo& player : server.shared().change<MatchInfo>(matchId).players)
            if (player.userId == side.userId)
                player.masteryPinTier = call.player.get<User>().courseMastery->masteryPinTier;
    }

    void askForRematch(ServerCall& call, const std::string& matchId, const H2HEntrant& entrant) {
        H2HSide* side = sideIn(matchId, entrant.userId);
        // The same request has two uses. While the match still runs, it is the late answer about
        // mastery pins and not a wish for another match.
        if (side && !matchOf(matchId).endedAt && entrant.usesMasteryPin) return useMasteryPin(call, matchId, *side);
        const bool isClosed = server.shared().get<Maintenance>().isClosedTo(entrant.userId);
        if (!side || !matchOf(matchId).endedAt || isClosed) return refuse(entrant, "REJECTED_MATCH_REQUEST");
        H2HMatch& match = matchOf(matchId);
        H2HSide& other = match.other(*side);
        if (side->hasLeft || other.hasLeft) return refuse(entrant, "REJECTED_MATCH_REQUEST");
        const auto fee = feeOf(*gameDataOf(server).h2hConfig.at(match.tour), entrant.currency, opponentsOf(match));
        if (!fee || !canPay(call, *fee)) return refuse(entrant, "NOT_ENOUGH_CURRENCY");
        // The wish is only noted, and no money is taken yet. The one who asks first waits; the
        // second wish starts the match. A resident's consent comes through goOnAfter, 1.5 s later.
        side->rematch = entrant;
        say(matchId, entrant.userId, H2HServiceApi::requestedRematchChatId);
        tellOther(matchId, *side, Status::ACCEPTED);
        if (other.isResident)
            match.residentAnswersAt = server.now() + residentConsiders;
        else if (other.rematch)
            playAgain(matchId);
    }

    void playAgain(const std::string& matchId) {
        H2HMatch& match = matchOf(matchId);
        std::array<H2HEntrant, 2> entrants;
        for (std::size_t i = 0; i < 2; ++i) {
            H2HSide& side = match.sides[i];
            // A resident never files a wish, so it enters with its id alone, and below with the
            // trophies it has after the last match.
            entrants[i] = side.rematch.value_or(H2HEntrant{.userId = side.userId});
            if (side.isResident) entrants[i].trophies = match.residentTrophies;
            side.rematch.reset();
            // Set directly and not through leaveResults, which would tell the other player that
            // the rematch was turned down. With both sides gone, tidyUp can remove the old match.
            side.hasLeft = true;
        }
        if (!bringTogether(*gameDataOf(server).h2hConfig.at(match.tour), entrants, opponentsOf(match)))
            for (const H2HEntrant& entrant : entrants) refuse(entrant, "REJECTED_MATCH_REQUEST");  // one was told why
        H2HReferee::tidyUp(server, matchId);
    }
    static Opponents opponentsOf(const H2HMatch& match) {
        return match.isBetweenFriends ? Opponents::Friends : Opponents::Found;
    }

    // May be called again for the same player: messages go out only the first time, and then only
    // to a person who is still at the results. The match may be gone afterwards.
    void leaveResults(const std::string& matchId, const std::string& userId) {
        H2HMatch& match = matchOf(matchId);
        H2HSide& side = *match.sideOf(userId);
        H2HSide& other = match.other(side);
        const bool wasThere = !std::exchange(side.hasLeft, true);
        if (wasThere && !other.isResident && !other.hasLeft) {
            say(matchId, userId, H2HServiceApi::rejectedRematchChatId);
            tellOther(matchId, side, Status::REJECTED);
            // The other one may be waiting for an answer to their own wish. It is taken out and
            // refused, or their request would stay open.
            if (const auto wish = std::exchange(other.rematch, std::nullopt)) refuse(*wish, "REJECTED_MATCH_REQUEST");
        }
        H2HReferee::tidyUp(server, matchId);
    }
    // Called when the player goes elsewhere: to another match, or for good. Their document forgets the matches.
    void leaveMatches(const std::string& userId) {
        for (auto& id : matchesOf(userId)) leaveMatch(id, userId);
    }
    void leaveMatch(const std::string& id, const std::string& userId) {
        // Forfeiting comes first, so that the match has ended before the results are left.
        if (!matchOf(id).endedAt) H2HReferee(server, id).forfeit(userId);
        H2HSide& side = *matchOf(id).sideOf(userId);
        // A player who goes will not read the end, so it counts as read and their document forgets
        // the ticket. If they had read it before, this step is skipped.
        if (!std::exchange(side.hasReadTheEnd, true))
            H2HReferee::forget(server.callOf(server.player(userId)), side.token);
        leaveResults(id, userId);
    }

    // --- time
    void goOn() {
        clocks.keep();
        lobbies.goOn();
        const auto ids = server.shared().names<H2HMatch>();
        // Must come before the matches go on: clocks that ran through a pause have to be moved
        // first, or players would lose by time in which the server was not running.
        noteTheTime(ids);
        // Each in a call of its own: what fails in one match leaves the others as they are.
        for (auto& id : ids)
            server.later({}, [this, id] {
                // Another call may have removed the match since the list of names was made.
                if (!server.shared().has<H2HMatch>(id)) return;
                if (H2HReferee::isWithoutTour(server, id))
                    H2HReferee(server, id).callOffWithoutTour();
                else if (server.shared().get<H2HMatch>(id).endedAt)
                    goOnAfter(id);
                else
                    H2HReferee(server, id).goOn();
            });
        for (auto& search : server.shared().get<H2HSearches>().all)
            server.later({}, [this, userId = search.entrant.userId, since = search.since] {
                // Nobody new is let into a match before a closure, so the search ends with a
                // refusal.
                if (server.shared().get<Maintenance>().isClosedTo(userId)) return callOffSearch(userId);
                // With another free player about, a resident comes after 10 s, otherwise after 3
                // s. This is judged anew at each step, so the wait can shorten when that player
                // begins a match.
                const Duration patience = isAnotherFree(userId) ? anotherPlayerTakes : residentTakes;
                // While the player is disconnected no resident is brought, but the time goes on:
                // whoever returns after the wait is over gets one at the next step.
                if (server.player(userId).isConnected() && server.now() - since >= patience) bringResident(userId);
            });
    }

    // After the server has slept for longer, players count as away since it was last running.
    void noteTheTime(const std::vector<std::string>& ids) {
        const Instant lastSeen = server.shared().get<H2HSearches>().lastSeen;
        const bool isSetBack = lastSeen > server.now(), isFirst = std::exchange(hasJustBegun, false);
        if (isFirst && isSetBack)  // a clock that was wrong before: nobody waits until that time has come
            for (auto& id : ids) H2HReferee(server, id).moveAlong(server.now() - lastSeen);
        // For example, after 15 s nothing is moved, since lastSeen may be 10 s old anyway. After 5
        // minutes the clocks move by 300 s. After 2 hours they stay, and players count as away
        // since lastSeen, unless they were away before that.
        const Duration slept = server.now() - lastSeen;
        // Only the first step after the start can find a pause; later steps go through an empty
        // list and at most write the time below.
        for (auto& id : isFirst ? ids : std::vector<std::string>()) {
            matchOf(id).isInterrupted = !matchOf(id).endedAt;
            if (slept > longestRepair)
                for (H2HSide& side : matchOf(id).sides) side.awaySince = side.awaySince.value_or(lastSeen);
            else if (slept > 2 * notesTheTime)
                H2HReferee(server, id).moveAlong(slept);
        }
        // Without matches nothing is written and the time grows old. The first step that finds a
        // match renews it, and so does a clock that was set back.
        if (!ids.empty() && (isSetBack || server.now() - lastSeen >= notesTheTime))
            server.shared().change<H2HSearches>().lastSeen = server.now();
    }

    void goOnAfter(const std::string& id) {
        H2HMatch& match = matchOf(id);
        // The time is cleared before anything else happens, so the resident answers a wish once.
        if (match.residentAnswersAt && server.now() >= *match.residentAnswersAt) {
            match.residentAnswersAt.reset();
            const auto& [first, second] = match.sides;
            if (!first.rematch && !second.rematch) return;  // the player has withdrawn the request
            say(id, first.isResident ? first.userId : second.userId, H2HServiceApi::requestedRematchChatId);
            return playAgain(id);
        }
        // Whoever has no connection for 10 s leaves the results, and a return in between starts
        // the count anew. The loop ends after one has left, because the match may be gone; the
        // other side has its turn at the next step.
        for (H2HSide& side : match.sides) {
            if (side.isResident || side.hasLeft) continue;
            if (server.player(side.userId).isConnected())
                side.awaySince.reset();
            else if (!side.awaySince)
                side.awaySince = server.now();
            else if (server.now() - *side.awaySince >= leavesResultsAfter)
                return leaveResults(id, side.userId);
        }
    }

    // The player's client has started anew: it looks for no opponent, and shows only results that the player has not
    // seen.
    void begins(ServerPlayer& player) {
        callOffSearch(player.id);
        lobbies.leave(player.id);
        for (auto& id : matchesOf(player.id))
            if (H2HReferee::isWithoutTour(server, id))
                H2HReferee(server, id).callOffWithoutTour();
            else if (matchOf(id).sideOf(player.id)->hasReadTheEnd)
                leaveResults(id, player.id);
        // A ticket may be left over from a match that is no longer there or not the player's. It
        // is dropped here, while one that still leads to a match of theirs stays.
        const auto& standing = player.get<User>().h2hUserData;
        if (!standing || !standing->activeMatch) return;
        // A copy, so that the text does not depend on the record that forget is about to change.
        const std::string token = standing->activeMatch->matchToken;
        if (!sideIn(matchOfTicket(player, token), player.id)) H2HReferee::forget(server.callOf(player), token);
    }

    SetTourValueCommand::Result setTour(ServerCall& call, const SetTourValueCommand::Params& values) {
        User& user = call.player.change<User>();
        if (!user.h2hUserData) user.h2hUserData = std::make_shared<H2HUserData>();
        // Tours below 1 are taken as 1. For somebody who is no tester, or a tour that does not
        // exist, nothing is set and the present standing is returned.
        const int tour = std::max(values.tour, 1);
        if (isTester(call) && gameDataOf(server).h2hConfig.contains(tour)) {
            // Clearing comes before the entry is fetched, as it would otherwise wipe the trophies
            // set below and leave the reference dangling.
            if (values.resetAll) user.h2hUserData->entries.clear();
            TourEntry& entry = user.h2hUserData->getTourEntry(tour);
            // The highest count is set along with the present one, so it can also go down: 0
            // trophies resets both.
            if (values.trophies) entry.trophies = entry.maxTrophies = std::max(*values.trophies, 0);
        }
        return {user.h2hUserData};
    }

    SetH2HMatchDebugOptionsCommand::Result steerResident(ServerCall& call,
                                                         const SetH2HMatchDebugOptionsCommand::Params& wanted) {
        auto refused = [](const char* why) {
            return SetH2HMatchDebugOptionsCommand::Result{false, ServiceException{why, "INVALID_DATA", "h2h"}};
        };
        if (!isTester(call)) return refused("Only for testers");
        if (!isIn(wanted.matchId, call.player.id)) return refused("There is no such match");
        const auto& sides = matchOf(wanted.matchId).sides;
        if (std::ranges::none_of(sides, &H2HSide::isResident)) return refused("The opponent is a person");
        H2HReferee referee(server, wanted.matchId);
        if (wanted.forceCpuHoleOut) referee.letResidentHoleOut();
        if (wanted.toggleSlowPlay) referee.toggleSlowPlay();
        // The flag tells whether the resident plays slowly now, not whether the command worked. A
        // refusal is known by its exception.
        return {matchOf(wanted.matchId).residentPlaysSlowly, {}};
    }

    // Declared first, because members are built in this order and the two below need it.
    GameServer& server;
    MatchClocks<H2HReferee, H2HMatch> clocks{server};
    // Lobbies start and refuse matches through this page, so fees, pins and answers follow the
    // same path as for a search.
    FriendLobbies lobbies{
        server,
        {.begin = [this](auto& tour, auto& two, auto opponents) { return bringTogether(tour, two, opponents); },
         .refuse = [this](auto& entrant, const char* why) { refuse(entrant, why); }}};
    // Not stored with the searches: it is true again whenever the page is built, which is how
    // noteTheTime knows the first step after a start.
    bool hasJustBegun = true;
};
const ServerPageClass<H2HSearchPage> h2hSearchPage;

}

}
