/*
 * Drives delayed actions, messengers, an animator's parameters and page states, and checks what
 * they tell and when. Callbacks write into one shared string that is compared as a whole, so a
 * message that is missing, out of turn or told twice shows at once. Tests that stamp their
 * messages with frames call begin() first, which sets the frame to count from and empties the
 * string. Delays in seconds come out at 60 frames a second, so 0.2 is 12 frames.
 */
#include "ui/repertoire/EventMessengers.h"
#include "ui/repertoire/StateManagers.h"
#include "ui/repertoire/UIEventHelpers.h"
#include "ui/widgets/AnimatorParameterSetter.h"
#include "ui/widgets/SpawnedObjects.h"
#include "ui/widgets/WidgetFixture.h"
#include "ui/widgets/messengers/DelayedActionDispatcher.h"
#include "ui/widgets/tweens/QorTweenManager.h"

using namespace Game;

namespace {

struct MessengersTest : WidgetFixture {
    Node& node = Node::create("owner");
    std::string story;
    Object listener;
    // Returns an action that notes the word and the frames gone by since begin(). The frame is
    // read when the action runs, not when it is made, and the fixture has to outlive the action.
    std::function<void()> say(std::string word) {
        return [this, word = std::move(word)] { story += word + "@" + std::to_string(world.time.frame - began) + " "; };
    }
    std::int64_t began = 0;
    void begin() {
        DelayedActionDispatcher::start(
            &node.getOrAdd<EventMessenger>(), [] {}, 0);  // there is one now
        // This frame goes by before the count starts, so setting up the dispatcher does not shift
        // the stamps.
        world.frame();
        began = world.time.frame;
        story.clear();
    }
    void frames(int count) {
        while (count--) world.frame();
    }
};

}

TEST_F(MessengersTest, ActionsWaitForFramesAndEndWithTheirOwner) {
    begin();
    auto& owner = node.add<ClicksRequiredEventMessenger>();
    auto& other = node.add<ClicksRequiredEventMessenger>();
    world.time.scale = 0;  // frames, not game time
    // A float counts seconds and an int counts frames: 0.2f ends after 12 frames, 5 after five.
    const int first = DelayedActionDispatcher::start(&owner, say("fifth"), 0.2f);
    EXPECT_EQ(DelayedActionDispatcher::start(&owner, say("second"), 5), first + 1);
    DelayedActionDispatcher::start(&owner, say("first"), 5 - 1);
    DelayedActionDispatcher::start(
        &owner,
        [this, &owner] {
            DelayedActionDispatcher::start(&owner, say("third"), 0);  // in the next pass at the earliest
            throw std::runtime_error("the others still run");
        },
        5);
    int collected = 0;  // is not called back once its frame has come
    DelayedActionDispatcher::start(
        &owner, [&] { DelayedActionDispatcher::cancel(collected); }, 8);
    // Both actions are due in frame 8. The first one holds this number by reference, because it
    // does not exist until here, and although it runs first "fourth" is still told.
    collected = DelayedActionDispatcher::start(&owner, say("fourth"), 8);
    const int cancelled = DelayedActionDispatcher::start(&owner, say("never"), 5);
    DelayedActionDispatcher::cancel(cancelled);
    DelayedActionDispatcher::start(&other, say("never"), 5);
    // Takes back what this owner has started so far. The action started after it is dropped for
    // another reason: its owner is destroyed.
    DelayedActionDispatcher::cancel(&other);
    DelayedActionDispatcher::start(&other, say("never"), 5);
    other.destroy();
    int reported = 0;
    world.onException = [&](const Failure&, std::string_view) { ++reported; };
    frames(20);
    // "first" was started after "second" but is due a frame earlier. "third" is started in frame 5
    // without a delay and comes in 6.
    EXPECT_EQ(story, "first@4 second@5 third@6 fourth@8 fifth@12 ");
    EXPECT_EQ(reported, 1);
}

TEST_F(MessengersTest, MessengersTellInTime) {
    begin();
    Node& guides = Node::create("guides");
    auto& cascade = node.add<CascadeEventMessenger>();
    cascade.elements.resize(3);
    for (std::size_t i = 0; i < 3; ++i) {
        Node& guide = Node::create("guide", &guides);
        guide.setActive(i != 1);
        cascade.elements[i].guideObject = guide;
        cascade.elements[i].onGuideObjectActive.subscribe(&listener, say(std::string(1, char('A' + i))));
    }
    cascade.SendEvents();
    frames(30);
    // One step takes 12 frames. The hidden guide is passed over without using up a step, so C
    // comes at 24 and not at 36.
    EXPECT_EQ(std::exchange(story, {}), "A@12 C@24 ");

    auto& clicks = node.add<ClicksRequiredEventMessenger>();
    clicks.onFirstClick.subscribe(&listener, [this] { story += "first "; });
    clicks.onSubsequentClick.subscribe(&listener, [this] { story += "next "; });
    clicks.onRequiredClicks.subscribe(&listener, [this] { story += "all "; });
    clicks.SetRequiredClicks(3);
    for (int i = 0; i < 4; ++i) clicks.OnClick();
    // The third click tells "all" in place of "next", and the fourth tells nothing.
    EXPECT_EQ(std::exchange(story, {}), "first next all ");

    // A new state silences all that the last one still had to say.
    auto& boolean = node.add<BooleanEventMessenger>();
    boolean.trueEvents.resize(3), boolean.falseEvents.resize(1);
    for (std::size_t i = 0; i < 3; ++i) {
        // Due after 0, 6 and 12 frames.
        boolean.trueEvents[i].delayTime = 0.1f * float(i);
        boolean.trueEvents[i].onInvoke.subscribe(&listener, [this] { story += "true "; });
    }
    boolean.falseEvents[0].onInvoke.subscribe(&listener, [this] { story += "false "; });
    boolean.InvokeEvents(true);
    // Asking for the same state again must not tell its events twice.
    boolean.InvokeEvents(true);
    frames(8);
    // After 8 frames the events due at 0 and 6 have been told, and the one due at 12 is silenced.
    boolean.InvokeEvents(false);
    frames(30);
    EXPECT_EQ(std::exchange(story, {}), "true true false ");
}

// While the game's clock stands, widgets go on; what flies with the game waits, and so does a limit.
TEST_F(MessengersTest, EachCountsByItsOwnClock) {
    world.time.scale = 0;
    Node& page = build(R"(
Node  at=fill
  Node hint
    + QorTweenManager
      delayedEvents  delay=0.2 callback=limited.SendMessages
    + BooleanEventMessenger
      trueEvents  delayTime=0.2 onInvoke=limited.SendMessages,limited.InvokeEventMessage
  Node limited
    + RateLimitedEventMessenger
  Node bag
    + UISpawnedObjectOrigin  cloneDestination=wallet
      cloneTemplate=Coin
  Node wallet
    + UISpawnedObjectDestination

Node Coin  size=10,10
)");
    page.child("limited")->get<RateLimitedEventMessenger>()->eventMessage.subscribe(&listener,
                                                                                    [&] { story += "told "; });
    page.child("wallet")->get<UISpawnedObjectDestination>()->hitEvents.subscribe(&listener, [&] { story += "hit "; });
    page.child("hint")->get<QorTweenManager>()->On();
    page.child("hint")->get<BooleanEventMessenger>()->InvokeEvents(true);
    page.child("bag")->get<UISpawnedObjectOrigin>()->OnSpawnClones();
    run(1);
    // Three calls reach the messenger after 0.2 seconds, two of them through SendMessages. The
    // limit lets one of those pass and does not run out while the game's clock stands.
    // InvokeEventMessage goes around it.
    EXPECT_EQ(story, "told told ");  // the second one without its limit
    world.time.scale = 1;
    run(1);
    EXPECT_EQ(story, "told told hit ");
}

// It says so at once; the animator hears of it at the end of the next frame, switched on again.
TEST_F(MessengersTest, AnAnimatorIsWokenBeforeItIsToldAnything) {
    Node& meter = build(R"(
Node meter  at=center size=10,10
  + Animator
    moves  to=shown when=wall
  + AnimatorParameterSetter  waitFrames=3
  state shown  offset=0,5
)");
    auto& animator = *meter.get<Animator>();
    auto& setter = *meter.get<AnimatorParameterSetter>();
    setter.OnTriggerSet.subscribe(&listener, [this](const std::string& name) { story += name; });
    animator.setEnabled(false);
    setter.SetTrigger("wall");
    setter.ToggleBool("on"), setter.ToggleBool("on");  // both read what was before
    EXPECT_EQ(story, "wall");
    world.frame();
    EXPECT_TRUE(animator.isEnabled());
    EXPECT_FALSE(setter.getBool("on"));
    world.frame();
    // The first frame woke the animator and the second hands over the value. Both toggles saw
    // false and asked for true, so the result is true and not false again.
    EXPECT_TRUE(setter.getBool("on"));
    world.frame();
    EXPECT_EQ(animator.state(), "shown");
    setter.DisableAnimator();
    setter.SetBoolTrue("on");  // takes it back
    // This is longer than waitFrames=3, so a switching off that was still pending would have come
    // by now.
    frames(8);
    EXPECT_TRUE(animator.isEnabled());
    setter.DisableAnimator();
    frames(5);
    EXPECT_FALSE(animator.isEnabled());
}

TEST_F(MessengersTest, PagesGoByTheirNumber) {
    Node& pages = build(R"(
Node pages  at=fill
  + SceneNodeStateManager  objectsInAllStates=frame
    states  stateName=news enableObjects=news
    states  stateName=rewards enableObjects=rewards allowRefresh=true
    states  stateName=both enableObjects=news,rewards
  Node frame
  Node news
  Node rewards
)");
    auto& manager = *pages.get<SceneNodeStateManager>();
    int refreshed = 0;
    manager.states[1].onStateActive.subscribe(&listener, [&] { ++refreshed; });
    auto shown = [&] {
        std::string names;
        for (Node* child : pages.children())
            if (child->isActive()) names += child->name() + " ";
        return names;
    };
    EXPECT_EQ(shown(), "frame news rewards ");  // nobody has asked for a page
    // Number 7 lies beyond the last state, so just the frame that belongs to all states remains.
    // With -1 that is hidden too.
    const std::pair<int, const char*> steps[] = {{0, "frame news "},    {1, "frame rewards "},
                                                 {1, "frame rewards "}, {2, "frame news rewards "},
                                                 {7, "frame "},         {-1, ""}};
    for (auto& [page, names] : steps) {
        manager.GoToState(page);
        EXPECT_EQ(shown(), names) << page;
    }
    // Once on arriving at page 1 and once for the repeated call, which allowRefresh lets through.
    EXPECT_EQ(refreshed, 2);
    manager.GoToState(0);
    // Steps wrap around: back from the first of three states leads to the last, and on from there
    // to the first.
    manager.GoToPreviousState();
    EXPECT_EQ(manager.getActiveState(), 2);
    manager.GoToNextState();
    EXPECT_EQ(manager.getActiveState(), 0);
    for (int i = 0; i < 20; ++i) {
        const int before = manager.getActiveState();
        manager.GoToRandomState();
        EXPECT_NE(manager.getActiveState(), before);
    }
    // The current page may be one of those cut off here, and still the next call has to end at 0.
    manager.states.resize(1);
    manager.GoToRandomState();  // there is no other: it does not look for one for ever
    EXPECT_EQ(manager.getActiveState(), 0);
}
