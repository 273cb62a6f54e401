#include "core/AnalyticsServiceApi.h"
#include "engine/blueprint/Blueprint.h"
#include "features/progression/BagLessons.h"
#include "features/store/MysteryBoxSlotApi.h"
#include "menu/HomeArrival.h"
#include "menu/HudController.h"
#include "menu/MenuEntries.h"
#include "ui/localization/LocManager.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The main menu, or home: the game opens here, and each round ends here. Features fill its places (MenuEntries). Once
// it is shown, it reports what has happened meanwhile, one thing after the other.
class MainMenuController : public UIScreen {
public:
    void onPlayGolf();
    void onSettingsPress();
    void localizeText();  // for texts that code has put together

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override;
    void beginHide() override;
    static void describe(Fields<MainMenuController>& f);

private:
    void buildPlaces();
    void hasArrived();
    Routine followNews();
    void join(Node& place, MenuEntries::Place kind);

    Ref<Node> alert, card, buttons, settings, bags;
    BlueprintRef buttonColumn;
    Ref<HomeArrival> arrival;
    std::optional<BagLessons> lessons;
    RoutineId news = 0;
    bool isArriving = false;
};

static const ComponentClass<MainMenuController> mainMenuClass("MainMenuController");

// How many round buttons fit into a column, depending on how many alerts and cards are above them.
static std::size_t buttonsInColumn(std::size_t above) { return above < 3 ? 4 : 2; }

void MainMenuController::describe(Fields<MainMenuController>& f) {
    using M = MainMenuController;
    f.inherit<UIScreen>();
    f("alert", &M::alert), f("card", &M::card), f("buttons", &M::buttons), f("bags", &M::bags);
    f("settings", &M::settings), f("buttonColumn", &M::buttonColumn);
    f.method("onPlayGolf", &M::onPlayGolf);
    f.method("onSettingsPress", &M::onSettingsPress);
}

void MainMenuController::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Home comes back with all that it had if the next screen fails to load.
    if (settings->parent() == buttons.get()) buildPlaces();
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { localizeText(); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Puts the round buttons below each other at the right edge. More of them go into a second column beside it.
void MainMenuController::buildPlaces() {
    alert->setActive(buildWidgets(*alert, MenuEntries::Place::Alert) > 0);
    card->setActive(buildWidgets(*card, MenuEntries::Place::Card) > 0);
    Node* column = nullptr;
    auto columnWithRoom = [&]() -> Node& {
        const std::size_t above = alert->children().size() + card->children().size();
        if (column && column->children().size() < buttonsInColumn(above)) return *column;
        column = &buttonColumn.instantiate(buttons.get());
        column->setSiblingIndex(0);
        return *column;
    };
    for (auto& widget : widgetsOf(world(), MenuEntries::Place::Buttons))
        if (isWanted(widget)) build(widget, columnWithRoom());
    settings->setParent(&columnWithRoom());
}

// Entries that turn up while the player is at home are added where there is room. Round buttons wait for the next
// visit, because they would move the others under the player's finger.
Routine MainMenuController::followNews() {
    constexpr Seconds lookEvery{1};
    while (true) {
        co_await waitReal(lookEvery);
        join(*alert, MenuEntries::Place::Alert);
        join(*card, MenuEntries::Place::Card);
    }
}

void MainMenuController::join(Node& place, MenuEntries::Place kind) {
    if (place.isActive() || !buildWidgets(place, kind)) return;
    place.setActive(true);
    for (Node* widget : place.children()) {
        auto* view = widget->get<UIView>();
        if (!view) continue;
        const ViewPromise loaded("joins home");
        loaded.then(view, [view](const Ref<UIView>&) { view->afterLoad(), view->show(false); })
            .catchError(view, [view](const Failure&) { view->node().setActive(false); });
        view->beginLoad(loaded, {}, {});
    }
}

void MainMenuController::localizeText() {
    for (auto* slot : bags->findAllBelow<MysteryBoxSlotApi>()) slot->localizeText();
}

// --- arrival

// The menu counts as shown once nothing more opens by itself, but the player can go on at any time.
void MainMenuController::didShow() {
    if (std::exchange(isArriving, true)) return;
    lessons.emplace(*bags);
    arrival = node().getOrAdd<HomeArrival>();
    news = startRoutine(followNews());
    auto* bar = dynamic_cast<HudController*>(UIManager::viewOn(LayerType::HUD));
    if (bar) bar->results().beginVisit();
    arrival->begin(*this, bar ? &bar->results() : nullptr, [this] { return lessons->ready(); }).then(this, [this] {
        hasArrived();
    });
}

void MainMenuController::hasArrived() {
    if (!isArriving || !lessons) return;  // the player has left
    UIScreen::didShow();
    lessons->begin();
}

void MainMenuController::beginHide() {
    UIScreen::beginHide();
    if (arrival) arrival->end();
    stopRoutine(std::exchange(news, 0));
    isArriving = false;
    lessons.reset();
}

// --- going to other places

void MainMenuController::onPlayGolf() { openWindow(modeSelectScreen); }

void MainMenuController::onSettingsPress() {
    AnalyticsUtils::post("enter-menu", {{"MENU", "settings"}});
    openWindow(settingsScreen);
}

}
