/*
 * Plays one hole by touch and keeps the whole screen at chosen moments. renderRound builds the
 * round, waits through the opening film, and then for each shot aims, swings and lets the ball
 * come to rest; a hook in each frame watches the ball and takes the pictures of flight and result.
 * On the first shot helpers put other views over the same round, and each has to leave it ready to
 * be aimed again, because the shot goes on after them.
 */
#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Played.h"
#include "Texts.h"

#include "../../tests/physics/course/AllHoles.h"
#include "../../tests/play/TouchedRound.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/random/Random.h"
#include "features/clubs/ChatMessage.h"
#include "features/h2h/match/MatchChat.h"
#include "models/HoleResult.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "play/input/AimMarks.h"
#include "play/states/WaitForGameCompleteState.h"
#include "play/ui/AimSwingStateUI.h"
#include "play/ui/DecrementController.h"
#include "play/ui/PlacementMeter.h"
#include "play/ui/PlayerHudElementController.h"

using namespace engine;
using namespace Game;

namespace {

// Somebody who tries to reach too far.
void aimBeyondReach(TouchedRound& round, PictureAlbum& album) {
    Finger& finger = round.finger;
    const Vec3 ball = round.mode()->getGolfer()->ball->position(), aim = TargetAimer::current()->Position();
    auto moveTo = [&](InputKind kind, const Vec3& place) {
        finger.touch(kind, finger.pixelsOf(place));
        finger.wait(2);
    };
    moveTo(InputKind::PointerDown, aim);
    // Ten steps of 1.5 percent end 15 percent beyond the aim: with the aim 200 feet away, the
    // finger goes 3 feet at a time to 230.
    for (int i = 1; i <= 10; ++i) moveTo(InputKind::PointerMove, aim + (aim - ball) * (0.015f * float(i)));
    finger.wait(20);
    album.take("beyond");
    // Back to where it began before the finger lifts, or the shot would be left with the stretched
    // aim.
    moveTo(InputKind::PointerMove, aim);
    moveTo(InputKind::PointerUp, aim);
}

// What beginners are told, then the window for the ball's spin.
void prepareBall(TouchedRound& round, PictureAlbum& album) {
    auto& view = *round.world.find<AimSwingStateUI>();
    view.showAimSwingStateStatusMessage(translate("game", "message.wind-to-the-right", {{"feet", "25"}}));
    round.finger.wait(30);
    album.take("told");
    view.handleBallAdjustPress(true);
    view.getShotAdjustWindow()->ballSpinAdjustController->setReplayForwardSpin(0.3f);
    round.finger.wait(30);
    album.take("spin");
    view.handleBallAdjustPress(false);
    round.finger.wait(30);
}

// What a match would show around the same view.
void playAgainstSomebody(TouchedRound& round, PictureAlbum& album) {
    UILayer& layer = *UIManager::instance()->getUILayer(LayerType::Gameplay);
    Node& match = Blueprint::load(round.world, "Samples/Match")->instantiate(&layer.node());
    // Each element gets 12 seconds more than the one before, 6 and then 18, so that the clocks
    // show different times.
    int seconds = 6;
    for (auto* hud : match.findAllBelow<PlayerHudElementController>()) {
        (void)hud->setUserInfo(hud->isOpponent ? "robin" : "marta", hud->isOpponent ? 12040 : 310);
        hud->setMaxShotsAllowed(6);
        hud->setNumShots(hud->isOpponent ? 6 : 2);
        hud->setTimer(TimeUtil::gameTimeNow() + std::chrono::seconds(seconds), 20);
        seconds += 12;
    }
    ChatMessage said(std::make_shared<PreCannedTextChatItem>("chat-text-1"));
    said.id = 1, said.sender.id = "robin";
    match.findAllBelow<H2HChatBubble>(Inactive::Include)[1]->showNewMessageInList({said}, "regulation");
    auto& place = *match.findBelow<PlacementMeter>();
    place.setNumPayers(20), place.setMinPlacementRank(8), place.setCurrentRank(3);
    auto& used = *match.findBelow<DecrementController>();
    auto ball = std::make_shared<BallProgressionItem>();
    ball->refillType = RefillType::refillable;
    InventoryBall left;
    left.ballId = "dewdrop", left.quantity = 11, left.config = ball;
    used.setBallInventoryItem(left);
    used.showDecrement({}, true);
    round.finger.wait(60);
    album.take("match");
    // The longest that can stand there.
    for (auto* hud : match.findAllBelow<PlayerHudElementController>()) {
        hud->setMaxShotsAllowed(hud->isOpponent ? 128 : 999);
        hud->setNumShots(128);
        (void)hud->setUserInfo(hud->isOpponent ? "robin" : "marta", 1234567);
    }
    place.setNumPayers(1000), place.setMinPlacementRank(500), place.setCurrentRank(888);
    round.finger.wait(60);
    album.take("long");
    // The match hangs in the layer that the round itself uses, so it has to go before play
    // continues.
    match.destroy();
}

struct Watch : WaitForGameCompleteState {
    // The state must not end by itself before its picture is taken; watchSomebody leaves it
    // through gotoPreAimState.
    bool isWaitComplete() const override { return false; }
};

// Another player, who has just played a shot.
void watchSomebody(TouchedRound& round, PictureAlbum& album) {
    auto& states = *GameStateManager::instance();
    auto& watch = states.createGameState<Watch>(round.mode());
    watch.getWatchModeUI()->afterLoad();
    // The player's own golfer plays the part of the other one, so no second golfer is needed.
    Golfer& watched = *round.mode()->getGolfer();
    watch.setWatchData(0, "", &watched, 0, 0);
    states.setGameState(watch);
    round.finger.wait(180);  // until it is light again
    watch.getWatchModeUI()->setWatchInfo({.userId = "", .name = "Wilhelmina Ann"});
    round.mode()->raiseShotResultsComplete(*watched.ball, HoleResult::Par, nullptr, 4);
    round.finger.wait(60);
    album.take("watch");
    round.mode()->gotoPreAimState();
    // The caller goes on to aim, which has to wait until it is the player's turn again.
    round.waitForTurn();
    round.finger.wait(60);
}

// Swings from sand and rough, a short putt and a long one, and a ball that falls short of what lies behind the tee.
void playFromEverywhere(TouchedRound& round, PictureAlbum& album) {
    const Ball& ball = *round.mode()->getGolfer()->ball;
    // Copied before the ball is moved, for the tee is needed again at the end.
    const Vec3 tee = ball.position(), cup = ball.holePosition;
    auto playFrom = [&](const Vec3& place, const char* name) {
        round.mode()->placeGolferAtPosition(place);
        round.waitForTurn();
        round.finger.wait(60);
        // Where aiming is offered, the finger must first go on from it to the swing; elsewhere the
        // view is taken as it is. No ball is struck here.
        if (round.finger.canAim()) {
            round.finger.shoot();
            for (int i = 0; i < 600 && !round.finger.canSwing(); ++i) round.finger.wait(1);
            round.finger.wait(30);
        }
        album.take(name);
    };
    const Vec3 low = glm::min(tee, cup) - 100.0f, high = glm::max(tee, cup) + 100.0f;
    auto find = [&](std::initializer_list<TerrainType> lies, float least, float most) -> std::optional<Vec3> {
        constexpr int tries = 20000;
        // Seeded anew for each search, so that what one finds does not depend on the others.
        // Points are dropped from 400 feet up within a box that reaches 100 feet beyond tee and
        // cup; after 20000 misses the picture is left out.
        Random luck{1};
        for (int i = 0; i < tries; ++i) {
            const Vec3 place = computePositionOnGround({luck.between(low.x, high.x), 400, luck.between(low.z, high.z)});
            const float distance = glm::distance(place, cup);
            if (std::ranges::count(lies, GolfPhysicsUtils::GetTerrainBelowPosition(place + up)) && distance > least &&
                distance < most)
                return place + up * ball.getRadius();
        }
        return {};
    };
    constexpr float swing = 60, anywhere = 1e9f;  // feet from the cup
    if (auto place = find({TerrainType::Bunker, TerrainType::Sand}, swing, anywhere)) playFrom(*place, "sand");
    if (auto place = find({TerrainType::RoughShallow, TerrainType::RoughDeep}, swing, anywhere))
        playFrom(*place, "rough");
    if (auto place = find({TerrainType::Green}, 4, 6)) playFrom(*place, "putt-5");
    if (auto place = find({TerrainType::Green}, 37, 43)) playFrom(*place, "putt-40");
    playFrom(tee, "tee");
    round.finger.swing(0.4f * FullSwingUI::PULL_BACK_AREA);
    // First until the ball leaves, then until it rests: the second loop alone would end at once.
    // Both have a limit, so that a swing without effect can't keep the program here.
    for (int i = 0; i < 1200 && !ball.isBallInMotion(); ++i) round.finger.wait(1);
    for (int i = 0; i < 1200 && ball.isBallInMotion(); ++i) round.finger.wait(1);
    round.finger.wait(40);
    album.take("short");
    round.mode()->placeGolferAtPosition(tee);
}
}

int renderRound(const std::vector<std::string>& words) {
    const auto wanted =
        words.size() < 3 ? std::nullopt : readOrder(std::vector<std::string>(words.begin() + 1, words.end()));
    if (!wanted || wanted->isWindow())
        return std::fprintf(stderr, "usage: render round COURSE NUMBER FILE.png [--size 1080x1920] [--language en]\n"),
               2;
    const Order& order = *wanted;
    TouchedRound round(
        std::make_shared<PictureDevice>(order),
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = order.width, .height = order.height, .window = GraphicsDevice::Settings::Window::Hidden}));
    useTexts(round.world, order.language);
    const CourseHole hole{words[0].c_str(), std::atoi(words[1].c_str())};
    PictureAlbum album(round.world, order.picture);
    if (!round.enter({hole.course, hole.number, hole.par()})) throw std::runtime_error("there is no such hole");

    for (const char* moment : {"film-1", "film-2", "film-3"}) {
        round.finger.wait(70);
        album.take(moment);
    }

    int flying = 0, resting = 0;  // frames
    round.inEachFrame = [&] {
        const Ball& ball = *round.mode()->getGolfer()->ball;
        const bool isMoving = ball.isBallInMotion();
        // Both count frames in a row and begin again when the ball starts or stops. Being compared
        // with ==, each gives one picture for a flight or a rest. `launches` keeps a ball that
        // nobody has struck yet from being taken for a result.
        flying = isMoving ? flying + 1 : 0;
        resting = isMoving ? 0 : resting + 1;
        if (flying == 100 && !ball.shotSetupData->IsPutting()) album.take("flight");
        if (resting == 60 && round.launches) album.take(ball.shotResultsData->isBallInCup ? "sunk" : "result");
    };
    // A tee shot, then putts from twelve feet.
    const Vec3 tee = round.mode()->getGolfer()->ball->position();
    if (round.waitForTurn()) playFromEverywhere(round, album);
    for (int shot = 0; shot < 6 && round.waitForTurn() && !round.isHoled(); ++shot) {
        const Vec3 cup = round.mode()->getGolfer()->ball->holePosition;
        // Twelve feet from the cup on the tee's side, wherever the tee shot ended; height is left
        // out, so the step is level. Later putts are played from where the ball lies.
        if (shot == 1)
            round.mode()->placeGolferAtPosition(cup + normalized(Vec3(tee.x - cup.x, 0, tee.z - cup.z)) * 12.0f);
        round.finger.wait(60);  // until all has come in
        if (round.finger.canAim()) {
            album.take("aim");
            if (!shot) prepareBall(round, album), playAgainstSomebody(round, album), watchSomebody(round, album);
            aimBeyondReach(round, album);
        }
        const bool isPutt = round.finger.canPutt();
        if (isPutt) album.take("putt");
        // Called while the finger still holds the swing. It refers to this shot's isPutt, so it
        // has to be set anew for each shot.
        round.finger.beforeLettingGo = [&] { album.take(isPutt ? "line" : "swing"); };
        round.playShot();
    }
    // The hook refers to the counters and the album of this function, and could still take a
    // result while the last frames run.
    round.inEachFrame = nullptr;
    round.finger.wait(30);
    album.take("holed");
    return 0;
}
