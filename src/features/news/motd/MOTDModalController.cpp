/*
 * Runs the messages of the day as a carousel. beginLoad makes a slide of each usable message and
 * rejects the load if none is left; afterLoad then connects tabs and pages. Each time the pages
 * come to rest, handleOnItemSnapped notes the current slide and its id and restarts the wait for
 * the next automatic turn, which update makes. The ids of viewed slides are shared state: they
 * decide what is reported to analytics and to the server, and whether dismiss may close the window
 * or must first turn to a slide that has to be seen.
 */
#include "features/news/motd/MOTDModalController.h"

#include "assets/AssetManager.h"
#include "core/AnalyticsServiceApi.h"
#include "engine/interface/LayoutGroup.h"
#include "net/services/BuildSettings.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/FlowManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<MOTDModalController> motdModalClass("MOTDModalController");

// Counted in game time from the last rest or automatic turn.
constexpr double timePerSlide = 5;  // seconds

// Three messages, because tabs and automatic turning need more than one slide.
const ViewExample motdExample(motdModal, [] {
    MOTDModalController::LoadData window;
    for (const char* picture : {"morning", "wind", "bags"}) {
        auto motd = std::make_shared<MOTDMessageItem>();
        motd->id = picture;
        motd->imageURL = World::current().part<BuildSettings>().contentUrl + "/images/news/" + picture + ".png";
        motd->header = R"({"en": "Read the green", "de": "Lies das Grün", "ja": "グリーンを読む"})", motd->link = "bag";
        motd->body =
            R"({"en": "The line bends towards the lower side. Aim where it begins to turn, not at the cup.",
                "de": "Die Linie biegt sich zur tieferen Seite. Ziele dorthin, wo sie sich wendet, nicht auf das Loch.",
                "ja": "ラインは低い方へ曲がります。カップではなく、曲がり始める所をねらいましょう。"})";
        window.motds.push_back(motd);
    }
    return ViewData(std::move(window));
});

}

void MOTDModalController::describe(Fields<MOTDModalController>& f) {
    using M = MOTDModalController;
    f.inherit<UIScreen>();
    f("motdImageSlideBlueprint", &M::motdImageSlideBlueprint);
    f("motdWebViewSlideBlueprint", &M::motdWebViewSlideBlueprint);
    f("tabItemBlueprint", &M::tabItemBlueprint);
    f("scrollRect", &M::scrollRect), f("pages", &M::pages), f("motdTabs", &M::motdTabs);
}

// --- slides

void MOTDModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                    const ViewData& restoreState) {
    // Shared with whoever opened the window, so that closed() can resolve the promise in it.
    loadData = data.shared<LoadData>();
    // Holds back input while the slides are being built. afterLoad releases it once the handlers
    // are connected.
    lock = InputLock("MOTD_LOCK_KEY");
    std::vector<Promise<>> built;
    if (loadData)
        for (auto& motd : loadData->motds) built.push_back(addSlideIfValid(motd));
    // The base load has to wait for this, because afterLoad sets up tabs and scrolling by the
    // number of slides.
    allOf(built).done(this, [this, loadPromise, data, restoreState] {
        if (slides.empty()) return loadPromise.reject(NonFatalException("No valid motd slides to keep. so bailing"));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    });
}

// A web page or a message without an image gets its slide at once; one with an image waits for the
// texture and is dropped if none comes. So the order can differ from that of the messages: with an
// image first and plain text second, the text may become slide 0.
Promise<> MOTDModalController::addSlideIfValid(const std::shared_ptr<MOTDMessageItem>& motd) {
    if (!motd->webViewURL.empty() || motd->imageURL.empty()) return addSlide(motd), Promise<>::resolved();
    return AssetManager::instance()->loadTexture(motd->imageURL).then(this, [this, motd](const Texture2D& picture) {
        if (picture) addSlide(motd);
    });
}

void MOTDModalController::addSlide(const std::shared_ptr<MOTDMessageItem>& motd) {
    const auto& blueprint = motd->webViewURL.empty() ? motdImageSlideBlueprint : motdWebViewSlideBlueprint;
    // The slide joins the content and the list in the same call, which keeps a page index equal to
    // an index into slides. Tabs, goTo and the analytics slot rely on that.
    auto* slide = blueprint.instantiate(&scrollRect->content->node()).get<MOTDSlide>();
    slide->setData(motd);
    slide->onMotdAction.subscribe(this, [this](const MOTDMessageItem& pressed) { handleMOTDAction(pressed); });
    slides.push_back(slide);
}

void MOTDModalController::afterLoad() {
    UIScreen::afterLoad();
    stopwatch = {.since = world().time.real};
    scrollRect->setEnabled(slides.size() > 1);
    if (slides.size() > 1) {
        for (std::size_t i = 0; i < slides.size(); ++i) tabItemBlueprint.instantiate(&motdTabs->node());
        // Selected before the subscription below, so this first choice cannot ask the pages to
        // turn.
        motdTabs->setSelected(0);
        motdTabs->onTabSelected.subscribe(this, [this](int index, UISelectableBase*) { pages->goTo(index); });
    }
    motdTabs->node().setActive(slides.size() > 1);
    // A drag stops the automatic turning, and slides viewed from then on are reported as "swipe"
    // instead of "auto".
    pages->onDragBegan.subscribe(this, [this] { allowAutoScroll = wasAutomaticAction = false; });
    pages->onRest.subscribe(this, [this](int index) { handleOnItemSnapped(index); });
    lock.release();
}

void MOTDModalController::didShow() {
    UIScreen::didShow();
    // Turning starts only now that the window is visible. The call below also sets lastAutoTime,
    // so the first slide gets its full time.
    allowAutoScroll = slides.size() > 1;
    handleOnItemSnapped(0);  // the carousel has rested on it from the start
}

void MOTDModalController::update() {
    // Comes before the early return, because the height must follow the content even when nothing
    // turns by itself.
    fitToTallestSlide();
    if (!allowAutoScroll || world().time.game - lastAutoTime <= timePerSlide) return;
    // Set at once, not when the page rests: currentIndex changes only then, and without this the
    // next update would ask for the same turn again.
    lastAutoTime = world().time.game;
    // From the last slide this asks for an index equal to the number of slides, and leaves the
    // answer to PageTurner.
    pages->goTo(currentIndex + 1);
}

void MOTDModalController::fitToTallestSlide() {
    const float height = scrollRect->content->height();
    auto& size = scrollRect->node().getOrAdd<LayoutElement>();
    // This runs at every update, so the size is written only when it has changed.
    if (size.preferredHeight != height) size.setPreferredHeight(height);
}

void MOTDModalController::handleOnItemSnapped(int index) {
    if (index < 0 || index >= int(slides.size()) || isLeaving(*this)) return;
    // The call from didShow passes 0, which currentIndex already is, so opening the window makes
    // no turning sound.
    if (index != currentIndex) UISounds::playSfx("popupEnter");
    lastAutoTime = world().time.game;
    currentIndex = index;
    if (slides.size() > 1) motdTabs->setSelected(index);
    MOTDSlide& slide = *slides[std::size_t(index)];
    const std::string& id = slide.message()->id;
    // Must be read before the id is added below.
    const bool isFirst = viewedSlideIds.empty();
    // Each id is reported as viewed at most once. With three slides, the first sends nothing here,
    // the second and third send one event each, and turning back sends none.
    if (!std::ranges::count(viewedSlideIds, id)) {
        viewedSlideIds.push_back(id);
        // When there are several, nobody has turned to the first one.
        if (!isFirst || slides.size() == 1)
            sendMOTDAnalyticsData(*slide.message(), wasAutomaticAction ? "auto" : "swipe");
    }
    slide.becameCurrent();
    if (!isFirst) stopwatch.stop(world().time.real);
}

// --- the end

void MOTDModalController::handleMOTDAction(const MOTDMessageItem& motd) {
    stopwatch.stop(world().time.real);
    sendMOTDAnalyticsData(motd, "select");
    // From here on dismiss neither insists on unseen slides nor sends a "dismiss" event, even if
    // the link fails.
    hasBeenSelected = true;
    reportSeen();  // following the link may end the window
    FlowManager::instance()
        ->loadHyperlink(motd.link)
        .then(this, [this] { dismiss(); })
        .catchError(tellFailure);  // then the window stays
}

void MOTDModalController::dismiss() {
    if (isLeaving(*this)) return;
    // Closing is put off while a slide with mustSee has not been viewed. With slides 1 and 2 of
    // that kind and the player on 0, the first attempt turns to 1, the next to 2, and the third
    // closes, provided that the pages came to rest each time.
    const auto unseen = std::ranges::find_if(slides, [this](auto& slide) {
        return slide->message()->mustSee && !std::ranges::count(viewedSlideIds, slide->message()->id);
    });
    if (unseen != slides.end() && !hasBeenSelected) return pages->goTo(int(unseen - slides.begin()));
    if (!hasBeenSelected && !slides.empty()) {
        stopwatch.stop(world().time.real);
        sendMOTDAnalyticsData(*slides[std::size_t(currentIndex)]->message(), "dismiss");
    }
    reportSeen();
    // Slides are closed before the screen goes, which lets a web slide put the music back.
    for (auto& slide : slides) slide->close();
    UIScreen::dismiss();
}

Promise<> MOTDModalController::onBackButton() {
    // Takes the same way as any other closing, so it may only turn a page. The promise is resolved
    // in either case.
    dismiss();
    return Promise<>::resolved();
}

void MOTDModalController::reportSeen() {
    // Called on a button press and again on dismiss. If a and b were sent at the press and c was
    // viewed afterwards, only c is sent now.
    std::vector<std::string> unreported;
    for (auto& id : viewedSlideIds)
        if (!std::ranges::count(reportedIds, id)) unreported.push_back(id);
    if (unreported.empty()) return;
    // Viewed ids are only ever added, so the whole list can be copied. It is done before the
    // server answers, so a failed report is not repeated.
    reportedIds = viewedSlideIds;
    getService<MessagingServiceApi>().updateMessagingState(unreported).ifPossible();
}

void MOTDModalController::closed() {
    if (loadData) loadData->dismissPromise.resolveIfPending();
}

void MOTDModalController::afterUnload() {
    // Also covers a window that goes before afterLoad could release the lock.
    lock.release();
    UIScreen::afterUnload();
}

void MOTDModalController::sendMOTDAnalyticsData(const MOTDMessageItem& motd, const char* action) {
    const auto known = [](const std::string& text) { return text.empty() ? std::string("unknown") : text; };
    // The first slide with this id gives the slot, or -1 if there is none.
    const auto slot = std::ranges::find(slides, motd.id, [](auto& slide) { return slide->message()->id; });
    const double now = world().time.real;
    // Adds the stretch still running to the finished ones: a total of 4, running since 100, gives
    // 7 at 103.
    const double shown = stopwatch.total + (stopwatch.since ? now - *stopwatch.since : 0);
    AnalyticsUtils::post("message-of-the-day", {{"MESSAGE_TIME", "MOTD"},
                                                {"MESSAGE_HEADER", known(motd.header)},
                                                {"MESSAGE_ID", known(motd.id)},
                                                {"MESSAGE_BODY", known(motd.body)},
                                                {"ACTION", action},
                                                {"image", known(motd.imageURL)},
                                                {"slot", slot == slides.end() ? -1 : int(slot - slides.begin())},
                                                {"DISPLAY_TIME", toText(seconds(shown))}});
    stopwatch.start(now);
}

}
