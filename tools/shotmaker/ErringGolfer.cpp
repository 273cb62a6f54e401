/*
 * Works out a shot with the computer golfer's own search, then shifts its direction and power by
 * chance before it is simulated. Skill, from 0 to 1, sets how wide those errors spread and how
 * much of the wind is made up for. A whole hole repeats this from each place where the ball rests,
 * while single tries share one reading.
 */
#include "ErringGolfer.h"

#include "physics/simulation/SimulationManager.h"
#include "play/computer/CPUGolferSim.h"
#include "play/input/ShotSetupManager.h"

namespace Game::shotmaker {

namespace {

// How far swings of the weakest and of the best golfer spread: degrees aside, and a share of the power.
struct Spread {
    float aside, power;
};
struct Spreads {
    Spread weakest, best;
    // Goes evenly from weakest to best: skill 0.5 gives a full swing 3 degrees aside and 0.056 of
    // the power.
    Spread of(float skill) const {
        return {weakest.aside + (best.aside - weakest.aside) * skill,
                weakest.power + (best.power - weakest.power) * skill};
    }
};
constexpr Spreads fullSwings{{5.5f, 0.1f}, {0.5f, 0.012f}}, putts{{3.2f, 0.2f}, {0.3f, 0.02f}};

// Feet from which a golfer means to hole the ball. Whoever has a single shot always does.
constexpr float nearCup = 120, anywhere = 1e6f;
// The share of the wind that the weakest and the best make up for.
constexpr float windReadByWeakest = 0.1f, windReadByBest = 0.9f;

// About as common as mistakes are: mostly small, and never beyond 3.
float bell(Random& luck) {
    float sum = 0;
    for (int i = 0; i < 6; ++i) sum += luck.between(-1.0f, 1.0f);
    // Six throws between -1 and 1 have a variance of 2 together. This scales it to 1, so that a
    // Spread is one standard deviation.
    return sum / 2 * std::sqrt(2.0f);
}

}

ErringGolfer::ErringGolfer(HoleWorld& place, float skill, std::uint64_t luck) : place(place), skill(skill), luck(luck) {
    golfer = &HiddenGolfer::standInFor(*place.golfer);
}

ErringGolfer::~ErringGolfer() {
    if (golfer) golfer->cleanup();
}

// A simulation that goes wrong discards the whole hole, so an empty result means failure. The
// stroke that drops is kept before the loop ends.
ErringGolfer::Shots ErringGolfer::playHole(int mostStrokes) {
    Shots shots;
    while (int(shots.size()) < mostStrokes) {
        readShot(shots.empty(), nearCup);
        err(1);
        simulate();
        shots.push_back(playShot(std::make_shared<ShotContext>()));
        if (simToUse->isSunk()) break;
        if (simToUse->encounteredSimIssue()) return {};
        letBallRest(shots.back());
    }
    return shots;
}

std::optional<BallSimulationShotData> ErringGolfer::tryShot(float error) {
    if (!read) {
        // The reading is done in calm air, also because the search may put another setup in place.
        // The wind is then set on whichever setup is there, and one simulation with it shows how
        // far to aim off.
        const auto wind = std::exchange(golfer->shotSetupData->wind, std::nullopt);
        readShot(true, anywhere);
        golfer->shotSetupData->wind = wind;
        if (wind) simulate(), aimAgainstWind();
        read = golfer->shotSetupData;
    }
    // Each try errs on a fresh copy; otherwise the errors would add up from try to try.
    golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*read);
    err(error);
    simulate();
    if (simToUse->encounteredSimIssue()) return {};
    return playShot(std::make_shared<ShotContext>());
}

// Near enough to the cup, a search for a shot that drops comes first. If it gives nothing usable,
// the shot stays as it was set up, with its aim corrected for the wind.
void ErringGolfer::readShot(bool isFirst, float dropsWithin) {
    Ball& ball = *golfer->ball;
    ShotSetupManager::instance()->setupInitialShot(*golfer, ball.position(), !isFirst, true);
    if (glm::distance(ball.position(), ball.holePosition) < dropsWithin) {
        const ShotContext context;
        const auto search =
            SimulationManager::instance()->findShotToSink(context, *golfer, ball, std::chrono::seconds(1));
        search.catchError(this, [](const Failure&) { return std::shared_ptr<BallSimulation>(); });  // read below
        while (search.isPending()) place.world.frame();
        // A search without success may still bring its best attempt, which is good enough to swing
        // by.
        const auto* failure = search.isResolved() ? nullptr : search.failure().as<NoShotFoundException>();
        const auto found = search.isResolved() ? search.value() : failure ? failure->bestSimulation : nullptr;
        if (found) {
            golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*found->shotSetupData);
            return;
        }
    }
    simulateAsSetUp();
    aimAgainstWind();
}

// By where the shot has ended that was aimed at the middle.
void ErringGolfer::aimAgainstWind() {
    ShotSetupDataModel& setup = *golfer->shotSetupData;
    if (!setup.wind || setup.wind->speed <= 0 || golfer->isPutting()) return;
    const Vec3 meant = setup.aimPosition - golfer->ball->position(),
               rests = simToUse->position() - golfer->ball->position();
    const float madeUpFor = windReadByWeakest + (windReadByBest - windReadByWeakest) * skill;
    // Skill 0.5 makes up for 0.1 + 0.8 * 0.5 = 0.5 of the drift: a ball that ends 6 degrees off is
    // aimed 3 degrees the other way. Heights are left out of the angle.
    setup.playerParameters.pushPull -=
        madeUpFor * signedAngle({meant.x, 0, meant.z}, {rests.x, 0, rests.z}, engine::up);
}

void ErringGolfer::err(float share) {
    const Spread spread = (golfer->isPutting() ? putts : fullSwings).of(skill);
    PlayerParameters& swing = golfer->shotSetupData->playerParameters;
    swing.pushPull += share * spread.aside * bell(luck);
    // Power errs as a factor, so a short putt misses by less than a long one. A share of 0 changes
    // nothing but still draws from the luck.
    swing.power *= 1 + share * spread.power * bell(luck);
}

}
