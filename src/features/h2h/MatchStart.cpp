/*
 * Works out what a match on a tour is worth to a club, asks about mastery pins before a match,
 * gives up a match when the player leaves the way to it, and reports its start to analytics. The
 * two ways to the club points differ in where the season's configuration and the highest tour come
 * from, and share one calculation. The pin question waits for these points before it opens its
 * window, and hands its caller a promise at once. The functions that deal with a running match
 * read the current session from the H2H service on each call, so no session is kept here.
 */
#include "features/h2h/MatchStart.h"

#include "account/UserServiceApi.h"
#include "analytics/AnalyticsUtils.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/CourseMasteryServiceApi.h"
#include "features/equipment/MasteryPinEntryController.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/matches/MatchAnalytics.h"
#include "models/User.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// A failed request for the season ends here as an empty result, which is how both overloads avoid
// a rejected promise.
static Promise<ClubPointsOfTour> worthOf(const Promise<GuildServiceApi::SeasonConfig>& season, int tour,
                                         int highestTour) {
    return season
        .then(detached([tour, highestTour](const GuildServiceApi::SeasonConfig& config) -> ClubPointsOfTour {
            const auto* worth = config->pointsConfig.h2hPoints.get(tour);
            // A tour counts while it lies at most maxH2HToursOver below the highest one. With a
            // highest tour of 7 and a limit of 2, tour 5 still brings points (7 - 5 = 2), while
            // tour 4 brings none. A tour without an entry in h2hPoints brings none either.
            return worth && highestTour - tour <= config->maxH2HToursOver ? ClubPointsOfTour(*worth) : std::nullopt;
        }))
        .catchError([](const Failure&) { return ClubPointsOfTour(); });
}

Promise<ClubPointsOfTour> clubPointsOfTour(int tour) {
    auto& clubs = getService<GuildServiceApi>();
    // A player without a club gets the empty answer with no request; activeGuild is read only
    // after this check.
    if (!clubs.isUserInGuild()) return Promise<ClubPointsOfTour>::resolved(std::nullopt);
    return worthOf(clubs.getGuildSeasonConfigWithGuildId(player().guildUserData->activeGuild), tour,
                   getService<H2HServiceApi>().getMaxTourUnlocked());
}

Promise<ClubPointsOfTour> clubPointsOfTour(int tour, int othersHighestTour) {
    auto* clubs = &getService<GuildServiceApi>();
    // The configuration is looked up by the season's id, so the id has to arrive first.
    const auto season = clubs->getGuildSeasonId().then(
        detached([clubs](const std::string& id) { return clubs->getGuildSeasonConfigWithGuildSeasonId(id); }));
    return worthOf(season, tour, othersHighestTour);
}

// Whoever goes on without waiting for the question may press "Play" once more. Only the latest question is asked.
struct PinQuestions {
    // Number of the newest question. It is raised before it is used, so the first question is
    // number 1.
    int latest = 0;
};

// The window shows a player who has too few pins how to get more.
Promise<bool> askForMasteryPin(const std::string& title, std::optional<int> tour) {
    const auto& mastery = getService<CourseMasteryServiceApi>();
    const bool isOpen = mastery.getMasteryPinVCBoost() != 0 && isUnlockedBySchool(QSchoolUnlock::StorePinsSection);
    if (!isOpen || !MasteryPinEntryController::isWorthAsking(mastery.getH2HPinCost()))
        return Promise<bool>::resolved(false);
    CourseMasteryEntryLoadData question{
        .masteryPinLoadData = {.masteryPinCost = mastery.getH2HPinCost(), .showClubPoints = false},
        .title = title,
        .onEnterPromise = Promise<bool>("whether mastery pins are used")};
    // This copy stands for the same answer as the promise in the question, so the window and the
    // failure handler below both settle what the caller receives.
    const Promise<bool> answer = question.onEnterPromise;
    auto* place = UIManager::placeOfPlayer();  // nobody is asked who has gone on meanwhile
    // Without a tour an already resolved empty result takes the place of the request, so both
    // cases run through the same steps and the window then shows no club points.
    const auto worth = tour ? clubPointsOfTour(*tour) : Promise<ClubPointsOfTour>::resolved(std::nullopt);
    // The counter is a part of the current World, so it outlasts this call and the callback can
    // compare its own number with it.
    int& latest = World::current().part<PinQuestions>().latest;
    lockedWhile("PIN_QUESTION_LOCK", worth)
        .then(place,
              [question, &latest, number = ++latest](const ClubPointsOfTour& points) {
                  // If a second call raises latest from 1 to 2 while the points of the first are
                  // still on their way, the callback with number 1 opens no window.
                  if (number != latest) return ViewPromise();
                  CourseMasteryEntryLoadData window = question;
                  window.masteryPinLoadData.showClubPoints = points && points->win > 0;
                  return loadWindow(courseMasteryEnterModal, window);
              })
        .catchError(place, [answer](const Failure&) { answer.resolveIfPending(false); });
    return answer;
}

void leaveWayToMatch() {
    auto& service = getService<H2HServiceApi>();
    // The search is ended before the session is read, so the check below sees the state after the
    // cancelling. A session is forfeited only if the player has not left it and its log has no
    // completing event.
    service.cancelMatch();
    const auto found = service.getCurrentMatchSession();
    if (found && !found->hasLocalUserLeft && !found->log.matchCompleteEvent())
        service.sendForfeitMatchAction().ifPossible();
}

void tellMatchStart(const H2HConfigItem& tour) {
    const auto match = getService<H2HServiceApi>().getCurrentMatchSession();
    // Without a session there is no opponent to report, so nothing is posted.
    if (!match) return;
    const H2HUserData& standing = *player().h2hUserData;
    MatchAnalytics::postWithDivision("start-h2h",
                                     {{"MODE", "h2h"},
                                      {"TOUR_LEVEL", tour.getName()},
                                      {"BOT_OPPONENT", match->isOpponentABot},
                                      {"FRIEND", match->isFriendMatch()},
                                      {"PLAYER_DIVISION", AnalyticsUtils::getPlayerCurrentDivision()},
                                      {"PLAYER_DIVISION_NAME", AnalyticsUtils::getPlayerCurrentDivisionName()},
                                      {"PLAYER_WINS", standing.getTotalWins()},
                                      {"PLAYER_LOSSES", standing.getTotalLosses()},
                                      {"TROPHIES", standing.getTotalTrophies()},
                                      {"WALLET_PC", AnalyticsUtils::getPlayerPremium()},
                                      {"WALLET_VC", AnalyticsUtils::getPlayerVirtual()}},
                                     match->isOpponentABot ? "" : match->opponentUserId);
}

}
