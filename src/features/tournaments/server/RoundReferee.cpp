/*
 * Runs the round that one player plays against the course, with all lasting state in a
 * TournamentRound in the player's own state. enterRound stores that record first; later a
 * RoundReferee is built around it for a call and changes it in place. After each shot afterShot
 * asks for the next one, moves on to the next hole or ends the round. Holes are not stored but
 * worked out again from the event, division, stage and index. Practice replays the same hole under
 * a higher attempt number and stays off the card.
 */
#include "features/tournaments/server/RoundReferee.h"

#include "engine/math/ContentHash.h"
#include "features/equipment/server/GearPage.h"
#include "features/matches/HoleWind.h"
#include "features/tournaments/service/RoundRules.h"
#include "physics/ground/Cup.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr int shotsOfAHole = 10;        // at most
constexpr std::size_t roundsKept = 20;  // that a player's state keeps; those that have ended go then

// Kept in the server's shared state, not the player's, so that no two players get the same match
// id.
struct TournamentRoundCount {
    int begun = 0;
    static void describe(Fields<TournamentRoundCount>& f) { f("begun", &TournamentRoundCount::begun); }
};

}

void TournamentRound::describe(Fields<TournamentRound>& f) {
    using R = TournamentRound;
    f.inherit<MatchPlayer>();
    f("mode", &R::mode), f("event", &R::eventId), f("division", &R::division), f("stage", &R::stage);
    f("end", &R::end), f("lastHoleAt", &R::lastHoleAt);
    // Both values live in `awaited`. The names must stay as they are, or stored rounds would lose
    // the attempt and shot they had reached.
    f.property("attempt", &R::attempt, &R::setAttempt), f.property("shot", &R::shotIndex, &R::setShotIndex);
}

std::string RoundReferee::enterRound(ServerCall& call, std::string_view idBegins, TournamentRound round) {
    // The count is raised before it is used: after 41 rounds the next id ends in 42.
    const std::string id =
        std::string(idBegins) + std::to_string(++call.server.shared().change<TournamentRoundCount>().begun);
    round.userId = call.player.id;
    // Only ended rounds go, so a player with many rounds under way can hold more than this number.
    if (call.player.names<TournamentRound>().size() >= roundsKept) forgetEndedRounds(call.player);
    // Has to come before the next line, which moves the contents out of `round`.
    enter(call.server, id, round);
    call.player.change<TournamentRound>(id) = std::move(round);
    return id;
}

// `round` refers to the stored record itself, so whatever the referee changes is kept without a
// separate save. The record must exist already, and the referee must not touch it after hasRead
// has removed it.
RoundReferee::RoundReferee(ServerCall& call, const std::string& matchId, Config config)
    : MatchReferee(call.server,
                   {.mode = call.player.get<TournamentRound>(matchId).mode,
                    .id = matchId,
                    .stage = call.player.get<TournamentRound>(matchId).stage},
                   {&call.player.change<TournamentRound>(matchId)}),
      round(call.player.change<TournamentRound>(matchId)),
      call(call),
      config(std::move(config)) {
    round.userId = call.player.id;  // older states lack the player's name and the hole
    // holeIndex() is the number of holes on the card. Once all 9 holes of a stage are played it is
    // 9, one past the last index, so an ended round keeps what it had.
    if (!round.end) round.awaited.holeIndex = round.holeIndex();
}

const TournamentConfigItem::DivisionConfig& RoundReferee::division() const {
    for (auto& division : config->divisions)
        if (division.divisionType == round.division) return division;
    // Hole, stage and par all rest on the division, so there is nothing sensible to fall back on.
    // TournamentEntries::refereeOf checks for it before it builds a referee.
    throw std::runtime_error("the division of " + id + " is gone");
}

// --- what it is like

int RoundReferee::mostShots() const { return shotsOfAHole; }

MatchHoleInfo holeOfRound(const std::string& eventId, const TournamentConfigItem::DivisionConfig& division, int stage,
                          int index) {
    const auto& its = division.stages.at(std::size_t(stage));
    const auto& planned = its.holeInfo.at(std::size_t(index));
    // Neither the player nor the attempt goes into the seed, which is why a replay meets the same
    // hole. Changing these values or their order would change holes under players who are in the
    // middle of a round.
    Random chance(ContentHash()
                      .add(eventId)
                      .add(std::uint32_t(division.divisionType))
                      .add(std::uint32_t(stage))
                      .add(std::uint32_t(index))
                      .value());
    MatchHoleInfo hole{.course = planned.course, .hole = planned.hole, .wind = {}};
    // Drawn even when the plan fixes the pin. Otherwise the winds below would start from another
    // point in the sequence, and would change whenever a planned pin did.
    const int pin = chance.between(0, int(PinType::random));
    hole.pin = planned.pinType == PinType::random ? pin : int(planned.pinType);
    hole.tee = int(division.teeType);
    hole.wind = windsBetween(chance, its.windMin, its.windMax, shotsOfAHole);  // each stroke has its own
    return hole;
}

// TournamentEntries::beginRound keeps the ground under this name and ground() looks it up, so both
// must build the name here.
std::string groundNameOf(const std::string& tournamentId) { return "tournament " + tournamentId; }
Ground RoundReferee::ground() const {
    return groundOf(server, round.mode == PlayedIn::Tournament ? groundNameOf(round.eventId) : id);
}

MatchHoleInfo RoundReferee::hole(int index) const { return holeOfRound(round.eventId, division(), round.stage, index); }

MatchInfo RoundReferee::info() const {
    MatchInfo info;
    info.id = id;
    info.players.push_back(matchPlayerOf(call.player, round.usesMasteryPin));
    for (int i = 0; i < stage().numHoles(); ++i) info.matchCourseInfo.holes.push_back(hole(i));
    // The match names one course, that of its first hole. A stage without holes has none.
    if (!info.matchCourseInfo.holes.empty()) info.matchCourseInfo.course = info.matchCourseInfo.holes.front().course;
    info.scorecard = scorecard();
    info.maxAllowedShots = mostShots();
    info.manifestId = ground().manifestId;
    return info;
}

// --- what the player hears

void RoundReferee::follow(const std::string&, SentMatchEvents& present) {
    // A practice takes its pin at the end. If another round has taken the last one meanwhile, the hole begins anew.
    if (round.isPractice && !round.end && practicePins() <= 0)
        round.beginHole(round.holeIndex(), round.awaited.attempt + 1);
    add<StrokePlayMatchStartedEvent>()->scorecard = scorecard();
    if (round.end)
        tellEnd();
    else
        tellHole(), askForShot(round);
    // Handing the events over empties `news`, so they do not go out again with the next ones.
    present = std::exchange(news, {});
}

// Reads `round.end`, so callers set that first.
void RoundReferee::tellEnd() { completeMatch({{&round, Status::ACTIVE}})->finalStatus = *round.end; }

void RoundReferee::hasRead(const std::string&) { call.player.remove<TournamentRound>(id); }

// --- what the player does

void RoundReferee::hear(MatchPlayer&, const std::shared_ptr<UserMatchAction>& action) {
    // Other kinds of action give null here and are ignored, as is a pin action meant for a hole
    // that is no longer the present one.
    const auto* pin = dynamic_cast<const PracticePinAction*>(action.get());
    if (pin && round.awaited.isOfHole(*pin)) practise(*pin);
}

// Shots have no time limit: the player may take days. The clock only shows when the stage ends. Shots from before that
// end still count until the stage is closed.
void RoundReferee::giveClock(MatchPlayer& player) {
    tellClock(player, server.now(), config->stages.at(std::size_t(round.stage)).endTime);
}
AwaitedShot::Verdict RoundReferee::timing(const MatchPlayer& player, const UserShotTakenAction& shot) const {
    return player.awaited.isMeant(shot) ? AwaitedShot::Verdict::InTime : AwaitedShot::Verdict::Unexpected;
}

int RoundReferee::tiebreakerOf(const MatchPlayer& player, const ShotLanding& landing) const {
    if (!config->tiebreakerPoints) return 0;
    // The shot being judged is counted on top of strokes(): after two strokes this approach is
    // scored as the third. The distance is measured to the inner lip of the cup, not to its
    // centre.
    const Approach approach{.strokes = player.strokes() + 1,
                            .par = occasion().par,
                            .isHoled = landing.isHoled,
                            .feetToInnerLip = landing.feetAcross - Cup::innerLip};
    return approach.score(*config->tiebreakerPoints).tieBreakerScore;
}

// Players with a lent ball use up neither their own balls nor their pins.
GearUsedUp RoundReferee::useGear(ServerCall& call) {
    const ClubBagItem* lent = gameDataOf(server).clubBags.get(config->clubBagId);
    // A configured bag that names no ball changes nothing: the player's own gear is used as usual.
    if (lent && !lent->ballId.empty()) return {.ballId = lent->ballId, .pinIds = {}};
    return MatchReferee::useGear(call);
}

void RoundReferee::show(const std::shared_ptr<UserShotTakenAction>& shot) {
    // Held by this referee and not in the player's state, so showToOthers has to be called on the
    // same object that heard the shot.
    if (!round.isPractice) counted = std::dynamic_pointer_cast<StrokePlayUserShotTakenAction>(shot);
}

void RoundReferee::showToOthers(const std::function<std::string(ServerPlayer&)>& roundUnderWay) const {
    if (!counted) return;
    for (ServerPlayer* other : call.server.connectedPlayers()) {
        if (other->id == call.player.id) continue;
        const std::string matchId = roundUnderWay(*other);
        if (matchId.empty() || !isListening(*other, matchId)) continue;
        const TournamentRound& othersRound = other->get<TournamentRound>(matchId);
        // The hole is taken from the shot, because round.holeIndex() has already moved on if that
        // shot finished the hole.
        if (othersRound.stage != round.stage || othersRound.holeIndex() != counted->stageIndex) continue;
        // Each viewer gets a copy, since the action has to carry the id of the viewer's own match.
        auto seen = std::make_shared<StrokePlayUserShotTakenAction>(*counted);
        seen->matchId = matchId;
        auto event = std::make_shared<UserMatchActionEvent>();
        event->timestamp = call.server.now();
        event->action = std::move(seen);
        tellMatch(call.server, matchId, {other->id}, {event});
    }
}

void RoundReferee::afterShot(MatchPlayer& player) {
    if (!isDone(player)) return askForShot(player);
    // Leaves before completeHole, so a practised hole never reaches the card.
    if (round.isPractice) return endPractice();
    completeHole({{&round, Status::ACTIVE}});
    round.lastHoleAt = server.now();
    // The finished hole is on the card by now, so holeIndex() names the next one. In a stage of 9
    // holes it is 9 after the last, and the round ends.
    if (round.holeIndex() < stage().numHoles()) return playHole(0);
    round.end = FinalMatchStatus::COMPLETE;
    tellEnd();
    // Told for rounds played to the last hole only; those that end() stops do not get here.
    RoundPlayed played{.on = occasion(), .division = round.division, .holes = round.holeIndex()};
    for (auto& hole : round.holes) played.strokes += hole.strokes;
    played.par = stage().getParOfHoles(round.holeIndex());
    server.tell(call, played);
}

void RoundReferee::playHole(int attempt) {
    // The next hole or attempt has to take its ball and pins anew.
    round.gear.reset();
    beginHole(round.holeIndex(), attempt);
}

void RoundReferee::end(FinalMatchStatus status) {
    if (round.end) return;
    // Giving up puts the present hole on the card as forfeited. When time runs out, or during
    // practice, the unfinished hole stays off it.
    if (status == FinalMatchStatus::USER_CANCELLED && !round.isPractice) countHole(round, Status::FORFEITED);
    round.end = status;
    tellEnd();
    tellNews();
}

// --- practice

int RoundReferee::practicePins() const {
    const int* pins = call.player.get<User>().inventory->specialPins.get(SpecialPin::PRACTICE_PIN);
    return pins ? *pins : 0;
}

// No event tells that an attempt has become practice, or is real again: the client knows, since it asked for that.
void RoundReferee::practise(const PracticePinAction& action) {
    // Practice can begin only before the first stroke of an attempt, and the pin is merely
    // required then, not taken. Switching it off before a stroke costs nothing; after one, the
    // attempt ends as practice and the pin is used up.
    if (action.active) {
        if (round.strokes() == 0 && config->practicePinsEnabled && practicePins() > 0) round.isPractice = true;
    } else if (round.isPractice && round.strokes() == 0) {
        round.isPractice = false;
    } else if (round.isPractice) {
        round.stillAt = server.now();  // nobody waits for a ball that may still roll
        endPractice();
    }
}

void RoundReferee::endPractice() {
    add<HoleCompleteEvent>();
    auto& pins = call.player.change<User>().inventory->specialPins;
    // Another round may have used the last pin since practice began; without the check the count
    // would fall below zero.
    if (practicePins() > 0) --pins[SpecialPin::PRACTICE_PIN];
    call.sideband().specialPins = pins;
    // The card has not grown, so this is the same hole again under the next attempt number.
    playHole(round.awaited.attempt + 1);
}

// Needs `round.gear` to be set. TournamentEntries::keepUp checks that, and compares the hole index
// noted here to tell whether the gear is new.
void keepGear(TournamentUserData::ActiveMatchData& match, const TournamentRound& round) {
    match.consumedBallHoleIndex = match.consumedPinsHoleIndex = round.holeIndex();
    match.consumedBallAttempt = round.awaited.attempt;
    match.consumedBallId = round.gear->ballId;
    match.consumedPinIds = round.gear->pinIds;
}

void forgetEndedRounds(ServerPlayer& player) {
    for (auto& id : player.names<TournamentRound>())
        if (player.get<TournamentRound>(id).end) player.remove<TournamentRound>(id);
}

}
