/*
 * Drives UILayer through loading, showing, going back and closing, mostly on the Screen layer that
 * the fixture holds as screens. A test names a blueprint, asks for it and steps time with run; the
 * length of that run decides whether the next call meets a finished view or one still loading or
 * sliding. SampleScreen keeps a shared story and a count of living screens, which tests read to
 * check order and leftovers. Promises, input lock and history are often checked together, since a
 * failed or overtaken request must leave all three in order.
 */
#include "core/events/Hear.h"
#include "engine/log/Log.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {
using Strings = std::vector<std::string>;

// Asks to be closed from within its own afterLoad, so the layer gets the request while it is still
// dealing with the load.
struct ShyScreen final : SampleScreen {
    void afterLoad() override { SampleScreen::afterLoad(), dismiss(); }
    static void describe(Fields<ShyScreen>& f) { f.inherit<SampleScreen>(); }
};
const ComponentClass<ShyScreen> shyScreen("ShyScreen");
// Throws where a load would otherwise end well; the layer has to turn that into a rejected promise
// and bring back the screen before.
struct BrokenScreen final : SampleScreen {
    void afterLoad() override { throw std::runtime_error("broken"); }
    static void describe(Fields<BrokenScreen>& f) { f.inherit<SampleScreen>(); }
};
const ComponentClass<BrokenScreen> brokenScreen("BrokenScreen");
// Holds a layer of its own and makes the load of its first page part of its own load. A reload of
// the screen therefore returns to the first page, whichever page was open.
struct TabScreen final : SampleScreen {
    Ref<UILayer> pages;
    Ref<SampleScreen> first, second;
    void created() override {
        SampleScreen::created();
        // Looked up here because beginLoad already needs the layer and the first page.
        pages = node().findBelow<UILayer>();
        first = pages->node().child("first")->get<SampleScreen>();
        second = pages->node().child("second")->get<SampleScreen>();
    }
    void beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) override {
        // Added before the base beginLoad, which waits for the dependencies it finds; the screen
        // then counts as loaded only when its page is.
        addLoadDependency(pages->loadView(first.get(), ViewFixture::sample("its page")));
        SampleScreen::beginLoad(promise, data, state);
    }
    static void describe(Fields<TabScreen>& f) { f.inherit<SampleScreen>(); }
};
const ComponentClass<TabScreen> tabScreen("TabScreen");

struct Bell : EventBase {};
struct ListeningScreen final : SampleScreen {
    void beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) override {
        // Subscribes on each load. If an earlier subscription outlived the unload, a screen loaded
        // twice would write "heard" twice.
        hear<Bell>(this, [](const Bell&) { story.push_back("heard"); });
        SampleScreen::beginLoad(promise, data, state);
    }
    static void describe(Fields<ListeningScreen>& f) { f.inherit<SampleScreen>(); }
};
const ComponentClass<ListeningScreen> listeningScreen("ListeningScreen");
}

TEST_F(ViewFixture, AFailedScreenLeavesTheOneBeforeAlive) {
    for (const char* name : {"A", "B", "C"}) screens.addView(name, sample(std::string("data ") + name)), run(1);
    EXPECT_EQ(current()->title, "data C");

    // D takes a while and then fails, so the checks at 0.05 fall into the load and those a second
    // later after the recovery.
    auto failing = screens.addView("D", sample("data D", 5, true));
    run(0.05);
    EXPECT_TRUE(input.isLocked());
    run(1);
    ASSERT_TRUE(failing.isRejected());
    EXPECT_EQ(failing.failure().message(), "No such stage");
    EXPECT_EQ(current()->title, "data C");
    // C was unloaded to make room for D, so it comes back through a load that is handed the state
    // it left behind.
    EXPECT_EQ(current()->restored, "state of data C");
    EXPECT_EQ(current()->loadState, UIView::LoadState::DONE_LOADING);
    EXPECT_TRUE(current()->isShowing);
    // A, B and C remain; the entry for D is taken off again.
    EXPECT_EQ(screens.getLoadDataStack().size(), 3u);

    screens.goBack();
    run(1);
    EXPECT_EQ(current()->title, "data B");
    EXPECT_EQ(current()->restored, "state of data B");
    EXPECT_TRUE(current()->doneShowing);
    // One step back from C, not from D: a failed screen does not count as a step.
    EXPECT_EQ(screens.getHistory(), (Strings{"A", "B"}));
    EXPECT_EQ(screens.getLoadDataStack().size(), 2u);
    EXPECT_FALSE(input.isLocked());
    EXPECT_EQ(SampleScreen::alive, 1);

    screens.goBack();
    run(1);
    EXPECT_EQ(current()->restored, "state of data A");
    EXPECT_EQ(screens.getHistory(), Strings{"A"});
    // A is the only entry left, so there is nowhere to go back to.
    EXPECT_TRUE(screens.goBack().isRejected());
}

TEST_F(ViewFixture, AScreenThatComesBackHearsEachEventOnce) {
    managers.add<EventBusRef>();
    write("Listening", "ListeningScreen  at=fill\n");
    screens.addView("Listening"), run(1);
    // D fails, which makes the layer load Listening a second time.
    screens.addView("D", sample("d", 1, true)), run(1);
    EXPECT_EQ(current()->name(), "Listening");
    SampleScreen::story.clear();
    eventBus().Publish(Bell());
    EXPECT_EQ(SampleScreen::story, Strings{"heard"});
}

TEST_F(ViewFixture, AFailedWayBackStaysWhereItWas) {
    screens.addView("A", sample("first", 2, false)), run(1);
    screens.addView("B", sample("second")), run(1);
    // The stack hands out the data object that the way back will load with, so changing it here
    // makes the load of A fail.
    screens.getLoadDataStack()[0].as<SampleData>()->fails = true;
    auto back = screens.goBack();
    run(1);
    EXPECT_TRUE(back.isRejected());
    EXPECT_EQ(current()->title, "second");
    EXPECT_EQ(current()->restored, "state of second");
    EXPECT_EQ(screens.getHistory(), (Strings{"A", "B"}));
    EXPECT_EQ(screens.getLoadDataStack().size(), 2u);

    // The failed attempt used up no history, so the same step works once the data allows it.
    screens.getLoadDataStack()[0].as<SampleData>()->fails = false;
    screens.goBack(), run(1);
    EXPECT_EQ(current()->title, "first");
    EXPECT_EQ(current()->restored, "state of first");
    EXPECT_FALSE(input.isLocked());
}

TEST_F(ViewFixture, TheOldScreenGoesWhenTheNewOneIsThere) {
    screens.addView("A"), run(0.1);
    // Between the start and the end of the transition isShowing is already true and doneShowing is
    // not; input stays locked until both are.
    EXPECT_TRUE(current()->isShowing && !current()->doneShowing);
    EXPECT_TRUE(input.isLocked());
    run(1);
    EXPECT_FALSE(input.isLocked());
    SampleScreen::story.clear();
    screens.addView("B"), run(1);
    // A gives up its data first but stays visible until B is shown, so there is no empty moment
    // between the two.
    EXPECT_EQ(SampleScreen::story, (Strings{"unload A", "load B", "show B", "hidden A"}));
    auto again = screens.addView("B");  // the one that is there
    EXPECT_TRUE(again.isResolved());
    EXPECT_EQ(again.value(), current());
    EXPECT_EQ(screens.getHistory(), (Strings{"A", "B"}));
    // No view and an unknown path are both answered with a rejection, and the current screen stays
    // up.
    EXPECT_TRUE(screens.loadView(nullptr).isRejected());
    EXPECT_TRUE(screens.addView("Nowhere").isRejected());
    EXPECT_TRUE(current()->isShowing);
    screens.unloadAndHideCurrentView(), run(0.1);
    EXPECT_TRUE(input.isLocked());
}

TEST_F(ViewFixture, ALayerInsideAViewIsEmptiedFirst) {
    write("Outer", "SampleScreen  at=fill\n  UILayer nested  at=fill defaultView=panel\n    UIView panel  at=fill\n");
    screens.addView("Outer"), run(1);
    UILayer& nested = *current()->node().child("nested")->get<UILayer>();
    EXPECT_TRUE(nested.getCurrentView()->doneShowing);  // by its own layer, not as a panel of the screen
    nested.addView("A"), run(1);
    SampleScreen::story.clear();
    screens.unloadAndHideCurrentView(), run(1);
    // The inner layer unloads before the screen around it, and there is no "hidden A": the inner
    // view vanishes along with its screen.
    EXPECT_EQ(SampleScreen::story, (Strings{"unload A", "unload Outer", "hidden Outer"}));
}

TEST_F(ViewFixture, PagesInALayerOfTheirScreenComeWhenAskedFor) {
    write("Tabs", R"(
TabScreen  at=fill
  UILayer pages  at=fill
    SampleScreen first  at=fill cache=true
    SampleScreen second  at=fill cache=true
    UIView third  at=fill
      + CanvasGroup
)");
    screens.addView("Tabs"), run(1);
    TabScreen& screen = *dynamic_cast<TabScreen*>(current());
    // Goes through all children of the layer, so a page that was left active by an overtaken
    // request is noticed as well as a missing one.
    auto isAlone = [&](SampleScreen& page) {
        for (Node* each : screen.pages->node().children()) EXPECT_EQ(each->isActive(), each == &page.node());
        EXPECT_EQ(screen.pages->getCurrentView(), &page);
        EXPECT_EQ(page.loadState, UIView::LoadState::DONE_LOADING);
        EXPECT_TRUE(page.isShowing && page.doneShowing);
        EXPECT_EQ(page.canvasGroup->alpha(), 1);
    };
    isAlone(*screen.first);
    EXPECT_EQ(screen.first->title, "its page");

    // With 0.0 the requests follow each other without time passing; with 1.0 each has time to
    // finish. The values between cut into a running transition.
    for (double between : {0.0, 0.02, 0.05, 0.1, 1.0}) {  // there and back, however fast
        SCOPED_TRACE(between);
        screen.pages->loadView(screen.second.get()), run(between);
        // The first page is asked for twice, the second time while the first request may still be
        // under way. Only the last run is a full second, to let things settle.
        for (int i = 0; i < 2; ++i) {
            auto back = screen.pages->loadView(screen.first.get(), sample("again"));
            run(i ? 1 : between);
            EXPECT_FALSE(back.isRejected());
        }
        isAlone(*screen.first);
        EXPECT_EQ(screen.first->title, "again");
    }

    screen.pages->loadView(screen.second.get()), run(1);
    screens.addView("D", sample("d", 3, true)), run(1);  // fails: the screen comes back with a page that lives
    EXPECT_EQ(current(), &screen);
    isAlone(*screen.first);
}

TEST_F(ViewFixture, HiddenAndShownInAHurryTheLastWordCounts) {
    screens.addView("A"), run(1);
    UIView& view = *current();
    int shown = 0;
    // Counts the announcements, since a show that was interrupted must not be announced again
    // later.
    screens.onViewDidShow.subscribe(&screens, [&](UIView*) { ++shown; });
    for (double between : {0.0, 0.02, 0.1, 0.23, 1.0}) {
        SCOPED_TRACE(between);
        screens.hideView(&view), run(between);
        screens.showView(&view), run(1);
        EXPECT_TRUE(view.node().isActive() && view.isShowing && view.doneShowing);
        EXPECT_EQ(view.canvasGroup->alpha(), 1);

        // The other way round: a show between two hides has to leave the view hidden.
        screens.hideView(&view), run(1);
        screens.showView(&view), run(between);
        screens.hideView(&view), run(1);
        EXPECT_FALSE(view.node().isActive() || view.isShowing || view.doneShowing);
        // Cleared after the hurried part, so that the 1 below belongs to this one undisturbed
        // show.
        shown = 0;
        screens.showView(&view), run(1);
        EXPECT_EQ(shown, 1);
    }
    EXPECT_FALSE(input.isLocked());
}

// A player who is faster than the screens still ends on the last one asked for, and every caller gets an answer.
TEST_F(ViewFixture, HurriedRequestsEndOnTheLast) {
    // The gaps are frames at 60 a second: 3 of them are 0.05 seconds, 0 puts B, C and D into one
    // moment. In the last row B also fails while others wait behind it.
    struct {
        int framesBetween;
        bool secondFails;
        const char* ends;
    } cases[] = {{0, false, "D"}, {1, false, "D"}, {3, false, "D"}, {8, false, "D"}, {3, true, "D"}};
    for (auto& each : cases) {
        SCOPED_TRACE(each.framesBetween);
        std::vector<ViewPromise> asked{screens.addView("A", sample("a", 2))};
        run(1);
        for (const char* name : {"B", "C", "D"}) {
            asked.push_back(screens.addView(name, sample(name, 4, each.secondFails && *name == 'B')));
            run(each.framesBetween / 60.0);
        }
        run(2);
        // An overtaken request may be resolved or rejected; it must only not stay open.
        for (auto& promise : asked) EXPECT_FALSE(promise.isPending());
        ASSERT_TRUE(current());
        EXPECT_EQ(current()->title, each.ends);
        EXPECT_TRUE(current()->doneShowing);
        // One survivor means that B and C, and the A of this round, were destroyed and not just
        // hidden.
        EXPECT_EQ(SampleScreen::alive, 1);
        EXPECT_FALSE(input.isLocked());
    }
    auto load = screens.addView("A", sample("a", 10));
    run(0.1);
    auto closed = screens.unloadAndHideCurrentView();  // while it loads
    run(1);
    // The close waits its turn: the load is still answered with success, and the view is gone
    // afterwards.
    EXPECT_TRUE(load.isResolved());
    EXPECT_TRUE(closed.isResolved());
    EXPECT_EQ(SampleScreen::alive, 0);
}

TEST_F(ViewFixture, DestroyedFromOutsideNobodyWaits) {
    // The load is far too long to end by itself, so only the destruction can settle the promise
    // and release the lock.
    auto load = screens.addView("A", sample("a", 1000));
    run(0.1);
    screens.getCurrentView()->node().destroy();
    run(0.1);
    EXPECT_TRUE(load.isRejected());
    EXPECT_FALSE(input.isLocked());
    screens.addView("B"), run(0.1);
    screens.getCurrentView()->node().destroy();  // while it slides in
    run(0.1);
    EXPECT_FALSE(input.isLocked());
}

TEST_F(ViewFixture, SeveralViewsAtATime) {
    UILayer& popups = *ui.getUILayer(LayerType::Popups);
    // Unlike the Screen layer, this one keeps earlier views alive when another is added.
    for (const char* name : {"A", "B", "C"}) popups.addView(name), run(0.5);
    EXPECT_EQ(SampleScreen::alive, 3);
    popups.unloadAndHideCurrentView(), run(0.5);
    EXPECT_EQ(popups.getCurrentView()->name(), "B");
    popups.addView("D", sample("d", 2, true)), run(0.5);
    // The failure of D leaves B on top, with no reload of what lies below.
    EXPECT_EQ(popups.getCurrentView()->name(), "B");
    EXPECT_TRUE(popups.getView<SampleScreen>());
    popups.unloadAndHideAllViews(), run(0.5);
    EXPECT_EQ(SampleScreen::alive, 0);
    EXPECT_EQ(popups.getCurrentView(), nullptr);
}

TEST_F(ViewFixture, AHistoryIsRebuiltFromArrays) {
    // Names run from oldest to newest, data from newest to oldest. Turned round, "older" falls to
    // A at 0 and "newest" to B at 1; C gets none, so its slot is empty.
    screens.setHistory({"A", "B", "C"}, {"newest", "older"});
    auto data = screens.getLoadDataStack();
    ASSERT_EQ(data.size(), 3u);
    EXPECT_EQ(*data[0].as<std::string>(), "older");
    EXPECT_EQ(*data[1].as<std::string>(), "newest");
    EXPECT_FALSE(data[2]);
}

// Code that asks for something that is overtaken by events still gets an answer.
TEST_F(ViewFixture, NobodyWaitsForAViewInVain) {
    UIView* view = screens.createViewFromPath("A");
    auto load = screens.loadView(view);
    // Starts a second load of the same view past the layer, with a promise of its own; the one
    // that the layer gave out must still be settled.
    view->beginLoad(ViewPromise(), {}, {});  // somebody else is faster
    run(0.1);
    EXPECT_TRUE(load.isResolved());
    EXPECT_FALSE(input.isLocked());
    view->node().destroy();  // whose it is

    auto failing = screens.addView("B", sample("b", 5, true));
    run(0.05);
    auto closed = screens.unloadView(screens.getCurrentView());  // it still loads, and fails
    run(1);
    EXPECT_TRUE(failing.isRejected());
    // Closing succeeds although the load it waited for failed: either way the view is gone.
    EXPECT_TRUE(closed.isResolved());

    write("Shy", "ShyScreen  at=fill\n");  // closes itself as soon as it has loaded
    auto shy = screens.addView("Shy");
    run(1);
    EXPECT_TRUE(shy.isResolved());
    EXPECT_EQ(current(), nullptr);
    EXPECT_EQ(SampleScreen::alive, 0);
    EXPECT_FALSE(input.isLocked());
}

TEST_F(ViewFixture, WhatComesToNothingLeavesNoTrace) {
    write("Broken", "BrokenScreen  at=fill\n");
    screens.addView("A", sample("a", 5));
    run(0.05);
    current()->dismiss();  // too early: nothing happens
    run(1);
    auto broken = screens.addView("Broken");
    run(1);
    // The exception reaches the caller as a rejection, and A is back on screen.
    EXPECT_TRUE(broken.isRejected());
    EXPECT_EQ(current()->title, "a");
    EXPECT_TRUE(current()->doneShowing);

    auto slow = screens.addView("B", sample("b", 10));
    run(0.05);
    auto next = screens.addView("C");
    screens.getCurrentView()->node().destroy();  // while B still loads, which it was to replace
    run(1);
    // B's caller is told it succeeded, C's gets a rejection as the view it was to follow is gone,
    // and the layer falls back to A, the last entry that was ever shown.
    EXPECT_TRUE(slow.isResolved());
    EXPECT_TRUE(next.isRejected());
    EXPECT_EQ(current()->title, "a");
    EXPECT_TRUE(current()->doneShowing);
    EXPECT_EQ(screens.getHistory(), Strings{"A"});
}

TEST_F(ViewFixture, SomeScreensComeWithoutALock) {
    write("Open", "SampleScreen  at=fill lockOnLoad=false\n");
    auto load = screens.addView("Open", sample("slow", 10));
    // Checked frame by frame, because a lock held for a short while during load or show would slip
    // past a single check at the end.
    for (int i = 0; i < 60; ++i) {
        world.frame();
        EXPECT_FALSE(input.isLocked());
    }
    EXPECT_TRUE(current()->doneShowing);
    screens.unloadAndHideCurrentView();
    EXPECT_FALSE(input.isLocked());
}

TEST_F(ViewFixture, OnlySomeLayersCanGoBack) {
    UILayer& hud = *ui.getUILayer(LayerType::HUD);
    for (const char* name : {"A", "B"}) hud.addView(name, sample(name)), run(1);
    EXPECT_EQ(hud.getHistory(), (Strings{"A", "B"}));
    // The HUD records names but no load data, and goBack refuses even with two names in the
    // history.
    EXPECT_TRUE(hud.getLoadDataStack().empty());
    auto back = hud.goBack();
    ASSERT_TRUE(back.isRejected());
    EXPECT_EQ(back.failure().message(), "No more views in history");
}

TEST_F(ViewFixture, AKeptViewServesAgainUnlessItGetsData) {
    write("Kept", "SampleScreen  at=fill cache=true\n");
    screens.addView("Kept"), run(1);
    UIView* first = current();
    screens.unloadAndHideCurrentView(), run(1);
    // Unloaded but not destroyed: the pointer stays valid and the node is merely inactive.
    EXPECT_FALSE(first->node().isActive());
    screens.addView("Kept"), run(1);
    EXPECT_EQ(current(), first);
    screens.goBack(), run(1);  // twice in a row: it is there already
    EXPECT_EQ(current(), first);
    EXPECT_EQ(screens.getHistory(), Strings{"Kept"});
    // Data asks for a fresh view, so the kept one is passed over.
    screens.addView("Kept", sample("new")), run(1);
    EXPECT_NE(current(), first);
    screens.addView("A"), run(1);
    UIView* kept = screens.createViewFromPath("Kept");
    // The same kept view is loaded twice, first with data that fails and then with data that does
    // not.
    for (bool fails : {true, false}) {  // a failure is forgotten the next time
        auto load = screens.loadView(kept, sample("again", 1, fails));
        run(1);
        EXPECT_EQ(load.isRejected(), fails);
    }
    screens.addView("A"), run(1);
    EXPECT_EQ(SampleScreen::alive, 2);  // and one of them is kept
}

TEST_F(ViewFixture, TheMainMenuIsWhereEveryWayBegins) {
    const std::string menu = "Blueprints/Screens/MainMenu/MainMenuScreen";
    folder.write("blueprints/" + menu + ".blueprint", "SampleScreen  at=fill cache=true\n");
    screens.addView("A"), run(1);
    ui.loadViewIntoLayer(menu, LayerType::Screen), run(1);
    // Loading the menu drops the A that came before it.
    EXPECT_EQ(screens.getHistory(), Strings{menu});
    // Puts an entry below the menu that is already on screen, to show that asking for the menu
    // again does not clear it.
    screens.setHistory({"A", menu});
    ui.loadViewIntoLayer(menu, LayerType::Screen), run(1);  // it is there: nothing changes
    EXPECT_EQ(screens.getHistoryCount(), 2);
    // Both requests count, even the one that changed nothing.
    EXPECT_EQ(ui.getLayerLoadQuantity(menu), 2);
}

// A picture of a screen, where no manager is there that could load anything.
TEST_F(WidgetFixture, APreviewShowsThePageThatComesFirst) {
    LogCapture log;
    world.part<Blueprints>().isPreview = true;
    // Without a setting the first child is shown; defaultView picks another by name. The setting
    // begins with a space because it is appended to the line of the layer.
    for (auto& [setting, shown] : {std::pair{"", "first"}, {" defaultView=second", "second"}}) {
        Node& layer = build("UILayer  at=fill" + std::string(setting) + "\n  UIView first\n  UIView second\n");
        run(0.1);
        for (Node* page : layer.children()) EXPECT_EQ(page->isActive(), page->name() == shown) << page->name();
    }
    build("UILayer  at=fill defaultViewPath=Modals/SmallInfoPopup\n");
    run(0.1);
    EXPECT_TRUE(world.find<Game::SmallInfoPopup>());
    // Nothing may be logged, so the absence of a manager is no error in a preview.
    EXPECT_TRUE(log.lines.empty());
}
