/*
 * Runs the screen of kept shots: it fetches the catalogue, sorts and shows it, and carries out
 * what the rows and buttons ask for. Changes follow one path: the catalogue, the selection or the
 * sort order is altered first, then show builds all rows again from them. Names, favourites and
 * deletions go to the server first and are taken over here once it has agreed. Since the summaries
 * are shared with the rows, a change to one is seen by both. Watching a shot fetches its full
 * record, checks it, gets the course and then leaves for another game mode.
 */
#include "features/replay/list/ReplayScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/Failures.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/describe/Enumeration.h"
#include "features/replay/list/PlayedReplay.h"
#include "features/replay/list/ReplayRename.h"
#include "models/User.h"
#include "ui/localization/LocManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ReplayScreenController> replayScreenClass("ReplayScreenController");

void ReplayScreenController::describe(Fields<ReplayScreenController>& f) {
    using S = ReplayScreenController;
    f.inherit<MenuScreen>();
    f("replays", &S::replays), f("replayQuantityLabel", &S::replayQuantityLabel);
    f("sort", &S::sort), f("order", &S::order);
    f("selectAll", &S::selectAll), f("deleteButton", &S::deleteButton);
    f("downloadBar", &S::downloadBar);
    f.method("onChangeSortType", &S::onChangeSortType), f.method("onChangeSortOrder", &S::onChangeSortOrder);
    f.method("onSelectAll", &S::onSelectAll), f.method("onDeleteSelected", &S::onDeleteSelected);
    f.method("onMoreInfo", &S::onMoreInfo);
}

// A shared pointer to the player's own settings, so changes made through it count at once, even
// before they are sent to the server.
static std::shared_ptr<GlobalSettings> settingsOfPlayer() { return player().clientSettings; }

void ReplayScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    addLoadDependency(updateList());
    // The badge on the home button shows its dot until this flag is set.
    noteVisit(&GlobalSettings::hasViewedReplays);
    // The rows hold translated text, so a new language needs them built again. Before the
    // catalogue has come, show returns without doing anything.
    if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { show(); });
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

// --- the list

Promise<> ReplayScreenController::updateList() {
    // Each call takes the next number, and an answer counts only while its number is the latest.
    // If calls 1 and 2 are under way and 1 answers last, 1 differs from 2 and the older catalogue
    // is dropped.
    return getService<ReplayServiceApi>().getReplayCatalog(false).then(
        this, [this, number = ++request](const std::shared_ptr<ReplayCatalog>& now) {
            if (number != request) return;
            catalog = now;
            // Has to come before show, which compares the size of the selection with that of the
            // catalogue.
            forgetMissing();
            show();
        });
}

void ReplayScreenController::forgetMissing() {
    const auto isGone = [this](const std::string& id) {
        return std::ranges::none_of(catalog->replaySummaries, [&](auto& shot) { return shot->replayId == id; });
    };
    std::erase_if(selected, isGone);
    const auto settings = settingsOfPlayer();
    // The settings are sent only if an id was in fact removed, so an ordinary visit causes no
    // request here.
    if (std::erase_if(settings->unseenReplays, isGone))
        getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
}

// Names are compared without regard to capitals.
static bool comesBefore(const ReplayShotSummary& a, const ReplayShotSummary& b,
                        ReplayScreenController::SortType order) {
    using enum ReplayScreenController::SortType;
    switch (order) {
        case DATE: return a.createdDate < b.createdDate;
        // Modes are ordered by their text, not by their place in the enumeration.
        case GAMEMODE: return enumText(a.gameModeType) < enumText(b.gameModeType);
        case SHOT_NAME: return inCapitals(a.replayShotName) < inCapitals(b.replayShotName);
        case COURSE_NAME: return inCapitals(a.courseDisplayName) < inCapitals(b.courseDisplayName);
        // False sorts before true, so favourites come last when ascending and first when
        // descending.
        case FAVORITE: return a.isFavorite < b.isFavorite;
    }
    return false;
}

void ReplayScreenController::show() {
    // In the order of SortType, from which the entry is picked; a new kind of sorting needs its
    // text at the same place.
    static constexpr const char* sorts[] = {"sort.date", "sort.game-mode", "sort.shot-name", "sort.course-name",
                                            "sort.favorites"};
    if (!catalog) return;
    const auto unseen = settingsOfPlayer()->unseenReplays;
    std::vector<ReplayItem> items;
    for (auto& shot : catalog->replaySummaries)
        items.push_back({shot, isSelected(shot->replayId), std::ranges::count(unseen, shot->replayId) > 0});
    // For descending order the two shots are swapped instead of the result being negated. Negating
    // would call two equal shots each before the other, which a sort must not be given. Being
    // stable, it leaves equal shots in catalogue order either way.
    std::ranges::stable_sort(items, [this](const ReplayItem& a, const ReplayItem& b) {
        return isAscending ? comesBefore(*a.summary, *b.summary, currentSort)
                           : comesBefore(*b.summary, *a.summary, currentSort);
    });
    replays->showAll(items);
    const std::size_t count = items.size();
    setState(node(), count == 0 ? "empty" : "");
    replayQuantityLabel->setText(std::to_string(count) + "/" + std::to_string(catalog->maxReplays));
    sort->setText(translate("replay", entryFor(currentSort, sorts)));
    setState(*order, isAscending ? "ascending" : "");
    deleteButton->setInteractable(!selected.empty());
    // Comparing sizes is enough, because select keeps an id from being listed twice and
    // forgetMissing removes ids that the catalogue lacks.
    selectAll->setText(translate("replay", selected.size() == count ? "select-none" : "select-all"));
}

void ReplayScreenController::onChangeSortType() {
    // FAVORITE has to stay the last value of SortType, since the step after it goes back to DATE.
    currentSort = currentSort == SortType::FAVORITE ? SortType::DATE : SortType(int(currentSort) + 1);
    show();
}
void ReplayScreenController::onChangeSortOrder() {
    isAscending = !isAscending;
    show();
}
void ReplayScreenController::onMoreInfo() {
    UIManager::instance()->openGenericPopup(translate("replay", "info.title"), translate("replay", "info.body"));
}

// --- one shot

static void tellCorrupt() {
    UIManager::instance()->openGenericPopup(translate("common", "alert"), translate("replay", "error.corrupt"), true,
                                            SoundClipTypes::popupEnterNegative);
}

void ReplayScreenController::play(const ReplayItem& item) {
    // Refused before anything is noted or fetched, so such a shot stays among the unseen.
    if (!item.canBeWatched()) return tellCorrupt();
    // Noted before the record arrives: the shot counts as seen even if fetching it fails. The row
    // keeps its tag until the list is next shown.
    noteSeen(item.id());
    lockedWhile("REPLAY_PLAY_INPUT_LOCK_KEY", getService<ReplayServiceApi>().getReplayShot(item.id()))
        .then(this,
              [this](const std::shared_ptr<ReplayShotData>& shot) {
                  // Throwing inside the continuation leads to the catchError below, so an
                  // incomplete record and a failed fetch give the player the same message.
                  if (!PlayedReplay::canBeShown(*shot)) throw NonFatalException("The record lacks something");
                  watch(shot);
              })
        .catchError([](const Failure&) { tellCorrupt(); });
}

void ReplayScreenController::watch(std::shared_ptr<const ReplayShotData> shot) {
    bool isNeeded = false;
    const ReplayCourseConfig& course = *shot->courseConfig;
    // The continuation holds the shot itself, which keeps the record alive through the download
    // and until it is handed to the game mode.
    downloadBar->downloadCoursesIfNeeded({{course.courseAssetName, course.holeIndex}}, isNeeded)
        .then(detached([shot] { FlowManager::instance()->loadGameMode(replayShotGameMode, PlayedReplay{shot}); }))
        .orTold();
}

void ReplayScreenController::noteSeen(const std::string& replayId) {
    const auto settings = settingsOfPlayer();
    // The number of erased ids decides: watching the same shot a second time erases nothing and
    // sends nothing.
    if (std::erase(settings->unseenReplays, replayId))
        getService<UserServiceApi>().updateClientSettings(settings).ifPossible();
}

void ReplayScreenController::rename(const std::shared_ptr<ReplayShotSummary>& shot) {
    // The answer to a renaming can come after this screen is gone, so the reference is tested
    // before use. Showing the list again also moves the shot to its new place when sorting by
    // name.
    openWindow(replayRenameModal, {shot, [self = Ref<ReplayScreenController>(this)] {
                                       if (self) self->show();
                                   }});
}

void ReplayScreenController::setFavorite(const std::shared_ptr<ReplayShotSummary>& shot, bool isFavorite) {
    lockedWhile("REPLAY_FAVORITE_LOCK_KEY",
                getService<ReplayServiceApi>().setFavoriteShotReplay(shot->replayId, isFavorite))
        .then(this,
              [this, shot, isFavorite] {
                  // Set after the server has agreed; on failure the row keeps its old mark. The
                  // whole list is shown again because the shot may move when sorting by
                  // favourites.
                  shot->isFavorite = isFavorite;
                  show();
              })
        .catchError(tellFailure);
}

// --- several

void ReplayScreenController::select(const std::string& replayId, bool isNowSelected) {
    // Erased first even when selecting, so that an id is never listed twice; an id chosen again
    // moves to the end.
    std::erase(selected, replayId);
    if (isNowSelected) selected.push_back(replayId);
    show();
}

void ReplayScreenController::onSelectAll() {
    // Must be read before the selection is cleared. A partial selection is completed, and only a
    // full one is emptied.
    const bool hadAll = selected.size() == catalog->replaySummaries.size();
    selected.clear();
    if (!hadAll)
        for (auto& shot : catalog->replaySummaries) selected.push_back(shot->replayId);
    show();
}

void ReplayScreenController::onDeleteSelected() {
    if (selected.empty()) return;
    auto question = std::make_shared<GenericModalData>(translate("common", "alert"), translate("replay", "delete.body"),
                                                       true, SoundClipTypes::popupEnterNegative);
    question->addButton("CANCEL", translate("common", "cancel"));
    question->addButton("DELETE", translate("replay", "delete"));
    UIManager::instance()->openGenericPopup(question).then(this, [this](const std::optional<std::string>& answer) {
        // An answer without a value also differs from "DELETE", so closing the question without a
        // choice deletes nothing.
        if (answer != "DELETE") return;
        // Whatever happens on the way, the list then shows what is left.
        lockedWhile("REPLAY_DELETION_INPUT_LOCK_KEY", deleteNext())
            .then(this, [] { UISounds::playSfx("sfx_UI_Replay_confirmDelete"); })
            .catchError(tellFailure)
            .then(this, [this] { return updateList(); })
            .catchError(tellFailure);
    });
}

// Deletes the first selected shot and calls itself for the rest, so one request runs at a time. A
// failure ends the chain and leaves the remaining ids selected: with A, B and C chosen and B
// failing, A is gone while B and C stay marked.
Promise<> ReplayScreenController::deleteNext() {
    if (selected.empty()) return Promise<>::resolved();
    const std::string id = selected.front();
    return getService<ReplayServiceApi>().deleteSavedShotReplay(id).then(this, [this, id] {
        // The catalogue still holds the deleted shot here, as it is fetched anew only after the
        // chain has ended.
        for (auto& shot : catalog->replaySummaries)
            if (shot->replayId == id) tellDeletion(*shot);
        // Without this the next call would find the same id in front again.
        std::erase(selected, id);
        return deleteNext();
    });
}

void ReplayScreenController::tellDeletion(const ReplayShotSummary& shot) const {
    Json::Object told{
        {"CONTEXT", "shot-delete"}, {"COURSE", shot.courseAssetName}, {"HOLE", std::to_string(shot.holeIndex)}};
    // For H2H the event name is reported as the tour level. A mode that is neither this nor a
    // tournament is reported without a game type.
    if (shot.gameModeType == GameModeType::H2H) told["GAME_TYPE"] = "h2h", told["TOUR_LEVEL"] = shot.eventName;
    if (shot.gameModeType == GameModeType::Tournament)
        told["GAME_TYPE"] = "tournament", told["EVENT_NAME"] = shot.eventName;
    AnalyticsUtils::post("replay-flow", told);
}

}
