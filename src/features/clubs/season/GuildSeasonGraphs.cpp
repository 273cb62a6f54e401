/*
 * Fills two views of a club's season: a slider that climbs through the divisions, and a chart of
 * points over time. The slider is drawn in one pass from the season, the config and the clock, by
 * points at first and by rank in the cohort later; both ways turn their value into a height
 * counted in rows. The chart works in two steps: setData stores the windows and the season's
 * bounds and asks for the averages, and the first drawing happens when these arrive. A choice in
 * the dropdown then redraws from the stored data, which has to stay sorted by start time.
 */
#include "features/clubs/season/GuildSeasonGraphs.h"

#include <cmath>

#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/clubs/season/ClubSeasonTexts.h"

namespace Game {

namespace {

const ComponentClass<GuildSeasonDivisionGraphWidget> divisionGraphClass("GuildSeasonDivisionGraphWidget");
const ComponentClass<GuildSeasonPointsGraphWidget> pointsGraphClass("GuildSeasonPointsGraphWidget");
// Needs the enum values to run from 0 without gaps, since they serve as row numbers throughout.
constexpr int divisions = int(GuildSeasonDivision::DIAMOND) + 1;  // each has a row, Tin the lowest
constexpr float middleOfTin = 0.5f;   // rows from the bottom: points do not move a club there
constexpr float topOfDiamond = 2.5f;  // times the points at which Diamond begins

// Has no upper limit of its own, so callers rule out DIAMOND before they ask.
GuildSeasonDivision next(GuildSeasonDivision division) { return GuildSeasonDivision(int(division) + 1); }

// A division without a bracket counts as beginning at 0 points, so callers need no null check.
int scoreOf(const GuildSeasonConfig& config, GuildSeasonDivision division) {
    const auto* bracket = config.bracketConfigs.brackets.get(division);
    return bracket ? bracket->playoffScore : 0;
}

// Both anchors get the same height, which makes the marker a level line across its parent. With
// five rows, 2.5 rows from the bottom would be a share of 0.5; values beyond the rows stop at the
// edges.
void placeUpwards(Element& marker, float rowsFromBottom) {
    const float share = std::clamp(rowsFromBottom / divisions, 0.f, 1.f);
    marker.setAnchors({0, share}, {1, share});
}

float placeOfPoints(const GuildSeasonConfig& config, GuildSeasonDivision division, int points) {
    if (division == GuildSeasonDivision::TIN) return middleOfTin;
    const float start = float(scoreOf(config, division));
    // Diamond has no next score to aim for, so its row ends at a multiple of its own: a start of
    // 1000 gives an end of 2500.
    const float end = division == GuildSeasonDivision::DIAMOND ? std::nearbyint(start * topOfDiamond)
                                                               : float(scoreOf(config, next(division)));
    // Two equal scores, such as those of two missing brackets, would divide by zero; the club then
    // stands at the bottom of its row.
    const float share = end > start ? (float(points) - start) / (end - start) : 0;
    return float(int(division)) + std::clamp(share, 0.f, 1.f);
}

}

// --- the way through the divisions

void GuildSeasonDivisionGraphWidget::describe(Fields<GuildSeasonDivisionGraphWidget>& f) {
    using C = GuildSeasonDivisionGraphWidget;
    f("divisionSlider", &C::divisionSlider), f("cutLineSlider", &C::cutLineSlider);
    f("divisionSliderFillImage", &C::divisionSliderFillImage), f("headerStatus", &C::headerStatus);
    f("playoffPoints", &C::playoffPoints), f("playoffRanking", &C::playoffRanking), f("divisionRows", &C::divisionRows);
    f("bonusRow", &C::bonusRow), f("bonusLevel", &C::bonusLevel), f("bonusNext", &C::bonusNext);
    f.optional("positiveFillColor", &C::positiveFillColor), f.optional("negativeFillColor", &C::negativeFillColor);
}

void GuildSeasonDivisionGraphWidget::Setup(const GuildInfo::GuildSeasonInstance& season,
                                           const GuildSeasonConfig& config) {
    // Only showStanding turns the cut line on, so it is hidden here for the other ways out, in
    // case an earlier call left it visible.
    cutLineSlider->node().setActive(false);
    const auto through = season.stagesProcessedThrough;
    // Stands before the branches because each of them can return, while the bonus row depends on
    // the time and the division alone.
    showBonus(season, config);
    // Ranks need both a processed stage and a clock past the start of the playoffs. Until both are
    // there, the points stay on view.
    if (!through || TimeUtil::now() < config.playoffStart) return showPoints(season, config);

    // Compares stages by their place in the enum, so the values have to follow the order of play.
    const bool arePlayoffsOver = *through >= GuildSeasonStage::PLAYOFFS, isOver = *through >= GuildSeasonStage::FINALS;
    playoffRanking->node().setActive(season.cohortData.has_value());
    playoffPoints->node().setActive(!season.cohortData);
    if (!season.cohortData) {  // not good enough for the playoffs
        headerStatus->setText(translate(
            "guilds", arePlayoffsOver ? "season-missed-playoffs-complete" : "season-missed-playoffs-current"));
        // Takes the points of the regular season alone, whereas showPoints takes the total of the
        // season.
        const int points = season.getStagePoints(GuildSeasonStage::REGULAR_SEASON);
        playoffPoints->setText(clubPointsSign + " " + wholePoints(points), Marks::Read);
        divisionSliderFillImage->setColor(negativeFillColor);
        placeUpwards(*divisionSlider, middleOfTin);
        return mark(GuildSeasonDivision::TIN);
    }
    const auto& cohort = *season.cohortData;
    const auto* bracket = config.bracketConfigs.brackets.get(cohort.division);
    // Without a bracket there are no cohort sizes to measure a rank against. Falling back is
    // possible this late because showPoints sets both labels again.
    if (!bracket) return showPoints(season, config);
    const int* finalsRank = cohort.stageRanks.get(GuildSeasonStage::FINALS);
    const int* playoffsRank = cohort.stageRanks.get(GuildSeasonStage::PLAYOFFS);
    // A finals rank counts once the playoffs are processed and it lies within the finals' size: of
    // 10 places, rank 10 is in and rank 11 is not. No cut is passed, so there is no cut line and
    // the fill is the positive one.
    if (arePlayoffsOver && finalsRank && *finalsRank <= bracket->finalsCohortSize)
        return showStanding(
            {.rank = *finalsRank, .clubs = bracket->finalsCohortSize, .stage = GuildSeasonStage::FINALS},
            cohort.division, isOver);
    // A club without a playoffs rank is treated as the last of its cohort. Finalists have returned
    // above, so once the playoffs are over, whoever gets here has missed the finals.
    showStanding({.rank = playoffsRank ? *playoffsRank : bracket->playoffCohortSize,
                  .clubs = bracket->playoffCohortSize,
                  .cut = bracket->finalsCohortSize,
                  .stage = GuildSeasonStage::PLAYOFFS,
                  .hasMissedFinals = arePlayoffsOver},
                 cohort.division, isOver);
}

void GuildSeasonDivisionGraphWidget::showPoints(const GuildInfo::GuildSeasonInstance& season,
                                                const GuildSeasonConfig& config) {
    const int points = season.getTotalClubPoints();
    playoffRanking->node().setActive(false), playoffPoints->node().setActive(true);
    playoffPoints->setText(clubPointsSign + " " + wholePoints(points), Marks::Read);
    divisionSliderFillImage->setColor(positiveFillColor);
    placeUpwards(*divisionSlider, placeOfPoints(config, season.division, points));
    mark(season.division);
    // Returning here also keeps next() below from being asked for a division above Diamond.
    if (season.division == GuildSeasonDivision::DIAMOND)
        return headerStatus->setText(
            translate("guilds", "season-division-qualified",
                      {{"division", divisionName(season.division)}, {"stage", stageName(GuildSeasonStage::PLAYOFFS)}}));
    const auto above = next(season.division);
    headerStatus->setText(translate("guilds", "season-points-to-next",
                                    {{"points", wholePoints(scoreOf(config, above) - points)},
                                     {"sprite", clubPointsSign},
                                     {"division", divisionName(above)}}),
                          Marks::Read);
}

// From the playoffs on, ranks decide about the trophies. All points of the season still count for the bonus that the
// members get after it.
void GuildSeasonDivisionGraphWidget::showBonus(const GuildInfo::GuildSeasonInstance& season,
                                               const GuildSeasonConfig& config) {
    const Instant now = TimeUtil::now();
    // The start belongs to the span and the end does not: at exactly seasonEnd the row is already
    // hidden.
    bonusRow->setActive(now >= config.playoffStart && now < config.seasonEnd);
    if (!bonusRow->isActive()) return;
    const auto& clubs = getService<GuildServiceApi>();
    const auto bonus = clubs.getBonusDivision(season.division);
    bonusLevel->setText(bonus == GuildSeasonBonusDivision::NONE ? translate("guilds", "season-no-bonus")
                                                                : bonusName(bonus));
    // Neighbouring divisions may share a bonus, so the search climbs until the bonus changes or
    // Diamond is reached. If rows 1 and 2 have the same bonus and row 3 another, a club in row 1
    // is shown the way to row 3.
    auto higher = season.division;
    while (higher != GuildSeasonDivision::DIAMOND && clubs.getBonusDivision(higher) == bonus) higher = next(higher);
    // The loop also ends at Diamond when nothing has changed, so the comparison is repeated to
    // tell that case from a real find.
    const bool isHighest = clubs.getBonusDivision(higher) == bonus;
    bonusNext->node().setActive(!isHighest);
    if (isHighest) return;
    // The total can already be past the score while the division is still the old one: 3000 needed
    // and 3200 earned would show -200, so at least 1 is shown.
    const int missing = std::max(1, scoreOf(config, higher) - season.getTotalClubPoints());
    bonusNext->setText(translate("guilds", "season-points-to-next",
                                 {{"points", wholePoints(missing)},
                                  {"sprite", clubPointsSign},
                                  {"division", bonusName(clubs.getBonusDivision(higher))}}),
                       Marks::Read);
}

void GuildSeasonDivisionGraphWidget::showStanding(const Standing& standing, GuildSeasonDivision division, bool isOver) {
    playoffRanking->setText(placeText(standing.rank));
    // The text for a finished season wins over the one for missed finals, which is used only while
    // the finals are still open.
    const char* key = isOver ? "season-division-complete" : "season-division-current";
    if (standing.hasMissedFinals && !isOver) key = "season-missed-finals";
    headerStatus->setText(translate("guilds", key,
                                    {{"rank", placeText(standing.rank)},
                                     {"division", divisionName(division)},
                                     {"stage", stageName(standing.stage)}}));
    // Rank 1 is the highest. Of 100 clubs, rank 1 stands at 0.99 of the row, rank 20 at 0.8 and
    // rank 100 at the bottom. The divisor is at least 1, so an empty cohort gives the bottom
    // instead of a division by zero.
    auto placeOf = [&](int rank) {
        return std::clamp(float(standing.clubs - rank) / float(std::max(standing.clubs, 1)), 0.f, 1.f) +
               float(int(division));
    };
    placeUpwards(*divisionSlider, placeOf(standing.rank));
    cutLineSlider->node().setActive(standing.cut.has_value());
    if (standing.cut) placeUpwards(*cutLineSlider, placeOf(*standing.cut));
    // The cut rank itself still goes on, so a club that stands exactly on the line gets the
    // positive colour.
    divisionSliderFillImage->setColor(!standing.cut || standing.rank <= *standing.cut ? positiveFillColor
                                                                                      : negativeFillColor);
    mark(division);
}

void GuildSeasonDivisionGraphWidget::mark(GuildSeasonDivision division) {
    // The rows are listed from the top, so the index is turned round: row 0 is compared with the
    // highest division. Repainting the others as well removes the mark of an earlier call.
    for (int i = 0; i < int(divisionRows.size()); ++i)
        divisionRows[std::size_t(i)]->setColor(divisions - 1 - i == int(division) ? Palette::dew : Palette::paper);
}

// --- the way through the days

void GuildSeasonPointsGraphWidget::describe(Fields<GuildSeasonPointsGraphWidget>& f) {
    using C = GuildSeasonPointsGraphWidget;
    f("seasonPointsGraph", &C::seasonPointsGraph), f("clubMarker", &C::clubMarker), f("clubPic", &C::clubPic);
    f("graphTimes", &C::graphTimes), f("graphTime", &C::graphTime), f("averageMarker", &C::averageMarker);
    f("ownPoints", &C::ownPoints), f("averagePoints", &C::averagePoints);
    f("seasonPointsDropdown", &C::seasonPointsDropdown);
    f.method("onSeasonPointsDropdown", &C::onSeasonPointsDropdown);
}

// What the player can choose to see, by SeasonDivisionGraphOption. Without a category it is all points.
struct PointsGraphChoice {
    // The middle of a text key: "h2h" becomes "season-division-graph-h2hclubpoints".
    const char* name;
    std::optional<GuildPointsCategory> category;
};
// Indexed by the number of the option, so the entries must keep the order of the enum; a new
// choice has to go into both at the same position.
static constexpr PointsGraphChoice pointsGraphChoices[] = {{"ovr", std::nullopt},
                                                           {"h2h", GuildPointsCategory::H2H},
                                                           {"tournament", GuildPointsCategory::TOURNAMENT},
                                                           {"battle", GuildPointsCategory::BATTLE},
                                                           {"mission", GuildPointsCategory::MISSION}};

// The points earned in all: none when the season begins, then those at the end of each window, or now in the present one.
// A season that is over has longer windows for the club than for the average.
template <class Window, class Points>
std::vector<Vec2> GuildSeasonPointsGraphWidget::sumsOf(const std::vector<Window>& windows, Instant Window::*startOf,
                                                       Points pointsOf) const {
    // The origin is there even without windows, so callers can use back() on the result without a
    // check.
    std::vector<Vec2> sums{Vec2(0)};
    const Instant now = TimeUtil::now();
    // Stopping at the first window that is still to come is right only because the windows are
    // sorted by start.
    for (std::size_t i = 0; i < windows.size() && windows[i].*startOf <= now; ++i) {
        // A window lasts until the next one starts, and the last until the season ends. With
        // windows at 0 and 24 hours worth 10 and 5 points, and 30 hours gone, the line runs
        // through (0, 0), (86400, 10) and (108000, 15).
        const Instant end = i + 1 < windows.size() ? windows[i + 1].*startOf : seasonEnd;
        const float sum = sums.back().y + float(pointsOf(windows[i]));
        sums.push_back({float(toSeconds(std::min(end, now) - seasonStart)), sum});
    }
    return sums;
}

void GuildSeasonPointsGraphWidget::setData(const GuildInfo::GuildSeasonInstance& season,
                                           const GuildSeasonConfig& config, const std::string& clubLogo) {
    std::vector<std::string> options;
    for (auto& choice : pointsGraphChoices)
        options.push_back(translate("guilds", std::string("season-division-graph-") + choice.name + "clubpoints"));
    // The stored choice is passed along, so new data does not reset what the player has selected.
    seasonPointsDropdown->setOptions(options, int(selectedSeasonDivisionGraphOption));
    showTimes(config);
    clubPic->setImageUrl(clubLogo).ifPossible();
    // Kept in fields because sumsOf and showPoints read them later, when the config is no longer
    // at hand.
    seasonStart = config.seasonStart, seasonEnd = config.seasonEnd;
    // Emptied first, because the windows of all stages are appended and a second call would count
    // them twice.
    clubPoints.clear();
    for (auto& [stage, scores] : season.seasonScores) clubPoints.insert(clubPoints.end(), scores.begin(), scores.end());
    std::ranges::stable_sort(clubPoints, {}, &GuildInfo::TimeSeriesScoreData::startTime);
    // The club's line also waits for this answer. A failed request becomes an empty list, so the
    // average shrinks to the origin and the club's own points still appear.
    getService<GuildServiceApi>()
        .getSeasonScoreSnapshots(season.guildSeasonId)
        .catchError([] { return std::vector<SeasonScoreSnapshot>(); })
        .then(this, [this](const std::vector<SeasonScoreSnapshot>& ofAllClubs) {
            averages = ofAllClubs;
            std::ranges::stable_sort(averages, {}, &SeasonScoreSnapshot::windowStart);
            showPoints();
        });
}
// The position in the dropdown is taken as the enum value as it stands, which holds because
// setData lists the options in the order of the table.
void GuildSeasonPointsGraphWidget::onSeasonPointsDropdown(int option) {
    selectedSeasonDivisionGraphOption = SeasonDivisionGraphOption(option);
    showPoints();
}

void GuildSeasonPointsGraphWidget::showPoints() {
    const auto& category = pointsGraphChoices[std::size_t(selectedSeasonDivisionGraphOption)].category;
    // Adds up what the members earned in a window, either of the chosen kind or of every kind.
    const auto own = sumsOf(clubPoints, &GuildInfo::TimeSeriesScoreData::startTime, [&](auto& window) {
        int points = 0;
        for (auto& [userId, scores] : window.userScores)
            for (auto& [kind, earned] : scores)
                if (!category || kind == *category) points += earned;
        return points;
    });
    // Without a category the overall average is read directly, not added up from the kinds. A
    // window that lacks the chosen kind adds 0, so the line stays level there.
    const auto average = sumsOf(averages, &SeasonScoreSnapshot::windowStart, [&](auto& window) {
        if (!category) return window.overallPoints.getAverage();
        const auto* stats = window.eventPoints.get(*category);
        return stats ? stats->getAverage() : 0;
    });

    constexpr float room = 1.2f;  // above the higher line
    // The width is the whole season, so the lines reach only as far as the present. Both share one
    // height: with 500 as the higher end it is 600, and at least 1, so that a season without
    // points does not give a view of no height.
    const Vec2 view(float(toSeconds(seasonEnd - seasonStart)),
                    std::max(1.f, std::max(own.back().y, average.back().y) * room));
    seasonPointsGraph->show({{average, Palette::pebble}, {own, Palette::turf}}, view);
    // Used after show, because shareOf is given only the point and not the view it belongs to.
    const auto markEnd = [&](const Vec2& last, Element& marker, Label& points) {
        const Vec2 end = seasonPointsGraph->shareOf(last);
        marker.setAnchors(end, end);
        points.setText(wholePoints(int(std::lround(last.y))));
    };
    markEnd(own.back(), *clubMarker, *ownPoints);
    markEnd(average.back(), *averageMarker, *averagePoints);
}

// Below the graph stand the weeks, days or hours of the season.
static std::pair<const char*, int> timesOf(Duration season) {
    using std::chrono::weeks, std::chrono::days, std::chrono::hours;
    // Remainders are dropped: 16 days give 2 weeks. Below two weeks the days are counted, so 10
    // days give 10 labels, and a season of 30 minutes still gets one hour.
    if (season >= weeks(2)) return {"week", int(season / weeks(1))};
    if (season >= days(1)) return {"day", int(season / days(1))};
    return {"hour", std::max(1, int(season / hours(1)))};
}

// Labels from an earlier call are reused and new ones are made only when too few exist, so the row
// can have more children than the season needs.
void GuildSeasonPointsGraphWidget::showTimes(const GuildSeasonConfig& config) {
    const auto [unit, count] = timesOf(config.seasonEnd - config.seasonStart);
    while (int(graphTimes->children().size()) < count) graphTime.instantiate(graphTimes.get());
    // Numbers start at 1. With a count of 3 and five children, 1 to 3 are shown and the last two
    // are hidden.
    for (int number = 0; Node * time : graphTimes->children()) {
        time->setActive(++number <= count);
        // Surplus labels get a text too, although the line above has just switched them off, hence
        // the search among inactive nodes.
        time->findBelow<Label>(Inactive::Include)
            ->setText(translate("guilds", unit, {{"value", std::to_string(number)}}));
    }
}

}
