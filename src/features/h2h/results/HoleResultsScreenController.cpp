#include "features/h2h/results/HoleResultsScreenController.h"

#include "engine/tween/MotionSetting.h"
#include "features/h2h/TourPictures.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<HoleResultsScreenController> holeResultsScreenClass("HoleResultsScreenController");

void HoleResultsScreenController::describe(Fields<HoleResultsScreenController>& f) {
    f.inherit<UIScreen>();
    f("players", &HoleResultsScreenController::players), f("tourLogo", &HoleResultsScreenController::tourLogo);
    f("holeLabel", &HoleResultsScreenController::holeLabel);
    f("chatButton", &HoleResultsScreenController::chatButton);
    f.method("onChat", &HoleResultsScreenController::onChat);
}

void HoleResultsScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                            const ViewData& restoreState) {
    if (const auto* given = data.as<HoleResultsData>(); given && given->state) {
        const H2HMatchSession& match = given->state->getMatchSession();
        addLoadDependency(players->show(match));
        holeLabel->setText(MatchupRows::holeOf(match));
        tourLogo->node().setActive(match.h2hConfig != nullptr);
        if (match.h2hConfig) (void)tourLogo->setResourceImageDefaultOnFail(tourLogoOf(*match.h2hConfig));
        chatButton->node().setActive(!match.isInTutorial && !match.matchInfo->chatChannelId.empty());
    }
    GameSoundManager::play(SoundClipTypes::PG_Tie);
    GameSoundManager::play(SoundClipTypes::GP_CrowdPositiveLow);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// The tour's sign breathes while the next hole comes.
void HoleResultsScreenController::afterLoad() {
    UIScreen::afterLoad();
    if (breath.isActive() || world().part<MotionSetting>().isReduced()) return;
    breath = tween(this, Vec3(1), Vec3(0.9f), 1s, [this](const Vec3& scale) {
                 tourLogo->node().setLocalScale(scale);
             }).loops(-1, LoopType::yoyo);
}

}
