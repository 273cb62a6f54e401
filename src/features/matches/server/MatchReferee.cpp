/*
 * Builds the events of a match from its entry to its result. `add` and `addOf` gather them in
 * `news`, and `tellNews` sends them to the players and hands them to `keep`, which logs them in
 * the shared state under the match's id. `follow` plays that log back to somebody who returns,
 * with the present standing put in. The standing itself lies in the `MatchPlayer` records that
 * `players` points to, so each step changes those records first and then words its events from
 * them.
 */
#include "features/matches/server/MatchReferee.h"

#include "core/text/Guid.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

// What was told of a match, by the match's id. Shots are left out, because they are long.
struct ToldMatchEvents {
    SentMatchEvents events;
    static void describe(Fields<ToldMatchEvents>& f) { f("events", &ToldMatchEvents::events); }
};

}

}

// Its name in saved states dates from when only matches of two had such a record.
template <>
constexpr std::string_view engine::typeName<Game::ToldMatchEvents>() {
    return "H2HMatchLog";
}

namespace Game {

// --- the beginning and the end

void MatchReferee::enter(GameServer& server, const std::string& matchId, MatchPlayer& player) {
    // A new record has no `thereSince` yet, so the first `comeBack` adds nothing to `heldUp`.
    // Somebody who never listens is gone 60 s after this moment.
    player.awaySince = server.now();  // until the player listens
    player.landedAt = server.now();   // no shot is older than the match, whatever its client says
    ServerPlayer* person = server.findPlayer(player.userId);
    // Whoever the server cannot find here counts as a resident for the whole match: without a
    // ticket, and never away. So a real player has to be on the server when this is called.
    player.isResident = !person;
    if (!person) return;
    // Kept in the record because `hasRead` can close the ticket only with the same token.
    player.token = newGuid();
    person->keepPlaceFor(playsOn);
    openMatchTicket(server.callOf(*person),
                    {.token = player.token, .matchId = matchId, .createTime = server.now(), .matchParams = {}});
}

void MatchReferee::beginMatch() {
    add<StrokePlayMatchStartedEvent>();
    beginHole(0);
    tellNews();
}

// The players' records and their tickets are not touched here. The match also gives up its ground.
void MatchReferee::forgetMatch(GameServer& server, const std::string& matchId) {
    server.shared().remove<MatchInfo>(matchId);
    server.shared().remove<ToldMatchEvents>(matchId);
    leaveGround(server, matchId);
}

void MatchReferee::hasRead(const std::string& userId) {
    // The user has to be one of `players`, since the result of `find` is used at once.
    closeMatchTicket(server.callOf(server.player(userId)), find(userId)->token);
}

// --- what it is like

MatchInfo MatchReferee::info() const { return server.shared().get<MatchInfo>(id); }
MatchHoleInfo MatchReferee::hole(int index) const {
    return server.shared().get<MatchInfo>(id).matchCourseInfo.holes.at(std::size_t(index));
}
int MatchReferee::mostShots() const { return server.shared().get<MatchInfo>(id).maxAllowedShots; }
int MatchReferee::scoreOf(const MatchPlayer& player) const { return player.strokes(); }
// Counts completed holes only. The present one is missing until `completeHole` has added its
// score.
int MatchReferee::totalOf(const MatchPlayer& player) const {
    return MatchScorecard::PlayerScorecard{.holeScores = player.holes}.getTotalStrokes();
}

Occasion MatchReferee::occasion() const {
    const MatchHoleInfo played = hole(holeIndex());
    Occasion on = match;
    // `hole` counts from 0 here but from 1 in the match's description: hole 7 becomes 6.
    // `holeIndex` is the place within this match instead.
    on.hole = played.hole - 1, on.holeIndex = holeIndex();
    const auto* course = gameDataOf(server).courseConfig.get(played.course);
    // Without a known course, `course` and `par` stay as `match` has them.
    if (!course) return on;
    on.course = (*course)->asset;
    if (const auto* known = (*course)->getHoleInfo(played.hole)) on.par = known->par;
    return on;
}

HoleInPlay MatchReferee::holeInPlay() const {
    const MatchHoleInfo played = hole(holeIndex());
    return {ground().made, occasion().course, played.hole, played.tee, played.pin};
}
Ground MatchReferee::ground() const { return groundOf(server, id); }

MatchPlayer* MatchReferee::find(const std::string& userId) const {
    const auto found = std::ranges::find(players, userId, &MatchPlayer::userId);
    return found == players.end() ? nullptr : *found;
}

std::shared_ptr<MatchScorecard> MatchReferee::scorecard() const {
    auto all = std::make_shared<MatchScorecard>();
    for (const MatchPlayer* player : players) {
        auto& holes = all->playerScorecards[player->userId].holeScores;
        holes = player->holes;
        // During the third hole a card has two completed scores and this one. When the match is
        // over, `completeHole` has already stored the last score, and it would appear twice.
        if (!isOver()) holes.push_back(player->presentScore());
    }
    return all;
}

// --- what is told

void MatchReferee::tellNews() {
    if (news.empty()) return;
    std::vector<std::string> ids;
    for (const MatchPlayer* player : players) ids.push_back(player->userId);
    tellMatch(server, id, ids, news);
    // Empties `news`, so that a second call sends nothing twice.
    keep(std::exchange(news, {}));
}

void MatchReferee::keep(const SentMatchEvents& told) {
    auto isOfTheMoment = [](auto& event) {
        return dynamic_cast<UserMatchActionEvent*>(event.get()) ||
               dynamic_cast<UserConnectionStatusEvent*>(event.get());
    };
    // Asked first, so that the shared record is not opened for change when nothing would be added.
    if (std::ranges::all_of(told, isOfTheMoment)) return;
    std::ranges::remove_copy_if(told, std::back_inserter(server.shared().change<ToldMatchEvents>(id).events),
                                isOfTheMoment);
}

void MatchReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    MatchPlayer& asking = *find(userId);
    // Makes `isReady` false, so that `act` accepts a new ready action and gives a new clock. Until
    // then `hasMissedClock` is false as well.
    asking.mayAskAgain = true;
    for (auto& event : server.shared().get<ToldMatchEvents>(id).events) {
        if (auto* started = dynamic_cast<const StrokePlayMatchStartedEvent*>(event.get())) {
            // A copy, because the log holds the same event by pointer and has to stay as it was
            // told.
            auto now = std::make_shared<StrokePlayMatchStartedEvent>(*started);
            now->scorecard = scorecard();
            missed.push_back(now);
        } else if (auto* hole = dynamic_cast<const HoleStartedEvent*>(event.get());
                   hole && hole->holeIndex == holeIndex()) {
            auto now = std::make_shared<HoleStartedEvent>(*hole);
            for (const MatchPlayer* player : players) now->playerStates[player->userId] = stateOf(*player);
            missed.push_back(now);
        } else {
            const auto* timer = dynamic_cast<const ShotTimerStartedEvent*>(event.get());
            const bool mayBeginAgain = timer && timer->userId == userId && timer->holeIndex == holeIndex() &&
                                       timer->shotIndex >= asking.strokes();
            // With 2 strokes made, the player's clocks for shots 0 and 1 are played back, but not
            // the one for shot 2. That one would run in a client that is about to ask for a new
            // clock.
            if (!mayBeginAgain) missed.push_back(event);
        }
    }
}

HoleStartedEvent::PlayerState MatchReferee::stateOf(const MatchPlayer& player) const {
    return {.lastShotInfo = player.lastShot, .tiebreakerScore = player.tiebreaker, .gir = player.gir};
}

// --- a hole

void MatchReferee::beginHole(int index, int attempt) {
    // All records are reset before anything is told, because `made` takes the hole and the attempt
    // from the first player. The asking has a loop of its own, so that the hole's event precedes
    // every request for a shot.
    for (MatchPlayer* player : players) {
        player->beginHole(index, attempt);
        // Keeps `leave` from counting time before this hole as silence. A later instant stays, as
        // the last ball may still be rolling.
        player->stillAt = std::max(player->stillAt, server.now());
    }
    tellHole();
    for (MatchPlayer* player : players) askForShot(*player);
}

void MatchReferee::tellHole() {
    auto started = add<HoleStartedEvent>();
    started->practice = players.front()->isPractice;
    for (const MatchPlayer* player : players) started->playerStates[player->userId] = stateOf(*player);
}

// To be called once for each hole: it adds to every listed player's card and tells the deed.
void MatchReferee::completeHole(const Order& order) {
    auto complete = add<HoleCompleteEvent>();
    for (auto& [player, status] : order) {
        MatchHoleLeaderboardEntry entry;
        entry.userId = player->userId;
        entry.score = scoreOf(*player);
        entry.matchStatus = status;
        entry.holeCompleted = player->isHoled;
        entry.distanceToHole = player->feet;
        // As players read it before a shot: over the ground, from where the ball would be played on. The one shot of a
        // tie-breaker is judged by the whole way.
        if (player->isOutOfPlay || (player->feet && !player->isHoled && mostShots() > 1)) {
            try {
                const HoleInPlay hole = holeInPlay();
                const Vec3 way = placeOf(*player, hole).pos - hole.cup;
                // Height is left out: a way of (3, 1, 4) gives 5. If the place cannot be found,
                // `feet` from above remains.
                entry.distanceToHole = glm::length(Vec2(way.x, way.z));
            } catch (const std::exception&) {  // the host has taken the hole out of the game: the match has to end
            }
        }
        complete->results.push_back(std::move(entry));
        auto score = player->presentScore();
        // On the card the hole is over for everybody, even without a holed ball.
        // `entry.holeCompleted` still tells the difference.
        score.holeCompleted = true;
        complete->scores[player->userId] = score;
        player->holes.push_back(score);
        countHole(*player, status);
    }
}

void MatchReferee::countHole(const MatchPlayer& player, Status status) {
    if (player.isResident || player.strokes() == 0) return;
    const bool hasGivenUp = status == Status::FORFEITED || status == Status::DISCONNECTED;
    // By the limit of a whole hole: a tie-breaker ends with its first shot.
    const bool isOutOfShots = !player.isHoled && player.strokes() >= info().maxAllowedShots;
    server.tell(server.callOf(server.player(player.userId)),
                HolePlayed{.on = occasion(),
                           .strokes = player.strokes(),
                           .isHoled = player.isHoled,
                           .isGreenInRegulation = player.gir == GreenInRegulationType::SUCCEEDED,
                           .isFailed = hasGivenUp || isOutOfShots,
                           .shots = player.shots});
}

std::shared_ptr<StrokePlayMatchCompleteEvent> MatchReferee::completeMatch(const Order& order) {
    auto complete = add<StrokePlayMatchCompleteEvent>();
    // Comes after `completeHole` for the last hole, or the totals lack it. The event is only in
    // `news` yet, so the caller can still add to it before `tellNews`.
    for (auto& [player, status] : order) complete->results.push_back({player->userId, totalOf(*player), status});
    return complete;
}

// --- who is there

void MatchReferee::noticeWhoIsThere() {
    for (MatchPlayer* player : players) {
        if (player->isResident) {
            player->awaySince.reset();
            continue;
        }
        ServerPlayer* person = server.findPlayer(player->userId);
        const bool isThere = person && person->isConnected() && isListening(*person, id);
        // Goes on only when presence has changed, so each coming or going is told once.
        if (isThere == !player->awaySince) continue;
        auto status = addOf<UserConnectionStatusEvent>(*player);
        status->connected = isThere;
        if (isThere) {
            // An absence after the player's last shot on the hole holds nobody up, hence `isDone`.
            player->comeBack(server.now(), !isDone(*player));
        } else {
            // Has to precede `isGoneAt`, which reads the `awaySince` set here. If `heldUp` is then
            // 20 s, 40 s of the 60 remain, or all 60 if the server itself was away.
            player->leave(server.now(), !isDone(*player));
            status->reconnectExpireTime = player->isGoneAt();
        }
    }
}

}
