#include "menu/MainMenuToasterController.h"

#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "features/progression/GolfFTUEManager.h"
#include "menu/MenuEntries.h"
#include "models/GameDataServiceApi.h"
#include "models/GlobalGameData.h"
#include "net/PeriodicPing.h"

namespace Game {

static const ComponentClass<MainMenuToasterController> toasterClass("MainMenuToasterController");

static constexpr Seconds slideTime = 0.18s;
static constexpr float slideWay = 48;

void MainMenuToasterController::describe(Fields<MainMenuToasterController>& f) {
    using M = MainMenuToasterController;
    f.inherit<UIView>();
    f("toasterWidgets", &M::toasterWidgets), f("toasterButton", &M::toasterButton);
    f("picture", &M::picture), f("titleLabel", &M::titleLabel), f("caption", &M::caption);
    f("longTitle", &M::longTitle);
    f("timer", &M::timer), f("timerLabel", &M::timerLabel);
    f.method("onToasterClicked", &M::onToasterClicked);
}

void MainMenuToasterController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    if (ownCards.empty())  // else home comes back
        for (auto& widget : widgetsOf(world(), MenuEntries::Place::Strip))
            if (Node* card = build(widget, *toasterWidgets)) ownCards.push_back({widget, card});
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const float seconds = numberSetting(gameData, "toasterAutoScrollDuration", autoCycleTime);
    if (seconds > 0) autoCycleTime = seconds;
    UIView::beginLoad(loadPromise, data, restoreState);
}

void MainMenuToasterController::afterLoad() {
    UIView::afterLoad();
    toasterButton->setActive(false);
    for (auto& card : ownCards) card.node->setActive(false);
    showing.clear();  // home may have come back: what it showed is hidden now
    refresh();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        letLongTitleRun();
        refresh();
    });
}

// --- the cards that take turns

static bool isFromWeb(const std::string& picture) { return picture.find("://") != picture.npos; }

bool MainMenuToasterController::hasPicture(const std::string& address) {
    if (!isFromWeb(address)) return true;  // no picture, or one that comes with the game
    if (const auto known = pictures.find(address); known != pictures.end()) return known->second.isResolved();
    const auto fetched = AssetManager::instance()->loadTexture(address);
    pictures.emplace(address, fetched);
    if (fetched.isPending()) fetched.then(this, [this](const Texture2D&) { refresh(); }).ifPossible();
    return fetched.isResolved();
}

std::vector<MainMenuToasterController::Turn> MainMenuToasterController::whatRuns() {
    std::vector<Turn> found;
    if (!GolfFTUEManager::knowsAll()) return found;  // a new player should see only one thing to do
    for (auto& source : world().part<MenuEntries>().banners) {
        try {
            for (auto& banner : source.now())
                if (hasPicture(banner.picture) && std::ranges::find(found, banner.id, &Turn::id) == found.end())
                    found.push_back({banner.id, banner.rank, banner.start, banner, toasterButton});
        } catch (...) {  // the others are shown all the same
            CrashManager::logNonFatalHandledException(Failure::current());
        }
    }
    for (auto& card : ownCards)
        if (card.node && isWanted(card.widget))
            found.push_back({.id = card.widget.blueprint, .rank = card.widget.rank, .card = card.node});
    std::ranges::stable_sort(found, {}, [](const Turn& turn) { return std::pair(turn.rank, turn.start); });
    return found;
}

// The card on show gets its new texts in place; a new picture slides in.
void MainMenuToasterController::refresh() {
    turns = whatRuns();
    if (turns.empty() && showing.empty()) return;
    const auto now = std::ranges::find(turns, showing, &Turn::id);
    if (now == turns.end()) return change("");
    place = std::size_t(now - turns.begin());
    if (now->banner && now->banner->picture != shownPicture) return change(showing);
    if (now->banner) fill(*now->banner);
}

// The card whose turn is next. If the current card is gone, it is the one that has taken its place.
const MainMenuToasterController::Turn* MainMenuToasterController::next() const {
    if (turns.empty()) return nullptr;
    const bool isThere = place < turns.size() && turns[place].id == showing;
    return &turns[(place + isThere) % turns.size()];
}

void MainMenuToasterController::update() {
    const double now = world().time.game;
    if (now <= nextAutoCycle) return;
    nextAutoCycle = now + autoCycleTime;
    const Turn* following = next();
    if (following && following->id != showing) change(following->id);
}

// --- coming and going

// The current card leaves. Then the wanted one comes, or whichever is next by that time.
void MainMenuToasterController::change(const std::string& wanted) {
    if (motion.isActive()) return;  // the next second tries again
    Ref<Node> leaving;
    for (Node* card : toasterWidgets->children())
        if (card->isActive()) leaving = card;
    if (toasterButton->isActive()) leaving = toasterButton;
    auto comeNext = [this, leaving, wanted] {
        if (leaving) leaving->setActive(false);
        motion = {};
        turns = whatRuns();
        const auto found = std::ranges::find(turns, wanted, &Turn::id);
        const Turn* coming = found == turns.end() ? next() : &*found;
        if (coming) return bringIn(*coming);
        showing.clear();
    };
    if (!leaving) return comeNext();
    slide(leaving, Slide::Out).onComplete(comeNext);
}

// Cards come from the right and leave to the left.
Tween MainMenuToasterController::slide(const Ref<Node>& card, Slide way) {
    const auto& setting = world().part<MotionSetting>();
    const bool comes = way == Slide::In;
    const float distance = setting.isReduced() ? 0 : slideWay;
    motion = startTween(this, setting.ofFade(slideTime), nullptr, [card, comes, distance](float progress) {
        if (!card) return;
        card->getOrAdd<CanvasGroup>().setAlpha(comes ? progress : 1 - progress);
        Element::on(*card).setOffset({distance * (comes ? 1 - progress : -progress), 0});
    });
    return motion.ease(comes ? Ease::outCubic : Ease::inCubic).onRealTime();
}

void MainMenuToasterController::bringIn(const Turn& turn) {
    showing = turn.id;
    place = std::size_t(&turn - turns.data());
    nextAutoCycle = world().time.game + autoCycleTime;
    if (turn.banner) {
        shownPicture = turn.banner->picture;
        if (isFromWeb(shownPicture))
            picture->setImageUrl(shownPicture).ifPossible();
        else
            picture->setResourceImageDefaultOnFail(shownPicture);
        startTitle("");  // also if the same one was here before: it is read from its beginning
        fill(*turn.banner);
    }
    turn.card->setActive(true);
    slide(turn.card, Slide::In);
}

void MainMenuToasterController::startTitle(const std::string& title) {
    titleLabel->setText(title);
    titleLabel->node().setActive(true);
    longTitle->node().setActive(false);
}

void MainMenuToasterController::fill(const MenuEntries::Banner& banner) {
    if (titleLabel->text() != banner.title) startTitle(banner.title);
    caption->setText(banner.caption);
    caption->node().setActive(!banner.caption.empty());
    timer->setActive(!banner.countdown.empty());
    timerLabel->setText(banner.countdown);
}

// It is called once a second, so that the player has read the beginning before it moves.
void MainMenuToasterController::letLongTitleRun() {
    const bool isRead = toasterButton->isActive() && !motion.isActive() && titleLabel->node().isActive();
    if (!isRead || !titleLabel->isCut() || world().part<MotionSetting>().isReduced()) return;
    longTitle->clearItems();
    for (int copy = 0; copy < 2; ++copy) longTitle->addItem(titleLabel->text());
    const double passes = titleLabel->preferredWidth() / longTitle->scrollSpeed;
    nextAutoCycle = std::max(nextAutoCycle, world().time.game + passes);  // the next card waits until all was read
    Element::on(longTitle->node()).setAnchoredPosition(Vec2(0));
    longTitle->node().setActive(true);
    titleLabel->node().setActive(false);
}

void MainMenuToasterController::onToasterClicked() {
    const auto now = std::ranges::find(turns, showing, &Turn::id);
    if (now == turns.end() || !now->banner || !now->banner->open) return;
    const auto open = now->banner->open;  // a copy, as it may lead away from here
    open();
}

}
