/*
 * Fills the header of a tournament and renews its remaining time at each periodic ping.
 * showTournament has to come first, since the timer does nothing without a config. After it,
 * countDown lets the pings change the text, and showStatus fixes it.
 */
#include "features/tournaments/standings/TournamentHeaderController.h"

#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "net/PeriodicPing.h"

namespace Game {

static const ComponentClass<TournamentHeaderController> tournamentHeaderClass("TournamentHeaderController");

void TournamentHeaderController::created() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

Promise<> TournamentHeaderController::showTournament(std::shared_ptr<const TournamentConfigItem> tournament,
                                                     const std::string& imageUrl) {
    config = std::move(tournament);
    title->setText(localizedText(config->displayName));
    return tournamentImage->setImageUrl(imageUrl.empty() ? config->imageUrl : imageUrl).ifPossible();
}

void TournamentHeaderController::countDown() {
    isCounting = true;
    updateTimer();
}

// Counting stops first, or the next ping would write over this text. An empty text hides the
// status node.
void TournamentHeaderController::showStatus(const std::string& text) {
    isCounting = false;
    subField->setText(text);
    status->setActive(!text.empty());
}

// Between two stages the last text stays.
void TournamentHeaderController::updateTimer() {
    if (!isCounting || !config) return;
    // showStatus also ends the counting, so later pings return at the first check.
    if (config->hasEnded()) return showStatus(translate("tournaments", "complete"));
    if (!config->isPlayable()) return;
    const Duration left = config->getStageEndTime() - TimeUtil::gameTimeNow();
    subField->setText(translate("tournaments", "ends-time", {{"time", TimeUtilFormatter::timeRemainingFormat(left)}}));
}

}
