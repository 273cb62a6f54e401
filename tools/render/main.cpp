// Renders a hole or a screen into a PNG:
//     render hole COURSE NUMBER VIEW FILE.png [WIDTHxHEIGHT]
//     render screen BLUEPRINT FILE.png [--size 1080x1920] [--language de] [--state NAME]
// VIEW is one of tee, flight, descent, landing, bunker, putt, aim, shore. With "window" in place of FILE.png a screen is shown
// in a window, and loaded again whenever a file of the content changes.
#include <cstdio>

#include "Screen.h"

#include "engine/describe/Enumeration.h"
#include "engine/picture/Camera.h"
#include "engine/world/World.h"
#include "presentation/course/HoleShowcase.h"

using namespace Game;

int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "screen") {
        try {
            return renderScreen({arguments + 2, arguments + count});
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            return 1;
        }
    }
    using Look = HoleShowcase::Look;
    const auto look = count > 4 ? engine::enumValue<Look>(arguments[4]) : std::nullopt;
    int width = 720, height = 1280;
    const bool isSizeRead = count < 7 || (std::sscanf(arguments[6], "%dx%d", &width, &height) == 2 && width > 0 && height > 0);
    if (count < 6 || std::string_view(arguments[1]) != "hole" || !look || !isSizeRead) {
        std::fprintf(stderr, "usage: render hole COURSE NUMBER tee|flight|descent|landing|bunker|putt|aim|shore FILE.png [WIDTHxHEIGHT]\n%s", screenUsage);
        return 2;
    }
    try {
        engine::World world;
        engine::World::Scope scope(world);
        char path[128];
        std::snprintf(path, sizeof path, "courses/%s/hole-%02d", arguments[2], std::atoi(arguments[3]));
        HoleShowcase hole(path);
        hole.look(*look);
        writePng(arguments[5], hole.render(width, height));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
