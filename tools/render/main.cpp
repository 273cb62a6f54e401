// Renders a hole or a screen into a PNG:
//     render hole COURSE NUMBER VIEW FILE.png [WIDTHxHEIGHT]
//     render screen BLUEPRINT FILE.png [--size 1080x1920] [--language de] [--state NAME]
//     render live BLUEPRINT [--tap NAME|FIELD=TEXT ...] FILE.png [--size 1080x1920] [--language de]
//     render round COURSE NUMBER FILE.png [--size 1080x1920] [--language de]
//     render minigame lucky|lane1|lane2|lane3|lane4 FILE.png [--size 1080x1920] [--language de] [--film SECONDS]
//     render tutorial FILE.png [--size 1080x1920] [--language de] [--film SECONDS]
//     render bags FILE.png [--size 1080x1920] [--language de]
//     render home FILE.png [--size 1080x1920] [--language de]
//     render tournament FILE.png [--size 1080x1920] [--language de]
//     render visit STEPS.txt FILE.png [--size 1080x1920] [--language de]
//     render match FILE.png [--size 1080x1920] [--language de]
//     render measure [STEPS.txt ...] [en|de|ja ...] [WIDTHxHEIGHT] [FILE.png]
//     render balls
//     render clubs
//     render faces
// VIEW is one of tee, flight, descent, landing, bunker, putt, aim, shore; or of drive, sand, splash, mark, celebration,
// a moment after something has happened; or all, which makes FILE-tee.png and so on; or played: what the game's own
// cameras show from the first aim to the first putt; or film: the flight over the hole before play, second by second;
// or lines: all of it from above, with what is out of bounds, a hazard or a trunk, and where balls feel which ground;
// or ten pictures each of birds that leave their tree (birds) and of what a hole-in-one sets off (ace). A
// round is the whole screen while a finger plays the hole: FILE-aim.png, -swing, -flight and so on; a small game
// likewise. The tutorial is played by somebody new who makes each mistake once: a picture of whatever is new for them;
// or a film of somebody who makes none. "bags" are a player's first ones, from home to their last card; "home" shows a
// player's first, second and hundredth day there, like a visit in three shapes unless --size names one; "match" is the
// visit of that name. "measure" looks at the screens of all visits, or of some, and prints what
// can't be read or tapped there; with FILE.png it keeps a small picture of each, too. "balls" makes the small pictures
// of all balls anew, after a design has changed, "clubs" those of all clubs, "faces" the residents' portraits. With
// "window" in place of FILE.png a screen is shown in a window, and loaded again whenever a file of the content changes.
#include <cstdio>

#include "Balls.h"
#include "Clubs.h"
#include "Faces.h"
#include "Played.h"
#include "Screen.h"

#include "engine/blueprint/Blueprint.h"
#include "engine/describe/Enumeration.h"
#include "engine/picture/Camera.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "features/ads/boards/BannerAd.h"
#include "presentation/course/HoleShowcase.h"

using namespace Game;

// Those beside the hole, each with a picture.
static void standBoards(engine::World& world, const std::string& course, int number) {
    const std::string path = engine::formatted("Courses/%s/Hole%02dBoards", course.c_str(), number);
    engine::Blueprint::load(world, path)->instantiate();
    for (BannerAd* board : world.findAll<BannerAd>()) board->show("boards/" + course);
}

using Words = std::vector<std::string>;
static const std::map<std::string_view, int (*)(const Words&)> pictures{
    {"screen", renderScreen},
    {"live", renderLive},
    {"round", renderRound},
    {"minigame", renderMiniGame},
    {"tutorial", renderTutorial},
    {"bags", renderBags},
    {"home", renderHome},
    {"tournament", renderTournament},
    {"visit", renderVisit},
    {"match",
     [](const Words& words) {
         Words all{"tools/render/visits/match.txt"};
         all.insert(all.end(), words.begin(), words.end());
         return renderVisit(all);
     }},
    {"measure", renderMeasured},
    {"balls", [](const Words&) { return renderBalls("content"); }},
    {"clubs", [](const Words&) { return renderClubs("content"); }},
    {"faces", [](const Words&) { return renderFaces("content"); }},
};

int main(int count, char** arguments) {
    const std::string_view what = count > 1 ? arguments[1] : "";
    if (const auto picture = pictures.find(what); picture != pictures.end()) {
        try {
            return picture->second(Words(arguments + 2, arguments + count));
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
            return 1;
        }
    }
    using Look = HoleShowcase::Look;
    std::vector<Look> looks;
    for (Look look : {Look::tee, Look::flight, Look::descent, Look::landing, Look::bunker, Look::putt, Look::aim,
                      Look::shore, Look::drive, Look::sand, Look::splash, Look::mark, Look::celebration})
        if (count > 4 && (arguments[4] == engine::enumText(look) || arguments[4] == std::string_view("all")))
            looks.push_back(look);
    int width = 720, height = 1280;
    const bool isSizeRead =
        count < 7 || (std::sscanf(arguments[6], "%dx%d", &width, &height) == 2 && width > 0 && height > 0);
    const std::string_view view = count > 4 ? arguments[4] : "";
    static const std::map<std::string_view, decltype(&renderPlayed)> strips{{"played", renderPlayed},
                                                                            {"film", renderFilm},
                                                                            {"lines", renderLines},
                                                                            {"birds", renderBirds},
                                                                            {"ace", renderAce}};
    const auto strip = strips.find(view);
    const auto renderRound = strip == strips.end() ? nullptr : strip->second;
    if (count < 6 || what != "hole" || (looks.empty() && !renderRound) || !isSizeRead) {
        std::fprintf(stderr,
                     "usage: render hole COURSE NUMBER VIEW|all|played|film|lines|birds|ace FILE.png "
                     "[WIDTHxHEIGHT]\n%s",
                     screenUsage);
        return 2;
    }
    try {
        if (renderRound) return renderRound(arguments[2], std::atoi(arguments[3]), arguments[5], width, height);
        engine::World world;
        engine::World::Scope scope(world);
        HoleShowcase hole(engine::formatted("courses/%s/hole-%02d", arguments[2], std::atoi(arguments[3])));
        standBoards(world, arguments[2], std::atoi(arguments[3]));
        const std::string file = arguments[5];
        for (Look look : looks) {
            hole.look(look);
            std::string name = file;
            if (looks.size() > 1)
                name.insert(std::min(file.rfind('.'), file.size()), "-" + std::string(engine::enumText(look)));
            writePng(name, hole.render(width, height));
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
