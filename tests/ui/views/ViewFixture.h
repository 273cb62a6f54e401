/*
 * Gives view tests a screen whose loading can be slowed or made to fail, and the whole interface
 * to show it in. The fixture writes blueprints A to D, each holding a SampleScreen, and sample
 * packs the orders that beginLoad reads from its data. Screens record their steps in the shared
 * story, which the fixture empties when it is built.
 */
#pragma once
#include "core/Failures.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/WidgetFixture.h"

// A screen that does as it is told, and tells what happened to it.
struct SampleData {
    std::string title;
    int framesToLoad = 0;
    bool fails = false;
};

class SampleScreen : public Game::UIScreen {
public:
    static inline std::vector<std::string> story;
    // Shared by the screens and not reset by the fixture, so a screen that outlives its test still
    // counts in the next.
    static inline int alive = 0;
    std::string title, restored;
    int taps = 0;

    SampleScreen() { ++alive; }
    ~SampleScreen() override { --alive; }
    void tap() { ++taps; }

    void beginLoad(const Game::ViewPromise& promise, const Game::ViewData& data, const Game::ViewData& state) override {
        story.push_back("load " + name());
        auto* sample = data.as<SampleData>();
        title = sample ? sample->title : "";
        // A state that is present has to hold a std::string, which is what saveState returns.
        restored = state ? *state.as<std::string>() : "";
        if (sample && (sample->framesToLoad > 0 || sample->fails)) {
            // Without frames to wait or a failure, no dependency is added. One that is needed goes
            // in before the base class begins its own load.
            engine::Promise<> ready;
            startRoutine(prepare(ready, sample->framesToLoad, sample->fails));
            addLoadDependency(ready);
        }
        UIScreen::beginLoad(promise, data, state);
    }
    // Parameters are taken by value because the coroutine goes on after beginLoad has returned.
    // With frames 2 it waits twice; with 0 it settles without waiting.
    engine::Routine prepare(engine::Promise<> ready, int frames, bool fails) {
        while (frames-- > 0) co_await engine::nextFrame();
        if (fails)
            ready.reject(std::runtime_error("No such stage"));
        else
            ready.resolve();
    }
    Game::ViewData saveState() override { return "state of " + title; }
    void beginUnload(const Game::ViewPromise& promise) override {
        story.push_back("unload " + name());
        UIScreen::beginUnload(promise);
    }
    void beginShow() override { story.push_back("show " + name()), UIScreen::beginShow(); }
    void didHide() override { story.push_back("hidden " + name()), UIScreen::didHide(); }

    static void describe(engine::Fields<SampleScreen>& f) {
        f.inherit<UIScreen>();
        f.method("tap", &SampleScreen::tap);
    }
};

// The game's own interface with all its levels, on a clock driven by hand.
struct ViewFixture : WidgetFixture {
    // The order of these fields matters: the interface must stand before ui, input and screens can
    // be looked up in it.
    engine::Node& managers = engine::Node::create("managers");
    Game::EventHub& hub = managers.add<Game::EventHub>();
    engine::Node& interface = engine::Blueprint::load(world, "Common/Interface")->instantiate();
    Game::UIManager& ui = *interface.get<Game::UIManager>();
    Game::InputLockManager& input = *interface.get<Game::InputLockManager>();
    Game::UILayer& screens = *ui.getUILayer(Game::LayerType::Screen);

    ViewFixture() {
        root.destroy();
        SampleScreen::story.clear();
        world.unhandledRejectionFilter = [](const engine::Failure& failure) {
            return !failure.as<Game::NonFatalException>();
        };
        for (const char* name : {"A", "B", "C", "D"}) write(name, "SampleScreen  at=fill\n");
        run(0.1);
    }
    void write(const std::string& name, std::string_view text) {
        folder.write("blueprints/Blueprints/" + name + ".blueprint", text);
    }
    // Null when the current view is not a SampleScreen.
    SampleScreen* current() { return dynamic_cast<SampleScreen*>(screens.getCurrentView()); }
    static Game::ViewData sample(std::string title, int framesToLoad = 0, bool fails = false) {
        return SampleData{std::move(title), framesToLoad, fails};
    }
};
