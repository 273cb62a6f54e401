/*
 * Plays random but repeatable hours against the real layers, popups and input, and checks that
 * nothing stays stuck or is left behind. An Hour writes small blueprints whose screens, panels and
 * rows report back to it and sometimes fail on purpose. Its play() does random things frame by
 * frame and now and then calls rest(), which expects everything open to be usable; closeAll()
 * empties the layers and measures memory. The test plays each hour in two parts and compares the
 * memory after them.
 */
#include <malloc.h>

#include <filesystem>
#include <fstream>

#include "../../Switches.h"
#include "engine/interface/TextField.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "play/ui/AimSwingStateUI.h"
#include "ui/lists/ListViewController.h"
#include "ui/modals/GenericModalController.h"
#include "ui/views/ViewFixture.h"

// An hour of a player who touches everything, with screens that are slow or fail and a phone that is put aside. Each
// hour follows from its number alone: RANDOM_USE="4711 1" ./test RandomUse plays hour 4711 again, RANDOM_USE="0 1000"
// the first thousand.
using namespace Game;

namespace {

struct Hour;

// What its buttons and rows do is up to the hour.
struct BusyScreen final : SampleScreen {
    // The components are made from blueprints and get no arguments, so they find their hour here.
    // The constructor of Hour sets it before it writes or loads a blueprint, and only one hour may
    // live at a time.
    static inline Hour* hour = nullptr;
    void next();
    void ask();
    void write(std::string text);
    void afterLoad() override;
    void beginUnload(const ViewPromise& promise) override;
    void hide(const ViewPromise& promise, bool reverse) override;
    static void describe(Fields<BusyScreen>& f) {
        f.inherit<SampleScreen>();
        f.method("next", &BusyScreen::next);
        f.method("ask", &BusyScreen::ask);
        f.method("write", &BusyScreen::write);
    }
};

struct BusyPanel final : UIView {
    void beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) override;
    static void describe(Fields<BusyPanel>& f) { f.inherit<UIView>(); }
};

// Somebody prepares a shot, again and again.
struct BusyShot final : SampleScreen {
    // Filled from the blueprint "Shot", where the node of the window bears the same name as this
    // field.
    Ref<ShotAdjustWindowController> window;
    void afterLoad() override;
    void adjust();
    static void describe(Fields<BusyShot>& f) {
        f.inherit<SampleScreen>();
        f("window", &BusyShot::window);
        f.method("adjust", &BusyShot::adjust);
    }
};

struct BusyRow final : ListViewItem<ListViewItemData> {
    void UpdateImmediateData() override {}
    // There is nothing to fetch for a row, so it reports at once that it is complete.
    void UpdateDirtyData() override { OnUpdateComplete(); }
    void open() { node().findAbove<BusyScreen>()->next(); }
    static void describe(Fields<BusyRow>& f) { f.method("open", &BusyRow::open); }
};
using BusyList = ListViewController<ListViewItemData, BusyRow>;

// The blueprints written by Hour name their components by these strings, so a change here needs
// one there.
const ComponentClass<BusyScreen> busyScreen("BusyScreen");
const ComponentClass<BusyPanel> busyPanel("BusyPanel");
const ComponentClass<BusyShot> busyShot("BusyShot");
const ComponentClass<BusyRow> busyRow("BusyRow");
const ComponentClass<BusyList> busyList("BusyList");

constexpr LayerType levels[] = {LayerType::Screen, LayerType::Gameplay, LayerType::Popups};
constexpr const char* aSample = "";  // any of them
// Repeated entries are weights: of ten picks, two are the menu on average and three a sample page,
// which open() then chooses.
constexpr const char* paths[] = {"Menu", "Menu", "Kept", "Nest", "Tabs", "Form", "Shot", aSample, aSample, aSample};

// The pages of widgets, as screens of this player's.
std::vector<std::string> samplePages() {
    std::vector<std::string> names;
    // A path relative to the working directory, so the test must start where content/ lies.
    for (auto& file : std::filesystem::directory_iterator("content/blueprints/Blueprints/Samples"))
        if (std::string name = file.path().stem(); name.starts_with("Widgets")) names.push_back(std::move(name));
    std::ranges::sort(names);  // so that an hour is the same everywhere
    return names;
}
std::string screenOf(const std::string& sample) {
    std::ifstream file("content/blueprints/Blueprints/Samples/" + sample + ".blueprint");
    std::string text(std::istreambuf_iterator<char>(file), {});
    // The page needs a line that begins with UIScreen, and not as its first line, because the
    // search includes the line break before it. The + 1 keeps that line break, and 8 is the length
    // of "UIScreen".
    return text.replace(text.find("\nUIScreen") + 1, 8, "BusyScreen");
}

struct Hour final : ViewFixture {
    // The random numbers and the list of samples are members with initializers, so they are ready
    // before this body runs. All choices must come from this one generator, in the same order, for
    // an hour to be repeatable.
    explicit Hour(int seed) : random(std::uint64_t(seed)) {
        BusyScreen::hour = this;
        write("Menu", R"(
BusyScreen  at=fill
  Node  at=top size=fill,800 layout=column
    Button  size=fill,fill onClick=next
      Image  at=fill
    Button  size=fill,fill onClick=ask
      Image  at=fill
    BusyPanel  size=fill,fill
      + CanvasGroup
  Scroll  at=bottom size=fill,1000
    + BusyList
      templates  blueprint=Row

Button Row  size=fill,160 onClick=open
  + BusyRow
  Image  at=fill
)");
        write("Kept", R"(
BusyScreen  at=fill cache=true showAnimation=FADE_IN hideAnimation=FADE_OUT
  BusyPanel  at=fill
    BusyPanel inner  at=fill
  Button  at=center size=800,800 onClick=dismiss
    Image  at=fill
)");
        write("Nest", "BusyScreen  at=fill lockOnLoad=false\n  UILayer nested  at=fill defaultViewPath=Form\n");
        write("Tabs", R"(
BusyScreen  at=fill
  UILayer pages  at=fill defaultView=first
    BusyPanel first  at=fill cache=true
      + CanvasGroup
    BusyScreen second  at=fill cache=true
)");
        for (const std::string& page : samples) write(page, screenOf(page)), Blueprint::load(world, page);
        // Taken after the sample pages are loaded and before anything opens; closeAll() expects
        // the count of living screens to fall back to exactly this.
        patterns = SampleScreen::alive;
        managers.add<EventBusRef>();
        eventBus().Subscribe<ForwardSpinUpdateEvent>(&managers, [this](const auto&) { ++spun; });
        write("Shot", R"(
BusyShot  at=fill
  Button  at=top size=fill,700 onClick=adjust
    Image  at=fill
  Screens/Gameplay/ShotAdjustWindow window  at=bottom
)");
        write("Form", R"(
BusyScreen  at=fill showAnimation=GROW hideAnimation=SHRINK
  TextField  at=center size=900,900 onValueChanged=write
  Button  at=bottom size=900,300 onClick=dismiss
    Image  at=fill
)");
    }
    // The test is driven from outside through play() and closeAll(); the empty body only makes it
    // possible to create the fixture as an object.
    void TestBody() override {}

    bool chance(double share) { return random.unit() < float(share); }
    template <class List>
    auto pick(const List& list) {
        // The upper bound of between() is exclusive, so the index stays in range; the list must
        // not be empty.
        return list[std::size_t(random.between(0, int(std::size(list))))];
    }

    void open(UILayer& layer) {
        ViewData data = chance(0.3) ? ViewData() : sample(pick(paths), random.between(0, 12), chance(0.25));
        const std::string path = pick(paths);
        // Every promise is kept, so that closeAll() can check that none is still pending and count
        // how many opened or failed.
        loads.push_back(layer.addView(path == aSample ? pick(samples) : path, data));
    }
    void turnPage(UILayer& layer) {
        // Only the blueprint "Tabs" has a child named "pages", with two views in it; on other
        // screens nothing happens.
        UIView* view = layer.getCurrentView();
        Node* pages = view ? view->node().child("pages") : nullptr;
        if (!pages) return;
        UIView* page = pages->children()[std::size_t(random.between(0, 2))]->get<UIView>();
        loads.push_back(pages->get<UILayer>()->loadView(page, sample("page", random.between(0, 5), chance(0.1))));
    }
    void ask() {
        ++asked;
        auto data = std::make_shared<GenericModalData>("Title", "Message", chance(0.5));
        // Between none and three buttons.
        for (int i = random.between(0, 4); i > 0; --i)
            data->addButton("id", "Text", chance(0.3) ? ActionType::REJECT : ActionType::ACCEPT);
        // A popup that is closed without a button still answers, with no id. So answered must
        // reach asked, while pressed counts the real choices alone.
        ui.openGenericPopup(data).then(
            &ui, [this](const std::optional<std::string>& id) { ++answered, pressed += id.has_value(); });
    }
    // As the game treats the key: the topmost modal goes, else the screen decides or its layer goes back.
    void pressBack() {
        if (input.isLocked()) return;
        if (UILayer& popups = *ui.getUILayer(LayerType::Popups); popups.getCurrentView()) {
            popups.unloadAndHideCurrentView();
            return;
        }
        UILayer& layer = *ui.getUILayer(pick(levels));
        if (auto* screen = dynamic_cast<UIScreen*>(layer.getCurrentView()))
            screen->onBackButton().catchError(&layer, [&layer](const Failure&) { layer.goBack(); });
    }

    void doSomething() {
        // One layer is drawn for the whole call, and several of the actions below can hit it in
        // the same frame. The view is asked for anew each time, since an earlier line may have
        // closed it.
        UILayer& layer = *ui.getUILayer(pick(levels));
        // An empty layer is filled ten times as readily, so that there is mostly something to act
        // upon.
        if (chance(layer.getCurrentView() ? 0.02 : 0.2)) open(layer);
        if (chance(0.02)) turnPage(layer);
        if (chance(0.003)) ask();
        if (chance(0.008)) pressBack();
        if (chance(0.005)) layer.goBack();
        if (chance(0.005)) layer.unloadAndHideCurrentView();
        if (chance(0.002)) layer.unloadAndHideAllViews();
        // Tears the view out without the usual unloading and hiding.
        if (chance(0.002) && layer.getCurrentView()) layer.getCurrentView()->node().destroy();
        // A phone put aside: a single frame passes during the pause, half of the time one of 30
        // seconds.
        if (chance(0.001)) world.pause(true), world.frame(chance(0.5) ? 30.0f : 0.1f), world.pause(false);
        if (chance(0.05)) push({.kind = InputKind::Text, .text = chance(0.5) ? "a" : "Ü"});
        if (chance(0.02)) push({.kind = InputKind::KeyDown, .key = chance(0.5) ? Key::Backspace : Key::Enter});
        if (chance(0.3)) touch();
    }
    void push(InputEvent event) { world.part<Input>().push(std::move(event)); }
    void touch() {
        // A new touch begins anywhere. A finger that is down mostly stays where it is, so that
        // press and release often meet the same button; otherwise it jumps and may drag.
        if (!isDown || chance(0.3)) finger = {random.between(0.0f, 1080.0f), random.between(0.0f, 1920.0f)};
        if (window && window->isShowing && chance(0.8))  // where its sliders and its ball are
            finger = {random.between(80.0f, 560.0f), random.between(1400.0f, 1900.0f)};
        // A finger that is down moves in 40 of 100 cases and is lifted in the others.
        InputKind kind = !isDown ? InputKind::PointerDown : chance(0.4) ? InputKind::PointerMove : InputKind::PointerUp;
        isDown = kind != InputKind::PointerUp;
        push({.kind = kind, .pointer = 1, .position = finger});
    }

    // The limit is a point in the world's real time and not a duration: after play(1200),
    // play(3600) goes on from there. It also stops at the first failure, which keeps the cause
    // close to the end of the log.
    void play(double until) {
        int lockedFrames = 0;
        double restAt = world.time.real + 60;
        while (world.time.real < until && !HasFailure()) {
            doSomething();
            // These lengths average about 0.05 s, so the 1000 locked frames below are some 52
            // seconds without a single free frame in between.
            world.frame(chance(0.02) ? 0.6f : chance(0.3) ? 0.1f : 0.016f);
            lockedFrames = input.isLocked() ? lockedFrames + 1 : 0;
            ASSERT_LT(lockedFrames, 1000) << "a lasting lock: " << world.part<InputLocks>().held()[0].key;
            if (world.time.real < restAt) continue;
            rest();
            restAt = world.time.real + random.between(5.0f, 120.0f);
        }
    }

    // Left alone for a moment, everything that is there can be seen and used.
    void rest() {
        // Gives loads, animations and locks the time to finish, since the checks below allow no
        // view that is halfway.
        run(3);
        EXPECT_FALSE(input.isLocked());
        EXPECT_FALSE(input.inputLockView->isLocked);
        for (LayerType level : levels) {
            UILayer& layer = *ui.getUILayer(level);
            SCOPED_TRACE(layer.name() + " after " + std::to_string(world.time.real) + " s");
            // Counts the active views. A layer that allows several must have at least one exactly
            // when it has a current view; any other layer has one or none.
            std::size_t there = 0;
            for (Node* child : layer.node().children()) {
                UIView* view = child->get<UIView>();
                if (!child->isActive() || !view) continue;
                ++there;
                EXPECT_EQ(view->loadState, UIView::LoadState::DONE_LOADING) << view->name();
                EXPECT_TRUE(view->isShowing && view->doneShowing) << view->name();
                EXPECT_EQ(view->canvasGroup->alpha(), 1) << view->name();
                EXPECT_EQ(Element::of(*child)->anchoredPosition(), Vec2(0)) << view->name();
                if (auto* inside = child->findBelow<UILayer>())
                    for (Node* page : inside->node().children())
                        if (page->isActive())
                            EXPECT_EQ(page->get<UIView>()->loadState, UIView::LoadState::DONE_LOADING) << page->path();
            }
            if (layer.allowMultipleViews)
                EXPECT_EQ(there > 0, layer.getCurrentView() != nullptr);
            else
                EXPECT_EQ(there, layer.getCurrentView() ? 1u : 0u);
            // The two lists run side by side, one entry of load data for each step of the history.
            if (layer.allowHistory) EXPECT_EQ(layer.getLoadDataStack().size(), layer.getHistory().size());
        }
    }

    // Gives back how much memory is in use when nothing is open.
    std::size_t closeAll() {
        run(3);
        for (LayerType level : levels) {
            UILayer& layer = *ui.getUILayer(level);
            // Views refuse to unload or hide in about 2 of 100 attempts each, so one round may not
            // be enough.
            for (int i = 0; i < 5 && layer.getCurrentView(); ++i)  // one with others inside stays when these fail to go
                layer.unloadAndHideAllViews(), run(1);
            EXPECT_EQ(layer.getCurrentView(), nullptr);
            layer.resetLayerHistory();
            // Only "Kept" has cache=true among the screens opened in a layer directly, so nothing
            // else may remain, and it must be inactive. It is destroyed by hand, or it would count
            // among the living screens below.
            for (Node* child : layer.node().children()) {  // those that are kept
                EXPECT_EQ(child->name(), "Kept");
                EXPECT_FALSE(child->isActive());
                child->destroy();
            }
        }
        run(0.1);
        EXPECT_EQ(SampleScreen::alive, patterns);
        EXPECT_FALSE(world.findNode("UIBall3D")) << "a ball that no window shows";
        EXPECT_FALSE(world.findNode("scene")) << "a scene that no picture shows";
        EXPECT_EQ(answered, asked);
        for (auto& load : loads) {
            EXPECT_FALSE(load.isPending()) << load.name();
            ++(load.isResolved() ? opened : refused);
        }
        // The promises and the recorded story are dropped before the measurement, as what they
        // hold would otherwise count as memory in use.
        loads = {};
        SampleScreen::story = {};
        // The bytes that malloc has handed out in the whole process, not just for this world.
        return mallinfo2().uordblks;
    }

    Random random;
    const std::vector<std::string> samples = samplePages();
    std::vector<ViewPromise> loads;
    int opened = 0, refused = 0, asked = 0, answered = 0, pressed = 0, touched = 0, written = 0, panels = 0;
    int spun = 0;
    int patterns = 0;  // screens that the blueprints keep to know their class
    // The one that was opened last.
    Ref<ShotAdjustWindowController> window;
    bool isDown = false;
    Vec2 finger{0};
};

void BusyScreen::next() {
    ++hour->touched;
    // A tap counts even if the screen is in no layer; then there is just nowhere to open the next
    // one.
    if (layer) hour->open(*layer);
}
void BusyScreen::ask() { hour->ask(); }
void BusyScreen::write(std::string) { ++hour->written; }
void BusyScreen::afterLoad() {
    SampleScreen::afterLoad();
    // Fails after the base class has done its part and before the list has its rows, so that a
    // half-prepared screen has to be cleaned up.
    if (hour->chance(0.02)) throw NonFatalException("not quite loaded");
    BusyList::Data rows;
    for (int i = 0; i < 100; ++i) rows.push_back(std::make_shared<ListViewItemData>("Row"));
    if (auto* list = node().findBelow<BusyList>()) list->setData(rows);
}

void BusyScreen::beginUnload(const ViewPromise& promise) {
    // Refuses before the base class does anything, so the view stays as it was and whoever asked
    // gets a failure.
    if (hour->chance(0.02)) return promise.reject(NonFatalException("not unloaded"));
    SampleScreen::beginUnload(promise);
}
void BusyScreen::hide(const ViewPromise& promise, bool reverse) {
    if (hour->chance(0.02)) return promise.reject(NonFatalException("not hidden"));
    SampleScreen::hide(promise, reverse);
}

void BusyShot::afterLoad() {
    SampleScreen::afterLoad();
    // The golfer hangs below this screen's node and goes when it goes. The spin controller gets a
    // ball with an id and a config before enter() is called.
    auto& golfer = Node::create("golfer", &node()).add<Golfer>();
    golfer.inventoryBall = std::make_shared<InventoryBall>();
    golfer.inventoryBall->ballId = "basic";
    golfer.inventoryBall->config = std::make_shared<BallProgressionItem>();
    window->ballSpinAdjustController->enter(golfer, BallSpinAdjustController::Keep::Nothing);
}
void BusyShot::adjust() {
    if (window->isShowing)
        window->hide(false);
    else
        window->show(false);
    BusyScreen::hour->window = window;
}

void BusyPanel::beginLoad(const ViewPromise& promise, const ViewData& data, const ViewData& state) {
    // Counted before the possible failure, so the number includes the one panel in ten that does
    // not load.
    ++BusyScreen::hour->panels;
    if (BusyScreen::hour->chance(0.1)) return promise.reject(std::runtime_error("no panel"));
    UIView::beginLoad(promise, data, state);
}

}

TEST(RandomUse, AnHourOfAnything) {
    int first = 0, count = 5;
    switches::randomUse.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("hour " + std::to_string(seed));
        // Made before the hour and so destroyed after it, so the log also covers how the hour is
        // set up.
        LogCapture log;
        Hour hour(seed);
        hour.play(1200);
        std::size_t before = hour.closeAll();  // by now every cache and list has its size
        hour.play(3600);
        std::size_t after = hour.closeAll();
        // Compared with the first 1200 seconds and not with the start, so that what is filled once
        // does not count as a loss. Growth must stay below 500,000 bytes.
        EXPECT_LT(after, before + 500'000) << "something is left of what was closed";
        struct {
            const char* what;
            int count, least;
        } reached[] = {{"views that opened", hour.opened, 1000},
                       {"views that failed", hour.refused, 150},
                       {"panels", hour.panels, 700},
                       {"buttons and rows", hour.touched, 100},
                       {"letters", hour.written, 10},
                       {"spins", hour.spun, 0},
                       {"answers", hour.pressed, 3}};
        // Proves that the hour was busy enough to mean something. The count must exceed the
        // number: at least 1001 views opened, and one spin is enough.
        for (auto& each : reached) EXPECT_GT(each.count, each.least) << each.what;
        for (auto& [level, line] : log.lines) EXPECT_LT(level, LogLevel::Error) << line;
        // Ends with the first hour that fails; the trace names its seed, with which it can be
        // played again.
        ASSERT_FALSE(testing::Test::HasFailure());
    }
}
