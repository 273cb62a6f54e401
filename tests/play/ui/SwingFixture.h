/*
 * Equips a golfer for a shot and builds the gameplay views around it. The fixture's constructor
 * hands out club and ball, launcherState() enters a state that holds this golfer, and
 * interfaceOf() builds a view by the name of its blueprint. What reaches the state can then be
 * read from the plain fields of Launcher.
 */
#pragma once
#include "play/input/Golfer.h"
#include "play/input/ShotInputApis.h"
#include "play/input/SwingEvents.h"
#include "play/states/GolfGameState.h"
#include "ui/views/UIView.h"
#include "ui/widgets/WidgetFixture.h"

// A golfer with a club and a ball, and a state that only notes what the interface of a shot tells it.
struct Launcher : Game::GolfGameState, Game::IBallLauncher, Game::IPutting {
    float power = 0, accuracy = 0, curl = 0;
    engine::Vec3 direction{0};
    int launches = 0, gestures = 0;  // begun and not ended

    void load() override {}
    void handlePowerChange(float value) override { power = value; }
    void handleAccuracyChange(float value, float, float) override { accuracy = value; }
    void handleCurlChange(float value) override { curl = value; }
    void handlePuttingDirectionChange(const engine::Vec3& value) override { direction = value; }
    // Starts and ends are set off against each other: 0 means that each gesture begun has ended,
    // and a negative number reveals an end without a start.
    void onShotStart() override { ++gestures; }
    void onShotEnd() override { --gestures; }
    // The base has to be named in the call; without it the method would call itself without end.
    Game::Ball* getBall() const override { return GolfGameState::getBall(); }
    Game::Golfer* getGolfer() const override { return GolfGameState::getGolfer(); }
    // Only the number of launches is kept. The values of a shot are those that the handlers above
    // noted last.
    void launchBall(float, float, float) override { ++launches; }
    float getInitialPower() const override { return 1; }
    float getInitialAccuracy() const override { return 0; }
    float getInitialCurl() const override { return 0; }
    float getMaxCurl() const override { return 0.4f; }
    float getNeedleSpeed() const override { return 2; }
    float getOverPowerNeedleSpeedPercent() const override { return 50; }
};

struct SwingFixture : WidgetFixture {
    engine::Node& managers = engine::Node::create("managers");
    Game::EventBusRef& bus = managers.add<Game::EventBusRef>();
    Game::Golfer& golfer = engine::Node::create("golfer").add<Game::Golfer>();

    SwingFixture() {
        golfer.ball = engine::Node::create("ball").add<Game::Ball>();
        auto club = std::make_shared<Game::ClubProgressionItem>();
        club->clubType = Game::ClubType::Driver;
        club->accuracy = 50, club->curl = 40, club->needleSpeed = 2;
        // Club, inventory club and config hang on each other, so each link is made before
        // something is assigned through it.
        golfer.selectedClub = std::make_shared<Game::Club>();
        golfer.selectedClub->inventoryClub = std::make_shared<Game::InventoryClub>();
        golfer.selectedClub->inventoryClub->config = club;
        golfer.inventoryBall = std::make_shared<Game::InventoryBall>();
        golfer.inventoryBall->config = std::make_shared<Game::BallProgressionItem>();
        golfer.inventoryBall->config->accuracyDriftMult = 1;
    }

    // T must be a component that get() finds on the blueprint's instance, because the result is
    // dereferenced at once.
    template <class T>
    T& interfaceOf(const std::string& name) {
        auto& made = engine::Blueprint::load(world, "Screens/Gameplay/States/" + name)->instantiate(&root);
        T& view = *made.get<T>();
        // The view is declared loaded by hand, and then laid out at once, so that a test can use
        // its positions without running a frame first.
        view.loadState = Game::UIView::LoadState::DONE_LOADING;
        canvas.layOutNow();
        return view;
    }
    Launcher& launcherState() {
        Launcher& state = engine::Node::create("state").add<Launcher>();
        state.setup();
        // The golfer is set before the state is entered, so that it is there for whatever the
        // entry does with it.
        state.setGolfer(golfer);
        state.onEnterState();
        return state;
    }
};
