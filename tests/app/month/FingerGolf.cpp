/*
 * Plays shots and whole holes in the game's own simulation, adding the miss of a hand to each
 * swing and putt. A call looks up or builds the world of its hole, makes it current and plays a
 * ball there stroke by stroke. The ball counts its strokes, which pick the wind, and rests where
 * the next stroke begins. Worlds are kept between calls and the misses come from one random
 * stream, so the order of calls changes the results.
 */
#include "FingerGolf.h"

#include "engine/math/Functions.h"
#include "features/matches/MatchInfo.h"
#include "physics/shots/ShotDefault.h"
#include "physics/simulation/SimulationManager.h"
#include "play/computer/CPUGolferSim.h"
#include "play/input/ShotSetupManager.h"
#include "play/modes/AimAdvisor.h"
#include "play/modes/GameModeApis.h"
#include "play/states/PuttingState.h"
#include "play/states/SwingState.h"
#include "play/ui/FullSwingUI.h"

namespace Game {

namespace {

// Most are near 0, as with mistakes of a hand.
float bell(Random& chance) {
    // Twelve draws between 0 and 1 have a mean of 6 and a variance of 12 / 12 = 1, so the result
    // is close to a standard normal number and can't leave -6 to 6.
    float sum = 0;
    for (int i = 0; i < 12; ++i) sum += chance.unit();
    return sum - 6;
}

// The trophies come from setTrophies and load does nothing. PlayedBall times the needle of full
// swings with this state too, not just that of putts.
struct Putt final : PuttingState {
    void load() override {}
    void setTrophies(int trophies) { userTrophies = trophies; }
    using PuttingState::needleRoundTrip;
};

struct Pace final : Object, IArrowSpeedModifier {
    // A share, not percent: a needleSpeed of 20 becomes 0.2.
    float faster = 0;
    float getArrowSpeedModifier() const override { return faster; }
};

// One ball of a golfer, from the tee on.
class PlayedBall final : CPUGolferSim {
public:
    // From the tee; or from a place, with the wind of that stroke.
    PlayedBall(shotmaker::HoleWorld& place, const MatchHoleInfo& hole, const FingerGolf::Golfer& who, Random& chance,
               const std::optional<Vec3>& from = {}, int stroke = 0)
        : place(place),
          hole(hole),
          who(who),
          chance(chance),
          states(Node::create("states")),
          swing(states.add<SwingState>()),
          putt(states.add<Putt>()),
          isFromTee(!from),
          strokes(stroke) {
        if (from)
            place.begin(*from, hole.pin, *who.clubs);
        else
            place.begin(hole.tee, hole.pin, *who.clubs);
        golfer = &HiddenGolfer::standInFor(*place.golfer);
        pace.faster = float(who.needleSpeed) / 100;
        putt.setTrophies(who.trophies);
    }
    ~PlayedBall() override {
        states.destroy();
        if (golfer) golfer->cleanup();
    }

    FingerGolf::Rest shoot() {
        // The count goes up after this, so the first shot from the tee has the wind of stroke 0.
        blow(roundWind(hole, strokes));
        ShotSetupManager::instance()->setupInitialShot(*golfer, golfer->ball->position(), !isFromTee || strokes > 0,
                                                       false);
        ++strokes;
        golfer->isPutting() ? puttToCup() : swingToAim();
        simulate();
        // This costs the stroke but leaves the ball where it lay, as letBallRest isn't reached.
        if (simToUse->encounteredSimIssue()) return {.isOutOfPlay = true, .feet = 1000};
        const auto shot = playShot(std::make_shared<ShotContext>());
        const FingerGolf::Rest rest{simToUse->isSunk(), shot.shotResultsData->isNonPlayable(),
                                    simToUse->isSunk() ? 0 : shot.shotResultsData->distanceToHole,
                                    shot.shotResultsData->stopPosition};
        if (!rest.isSunk) letBallRest(shot);
        return rest;
    }

private:
    void blow(const std::optional<MatchWindInfo>& told) {
        // When no wind is told, a default one is set, so that the wind of the stroke before
        // doesn't stay.
        Wind wind;
        if (told) wind.setAngle(float(told->angle), place.hole().GetNorth()), wind.setSpeed(told->speed);
        golfer->setEffectiveWind(wind);
    }

    // Where the needle is when the finger lets go, from -1 to 1.
    float accuracy(BallStatType needle) {
        putt.setGolfer(*golfer);
        const float roundTrip = putt.needleRoundTrip(needle, &pace);
        // The needle swings like a sine, with the middle at time 0. If the hand is one deviation
        // of 0.045 s late and a round trip takes 2 s, this is sin(0.045 * 2 * pi / 2), about 0.14.
        return sine(bell(chance) * who.fingers.lateBy * 2 * pi / roundTrip);
    }

    void swingToAim() {
        std::optional<SuggestedAim::Advice> advice;
        SuggestedAim search;
        search.find(*golfer, [&](const SuggestedAim::Advice& found) { advice = found; });
        constexpr int longEnough = 1000;
        // The advice arrives while frames run. If none comes within these frames, the aim that
        // setupInitialShot has left is used.
        for (int i = 0; i < longEnough && !advice; ++i) place.world.frame();
        ShotSetupDataModel& setup = *golfer->shotSetupData;
        const Vec3 ball = golfer->ball->position();
        if (advice) {
            // The level direction across the shot: ahead (0, 0, 1) gives aside (1, 0, 0). With
            // windMadeUpFor at 0.5 and a wind that carries the ball 10 aside, the aim moves 5 the
            // other way.
            const Vec3 way = advice->aim - ball, ahead = normalized(Vec3(way.x, 0, way.z)), aside(ahead.z, 0, -ahead.x);
            setup.aimPosition = computePositionOnGround(advice->aim - who.windMadeUpFor * advice->windCarries * aside);
        }
        // Club, shot and power follow from the aim, so they come after it has been moved, and the
        // power after the shot.
        ShotSetupManager::instance()->autoSelectClubAndSwingType(*golfer, false, false);
        setup.shot = std::make_shared<ShotDefault>(ball, setup.aimPosition);
        setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, ball);
        const float off = accuracy(BallStatType::SwingNeedleSpeed);
        swing.setGolfer(*golfer);
        swing.handleAccuracyChange(off, FullSwingUI::MIN_ACCURACY_DEAD_ZONE, FullSwingUI::MAX_ACCURACY_DEAD_ZONE);
        swing.launchBall(0, off, 0);
    }

    void puttToCup() {
        const auto search = SimulationManager::instance()->findShotToSink(ShotContext(), *golfer, *golfer->ball, 1s);
        search.catchError(this, [](const Failure&) { return std::shared_ptr<BallSimulation>(); });  // read below
        while (search.isPending()) place.world.frame();
        // A search that finds no sinking shot still tells its best attempt, which is played then.
        // After other failures there is none, and the putt is simulated as it was set up.
        const auto* failure = search.isResolved() ? nullptr : search.failure().as<NoShotFoundException>();
        const auto found = search.isResolved() ? search.value() : failure ? failure->bestSimulation : nullptr;
        // The setup is copied, since the lines below change it and the found simulation should
        // keep its own.
        if (found)
            golfer->shotSetupData = std::make_shared<ShotSetupDataModel>(*found->shotSetupData);
        else
            simulateAsSetUp();
        putt.handleAccuracyChange(accuracy(BallStatType::PuttNeedleSpeed), 0, 0);
        // The push or pull that belongs to the found line is kept over launchBall and added again,
        // so that the hand's miss comes on top of the line.
        const float lined = golfer->shotSetupData->playerParameters.pushPull;
        putt.launchBall(0, 0, 0);
        golfer->shotSetupData->playerParameters.pushPull += lined;
    }

    shotmaker::HoleWorld& place;
    const MatchHoleInfo& hole;
    const FingerGolf::Golfer& who;
    Random& chance;
    Node& states;
    SwingState& swing;
    Putt& putt;
    Pace pace;
    const bool isFromTee;
    int strokes;
};

}

shotmaker::HoleWorld& FingerGolf::worldOf(const MatchHoleInfo& hole) {
    const std::string& course = (*data.courseConfig.get(hole.course))->asset;
    // The key is the asset, so courses that share one share their worlds too. The reference stays
    // good while others are added, as the map holds pointers.
    auto& place = worlds[{course, hole.hole}];
    if (!place) place = std::make_unique<shotmaker::HoleWorld>(course, hole.hole, data);
    return *place;
}

std::optional<int> FingerGolf::playHole(const MatchHoleInfo& hole, const Golfer& golfer, int mostStrokes) {
    auto& place = worldOf(hole);
    const World::Scope scope(place.world);
    PlayedBall ball(place, hole, golfer, chance);
    // With mostStrokes at 3, a ball that drops on the third shot gives 3, and one that doesn't
    // gives none. The ball is declared after the scope, so it is cleaned up while its world is
    // still current.
    for (int strokes = 1; strokes <= mostStrokes; ++strokes)
        if (ball.shoot().isSunk) return strokes;
    return {};
}

FingerGolf::Rest FingerGolf::playShot(const MatchHoleInfo& hole, const Golfer& golfer) {
    auto& place = worldOf(hole);
    const World::Scope scope(place.world);
    return PlayedBall(place, hole, golfer, chance).shoot();
}
// Here stroke is the number of strokes played before, so 0 has the wind of the first one, though
// the shot is not set up as one from the tee.
FingerGolf::Rest FingerGolf::playShot(const MatchHoleInfo& hole, const Golfer& golfer, const Vec3& from, int stroke) {
    auto& place = worldOf(hole);
    const World::Scope scope(place.world);
    return PlayedBall(place, hole, golfer, chance, from, stroke).shoot();
}
}
