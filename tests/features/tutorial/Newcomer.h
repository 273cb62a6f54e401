#pragma once
#include <deque>

#include "../../app/GameStart.h"
#include "../../play/Finger.h"
#include "analytics/AnalyticsService.h"
#include "engine/blueprint/States.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/tutorial/play/TutorialGameModeController.h"
#include "features/tutorial/play/TutorialStates.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/TutorialBox.h"

namespace Game {

// What can go wrong with a shot, beside the way that the hand shows.
struct ShotMistake {
    const char* name = "";
    float length = 1, turn = 0;  // times as far, and so many radians aside
    bool isNeedleBeside = false;
};

// Somebody who has never played, with the whole game in their hands. They read what is written, then do what the hand
// shows them.
class Newcomer {
public:
    static constexpr double timeToRead = 2;  // seconds, for each box
    enum class Moment { Elsewhere, Intro, Swing, Putt, End, Match, Menu };

    Newcomer(engine::Peer& server, const std::filesystem::path& data,
             std::shared_ptr<engine::Device> device = engine::plainDevice())
        : start(server, data, std::move(device)) {}
    explicit Newcomer(engine::World& running) : start(running) {}  // takes it out of somebody's hands
    void begin() {
        start.begin();
        start.runUntil([] { return ServiceLocator::instance() != nullptr; });
        dynamic_cast<AnalyticsService&>(getService<AnalyticsServiceApi>())
            .posted.subscribe(recorder.get(), [this](const AnalyticsEvent& event) { recorder->take(event); });
    }

    Moment now() const {
        if (start.isInMenu()) return Moment::Menu;
        if (!start.isPlaying()) return Moment::Elsewhere;
        if (dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode()))
            return Moment::Match;
        GameState* state = GameStateManager::instance()->getCurrentState();
        if (dynamic_cast<TutorialIntroState*>(state)) return Moment::Intro;
        if (dynamic_cast<TutorialEndState*>(state)) return Moment::End;
        return finger.canSwing() ? Moment::Swing : finger.canPutt() ? Moment::Putt : Moment::Elsewhere;
    }

    // Does what there is to do until that is true, and then drops everything, a pulled ball as well. False when it
    // takes longer.
    bool playsUntil(std::function<bool()> isTrue, double atMost = 120) {
        return finger.until(isTrue, atMost, [this] { act(now()); });
    }
    bool reaches(Moment moment) {
        return playsUntil([&] { return now() == moment; });
    }

    void run(double seconds) {
        for (const double end = start.world.time.real + seconds - 1e-6; start.world.time.real < end;) frame();
    }
    void read() { run(timeToRead); }
    void tap(engine::Vec2 place = {300, 300}) { swipe(place, place); }
    void swipe(engine::Vec2 from, engine::Vec2 to) {
        finger.touch(engine::InputKind::PointerDown, from);
        run(0.1);
        finger.touch(engine::InputKind::PointerMove, to);
        run(0.1);
        finger.touch(engine::InputKind::PointerUp, to);
        run(0.1);
    }
    static inline const std::vector<ShotMistake> swings{{"short", 0.6f}, {"far", 1.2f}, {"needle", 1, 0, true}};
    static inline const std::vector<ShotMistake> putts{
        {"hard", 1.6f}, {"soft", 0.75f}, {"beside", 1, 1}, {"needle", 1, 0, true}};
    // From here on the newcomer makes each of these mistakes once before doing it right.
    void beClumsy() {
        swingsToMiss.assign(swings.begin(), swings.end());
        puttsToMiss.assign(putts.begin(), putts.end());
    }

    void pull(const BallPullUI& meter, engine::Vec2 way) {
        finger.take(meter);
        for (int i = 1; i <= 20; ++i) finger.pullTo(way * (float(i) / 20));
        run(0.3);
    }
    void followTheHand(const BallPullUI& meter, const ShotMistake& but = {}) {
        read();
        pullAsShown(meter, but);
        read();
        waitToLetGo(meter, but);
        finger.letGo();
    }
    void pullAsShown(const BallPullUI& meter, const ShotMistake& but = {}) {
        const engine::Vec2 way = handWay(meter) * but.length;
        const float cosine = std::cos(but.turn), sine = std::sin(but.turn);
        pull(meter, {way.x * cosine - way.y * sine, way.x * sine + way.y * cosine});
    }
    void waitToLetGo(const BallPullUI& meter, const ShotMistake& but = {}) {
        const bool isPulledRight = but.length == 1 && but.turn == 0;
        if (but.isNeedleBeside)
            finger.waitForNeedleBeside(meter);
        else if (isPulledRight)
            waitForSign(meter);
        else if (dynamic_cast<const PuttingUI*>(&meter))  // a swing has no needle then
            finger.waitForNeedle(meter);
    }
    // A putt has a ring that says when, a swing its flag.
    void waitForSign(const BallPullUI& meter) {
        if (!seen(meter, "ring")) return finger.waitForNeedle(meter);
        while (!isRingLit(meter)) frame();
    }
    static bool isRingLit(const BallPullUI& meter) {
        const engine::Element* ring = seen(meter, "ring");
        return ring && ring->node().get<engine::States>()->current() == "now";
    }
    // How far the hand that shows the way goes from the ball, watched for one of its rounds. None when there is no
    // hand.
    engine::Vec2 handWay(const BallPullUI& meter) {
        constexpr double round = 1.7;
        engine::Vec2 furthest(0);
        for (const double end = start.world.time.real + round; start.world.time.real < end; frame())
            if (const engine::Element* hand = seen(meter, "hand"))
                if (glm::length(hand->anchoredPosition()) > glm::length(furthest)) furthest = hand->anchoredPosition();
        return furthest;
    }

    bool hasResult() const { return start.button(LayerType::Screen, "nextButton"); }  // of the match

    // An element of the interface by its name, when it is to be seen.
    static const engine::Element* seen(const Component& view, std::string_view name) {
        for (const engine::Element* element : view.node().findAllBelow<engine::Element>())
            if (element->node().name() == name && element->node().isActiveInTree()) return element;
        return nullptr;
    }
    // What the box says that is shown; empty without one.
    std::string box() const {
        std::string text;
        for (const TutorialBox* box : start.world.findAll<TutorialBox>())
            if (box->node().isActiveInTree()) text = box->node().findBelow<engine::Label>()->text();
        return text;
    }
    static const Ball* ball() {
        const auto* mode = dynamic_cast<const TutorialGameModeController*>(GameModeManager::getCurrentGameMode());
        return mode && mode->getGolfer() ? mode->getGolfer()->ball.get() : nullptr;
    }
    static bool isBallInCup() { return ball() && ball()->shotResultsData->isBallInCup; }

    struct Recorder : engine::Object {
        std::vector<std::string> steps;  // of the tutorial, with the number of tries where it is told
        void take(const AnalyticsEvent& event) {
            if (!event.eventName.starts_with("ftue")) return;
            const AnalyticsValue *what = event.parameters.get("WHAT"), *tries = event.parameters.get("TRIES");
            steps.push_back(what->asText());
            if (tries) steps.back() += " " + tries->asText();
        }
    };
    std::shared_ptr<Recorder> recorder = std::make_shared<Recorder>();
    GameStart start;
    Finger finger{start.world, [this] { start.world.frame(); }};

private:
    void act(Moment moment) {
        switch (moment) {
            case Moment::Intro:
            case Moment::End: return read(), tap();
            case Moment::Match:
                if (hasResult()) return read(), void(start.press(LayerType::Screen, "nextButton"));
                return frame(), void(finger.play());
            case Moment::Swing: return followTheHand(*start.world.find<FullSwingUI>(), next(swingsToMiss));
            case Moment::Putt: return followTheHand(*start.world.find<PuttingUI>(), next(puttsToMiss));
            default: return frame();
        }
    }
    void frame() { finger.wait(1); }
    static ShotMistake next(std::deque<ShotMistake>& mistakes) {
        if (mistakes.empty()) return {};
        const ShotMistake first = mistakes.front();
        mistakes.pop_front();
        return first;
    }
    std::deque<ShotMistake> swingsToMiss, puttsToMiss;
};

}
