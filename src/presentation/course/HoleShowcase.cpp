#include "presentation/course/HoleShowcase.h"

#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/picture/Camera.h"
#include "engine/picture/LineRenderer.h"
#include "engine/world/World.h"
#include "presentation/course/CourseCamera.h"

namespace Game {

using namespace engine;

namespace {

constexpr float ballRadius = 0.07f;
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
}

HoleShowcase::HoleShowcase(const std::string& path, int groundPoints) {
    World& world = World::current();
    scene = std::make_shared<HoleScene>(HoleScene::load(world.part<Content>(), path, groundPoints));
    tee = scene->tees.back();
    cup = scene->pins.front();
    way.push_back({tee.x, tee.z});
    for (const Vec3& place : scene->route) way.push_back({place.x, place.z});
    way.back() = {cup.x, cup.z};
    for (std::size_t i = 1; i < way.size(); ++i) length += glm::length(way[i] - way[i - 1]);

    shown = std::make_unique<HolePicture>(scene);
    shown->showAtOnce(world.part<Scenery>());
    root = &Node::create("Showcase");
    ball = &addMesh(*root, "Ball", "shapes/ball", "ball/plain", tee, Vec3(ballRadius * 2)).node();
    auto& ballRenderer = *ball->get<MeshRenderer>();
    ballRenderer.leastRadius = GroundMarks::leastBallRadius;
    ballRenderer.restsOnGround = true;
    buildFlag();
    buildStones();
    trail = &Node::create("Trail", root).add<LineRenderer>();
    view = &Node::create("Camera", root).add<Camera>();
    view->near = 1.5f;
    shown->marks.cup = cup;
    shown->marks.flag = cup;
}

HoleShowcase::~HoleShowcase() { root->destroy(); }

bool HoleShowcase::isParThree() const { return length < longestParThree; }

Vec3 HoleShowcase::on(Vec2 place, float above) const { return {place.x, shown->heights().at(place) + above, place.y}; }

Vec2 HoleShowcase::along(float feet, float side) const {
    std::size_t i = 0;
    float left = feet;
    while (i + 2 < way.size() && left > glm::length(way[i + 1] - way[i])) left -= glm::length(way[i + 1] - way[i]), ++i;
    const Vec2 ahead = engine::normalized(way[i + 1] - way[i]);
    return way[i] + ahead * left + Vec2(ahead.y, -ahead.x) * side;
}

// Over some distance, as a player sees it.
Vec2 HoleShowcase::direction(float feet) const { return engine::normalized(along(feet + 150) - along(feet)); }

void HoleShowcase::buildFlag() {
    constexpr float poleHeight = 7, growFrom = 180, polePower = 0.82f;
    Node& flag = Node::create("Flag", root);
    flag.setPosition(cup);
    auto grow = [](MeshRenderer& renderer, float power) {
        renderer.growFrom = growFrom;
        renderer.growPower = power;
    };
    auto& pole = addMesh(flag, "Pole", "shapes/rod", "flag/pole", Vec3(0), {0.1f, poleHeight, 0.1f});
    grow(pole, polePower);
    pole.leastRadius = 1.3f;
    pole.onlyWidthGrows = true;
    auto& knob = addMesh(flag, "Knob", "shapes/ball", "flag/knob", {0, poleHeight, 0}, Vec3(0.22f));
    grow(knob, 1);
    knob.leastRadius = 3;
    knob.rise = poleHeight;
    knob.risePower = polePower;
    Node& hung = Node::create("Cloth", &flag);
    hung.setLocalPosition({0, poleHeight - 0.12f, 0});
    hung.setLocalScale({2.5f, 1.65f, 1});
    auto& cloth = hung.add<ClothRenderer>();
    cloth.setMeshName({"shapes/cloth"});
    cloth.setMaterialName({"flag/cloth"});
    grow(cloth, 1);
    cloth.rise = poleHeight;
    cloth.risePower = polePower;
}

void HoleShowcase::buildStones() {
    for (float side : {-5.5f, 5.5f})
        addMesh(*root, "Stone", "shapes/ball", "tee-stone", on(along(4, side), 0.16f), {1.1f, 0.62f, 0.85f});
}

void HoleShowcase::placeBall(const Vec3& ground) {
    ball->setPosition(ground + Vec3(0, ballRadius, 0));
    shown->marks.balls = {{ball->position(), ballRadius}};
}

void HoleShowcase::placeCamera(const Vec3& eye, const Vec3& target, float field) {
    view->node().setPosition(eye);
    view->node().setRotation(lookOver(ball->position(), eye, target, field));
    view->field = field;
    // The wind always blows across, so that everybody sees the cloth.
    root->child("Flag/Cloth")->setRotation(lookRotation({cup.x - eye.x, 0, cup.z - eye.z}));
}

void HoleShowcase::placeBehindTee(float behind, float above, float overTarget, float field) {
    const Vec3 target = on(along(std::min(420.0f, length)), overTarget);
    const Vec2 start(tee.x, tee.z), ahead = teeDirection(*shown, tee, cup, target), far = ahead * 420.0f;
    placeCamera(on(start - ahead * behind, above), {start.x + far.x, target.y, start.y + far.y}, field);
}

// The first part of a flight from the tee that rises to `height`.
void HoleShowcase::showTrail(float share, float height) {
    const Vec3 end = on(along(std::min(length, farthestDrive)));
    std::vector<Vec3> flight;
    for (int i = 0; i <= 60; ++i) {
        float t = share * float(60 - i) / 60;
        flight.push_back(glm::mix(tee, end, t) + Vec3(0, 4 * height * t * (1 - t) * (1.25f - 0.5f * t), 0));
    }
    ball->setPosition(flight[0]);
    shown->marks.balls = {{flight[0], ballRadius}};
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
    const bool isShort = isParThree();
    GroundMarks& marks = shown->marks;
    marks.aim.reset();
    marks.way.reset();
    marks.grip.reset();
    marks.putt.reset();
    trail->clear();
    placeBall(tee);
    switch (from) {
        case Look::tee: placeBehindTee(58, 28, 12, isShort ? 38 : 40); break;
        case Look::flight:
            showTrail(0.62f, isShort ? 60 : 105);
            placeBehindTee(70, 40, 36, 44);
            break;
        case Look::descent: {
            showTrail(0.75f, isShort ? 60 : 105);
            // A little aside: seen along itself the trail would be a bare line.
            const Vec3 flying = ball->position(), before = trail->points()[20];
            const Vec2 ahead = engine::normalized(Vec2(flying.x - before.x, flying.z - before.z));
            const Vec3 behind = before + Vec3(-ahead.y * 5, 34, ahead.x * 5);
            const Vec2 toCup = engine::normalized(Vec2(cup.x - behind.x, cup.z - behind.z)),
                       way = engine::normalized(ahead + toCup);
            const float far = isShort ? glm::length(cup - behind) : 900;
            placeCamera(behind, {behind.x + way.x * far, cup.y, behind.z + way.y * far}, 46);
            break;
        }
        case Look::landing: {
            float at = std::max(length - 420, length * 0.5f);
            while (at < length && scene->picture.at(GroundPicture::Fairway, along(at)) > -4) at += 10;
            const Vec2 place = along(at), ahead = engine::normalized(Vec2(cup.x, cup.z) - place);
            placeBall(on(place));
            placeCamera(on(place - ahead * 54.0f + Vec2(-ahead.y, ahead.x) * 5.0f, 21), cup, 44);
            break;
        }
        case Look::bunker: {
            // The sand that lies nearest to the green.
            const GroundPicture& ground = scene->picture;
            float nearest = 1e9f;
            Vec2 sand = along(length - 70);
            for (int z = 0; z < ground.size; ++z)
                for (int x = 0; x < ground.size; ++x) {
                    if (ground.at(GroundPicture::Bunker, x, z) > -5) continue;
                    float green = ground.at(GroundPicture::Green, x, z);
                    if (green < nearest)
                        nearest = green,
                        sand = Vec2(ground.cornerX, ground.cornerZ) + Vec2(float(x), float(z)) * ground.cell;
                }
            placeBall(on(sand));
            const Vec2 ahead = engine::normalized(Vec2(cup.x, cup.z) - sand);
            placeCamera(on(sand, 20) - Vec3(ahead.x, 0, ahead.y) * 46.0f, glm::mix(on(sand), cup, 0.75f), 49);
            break;
        }
        case Look::putt: {
            // Across the slope, where there is most to read.
            constexpr float far = 24, border = -5;
            Vec2 ahead = direction(length - 150);
            float steepest = 0;
            for (float turn = -90; turn <= 90; turn += 15) {
                const float sine = engine::sine(turn * degrees), cosine = engine::cosine(turn * degrees);
                const Vec2 way = direction(length - 150),
                           to(way.x * cosine + way.y * sine, way.y * cosine - way.x * sine);
                const Vec2 from = Vec2(cup.x, cup.z) - to * far, beside(to.y, -to.x);
                const float steep = std::abs(on(from + beside * 4.0f).y - on(from - beside * 4.0f).y);
                if (scene->picture.at(GroundPicture::Green, from) < border && steep > steepest)
                    steepest = steep, ahead = to;
            }
            const Vec2 place = Vec2(cup.x, cup.z) - ahead * far, beside(ahead.y, -ahead.x);
            placeBall(on(place));
            placeCamera(on(place - ahead * 12.0f - beside * 1.5f, 6.2f), cup, 44);
            marks.putt = GroundMarks::Putt{ball->position(), cup, 1};
            break;
        }
        case Look::aim: {
            const float far = isShort ? length : std::min(length * 0.6f, farthestDrive);
            const Vec2 target = along(far), ahead = direction(std::max(far - 60, 0.0f));
            const float up = isShort ? 330 : 560, back = isShort ? 330 : 490, side = isShort ? 60 : 100;
            const Vec3 eye = on(target, up) + Vec3(ahead.y, 0, -ahead.x) * side - Vec3(ahead.x, 0, ahead.y) * back;
            placeCamera(eye, on(target + ahead * (isShort ? -20.0f : 50.0f)), 42);
            marks.aim = GroundMarks::Aim{on(target)};
            marks.grip = GroundMarks::Grip{on(target), marks.aim->radius};
            marks.way.emplace();
            for (float at = 0; at < 0.97f; at += 0.02f) {
                const Vec2 below = glm::mix(Vec2(tee.x, tee.z), target, at);
                marks.way->line.push_back(on(below, far * 0.5f * at * (1 - at)));
            }
            break;
        }
        case Look::shore: {
            // From the water, where there is some; else from the fairway.
            Vec2 place = Vec2(cup.x, cup.z) - direction(length - 150) * 210.0f;
            float best = 700;
            const GroundPicture& ground = scene->picture;
            for (int z = 0; z < ground.size; z += 8)
                for (int x = 0; x < ground.size; x += 8) {
                    const Vec2 at = Vec2(ground.cornerX, ground.cornerZ) + Vec2(float(x), float(z)) * ground.cell;
                    const Vec2 way = Vec2(cup.x, cup.z) - at;
                    const float depth = -ground.at(GroundPicture::Water, x, z);
                    float cost = glm::length(way) - 1.5f * std::min(depth, 130.0f);
                    if (depth < 20 || glm::length(way) < 180 || cost > best) continue;
                    for (const auto& plant : scene->plants) {
                        const Vec2 to = Vec2(plant.foot.x, plant.foot.z) - at;
                        const float share = glm::clamp(glm::dot(to, way) / glm::dot(way, way), 0.0f, 1.0f);
                        if (glm::length(to - way * share) < 25) cost += 60;
                    }
                    if (cost < best) best = cost, place = at;
                }
            placeCamera({place.x, std::max(shown->heights().at(place), scene->waterHeight) + 24, place.y},
                        cup + Vec3(0, 4, 0), 42);
            break;
        }
    }
}

Image HoleShowcase::render(int width, int height) {
    auto& scenery = World::current().part<Scenery>();
    auto canvas = scenery.device().smoothTarget(width, height);
    view->setTarget(canvas);
    view->render();
    view->setTarget(nullptr);
    return canvas->read();
}

}
