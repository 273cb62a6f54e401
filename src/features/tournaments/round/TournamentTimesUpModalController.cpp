/*
 * Fills the window that tells of a tournament's or a stage's end, and lets its opener go on once
 * it has closed. beginLoad takes over the data, asks for the picture and writes the texts before
 * the base class loads the screen. The texts depend on whether a stage or the whole tournament
 * ended, and on the player's entry as the tournament service knows it. closed then resolves the
 * opener's promise.
 */
#include "features/tournaments/round/TournamentTimesUpModalController.h"

#include "core/services/ServiceLocator.h"
#include "core/tasks/InTime.h"
#include "core/text/Translation.h"
#include "features/tournaments/TournamentServiceApi.h"

namespace Game {

static const ComponentClass<TournamentTimesUpModalController> timesUpModalClass("TournamentTimesUpModalController");

void TournamentTimesUpModalController::describe(Fields<TournamentTimesUpModalController>& f) {
    using Window = TournamentTimesUpModalController;
    f.inherit<UIScreen>();
    f("tournamentLogo", &Window::tournamentLogo), f("title", &Window::title), f("body", &Window::body);
    f("footer", &Window::footer);
}

// The window opens even when its picture cannot be had, because the round waits for the window.
void TournamentTimesUpModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                 const ViewData& restoreState) {
    // Data of another type leave loadData as it was, and the texts are then written from that.
    if (const auto* given = data.as<TournamentTimesUpLoadData>()) loadData = *given;
    if (!loadData.imageUrl.empty()) addLoadDependency(inTime(tournamentLogo->setImageUrl(loadData.imageUrl)));
    showTexts();
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// There are three bodies: one for the whole tournament, one for a stage whose number is not known,
// and one that names the stage and says whether the cut was made. The stage index counts from 0,
// so index 1 is shown as round 2.
void TournamentTimesUpModalController::showTexts() {
    const bool isStage = loadData.isTournamentStage;
    const auto& stage = loadData.tournamentStageIndex;
    const bool isSettled =
        bool(getService<TournamentServiceApi>().getCompletedUserTournamentEntry(loadData.tournamentId));
    title->setText(translate("tournaments", isStage ? "ended-round" : "ended"));
    // A stage and a tournament whose entry is already completed share one footer; only a
    // tournament still without a completed entry gets the other.
    footer->setText(translate("tournaments", isStage || isSettled ? "times-up-subtext-round" : "times-up-subtext"));
    if (!isStage) return body->setText(translate("tournaments", "times-up-body"));
    if (!stage) return body->setText(translate("tournaments", "times-up-body-round"));
    body->setText(translate("tournaments", "times-up-body-round-specific-v2",
                            {{"number", std::to_string(*stage + 1)},
                             {"info", translate("common", hasMissedCut(*stage) ? "missed" : "made")}}));
}

bool TournamentTimesUpModalController::hasMissedCut(int stageIndex) const {
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(loadData.tournamentId);
    // Without an entry the answer is no, and the text then says that the cut was made.
    return entry && entry->hasMissedCut(stageIndex);
}

void TournamentTimesUpModalController::closed() {
    // An opener that does not wait gives no promise. One that has been settled already is left
    // alone.
    if (loadData.hidePromise) loadData.hidePromise->resolveIfPending();
}

}
