/*
 * Takes the player from a button of the challenge screen into a round. Each button picks a way in,
 * and all of them pass through one guarded entry that fetches the course first. A try under way is
 * then resumed directly, while a restart or a new entry first has to accept the time left. New
 * entries are confirmed if they cost something, then paid, then started. The flag enteringEvent is
 * held throughout, and each branch has to clear it when it ends.
 */
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/challenge/TournamentInfoVipScreenController.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/entry/TournamentEnterModalController.h"
#include "ui/modals/AskInWindow.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

// The way from a press on a challenge's button to the first tee. If it is broken off, the buttons work again.
namespace Game {

void TournamentInfoVipScreenController::onContinueButton() {
    // The offer is read at the moment of the press, and a closed one does nothing.
    switch (offer().kind) {
        case ChallengeOffer::Kind::Continue: return enterChallenge(Way::Continue);
        case ChallengeOffer::Kind::Again: return enterChallenge(Way::Restart);
        case ChallengeOffer::Kind::Enter: return enterChallenge(Way::New);
        case ChallengeOffer::Kind::Closed: return;
    }
}
void TournamentInfoVipScreenController::onRestartButton() { enterChallenge(Way::Restart); }
void TournamentInfoVipScreenController::onSponsorshipButton() { enterChallenge(Way::WithTicket); }

void TournamentInfoVipScreenController::enterChallenge(Way way) {
    // exchange returns the old value: the first press gets false and goes on, a second one finds
    // true and leaves.
    if (std::exchange(enteringEvent, true)) return;
    drawer->close();
    downloadCourseIfNeeded().then(this, [this, way] { enterEvent(way); }).catchError(this, [this](const Failure&) {
        enteringEvent = false;
    });
}

void TournamentInfoVipScreenController::enterEvent(Way way) {
    if (way == Way::Continue) return resume();
    // Without a close time the longest duration stands for no limit.
    const Duration left = challenge->closeTime ? *challenge->closeTime - TimeUtil::gameTimeNow() : Duration::max();
    acceptsTimeLeft(left).then(this, [this, way](bool goesOn) {
        if (!goesOn)
            enteringEvent = false;
        else if (way == Way::Restart)
            restart();
        else
            confirm(way);
    });
}

void TournamentInfoVipScreenController::resume() {
    const auto attempt = entry();
    // This runs inside the then of enterChallenge, so the catchError there has to free the buttons
    // after the throw.
    if (!attempt) throw NonFatalException("The try is over");
    lockedWhile("CHALLENGE_RESUME_LOCK",
                getService<TournamentServiceApi>().resumeChallenge(*attempt, getSelectedDivision()))
        .then(this, [this] { FlowManager::instance()->loadGameMode(tournamentGameMode, *tournamentInfo); })
        .catchError(tellFailure)
        .finally(this, [this] { enteringEvent = false; });
}

void TournamentInfoVipScreenController::restart() {
    FlowManager::instance()
        ->restartChallenge(tournamentInfo, "Menus")
        .catchError([](const Failure&) { return false; })
        .finally(this, [this] { enteringEvent = false; });
}

// Says what an entry gives before it is paid. There is nothing to ask about a free one.
void TournamentInfoVipScreenController::confirm(Way way) {
    // Read once, so the fee shown in the window is the same one that start() pays.
    const ChallengeOffer now = offer();
    const auto fee = way == Way::WithTicket ? now.tickets : now.price;
    // Free applies to the normal price only; an entry with a ticket is still confirmed.
    if (now.isFree && way != Way::WithTicket) return start(fee, true);
    TournamentEnterModalController::LoadData window;
    window.division = getSelectedDivision();
    window.fee = fee;
    window.customTitle = translate("tournaments", "vip.enter-title");
    window.customBody = translate("tournaments", "vip.enter-body", {{"tries", std::to_string(now.attempts)}});
    askInWindow(tournamentEnterModal, window, &TournamentEnterModalController::LoadData::onEnterPromise)
        .then(this, [this, fee](const TournamentEnterModalController::ModalResult&) { start(fee, false); })
        .catchError(this, [this](const Failure&) { enteringEvent = false; });
}

void TournamentInfoVipScreenController::start(const std::optional<CurrencyPrice>& fee, bool isFree) {
    // The round starts only after the purchase succeeds. The lambda copies the fee, because the
    // reference may be gone by the time the purchase answers.
    FlowManager::instance()
        ->purchaseChallengeEntry(fee, isFree)
        .then(this, [this, fee] { FlowManager::instance()->startChallenge(tournamentInfo, fee); })
        .orTold()  // the player was told
        .finally(this, [this] { enteringEvent = false; });
}

}
