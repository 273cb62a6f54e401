/*
 * Lets new gear arrive in the middle of practice shots and checks that the ball in the air is not
 * affected while the next shot has the gear. GearArrives changes the inventory and publishes the
 * matching event, as arrive(), and reads from the golfer what is in use, as inHands(); both give
 * the same text, so they can be compared. The long test repeats a shot from the same tee, each
 * time with the arrival some frames later, until the shot is over before it. A simulation run
 * again from the setup at launch then has to end exactly where the ball did. The last test checks
 * the wind shown for a ball that is only previewed.
 */
#include "../../Switches.h"
#include "play/modes/GearInPlay.h"

#include <gtest/gtest.h>

#include "features/equipment/InventoryServiceApi.h"
#include "features/equipment/PlayersGear.h"
#include "physics/simulation/BallSimulation.h"
#include "play/TouchedRound.h"
#include "play/states/AimSwingState.h"
#include "play/ui/WindIndicator.h"

namespace Game {

namespace {

// Somebody who practises, and to whom other things arrive at any moment.
struct GearArrives : TouchedRound {
    enum class Kind { Ball, Pin, Club, Level };

    Inventory& inventory = *player->user->inventory;
    Published<InventoryBallSelectedEvent> balls;
    Published<InventoryPinSelectedEvent> pins;
    Published<InventoryClubSelectedEvent> clubs;
    Published<InventoryClubUpdatedEvent> levels;
    int arrivals = 0;

    GearArrives() {
        GolfGameSettings::instance()->setPhysicsTuningData(PlayedHole::data().physicsTuningsData);  // of all clubs
        for (const char* id : {"breeze", "full_moon"})
            inventory.balls[id] = std::make_shared<InventoryBall>(InventoryBall{.ballId = id, .quantity = 9});
        for (const char* id : {"compass_3", "tailwind_3"})
            inventory.pins[id] = std::make_shared<InventoryPin>(InventoryPin{.pinId = id, .quantity = 9});
        // Makes sure that slot 0 exists, which arrive() writes to without asking.
        inventory.selectedBag().selectedPinIds.resize(3);
        for (const char* id : {"driver_long_morning", "driver_northwind"}) give(id, 1);
    }
    void give(const std::string& clubId, int level) {
        // A new object takes the place of the old one, so whoever still holds the old club keeps
        // its level. The references have to be updated afterwards, since the new object knows only
        // its id and level.
        inventory.clubs[clubId] = std::make_shared<InventoryClub>(InventoryClub{.clubId = clubId, .level = level});
        updateInventoryReferences(inventory, *getService<GameDataServiceApi>().getCachedGlobalGameData());
    }

    // What the player has afterwards, as `inHands` says it.
    std::string arrive(Kind kind) {
        // All kinds share this count, so which of the two things arrives depends on how many
        // arrivals came before, of whatever kind.
        const bool isOdd = ++arrivals % 2;
        InventoryBag& bag = inventory.selectedBag();
        switch (kind) {
            case Kind::Ball:
                bag.selectedBallId = isOdd ? "breeze" : "full_moon";
                balls.publish({.inventoryBall = inventory.balls.at(bag.selectedBallId)});
                return bag.selectedBallId;
            case Kind::Pin:
                bag.selectedPinIds[0] = isOdd ? "compass_3" : "tailwind_3";
                pins.publish({.inventoryPins = inventory.getInventoryPins(bag.selectedPinIds)});
                return bag.selectedPinIds[0];
            case Kind::Club: {
                // Removes any driver first, so the bag holds just the one that is inserted next.
                std::erase_if(bag.selectedClubIds, [](auto& id) { return id.starts_with("driver"); });
                const std::string club = isOdd ? "driver_long_morning" : "driver_northwind";
                bag.selectedClubIds.insert(club);
                clubs.publish({});
                return club + " " + std::to_string(inventory.clubs.at(club)->level);
            }
            case Kind::Level: {
                for (auto& id : bag.selectedClubIds)
                    if (id.starts_with("driver_n") || id.starts_with("driver_l")) {
                        const std::string club = id;
                        // Goes up by one and starts over after 5: 1 becomes 2, 5 becomes 1.
                        give(club, inventory.clubs.at(club)->level % 5 + 1);
                        levels.publish({.inventoryClubs = {inventory.clubs.at(club)}});
                        return club + " " + std::to_string(inventory.clubs.at(club)->level);
                    }
                // None of the two drivers is in the bag yet, so one is put there instead. The
                // answer still fits, as inHands() treats Level like Club.
                return arrive(Kind::Club);
            }
        }
        return "";
    }
    std::string inHands(Kind kind) {
        const Golfer& golfer = *mode()->getGolfer();
        if (kind == Kind::Ball) return golfer.inventoryBall->ballId;
        // A slot may be empty, which is told as an empty text.
        if (kind == Kind::Pin) return (*golfer.equippedPins)[0] ? (*golfer.equippedPins)[0]->pinId : "";
        for (auto& club : golfer.clubBag->clubs)
            if (club->clubType == ClubType::Driver)
                return club->config()->clubId + " " + std::to_string(club->config()->level);
        return "";
    }

    // Plays from the tee, and once more if something throws the player out of the swing.
    void play() {
        // Thrown out of the frame hook, to leave finger.swing() at once when the game has gone
        // back to aiming under it.
        struct ThrownOut {};
        bool isSwinging = false;
        // The hook that the test has set goes on being called first, and is put back at the end,
        // because the new one refers to variables of this function.
        const auto usual = inEachFrame;
        inEachFrame = [&] {
            if (usual) usual();
            if (!isSwinging) return;
            auto* state = inState<AimSwingState>();
            if (state && state->getAimSwingSubState() == AimSwingSubState::AIM) throw ThrownOut();
        };
        // Repeats until a launch has been counted, however often the swing is broken off.
        for (const int before = launches; launches == before;) {
            runUntil([&] { return finger.canAim() || finger.canSwing(); });
            if (finger.canAim()) finger.shoot();
            for (int i = 0; i < 300 && !finger.canSwing(); ++i) finger.wait(1);
            // The swing did not become possible within 300 frames, so the loop starts over from
            // whatever the player can do now.
            if (!finger.canSwing()) continue;
            isSwinging = true;
            try {
                finger.swing();
                finger.wait(5);
            } catch (const ThrownOut&) {
                // Must be cleared before the calls below, which run frames: the hook would
                // otherwise throw again, this time out of the handler.
                isSwinging = false;
                // The broken-off swing has left the finger down, and a new try needs a fresh
                // press.
                finger.touch(InputKind::PointerUp, {});
                finger.wait(5);
            }
            isSwinging = false;
        }
        inEachFrame = usual;
    }
};

}

// GEAR_FRAMES=1 lets something arrive at every tenth frame of a shot, not only at some of them.
TEST(GearInPlay, WhatArrivesInTheMiddleOfAShotLeavesTheBallInTheAirAlone) {
    const int step = switches::gearFrames ? 10 : 90;
    GearArrives round;
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    const Vec3 tee = round.mode()->getGolfer()->ball->position();

    std::shared_ptr<ShotSetupDataModel> launched;  // as it was in that moment
    Ball::events().onBallLaunch.subscribe(&round.managers, [&](Ball& ball) {
        // Copies the setup, because the live one stays with the ball and may change before the
        // flight is run again.
        launched = std::make_shared<ShotSetupDataModel>(*ball.shotSetupData);
        launched->ballParameters.updateBallConfig(launched->ballParameters.ballId,
                                                  ball.shotSetupData->ballParameters.terrainBounceCORMult());
    });
    bool isOver = false;  // the shot has ended before it would have come
    int moments = 0;
    for (int when = 0; !isOver; when += step) {
        // The kinds take turns with the moments: with a step of 90, frame 0 brings a ball, 90 a
        // pin, 180 a club, 270 a level and 360 a ball again.
        const auto kind = GearArrives::Kind(when / step % 4);
        SCOPED_TRACE("frame " + std::to_string(when) + ", kind " + std::to_string(int(kind)));
        // Every round starts from the same tee, so that only the moment and the kind of the
        // arrival differ.
        round.mode()->placeGolferAtPosition(tee);
        round.run(0.5);
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
        std::string news;
        const std::size_t rests = round.rests.size();
        int frame = 0;
        round.inEachFrame = [&] {
            // Counts from the start of play(), so the early moments fall into aiming and swinging
            // and the later ones into the flight.
            if (frame++ == when) news = round.arrive(kind);
        };
        round.play();
        while (round.rests.size() == rests) round.finger.wait(1);
        // The hook refers to frame and news, which end with this round of the loop.
        round.inEachFrame = nullptr;
        // Nothing arrived, so the shot was over before that frame. This last flight is still
        // checked below, but there is no news to look for.
        isOver = news.empty();
        if (!isOver) ++moments;

        const BallSimulation& flown = *round.mode()->getGolfer()->ball->ballSimulation;
        BallSimConfig config = flown.simConfig;
        // Computes the flight without waiting for frames, so that a single advance() is enough to
        // compare the ends.
        config.speed = SimSpeed::Blocking;
        BallSimulation again("again", flown.startPos, config, flown.holePos, launched, flown.pinPositions);
        again.advance(1);
        // Exact equality is meant: the same start, configuration and setup have to give the same
        // numbers, and gear that got into the flight would show.
        EXPECT_EQ(again.position(), flown.position()) << "it flies as it was launched";
        ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim() || round.finger.canPutt(); }));
        if (!isOver) {
            // Looked at only when the player can aim or putt again, as the gear is not expected in
            // hand while the ball is still moving.
            EXPECT_EQ(round.inHands(kind), news) << "the next shot has it";
        }
    }
    std::printf("arrived at %d moments of a shot\n", moments);
    // Guards against a loop that ends early and has tried hardly any moments.
    EXPECT_GT(moments, 5);
}

// Before the player has decided for it.
TEST(GearInPlay, PracticeShowsTheWindThatAPickedBallWouldFeel) {
    GearArrives round;
    // A wind fixed in the debug settings would take the place of the one that the hole brings.
    GolfGameSettings::instance()->debugSettings.wind.reset();
    ASSERT_TRUE(round.enter(par4));
    ASSERT_TRUE(round.runUntil([&] { return round.finger.canAim(); }));
    updateInventoryReferences(round.inventory, PlayedHole::data());
    // A reference, so later reads show the indicator's present wind, while the speed kept next is
    // a copy.
    const auto& shown = round.world.find<WindIndicator>()->getWind();
    const float before = shown.speed;
    EXPECT_GT(before, 1);
    round.mode()->previewBall("full_moon");
    // This ball takes 26 percent off: a wind of 10 would be shown as 7.4.
    EXPECT_NEAR(shown.speed, before * 0.74f, 1e-4f);
    // An empty id ends the preview, and the wind for the ball in use is shown again.
    round.mode()->previewBall("");
    EXPECT_FLOAT_EQ(shown.speed, before);
}

}
