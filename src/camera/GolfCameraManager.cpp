/*
 * Decides which sequence films the course and hands over from one to the next. A cut goes through
 * leaveCurrent, which stores the last pose and ends what filmed before, then through Setup, the
 * cut event and Play. Setup and listeners may themselves cut, so `current` is checked again after
 * each of them. Before drawing, the manager also fits the near border of the camera to its height
 * and tells the ground marks where the ball is.
 */
#include "camera/GolfCameraManager.h"

#include "camera/CameraGround.h"
#include "engine/blueprint/Blueprint.h"
#include "presentation/course/HoleScenery.h"

namespace Game {

static const ComponentClass<GolfCameraManager> golfCameraManagerClass("GolfCameraManager");

void GolfCameraManager::created() {
    SceneBehaviourSingleton::created();
    CourseParts::current().cameras = this;
    world().beforeDrawing.subscribe(this, [this] { seeTheGrass(), seeTheBall(); });
}

// The names listed here get a blueprint that holds its own sequence; for others the answer is
// null, and CreateSequence adds one to a plain camera.
const char* GolfCameraManager::blueprintWithSequence(const std::string& name) {
    if (name == "BallFlightCamera" || name == "H2HWaitForGameComplete-BallFlightCamera") return "CMBallFlightCamera";
    return name == "MiniGolfFlightCamera" ? "MiniGolfFlightCamera" : nullptr;
}

Node& GolfCameraManager::instantiate(const std::string& blueprint, const std::string& name) {
    Node& node = Blueprint::load(world(), "GolfAssets/Camera/" + blueprint)->instantiate();
    node.rename(name);
    return node;
}

// A camera that is destroyed would still draw in this frame.
static void end(GolfCameraSequence& sequence) {
    // The two flags are independent: a sequence may be shut down and yet keep its node for later
    // use.
    if (sequence.allowShutdown) sequence.Shutdown();
    if (!sequence.allowDestroy) return;
    if (auto* own = sequence.node().get<engine::Camera>()) own->setEnabled(false);
    sequence.node().destroy();
}

void GolfCameraManager::leaveCurrent(const GolfCameraSequence* next) {
    GolfCameraSequence* left = current.get();
    // Cleared first, so that code called while the old sequences end finds no current one.
    current = nullptr;
    for (const auto& half : std::exchange(halves, {})) {
        // `left` is ended further down, and `next` is about to film, so neither may be ended here.
        if (!half || half.get() == left || half.get() == next) continue;
        half->cancelSequence();
        end(*half);
    }
    if (!left) return;
    // Has to be read before end(), which may destroy the node. Without a camera the pose stored
    // earlier stays.
    if (const Node* camera = left->CameraTransform())
        previousCamera = {camera->position(), camera->rotation(), left->CameraFOV()};
    // Copied for the same reason: `left` may be gone after the next line.
    const Ref<GolfCameraSequence> whole = left->partOf;
    end(*left);
    // A cut from one part to another of the same whole, or to the whole itself, lets it live on. A
    // cut elsewhere cancels and ends it too.
    if (!whole || whole == next || (next && next->partOf == whole)) return;
    whole->cancelSequence();
    end(*whole);
}

void GolfCameraManager::begin(GolfCameraSequence& sequence) {
    if (EventBusRef::instance()) eventBus().Publish(CameraCutToSequenceEvent(&sequence));
    // A listener to the event may have cut away, and a sequence that was left must not start to
    // play.
    if (current == &sequence) sequence.Play();
}

// A sequence may be done inside its Setup, and a listener may then cut to the next one.
void GolfCameraManager::CutToSequence(GolfCameraSequence& sequence) {
    leaveCurrent(&sequence);
    current = sequence;
    sequence.Setup();
    if (current == &sequence) begin(sequence);
}

void GolfCameraManager::CutToExistingSequence(GolfCameraSequence& sequence) {
    leaveCurrent(&sequence);
    current = sequence;
    begin(sequence);
}

// Does not pass through leaveCurrent: previousCamera keeps its older value, and no cut event goes
// out.
void GolfCameraManager::CrossFade(GolfCameraSequence& fromSequence, GolfCameraSequence& toSequence) {
    toSequence.Setup();
    toSequence.Play();
    end(fromSequence);
    current = toSequence;
}

void GolfCameraManager::SetupSplitCamera(GolfCameraSequence& leftCam, GolfCameraSequence& rightCam, float splitRatio,
                                         GolfCameraSequence& defaultCam) {
    leaveCurrent(nullptr);
    for (auto* sequence : {&leftCam, &rightCam}) sequence->Setup(), sequence->Play();
    leftCam.Camera()->viewSize.x = splitRatio;
    // With a ratio of 0.6 the left picture is 0.6 wide; the right one starts there and takes the
    // other 0.4.
    rightCam.Camera()->viewFrom.x = splitRatio;
    rightCam.Camera()->viewSize.x = 1 - splitRatio;
    halves = {leftCam, rightCam};
    // Neither set up nor played here; it just answers for the view.
    current = defaultCam;
}

void GolfCameraManager::reset() {
    if (EventBusRef::instance()) eventBus().Publish(CameraCutToSequenceEvent(nullptr));
    if (current) current->cancelSequence();
    leaveCurrent(nullptr);
    CameraFade::undo();
}

CameraBrain* GolfCameraManager::CMBrain() {
    if (brain) return brain.get();
    const auto brains = world().findAll<CameraBrain>(true);
    if (brains.empty()) return nullptr;
    brain = brains.front();
    // Set once, when the brain is found; later calls return the one that is kept.
    brain->correct = [](CameraPose& pose, float aspect) { CameraGround::keepAbove(pose, aspect); };
    return brain.get();
}
engine::Camera* GolfCameraManager::CMMainCamera() { return CMBrain() ? brain->node().get<engine::Camera>() : nullptr; }

bool GolfCameraManager::isInView(const Vec3& place) const {
    const engine::Camera* camera = CurrentCamera();
    if (!camera) return false;
    const View view = camera->view();
    const Vec3 seen = view.toScreen(place);
    // The borders of the picture count as inside; a negative z is refused even if x and y fit.
    return seen.x >= 0 && seen.y >= 0 && seen.x <= float(view.width) && seen.y <= float(view.height) && seen.z >= 0;
}

// From low above the ground the grass right before the eye is in the picture. From high up the near border may lie
// further out, which keeps distant surfaces apart.
void GolfCameraManager::seeTheGrass() {
    constexpr float nearest = 0.2f, usual = 1.5f, shareOfHeight = 0.4f;  // feet
    engine::Camera* camera = CurrentCamera();
    if (!camera) return;
    // At 2 feet the near border is 0.8 feet away; from 3.75 feet up it is 1.5, and at half a foot
    // or less 0.2. Without ground below, the height counts as 3.75.
    const float height = CameraGround::heightAbove(camera->node().position()).value_or(usual / shareOfHeight);
    camera->near = glm::clamp(height * shareOfHeight, nearest, usual);
}

void GolfCameraManager::seeTheBall() {
    GroundMarks* marks = groundMarks();
    if (!marks) return;
    const Ball* ball = ballInView();
    // Emptied when no ball is in view, so the marks do not keep an old place.
    marks->watchedBall = ball ? std::optional(ball->position()) : std::nullopt;
}

}
