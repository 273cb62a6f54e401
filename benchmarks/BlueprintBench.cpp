/*
 * Writes 300 equal screens and a button that they use into a folder, then measures loading them
 * all and building one of them.
 */
#include "Bench.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"

using namespace engine;

static Bench blueprints("engine", [] {
    World files;
    Folder folder = files.part<DataFolder>();
    folder.write("blueprints/Kit/BenchButton.blueprint",
                 "Node  size=fit,112 layout=row pad=48,0 gap=16 align=center\n  expose  text=label.text\n  Image face  "
                 "at=fill color=cream\n"
                 "  Label label  size=fit,fit textSize=44 color=ink\n");
    std::string screen = "Node  at=fill\n";
    // One root and 12 cards of 5 elements make the 61 of the figure's name: the card, its title,
    // and the button with its face and label.
    for (int i = 0; i < 12; ++i)
        screen += "  Node card" + std::to_string(i) +
                  "  size=fill,fit layout=column gap=24\n    Label title  text=\"Card\" color=ink\n    BenchButton "
                  "button  text=\"Open\"\n";
    for (int i = 0; i < 300; ++i)
        folder.write("blueprints/Blueprints/Screen" + std::to_string(i) + ".blueprint", screen);
    World world({.contentFolders = {folder.at("")}});
    World::Scope scope(world);
    double load = secondsPerCall([&] {
        // Forgets what was loaded, or only the first round would read the files.
        world.part<Blueprints>().forget();
        for (int i = 0; i < 300; ++i) Blueprint::load(world, "Screen" + std::to_string(i));
    });
    report("engine.300_blueprint_files_loaded", load * 1000, "ms");
    auto built = Blueprint::load(world, "Screen0");
    // Destroying the screen and the frame after it are part of the figure, and keep screens from
    // piling up between calls.
    report("engine.screen_of_61_elements_built", secondsPerCall([&] {
                                                     built->instantiate().destroy();
                                                     world.frame();
                                                 }) * 1e6,
           "us");
});
