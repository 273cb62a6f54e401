/*
 * Plays whole shots on a loaded hole and checks which effects, sounds, trails and marks come with
 * them, both when played and when shown again. ShotEffectsTest gathers in frame the names of
 * playing effects and the level of the rendered sound, and shoot leads a ball from setup to rest.
 * ShotListTest works more finely: changes compares each frame with the one before, and watch joins
 * the differences into a text that must be equal for a shot and its replay. Both learn from the
 * onBallStopped event that a shot is over, so the flag isStopped has to be cleared before each
 * launch.
 */
#include <gmock/gmock.h>

#include "../../physics/course/ProposedRound.h"
#include "../../play/PlayedHole.h"
#include "engine/blueprint/Blueprint.h"
#include "models/HoleResult.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/SwingEvents.h"
#include "presentation/PlayParts.h"
#include "presentation/audio/GolfGameSounds.h"
#include "presentation/ball/BallGroundTrailHandler.h"
#include "presentation/ball/BallTrailEffect.h"
#include "presentation/ball/ClubTrails.h"
#include "presentation/ball/SmoothTrails.h"
#include "presentation/course/GroundMarks.h"
#include "presentation/effects/EffectsController.h"

namespace Game {

namespace {

// Both replay questions are answered from one flag, so a test turns the same scene into a replay
// by setting isShownAgain.
struct SampleMode : Component, RunningModeApi {
    Ref<GolferBase> golfer;
    bool isShownAgain = false;
    std::optional<GameModeKind> runningMode() const override { return std::nullopt; }
    bool isReplay() const override { return isShownAgain; }
    bool isReplaying() const override { return isShownAgain; }
    GolferBase* localGolfer() const override { return golfer.get(); }
};

struct SampleView : Component, HoleCameraApi {
    void resetPreviousCamera() override {}
    Node* currentCamera() const override { return &node(); }
    Ball* ballInView() const override { return nullptr; }
    bool isInView(const Vec3&) const override { return true; }
};

// Shots on a hole of the game, of which it is kept what was seen and heard.
struct ShotEffectsTest : testing::Test {
    Links links;
    ProposedRound round{links};
    SoundDevice& device = links.world.part<SoundDevice>();
    SampleMode& mode = Node::create("Mode").add<SampleMode>();
    Node& view = Node::create("View");
    Object owner;
    std::set<std::string> seen;
    // 100 stands for "not heard yet": frame only lowers it, so a silent shot fails the checks for
    // less than 0.05.
    float loudest = 0, heardAfter = 100;  // seconds after the launch
    bool isStopped = false;

    void SetUp() override {
        // With output to memory the sound is fetched by device.render in frame, in step with the
        // game's frames.
        device.open(SoundDevice::Output::Memory);
        Blueprint::load(links.world, "Common/Sounds")->instantiate();
        GolfGameSounds::registerGolfGameSounds();
        Blueprint::load(links.world, "GolfAssets/Balls/ClubTrails")->instantiate(&round.ball.node());
        mode.golfer = round.golfer;
        PlayParts::current().modes = mode;
        ASSERT_TRUE(links.load("heron", 4));
        CourseParts::current().cameras = view.add<SampleView>();
        round.start(2, 0);
        Ball::events().onBallStopped.subscribe(&owner, [this](Ball&) { isStopped = true; });
    }

    // Searches rings around a place, 12 feet apart and with 24 directions each, so the result is
    // the nearest fit to within one ring. The place given to isRight is not yet put on the ground,
    // which is why the predicates that need the ground call onGround themselves. If nothing fits,
    // the test is marked as failed but goes on from the starting place.
    static Vec3 find(const Vec3& near, const std::function<bool(const Vec3&)>& isRight) {
        constexpr float step = 12, reach = 700;
        for (float far = 0; far < reach; far += step)
            for (float turn = 0; turn < 360; turn += 15) {
                const Vec3 place = near + rotation(turn, engine::up) * Vec3(0, 0, far);
                if (isRight(place)) return ProposedRound::onGround(place);
            }
        ADD_FAILURE() << "no such place";
        return near;
    }

    void frame(double launched) {
        links.world.frame();
        std::vector<float> mix(1600);
        device.render(mix);
        // The largest deflection to either side: a mix between -0.4 and 0.3 has a height of 0.4.
        const float height = std::max(*std::ranges::max_element(mix), -*std::ranges::min_element(mix));
        loudest = std::max(loudest, height);
        // Anything up to 0.01 counts as silence. The smallest time is kept, so later sounds do not
        // change the first one.
        if (height > 0.01f) heardAfter = std::min(heardAfter, float(links.world.time.game - launched));
        for (GenericPSEffect* effect : EffectsController::current()->node().findAllBelow<GenericPSEffect>())
            if (effect->isPlaying()) seen.insert(effect->node().name());
        // The club's trails are no GenericPSEffect below the controller, so they are asked
        // separately.
        if (ClubTrails::of(round.ball)->isPlaying()) seen.insert("ClubTrails");
    }

    // Plays one shot from where the ball lies until it stops. The order matters: the golfer is set
    // up first because the setup is copied from his data, the flight is simulated before the swing
    // is announced, and the ball is launched last. A power of 1 is the power estimated to reach
    // the aim.
    void shoot(const Vec3& aim, SwingShotType swing, float power = 1) {
        Ball& ball = round.ball;
        for (int i = 0; i < 60 * 3; ++i) links.world.frame();  // what was before is over
        seen.clear();
        heardAfter = 100;
        view.setPosition(ball.position());
        round.golfer.setUp(aim);
        // A copy, so that the changes for this shot do not reach the golfer's own setup.
        auto setup = std::make_shared<ShotSetupDataModel>(*round.golfer.shotSetupData);
        setup->aimPosition = aim;
        setup->IsTeeShot = round.lie() == TerrainType::Tee;
        setup->playerParameters = {};
        setup->playerParameters.power =
            power * FlightComputer::POWER_NORMALIZER *
            FlightComputer::getEstimatedPowerToReachAimer(*setup, ball.position(), aim, 1, 20, {});
        ball.lockInShot(setup, SimType::SimRecord);
        ball.launchBallSim();
        // No swing is made through the input here, so its event is raised by hand to tell
        // listeners how good the swing was.
        SwingEvents::current().onSwing(ball, swing);
        isStopped = false;
        const double start = links.world.time.game;
        ball.launch();
        while (!isStopped && links.world.time.game < start + 40) frame(start);
        EXPECT_TRUE(isStopped);
    }
};

// The set is sorted by character code, so capitals come first: "ClubTrails" stands before
// "perfectShotEffectController". Each name is followed by a space, the last one too, which the
// expected strings have to include.
std::string list(const std::set<std::string>& names) {
    std::string all;
    for (const auto& name : names) all += name + " ";
    return all;
}

}

TEST_F(ShotEffectsTest, EachShotLeavesWhatItTouchesInMotionAndIsHeardAtOnce) {
    const Vec3 tee = round.ball.position();
    for (bool isReplay : {false, true}) {
        SCOPED_TRACE(isReplay ? "shown again" : "played");
        mode.isShownAgain = isReplay;
        // The second pass begins where the water shot of the first has ended, so the ball must be
        // brought back to the tee.
        round.ball.placeBallAtPosition(tee);
        shoot(round.proposedAim(), SwingShotType::PERFECT);
        EXPECT_EQ(list(seen), "ClubTrails perfectShotEffectController ");
        EXPECT_LT(heardAfter, 0.05f);

        const Vec3 sand = find(round.cup, [](const Vec3& place) {
            return TerrainUtils::isSand(GolfPhysicsUtils::GetTerrainBelowPosition(ProposedRound::onGround(place)));
        });
        round.ball.placeBallAtPosition(sand);
        shoot(round.cup, SwingShotType::NORMAL);
        EXPECT_TRUE(seen.contains("sandBlastEffectController")) << list(seen);
        EXPECT_LT(heardAfter, 0.05f);

        const BoundaryManager& borders = *links.hole().HoleBoundaryManager;
        const Vec3 water = find(round.cup, [&](const Vec3& place) {
            for (float turn = 0; turn < 360; turn += 45)
                if (borders.CheckPointInHazard(place + rotation(turn, engine::up) * Vec3(0, 0, 40)) < 0) return false;
            return true;
        });
        round.ball.placeBallAtPosition(ProposedRound::onGround(round.cup));
        shoot(water, SwingShotType::NORMAL);
        EXPECT_TRUE(seen.contains("waterEffectController")) << list(seen);
        EXPECT_TRUE(seen.contains("watersplashEffectController")) << list(seen);
        // The water shot may leave the ball's node switched off, and the next pass needs it
        // active.
        round.ball.node().setActive(true);
    }
    // Covers the shots of both passes, because shoot resets heardAfter but not loudest. Samples
    // that reach 1 would be at full scale.
    EXPECT_LT(loudest, 1);

    // Seconds later all is as before.
    for (int i = 0; i < 60 * 8; ++i) links.world.frame();
    seen.clear();
    // Called just to gather names into the emptied set. The launch time of 0 matters only for
    // heardAfter, which is not read any more.
    frame(0);
    EXPECT_EQ(list(seen), "");
}

TEST_F(ShotEffectsTest, AResultIsCelebratedAtThePinAndWhoWaitsIsCalled) {
    auto& effects = *EffectsController::current();
    const std::pair<HoleResult, const char*> results[] = {{HoleResult::Bogey, "bogeyEffectController"},
                                                          {HoleResult::Par, "parEffectController"},
                                                          {HoleResult::Birdie, "birdieEffectController"},
                                                          {HoleResult::Eagle, "eagleEffectController"},
                                                          {HoleResult::DoubleEagle, "doubleEagleEffectController"},
                                                          {HoleResult::HoleInOne, "holeInOneEffectController"}};
    for (const auto& [result, effect] : results) {
        SCOPED_TRACE(effect);
        seen.clear();
        bool hasBeam = false;
        const double start = links.world.time.game;
        // shoot is not used here, so the time of the first sound has to be reset by hand for each
        // result.
        heardAfter = 100;
        const Promise<> ended = effects.playShotResultEffect(result, nullptr, engine::forward, [&] { hasBeam = true; });
        // Checked before any frame has passed: the callback must have run within the call.
        EXPECT_TRUE(hasBeam);
        frame(start), frame(start), frame(start);
        // Equality, not just containment: the effect of the previous result must have ended before
        // this one was begun, which the wait for its promise ensures.
        EXPECT_EQ(list(seen), std::string(effect) + " ");
        EXPECT_LT(glm::distance(effects.node().child(effect)->position(), round.cup), 0.01f);
        EXPECT_LT(heardAfter, 0.05f);
        while (ended.isPending() && links.world.time.game < start + 12) frame(start);
        EXPECT_TRUE(ended.isResolved());
    }
    const Promise<> last = effects.playShotResultEffect(HoleResult::Birdie, nullptr, engine::forward, nullptr);
    links.world.frame();
    // Loaded while the birdie effect is one frame old. The controller must survive the load, end
    // the effect and resolve the promise.
    ASSERT_TRUE(links.load("heron", 5));
    ASSERT_EQ(EffectsController::current(), &effects);
    EXPECT_TRUE(last.isResolved());
    EXPECT_FALSE(effects.node().child("birdieEffectController")->get<GenericPSEffect>()->isPlaying())
        << "the next hole has begun";
    const Promise<> ended = effects.playGenericBallInHoleEffect(HoleResult::Par);
    links.world.frame();
    effects.node().destroy();
    links.world.frame();
    EXPECT_TRUE(ended.isResolved()) << "whoever waits for a hole that is left must go on";
}

namespace {

// A real ball, and a list of what begins (+) and ends (-) in each frame of its shots: sounds with their volume,
// effects, trails, marks.
struct ShotListTest : testing::Test {
    PlayedHole game;
    Ball& ball = *game.player->ball;
    SampleMode& mode = Node::create("Mode").add<SampleMode>();
    Node& view = Node::create("View");
    Object owner;
    bool isStopped = false;
    // How often each source had played when changes last looked. A source that is not yet in the
    // map counts as 0, so its first play is noticed.
    std::map<const AudioSource*, int> plays;
    std::set<std::string> shown;

    void SetUp() override {
        game.world.part<SoundDevice>().open(SoundDevice::Output::Memory);
        Blueprint::load(game.world, "Common/Sounds")->instantiate();
        GolfGameSounds::registerGolfGameSounds();
        mode.golfer = game.player.get();
        PlayParts::current().modes = mode;
        ASSERT_TRUE(game.load("heron", 4));
        CourseParts::current().cameras = view.add<SampleView>();
        ball.setTrailProperties(TrailHandleMethod::FollowBall, TrailType::Player);
        game.teeUp();
        // Other balls may stop as well, so only this one counts, and "|=" keeps a later stop of
        // another ball from clearing the flag.
        Ball::events().onBallStopped.subscribe(&owner, [this](Ball& stopped) { isStopped |= &stopped == &ball; });
    }

    // Names what can be seen at this moment. Several things of one kind give one name, so a second
    // dent adds nothing to the list and only the first and the last of a kind show up as changes.
    std::set<std::string> whatIsShown() {
        std::set<std::string> now;
        for (GenericPSEffect* effect : EffectsController::current()->node().findAllBelow<GenericPSEffect>())
            if (effect->isPlaying()) now.insert(effect->node().name());
        if (ClubTrails::of(ball)->isPlaying()) now.insert("club's trail");
        const auto* trail = ball.node().findBelow<SmoothRendererBase>();
        // An enabled trail with a single point has no length yet and is not counted.
        if (trail && trail->isEnabled() && trail->points().size() > 1) now.insert("trail");
        for (const BallTraces* traces : BallTraces::all(game.world)) {
            if (!traces->dents.empty()) now.insert("mark");
            for (const auto& line : traces->lines)
                now.insert(line.kind == BallTraces::Line::Kind::dew ? "line in the dew" : "track in sand");
        }
        return now;
    }
    // The ball has three takes of each sound, and its level varies a little.
    static std::string heard(const AudioSource& source) {
        const std::string& name = source.clip()->name;
        if (name.starts_with("ball/")) return name.substr(0, name.find('-'));
        return name + "=" + std::to_string(std::lround(source.volume() * 100)) + "%";
    }
    // Returns what is new since the last call and makes the present state the one to compare with
    // next, so each call uses up its changes. Sounds come first, then beginnings, then ends, each
    // with a leading space; no change gives an empty text.
    std::string changes() {
        std::string text;
        for (const AudioSource* source : game.world.findAll<AudioSource>())
            if (std::exchange(plays[source], source->plays()) != source->plays()) text += " " + heard(*source);
        std::set<std::string> now = whatIsShown();
        for (const auto& name : now)
            if (!shown.contains(name)) text += " +" + name;
        for (const auto& name : shown)
            if (!now.contains(name)) text += " -" + name;
        shown = std::move(now);
        return text;
    }

    // Until the ball lies, and 12 seconds longer. A line for each frame in which something changes.
    std::string watch(SwingShotType swing, const std::function<void()>& launch) {
        view.setPosition(ball.position());
        // Marks of an earlier shot would already be in shown, and then the first mark of this one
        // would not be listed as new.
        ball.node().findBelow<BallGroundTrailHandler>()->removeAllGroundTrails();
        SwingEvents::current().onSwing(ball, swing);
        // The result is dropped on purpose: it takes the state before the launch as the base, so
        // that only what comes from launch() on is listed.
        changes();
        isStopped = false;
        launch();
        std::string text;
        // after grows by one per frame once the ball has stopped, which gives the 720 frames of
        // the 12 seconds. The limit of 3600 frames ends the loop for a ball that does not stop,
        // and the check below then fails.
        for (int frame = 0, after = 0; frame < 60 * 60 && after < 60 * 12; ++frame, after += isStopped) {
            // Asked before the frame is run, so the first line holds what launch() itself has
            // begun. The first character is the leading space of changes.
            if (const std::string changed = changes(); !changed.empty()) text += changed.substr(1) + "\n";
            game.world.frame();
        }
        EXPECT_TRUE(isStopped);
        return text;
    }

    std::shared_ptr<ShotSetupDataModel> setUp(const Vec3& aim, float power) {
        auto setup = std::make_shared<ShotSetupDataModel>(*game.player->shotSetupData);
        setup->aimPosition = aim;
        setup->playerParameters = {};
        setup->playerParameters.power =
            power * FlightComputer::POWER_NORMALIZER *
            FlightComputer::getEstimatedPowerToReachAimer(*setup, ball.position(), aim, 1, 20, {});
        return setup;
    }
    // Played, and then from its record: the same list.
    std::string play(SwingShotType swing, const std::shared_ptr<ShotSetupDataModel>& setup) {
        mode.isShownAgain = false;
        const std::string played = watch(swing, [&] {
            ball.lockInShot(setup, SimType::SimRecord);
            ball.launchBallSim();
            ball.launch();
        });
        // Fetched before the ball is placed and launched again, since the replay needs the record
        // of the shot just played.
        const auto record = ball.shotRecorder->replay;
        mode.isShownAgain = true;
        // The replay must begin where the shot did, not where the ball came to rest, because watch
        // puts the view at the ball's position.
        ball.placeBallAtPosition(record->getFirstSnapshot()->position);
        game.world.frame();
        EXPECT_EQ(watch(swing, [&] { ball.launchFromReplayData(setup, record); }), played);
        return played;
    }
};

}

TEST_F(ShotListTest, WhatBeginsAndEndsWithAShotIsTheSameFromItsRecord) {
    // Both are taken while the ball is still on the tee; later places are measured from the cup
    // back along this direction.
    const Vec3 cup = ball.holePosition, toTee = normalized(ball.position() - cup);
    // The expression must match the whole list, line by line. "[+]" is a literal plus, and
    // "(ball/grass\n)*" leaves the number of further bounces open.
    EXPECT_THAT(play(SwingShotType::PERFECT, setUp(game.player->shotSetupData->aimPosition, 1)),
                testing::MatchesRegex("ball/drive play/perfect=50% [+]club's trail [+]perfectShotEffectController\n"
                                      "crowd/cheer=50%\n-perfectShotEffectController\n"
                                      "ball/grass [+]mark\n(ball/grass\n)*[+]line in the dew\n-club's trail\n"));

    game.putBall(ProposedRound::onGround(cup + toTee * 200.0f));
    const Vec3 green = ProposedRound::onGround(cup + toTee * 12.0f);
    game.aimAt(green);
    EXPECT_THAT(play(SwingShotType::GREAT, setUp(green, 1)),
                testing::MatchesRegex("ball/iron\n[+]trail\ncrowd/clap=50%\nball/(grass|green) [+]mark\n"
                                      "(ball/(grass|green)\n)*[+]line in the dew\n-trail\n"));

    game.putBall(ProposedRound::onGround(cup + toTee * 5.0f));
    game.aimAt(cup);
    std::shared_ptr<ShotSetupDataModel> putt;
    // Tries 0.8, 0.9 and so on of the estimated power, each in an immediate simulation without
    // moving the ball, and keeps the first putt that drops. If none does, the last one is played
    // and the checks for the cup fail.
    for (float power = 0.8f; power < 3; power += 0.1f) {
        putt = setUp(cup, power);
        BallSimConfig config = ball.setupBallSimConfig(*putt, SimType::SimRecord);
        if (SimulationManager::instance()->simulateImmediately("try", config, putt, ball.position(), cup)->isSunk())
            break;
    }
    EXPECT_THAT(play(SwingShotType::NORMAL, putt),
                testing::MatchesRegex("ball/putt\n[+]trail\n([+]line in the dew\n)?(ball/rim\n)*"
                                      "ball/cup\n-trail\n"));
    EXPECT_TRUE(ball.shotResultsData->isBallInCup);
    for (const AudioSource* source : game.world.findAll<AudioSource>())
        EXPECT_TRUE(!source->isPlaying() || source->isLooping()) << source->clip()->name;  // water and birds stay
}

// Moves the ball by hand through sand with a hop in the middle and checks that its track is broken
// there, and then how the track fades. No flight is simulated, so the launch and stop events are
// raised by the test itself.
TEST_F(ShotListTest, WhereTheBallHopsInSandItsTrackHasAGap) {
    const Vec3 sand = ShotEffectsTest::find(ball.holePosition, [](const Vec3& place) {
        // Six points 9 feet around must be bunker, which leaves room for the 14 feet of the track,
        // 7 to each side.
        for (float turn = 0; turn < 360; turn += 60)
            if (GolfPhysicsUtils::GetTerrainBelowPosition(
                    ProposedRound::onGround(place + rotation(turn, engine::up) * Vec3(0, 0, 9))) != TerrainType::Bunker)
                return false;
        return true;
    });
    ball.placeBallAtPosition(sand);
    Ball::events().onBallLaunch(ball);
    constexpr float step = 0.05f, hopFrom = -1, hopTo = 2;  // feet
    for (float along = -7; along < 7; along += step) {
        const bool isHopping = along > hopFrom && along < hopTo;
        // Rolling, the ball's centre is one radius above the ground; from -1 to 2 it is a foot
        // higher and must leave no track.
        ball.node().setPosition(ProposedRound::onGround(sand + Vec3(along, 0, 0)) +
                                Vec3(0, ball.getRadius() + (isHopping ? 1.0f : 0.0f), 0));
        game.world.frame();
    }
    int tracks = 0;
    for (const BallTraces* traces : BallTraces::all(game.world))
        for (const auto& line : traces->lines) {
            if (line.kind != BallTraces::Line::Kind::sand) continue;
            ++tracks;
            const float from = line.points.front().x - sand.x, to = line.points.back().x - sand.x;
            // A line may end before the hop or begin after it, with one step of 0.05 as tolerance
            // because the ball is placed only at such intervals. A line that bridged the hop would
            // run from about -7 to 7 and fail both conditions.
            EXPECT_TRUE(to <= hopFrom + step || from >= hopTo - step) << from << " to " << to;
        }
    EXPECT_EQ(tracks, 2);

    // Lets the seconds pass first and then returns the highest opacity among the sand lines, or 0
    // if there are none left.
    auto strongestAfter = [&](int seconds) {
        for (int i = 0; i < 60 * seconds; ++i) game.world.frame();
        float strongest = 0;
        for (const BallTraces* traces : BallTraces::all(game.world))
            for (const auto& line : traces->lines)
                if (line.kind == BallTraces::Line::Kind::sand) strongest = std::max(strongest, line.opacity);
        return strongest;
    };
    Ball::events().onBallStopped(ball);
    const float faded = strongestAfter(12);
    EXPECT_NEAR(faded, 0.5f, 0.1f);
    // A second shot without any movement. If its events restarted the fading from full strength,
    // the track would be stronger after 11 seconds than the value already reached.
    Ball::events().onBallLaunch(ball);
    Ball::events().onBallStopped(ball);
    EXPECT_LE(strongestAfter(11), faded) << "what has faded does not come back";
}

// The second play starts 3 seconds after the first stop and is checked 3 seconds later. A
// switch-off left over from the first stop that falls due within those 6 seconds would end the new
// trail. After the last stop the same time must be enough to switch the node off.
TEST_F(ShotListTest, SmokeOfADriveDoesNotEndTheNextDrivesTrail) {
    ClubTrails& trails = *ClubTrails::of(ball);
    auto pass = [&](int seconds) {
        for (int i = 0; i < 60 * seconds; ++i) game.world.frame();
    };
    trails.play(ClubType::Driver);
    pass(1);
    trails.stop();
    pass(3);
    trails.play(ClubType::Driver);
    pass(3);
    EXPECT_TRUE(trails.isPlaying());
    trails.stop();
    pass(6);
    EXPECT_FALSE(trails.fireTrailPS->node().isActive());
}

}
