#pragma once
#include "Finger.h"
#include "PracticeRound.h"
#include "debug/TestSinglePlayerGameModeController.h"
#include "engine/log/Log.h"

namespace Game {

struct HoleToTry {
    const char* course;
    int hole, par;
};
inline constexpr HoleToTry par3{"whisper", 3, 3}, par4{"whisper", 1, 4}, par5{"heron", 4, 5};

// A round that is played by touches. What happens in it is noted.
struct TouchedRound : PracticeRound {
    LogCapture log;
    std::function<void()> inEachFrame;
    double frameTook = 0;  // the last one, in seconds
    Finger finger{world, [this] {
                      frameTook = stepTimed(world);
                      if (inEachFrame) inEachFrame();
                  }};
    std::vector<std::string> story;  // states and camera cuts in their order
    std::vector<Vec3> rests;         // where balls have stopped
    int launches = 0;

    template <class... Settings>
    explicit TouchedRound(Settings&&... settings) : PracticeRound(std::forward<Settings>(settings)...) {
        GameState::events().stateChanged.subscribe(&managers, [this](GameState*, GameState& to) {
            story.push_back(to.text().substr(0, to.text().find(':')));
        });
        eventBus().Subscribe<CameraCutToSequenceEvent>(&managers, [this](const CameraCutToSequenceEvent& cut) {
            if (cut.cutCameraSequence) story.push_back("film " + cut.cutCameraSequence->name());
        });
        Ball::events().onBallStopped.subscribe(&managers, [this](Ball& ball) { rests.push_back(ball.position()); });
        Ball::events().onBallLaunch.subscribe(&managers, [this](Ball&) { ++launches; });
    }

    bool enter(const HoleToTry& hole) {
        auto opened = open(hole.course, hole.hole, hole.par);
        return runUntil([&] { return !opened.isPending(); }) && opened.isResolved();
    }
    bool isHoled() { return inState<PracticeResultState>(); }
    // Behind the result: on to the next hole, or to the same one again.
    enum class To { nextHole, sameHole };
    bool tapOn(To where) {
        const auto* result = world.find<PracticeResultStateUI>();
        if (!result || !runUntil([&] { return result->doneShowing; }, 1)) return false;
        for (auto* button : result->node().findAllBelow<Button>())
            if (button->node().name() == (where == To::nextHole ? "nextButton" : "quietButton"))
                return finger.tap(Element::on(button->node())), true;
        return false;
    }
    // False when there is no tee to play from.
    bool goOn(To where) {
        return tapOn(where) && runUntil([&] { return finger.canAim(); }, 20);
    }
    bool waitForTurn() {
        return runUntil([&] { return finger.canAim() || finger.canSwing() || finger.canPutt() || isHoled(); });
    }
    // Plays one shot, and waits until the next one can be played.
    void playShot() {
        if (finger.canPutt()) {
            finger.putt();
        } else {
            if (finger.canAim()) finger.shoot();
            for (int i = 0; i < 600 && !finger.canSwing(); ++i) finger.wait(1);
            finger.swing();
        }
        for (int i = 0; i < 4000 && !finger.canAim() && !finger.canPutt() && !isHoled(); ++i) finger.wait(1);
    }
    std::string playHole() {
        std::string shots;
        for (int shot = 0; shot < 12 && waitForTurn() && !isHoled(); ++shot) {
            playShot();
            shots += std::to_string(mode()->getGolfer()->ball->distanceToHole()) + " ft left\n";
        }
        return shots;
    }
};

}
