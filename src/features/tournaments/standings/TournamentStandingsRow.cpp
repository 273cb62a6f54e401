/*
 * Fills one player's row of a tournament table and opens that player's card on a tap.
 * UpdateImmediateData shows whatever the row's data already holds and puts placeholders where name
 * and picture go; UpdateDirtyData then asks UserInfoManager for those two. A tap works from the
 * same data and hands the scorecard on to the window it opens.
 */
#include "features/tournaments/standings/TournamentStandingsRow.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/social/UserInfoManager.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentStandingsRow> tournamentStandingsRowClass("TournamentStandingsRow");
static const ComponentClass<TournamentStandingsDividerRow> tournamentStandingsDividerClass(
    "TournamentStandingsDividerRow");
static const ComponentClass<TournamentStandingsList> tournamentStandingsListClass("TournamentStandingsList");

static constexpr const char* nothingYet = "-";

// Sets each field on every call, if only to a dash, because the same row may have shown another
// player before.
void TournamentStandingsRow::UpdateImmediateData() {
    static constexpr Color starGround = lerp(Palette::cream, Palette::lightBrass, 0.5f);
    // The player's own row keeps its colour even when the VIP highlight applies as well.
    ground->setColor(data()->isUserRow ? Palette::dew : data()->showVipHighlight ? starGround : Palette::cream);
    rankField->setText(rankText());
    showScores();
    const std::string status = statusText();
    rowSubText->setText(status);
    rowSubText->node().setActive(!status.empty());
    userNameField->setText(translate("common", "retrieving"));
    profilePic->reset();
}

std::string TournamentStandingsRow::rankText() const {
    // The VIP text takes the place of the rank, whether or not there is one to show.
    if (data()->showVipHighlight) return translate("tournaments", "vip.highlight-text");
    if (data()->rank == TournamentStandingsItemData::noRank || data()->hideRank) return nothingYet;
    return toOrdinal(data()->rank, NumberFormat::Thousands);
}

void TournamentStandingsRow::showScores() {
    const auto& entry = data()->entry;
    // A rank of -1 turns thru, score and tiebreaker into dashes together, unless forceShowScore is
    // set. Without an entry that flag changes nothing.
    const bool isScored = entry && (data()->rank >= 0 || data()->forceShowScore);
    thruField->setText(!isScored ? nothingYet : entry->roundFinal ? "F" : std::to_string(entry->thruHole));
    scoreField->setText(!isScored ? nothingYet : toParText(entry->getOverallParScore()));
    tbField->setText(isScored ? toText(entry->getOverallTiebreaker(), NumberFormat::Thousands) : nothingYet);
    const bool isScoreless = data()->tournamentConfigItem && data()->tournamentConfigItem->scoreless;
    scoreField->setColor(isScoreless ? Palette::moss : Palette::ink);
}

// The player may be in the table twice: with the best round, and with the one under way.
std::string TournamentStandingsRow::statusText() const {
    const auto& config = data()->tournamentConfigItem;
    if (!data()->isUserRow || !data()->entry || data()->hideEntryStatus || data()->tournamentComplete) return "";
    // In the table of all stages stageIndex is -1, so while stage 1 is active, for example, no
    // status appears there.
    if (config && data()->stageIndex != config->getActiveStageIndex()) return "";
    if (data()->entry->roundFinal) return translate("tournaments", "best-round");
    return config && config->hasEnded() ? "" : translate("battle", "item-started");
}

// The row may show somebody else by the time that the answer comes.
void TournamentStandingsRow::UpdateDirtyData() {
    // Holding the pointer keeps this data alive until the answer comes, so no newer data can get
    // the same address and pass the comparison below.
    const auto shown = sharedData();
    if (!shown->entry || shown->entry->userId.empty()) return OnUpdateComplete();
    UserInfoManager::instance()
        ->getSocialUserInfoData(shown->entry->userId)
        .then(this,
              [this, shown](const SocialUserInfo& info) {
                  if (sharedData() != shown) return;
                  userNameField->setText(info.name);
                  profilePic->setUserAndImage(info).ifPossible();
              })
        .finally(this, [this] { OnUpdateComplete(); });
}

void TournamentStandingsRow::Cleanup() {
    profilePic->reset();
    TournamentStandingsItem::Cleanup();
}

void TournamentStandingsRow::onStandingsRowClicked() {
    const auto& row = *data();
    if (!row.entry || UserInfoManager::isBot(row.entry->userId)) return;
    const UILayer* screens = UIManager::instance()->getUILayer(LayerType::Screen);
    const UIView* screen = screens ? screens->getCurrentView() : nullptr;
    const bool isInMenu = screen && screen->path == tournamentInfoScreen;

    const auto& scores = row.entry->scorecard.holeScores;
    const std::size_t present = std::size_t(row.currentHoleIndex);
    // The range is checked before the hole is read, since a negative index would have become a
    // huge one in the cast above.
    const bool isUnderWay = !row.entry->scorecard.displayEarly && row.currentHoleIndex >= 0 &&
                            present < scores.size() && !scores[present].holeCompleted;
    StandingsScorecardLoadData window;
    window.defaultView = PauseLoadData::Option::VIEW_SCORECARD;
    window.tournamentId = row.tournamentId;
    window.tournamentConfig = row.tournamentConfigItem;
    window.forceHideHeaderAndButtons = row.hideEntryStatus || isInMenu;
    // Steps back from the last score, and once more if the present hole is unfinished. With 4
    // scores and present hole 3 not completed this gives 4 - 1 - 1 = 2; once it is completed, 3.
    // With no scores it is -1.
    window.scorecardViewLoadData = ScorecardLoadData{.currentHoleIndex = int(scores.size()) - 1 - isUnderWay,
                                                     .userId = row.entry->userId,
                                                     .scorecard = row.entry->scorecard,
                                                     .divisionConfig = row.divisionConfig,
                                                     .stageIndex = row.stageIndex,
                                                     .tournamentConfig = row.tournamentConfigItem,
                                                     .tournamentId = row.tournamentId};
    // A negative stage means the table of all stages, which has a window of its own.
    openWindow(row.stageIndex < 0 ? tournamentRoundStandingsScorecardModal : standingsScorecardModal,
               std::move(window));
}

}
