/*
 * Plays the same hole twice by touches, once alone and once with a computer golfer thinking beside
 * it, and compares the records. play() sets up the round, starts an Opponent if asked to, and
 * collects a text per frame and a replay per stopped ball. The Opponent starts its next thought as
 * soon as one is answered, so it keeps working during the player's shots. The first test compares
 * all frames and flights under a manual clock, the second only the flights under a clock that runs
 * on with each look.
 */
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/sound/AudioSource.h"
#include "play/TouchedRound.h"
#include "play/computer/CPUGolferController.h"
#include "presentation/effects/Flag.h"

// Somebody plays a hole by touches while a computer golfer thinks about the same one.
namespace Game {

namespace {

// A device on which thinking takes its time: the clock moves on whenever it is looked at.
class BusyClock final : public Clock {
public:
    Instant utc() const override { return frames.utc(); }
    // Each look adds a tenth of a millisecond that is never taken back, so 1000 looks cost 0.1 s
    // even within one frame. The counter is mutable because looking is const, and atomic so that
    // several threads may look at once.
    double monotonic() const override { return frames.monotonic() + ++looks * 0.0001; }
    void frameStarts(float elapsed) override { frames.frameStarts(elapsed); }

private:
    ManualClock frames;
    mutable std::atomic<int> looks = 0;
};

class Opponent : public Object {
public:
    // Has its own golfer, ball and clubs, and takes over only the inventory ball, the cup and the
    // place of the player's ball. Thinking starts last, when all of these are set.
    Opponent(const Golfer& player, const HoleToTry& hole) : hole(hole) {
        golfer = Node::create("opponent").add<Golfer>();
        golfer->ball = Ball::createDefaultBall();
        golfer->ball->node().setParent(&golfer->node());
        golfer->inventoryBall = player.inventoryBall;
        golfer->clubBag = ClubFactory::createClubBag(PlayedHole::beginnersBag(), *golfer);
        golfer->ball->holePosition = player.ball->holePosition;
        golfer->ball->placeBallAtPosition(player.ball->position());
        computer = golfer->node().add<CPUGolferController>();
        think();
    }
    int thoughts = 0;

private:
    // One hole after the other, as long as the player is busy.
    void think() {
        // The strokes asked for go round in fours, from one below par to two above: 3, 4, 5, 6 and
        // again 3 on a par 4.
        auto context = std::make_shared<ShotContext>(ShotContext::AiRules::DESIRED_STROKES,
                                                     ShotContext::CourseParams{hole.course, hole.hole, hole.par, 0, 0},
                                                     0, 15.0f, nullptr, hole.par - 1 + thoughts % 4, -1.0f, -1.0f);
        auto next = [this](const CPUGolferSimToScore::Shots&) {
            ++thoughts;
            // Posted instead of called, so that a new search doesn't start inside the answer of
            // the old one. The Ref is tested because the opponent may be gone by the time the task
            // runs.
            golfer->world().post([self = Ref<Opponent>(this)] {
                if (self && self->computer) self->think();
            });
        };
        // Takes the same callback for success and failure, so a missed score doesn't end the
        // thinking.
        computer->simulateToScore(std::move(context), next, next);
    }
    HoleToTry hole;
    Ref<Golfer> golfer;
    Ref<CPUGolferController> computer;
};

enum class Company { None, Thinking };
struct Played {
    std::vector<std::string> frames;   // what the player sees and hears
    std::vector<std::string> flights;  // as they were recorded
    int thoughts = 0;
};

// Puts the state into one text, so that two frames can be compared as strings and a difference can
// be read in the failure. Camera, club sign and sounds are added only when present, so their
// absence shows as well.
std::string frameOf(TouchedRound& round) {
    const Golfer& player = *round.mode()->getGolfer();
    const Flag& flag = *Flag::current();
    std::string text = "ball " + writeJson(player.ball->position()) + " club " +
                       std::string(player.selectedClub ? enumText(player.selectedClub->clubType) : "none") + " flag " +
                       (flag.IsVisible() ? "stands " : "is out ") + writeJson(flag.node().position()) +
                       writeJson(flag.node().localAngles());
    if (const Node* eye = GolfCameraManager::instance()->CurrentCameraTransform())
        text += " eye " + writeJson(eye->position()) + writeJson(eye->forward()) +
                std::to_string(GolfCameraManager::instance()->CurrentCameraFOV());
    if (auto* aiming = round.world.find<AimingStateUI>())
        for (Label* label : aiming->clubIndicator->node().findAllBelow<Label>()) text += " sign " + label->text();
    for (AudioSource* source : round.world.findAll<AudioSource>())
        if (source->isPlaying())
            text += " sound " + source->clipName().path + " " + std::to_string(source->plays()) + " " +
                    std::to_string(source->volume());
    return text;
}

Played play(const HoleToTry& hole, Company company, std::shared_ptr<Clock> clock) {
    TouchedRound round(plainDevice(), nullptr, std::move(clock));
    Blueprint::load(round.world, "Common/Sounds")->instantiate();
    EXPECT_TRUE(round.enter(hole));
    Played played;
    Ball::events().onBallStopped.subscribe(
        &round.managers, [&](Ball& ball) { played.flights.push_back(writeJson(*ball.shotRecorder->replay)); });
    // Declared after the round and therefore destroyed before it, while the world of its golfer
    // still exists.
    std::optional<Opponent> opponent;
    if (company == Company::Thinking) opponent.emplace(*round.mode()->getGolfer(), hole);
    // Set only now, so that both runs begin their list at the same point and the frames of
    // entering the hole don't count.
    round.inEachFrame = [&] { played.frames.push_back(frameOf(round)); };
    for (int shot = 0; shot < 8 && round.waitForTurn() && !round.isHoled(); ++shot) round.playShot();
    EXPECT_TRUE(round.isHoled());
    played.thoughts = opponent ? opponent->thoughts : 0;
    return played;
}

}

TEST(ComputerGolferAsCompany, LeavesThePlayersRoundAsItIs) {
    const Played alone = play(par4, Company::None, std::make_shared<ManualClock>()),
                 beside = play(par4, Company::Thinking, std::make_shared<ManualClock>());
    // Without this, an opponent that never got to think would pass the comparisons below.
    EXPECT_GT(beside.thoughts, 2);
    EXPECT_EQ(beside.flights, alone.flights);
    // Stops the test at unequal lengths, as the loop uses the same index for both lists.
    ASSERT_EQ(beside.frames.size(), alone.frames.size());
    for (std::size_t i = 0; i < alone.frames.size(); ++i) ASSERT_EQ(beside.frames[i], alone.frames[i]) << "frame " << i;
}

TEST(ComputerGolferAsCompany, BendsNoFlightWhereTimeIsShort) {
    // Each round gets a clock of its own, so looks from the first can't shift the second.
    const Played alone = play(par3, Company::None, std::make_shared<BusyClock>()),
                 beside = play(par3, Company::Thinking, std::make_shared<BusyClock>());
    EXPECT_GT(beside.thoughts, 0);
    EXPECT_EQ(beside.flights, alone.flights);
}

}
