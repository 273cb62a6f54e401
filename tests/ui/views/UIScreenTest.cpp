/*
 * Checks what a UIView and a UIScreen do themselves: loading with dependencies, passing data to
 * panels, running transitions, and announcing shows and hides on the hub. Some tests instantiate a
 * screen and call show or hide directly, others go through a layer or the notification queue of
 * the manager. Most steps are timed with run, and the times are chosen just before or after the
 * end of an animation, so changing a length breaks the tests that depend on it.
 */
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {
// A panel that notes what its screen passes on: text becomes the title, and the presence of a
// state is remembered. The text "broken" makes it fail before the base class begins to load.
struct Panel : UIView {
    void beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) override {
        wasRestored = bool(state);
        if (auto* text = data.as<std::string>()) title = *text;
        if (title == "broken") return promise.reject(std::runtime_error("no panel"));
        UIView::beginLoad(promise, data, state);
    }
    std::string title;
    // Starts as true, so that false later proves that beginLoad ran and was given no state.
    bool wasRestored = true;
    static void describe(Fields<Panel>& f) { f.inherit<UIView>(); }
};
const ComponentClass<Panel> panelClass("TestPanel");
}

TEST_F(ViewFixture, PanelsLiveWithTheirScreen) {
    write("Whole", R"(
SampleScreen  at=fill
  TestPanel shown  at=fill
    + CanvasGroup
    TestPanel inner  at=fill
  TestPanel later  at=fill autoShowHide=false active=false
    + CanvasGroup
  SampleScreen other  at=fill
)");
    // The name may be a path such as "shown/inner". A child without a Panel gives null, as "other"
    // does below.
    auto panel = [&](const char* name) { return current()->node().child(name)->get<Panel>(); };
    screens.addView("Whole", "broken"), run(1);  // a panel that fails does not stop its screen
    ASSERT_TRUE(current());
    EXPECT_TRUE(current()->doneShowing);
    // The failed panel is switched off and the rest of the screen carries on.
    EXPECT_FALSE(panel("shown")->node().isActive());
    EXPECT_FALSE(panel("shown")->isShowing);

    screens.addView("Whole", "fine"), run(1);
    EXPECT_EQ(panel("shown")->title, "fine");
    EXPECT_FALSE(panel("shown")->wasRestored);
    EXPECT_EQ(panel("shown")->canvasGroup->alpha(), 1);
    // autoShowHide=false keeps a panel from being shown with its screen, but it is loaded and gets
    // the data all the same.
    EXPECT_EQ(panel("later")->title, "fine");
    EXPECT_FALSE(panel("later")->isShowing);
    EXPECT_EQ(panel("shown/inner")->parentView, panel("shown"));
    EXPECT_EQ(panel("other"), nullptr);
    // A screen inside a screen is not treated as a panel: nobody loads it.
    EXPECT_EQ(current()->node().child("other")->get<SampleScreen>()->loadState, UIView::LoadState::NONE);

    UIView& view = *panel("shown");
    int hides = 0;
    view.onHide.subscribe(&view, [&] { ++hides; });
    // The hide is announced and clicks are let through at once, while the fade has yet to run:
    // alpha is still 1.
    view.hide(false);
    EXPECT_EQ(hides, 1);
    EXPECT_EQ(view.canvasGroup->alpha(), 1);
    EXPECT_FALSE(view.canvasGroup->blocksRaycasts);
    // A second hide does not wait for the fade of the first but ends it on the spot.
    view.hide(ViewPromise(), false);
    EXPECT_EQ(view.canvasGroup->alpha(), 0);
    screens.unloadAndHideCurrentView(), run(1);
    EXPECT_EQ(SampleScreen::alive, 0);
}

TEST_F(ViewFixture, PanelsOfAKeptScreenLoadAgainAfterAFailure) {
    write("Kept", "SampleScreen  at=fill cache=true\n  TestPanel panel  at=fill\n    + CanvasGroup\n");
    screens.addView("Kept"), run(1);
    SampleScreen& screen = *current();
    screens.addView("A"), run(1);
    // Leaves a failed dependency on the kept screen: the next load meets it and fails, and the one
    // after must not meet it again.
    screen.addLoadDependency(Promise<>::rejected(std::runtime_error("no picture")));
    for (bool fails : {true, false}) {
        auto load = screens.loadView(&screen);
        run(1);
        EXPECT_EQ(load.isRejected(), fails);
    }
    EXPECT_EQ(current(), &screen);
    EXPECT_EQ(screen.node().child("panel")->get<Panel>()->loadState, UIView::LoadState::DONE_LOADING);
}

TEST_F(ViewFixture, AViewHasLoadedWhenAllThatItWaitsForHas) {
    UIView& view = Node::create("View", &screens.node()).add<UIView>();
    ViewPromise atOnce, own, waiting, failing;
    view.beginLoad(atOnce, {}, {});
    // Nothing to wait for, so the answer comes within the call and no frame is needed.
    EXPECT_TRUE(atOnce.isResolved());
    // A promise that is settled before the load begins keeps its own answer.
    own.reject(std::runtime_error("its own answer"));
    view.beginLoad(own, {}, {});
    EXPECT_TRUE(own.isRejected());

    Promise<int> number;
    view.afterLoad();  // forgets what the last load waited for
    view.addLoadDependency(number);
    view.beginLoad(waiting, {}, {});
    EXPECT_TRUE(waiting.isPending());
    // Settling the last dependency settles the load right away.
    number.resolve(7);
    EXPECT_TRUE(waiting.isResolved());
    view.addLoadDependency(Promise<>::rejected(std::runtime_error("no picture")));
    view.beginLoad(failing, {}, {});
    ASSERT_TRUE(failing.isRejected());
    // The reason of the dependency is passed on unchanged.
    EXPECT_EQ(failing.failure().message(), "no picture");
}

TEST_F(ViewFixture, TransitionsBeginAndEndWhereTheyShould) {
    using enum ScreenAnimation;
    // Places are those of the middle of the screen, with 0,0 as its resting place. Reverse mirrors
    // the sideways slides, 48 becoming -48, and turns the slide from the top round, from 0 to
    // 1920. SHRINK and HIDE_INSTANT are tried in one direction only.
    struct {
        ScreenAnimation animation;
        bool reverse;
        Vec2 begin, end;
        float beginAlpha, endAlpha;
        double length;
    } cases[] = {{SLIDE_IN_FROM_RIGHT, false, {48, 0}, {0, 0}, 0, 1, 0.24},
                 {SLIDE_IN_FROM_RIGHT, true, {-48, 0}, {0, 0}, 0, 1, 0.24},
                 {SLIDE_IN_FROM_BOTTOM, false, {0, -64}, {0, 0}, 0, 1, 0.22},
                 {SLIDE_IN_FROM_TOP, false, {0, 1920}, {0, 0}, 1, 1, 0.22},
                 {SLIDE_IN_FROM_TOP, true, {0, 0}, {0, 1920}, 1, 1, 0.22},
                 {FADE_IN, true, {0, 0}, {0, 0}, 0, 1, 0.24},
                 {SHOW_INSTANT, false, {0, 0}, {0, 0}, 1, 1, 0},
                 {GROW, false, {0, -64}, {0, 0}, 0, 1, 0.22},
                 {SLIDE_OUT_TO_LEFT, false, {0, 0}, {-48, 0}, 1, 0, 0.24},
                 {SLIDE_OUT_TO_LEFT, true, {0, 0}, {48, 0}, 1, 0, 0.24},
                 {SHRINK, true, {0, 0}, {0, -64}, 1, 0, 0.16},
                 {HIDE_INSTANT, false, {0, 0}, {0, 0}, 0, 0, 0}};
    for (auto& each : cases) {
        SCOPED_TRACE(enumText(each.animation));
        Node& node = Blueprint::load(world, "A")->instantiate(&screens.node());
        UIScreen& screen = *node.get<UIScreen>();
        auto isAt = [&](Vec2 place, float alpha) {
            // No frame has run since show or hide was called, so the layout must be brought up to
            // date before the place is read.
            interface.get<Canvas>()->layOutNow();
            Vec2 middle = Element::of(node)->worldRect().center();
            EXPECT_NEAR(middle.x, place.x, 1);
            EXPECT_NEAR(middle.y, place.y, 1);
            EXPECT_NEAR(screen.canvasGroup->alpha(), alpha, 0.001f);
        };
        ViewPromise over, again;
        // Tells the two kinds apart by the table: rows that hide end at alpha 0, rows that show at
        // 1.
        bool isHide = each.endAlpha == 0;
        if (isHide) {
            // A hide needs a screen that is fully shown, or it would have nothing to animate.
            screen.show(false), run(1);
            screen.hideAnimation = each.animation;
            screen.hide(over, each.reverse);
        } else {
            screen.showAnimation = each.animation;
            screen.show(over, each.reverse);
        }
        isAt(each.begin, each.beginAlpha);
        if (each.length > 0) {
            // For a length of 0.24 this stops at 0.21, still pending; the 0.06 below leads to
            // 0.27, when it must be over. Instant ones skip the first check.
            run(each.length - 0.03);
            EXPECT_TRUE(over.isPending());
        }
        run(0.06);
        EXPECT_TRUE(over.isResolved());
        isAt(each.end, each.endAlpha);
        if (isHide)
            screen.hide(again, false);
        else
            screen.show(again, false);
        EXPECT_TRUE(again.isResolved());  // it is so already
        node.destroy();
    }
}

// A kept one would otherwise fade in behind the one that it follows.
TEST_F(ViewFixture, TheNewScreenStandsInFront) {
    write("Kept", "SampleScreen  at=fill cache=true\n");
    for (const char* name : {"Kept", "A", "Kept"}) {
        // Looks after 0.1, while the old screen is still there to be in front of. The second
        // "Kept" was already a child of the layer and has to be moved to the end.
        screens.addView(name), run(0.1);
        EXPECT_EQ(current()->node().siblingIndex(), screens.node().children().size() - 1);
        run(1);
    }
    EXPECT_EQ(SampleScreen::alive, 1);
}

TEST_F(ViewFixture, AHideFinishesTheShowThatStillRuns) {
    UIScreen& screen = *Blueprint::load(world, "A")->instantiate(&screens.node()).get<UIScreen>();
    std::vector<std::string> heard;
    hub.subscribe<ScreenBeginShowEvent>(&screens,
                                        [&](auto& event) { heard.push_back("show " + event.screen->name()); });
    hub.subscribe<ScreenBeginHideEvent>(&screens,
                                        [&](auto& event) { heard.push_back("hide " + event.screen->name()); });
    world.frame();
    ViewPromise shown;
    screen.show(shown, false);
    run(0.1);
    EXPECT_TRUE(shown.isPending());
    screen.hide(false);
    // The hide settles the show that it interrupts, so nobody waits on it for ever.
    EXPECT_TRUE(shown.isResolved());
    run(0.1);
    EXPECT_EQ(heard, (std::vector<std::string>{"show A", "hide A"}));
    EXPECT_TRUE(screen.onBackButton().isRejected());

    managers.destroy();  // a soft restart: the next screens are heard on the new hub
    world.frame();
    // The earlier subscriptions were made on the hub that is gone, hence a new one with its own
    // word, "again".
    Node::create("managers").add<EventHub>().subscribe<ScreenBeginShowEvent>(&screens, [&](auto& event) {
        heard.push_back("again " + event.screen->name());
    });
    screens.addView("B"), run(0.5);
    EXPECT_EQ(heard.back(), "again B");
}

TEST_F(ViewFixture, NotificationsComeOneAfterTheOther) {
    for (const char* name : {"Note", "Gift"}) write(name, "SampleScreen  at=fill autoShowHide=false\n");
    std::vector<Promise<>> hidden;
    for (const char* path : {"Note", "Note", "Note", "Gift"})
        hidden.push_back(ui.showNotification(Window<>{path}, std::make_shared<NotificationLoadData>()));
    run(1);
    UILayer& layer = *ui.getUILayer(LayerType::Notification);
    // Joins the names of all showing views, so two notifications at a time would give "Note Note
    // ".
    auto shown = [&] {
        std::string names;
        for (auto* view : layer.node().findAllBelow<SampleScreen>())
            if (view->isShowing) names += view->name() + " ";
        return names;
    };
    EXPECT_EQ(shown(), "Note ");
    EXPECT_TRUE(ui.isMessageDisplayed("Note"));
    // Taken before anything is unloaded: the waiting ones already exist, and the indices below
    // rely on this order.
    auto notes = layer.node().findAllBelow<SampleScreen>();
    layer.unloadAndHideView(notes[2]);  // one that waits
    run(1);
    EXPECT_EQ(shown(), "Note ");
    for (const char* next : {"Note ", "Gift "}) {
        // The index is 0 for "Note " and 1 for "Gift ". Closing notes[0] brings up notes[1];
        // closing that one skips the removed notes[2] and brings up the gift.
        layer.unloadAndHideView(notes[next[0] == 'G']), run(1);
        EXPECT_EQ(shown(), next);
    }
    layer.unloadAndHideAllViews(), run(1);
    EXPECT_FALSE(ui.isAnyMessageDisplayed());
    EXPECT_EQ(SampleScreen::alive, 0);
    EXPECT_TRUE(ui.showNotification(Window<>{"Nowhere"}, std::make_shared<NotificationLoadData>()).isRejected());
    // Three were asked for, including the one that was removed before its turn.
    EXPECT_EQ(ui.getLayerLoadQuantity("Note"), 3);
    EXPECT_EQ(ui.getLayerLoadQuantity("A"), 0);
}

TEST_F(ViewFixture, ANotificationStaysForItsTime) {
    // No title, a wait of 4 and a stay of 2. It is absent at 3.9, fully there at 4.4, still
    // pending at 6.1 and gone by 7.1, not counting the 5 seconds for which time stands still.
    auto thanks = ui.showNotification(std::make_shared<NotificationLoadData>(std::nullopt, "Thanks!", 4, 2));
    auto* toast = interface.findBelow<NotificationController>();
    run(3.9);
    toast->dismiss();  // it is not there yet
    EXPECT_FALSE(toast->isShowing);
    EXPECT_FALSE(input.isLocked());
    run(0.5);
    EXPECT_TRUE(toast->doneShowing);
    EXPECT_FALSE(toast->node().child("area/toast/titleText")->isActive());
    EXPECT_EQ(toast->node().child("area/toast/messageText")->get<Label>()->text(), "Thanks!");
    // The stay is measured in scaled time, so it does not run out while the scale is 0.
    world.time.scale = 0;
    run(5);
    EXPECT_TRUE(toast->isShowing);
    world.time.scale = 1;
    run(1.7);
    EXPECT_TRUE(thanks.isPending());
    run(1);
    EXPECT_TRUE(thanks.isResolved());
    EXPECT_EQ(interface.findBelow<NotificationController>(), nullptr);
}

TEST_F(ViewFixture, TheScreenFadesToBlackAndBack) {
    // With true the screen is black at once and no animation is left running.
    EXPECT_FALSE(ui.fadeToBlack(true).isActive());
    EXPECT_EQ(ui.getFadeOpacity(), 1);
    ui.fadeFromBlack();
    run(0.2);
    // The way back takes time: more than half of the black is left at 0.2, and none at 0.5.
    EXPECT_GT(ui.getFadeOpacity(), 0.5f);
    run(0.3);
    EXPECT_EQ(ui.getFadeOpacity(), 0);
}
