#include "features/equipment/server/GearPage.h"
#include "features/matches/server/MatchReferee.h"
#include "features/progression/server/ShotDeed.h"

// What players do on a hole, and how the referee of their match judges it.
namespace Game {

static constexpr Duration aMoment = 1s;             // between a ball that lies still and what follows from it
static constexpr std::size_t longestState = 2'000;  // bytes: a ball, a club or some pins

// How far a shot may begin from its place, in feet as seen from above. A client puts its ball on the ground anew before
// each shot, and two players share a tee.
static constexpr float besidePlace = 1, besideTee = 3;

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
    for (MatchPlayer* player : players) player->moveAlong(lost, server.now());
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
    if (player.stillAt > now + seconds(ReplayShotData::longestFlight) + aMoment) return false;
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
        judgeStroke(player, landing, next, *stroke);
        next = stroke->ballSetupData;
    }
    return {verdict, next};
}

// The client's own place of the next ball is taken where it is right, since it lies exactly on the ground there.
void MatchReferee::judgeStroke(const MatchPlayer& player, const ShotLanding& landing, const BallPlace& next,
                               StrokePlayUserShotTakenAction& stroke) const {
    using enum GreenInRegulationType;
    const BallPlace& said = stroke.ballSetupData;
    const bool isSaidWell = said.teeShot == next.teeShot && isAt(next, said.pos);
    if (!isSaidWell) stroke.ballSetupData = next;
    const bool hasReached = landing.reachesGreen.value_or(stroke.gir != NONE);
    const bool isRegulation = player.strokes() + 1 <= occasion().par - 2;
    if (hasReached)
        stroke.gir = isRegulation ? SUCCEEDED : FAILED;
    else
        stroke.gir = NONE;
    stroke.tiebreakerScore = stroke.gir == SUCCEEDED ? tiebreakerOf(player, landing) : 0;
}

void MatchReferee::shoot(MatchPlayer& player, const std::shared_ptr<UserShotTakenAction>& shot) {
    const auto [verdict, next] = judge(player, *shot);
    if (verdict == AwaitedShot::Verdict::Unexpected) return returnBall(player, *shot);
    if (verdict == AwaitedShot::Verdict::TooLate) return missShot(player);
    shot->processedTime = server.now();
    if (!player.isResident) server.player(player.userId).keepPlaceFor(playsOn);
    noteBall(player, *shot, next);
    if (!player.isResident && !player.isPractice) countShot(player, *shot);
    show(shot);
    addOf<ShotInputCompleteEvent>(player)->receivedShot = true;
    player.awaited.next();
    afterShot(player);
}

void MatchReferee::noteBall(MatchPlayer& player, const UserShotTakenAction& shot, const BallPlace& next) const {
    player.isHoled = shot.ballInHole;
    player.feet = shot.ballInHole ? 0 : std::max(shot.distToHole, 0.0f);
    player.isOutOfPlay = shot.shotReplayData->results.isNonPlayable();
    player.lastShot = ShotInfo{shot.shotIndex, *player.feet, player.isHoled, next};
    const auto* stroke = dynamic_cast<const StrokePlayUserShotTakenAction*>(&shot);
    if (stroke && player.gir == GreenInRegulationType::NONE) {  // what the putts say does not matter
        player.gir = stroke->gir;
        player.tiebreaker = stroke->tiebreakerScore;
    }
    const Duration flight = seconds(std::clamp(shot.ballShotTime, 0.0f, ReplayShotData::longestFlight));
    const Instant hit = std::max(shot.createdTime.value_or(server.now()), player.landedAt);
    player.stillAt = server.now() + flight + aMoment;
    player.landedAt = std::min(hit, server.now()) + flight;
    player.clocksMissed = 0;
    player.heldUp = {};
}

// Uses up the player's gear with the first shot, and tells the deed.
void MatchReferee::countShot(MatchPlayer& player, const UserShotTakenAction& shot) {
    ServerCall& call = server.callOf(server.player(player.userId));
    if (!player.gear) player.gear = useGear(call);
    ShotPlayed played = shotPlayed(occasion(), recordOf(shot));
    played.isForTheRecord =
        shot.statShotType != StatShotType::None && (played.kind != ShotPlayed::Kind::Putt || player.isHoled);
    player.shots.push_back(played);
    server.tell(call, played);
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

}
