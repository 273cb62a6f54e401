/*
 * Checks the panel that gives a shot its spin, from the slider mapping up to where a simulated
 * ball comes to rest. The fixture loads a hole, builds the real view from its blueprint and makes
 * itself the panel's spin handler, so a moved slider travels through the panel and ends in the
 * fixture's spins. Tests that need more, such as services, input locks or a game mode, add these
 * to the same world before they touch the panel. The last test leaves the sliders out and writes
 * angles straight into the shot's setup.
 */
#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "features/equipment/service/InventoryService.h"
#include "net/NoConnection.h"
#include "physics/ground/TerrainUtils.h"
#include "play/PracticeRound.h"
#include "play/modes/GameModeBaseDriver.h"
#include "play/ui/AimSwingStateUI.h"
#include "play/ui/ClubIndicator.h"

namespace Game {

namespace {

struct BallSpinTest : testing::Test, PlayedHole, IBounceSpin {
    BallSpinTest() {
        EXPECT_TRUE(load("whisper", 1));
        teeUp();
        Node& canvas = Node::create("canvas");
        canvas.add<Canvas>();
        Node& view = Blueprint::load(world, "Screens/Gameplay/States/AimSwingStateUI")->instantiate(&canvas);
        panel = view.findBelow<BallSpinAdjustController>(Inactive::Include);
        // The fixture becomes the handler before enter is called, so whatever the panel reports
        // from then on lands in spins.
        panel->bounceSpinHandler = this;
        // The view must hold just these two sliders: whichever is not called sideSpinSlider is
        // taken as the forward one.
        for (Slider* slider : view.findAllBelow<Slider>(Inactive::Include))
            (slider->name() == "sideSpinSlider" ? side : forward) = slider;
        panel->enter(*player, BallSpinAdjustController::Keep::Nothing);
    }
    void getInitialBounceSpinParams(float& forwardAngle, float& sideAngle) const override {
        forwardAngle = sideAngle = 0;
    }
    // The order is swapped here: the side angle goes to x and the forward angle to y, like the
    // directions on a screen.
    void handleBounceParamsSet(float forwardAngle, float sideAngle) override { spins = {sideAngle, forwardAngle}; }

    Ref<BallSpinAdjustController> panel;
    Ref<Slider> forward, side;
    Vec2 spins;
};

}

TEST(BallSpin, ASliderHasRoomAroundItsMiddle) {
    using Panel = BallSpinAdjustController;
    // Up to 0.23 on either side of the middle counts as no spin, and the rest is stretched over
    // the full range: (0.615 - 0.23) / 0.77 = 0.5.
    for (auto [value, spin] : {std::pair{0.2f, 0.0f}, {-0.23f, 0.0f}, {0.615f, 0.5f}, {1.0f, 1.0f}, {-1.0f, -1.0f}}) {
        EXPECT_NEAR(Panel::scaleSpinVal(value), spin, 1e-5f) << value;
        // A spin of zero belongs to a whole stretch of slider values, so there is no way back to
        // the one that was put in; the line after the loop expects the exact middle for it.
        if (spin != 0) EXPECT_NEAR(Panel::unScaleSpinVal(spin), value, 1e-5f);
    }
    EXPECT_EQ(Panel::unScaleSpinVal(0), 0);
}

// Each tenth can be heard, but not the ends; and what a slider was moved to is recorded.
TEST_F(BallSpinTest, ASliderHasNotches) {
    // With a beginner's equipment the spin would be held at 0.1, and moves such as -0.45 could not
    // be reached.
    GolfGameSettings::instance()->debugSettings.maxAttribs = true;
    panel->enter(*player, BallSpinAdjustController::Keep::Nothing);
    std::string heard;
    int recorded = 0;
    // One letter of the sound's name tells rising from falling, so names must have at least 17
    // characters here.
    world.part<UISounds>().play = [&](std::string_view sound) { heard += sound[16]; };
    eventBus().Subscribe<ForwardSpinUpdateEvent>(panel.get(), [&](auto&) { ++recorded; });
    // The moves build on one another. From 0.05 to 0.15 the spin passes 0.1 and is heard, while
    // from 0.15 to 0.12 it stays within its tenth and is silent. Up and down count from the
    // middle: going from -0.35 to -0.45 is a rise. The jump to 1 is neither heard nor recorded,
    // the long way back from there is recorded but silent.
    const struct {
        float spin;
        const char* sound;
        bool isRecorded;
    } moves[] = {{0.05f, "I", true}, {0.15f, "I", true}, {0.12f, "", true},  {0.05f, "D", true},
                 {0, "D", true},     {1, "", false},     {-0.35f, "", true}, {-0.45f, "I", true}};
    for (auto& [spin, sound, isRecorded] : moves) {
        heard.clear(), recorded = 0;
        forward->setValue(BallSpinAdjustController::unScaleSpinVal(spin));
        EXPECT_EQ(heard, sound) << spin;
        EXPECT_EQ(recorded, isRecorded) << spin;
    }
}

TEST_F(BallSpinTest, ClubAndBallHoldTheSlidersAtTheirLimits) {
    // This asks for a spin of about 0.87. It is held at 0.1, and the slider itself is pushed back
    // to where that lies: 0.23 + 0.1 * 0.77 = 0.307.
    forward->setValue(0.9f);
    EXPECT_NEAR(spins.y, 0.1f, 1e-4f) << "a beginner's driver";
    EXPECT_NEAR(forward->value(), 0.307f, 1e-3f);
    forward->setValue(-0.9f);
    side->setValue(1);
    EXPECT_NEAR(spins.y, -0.1f, 1e-4f);
    EXPECT_NEAR(spins.x, 0.1f, 1e-4f);
    // Another ball comes in the middle of it.
    auto plain = std::make_shared<InventoryBall>(*player->inventoryBall);
    // The copied ball still points to the same config, so that is copied too; otherwise the next
    // line would take the side spin from the player's former ball as well.
    plain->config = std::make_shared<BallProgressionItem>(*plain->config);
    plain->config->bounceSideSpin = 0;
    player->inventoryBall = plain;
    // Kept spin must still fit the new ball: the side spin falls to its limit of 0, the forward
    // spin stays.
    panel->enter(*player, BallSpinAdjustController::Keep::Spin);
    EXPECT_EQ(spins.x, 0);
    EXPECT_NEAR(spins.y, -0.1f, 1e-4f) << "kept";
    panel->enter(*player, BallSpinAdjustController::Keep::Nothing);
    EXPECT_EQ(spins, Vec2(0)) << "for the next shot it is gone";
    panel->setReplayForwardSpin(0.25f);
    world.frame();
    EXPECT_GT(spins.y, 0);
}

// Notes what is put into the bag, and answers when the test says so.
struct NotedBag : InventoryService {
    std::string chosen;
    Promise<InventoryBag> answer;
    Promise<InventoryBag> selectBall(const User&, const std::string& ballId, const std::string& from) override {
        chosen = ballId + " " + from;
        // A new promise for each call, since the one before may be settled already. The caller's
        // copy and the stored one belong together, so the test can answer later through the field.
        return answer = {};
    }
};

TEST_F(BallSpinTest, ButtonsGoThroughThePlayersBalls) {
    Node::create("locks").add<InputLockManager>();
    auto& services = *ServiceLocator::instance();
    auto user = std::make_shared<OnePlayer>();
    services.registerService<ConnectionServiceApi>(std::make_shared<NoConnection>());
    services.registerService<UserServiceApi>(user);
    services.registerService<GameDataServiceApi>(std::make_shared<GivenGameData>());
    auto bag = std::make_shared<NotedBag>();
    services.registerService<InventoryServiceApi>(bag);
    auto& inventory = *(user->user->inventory = std::make_shared<Inventory>(beginnersBag()));
    // With basic, which is not added here, the balls form a ring: basic, dewdrop, breeze and back
    // to basic. A ball with none left is passed over, but while it is the present one it still has
    // a place in the ring, between breeze and basic.
    for (auto [ballId, quantity] : {std::pair("breeze", 2), {"night_train", 0}, {"dewdrop", 1}})
        inventory.balls[ballId] =
            std::make_shared<InventoryBall>(InventoryBall{.ballId = ballId, .quantity = quantity});
    auto isLocked = [&] { return world.part<InputLocks>().isLocked(); };

    const struct {
        std::string present, before, next;
    } balls[] = {{"basic", "breeze", "dewdrop"},
                 {"dewdrop", "basic", "breeze"},
                 {"breeze", "dewdrop", "basic"},
                 {"night_train", "breeze", "basic"}};  // the last one of it has been played
    for (auto& [present, before, next] : balls) {
        SCOPED_TRACE(present);
        player->inventoryBall = std::make_shared<InventoryBall>(InventoryBall{.ballId = present});
        inventory.selectedBag().selectedBallId = present;
        panel->previousBall();
        EXPECT_EQ(bag->chosen, before + " spinAdjust");
        EXPECT_TRUE(isLocked());
        // The answer ends the lock but does not change the player's ball, so nextBall below counts
        // from the present one again: from basic it asks for dewdrop, although breeze was chosen
        // just before.
        bag->answer.resolve(InventoryBag());
        EXPECT_FALSE(isLocked());
        panel->nextBall();
        EXPECT_EQ(bag->chosen, next + " spinAdjust");
        // A failed request must release the input just like a successful one, or the player could
        // touch nothing any more.
        bag->answer.reject(std::runtime_error("no link"));
        EXPECT_FALSE(isLocked());
    }

    bag->chosen.clear();
    Published<SelectedGamePlayBallEvent> selections;
    world.frame();  // from now on it is heard
    // The settled case has to come first: chosen is not cleared between the rounds, and the second
    // one fills it.
    for (const bool isSettled : {true, false}) {
        selections.publish({.inventoryBall = player->inventoryBall, .lockedIn = isSettled});
        world.frame();
        panel->nextBall();
        EXPECT_EQ(bag->chosen.empty(), isSettled);
    }

    bag->chosen.clear();
    inventory.balls.clear();
    inventory.selectedBag().selectedBallId = "basic";
    panel->nextBall();
    EXPECT_EQ(bag->chosen, "") << "the only one";
}

// A replay opens it and keeps touches away meanwhile.
TEST_F(BallSpinTest, TheLockOfAReplayEndsWithTheWindow) {
    struct Replay : GameModeBaseDriver {
        GameModeKind kind() const override { return GameModeKind::ReplayShot; }
    };
    Node::create("locks").add<InputLockManager>();
    Node::create("modes").add<GameModeManager>();
    Node::create("replay").add<Replay>();
    // Hiding, switching off and destroying take different paths, and each has to give back the
    // lock that show took under a replay.
    const std::function<void(ShotAdjustWindowController&)> ways[] = {
        [](auto& window) { window.hide(false); },
        [](auto& window) { window.node().setActive(false); },
        [](auto& window) { window.node().destroy(); },
    };
    for (auto& close : ways) {
        Node& made = Blueprint::load(world, "Screens/Gameplay/ShotAdjustWindow")->instantiate(world.findNode("canvas"));
        auto& window = *made.get<ShotAdjustWindowController>();
        window.show(false);
        EXPECT_TRUE(world.part<InputLocks>().isLocked());
        close(window);
        world.frame();
        EXPECT_FALSE(world.part<InputLocks>().isLocked()) << &close - ways;
    }
}

TEST_F(BallSpinTest, EachTypeOfClubHasItsPicture) {
    Node::create("assets").add<AssetManager>();
    Node& view = Blueprint::load(world, "Screens/Gameplay/States/AimingStateUI")->instantiate(world.findNode("canvas"));
    auto* shown = view.findBelow<ClubIndicator>(Inactive::Include);
    std::set<std::string> pictures;
    for (const auto& club : player->clubBag->clubs) {
        shown->setClubInfo(club);
        const auto& sprite = shown->clubImage->node().get<Picture>()->sprite();
        ASSERT_TRUE(sprite) << enumText(club->clubType);
        // The set drops repeated paths, so the count at the end is that of different pictures and
        // not of clubs.
        pictures.insert(sprite->path);
    }
    EXPECT_EQ(pictures.size(), 8u);
}

// With equipment that allows all of it, and a wedge onto the green.
TEST_F(BallSpinTest, SpinIsSeenWhereTheBallRests) {
    const Vec3 cup = hole().CurrentPin()->position();
    // From somewhere on the fairway.
    Vec3 back;
    float far = 200;
    auto isFairway = [&] {
        return GolfPhysicsUtils::GetTerrainBelowPosition(cup + back * far) == TerrainType::Fairway;
    };
    // Looks around the cup in steps of 5 degrees. After 72 of them the circle is closed and the
    // next one is 10 wider, until 320 is reached.
    for (int turn = 0; !isFairway() && far < 320; ++turn) {
        back = rotation(float(turn * 5), engine::up) * engine::forward;
        if (turn % 72 == 71) far += 10;
    }
    ASSERT_TRUE(isFairway());
    // Level and at a right angle to back: for back = (0, 0, 1) it is (-1, 0, 0).
    const Vec3 right(-back.z, 0, back.x);
    putBall(cup + back * far);
    aimAt(cup + back * 12.0f + Vec3(0, 50, 0));
    ASSERT_EQ(player->selectedClub->clubType, ClubType::Wedge);
    auto& setup = *player->shotSetupData;
    // Power is worked out from the aim and the ball's place, so both must be set before.
    setup.playerParameters.power = ShotSetupManager::computePowerNow(setup, player->ball->position());
    // Both angles are written anew for each shot while the rest of the setup stays, so a different
    // resting place comes from the spin alone.
    auto restsAfter = [&](float top, float aside) {
        setup.spinnaBounceParameters.forwardAngle = top;
        setup.spinnaBounceParameters.sideAngle = aside;
        BallSimConfig config = BallSimConfig::createDefault();
        // A ball that drops into the cup or strikes the flag would stop there and hide what the
        // spin did.
        config.ignoreOpenCup = config.ignoreFlag = true;
        return SimulationManager::instance()
            ->simulateImmediately("test", config, player->shotSetupData, player->ball->position(), cup)
            ->position();
    };
    const Vec3 plain = restsAfter(0, 0);
    // The dot product measures the shift along one direction: -back leads away from the player, so
    // topspin has to carry the ball more than 10 farther than the plain shot.
    EXPECT_GT(glm::dot(restsAfter(9.8f, 0) - plain, -back), 10);
    EXPECT_GT(glm::dot(restsAfter(-10.5f, 0) - plain, back), 15);
    EXPECT_GT(glm::dot(restsAfter(0, 8) - plain, right), 8);
    EXPECT_GT(glm::dot(restsAfter(0, -8) - plain, -right), 8);
}

}
