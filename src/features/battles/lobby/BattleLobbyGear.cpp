/*
 * Shows how the lobby's players are spread over the balls, next to the player's own ball and pins,
 * and opens a bag to change them. Lobby events bring the ball counts and inventory events bring
 * the player's choice; both lead to updateLobbyUI(), which works out the shares anew. The overview
 * and the bag take turns on the screen through open() and closeBag(). Call setup() first, since
 * lobby events are matched against its battle id.
 */
#include "features/battles/lobby/BattleLobbyGear.h"

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/equipment/GearChangeEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BattlePopularGearItem> battlePopularGearClass("BattlePopularGearItem");
static const ComponentClass<BattleLobbyGear> battleLobbyGearClass("BattleLobbyGear");

// Rounds to whole percents, so shares need not add up to 100: three balls with one player each
// give 33, 33 and 33. An empty lobby gives 0 instead of a division by zero.
static int shareInPercent(int part, int all) { return all < 1 ? 0 : int(std::lround(100.0 * part / all)); }

// --- a ball

void BattlePopularGearItem::describe(Fields<BattlePopularGearItem>& f) {
    f("percentage", &BattlePopularGearItem::percentage), f("gearImage", &BattlePopularGearItem::gearImage);
}
void BattlePopularGearItem::setData(int players, const std::string& ballId, int totalPlayers) {
    percentage->setText(inPercent(std::to_string(shareInPercent(players, totalPlayers))));
    gearImage->node().setActive(true);
    GolfUIUtil::loadBallImageSetDefaultOnFail(ballId, gearImage.get());
}
// For a place with no ball to show: a dash, and the image hidden so that an earlier ball does not
// remain.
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
        balls = event.topBalls;
        updateLobbyUI();
        // The sound waits for the first lobby update after a change of ball. The exchange clears
        // the flag, so later updates stay silent.
        if (std::exchange(hasNewBall, false)) UISounds::playSfx("Golf_UI_Royale_MostPopular");
    });
    hear<InventoryBallSelectedEvent>(this, [this](const InventoryBallSelectedEvent&) { showOwnBall(); });
    hear<InventoryPinSelectedEvent>(
        this, [this](const InventoryPinSelectedEvent& event) { showOwnPins(event.inventoryPins); });
}

void BattleLobbyGear::setup(const std::string& newBattleId) {
    battleId = newBattleId;
    updateLobbyUI();
}

// When the player has chosen another ball, the bag has done its work and closes.
void BattleLobbyGear::showOwnBall() {
    // Stores the new choice and keeps the old one for the two tests below.
    const std::string before = std::exchange(selectedBallId, player().inventory->selectedBag().selectedBallId);
    if (before == selectedBallId) return;
    GolfUIUtil::loadBallImageSetDefaultOnFail(selectedBallId, userGolfBall.get());
    updateLobbyUI();
    // With no ball known before, this is the first showing and not a change, so there is no sound
    // and no bag to close.
    if (before.empty()) return;
    hasNewBall = true;
    closeBag();
    UISounds::playSfx("Golf_UI_Royale_SelectBallFromMenu");
}

void BattleLobbyGear::showOwnPins(const std::vector<std::shared_ptr<InventoryPin>>& slots) {
    std::size_t worn = 0;
    for (const auto& pin : slots) {
        // Empty slots are skipped, so the pins close up: with slots pin, empty, pin the first two
        // images are used. Pins beyond the last image are neither shown nor counted.
        if (!pin || worn == pinImages.size()) continue;
        WebImage& image = *pinImages[worn++];
        // A pin without a config still takes up an image and counts as worn, but the image stays
        // hidden.
        image.node().setActive(pin->config != nullptr);
        if (pin->config) GolfUIUtil::showPinImage(*pin->config, image);
    }
    for (std::size_t i = worn; i < pinImages.size(); ++i) pinImages[i]->node().setActive(false);
    pinGearInfo->setText(translate("battle", "lobby.gear.pins", {{"val", std::to_string(worn)}}));
}

void BattleLobbyGear::updateLobbyUI() {
    std::vector<std::pair<std::string, int>> popular(balls.begin(), balls.end());
    // The counts are copied from the map because a map can't be sorted by value. The stable sort
    // keeps balls with equal counts in the map's order.
    std::ranges::stable_sort(popular, std::greater(), [](const auto& ball) { return ball.second; });
    int total = 0;
    for (const auto& [id, players] : popular) total += players;
    for (std::size_t i = 0; i < popularGear.size(); ++i)
        if (i < popular.size())
            popularGear[i]->setData(popular[i].second, popular[i].first, total);
        else
            popularGear[i]->setDefault();
    popularPart->setActive(total > 0);
    gearInfo->node().setActive(total > 0);
    // A ball missing from the counts is taken as used by one player, the player alone: with 40
    // counted, 1 of 40 is 2.5 and shows as 3 percent.
    const int withSameBall = shareInPercent(balls.valueOr(selectedBallId, 1), total);
    gearInfo->setText(translate("battle", "lobby.userGearInfo", {{"value", std::to_string(withSameBall)}}));
}

// --- the bags

void BattleLobbyGear::onSwapBall() {
    open(*ballBag);
    eventBus().Publish(BallChangeBeginEvent());
}
void BattleLobbyGear::onSwapPin() {
    open(*pinBag);
    eventBus().Publish(PinChangeBeginEvent());
}

void BattleLobbyGear::open(UIView& chosen) {
    UISounds::playSfx("Golf_UI_Royale_SelectBallOpen");
    overview->setActive(false);
    bag->setActive(true);
    // The overview is already hidden when loading fails, so it must be brought back before the
    // player is told. The empty reference is the result the promise asks for.
    bags->loadView(&chosen).catchError(this, [this](const Failure& failure) {
        closeBag();
        tellFailure(failure);
        return Ref<UIView>();
    });
}

bool BattleLobbyGear::closeBag() {
    // The result tells a caller whether there was a bag to close. A second call changes nothing.
    if (!bag->isActive()) return false;
    overview->setActive(true);
    bag->setActive(false);
    return true;
}

}
