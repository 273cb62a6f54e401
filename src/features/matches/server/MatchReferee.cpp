#include "features/matches/server/MatchReferee.h"

#include "core/text/Guid.h"
#include "features/equipment/server/GearPage.h"
#include "features/progression/server/ShotDeed.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr Duration aMoment = 1s;             // between a ball that lies still and what follows from it
constexpr std::size_t longestState = 2'000;  // bytes: a ball, a club or some pins
constexpr float longestFlight = 60;          // seconds; a client that says more is wrong

// How far a shot may begin from its place, in feet as seen from above. A client puts its ball on the ground anew before
// each shot, and two players share a tee.
constexpr float besidePlace = 1, besideTee = 3;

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
    player.awaySince = server.now();  // until the player listens
    player.landedAt = server.now();   // no shot is older than the match, whatever its client says
    ServerPlayer* person = server.findPlayer(player.userId);
    player.isResident = !person;
    if (!person) return;
    player.token = newGuid();
    openMatchTicket(server.callOf(*person),
                    {.token = player.token, .matchId = matchId, .createTime = server.now(), .matchParams = {}});
}

void MatchReferee::beginMatch() {
    add<StrokePlayMatchStartedEvent>();
    beginHole(0);
    tellNews();
}

void MatchReferee::forgetMatch(GameServer& server, const std::string& matchId) {
    server.shared().remove<MatchInfo>(matchId);
    server.shared().remove<ToldMatchEvents>(matchId);
    leaveGround(server, matchId);
}

void MatchReferee::hasRead(const std::string& userId) {
    closeMatchTicket(server.callOf(server.player(userId)), find(userId)->token);
}

// --- what it is like

MatchInfo MatchReferee::info() const { return server.shared().get<MatchInfo>(id); }
MatchHoleInfo MatchReferee::hole(int index) const {
    return server.shared().get<MatchInfo>(id).matchCourseInfo.holes.at(std::size_t(index));
}
int MatchReferee::mostShots() const { return server.shared().get<MatchInfo>(id).maxAllowedShots; }
int MatchReferee::scoreOf(const MatchPlayer& player) const { return player.strokes(); }
int MatchReferee::totalOf(const MatchPlayer& player) const {
    return MatchScorecard::PlayerScorecard{.holeScores = player.holes}.getTotalStrokes();
}

std::vector<MatchWindInfo> windsBetween(Random& random, int least, int most, int count) {
    std::vector<MatchWindInfo> winds;
    for (int i = 0; i < count; ++i) winds.push_back({float(random.between(least, most + 1)), random.between(0, 360)});
    return winds;
}

Occasion MatchReferee::occasion() const {
    const MatchHoleInfo played = hole(holeIndex());
    Occasion on = match;
    on.hole = played.hole - 1, on.holeIndex = holeIndex();
    const auto* course = gameDataOf(server).courseConfig.get(played.course);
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
    keep(std::exchange(news, {}));
}

void MatchReferee::keep(const SentMatchEvents& told) {
    auto isOfTheMoment = [](auto& event) {
        return dynamic_cast<UserMatchActionEvent*>(event.get()) ||
               dynamic_cast<UserConnectionStatusEvent*>(event.get());
    };
    if (std::ranges::all_of(told, isOfTheMoment)) return;
    std::ranges::remove_copy_if(told, std::back_inserter(server.shared().change<ToldMatchEvents>(id).events),
                                isOfTheMoment);
}

void MatchReferee::follow(const std::string& userId, SentMatchEvents& missed) {
    MatchPlayer& asking = *find(userId);
    asking.mayAskAgain = true;
    for (auto& event : server.shared().get<ToldMatchEvents>(id).events) {
        if (auto* started = dynamic_cast<const StrokePlayMatchStartedEvent*>(event.get())) {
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
            if (!mayBeginAgain) missed.push_back(event);
        }
    }
}

HoleStartedEvent::PlayerState MatchReferee::stateOf(const MatchPlayer& player) const {
    return {.lastShotInfo = player.lastShot, .tiebreakerScore = player.tiebreaker, .gir = player.gir};
}

// --- a hole

void MatchReferee::beginHole(int index, int attempt) {
    for (MatchPlayer* player : players)
        player->beginHole(index, attempt), player->stillAt = std::max(player->stillAt, server.now());
    tellHole();
    for (MatchPlayer* player : players) askForShot(*player);
}

void MatchReferee::tellHole() {
    auto started = add<HoleStartedEvent>();
    started->practice = players.front()->isPractice;
    for (const MatchPlayer* player : players) started->playerStates[player->userId] = stateOf(*player);
}

void MatchReferee::completeHole(const Order& order) {
    auto complete = add<HoleCompleteEvent>();
    for (auto& [player, status] : order) {
        MatchHoleLeaderboardEntry entry;
        entry.userId = player->userId;
        entry.score = scoreOf(*player);
        entry.matchStatus = status;
        entry.holeCompleted = player->isHoled;
        entry.distanceToHole = player->feet;
        complete->results.push_back(std::move(entry));
        auto score = player->presentScore();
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
    for (auto& [player, status] : order) complete->results.push_back({player->userId, totalOf(*player), status});
    return complete;
}

// --- shots

void MatchReferee::act(const std::string& userId, const std::shared_ptr<UserMatchAction>& action) {
    MatchPlayer* player = find(userId);
    if (!player || isOver()) return;
    if (auto* ready = dynamic_cast<const UserShotReadyAction*>(action.get())) {
        if (!player->awaited.isMeant(*ready) || isDone(*player) || player->isReady()) return;
        player->mayAskAgain = false;
        giveClock(*player);
    } else if (auto shot = std::dynamic_pointer_cast<UserShotTakenAction>(action)) {
        shoot(*player, shot);
    } else {
        hear(*player, action);
    }
    tellNews();
}

void MatchReferee::hear(MatchPlayer&, const std::shared_ptr<UserMatchAction>& action) {
    if (!dynamic_cast<const UserStateUpdatedAction*>(action.get())) return;
    if (writeJson(action).size() > longestState) return;  // the others would have to read it
    action->processedTime = server.now();
    add<UserMatchActionEvent>()->action = action;
}

void MatchReferee::askForShot(MatchPlayer& player) {
    player.askedAt = server.now();
    player.mayAskAgain = false;
    addOf<ShotInputStartedEvent>(player)->timerStartTime = server.now();
}

void MatchReferee::startClock(MatchPlayer& player, Instant start, Duration length) {
    player.awaited.begin(start, length);
    tellClock(player, start, start + length);
}
void MatchReferee::tellClock(const MatchPlayer& player, Instant start, Instant end) {
    auto started = addOf<ShotTimerStartedEvent>(player);
    started->inputStartTime = start, started->inputEndTime = end;
}

void MatchReferee::moveAlong(Duration lost) {
    for (MatchPlayer* player : players) player->moveAlong(lost);
    if (isOver()) return;
    for (MatchPlayer* player : players) {
        const AwaitedShot& shot = player->awaited;
        if (player->isReady()) tellClock(*player, *shot.inputStart, *shot.inputEnd);
    }
    tellNews();
}

bool MatchReferee::hasMissedClock(const MatchPlayer& player) const {
    return !player.awaySince && !player.mayAskAgain && player.awaited.isOver(server.now(), player.thereSince);
}

static ReplayShotData recordOf(const UserShotTakenAction& shot) {
    ReplayShotData record;
    record.shotIndex = shot.shotIndex;
    record.shotSetupData = shot.shotSetupData;
    record.shotReplayData = shot.shotReplayData;
    record.startingPinIds = shot.activePinIds;
    return record;
}

AwaitedShot::Verdict MatchReferee::timing(const MatchPlayer& player, const UserShotTakenAction& shot) const {
    return player.awaited.judge(shot);
}

int MatchReferee::tiebreakerOf(const MatchPlayer&, const ShotLanding&) const { return 0; }

static bool isAt(const StrokePlayUserShotTakenAction::BallSetupData& place, const Vec3& ball) {
    const Vec3 way = ball - place.pos;
    return glm::length(Vec2(way.x, way.z)) <= (place.teeShot ? besideTee : besidePlace);
}

// Whether the player's last ball still rolls, so that this shot cannot have been played yet. It has to roll by the
// server's clock and by the player's own, since shots that waited for a connection arrive close together. `computing`
// is allowed for, because the player's game shows a flight while it is still being computed. No ball rolls for longer
// than the longest flight: if it seems so, a clock was set back.
bool MatchReferee::isStillRolling(const MatchPlayer& player, const UserShotTakenAction& shot) const {
    const Instant now = server.now() + AwaitedShot::computing;
    if (player.stillAt > now + seconds(longestFlight) + aMoment) return false;
    const Instant hit = std::min(shot.createdTime.value_or(server.now()), server.now()) + AwaitedShot::computing;
    return now < player.stillAt - aMoment && hit < player.landedAt;
}

MatchReferee::BallPlace MatchReferee::placeOf(const MatchPlayer& player, const HoleInPlay& played) const {
    const bool isOnTee = !player.lastShot || player.lastShot->ballSetupData.teeShot;
    return isOnTee ? BallPlace{played.tee, true} : player.lastShot->ballSetupData;
}

MatchReferee::Judgement MatchReferee::judge(const MatchPlayer& player, UserShotTakenAction& shot) const {
    using enum AwaitedShot::Verdict;
    if (!recordOf(shot).isWhole()) return {Unexpected};  // the player's clock goes on
    const auto verdict = timing(player, shot);
    if (verdict == Unexpected) return {verdict};
    const HoleInPlay place = holeInPlay();
    const ShotLanding landing(*shot.shotReplayData, place);
    const BallPlace before = placeOf(player, place);
    // A resident's shots are worked out one by one, each from where it has to begin, so they are not checked.
    if (!player.isResident && (!isAt(before, landing.from) || isStillRolling(player, shot))) return {Unexpected};
    landing.correct(shot);
    BallPlace next = landing.isLost ? before : BallPlace{landing.rest, false};
    if (auto* stroke = dynamic_cast<StrokePlayUserShotTakenAction*>(&shot)) {
        BallPlace& said = stroke->ballSetupData;
        const bool isSaidWell = said.teeShot == next.teeShot && isAt(next, said.pos);
        if (player.isResident || isSaidWell)
            next = said;
        else
            said = next;
        using enum GreenInRegulationType;
        const bool isRegulation = player.strokes() + 1 <= occasion().par - 2;
        const bool hasReached = landing.reachesGreen.value_or(stroke->gir != NONE);
        stroke->gir = !hasReached ? NONE : isRegulation ? SUCCEEDED : FAILED;
        stroke->tiebreakerScore = stroke->gir == SUCCEEDED ? tiebreakerOf(player, landing) : 0;
    }
    return {verdict, next};
}

void MatchReferee::shoot(MatchPlayer& player, const std::shared_ptr<UserShotTakenAction>& shot) {
    const auto [verdict, next] = judge(player, *shot);
    if (verdict == AwaitedShot::Verdict::Unexpected) return returnBall(player, *shot);
    if (verdict == AwaitedShot::Verdict::TooLate) return missShot(player);
    shot->processedTime = server.now();
    player.isHoled = shot->ballInHole;
    player.feet = shot->ballInHole ? 0 : std::max(shot->distToHole, 0.0f);
    player.isOutOfPlay = shot->shotReplayData->results.isNonPlayable();
    player.lastShot = ShotInfo{shot->shotIndex, *player.feet, player.isHoled, next};
    const auto* stroke = dynamic_cast<const StrokePlayUserShotTakenAction*>(shot.get());
    if (stroke && player.gir == GreenInRegulationType::NONE)  // what the putts say does not matter
        player.gir = stroke->gir, player.tiebreaker = stroke->tiebreakerScore;
    const Duration flight = seconds(std::clamp(shot->ballShotTime, 0.0f, longestFlight));
    const Instant hit = std::max(shot->createdTime.value_or(server.now()), player.landedAt);
    player.stillAt = server.now() + flight + aMoment;
    player.landedAt = std::min(hit, server.now()) + flight;
    player.clocksMissed = 0, player.heldUp = {};
    if (!player.isResident && !player.isPractice) {
        ServerCall& call = server.callOf(server.player(player.userId));
        if (!player.gear) player.gear = useGear(call);
        ShotPlayed played = shotPlayed(occasion(), recordOf(*shot));
        played.isForTheRecord =
            shot->statShotType != StatShotType::None && (played.kind != ShotPlayed::Kind::Putt || player.isHoled);
        player.shots.push_back(played);
        server.tell(call, played);
    }
    show(shot);
    addOf<ShotInputCompleteEvent>(player)->receivedShot = true;
    player.awaited.next();
    afterShot(player);
}

// Of a shot that has come twice, or too late for its hole, the player has heard already.
void MatchReferee::returnBall(const MatchPlayer& player, const UserShotTakenAction& shot) {
    if (player.isResident || !player.awaited.isOfHole(shot) || shot.shotIndex < player.strokes()) return;
    const auto returned = madeOf<BallReturnedEvent>(player);
    returned->ballSetupData = placeOf(player, holeInPlay());
    tellMatch(server, id, {player.userId}, {returned});
}

void MatchReferee::missShot(MatchPlayer& player) {
    addOf<ShotInputCompleteEvent>(player)->receivedShot = false;
    const bool wasAway = player.awaited.inputEnd && player.thereSince >= *player.awaited.inputEnd;
    player.clocksMissed += !wasAway;
    player.awaited.next();
    afterShot(player);
}

GearUsedUp MatchReferee::useGear(ServerCall& call) { return useUpGear(call, occasion()); }
void MatchReferee::show(const std::shared_ptr<UserShotTakenAction>& shot) {
    add<UserMatchActionEvent>()->action = shot;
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
        if (isThere == !player->awaySince) continue;
        auto status = addOf<UserConnectionStatusEvent>(*player);
        status->connected = isThere;
        if (isThere)
            player->comeBack(server.now(), !isDone(*player));
        else
            player->leave(server.now(), !isDone(*player)), status->reconnectExpireTime = player->isGoneAt();
    }
}

}
