/*
 * Holds what a golfer plays with and answers for its effect: club and ball stats pass through the
 * equipped pins before aim, wind and club speeds use them. Inventory data and the ball on the
 * course are separate, and setBall() joins them. setPins() must fill the known pins before
 * updatePins() can change the equipped ones. created() makes the avatar and the aids for putting,
 * and later calls allow for those that could not be made.
 */
#include "play/input/Golfer.h"

#include "physics/course/CourseParts.h"
#include "physics/course/GolfTee.h"
#include "physics/ground/TerrainUtils.h"
#include "play/input/AimingArrow.h"
#include "play/input/GolferAvatar.h"

namespace Game {

static const ComponentClass<Golfer> golferClass("Golfer");

float Golfer::getClubStat(ClubStatType stat, const ClubProgressionItem* club) const {
    // No club given means the selected one. With neither, every stat is 0, so callers that divide
    // by a stat must check first.
    if (!club) club = selectedClub ? selectedClub->config() : nullptr;
    if (!club) return 0;
    // Pins raise carry, accuracy, spin and curl. The speeds, the ball guide and the needle speed
    // are returned as configured.
    auto withPins = [&](int value) { return checkForPinModifiers(stat, club->clubType, float(value)); };
    switch (stat) {
        case ClubStatType::MinSpeed: return club->minSpeed;
        case ClubStatType::MaxSpeed: return club->maxSpeed;
        case ClubStatType::InitialSpeed: return club->initialSpeed;
        case ClubStatType::MinCarry: return withPins(club->minCarry);
        case ClubStatType::MaxCarry: return withPins(club->maxCarry);
        case ClubStatType::CarryDistance: return withPins(club->carryDistance);
        case ClubStatType::Accuracy: return withPins(club->accuracy);
        case ClubStatType::TopSpin: return withPins(club->topSpin);
        case ClubStatType::BackSpin: return withPins(club->backSpin);
        case ClubStatType::Curl: return withPins(club->curl);
        case ClubStatType::BallGuide: return club->ballGuide;
        case ClubStatType::NeedleSpeed: return club->needleSpeed;
        case ClubStatType::None:
        case ClubStatType::All: break;
    }
    return 0;
}

float Golfer::getBallStat(BallStatType stat, const InventoryBall* ball) const {
    constexpr float beginnersWindHeight = 10;
    if (!ball) ball = inventoryBall.get();
    // Without a ball even the multipliers are 0, not 1.
    if (!ball || !ball->config) return 0;
    const BallProgressionItem& config = *ball->config;
    auto withPins = [&](float value) { return checkForPinModifiers(stat, config.ballId, value); };
    switch (stat) {
        case BallStatType::PowerMulti: return withPins(config.powerMult);
        case BallStatType::MinWindHeight:
            // Below the trophy limit the ball's own height is replaced by the fixed one, and pins
            // do not change it.
            return totalMaxTrophies < windTrophyRestriction ? beginnersWindHeight : float(config.minWindHeight);
        case BallStatType::WindResistance: return withPins(float(config.windResistence));
        case BallStatType::BounceSideSpin: return withPins(float(config.bounceSideSpin));
        case BallStatType::NeedleSpeed: return config.needleSpeed;
        case BallStatType::AccuracyDriftMult: return config.accuracyDriftMult;
        case BallStatType::PuttSweetSpot: return withPins(config.puttingSweetSpotAdditive);
        case BallStatType::SwingSweetSpot: return withPins(config.swingSweetSpotAdditive);
        case BallStatType::SwingNeedleSpeed: return withPins(config.swingNeedleSpeedAdditive);
        case BallStatType::PuttNeedleSpeed: return withPins(config.puttNeedleSpeedAdditive);
        case BallStatType::OverShootNeedleSpeed: return withPins(config.overShootNeedleSpeedAdditive);
        case BallStatType::None:
        case BallStatType::All: break;
    }
    return 0;
}

int Golfer::getBallStatInt(BallStatType stat, const InventoryBall* ball) const {
    // Rounds to the nearest whole number, where a plain cast would cut 29.9 down to 29. In the
    // default rounding mode a half goes to the even neighbour, so 2.5 becomes 2.
    return int(std::nearbyint(getBallStat(stat, ball)));
}

template <class Applies>
static float raisedByPins(const Golfer& golfer, float value, BallStatType ballStat, ClubStatType clubStat,
                          Applies applies) {
    // Each pin that applies works on the result of the one before it. Empty places, which
    // updatePins() can leave, are skipped.
    if (!golfer.equippedPins) return value;
    for (const auto& pin : *golfer.equippedPins)
        if (pin && pin->statConfig && applies(*pin->statConfig))
            value = pin->statConfig->increaseValue(value, ballStat, clubStat);
    return value;
}

float Golfer::checkForPinModifiers(BallStatType stat, const std::string& ballId, float value) const {
    // None stands in for the kind of stat that is not asked about, as the shared loop takes both.
    return raisedByPins(*this, value, stat, ClubStatType::None, [&](const StatPinProgressionItem& pin) {
        return pin.appliesToStatType(stat) && pin.appliesToBall(ballId);
    });
}

float Golfer::checkForPinModifiers(ClubStatType stat, ClubType clubType, float value) const {
    return raisedByPins(*this, value, BallStatType::None, stat, [&](const StatPinProgressionItem& pin) {
        return pin.appliesToStatType(stat) && pin.appliesToClub(clubType);
    });
}

bool Golfer::isOnGreen() const { return ball && TerrainUtils::isGreen(ball->currentTerrainUnderBall()); }
bool Golfer::isHoldingPutter() const { return selectedClub && selectedClub->clubType == ClubType::Putter; }
// Who only shows the shots of others, as a star's golfer does, has no club.
bool Golfer::isPutting() const {
    // Without the old logic, lying on the green is enough. With it, a golfer who has a club must
    // hold the putter.
    return isOnGreen() && (!world().part<Rules>().useOldPuttingLogic || !selectedClub || isHoldingPutter());
}

void Golfer::setBall(std::shared_ptr<InventoryBall> newBall, bool preloadBall) {
    inventoryBall = std::move(newBall);
    // The inventory ball is replaced even by null, but the ball on the course keeps its look then.
    if (ball && inventoryBall) ball->updateMeshRenderer(inventoryBall->ballId, preloadBall);
}

void Golfer::setPins(const std::vector<std::string>& inventoryPins,
                     const std::map<std::string, std::shared_ptr<InventoryPin>>& newInventoryPins) {
    allInventoryPins = newInventoryPins;
    // An id that is not known is left out, so the list can be shorter than the ids: a, x, b with x
    // unknown gives two pins.
    equippedPins.emplace();
    for (const std::string& id : inventoryPins)
        if (auto found = allInventoryPins.find(id); found != allInventoryPins.end() && found->second)
            equippedPins->push_back(found->second);
}

void Golfer::updatePins(const std::optional<std::vector<std::string>>& inventoryPins) {
    // Does nothing until setPins() has supplied pins to look up.
    if (allInventoryPins.empty()) return;
    // No list at all is kept apart from an empty list: the getters then return none.
    if (!inventoryPins) return equippedPins.reset();
    equippedPins.emplace();
    for (const std::string& id : *inventoryPins) {
        auto found = allInventoryPins.find(id);
        // An unknown id keeps its place as null, so a, x, b gives three entries here, and the
        // places still match the ids.
        equippedPins->push_back(found == allInventoryPins.end() ? nullptr : found->second);
    }
}

std::optional<std::vector<std::string>> Golfer::getEquippedPinIds() const {
    if (!equippedPins) return {};
    std::vector<std::string> ids;
    // An empty place yields an empty id, so the result has as many entries as there are places.
    for (const auto& pin : *equippedPins) ids.push_back(pin ? pin->pinId : "");
    return ids;
}

std::optional<std::vector<std::shared_ptr<const PinProgressionItem>>> Golfer::getEquippedPinConfigs() const {
    if (!equippedPins) return {};
    std::vector<std::shared_ptr<const PinProgressionItem>> configs;
    for (const auto& pin : *equippedPins) configs.push_back(pin ? pin->config : nullptr);
    return configs;
}

void Golfer::setEffectiveWind(const Wind& wind) {
    shotSetupData->wind = wind.forNextShot();
    // Starts from the wind passed in, not from the copy, so calling it again does not weaken the
    // wind twice. A speed of 10 with a resistance of 30 gives 10 * 70 / 100 = 7.
    shotSetupData->wind->setSpeed(wind.speed * float(100 - getBallStatInt(BallStatType::WindResistance)) / 100);
    shotSetupData->flightParameters.windMinHeight = getBallStat(BallStatType::MinWindHeight);
}

void Golfer::updateClubBagPhysicsParams() {
    if (!clubBag) return;
    for (const auto& club : clubBag->clubs)
        if (club->config() && club->clubPhysicsParams)
            club->clubPhysicsParams->speed = getClubStat(ClubStatType::InitialSpeed, club->config());
}

void Golfer::placeBallOnTee(const Vec3& teePosition, bool isPlayer) {
    // Without a tee nothing changes, not even the mark for a tee shot. With one, the ball must
    // exist.
    if (!tee) return;
    shotSetupData->IsTeeShot = true;
    // The tee is off while owner and place change, and comes back on when both are set.
    tee->node().setActive(false);
    tee->setIsPlayer(isPlayer);
    tee->positionTeeAndBall(teePosition, *ball);
    tee->node().setActive(true);
    ball->setBallOnTee();
}

GolfTee* Golfer::createDefaultTee() {
    Node* made = CourseParts::current().assets->instantiateBlueprint("Blueprints/GolfAssets/Tee/Tee");
    // Null if the blueprint could not be made. The tee is handed to the caller and is not yet this
    // golfer's.
    return made ? made->get<GolfTee>() : nullptr;
}

void Golfer::setBallTrailBasedOnCarryTime() {
    if (ball) ball->setTrailBasedOnCarryTime();
}

void Golfer::cleanup() {
    InGamePlayer::cleanup();
    if (ball) ball->node().destroy();
    // The references are cleared after the node is destroyed, so checks such as isOnGreen() answer
    // false from then on.
    ball = nullptr;
    clubBag = nullptr;
}

// Makes something that belongs to this golfer, hidden until it is needed.
template <class T>
static T* makeOwn(Golfer& golfer, const char* path) {
    Node* made = CourseParts::current().assets->instantiateBlueprint(path);
    // As a child of the golfer's node, what is made here moves with the golfer.
    if (made) made->setParent(&golfer.node());
    return made ? made->get<T>() : nullptr;
}

void Golfer::created() {
    InGamePlayer::created();
    avatar = makeOwn<GolferAvatar>(*this, "Blueprints/GolfAssets/Avatars/GolferAvatar");
    aimingArrow = makeOwn<AimingArrow>(*this, "Blueprints/GolfAssets/Aimers/PuttingArrow");
    if (aimingArrow) aimingArrow->init(*this);
    pullBackLine = makeOwn<PuttPullBackLine>(*this, "Blueprints/GolfAssets/Aimers/PullBackPuttingLine");
}

void Golfer::setAvatarInfo(const std::string& userId, bool autoEnableAndDisableOnLaunch) {
    // Needs the ball as well, so it has no effect if it is called before the golfer has one.
    if (avatar && ball) avatar->setAvatarInfo(userId, *ball, *this, autoEnableAndDisableOnLaunch);
}
void Golfer::displayAvatar(bool isShown) {
    if (avatar) avatar->enableAvatar(isShown);
}
void Golfer::animateAvatarOffOnDeactivate(bool isAnimated) {
    if (avatar) avatar->animateOffOnDeactivate = isAnimated;
}

void Golfer::started() {
    // A simulated player gets no trail settings, nor does a golfer without a ball at this moment.
    if (!ball || ingamePlayerType == InGamePlayerType::CPU_SIM) return;
    if (isLocal())
        ball->setTrailProperties(TrailHandleMethod::FollowBall, TrailType::Player);
    else
        ball->setTrailProperties(TrailHandleMethod::TraceEntireTrail, TrailType::Opponent);
}

}
