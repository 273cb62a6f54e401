// Renders holes and screens into pictures: `screenUsage` lists all of them.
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
#include "features/ads/boards/BannerAds.h"
#include "presentation/course/HoleShowcase.h"

using namespace Game;

const char* const screenUsage = R"(
render hole COURSE NUMBER VIEW FILE.png [WIDTHxHEIGHT]
    VIEW is a place: tee, flight, descent, landing, bunker, putt, aim, shore
    or a moment after something has happened: drive, sand, splash, mark, celebration
    all: each of these, as FILE-tee.png and so on
    played: what the game's own cameras show from the first aim to the first putt
    film: the flight over the hole before play, second by second
    lines: from above, with what is out of bounds, a hazard or a trunk, and where balls feel which ground
    birds, ace: ten pictures of birds that leave their tree, and of what a hole-in-one sets off

The others take [--size 1080x1920] and [--language de], too:
render screen BLUEPRINT FILE.png|window [--state NAME] [--seconds 1]
    in a window it is loaded again whenever a file of the content changes
render live BLUEPRINT [--tap NAME|FIELD=TEXT ...] FILE.png [--seconds 1]
    the same at work, in the whole game
render round COURSE NUMBER FILE.png
    the whole screen while a finger plays the hole: FILE-aim.png, -swing, -flight and so on
render minigame lucky|lane1|lane2|lane3|lane4 FILE.png [--film SECONDS]
render tutorial FILE.png [--film SECONDS]
    somebody new makes each mistake once; in a film they make none
render bags FILE.png
    a player's first ones, from home to their last card
render home FILE.png
    a player's first, second and hundredth day there, in three shapes unless --size names one
render tournament FILE.png
render visit STEPS.txt FILE.png
render match FILE.png
    the visit of that name
render measure [STEPS.txt ...] [en|de|ja ...] [WIDTHxHEIGHT] [FILE.png]
    what can't be read or tapped on the screens of all visits, or of some; with FILE.png a small picture of each, too

render balls|clubs|faces
    makes the small pictures of all balls or clubs anew, or the residents' portraits: after a design has changed
)";

// Those beside the hole, each with a picture.
static void standBoards(engine::World& world, const std::string& course, int number) {
    // Hole 7 has its boards in Hole07Boards. They must be instantiated before the search below,
    // which goes through the whole world and gives each board the picture of the course.
    const std::string path = engine::formatted("Courses/%s/Hole%02dBoards", course.c_str(), number);
    engine::Blueprint::load(world, path)->instantiate();
    for (BannerAd* board : world.findAll<BannerAd>()) board->show("boards/" + course);
}

// Loads the hole and its boards once and then moves from look to look in the same world.
// HoleShowcase is given no world, so the scope has to stand before it.
static void renderLooks(const HoleOrder& order, const std::vector<HoleShowcase::Look>& looks) {
    engine::World world;
    engine::World::Scope scope(world);
    HoleShowcase hole(engine::formatted("courses/%s/hole-%02d", order.course.c_str(), order.number));
    standBoards(world, order.course, order.number);
    for (HoleShowcase::Look look : looks) {
        hole.look(look);
        // With several looks each needs a file of its own, so tee goes to FILE-tee.png. A single
        // look keeps the name as it was given.
        const std::string name = looks.size() > 1 ? "-" + std::string(engine::enumText(look)) : "";
        writePng(fileWith(order.file, name), hole.render(order.width, order.height));
    }
}

using Words = std::vector<std::string>;

// Checks all words before anything is loaded: course, number, view, file and perhaps a size. A
// view is either a look of the showcase or one of the names in `played`, which have functions of
// their own. Wrong words give the usage and 2.
static int renderHole(const Words& words) {
    static const std::map<std::string_view, void (*)(const HoleOrder&)> played{{"played", renderPlayed},
                                                                               {"film", renderFilm},
                                                                               {"lines", renderLines},
                                                                               {"birds", renderBirds},
                                                                               {"ace", renderAce}};
    using Look = HoleShowcase::Look;
    const std::string view = words.size() > 2 ? words[2] : "";
    std::vector<Look> looks;
    // Counts on the looks being numbered from 0 without gaps, with celebration as the last. One
    // that is added behind it is not found here until this end is moved.
    for (int i = 0; i <= int(Look::celebration); ++i)
        if (view == engine::enumText(Look(i)) || view == "all") looks.push_back(Look(i));
    HoleOrder order;
    // Without a fifth word the size that HoleOrder starts with stays. 1080x1920 gives both
    // numbers; 1080 alone gives one and is refused, as is 0x1920.
    const bool isSizeRead =
        words.size() < 5 || (std::sscanf(words[4].c_str(), "%dx%d", &order.width, &order.height) == 2 &&
                             order.width > 0 && order.height > 0);
    // This also makes sure that words 0 to 3 exist, which are read below, and that `played` has
    // the view whenever there are no looks.
    if (words.size() < 4 || !isSizeRead || (looks.empty() && !played.contains(view))) {
        std::fprintf(stderr, "usage:\n%s", screenUsage);
        return 2;
    }
    order.course = words[0], order.number = std::atoi(words[1].c_str()), order.file = words[3];
    if (looks.empty())
        played.at(view)(order);
    else
        renderLooks(order, looks);
    return 0;
}

// Puts the steps in front of the other words, so that "match FILE.png" becomes a visit with its
// own list of steps. The path is relative, so it is looked up from the working directory.
static int renderMatch(const Words& words) {
    Words all{"tools/render/visits/match.txt"};
    all.insert(all.end(), words.begin(), words.end());
    return renderVisit(all);
}

// The first word on the command line picks the function, and what that returns becomes the exit
// status. A new picture needs an entry here and a line in `screenUsage`. The last three take no
// further words and work on the content folder under the working directory.
static const std::map<std::string_view, int (*)(const Words&)> pictures{
    {"hole", renderHole},
    {"screen", renderScreen},
    {"live", renderLive},
    {"round", renderRound},
    {"minigame", renderMiniGame},
    {"tutorial", renderTutorial},
    {"bags", renderBags},
    {"home", renderHome},
    {"tournament", renderTournament},
    {"visit", renderVisit},
    {"match", renderMatch},
    {"measure", renderMeasured},
    {"balls", [](const Words&) { return renderBalls("content"); }},
    {"clubs", [](const Words&) { return renderClubs("content"); }},
    {"faces", [](const Words&) { return renderFaces("content"); }},
};

// Exit status 2 means that the words were wrong, and 1 that something failed on the way.
int main(int count, char** arguments) {
    // Without a word the empty name is looked up, which is not in the map, so the usage is
    // printed.
    const auto picture = pictures.find(count > 1 ? arguments[1] : "");
    if (picture == pictures.end()) {
        std::fprintf(stderr, "usage:\n%s", screenUsage);
        return 2;
    }
    try {
        // A name was found, so there are at least two arguments and this range is valid. It is
        // empty when nothing follows the name.
        return picture->second(Words(arguments + 2, arguments + count));
    } catch (const std::exception& error) {
        // What the functions throw, such as a round that does not begin, ends here with its
        // message instead of ending the program abruptly.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
