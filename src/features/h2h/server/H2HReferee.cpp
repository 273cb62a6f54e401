#include "features/h2h/server/H2HReferee.h"

#include <limits>

#include "features/clubs/server/ChatPage.h"
#include "features/equipment/MasteryPinCost.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/server/H2HStakes.h"
#include "features/h2h/server/HolesLately.h"
#include "features/h2h/service/ZeroTrophiesLost.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "net/services/server/RemoteConfiguration.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration firstShotBegins = 5s, otherShotsBegin = 1s;  // after the player is ready
constexpr Duration clock = 40s;
constexpr Duration longestMatch = std::chrono::days(30);  // the server may sleep in the middle of it
constexpr int shotsOverPar = 4, tieBreakers = 4, clocksToLose = 2;
constexpr float thinksAtLeast = 8, thinksAtMost = 15;  // seconds, a resident between two shots
constexpr Duration residentGetsReady = 3s;             // when the player is back
// A player who has holed out only watches: their game turns to the resident's ball, and the resident thinks no longer.
constexpr Duration watcherTurns = 3s, playsOnAfter = 2s;
constexpr Duration shotListTakes = 60s;  // at most, while the player is there
// A game can hang while its connection lives. It holds up the other player for at most so long, counted from when its
// ball lies still: as long as a player who is away would, or less once the other ball is in the cup.
constexpr Duration longestSilence = MatchPlayer::longestAbsence, silenceBehindCup = 30s;
constexpr Duration readinessTakes = 8s;  // after each question at least
constexpr int windsOfAHole = 3;
constexpr float beyondAllBalls = std::numeric_limits<float>::max();

// What the resident of a match will play on a hole, by the match's id.
struct H2HResidentShots {
    int holeIndex = 0;
    std::vector<std::shared_ptr<StrokePlayUserShotTakenAction>> shots;
    static void describe(Fields<H2HResidentShots>& f) {
        f("hole", &H2HResidentShots::holeIndex), f("shots", &H2HResidentShots::shots);
    }
};
struct H2HMatchCount {
    int begun = 0;
    static void describe(Fields<H2HMatchCount>& f) { f("begun", &H2HMatchCount::begun); }
};

}

void H2HEntrant::describe(Fields<H2HEntrant>& f) {
    f("user", &H2HEntrant::userId), f("request", &H2HEntrant::requestId), f("currency", &H2HEntrant::currency);
    f("usesMasteryPin", &H2HEntrant::usesMasteryPin), f("trophies", &H2HEntrant::trophies);
}
void H2HSide::describe(Fields<H2HSide>& f) {
    f.inherit<MatchPlayer>();
    f("fee", &H2HSide::fee), f("hasReadTheEnd", &H2HSide::hasReadTheEnd), f("hasLeft", &H2HSide::hasLeft);
    f("rematch", &H2HSide::rematch);
    f.property("hasPlayed", &H2HSide::hasPlayed, &H2HSide::setHasPlayed);
}
void H2HMatch::describe(Fields<H2HMatch>& f) {
    f("sides", &H2HMatch::sides), f("tour", &H2HMatch::tour), f("isFirstMatch", &H2HMatch::isFirstMatch);
    f("isBetweenFriends", &H2HMatch::isBetweenFriends), f("isInterrupted", &H2HMatch::isInterrupted);
    f("scores", &H2HMatch::scores), f("holeEndsAt", &H2HMatch::holeEndsAt);
    f("shotsAwaitedAt", &H2HMatch::shotsAwaitedAt), f("residentShootsAt", &H2HMatch::residentShootsAt);
    f("endedAt", &H2HMatch::endedAt), f("residentAnswersAt", &H2HMatch::residentAnswersAt);
    f("residentTrophies", &H2HMatch::residentTrophies);
    f("residentHolesOut", &H2HMatch::residentHolesOut), f("residentPlaysSlowly", &H2HMatch::residentPlaysSlowly);
}
H2HSide* H2HMatch::sideOf(const std::string& userId) {
    const auto found = std::ranges::find(sides, userId, &H2HSide::userId);
    return found == sides.end() ? nullptr : &*found;
}

// --- the beginning

static MatchHoleInfo holeOf(GameServer& server, const H2HConfigItem::MatchConfig::CourseDefn& course,
                            MatchHoleType type) {
    MatchHoleInfo hole{.course = course.course,
                       .hole = course.hole,
                       .wind = windsBetween(server.random, course.windMin, course.windMax, windsOfAHole),
                       .matchHoleType = type};
    hole.pin = course.pin == PinType::random ? server.random.between(0, int(PinType::random)) : int(course.pin);
    hole.tee = int(course.tee);
    return hole;
}

static TourHoles withoutUnknown(GameServer& server, TourHoles courses) {
    std::erase_if(courses, [&](auto& each) {
        const auto* course = gameDataOf(server).courseConfig.get(each.course);
        return !course || !(*course)->getHoleInfo(each.hole);
    });
    return courses;
}

// A new player's first match is on the hole of the tutorial, so that nothing has to be downloaded for it.
static MatchCourseInfo coursesOf(GameServer& server, const H2HConfigItem::MatchConfig& config,
                                 const std::array<H2HEntrant, 2>& entrants, bool isFirstMatch) {
    auto any = [&](const TourHoles& courses) -> auto& {
        return isFirstMatch ? courses.front() : nextHole(server, courses, entrants);
    };
    TourHoles regulation = withoutUnknown(server, config.regulationCourseInfo);
    for (auto& [tour, other] : gameDataOf(server).h2hConfig)  // a mistake in the content may have left none
        if (regulation.empty()) regulation = withoutUnknown(server, other->matchConfig.regulationCourseInfo);
    const TourHoles forTies = withoutUnknown(server, config.tieBreakerCourseInfo);
    const auto& own = any(regulation);
    MatchCourseInfo courses{own.course, {}, {holeOf(server, own, MatchHoleType::REGULATION)}};
    for (const H2HEntrant& entrant : entrants) keepHole(server, courses.holes.front(), entrant.userId);
    const auto& tieBreaker = any(forTies.empty() ? regulation : forTies);
    courses.tieBreakerCourse = tieBreaker.course;
    // Whoever is level again stays on that hole, with its other flags.
    TourHoles flags{tieBreaker};
    for (auto& each : forTies)
        if (each.course == tieBreaker.course && each.hole == tieBreaker.hole && each.pin != tieBreaker.pin)
            flags.push_back(each);
    for (std::size_t i = 0; i < tieBreakers; ++i)
        courses.holes.push_back(holeOf(server, flags[i % flags.size()], MatchHoleType::TIEBREAKER));
    return courses;
}

MatchInfo H2HReferee::begin(GameServer& server, const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants,
                            Opponents opponents) {
    ServerState& shared = server.shared();
    const std::string id = std::string(idBegins) + std::to_string(++shared.change<H2HMatchCount>().begun);
    H2HMatch& match = shared.change<H2HMatch>(id);
    MatchInfo& info = shared.change<MatchInfo>(id);
    match.tour = tour.tour;
    match.isBetweenFriends = info.isFriendMatch = opponents != Opponents::Found;
    for (auto& entrant : entrants)
        match.isFirstMatch |= !match.isBetweenFriends && isFirstMatchOf(server, entrant.userId);
    info.id = info.chatChannelId = id;
    info.manifestId = keepGround(server, id, server.now() + longestMatch).manifestId;
    info.matchCourseInfo = coursesOf(server, tour.matchConfig, entrants, match.isFirstMatch);
    info.scorecard = std::make_shared<MatchScorecard>();
    info.shotTimerDuration.time = clock;
    // Decided once for both players, however long they play, because they were told so before they entered.
    info.zeroTrophiesToLose = ZeroTrophiesLostSchedule::of(remoteConfiguration(server)).isInEffect(server.now());
    std::array<CourseConfigItem::HoleInfo, 2> holes;
    for (std::size_t i = 0; i < 2; ++i) {
        const MatchHoleInfo& played = info.matchCourseInfo.holes[i];
        const auto* course = gameDataOf(server).courseConfig.get(played.course);
        const auto* hole = course ? (*course)->getHoleInfo(played.hole) : nullptr;
        if (!hole) throw std::runtime_error("tour " + std::to_string(tour.tour) + " leads to an unknown hole");
        holes[i] = *hole;
    }
    info.maxAllowedShots = holes[0].par + shotsOverPar;
    for (std::size_t i = 0; i < 2; ++i) {
        H2HSide& side = match.sides[i];
        side.userId = entrants[i].userId;
        side.usesMasteryPin = entrants[i].usesMasteryPin;
        side.fee = feeOf(tour, entrants[i].currency, opponents).value();
        enter(server, id, side);
        info.scorecard->playerScorecards[side.userId];
        ServerPlayer* player = server.findPlayer(side.userId);
        info.players.push_back(player ? matchPlayerOf(*player, side.usesMasteryPin)
                                      : residentPlayerOf(server, side.userId, entrants[1 - i].userId, info, holes));
        if (entrants[i].trophies) info.players.back().trophies[tour.tour] = *entrants[i].trophies;
        if (!player) continue;
        auto& standing = player->change<User>().h2hUserData;
        if (!standing) standing = std::make_shared<H2HUserData>();
        standing->getTourEntry(tour.tour);
        standing->activeMatch = ActiveMatchData{.matchConfigId = tour.matchConfigId,
                                                .matchToken = side.token,
                                                .consumedBallId = {},
                                                .escrow = int(side.fee.price),
                                                .consumedPinIds = {}};
        server.callOf(*player).sideband().h2hUserData = standing;
    }
    H2HReferee(server, id).beginMatch();
    return info;
}

H2HReferee::H2HReferee(GameServer& server, const std::string& matchId)
    : MatchReferee(server, {.mode = PlayedIn::Match, .id = matchId},
                   all(server.shared().change<H2HMatch>(matchId).sides)),
      match(server.shared().change<H2HMatch>(matchId)) {}

void H2HReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    if (isDone(*find(userId)) && !match.shotsAwaitedAt)
        match.shotsAwaitedAt = server.now();  // this player is not asked for a shot, so gets no clock
    for (H2HSide& side : match.sides)         // a match may have begun before players had cards
        while (int(side.holes.size()) < holeIndex())
            side.holes.push_back({.strokes = side.holes.empty() ? totalOf(side) : 1, .holeCompleted = true});
    MatchReferee::follow(userId, missed);
}

HoleStartedEvent::PlayerState H2HReferee::stateOf(const MatchPlayer& player) const {
    auto state = MatchReferee::stateOf(player);
    const H2HResidentShots& shots = server.shared().get<H2HResidentShots>(id);
    state.hasReceivedBotShotData = player.isResident && !shots.shots.empty() && shots.holeIndex == holeIndex();
    return state;
}

// --- a hole

// A player who has not holed out would have needed at least one more stroke.
int H2HReferee::scoreOf(const MatchPlayer& player) const { return player.strokes() + !player.isHoled; }
int H2HReferee::totalOf(const MatchPlayer& player) const { return match.scores[1 - otherThan(player)]; }

bool H2HReferee::isDecided() const {
    const auto& [first, second] = match.sides;
    if (isDone(first) && isDone(second)) return true;
    auto isBeaten = [this](const H2HSide& side, const H2HSide& other) {
        return !isDone(side) && other.isHoled && scoreOf(side) > scoreOf(other);
    };
    return !isTieBreaker() && (isBeaten(first, second) || isBeaten(second, first));
}

std::optional<std::size_t> H2HReferee::leader() const {
    auto distance = [](const H2HSide& side) {
        if (!side.feet) return beyondAllBalls;
        return side.isOutOfPlay ? beyondAllBalls / 2 : *side.feet;
    };
    const auto& [first, second] = match.sides;
    const float a = isTieBreaker() ? distance(first) : float(scoreOf(first));
    const float b = isTieBreaker() ? distance(second) : float(scoreOf(second));
    return a == b ? std::nullopt : std::optional<std::size_t>(a < b ? 0 : 1);
}

// --- shots

void H2HReferee::hear(MatchPlayer& player, const std::shared_ptr<UserMatchAction>& action) {
    H2HSide& other = match.other(player);
    if (auto* list = dynamic_cast<BotShotListAction*>(action.get())) {
        if (other.isResident && action->userId == other.userId) takeShotsOf(other, *list);
    } else if (dynamic_cast<UserForfeitMatchAction*>(action.get())) {
        decide(otherThan(player), Status::FORFEITED);
    } else {
        MatchReferee::hear(player, action);
    }
}

void H2HReferee::giveClock(MatchPlayer& player) {
    if (!match.shotsAwaitedAt) match.shotsAwaitedAt = server.now();
    // A game that was restarted gets a new clock, but only once per shot while a person waits for it.
    if (player.awaited.clocks > 1 && !match.other(player).isResident)
        return tellClock(player, *player.awaited.inputStart, *player.awaited.inputEnd);
    const Instant begins = server.now() + (player.strokes() == 0 ? firstShotBegins : otherShotsBegin);
    // A game that was restarted shows the ball at rest, however long it still flies for the other player.
    startClock(player, std::max(begins, player.stillAt), clock);
}

void H2HReferee::afterShot(MatchPlayer& player) {
    if (player.clocksMissed >= clocksToLose) return decide(otherThan(player), Status::FORFEITED);
    const H2HSide& other = match.other(player);
    if (isDone(player) && other.isResident && match.residentShootsAt && !match.residentPlaysSlowly)
        match.residentShootsAt =
            std::min(*match.residentShootsAt, std::max(player.stillAt + watcherTurns, other.stillAt + playsOnAfter));
    if (isDecided())
        match.holeEndsAt = std::max({server.now(), match.sides[0].stillAt, match.sides[1].stillAt});
    else if (!isDone(player))
        askForShot(player);
}

GearUsedUp H2HReferee::useGear(ServerCall& call) {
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
    const bool isThereAlready = !shots.shots.empty() && shots.holeIndex == holeIndex();
    if (list.stageIndex != holeIndex() || isThereAlready || list.botShotList.empty()) return;
    shots.holeIndex = holeIndex();
    shots.shots = list.botShotList;
    shots.shots.resize(std::min(shots.shots.size(), std::size_t(mostShots())));
    startClock(resident, server.now() + firstShotBegins, clock);
    match.residentShootsAt = server.now() + (match.residentPlaysSlowly ? firstShotBegins : Duration()) + thinkingTime();
}

Duration H2HReferee::thinkingTime() {
    constexpr Duration lastMoment = 1s;
    if (match.residentPlaysSlowly) return clock - lastMoment;
    return seconds(server.random.between(thinksAtLeast, thinksAtMost));
}
void H2HReferee::letResidentHoleOut() { match.residentHolesOut = true; }
bool H2HReferee::toggleSlowPlay() { return match.residentPlaysSlowly = !match.residentPlaysSlowly; }

void H2HReferee::goOnForResident(H2HSide& resident, const H2HSide& player) {
    const Instant now = server.now();
    if (!match.residentShootsAt) {
        if (match.shotsAwaitedAt && now > std::max(*match.shotsAwaitedAt, player.thereSince) + shotListTakes)
            decide(otherThan(resident), Status::FORFEITED);
        return;
    }
    if (now < std::max(*match.residentShootsAt, player.thereSince + residentGetsReady) || isDone(resident)) return;
    const auto shots = server.shared().get<H2HResidentShots>(id).shots;
    if (std::size_t(resident.strokes()) >= shots.size()) {  // no more were worked out: the resident gives up
        resident.awaited.shotIndex = mostShots();
        resident.stillAt = std::max(resident.stillAt, now);
        match.holeEndsAt = isDecided() ? std::optional(std::max(now, player.stillAt)) : std::nullopt;
        return;
    }
    const bool isLast = std::exchange(match.residentHolesOut, false);
    const auto shot = std::make_shared<StrokePlayUserShotTakenAction>(isLast ? *shots.back()
                                                                             : *shots[std::size_t(resident.strokes())]);
    shot->matchId = id, shot->userId = resident.userId;
    shot->stageIndex = holeIndex(), shot->holeAttempt = 0, shot->shotIndex = resident.strokes();
    shot->createdTime = now;
    resident.awaited.begin(now, clock);
    const int before = resident.strokes();
    shoot(resident, shot);
    if (resident.strokes() == before) missShot(resident);  // a damaged record
    if (match.endedAt || match.holeEndsAt || isDone(resident)) return;
    const Duration thinks = thinkingTime();
    match.residentShootsAt = resident.stillAt + (isDone(player) && !match.residentPlaysSlowly ? playsOnAfter : thinks);
    startClock(resident, resident.stillAt, clock);
}

// --- time

void H2HReferee::goOn() {
    if (match.endedAt) return;
    noticeWhoIsThere();
    match.isInterrupted &= std::ranges::any_of(match.sides, [](auto& side) { return side.awaySince.has_value(); });
    endAbsence();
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
    auto isGone = [this](const H2HSide& side) { return side.awaySince && server.now() >= side.isGoneAt(); };
    const auto& [first, second] = match.sides;
    if (first.isResident || second.isResident) return;  // a resident waits
    const bool isNobodysFault =
        (isGone(first) && isGone(second)) || (match.isInterrupted && (isGone(first) || isGone(second)));
    if (isNobodysFault) return decide(std::nullopt, Status::ACTIVE);
    if (isGone(first) && !second.awaySince) return decide(1, Status::DISCONNECTED);
    if (isGone(second) && !first.awaySince) return decide(0, Status::DISCONNECTED);
}

void H2HReferee::goOnFor(H2HSide& player) {
    if (player.awaySince || isDone(player)) return;
    if (hasMissedClock(player))
        missShot(player);
    else if (hangs(player))
        decide(otherThan(player), Status::DISCONNECTED);
}

bool H2HReferee::hangs(const H2HSide& player) const {
    const H2HSide& other = match.other(player);
    if (player.isReady() || other.isResident || other.awaySince) return false;
    const bool isWaitedFor = other.isHoled && player.lastShot && player.thereSince < player.stillAt;
    const Instant silentSince = std::max(player.stillAt, player.thereSince);
    return server.now() >
           std::max(silentSince + (isWaitedFor ? silenceBehindCup : longestSilence), player.askedAt + readinessTakes);
}

void H2HReferee::moveAlong(Duration lost) {
    for (auto* instant :
         {&match.holeEndsAt, &match.shotsAwaitedAt, &match.residentShootsAt, &match.endedAt, &match.residentAnswersAt})
        if (*instant) **instant += lost;
    MatchReferee::moveAlong(lost);
}

// --- the end

void H2HReferee::endHole() {
    const auto winner = leader();
    if (winner || holeIndex() == tieBreakers) return decide(winner, Status::ELIMINATED);
    endHole({{&match.sides[0], Status::ACTIVE}, {&match.sides[1], Status::ACTIVE}});
    match.holeEndsAt.reset(), match.shotsAwaitedAt.reset(), match.residentShootsAt.reset();
    const int next = holeIndex() + 1;
    for (const H2HSide& side : match.sides)
        keepHole(server, info().matchCourseInfo.holes[std::size_t(next)], side.userId);
    beginHole(next);
}
void H2HReferee::endHole(const Order& order) {
    if (!isTieBreaker()) match.scores = {scoreOf(match.sides[0]), scoreOf(match.sides[1])};
    completeHole(order);
}

void H2HReferee::forfeit(const std::string& userId) {
    if (!match.endedAt) decide(otherThan(*find(userId)), Status::FORFEITED);
    tellNews();
}

bool H2HReferee::hasHeard(GameServer& server, const std::string& matchId, const std::string& userId) {
    return server.shared().change<H2HMatch>(matchId).sideOf(userId)->thereSince != Instant() ||
           isListening(server.player(userId), matchId);
}

void H2HReferee::giveBackStake(H2HSide& side) {
    ServerCall& call = server.callOf(server.player(side.userId));
    giveBack(call, side.fee);
    if (side.usesMasteryPin) giveMasteryPins(call, MasteryPinCost::ofMatch(gameDataOf(server)));
}

void H2HReferee::callOff(const std::string& userId) {
    H2HSide& side = *match.sideOf(userId);
    giveBackStake(side);
    side.hasReadTheEnd = true;
    forget(server.callOf(server.player(userId)), side.token);
    decide(std::nullopt, Status::ACTIVE);
    tellNews();
}

bool H2HReferee::isWithoutTour(GameServer& server, const std::string& matchId) {
    const H2HMatch& match = server.shared().get<H2HMatch>(matchId);
    return !gameDataOf(server).h2hConfig.contains(match.tour);
}
void H2HReferee::callOffWithoutTour() {
    for (H2HSide& side : match.sides) {
        if (side.isResident) continue;
        if (!match.endedAt) giveBackStake(side);
        side.hasReadTheEnd = side.hasLeft = true;
        forget(server.callOf(server.player(side.userId)), side.token);
    }
    tidyUp(server, id);
}

void H2HReferee::decide(std::optional<std::size_t> winner, Status loser) {
    H2HSide& first = match.sides[winner.value_or(0)];
    H2HSide& second = match.other(first);
    const Order order{{&first, Status::ACTIVE}, {&second, winner ? loser : Status::ACTIVE}};
    endHole(order);
    match.endedAt = server.now();
    completeMatch(order);
    const bool isOnlyForTheStake = winner && countsForNothing(second);
    for (H2HSide* side : {&first, &second}) {
        if (side->isResident || side->hasReadTheEnd) continue;
        const bool isFirst = side == &first;
        if (isOnlyForTheStake)
            rewardWithStake(*side, isFirst);
        else
            reward(*side, winner ? std::optional(isFirst) : std::nullopt, loser == Status::ELIMINATED);
    }
}

// The player's game forgets the match at once. The server keeps it until the player has read how it ended: a player
// whose game was killed before that sees it at the next start.
void H2HReferee::forgetAtTheEnd(ServerCall& call, const H2HSide& side) {
    if (!isListening(call.player, id)) return;
    User& user = call.player.change<User>();
    const auto standing = user.h2hUserData;
    const auto tickets = user.matchUserData;
    user.h2hUserData = std::make_shared<H2HUserData>(*standing);
    user.matchUserData = std::make_shared<MatchUserData>(tickets ? *tickets : MatchUserData());
    forget(call, side.token);
    user.h2hUserData = standing;
    user.matchUserData = tickets;
}

void H2HReferee::forget(ServerCall& call, const std::string& token) {
    closeMatchTicket(call, token);
    auto& standing = call.player.change<User>().h2hUserData;
    if (standing && standing->activeMatch && standing->activeMatch->matchToken == token) standing->activeMatch.reset();
    call.sideband().h2hUserData = standing;
}

void H2HReferee::hasRead(const std::string& userId) {
    H2HSide& side = *match.sideOf(userId);
    side.hasReadTheEnd = true;
    forget(server.callOf(server.player(userId)), side.token);
    tidyUp(server, id);
}

void H2HReferee::tidyUp(GameServer& server, const std::string& matchId) {
    ServerState& shared = server.shared();
    for (const H2HSide& side : shared.get<H2HMatch>(matchId).sides)
        if (!side.isResident && !(side.hasReadTheEnd && side.hasLeft)) return;
    shared.remove<H2HMatch>(matchId);
    shared.remove<H2HResidentShots>(matchId);
    forgetMatch(server, matchId);
    endChat(server, matchId);
}

}
