/*
 * Makes the two rating windows known by name, with the methods that can be called on them, and
 * carries out the choice to rate now.
 */
#include "menu/RateUsModals.h"

#include "features/news/WebPages.h"

namespace Game {

static const ComponentClass<PreRateUsModalController> preRateUsModalClass("PreRateUsModalController");
static const ComponentClass<RateUsModalController> rateUsModalClass("RateUsModalController");

void PreRateUsModalController::describe(Fields<PreRateUsModalController>& f) {
    f.inherit<UIScreen>();
    f.method("OnYes", &PreRateUsModalController::OnYes);
    f.method("OnNo", &PreRateUsModalController::OnNo);
}

void RateUsModalController::describe(Fields<RateUsModalController>& f) {
    f.inherit<UIScreen>();
    f.method("rateNow", &RateUsModalController::rateNow);
    f.method("maybeLater", &RateUsModalController::maybeLater);
    f.method("noThanks", &RateUsModalController::noThanks);
}

void RateUsModalController::rateNow() {
    // The only answer that does more than report itself: it first opens the page that the setting
    // names.
    openPageOfSetting("androidRateUsURL");
    answer(ChoiceType::RATE_NOW);
}

}
