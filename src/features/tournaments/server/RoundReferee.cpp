#include "features/tournaments/server/RoundReferee.h"

#include "core/text/Guid.h"
#include "engine/math/ContentHash.h"
#include "features/equipment/server/GearPage.h"
#include "features/progression/server/ShotDeed.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int mostShots = 10;  // on one hole

struct TournamentRoundCount {
    int begun = 0;
    static void describe(Fields<TournamentRoundCount>& f) { f("begun", &TournamentRoundCount::begun); }
};

}

std::vector<MatchScorecard::HoleScore> TournamentRound::card() const {
    auto card = holes;
    if (!end) card.push_back({.strokes = isPractice ? 0 : shotIndex, .tiebreaker = tiebreaker, .gir = gir});
    return card;
}

void TournamentRound::describe(Fields<TournamentRound>& f) {
    using R = TournamentRound;
    f("mode", &R::mode), f("event", &R::eventId), f("division", &R::division), f("stage", &R::stage);
    f("token", &R::token), f("usesMasteryPin", &R::usesMasteryPin), f("holes", &R::holes), f("end", &R::end);
    f("lastHoleAt", &R::lastHoleAt), f("attempt", &R::attempt), f("shot", &R::shotIndex);
    f("isPractice", &R::isPractice), f("tiebreaker", &R::tiebreaker), f("gir", &R::gir), f("lastShot", &R::lastShot);
    f("shots", &R::shots), f("gear", &R::gear);
}

std::string RoundReferee::begin(ServerCall& call, std::string_view idBegins, TournamentRound round) {
    const std::string id =
        std::string(idBegins) + std::to_string(++call.server.shared().change<TournamentRoundCount>().begun);
    round.token = newGuid();
    openMatchTicket(call, {.token = round.token, .matchId = id, .createTime = call.server.now(), .matchParams = {}});
    call.player.change<TournamentRound>(id) = std::move(round);
    return id;
}

RoundReferee::RoundReferee(ServerCall& call, const std::string& matchId, Config config)
    : round(call.player.change<TournamentRound>(matchId)), call(call), id(matchId), config(std::move(config)) {}

const TournamentConfigItem::DivisionStageConfig& RoundReferee::stage() const {
    for (auto& division : config->divisions)
        if (division.divisionType == round.division) return division.stages.at(std::size_t(round.stage));
    throw std::runtime_error("the division of " + id + " is gone");
}

// --- what it is like

// Tees, cups and winds are the same for all who play in a division, in each of their rounds.
static MatchHoleInfo holeOf(const TournamentRound& round, const TournamentConfigItem& config,
                            const TournamentConfigItem::DivisionStageConfig& stage, std::size_t index) {
    const auto& planned = stage.holeInfo[index];
    Random chance(ContentHash()
                      .add(round.eventId)
                      .add(std::uint32_t(round.division))
                      .add(std::uint32_t(round.stage))
                      .add(std::uint32_t(index))
                      .value());
    MatchHoleInfo hole{.course = planned.course, .hole = planned.hole, .wind = {}};
    const int pin = chance.between(0, int(PinType::random));
    hole.pin = planned.pinType == PinType::random ? pin : int(planned.pinType);
    for (auto& division : config.divisions)
        if (division.divisionType == round.division) hole.tee = int(division.teeType);
    for (int shot = 0; shot < mostShots; ++shot)  // each stroke has its own
        hole.wind.push_back({float(chance.between(stage.windMin, stage.windMax + 1)), chance.between(0, 360)});
    return hole;
}

MatchInfo RoundReferee::info() const {
    MatchInfo info;
    info.id = id;
    info.players.push_back(matchPlayerOf(call.player, round.usesMasteryPin));
    for (std::size_t i = 0; i < stage().holeInfo.size(); ++i)
        info.matchCourseInfo.holes.push_back(holeOf(round, *config, stage(), i));
    if (!info.matchCourseInfo.holes.empty()) info.matchCourseInfo.course = info.matchCourseInfo.holes.front().course;
    info.scorecard = std::make_shared<MatchScorecard>();
    info.scorecard->playerScorecards[call.player.id].holeScores = round.card();
    info.maxAllowedShots = mostShots;
    return info;
}

Occasion RoundReferee::occasion() const {
    const auto& hole = stage().holeInfo.at(std::min(round.holes.size(), stage().holeInfo.size() - 1));
    Occasion on{.mode = round.mode,
                .id = id,
                .stage = round.stage,
                .hole = hole.hole - 1,
                .par = hole.par,
                .holeIndex = round.holeIndex()};
    if (const auto* course = gameDataOf(call.server).courseConfig.get(hole.course)) on.course = (*course)->asset;
    return on;
}

// --- what is told

template <class E>
std::shared_ptr<E> RoundReferee::add(SentMatchEvents& events) const {
    auto event = std::make_shared<E>();
    event->timestamp = call.server.now();
    if constexpr (std::is_base_of_v<HoleEvent, E>)
        event->holeIndex = round.holeIndex(), event->holeAttempt = round.attempt;
    events.push_back(event);
    return event;
}
template <class E>
std::shared_ptr<E> RoundReferee::addShot(SentMatchEvents& events) const {
    auto event = add<E>(events);
    event->userId = call.player.id, event->shotIndex = round.shotIndex;
    return event;
}

void RoundReferee::addPresentHole(SentMatchEvents& events) const {
    auto hole = add<HoleStartedEvent>(events);
    hole->practice = round.isPractice;
    hole->playerStates[call.player.id] = {
        .lastShotInfo = round.lastShot, .tiebreakerScore = round.tiebreaker, .gir = round.gir};
    addShot<ShotInputStartedEvent>(events)->timerStartTime = call.server.now();
}

static void addEnd(StrokePlayMatchCompleteEvent& complete, const std::string& userId, const TournamentRound& round) {
    MatchScorecard::PlayerScorecard card;
    card.holeScores = round.holes;
    complete.finalStatus = *round.end;
    complete.results.push_back({userId, card.getTotalStrokes(), {}});
}

void RoundReferee::tell(const SentMatchEvents& events) const { tellMatch(call.server, id, {call.player.id}, events); }

void RoundReferee::follow(SentMatchEvents& present) {
    // The pin of a practice is taken at its end, and another round may have taken the last one meanwhile.
    if (round.isPractice && !round.end && practicePins() <= 0) ++round.attempt, beginHole();
    auto started = add<StrokePlayMatchStartedEvent>(present);
    started->scorecard = std::make_shared<MatchScorecard>();
    started->scorecard->playerScorecards[call.player.id].holeScores = round.card();
    if (round.end)
        addEnd(*add<StrokePlayMatchCompleteEvent>(present), call.player.id, round);
    else
        addPresentHole(present);
}

// --- what he does

// A shot comes again after a cut, or when his game was killed. It is known by its hole, attempt and number.
bool RoundReferee::isMeant(const UserMatchStageAction& action) const {
    return !round.end && action.stageIndex == round.holeIndex() && action.holeAttempt == round.attempt;
}

void RoundReferee::act(const std::shared_ptr<UserMatchAction>& action) {
    if (auto shot = std::dynamic_pointer_cast<StrokePlayUserShotTakenAction>(action)) {
        if (isMeant(*shot) && shot->shotIndex == round.shotIndex) shoot(shot);
    } else if (auto* ready = dynamic_cast<UserShotReadyAction*>(action.get())) {
        if (!isMeant(*ready) || ready->shotIndex != round.shotIndex) return;
        SentMatchEvents events;  // no clock runs: he may take days
        auto started = addShot<ShotTimerStartedEvent>(events);
        started->inputStartTime = call.server.now();
        started->inputEndTime = config->stages.at(std::size_t(round.stage)).endTime;
        tell(events);
    } else if (auto* pin = dynamic_cast<PracticePinAction*>(action.get())) {
        if (isMeant(*pin)) practise(*pin);
    }
}

// Who plays with a ball that is lent to him keeps his own, and his pins.
GearUsedUp RoundReferee::useGear() {
    const ClubBagItem* lent = gameDataOf(call.server).clubBags.get(config->clubBagId);
    if (lent && !lent->ballId.empty()) return {.ballId = lent->ballId, .pinIds = {}};
    return useUpGear(call, occasion());
}

void RoundReferee::shoot(const std::shared_ptr<StrokePlayUserShotTakenAction>& shot) {
    ReplayShotData record;
    record.shotIndex = shot->shotIndex;
    record.shotSetupData = shot->shotSetupData;
    record.shotReplayData = shot->shotReplayData;
    record.startingPinIds = shot->activePinIds;
    if (!record.isWhole()) return;
    SentMatchEvents events;
    shot->processedTime = call.server.now();
    if (!round.isPractice) {
        if (!round.gear) round.gear = useGear();
        ShotPlayed played = shotPlayed(occasion(), record);
        played.isForTheRecord = shot->statShotType != StatShotType::None;
        round.shots.push_back(played);
        call.server.tell(call, played);
        counted = shot;
    }
    if (shot->gir != GreenInRegulationType::NONE && round.gir == GreenInRegulationType::NONE)
        round.gir = shot->gir, round.tiebreaker = shot->tiebreakerScore;
    round.lastShot = ShotInfo{shot->shotIndex, shot->distToHole, shot->ballInHole, shot->ballSetupData};
    addShot<ShotInputCompleteEvent>(events)->receivedShot = true;
    ++round.shotIndex;
    if (!shot->ballInHole && round.shotIndex < mostShots)
        addShot<ShotInputStartedEvent>(events)->timerStartTime = call.server.now();
    else if (round.isPractice)
        endPractice(events);
    else
        completeHole(events, shot->ballInHole);
    tell(events);
}

void RoundReferee::beginHole() {
    round.shotIndex = 0, round.isPractice = false;
    round.tiebreaker = 0, round.gir = {};
    round.lastShot.reset(), round.shots.clear(), round.gear.reset();
}

void RoundReferee::completeHole(SentMatchEvents& events, bool isHoled) {
    const MatchScorecard::HoleScore score{
        .strokes = round.shotIndex, .tiebreaker = round.tiebreaker, .holeCompleted = true, .gir = round.gir};
    auto complete = add<HoleCompleteEvent>(events);
    MatchHoleLeaderboardEntry result;
    result.userId = call.player.id, result.score = score.strokes;
    result.holeCompleted = isHoled, result.distanceToHole = round.lastShot->distanceToHole;
    complete->results.push_back(std::move(result));
    complete->scores[call.player.id] = score;
    call.server.tell(call, HolePlayed{.on = occasion(),
                                      .strokes = score.strokes,
                                      .isHoled = isHoled,
                                      .isGreenInRegulation = score.gir == GreenInRegulationType::SUCCEEDED,
                                      .shots = round.shots});
    const Occasion on = occasion();
    round.holes.push_back(score);
    round.lastHoleAt = call.server.now();
    round.attempt = 0;
    beginHole();
    if (round.holeIndex() < stage().numHoles()) return addPresentHole(events);
    round.end = FinalMatchStatus::COMPLETE;
    addEnd(*add<StrokePlayMatchCompleteEvent>(events), call.player.id, round);
    RoundPlayed played{.on = on, .division = round.division, .holes = round.holeIndex()};
    for (auto& hole : round.holes) played.strokes += hole.strokes;
    played.par = stage().getParOfHoles(round.holeIndex());
    call.server.tell(call, played);
}

void RoundReferee::end(FinalMatchStatus status) {
    if (round.end) return;
    round.end = status;
    SentMatchEvents events;
    addEnd(*add<StrokePlayMatchCompleteEvent>(events), call.player.id, round);
    tell(events);
}

// --- practice

int RoundReferee::practicePins() const {
    const int* pins = call.player.get<User>().inventory->specialPins.get(SpecialPin::PRACTICE_PIN);
    return pins ? *pins : 0;
}

// No event says that an attempt has become practice, or is real again: the client has asked for it, and knows.
void RoundReferee::practise(const PracticePinAction& action) {
    if (action.active) {
        if (round.shotIndex == 0 && config->practicePinsEnabled && practicePins() > 0) round.isPractice = true;
    } else if (round.isPractice && round.shotIndex == 0) {
        round.isPractice = false;
    } else if (round.isPractice) {
        SentMatchEvents events;
        endPractice(events);
        tell(events);
    }
}

void RoundReferee::endPractice(SentMatchEvents& events) {
    add<HoleCompleteEvent>(events);
    auto& pins = call.player.change<User>().inventory->specialPins;
    if (practicePins() > 0) --pins[SpecialPin::PRACTICE_PIN];
    call.sideband().specialPins = pins;
    ++round.attempt;
    beginHole();
    addPresentHole(events);
}

void keepGear(TournamentUserData::ActiveMatchData& match, const TournamentRound& round) {
    match.consumedBallHoleIndex = match.consumedPinsHoleIndex = round.holeIndex();
    match.consumedBallAttempt = round.attempt;
    match.consumedBallId = round.gear->ballId;
    match.consumedPinIds = round.gear->pinIds;
}

void forgetEndedRounds(ServerPlayer& player) {
    for (auto& id : player.names<TournamentRound>())
        if (player.get<TournamentRound>(id).end) player.remove<TournamentRound>(id);
}

}
