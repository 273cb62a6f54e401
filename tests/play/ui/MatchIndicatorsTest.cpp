#include <gtest/gtest.h>

#include "assets/AssetManager.h"
#include "core/events/Published.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"
#include "play/AimedHole.h"
#include "play/ui/DecrementController.h"
#include "play/ui/FlagIconController.h"
#include "play/ui/PlayerHudElementController.h"
#include "presentation/effects/Flag.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/WidgetFixture.h"

namespace Game {

namespace {

struct NoGameData : GameDataServiceApi {
    Promise<GameData> getGlobalGameData(bool) override { return {}; }
    GameData getCachedGlobalGameData() const override { return nullptr; }
    void deletePersistedGameData() override {}
};

struct MatchIndicatorsTest : WidgetFixture {
    Node& managers = Node::create("managers");
    EventHub& hub = managers.add<EventHub>();
    EventBus& bus = managers.add<EventBusRef>().eventBus;
    AssetManager& assets = managers.add<AssetManager>();
    int sounds = 0;

    MatchIndicatorsTest() {
        managers.add<ServiceLocator>().registerService<GameDataServiceApi>(std::make_shared<NoGameData>());
        world.part<UISounds>().play = [this](std::string_view) { ++sounds; };
        world.part<Translation>().translate = [](std::string_view, std::string_view key, const Replacements& values) {
            return std::string(key) + (values.empty() ? "" : " " + values.front().second);
        };
    }
    template <class T>
    T& component(const std::string& name) {
        return *Blueprint::load(world, "Components/" + name)->instantiate(&root).get<T>();
    }
    static std::string text(const Component& owner, const char* label) {
        for (Label* each : owner.node().findAllBelow<Label>(Inactive::Include))
            if (each->name() == label) return each->text();
        return "?";
    }
};

}

TEST_F(MatchIndicatorsTest, TheShotTimerKeepsTheServersTimeToTheSecond) {
    auto& hud = component<PlayerHudElementController>("PlayerHud");
    EXPECT_FALSE(hud.isTimerActive());
    hud.setTimer(TimeUtil::gameTimeNow() + 20s, 20);
    run(5);
    EXPECT_EQ(hud.getTimerSeconds(), 15);
    EXPECT_EQ(text(hud, "timerField"), "");

    // Somebody sets the device's clock; the next answer of the server tells by how much.
    auto& clock = const_cast<ManualClock&>(dynamic_cast<const ManualClock&>(world.clock()));
    clock.set(clock.utc() + 1h);
    TimeUtil::setCurrentServerTimeOffsetAndLatency(-1h, {});
    run(5);
    EXPECT_EQ(hud.getTimerSeconds(), 10);
    EXPECT_EQ(sounds, 0);
    run(1);
    EXPECT_EQ(text(hud, "timerField"), "9");
    run(10);
    EXPECT_EQ(text(hud, "timerField"), "0");
    EXPECT_EQ(sounds, 10) << "one for each second from 9 to 0";
    hud.hideTimer();
    EXPECT_FALSE(hud.isTimerRunning());
    EXPECT_EQ(hud.getTimerSeconds(), 0);
}

TEST_F(MatchIndicatorsTest, StrokesFollowTheMatchUntilItsResult) {
    auto& hud = component<PlayerHudElementController>("PlayerHud");
    auto shown = [&] { return text(hud, "numShotsField"); };
    hud.setMaxShotsAllowed(5);
    hud.setNumShots(4);
    EXPECT_EQ(shown(), "number-shots 4");
    hud.setNumShots(5);
    EXPECT_EQ(shown(), "label.shots-stroke-limit 5");
    hud.setStrokedOut();
    EXPECT_EQ(shown(), "label.shots-stroke-out 5");
    hud.setFinal(HoleResult::Par);
    const std::string result = shown();
    EXPECT_TRUE(result.starts_with("label.shots-final ")) << result;
    hud.setNumShots(6);
    EXPECT_EQ(shown(), result);
    hud.reset();
    hud.isOpponent = true;
    hud.setNumShots(1);
    EXPECT_EQ(shown(), "number-shots 1");
}

TEST_F(MatchIndicatorsTest, APanelThatIsCalledBackWhileItLeavesStays) {
    auto& hud = component<PlayerHudElementController>("PlayerHud");
    const Element& panel = *Element::of(hud.node());
    hud.hide();
    run(0.2);
    EXPECT_LT(panel.anchoredPosition().x, 0);
    hud.show();
    run(1);
    EXPECT_TRUE(hud.node().isActive());
    EXPECT_EQ(panel.anchoredPosition().x, 0);
    hud.hide(PlayerHudElementController::Leaving::AtOnce);
    EXPECT_FALSE(hud.node().isActive());
}

TEST_F(MatchIndicatorsTest, TellsWhatAShotHasUsedUp) {
    auto& shown = component<DecrementController>("ShotDecrement");
    std::string raised;
    auto note = [&](std::vector<DecrementController::StateEvent>& events, const std::string& kind) {
        for (std::size_t i = 0; i < events.size(); ++i)
            events[i].callback.subscribe(&shown, [&raised, kind, i] { raised += kind + std::to_string(i); });
    };
    note(shown.onWithBallDecrement, "ball"), note(shown.onNoBallDecrement, "pins");
    Published<SidebandDataUpdatedEvent> reports;

    auto pin = [](const std::string& id, int quantity) {
        auto made = std::make_shared<InventoryPin>();
        made->pinId = id, made->quantity = quantity;
        made->config = std::make_shared<StatPinProgressionItem>();
        made->config->refillType = RefillType::refillable;
        return made;
    };
    const struct {
        RefillType ball;
        int ballLeft, firstLeft, secondLeft;
        const char* raised;
    } shots[] = {{RefillType::refillable, 4, 3, 3, "ball0"}, {RefillType::refillable, 4, 2, 3, "ball1"},
                 {RefillType::refillable, 5, 2, 2, "pins1"}, {RefillType::refillable, 5, 3, 2, "pins0"},
                 {RefillType::unlimited, 4, 3, 3, ""},       {RefillType::refillable, 5, 3, 3, ""}};
    for (auto& shot : shots) {
        auto ball = std::make_shared<InventoryBall>();
        ball->ballId = "basic", ball->quantity = 5;
        ball->config = std::make_shared<BallProgressionItem>();
        ball->config->refillType = shot.ball;
        shown.setBallInventoryItem(*ball);
        shown.setPinInventoryItems({pin("a", 3), nullptr, pin("b", 3)});
        shown.showDecrement();
        raised.clear(), sounds = 0;
        auto report = std::make_shared<SidebandData>();
        ball->quantity = shot.ballLeft;
        report->updatedInventoryBalls.emplace().push_back(ball);
        auto& pins = report->inventoryPins.emplace();
        pins["a"] = pin("a", shot.firstLeft), pins["b"] = pin("b", shot.secondLeft);
        for (int i = 0; i < 2; ++i) {  // the second one was not waited for
            reports.publish({.sidebandData = report});
            run(0.1);
        }
        EXPECT_EQ(raised, shot.raised);
        EXPECT_EQ(sounds, raised.empty() ? 0 : 1);
    }
}

struct FlagIconTest : testing::Test, AimedHole {};

TEST_F(FlagIconTest, StandsOverTheFlagWhileItIsInSight) {
    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    Node& icon = Blueprint::load(world, "Components/FlagIcon")->instantiate(&root);
    auto isShown = [&] {
        run(2);
        return icon.child("flagIcon")->isActive();
    };
    Flag* flag = Flag::current();
    ASSERT_TRUE(flag);
    flag->placeAtPosition(target());
    flag->setIsVisible(true);
    EXPECT_TRUE(isShown());
    flag->setIsVisible(false);
    EXPECT_FALSE(isShown());
    flag->setIsVisible(true);
    const Node& eye = *cameras->CurrentCameraTransform();
    flag->placeAtPosition(eye.position() - eye.forward() * 100.0f);
    EXPECT_FALSE(isShown()) << "behind the player";
}

}
