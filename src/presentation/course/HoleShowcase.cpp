/*
 * Sets up one hole for looking at and poses it for pictures. The constructor builds the hole's
 * picture, a ball, a flag, the effects and a camera; look() then clears what the last pose left
 * and arranges a new one, and render() draws it. The poses share the ball, the ground's marks, the
 * traces and the trail. The ball has to be put down before the camera is placed, because
 * placeCamera() tilts the view by the ball's position. Places are found along `way`, the line from
 * tee to cup, or by searching the ground picture.
 */
#include "presentation/course/HoleShowcase.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/picture/Camera.h"
#include "engine/picture/LineRenderer.h"
#include "engine/picture/PictureFile.h"
#include "engine/world/World.h"
#include "presentation/ball/ClubTrails.h"
#include "presentation/effects/Flag.h"
#include "presentation/effects/GenericPSEffect.h"

namespace Game {

namespace {

constexpr float shownRadius = 0.07f;
constexpr float longestParThree = 700, farthestDrive = 780;  // feet

MeshRenderer& addMesh(Node& parent, const char* name, const char* mesh, const char* material, const Vec3& place,
                      const Vec3& scale) {
    Node& node = Node::create(name, &parent);
    node.setLocalPosition(place);
    node.setLocalScale(scale);
    auto& renderer = node.add<MeshRenderer>();
    renderer.setMeshName({mesh});
    renderer.setMaterialName({material});
    return renderer;
}

// Column, row and place of every so many points.
template <class F>
void eachPoint(const GroundPicture& ground, int step, F look) {
    const Vec2 corner(ground.cornerX, ground.cornerZ);
    for (int z = 0; z < ground.size; z += step)
        for (int x = 0; x < ground.size; x += step) look(x, z, corner + Vec2(float(x), float(z)) * ground.cell);
}

// Looks from behind a ball at a target; lower where the ball would be hidden by the lower edge. `field` as Camera has
// it.
Quat lookOver(const Vec3& ball, const Vec3& eye, const Vec3& target, float field) {
    constexpr float lowest = 0.86f, furthest = 100;  // share of the way from the middle to the edge; feet
    const Vec3 ahead = target - eye, toBall = ball - eye, level = normalized(Vec3(ahead.x, 0, ahead.z));
    float down = arcTangent2(-ahead.y, glm::dot(ahead, level));
    // A ball 58 feet ahead and 28 below lies 25.8 degrees down. With a field of 40, 86 percent of
    // the way to the lower edge is 17.4 degrees, so the view tips down by at least 8.4. It is only
    // ever tipped lower, and a ball behind the eye or 100 feet ahead changes nothing.
    if (const float far = glm::dot(toBall, level); far > 0 && far < furthest)
        down = std::max(down, arcTangent2(-toBall.y, far) - arcTangent2(lowest * tangent(field / 2 * degrees), 1));
    return lookRotation(level * cosine(down) - Vec3(0, sine(down), 0));
}

// The way from the tee along the ground that brings target, flag and golden tree into one picture.
Vec2 teeDirection(const HolePicture& hole, const Vec3& tee, const Vec3& cup, const Vec3& target) {
    const Vec2 way = normalized(Vec2(target.x - tee.x, target.z - tee.z));
    // Both begin at 0, so the target's own direction counts as well. With the cup at 10 degrees
    // and the tree at -4 the view turns by their middle, 3. Positive turns lead from z towards x.
    float left = 0, right = 0;  // radians from the way
    auto widen = [&](const Vec3& place) {
        const Vec2 to(place.x - tee.x, place.z - tee.z);
        const float turn = arcTangent2(to.x * way.y - to.y * way.x, glm::dot(to, way));
        left = std::min(left, turn);
        right = std::max(right, turn);
    };
    widen(cup);
    if (hole.goldenTree) widen(*hole.goldenTree);
    const float sine = engine::sine((left + right) / 2), cosine = engine::cosine((left + right) / 2);
    return {way.x * cosine + way.y * sine, way.y * cosine - way.x * sine};
}
}

HoleShowcase::HoleShowcase(const std::string& path, int groundPoints) : traces(World::current()) {
    World& world = World::current();
    scene = std::make_shared<HoleScene>(HoleScene::load(world.part<Content>(), path, groundPoints));
    tee = scene->tees.back();
    cup = scene->pins.front();
    way.push_back({tee.x, tee.z});
    for (const Vec3& place : scene->route) way.push_back({place.x, place.z});
    // The route's last place gives way to the cup. The route needs one place at least, as along()
    // reads two points.
    way.back() = {cup.x, cup.z};
    for (std::size_t i = 1; i < way.size(); ++i) length += glm::length(way[i] - way[i - 1]);

    shown = std::make_unique<HolePicture>(scene);
    shown->showAtOnce(world.part<Scenery>());
    root = &Node::create("Showcase");
    ball = &addMesh(*root, "Ball", "shapes/ball", "ball/plain", tee, Vec3(shownRadius * 2)).node();
    auto& ballRenderer = *ball->get<MeshRenderer>();
    ballRenderer.leastRadius = GroundMarks::leastBallRadius;
    ballRenderer.restsOnGround = true;
    flag = Blueprint::load(world, "GolfAssets/Courses/Common/Flag")->instantiate(root).get<Flag>();
    flag->placeAtPosition(cup);
    // "courses/whisper/hole-03" gives "whisper": what stands between the first and the last slash.
    const std::string course = path.substr(path.find('/') + 1, path.rfind('/') - path.find('/') - 1);
    const std::string sign = "Blueprints/Courses/" + course + "/FlagTextures/" + course + "Flag";
    if (const Image picture = readPicture(world.part<Content>(), sign); !picture.isEmpty()) flag->showSign(picture);
    effects = &Blueprint::load(world, "GolfAssets/Effects/Effects")->instantiate(root);
    addLife();
    trail = &Node::create("Trail", root).add<LineRenderer>();
    view = &Node::create("Camera", root).add<Camera>();
    view->near = 1.5f;
    shown->marks.cup = cup;
}

// As the hole's own scene has it in play.
void HoleShowcase::addLife() {
    World& world = World::current();
    auto& shared = world.part<Scenery>().shared;
    shared.set("_CloudShadowIntensity", 0.5f);
    shared.set("_CloudShadowBaseSpeed", 0.5f);
    constexpr float ahead = 420, above = 62;
    Node& flock = Blueprint::load(world, "GolfAssets/Birds/Flock")->instantiate(root);
    const Vec2 way = direction(0);
    flock.setPosition(Vec3(tee.x + way.x * ahead, tee.y + above, tee.z + way.y * ahead));
    // Turned a quarter from the line of play, so that the birds face across the view.
    flock.setRotation(lookRotation({way.y, 0, -way.x}));
}

// The particles of an effect are those of this game; time stands still for everything else that is looked at.
void HoleShowcase::run(float seconds) {
    view->setEnabled(false);  // nobody sees these frames
    // Goes in whole steps, so the time is rounded up: 0 runs no frame and fixedStep exactly one.
    for (float passed = 0; passed < seconds; passed += FrameTime::fixedStep) World::current().frame();
}

// Leaves the effect as it looks `seconds` after its start. With 0 it is only started, so that a
// second one can begin at the same moment.
void HoleShowcase::play(const char* effect, const Vec3& place, const Vec3& ahead, float seconds) {
    effects->child(effect)->get<GenericPSEffect>()->activate(true, place, ahead);
    run(seconds);
}

HoleShowcase::~HoleShowcase() { root->destroy(); }

// Judged by the length of the way alone, not by a par.
bool HoleShowcase::isParThree() const { return length < longestParThree; }

// A Vec2 holds x and z here, so its y is the world's z.
Vec3 HoleShowcase::on(Vec2 place, float above) const { return {place.x, shown->heights().at(place) + above, place.y}; }

// Walks the legs of the way. With legs of 300 and 200 feet, 350 lies 50 into the second; 600 goes
// straight on to 100 past the cup, and a negative number lies behind the tee. A positive `side`
// leads towards x when the way leads along z.
Vec2 HoleShowcase::along(float feet, float side) const {
    std::size_t i = 0;
    float left = feet;
    while (i + 2 < way.size() && left > glm::length(way[i + 1] - way[i])) left -= glm::length(way[i + 1] - way[i]), ++i;
    const Vec2 ahead = engine::normalized(way[i + 1] - way[i]);
    return way[i] + ahead * left + Vec2(ahead.y, -ahead.x) * side;
}

// Over some distance, as a player sees it.
Vec2 HoleShowcase::direction(float feet) const { return engine::normalized(along(feet + 150) - along(feet)); }

Vec2 HoleShowcase::toCup(Vec2 from) const { return engine::normalized(Vec2(cup.x, cup.z) - from); }

// Moves the ball and its mark together; the ball's centre lies one radius above the ground.
void HoleShowcase::placeBall(const Vec3& ground) {
    ball->setPosition(ground + Vec3(0, shownRadius, 0));
    shown->marks.balls = {{ball->position(), shownRadius}};
}

void HoleShowcase::placeCamera(const Vec3& eye, const Vec3& target, float field) {
    view->node().setPosition(eye);
    view->node().setRotation(lookOver(ball->position(), eye, target, field));
    view->field = field;
    Wind wind;  // across, so that everybody sees the cloth
    wind.dir = engine::normalized(Vec3(cup.z - eye.z, 0, eye.x - cup.x));
    wind.speed = 4;
    flag->setWind(wind);
    // Turned here directly, since some poses run no frame before the picture is taken.
    flag->animatedFlagRoot->setRotation(lookRotation(wind.dir));
}

void HoleShowcase::placeBehindTee(float behind, float above, float overTarget, float field) {
    const Vec3 target = on(along(std::min(420.0f, length)), overTarget);
    // The direction is turned to fit in flag and golden tree, so the point looked at lies 420 feet
    // along that and takes only its height from the target.
    const Vec2 start(tee.x, tee.z), ahead = teeDirection(*shown, tee, cup, target), far = ahead * 420.0f;
    placeCamera(on(start - ahead * behind, above), {start.x + far.x, target.y, start.y + far.y}, field);
}

// The first part of a flight from the tee that rises to `height`.
void HoleShowcase::showTrail(float share, float height) {
    const Vec3 end = on(along(std::min(length, farthestDrive)));
    std::vector<Vec3> flight;
    // Runs backwards, from the ball at `share` to the tee at 0, so that flight[0] is the ball and
    // the trail narrows and fades towards the tee.
    for (int i = 0; i <= 60; ++i) {
        float t = share * float(60 - i) / 60;
        // An arc over the straight line, fuller on the tee's side: at t = 0.5 it stands exactly
        // `height` above it, and at 0.62 with a height of 105 it is 93 feet.
        flight.push_back(glm::mix(tee, end, t) + Vec3(0, 4 * height * t * (1 - t) * (1.25f - 0.5f * t), 0));
    }
    ball->setPosition(flight[0]);
    shown->marks.balls = {{flight[0], shownRadius}};
    trail->setPoints(std::move(flight));
    trail->ownMaterial().setColor("color", Color::rgb(0xF8C355));
    trail->width = 0;
    trail->leastWidth = 12;
    trail->widths = Curve::through({{0, 1}, {0.12f, 0.55f}, {0.3f, 0.3f}, {1, 0.25f}});
    trail->colors =
        Gradient({{0, {1, 1, 1, 1}}, {0.12f, {1, 1, 1, 0.7f}}, {0.3f, {1, 1, 1, 0.4f}}, {1, {1, 1, 1, 0.2f}}});
    trail->hem = 1.6f;
}

void HoleShowcase::look(Look from) {
    clearTraces();
    placeBall(tee);
    switch (from) {
        case Look::tee: return placeBehindTee(58, 28, 12, isParThree() ? 38 : 40);
        case Look::flight: showTrail(0.62f, isParThree() ? 60 : 105); return placeBehindTee(70, 40, 36, 44);
        case Look::descent: return followDescent();
        case Look::landing: return layWhereDrivesLand();
        case Look::bunker: return layInBunker();
        case Look::putt: return layForPutt();
        case Look::aim: return showAim();
        case Look::shore: return lookAtShore();
        case Look::drive: return playDrive();
        case Look::sand: return playFromSand();
        case Look::splash: return playIntoWater();
        case Look::mark: return layBehindDent();
        case Look::celebration: return celebrate();
    }
}

// The cup's mark stays, as the constructor alone sets it; the balls' mark is set anew by look().
void HoleShowcase::clearTraces() {
    GroundMarks& marks = shown->marks;
    marks.aim.reset();
    marks.way.reset();
    marks.grip.reset();
    marks.putt.reset();
    trail->clear();
    traces.dents.clear();
    traces.lines.clear();
    for (GenericPSEffect* effect : effects->findAllBelow<GenericPSEffect>()) effect->deActivate();
    if (Node* trails = ball->child("ClubTrails")) trails->destroy();
}

void HoleShowcase::followDescent() {
    // Point 20 of this trail is at 0.75 * 40 / 60 = 0.5, the middle of the flight. The eye goes 34
    // feet above that and looks on past the ball.
    showTrail(0.75f, isParThree() ? 60 : 105);
    // A little aside: seen along itself the trail would be a bare line.
    const Vec3 flying = ball->position(), before = trail->points()[20];
    const Vec2 ahead = engine::normalized(Vec2(flying.x - before.x, flying.z - before.z));
    const Vec3 behind = before + Vec3(-ahead.y * 5, 34, ahead.x * 5);
    const Vec2 towards = engine::normalized(ahead + toCup({behind.x, behind.z}));
    const float far = isParThree() ? glm::length(cup - behind) : 900;
    placeCamera(behind, {behind.x + towards.x * far, cup.y, behind.z + towards.y * far}, 46);
}

void HoleShowcase::layWhereDrivesLand() {
    // A way of 1200 feet starts at 780, one of 600 at 300. From there it goes on by 10 feet until
    // the fairway's value is -4 or less, or the way ends.
    float at = std::max(length - 420, length * 0.5f);
    while (at < length && scene->picture.at(GroundPicture::Fairway, along(at)) > -4) at += 10;
    const Vec2 place = along(at), ahead = toCup(place);
    placeBall(on(place));
    placeCamera(on(place - ahead * 54.0f + Vec2(-ahead.y, ahead.x) * 5.0f, 21), cup, 44);
}

// In the sand that lies nearest to the green.
void HoleShowcase::layInBunker() {
    const GroundPicture& ground = scene->picture;
    float nearest = 1e9f;
    Vec2 sand = along(length - 70);
    eachPoint(ground, 1, [&](int x, int z, Vec2 at) {
        // Values fall below 0 inside an area, so this keeps places at least 5 within the sand.
        if (ground.at(GroundPicture::Bunker, x, z) > -5) return;
        if (const float green = ground.at(GroundPicture::Green, x, z); green < nearest) nearest = green, sand = at;
    });
    placeBall(on(sand));
    const Vec2 ahead = toCup(sand);
    placeCamera(on(sand, 20) - Vec3(ahead.x, 0, ahead.y) * 46.0f, glm::mix(on(sand), cup, 0.75f), 49);
}

// Across the slope, where there is most to read.
void HoleShowcase::layForPutt() {
    constexpr float far = 24, border = -5;
    const Vec2 way = direction(length - 150);
    Vec2 ahead = way;
    float steepest = 0;
    // Tries 13 directions of approach, 15 degrees apart, and compares the ground 4 feet to either
    // side of where the ball would lie. A start less than 5 inside the green is passed over; if
    // none will do, the line of play remains.
    for (float turn = -90; turn <= 90; turn += 15) {
        const float sine = engine::sine(turn * degrees), cosine = engine::cosine(turn * degrees);
        const Vec2 to(way.x * cosine + way.y * sine, way.y * cosine - way.x * sine);
        const Vec2 from = Vec2(cup.x, cup.z) - to * far, beside(to.y, -to.x);
        const float steep = std::abs(on(from + beside * 4.0f).y - on(from - beside * 4.0f).y);
        if (scene->picture.at(GroundPicture::Green, from) < border && steep > steepest) steepest = steep, ahead = to;
    }
    const Vec2 place = Vec2(cup.x, cup.z) - ahead * far, beside(ahead.y, -ahead.x);
    placeBall(on(place));
    placeCamera(on(place - ahead * 12.0f - beside * 1.5f, 6.2f), cup, 44);
    shown->marks.putt = GroundMarks::Putt{ball->position(), cup, 1};
}

void HoleShowcase::showAim() {
    const bool isShort = isParThree();
    // 1200 feet give 720; 1500 would give 900 and is cut to 780.
    const float far = isShort ? length : std::min(length * 0.6f, farthestDrive);
    const Vec2 target = along(far), ahead = direction(std::max(far - 60, 0.0f));
    const float up = isShort ? 330 : 560, back = isShort ? 330 : 490, side = isShort ? 60 : 100;
    const Vec3 eye = on(target, up) + Vec3(ahead.y, 0, -ahead.x) * side - Vec3(ahead.x, 0, ahead.y) * back;
    placeCamera(eye, on(target + ahead * (isShort ? -20.0f : 50.0f)), 42);
    GroundMarks& marks = shown->marks;
    marks.aim = GroundMarks::Aim{on(target)};
    // Takes its radius from the aim, which has to exist by now.
    marks.grip = GroundMarks::Grip{on(target), marks.aim->radius};
    marks.way = GroundMarks::Way{};
    // Makes 49 points, up to 0.96. The arc is counted from the ground below and is highest
    // halfway, at an eighth of the distance: 90 feet for 720.
    for (float at = 0; at < 0.97f; at += 0.02f) {
        const Vec2 below = glm::mix(Vec2(tee.x, tee.z), target, at);
        marks.way->line.push_back(on(below, far * 0.5f * at * (1 - at)));
    }
}

// From the water, where there is some; else from the fairway.
void HoleShowcase::lookAtShore() {
    Vec2 place = Vec2(cup.x, cup.z) - direction(length - 150) * 210.0f;
    float best = 700;
    const GroundPicture& ground = scene->picture;
    eachPoint(ground, 8, [&](int x, int z, Vec2 at) {
        const Vec2 way = Vec2(cup.x, cup.z) - at;
        const float depth = -ground.at(GroundPicture::Water, x, z);
        // Near the cup is good and so is far from the shore, up to 130: a place 300 feet off and
        // 60 out costs 210.
        float cost = glm::length(way) - 1.5f * std::min(depth, 130.0f);
        // Turned down before the plants are counted, as those can only raise the cost.
        if (depth < 20 || glm::length(way) < 180 || cost > best) return;
        for (const auto& plant : scene->plants) {
            const Vec2 to = Vec2(plant.foot.x, plant.foot.z) - at;
            // Kept between eye and cup, so that a plant beyond either end is measured from that
            // end. Each one within 25 feet of the line adds 60.
            const float share = glm::clamp(glm::dot(to, way) / glm::dot(way, way), 0.0f, 1.0f);
            if (glm::length(to - way * share) < 25) cost += 60;
        }
        if (cost < best) best = cost, place = at;
    });
    // Over water the ground may lie below the surface, so the higher of the two counts.
    placeCamera({place.x, std::max(shown->heights().at(place), scene->waterHeight) + 24, place.y}, cup + Vec3(0, 4, 0),
                42);
}

void HoleShowcase::playDrive() {
    // The camera is set up while the ball is still on the tee, and stays there during the flight.
    placeBehindTee(58, 28, 12, isParThree() ? 38 : 40);
    effects->child("perfectShotEffectController")->get<GenericPSEffect>()->activate(true, tee, tee - cup);
    Blueprint::load(World::current(), "GolfAssets/Balls/ClubTrails")
        ->instantiate(ball)
        .get<ClubTrails>()
        ->play(ClubType::Driver);
    // One frame for each place, so that the club trails can follow the ball. At the last it has
    // gone 132.6 feet and is 64.5 above the ground.
    constexpr int frames = 40;
    for (int i = 0; i < frames; ++i) {
        const float gone = float(i) * 3.4f;
        ball->setPosition(on(along(gone), 0.6f * gone * (1 - gone / 700)));
        run(FrameTime::fixedStep);
    }
    shown->marks.balls = {{ball->position(), shownRadius}};
}

void HoleShowcase::playFromSand() {
    layInBunker();
    const Vec3 at = ball->position();
    traces.lines = {{BallTraces::Line::Kind::sand, {at + Vec3(-7, 0, 3), at + Vec3(-3, 0, 1.6f), at}}};
    play("sandBlastEffectController", at, cup - at, 0.28f);
}

// Well away from the shore, and as near to the cup as that goes.
void HoleShowcase::playIntoWater() {
    const GroundPicture& ground = scene->picture;
    constexpr float deep = -40;
    // Kept if no point looked at lies more than 40 inside the water.
    Vec2 place = Vec2(cup.x, cup.z) - direction(0) * 250.0f;
    float nearest = 1e9f;
    eachPoint(ground, 4, [&](int x, int z, Vec2 at) {
        const float far = glm::length(Vec2(cup.x, cup.z) - at);
        if (ground.at(GroundPicture::Water, x, z) < deep && far < nearest) nearest = far, place = at;
    });
    const Vec2 way = toCup(place), back = place - way * 62.0f;
    const Vec3 hit(place.x, scene->waterHeight, place.y), ahead(way.x, 0, way.y);
    ball->setPosition(hit);
    placeCamera({back.x, std::max(shown->heights().at(back), scene->waterHeight) + 21, back.y}, hit + ahead * 60.0f,
                44);
    // Both begin together; the 0.36 seconds of the second carry the first along.
    play("waterEffectController", hit, ahead, 0);
    play("watersplashEffectController", hit, ahead, 0.36f);
}

void HoleShowcase::layBehindDent() {
    layWhereDrivesLand();
    const Vec2 at(ball->position().x, ball->position().z), back = -toCup(at);
    placeCamera(on(at + back * 40.0f + Vec2(-back.y, back.x) * 5.0f, 17), ball->position(), 40);
    traces.dents = {{on(at + back * 12.0f + Vec2(back.y, -back.x)), 1}};
    BallTraces::Line line;
    for (int i = 0; i < 9; ++i) {
        const float left = 8 - float(i);
        // Runs in from 8 feet behind with a bend that dies out: 1.28 feet aside at the start, 0 at
        // the ball.
        line.points.push_back(on(at + back * left + Vec2(back.y, -back.x) * (0.02f * left * left)));
    }
    traces.lines = {line};
}

void HoleShowcase::celebrate() {
    layForPutt();
    shown->marks.putt.reset();
    // Taken before placeCamera() moves the view, as the effect still uses the putt's eye.
    const Vec3 eye = view->node().position(), from = engine::normalized(eye - cup);
    placeCamera(cup + Vec3(from.x, 0, from.z) * 46.0f + Vec3(0, 11, 0), cup + Vec3(0, 6, 0), 44);
    play("birdieEffectController", cup, cup - eye, 0.8f);
}

Image HoleShowcase::render(int width, int height) {
    auto& scenery = World::current().part<Scenery>();
    auto canvas = scenery.device().smoothTarget(width, height);
    view->setTarget(canvas);
    view->render();
    // Let go before this returns, so that later frames don't draw into a canvas nobody reads any
    // more.
    view->setTarget(nullptr);
    return canvas->read();
}

}
