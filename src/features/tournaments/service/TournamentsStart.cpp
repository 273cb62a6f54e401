/*
 * Brings tournaments into the game by registering their service, their link handler and their part
 * of the menu. A link is checked against the school unlock first, and then leads to the hub or to
 * a single challenge.
 */
#include "app/FeatureStart.h"
#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/hub/TournamentHubScreenController.h"
#include "features/tournaments/hub/TournamentMenu.h"
#include "features/tournaments/info/TournamentWays.h"
#include "features/tournaments/service/TournamentService.h"
#include "models/GlobalGameData.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static Promise<> openHubAt(const TournamentHubLoadData& place) {
    UIView* screen = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
    // A hub that is already on screen is moved to the place instead of being loaded again. With
    // another view, or none, the cast gives null and the screen is loaded.
    if (auto* hub = dynamic_cast<TournamentHubScreenController*>(screen))
        return hub->open(place), Promise<>::resolved();
    return FlowManager::instance()->loadFrontEndScreen(tournamentHubScreen, place);
}

static Promise<> openChallengeOf(const std::string& linkedId) {
    if (const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData())
        for (auto& [id, challenge] : gameData->challenges)
            if (isSameWord(id, linkedId)) return openChallenge(challenge);
    // Reached when no game data is cached or no challenge has the id. The empty callback drops the
    // popup's answer, as callers expect a promise without a value.
    return UIManager::instance()
        ->openGenericPopup(translate("tournaments", "vip.failedLoad.title"),
                           translate("tournaments", "vip.failedLoad.body"))
        .then([](const std::optional<std::string>&) {});
}

//     tournaments
//     tournaments/vip_categories, or tournaments/vip_categories/grid/long walks
//     tournaments/challenge/whisper_sprint
// Players who have not unlocked tournaments yet are told how to.
static Promise<> openTournamentLink(const InAppLinks::Parts& link) {
    using enum TournamentHubLoadData::ScreenLocation;
    if (!passesSchool(QSchoolUnlock::Tournaments)) return Promise<>::resolved();
    if (link.size() < 2) return openHubAt({});
    if (link[1] == "challenge" && link.size() > 2) return openChallengeOf(link[2]);
    // A link to a challenge without an id ends here too, since the line above needs a third part.
    if (link[1] != "vip_categories") throw InAppLinks::NoSuchLink();
    if (link.size() < 3) return openHubAt({Categories});
    // A third part other than "grid" opens the carousel. The fourth, such as "long walks", is
    // passed on as it is.
    return openHubAt({link[2] == "grid" ? ChallengeGrid : ChallengeCarousel, link.size() > 3 ? link[3] : ""});
}

const Feature tournamentsFeature("tournaments", [](FeatureStart& game) {
    game.addService<TournamentServiceApi, TournamentService>();
    game.links.add("tournaments", {"tournaments", openTournamentLink});
    addTournamentsTo(game.menu);
});
}
