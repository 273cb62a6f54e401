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
    void destroy() override { value = 0; }
    int value;
};
}

TEST_F(ServicesTest, TheNewestManagerCountsUntilAnyOfThemIsDestroyed) {
    EXPECT_TRUE(Referee::instanceInvalid());
    auto& first = managers.add<Referee>();
    auto& second = managers.add<Referee>();
    EXPECT_EQ(Referee::instance(), &second);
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
    EXPECT_EQ(getService<ScoreApi>().score(), 0);
}
