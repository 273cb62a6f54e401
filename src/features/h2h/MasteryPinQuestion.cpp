/*
 * Decides whether to ask about mastery pins, opens the window and hands back a promise of the
 * answer. Players who aren't asked get false at once. Otherwise the club points are looked up
 * first, as the window's data depends on them.
 */
#include "features/h2h/MasteryPinQuestion.h"

#include "core/services/ServiceLocator.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/h2h/search/ClubPointsOfTour.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

// The window shows a player who has too few pins how to get more.
Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour) {
    const auto& mastery = getService<CourseMasteryServiceApi>();
    const bool isOpen = mastery.getMasteryPinVCBoost() != 0 && isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
    // When pins aren't open to the player, the second test isn't run.
    if (!isOpen || !MasteryPinEntryController::isWorthAsking(mastery.getH2HPinCost()))
        return Promise<bool>::resolved(false);
    CourseMasteryEntryLoadData question{
        .masteryPinLoadData = {.masteryPinCost = mastery.getH2HPinCost(), .showClubPoints = false},
        .title = title,
        .onEnterPromise = Promise<bool>("whether mastery pins are used")};
    // The window's data and the caller hold the same promise, so what the window settles reaches
    // the caller.
    const Promise<bool> answer = question.onEnterPromise;
    auto* interface = UIManager::instance();
    // Without a tour the points resolve to none, so the window opens without club points.
    const auto worth = tour ? clubPointsOfTour(*tour) : Promise<ClubPointsOfTour>::resolved(std::nullopt);
    worth
        .then(interface,
              [interface, question](const ClubPointsOfTour& points) {
                  // The captured question is const inside the lambda, so the points go into a
                  // copy.
                  CourseMasteryEntryLoadData window = question;
                  window.masteryPinLoadData.showClubPoints = points && points->win > 0;
                  return loadWindow(courseMasteryEnterModal, window);
              })
        .catchError(interface, [answer](const Failure&) { answer.resolveIfPending(false); });
    return answer;
}

}
