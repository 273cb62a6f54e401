#include "menu/RateUsModals.h"

#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "models/GameDataServiceApi.h"
#include "net/services/BuildSettings.h"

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
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    const auto page = gameData ? gameData->getSetting("androidRateUsURL") : std::nullopt;
    Device::current().openLink(page.value_or(world().part<BuildSettings>().storePage()));
    answer(ChoiceType::RATE_NOW);
}

}
