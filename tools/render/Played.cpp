/*
 * Loads a hole into a hidden window and writes pictures of it as PNG files. Stage prepares the
 * world, the ball and the round, and has to stand before anything else is asked of them. A
 * FilmedRound then moves time on, while the hooks in its eachFrame look for the right moment and
 * ask a Photographer, who draws the current camera once more at full size. renderLines and the
 * strips of takeStrip do without the Photographer and place an eye of their own.
 */
#include "Played.h"

#include <cstdio>

#include "../../tests/camera/FilmedRound.h"
#include "../../tests/physics/course/AllHoles.h"
#include "camera/sequences/AnimatorCameraSequence.h"
#include "engine/text/PlainText.h"
#include "presentation/ball/BallTrailEffect.h"
#include "presentation/course/HoleScenery.h"
#include "presentation/effects/EffectsController.h"
#include "presentation/effects/Flag.h"
#include "presentation/effects/GenericPSEffect.h"
#include "presentation/environment/FlockTreeScatter.h"

using namespace engine;
using namespace Game;

namespace {

class Photographer {
public:
    Photographer(FilmedRound& round, const HoleOrder& order) : round(round), order(order) {
        Node* flag = CourseManager::instance()->flag.get();
        if (!flag) return;
        Hole& hole = round.links.hole();
        hole.PlaceFlagAtPin(0, flag);
        Wind wind;  // across, so that everybody sees the cloth
        // The hole's north is laid flat before the cross product, so that the wind blows level and
        // square to it.
        wind.dir = glm::cross(up, normalized(projectOnPlane(hole.GetNorth(), up)));
        wind.speed = 4;
        flag->get<Flag>()->setWind(wind);
    }

    // Takes a picture only the first time that it is asked for.
    void take(const std::string& name) {
        // The name is noted before the picture is taken, so a hook may ask in each frame: of three
        // frames in a row that want "flight", the first is kept.
        if (!taken.insert(name).second) return;
        engine::Camera& camera = *round.cameras().CurrentCamera();
        if (auto* scenery = World::current().find<HoleScenery>(); scenery && scenery->picture()) {
            auto& marks = scenery->picture()->marks;
            marks.cup = round.cup;
            // Marks of the picture before would stay, so both are cleared first. "putt" and
            // "putt40" alike get the line from ball to cup.
            marks.aim.reset();
            marks.putt.reset();
            if (name.starts_with("putt")) marks.putt = GroundMarks::Putt{round.ball.position(), round.cup};
            if (name == "aim") marks.aim = GroundMarks::Aim{round.golfer.shotSetupData->aimPosition};
        }
        auto& device = World::current().part<Scenery>().device();
        auto canvas = device.smoothTarget(order.width, order.height);
        camera.setTarget(canvas);
        // Counted from here, so that the printed numbers hold for this picture and not for the
        // frames before it.
        device.resetCounts();
        camera.render();
        std::printf("%s: %d draws, %lld triangles\n", name.c_str(), device.counts().draws,
                    static_cast<long long>(device.counts().triangles));
        // Without this the frames that follow would go on drawing into the canvas, at full size.
        camera.setTarget(nullptr);
        writePng(fileWith(order.file, "-" + name), canvas->read());
    }
    bool has(const std::string& name) const { return taken.contains(name); }

private:
    FilmedRound& round;
    const HoleOrder& order;
    std::set<std::string> taken;
};

// A hole in the game's own picture.
struct Stage {
    explicit Stage(const HoleOrder& order) {
        // Frames between pictures only move the game on: for 1080x1920 they are drawn at 135x240.
        constexpr int small = 8;  // what is not kept is drawn this much smaller
        auto device = std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = order.width, .height = order.height, .window = GraphicsDevice::Settings::Window::Hidden});
        links.world.part<Graphics>().use(device);
        links.world.part<Scenery>().screen = device->smoothTarget(order.width / small, order.height / small);
        if (!links.load(order.course, order.number))
            throw std::runtime_error("there is no such hole, or nobody has made it: tools/prepare debug does");
        // The picture of the hole may take several frames, so they run until it is there. A
        // failure has to be asked for, or this loop would never end after one.
        for (auto* scenery = links.world.find<HoleScenery>(); scenery && !scenery->picture(); links.world.frame())
            if (scenery->hasFailed()) throw std::runtime_error("the hole cannot be drawn");
        links.golfer->ball = Ball::createDefaultBall();
        links.golfer->ball->setTrailProperties(TrailHandleMethod::FollowBall, TrailType::Player);
        links.golfer->ball->setTrailBasedOnCarryTime();
        round.emplace(links, CourseHole{order.course.c_str(), order.number}.par());
    }
    Links links;
    // Empty until the hole is loaded, and declared after the links it works on, so that it is
    // destroyed first.
    std::optional<FilmedRound> round;
};

struct Shooting {
    Vec3 eye, target;
    float between;  // seconds from one picture to the next
};
// Ten pictures from one place: before something begins, and while it lasts.
void takeStrip(Stage& stage, const HoleOrder& order, const Shooting& from, const std::function<void()>& begin) {
    constexpr int pictures = 10;
    auto& camera = Node::create("Camera").add<engine::Camera>();
    camera.node().setPosition(from.eye);
    camera.node().setRotation(lookRotation(from.target - from.eye));
    auto canvas = stage.links.world.part<Scenery>().device().smoothTarget(order.width, order.height);
    for (int i = 0; i < pictures; ++i) {
        camera.setTarget(canvas);
        camera.render();
        camera.setTarget(nullptr);
        writePng(fileWith(order.file, formatted("-%d", i)), canvas->read());
        // The first picture shows the calm. With 0.15 seconds between pictures, the last shows
        // what is there 9 * 0.15 = 1.35 seconds after begin.
        if (i == 0) begin();
        stage.round->frames(from.between);
    }
}

// What the player sees before a shot from there.
template <class Sequence>
void takeFrom(const std::optional<Vec3>& place, const std::string& name, Photographer& photos, FilmedRound& round) {
    if (!place) return;
    if (auto* trail = BallTrailEffect::of(round.ball)) trail->disableBallTrail();  // of the last shot
    // Raised by its radius, so that the ball lies on the ground and not half in it. It has to be
    // there before prepare, for the aim depends on whether it is on the green.
    round.ball.placeBallAtPosition(*place + up * round.ball.getRadius());
    round.strokes = 1;
    round.prepare(round.isOnGreen() ? round.cup : round.proposedAim());
    round.film<Sequence>("PreSwingCamera", CamTransitionType::FADEIN);
    round.frames(0.2f);  // with them come the ball's shade and the grass before it
    photos.take(name);
}

}

void renderFilm(const HoleOrder& order) {
    Stage stage(order);
    FilmedRound& round = *stage.round;
    round.start(0, 0);
    Photographer photos(round, order);
    const double start = stage.links.world.time.game;
    // Whole seconds make the name: 3.0 and 3.9 both give "03", of which the first frame is taken.
    round.eachFrame = [&] { photos.take(formatted("%02d", int(stage.links.world.time.game - start))); };
    constexpr float longest = 60;  // seconds
    round.film<AnimatorCameraSequence>("AnimatorCamera", CamTransitionType::NONE, longest);
    photos.take("end");
    round.prepare(round.proposedAim());
    round.film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
    photos.take("swing");
}

void renderLines(const HoleOrder& order) {
    Stage stage(order);
    Hole& hole = stage.links.hole();
    BoundaryManager& borders = *hole.HoleBoundaryManager;
    borders.RenderBounds = true;
    stage.links.world.frame();
    const Vec2 middle = borders.GetOuterBoundaryCenter();
    const Vec3 ahead = normalized(projectOnPlane(hole.GetNorth(), up)), beside = glm::cross(up, ahead);
    float half = 0;  // feet from the middle to the upper edge, so that all of it is seen
    for (const Vec2& point : borders.OuterBoundary->VertexData) {
        const Vec3 way(point.x - middle.x, 0, point.y - middle.y);
        // Measured in the picture's height: at 1080x1920 a point 300 feet to the side needs 300 *
        // 1920 / 1080 = 533 feet, more than a point 500 feet ahead.
        half = std::max({half, std::abs(glm::dot(way, ahead)),
                         std::abs(glm::dot(way, beside)) * float(order.height) / float(order.width)});
    }
    constexpr float high = 3000, margin = 1.04f;
    auto& scenery = stage.links.world.part<Scenery>();
    auto canvas = scenery.device().smoothTarget(order.width, order.height);
    scenery.atmosphere.hasHaze = false;
    // The eye hangs 3000 feet up and sees from 1 to 6000 feet, so ground well above or below zero
    // is still drawn.
    scenery.draw(View::flat({middle.x, high, middle.y}, lookRotation(-up, ahead), half * margin, order.width,
                            order.height, 1, 2 * high),
                 canvas.get());
    writePng(order.file, canvas->read());
}

void renderBirds(const HoleOrder& order) {
    Stage stage(order);
    auto* birds = stage.links.world.find<FlockTreeScatter>();
    if (!birds) throw std::runtime_error("no birds sit in a tree of this hole");
    const Vec3 tree = birds->node().position(), tee = stage.links.hole().Tees[0]->position();
    const Vec3 way = normalized(projectOnPlane(tee - tree, up));
    takeStrip(stage, order, {tree + way * 62.0f + up * 6.0f, tree, 0.15f}, [&] { birds->scatter(); });
}

void renderAce(const HoleOrder& order) {
    Stage stage(order);
    stage.round->start(0, 0);
    const Vec3 cup = stage.round->cup, seen = stage.links.hole().GreenCamLocators[0]->position();
    const Vec3 way = normalized(projectOnPlane(seen - cup, up));
    takeStrip(stage, order, {cup + way * 36.0f + up * 9.0f, cup + up * 8.0f, 0.5f}, [&] {
        Node* effect = stage.links.world.find<EffectsController>()->node().child("holeInOneEffectController");
        effect->get<GenericPSEffect>()->activate(true, cup, -way);
    });
}

void renderPlayed(const HoleOrder& order) {
    Stage stage(order);
    FilmedRound& round = *stage.round;
    round.start(1, 0);
    round.frameTime = [] { return 1 / 20.0f; };  // nobody sees what lies between the pictures
    Photographer photos(round, order);

    round.eachFrame = [&] {
        const auto* sequence = round.cameras().CurrentSequence();
        const std::string& part = sequence->name();
        const Ball& ball = round.ball;
        const auto landing = ball.shotRecorder ? ball.shotRecorder->replay->getFirstCollision() : nullptr;
        // The share of the time until the first collision: if that comes after 4 seconds, 1.05
        // seconds give 0.26 and "flight", 3.05 give 0.76 and "descent". Without a recorded
        // collision it is 0, and nothing is taken.
        const float flown = landing ? ball.replayElapsed / landing->time : 0;
        if (part == "tee" && flown > 0.25f) photos.take("flight");
        if (part == "fairway" && flown > 0.9f) photos.take("landing");
        if (part == "descent" && flown > 0.75f) photos.take("descent");
        if (part == "descent" && flown > 0.99f) photos.take("landing");
    };
    // Eight strokes at most, or a ball that keeps missing the green would never let this end.
    while (round.strokes < 8 && !round.isOnGreen()) {
        round.prepare(round.proposedAim());
        round.film<AimingCameraSequence>("PreAimingCamera", CamTransitionType::FADEIN);
        photos.take("aim");
        round.film<SwingCameraSequence>("PreSwingCamera", CamTransitionType::EASE);
        photos.take("swing");
        round.strike();
        if (photos.has("descent")) photos.take("lineup");
    }
    round.prepare(round.cup);
    round.film<PuttingSwingCameraSequence>("PrePuttingSwingCamera", CamTransitionType::FADEIN);
    photos.take("putt");

    // From here on the places are set up by hand; the old hook could fill in names that the round
    // has left open, such as "landing".
    round.eachFrame = [] {};
    // A fixed seed gives the same places each time. Lies and putts draw from it in turn, so
    // another lie put in front moves those that follow.
    Random luck{7};
    using enum TerrainType;
    for (auto& [name, lie] :
         {std::pair("sand", Bunker), {"rough", RoughShallow}, {"deep", RoughDeep}, {"fairway", Fairway}})
        takeFrom<SwingCameraSequence>(round.findLie({lie}, luck), name, photos, round);
    for (float feet : {5.0f, 12.0f, 20.0f, 40.0f})
        takeFrom<PuttingSwingCameraSequence>(round.findPutt(feet, luck), formatted("putt%.0f", feet), photos, round);
}
