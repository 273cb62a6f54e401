#include "features/equipment/mastery/CourseMasteryToasterController.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/CourseMasteryEvents.h"
#include "features/equipment/CourseMasteryLoadData.h"
#include "features/equipment/MasteryRing.h"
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
    showMastery();
    hear<CourseMasteryUserDataUpdatedEvent>(this, [this](const CourseMasteryUserDataUpdatedEvent&) { showMastery(); });
    hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { showMastery(); });
    // After a visit nothing is new any more.
    UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide.subscribe(this, [this](UIView* popup) {
        if (popup && popup->path == courseMasteryScreen) showMastery();
    });
    UIView::beginLoad(loadPromise, data, restoreState);
}

void CourseMasteryToasterController::showMastery() {
    const auto& mastery = *player().courseMastery;
    showMasteryRing(*courseMasteryImage, *masteryProgressBar, mastery.masteryPinTier, mastery.percentageCompleted);
    growl->setActive(hasMasteryNews());
}

void CourseMasteryToasterController::onCourseMasteryBtn() { openCourseMastery(); }

}
