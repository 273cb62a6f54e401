/*
 * Fills one row of the list of kept shots and passes its taps on to the screen above it. A row
 * changes nothing itself: the screen acts on the tap, alters the selection or the shared summary,
 * and then shows the list anew. Shots with missing data still get a row, but with a notice instead
 * of their name.
 */
#include "features/replay/list/ReplayRow.h"

#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/States.h"
#include "engine/text/PlainText.h"
#include "features/replay/list/ReplayScreenController.h"
#include "models/GameDataServiceApi.h"
#include "play/ui/CourseLogo.h"

namespace Game {

static const ComponentClass<ReplayRow> replayRowClass("ReplayRow");
static const ComponentClass<ReplayList> replayListClass("ReplayList");

bool ReplayItem::canBeWatched() const {
    const auto& s = *summary;
    // Hole index 0 is accepted; a negative one counts as missing.
    return s.isCompatible && s.holeIndex >= 0 && !s.replayId.empty() && !s.replayShotName.empty() &&
           !s.courseAssetName.empty() && !s.courseDisplayName.empty() && !s.eventName.empty();
}

static std::string placeOf(const ReplayShotSummary& shot) {
    static constexpr const char* keys[] = {"item.h2h", "item.battle", "item.tournament"};
    // The placeholder has a different name for H2H, so the translated texts must use the same two
    // names.
    const char* name = shot.gameModeType == GameModeType::H2H ? "tour" : "event";
    return translate("replay", entryFor(shot.gameModeType, keys), {{name, localizedText(shot.eventName)}});
}

// Such as "HL 3"; empty for a course that is unknown by now.
static std::string holeOf(const ReplayShotSummary& shot) {
    const auto course = courseOfAsset(shot.courseAssetName);
    return course && !course->abbr.empty() ? course->abbr + " " + std::to_string(shot.holeIndex) : "";
}

static std::string timeOf(Instant when) {
    const auto time = TimeUtil::instantToSystemDateTime(when);
    // Minutes are padded and hours are not: 9 hours and 5 minutes give "9:05".
    return shortDate(when) + formatted("  %d:%02d", time.hour, time.minute);
}

void ReplayRow::show(const ReplayItem& item) {
    const ReplayShotSummary& shot = *item.summary;
    const bool isWhole = item.canBeWatched();
    setState(node(), item.isSelected ? "selected" : "");
    setState(*texts, isWhole ? "" : "gone");
    shotNameLabel->setText(isWhole ? shot.replayShotName : translate("replay", "item.corrupt"));
    gameplayModeLabel->setText(placeOf(shot));
    // The hole is left out for a shot that can't be watched, while the date is still shown if
    // there is one.
    const std::string hole = isWhole ? holeOf(shot) : "", time = shot.createdDate ? timeOf(*shot.createdDate) : "";
    dateLabel->setText(hole + (hole.empty() || time.empty() ? "" : "  ") + time);
    editButton->setActive(isWhole);
    newReplayTag->setActive(item.isNew);
    setState(*favoriteButton, shot.isFavorite ? "selected" : "");
    // Set first, so that a logo from an earlier call does not remain when this shot gets none.
    courseLogo->setToDefaultImage();
    if (isWhole) courseLogo->setImageUrl(courseLogoUrl(shot.courseAssetName)).ifPossible();
}

// The row must lie below a ReplayScreenController in the node tree, as the result is used without
// a test.
ReplayScreenController& ReplayRow::screen() const { return *node().findAbove<ReplayScreenController>(); }
void ReplayRow::onPlay() { screen().play(value()); }
void ReplayRow::onSelected() { screen().select(value().id(), !value().isSelected); }
void ReplayRow::onRename() { screen().rename(value().summary); }
void ReplayRow::onFavorite() { screen().setFavorite(value().summary, !value().summary->isFavorite); }

}
