#include "presentation/course/HoleShowcase.h"

#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/picture/Camera.h"
#include "engine/picture/LineRenderer.h"
#include "engine/world/World.h"

namespace Game {

using namespace engine;

namespace {

constexpr float ballRadius = 0.07f;
constexpr float longestParThree = 700, farthestDrive = 780;  // feet

MeshRenderer& addMesh(Node& parent, const char* name, const char* mesh, const char* material, const Vec3& place, const Vec3& scale) {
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
    auto& pole = addMesh(flag, "Pole", "shapes/rod", "flag/pole", Vec3(0), {0.05f, poleHeight, 0.05f});
    grow(pole, polePower);
    pole.leastRadius = 1.3f;
    pole.onlyWidthGrows = true;
    auto& knob = addMesh(flag, "Knob", "shapes/ball", "flag/knob", {0, poleHeight, 0}, Vec3(0.16f));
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
        addMesh(*root, "Stone", "shapes/ball", "tee-stone", on(along(4, side), 0.12f), {0.75f, 0.42f, 0.6f});
}

void HoleShowcase::placeBall(const Vec3& ground) {
    ball->setPosition(ground + Vec3(0, ballRadius, 0));
    shown->marks.balls = {{ball->position(), ballRadius}};
}

void HoleShowcase::placeCamera(const Vec3& eye, const Vec3& target, float field) {
    view->node().setPosition(eye);
    view->node().setRotation(lookRotation(target - eye));
    view->field = field;
    // The wind always blows across, so that everybody sees the cloth.
    root->child("Flag/Cloth")->setRotation(lookRotation({cup.x - eye.x, 0, cup.z - eye.z}));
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
    trail->widths = Curve::linear(0, 1, 1, 0.2f);
    trail->colors = Gradient({{0, {1, 1, 1, 1}}, {0.5f, {1, 1, 1, 0.9f}}, {1, {1, 1, 1, 0.35f}}});
    trail->hem = 1.6f;
}

void HoleShowcase::look(Look from) {
    const bool isShort = isParThree();
    GroundMarks& marks = shown->marks;
    marks.aim.reset();
    marks.putt.reset();
    trail->clear();
    placeBall(tee);
    switch (from) {
        case Look::tee:
            placeCamera(on(along(-58), 28), on(along(std::min(420.0f, length)), 12), isShort ? 38 : 40);
            break;
        case Look::flight:
            showTrail(0.62f, isShort ? 60 : 105);
            placeCamera(on(along(-70), 40), on(along(std::min(420.0f, length)), 36), 44);
            break;
        case Look::descent: {
            showTrail(0.75f, isShort ? 60 : 105);
            const Vec3 behind = trail->points()[20] + Vec3(0, 34, 0);
            placeCamera(behind, on(along(std::min(length, farthestDrive) + 60)), 46);
            break;
        }
        case Look::landing: {
            const float at = std::max(length - 420, length * 0.5f);
            placeBall(on(along(at)));
            placeCamera(on(along(at - 54), 21), on(along(length - 30), 4), 44);
            break;
        }
        case Look::bunker: {
            // The sand that lies nearest to the green.
            const GroundPicture& ground = scene->picture;
            float nearest = 1e9f;
            Vec2 sand = along(length - 70);
            for (int z = 0; z < ground.size; ++z)
                for (int x = 0; x < ground.size; ++x) {
                    if (ground.at(GroundPicture::Bunker, x, z) > -7) continue;
                    float green = ground.at(GroundPicture::Green, x, z);
                    if (green < nearest)
                        nearest = green, sand = Vec2(ground.cornerX, ground.cornerZ) + Vec2(float(x), float(z)) * ground.cell;
                }
            placeBall(on(sand));
            const Vec2 ahead = engine::normalized(Vec2(cup.x, cup.z) - sand);
            placeCamera(on(sand, 20) - Vec3(ahead.x, 0, ahead.y) * 46.0f, glm::mix(on(sand), cup, 0.75f), 49);
            break;
        }
        case Look::putt: {
            const Vec2 ahead = direction(length - 150), place = Vec2(cup.x, cup.z) - ahead * 24.0f;
            placeBall(on(place));
            placeCamera(on(place - ahead * 12.0f, 6.2f), cup, 44);
            marks.putt = GroundMarks::Putt{ball->position(), cup, 1};
            break;
        }
        case Look::aim: {
            const float far = isShort ? length : std::min(length * 0.6f, farthestDrive);
            const Vec2 target = along(far), ahead = direction(std::max(far - 60, 0.0f));
            const float up = isShort ? 330 : 560, back = isShort ? 330 : 490, side = isShort ? 60 : 100;
            const Vec3 eye = on(target, up) + Vec3(ahead.y, 0, -ahead.x) * side - Vec3(ahead.x, 0, ahead.y) * back;
            placeCamera(eye, on(target + ahead * (isShort ? -20.0f : 50.0f)), 42);
            GroundMarks::Aim aim{on(target)};
            for (float at = 0.12f; at < 0.93f; at += 0.07f) {
                const Vec2 below = glm::mix(Vec2(tee.x, tee.z), target, at);
                aim.way.push_back(on(below, far * 0.5f * at * (1 - at)));
            }
            marks.aim = std::move(aim);
            break;
        }
        case Look::shore: {
            const Vec2 place = Vec2(cup.x, cup.z) - direction(length - 150) * 210.0f;
            placeCamera({place.x, std::max(shown->heights().at(place), scene->waterHeight) + 24, place.y}, cup + Vec3(0, 4, 0), 42);
            break;
        }
    }
}

Image HoleShowcase::render(int width, int height) {
    auto& scenery = World::current().part<Scenery>();
    auto canvas = scenery.device().target(width, height);
    view->setTarget(canvas);
    view->render();
    view->setTarget(nullptr);
    return canvas->read();
}

}
