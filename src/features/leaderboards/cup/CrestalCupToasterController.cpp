#include "features/leaderboards/cup/CrestalCupToasterController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/cup/CrestalCupScreenLoadData.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/GameColors.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

const ComponentClass<CrestalCupToasterController> toasterClass("CrestalCupToasterController");
constexpr float lockedAlpha = 0.7f;

const char* themeOf(int placement) {
    if (placement < 1) return "caution";
    if (placement <= 10) return "gold";
    return placement <= 50 ? "silver" : "bronze";
}

// The cup opens with the second division.
bool isCupOpenToPlayer() {
    const auto& divisions = getService<LeagueServiceApi>().getLeagueDivisions();
    const auto reached =
        std::ranges::find(divisions, player().leagueUserData->maxDivisionIdReached, &LeagueDivisionDefn::id);
    return reached != divisions.end() && reached != divisions.begin();
}

}

void CrestalCupToasterController::describe(Fields<CrestalCupToasterController>& f) {
    using T = CrestalCupToasterController;
    f("timer", &T::timer), f("placementLabel", &T::placementLabel), f("placementSceneNode", &T::placementSceneNode);
    f("cautionSceneNode", &T::cautionSceneNode), f("lockIcon", &T::lockIcon), f("lockCanvasGrp", &T::lockCanvasGrp);
    f("placementColor", &T::placementColor), f("backgroundImage", &T::backgroundImage);
    f.method("goToCrestalCup", &T::goToCrestalCup);
}

void CrestalCupToasterController::created() {
    hear<UserCrestalCupUpdatedEvent>(this, [this](const UserCrestalCupUpdatedEvent& event) {
        const auto& cups = event.crestalCupUserData;
        activeCupEntry = cups ? cups->activeEntry : std::nullopt;
        loadToasterImages();
        updateUI();
    });
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

void CrestalCupToasterController::loadToasterImages() {
    const std::string picture = activeCupEntry ? activeCupEntry->toasterImageUrl : "";
    if (std::exchange(shownPicture, picture) == picture) return;
    if (picture.empty()) return backgroundImage->setToDefaultImage();
    backgroundImage->setImageUrl(picture).ifPossible();  // when it fails, the default picture stays
}

void CrestalCupToasterController::updateUI() {
    isAccessible = isCupOpenToPlayer();
    lockIcon->setActive(!isAccessible);
    lockCanvasGrp->setAlpha(isAccessible ? 1 : lockedAlpha);
    if (activeCupEntry) activeCupExpireTime = activeCupEntry->endTime;
    const bool isNew = !player().clientSettings->hasViewedCrestalCup;
    if (activeCupEntry)
        setupPlacementLabel(activeCupEntry->crestalCupRank);
    else
        setupPlacementLabel(isNew ? std::optional(0) : std::nullopt);
    updateTimer();
}

void CrestalCupToasterController::updateTimer() {
    const auto text = [](const char* key) { return translate("crestalCup", key); };
    if (!isAccessible) return timer->setText(text("toaster-locked"));
    if (!activeCupExpireTime) return timer->setText(text("toaster-start-soon"));
    const Duration left = *activeCupExpireTime - TimeUtil::now();
    timer->setText(left <= Duration() ? text("toaster-complete")
                                      : text("toaster-end-noRep") + " " + TimeUtilFormatter::timeRemainingFormat(left));
}

void CrestalCupToasterController::setupPlacementLabel(std::optional<int> placement) {
    placementSceneNode->setActive(isAccessible && placement.has_value());
    if (!placementSceneNode->isActive()) return;
    const bool hasPlace = *placement >= 1;
    placementLabel->node().setActive(hasPlace);
    cautionSceneNode->setActive(!hasPlace);
    if (hasPlace) placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(placement), Marks::Read);
    placementColor->setColor(GameColors::getThemeByName(themeOf(*placement)).backgroundColor);
}

void CrestalCupToasterController::goToCrestalCup() {
    if (!isCupOpenToPlayer()) {
        UIManager::instance()->openGenericPopup(translate("crestalCup", "alert-locked-title"),
                                                translate("crestalCup", "alert-locked-body"));
        return;
    }
    FlowManager::instance()
        ->loadFrontEndScreen(crestalCupTrophyScreen, CrestalCupScreenLoadData{player().id})
        .catchError(tellFailure);
    AnalyticsUtils::post("enter-menu", {{"MENU", "CRESTAL_CUP"}, {"LOCATION_OPENED", "toaster"}});
}

}
