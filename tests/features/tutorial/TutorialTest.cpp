/*
 * Plays the tutorial from first start to menu with a Newcomer, a player who reads the boxes and
 * follows the hand, against a game server run by the fixture. The tests watch three sides: what
 * the screen says, which steps the analytics recorder notes, and what the server keeps about the
 * player. Some disturb the way with mistakes, a lost link, restarts or damaged files. A Newcomer
 * has to begin before services or the current mode can be asked. Progress lives in the server and
 * in the phone's folder, so a second Newcomer with the same folder is the same player coming back.
 */
#include "../../Switches.h"
#include "account/UserServiceApi.h"
#include "core/events/EventBus.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/files/Content.h"
#include "features/progression/FtueServiceApi.h"
#include "features/store/MysteryBoxUserData.h"
#include "features/tutorial/Newcomer.h"
#include "features/tutorial/play/TutorialGameModeController.h"
#include "play/states/BallFlightState.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

using namespace Game;
using engine::Vec2;

namespace {

struct TutorialTest : testing::Test {
    using Moment = Newcomer::Moment;
    StartServer server{StartServer::Players::AreNew};
    // Lies on the server's disk, so server has to be declared before it. Newcomers that get this
    // same path share what the phone has stored.
    std::filesystem::path phone = server.disk.part<engine::DataFolder>().at("player");

    // Looks at the first player only and is false while the server knows none. The tests that use
    // it have a single player.
    bool serverHasStage() {
        const auto ids = server.server->playerIds();
        return !ids.empty() && server.server->player(ids.front()).get<User>().ftueStages.contains("tutorialComplete");
    }
    // Most of them have had their first match on another device: behind the tutorial is the menu.
    bool isFirstMatchOver = true;
    TutorialTest() {
        // Wraps the function that finds out who is asking. The old one is copied into the capture
        // before the new one takes its place, so the call goes to it and not round in a circle.
        // The flag is read at each request, which lets a test change it after the fixture has been
        // built, as long as it does so before the game begins.
        server.server->identify = [this, known = server.server->identify](const engine::HttpHeaders& client) {
            const auto id = known(client);
            // An unknown client has no id and is passed on as it is. For a known one the stage is
            // put in before the request is answered, so the first answer about the player already
            // has it.
            if (id && isFirstMatchOver)
                server.server->player(*id).change<User>().ftueStages.insert(FtueServiceApi::H2H_STAGE_COMPLETE);
            return id;
        };
    }
    static bool isBallOnItsWay() { return Newcomer::ball() && Newcomer::ball()->isBallInMotion(); }
    struct Part {
        const char* name;
        std::function<bool(const Newcomer&)> isNow;
    };
    // In the order in which a player comes to them. Tests go through the list with one running
    // game, so a part in the wrong place would not come up before the time is over.
    inline static const std::vector<Part> parts = {
        {"first words", [](auto& player) { return player.now() == Moment::Intro; }},
        {"last words", [](auto& player) { return player.box() == translate("ftue", "intro.goal"); }},
        {"swing", [](auto& player) { return player.now() == Moment::Swing; }},
        {"pulled",
         [](const Newcomer& player) {
             // The moment is asked first because the meter is taken from the world without a
             // check, and it need not exist at other times. The arc tells a pulled ball from one
             // that still waits.
             return player.now() == Moment::Swing && player.seen(*player.start.world.find<FullSwingUI>(), "arc");
         }},
        {"flight", [](auto&) { return isBallOnItsWay(); }},
        {"putt", [](auto& player) { return player.now() == Moment::Putt; }},
        {"pulled putt",
         [](const Newcomer& player) {
             // A ring that is lit means that the putt has been pulled and the right time to let go
             // has come.
             return player.now() == Moment::Putt && player.isRingLit(*player.start.world.find<PuttingUI>());
         }},
        {"holed", [](auto&) { return Newcomer::isBallInCup(); }},
    };
    static void replay() { FlowManager::instance()->loadGameMode(tutorialGameMode); }
};

}

TEST_F(TutorialTest, WhoFollowsTheHandHolesOutWithinNinetySeconds) {
    Newcomer player(server, phone);
    GameStart& start = player.start;
    player.begin();
    int windows = 0;
    std::optional<double> inTheAir;
    engine::Object listener;
    // The layers and their events can only be subscribed to when the interface exists, which is
    // later than the services that begin waits for.
    ASSERT_TRUE(start.runUntil([] { return UIManager::instance() != nullptr; }));
    for (LayerType type : {LayerType::Popups, LayerType::FTUE, LayerType::FatalMessage})
        UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(&listener, [&](UIView*) {
            // Adds one only while a gameplay screen is shown.
            windows += start.shown(LayerType::Gameplay) != nullptr;
        });  // at home waits a bag
    Ball::events().onBallLaunch.subscribe(&listener, [&](Ball&) {
        // Keeps the first launch only, as the putt launches the ball again.
        if (!inTheAir) inTheAir = start.world.time.real;
    });
    std::optional<engine::Vec3> rest;
    Ball::events().onBallStopped.subscribe(&listener, [&](Ball& ball) {
        // Again only the first time, so this is where the full swing ended and not where the putt
        // did.
        if (!rest) rest = ball.position();
    });
    ASSERT_TRUE(player.playsUntil([] { return Newcomer::isBallInCup(); }));
    const double inTheCup = start.world.time.real;
    ASSERT_TRUE(inTheAir);
    EXPECT_LT(*inTheAir, 30);
    EXPECT_LT(inTheCup, 90);
    // The first putt is always played from a fixed place. If the shot ended far from it, the
    // player would see their ball jump.
    EXPECT_LT(glm::distance(*rest, TutorialGameModeController::ballPosWhenPutting), 2)
        << "their shot is taken from them";
    RecordProperty("inTheAir", std::to_string(*inTheAir));
    RecordProperty("inTheCup", std::to_string(inTheCup));
    // The first hole has to be on the phone already: a request for a course would make a new
    // player wait for a download.
    for (auto& url : server.asked) EXPECT_EQ(url.find("/courses/"), url.npos) << url;
    EXPECT_EQ(windows, 0);  // at home the first bag waits, with a hand that points at it
    ASSERT_TRUE(player.reaches(Moment::Menu));
    EXPECT_TRUE(serverHasStage());
    // The number behind the swing and the putt is the count of tries, so whoever follows the hand
    // needs one for each.
    EXPECT_EQ(player.recorder->steps, (std::vector<std::string>{"introScreen0", "introScreen1", "introScreenComplete",
                                                                "swing-tutorial-complete 1",
                                                                "putting-tutorial-complete 1", "tutorialComplete"}));
}

TEST_F(TutorialTest, EachMistakeIsAnsweredAtOnce) {
    Newcomer player(server, phone);
    GameStart& start = player.start;
    player.begin();
    // Gives the text of the box after a mistake and waits at most half a second for a new one. If
    // the text stays the same, the time runs out and the old text is returned, so two mistakes in
    // a row with the same answer still pass.
    const auto answerTo = [&](const std::function<void()>& mistake) {
        const std::string before = player.box();
        mistake();
        start.runUntil([&] { return !player.box().empty() && player.box() != before; }, 0.5);
        return player.box();
    };
    // Touches beside the ball, one tap and two long swipes, must neither start a shot nor move the
    // tutorial on.
    const auto elsewhere = [&] {
        const Moment now = player.now();
        player.tap({900, 300}), player.swipe({200, 500}, {900, 700}), player.swipe({900, 1700}, {900, 300});
        EXPECT_EQ(player.now(), now);
    };

    ASSERT_TRUE(player.reaches(Moment::Swing));
    const auto& swing = *start.world.find<FullSwingUI>();
    elsewhere();
    for (const auto& mistake : Newcomer::swings) {
        SCOPED_TRACE(mistake.name);
        // Here the pull is right and only the time is wrong, so the answer can come no sooner than
        // the letting go.
        if (mistake.isNeedleBeside) {
            player.pullAsShown(swing);
            player.waitToLetGo(swing, mistake);
            EXPECT_EQ(answerTo([&] { player.finger.letGo(); }), translate("ftue", "advice.swing"));
            // This swing has been let go with a full pull, so no other mistake can be tried on it.
            // The needle therefore has to stay last in the list of swings.
            break;
        }
        // A wrong length is answered while the ball is still pulled, before anything is let go.
        EXPECT_EQ(answerTo([&] { player.pullAsShown(swing, mistake); }), translate("game", "tutorial.swing-center"));
        player.finger.letGo();
        // The hand comes back because no shot was made of the bad pull, and the next mistake
        // starts from the same place.
        EXPECT_TRUE(start.runUntil([&] { return player.seen(swing, "hand"); }, 0.5)) << "it shows how, once more";
        start.run(0.5);
    }
    // The keys are the names in Newcomer::putts. A new mistake there needs its answer here, or the
    // lookup below throws.
    const std::map<std::string, std::string> answers{{"hard", translate("game", "tutorial.putt-too-hard")},
                                                     {"soft", translate("game", "tutorial.putt-again")},
                                                     {"beside", translate("ftue", "advice.beside")},
                                                     {"needle", translate("ftue", "advice.needle")}};
    for (const auto& mistake : Newcomer::putts) {
        SCOPED_TRACE(mistake.name);
        // Every putt in the list misses, so each pass waits until the tutorial offers the putt
        // again.
        ASSERT_TRUE(start.runUntil([&] { return player.now() == Moment::Putt; }));
        // Looked up anew on each pass, as the meter may have been replaced since the last putt.
        const auto& putt = *start.world.find<PuttingUI>();
        EXPECT_LT(glm::distance(Newcomer::ball()->position(), TutorialGameModeController::ballPosWhenPutting), 0.2f);
        elsewhere();
        player.pullAsShown(putt, mistake);
        player.waitToLetGo(putt, mistake);
        // Unlike the length of a swing, each mistake of a putt is answered after the ball has been
        // let go.
        EXPECT_EQ(answerTo([&] { player.finger.letGo(); }), answers.at(mistake.name));
    }
    ASSERT_TRUE(player.playsUntil([] { return Newcomer::isBallInCup(); }));
    // Even with every mistake made once, the whole way takes less than three minutes.
    EXPECT_LT(start.world.time.real, 180);
    RecordProperty("inTheCup", std::to_string(start.world.time.real));
}

// On a short screen, a long one and a tablet, each in another language.
TEST_F(TutorialTest, NoBoxCoversWhatItIsAbout) {
    // A device that differs in nothing but the size of its screen and its language.
    struct Phone final : engine::Device {
        Phone(int width, int height, std::string words)
            : size{.width = width, .height = height}, words(std::move(words)) {}
        Screen screen() const override { return size; }
        std::string language() const override { return words; }
        Screen size;
        std::string words;
    };
    for (auto& device : {std::make_shared<Phone>(1080, 1920, "de"), std::make_shared<Phone>(1080, 2400, "ja"),
                         std::make_shared<Phone>(1536, 2048, "en")}) {
        SCOPED_TRACE(device->words);
        // Each device has a folder of its own, named after its language, so each game starts with
        // somebody new and shows the whole tutorial.
        Newcomer player(server, phone / device->words, device);
        player.begin();
        // Mistakes bring up the boxes with advice, which would otherwise never be looked at.
        player.beClumsy();
        // Collects what was covered together with the text of the box, so that one run names all
        // the places and each of them once.
        std::set<std::string> covered;
        const auto look = [&] {
            const Ball* ball = Newcomer::ball();
            if (!player.start.isPlaying() || !ball || !ball->node().isActiveInTree()) return;
            for (const TutorialBox* box : player.start.world.findAll<TutorialBox>()) {
                if (!box->node().findAbove<UIView>()->isShowing) continue;  // it fades while the ball takes off
                const engine::Element& element = engine::Element::on(box->node());
                const engine::Rect place = element.worldRect();
                // Ball and cup are found in pixels of the screen, while the box is measured in
                // units of its canvas. The point is converted before the two are compared.
                const auto covers = [&](Vec2 pixels) { return place.contains(element.canvas()->fromPixels(pixels)); };
                if (covers(player.finger.pixelsOf(ball->position()))) covered.insert("ball: " + player.box());
                // The cup matters when it is near enough to putt at. From the tee it is far away,
                // and a box may lie over it.
                if (ball->distanceToHole() < 30 && covers(player.finger.pixelsOf(ball->holePosition)))
                    covered.insert("cup: " + player.box());
                // The hand and the ball of the meter are elements of the interface, so their
                // centres are compared directly and need no conversion.
                for (const BallPullUI* meter : player.start.world.findAll<BallPullUI>())
                    for (const char* name : {"hand", "ball"})
                        if (const auto* sign = player.seen(*meter, name);
                            sign && place.contains(sign->worldRect().center()))
                            covered.insert(name + (": " + player.box()));
            }
        };
        // The comma makes the check run each time the condition is asked, all the way to the cup.
        // The limit is above the usual 120 seconds, since the mistakes take time.
        EXPECT_TRUE(player.playsUntil([&] { return look(), Newcomer::isBallInCup(); }, 180));
        EXPECT_EQ(covered, std::set<std::string>());
    }
}

TEST_F(TutorialTest, NothingThatAPhoneDoesEndsIt) {
    // Without the first match behind them, the player goes from the last screen into that match,
    // which the end of this test waits for.
    isFirstMatchOver = false;
    Newcomer player(server, phone);
    engine::World& world = player.start.world;
    player.begin();
    // Three things in a row that happen to phones: the link is gone for three seconds, Back is
    // pressed, and the game is paused over a frame of sixty seconds. The link is up again before
    // the key, so each has to be survived by itself.
    const auto disturb = [&] {
        player.start.link->cutSockets();
        player.start.link->weather().isDown = true;
        player.start.run(3);
        player.start.link->weather().isDown = false;
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
            world.part<engine::Input>().push({.kind = kind, .key = engine::Key::Back});
        player.start.run(0.5);
        world.pause(true), world.frame(60), world.pause(false);
        player.start.run(3);
    };
    for (auto& [what, isNow] : parts) {
        // The same game goes on after each disturbance, so reaching the next part also shows that
        // the last one did no harm.
        ASSERT_TRUE(player.playsUntil([&] { return isNow(player); })) << what;
        disturb();
        EXPECT_FALSE(player.start.messageButton()) << what;
    }
    ASSERT_TRUE(player.reaches(Moment::End));
    disturb();
    // Back and the pause must not skip the last screen either; it waits for the player's tap.
    EXPECT_EQ(player.now(), Moment::End);
    EXPECT_TRUE(player.reaches(Moment::Match));
    EXPECT_TRUE(serverHasStage());
}

// The player goes on for half a minute. Then one message says so, and its flag leads to the first words again, or on to
// the first match once they have holed out.
TEST_F(TutorialTest, WhoseLinkStaysAwayIsToldOnceAndBeginsAnew) {
    isFirstMatchOver = false;
    Newcomer player(server, phone);
    player.begin();
    engine::LocalLink& link = *player.start.link;
    // Loses the link for good and checks when the message comes: not within the first 29 seconds,
    // but by 35. The link returns before the flag is pressed, as beginning anew needs the server.
    const auto loseLink = [&](const char* what) {
        link.cutSockets();
        link.weather().isDown = true;
        EXPECT_FALSE(player.start.runUntil([&] { return player.start.messageButton(); }, 29)) << what;
        ASSERT_TRUE(player.start.runUntil([&] { return player.start.messageButton(); }, 6)) << what;
        // The message has to stand through ten more seconds without a link, and still be there to
        // be pressed.
        player.start.run(10);
        link.weather().isDown = false;
        ASSERT_TRUE(player.start.press(LayerType::FatalMessage, "flagButton")) << what;
    };
    for (auto& [what, isNow] : parts) {
        ASSERT_TRUE(player.playsUntil([&] { return isNow(player); })) << what;
        loseLink(what);
        // Every part leads back to the first words, so the next pass plays the tutorial again from
        // its beginning up to the next part.
        ASSERT_TRUE(player.reaches(Moment::Intro)) << what;
        // This also holds for the part where the ball is in the cup: the link goes before the
        // server has heard of it, so the tutorial does not count as done.
        EXPECT_FALSE(serverHasStage()) << what;
    }
    ASSERT_TRUE(player.reaches(Moment::End));
    // The server has to know of the finished tutorial before the link goes. This is the difference
    // from the parts above, and why the flag leads on to the match.
    ASSERT_TRUE(player.start.runUntil([&] { return serverHasStage(); }));
    loseLink("end screen");
    EXPECT_TRUE(player.start.runUntil([&] { return player.now() == Moment::Match; }));
}

TEST_F(TutorialTest, APlayerWhoIsThrownOutBeginsAnewUntilTheyHaveHoledOut) {
    std::vector<Part> all = parts;
    // Put in front, as a mode exists before its first words are shown. The copy leaves the shared
    // list as it is for the other tests.
    all.insert(all.begin(), {"loading", [](auto&) { return GameModeManager::getCurrentGameMode() != nullptr; }});
    all.push_back({"told", [this](auto&) { return serverHasStage(); }});
    std::string bag;
    for (auto& [what, isNow] : all) {
        // Asked before each start, also before the last part, so no earlier visit may have
        // finished the tutorial by being cut off.
        EXPECT_FALSE(serverHasStage()) << what;
        // The game of the pass before is destroyed at the end of the loop, which is how the player
        // is thrown out. This one starts with the same folder, as the same player.
        Newcomer player(server, phone);
        player.begin();
        ASSERT_TRUE(player.playsUntil([&] { return isNow(player); })) << what;
        const User& user = server.server->player(server.server->playerIds().front()).get<User>();
        const std::string owned = writeJson(*user.inventory) + std::to_string(user.globalProgress->virtualCoins);
        // The first pass has nothing to compare with and is held against itself. From then on bag
        // and coins must be those of the pass before, so beginning again and again earns nothing
        // and costs nothing.
        EXPECT_EQ(bag.empty() ? owned : bag, owned) << what;
        bag = owned;
    }
    Newcomer player(server, phone);
    player.begin();
    EXPECT_TRUE(player.start.runUntil([&] {
        // Asked on every call until the menu comes, so the tutorial may not even flash up on the
        // way.
        EXPECT_FALSE(GameModeManager::getCurrentGameMode());
        return player.now() == Moment::Menu;
    }));
}

TEST_F(TutorialTest, PlayedAgainItLeadsBackToTheMenuAndLeavesTheBagAlone) {
    Newcomer player(server, phone);
    player.begin();
    ASSERT_TRUE(player.reaches(Moment::Menu));
    Inventory& own = *getService<UserServiceApi>().getUser()->inventory;
    // Makes the player's bag unlike that of a beginner. If the tutorial wrote its own clubs or
    // pins into it, the texts compared below would differ.
    own.selectedBag().selectedClubIds.erase("wood_beginner");
    own.selectedBag().selectedPinIds = {"", "", "wind_1"};
    const std::string bag = writeJson(own.selectedBag());
    replay();
    ASSERT_TRUE(player.reaches(Moment::Putt));
    // Checked in the middle of the tutorial too, since a bag that is only put right at the end
    // would be lost with a crash.
    EXPECT_EQ(writeJson(own.selectedBag()), bag);
    // Something granted during play. It would vanish if the way back restored an older copy of the
    // whole inventory.
    own.balls["ball_1"] = std::make_shared<InventoryBall>(InventoryBall{.ballId = "ball_1", .quantity = 3});
    bool hasEnded = false;
    EXPECT_TRUE(player.playsUntil([&] {
        // Noted before the menu is asked for, and kept once true, because the last screen would be
        // gone again by the time the loop ends.
        hasEnded |= player.now() == Moment::End;
        return player.now() == Moment::Menu;
    }));
    EXPECT_FALSE(hasEnded) << "their first match is long over";
    // Asked for again, as the user or the inventory may have been replaced on the way back.
    const Inventory& now = *getService<UserServiceApi>().getUser()->inventory;
    EXPECT_EQ(writeJson(now.selectedBag()), bag);
    EXPECT_TRUE(now.balls.contains("ball_1")) << "what was granted meanwhile";
}

// From the last screen the player goes into the first match, wins what that screen has promised, and is at home. No
// question comes on the way, and no bar holds them up.
TEST_F(TutorialTest, BehindItComesTheFirstMatchAndThenTheMenu) {
    isFirstMatchOver = false;
    // The match needs a hole that the server can hand out. It is added before the restart and
    // before any player connects.
    server.addHole("whisper", 3);
    server.restart();
    Newcomer player(server, phone);
    player.begin();
    ASSERT_TRUE(player.reaches(Moment::End));
    // Lets the screen come in fully before its labels are read.
    player.run(1);
    std::set<std::string> texts;
    for (auto* label : player.start.shown(LayerType::Gameplay)->node().findAllBelow<engine::Label>())
        texts.insert(label->text());
    for (auto* text : {"Bronze bag", "200 coins", "Robin"}) EXPECT_TRUE(texts.contains(text)) << text;
    EXPECT_TRUE(texts.contains(getService<UserServiceApi>().getUser()->username));
    std::vector<std::string> windows;
    engine::Object listener;
    // Subscribed only now, so that nothing but the way from the last screen to the result is
    // watched.
    for (LayerType type : {LayerType::Popups, LayerType::FTUE, LayerType::FatalMessage})
        UIManager::instance()->getUILayer(type)->onViewBeginLoad.subscribe(
            &listener, [&](UIView* view) { windows.push_back(view->path); });
    const double tapped = player.start.world.time.real;
    player.tap();
    // Only lets time pass and touches nothing, so a question or a bar that needed a tap would keep
    // the player from ever aiming.
    ASSERT_TRUE(player.start.runUntil([&] { return player.finger.canAim(); }));
    EXPECT_LT(player.start.world.time.real - tapped, 15);
    auto results = [&] { return player.start.button(LayerType::Screen, "nextButton"); };
    ASSERT_TRUE(player.playsUntil([&] { return results(); }, 400));
    // A window that comes late, behind the result, gets three seconds to show itself.
    player.run(3);
    EXPECT_EQ(windows, std::vector<std::string>());
    results()->click();
    ASSERT_TRUE(player.start.reachesTheMenu());
    const User& user = server.server->player(server.server->playerIds().front()).get<User>();
    EXPECT_TRUE(user.ftueStages.contains(FtueServiceApi::H2H_STAGE_COMPLETE));
    // One win and one bronze bag: what the last screen has promised must really be on the server.
    EXPECT_EQ(user.h2hUserData->getTotalWins(), 1);
    ASSERT_EQ(user.mysteryBoxUserData->entries.size(), 1u);
    EXPECT_EQ(user.mysteryBoxUserData->entries[0]->bagType, BagType::bronze);
}

// So that one can see where players leave.
TEST_F(TutorialTest, APlayerCalledAwayFromTheirSwingHasNotTakenThatStep) {
    Newcomer player(server, phone);
    player.begin();
    ASSERT_TRUE(player.reaches(Moment::Swing));
    // Ends the tutorial from outside, while the ball has not been hit.
    FlowManager::instance()->tutorialStageComplete();
    ASSERT_TRUE(player.start.reachesTheMenu());
    // The steps stop with the intro. Neither the swing nor the end of the tutorial may be noted,
    // or the counts would hide where this player left.
    EXPECT_EQ(player.recorder->steps,
              (std::vector<std::string>{"introScreen0", "introScreen1", "introScreenComplete"}));
}

TEST_F(TutorialTest, QuickTapsLeaveNoBoxBehind) {
    Newcomer player(server, phone);
    player.begin();
    ASSERT_TRUE(player.reaches(Moment::Intro));
    // Two taps of four touches in all, 0.04 seconds apart. The second comes while the boxes are
    // still changing.
    for (int i = 0; i < 2; ++i)
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp})
            player.finger.touch(kind, {300, 300}), player.start.run(0.04);
    const auto& intro = *player.start.world.find<TutorialIntroState>();
    EXPECT_TRUE(intro.isComplete());
    player.start.run(0.5);
    // Half a second later neither text may stand there. A box that came in after its state had
    // ended would have nobody left to take it away.
    EXPECT_FALSE(player.box() == translate("ftue", "intro.goal") || player.box() == translate("ftue", "intro.welcome"));
}

TEST_F(TutorialTest, AThirdBoxBeginsTheFilmAnew) {
    Newcomer player(server, phone);
    const std::string path = "blueprints/Blueprints/Screens/Gameplay/States/TutorialIntroStateUI.blueprint";
    const engine::Folder other = server.disk.part<engine::DataFolder>().inside("other");
    auto& content = player.start.world.part<engine::Content>();
    std::string text = *content.read(path);
    const std::string last = "    IntroBox goal";
    // The new line goes in just before the last box, which makes three of them. The file has to
    // contain that line in exactly this form, or insert throws.
    other.write(path, text.insert(text.find(last), "    IntroBox another  text=ftue.intro.goal\n"));
    // Added before the game begins, so that the changed file is there when the intro is first
    // built.
    content.add(std::make_shared<engine::ContentFolder>(other.at("")));
    player.begin();
    int cuts = 0;
    std::vector<int> cutsBefore;
    engine::Object listener;
    // The bus has to exist before one can subscribe to it, and the intro must not have begun, or
    // its first cut would be missed.
    ASSERT_TRUE(player.start.runUntil([] { return EventBusRef::instance() != nullptr; }));
    eventBus().Subscribe<CameraCutToSequenceEvent>(&listener, [&](const CameraCutToSequenceEvent&) { ++cuts; });
    ASSERT_TRUE(player.reaches(Moment::Intro));
    // Notes the number of cuts before each tap. The first two boxes share one run of the film, and
    // the third starts it again, which gives 1, 1, 2.
    for (int tap = 0; tap < 3; ++tap, player.tap(), player.run(0.5)) cutsBefore.push_back(cuts);
    EXPECT_EQ(cutsBefore, (std::vector<int>{1, 1, 2}));
    EXPECT_NE(player.now(), Moment::Intro);
    EXPECT_EQ(player.recorder->steps,
              (std::vector<std::string>{"introScreen0", "introScreen1", "introScreen2", "introScreenComplete"}));
}

// Whatever of it cannot be loaded, there is a screen to go on from, and nothing of the mode stays.
TEST_F(TutorialTest, ComesAndGoesAlsoWhenItIsDamaged) {
    const bool isThorough = bool(switches::startRuns);
    Newcomer player(server, phone);
    player.begin();
    engine::World& world = player.start.world;
    const engine::Folder damage = server.disk.part<engine::DataFolder>().inside("damage");
    world.part<engine::Content>().add(std::make_shared<engine::ContentFolder>(damage.at("")));
    ASSERT_TRUE(player.reaches(Moment::Menu));
    const std::string blueprints = "blueprints/Blueprints/";
    // The empty name stands for a round without damage, which shows that a healthy tutorial still
    // works after a broken one. Ten rounds take each entry twice.
    const std::string files[] = {"", "Courses/whisper/Hole03", "Screens/Gameplay/TutorialGameMode",
                                 "Screens/Gameplay/States/TutorialIntroStateUI", "Screens/Gameplay/States/PuttingUI"};
    for (int round = 0; round < (isThorough ? 50 : 10); ++round) {
        const std::string& file = files[std::size_t(round) % std::size(files)];
        if (!file.empty()) damage.write(blueprints + file + ".blueprint", "nonsense");
        // Blueprints that were read before are kept, so without this the damaged file would never
        // be opened.
        world.part<engine::Blueprints>().forget();
        replay();
        ASSERT_TRUE(player.start.runUntil([&] { return !player.start.isInMenu(); }, 1)) << file;
        // Both outcomes are allowed: the mode gives up and goes back, or it runs without the part
        // that could not be read.
        ASSERT_TRUE(player.start.runUntil([&] { return player.start.isInMenu() || player.start.isPlaying(); })) << file;
        // Taken away as soon as the mode has come or gone, so each round has at most one damaged
        // file.
        if (!file.empty()) damage.remove(blueprints + file + ".blueprint");
        // Leaves after 0, 1 or 2 seconds. The five files and three delays shift against each
        // other, so a file meets another delay each time it comes round, and fifteen rounds cover
        // all pairs.
        if (!player.start.isInMenu()) player.start.run(round % 3), FlowManager::instance()->tutorialStageComplete();
        ASSERT_TRUE(player.start.reachesTheMenu()) << file;
        player.start.run(1);
        // After a second at home there may be no mode, no state and no golfer. One that stayed
        // would still be there when the next round loads.
        EXPECT_FALSE(GameModeManager::getCurrentGameMode()) << file;
        EXPECT_TRUE(GameStateManager::instance()->getGameStates().empty()) << file;
        EXPECT_TRUE(world.findAll<Golfer>(true).empty()) << file;
    }
}
