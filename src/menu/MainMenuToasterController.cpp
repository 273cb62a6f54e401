#include "menu/MainMenuToasterController.h"

#include "core/CrashManager.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/tween/MotionSetting.h"
#include "engine/world/World.h"
#include "features/progression/GolfFTUEManager.h"
#include "menu/MenuWidgets.h"
#include "models/GameDataServiceApi.h"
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
    const auto setting = gameData ? gameData->getSetting("toasterAutoScrollDuration") : std::nullopt;
    const float seconds = setting ? std::strtof(setting->c_str(), nullptr) : 0;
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

bool MainMenuToasterController::hasPicture(const std::string& address) {
    if (address.find("://") == address.npos) return true;  // no picture, or one that comes with the game
    const auto [known, isNew] = pictures.emplace(address, PictureState::Fetching);
    if (isNew)
        AssetManager::instance()
            ->loadTexture(address)
            .then(this,
                  [this, address](const Texture2D&) {
                      pictures[address] = PictureState::Ready;
                      refresh();
                  })
            .catchError(this, [this, address](const Failure&) { pictures[address] = PictureState::Missing; });
    return pictures[address] == PictureState::Ready;
}

std::vector<MainMenuToasterController::Turn> MainMenuToasterController::whatRuns() {
    std::vector<Turn> found;
    if (!GolfFTUEManager::knowsAll()) return found;  // a new player should see only one thing to do
    for (auto& source : world().part<MenuEntries>().banners) try {
            for (auto& banner : source.now())
                if (hasPicture(banner.picture) && std::ranges::find(found, banner.id, &Turn::id) == found.end())
                    found.push_back({banner.id, banner.rank, banner.start, banner, toasterButton});
        } catch (...) {
            CrashManager::logNonFatalHandledException(Failure::current());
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
        if (coming) return open(*coming);
        showing.clear();
    };
    if (!leaving) return comeNext();
    const auto& setting = world().part<MotionSetting>();
    const float way = setting.isReduced() ? 0 : -slideWay;
    motion = startTween(this, setting.ofFade(slideTime), nullptr,
                        [leaving, way](float share) {
                            if (!leaving) return;
                            leaving->getOrAdd<CanvasGroup>().setAlpha(1 - share);
                            Element::on(*leaving).setOffset({way * share, 0});
                        })
                 .ease(Ease::inCubic)
                 .onRealTime()
                 .onComplete(comeNext);
}

void MainMenuToasterController::open(const Turn& turn) {
    showing = turn.id;
    place = std::size_t(&turn - turns.data());
    nextAutoCycle = world().time.game + autoCycleTime;
    if (turn.banner) {
        shownPicture = turn.banner->picture;
        if (shownPicture.find("://") != shownPicture.npos)
            picture->setImageUrl(shownPicture).ifPossible();
        else
            picture->setResourceImageDefaultOnFail(shownPicture).ifPossible();
        startTitle("");  // also if the same one was here before: it is read from its beginning
        fill(*turn.banner);
    }
    const Ref<Node> coming = turn.card;
    coming->setActive(true);
    const auto& setting = world().part<MotionSetting>();
    const float way = setting.isReduced() ? 0 : slideWay;
    motion = startTween(this, setting.ofFade(slideTime), nullptr,
                        [coming, way](float share) {
                            if (!coming) return;
                            coming->getOrAdd<CanvasGroup>().setAlpha(share);
                            Element::on(*coming).setOffset({way * (1 - share), 0});
                        })
                 .ease(Ease::outCubic)
                 .onRealTime();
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
