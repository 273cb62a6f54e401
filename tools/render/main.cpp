// Renders a hole into a PNG: render hole whisper 3 tee picture.png [720x1280]
#include <cstdio>
#include <fstream>
#include <regex>
#include <sstream>

#include "engine/files/Content.h"
#include "engine/math/Functions.h"
#include "engine/world/World.h"
#include "presentation/course/HolePicture.h"

using namespace Game;
using engine::View;

namespace {

Vec3 middleOf(const HoleScene& scene, const GroundHeights& heights, GroundPicture::Layer layer) {
    const GroundPicture& picture = scene.picture;
    float least = 1e9f;
    Vec2 at{0};
    for (int z = 0; z < picture.size; ++z)
        for (int x = 0; x < picture.size; ++x)
            if (picture.at(layer, x, z) < least) {
                least = picture.at(layer, x, z);
                at = Vec2(picture.cornerX, picture.cornerZ) + Vec2(float(x), float(z)) * picture.cell;
            }
    return {at.x, heights.at(at), at.y};
}

}

int main(int count, char** arguments) {
    if (count < 6) {
        std::fprintf(stderr, "usage: render hole COURSE NUMBER VIEW FILE.png [WIDTHxHEIGHT]\n");
        return 2;
    }
    try {
        const std::string course = arguments[2];
        const int hole = std::atoi(arguments[3]);
        const std::string viewName = arguments[4];
        int width = 720, height = 1280;
        if (count > 6) std::sscanf(arguments[6], "%dx%d", &width, &height);
        engine::World world;
        engine::World::Scope scope(world);
        auto scene = std::make_shared<HoleScene>(HoleScene::load(world.part<engine::Content>(), course, hole));
        GroundHeights heights(*scene);
        Vec3 green = middleOf(*scene, heights, GroundPicture::Green);
        Vec3 tee(0, heights.at({0, 0}), 0);

        std::ifstream file("content/courses/" + course + "/hole-" + (hole < 10 ? "0" : "") + std::to_string(hole) + ".txt");
        std::stringstream text;
        text << file.rdbuf();
        std::smatch found;
        std::string all = text.str();
        float turn = std::regex_search(all, found, std::regex("sun=(-?[0-9]+)")) ? std::stof(found[1]) : 60;
        Vec2 ahead = engine::normalized(Vec2(green.x - tee.x, green.z - tee.z));
        float sine = engine::sine(turn * engine::degrees), cosine = engine::cosine(turn * engine::degrees);
        float up = engine::sine(25 * engine::degrees), flat = engine::cosine(25 * engine::degrees);
        scene->sun = {(ahead.x * cosine + ahead.y * sine) * flat, up, (ahead.y * cosine - ahead.x * sine) * flat};

        auto& scenery = world.part<engine::Scenery>();
        HolePicture shown(scenery, scene);
        auto on = [&](Vec2 at, float above) { return Vec3(at.x, heights.at(at) + above, at.y); };
        Vec2 start(tee.x, tee.z), end(green.x, green.z), beside(ahead.y, -ahead.x);
        float length = glm::length(end - start);
        Vec3 eye, target;
        float field = 40;
        if (viewName == "tee") eye = on(start - ahead * 58.0f, 28), target = on(start + ahead * 420.0f, 12);
        else if (viewName == "landing") field = 44, eye = on(end - ahead * 500.0f, 21), target = on(end - ahead * 60.0f, 0);
        else if (viewName == "putt") field = 44, eye = on(end - ahead * 52.0f, 6.2f), target = on(end, 1);
        else if (viewName == "bunker") field = 48, eye = on(end - ahead * 110.0f + beside * 40.0f, 20), target = on(end - ahead * 20.0f, 0);
        else {
            Vec2 aim = length > 600 ? end - ahead * 450.0f : end;
            bool isShort = length < 600;
            field = 42, eye = on(aim, 0) + Vec3(0, isShort ? 330 : 560, 0) - Vec3(ahead.x, 0, ahead.y) * (isShort ? 330.0f : 490.0f) + Vec3(beside.x, 0, beside.y) * (isShort ? 60.0f : 100.0f);
            target = on(aim + ahead * (isShort ? -20.0f : 50.0f), 0);
        }
        View view = View::perspective(eye, engine::lookRotation(target - eye), field, width, height);
        auto canvas = scenery.device().target(width, height);
        scenery.draw(view, canvas.get());
        scenery.device().resetCounts();
        canvas->read();
        auto begin = std::chrono::steady_clock::now();
        scenery.draw(view, canvas.get());
        auto drawn = std::chrono::steady_clock::now();
        engine::Image image = canvas->read();
        auto read = std::chrono::steady_clock::now();
        auto ms = [](auto time) { return std::chrono::duration<double, std::milli>(time).count(); };
        std::printf("%.2f ms main thread, %.1f ms in all, %d draws, %lld triangles\n", ms(drawn - begin), ms(read - begin), scenery.device().counts().draws, (long long)scenery.device().counts().triangles);
        writePng(arguments[5], image);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
