/*
 * Runs the whole game on a made-up phone, brings up its pages and reports texts without room and
 * places that a finger can't get at. Reader holds the phone and its device: open() brings a view
 * on, look() changes the shape of the screen and scrolls the lists, and note() measures what is
 * there. Views that open by their path come from allViews(); two walks play a round and a match to
 * reach others. Further tests use the same phone for a wide window, a screen that fails to load
 * and a link that hangs.
 */
#include "FingerReach.h"
#include "PageTexts.h"
#include "Phone.h"
#include "Readable.h"
#include "Switches.h"
#include "WayHome.h"

#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/interface/Button.h"
#include "engine/interface/ScrollView.h"
#include "engine/random/Random.h"
#include "features/h2h/MatchScreens.h"
#include "features/h2h/match/H2HSimultaneousGameModeController.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/progression/lessons/TapMysteryBagFTUEController.h"
#include "features/replay/list/ReplayScreenController.h"
#include "features/store/boxes/MysteryBoxSlot.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "play/Finger.h"
#include "play/modes/GameModeManager.h"
#include "ui/modals/SortAndFilterController.h"
#include "ui/modals/SortAndFilterWidget.h"
#include "ui/views/FlowManager.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

// Opens every screen and window in the running game, with what the server has for it, on three shapes of screen and in
// each language: its tabs one after the other, and its lists down to their end. Then does all of it once more, since a
// page that was fine may be empty when the player comes back. EVERY_SCREEN="StoreScreen" ./test EveryScreen looks only
// at those whose path contains this.
using namespace Game;

namespace {

// In pixels. `notch` and `bar` are what covers the top and the bottom.
struct ScreenShape {
    int width, height, notch, bar;
};
// look() goes back to the first shape when it is done, so that the next page opens in it.
constexpr ScreenShape screenShapes[] = {{1080, 1920, 0, 0}, {1080, 2400, 96, 64}, {1536, 2048, 48, 40}};

// The phone and the Reader share this object, so a test turns one phone into another by changing
// `shape` while the game runs.
struct ShapedDevice final : Device {
    explicit ShapedDevice(std::string language) : spoken(std::move(language)) {}
    std::string spoken;
    ScreenShape shape = screenShapes[0];
    std::string language() const override { return spoken; }
    Screen screen() const override {
        return {.width = shape.width, .height = shape.height, .safeTop = shape.notch, .safeBottom = shape.bar};
    }
};

// These need data that only another screen gives them. The pages of the bag are seen under its tabs, with the window
// that sorts them; the rest in the walks below. Only the splash is gone before anybody can look.
const std::set<std::string> openOnlyInPlay{"Modals/Film",
                                           "Modals/SortAndFilterModal",
                                           "Modals/Tournaments/PauseModal",
                                           "Screens/BagInventory/BagBalls",
                                           "Screens/BagInventory/BagClubs",
                                           "Screens/BagInventory/BagPins",
                                           "Screens/Boot/Splash",
                                           "Screens/FTUE/TapMysteryBagFTUE",
                                           "Screens/Gameplay/BattleGameMode",
                                           "Screens/Gameplay/H2HSimultaneousGameMode",
                                           "Screens/Gameplay/LoadingVsMatch",
                                           "Screens/Gameplay/MatchResultsScreen",
                                           "Screens/Gameplay/ReplayBattleGameMode",
                                           "Screens/Gameplay/ReplayShotGameMode",
                                           "Screens/Gameplay/ReplayTournamentGameMode",
                                           "Screens/Gameplay/TournamentGameMode",
                                           "Screens/Replays/ReplaysPlaybackModal",
                                           "Screens/Tournaments/TournamentInfoScreen"};

std::vector<std::string> allViews() {
    const char* wanted = switches::everyScreen.text();
    std::vector<std::string> paths;
    const std::filesystem::path all = "content/blueprints/Blueprints";
    for (const char* folder : {"Screens", "Modals"})
        for (auto& file : std::filesystem::recursive_directory_iterator(all / folder)) {
            if (file.path().extension() != ".blueprint") continue;
            std::string path = file.path().lexically_relative(all).replace_extension().string();
            if (openOnlyInPlay.contains(path)) continue;
            if (!wanted || path.find(wanted) != path.npos) paths.push_back(std::move(path));
        }
    std::ranges::sort(paths);
    return paths;
}

// A player who has played for long, and has a long name.
void giveMuch(Phone& phone) {
    // Things, bag and name are given on the server's side, so the game starts anew to get them.
    // The large numbers take up room that those of a new player wouldn't.
    phone.asServer([](ServerCall& call) {
        RewardedItem things;
        things.virtualCoins = 1234567, things.premium = 860;
        giveReward(call, things);
        EXPECT_TRUE(winBag(call, {BagType::gold, 1}));
    });
    phone.onServer().change<User>().username = "Maximiliane-Ute";
    phone.startAnew();
}

struct Reader {
    explicit Reader(const std::string& language)
        : device(std::make_shared<ShapedDevice>(language)), phone({.device = device}) {
        giveMuch(phone);
    }

    // Opens the view, as a player who has come there; none if it does not open.
    Ref<UIView> open(const std::string& path) {
        // Waits for the promise to be settled, but not for ever, and then a little longer for the
        // view to come in. A view that doesn't open is a failure, and the empty Ref lets the
        // caller go on with the next one.
        const ViewPromise opened = ViewExample::open(path);
        phone.runUntil([&] { return !opened.isPending(); }, 10);
        phone.rest(1);
        EXPECT_TRUE(opened.isResolved()) << path << " does not open; it may need a ViewExample. "
                                         << (opened.isRejected() ? opened.failure().message() : "");
        return opened.isResolved() ? opened.value() : Ref<UIView>();
    }
    void close(const Ref<UIView>& view) {
        if (view && view->layer) view->layer->unloadAndHideView(view.get(), false);
        phone.rest(0.6);
    }

    void read(const std::string& path) {
        World::Scope inHand(phone.world);
        // The first round measures the pages. The second only hands them to `seen`, which has met
        // them in the first under the same names.
        PageTexts seen;
        goRound(path, seen, [this](const std::string& where, UIView& view) {
            look(where, view);
            lookAtSorting(where, view);
        });
        goRound(path, seen, [](const std::string&, UIView&) {});
    }

    // All that is on the screen now.
    void readAll(const std::string& where) {
        World::Scope inHand(phone.world);
        // A layer may be missing, have no view or have one that isn't showing; those are passed
        // over.
        for (int layer = 0; layer <= int(LayerType::Notification); ++layer) {
            const UILayer* on = UIManager::instance()->getUILayer(LayerType(layer));
            if (UIView* view = on ? on->getCurrentView() : nullptr; view && view->isShowing) look(where, *view);
        }
    }

    std::shared_ptr<ShapedDevice> device;
    Phone phone;
    std::set<std::string> told;
    int tapped = 0;  // places for a finger that were looked at

private:
    // Opens the screen, turns to each tab twice and closes it.
    void goRound(const std::string& path, PageTexts& seen,
                 const std::function<void(const std::string& where, UIView&)>& atFirst) {
        const Ref<UIView> view = open(path);
        if (!view) return;
        seen.look(path, *view);
        atFirst(path, *view);
        std::string row = path;  // of tabs
        for (const Ref<ToggleGroup> tabs : view->node().findAllBelow<ToggleGroup>()) {
            // One more comma for each group, so that tab 2 of the second group has another name
            // than tab 2 of the first.
            row += ",";
            // A tab that is on is skipped. With three tabs and the first one on, the first turn
            // goes to 2 and 3, and the second to 1, 2 and 3. So the tab that was open from the
            // start is left and entered again. Only the first turn measures.
            for (int turn = 0; turn < 2; ++turn)
                for (int i = 0; view && tabs && i < int(tabs->toggles().size()); ++i) {
                    if (tabs->toggles()[i]->isOn()) continue;
                    const std::string where = row + " tab " + std::to_string(i + 1);
                    tabs->select(i), tabs->onSelected(i);
                    phone.rest(0.7);
                    if (view) seen.look(where, *view);
                    if (view && turn == 0) atFirst(where, *view);
                }
        }
        close(view);
    }
    void lookAtSorting(const std::string& where, UIView& view) {
        for (SortAndFilterWidget* sorting : view.node().findAllBelow<SortAndFilterWidget>()) {
            sorting->onSortAndFilterClicked();
            phone.rest(1);
            UILayer* popups = UIManager::instance()->getUILayer(LayerType::Popups);
            UIView* window = popups->getCurrentView();
            // ASSERT leaves this method, not the test: the caller goes on with the next page.
            ASSERT_TRUE(window && window->path == sortAndFilterModal) << where;
            look(where + ", sorted", *window);
            popups->unloadAndHideView(window, false);
            phone.rest(0.6);
        }
    }
    void look(const std::string& where, UIView& view) {
        for (const ScreenShape& shape : screenShapes) {
            device->shape = shape;
            // The game needs some frames to lay itself out anew. Measured at once, the view would
            // still have the old shape.
            phone.rest(0.1);
            note(where, view);
            // Scrolls from 1, the top, down to 0. A window of 500 units on a content of 2000 makes
            // a page of 0.25, with stops at 0.75, 0.5, 0.25 and 0. The position covers the 1500
            // units outside the window, so a step is 375 units, less than a window, and no row is
            // missed. A content that fits gets one stop. std::max keeps an empty content from a
            // division by zero.
            for (ScrollView* list : view.node().findAllBelow<ScrollView>())
                for (float from = 1; list->vertical && from > 0;) {
                    const float page = list->window().height() / std::max(1.0f, list->content->height());
                    from = std::max(0.0f, from - page);
                    list->setNormalizedPosition({0, from});
                    phone.rest(0.1);
                    note(where, view);
                }
        }
        device->shape = screenShapes[0];
        phone.rest(0.1);
    }
    void note(const std::string& where, UIView& view) {
        Canvas& canvas = *view.node().findAbove<Canvas>();
        Readable screen(canvas, *Element::of(view.node()));
        const float unit = canvas.size().y / float(device->shape.height);
        // y grows upwards: the bar takes its part from the bottom, the notch from the top.
        screen.safe.min.y += float(device->shape.bar) * unit, screen.safe.max.y -= float(device->shape.notch) * unit;
        const std::string shape = std::to_string(device->shape.width) + "x" + std::to_string(device->shape.height);
        // The key leaves out the shape, so the same fault on three shapes is told once, with the
        // first of them.
        for (const std::string& fault : screen.textFaults())
            if (told.insert(where + fault).second) ADD_FAILURE() << where << ", " << shape << ": " << fault;
        // Here the page isn't in the key either: a button that stands on many pages is told once
        // for each Reader.
        for (const std::string& fault : outOfReach(phone.world, &tapped))
            if (told.insert(fault.substr(0, fault.find(" does not"))).second)
                ADD_FAILURE() << where << ", " << shape << ": " << fault;
    }
};

struct EveryScreen : testing::TestWithParam<const char*> {};

struct BrokenView final : UIView {
    void beginLoad(const ViewPromise& loadPromise, const ViewData&, const ViewData&) override {
        loadPromise.reject(NonFatalException("it is broken"));
    }
};

}

// The interface is no wider than 3:4. In a wide window its grounds go on to the edges: one that ended with it would stand
// there like a pillar.
TEST(EveryMenuScreen, FillsAWideWindow) {
    Reader reader("en");
    Phone& phone = reader.phone;
    // At a height of 1080 pixels an interface of 3:4 is 810 wide, which leaves 555 pixels on
    // either side for the grounds to cover.
    reader.device->shape = {1920, 1080, 0, 0};
    World::Scope inHand(phone.world);
    for (const std::string& path : allViews()) {
        if (path.find("UnitTest") != path.npos) continue;  // a card for trying out how views come and go
        const Ref<UIView> view = reader.open(path);
        if (!view) continue;
        const Canvas& canvas = *view->node().findAbove<Canvas>();
        const Rect interface = canvas.element().worldRect();
        for (const Graphic* each : view->node().findAllBelow<Graphic>()) {
            const Rect seen = each->element().worldRect();
            // A ground reaches from side to side of the interface, within one unit, fills more
            // than 98 % of its height and can be seen at least faintly. Anything smaller may end
            // where it likes. The left edge stands for both below.
            const bool isGround = seen.min.x < interface.min.x + 1 && seen.max.x > interface.max.x - 1 &&
                                  seen.height() > interface.height() * 0.98f && each->alpha() > 0.02f;
            if (isGround) EXPECT_LT(seen.min.x, canvas.fromPixels({0, 0}).x + 1) << path << ": " << each->node().name();
        }
        reader.close(view);
    }
}

// When the next screen fails to load, the one before it comes back: it is loaded again, and shows nothing twice.
TEST(EveryMenuScreen, ComesBackWhenTheNextOneFails) {
    Reader reader("en");
    Phone& phone = reader.phone;
    World::Scope inHand(phone.world);
    UILayer& screens = *UIManager::instance()->getUILayer(LayerType::Screen);
    for (const std::string& path : allViews()) {
        const Ref<UIView> view = reader.open(path);
        if (!view) continue;
        if (path.ends_with("/MainMenuScreen") || dynamic_cast<MenuScreen*>(view.get())) {
            const auto shown = [&] { return int(view->node().findAllBelow<Graphic>().size()); };
            // With 50 things before, 41 to 59 afterwards are fine. A screen that was filled twice
            // would have about 100, and one that stayed empty next to none.
            const int before = shown();
            const ViewPromise next = screens.addView(&Node::create("Broken").add<BrokenView>());
            next.ifPossible();
            phone.runUntil([&] { return !next.isPending(); }, 10);
            phone.rest(1);
            EXPECT_TRUE(next.isRejected()) << path;
            EXPECT_TRUE(view) << path << " is gone";
            if (!view) continue;
            EXPECT_LT(shown(), before * 1.2) << path << " showed " << before << " things before";
            EXPECT_GT(shown(), before * 0.8) << path << " showed " << before << " things before";
        }
        reader.close(view);
    }
}

// Nothing comes through from the tap that opens the screen, or from one on the screen, until the player is home.
TEST(EveryMenuScreen, LeadsHomeWithoutALink) {
    Reader reader("en");
    Phone& phone = reader.phone;
    // Begins with the same number in each run, so that a failure can be met again.
    Random random(3);
    for (const std::string& path : allViews())
        for (const bool isOpened : {false, true}) {
            // The link hangs either before the screen is opened, so that it gets no answers, or
            // once the screen is there and something on it is about to be tapped. In the first
            // case the view may never finish opening, so nothing waits for its promise.
            phone.link->weather().isHanging = !isOpened;
            {
                World::Scope inHand(phone.world);
                ViewExample::open(path).orTold();
            }
            phone.rest(isOpened ? 1.5 : 0.5);
            phone.link->weather().isHanging = true;
            WayHome home(phone);
            if (const auto names = phone.choices(); isOpened && !names.empty()) {
                const std::string& name = names[std::size_t(random.between(0, int(names.size())))];
                home.story = name + ", ";
                phone.tap(name, 0.3);
            }
            home.go();
            EXPECT_TRUE(phone.canTap("playButton")) << path << phone.whatIsThere() << home.story;
            EXPECT_LT(home.passed(), WayHome::longest) << path << " by " << home.story;
            // Gives the next path a good link again, and the calls that hung a little time to end.
            phone.link->weather() = {};
            phone.rest(2);
        }
}

TEST_P(EveryScreen, HasRoomForItsTexts) {
    Reader reader(GetParam());
    const auto all = allViews();
    for (const std::string& path : all) reader.read(path);
    // Shows that the checks had something to look at: 40 views need more than 120 places. It also
    // fails when EVERY_SCREEN fits no path, since 0 isn't more than 0.
    EXPECT_GT(reader.tapped, 3 * int(all.size())) << "hardly anything could be tapped";
}

TEST_P(EveryScreen, HasRoomInARoundToo) {
    Reader reader(GetParam());
    Phone& phone = reader.phone;
    Finger finger(phone.world, [&] { phone.frame(); });
    // Depending on where the ball lies the player aims or putts, and either means that it is the
    // player's turn.
    auto isTurn = [&] { return finger.canAim() || finger.canPutt(); };
    // Used twice: first to watch somebody, then to play. The name to tap depends on the language
    // of the phone.
    const auto openTournament = [&] {
        phone.play("TournamentWidget", 2);
        phone.drag("tournaments", {0, -900});
        phone.tap(localizedText(R"({"en": "The Heron Nine", "de": "Neun am Heron Lake", "ja": "ヘロン・ナイン"})"), 2);
    };
    openTournament();
    reader.readAll("the tournament");
    phone.tap("spectateButton", 3);
    reader.readAll("somebody's round");
    phone.tap("leaveButton");
    phone.tapText("common", "yes");
    openTournament();
    phone.tap("continueButton");
    ASSERT_TRUE(phone.runUntil(isTurn, 60)) << phone.whatIsThere();
    reader.readAll("aiming");
    finger.shoot();
    ASSERT_TRUE(phone.runUntil([&] { return finger.canSwing(); }, 10)) << phone.whatIsThere();
    reader.readAll("the swing");
    finger.swing();
    phone.rest(1);
    // Keeps the shot for the end of this walk, where the list of replays must have a row to tap.
    phone.tap("keepButton");
    reader.readAll("the flight");
    ASSERT_TRUE(phone.runUntil(isTurn, 90)) << phone.whatIsThere();
    phone.press(Key::Back);
    reader.readAll("the pause");
    FlowManager::instance()->loadFrontEndScreen(replayScreen);
    phone.tap("ReplaysRow", 3);
    reader.readAll("a kept shot");
    phone.tap("watchButton", 2);
    reader.readAll("a kept shot, watched");
}

TEST_P(EveryScreen, HasRoomInAMatchToo) {
    Reader reader(GetParam());
    Phone& phone = reader.phone;
    // Asked anew each time, since the game mode changes on the way. Until the match is there, the
    // cast gives null.
    auto match = [] { return dynamic_cast<H2HSimultaneousGameModeController*>(GameModeManager::getCurrentGameMode()); };
    MysteryBoxSlot* bag = phone.world.find<MysteryBoxSlot>();
    ASSERT_TRUE(bag) << phone.whatIsThere();
    // This lesson needs a slot with its state and its entry, which a view opened by its path alone
    // wouldn't get. They are taken from the menu that is there now.
    GolfFTUEManager::instance()->openFtueStep(
        GolfFTUEManager::TAP_LOCKED_MYSTERY_BOX,
        TapMysteryBagFTUEController::LoadData{bag, bag->getCurrentState(), bag->userEntry});
    phone.rest(1);
    reader.readAll("the first bag");
    UILayer* lessons = UIManager::instance()->getUILayer(LayerType::FTUE);
    // The lesson must be gone before the walk goes on to the buttons of the menu.
    lessons->unloadAndHideView(lessons->getCurrentView(), false);
    phone.rest(1);
    phone.play("headToHeadButton");
    phone.tap("playFlag");
    reader.readAll("the search");
    ASSERT_TRUE(phone.runUntil([&] { return match() && match()->isInAimState(); }, 60)) << phone.whatIsThere();
    phone.rest(2);  // the players' panels come in
    reader.readAll("a match");
    phone.press(Key::Back);
    reader.readAll("the way out");
    phone.tap("plainButton");
    ASSERT_TRUE(phone.shows(matchResultsScreen)) << phone.whatIsThere();
    phone.rest(4);
    reader.readAll("the result");
}

// The language becomes the end of the case's name, as in HasRoomForItsTexts/de.
INSTANTIATE_TEST_SUITE_P(Languages, EveryScreen, testing::Values("en", "de", "ja"),
                         [](const auto& info) { return std::string(info.param); });
