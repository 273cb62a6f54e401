/*
 * Writes a blueprint into a data folder, builds a world that reads it beside the regular content,
 * and times how a screen layer opens it again and again. A call loads the view, lays it out at
 * once and resets the layer's history, so that calls do not pile up on one another.
 */
#include "Bench.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

constexpr std::string_view screenText = R"(
UIScreen  at=fill showAnimation=SHOW_INSTANT hideAnimation=HIDE_INSTANT
  ScreenFrame  title="Tournaments"
    Entry
    Entry
    Entry
    Entry
    Entry
    Entry
    Entry
    Entry

Card Entry
  Heading  text="Links Masters"
  Body  text="Nine holes by the sea. Three rounds count."
  ProgressBar
  Node  size=fill,fit layout=row gap=24
    SecondaryButton  text="Rules"
    PrimaryButton  text="Play"
)";

// A screen of eight cards whose blueprint has been read: from the request until it is live and laid out, without the
// frames that pass meanwhile.
Bench openScreen("ui", [] {
    // This world only lends its data folder; the screen itself lives in the second one.
    World outer;
    Folder folder = outer.part<DataFolder>();
    folder.write("blueprints/Blueprints/Bench.blueprint", screenText);
    World world({.clock = std::make_shared<ManualClock>(), .contentFolders = {folder.at(""), "content"}});
    World::Scope scope(world);
    Node& interface = Blueprint::load(world, "Common/Interface")->instantiate();
    UILayer& screens = *interface.get<UIManager>()->getUILayer(LayerType::Screen);
    Canvas& canvas = *interface.get<Canvas>();
    for (int i = 0; i < 10; ++i) world.frame();
    int number = 0;
    auto open = [&] {
        // Each call passes a new number. Frames turn only while the load is pending.
        auto load = screens.addView("Bench", ++number);
        while (load.isPending()) world.frame();
        canvas.layOutNow();
        screens.resetLayerHistory();
    };
    // One opening outside the timing, so that the first reading of the blueprint is not counted.
    open();
    report("ui.open_screen", secondsPerCall(open) * 1000, "ms");
});

}
