/*
 * Runs matches for a random time, disturbs them, then ends the trouble and checks that both
 * golfers can still play a shot. RivalsMode is the match, and its judge, endClock and
 * waitBetweenHoles may be called between any two frames. DuelRun calls them from a hook that also
 * runs in the middle of a touch, and throws Interrupted once the state that the touch was meant
 * for is gone. The run's choices are drawn from a single Random, so adding or moving a draw
 * changes what a run number plays.
 */
#include <gtest/gtest.h>

#include "../Switches.h"
#include "TouchedRound.h"
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/random/Random.h"
#include "play/modes/HoleGameMode.h"
#include "play/states/AimSwingState.h"
#include "play/states/MessageStates.h"
#include "play/states/PuttingState.h"
#include "play/states/WaitForGameCompleteState.h"

// Two golfers on one hole at once, in every kind of trouble: one plays by touches, the other by recorded shots that
// come late and in pieces. Each run follows from its number alone: DUEL_RUNS="4711 1" ./test DuelRuns plays run 4711
// again, DUEL_RUNS="0 1000" the first thousand.
namespace Game {

namespace {

struct WaitForRival final : WaitForGameCompleteState {
    bool isOver = false;
    // Two things are needed: the run has raised the flag, and the game's own state is ready to
    // end.
    bool isWaitComplete() const override { return isOver && WaitForGameCompleteState::isWaitComplete(); }
};

// The smallest match there could be. What a server would say comes from the run.
class RivalsMode final : public HoleGameMode {
public:
    // A shot makes it awaited, and judge turns that into accepted or rejected. None means that
    // there is nothing to answer.
    enum class Verdict { none, awaited, accepted, rejected };
    enum class RivalsBag { own, shared, missing };

    // Static, because it has to be chosen before the view is loaded: makeGolfers reads it while
    // the mode is still being set up.
    static inline RivalsBag rivalsBag = RivalsBag::own;
    Ref<Golfer> rival;
    Ref<WaitForRival> waitForRival;
    std::function<void()> onHoleOver;
    Verdict verdict = Verdict::none;
    int holes = 0;

    using HoleGameMode::loadHole;

    void makeGolfers() override {
        // The base goes first, as a shared bag is taken from the golfer that it makes.
        HoleGameMode::makeGolfers();
        const Inventory inventory = PlayedHole::beginnersBag();
        rival = makeGolfer(inventory, inventory.bags[0], 0);
        rival->ingamePlayerType = InGamePlayerType::REMOTE;
        if (rivalsBag == RivalsBag::shared) rival->clubBag = golfer->clubBag;
        if (rivalsBag == RivalsBag::missing) rival->clubBag = nullptr;
    }
    void createGameStates() override {
        HoleGameMode::createGameStates();
        waitForRival = gameStateMgr->createGameState<WaitForRival>(this);
        confirmation = gameStateMgr->createGameState<WaitForShotConfirmationState>(this);
        timesUp = gameStateMgr->createGameState<TimesUpState>(this);
        between = gameStateMgr->createGameState<PlaceGolferState>(this);
    }
    void afterLoad() override {
        HoleGameMode::afterLoad();
        reset();
        raiseReadyToShow();
    }
    void reset() override {
        // The count lets a run notice that a new hole has begun. Clearing the verdict below makes
        // an answer to a shot on the previous hole come to nothing.
        ++holes;
        shotNumber = 0;
        verdict = Verdict::none;
        wind.emplace();
        wind->setAngle(90, courseMgr->CurrentHole->GetNorth());
        wind->setSpeed(8);
        gear().setCorrectBallAndPublish(golfer->ball->ballId, false);
        placeFlag();
        for (auto& each : getGolfers()) each->placeBallOnTee(startingTee(), each == golfer);
        gotoPreAimState();
    }
    void gotoPreAimState() override {
        setupShot(shotNumber > 0 ? Lie::checked : Lie::given);
        setFlagVisibility(golfer.get());
        HoleGameMode::gotoPreAimState();
    }

    // --- what the server says, at any moment
    void judge(Verdict newVerdict) {
        // A shot is answered once. An answer that comes twice, or after a reset, finds nothing
        // awaited and is dropped.
        if (verdict != Verdict::awaited) return;
        verdict = newVerdict;
        // If the game already stands waiting for the answer, the shot can end now. A rejection in
        // any other state takes the ball back at once, while an acceptance is only noted and
        // endShot finds it later.
        if (gameStateMgr->getCurrentState() == confirmation.get())
            endShot();
        else if (verdict == Verdict::rejected)
            takeBack();
    }
    void endClock() {
        GameState* state = gameStateMgr->getCurrentState();
        // Time can run out only while the golfer is still getting ready or aiming. In flight or
        // between shots the call changes nothing.
        if (!state || (state != preAimState.get() && state != aimSwingState.get() && state != puttingState.get()))
            return;
        ++shotNumber;
        gameStateMgr->setGameState(*timesUp);
    }
    void waitBetweenHoles() { gameStateMgr->setGameState(*between); }

protected:
    void handleGameStateDone(GameState& state) override {
        if (&state == preAimState.get()) return gotoAimSwingOrPuttingState();
        // Going back to aim ends the same state as a swing does, so it must be ruled out before a
        // shot is counted.
        if (&state == aimSwingState.get() && aimSwingState->goBackToAimRequested) return goBackToAim();
        if (&state == aimSwingState.get() || &state == puttingState.get()) {
            // Kept before the flight starts, because a rejected shot returns to this place.
            playedFrom = golfer->ball->position();
            ++shotNumber;
            verdict = Verdict::awaited;
            return gotoBallFlightState();
        }
        if (&state == waitForRival.get()) return onHoleOver();
        endShot();
    }

private:
    void takeBack() {
        verdict = Verdict::none;
        placeGolferAtPosition(playedFrom);
    }
    void endShot() {
        // The verdict comes before the cup: a ball that dropped does not finish the hole until the
        // shot is accepted, and a rejected one is played again.
        if (verdict == Verdict::awaited) return gameStateMgr->setGameState(*confirmation);
        if (verdict == Verdict::rejected) return takeBack();
        if (!golfer->ball->shotResultsData->isBallInCup) return gotoPreAimState();
        // The same state object serves hole after hole, so the flag of the last wait must be
        // lowered first.
        waitForRival->isOver = false;
        waitForRival->setGolfer(*golfer);
        waitForRival->setWatchData(0, "ken", rival.get(), 0, shotNumber);
        gameStateMgr->setGameState(*waitForRival);
    }

    Ref<WaitForShotConfirmationState> confirmation;
    Ref<TimesUpState> timesUp;
    Ref<PlaceGolferState> between;
    Vec3 playedFrom;
};

// Registered under the same name that the blueprint text below uses.
const ComponentClass<RivalsMode> rivalsModeClass("RivalsMode");

// Supplies the one-line blueprint from memory, so that the mode can be opened as a view like any
// other. Other paths are reported as absent.
struct RivalsBlueprint final : ContentSource {
    std::optional<std::string> read(std::string_view path) const override {
        return exists(path) ? std::optional<std::string>("RivalsMode  at=fill\n") : std::nullopt;
    }
    bool exists(std::string_view path) const override { return path.ends_with("/RivalsMode.blueprint"); }
};

// Thrown out of a frame, through whatever the finger was doing, up to untilShotIsGivenUp.
struct Interrupted {};  // the shot that the finger was playing

class DuelRun : TouchedRound {
public:
    // Neighbouring runs start far apart: run 0 seeds with 1, run 1 with 2654435762.
    explicit DuelRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {
        world.part<Content>().add(std::make_shared<RivalsBlueprint>());
        inEachFrame = [this] { afterFrame(); };
    }

    void play() {
        ASSERT_TRUE(enter());
        // Raised only after entering, so the first load is left in peace.
        isTroubled = true;
        for (const double end = world.time.real + random.between(20.0f, 90.0f); world.time.real < end;) {
            untilShotIsGivenUp([this] { doSomething(); });
            // A failed assertion returns only from the function it stands in, so the loop has to
            // ask for itself.
            if (HasFailure()) return;
        }
        isTroubled = false;
        // An interrupted touch may have left a pointer down, and this must be over before play is
        // judged.
        letGoOfAll();
        world.focus(true);
        expectPlayable();
        leave();
        run(1);
        EXPECT_TRUE(world.findAll<Golfer>(true).empty());
    }

private:
    static bool HasFailure() { return testing::Test::HasFailure(); }
    // Null while no such mode is loaded. It is asked for anew each time, since trouble can replace
    // the mode between two calls.
    RivalsMode* duel() { return dynamic_cast<RivalsMode*>(GameModeManager::getCurrentGameMode()); }
    bool chance(double share) { return random.unit() < float(share); }

    void chooseHole() {
        static constexpr HoleToTry holes[] = {par3, par3, par4, par5};
        // The upper bound is left out, so 0 to 3 are drawn. The par 3 is listed twice and has half
        // the chances.
        const HoleToTry& hole = holes[random.between(0, 4)];
        auto& settings = *GolfGameSettings::instance();
        settings.currentCourseAssetName = hole.course;
        settings.currentHoleNumber = hole.hole;
        settings.currentHolePar = hole.par;
    }
    bool enter() {
        chooseHole();
        RivalsMode::rivalsBag = RivalsMode::RivalsBag(random.between(0, 3));
        auto opened =
            UIManager::instance()->loadViewIntoLayer("Blueprints/Screens/Gameplay/RivalsMode", LayerType::Gameplay);
        if (!runUntil([&] { return !opened.isPending(); }) || !opened.isResolved()) return false;
        // A new mode comes without this handler and calls it unchecked at the end of a hole, so
        // each entry sets it again.
        duel()->onHoleOver = [this] { goToAnotherHole(); };
        return true;
    }
    void goToAnotherHole() {
        if (chance(0.5)) duel()->waitBetweenHoles();
        chooseHole();
        duel()->loadHole();
    }

    // --- the one who plays by touches
    void untilShotIsGivenUp(const std::function<void()>& action) {
        // The state at the start and the frame budget arm the interruption; afterFrame compares
        // against both.
        stateAtFirst = GameStateManager::instance()->getCurrentState();
        framesLeft = 1500;
        try {
            action();
        } catch (const Interrupted&) {
        }
        // Disarmed before the fingers are lifted, because out here nothing would catch
        // Interrupted.
        framesLeft.reset();
        // One time in five the fingers stay down, and the next action begins with them still
        // touching.
        if (chance(0.8)) letGoOfAll();
    }
    void letGoOfAll() {
        for (int pointer : {1, 2}) finger.touch(InputKind::PointerUp, finger.place(), pointer);
    }
    void doSomething() {
        if (chance(0.4)) return finger.wait(random.between(1, 90));
        // Reached in 60 percent of the calls, so 18 percent touch at random and 42 percent play as
        // the state allows.
        if (chance(0.3)) return touchAnything();
        if (finger.canPutt())
            finger.putt();
        else if (finger.canSwing())
            finger.swing(random.between(0.5f, 1.1f) * FullSwingUI::PULL_BACK_AREA, random.between(0, 30));
        else if (finger.canAim())
            finger.shoot();
        else
            finger.wait(random.between(1, 60));
    }
    void touchAnything() {
        const Vec2 size = world.part<Scenery>().screenSize();
        // Pointer 1 or 2, the two that letGoOfAll lifts.
        const int pointer = random.between(1, 3);
        auto anywhere = [&] { return Vec2(random.unit() * size.x, random.unit() * size.y); };
        finger.touch(InputKind::PointerDown, anywhere(), pointer);
        for (int moves = random.between(0, 12); moves > 0; --moves) {
            finger.wait(random.between(1, 5));
            finger.touch(InputKind::PointerMove, anywhere(), pointer);
        }
        finger.touch(InputKind::PointerUp, anywhere(), pointer);
        finger.wait(1);
    }

    // --- what happens meanwhile
    void afterFrame() {
        // Noted before anything happens, because what follows may leave the game. An action is
        // over when the mode was missing, the state is another one, or 1500 frames are used up.
        const bool wasThere = duel();
        if (wasThere) seeWhatHappens();
        const bool isOver = !wasThere || GameStateManager::instance()->getCurrentState() != stateAtFirst.get();
        if (framesLeft && (isOver || --*framesLeft < 0)) throw Interrupted();
    }
    void seeWhatHappens() {
        receiveShots();
        if (isTroubled) makeTrouble();
        // Trouble may have left the game and failed to enter it again.
        if (!duel()) return;
        if (verdictAt && world.time.real > *verdictAt) {
            verdictAt.reset();
            // Once the trouble is over each answer is an acceptance, so the closing check cannot
            // be sent back to an old place.
            duel()->judge(isTroubled && chance(0.3) ? RivalsMode::Verdict::rejected : RivalsMode::Verdict::accepted);
        }
        if (duel()->verdict == RivalsMode::Verdict::awaited && !verdictAt)
            verdictAt = world.time.real + random.between(0.0f, 9.0f);
        // A chance in each frame: the wait lasts 200 frames on average.
        if (inState<WaitForRival>() && chance(0.005)) duel()->waitForRival->isOver = true;
    }
    void makeTrouble() {
        // The chances are per frame, so 0.004 means a shot about every 250 frames. Leaving comes
        // last, as the steps above it need a mode.
        if (chance(0.004)) shootForRival();
        if (chance(0.0007)) duel()->endClock();
        if (chance(0.0005)) goToAnotherHole();
        if (chance(0.002)) loseFocus();
        if (chance(0.0003)) {
            leave();
            if (chance(0.5)) run(random.between(0.0f, 1.0f));
            EXPECT_TRUE(enter());
        }
    }
    void loseFocus() {
        const bool isPaused = chance(0.5);
        isPaused ? world.pause(true) : world.focus(false);
        // About one frame in ten lasts 20 seconds, the others a sixtieth, and all of them pass
        // while the game is paused or out of focus.
        for (int frames = random.between(0, 30); frames > 0; --frames) world.frame(chance(0.1) ? 20.0f : 1 / 60.0f);
        isPaused ? world.pause(false) : world.focus(true);
    }

    // --- the one whose shots are records: played on their own device, from where their ball lies here
    struct Message {
        double arrivesAt;
        // Kept as text, so the receiver builds its own objects and shares none with the sender.
        std::string setup, record;
    };
    void shootForRival() {
        Golfer &rival = *duel()->rival, &local = *duel()->getGolfer();
        if (rival.ball->isBallInMotion() || !CourseManager::instance()->CurrentHole) return;
        // The rival's own bag may be missing, and the shot is set up with the local golfer's. The
        // old one, null or not, is put back, so that the launch later meets the bag this run has
        // chosen.
        const Ref<ClubBag> bag = std::exchange(rival.clubBag, local.clubBag);
        auto& setups = *ShotSetupManager::instance();
        setups.setupInitialShot(rival, rival.ball->position(), true, false);
        rival.clubBag = bag;
        // A copy, so that the random power does not change the setup that the rival holds.
        auto setup = std::make_shared<ShotSetupDataModel>(*rival.shotSetupData);
        const Vec3 from = rival.ball->position();
        setup->playerParameters.power = ShotSetupManager::computePowerNow(*setup, from) * random.between(0.6f, 1.1f);
        BallSimConfig config = BallSimConfig::createDefault();
        config.type = setup->IsPutting() ? BallSimType::Putt : BallSimType::Full;
        ShotRecorder recorder(0.1f);
        SimulationManager::instance()->simulateImmediately("rival", config, setup, from, rival.ball->holePosition,
                                                           &recorder);
        Json record = toJson(*recorder.replay);
        if (isTroubled && chance(0.3)) loseEnd(record);
        // Half are due at once, the others up to 12 seconds later. A late shot can thus be
        // overtaken and reach a ball that is already moving.
        const double delay = chance(0.5) ? 0 : random.between(0.0f, 12.0f);
        messages.push_back({world.time.real + delay, writeJson(*setup), writeJson(record)});
    }
    // Some pieces never come.
    void loseEnd(Json& record) {
        auto& pieces = *record["reducedSnapshots"].as<Json::List>();
        // The bound is left out again, so at least one piece goes: of 5, between 0 and 4 stay.
        // Settle time and results are blanked as well, since they belong to the end.
        pieces.resize(std::size_t(random.between(0, int(pieces.size()))));
        record["settleTime"] = 0;
        record["results"] = Json::object();
    }
    void receiveShots() {
        for (std::size_t i = 0; i < messages.size();) {
            if (messages[i].arrivesAt > world.time.real) {
                ++i;
                continue;
            }
            // Copied before the erase, which would leave a reference pointing at another message.
            // The index stays, because the next message moves into this place.
            const Message message = messages[i];
            messages.erase(messages.begin() + std::ptrdiff_t(i));
            auto setup = std::make_shared<ShotSetupDataModel>();
            auto record = std::make_shared<ShotReplayDataModel>();
            readJsonInto(*setup, message.setup);
            readJsonInto(*record, message.record);
            duel()->rival->ball->launchFromReplayData(setup, record);
        }
    }

    // --- and when all trouble is over
    void expectPlayable() {
        // More than a question: it also ends a wait for the rival, which would otherwise hold up
        // the hole until chance ends it.
        const auto isTurn = [this] {
            if (inState<WaitForRival>()) duel()->waitForRival->isOver = true;
            return finger.canAim() || finger.canSwing() || finger.canPutt();
        };
        ASSERT_TRUE(waitUntil(isTurn)) << whereabouts();
        ASSERT_TRUE(waitUntil([this] { return messages.empty() && !duel()->rival->ball->isBallInMotion(); }))
            << whereabouts();
        // Asked again, because the turn may have passed while the rival's last shots came in.
        ASSERT_TRUE(waitUntil(isTurn)) << whereabouts();
        Ball &ball = *duel()->getGolfer()->ball, &rivals = *duel()->rival->ball;
        const int before = launches, holes = duel()->holes;
        shootForRival();
        ASSERT_TRUE(waitUntil([&] { return messages.empty(); }));
        EXPECT_TRUE(rivals.isBallInMotion());
        // The rival's shot adds one launch and the local one below a second, so a launch that is
        // lost or doubled shows.
        EXPECT_EQ(launches, before + 1);
        if (finger.canAim()) finger.shoot();
        ASSERT_TRUE(waitUntil([this] { return finger.canSwing() || finger.canPutt(); })) << whereabouts();
        finger.canPutt() ? void(finger.putt()) : finger.swing();
        ASSERT_TRUE(waitUntil([&] { return launches == before + 2; })) << whereabouts();
        ASSERT_TRUE(waitUntil([&] { return !ball.isBallInMotion() && !rivals.isBallInMotion(); })) << whereabouts();
        // If the ball dropped, a higher hole count may come instead of another turn.
        ASSERT_TRUE(waitUntil([&] { return isTurn() || duel()->holes > holes; })) << whereabouts();
    }
    bool waitUntil(const std::function<bool()>& isTrue) {
        // Each wait runs frames, and with them messages and verdicts keep arriving. The limit is
        // 120 seconds of the world's time.
        for (const double end = world.time.real + 120; !isTrue() && world.time.real < end;) finger.wait(1);
        return isTrue();
    }
    std::string whereabouts() {
        std::string all;
        // The last 20 entries: of 30 it starts at 10, of 5 at 0, as the smaller number keeps the
        // unsigned difference from wrapping.
        for (std::size_t i = story.size() - std::min<std::size_t>(story.size(), 20); i < story.size(); ++i)
            all += story[i] + "\n";
        for (std::size_t i = log.lines.size() - std::min<std::size_t>(log.lines.size(), 8); i < log.lines.size(); ++i)
            all += log.lines[i].second + "\n";
        GameState* state = GameStateManager::instance()->getCurrentState();
        if (duel()) {
            const Ball& rivals = *duel()->rival->ball;
            all += "the rival's ball: " + std::string(rivals.isBallInMotion() ? "on its way, " : "lies, ") +
                   std::to_string(rivals.replayElapsed) + " s of " +
                   std::to_string(rivals.shotRecorder ? rivals.shotRecorder->replay->settleTime : 0) +
                   (rivals.node().isActiveInTree() ? "" : ", hidden") + "\n";
        }
        return all + "in " + (state ? state->text() : "no state");
    }

    Random random;
    std::vector<Message> messages;
    // Empty while no answer is on its way, so a shot gets a single due time.
    std::optional<double> verdictAt;
    std::optional<int> framesLeft;  // while a shot may be interrupted
    Ref<GameState> stateAtFirst;
    bool isTroubled = false;
};

}

TEST(DuelRuns, AnyGameCanBePlayedOn) {
    // Without the switch, runs 0, 1 and 2 are played.
    int first = 0, count = 3;
    switches::duelRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        DuelRun(seed).play();
        ASSERT_FALSE(HasFailure());
    }
}

}
