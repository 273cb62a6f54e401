/*
 * Shows the scorecard of one player, either for a single stage as two nines or for all stages as
 * one row of round scores. beginLoad keeps the given data and asks for the name and league that
 * the layout has fields for; afterLoad then fills the view. A negative stageIndex chooses the view
 * of all stages. The Scorecard components do the drawing, while this class picks the holes and
 * adds up the rounds.
 */
#include "features/tournaments/standings/ScorecardViewController.h"

#include <climits>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/social/UserInfoManager.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

static const ComponentClass<ScorecardViewController> scorecardViewClass("ScorecardViewController");

static constexpr int holesOnACard = 9;

// Just the two scorecards are required. Of the optional fields, userNameField and divisionField
// also decide what is requested while loading.
void ScorecardViewController::describe(Fields<ScorecardViewController>& f) {
    using View = ScorecardViewController;
    f.inherit<UIScreen>();
    f("frontScorecard", &View::frontScorecard), f("backScorecard", &View::backScorecard);
    f.optional("userProfilePic", &View::userProfilePic), f.optional("userNameField", &View::userNameField);
    f.optional("flightField", &View::flightField);
    f.optional("divisionImage", &View::divisionImage), f.optional("divisionField", &View::divisionField);
    f.optional("scorecardTitle", &View::scorecardTitle), f.optional("scorecardDate", &View::scorecardDate);
    f.optional("closeButton", &View::closeButton), f.optional("isAfterHole", &View::isAfterHole);
    f.optional("result", &View::result), f.optional("strokes", &View::strokes);
}

void ScorecardViewController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    // With data of another type loadData stays as it was, and nothing is requested.
    if (const auto* given = data.as<ScorecardLoadData>()) {
        loadData = *given;
        if (userNameField)
            addLoadDependency(UserInfoManager::instance()
                                  ->getSocialUserInfoData(loadData.userId)
                                  .then(this, [this](const SocialUserInfo& info) { scorecardSocialUserInfo = info; }));
        // The league is an extra, so its request is marked ifPossible, unlike the one for the
        // name; showDivision can do without it.
        if (divisionField)
            addLoadDependency(getService<UserServiceApi>()
                                  .getUserSummary(loadData.userId)
                                  .then(this, [this](const UserSummary& summary) { leagueDivision = summary.division; })
                                  .ifPossible());
    }
    // Comes last, after the dependencies have been added to this load.
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void ScorecardViewController::afterLoad() {
    UIScreen::afterLoad();
    // Set before the early return, so that the button is right even when there is no division to
    // show.
    if (closeButton) closeButton->setActive(loadData.enableCloseButton);
    if (!loadData.divisionConfig) return;
    updateScorecardUserInfo();
    const bool parRelative = player().clientSettings->scorecardParRelative;
    if (loadData.stageIndex >= 0)
        showStage(parRelative);
    else
        showAllStages(parRelative);
    showTitle();
}

void ScorecardViewController::updateScorecardUserInfo() {
    // This ends the whole method, so picture, flight and league are also left alone when the
    // layout has no name field.
    if (!userNameField) return;  // it is the player's own
    userNameField->setText(scorecardSocialUserInfo.name);
    if (userProfilePic) userProfilePic->setUserAndImage(scorecardSocialUserInfo).ifPossible();
    if (flightField) showFlight();
    if (divisionField) showDivision();
}

// Shows the player's league, or nothing when it is not known.
void ScorecardViewController::showDivision() {
    const bool isKnown = leagueDivision > 0;
    divisionField->setText(isKnown ? divisionNameOf(leagueDivision) : "");
    divisionImage->node().setActive(isKnown);
    if (isKnown) Game::showDivision(*divisionImage, leagueDivision);
}

// Shows the flight of a club's member, where it brings the club more points. The best flight is the last one, but
// number 0 in the texts.
void ScorecardViewController::showFlight() {
    // Hidden first, so that each early return below leaves no old flight on screen.
    flightField->node().setActive(false);
    const auto& config = loadData.tournamentConfig;
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(loadData.tournamentId);
    if (scorecardSocialUserInfo.guildId.empty() || !config || !entry) return;
    const auto flight = getService<GuildServiceApi>().getFlight(entry->division, entry->cohort.tier, *config);
    const DivisionOf<TournamentConfigItem> division(config, entry->division);
    if (!division || !flight || !flight->index || !flight->tier || !flight->tier->guildPointsPercentAdjust) return;
    // Turns the index round: with 4 tiers, index 3 becomes 0 and index 0 becomes 3.
    const int number = int(division->rewardTiers.size()) - 1 - *flight->index;
    flightField->node().setActive(true);
    flightField->setText(translate("guilds", "flight-desc",
                                   {{"flightTier", translate("guilds", "flight-tier-0-" + std::to_string(number))},
                                    {"flightPercent", std::to_string(flight->tier->guildPointsPercentAdjust)},
                                    {"cPointsSprite", "<sprite name=\"ccPointsLarge\" tint=1>"}}),
                         Marks::Read);
}

void ScorecardViewController::showStage(bool parRelative) {
    const auto& stages = loadData.divisionConfig->stages;
    // A stage beyond the division's list leaves the cards untouched.
    if (loadData.stageIndex >= int(stages.size())) return;
    const auto& holes = stages[std::size_t(loadData.stageIndex)].holeInfo;
    const auto& scores = loadData.scorecard.holeScores;
    const int present = loadData.currentHoleIndex;
    std::vector<Scorecard::HoleData> front, back;
    for (int i = 0; i < int(holes.size()); ++i) {
        // A score must exist and lie no later than the present hole; otherwise the card gets a
        // null result and shows a dash.
        const bool isPlayed = i <= present && i < int(scores.size());
        // After a hole just the nine with that hole is kept. For index 11 both sides must be 1, so
        // 9 to 17 remain; the front list stays empty, and setData hides that card.
        if (isAfterHole && i / holesOnACard != present / holesOnACard) continue;
        (i < holesOnACard ? front : back)
            .push_back(
                {isPlayed ? &scores[std::size_t(i)] : nullptr, holes[std::size_t(i)], isAfterHole && i == present});
    }
    frontScorecard->setData(translate("tournaments", "scorecard-front"), front, parRelative);
    backScorecard->setData(translate("tournaments", "scorecard-back"), back, parRelative);
    // The present hole needs both a score and its par before the result can be worded.
    if (present >= 0 && present < int(std::min(holes.size(), scores.size())))
        showResult(scores[std::size_t(present)], holes[std::size_t(present)]);
}

void ScorecardViewController::showResult(const MatchScorecard::HoleScore& score,
                                         const TournamentConfigItem::HoleInfo& hole) {
    if (result) result->setText(GolfTextUtil::getScoreText(score.strokes, hole.par));
    if (strokes) strokes->setText(GolfTextUtil::getStrokesText(score.strokes, hole.par));
}

// The holes of all stages stand in the card one after the other.
void ScorecardViewController::showAllStages(bool parRelative) {
    const auto& config = loadData.tournamentConfig;
    const bool isRunning = config && !config->hasEnded();
    // When the tournament has ended or its config is missing, INT_MAX lets every stage count.
    const int activeStage = isRunning ? config->getActiveStageIndex() : INT_MAX;
    const auto& scores = loadData.scorecard.holeScores;
    std::vector<std::string> rounds;
    // Runs on through all stages, because the scores are one list without borders between rounds.
    std::size_t next = 0;
    int total = 0;
    bool hasPlayed = false;
    const auto written = [parRelative](int score) { return parRelative ? toParText(score) : std::to_string(score); };
    for (const auto& stage : loadData.divisionConfig->stages) {
        const int index = int(rounds.size());
        int strokes = 0, par = 0;
        // A stage after the active one takes no scores from the list and is written as a dash.
        if (index <= activeStage)
            for (const auto& hole : stage.holeInfo) {
                const int taken = next < scores.size() ? scores[next++].strokes : 0;
                // Par counts only for holes with strokes. With pars 4, 4, 5 and strokes 4, 3, 0
                // the round stands at 7 - 8 = -1.
                if (taken) strokes += taken, par += hole.par;
            }
        const int score = parRelative ? strokes - par : strokes;
        total += score;
        // Kept apart from the total, as a relative total of 0 may mean level par after a full
        // round and must not become a dash.
        hasPlayed |= strokes > 0;
        rounds.push_back(strokes ? written(score) : "-");
    }
    frontScorecard->setOverallData(translate("tournaments", "scorecard-round-scores"), rounds,
                                   hasPlayed ? written(total) : "-");
    // All rounds fit into the front card's row, so the back card is not needed.
    backScorecard->node().setActive(false);
}

void ScorecardViewController::showTitle() {
    const auto& config = loadData.tournamentConfig;
    // The stage is named only if there are several and one of them is shown; index 0 is written as
    // 1.
    const bool isOneOfSeveral = config && config->isMultiStage() && loadData.stageIndex >= 0;
    if (scorecardTitle)
        scorecardTitle->setText(isOneOfSeveral ? translate("tournaments", "scorecard-title-multi",
                                                           {{"stage", std::to_string(loadData.stageIndex + 1)}})
                                               : translate("tournaments", "scorecard-title"));
    if (!scorecardDate) return;
    scorecardDate->node().setActive(config != nullptr);
    if (!config) return;
    // An ended tournament shows the day of its end, with the time of day cut off; one that still
    // runs shows today's date.
    const LocalDate date = config->hasEnded() ? LocalDate(std::chrono::floor<std::chrono::days>(config->getEndTime()))
                                              : TimeUtil::instantToSystemDateTime(TimeUtil::systemNow()).date;
    scorecardDate->setText(shortDate(date));
}

}
