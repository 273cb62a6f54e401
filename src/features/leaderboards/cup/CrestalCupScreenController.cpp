/*
 * Shows one player's cups under a header with the player's name, trophies and cup statistics.
 * Loading settles first whose cups they are: the local player's come from the user document at
 * once, another player's from the loaded summary. Only then is the first list view loaded, and
 * after it the base screen. The entries are the state that the header and the list views share;
 * for the local player, cup updates replace them and are passed to both. Back leads from a part to
 * the lobby, and from the lobby on to the base's handling.
 */
#include "features/leaderboards/cup/CrestalCupScreenController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/cup/CrestalCupExample.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "features/social/UserInfoManager.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupScreenController> cupScreenClass("CrestalCupScreenController");
const ViewExample cupScreenExample(crestalCupTrophyScreen, [] {
    takeExampleCups();
    return ViewData(CrestalCupScreenLoadData{player().id});
});

constexpr float headerComesFrom = 100;  // units above its place

CrestalCupScreenController::ViewIndex viewOf(CrestalCupType part) {
    if (part == CrestalCupType::BATTLE) return CrestalCupScreenController::Royale;
    if (part == CrestalCupType::TOURNAMENT) return CrestalCupScreenController::Tournaments;
    return CrestalCupScreenController::Lobby;
}

// Shows a value, and below it what it means.
void showFigure(const Ref<Label>& label, const std::string& value, const char* key) {
    // Marks::Read makes the label act on the size tag, so the value above it is escaped to keep
    // any marks in it as plain text. The translation gets the value too, so its wording can follow
    // the number.
    label->setText(escapeMarks(value) + "\n<size=34>" + translate("crestalCup", key, {{"value", value}}) + "</size>",
                   Marks::Read);
}

}

void CrestalCupScreenController::describe(Fields<CrestalCupScreenController>& f) {
    using S = CrestalCupScreenController;
    f.inherit<MenuScreen>();
    f("noCupHistory", &S::noCupHistory), f("noCupHistoryBodyLabel", &S::noCupHistoryBodyLabel);
    f("toTournaments", &S::toTournaments), f("headerCanvas", &S::headerCanvas);
    f("userProfilePic", &S::userProfilePic), f("userNameLabel", &S::userNameLabel);
    f("trophyCountLabel", &S::trophyCountLabel), f("divisionLabel", &S::divisionLabel);
    f("cupLevelLabel", &S::cupLevelLabel), f("dateStartedLabel", &S::dateStartedLabel);
    f("totalCupsLabel", &S::totalCupsLabel), f("bestFinishLabel", &S::bestFinishLabel);
    f("averageFinishLabel", &S::averageFinishLabel), f("divisionIcon", &S::divisionIcon);
    f("subViewsLayer", &S::subViewsLayer), f("crestalCupLobbyView", &S::crestalCupLobbyView);
    f("royaleStatsView", &S::royaleStatsView), f("tournamentStatsView", &S::tournamentStatsView);
    f.method("openRulesAndRewards", &S::openRulesAndRewards), f.method("goToTournaments", &S::goToTournaments);
    f.method("back", &S::back);
}

// --- loading

void CrestalCupScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    if (const auto* given = data.as<CrestalCupScreenLoadData>()) loadData = *given;
    auto& users = getService<UserServiceApi>();
    const User& user = player();
    isLocalUser = loadData.userId == user.id;
    headerCanvas->setAlpha(0);

    addLoadDependency(UserInfoManager::instance()
                          ->getSocialUserInfoData(loadData.userId)
                          .then(this, [this](const SocialUserInfo& info) { socialUserInfo = info; }));
    // The summary serves the header for everyone, but supplies the cups only for another player.
    // Empty entries are dropped before the filter.
    const auto summary = users.getUserSummary(loadData.userId).then(this, [this](const UserSummary& loaded) {
        userSummary = loaded;
        if (isLocalUser) return;  // the player's document is quicker, and follows the cup
        std::vector<CrestalCupEntry> entries;
        for (auto& entry : loaded.crestalCupEntries)
            if (entry) entries.push_back(*entry);
        crestalCupEntries = CrestalCupUtils::filterCrestalCupEntries(entries);
    });
    addLoadDependency(summary);
    // The local player's cups are at hand, so the list view needn't wait for the summary, which
    // remains a load dependency.
    if (isLocalUser) {
        crestalCupEntries = CrestalCupUtils::allEntriesOf(user.crestalCupUserData);
        return begin(loadPromise, data, restoreState);
    }
    // Another player's entries exist only once the summary is in, and begin() needs them to choose
    // between a list and the empty panel. If the summary fails, begin() never runs, so the load is
    // rejected here.
    summary.then(this, [this, loadPromise, data, restoreState] { begin(loadPromise, data, restoreState); })
        .catchError(this, [loadPromise](const Failure& failure) { loadPromise.reject(failure); });
}

void CrestalCupScreenController::begin(const ViewPromise& loadPromise, const ViewData& data,
                                       const ViewData& restoreState) {
    // The base load starts only after the list view has been dealt with. The promise may already
    // be settled when something fails, hence rejectIfPending.
    loadCrestalCupUIView(viewOf(loadData.startOnView), {})
        .then(this, [this, loadPromise, data, restoreState] { MenuScreen::beginLoad(loadPromise, data, restoreState); })
        .catchError(this, [loadPromise](const Failure& failure) { loadPromise.rejectIfPending(failure); });
}

void CrestalCupScreenController::afterLoad() {
    if (noteVisit(&GlobalSettings::hasViewedCrestalCup)) openWindow(crestalCupRulesRewardsModal);
    // Only the local player's cups are followed; another player's stay as they were loaded.
    if (isLocalUser)
        hear<UserCrestalCupUpdatedEvent>(
            this, [this](const UserCrestalCupUpdatedEvent& event) { follow(event.crestalCupUserData); });
    updateHeader();
    MenuScreen::afterLoad();
}

void CrestalCupScreenController::follow(const std::shared_ptr<const CrestalCupUserData>& cups) {
    // Read before the entries are replaced, to notice the step from no cups to the first one. The
    // empty panel must then give way to the lobby.
    const bool hadNone = crestalCupEntries.empty();
    crestalCupEntries = CrestalCupUtils::allEntriesOf(cups);
    if (hadNone && !crestalCupEntries.empty()) loadCrestalCupUIView(Lobby, {}).ifPossible();
    // Views that aren't loaded are passed over: they get the current entries when
    // loadCrestalCupUIView opens them.
    for (int index : {Lobby, Royale, Tournaments})
        if (auto* view = viewAt(index); view && view->loadState == LoadState::DONE_LOADING)
            view->updateLoadData({loadData.userId, crestalCupEntries, {}});
    updateHeader();
}

// The fade takes 0.2 s and the slide from 100 to 0 takes 0.3 s, both from the start, so the
// promise resolves after 0.3 s. The header has an alpha of its own, set to 0 in beginLoad, and so
// must be faded in along with the screen.
void CrestalCupScreenController::show(const ViewPromise& showPromise, bool) {
    beginShow();
    Element& header = *Element::of(headerCanvas->node());
    header.setNudge({0, headerComesFrom});
    setAlpha(0);
    Sequence()
        .at(0s, tween(this, 0.0f, 1.0f, 0.2s, [this](float alpha) { setAlpha(alpha), headerCanvas->setAlpha(alpha); }))
        .at(0s, tween(this, headerComesFrom, 0.0f, 0.3s,
                      [&header](float y) {
                          header.setNudge({0, y});
                      })
                    .ease(Ease::outCubic))
        .onRealTime()
        .onComplete(this, [this, showPromise] { showPromise.resolveIfPending(this); });
}

// --- what is below the head

CrestalCupListView* CrestalCupScreenController::viewAt(int index) const {
    // Index 1 has no view, nor has the initial -1, so callers must check for null.
    switch (index) {
        case Lobby: return crestalCupLobbyView.get();
        case Royale: return royaleStatsView.get();
        case Tournaments: return tournamentStatsView.get();
        default: return nullptr;
    }
}

Promise<> CrestalCupScreenController::loadCrestalCupUIView(int viewIndex, const std::string& idToStartOn) {
    noCupHistory->setActive(crestalCupEntries.empty());
    // Having no cups counts as success, so begin() can go on to finish the load.
    // currentUIViewIndex stays as it is, at first -1, which onBackButton leaves to the base.
    if (crestalCupEntries.empty()) {
        toTournaments->setActive(isLocalUser);
        noCupHistoryBodyLabel->setText(isLocalUser ? translate("crestalCup", "none.body.local-user")
                                                   : translate("crestalCup", "none.body.non-local-user",
                                                               {{"user", socialUserInfo ? socialUserInfo->name : ""}}));
        return Promise<>::resolved();
    }
    currentUIViewIndex = viewIndex;
    UIView* view = viewAt(viewIndex);
    if (!view) return Promise<>::rejected(std::invalid_argument("uiView doesn't exist."));
    // The empty then() drops the view that loadView yields, as callers need only a Promise<>.
    return subViewsLayer->loadView(view, CrestalCupListLoadData{loadData.userId, crestalCupEntries, idToStartOn})
        .then(this, [](const Ref<UIView>&) {})
        .ifPossible();
}

Promise<> CrestalCupScreenController::onBackButton() {
    // -1 and Lobby (0) go to the base; from Royale (2) or Tournaments (3), back means the lobby.
    if (currentUIViewIndex < 1) return MenuScreen::onBackButton();
    return loadCrestalCupUIView(Lobby, {});
}

void CrestalCupScreenController::back() { onBackButton().catchError(tellFailure); }

void CrestalCupScreenController::openRulesAndRewards() {
    lockedWhile("CRESTAL_CUP_LOBBY_BUTTON_LOCK", loadWindow(crestalCupRulesRewardsModal)).catchError(tellFailure);
}

void CrestalCupScreenController::goToTournaments() {
    if (passesSchool(QSchoolUnlock::Tournaments))
        FlowManager::instance()->loadFrontEndScreen(tournamentHubScreen).catchError(tellFailure);
}

// --- the head

void CrestalCupScreenController::updateHeader() {
    // Runs in afterLoad and again on each cup update. The user's part needs both the summary and
    // the social info; if either is missing, placeholders stand in for all of it.
    const CrestalCupPlayerStats stats = CrestalCupUtils::getPlayerStats(crestalCupEntries);
    const bool isKnown = userSummary && socialUserInfo;
    if (isKnown) userProfilePic->setUserAndImage(*socialUserInfo).ifPossible();
    userNameLabel->setText(isKnown ? socialUserInfo->name : "--");
    trophyCountLabel->setText(toText(isKnown ? userSummary->totalTrophies() : 0, NumberFormat::Thousands));
    const int division = isKnown ? userSummary->division : 0;
    const std::string divisionName = divisionNameOf(division);
    divisionLabel->setText(divisionName.empty() ? "????" : divisionName);
    showDivision(*divisionIcon, division);

    // The newest entry gives the level. front() needs a non-empty list, so the bracket check
    // stands before it.
    const std::string level = stats.bracket ? crestalCupEntries.front().localizedBracketName() : "--";
    cupLevelLabel->setText(translate("crestalCup", "cup-level", {{"level", level}}));
    // Entries run from newest to oldest, so back() gives the start of the oldest cup in the list.
    showFigure(dateStartedLabel,
               crestalCupEntries.empty() ? "--" : CrestalCupUtils::calendarDate(crestalCupEntries.back().startDate),
               "header-stats-date-started");
    showFigure(totalCupsLabel, toText(stats.totalCups.value_or(0), NumberFormat::Thousands), "header-stats-total-cups");
    showFigure(bestFinishLabel, toText(stats.bestFinish.value_or(0), NumberFormat::Thousands),
               "header-stats-best-finish");
    showFigure(averageFinishLabel, CrestalCupUtils::twoDecimals(double(stats.avgFinish.value_or(0))),
               "header-stats-average-finish");
}

}
