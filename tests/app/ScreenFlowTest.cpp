/*
 * Checks the way between menus and game modes, above all when something on it fails to load. The
 * fixture writes blueprints whose components are Fickle versions of real ones; each asks the
 * global trouble, before it loads, whether it should fail. Tests call to() or loadGameMode(), let
 * time run and look at the layers: isUsable() says whether the player could go on, and Messages
 * counts the fatal messages.
 */
#include "app/ScreenFlow.h"

#include <gmock/gmock.h>

#include "app/BackKey.h"
#include "app/FatalMessageManager.h"
#include "core/services/ServiceLocator.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/battles/BattleStageLoadingUI.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/views/ViewFixture.h"

using namespace Game;
using testing::ElementsAre;

namespace {

// Makes screens fail: those whose names stand here, and a share of all.
struct Trouble {
    std::set<std::string> names;
    float share = 0;
    Random random{1};
    // A listed name fails without drawing a random number; other names draw one each time, and
    // with a share of 0 none of them fails.
    bool hits(const std::string& name) { return names.contains(name) || random.unit() < share; }
};
// The components are made from blueprints by class name and are not handed a Trouble, so they
// reach it here. The fixture has to set it before the first view loads.
Trouble* trouble = nullptr;

template <class Base>
struct Fickle : Base {
    void beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) override {
        if (trouble->hits(this->name())) return promise.reject(std::runtime_error(this->name() + " fails"));
        Base::beginLoad(promise, data, state);
    }
    static void describe(Fields<Fickle>& f) { f.template inherit<Base>(); }
};
struct TestMode : GameModeBaseDriver {
    // The gap between being loaded and being ready to show; the loading screen has to stay up
    // during it.
    Seconds readyAfter = 0.3s;
    void afterLoad() override {
        GameModeBaseDriver::afterLoad();
        callLater(this, readyAfter, [this] { raiseReadyToShow(); });
    }
    static void describe(Fields<TestMode>& f) { f.inherit<UIScreen>(); }
};
// The quoted names are the ones that the fixture's blueprints use.
const ComponentClass<Fickle<UIScreen>> fickleScreen("FickleScreen");
const ComponentClass<Fickle<TestMode>> fickleMode("FickleMode");
const ComponentClass<Fickle<BattleStageLoadingUI>> fickleCover("FickleCover");

struct Messages final : FatalMessageManager {
    // Stays busy after the first message until a test sets count back to 0.
    bool busy() const override { return count > 0; }
    void showDefaultFatalPopup() override { ++count; }
    void showFatalGameServerMessage(RequestErrorCode) override { ++count; }
    void showFatalDLCMessage(const Failure&) override { ++count; }
    int count = 0;
};

constexpr const char *mainMenu = "Blueprints/Screens/MainMenu/MainMenuScreen", *bag = "Blueprints/Bag",
                     *mode = "Blueprints/Mode", *otherMode = "Blueprints/OtherMode";

struct ScreenFlowTest : ViewFixture {
    ScreenFlowTest() {
        // Points to this fixture's own failing, so each test begins with no names and a share of
        // 0.
        trouble = &failing;
        managers.add<ServiceLocator>();
        managers.add<GameModeManager>();
        write("Screens/MainMenu/MainMenuScreen", "FickleScreen  at=fill ignoreBackButton=true\n");
        write("Screens/MainMenu/HUD", "FickleScreen  at=fill autoShowHide=false\n");
        write("ThemeAssets/BackgroundMain", "UIScreen  at=fill\n");
        write("ThemeAssets/GameModeLoadingScreen", "FickleCover  at=fill lockOnLoad=false\n");
        write("Bag", "FickleScreen  at=fill\n");
        write("Mode", "FickleMode  at=fill\n");
        write("OtherMode", "FickleMode  at=fill autoShowHide=false\n");
        write("Popup", "UIScreen  at=fill\n");
    }

    Promise<> to(const char* screen) {
        auto arrival = flow.loadFrontEndScreen({screen});
        arrival.ifPossible();
        return arrival;
    }
    void closeAll() {
        for (UILayer* layer : world.findAll<UILayer>())
            if (layer->name() != "InputLock") layer->unloadAndHideAllViews().ifPossible();
        run(3);
    }
    UIView* shown(LayerType type) { return ui.getUILayer(type)->getCurrentView(); }
    std::string nameOn(LayerType type) { return shown(type) ? shown(type)->name() : ""; }
    bool isCovered() { return shown(LayerType::Notification) != nullptr; }
    // In a menu or in a game, with nothing over it, and touches reach it.
    bool isUsable() {
        // Exactly one of the two may be there: a menu together with a game counts as unusable, and
        // so does neither.
        UIView* screen = shown(LayerType::Screen) ? shown(LayerType::Screen) : shown(LayerType::Gameplay);
        return screen && screen->doneShowing && !isCovered() && !input.isLocked() &&
               !(shown(LayerType::Screen) && shown(LayerType::Gameplay));
    }

    Trouble failing;
    LogCapture log;
    Node& flowNode = Node::create("flow");
    ScreenFlow& flow = flowNode.add<ScreenFlow>();
    BackKey& backKey = flowNode.add<BackKey>();
    Messages& messages = managers.add<Messages>();
};

}

TEST_F(ScreenFlowTest, TheMenusStayBehindTheLoadingScreenUntilTheModeIsThere) {
    EXPECT_TRUE(to(mainMenu).isPending());
    run(1);
    EXPECT_TRUE(isUsable());
    EXPECT_EQ(nameOn(LayerType::HUD), "HUD");
    EXPECT_EQ(nameOn(LayerType::Background), "BackgroundMain");
    EXPECT_TRUE(to(mainMenu).isResolved()) << "it is there already";
    EXPECT_FALSE(input.isLocked());

    ui.loadViewIntoLayer("Blueprints/Popup", LayerType::Popups);
    run(0.5);
    flow.loadGameMode({mode});
    flow.loadGameMode({mode});  // a second tap
    run(0.9);
    EXPECT_TRUE(isCovered());
    // Joined, the names say that the popup has gone while the menu still stands behind the loading
    // screen.
    EXPECT_EQ(nameOn(LayerType::Screen) + nameOn(LayerType::Popups), "MainMenuScreen");
    run(0.6);
    EXPECT_EQ(nameOn(LayerType::Gameplay), "Mode");
    EXPECT_TRUE(isCovered()) << "it is not ready to be shown";
    run(2.5);
    EXPECT_TRUE(isUsable());
    EXPECT_EQ(nameOn(LayerType::Screen) + nameOn(LayerType::Background), "");
    // The second tap must not have made a second mode.
    EXPECT_EQ(world.findAll<TestMode>(true).size(), 1u);

    auto back = to(bag);
    run(0.9);
    EXPECT_TRUE(back.isPending() && isCovered());
    run(2.5);
    EXPECT_TRUE(back.isResolved() && isUsable());
    EXPECT_EQ(nameOn(LayerType::Screen) + nameOn(LayerType::Gameplay), "Bag");
    EXPECT_EQ(world.findAll<TestMode>(true).size(), 0u);
}

TEST_F(ScreenFlowTest, WhatFailsLeadsToAPlaceWhereThePlayerCanGoOn) {
    // Start, goal, the views that fail, the view where the player should end, and how many fatal
    // messages are due. A null start means that nothing is open.
    struct Case {
        const char *from, *to;
        std::set<std::string> failing;
        const char* end;
        int messages = 0;
    };
    const std::string cover = "GameModeLoadingScreen";
    // The ways out of a mode show the steps: if only the loading screen fails, the player stays in
    // the mode; if Bag fails, they get the main menu; if that fails too, there is one message.
    for (auto& [from, to, failing, end, count] :
         {Case{bag, mode, {cover}, "MainMenuScreen"}, Case{bag, mode, {"Mode"}, "MainMenuScreen"},
          Case{bag, mainMenu, {"MainMenuScreen"}, "Bag"}, Case{mode, bag, {cover}, "Mode"},
          Case{mode, bag, {"Bag"}, "MainMenuScreen"}, Case{mode, bag, {"Bag", "MainMenuScreen"}, "", 1},
          Case{mode, mainMenu, {"MainMenuScreen"}, "", 1}, Case{nullptr, mainMenu, {"MainMenuScreen"}, "", 1}}) {
        SCOPED_TRACE(std::string(from ? from : "the start") + " to " + to);
        this->failing.names.clear();
        messages.count = 0;
        const auto go = [&](const char* place) -> std::optional<Promise<>> {
            // Compares pointers, not text, which works because the table is filled from the same
            // constant. A mode gives no promise that could be looked at later.
            if (place != mode) return this->to(place);
            flow.loadGameMode({mode});
            return std::nullopt;
        };
        closeAll();
        if (from) go(from);
        run(5);
        // Set only now, so that the way to the starting place succeeds.
        this->failing.names = failing;
        const auto arrival = go(to);
        run(8);
        EXPECT_EQ(messages.count, count);
        // Even where the player ends on a usable screen, the one asked for was not reached, so its
        // promise is rejected.
        if (arrival) EXPECT_TRUE(arrival->isRejected());
        // After a fatal message no usable screen is expected, so there is nothing more to look at.
        if (count) continue;
        EXPECT_TRUE(isUsable());
        EXPECT_EQ(nameOn(LayerType::Screen) + nameOn(LayerType::Gameplay), end);
    }
}

TEST_F(ScreenFlowTest, TheLastPlaceAskedForCounts) {
    auto first = to(mainMenu), overtaken = to(bag);
    flow.loadGameMode({mode});
    flow.loadGameMode({otherMode});
    auto last = to(bag);
    run(10);
    // The earlier request for Bag is rejected although Bag is shown in the end: that arrival
    // belongs to the last call.
    EXPECT_TRUE(first.isResolved() && overtaken.isRejected() && last.isResolved());
    EXPECT_TRUE(isUsable());
    EXPECT_EQ(nameOn(LayerType::Screen), "Bag");
}

// A quarter of all that loads fails, the player is impatient, and links lead elsewhere.
TEST_F(ScreenFlowTest, HundredWaysThroughTroubleEndOnAUsableScreen) {
    Random random(4711);
    to(mainMenu);
    run(3);
    failing.share = 0.25f;
    const auto pressBack = [this] {
        world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Back});
        world.part<Input>().push({.kind = InputKind::KeyUp, .key = Key::Back});
        world.frame();
        if (!input.isLocked()) backKey.handle();
    };
    for (int way = 0; way < 100; ++way) {
        for (int steps = random.between(1, 5); steps > 0; --steps) {
            switch (random.between(0, 5)) {
                case 0: flow.loadGameMode({mode}); break;
                case 1: flow.loadGameMode({otherMode}); break;
                case 2: to(mainMenu); break;
                case 3: to(bag); break;
                default: pressBack();
            }
            run(random.between(0.0f, 2.5f));
        }
        // Time for whatever the last step began, and for the way back from a failure, to come to
        // an end.
        run(12);
        // Setting the count to 0 also ends busy(). The menu is then opened without failures, in
        // place of the new start that the button would bring.
        if (std::exchange(messages.count, 0) > 0) {  // whose OK starts the game anew
            closeAll();
            failing.share = 0;
            to(mainMenu);
            run(3);
            failing.share = 0.25f;
        }
        ASSERT_TRUE(isUsable()) << "way " << way << ": " << nameOn(LayerType::Screen) << "|"
                                << nameOn(LayerType::Gameplay) << "|" << nameOn(LayerType::Notification);
    }
}
