/*
 * Flies single birds and flocks within the borders of a hole. Random turns and border checks set a
 * target rotation and speed; moveAhead eases the real ones towards them and advances the position,
 * which is kept apart from the node so that wobble never adds up in it. A Bird without a flock
 * steps itself in update, while one with a flock moves just when syncUpdate is called. A BirdFlock
 * flies its own node and then sets the children around it, in a formation bent by three lagging
 * points.
 */
#include "presentation/environment/Birds.h"

#include "engine/math/Functions.h"
#include "physics/course/Hole.h"
#include "presentation/environment/RandomPoints.h"

namespace Game {

static const ComponentClass<Bird> birdClass("Bird");
static const ComponentClass<BirdFlock> birdFlockClass("BirdFlock");

namespace {

// Steering back from an altitude limit may be steeper than a random turn.
constexpr float mostTilt = 15, tiltToAvoid = 20;  // degrees

// What is left to do of a way that takes so many seconds.
float shareOf(float delta, float seconds) { return glm::clamp(delta / (seconds == 0 ? 1 : seconds), 0.0f, 1.0f); }

// Climbing is slower, diving faster.
float tiltFactor(const Vec3& ahead) { return 1 - ahead.y * (ahead.y > 0 ? 0.3f : 0.2f); }

Quat towards(const Vec3& direction) { return lookRotation(direction, engine::up); }

// Yaw and roll are kept; the pitch is replaced, not added.
Quat withPitch(const Quat& rotation, float pitch) {
    const Vec3 angles = eulerAngles(rotation);
    return eulerRotation({pitch, angles.y, angles.z});
}

}

// Looks for the Hole on the topmost node. If there is none, boundaries stays as it was, and while
// that is empty handleBoundaries does nothing.
void BirdFlightBase::getBoundaries() {
    const Node* root = &node();
    while (root->parent()) root = root->parent();
    if (const Hole* hole = root->get<Hole>()) boundaries = hole->BirdBoundaries;
}

// Takes the pose from the node, so the node must be in place first. Speed and target are drawn
// separately: at 13 feet a second each lies between 9.75 and 16.25.
void BirdFlightBase::beginFlight() {
    position = node().position();
    targRot = node().rotation();
    speed = Params.Speed * random().between(0.75f, 1.25f);
    targSpeed = Params.Speed * random().between(0.75f, 1.25f);
    myRandomNumber = random().between(0, 100);
}

// fmod keeps the sign, so one correction is enough: 350 becomes -10, -190 becomes 170 and -180
// becomes 180.
float BirdFlightBase::to180(float angle) {
    angle = std::fmod(angle, 360.0f);
    return angle > 180 ? angle - 360 : angle <= -180 ? angle + 360 : angle;
}

// A pitch of 30 becomes 15 and one of -40 becomes -15; yaw and roll stay.
Quat BirdFlightBase::limitTilt(const Quat& rotation) {
    const float pitch = to180(eulerAngles(rotation).x);
    return std::abs(pitch) <= mostTilt ? rotation : withPitch(rotation, std::copysign(mostTilt, pitch));
}

void BirdFlightBase::turnAtRandom(int outOf) {
    const bool isWandering = Orders == BirdOrders::Wander;
    if (!isWandering && Orders != BirdOrders::StraightLine) return;
    constexpr int every = 10;
    if (!isTurn(every, myRandomNumber)) return;
    // With a frequency of 1 and outOf 1000, a wandering bird passes about one time in five; a
    // flock, with 2500, about one in twelve.
    if (float(random().between(0, outOf)) >= Params.FrequencyOfRandomness * (isWandering ? 200 : 150)) return;
    const float vary = isWandering ? 0.25f : 0.1f, pitch = isWandering ? 10 : 3, yaw = isWandering ? 30 : 5;
    // Varied from Params.Speed and not from the present target, so that the speed cannot drift
    // away over many turns.
    targSpeed = Params.Speed * random().between(1 - vary, 1 + vary);
    // The turn is added to the target, so turns build up in yaw; limitTilt keeps the pitches from
    // doing the same.
    targRot = limitTilt(targRot * eulerRotation({random().between(-pitch, pitch), random().between(-yaw, yaw), 0}));
}

// The step goes along the node's present forward and the rotation follows after it, so a new
// target gives an arc and not a corner. Both speed and rotation cover a share of what is left:
// with 0.02 seconds a frame and 1 second to turn, 2 percent.
void BirdFlightBase::moveAhead(float secondsToTurn) {
    const float delta = world().time.delta;
    speed += (targSpeed - speed) * shareOf(delta, Params.SecondsToAccelerate);
    const Vec3 ahead = node().forward();
    position += ahead * (speed * tiltFactor(ahead) * delta);
    node().setRotation(glm::slerp(node().rotation(), targRot, shareOf(delta, secondsToTurn)));
}

// Measures on the ground from the world's origin and ignores height. TurnToCenter counts as
// outside earlier, to leave room for the turn: with a radius of 300, from 201 on.
bool BirdFlightBase::isOutsideBoundaries(const BirdBoundaries& bounds, Game::BoundaryBehaviour behaviour,
                                         const Vec3& position) {
    const float radius = bounds.Radius * (behaviour == Game::BoundaryBehaviour::TurnToCenter ? 0.67f : 1);
    return position.x * position.x + position.z * position.z > radius * radius;
}

// Altitude is corrected in the target even during the rest after a border; the rest holds back
// just the check of the radius. The result is true for the two warps alone.
bool BirdFlightBase::handleBoundaries() {
    using Behaviour = Game::BoundaryBehaviour;
    if (BoundaryBehaviour == Behaviour::Nothing || !boundaries) return false;
    const float pitch = to180(eulerAngles(targRot).x);  // below 0 it climbs
    if (position.y < boundaries->MinSuggestedAltitude && pitch > -tiltToAvoid)
        targRot = withPitch(targRot, -tiltToAvoid);
    else if (position.y > boundaries->MaxSuggestedAltitude && pitch < tiltToAvoid)
        targRot = withPitch(targRot, tiltToAvoid);
    if (timeToNotThink > 0 || !isOutsideBoundaries(*boundaries, BoundaryBehaviour, position)) return false;

    if (BoundaryBehaviour == Behaviour::WarpToRandom || BoundaryBehaviour == Behaviour::WarpToOpposite) {
        // A unit direction from the centre on the ground. For WarpToOpposite, a bird that left on
        // the +x side comes back on the -x side.
        const Vec2 edge = BoundaryBehaviour == Behaviour::WarpToRandom ? normalized(pointInCircle(random()))
                                                                       : -normalized(Vec2(position.x, position.z));
        // Slightly inside the border, or the next check would find the bird outside again.
        const float out = 0.95f * boundaries->Radius;
        position = {out * edge.x, (boundaries->MinSuggestedAltitude + boundaries->MaxSuggestedAltitude) / 2,
                    out * edge.y};
        targRot = towards({-edge.x, 0, -edge.y});
        // The node turns at once instead of easing, since moveAhead takes its forward and resetLag
        // its right side from it. Its position follows in the next step.
        node().setRotation(targRot);
        return true;
    }
    if (BoundaryBehaviour == Behaviour::TurnToCenter) {
        // The random part keeps birds from all heading for the very same point.
        targRot = towards(normalized(normalized(-position) + pointInSphere(random())));
        targSpeed = Params.Speed * 0.67f;
    } else {
        node().destroy();
    }
    constexpr float rest = 3;
    // Without this rest the next check would draw a new random direction while the bird is still
    // outside and turning back.
    timeToNotThink = rest;
    Orders = OrdersAfterBoundary;
    return false;
}

// The start is taken from OverrideStart, else from OverrideStartPos if it is more than 0.1 from
// zero, else at random within 60 percent of the radius and the middle 60 percent of the altitudes.
void BirdFlightBase::spawnIntoGame(const BirdSpawn& spawn, const BirdBoundaries& bounds) {
    boundaries = bounds;
    if (spawn.OverrideStart) {
        position = spawn.OverrideStart->position();
        targRot = spawn.OverrideStart->rotation();
    } else if (glm::length(spawn.OverrideStartPos) > 0.1f) {
        position = spawn.OverrideStartPos;
        targRot = towards({node().position().x, 0, node().position().z});
    } else {
        const Vec2 place = pointInCircle(random()) * (0.6f * bounds.Radius);
        position = {place.x,
                    glm::mix(bounds.MinSuggestedAltitude, bounds.MaxSuggestedAltitude, random().between(0.2f, 0.8f)),
                    place.y};
        targRot = rotation(random().between(0.0f, 360.0f), engine::up);
    }
    // The node gets the pose before resetLag, which reads its right side; beginFlight also takes
    // the pose from the node.
    node().setPosition(position);
    node().setRotation(targRot);
    resetLag();
    if (spawn.OverrideTarget) node().setRotation(towards(spawn.OverrideTarget->position() - position));
    if (spawn.SpawnRandomness > 0) {
        // At the default randomness of 0.1 this gives up to 0.4 feet on each axis and 2.5 degrees
        // of yaw.
        const auto off = [&](float most) { return random().between(-most, most) * spawn.SpawnRandomness; };
        node().setPosition(position + Vec3(off(4), off(4), off(4)));
        node().setRotation(node().rotation() * eulerRotation({0, off(25), 0}));
    }
    Orders = spawn.Orders;
    OrdersAfterBoundary = spawn.OrdersAfterBoundary;
    BoundaryBehaviour = spawn.Behaviour;
}

// --- a single bird

void Bird::started() {
    beginFlight();
    if (Orders == BirdOrders::Circle) circleAngle = random().between(0.0f, 360.0f);
}

// From here on update leaves the bird alone, and its own border checks stop.
void Bird::setPartOfFlock(BirdFlock& newFlock) {
    flock = newFlock;
    Orders = BirdOrders::FollowFlock;
}

// Sets targets and the circle's angle but moves nothing; syncUpdate does that afterwards. During
// the rest after a border neither random turns nor the circle go on.
void Bird::navigate() {
    constexpr int wobbleEvery = 3;
    if (timeToNotThink > 0) {
        timeToNotThink -= world().time.delta;
    } else if (Orders == BirdOrders::Circle) {
        // The way once around in feet turns speed into degrees: a radius of 30 gives 188.5 feet,
        // so 13 feet a second is about 24.8 degrees a second.
        const float around = 2 * pi * (Circle.Radius == 0 ? 1 : Circle.Radius);
        circleAngle += (Circle.FlyClockwise ? -1 : 1) * Params.Speed * 360 / around * world().time.delta;
    } else if (Orders == BirdOrders::FollowFlock && flock) {
        targSpeed = flock->targetSpeed();
        targRot = flock->targetRotation();
    } else {
        turnAtRandom(1000);
    }
    if (isTurn(wobbleEvery, myRandomNumber) && random().unit() < 0.3f)
        targDisplacement = normalized(targDisplacement * 0.5f + pointInCircle(random()));
}

void Bird::syncUpdate() {
    constexpr int bordersEvery = 11;
    navigate();
    if (Orders == BirdOrders::Circle) {
        handleCircularMotion();
    } else {
        displacement += (targDisplacement * Params.RandomDisplacement - displacement) * shareOf(world().time.delta, 8);
        const float share = Orders == BirdOrders::FollowFlock ? 0.333f : 1;
        moveAhead(Params.SecondsToTurn);
        // The wobble goes to the node alone; added to position, it would pile up from frame to
        // frame.
        node().setPosition(position + (node().up() * displacement.y + node().right() * displacement.x) * share);
    }
    // A border may be passed for up to ten frames before it is noticed. Followers leave borders to
    // their flock.
    if (isTurn(bordersEvery, 0) && Orders != BirdOrders::FollowFlock) handleBoundaries();
}

// Without a centre the bird stays where it is. Angle 0 lies on the +z side of the centre and grows
// towards +x.
void Bird::handleCircularMotion() {
    if (!Circle.Center) return;
    const float time = float(world().time.game), angle = circleAngle * degrees;
    const float radius =
        Circle.Radius * (1 + Circle.FluctuateRadius * sine(time * 0.551f + float(myRandomNumber) * 1.4389f));
    position = Circle.Center->position() + Vec3(sine(angle), 0, cosine(angle)) * radius;
    node().setPosition(position + Vec3(0, sine(time * 0.423f) * 1.2f, 0));
    // The bank is 30 degrees up to a radius of 30 and less on wider circles: 15 degrees at 60.
    const float side = Circle.FlyClockwise ? -1 : 1, bank = 30 / std::max(radius / 30, 1.0f);
    // Ninety degrees from the radius, to the side the angle moves, is the direction of flight.
    node().setRotation(eulerRotation({0, circleAngle + 90 * side, -bank * side}));
}

// --- a flock

void BirdFlock::created() {
    if (node().children().empty()) return node().destroy();
    for (Node* child : node().children()) {
        Individual bird;
        bird.bird = child;
        // The place a child has at creation is its place in the formation for good.
        bird.Formation = child->localPosition();
        // A member 22.5 feet to the right gets 0.5: half the lag of the middle, half that of the
        // right end.
        bird.LagLR = glm::clamp(bird.Formation.x / cLAG_WIDTH, -1.0f, 1.0f);
        birdInfo.push_back(bird);
    }
    beginFlight();
    resetLag();
    getBoundaries();
}

// Puts the points back on their places at -45, 0 and 45 feet. After a jump the old points would
// drag the members across the hole.
void BirdFlock::resetLag() {
    for (int i = 0; i < 3; ++i) {
        lagPos[i] = position + node().right() * (cLAG_WIDTH * float(i - 1));
        lagOffset[i] = Vec3(0);
    }
}

void BirdFlock::update() {
    if (timeToNotThink > 0)
        timeToNotThink -= world().time.delta;
    else
        turnAtRandom(2500);
    constexpr float slower = 3;  // to turn than a single bird
    moveAhead(slower * (Params.SecondsToTurn == 0 ? 1 : Params.SecondsToTurn));
    // The node must be placed before the lag and the members, which are worked out from it.
    node().setPosition(position);
    moveLag();
    moveMembers();
    if (handleBoundaries()) resetLag();
}

// Three points follow the flock on springs; each member trails those next to it.
void BirdFlock::moveLag() {
    // The clamp keeps a long frame from overshooting. At a steady 13 feet a second a point trails
    // by about 13 / 1.5, or 8.7 feet; in a turn the outer end moves faster and trails more, which
    // bends the line.
    const float share = glm::clamp(cLAG_SPRING_K * world().time.delta, 0.0f, 1.0f);
    for (int i = 0; i < 3; ++i) {
        const Vec3 place = position + node().right() * (cLAG_WIDTH * float(i - 1));
        lagPos[i] += (place - lagPos[i]) * share;
        lagOffset[i] = lagPos[i] - place;
    }
}

void BirdFlock::moveMembers() {
    const float time = float(world().time.game), wobble = shareOf(world().time.delta, 8);
    // A frequency of 1 gives every 23rd frame, 2 every 11th. Above 23 it comes to 0, which must
    // not reach the modulo in isTurn.
    const int every = int(23 / (Params.FrequencyOfRandomness == 0 ? 1 : Params.FrequencyOfRandomness));
    const Vec3 ahead = node().forward(), above = node().up(), beside = node().right();
    for (std::size_t i = 0; i < birdInfo.size(); ++i) {
        Individual& member = birdInfo[i];
        if (!member.bird) continue;
        if (every > 0 && isTurn(every, int(i)) && random().unit() < 0.7f)
            member.TargDisplacement = normalized(member.TargDisplacement * 0.5f + pointInCircle(random()));
        member.Displacement +=
            (member.TargDisplacement * (Params.RandomDisplacement * 0.6f) - member.Displacement) * wobble;
        // Shifts the waves by index, so that neighbours do not rise and fall together.
        const float own = float(i) * 1.1345f;
        const Vec3 place = member.Formation + engine::up * (sine(own + time * 3) * Params.RiseAndFallDist) +
                           ahead * (sine(own + time * 1.5f) * Params.RiseAndFallDist) + above * member.Displacement.y +
                           beside * member.Displacement.x;
        const Vec3& side = lagOffset[member.LagLR < 0 ? 0 : 2];
        const Vec3 lag = glm::mix(lagOffset[1], side, std::abs(member.LagLR));
        // The lag is measured in world space, so it is added after toWorld.
        member.bird->setPosition(node().toWorld(place) + lag * cLAG_INTENSITY);
    }
}

}
