/*
 * Checks how managers and services are found, and how they are made when some need others. A maker
 * is announced for each, and makeAll runs them. If one asks for something whose turn hasn't come,
 * that maker runs in the middle of the first. A circle of such needs ends in an error that names
 * it.
 */
#include "core/CoreFixture.h"
#include "core/services/ServiceLocator.h"

using namespace Game;

namespace {
struct ServicesTest : CoreFixture {};
struct Referee : Game::SceneBehaviourSingleton<Referee> {};

struct ScoreApi {
    virtual ~ScoreApi() = default;
    virtual int score() = 0;
};
struct ScoreService : ScoreApi, ServiceLocator::IDestroy {
    explicit ScoreService(int value) : value(value) {}
    int score() override { return value; }
    // Leaves a trace that the tests can read through score().
    void destroy() override { value = 0; }
    int value;
};
}

TEST_F(ServicesTest, TheNewestManagerCountsUntilAnyOfThemIsDestroyed) {
    EXPECT_TRUE(Referee::instanceInvalid());
    auto& first = managers.add<Referee>();
    auto& second = managers.add<Referee>();
    EXPECT_EQ(Referee::instance(), &second);
    // Destroying the older one also clears the instance, although the newer one had taken its
    // place and lives on.
    first.destroy();
    world.frame();
    EXPECT_FALSE(Referee::instanceValid());
    EXPECT_TRUE(second.isAlive());
}

TEST_F(ServicesTest, AServiceIsRegisteredOnceAndAskedForAfterwards) {
    auto& locator = manager<ServiceLocator>();
    EXPECT_THROW(getService<ScoreApi>(), std::out_of_range);
    locator.registerService<ScoreApi>(std::make_shared<ScoreService>(3));
    EXPECT_THROW(locator.registerService<ScoreApi>(std::make_shared<ScoreService>(4)), std::logic_error);
    EXPECT_EQ(getService<ScoreApi>().score(), 3);
    locator.destroyServices();
    // destroyServices calls destroy on the service but leaves it registered, so it is still found
    // and now answers 0.
    EXPECT_EQ(getService<ScoreApi>().score(), 0);
}

namespace {

// Each needs the next one at once.
struct ClubhouseApi {
    virtual ~ClubhouseApi() = default;
};
struct Greenkeeper : Game::SceneBehaviourSingleton<Greenkeeper> {
    // Reads the score once, so the service must be there, or be announced, when this manager is
    // created.
    void created() override { SceneBehaviourSingleton::created(), score = getService<ScoreApi>().score(); }
    int score = 0;
};
struct Clubhouse : ClubhouseApi {
    Clubhouse() : score(earlyManager<Greenkeeper>().score) {}
    int score;
};

}

TEST_F(ServicesTest, WhatIsAskedForBeforeItsTurnIsMadeRightThen) {
    auto& locator = manager<ServiceLocator>();
    auto& announced = world.part<Announced>();
    int timesMade = 0;
    const auto addClubhouse = [&] {
        announced.add(Announced::Kind::Service, typeid(ClubhouseApi), "ClubhouseApi",
                      [&] { locator.registerService<ClubhouseApi>(std::make_shared<Clubhouse>()); });
    };
    // Announced in the reverse order of need: the clubhouse asks for the greenkeeper, who asks for
    // the score. The 3 comes back through both.
    addClubhouse();
    announced.add(Announced::Kind::Manager, typeid(Greenkeeper), "Greenkeeper", [&] { managers.add<Greenkeeper>(); });
    announced.add(Announced::Kind::Service, typeid(ScoreApi), "ScoreApi", [&] {
        ++timesMade;
        locator.registerService<ScoreApi>(std::make_shared<ScoreService>(3));
    });
    EXPECT_THROW(addClubhouse(), std::logic_error);
    EXPECT_EQ(timesMade, 0);
    announced.makeAll();
    EXPECT_EQ(dynamic_cast<Clubhouse&>(getService<ClubhouseApi>()).score, 3);
    // When makeAll reaches ScoreApi, it has already been made for the greenkeeper and isn't made
    // again.
    EXPECT_EQ(timesMade, 1);
}

TEST_F(ServicesTest, ACircleIsToldWithAllItsNames) {
    manager<ServiceLocator>();
    auto& announced = world.part<Announced>();
    // Leads into the circle without belonging to it, so the message begins at ScoreApi and leaves
    // out Referee.
    announced.add(Announced::Kind::Service, typeid(Referee), "Referee", [] { getService<ScoreApi>(); });
    announced.add(Announced::Kind::Service, typeid(ClubhouseApi), "ClubhouseApi", [] { getService<ScoreApi>(); });
    announced.add(Announced::Kind::Service, typeid(ScoreApi), "ScoreApi", [] { getService<ClubhouseApi>(); });
    try {
        announced.makeAll();
        FAIL() << "they have begun";
    } catch (const std::logic_error& error) {
        EXPECT_STREQ(error.what(), "each of these needs the next one to begin: ScoreApi -> ClubhouseApi -> ScoreApi");
    }
}
