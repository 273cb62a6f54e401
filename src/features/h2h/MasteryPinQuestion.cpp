#include "features/h2h/MasteryPinQuestion.h"

#include "assets/BlueprintPaths.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/files/Preferences.h"
#include "features/equipment/CourseMasteryEntryLoadData.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/h2h/search/ClubPointsOfTour.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

// The preference for the day on which the player was last asked. Only players who have had pins have it: when they have
// none left, they are offered more once a day.
static constexpr const char* askedOn = "MASTERY_PINS_ASKED_ON";

static int today() { return int(std::chrono::floor<std::chrono::days>(TimeUtil::now()).time_since_epoch().count()); }

// The window shows a player who has too few pins how to get more.
Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour) {
    const auto& mastery = getService<CourseMasteryServiceApi>();
    const bool hasPins = MasteryPinEntryController::canSpend(mastery.getH2HPinCost());
    const bool isOpen = mastery.getMasteryPinVCBoost() != 0 && isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
    auto& preferences = World::current().part<Preferences>();
    const bool isOfferDue = preferences.has(askedOn) && preferences.number(askedOn) != today();
    if (!isOpen || (!hasPins && !isOfferDue)) return Promise<bool>::resolved(false);
    preferences.set(askedOn, today());
    preferences.save();
    CourseMasteryEntryLoadData question{
        .masteryPinLoadData = {.masteryPinCost = mastery.getH2HPinCost(), .showClubPoints = false},
        .title = title,
        .onEnterPromise = Promise<bool>("whether mastery pins are used")};
    const Promise<bool> answer = question.onEnterPromise;
    auto* interface = UIManager::instance();
    (tour ? clubPointsOfTour(*tour) : Promise<ClubPointsOfTour>::resolved(std::nullopt))
        .then(interface,
              [interface, question](const ClubPointsOfTour& points) {
                  CourseMasteryEntryLoadData window = question;
                  window.masteryPinLoadData.showClubPoints = points && points->win > 0;
                  return interface->loadViewIntoLayer(BlueprintPaths::CourseMasteryEnterModal, LayerType::Popups,
                                                      window);
              })
        .catchError(interface, [answer](const Failure&) { answer.resolveIfPending(false); });
    return answer;
}

}
