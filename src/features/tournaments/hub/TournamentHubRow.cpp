/*
 * Fills the hub's tournament rows and section heads, and contains the modal that hides a row.
 * UpdateImmediateData writes what is known at once; UpdateDirtyData then fetches the player's rank
 * and holes played and runs updateStatus again with them. updateStatus combines the tournament's
 * status with the round offer to choose the text, colour, price and buttons, and showRound adds
 * the progress bar. The periodic ping repeats the timer and status, so a row follows the clock
 * without being filled anew.
 */
#include "features/tournaments/hub/TournamentHubRow.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/TournamentInfo.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/hub/TournamentHubScreenController.h"
#include "features/tournaments/info/TournamentFacts.h"
#include "features/tournaments/standings/PlayersDivision.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/theme/GameColors.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<TournamentHubList> tournamentHubListClass("TournamentHubList");
static const ComponentClass<TournamentHubRow> tournamentHubRowClass("TournamentHubRow");
static const ComponentClass<TournamentHubDividerRow> tournamentHubDividerClass("TournamentHubDividerRow");

void TournamentHubDividerRow::UpdateImmediateData() {
    // In the order of HubSection, since the section picks the entry. A change to the enum's order
    // has to be made here too.
    static constexpr const char* names[] = {"featured", "multi_stage", "single_stage", "private"};
    tournamentDividerLabel->setText(
        translate("tournaments", std::string("hub.category.") + entryFor(data()->entry.section, names)));
}

// The row hears the clock even while it is scrolled away and shows no tournament.
void TournamentHubRow::created() {
    TournamentHubItem::created();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // Both updates read the tournament through the row's data, so they are skipped while there
        // is none.
        if (data()) updateTimer(), updateStatus();
    });
}

void TournamentHubRow::UpdateImmediateData() {
    const auto& config = *tournament().config;
    nameLabel->setText(localizedText(config.displayName));
    if (rulesLabel) rulesLabel->setText(config.localizedRules());
    // Rank and holes may still be those of the tournament shown before. They are cleared ahead of
    // updateStatus, which draws the round bar from holesPlayed.
    showRank(0);
    holesPlayed = 0;
    picture->setToDefaultImage();
    cupSign->show(config.zcPointsEnabled, config.getStageEndTime(config.getActiveStageIndex()));
    updateTimer();
    updateStatus();
}

void TournamentHubRow::updateTimer() {
    const auto& config = *tournament().config;
    const StageCountdown next = StageCountdown::of(config);
    timer->setText(next.left > Duration(0) ? TimeUtilFormatter::timeRemainingFormatShort(next.left)
                                           : translate("common", "label.view-results"));
}

// The division the player entered in, or, without an entry, the highest one they are eligible for.
// The result can be none, which showRound checks before it reads the stages.
static DivisionOf<TournamentConfigItem> theirDivision(const TournamentInfo& tournament) {
    const auto& service = getService<TournamentServiceApi>();
    const auto entry = service.getUserTournamentEntry(tournament.id);
    return playersDivision(tournament.config, entry ? entry->division : service.getMaxEligibleDivision());
}

static Color colorOf(TournamentHubItemStatus status) {
    using enum TournamentHubItemStatus;
    switch (status) {
        case IN_PROGRESS: return Palette::sky;
        case SUBMITTED:
        case QUALIFIED: return Palette::mown;
        case MISSED_CUT: return Palette::hazard;
        case NEW_ROUND: return Palette::darkBrass;
        case OPTIONAL: return Palette::heather;
        case NOT_QUALIFIED: return Palette::flag;
        case NONE: break;
    }
    return Palette::moss;
}

void TournamentHubRow::updateStatus() {
    using enum TournamentHubItemStatus;
    const auto status = determineTournamentStatus(tournament());
    const RoundOffer offer = RoundOffer::of(tournament(), theirDivision(tournament()));
    // The offer can refuse a player for not having qualified while the status is still NONE. The
    // row then shows the condition and the colour of NOT_QUALIFIED all the same.
    const bool isShutOut = offer.refusal == RoundOffer::Refusal::NotQualified;
    std::string text =
        status == NOT_QUALIFIED || (status == NONE && isShutOut) ? conditionOf(tournament()) : textOf(status);
    // Only fills a gap: a status or condition that has a text of its own takes precedence, even
    // before the start.
    if (text.empty() && !tournament().config->hasStarted()) text = translate("tournaments", "hub.starts-later");
    statusObject->setActive(!text.empty());
    statusText->setText(text);
    statusColor->setColor(colorOf(status == NONE && isShutOut ? NOT_QUALIFIED : status));
    // Has to come after statusObject is switched above, because showRound hides it again while the
    // player is in a round.
    if (round) showRound(status);

    // The price and fee appear only for an offer to enter, so a player who continues a round sees
    // the continue button instead.
    const bool canEnter = offer.kind == RoundOffer::Kind::Enter && !isShutOut;
    price->node().setActive(canEnter);
    if (fee) fee->setActive(canEnter);
    if (canEnter) showEntryPrice(*price, offer.price.value_or(CurrencyPrice()));
    if (continueButton) continueButton->setActive(offer.kind == RoundOffer::Kind::Continue);
    // A player who missed the cut but may buy back in is not out yet, so the close button stays
    // hidden for them.
    const bool isOut = status == MISSED_CUT && offer.kind != RoundOffer::Kind::BuyBack;  // for good
    if (closeButton) closeButton->setActive(isOut);
}

// "Round 2 of 3" already says that the player is in the tournament, so the status is hidden while they play.
void TournamentHubRow::showRound(TournamentHubItemStatus status) {
    using enum TournamentHubItemStatus;
    const bool isPlaying = status == IN_PROGRESS || status == NEW_ROUND, isOver = status == SUBMITTED;
    round->setActive(isPlaying || isOver);
    rulesLabel->node().setActive(!isPlaying && !isOver);  // the flag needs their place
    if (!isPlaying && !isOver) return;
    if (isPlaying) statusObject->setActive(false);
    const auto& config = *tournament().config;
    const int stage = config.getActiveStageIndex(), stages = int(config.stages.size());
    roundLabel->setText(roundOf(config));
    const auto division = theirDivision(tournament());
    // An unknown division, or one with fewer stages, gives 0 holes; the test for holes > 0 below
    // then prevents a division by zero.
    const bool isKnown = division && stage < int(division->stages.size());
    const int holes = isKnown ? division->stages[std::size_t(stage)].numHoles() : 0;
    // A submitted round counts in full and a new one not at all. In the second of 3 stages with 9
    // of 18 holes played, stage is 1 and played is 0.5, so the bar stands at 1.5 / 3, one half.
    const float played = isOver ? 1 : status == IN_PROGRESS && holes > 0 ? float(holesPlayed) / float(holes) : 0;
    roundBar->setShareAtOnce((float(stage) + played) / float(stages));
}

// Loads the picture and the player's place. The row may show another tournament by the time they come.
void TournamentHubRow::UpdateDirtyData() {
    const auto shown = sharedData();
    if (const auto url = GolfUIUtil::getTournamentImage(tournament().config.get(), "button"))
        picture->setImageUrl(*url).ifPossible();
    auto& service = getService<TournamentServiceApi>();
    const auto entry = service.getUserTournamentEntry(tournament().id);
    // Each way through this method ends in OnUpdateComplete: here directly when there is no place
    // to load, and otherwise in finally, whether the request succeeds or fails.
    if (!entry || !tournament().config->hasStarted()) return OnUpdateComplete();
    service.getTournamentEntry(entry->tournamentInstanceId)
        .then(this,
              [this, shown](const std::optional<TournamentLeaderboard::Entry>& row) {
                  if (sharedData() != shown || !row) return;
                  // A missing rank becomes 0, which hides the badge.
                  showRank(row->rank.value_or(0));
                  holesPlayed = row->thruHole;
                  // Needed again because the round bar depends on the holes that have just
                  // arrived.
                  updateStatus();
              })
        .ifPossible()
        .finally(this, [this] { OnUpdateComplete(); });
}

void TournamentHubRow::showRank(int rank) {
    // Both limits are inclusive: rank 10 is gold, 11 and 50 are silver, and 51 is bronze. A rank
    // of 0 or less means that there is none to show.
    constexpr int lastGold = 10, lastSilver = 50;
    rankColor->node().setActive(rank > 0);
    if (rank <= 0) return;
    const auto& medal = GameColors::getThemeByName(rank <= lastGold     ? "gold"
                                                   : rank <= lastSilver ? "silver"
                                                                        : "bronze");
    rankText->setText(toOrdinal(rank));
    rankColor->setColor(medal.backgroundColor), rankColor->setOutline(4, medal.borderColor);
}

// --- the ways on from a row

// Takes a tournament off the player's list, until it is over.
class TournamentHideRowModalController final : public UIScreen {
public:
    struct LoadData {
        TournamentInfoPointer tournamentInfo;
    };

    // If the server cannot be told, the tournament still stays hidden here until the next start.
    void onConfirmHide() {
        auto& users = getService<UserServiceApi>();
        const User& user = player();
        // Only an id that was not in the set yet leads to an update and a redraw. The hub is
        // refreshed after the insertion, so that it sees the new id.
        if (loadData.tournamentInfo &&
            user.clientSettings->hiddenTournamentIds.insert(loadData.tournamentInfo->id).second) {
            users.updateClientSettings(user.clientSettings).ifPossible();
            const UIView* screen = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
            if (auto* hub = screen ? screen->node().get<TournamentHubScreenController>() : nullptr)
                hub->manuallyUpdateUI();
        }
        dismiss();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Data of another type leaves loadData empty, and confirming then does nothing but close
        // the modal.
        if (const auto* given = data.as<LoadData>()) loadData = *given;
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<TournamentHideRowModalController>& f) {
        f.inherit<UIScreen>();
        f.method("onConfirmHide", &TournamentHideRowModalController::onConfirmHide);
    }

private:
    LoadData loadData;
};
static const ComponentClass<TournamentHideRowModalController> tournamentHideRowClass(
    "TournamentHideRowModalController");
static constexpr Window<TournamentHideRowModalController::LoadData> tournamentHideRowModal{
    "Blueprints/Modals/Tournaments/TournamentHideRowModal"};

void TournamentHubRow::onClickTournament() {
    // The row must sit beneath a hub screen, which does the actual navigation.
    node().findAbove<TournamentHubScreenController>()->goToTournament(data()->entry.tournament);
}
void TournamentHubRow::onHideRowItem() { openWindow(tournamentHideRowModal, {data()->entry.tournament}); }

}
