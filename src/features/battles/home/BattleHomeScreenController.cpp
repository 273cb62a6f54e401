/*
 * Shows the scheduled battles of one division and keeps them current. Each schedule event replaces
 * the list, picks a division if none is chosen yet, and the first one also resolves the promise
 * that loading waits for. Once loaded, a periodic ping calls updateUI, which refreshes the header
 * and banners and sets new rows only when their keys differ from shownTemplates. The first prize
 * comes separately from the service and is dropped if the player has changed the division by then.
 */
#include "features/battles/home/BattleHomeScreenController.h"

#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/battles/home/BattleRewardsController.h"
#include "features/social/FriendWindows.h"
#include "features/store/StoreUIUtil.h"
#include "net/PeriodicPing.h"
#include "presentation/audio/RadioManager.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<BattleHomeScreenController> battleHomeScreenClass("BattleHomeScreenController");

void BattleHomeScreenController::describe(Fields<BattleHomeScreenController>& f) {
    using S = BattleHomeScreenController;
    f.inherit<MenuScreen>();
    f("divisionPart", &S::divisionPart), f("noBattles", &S::noBattles), f("downloadPart", &S::downloadPart);
    f("headerDivisionIcon", &S::headerDivisionIcon), f("divisionTabs", &S::divisionTabs);
    f("headerInfoPart", &S::headerInfoPart), f("headerInfoField", &S::headerInfoField);
    f("banners", &S::banners), f("events", &S::events), f("downloadBar", &S::downloadBar);
    f.method("onRulesRewards", &S::onRulesRewards), f.method("onLeaders", &S::onLeaders);
    f.method("onWallOfFame", &S::onWallOfFame);
}

void BattleHomeScreenController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                           const ViewData& restoreState) {
    if (auto* radio = RadioManager::instance()) radio->stopRadio();
    road.setup(*downloadBar, *downloadPart);
    // Both callbacks are in place before the channel is set, so banners that come with the channel
    // can already use them.
    banners->open = [this](const EventMessageItem& message) { openAnnounced(message); };
    banners->isLeft = [this](const EventMessageItem& message) {  // the host may have called it off
        return std::ranges::any_of(scheduledBattles,
                                   [&](auto& battle) { return isEventOf(battle->id, message.linkedId); });
    };
    banners->setChannel(MessageItem::channel_battle);
    divisionTabs->onValueChanged.subscribe(this, [this](int index) { handleDivisionSelected(index); });
    // The promise has to exist before the schedule is listened for. A schedule handled earlier
    // would find nothing to resolve, and loading would go on waiting for the next one.
    getBattleInfoPromise.emplace("the schedule of battles");
    addLoadDependency(*getBattleInfoPromise);
    hear<BattleScheduleUpdatedEvent>(this, [this](const BattleScheduleUpdatedEvent& event) { handleSchedule(event); });
    MenuScreen::beginLoad(loadPromise, data, restoreState);
}

void BattleHomeScreenController::afterLoad() {
    MenuScreen::afterLoad();
    // The ping is heard only after loading. Until then the schedule events alone fill the screen.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateUI(); });
    bringBackChallenges();
}

void BattleHomeScreenController::handleSchedule(const BattleScheduleUpdatedEvent& event) {
    // An event without a schedule empties the list; the former battles are not kept.
    scheduledBattles = event.scheduledBattles ? *event.scheduledBattles : BattleScheduleUpdatedEvent::Schedule();
    // From here on each battle in the list has its config, which is why the other methods use it
    // without a check.
    std::erase_if(scheduledBattles, [](auto& battle) { return !battle->config; });
    // If no division could be chosen, the selection stays empty and the next schedule tries again.
    // A choice once made is kept through later schedules.
    if (!selectedDivision) chooseDivision();
    updateUI();
    // When updateUI finds the same keys it leaves the rows alone, and they would go on showing the
    // old battle objects. This must come after it, so that it works on the rows that stay.
    fillRowsAgain();
    askForFirstPrize();
    // The promise is taken out of the field before it is resolved, so a later schedule cannot
    // resolve it a second time.
    if (const auto first = std::exchange(getBattleInfoPromise, std::nullopt)) first->resolve();
}

// --- the division

// Chooses the division in which the player is already. Else it is the highest that the player may enter, or the first
// one when all are above that.
void BattleHomeScreenController::chooseDivision() {
    const auto& service = getService<BattleServiceApi>();
    const auto divisions = service.getEligibleDivisions();
    divisionPart->setActive(!divisions.empty());
    if (divisions.empty()) return;
    // Only the battle of the first division is asked for an entry. An entry in another battle does
    // not influence the choice.
    const auto entry = service.getUserBattleEntry(divisions.front().config->id);
    const DivisionType wanted = entry ? entry->division : service.getMaxEligibleDivision();
    std::vector<std::string> names;
    int chosen = 0;
    for (const BattleDivision& division : divisions) {
        // The last division that is not above the wanted one wins, which relies on the list going
        // upwards. With divisions 1, 2, 3 and 2 wanted, the choice moves from index 0 to 1 and
        // stays there. If all are above, it remains 0.
        if (division->divisionType <= wanted) chosen = int(names.size());
        names.push_back(translate("tournaments", "label-division-info", {{"division", division->getName()}}));
    }
    divisionTabs->setOptions(names, chosen);
    // The choice is applied here directly, so it takes effect whether or not setOptions reports
    // it.
    handleDivisionSelected(chosen);
}

void BattleHomeScreenController::handleDivisionSelected(int index) {
    const auto divisions = getService<BattleServiceApi>().getEligibleDivisions();
    // The list is fetched anew and may be shorter than the one the tabs were filled from, so the
    // index is checked against it.
    if (index < 0 || index >= std::ssize(divisions)) return;
    // The division itself is kept, not its index, so the choice still holds when the list of
    // divisions changes.
    selectedDivision = divisions[std::size_t(index)]->divisionType;
    headerDivisionIcon->setResourceImageDefaultOnFail("Images/divisions/type_" +
                                                      std::string(enumText(*selectedDivision)));
    // The keys hold the battle but not the division, so two divisions can have equal keys. Without
    // clearing them, updateUI would take the rows of the former division for the right ones.
    shownTemplates.clear();
    // The known prize belongs to the former division. It has to go before updateUI, or the header
    // would show it for the new one.
    firstPrize.clear();
    updateUI();
    askForFirstPrize();
}

// The schedule leaves out what there is to win: it comes a little later.
void BattleHomeScreenController::askForFirstPrize() {
    if (scheduledBattles.empty() || !selectedDivision) return;
    auto& service = getService<BattleServiceApi>();
    service.getBattleRewardsAndUpdateConfigIfNeeded(scheduledBattles.front()->id)
        .then(this,
              [this, &service, type = *selectedDivision](const std::shared_ptr<const BattleConfig>& battle) {
                  const auto rewards = service.getCachedBattleRewards(*battle, type);
                  // The answer may come after another tab was chosen, so the division asked for is
                  // compared with the present one. A first rank without coins gives no line
                  // either.
                  if (selectedDivision != type || !rewards || rewards->empty() || rewards->front().coins < 1) return;
                  const std::string coins = toBigRounded(rewards->front().coins, NumberFormat::Thousands) + " " +
                                            StoreUIUtil::getSpriteTagByCurrencyType(CurrencyType::Virtual, false);
                  firstPrize = translate("battle", "header-info-coins", {{"amount", coins}});
                  // Only the header depends on the prize, so the rows are left alone.
                  showHeaderInfo(battlesToShow());
              })
        .ifPossible();
}

// Whether a battle is in this state, and the player can play it: they are not out of it, and their leagues open it.
static bool isFor(const BattleDivision& battle, BattleEventState wanted) {
    if (stateOf(battle) != wanted) return false;
    // JOINABLE looks only at the battle and the entry, so the player's league has to be checked
    // here.
    if (wanted == BattleEventState::JOINABLE) return !isOutOfReach(battle);
    // JOINED also covers a player who has been eliminated while the battle runs on. Such a battle
    // must not count as being played.
    return wanted != BattleEventState::JOINED || !isOutOf(*battle.config);
}

// Says that the player is in one of these battles, or which league opens them. Otherwise the first prize and the time
// to join take turns.
void BattleHomeScreenController::showHeaderInfo(const std::vector<BattleDivision>& battles) {
    using enum BattleEventState;
    const bool isPlaying = std::ranges::any_of(battles, [](auto& battle) { return isFor(battle, JOINED); });
    const bool isWaiting =
        std::ranges::any_of(battles, [](auto& battle) { return isFor(battle, JOINED_WAITING_FOR_START); });
    std::vector<std::string> lines;
    if (isPlaying || isWaiting) {
        // Playing goes before waiting when both are true for different battles.
        lines = {translate("battle", isPlaying ? "widget-playing" : "header-info-waiting")};
    } else if (!battles.empty() && isOutOfReach(battles.front())) {
        // The first battle can answer for all of them: they share the chosen division, and reach
        // depends on the division alone.
        lines = {BattleFacts::wayThere(battles.front())};
    } else if (!battles.empty()) {
        // The cast cuts off seconds, so a join time of 90 seconds is shown as 1 minute.
        const auto minutes = std::chrono::duration_cast<std::chrono::minutes>(battles.front().config->joinDuration);
        if (!firstPrize.empty()) lines.push_back(firstPrize);
        lines.push_back(translate("battle", "header-info-time", {{"time", std::to_string(minutes.count())}}));
    }
    // Without battles there are no lines, and the whole part is hidden.
    headerInfoPart->setActive(!lines.empty());
    Label& line = *headerInfoField->node().get<Label>();  // it may be fading
    // The colour takes over the label's present alpha. A plain colour would make a line that is
    // fading jump to another opacity.
    line.setColor((isPlaying || isWaiting ? Palette::litMown : Palette::cream).withAlpha(line.alpha()));
    headerInfoField->show(std::move(lines));
}

// --- the battles

// The battle that is next for the player: the one being played, else the one waited for, else the first open one.
static int nextOf(const std::vector<BattleDivision>& battles) {
    using enum BattleEventState;
    // The states form the outer loop, so a battle being played wins even when an open one stands
    // before it. For an open battle followed by a played one the result is 1, not 0. When nothing
    // fits it is -1, which matches no row.
    for (const BattleEventState wanted : {JOINED, JOINED_WAITING_FOR_START, JOINABLE})
        for (int i = 0; i < int(battles.size()); ++i)
            if (isFor(battles[std::size_t(i)], wanted)) return i;
    return -1;
}

std::vector<BattleDivision> BattleHomeScreenController::battlesToShow() const {
    std::vector<BattleDivision> battles;
    // Without a chosen division the list is empty, and a battle that does not offer the chosen one
    // is left out.
    if (selectedDivision)
        for (const BattleInfoPointer& battle : scheduledBattles)
            if (BattleDivision division(battle->config, *selectedDivision); division) battles.push_back(division);
    return battles;
}

void BattleHomeScreenController::updateUI() {
    const std::vector<BattleDivision> battles = battlesToShow();
    noBattles->setActive(battles.empty());
    banners->updateBannerItems();
    showHeaderInfo(battles);
    const int next = nextOf(battles);
    BattleEventList::Data rows;
    std::vector<std::string> templates;
    for (int i = 0; i < int(battles.size()); ++i) {
        using enum BattleEventItemData::Size;
        // At most one row is large: the battle that is next for the player.
        rows.push_back(std::make_shared<BattleEventItemData>(battles[std::size_t(i)], i == next ? Large : Small));
        // The key joins the template and the battle, and the keys keep the order of the rows. A
        // new template, another battle or another order therefore leads to new rows, while a mere
        // change of time does not.
        templates.push_back(rows.back()->templateName + battles[std::size_t(i)].config->id);
    }
    if (templates == shownTemplates) return;  // each row follows the clock by itself
    shownTemplates = std::move(templates);
    events->setData(std::move(rows));
}

// Each schedule brings the battles as new objects. The rows stay where they are: a finger may lie on one.
void BattleHomeScreenController::fillRowsAgain() {
    for (const auto& row : events->getData()) {
        const auto battle = std::ranges::find(scheduledBattles, row->division.config->id, &BattleInfo::id);
        // A row whose battle has left the schedule keeps its old data.
        if (battle == scheduledBattles.end()) continue;
        // The division can be read without a check, because rows are only made once one has been
        // chosen.
        row->division = {(*battle)->config, *selectedDivision};
        // The data is renewed for each row found, but only one that has a view at the moment needs
        // to be set up again.
        if (auto* shown = events->rowOf(*row)) shown->Setup(row);
    }
}

// Of a series, that is the battle which is next for the player, else the one that begins next.
void BattleHomeScreenController::openAnnounced(const EventMessageItem& message) {
    std::vector<BattleDivision> announced = battlesToShow();
    // Only the battles of the chosen division are searched. One that is announced but not held in
    // it ends in the alert below.
    std::erase_if(announced, [&](auto& battle) { return !isEventOf(battle.config->id, message.linkedId); });
    if (!announced.empty()) {
        const int next = nextOf(announced);
        return enter(next < 0 ? announced.back() : announced[std::size_t(next)]);
    }
    UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                            translate("battle", "home.header-inactive-body"));
}

// --- its windows

void BattleHomeScreenController::onRulesRewards() {
    BattleRulesRewardsLoadData window;
    // With no battle or no division the window opens all the same, and its division stays empty.
    if (!scheduledBattles.empty() && selectedDivision)
        window.division = {scheduledBattles.front()->config, *selectedDivision};
    openWindow(battleRulesRewardsModal, window);
}
void BattleHomeScreenController::onLeaders() { openWindow(battleLeadersModal); }
void BattleHomeScreenController::onWallOfFame() { openWindow(battleWallOfFameModal); }

}
