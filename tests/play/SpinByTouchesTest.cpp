/*
 * Plays wedge shots by simulated touches and checks that spin chosen in the card bends the preview
 * line, moves the place where the ball rests, stays within what club and ball allow, and is gone
 * after the shot. SpinRound looks for one fairway spot, and goBackToStart returns to it. From
 * there the calls follow a player's order: openWindow, dragSliders, closeWindow, goToSwing, swing.
 * The chosen spin lives in the golfer's shot setup, where spins() reads it, while swing() takes
 * the resting place from the list that TouchedRound fills.
 */
#include <gtest/gtest.h>

#include "TouchedRound.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/ShotPreviewLineController.h"
#include "play/ui/AimSwingStateUI.h"

using namespace Game;

namespace {

// Spin as players give it: on a fairway within reach of a wedge, with a finger in the window that the card at the lower
// left opens.
struct SpinRound : TouchedRound {
    Vec3 start, back;  // where it is played from; the way to there from the cup

    enum class Equipment { Beginners, AllowsAll };
    // The flag sits in a global settings object, so each round sets it, true or false, and none
    // inherits it from the test before. It is set before the hole is entered, so that the setup of
    // the round already finds it.
    explicit SpinRound(Equipment equipment) {
        GolfGameSettings::instance()->debugSettings.maxAttribs = equipment == Equipment::AllowsAll;
        EXPECT_TRUE(enter(par4) && waitForTurn());
        const Vec3 cup = golfer().ball->holePosition;
        // Searches circles around the cup, the nearest first. A turn is 5 degrees, so 72 make a
        // full circle: turns 0 to 71 try 200 ft, turn 72 goes on at 210, and the last circle lies
        // at 310. The first hit ends the search, and back keeps the direction that belongs to it.
        float far = 200;
        for (int turn = 0; far < 320; ++turn) {
            back = rotation(float(turn * 5), engine::up) * engine::forward;
            start = cup + back * far;
            if (GolfPhysicsUtils::GetTerrainBelowPosition(start) == TerrainType::Fairway) break;
            if (turn % 72 == 71) far += 10;
        }
        goBackToStart();
    }
    Golfer& golfer() { return *mode()->getGolfer(); }
    // Side spin is x and forward spin is y, negative for back spin. The cast is needed because
    // golfer() isn't const; nothing is written through it.
    Vec2 spins() const {
        auto& bounce = const_cast<SpinRound*>(this)->golfer().shotSetupData->spinnaBounceParameters;
        return {bounce.sideAngle, bounce.forwardAngle};
    }

    // waitForTurn is also content with a swing, a putt or a holed ball, so aiming is demanded
    // separately once the golfer has been placed.
    void goBackToStart() {
        EXPECT_TRUE(waitForTurn()) << "no next shot";
        mode()->placeGolferAtPosition(start);
        run(0.5);
        EXPECT_TRUE(runUntil([&] { return finger.canAim(); }));
        run(0.5);
    }
    AimSwingStateUI& view() { return *world.find<AimSwingStateUI>(); }
    // Takes the first element of that name, inactive ones included. Both sliders have a part
    // called handle, hence inside: an element then fits only if some ancestor, however far up, has
    // that name. Throws when nothing fits, so callers never get a null.
    Element& part(std::string_view name, std::string_view inside = {}) {
        for (Element* each : view().node().findAllBelow<Element>(Inactive::Include)) {
            bool fits = inside.empty();
            for (Node* above = each->node().parent(); above && !fits; above = above->parent())
                fits = above->name() == inside;
            if (fits && each->node().name() == name) return *each;
        }
        throw std::runtime_error("there is no " + std::string(name));
    }

    void openWindow() {
        finger.tap(part("ballAdjustButton"));
        run(0.5);
        EXPECT_TRUE(view().getShotAdjustWindow()->isShowing);
    }
    // In units of the interface.
    void drag(const Element& from, Vec2 way) {
        // Read once before the press, because the handle moves along with the finger. Ten equal
        // steps follow: a way of 400 units becomes moves of 40.
        const Vec2 at = from.worldRect().center();
        auto pixels = [&](float share) { return from.canvas()->toPixels(at + way * share); };
        finger.touch(InputKind::PointerDown, pixels(0));
        finger.wait(1);
        for (int i = 1; i <= 10; ++i) finger.touch(InputKind::PointerMove, pixels(float(i) / 10)), finger.wait(1);
        finger.touch(InputKind::PointerUp, pixels(1));
        finger.wait(2);
    }
    // An axis with 0 isn't touched, so its slider keeps what an earlier drag gave it.
    void dragSliders(Vec2 way) {
        if (way.y != 0) drag(part("handle", "forwardSpinSlider"), {0, way.y});
        if (way.x != 0) drag(part("handle", "sideSpinSlider"), {way.x, 0});
        EXPECT_TRUE(view().getShotAdjustWindow()->isShowing) << "a finger may leave the card";
    }
    void closeWindow() {
        // These are pixels, not units of the interface. Unlike a drag that starts on a handle and
        // may leave the card, one that starts here closes it.
        finger.touch(InputKind::PointerDown, {540, 420});
        finger.wait(1);
        for (int i = 1; i <= 5; ++i) finger.touch(InputKind::PointerMove, {540 + i * 20, 420}), finger.wait(1);
        finger.touch(InputKind::PointerUp, {640, 420});
        run(0.5);
        EXPECT_FALSE(view().getShotAdjustWindow()->isShowing);
    }
    void goToSwing() {
        finger.shoot();
        EXPECT_TRUE(runUntil([&] { return finger.canSwing(); }));
    }
    Vec3 swing() {
        // Emptied first, so that the next entry belongs to this shot. After a timeout the
        // expectation has already failed, and the zero vector avoids back() on an empty list.
        rests.clear();
        finger.swing();
        EXPECT_TRUE(runUntil([&] { return !rests.empty(); }));
        return rests.empty() ? Vec3(0) : rests.back();
    }
};

constexpr float wholeWay = 400;  // beyond the end of both sliders

}

TEST(SpinByTouches, IsSeenWhereTheBallRests) {
    SpinRound round(SpinRound::Equipment::AllowsAll);
    ASSERT_EQ(round.golfer().selectedClub->clubType, ClubType::Wedge);
    auto restAfter = [&](Vec2 way) {
        round.goBackToStart();
        EXPECT_EQ(round.spins(), Vec2(0)) << "of the last shot";
        if (way != Vec2(0)) {
            round.openWindow();
            round.dragSliders(way);
            round.closeWindow();
        }
        round.goToSwing();
        return round.swing();
    };
    // A quarter turn on the ground: if ahead is (0, 0, 1), right is (1, 0, 0).
    const Vec3 ahead = -round.back, right(ahead.z, 0, -ahead.x);
    const Vec3 plain = restAfter({0, 0});
    const struct {
        const char* name;
        Vec2 dragged;
        Vec3 way;
        float least;  // feet beyond the ball without spin
    } spins[] = {{"top spin", {0, wholeWay}, ahead, 10},
                 {"back spin", {0, -wholeWay}, -ahead, 15},
                 {"to the right", {wholeWay, 0}, right, 8},
                 {"to the left", {-wholeWay, 0}, -right, 8}};
    for (auto& [name, dragged, way, least] : spins) {
        // Measures along the expected way, so a positive number is right for each spin. A back
        // spin ball that rests 20 ft short of the plain one gives 20, since its way is -ahead.
        const float further = glm::dot(restAfter(dragged) - plain, way);
        std::cout << name << ": " << further << " ft\n";
        EXPECT_GE(further, least) << name;
    }
}

TEST(SpinByTouches, IsShownWhileItIsChosenAndKeptUntilTheShot) {
    SpinRound round(SpinRound::Equipment::AllowsAll);
    InventoryClub& club = *round.golfer().selectedClub->inventoryClub;
    // The club gets its own copy of the config before the change, so others that share the old one
    // don't see it.
    club.config = std::make_shared<ClubProgressionItem>(*club.config);
    club.config->ballGuide = 100;  // of the way after the first bounce
    round.goBackToStart();
    auto& preview = *ShotPreviewLineController::current();
    const Vec3 ahead = -round.back;
    // Counted from the origin of the world, so only differences between two ends mean anything.
    auto end = [&] { return glm::dot(preview.linePositions().back(), ahead); };
    const float plain = end();
    round.openWindow();
    round.dragSliders({0, wholeWay});
    const float far = end();
    EXPECT_GT(far, plain + 5);
    // The handle starts where the drag before left it, not in the middle, so this one is longer:
    // 480 units.
    round.dragSliders({0, -1.2f * wholeWay});
    EXPECT_LT(end(), plain - 5);
    const Vec2 chosen = round.spins();
    // Makes sure that there is spin to keep; otherwise the comparison after the swing view would
    // hold for zero as well.
    EXPECT_LT(chosen.y, 0);

    round.closeWindow();
    round.goToSwing();
    round.finger.tap(Element::on(*round.world.find<FullSwingUI>()->node().child("area/buttonUIRect/aimButton")));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    round.run(0.5);
    EXPECT_EQ(round.spins(), chosen) << "back from the swing";
    round.goToSwing();
    round.swing();
    round.goBackToStart();
    EXPECT_EQ(round.spins(), Vec2(0));
}

// Whatever is dragged, and however far: a beginner's clubs and ball allow little.
TEST(SpinByTouches, BeginnersEquipmentHoldsItAtItsLimits) {
    SpinRound round(SpinRound::Equipment::Beginners);
    const auto& club = *round.golfer().selectedClub->config();
    const auto& panel = *round.view().getShotAdjustWindow()->ballSpinAdjustController;
    round.openWindow();
    auto spin = [&] {  // the larger of the two spins says how far out the ball is struck
        return panel.strikePlace();
    };
    round.dragSliders({0, wholeWay});
    // Club values are percents: a topSpin of 30 must end at 0.30, give or take 0.005.
    EXPECT_NEAR(spin().y, float(club.topSpin) / 100, 0.005f);
    round.dragSliders({0, -1.2f * wholeWay});
    EXPECT_NEAR(spin().y, -float(club.backSpin) / 100, 0.005f);
    round.dragSliders({wholeWay, 0});
    const float side = round.golfer().getBallStat(BallStatType::BounceSideSpin) / 100;
    // The back spin of the last drag is still set, so both spins count together. With limits of
    // 0.2 and 0.3 the length may reach 0.305, not the 0.36 that both would give at a right angle.
    EXPECT_LE(glm::length(spin()), std::max(side, float(club.backSpin) / 100) + 0.005f);
    round.drag(round.part("spinBall"), {300, 300});
    EXPECT_LE(glm::length(spin()), std::max(side, float(club.topSpin) / 100) + 0.005f);
    EXPECT_GT(spin().y, 0);

    // Another ball in the middle of a drag.
    auto plain = std::make_shared<InventoryBall>(*round.golfer().inventoryBall);
    // Ball and config are both copied, so that the ball in the player's inventory keeps its side
    // spin.
    plain->config = std::make_shared<BallProgressionItem>(*plain->config);
    plain->config->bounceSideSpin = 0;
    const Element& handle = round.part("handle", "sideSpinSlider");
    const Vec2 at = handle.canvas()->toPixels(handle.worldRect().center());
    round.finger.touch(InputKind::PointerDown, at);
    round.finger.wait(1);
    for (int i = 1; i <= 10; ++i) {
        // The ball changes while the finger is down, and the moves go on to 200 pixels. The new
        // ball allows no side spin, so neither the part dragged before nor the rest may remain.
        if (i == 5) round.mode()->gear().publishSelectedGamePlayBallEvent(plain, false);
        round.finger.touch(InputKind::PointerMove, at + Vec2(i * 20, 0));
        round.finger.wait(2);
    }
    round.finger.touch(InputKind::PointerUp, at + Vec2(200, 0));
    round.finger.wait(2);
    EXPECT_EQ(round.spins().x, 0);
}
