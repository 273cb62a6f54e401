/*
 * Fills the heading of a kept shot from its record: hole and course, date, player, event and
 * trophies. What the record holds is written at once, while pictures and the trophy count arrive
 * later. The event is handled apart, because a tournament brings its own picture and a
 * head-to-head match takes colours and a sign from its tour.
 */
#include "features/replay/play/ReplayHeader.h"

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/h2h/MatchScreens.h"
#include "features/replay/ReplayShotData.h"
#include "models/GameDataServiceApi.h"
#include "play/ui/CourseLogo.h"

namespace Game {

static const ComponentClass<ReplayHeader> replayHeaderClass("ReplayHeader");

void ReplayHeader::show(const ReplayShotData& shot) {
    const ReplayCourseConfig& course = *shot.courseConfig;
    // An unknown course falls back to the name kept in the record.
    const auto known = courseOfAsset(course.courseAssetName);  // the shot may have been kept in another language
    const std::string hole = translate(
        "game", "hole-par", {{"hole", std::to_string(course.holeIndex)}, {"par", std::to_string(course.par)}});
    courseLabel->setText((known ? known->getName() : course.courseDisplayName) + "  " + hole);
    dateLabel->setText(shot.createdTime ? shortDate(*shot.createdTime) : "");
    courseLogo->setImageUrl(courseLogoUrl(course.courseAssetName)).ifPossible();
    player->setUserAndImage(shot.userId, "").ifPossible();
    showEvent(*shot.gameModeData);
    // Hidden until the summary arrives, so a slow or failed request leaves no count of an earlier
    // player standing.
    trophies->node().setActive(false);
    getService<UserServiceApi>()
        .getUserSummary(shot.userId)
        .then(this,
              [this](const UserSummary& summary) {
                  trophies->node().setActive(true);
                  trophyCount->setText(toText(summary.totalTrophies(), NumberFormat::Thousands));
              })
        .ifPossible();
}

// Battles have neither sign nor picture.
void ReplayHeader::showEvent(const ReplayGameModeData& event) {
    eventLabel->setText(localizedText(event.eventName()));
    const auto* tournament = dynamic_cast<const TournamentReplayGameModeData*>(&event);
    const bool hasPicture = tournament && !tournament->logoImageUrl.empty();
    tournamentLogo->node().setActive(hasPicture);
    if (hasPicture) tournamentLogo->setImageUrl(tournament->logoImageUrl).ifPossible();
    // The sign stays hidden if the game data is not cached or no tour has the event's name; the
    // colours then remain as they were.
    tourLogo->node().setActive(false);
    const auto gameData = getService<GameDataServiceApi>().getCachedGlobalGameData();
    if (!gameData || !dynamic_cast<const H2HReplayGameModeData*>(&event)) return;
    for (const auto& [number, tour] : gameData->h2hConfig) {
        // Tours are matched by name, since the number in the map is not compared with the shot.
        if (tour->getName() != event.eventName()) continue;
        ground->setColor(tour->getColor1()), edge->setColor(tour->getColor2());
        tourLogo->node().setActive(true);
        tourLogo->setResourceImageDefaultOnFail(tourLogoOf(*tour));
    }
}

}
