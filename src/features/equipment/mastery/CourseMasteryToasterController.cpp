/*
 * Draws the player's mastery pin, its progress ring and a badge on a button that opens course
 * mastery. All drawing goes through showMastery, which reads the player's current data and keeps
 * nothing, so it can be called at any time after the fields are bound. beginLoad calls it once and
 * then ties it to everything that can change the picture.
 */
#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryWindows.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIView.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

namespace {

// The button that leads from the home screen to course mastery: the player's mastery pin, with a badge while something
// there is new or can be claimed.
class CourseMasteryToasterController : public UIView {
public:
    void onCourseMasteryBtn() { openCourseMastery(); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        showMastery();
        hear<CourseMasteryUserDataUpdatedEvent>(this,
                                                [this](const CourseMasteryUserDataUpdatedEvent&) { showMastery(); });
        // The badge depends on whether the school has unlocked course mastery, so it can change
        // without any change in the mastery data.
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { showMastery(); });
        // After a visit nothing is new any more.
        UIManager::instance()->getUILayer(LayerType::Popups)->onViewDidHide.subscribe(this, [this](UIView* popup) {
            // Closing any other popup leaves the picture alone, as only the mastery screen records
            // the visit.
            if (popup && popup->path == courseMasteryScreen) showMastery();
        });
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<CourseMasteryToasterController>& f) {
        f.inherit<UIView>();
        f("courseMasteryImage", &CourseMasteryToasterController::courseMasteryImage);
        f("masteryProgressBar", &CourseMasteryToasterController::masteryProgressBar);
        f("growl", &CourseMasteryToasterController::growl);
        f.method("onCourseMasteryBtn", &CourseMasteryToasterController::onCourseMasteryBtn);
    }

private:
    // Needs player().courseMastery to be set. The badge stays off while course mastery is locked,
    // even with items to claim.
    void showMastery() {
        const auto& mastery = *player().courseMastery;
        showMasteryRing(*courseMasteryImage, *masteryProgressBar, mastery.masteryPinTier, mastery.percentageCompleted);
        growl->setActive(hasMasteryNews());
    }

    Ref<WebImage> courseMasteryImage;
    Ref<RadialProgressBar> masteryProgressBar;
    Ref<Node> growl;
};
const ComponentClass<CourseMasteryToasterController> courseMasteryToasterClass("CourseMasteryToasterController");

}

}
