/*
 * Checks what is shown around a hole during a match: player panels with timer, strokes and chat,
 * the placement, the used up equipment and the icon over the flag. Components are built from their
 * blueprints, then driven by direct calls or by events published on the bus, while the fixture
 * runs the time. Translations are replaced by their keys and sounds by a counter, so that expected
 * values can be written down plainly. One test plays a whole minute with everything in place and
 * compares it second by second.
 */
#include <gtest/gtest.h>

#include "assets/AssetManager.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/match/MatchChat.h"
#include "models/GameDataServiceApi.h"
#include "models/HoleResult.h"
#include "models/SidebandData.h"
#include "play/AimedHole.h"
#include "play/ui/DecrementController.h"
#include "play/ui/HoleFigures.h"
#include "play/ui/PlacementMeter.h"
#include "play/ui/PlayerHudElementController.h"
#include "presentation/effects/Flag.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/WidgetFixture.h"

namespace Game {

namespace {

struct NoGameData : GameDataServiceApi {
    Promise<GameData> getGlobalGameData(bool) override { return {}; }
    // Users of the cached data get null here and have to manage without it.
    GameData getCachedGlobalGameData() const override { return nullptr; }
    void deletePersistedGameData() override {}
};

struct MatchIndicatorsTest : WidgetFixture {
    // Must stay the first of these members, since the ones below are added to this node as they
    // are initialized in order.
    Node& managers = Node::create("managers");
    EventHub& hub = managers.add<EventHub>();
    EventBus& bus = managers.add<EventBusRef>().eventBus;
    AssetManager& assets = managers.add<AssetManager>();
    int sounds = 0;

    MatchIndicatorsTest() {
        managers.add<ServiceLocator>().registerService<GameDataServiceApi>(std::make_shared<NoGameData>());
        world.part<UISounds>().play = [this](std::string_view) { ++sounds; };
        world.part<Translation>().translate = [](std::string_view, std::string_view key, const Replacements& values) {
            // Gives the key and the first value, so four strokes read "number-shots 4"; further
            // values are left out.
            return std::string(key) + (values.empty() ? "" : " " + values.front().second);
        };
    }
    template <class T>
    T& component(const std::string& name) {
        // The component has to sit on the top node of its blueprint, because get does not look
        // below it here.
        return *Blueprint::load(world, "Components/" + name)->instantiate(&root).get<T>();
    }
    static std::string text(const Component& owner, const char* label) {
        for (Label* each : owner.node().findAllBelow<Label>(Inactive::Include))
            if (each->name() == label) return each->text();
        // Tells a label that does not exist from one that is empty.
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
    // The number stays hidden until fewer than ten seconds are left.
    EXPECT_EQ(text(hud, "timerField"), "");

    // Somebody sets the device's clock.
    auto& clock = const_cast<ManualClock&>(dynamic_cast<const ManualClock&>(world.clock()));
    // The end was given as a time of day. A timer that kept comparing with the clock would be over
    // at once; it has to count on from the 15 seconds it had.
    clock.set(clock.utc() + 1h);
    run(5);
    EXPECT_EQ(hud.getTimerSeconds(), 10);
    EXPECT_EQ(sounds, 0);
    run(1);
    EXPECT_EQ(text(hud, "timerField"), "9");
    // This goes one second past the end, so it also shows that the field stops at 0 and that no
    // more sounds follow.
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
    // The limit of 5 is not reached yet; one stroke more changes the text even before the player
    // is out.
    hud.setNumShots(4);
    EXPECT_EQ(shown(), "number-shots 4");
    hud.setNumShots(5);
    EXPECT_EQ(shown(), "label.shots-stroke-limit 5");
    hud.setStrokedOut();
    EXPECT_EQ(shown(), "label.shots-stroke-out 5");
    hud.setFinal(HoleResult::Par);
    const std::string result = shown();
    EXPECT_TRUE(result.starts_with("label.shots-final ")) << result;
    // Once the result stands, late strokes are ignored until reset.
    hud.setNumShots(6);
    EXPECT_EQ(shown(), result);
    hud.reset();
    hud.setNumShots(1);
    EXPECT_EQ(shown(), "number-shots 1") << "a tie-breaker begins anew";
}

TEST_F(MatchIndicatorsTest, APanelThatIsCalledBackWhileItLeavesStays) {
    auto& hud = component<PlayerHudElementController>("PlayerHud");
    const Element& panel = *Element::of(hud.node());
    hud.hide();
    // Long enough to see the panel on its way out, but not gone yet.
    run(0.2);
    EXPECT_LT(panel.anchoredPosition().x, 0);
    hud.show();
    // By now the first movement would have ended too, and its end must not switch off the panel
    // that was called back.
    run(1);
    EXPECT_TRUE(hud.node().isActive());
    EXPECT_EQ(panel.anchoredPosition().x, 0);
    // Leaving at once needs no frame, so the panel is inactive on the next line.
    hud.hide(PlayerHudElementController::Leaving::AtOnce);
    EXPECT_FALSE(hud.node().isActive());
}

TEST_F(MatchIndicatorsTest, TellsWhatAShotHasUsedUp) {
    auto& shown = component<DecrementController>("ShotDecrement");
    std::string raised;
    // Subscribes to all events of a list and writes down its kind and index, so the string shows
    // which were raised and how often.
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
    // Before each shot there are 5 balls and 3 of each pin. With a ball used, the index is the
    // number of pins used as well: 4, 2, 3 gives ball1. Without a ball it is one less than the
    // pins: 5, 2, 2 gives pins1. An unlimited ball does not count, whatever the report says.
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
        // The null in the middle is an empty place between two pins.
        shown.setPinInventoryItems({pin("a", 3), nullptr, pin("b", 3)});
        shown.showDecrement();
        // Cleared after showDecrement, so that what is counted comes from the reports.
        raised.clear(), sounds = 0;
        auto report = std::make_shared<SidebandData>();
        // The former count of 5 was handed over above; now the same ball is lowered and goes into
        // the report as the new state.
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

// Everything around a hole at once, looked at after each second of a match. In its middle somebody corrects the
// device's clock by an hour.
TEST_F(MatchIndicatorsTest, FollowAMatchToTheSecond) {
    auto& own = component<PlayerHudElementController>("PlayerHud");
    auto& other = component<PlayerHudElementController>("PlayerHud");
    auto& place = component<PlacementMeter>("PlacementMeter");
    auto& used = component<DecrementController>("ShotDecrement");
    other.isOpponent = true;
    for (auto* hud : {&own, &other}) hud->setMaxShotsAllowed(3), hud->setNumShots(0);
    place.reset(), place.setNumPayers(20), place.setMinPlacementRank(8), place.setCurrentRank(20);
    int usedUp = 0;
    for (auto& event : used.onWithBallDecrement) event.callback.subscribe(&used, [&] { ++usedUp; });
    Published<SidebandDataUpdatedEvent> reports;
    InventoryBall ball;
    ball.ballId = "dewdrop", ball.quantity = 6;
    ball.config = std::make_shared<BallProgressionItem>();
    ball.config->refillType = RefillType::refillable;
    auto shoot = [&](PlayerHudElementController& hud, int strokes, int rank) {
        hud.hideTimer();
        hud.setNumShots(strokes);
        place.setCurrentRank(rank);
        // The opponent's shot uses up nothing of the player's, so the decrement is left alone.
        if (&hud == &other) return;
        used.setBallInventoryItem(ball);
        used.showDecrement();
    };
    auto report = [&] {
        auto news = std::make_shared<SidebandData>();
        // Lowers the count before the copy is made, so the reports say 5 and then 4, and a report
        // already sent does not change later.
        --ball.quantity;
        news->updatedInventoryBalls.emplace().push_back(std::make_shared<InventoryBall>(ball));
        reports.publish({.sidebandData = news});
    };
    auto turn = [](PlayerHudElementController& hud, int seconds) {
        hud.setTimer(TimeUtil::gameTimeNow() + std::chrono::seconds(seconds), seconds);
    };
    auto correctClock = [&] {
        auto& clock = const_cast<ManualClock&>(dynamic_cast<const ManualClock&>(world.clock()));
        clock.set(clock.utc() + 1h);
    };
    // What happens at the start of a second. The reports come one or two seconds after the
    // player's own shots, as an answer from a server would. The clock is put forward in the middle
    // of the first turn and leaves no trace in the table below.
    const std::map<int, std::function<void()>> match = {
        {0, [&] { turn(own, 20); }},
        {7, correctClock},
        {14, [&] { shoot(own, 1, 9), turn(other, 15); }},
        {15, report},
        {21, [&] { shoot(other, 1, 9), turn(own, 20); }},
        {38, [&] { shoot(own, 2, 8), turn(other, 15); }},
        {40, report},
        {53, [&] { other.hideTimer(), other.setStrokedOut(), own.setFinal(HoleResult::Par); }},
    };
    // A row holds until the next one begins. An end is the start of the turn plus its length: the
    // opponent's turn from 14 with 15 seconds ends at 29, but the shot at 21 cuts it short.
    const struct {
        int from, ownEnds, otherEnds;  // when their time is over, 0: it is not their turn
        const char *ownStrokes, *otherStrokes, *rank;
    } shown[] = {{0, 20, 0, "number-shots 0", "number-shots 0", "20th"},
                 {14, 0, 29, "number-shots 1", "number-shots 0", "9th"},
                 {21, 41, 0, "number-shots 1", "number-shots 1", "9th"},
                 {38, 0, 53, "number-shots 2", "number-shots 1", "8th"},
                 {53, 0, 0, "label.shots-final ", "number-shots 1", "8th"}};
    auto now = std::begin(shown);
    for (int second = 0; second < 60; ++second) {
        SCOPED_TRACE("after " + std::to_string(second) + " s");
        if (auto event = match.find(second); event != match.end()) event->second();
        // Moves on by one row when its second has come, and stays on the last.
        if (now + 1 != std::end(shown) && (now + 1)->from == second) ++now;
        auto left = [&](int end) { return end ? end - second : 0; };
        EXPECT_EQ(own.getTimerSeconds(), left(now->ownEnds));
        EXPECT_EQ(other.getTimerSeconds(), left(now->otherEnds));
        // A prefix is enough here, since the text of the result follows "label.shots-final ".
        EXPECT_TRUE(text(own, "numShotsField").starts_with(now->ownStrokes));
        EXPECT_EQ(text(other, "numShotsField"), now->otherStrokes);
        // Timers and strokes are right at once, while the decrement and the rank get 0.7 seconds
        // to show. The 0.3 below completes the second, so that the loop and the timers keep step.
        run(0.7);
        // Two comparisons added as numbers: 0 before the first report, 1 from second 15 and 2 from
        // second 40.
        EXPECT_EQ(usedUp, (second >= 15) + (second >= 40));
        EXPECT_EQ(text(place, "currentRankField"), now->rank);
        run(0.3);
    }
}

TEST_F(MatchIndicatorsTest, APlayerIsHeardOnceAndTheirPanelComes) {
    auto& hud = component<PlayerHudElementController>("PlayerHud");
    auto& bubble = *hud.node().findBelow<H2HChatBubble>(Inactive::Include);
    (void)hud.setUserInfo("marta", 1204);
    run(0.1);
    Published<H2HChatMessagesUpdatedEvent> chat;
    std::vector<ChatMessage> messages;
    auto say = [&](const char* who, const char* what, const char* name = "") {
        // The event carries all messages so far, not just the new one, so the panel has to know by
        // itself what it has shown. Ids count up from 1 with the length of the list.
        auto& message = messages.emplace_back(std::make_shared<PreCannedTextChatItem>(what));
        message.id = std::int64_t(messages.size());
        message.sender = {who, name, ""};
        chat.publish({.chatMessages = messages});
        run(0.4);
    };
    // A hidden bubble may still hold its last text, so it counts as saying nothing.
    auto said = [&] { return bubble.node().isActive() ? text(bubble, "messageField") : ""; };
    hud.hide(PlayerHudElementController::Leaving::AtOnce);
    say("ken", "phrase-1");
    EXPECT_FALSE(hud.node().isActive()) << "somebody else";
    say("marta", "phrase-2");
    EXPECT_TRUE(hud.node().isActive());
    EXPECT_EQ(said(), "phrase-2");
    // Time enough for the bubble to go away by itself.
    run(4);
    EXPECT_EQ(said(), "");
    say("ken", "phrase-3");
    say("marta", "private-chat-text-1");
    EXPECT_EQ(said(), "") << "said before, or not for here";
    hud.chatBubbleEnabled = false;
    say("marta", "phrase-4");
    EXPECT_EQ(said(), "");
    // After a while without a link there are many; only the newest is news.
    for (int i = 0; i < 4; ++i) {
        messages.push_back(messages.back());
        ++messages.back().id;
    }
    hud.chatBubbleEnabled = true;
    say("marta", "new");
    EXPECT_EQ(said(), "new");
}

struct FlagIconTest : testing::Test, AimedHole {};

TEST_F(FlagIconTest, StandsOverTheFlagWhileItIsInSight) {
    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    Node& icon = Blueprint::load(world, "Components/FlagIcon")->instantiate(&root);
    auto isShown = [&] {
        // Gives the icon time to come or go before its state is read.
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
    // The flag is marked visible again, so its place alone has to hide the icon. A point behind
    // the camera can still be projected onto the screen, which is why the direction must be looked
    // at too.
    flag->placeAtPosition(eye.position() - eye.forward() * 100.0f);
    EXPECT_FALSE(isShown()) << "behind the player";
}

}
