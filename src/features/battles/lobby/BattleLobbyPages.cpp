/*
 * Fills the lobby's pages: a table of the waiting players, and the balls they use beside the
 * player's own gear. Both parts listen to the same lobby event, keep their share of its data and
 * redraw from that, so a change of sorting or of ball needs no new event. Each drops events for
 * battles other than the one given to setup(). The table also keeps a separate row for the player,
 * shown when the list can't be relied on to have that row in view.
 */
#include "features/battles/lobby/BattleLobbyPages.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BattleStagingLeadersListItem> battleStagingRowClass("BattleStagingLeadersListItem");
static const ComponentClass<BattleStagingLeadersList> battleStagingListClass("BattleStagingLeadersList");
static const ComponentClass<BattleLobbyPlayers> battleLobbyPlayersClass("BattleLobbyPlayers");

// Passed to showPlayer() with each row, in the list and in the player's own row alike.
static constexpr int longestLobbyName = 14;

// --- a row

void BattleStagingLeadersListItem::describe(Fields<BattleStagingLeadersListItem>& f) {
    using Row = BattleStagingLeadersListItem;
    f("userRowHighlight", &Row::userRowHighlight), f("rankField", &Row::rankField);
    f("userNameField", &Row::userNameField), f("winsField", &Row::winsField), f("coinField", &Row::coinField);
    f("profilePicController", &Row::profilePic);
}

void BattleStagingLeadersListItem::UpdateImmediateData() {
    const auto& row = *data();
    userRowHighlight->setColor(row.isUserRow ? Palette::dew : Palette::cream);
    // Ranks count from 1. A 0 stands for a player who is not among the leaders, and shows as
    // dashes.
    rankField->setText(row.rank < 1 ? "--" : toOrdinal(row.rank, NumberFormat::Thousands));
    coinField->setText(toBigRounded(row.coins, NumberFormat::Thousands));
    winsField->setText(toText(row.wins, NumberFormat::Thousands));
    showPlayer(row.userId, longestLobbyName);
}

// --- all of them

void BattleLobbyPlayers::describe(Fields<BattleLobbyPlayers>& f) {
    using C = BattleLobbyPlayers;
    f("sortTypeLabel", &C::sortTypeLabel), f("arrowUp", &C::arrowUp), f("arrowDown", &C::arrowDown);
    f("leadersList", &C::leadersList), f("localPlayerRow", &C::localPlayerRow), f("ownPlace", &C::ownPlace);
    f("nobodyYet", &C::nobodyYet);
    f.method("onChangeSortType", &C::onChangeSortType), f.method("onChangeSortOrder", &C::onChangeSortOrder);
}

void BattleLobbyPlayers::created() {
    hear<BattleUpdateLobbyEvent>(this, [this](const BattleUpdateLobbyEvent& event) {
        if (event.battleId != battleId) return;
        // Both lists are kept, so that switching the sorting can use the other one at once.
        coins = event.coinLeaders, finalRounds = event.finalRoundsLeaders;
        updateLobbyUI();
    });
}

void BattleLobbyPlayers::setup(const std::string& newBattleId) {
    battleId = newBattleId;
    updateLobbyUI();
}

// Decides whether the player's own row is needed below the list. It is when the player is not
// listed, or when the list is too long to be seen whole.
void BattleLobbyPlayers::update() {
    const float below = ownPlace->isActive() ? Element::of(*ownPlace)->height() : 0;
    // The height of the own row is added while it is visible, so the test measures the same room
    // either way. With a view of 500, a row of 80 and a list of 550, the room is 580 and the row
    // goes away. Without the sum, 550 would exceed 500 with the row and fit 580 without it, and
    // the row would flicker.
    const float room = Element::of(leadersList->scrollRect()->node())->height() + below;
    ownPlace->setActive(!isListed || leadersList->rectTransform().height() > room);
}

void BattleLobbyPlayers::showLocalPlayerRow(int rank) {
    const User& user = player();
    auto own = std::make_shared<BattleStagingLeadersListItemData>();
    own->userId = user.id, own->rank = rank, own->isUserRow = true;
    // These totals come from the player's own data and not from the lobby event, so the row has
    // figures even when the player is not listed.
    own->coins = user.battleUserData->getTotalCoinsWon();
    own->wins = user.battleUserData->getTotalFinalRounds();
    localPlayerRow->Setup(own);
}

void BattleLobbyPlayers::updateLobbyUI() {
    // Sorting works on a copy, which leaves the stored list in the order it arrived in.
    auto leaders = sortByCoins ? coins : finalRounds;
    const auto figureOf = [this](const BattleLobbyLeader& leader) {
        return sortByCoins ? leader.coins : std::int64_t(leader.finalRounds);
    };
    // Highest first. Players with equal figures keep the event's order and still get different
    // ranks.
    std::ranges::stable_sort(leaders, std::greater(), figureOf);
    sortTypeLabel->setText(translate("battle", sortByCoins ? "lobby.coins" : "lobby.final-rounds"));
    BattleStagingLeadersList::Data rows;
    int ownRank = 0;
    // Ranks are given while the best is in front: coins of 50, 90 and 70 become 90 as first, 70 as
    // second and 50 as third.
    for (int rank = 1; const BattleLobbyLeader& leader : leaders) {
        const auto& row = rows.emplace_back(std::make_shared<BattleStagingLeadersListItemData>());
        row->userId = leader.userId, row->coins = leader.coins, row->wins = leader.finalRounds;
        row->rank = rank++, row->isUserRow = leader.userId == player().id;
        if (row->isUserRow) ownRank = row->rank;
    }
    // Read by update() to decide about the own row.
    isListed = ownRank > 0;
    showLocalPlayerRow(ownRank);
    // Turning the rows round after ranking keeps each rank with its player: the example then reads
    // third, second, first from the top.
    if (!isAscending) std::ranges::reverse(rows);
    // Must come before setData(), since the rows are moved away there.
    nobodyYet->setActive(rows.empty());
    leadersList->setData(std::move(rows));
}

void BattleLobbyPlayers::onChangeSortType() {
    sortByCoins = !sortByCoins;
    updateLobbyUI();
}
void BattleLobbyPlayers::onChangeSortOrder() {
    isAscending = !isAscending;
    arrowUp->setAlpha(isAscending ? 1 : 0.5f);
    arrowDown->setAlpha(isAscending ? 0.5f : 1);
}

static const ComponentClass<BattlePopularGearItem> battlePopularGearClass("BattlePopularGearItem");
static const ComponentClass<BattleLobbyGear> battleLobbyGearClass("BattleLobbyGear");

// The factor 100.0 makes the division a floating one; whole numbers would give 0 for any part
// smaller than the whole. So 2 of 3 gives 67.
static int shareInPercent(int part, int all) { return all < 1 ? 0 : int(std::lround(100.0 * part / all)); }

// --- a ball

void BattlePopularGearItem::describe(Fields<BattlePopularGearItem>& f) {
    f("percentage", &BattlePopularGearItem::percentage), f("gearImage", &BattlePopularGearItem::gearImage);
}
void BattlePopularGearItem::setData(int players, const std::string& ballId, int totalPlayers) {
    percentage->setText(inPercent(std::to_string(shareInPercent(players, totalPlayers))));
    // The place may have been emptied by setDefault() before, so its image is switched on again.
    gearImage->node().setActive(true);
    GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, gearImage.get());
}
void BattlePopularGearItem::setDefault() {
    percentage->setText("-");
    gearImage->node().setActive(false);
}

// --- all of it

void BattleLobbyGear::describe(Fields<BattleLobbyGear>& f) {
    using C = BattleLobbyGear;
    f("popularPart", &C::popularPart), f("popularGear", &C::popularGear), f("gearInfo", &C::gearInfo);
    f("pinGearInfo", &C::pinGearInfo), f("pinImages", &C::pinImages);
    f("userGolfBall", &C::userGolfBall), f("overview", &C::overview), f("bag", &C::bag), f("bags", &C::bags);
    f("ballBag", &C::ballBag), f("pinBag", &C::pinBag);
    f.method("onSwapBall", &C::onSwapBall), f.method("onSwapPin", &C::onSwapPin);
    f.method("onHideBag", &C::onHideBag);
}

void BattleLobbyGear::created() {
    hear<BattleUpdateLobbyEvent>(this, [this](const BattleUpdateLobbyEvent& event) {
        if (event.battleId != battleId) return;
        // The new counts replace the old ones whole, so a ball that nobody uses any more drops
        // out.
        balls = event.topBalls;
        updateLobbyUI();
        // Stands after the test for the battle, so an event for another lobby does not use up the
        // flag.
        if (std::exchange(hasNewBall, false)) UISounds::playSfx("Golf_UI_Royale_MostPopular");
    });
    hear<InventoryBallSelectedEvent>(this, [this](const InventoryBallSelectedEvent&) { showOwnBall(); });
    hear<InventoryPinSelectedEvent>(
        this, [this](const InventoryPinSelectedEvent& event) { showOwnPins(event.inventoryPins); });
}

// Redraws at once from the counts at hand, without waiting for the next event.
void BattleLobbyGear::setup(const std::string& newBattleId) {
    battleId = newBattleId;
    updateLobbyUI();
}

// When the player has chosen another ball, the bag has done its work and closes.
void BattleLobbyGear::showOwnBall() {
    const std::string before = std::exchange(selectedBallId, player().inventory->selectedBag().selectedBallId);
    // The event may also come when the same ball is chosen again; the bag then stays open and
    // nothing is redrawn.
    if (before == selectedBallId) return;
    GolfUIUtil::loadBallImageSetDefaultOnFail(selectedBallId, userGolfBall.get());
    // The line about the player's ball depends on the choice as well as on the counts, so it is
    // worked out again here.
    updateLobbyUI();
    if (before.empty()) return;
    hasNewBall = true;
    closeBag();
    UISounds::playSfx("Golf_UI_Royale_SelectBallFromMenu");
}

void BattleLobbyGear::showOwnPins(const std::vector<std::shared_ptr<InventoryPin>>& slots) {
    // Counts the pins that got an image, and is at the same time the index of the next free image.
    std::size_t worn = 0;
    for (const auto& pin : slots) {
        if (!pin || worn == pinImages.size()) continue;
        WebImage& image = *pinImages[worn++];
        image.node().setActive(pin->config != nullptr);
        if (pin->config) GolfUIUtil::showPinImage(*pin->config, image);
    }
    // Images left over from a larger set of pins are hidden: with three images and one pin worn,
    // the last two go.
    for (std::size_t i = worn; i < pinImages.size(); ++i) pinImages[i]->node().setActive(false);
    pinGearInfo->setText(translate("battle", "lobby.gear.pins", {{"val", std::to_string(worn)}}));
}

void BattleLobbyGear::updateLobbyUI() {
    std::vector<std::pair<std::string, int>> popular(balls.begin(), balls.end());
    std::ranges::stable_sort(popular, std::greater(), [](const auto& ball) { return ball.second; });
    int total = 0;
    // The total covers each counted ball, not just those that fit on the page, so the visible
    // shares may add up to less than 100.
    for (const auto& [id, players] : popular) total += players;
    for (std::size_t i = 0; i < popularGear.size(); ++i)
        if (i < popular.size())
            popularGear[i]->setData(popular[i].second, popular[i].first, total);
        else
            popularGear[i]->setDefault();
    // With nobody counted there is no share worth showing, so both parts are hidden, though their
    // texts are still set.
    popularPart->setActive(total > 0);
    gearInfo->node().setActive(total > 0);
    // The player's ball may be too new for the counts. It is then reckoned as one user: with 8
    // players counted, 1 of 8 is 12.5 and shows as 13 percent.
    const int withSameBall = shareInPercent(balls.valueOr(selectedBallId, 1), total);
    gearInfo->setText(translate("battle", "lobby.userGearInfo", {{"value", std::to_string(withSameBall)}}));
}

// --- the bags

void BattleLobbyGear::onSwapBall() {
    // The bag is opened before the event announces that a change begins.
    open(*ballBag);
    eventBus().Publish(BallChangeBeginEvent());
}
void BattleLobbyGear::onSwapPin() {
    open(*pinBag);
    eventBus().Publish(PinChangeBeginEvent());
}

void BattleLobbyGear::open(UIView& chosen) {
    UISounds::playSfx("Golf_UI_Royale_SelectBallOpen");
    // Overview and bag are switched together here and in closeBag(), so one of the two is visible
    // after either call.
    overview->setActive(false);
    bag->setActive(true);
    bags->loadView(&chosen).catchError(this, [this](const Failure& failure) {
        // Undoes the switch above, or the player would be left with a bag that has no content.
        closeBag();
        tellFailure(failure);
        return Ref<UIView>();
    });
}

bool BattleLobbyGear::closeBag() {
    // Several ways lead here, such as a new ball, the hide button or a failed load, so a bag that
    // is already closed is a normal case.
    if (!bag->isActive()) return false;
    overview->setActive(true);
    bag->setActive(false);
    return true;
}

}
