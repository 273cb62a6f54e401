/*
 * Keeps the marks of an aim in step: the grip under the finger, the ring that sets the shot, and
 * the red line for a grip out of reach. A finger is steadied, cast onto the course, and cut to a
 * distance from the ball and to the border. moveGrip then picks the club from the grip's distance
 * and puts the ring within that club's reach. The ring's handler, subscribed in show(), writes the
 * shot setup, so the shot follows the ring and not the grip. setGolfer() must come before show();
 * letGo() ends a drag.
 */
#include "play/input/DraggedAim.h"

#include "camera/GolfCameraManager.h"
#include "engine/math/Functions.h"
#include "physics/finders/ShotFinder.h"
#include "physics/ground/BoundaryManager.h"
#include "physics/ground/GolfGameLayers.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "physics/shots/ShotDefault.h"
#include "play/input/AimMarks.h"
#include "play/input/ShotSetupManager.h"
#include "play/input/SwingEvents.h"
#include "ui/theme/UISounds.h"

namespace Game {

namespace {

Vec3 cursorPosition() {
    const auto* cursor = FDCAimer::current();
    return cursor ? cursor->Position() : Vec3(0);
}

// Moves a place along its line from the ball. With 0 and 300 feet as limits, a place 450 feet away
// comes back to 300, and one at 200 stays as it is.
Vec3 withinDistances(const Vec3& place, const Vec3& ball, float least, float most) {
    const float distance = glm::distance(place, ball);
    if (distance > least && distance < most) return place;
    return ball + normalized(place - ball) * (distance <= least ? least : most);
}

// Beyond the border the aim stands just inside it, on the line from the ball.
Vec3 onPlayableGround(Vec3 place, const Vec3& ball) {
    constexpr float insideBorder = 1;  // feet
    const auto& borders = World::current().part<CurrentHole>().boundaryManager;
    if (borders && borders->IsOutOfBound(place)) {
        const Vec2 inside = borders->GetOuterBoundaryRelocatePoint(place, ball, insideBorder);
        // The relocated point is flat: its y is the world's z. The old height is kept here, and
        // the last step finds the ground at the new spot.
        place = {inside.x, place.y, inside.y};
    }
    return computePositionOnGround(place);
}

}

std::optional<Vec3> GolfAimerPositionUtil::getMouseHitPoint(const Vec2& finger, const engine::Camera* camera) {
    constexpr float furthest = 5000;  // feet
    if (!camera) return {};
    const Ray ray = camera->ray(finger);
    ColliderHit hit;
    const auto& scene = World::current().part<PhysicsScene>();
    if (!scene.rayCast(ray.origin, ray.direction, furthest, GolfGameLayers::aimable(), hit)) return {};
    return hit.point;
}

// The offset is cleared first, so a finger over nothing leaves zero. A finger that hits the ground
// outside the cursor still leaves its offset, though the answer is false.
bool GolfAimerPositionUtil::isMouseInsideCursor(const Vec2& finger, const engine::Camera* camera, Vec3& mouse2Aimer) {
    mouse2Aimer = Vec3(0);
    const auto* cursor = FDCAimer::current();
    const auto hit = getMouseHitPoint(finger, camera);
    if (!cursor || !hit) return false;
    mouse2Aimer = *hit - cursor->Position();
    return glm::length(mouse2Aimer) < cursor->CursorRadius();
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursor(const std::optional<Vec2>& finger, const Vec3& mouse2Aimer,
                                                    const engine::Camera* camera, const Vec3& ball, float reach) {
    Vec3 place = cursorPosition();
    // Taking off the offset keeps the cursor from jumping its middle under the finger when it was
    // caught near its rim.
    if (finger)
        if (const auto hit = getMouseHitPoint(*finger, camera)) place = *hit - mouse2Aimer;
    return onPlayableGround(withinDistances(place, ball, 0, reach), ball);
}

Vec3 GolfAimerPositionUtil::getFarthestPositionForCursor(const Vec3& ball, float reach) {
    return onPlayableGround(ball + reach * normalized(cursorPosition() - ball), ball);
}

Vec3 GolfAimerPositionUtil::getNewPositionForCursorNormalized(const Vec3& ball, float power, const Vec3& direction,
                                                              float least, float reach) {
    // Power -0.5 with a reach of 40 feet gives (-0.5 + 1) * 40 = 20 feet from the ball.
    const Vec3 place = ball + (power + 1) * reach * normalized(direction);
    return onPlayableGround(withinDistances(place, ball, least, reach), ball);
}

namespace {

// Compared with a squared length, so it stands for a tenth of a foot.
constexpr float AIMER_MOVEMENT_THRESHOLD = 0.01f;  // square feet
// Lets the grip go beyond what a club can carry, so that the distance asked for can be measured;
// the border still holds it.
constexpr float anyDistance = 100000;              // feet
constexpr float endOfReach = 1;                    // yards: the first aim from a tee often lies there, uphill or down
constexpr float feetInYard = GolfPhysicsUtils::YARDS_TO_FEET;

void setShown(Component* aid, bool isShown) {
    if (aid) aid->node().setActive(isShown);
}

}

void DraggedAim::show() {
    inRedZone = false;
    TargetAimer* ring = TargetAimer::current();
    if (!ring) return;
    // The handler reads the golfer and the ball without a check, so both must exist while the ring
    // is shown. It is subscribed under `this`, which is how hide() finds it again.
    ring->onTargetPositionUpdated.subscribe(this, [this, ring] {
        ShotSetupDataModel& setup = *golfer->shotSetupData;
        setup.aimPosition = ring->Position();
        setup.shot = std::make_shared<ShotDefault>(golfer->ball->position(), setup.aimPosition);
        updateRadius();
    });
    // The place does not change; the call is there for the handler just subscribed, so that the
    // setup has an aim and a shot before the first drag.
    ring->setPosition(ring->Position());
    setShown(ring, true);
    if (FDCAimer* grip = FDCAimer::current()) {
        grip->setPosition(ring->Position());
        setShown(grip, true);
    }
}

void DraggedAim::hide() {
    if (TargetAimer* ring = TargetAimer::current()) {
        // Unsubscribed first, so a ring that is moved later for someone else no longer writes into
        // this golfer's setup.
        ring->onTargetPositionUpdated.unsubscribe(this);
        setShown(ring, false);
    }
    rest();
    setShown(FDCAimer::current(), false);
}

// --- under the finger

bool DraggedAim::isHeld() {
    // Whether the aim is held is kept in the grip's own state, which is why this and hold() can be
    // static.
    const FDCAimer* grip = FDCAimer::current();
    return grip && grip->CurrentState() == FDCAimer::FDCState::Active;
}
void DraggedAim::hold() {
    if (FDCAimer* grip = FDCAimer::current()) grip->SetFDCState(FDCAimer::FDCState::Active);
}

// Before the first drag there is no offset, and the finger then counts as being on the grip's
// middle. Reach is in feet.
Vec3 DraggedAim::placeWithin(float reach, const std::optional<Vec2>& finger) const {
    return GolfAimerPositionUtil::getNewPositionForCursor(
        finger, gripOffset.value_or(Vec3(0)), GolfCameraManager::filming(), golfer->ball->position(), reach);
}

// Without a ball given, getBallStat takes the golfer's own. It is 0 if there is none, and then
// every carry multiplied by it is 0 too.
float DraggedAim::ballPower(const InventoryBall* inventoryBall) const {
    return golfer->getBallStat(BallStatType::PowerMulti, inventoryBall);
}

// The shortest club that reaches that far, else the longest of those that are too short.
std::shared_ptr<Club> DraggedAim::clubFor(float yards, const std::vector<std::shared_ptr<Club>>& clubs) const {
    // The list must not be empty and must run from short to long. With clubs for 50 to 100, 90 to
    // 150 and 160 to 200 yards and a power of 1, 95 yards takes the first club. 155 falls into the
    // gap and takes the second, and 30 is below them all and takes the first.
    const float power = ballPower();
    auto least = [&](const auto& club) { return golfer->getClubStat(ClubStatType::MinCarry, club->config()); };
    auto most = [&](const auto& club) { return golfer->getClubStat(ClubStatType::MaxCarry, club->config()) * power; };
    auto fits = [&](const auto& club) { return least(club) <= yards && yards <= most(club); };
    auto isTooShort = [&](const auto& club) { return most(club) <= yards; };
    if (auto found = std::ranges::find_if(clubs, fits); found != clubs.end()) return *found;
    if (auto longest = std::find_if(clubs.rbegin(), clubs.rend(), isTooShort); longest != clubs.rend()) return *longest;
    return clubs.front();
}

// In a wide picture the eye looks far over the ground, and a pixel up or down is a long way there. So the grip takes
// smaller steps than the pointer, as small as in an upright picture, until it lies a little behind and is drawn along.
Vec2 DraggedAim::steadied(const Vec2& finger) {
    constexpr float usualLook = 0.54f;   // sine of the angle at which an upright picture looks down on the ring
    constexpr float leastStep = 0.3f;    // of the pointer's own
    constexpr float mostBehind = 0.02f;  // of the picture's height: the pointer stays within the ring
    const auto* camera = GolfCameraManager::filming();
    const TargetAimer* ring = TargetAimer::current();
    if (!camera || !ring) return finger;
    // No earlier finger means a new hold, which starts with no lag and a movement of zero.
    if (!heldAt) behind = 0;
    const Vec2 moved = finger - heldAt.value_or(finger), screen = World::current().part<Scenery>().screenSize();
    const float look = normalized(camera->node().position() - ring->Position()).y;
    // With a look of 0.27 and a wideness of 1, the step is 0.27 / 0.54 = 0.5. A finger that goes
    // up 10 pixels then moves the grip 5 and adds 5 to `behind`. Sideways movement is not slowed.
    const float step = lerp(1.0f, std::clamp(look / usualLook, leastStep, 1.0f), wideness(screen.x / screen.y));
    // In a picture 1000 pixels high the lag stops at 20 pixels either way; from there on the grip
    // moves as far as the finger does.
    behind = std::clamp(behind + moved.y * (1 - step), -mostBehind * screen.y, mostBehind * screen.y);
    heldAt = finger;
    return finger - Vec2(0, behind);
}

bool DraggedAim::follow(const Vec2& finger, const Vec3& offset) {
    if (!GolfCameraManager::instance()) return false;
    gripOffset = offset;
    // The steadied finger is kept, not the real one, so that letGo() works from the same point as
    // the last move.
    lastFinger = steadied(finger);
    // The ring's place is passed as a function because its reach depends on the club, which
    // moveGrip chooses after the grip has been set.
    return moveGrip(placeWithin(anyDistance, lastFinger), [&](float reach) { return placeWithin(reach, lastFinger); });
}

bool DraggedAim::place(const Vec3& ring, const Vec3& grip) {
    // The reach is ignored: a recorded ring goes exactly where it was, while club and red zone are
    // still worked out from the grip.
    return moveGrip(grip, [&](float) { return ring; });
}

bool DraggedAim::moveGrip(const Vec3& to, const std::function<Vec3(float reach)>& ringWithin) {
    FDCAimer* grip = FDCAimer::current();
    TargetAimer* ring = TargetAimer::current();
    const auto clubs = ShotSetupManager::clubsByCarry(*golfer, golfer->ball->currentTerrainUnderBall());
    if (!grip || !ring || clubs.empty()) return false;
    // The grip goes first, since the distance, the red line and a finger in the sky are all worked
    // out from its new place.
    grip->setPosition(to);

    const float yards = glm::distance(golfer->ball->position(), grip->Position()) / feetInYard;
    const auto club = clubFor(yards, clubs);
    // Reads the club just chosen, because the golfer's selected club is not switched until further
    // down.
    auto reachOf = [&](ClubStatType type) { return golfer->getClubStat(type, club->config()) * ballPower(); };
    const float carry = reachOf(ClubStatType::CarryDistance);
    // With a carry of 190 yards the red zone starts beyond 191, so a grip that rests at the end of
    // the carry does not flicker in and out of it.
    setRedZone(yards > carry + endOfReach, club == clubs.back());
    if (inRedZone) updateTargetRedLinePosition(carry);
    const Vec3 place = ringWithin(feetInYard * (inRedZone ? reachOf(ClubStatType::MaxCarry) : carry));
    const Vec3 way = place - ring->Position();
    const bool hasMoved = glm::dot(way, way) > AIMER_MOVEMENT_THRESHOLD;
    // Tiny steps are dropped, so the handler does not build a new shot for a finger that is almost
    // still.
    if (hasMoved) ring->setPosition(place);

    const auto before = golfer->selectedClub;
    if (auto* setups = ShotSetupManager::instance()) setups->selectClubAndSwingType(*golfer, *club);
    const bool isOtherClub = golfer->selectedClub != before;
    if (isOtherClub) {
        // The ring was moved while the former club was still selected, so its radius has to be
        // computed again with the new club's accuracy.
        updateRadius();
        eventBus().Publish(GolferActiveClubChangedEvent(golfer.get(), true));
    }
    return isOtherClub || hasMoved;
}

void DraggedAim::setRedZone(bool isBeyond, bool isLongestClub) {
    // Acts on a change alone, so shake and line are not set anew with every move of the finger.
    if (isBeyond == inRedZone) return;
    inRedZone = isBeyond;
    if (FDCAimer* grip = FDCAimer::current()) grip->setShake(inRedZone);
    setShown(TargetRedLine::current(), inRedZone);
    if (isLongestClub) UISounds::playSfx("GP_OverpowerShot");
}

void DraggedAim::updateTargetRedLinePosition(float carryDistance) {
    TargetRedLine* line = TargetRedLine::current();
    const TargetAimer* ring = TargetAimer::current();
    if (!line || !ring || !golfer || !golfer->ball) return;
    const Vec3 from = golfer->ball->position();
    // The line stands between ball and grip or beyond, in the grip's direction, at the carry
    // given. Yards become feet here.
    line->setPosition(GolfAimerPositionUtil::getFarthestPositionForCursor(from, carryDistance * feetInYard), from,
                      ring->radius());
}

bool DraggedAim::letGo() {
    // Ends the hold for steadied(), so the next drag does not count the way from this finger to
    // the new one.
    heldAt.reset();
    FDCAimer* grip = FDCAimer::current();
    TargetAimer* ring = TargetAimer::current();
    if (!grip || !ring || !golfer || !golfer->ball) return false;
    // Read before rest() clears it, as both the pull back and the result depend on it.
    const bool wasOutOfReach = inRedZone;
    if (wasOutOfReach) bringToCarry(lastFinger);
    // Filled after the pull back, so listeners get the final places.
    TargetPositionUpdate event;
    event.position = ring->Position();
    event.fdcPosition = grip->Position();
    event.isBallDragEnd = true;
    eventBus().Publish(event);
    rest();
    return wasOutOfReach;
}

// Brings ring and grip to where the club carries this ball.
void DraggedAim::bringToCarry(const std::optional<Vec2>& finger, const InventoryBall* inventoryBall) {
    // A carry of 150 yards with a ball power of 1.1 gives 150 * 1.1 * 3 = 495 feet. The selected
    // club is used, which moveGrip has already set during a drag.
    const float carry = golfer->getClubStat(ClubStatType::CarryDistance) * ballPower(inventoryBall) * feetInYard;
    const Vec3 place = placeWithin(carry, finger);
    // Both marks must exist; the callers check that. The place is worked out before either moves,
    // since it may start from the grip.
    TargetAimer::current()->setPosition(place);
    FDCAimer::current()->setPosition(place);
}

// Leaves the ring and its handler alone, so the aim stays valid after the finger is gone.
void DraggedAim::rest() {
    inRedZone = false;
    setShown(TargetRedLine::current(), false);
    FDCAimer* grip = FDCAimer::current();
    if (!grip) return;
    grip->setShake(false);
    grip->SetFDCState(FDCAimer::FDCState::Passive);
}

// --- other gear

bool DraggedAim::rePositionAim(const InventoryBall* inventoryBall) {
    if (!golfer || !golfer->ball) return false;
    // A ball passed in is tried with its own stats and does not become the golfer's ball.
    if (!inventoryBall) inventoryBall = golfer->inventoryBall.get();
    if (!inventoryBall || !TargetAimer::current() || !FDCAimer::current() || !golfer->selectedClub) return false;
    // An offset tells that the player has dragged before. Until then the aim stays where it was
    // set, and just the radius follows the new gear.
    if (gripOffset) bringToCarry({}, inventoryBall);
    updateRadius(inventoryBall);
    return gripOffset.has_value();
}

float DraggedAim::computeTargetRadius(const InventoryBall* inventoryBall) const {
    constexpr float widest = 6.5f, narrowest = 1.1f;  // degrees that a bad swing of the worst and of the best club errs
    const float distance = glm::distance(golfer->ball->position(), TargetAimer::current()->Position());
    // Accuracy is a percentage that pins may raise, so it is held to 0 to 1 to keep the angle
    // between the two limits.
    const float accuracy = std::clamp(golfer->getClubStat(ClubStatType::Accuracy) / 100, 0.0f, 1.0f);
    const float drift = golfer->getBallStat(BallStatType::AccuracyDriftMult, inventoryBall);
    const float angle = drift * (widest + accuracy * (narrowest - widest));
    // The chord of the angle at that distance. Accuracy 50 and drift 1 give 6.5 - 0.5 * 5.4 = 3.8
    // degrees, which at 600 feet is a radius of about 40 feet.
    return distance * std::abs(2 * sine(angle / 2 * degrees));
}

void DraggedAim::updateRadius(const InventoryBall* inventoryBall) {
    TargetAimer* ring = TargetAimer::current();
    if (ring && golfer && golfer->ball && golfer->selectedClub) ring->setRadius(computeTargetRadius(inventoryBall));
}

}
