/*
 * Lets a flock burst out of a tree and fly off along a shared path while the tree shakes. Targets
 * and sleeping birds are made at the start; scatter wakes them once, whether it is called by name,
 * by a camera that comes near or at the start itself. After that each update takes the first
 * bird's progress as the lead, builds the path from it, moves the birds along by their own
 * progress and offsets, and sets the shake. BirdRelease makes such a flock from a blueprint and
 * aims it away from the camera.
 */
#include "presentation/environment/FlockTreeScatter.h"

#include "engine/tween/Tween.h"
#include "physics/course/CourseParts.h"
#include "presentation/environment/RandomPoints.h"

namespace Game {

static const ComponentClass<FlockTreeScatter> flockTreeScatter("FlockTreeScatter");
static const ComponentClass<BirdRelease> birdRelease("BirdRelease");

namespace {

constexpr float cFLY_TO_DIST = 600;
constexpr float cSTART_FLIGHT_AT = 0.0425f;  // of the progress: before, it only leaves the tree
// Where the three stretches of the path end, as shares of it. makeBird shifts the first two for
// each bird.
constexpr std::array<float, 3> cFLIGHT_SEGMENTS{0.0825f, 0.42f, 1};
// The progress at which the push out of the crown has died away.
constexpr float burstUntil = 0.2f;

}

void FlockTreeScatter::describe(Fields<FlockTreeScatter>& f) {
    f.optional("Params", &FlockTreeScatter::Params);
    f("Blueprint", &FlockTreeScatter::Blueprint);
    f.optional("OverrideTarget", &FlockTreeScatter::OverrideTarget);
    f.optional("ShakeTree", &FlockTreeScatter::ShakeTree);
    f.event("onScatter", &FlockTreeScatter::onScatter);
    f.optional("NumBirds", &FlockTreeScatter::NumBirds);
    f.optional("SpeedMult", &FlockTreeScatter::SpeedMult);
    f.optional("TreeRadius", &FlockTreeScatter::TreeRadius);
    f.optional("BurstDistance", &FlockTreeScatter::BurstDistance);
    f.optional("VariationDistance", &FlockTreeScatter::VariationDistance);
    f.optional("TriggerAtCameraDistance", &FlockTreeScatter::TriggerAtCameraDistance);
    f.optional("ShakeTreeIntensity", &FlockTreeScatter::ShakeTreeIntensity);
    f.optional("DebugScatterAtStart", &FlockTreeScatter::DebugScatterAtStart);
    f.method("scatter", &FlockTreeScatter::scatter);
}

void FlockTreeScatter::started() {
    // The targets come first, because makeBird places birds around startPos; scatter comes last,
    // because it wakes the birds in the list.
    setTargets();
    for (int i = 0; i < NumBirds; ++i) birds.push_back(makeBird());
    if (DebugScatterAtStart) scatter();
}

void FlockTreeScatter::setTargets() {
    auto& random = world().part<Random>();
    startPos = node().position();
    Vec3 way = OverrideTarget ? normalized(OverrideTarget->position() - startPos) : normalized(pointInSphere(random));
    // A way that points down is turned upwards: (0.8, -0.6, 0) becomes (0.8, 0.1, 0) and,
    // normalized, about (0.99, 0.12, 0).
    if (!OverrideTarget && (way.y < 0.1f || way.y > 0.5f)) {  // always upwards, never steeply
        way.y = glm::clamp(way.y, 0.1f, 0.5f);
        way = normalized(way);
    }
    constexpr float vary = 45;
    // An override target gives just the direction; the flight is 600 feet long however near the
    // target is.
    initialTarget = startPos + way * cFLY_TO_DIST;
    // A slightly different direction at the same distance. The path's end slides from the first
    // target to this one as the lead grows, which curves the flight.
    endTarget = startPos + normalized(way * cFLY_TO_DIST + pointInSphere(random) * vary) * cFLY_TO_DIST;
}

FlockTreeScatter::Individual FlockTreeScatter::makeBird() {
    auto& random = world().part<Random>();
    Individual made;
    for (int i = 0; i < segments; ++i) {
        const float end = cFLIGHT_SEGMENTS[std::size_t(i)];
        // The first end stays within 0.025 to 0.1575 and the second within 0.345 to 0.495, so they
        // cannot change places. The last stays 1, which closes the search in fly.
        made.FlightSegments[std::size_t(i)] =
            i + 1 < segments ? glm::clamp(end + random.between(-0.075f, 0.075f), 0.025f, 0.975f) : end;
    }
    // Three stretches need four values, one at each end. The last one is upright.
    made.UpAtTime[0] = normalized(engine::up + pointInSphere(random) * 0.7f);
    made.UpAtTime[1] = normalized(engine::up + pointInSphere(random) * 0.7f);
    made.UpAtTime[2] = normalized(engine::up + made.UpAtTime[1] * 0.2f);
    made.UpAtTime[3] = engine::up;
    // From a seat in the crown through the shared path itself, at the end of the first stretch,
    // and then out to places of the bird's own.
    made.OffsetAtTime = {pointInSphere(random) * TreeRadius, Vec3(0), pointInSphere(random) * VariationDistance,
                         pointInSphere(random) * (VariationDistance * 0.67f)};
    float length = cFLY_TO_DIST;
    for (int i = 0; i < segments; ++i)
        length += glm::distance(made.OffsetAtTime[std::size_t(i)], made.OffsetAtTime[std::size_t(i) + 1]);
    // Progress a second, with the detours between offsets counted in the length. At 13 feet a
    // second and 650 feet that is 0.02, a flight of 50 seconds.
    made.MoveRate = random.between(0.7f, 1.3f) * Params.Speed * SpeedMult / length;
    made.Delay = random.between(0.0f, 0.35f);
    Node& bird = Blueprint->instantiate(&node());
    bird.setPosition(startPos + made.OffsetAtTime[0]);
    bird.setActive(false);
    made.bird = bird;
    return made;
}

void FlockTreeScatter::scatter() {
    // Later calls do nothing, so onScatter fires once.
    if (std::exchange(hasStartedScatter, true)) return;
    for (const Individual& each : birds)
        if (each.bird) each.bird->setActive(true);
    onScatter();
}

void FlockTreeScatter::watchCamera() {
    // Looks in one frame out of ten, as the distance need not be exact.
    if (world().time.frame % 10 != 2) return;
    auto& cameras = CourseParts::current().cameras;
    const Node* camera = cameras ? cameras->currentCamera() : nullptr;
    if (camera && glm::distance(camera->position(), node().position()) < TriggerAtCameraDistance) scatter();
}

void FlockTreeScatter::update() {
    if (!hasStartedScatter) watchCamera();
    if (!hasStartedScatter || birds.empty()) return;
    // Once the first bird is gone the lead counts as 1, which ends the path's movement and lets
    // the tree come to rest.
    const float lead = birds[0].bird ? birds[0].PercentComplete : 1;
    const Path path = pathAt(lead);
    for (Individual& each : birds)
        if (each.bird) fly(each, path);
    shakeTree(lead);
}

// The shared path wobbles until the first bird is well under way.
FlockTreeScatter::Path FlockTreeScatter::pathAt(float lead) const {
    const Vec3 straight = lerp(initialTarget, endTarget, lead);
    const Vec3 side = normalized(glm::cross(straight - startPos, engine::up));
    // Full up to a lead of 0.2, half at 0.45 and gone from 0.7 on.
    const float wobble = glm::clamp(1 - 2 * (lead - 0.2f), 0.0f, 1.0f), time = float(world().time.game);
    Path path;
    path.end =
        straight + engine::up * (2 * wobble * sine(4.2839f * time)) + side * (4 * wobble * sine(7.238329f * time));
    for (std::size_t i = 0; i < segments; ++i) path.segmentWorldPos[i] = lerp(startPos, path.end, cFLIGHT_SEGMENTS[i]);
    return path;
}

// Moves one bird by its progress from 0 to 1. It waits out its delay first, and at 1 its node is
// destroyed and the reference cleared, so that update passes it over.
void FlockTreeScatter::fly(Individual& bird, const Path& path) {
    const float delta = world().time.delta;
    if (bird.Delay > 0) return void(bird.Delay -= delta);
    const float done = bird.PercentComplete += bird.MoveRate * delta;
    if (done >= 1) {
        bird.bird->destroy();
        bird.bird = nullptr;
        return;
    }
    // Finds the stretch the bird is in. With ends 0.08, 0.42 and 1, a progress of 0.25 gives the
    // second one, and share is 0.17 / 0.34, a half.
    std::size_t i = 0;
    while (i + 1 < segments && bird.FlightSegments[i] <= done) ++i;
    const float before = i ? bird.FlightSegments[i - 1] : 0;
    const float share = (done - before) / std::max(bird.FlightSegments[i] - before, 0.01f);
    const Vec3 offset = lerp(bird.OffsetAtTime[i], bird.OffsetAtTime[i + 1], share),
               above = lerp(bird.UpAtTime[i], bird.UpAtTime[i + 1], share),
               aim = path.segmentWorldPos[i] + bird.UpAtTime[i + 1];
    // A push that starts and ends at 0: it peaks near 1 at a progress of about 0.063 and is gone
    // at 0.2. As it is an offset and not a speed, the bird swings out and returns to its path.
    const float u = std::min(done / burstUntil, 1.0f), strength = 6 * (1 - u) * (1 - u) * (1 - u) * (u + 2 * u * u);
    const Vec3& sat = bird.OffsetAtTime[0];  // none dives out of the crown into the ground
    const Vec3 burst = normalized(Vec3(sat.x, std::abs(sat.y), sat.z)) * (strength * BurstDistance);
    // This is 0 at a progress of 0.0425 and 1 at 1, so the late start is made up by the end.
    const float travelled = (done - cSTART_FLIGHT_AT) / (1 - cSTART_FLIGHT_AT);
    const Vec3 place = lerp(startPos, path.end, travelled) + offset + burst;
    bird.bird->setPosition(place);
    bird.bird->setRotation(lookRotation(normalized(aim - place) + normalized(burst) * strength, above));
}

// The hole's own trees shake by a value that their shader reads; there is one flock at a time.
void FlockTreeScatter::shakeTree(float lead) {
    constexpr float full = 0.025f, calm = 0.3f;  // of the first bird's way
    // The shake rises evenly to 1 at a lead of 0.025 and then falls by a square, to 0.25 at 0.175
    // and 0 at 0.325.
    const float left = glm::clamp(1 - (lead - full) / calm, 0.0f, 1.0f),
                shake = lead < full ? lead / full : left * left;
    // After the tree has come to rest the value stays 0 and nothing more is written.
    if (shake == treeShakeValue) return;
    treeShakeValue = shake;
    world().part<Scenery>().shared.set("_BirdShake",
                                       Vec4(startPos.x, startPos.z, TreeRadius, shake * ShakeTreeIntensity));
    if (!ShakeTree) return;
    ShakeTree->values.set("_BirdShake", shake * ShakeTreeIntensity);
    Material& leaves = ShakeTree->ownMaterial();
    shake > 0 ? leaves.enable("_HAS_BIRD_SHAKE") : leaves.disable("_HAS_BIRD_SHAKE");
}

// They rise behind the place and fly away from the player: right before the camera they would fill the view.
void BirdRelease::release() {
    constexpr Seconds outOfSight = 25s;
    constexpr float behind = 30, far = 100, climb = 35;  // feet
    Node& freed = flock.instantiate(node().parent());
    auto& birds = *freed.get<FlockTreeScatter>();
    Vec3 place = node().position();
    auto& cameras = CourseParts::current().cameras;
    if (const Node* camera = cameras ? cameras->currentCamera() : nullptr) {
        // Height is left out, so that a camera above the place does not push the flock into the
        // ground.
        const Vec3 way = place - camera->position(), away = normalized(Vec3(way.x, 0, way.z));
        place += away * behind;
        Node& target = Node::create("target", &freed);
        // As a child of the flock the target moves along when the flock is placed below. Its
        // direction climbs 35 feet in 100, about 19 degrees.
        target.setLocalPosition(away * far + engine::up * climb);
        birds.OverrideTarget = target;
    }
    freed.setPosition(place);
    // The reference is checked because the flock may be gone before the time is up.
    callLater(&birds, outOfSight, [freed = Ref<Node>(freed)] {
        if (freed) freed->destroy();
    });
    // The flock reads this flag, its target and its place in started, so they must be set before
    // that runs.
    birds.DebugScatterAtStart = true;
}

}
