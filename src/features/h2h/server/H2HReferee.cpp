#include "features/h2h/server/H2HReferee.h"

#include <limits>

#include "core/text/Guid.h"
#include "features/equipment/server/GearPage.h"
#include "features/h2h/server/H2HStakes.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/server/ShotDeed.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration firstShotBegins = 5s, otherShotsBegin = 1s;  // after he is ready
constexpr Duration clock = 40s;
constexpr int shotsOverPar = 4, tieBreakers = 4, clocksToLose = 2;
constexpr Duration aMoment = 1s;                // between a ball that lies still and what follows from it
constexpr float longestFlight = 60;             // seconds; a client that says more is wrong
constexpr float thinksAtLeast = 8, thinksAtMost = 15;  // seconds, a resident between two shots
constexpr Duration residentCollectsHimself = 3s;       // when the player is back
constexpr Duration shotListTakes = 60s;                // at most, while the player is there
constexpr Duration readinessTakes = 120s;              // likewise; a game that hangs must not hold up the other player
constexpr int windsOfAHole = 3;
constexpr float beyondAllBalls = std::numeric_limits<float>::max();

// By the match: what has happened, but for the shots themselves, which are long.
struct H2HMatchLog {
    SentMatchEvents events;
    static void describe(Fields<H2HMatchLog>& f) { f("events", &H2HMatchLog::events); }
};
// By the match: what its resident will play on a hole.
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
    f("usesMasteryPin", &H2HEntrant::usesMasteryPin);
}
void H2HSide::describe(Fields<H2HSide>& f) {
    f("user", &H2HSide::userId), f("isResident", &H2HSide::isResident), f("token", &H2HSide::token);
    f("fee", &H2HSide::fee), f("usesMasteryPin", &H2HSide::usesMasteryPin);
    f("awaited", &H2HSide::awaited), f("askedAt", &H2HSide::askedAt), f("mayAskAgain", &H2HSide::mayAskAgain);
    f("isHoled", &H2HSide::isHoled), f("isOutOfPlay", &H2HSide::isOutOfPlay), f("feet", &H2HSide::feet);
    f("gir", &H2HSide::gir), f("lastShot", &H2HSide::lastShot), f("stillAt", &H2HSide::stillAt);
    f("shots", &H2HSide::shots), f("clocksMissed", &H2HSide::clocksMissed), f("hasPlayed", &H2HSide::hasPlayed);
    f("awaySince", &H2HSide::awaySince), f("thereSince", &H2HSide::thereSince);
    f("hasReadTheEnd", &H2HSide::hasReadTheEnd), f("hasLeft", &H2HSide::hasLeft);
    f("rematch", &H2HSide::rematch);
}
void H2HMatch::describe(Fields<H2HMatch>& f) {
    f("sides", &H2HMatch::sides), f("tour", &H2HMatch::tour), f("hole", &H2HMatch::holeIndex);
    f("isFirstMatch", &H2HMatch::isFirstMatch), f("holeStartedAt", &H2HMatch::holeStartedAt);
    f("scores", &H2HMatch::scores), f("holeEndsAt", &H2HMatch::holeEndsAt);
    f("shotsAwaitedAt", &H2HMatch::shotsAwaitedAt), f("residentShootsAt", &H2HMatch::residentShootsAt);
    f("endedAt", &H2HMatch::endedAt), f("residentAnswersAt", &H2HMatch::residentAnswersAt);
}
H2HSide* H2HMatch::sideOf(const std::string& userId) {
    const auto found = std::ranges::find(sides, userId, &H2HSide::userId);
    return found == sides.end() ? nullptr : &*found;
}

// --- the beginning

static MatchHoleInfo holeOf(GameServer& server, const H2HConfigItem::MatchConfig::CourseDefn& course,
                            MatchHoleType type) {
    MatchHoleInfo hole{.course = course.course, .hole = course.hole, .wind = {}, .matchHoleType = type};
    for (int i = 0; i < windsOfAHole; ++i)
        hole.wind.push_back({float(server.random.between(course.windMin, course.windMax + 1)),
                             server.random.between(0, 360)});
    hole.pin = course.pin == PinType::random ? server.random.between(0, int(PinType::random)) : int(course.pin);
    hole.tee = int(course.tee);
    return hole;
}

// A new player's first one is the hole that he has learned on, so that nothing has to be fetched for it.
static MatchCourseInfo coursesOf(GameServer& server, const H2HConfigItem::MatchConfig& config, bool isFirstMatch) {
    auto any = [&](auto& courses) -> auto& {
        return courses.at(isFirstMatch ? 0 : std::size_t(server.random.between(0, int(courses.size()))));
    };
    const auto& own = any(config.regulationCourseInfo);
    const auto& tieBreaker = any(config.tieBreakerCourseInfo);
    MatchCourseInfo courses{own.course, tieBreaker.course, {holeOf(server, own, MatchHoleType::REGULATION)}};
    const MatchHoleInfo again = holeOf(server, tieBreaker, MatchHoleType::TIEBREAKER);
    for (int i = 0; i < tieBreakers; ++i) {
        courses.holes.push_back(again);
        courses.holes.back().wind = holeOf(server, tieBreaker, MatchHoleType::TIEBREAKER).wind;
    }
    return courses;
}

MatchInfo H2HReferee::begin(GameServer& server, const H2HConfigItem& tour, const std::array<H2HEntrant, 2>& entrants) {
    ServerState& shared = server.shared();
    const std::string id = std::string(idBegins) + std::to_string(++shared.change<H2HMatchCount>().begun);
    H2HMatch& match = shared.change<H2HMatch>(id);
    MatchInfo& info = shared.change<MatchInfo>(id);
    match.tour = tour.tour;
    for (auto& entrant : entrants) match.isFirstMatch |= isFirstMatchOf(server, entrant.userId);
    info.id = info.chatChannelId = id;
    info.matchCourseInfo = coursesOf(server, tour.matchConfig, match.isFirstMatch);
    info.scorecard = std::make_shared<MatchScorecard>();
    info.shotTimerDuration.time = clock;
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
        side.fee = feeOf(tour, entrants[i].currency).value();
        side.awaySince = server.now();  // until he listens
        info.scorecard->playerScorecards[side.userId];
        ServerPlayer* player = server.findPlayer(side.userId);
        side.isResident = !player;
        info.players.push_back(player ? matchPlayerOf(*player, side.usesMasteryPin)
                                      : residentPlayerOf(server, side.userId, id, holes));
        if (!player) continue;
        side.token = newGuid();
        ServerCall& call = server.callOf(*player);
        openMatchTicket(call, {.token = side.token, .matchId = id, .createTime = server.now(), .matchParams = {}});
        auto& standing = player->change<User>().h2hUserData;
        if (!standing) standing = std::make_shared<H2HUserData>();
        standing->getTourEntry(tour.tour);
        standing->activeMatch = ActiveMatchData{.matchConfigId = tour.matchConfigId,
                                                .matchToken = side.token,
                                                .consumedBallId = {},
                                                .escrow = int(side.fee.price),
                                                .consumedPinIds = {}};
        call.sideband().h2hUserData = standing;
    }
    H2HReferee referee(server, id);
    referee.add<StrokePlayMatchStartedEvent>();
    referee.beginHole(0);
    referee.tellNews();
    return info;
}

H2HReferee::H2HReferee(GameServer& server, const std::string& matchId)
    : server(server), id(matchId), match(server.shared().change<H2HMatch>(matchId)),
      info(server.shared().get<MatchInfo>(matchId)) {}

const H2HConfigItem& H2HReferee::tour() const { return *gameDataOf(server).h2hConfig.at(match.tour); }

// --- what is told

template <class E>
std::shared_ptr<E> H2HReferee::add() {
    auto event = std::make_shared<E>();
    event->matchId = id;
    event->timestamp = server.now();
    if constexpr (std::is_base_of_v<HoleEvent, E>) event->holeIndex = match.holeIndex;
    news.push_back(event);
    return event;
}
template <class E>
std::shared_ptr<E> H2HReferee::addOf(const H2HSide& side) {
    auto event = add<E>();
    event->userId = side.userId;
    event->shotIndex = side.awaited.shotIndex;
    return event;
}

void H2HReferee::tellNews() {
    if (news.empty()) return;
    tellMatch(server, id, {match.sides[0].userId, match.sides[1].userId}, news);
    std::erase_if(news, [](auto& event) {
        return dynamic_cast<UserMatchActionEvent*>(event.get()) || dynamic_cast<UserConnectionStatusEvent*>(event.get());
    });
    auto& log = server.shared().change<H2HMatchLog>(id).events;
    log.insert(log.end(), news.begin(), news.end());
    news.clear();
}

// As if he had been there all the time, but for the shots: where the balls lie now stands in the hole's first event.
void H2HReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    H2HSide& his = *match.sideOf(userId);
    his.mayAskAgain = true;
    if (isDone(his) && !match.shotsAwaitedAt) match.shotsAwaitedAt = server.now();  // he is asked for no clock
    auto scorecard = std::make_shared<MatchScorecard>();
    for (auto& event : server.shared().get<H2HMatchLog>(id).events) {
        if (auto* complete = dynamic_cast<HoleCompleteEvent*>(event.get()))
            for (auto& [user, score] : complete->scores)
                scorecard->playerScorecards[user].holeScores.push_back(score);
        auto* timer = dynamic_cast<ShotTimerStartedEvent*>(event.get());
        if (timer && timer->userId == userId && timer->holeIndex == match.holeIndex &&
            timer->shotIndex >= his.strokes())
            continue;
        auto* hole = dynamic_cast<HoleStartedEvent*>(event.get());
        if (!hole || hole->holeIndex != match.holeIndex) {
            missed.push_back(event);
            continue;
        }
        auto now = std::make_shared<HoleStartedEvent>(*hole);
        const H2HResidentShots& shots = server.shared().get<H2HResidentShots>(id);
        for (const H2HSide& side : match.sides)
            now->playerStates[side.userId] = {
                .lastShotInfo = side.lastShot,
                .gir = side.gir,
                .hasReceivedBotShotData = side.isResident && !shots.shots.empty() && shots.holeIndex == match.holeIndex};
        missed.push_back(now);
    }
    for (const H2HSide& side : match.sides) {
        auto& holes = scorecard->playerScorecards[side.userId].holeScores;
        if (int(holes.size()) == match.holeIndex)
            holes.push_back({.strokes = side.strokes(), .holeCompleted = side.isHoled, .gir = side.gir});
    }
    for (auto& event : missed)
        if (dynamic_cast<StrokePlayMatchStartedEvent*>(event.get())) {
            auto started = std::make_shared<StrokePlayMatchStartedEvent>(
                *std::static_pointer_cast<StrokePlayMatchStartedEvent>(event));
            started->scorecard = scorecard;
            event = started;
        }
}

// --- a hole

void H2HReferee::beginHole(int index) {
    match.holeIndex = index;
    match.holeStartedAt = server.now();
    match.holeEndsAt.reset(), match.shotsAwaitedAt.reset(), match.residentShootsAt.reset();
    auto started = add<HoleStartedEvent>();
    for (H2HSide& side : match.sides) {
        side.awaited = {.holeIndex = index};
        side.isHoled = side.isOutOfPlay = false;
        side.feet.reset(), side.lastShot.reset(), side.shots.clear();
        side.gir = {};
        started->playerStates[side.userId];
    }
    for (H2HSide& side : match.sides) askForShot(side);
}

void H2HReferee::askForShot(H2HSide& side) {
    side.askedAt = server.now();
    side.mayAskAgain = false;
    addOf<ShotInputStartedEvent>(side)->timerStartTime = server.now();
}

bool H2HReferee::isDone(const H2HSide& side) const {
    return side.isHoled || side.strokes() >= (isTieBreaker() ? 1 : info.maxAllowedShots);
}

// Who has not holed out would have needed one more, at least.
int H2HReferee::scoreOf(const H2HSide& side) const { return side.strokes() + !side.isHoled; }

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

void H2HReferee::act(const std::string& userId, const std::shared_ptr<UserMatchAction>& action) {
    H2HSide* side = match.sideOf(userId);
    if (!side || match.endedAt) return;
    H2HSide& other = match.other(*side);
    if (auto* list = dynamic_cast<BotShotListAction*>(action.get())) {
        if (other.isResident && action->userId == other.userId) takeShotsOf(other, *list);
    } else if (auto* isReady = dynamic_cast<UserShotReadyAction*>(action.get())) {
        ready(*side, *isReady);
    } else if (auto shot = std::dynamic_pointer_cast<StrokePlayUserShotTakenAction>(action)) {
        shoot(*side, shot);
    } else if (dynamic_cast<UserForfeitMatchAction*>(action.get())) {
        return forfeit(userId);
    } else if (dynamic_cast<UserStateUpdatedAction*>(action.get())) {
        action->processedTime = server.now();
        add<UserMatchActionEvent>()->action = action;
    }
    tellNews();
}

void H2HReferee::ready(H2HSide& side, const UserShotReadyAction& action) {
    if (!side.awaited.isMeant(action) || isDone(side) || (side.awaited.inputEnd && !side.mayAskAgain)) return;
    side.mayAskAgain = false;
    if (!match.shotsAwaitedAt) match.shotsAwaitedAt = server.now();
    side.awaited.begin(server.now() + (side.strokes() == 0 ? firstShotBegins : otherShotsBegin), clock);
    auto started = addOf<ShotTimerStartedEvent>(side);
    started->inputStartTime = *side.awaited.inputStart;
    started->inputEndTime = *side.awaited.inputEnd;
}

void H2HReferee::shoot(H2HSide& side, const std::shared_ptr<StrokePlayUserShotTakenAction>& shot) {
    const auto verdict = side.awaited.judge(*shot);
    if (verdict == AwaitedShot::Verdict::Unexpected) return;
    ReplayShotData record;
    record.shotIndex = shot->shotIndex;
    record.shotSetupData = shot->shotSetupData;
    record.shotReplayData = shot->shotReplayData;
    record.startingPinIds = shot->activePinIds;
    if (!record.isWhole()) return;  // his clock goes on
    if (verdict == AwaitedShot::Verdict::TooLate) return missShot(side);
    useUpGear(side);
    shot->processedTime = server.now();
    side.isHoled = shot->ballInHole;
    side.feet = shot->ballInHole ? 0 : std::max(shot->distToHole, 0.0f);
    side.isOutOfPlay = shot->shotReplayData->results.isNonPlayable();
    if (shot->gir != GreenInRegulationType::NONE) side.gir = shot->gir;
    side.lastShot = ShotInfo{shot->shotIndex, *side.feet, side.isHoled, shot->ballSetupData};
    side.stillAt = server.now() + seconds(std::clamp(shot->ballShotTime, 0.0f, longestFlight)) + aMoment;
    side.clocksMissed = 0;
    if (!side.isResident) {
        ServerCall& call = server.callOf(server.player(side.userId));
        ShotPlayed played = shotPlayed(occasion(), record);
        played.isForTheRecord = shot->statShotType != StatShotType::None;
        side.shots.push_back(played);
        server.tell(call, played);
    }
    add<UserMatchActionEvent>()->action = shot;
    addOf<ShotInputCompleteEvent>(side)->receivedShot = true;
    afterShot(side);
}

void H2HReferee::missShot(H2HSide& side) {
    addOf<ShotInputCompleteEvent>(side)->receivedShot = false;
    ++side.clocksMissed;
    afterShot(side);
}

void H2HReferee::afterShot(H2HSide& side) {
    side.awaited.next();
    if (side.clocksMissed >= clocksToLose) return end(&side == &match.sides[0] ? 1 : 0, Status::FORFEITED);
    if (isDecided())
        match.holeEndsAt = std::max({server.now(), match.sides[0].stillAt, match.sides[1].stillAt});
    else if (!isDone(side))
        askForShot(side);
}

void H2HReferee::useUpGear(H2HSide& side) {
    if (side.hasPlayed || side.isResident) return;
    side.hasPlayed = true;
    ServerPlayer& player = server.player(side.userId);
    ServerCall& call = server.callOf(player);
    const GearUsedUp used = Game::useUpGear(call, occasion(), match.tour);
    auto& standing = player.change<User>().h2hUserData;
    if (!standing || !standing->activeMatch) return;
    standing->activeMatch->consumedBallId = used.ballId;
    standing->activeMatch->consumedPinIds = used.pinIds;
    call.sideband().h2hUserData = standing;
}

// --- the resident, whom his opponent's game has worked out

void H2HReferee::takeShotsOf(H2HSide& resident, const BotShotListAction& list) {
    auto& shots = server.shared().change<H2HResidentShots>(id);
    const bool isThereAlready = !shots.shots.empty() && shots.holeIndex == match.holeIndex;
    if (list.stageIndex != match.holeIndex || isThereAlready || list.botShotList.empty()) return;
    shots.holeIndex = match.holeIndex;
    shots.shots = list.botShotList;
    shots.shots.resize(std::min(shots.shots.size(), std::size_t(info.maxAllowedShots)));
    resident.awaited.begin(server.now() + firstShotBegins, clock);
    auto started = addOf<ShotTimerStartedEvent>(resident);
    started->inputStartTime = *resident.awaited.inputStart;
    started->inputEndTime = *resident.awaited.inputEnd;
    match.residentShootsAt = server.now() + seconds(server.random.between(thinksAtLeast, thinksAtMost));
}

void H2HReferee::goOnForResident(H2HSide& resident, const H2HSide& player) {
    const Instant now = server.now();
    if (!match.residentShootsAt) {
        if (match.shotsAwaitedAt && now > std::max(*match.shotsAwaitedAt, player.thereSince) + shotListTakes)
            end(&player == &match.sides[0] ? 0 : 1, Status::FORFEITED);
        return;
    }
    if (now < std::max(*match.residentShootsAt, player.thereSince + residentCollectsHimself) || isDone(resident)) return;
    const auto shots = server.shared().get<H2HResidentShots>(id).shots;
    if (std::size_t(resident.strokes()) >= shots.size()) {  // he was worked out no further, and gives up
        resident.awaited.shotIndex = info.maxAllowedShots;
        resident.stillAt = std::max(resident.stillAt, now);
        match.holeEndsAt = isDecided() ? std::optional(std::max(now, player.stillAt)) : std::nullopt;
        return;
    }
    const auto shot = std::make_shared<StrokePlayUserShotTakenAction>(*shots[std::size_t(resident.strokes())]);
    shot->matchId = id, shot->userId = resident.userId;
    shot->stageIndex = match.holeIndex, shot->shotIndex = resident.strokes();
    shot->createdTime = now;
    resident.awaited.begin(now, clock);
    const int before = resident.strokes();
    shoot(resident, shot);
    if (resident.strokes() == before) missShot(resident);  // a damaged record
    if (match.endedAt || match.holeEndsAt || isDone(resident)) return;
    const Duration thinks = seconds(server.random.between(thinksAtLeast, thinksAtMost));
    match.residentShootsAt = resident.stillAt + thinks;
    resident.awaited.begin(resident.stillAt, clock);
    auto started = addOf<ShotTimerStartedEvent>(resident);
    started->inputStartTime = *resident.awaited.inputStart;
    started->inputEndTime = *resident.awaited.inputEnd;
}

// --- time

void H2HReferee::goOn() {
    if (match.endedAt) return;
    for (H2HSide& side : match.sides) noticeWhoIsThere(side);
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

void H2HReferee::noticeWhoIsThere(H2HSide& side) {
    if (side.isResident) return side.awaySince.reset();
    ServerPlayer* player = server.findPlayer(side.userId);
    const bool isThere = player && player->isConnected() && isListening(*player, id);
    if (isThere == !side.awaySince) return;
    auto status = add<UserConnectionStatusEvent>();
    status->userId = side.userId;
    status->connected = isThere;
    if (isThere)
        side.awaySince.reset(), side.thereSince = server.now();
    else
        side.awaySince = server.now(), status->reconnectExpireTime = server.now() + longestAbsence;
}

void H2HReferee::endAbsence() {
    auto isGone = [this](const H2HSide& side) {
        return side.awaySince && server.now() >= *side.awaySince + longestAbsence;
    };
    const auto& [first, second] = match.sides;
    if (first.isResident || second.isResident) return;  // he waits
    if (isGone(first) && isGone(second)) return end(std::nullopt, Status::ACTIVE);
    if (isGone(first) && !second.awaySince) return end(1, Status::DISCONNECTED);
    if (isGone(second) && !first.awaySince) return end(0, Status::DISCONNECTED);
}

void H2HReferee::goOnFor(H2HSide& player) {
    if (player.awaySince || isDone(player)) return;
    const bool isOver = !player.mayAskAgain && player.awaited.isOver(server.now(), player.thereSince);
    const bool hangs = !match.other(player).isResident && (!player.awaited.inputEnd || player.mayAskAgain) &&
                       server.now() > std::max(player.askedAt, player.thereSince) + readinessTakes;
    if (isOver || hangs) missShot(player);
}

// --- the end

void H2HReferee::endHole() {
    const auto winner = leader();
    const bool isLast = winner || match.holeIndex == tieBreakers;
    if (isLast) return end(winner, Status::ELIMINATED);
    completeHole(winner, Status::ACTIVE);
    beginHole(match.holeIndex + 1);
}

Occasion H2HReferee::occasion() const {
    const MatchHoleInfo& hole = info.matchCourseInfo.holes[std::size_t(match.holeIndex)];
    Occasion on{.mode = PlayedIn::Match, .id = id, .hole = hole.hole - 1, .holeIndex = match.holeIndex};
    const auto* course = gameDataOf(server).courseConfig.get(hole.course);
    if (!course) return on;
    on.course = (*course)->asset;
    if (const auto* known = (*course)->getHoleInfo(hole.hole)) on.par = known->par;
    return on;
}

void H2HReferee::completeHole(std::optional<std::size_t> winner, Status loser) {
    auto complete = add<HoleCompleteEvent>();
    if (!isTieBreaker()) match.scores = {scoreOf(match.sides[0]), scoreOf(match.sides[1])};
    for (std::size_t i : {winner.value_or(0), 1 - winner.value_or(0)}) {
        const H2HSide& side = match.sides[i];
        MatchHoleLeaderboardEntry entry;
        entry.userId = side.userId;
        entry.score = scoreOf(side);
        entry.matchStatus = winner && *winner != i ? loser : Status::ACTIVE;
        entry.holeCompleted = side.isHoled;
        entry.distanceToHole = side.feet;
        complete->results.push_back(std::move(entry));
        complete->scores[side.userId] = {.strokes = side.strokes(), .holeCompleted = true, .gir = side.gir};
        if (side.isResident || side.strokes() == 0) continue;
        server.tell(server.callOf(server.player(side.userId)),
                    HolePlayed{.on = occasion(),
                               .strokes = side.strokes(),
                               .isHoled = side.isHoled,
                               .isGreenInRegulation = side.gir == GreenInRegulationType::SUCCEEDED,
                               .shots = side.shots});
    }
}

void H2HReferee::forfeit(const std::string& userId) {
    if (H2HSide* side = match.sideOf(userId); side && !match.endedAt)
        end(side == &match.sides[0] ? 1 : 0, Status::FORFEITED);
    tellNews();
}

void H2HReferee::end(std::optional<std::size_t> winner, Status loser) {
    completeHole(winner, loser);
    match.endedAt = server.now();
    auto complete = add<StrokePlayMatchCompleteEvent>();
    for (std::size_t i : {winner.value_or(0), 1 - winner.value_or(0)}) {
        H2HSide& side = match.sides[i];
        const auto status = winner && *winner != i ? loser : Status::ACTIVE;
        complete->results.push_back({side.userId, match.scores[i], status});
        if (!side.isResident)
            reward(side, winner ? std::optional(*winner == i) : std::nullopt,
                   loser == Status::ELIMINATED);
    }
}

// Trophies count at once; coins, pins and bag are his when he claims them.
void H2HReferee::reward(H2HSide& side, std::optional<bool> hasWon, bool isPlayedToTheEnd) {
    ServerPlayer& player = server.player(side.userId);
    ServerCall& call = server.callOf(player);
    const H2HConfigItem& config = tour();
    User& user = player.change<User>();
    TourEntry& entry = user.h2hUserData->getTourEntry(match.tour);
    auto grant = std::make_shared<H2HMatchRewardGrant>();
    grant->reason = GrantReason::h2hMatch;
    h2HRewardsDefn& won = grant->h2HRewardsDefn;
    won.matchId = id;
    won.placementType = !hasWon   ? h2HRewardsDefn::PlacementType::TIED
                        : *hasWon ? h2HRewardsDefn::PlacementType::WON
                                  : h2HRewardsDefn::PlacementType::LOST;
    won.place = hasWon.value_or(true) ? 1 : 2;
    won.purse = config.getPurse(false);
    won.possibleTrophiesEarned = !hasWon ? 0 : *hasWon ? config.trophiesEarned : -config.trophiesLost;
    const int trophies = std::clamp(won.possibleTrophiesEarned, -entry.trophies,
                                    std::max(config.maxTrophies - entry.trophies, 0));
    entry.trophies += trophies;
    entry.maxTrophies = std::max(entry.maxTrophies, entry.trophies);
    if (hasWon) ++(*hasWon ? entry.wins : entry.losses);

    MatchPlayed played{.on = occasion(),
                       .tour = match.tour,
                       .end = !hasWon   ? MatchPlayed::End::Tied
                              : *hasWon ? MatchPlayed::End::Won
                                        : MatchPlayed::End::Lost,
                       .isPlayedToTheEnd = isPlayedToTheEnd,
                       .opponentId = match.other(side).userId,
                       .coins = !hasWon ? 0 : *hasWon ? won.purse : -config.coinCost,
                       .trophies = trophies,
                       .isTiebreakerPlayed = isTieBreaker()};
    server.tell(call, played);

    Reward reward;
    reward.things.virtualCoins = !hasWon ? won.purse / 2 : *hasWon ? won.purse : 0;
    if (hasWon.value_or(false)) addPrizes(call, match.tour, match.isFirstMatch, won, reward);
    if (side.usesMasteryPin) reward.boosts = masteryPinBoosts(call);
    for (auto& boost : boostsOf(propPinResults(call, id, played.on.stage, match.holeIndex)))
        reward.boosts.push_back(boost);
    if (match.isFirstMatch) {
        user.ftueStages.insert(FtueServiceApi::H2H_STAGE_COMPLETE);
        call.sideband().updatedFtueStages = user.ftueStages;
    }
    call.sideband().updatedTourEntries = std::vector{entry};
    addGrant(call, grant, reward);
    if (!isListening(player, id)) return;
    // His game forgets the match at once; here it stays until he has read how it ended. Whoever was killed before that
    // sees it at his next start.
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

void H2HReferee::remove(GameServer& server, const std::string& matchId) {
    ServerState& shared = server.shared();
    shared.remove<H2HMatch>(matchId);
    shared.remove<MatchInfo>(matchId);
    shared.remove<H2HMatchLog>(matchId);
    shared.remove<H2HResidentShots>(matchId);
}

}
