/*
 * Shows one challenge: its missions, what its round is like, what it offers now, and the windows
 * opened from it. The base class lays the details of the round out in pages and brings its holes;
 * the derived screen adds the rows, buttons and rewards. beginLoad has to set the challenge and
 * division first, because the later methods dereference them. After that, entry() and offer() read
 * the present state on each call, and events lead back to updateEntryRelated or updateButtons,
 * which redraw from it. shownKind remembers the offer last drawn, so a ping can tell whether the
 * buttons are out of date.
 */
#include "features/tournaments/challenge/TournamentInfoVipScreenController.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/store/StoreUIUtil.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/challenge/TournamentMissionItem.h"
#include "features/tournaments/entry/RoundPreparation.h"
#include "features/tournaments/info/TournamentFacts.h"
#include "features/tournaments/info/TournamentWays.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

void TournamentInfoScreenGeneric::describe(Fields<TournamentInfoScreenGeneric>& f) {
    using S = TournamentInfoScreenGeneric;
    f.inherit<MenuScreen>();
    f.optional("detailsPerPage", &S::detailsPerPage), f.optional("detailsToDisplay", &S::detailsToDisplay);
    f("tournamentDetailsList", &S::tournamentDetailsList);
    f("tournamentDetailsPageBlueprint", &S::tournamentDetailsPageBlueprint);
    f("downloadPart", &S::downloadPart), f("downloadBar", &S::downloadBar);
    // These are pointers to virtual methods, so a tap bound here reaches the override of the
    // derived screen. That is why the derived describe doesn't register these five names again.
    f.method("onContinueButton", &S::onContinueButton), f.method("onRestartButton", &S::onRestartButton);
    f.method("onSponsorshipButton", &S::onSponsorshipButton), f.method("onLeaders", &S::onLeaders);
    f.method("onRulesRewards", &S::onRulesRewards);
}

void TournamentInfoScreenGeneric::setupWithTournamentDivision(std::shared_ptr<TournamentInfo> event,
                                                              DivisionOf<TournamentConfigItem> division) {
    // Both have to be set before the pages are built, as updateDivisionInfo dereferences the
    // config and the division.
    tournamentInfo = std::move(event), selectedDivision = std::move(division);
    updateDivisionInfo();
}

void TournamentInfoScreenGeneric::updateDivisionInfo() {
    std::vector<std::shared_ptr<SimpleBaseModel>> pages;
    std::shared_ptr<TournamentDetailsPageDataModel> page;
    for (const auto& wanted : detailsToDisplay) {
        // Starts a page when there is none yet or the last one is full. With detailsPerPage at 10,
        // 23 wanted details give pages of 10, 10 and 3. A value of 0 or less puts each detail on a
        // page of its own, and an empty detailsToDisplay gives no pages.
        if (!page || int(page->detailItems.size()) >= detailsPerPage)
            pages.push_back(
                page = std::make_shared<TournamentDetailsPageDataModel>(tournamentDetailsPageBlueprint->name()));
        auto fact = factOf(wanted.type, *tournamentInfo->config, *selectedDivision, selectedDivision->stages.at(0));
        // An image set on the screen wins over the one that came with the fact; an empty one
        // leaves the fact's own image in place.
        if (!wanted.image.empty()) fact.image = wanted.image;
        page->detailItems.push_back({std::move(fact)});
    }
    tournamentDetailsList->data.ResetItems(std::move(pages));
}

// Brings the holes of the first stage only, the same stage that the details describe. The bar and
// its part are handed over to show the progress.
Promise<> TournamentInfoScreenGeneric::downloadCourseIfNeeded() {
    return bringHoles(selectedDivision->stages.at(0), *downloadBar, *downloadPart);
}

// What the screen shows. TournamentInfoVipEntry.cpp has the way into a try.
static const ComponentClass<TournamentInfoVipScreenController> tournamentInfoVipClass(
    "TournamentInfoVipScreenController");

void TournamentInfoVipScreenController::describe(Fields<TournamentInfoVipScreenController>& f) {
    using S = TournamentInfoVipScreenController;
    f.inherit<TournamentInfoScreenGeneric>();
    f("header", &S::header), f("drawer", &S::drawer), f("tournamentChallengesList", &S::tournamentChallengesList);
    f("tournamentChallengeBlueprint", &S::tournamentChallengeBlueprint);
    f("missionsPage", &S::missionsPage), f("roundPage", &S::roundPage), f("actionRow", &S::actionRow);
    f("continueButton", &S::continueButton), f("restartButton", &S::restartButton), f("scorecardBtn", &S::scorecardBtn);
    f("continueLabel", &S::continueLabel), f("restartLabel", &S::restartLabel);
    f("priceButton", &S::priceButton), f("sponsorshipButton", &S::sponsorshipButton);
    f.method("showTab", &S::showTab), f.method("onVipHistoryBtn", &S::onVipHistoryBtn);
    f.method("onSpectateButton", &S::onSpectateButton);
    f.method("onHeaderScorecardBtn", &S::onHeaderScorecardBtn);
}

// --- coming and going

void TournamentInfoVipScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                  const ViewData& restoreState) {
    const auto* given = data.as<TournamentInfoVipLoadData>();
    const auto event = TournamentUtils::getTournamentOf(given ? given->challenge : nullptr);
    // Leaves before the fields are set and before an event is heard, so a failed load has no
    // half-filled screen to redraw.
    if (!event) throw NonFatalException("There is no challenge to show");
    challenge = given->challenge;
    // Takes the first division of the config, which therefore must have at least one. This comes
    // before updateEntryRelated, which reads the stage of the selected division.
    setupWithTournamentDivision(event, {event->config, event->config->divisions.front().divisionType});
    updateEntryRelated();
    hear<ChallengeUserDataUpdatedEvent>(this, [this](const auto&) { updateEntryRelated(); });
    hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const auto&) { updateEntryRelated(); });
    // An offer can change with time alone, without an event about the entry or the rewards.
    // Comparing the kind with the one last drawn keeps the ping from setting texts and prices
    // again when the kind is the same.
    hear<PeriodicPingEvent>(this, [this](const auto&) {
        if (offer().kind != shownKind) updateButtons();
    });
    AnalyticsUtils::post("enter-menu", {{"MENU", "CHALLENGE"}});
    TournamentInfoScreenGeneric::beginLoad(loadPromise, data, restoreState);
}

// --- what there is

std::optional<ChallengeEntry> TournamentInfoVipScreenController::entry() const {
    // Asked anew on each call and not kept, so two calls around an update can differ. A method
    // that needs one consistent attempt should hold the result in a local, as the callers here do.
    // It is empty when there is no active entry.
    return getService<ChallengeServiceApi>().getActiveUserChallengeEntry(challenge->id);
}

ChallengeOffer TournamentInfoVipScreenController::offer() const { return ChallengeOffer::of(*challenge, player()); }

// Redraws what depends on the player's progress. The rows are built again and not patched: each
// gets a copy of its mission and a reference to this screen, through which it asks for the entry
// and its grant when it is shown.
void TournamentInfoVipScreenController::updateEntryRelated() {
    header->setup(challenge);
    drawer->setup(challenge, getSelectedDivision()->stages.at(0).holeInfo);
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    for (const auto& mission : challenge->missions)
        rows.push_back(
            std::make_shared<TournamentChallengeItemDataModel>(tournamentChallengeBlueprint->name(), mission, *this));
    tournamentChallengesList->data.ResetItems(std::move(rows));
    updateButtons();
}

void TournamentInfoVipScreenController::updateButtons() {
    const ChallengeOffer now = offer();
    // Has to be stored with each drawing, since the ping compares against it. Were it left old,
    // each ping would draw the buttons again.
    shownKind = now.kind;
    showOffer(now);
    const auto attempt = entry();
    // The same three conditions as in onHeaderScorecardBtn; keep the two in step, or the button
    // will look usable and do nothing.
    scorecardBtn->setInteractable(attempt && attempt->bestScorecard && !attempt->bestScorecard->holeScores.empty());
}

// The flag button continues an attempt, begins the next one, or enters for free. An entry that costs something has
// buttons with its price instead.
void TournamentInfoVipScreenController::showOffer(const ChallengeOffer& now) {
    using enum ChallengeOffer::Kind;
    // Only an Enter that isn't free counts as sold. It swaps the flag button for the action row
    // with the prices; Continue and Again keep the flag button, and Closed shows neither.
    const bool isSold = now.kind == Enter && !now.isFree;
    continueButton->node().setActive(now.kind != Closed && !isSold);
    restartButton->node().setActive(now.kind == Continue);
    actionRow->setActive(isSold);
    // The attempt is counted up by one because the label names the try to come: attempt 1 of 3
    // gives next 2 and max 3. The text is used only for Again.
    const std::string again =
        translate("tournaments", "vip.message-tries",
                  {{"next", std::to_string(now.attempt + 1)}, {"max", std::to_string(now.attempts)}});
    continueLabel->setText(now.kind == Continue ? translate("common", "continue")
                           : now.kind == Again  ? again
                                                : translate("tournaments", "play-round"));
    restartLabel->setText(translate("tournaments", "restart"));
    // Price and tickets are independent, so a sold entry can show either button or both. Each also
    // needs isSold, because the offer may carry a price while another kind is shown.
    priceButton->node().setActive(isSold && now.price.has_value());
    sponsorshipButton->node().setActive(isSold && now.tickets.has_value());
    if (now.tickets) sponsorshipButton->setCosts({*now.tickets});
    // Without a price the button was hidden above, so what it last showed can stay.
    if (!now.price) return;
    if (now.price->currency != CurrencyType::RealMoney) return priceButton->setCosts({*now.price});
    // Real money goes through a store item that is looked up by the price, and the button takes
    // its text from that item. When none is found, the button stays visible with a placeholder but
    // can't be tapped. Other currencies have returned above with their costs set directly.
    const auto token = TournamentUtils::getChallengeTokenStoreItem(now.price->price);
    priceButton->setWord(token ? StoreUIUtil::getStoreItemButtonText(*token) : "???");
    priceButton->node().getOrAdd<Button>().setInteractable(token != nullptr);
}

// Tab 0 is the missions; any other number shows the round, so exactly one of the two pages is
// active.
void TournamentInfoVipScreenController::showTab(int tab) {
    missionsPage->setActive(tab == 0);
    roundPage->setActive(tab != 0);
}

// --- rewards

std::shared_ptr<const ChallengeRewardGrant> TournamentInfoVipScreenController::grantOf(
    const ChallengeMission& mission) const {
    for (const auto& grant : player().rewards->rewardsToClaim) {
        // The list holds grants of several kinds. The cast gives null for the others, which are
        // skipped. Both ids have to match, so that a grant from another challenge isn't taken for
        // this one. The first match wins, and the shared pointer keeps the grant alive for the row
        // that stores it.
        const auto its = std::dynamic_pointer_cast<const ChallengeRewardGrant>(grant);
        if (its && its->challengeRewardDefn.challengeId == challenge->id &&
            its->challengeRewardDefn.missionId == mission.missionId)
            return its;
    }
    return nullptr;
}

// Shows the rows again even after a failure: the player can try again to claim what still waits.
void TournamentInfoVipScreenController::claim(const ChallengeMission& mission, const ChallengeRewardGrant& grant) {
    // A second tap while a bag is being opened does nothing, so the same grant isn't claimed twice
    // from here.
    if (opening.isUnderWay()) return;
    OpenMysteryRewardsLoadData window{
        .mysteryBagType = BagType::special, .locationOpened = "tournament-challenge", .rewardSource = "challenge-item"};
    const auto reward = getService<RewardServiceApi>().rewardItemFromRewardId(mission.rewardId);
    // The pin pack look is only for a reward that has pin packs and no club packs; a mixed reward
    // keeps the default. The metadata comes afterwards and so has the last word on the type and
    // image of the bag.
    if (reward && !reward->pinPackIds.empty() && reward->clubPackIds.empty()) window.storeItemType = "pinPack";
    if (mission.metadata && mission.metadata->bagType) window.mysteryBagType = mission.metadata->bagType;
    if (mission.metadata) window.bagImageUrl = mission.metadata->overrideBagImage;
    opening
        .open("CLAIM_MISSION_LOCK", window,
              [id = grant.grantId] {
                  return getService<RewardServiceApi>()
                      .claimGlobalRewardGrants({id}, GrantReason::challengeComplete)
                      .then([](const std::vector<ClaimedRewardGrant>& claimed) {
                          // The window wants the plain items, so each claimed grant is reduced to
                          // what it paid, in the order of the answer.
                          BagOpening::Rewards things;
                          for (auto& each : claimed) things.push_back(each.rewardedItem);
                          return things;
                      });
              })
        .catchError([](const Failure&) { return false; })
        .then(this, [this](bool) { updateEntryRelated(); });
}

// --- windows

void TournamentInfoVipScreenController::onLeaders() { openWindow(challengeLeadersModal, {challenge}); }
void TournamentInfoVipScreenController::onVipHistoryBtn() { openWindow(vipTournamentHistory); }
void TournamentInfoVipScreenController::onRulesRewards() {
    // The text of the rules is found by the id of the challenge: an id of "abc" reads the key
    // "help.abc". A new challenge therefore needs a text under its own id.
    UIManager::instance()->openGenericPopup(translate("tournaments", "vip.rules.title"),
                                            translate("tournaments", "help." + challenge->id));
}

void TournamentInfoVipScreenController::onSpectateButton() {
    // The order of the checks decides what a tap means. A video, if one opens, ends the matter; an
    // open drawer is closed, even while a round is being entered; only then is the film brought.
    if (drawer->openVideo()) return;
    if (drawer->isOpen()) return drawer->close();
    // The exchange sets the flag and tells its old value in one step, so a second tap during the
    // download stops here. It stands after the other test on purpose: when enteringEvent is true
    // it isn't run, and the flag isn't left set with nobody to clear it.
    if (enteringEvent || std::exchange(isBringingFilm, true)) return;
    // The holes must be there before the drawer shows them. The catch belongs to show() alone,
    // because the player has already been told of a failed download. The flag is cleared at the
    // end either way, or the button would stay dead after one failure.
    downloadCourseIfNeeded()
        .then(this, [this] { return drawer->show().catchError(tellFailure); })
        .orTold()
        .finally(this, [this] { isBringingFilm = false; });
}

void TournamentInfoVipScreenController::onHeaderScorecardBtn() {
    const auto attempt = entry();
    // Checked again although the button is disabled in this case: the entry is read anew and may
    // differ from the one the button was drawn with. The hole index below also relies on at least
    // one score.
    if (!attempt || !attempt->bestScorecard || attempt->bestScorecard->holeScores.empty()) return;
    StandingsScorecardLoadData window;
    window.defaultView = PauseLoadData::Option::VIEW_SCORECARD;
    window.forceHideHeaderAndButtons = true;
    window.tournamentId = challenge->id;
    window.tournamentConfig = tournamentInfo->config;
    window.scorecardViewLoadData =
        ScorecardLoadData{.currentHoleIndex = int(attempt->bestScorecard->holeScores.size()) - 1,
                          .userId = getService<UserServiceApi>().getUserId().value_or(""),
                          .scorecard = *attempt->bestScorecard,
                          .divisionConfig = getSelectedDivision(),
                          .tournamentConfig = tournamentInfo->config,
                          .tournamentId = challenge->id};
    openWindow(standingsScorecardModal, window);
}

}
