/*
 * Runs a match of two from the first shot to the payout, on top of the general MatchReferee.
 * Actions arrive through hear, while goOn looks at the clocks and moves the match along. A hole
 * that is decided gets a holeEndsAt, and once that has passed endHole either starts the next hole
 * or calls decide, through which every ending goes, to close the match and pay it. A resident's
 * shots come from the opponent's game as a list and are played one by one when residentShootsAt is
 * due. The state lies in the shared H2HMatch record, which tidyUp removes at last.
 */
#include "features/h2h/server/H2HReferee.h"

#include <limits>

#include "features/clubs/server/ChatPage.h"
#include "features/equipment/MasteryPinRules.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/server/MatchHoles.h"
#include "features/news/server/Letters.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration firstShotBegins = 5s, otherShotsBegin = 1s;  // after the player is ready
// The second missed clock costs the match.
constexpr int clocksToLose = 2;
constexpr float thinksAtLeast = 8, thinksAtMost = 15;  // seconds, a resident between two shots
constexpr Duration residentGetsReady = 3s;             // when the player is back
// A player who has holed out only watches: their game turns to the resident's ball, and the resident thinks no longer.
constexpr Duration watcherTurns = 3s, playsOnAfter = 2s;
constexpr Duration shotListTakes = 60s;  // at most, while the player is there
// A game can hang while its connection lives. It holds up the other player for at most so long, counted from when its
// ball lies still: as long as a player who is away would, or less once the other ball is in the cup.
constexpr Duration longestSilence = MatchPlayer::longestAbsence, silenceBehindCup = 30s;
constexpr Duration readinessTakes = 8s;  // after each question at least
constexpr float beyondAllBalls = std::numeric_limits<float>::max();

// What the resident of a match will play on a hole, by the match's id.
struct H2HResidentShots {
    // A new record also says hole 0, so whoever asks whether the shots of a hole are there must
    // check that the list isn't empty too.
    int holeIndex = 0;
    std::vector<std::shared_ptr<StrokePlayUserShotTakenAction>> shots;
    static void describe(Fields<H2HResidentShots>& f) {
        f("hole", &H2HResidentShots::holeIndex), f("shots", &H2HResidentShots::shots);
    }
};

}

H2HReferee::H2HReferee(GameServer& server, const std::string& matchId)
    : MatchReferee(server, {.mode = PlayedIn::Match, .id = matchId},
                   all(server.shared().change<H2HMatch>(matchId).sides)),
      match(server.shared().change<H2HMatch>(matchId)) {}

void H2HReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    // goOnForResident measures its wait for the shot list from shotsAwaitedAt. Without a time
    // here, a resident whose opponent is already done could wait for the list without end.
    if (isDone(*find(userId)) && !match.shotsAwaitedAt)
        match.shotsAwaitedAt = server.now();  // this player is not asked for a shot, so gets no clock
    // Each missing card counts as a completed hole: the first gets the saved score, later ones a
    // single stroke. The base class is called after this, so it finds a card for each earlier
    // hole.
    for (H2HSide& side : match.sides)         // a match may have begun before players had cards
        while (int(side.holes.size()) < holeIndex())
            side.holes.push_back({.strokes = side.holes.empty() ? totalOf(side) : 1, .holeCompleted = true});
    MatchReferee::follow(userId, missed);
}

HoleStartedEvent::PlayerState H2HReferee::stateOf(const MatchPlayer& player) const {
    auto state = MatchReferee::stateOf(player);
    const H2HResidentShots& shots = server.shared().get<H2HResidentShots>(id);
    // Shots of an earlier hole stay in the record until a new list replaces them, so the hole must
    // match as well.
    state.hasReceivedBotShotData = player.isResident && !shots.shots.empty() && shots.holeIndex == holeIndex();
    return state;
}

// --- a hole

// A player who has not holed out would have needed at least one more stroke.
int H2HReferee::scoreOf(const MatchPlayer& player) const { return player.strokes() + !player.isHoled; }
// Tells the sides apart by address, so it needs a player out of match.sides. A copy of the first
// side would get the second side's score.
int H2HReferee::totalOf(const MatchPlayer& player) const { return match.scores[&player == &match.sides[0] ? 0 : 1]; }

// True when no further shot can change who wins the hole. If one has holed out in 3, the other is
// beaten after 3 strokes without holing, since that scores 4. After 2 strokes the score is 3, and
// a tie is still possible. On a tie-breaker the distance counts, so both must finish.
bool H2HReferee::isDecided() const {
    const auto& [first, second] = match.sides;
    if (isDone(first) && isDone(second)) return true;
    const auto isBeaten = [this](const H2HSide& side, const H2HSide& other) {
        return !isDone(side) && other.isHoled && scoreOf(side) > scoreOf(other);
    };
    return !match.isTieBreaker() && (isBeaten(first, second) || isBeaten(second, first));
}

// On a tie-breaker the nearer ball leads. One that is out of play is farther away than any other, but better than none.
H2HSide* H2HReferee::leader() const {
    const auto behind = [this](const H2HSide& side) {
        if (!match.isTieBreaker()) return float(scoreOf(side));
        if (!side.feet) return beyondAllBalls;
        return side.isOutOfPlay ? beyondAllBalls / 2 : *side.feet;
    };
    auto& [first, second] = match.sides;
    // Two balls out of play get the same number, as do two without a distance, so neither leads.
    if (behind(first) == behind(second)) return nullptr;
    return behind(first) < behind(second) ? &first : &second;
}

// --- shots

void H2HReferee::hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) {
    H2HSide& other = match.other(player);
    if (auto* list = dynamic_cast<BotShotListAction*>(action.get())) {
        // The list comes from the player but must carry the resident's id. Any other list is
        // dropped here and does not reach the base class.
        if (other.isResident && action->userId == other.userId) takeShotsOf(other, *list);
    } else if (dynamic_cast<UserForfeitMatchAction*>(action.get())) {
        decide(&other, Status::FORFEITED);
    } else {
        MatchReferee::hear(player, action);
    }
}

void H2HReferee::giveClock(MatchPlayer& player) {
    if (!match.shotsAwaitedAt) match.shotsAwaitedAt = server.now();
    // A game that was restarted gets a new clock, but only once per shot while a person waits for it.
    if (player.awaited.clocks > 1 && !match.other(player).isResident)
        return tellClock(player, *player.awaited.inputStart, *player.awaited.inputEnd);
    // Before the first stroke the clock begins 5 seconds from now, later 1 second, but not while
    // the player's own ball still moves.
    const Instant begins = server.now() + (player.strokes() == 0 ? firstShotBegins : otherShotsBegin);
    // A game that was restarted shows the ball at rest, however long it still flies for the other player.
    startClock(player, std::max(begins, player.stillAt), H2HMatch::clock);
}

void H2HReferee::afterShot(MatchPlayer& player) {
    H2HSide& other = match.other(player);
    if (player.clocksMissed >= clocksToLose) return decide(&other, Status::FORFEITED);
    // Can bring the resident's shot forward but not delay it. If the player's ball lies still at
    // second 10 and the resident's at 12, the shot comes at the later of 13 and 14, so at 14
    // instead of a planned 20.
    if (isDone(player) && other.isResident && match.residentShootsAt && !match.residentPlaysSlowly)
        match.residentShootsAt =
            std::min(*match.residentShootsAt, std::max(player.stillAt + watcherTurns, other.stillAt + playsOnAfter));
    // The hole ends when both balls lie still, not at the moment it is decided, so that the last
    // shot can be seen to its end.
    if (isDecided())
        match.holeEndsAt = std::max({server.now(), match.sides[0].stillAt, match.sides[1].stillAt});
    else if (!isDone(player))
        askForShot(player);
}

GearUsedUp H2HReferee::useGear(ServerCall& call) {
    // Matches between friends pass 0 in place of their tour.
    const GearUsedUp used = useUpGear(call, occasion(), match.isBetweenFriends ? 0 : match.tour);
    auto& standing = call.player.change<User>().h2hUserData;
    if (!standing || !standing->activeMatch) return used;
    standing->activeMatch->consumedBallId = used.ballId;
    standing->activeMatch->consumedPinIds = used.pinIds;
    call.sideband().h2hUserData = standing;
    return used;
}

// --- the resident, whose shots the opponent's game has worked out

void H2HReferee::takeShotsOf(H2HSide& resident, const BotShotListAction& list) {
    auto& shots = server.shared().change<H2HResidentShots>(id);
    // The first list for a hole stands. A repeated one would otherwise change the resident's
    // shots, and restart the clock, in the middle of the hole.
    const bool isThereAlready = !shots.shots.empty() && shots.holeIndex == holeIndex();
    if (list.stageIndex != holeIndex() || isThereAlready || list.botShotList.empty()) return;
    shots.holeIndex = holeIndex();
    shots.shots = list.botShotList;
    // The smaller of the two sizes is taken, so the list can be cut but is not filled up with
    // empty pointers.
    shots.shots.resize(std::min(shots.shots.size(), std::size_t(mostShots())));
    startClock(resident, server.now() + firstShotBegins, H2HMatch::clock);
    // A slow resident's clock begins in 5 seconds, so the same 5 seconds are added here, and the
    // shot falls in the last second of that clock. Others shoot 8 to 15 seconds from now.
    match.residentShootsAt = server.now() + (match.residentPlaysSlowly ? firstShotBegins : Duration()) + thinkingTime();
}

Duration H2HReferee::thinkingTime() {
    constexpr Duration lastMoment = 1s;
    if (match.residentPlaysSlowly) return H2HMatch::clock - lastMoment;
    return seconds(server.random.between(thinksAtLeast, thinksAtMost));
}

void H2HReferee::goOnForResident(H2HSide& resident, const H2HSide& player) {
    const Instant now = server.now();
    if (!match.residentShootsAt) {
        // No list has come for this hole. The player's game gets 60 seconds, counted anew when the
        // player comes back, and then the resident forfeits and the player wins.
        if (match.shotsAwaitedAt && now > std::max(*match.shotsAwaitedAt, player.thereSince) + shotListTakes)
            decide(&match.other(resident), Status::FORFEITED);
        return;
    }
    if (now < std::max(*match.residentShootsAt, player.thereSince + residentGetsReady) || isDone(resident)) return;
    const auto shots = server.shared().get<H2HResidentShots>(id).shots;
    const auto next = std::size_t(resident.strokes());
    // residentHolesOut makes the resident skip to the last shot of the list. The exchange clears
    // it, so it works for one shot.
    if (next < shots.size())
        return playResidentsShot(resident, std::exchange(match.residentHolesOut, false) ? *shots.back() : *shots[next]);
    resident.awaited.shotIndex = mostShots();  // no more were worked out: the resident gives up
    resident.stillAt = std::max(resident.stillAt, now);
    // If the player can still win or lose the hole, no end is set and the player shoots on.
    match.holeEndsAt = isDecided() ? std::optional(std::max(now, player.stillAt)) : std::nullopt;
}

void H2HReferee::playResidentsShot(H2HSide& resident, const StrokePlayUserShotTakenAction& planned) {
    const int strokes = resident.strokes();
    // The stored shot stays as it is, and the copy gets the ids, hole and stroke number of this
    // moment. The number must come from the strokes already played, as the last shot of the list
    // may be played early.
    const auto shot = std::make_shared<StrokePlayUserShotTakenAction>(planned);
    shot->matchId = id, shot->userId = resident.userId;
    shot->stageIndex = holeIndex(), shot->holeAttempt = 0, shot->shotIndex = strokes;
    shot->createdTime = server.now();
    resident.awaited.begin(server.now(), H2HMatch::clock);
    shoot(resident, shot);
    if (resident.strokes() == strokes) missShot(resident);  // a damaged record
    // The shot may have ended the hole or the match, and then no further one may be planned.
    if (match.endedAt || match.holeEndsAt || isDone(resident)) return;
    const Duration thinks = thinkingTime();
    const bool isOnlyWatched = isDone(match.other(resident)) && !match.residentPlaysSlowly;
    match.residentShootsAt = resident.stillAt + (isOnlyWatched ? playsOnAfter : thinks);
    startClock(resident, resident.stillAt, H2HMatch::clock);
}

// --- time

void H2HReferee::goOn() {
    if (match.endedAt) return;
    noticeWhoIsThere();
    // Once both are there at the same time the interruption is over, and a later absence is
    // somebody's own fault again.
    match.isInterrupted &= std::ranges::any_of(match.sides, [](auto& side) { return side.awaySince.has_value(); });
    endAbsence();
    // Must come before the sides are looked at: it may begin a new hole or end the match, and the
    // loop below checks for both.
    if (!match.endedAt && match.holeEndsAt && server.now() >= *match.holeEndsAt) endHole();
    for (H2HSide& side : match.sides) {
        const H2HSide& other = match.other(side);
        if (match.endedAt || match.holeEndsAt) break;
        if (!side.isResident)
            goOnFor(side);
        else if (!other.awaySince)
            goOnForResident(side, other);
    }
    tellNews();
}

void H2HReferee::endAbsence() {
    if (match.holeEndsAt) return;  // the last ball still rolls, and who has won is known
    auto& [first, second] = match.sides;
    if (first.isResident || second.isResident) return;  // a resident waits
    const auto isGone = [this](const H2HSide& side) { return side.awaySince && server.now() >= side.isGoneAt(); };
    const bool isFirstGone = isGone(first), isSecondGone = isGone(second);
    // After an interruption one player who is gone is enough for a tie. Otherwise both must be
    // gone.
    const bool isNobodysFault = match.isInterrupted ? isFirstGone || isSecondGone : isFirstGone && isSecondGone;
    if (isNobodysFault) return decide(nullptr, Status::ACTIVE);
    // If the other is away too, but not yet for long enough, nothing is decided: that player may
    // still come back and win.
    if (isFirstGone && !second.awaySince) return decide(&second, Status::DISCONNECTED);
    if (isSecondGone && !first.awaySince) return decide(&first, Status::DISCONNECTED);
}

void H2HReferee::goOnFor(H2HSide& player) {
    if (player.awaySince || isDone(player)) return;
    if (hasMissedClock(player))
        missShot(player);
    else if (hangs(player))
        decide(&match.other(player), Status::DISCONNECTED);
}

bool H2HReferee::hangs(const H2HSide& player) const {
    const H2HSide& other = match.other(player);
    if (player.isReady() || other.isResident || other.awaySince) return false;
    // The shorter patience needs a player who has shot on this connection's watch, that is, who
    // was there before the ball came to rest. Somebody who came back later gets the full time.
    const bool isWaitedFor = other.isHoled && player.lastShot && player.thereSince < player.stillAt;
    const Instant silentSince = std::max(player.stillAt, player.thereSince);
    // Both limits must have passed. With the other ball in the cup and silence since second 100,
    // the first ends at 130, but a question asked at 125 moves the end to 133.
    return server.now() >
           std::max(silentSince + (isWaitedFor ? silenceBehindCup : longestSilence), player.askedAt + readinessTakes);
}

void H2HReferee::moveAlong(Duration lost) {
    // Each time kept in the match must be in this list, or it would come due too early after time
    // was lost.
    for (auto* instant :
         {&match.holeEndsAt, &match.shotsAwaitedAt, &match.residentShootsAt, &match.endedAt, &match.residentAnswersAt})
        if (*instant) **instant += lost;
    MatchReferee::moveAlong(lost);
}

// --- the end

void H2HReferee::endHole() {
    H2HSide* winner = leader();
    // Without a leader the match goes on to the next hole, up to the last tie-breaker. A tie there
    // is final, and still counts as played to the end because of ELIMINATED.
    if (winner || holeIndex() == H2HMatch::tieBreakers) return decide(winner, Status::ELIMINATED);
    endHole({{&match.sides[0], Status::ACTIVE}, {&match.sides[1], Status::ACTIVE}});
    // These belong to the old hole. A holeEndsAt left standing would end the new hole at the next
    // goOn.
    match.holeEndsAt.reset(), match.shotsAwaitedAt.reset(), match.residentShootsAt.reset();
    const int next = holeIndex() + 1;
    for (const H2HSide& side : match.sides)
        keepHole(server, info().matchCourseInfo.holes[std::size_t(next)], side.userId);
    beginHole(next);
}
void H2HReferee::endHole(const Order& order) {
    // A tie-breaker leaves the scores alone, so totalOf keeps giving the result from before it.
    if (!match.isTieBreaker()) match.scores = {scoreOf(match.sides[0]), scoreOf(match.sides[1])};
    completeHole(order);
}

void H2HReferee::forfeit(const std::string& userId) {
    if (!match.endedAt) decide(&match.other(*find(userId)), Status::FORFEITED);
    tellNews();
}

void H2HReferee::giveBackStake(H2HSide& side) {
    ServerCall& call = server.callOf(server.player(side.userId));
    giveBack(call, side.fee);
    if (side.usesMasteryPin) giveMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server)));
}

void H2HReferee::callOff(const std::string& userId) {
    H2HSide& side = *match.sideOf(userId);
    giveBackStake(side);
    // Must be set before decide, because the payout skips whoever has read the end. Otherwise this
    // player would get a share of the purse on top of the stake. The opponent is paid as for a
    // tie.
    side.hasReadTheEnd = true;
    closeMatch(server.callOf(server.player(userId)), side.token);
    decide(nullptr, Status::ACTIVE);
    tellNews();
}

bool H2HReferee::canBeJudged() const {
    if (!gameDataOf(server).h2hConfig.contains(match.tour)) return false;
    const auto& holes = server.shared().get<MatchInfo>(id).matchCourseInfo.holes;
    // The hole index is checked before occasion is asked for the par. A match that has ended needs
    // no hole any more.
    return match.endedAt || (holeIndex() < int(holes.size()) && occasion().par > 0);  // as each hole has that is there
}

// When it returns true the match record is gone, so the caller must not use this referee further.
bool H2HReferee::callOffIfBroken() {
    if (canBeJudged()) return false;
    for (H2HSide& side : match.sides) {
        if (side.isResident) continue;
        ServerCall& call = server.callOf(server.player(side.userId));
        // A match that has ended was already paid, so its stakes are not given back.
        if (!match.endedAt) giveBackStake(side), tellCalledOff(call);
        side.hasReadTheEnd = side.hasLeft = true;
        closeMatch(call, side.token);
    }
    tidyUp(server, id);
    return true;
}

void H2HReferee::decide(H2HSide* winner, Status loser) {
    // A tie has no first, so the first side stands there, and both keep the status ACTIVE.
    H2HSide& first = winner ? *winner : match.sides[0];
    const Order order{{&first, Status::ACTIVE}, {&match.other(first), winner ? loser : Status::ACTIVE}};
    endHole(order);
    match.endedAt = server.now();
    completeMatch(order);
    // Comes last, when the scores are saved and endedAt is set. With no winner both are paid as
    // tied, whatever the reason.
    payMatch(server, match, occasion(), {.winner = winner, .isPlayedToTheEnd = loser == Status::ELIMINATED});
}

void H2HReferee::hasRead(const std::string& userId) {
    H2HSide& side = *match.sideOf(userId);
    side.hasReadTheEnd = true;
    closeMatch(server.callOf(server.player(userId)), side.token);
    tidyUp(server, id);
}

void H2HReferee::tidyUp(GameServer& server, const std::string& matchId) {
    ServerState& shared = server.shared();
    // A person must have both read the end and left before anything is removed, so this may be
    // called after either step. Residents do neither and are passed over.
    for (const H2HSide& side : shared.get<H2HMatch>(matchId).sides)
        if (!side.isResident && !(side.hasReadTheEnd && side.hasLeft)) return;
    shared.remove<H2HMatch>(matchId);
    shared.remove<H2HResidentShots>(matchId);
    forgetMatch(server, matchId);
    endChat(server, matchId);
}

}
