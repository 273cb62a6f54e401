/*
 * Improves the first aim of a shot by trying it out with simulated balls. The search runs one ball
 * at a time: find starts the first, and judge looks at where it rested and either sends the next
 * or ends the search. One more ball in the wind then measures the drift, and the answer goes back
 * to the advisor. There it is taken over unless the player has acted meanwhile, and the drift may
 * become a message that update repeats while he aims.
 */
#include "play/modes/AimAdvisor.h"

#include "core/events/EventBus.h"
#include "core/text/Translation.h"
#include "engine/files/Preferences.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/TerrainUtils.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "play/input/AimMarks.h"
#include "play/input/DraggedAim.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "play/modes/GameModeManager.h"
#include "play/states/AimState.h"

namespace Game {

static const ComponentClass<AimAdvisor> aimAdvisorClass("AimAdvisor");

namespace {

const std::string windyHolesKey = "WindyHoles";
constexpr int windyHolesToLearn = 5;
constexpr float feetWorthTelling = 10, toldInSteps = 5;
// A message stays for a little longer than `toldSeconds`.
constexpr float toldSeconds = 4, sayAgainAfter = 1;
constexpr float sameAim = 1;  // feet: the ring lies on the ground, an aim may lie above

// Height is left out, so a ring on a slope and an aim above it can still count as the same.
float apart(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

}

AimAdvisor& AimAdvisor::of(Node& mode) {
    auto* known = mode.get<AimAdvisor>();
    return known ? *known : mode.add<AimAdvisor>();
}

void AimAdvisor::advise(Golfer& player, AimSwingState& aiming) {
    golfer = player;
    state = aiming;
    // A message about the last shot must not run on into this one.
    windMessage.clear();
    // The aim is captured as it is now, so that take can tell whether the player has moved it
    // during the search.
    search.find(player, [this, before = player.shotSetupData->aimPosition](const SuggestedAim::Advice& advice) {
        take(advice, before);
    });
}

bool AimAdvisor::isAiming() const { return state && state->getAimSwingSubState() == AimSwingSubState::AIM; }

void AimAdvisor::take(const SuggestedAim::Advice& advice, const Vec3& before) {
    auto* setups = ShotSetupManager::instance();
    // The answer comes after the simulations, and by then the player may hold the ring, swing or
    // have struck the ball. His own choice wins, and the advice is dropped.
    if (!golfer || !state || !setups || golfer->ball->isBallInMotion() || DraggedAim::isHeld()) return;
    if (state->getAimSwingSubState() == AimSwingSubState::SWING) return;
    if (apart(golfer->shotSetupData->aimPosition, before) > sameAim) return;
    ShotSetupDataModel& setup = *golfer->shotSetupData;
    setup.aimPosition = advice.aim;
    // The club follows from the aim and the power from both, so the aim is set first and the power
    // last.
    setups->autoSelectClubAndSwingType(*golfer, false, false);
    // A player who swings without aiming first gets the right power from here.
    setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, golfer->ball->position());
    eventBus().Publish(GolferActiveClubChangedEvent(golfer.get()));
    if (auto* ring = TargetAimer::current()) ring->setPosition(advice.aim);
    if (auto* grip = FDCAimer::current()) grip->setPosition(advice.aim);
    if (auto* aim = dynamic_cast<AimState*>(state->getCurrentSubState())) aim->renderShotPreviewLine();
    tellWind(advice.windCarries);
}

void AimAdvisor::tellWind(float feetToTheRight) {
    // Rounded to steps of 5 before it is compared with the limit: 7.6 feet become 10 and are told,
    // 7 feet become 5 and are not.
    const int feet = int(std::round(std::abs(feetToTheRight) / toldInSteps) * toldInSteps);
    auto& kept = world().part<Preferences>();
    const int holes = kept.number(windyHolesKey);
    if (float(feet) < feetWorthTelling || holes >= windyHolesToLearn || GameModeManager::isReplayGameMode()) return;
    // Counted on the tee shot alone, so that several windy shots on one hole use up one of the
    // lessons.
    if (golfer->shotSetupData->IsTeeShot) {
        kept.set(windyHolesKey, std::int64_t(holes + 1));
        kept.save();
    }
    windMessage = translate("game", feetToTheRight < 0 ? "message.wind-to-the-left" : "message.wind-to-the-right",
                            {{"feet", std::to_string(feet)}});
    toldFor = 0;
}

void AimAdvisor::update() {
    if (windMessage.empty() || !isAiming()) return;
    const float before = toldFor;
    toldFor += world().time.delta;
    // Shows the message on the first update and again whenever a whole second is passed: from 0.99
    // to 1.01 the number goes from 0 to 1. Time runs only while the player aims.
    if (before == 0 || int(before / sayAgainAfter) != int(toldFor / sayAgainAfter))
        state->showAimSwingStateStatusMessage(windMessage);
    if (toldFor >= toldSeconds) windMessage.clear();
}

// --- where to aim

namespace {

constexpr int mostTries = 8;
constexpr float nearEnough = 8;    // feet from the pin
constexpr float besideTheCup = 5;  // feet that a shot which drops is aimed shorter: a hole-out stays luck
// Also the miss to begin with, before a ball has been judged.
constexpr float hopeless = 1e6f;   // for a ball that ends where play cannot go on

Vec3 flat(const Vec3& way) { return {way.x, 0, way.z}; }

}

void SuggestedAim::cancel() {
    if (running && SimulationManager::instance()) {
        // Unsubscribed before the simulation is cancelled, so that no completion can reach this
        // search any more.
        running->onComplete.unsubscribe(this);
        SimulationManager::instance()->cancelSim(running.get());
    }
    running = nullptr;
    told = nullptr;
}

void SuggestedAim::find(Golfer& player, Found found) {
    // Comes before the checks, so a call that finds nothing, such as one for a putt, still ends
    // the earlier search.
    cancel();
    if (!player.ball || !player.clubBag || !player.selectedClub || player.isPutting() || !SimulationManager::instance())
        return;
    golfer = player;
    told = std::move(found);
    from = player.ball->position();
    pin = player.ball->holePosition;
    best = player.shotSetupData->aimPosition;
    bestMiss = hopeless;
    tries = 0;
    tryOut(best, Air::Calm, [this, aim = best](BallSimulation& shot) { judge(aim, shot); });
}

// Builds the shot on a copy, so the golfer's own setup keeps its aim, club and power during the
// search. The club is chosen anew for each aim, because a shorter or longer one may call for
// another.
std::shared_ptr<ShotSetupDataModel> SuggestedAim::setupFor(const Vec3& aim, Air air) const {
    auto setup = std::make_shared<ShotSetupDataModel>(*golfer->shotSetupData);
    if (air == Air::Calm) setup->wind = Wind();
    setup->aimPosition = aim;
    setup->shot = std::make_shared<ShotDefault>(from, aim);
    setup->playerParameters.pushPull = 0;
    ClubType club{};
    SwingType swing{};
    ShotSetupManager::instance()->recommendClubSwing(*golfer, aim, golfer->ball->currentTerrainUnderBall(), 0, 0, false,
                                                     false, golfer->selectedClub->clubType,
                                                     setup->shotParameters.swingType, club, swing);
    for (auto& each : golfer->clubBag->clubs)
        if (each->clubType == club && each->clubPhysicsParams) setup->clubParameters = *each->clubPhysicsParams;
    // Worked out last, when the aim, the air and the club of this try are in the setup.
    setup->playerParameters.power = ShotSetupManager::computePowerNow(*setup, from);
    return setup;
}

void SuggestedAim::tryOut(const Vec3& aim, Air air, std::function<void(BallSimulation&)> judge) {
    const auto setup = setupFor(aim, air);
    const BallSimConfig config = golfer->ball->setupBallSimConfig(*setup, SimType::SimRecord);
    running = SimulationManager::instance()->simulate("Suggested aim", config, setup, from, pin);
    running->onComplete.subscribe(this, [this, judge = std::move(judge)](BallSimulation& shot) {
        // Clears `running` before the judge is called, as the judge may start the next ball and
        // store it there. `done` keeps this simulation alive until the judge returns.
        const auto done = std::exchange(running, nullptr);
        const auto next = judge;  // the shot that holds this one ends here
        if (golfer && golfer->ball) next(shot);
    });
}

// Shortens an aim beyond the longest club along its line: with a reach of 600 feet, an aim 800
// feet away is pulled back to 600. The result is put on the ground.
Vec3 SuggestedAim::withinReach(const Vec3& aim) const {
    const float reach =
        ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(*golfer, golfer->ball->currentTerrainUnderBall());
    const Vec3 way = flat(aim - from);
    const float length = glm::length(way);
    return computePositionOnGround(length > reach && reach > 0 ? from + way * (reach / length) : aim);
}

void SuggestedAim::judge(const Vec3& aim, BallSimulation& shot) {
    const Vec3 rest = shot.position(), beyond = flat(rest - pin);
    const bool isPlayable = ShotFinder::isValidTargetPosition(rest) && !shot.encounteredSimIssue();
    // A sunk ball counts as a miss of 9 feet: too far to end the search, yet better than a ball
    // that rests 20 feet away. An unplayable one stays just below the starting value, so the first
    // ball always sets `best` and `bestRest`.
    const float miss = shot.isSunk() ? nearEnough + 1 : isPlayable ? glm::length(beyond) : hopeless - 1;
    if (miss < bestMiss) best = aim, bestMiss = miss, bestRest = rest;
    const bool isReachable = glm::distance(from, pin) <= ShotSetupManager::getMaxClubDistanceForTerrainUnderBall(
                                                             *golfer, golfer->ball->currentTerrainUnderBall());
    // If the pin is out of reach, this ends after the first ball, whose aim was the one already
    // set up. Otherwise at most eight balls fly in calm air.
    if (!isReachable || bestMiss <= nearEnough || ++tries == mostTries) return askTheWind();
    // The aim moves by as much as the ball missed, and by less after some tries: on a slope, a small change
    // can move the ball far.
    const float share = tries < 3 ? 1.0f : 0.6f;
    // Starts from the aim just tried, not from the best one. A ball that rests 20 feet past the
    // pin brings the aim back by 20 feet after the first two tries, and by 12 after later ones.
    const Vec3 next =
        withinReach(shot.isSunk() ? aim - besideTheCup * normalized(flat(pin - from)) : aim - share * beyond);
    tryOut(next, Air::Calm, [this, next](BallSimulation& another) { judge(next, another); });
}

void SuggestedAim::askTheWind() {
    auto tell = [this](float carries) {
        // `told` is emptied before the call, so the answer is given once and the receiver may
        // start a new search.
        if (const Found found = std::exchange(told, nullptr)) found({best, carries});
    };
    const auto& wind = golfer->shotSetupData->wind;
    if (!wind || wind->speed == 0) return tell(0);
    tryOut(best, Air::Windy, [this, tell](BallSimulation& shot) {
        // `aside` is the line of the shot turned a quarter to the right: ahead (0, 0, 1) gives (1,
        // 0, 0). The dot product drops what the wind adds or takes in length, and a drift to the
        // left comes out negative.
        const Vec3 ahead = normalized(flat(best - from)), aside(ahead.z, 0, -ahead.x);
        tell(glm::dot(shot.position() - bestRest, aside));
    });
}

}
