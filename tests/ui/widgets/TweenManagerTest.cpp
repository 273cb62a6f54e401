/*
 * Checks how QorTweenManager shows and hides a node together with the tweens beside it. The tests
 * turn each event into a word in story, drive the manager by calls, taps or its blueprint, and
 * compare the whole story, so a missing, doubled or misplaced event fails. Alongside they check
 * what depends on visibility: whether taps are taken, the count in VisibilityManager, sounds,
 * canvases and cameras. The last test runs the tweens without a manager, to check their start and
 * end values.
 */
#include "engine/log/Log.h"
#include "engine/picture/Camera.h"
#include "engine/tween/MotionSetting.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/WidgetFixture.h"
#include "ui/widgets/tweens/QorDoTweens.h"
#include "ui/widgets/tweens/QorTweenManager.h"

using namespace Game;

namespace {

struct TweenManagerTest : WidgetFixture {
    std::string story;
    Object listener;

    // Tells what happens, in order: a letter for each event.
    QorTweenManager& watch(Node& node) {
        auto& manager = *node.get<QorTweenManager>();
        auto& events = manager.visibilityEvents;
        const std::pair<Event<>*, const char*> names[] = {{&events.onTweenOn, "on "},
                                                          {&events.onVisible, "visible "},
                                                          {&events.onONTweensComplete, "shown "},
                                                          {&events.onTweenOff, "off "},
                                                          {&events.onInvisible, "gone "}};
        // The init capture makes a copy under the same name, as a lambda could not capture a
        // structured binding directly before C++20.
        for (auto& [event, name] : names) event->subscribe(&listener, [this, name = name] { story += name; });
        return manager;
    }
    // Reading empties the story, so the next round begins with nothing told.
    std::string told() { return std::exchange(story, {}); }
};

// The example of a piece that needs no code, letter by letter.
constexpr std::string_view card = R"(
Card  at=center size=560,fit
  + CanvasGroup
  + AudioStateManager  enterSound=popupEnter exitSound=popupExit
  + QorTweenManager  startBehavior=PlayAutomatically options.allowInputUntilInvisible=true
    visibilityEvents  onVisible=stars.play
    delayedEvents  delay=0.4 callback=badge.On
    delayedEvents  delay=1.2 callback=hint.Show(true)
  + QorDoFade  onParameters.duration=0.25 offParameters.duration=0.15
  + QorDoScale
    onParameters  duration=0.5 startScale=0.6,0.6,1 easeMethod=custom easeCurve=0:0,0.6:1.12,1:1
    offParameters  duration=0.15 endScale=0.9,0.9,1 easeMethod=inCubic
  Node stars  at=center
    + ParticleBurst  count=40 color=brass
  Heading  textAlign=center text=openMystery.new-card
  Badge badge  at=topRight text=common.new
    + QorTweenManager
    + QorDoScale
  Caption hint  text=openMystery.tap-to-close
    + QorTweenManager
    + QorDoFade
  PrimaryButton  text=common.ok onClick=Off
)";
}

// Shown, hidden half-way and shown again; with reduced motion, and with canvases and cameras that rest meanwhile.
TEST_F(TweenManagerTest, APieceWithoutCodeComesAndGoes) {
    std::string sounds, withVisibility(card);
    withVisibility.insert(withVisibility.find("  + AudioStateManager"), "  + VisibilityManager\n");
    world.part<UISounds>().play = [&](std::string_view name) { sounds += std::string(name) + " "; };
    for (auto& [text, isReduced] : {std::pair(std::string(card), false),
                                    {std::string(card), true},
                                    {withVisibility, false},
                                    {withVisibility, true}}) {
        world.part<MotionSetting>().setReduced(isReduced);
        auto& canvas = Node::create("Own canvas").add<Canvas>();
        auto& camera = Node::create("Own camera").add<Camera>();
        Node& node = build(text);
        // The card plays by itself, but not yet while it is being built: the story begins with on,
        // although the listeners are added after build.
        QorTweenManager& manager = watch(node);
        auto* visibility = node.get<VisibilityManager>();
        if (visibility) {
            visibility->disableCanvasesWhenOff.emplace_back(canvas);
            visibility->disableCamerasWhenOff.emplace_back(camera);
        }
        auto& group = *node.get<CanvasGroup>();
        Node& badge = *node.child("badge");
        const auto badgeShown = [&] { return badge.localScale().x > 0.01f; };
        badge.get<QorTweenManager>()->visibilityEvents.onVisible.subscribe(&listener, [&] { story += "badge "; });
        const auto tapOk = [&] { tap(middle(*Element::of(node.child("PrimaryButton")))); };

        run(0.3);
        tapOk();  // too early: it is still coming
        EXPECT_FALSE(badgeShown());
        // Hidden at 0.3 seconds, before the badge's delay of 0.4, and shown again 0.05 later,
        // before the fade-out of 0.15 is over. So there is no gone between off and on, and the
        // badge comes once, with the second showing.
        manager.Off();
        run(0.05);
        manager.On();
        run(0.1);
        if (visibility) EXPECT_TRUE(visibility->IsVisible() && camera.isEnabled());
        run(0.9);
        EXPECT_NEAR(group.alpha(), 1, 1e-4f);
        EXPECT_NEAR(node.localScale().x, 1, 1e-4f);
        EXPECT_TRUE(badgeShown());
        // This makes 1.5 seconds since the second On, beyond the hint's delay of 1.2.
        run(0.5);
        EXPECT_GT(node.child("hint")->get<Label>()->alpha(), 0.1f);
        tapOk();
        run(0.05);
        // allowInputUntilInvisible keeps the card taking taps while it fades out. Once it is gone
        // it takes none, so the last tapOk adds no click to sounds.
        EXPECT_TRUE(group.blocksRaycasts);  // as long as it is seen
        run(0.3);
        EXPECT_FALSE(group.blocksRaycasts);
        tapOk();
        if (visibility) {
            // The camera is off as soon as the card is gone, while the canvas is still enabled
            // here and goes off during the 2.6 seconds that follow.
            EXPECT_EQ(visibility->getVisible(), 0);
            EXPECT_TRUE(canvas.isEnabled() && !camera.isEnabled());
            run(2.6);
            EXPECT_FALSE(canvas.isEnabled());
        }
        // The badge comes at 0.4 and the card's scale ends at 0.5, hence badge before shown.
        // Reduced motion has to tell the same story.
        EXPECT_EQ(told(), "on visible off on visible badge shown off gone ") << text << isReduced;
        EXPECT_EQ(std::exchange(sounds, {}), "popupEnter popupExit popupEnter click popupExit ");
        node.destroy(), canvas.node().destroy(), camera.node().destroy();
    }
}

TEST_F(TweenManagerTest, EveryWayInHasItsWayOut) {
    constexpr std::string_view plain = R"(
Node  at=center size=100,100
  + CanvasGroup
  + VisibilityManager
  + QorTweenManager
  + QorDoFade  onParameters.duration=0.1 offParameters.duration=0.1
  + QorDoScale  onParameters.duration=0.2 offParameters.duration=0.1
)";
    // A second On adds nothing, while SetOn leaves out on and shown, and tells visible even if
    // that was told before. Three loops of 0.2 seconds tell on and visible three times but shown
    // once, within the run of one second.
    struct {
        const char* way;
        std::function<void(QorTweenManager&)> come;
        std::string events;
    } cases[] = {
        {"shown", [](auto& manager) { manager.On(); }, "on visible shown off gone "},
        {"shown twice", [](auto& manager) { manager.On(), manager.On(); }, "on visible shown off gone "},
        {"jumped", [](auto& manager) { manager.SetOn(); }, "visible off gone "},
        {"jumped while shown", [](auto& manager) { manager.On(), manager.SetOn(); }, "on visible visible off gone "},
        {"three times", [](auto& manager) { manager.options.loops = 3, manager.On(); },
         "on visible on visible on visible shown off gone "},
        {"there from the beginning",
         [](auto& manager) {
             // Switching the manager off and on around the change lets it start anew with the new
             // startBehavior. Starting this way tells no event, so the story begins with off.
             manager.setEnabled(false);
             manager.startBehavior = QorTweenManager::OnState::StartOn;
             manager.setEnabled(true);
         },
         "off gone "},
    };
    for (auto& each : cases) {
        Node& node = build(plain);
        QorTweenManager& manager = watch(node);
        each.come(manager);
        run(1);
        EXPECT_TRUE(manager.IsVisible()) << each.way;
        if (each.way == std::string("jumped")) EXPECT_EQ(manager.Phase(), QorTweenManager::PhaseState::Showing);
        // Exactly 1, even after two calls of On or three loops; otherwise the single Off below
        // would not bring it back to 0.
        EXPECT_EQ(node.get<VisibilityManager>()->getVisible(), 1) << each.way;
        manager.Off();
        run(0.5);
        EXPECT_FALSE(manager.IsVisible()) << each.way;
        EXPECT_EQ(node.get<VisibilityManager>()->getVisible(), 0) << each.way;
        EXPECT_FALSE(node.get<CanvasGroup>()->blocksRaycasts) << each.way;
        EXPECT_EQ(told(), each.events) << each.way;
        node.destroy();
    }
}

// It is told of once, and nobody waits for it.
TEST_F(TweenManagerTest, ATweenWithNothingToChangeTakesNoPart) {
    LogCapture log;
    Node& node = build(R"(
Node  at=center size=100,100
  + QorTweenManager
  + QorDoTypesetColor
  + QorDoScale  onParameters.duration=0.2
)");
    QorTweenManager& manager = watch(node);
    manager.On();
    run(0.5);
    manager.Off();
    run(0.6);
    // Shown and gone still come, from the scale alone, so the manager does not wait for the colour
    // tween.
    EXPECT_EQ(told(), "on visible shown off gone ");
    EXPECT_EQ(log.lines.size(), 1u);
}

// The manager listens beside it, and takes nothing away.
TEST_F(TweenManagerTest, WhatABlueprintBindsToTheManagerStays) {
    Node& node = build(R"(
Node  at=center size=100,100
  + CanvasGroup
  + QorTweenManager
  + QorDoFade  onParameters.duration=0.1 offParameters.duration=0.1
    events  OnONTweenComplete=Off
)");
    QorTweenManager& manager = watch(node);
    // The end of the fade calls Off, and shown is not told on this way. The second round proves
    // that the binding outlives the first.
    for (int i = 0; i < 2; ++i) {
        manager.On();
        run(0.5);
        EXPECT_EQ(told(), "on visible off gone ");
    }
}

TEST_F(TweenManagerTest, EachTweenKeepsItsRules) {
    Node& node = build(R"(
Node  at=center size=100,100
  + CanvasGroup
  + QorDoFade  onParameters.useStartValues=false onParameters.startAlpha=0.5 offParameters.endAlpha=0.2
  + QorDoScale  offParameters.endScale=0.5 offParameters.duration=1 offParameters.easeMethod=linear
  + QorDoRotate  onParameters.endRotation=0,0,720 onParameters.easeMethod=linear
  + QorDoVariableExpandCollapse  collapsedHeight=40 rect=panel heightItems=first,second
  Node panel  at=top size=100,40
    Node first  at=top size=100,60
    Node second  at=top size=100,30 active=false
)");
    node.get<QorDoFade>()->TweenOn();  // always from its start value
    EXPECT_FLOAT_EQ(node.get<CanvasGroup>()->alpha(), 0.5f);
    node.get<QorDoFade>()->SetOff();  // as its hiding ends
    EXPECT_FLOAT_EQ(node.get<CanvasGroup>()->alpha(), 0.2f);
    node.get<QorDoScale>()->TweenOn();
    run(0.02);
    // Hiding starts from 1, not from whatever 0.02 seconds of growing had reached: linear from 1
    // to 0.5 in one second, it is at 0.75 half-way.
    node.get<QorDoScale>()->TweenOff();  // from its full size
    run(0.5);
    EXPECT_NEAR(node.localScale().x, 0.75f, 0.02f);
    node.get<QorDoRotate>()->TweenOn();
    // 720 degrees in one second make 540 after 0.75, which reads as 180. At 60 frames a second a
    // frame turns it by 12 degrees, so 13 leaves room for one.
    run(0.75);  // one and a half turns
    EXPECT_NEAR(node.localAngles().z, 180, 13);
    // The collapsed 40 and the 60 of first make 100; second is inactive, so its 30 are left out.
    node.get<QorDoVariableExpandCollapse>()->SetOn();  // as far as what is there needs
    EXPECT_FLOAT_EQ(Element::of(node.child("panel"))->height(), 100);
}
