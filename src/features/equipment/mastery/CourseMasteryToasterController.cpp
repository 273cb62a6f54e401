#include "features/equipment/mastery/CourseMasteryToasterController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/CourseMasteryLoadData.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/mastery/MasteryNews.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<CourseMasteryToasterController> courseMasteryToasterClass("CourseMasteryToasterController");

void CourseMasteryToasterController::describe(Fields<CourseMasteryToasterController>& f) {
    f.inherit<UIView>();
    f("courseMasteryImage", &CourseMasteryToasterController::courseMasteryImage);
    f("masteryProgressBar", &CourseMasteryToasterController::masteryProgressBar);
    f("growl", &CourseMasteryToasterController::growl);
    f.method("onCourseMasteryBtn", &CourseMasteryToasterController::onCourseMasteryBtn);
}

void CourseMasteryToasterController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                               const ViewData& restoreState) {
    updateMasteryPin();
    updateMasteryPinGrowl();
    hear<CourseMasteryUserDataUpdatedEvent>(this,
                                            [this](const CourseMasteryUserDataUpdatedEvent&) { updateMasteryPin(); });
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateMasteryPinGrowl(); });
    // After a visit nothing is new any more, and things may have been claimed.
    UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide.subscribe(this, [this](UIView* popup) {
        if (popup && popup->path == courseMasteryScreen) updateMasteryPinGrowl();
    });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void CourseMasteryToasterController::updateMasteryPin() {
    const auto& mastery = *player().courseMastery;
    courseMasteryImage
        ->setResourceImageDefaultOnFail(CourseMasteryServiceApi::getMasteryPinPath(mastery.masteryPinTier))
        .ifPossible();
    masteryProgressBar->UpdateProgress(float(mastery.percentageCompleted), 100, false);
}

void CourseMasteryToasterController::updateMasteryPinGrowl() { growl->setActive(hasMasteryNews()); }

void CourseMasteryToasterController::onCourseMasteryBtn() { openCourseMastery(); }

}
