/*
 * Measures two costs of the widgets: a frame in which the sample pages lie still, and a frame in
 * which a very long list scrolls. Both use Screen, a world with a manual clock and a single canvas
 * under which blueprints are shown. The list's blueprint is written to the data folder before it
 * is shown.
 */
#include "Bench.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/widgets/NewsTicker.h"

using namespace Game;

namespace {

// Members are built in the order written, and that order matters: the folder comes from the outer
// world, the inner world reads the folder, the scope makes that world the current one, and only
// then is the root node created.
struct Screen {
    World outer;
    Folder folder = outer.part<DataFolder>();
    World world{{.clock = std::make_shared<ManualClock>(), .contentFolders = {folder.at(""), "content"}}};
    World::Scope scope{world};
    Node& root = Node::create("Canvas");
    Screen() {
        root.add<Canvas>();
        world.part<Blueprints>().isPreview = true;  // screens are seen without anybody who opens them
    }
    Node& show(const std::string& path) { return Blueprint::load(world, path)->instantiate(&root); }
    void run(int frames) {
        while (frames--) world.frame();
    }
};

// Every widget of the sample pages that ever rests, once what comes in has come; and a list of 10,000 rows of two kinds
// on its way.
Bench widgets("ui", [] {
    {
        // The braces end this screen before the next one begins, so the sample pages add nothing
        // to the frames of the list.
        Screen screen;
        for (const char* page : {"Shown", "Lists", "Helpers", "Controls", "Choice", "Standings", "Scene", "Season"}) {
            Node& shown = screen.show("Samples/Widgets" + std::string(page));
            if (auto* ticker = shown.findBelow<NewsTicker>()) ticker->node().setActive(false);  // it never rests
        }
        // Opening movements must be over before the timing, or the figure would not be one of
        // widgets at rest.
        screen.run(300);
        report("ui.resting_widgets", secondsPerCall([&] { screen.world.frame(); }) * 1000, "ms");
    }
    Screen screen;
    screen.folder.write("blueprints/Blueprints/Bench.blueprint", R"(
Scroll  at=fill
  + QorGeneralScrollAdapter  spacing=20
    scrollItems  blueprint=Plain
    scrollItems  blueprint=Opening

Card Plain  size=fill,200

Card Opening  size=fill,144
  + QorGeneralExpandableItemAction  expandCollapseButton=open
  SecondaryButton open  text="Open"
  Node expandContent
)");
    auto& list = *screen.show("Bench").get<QorGeneralScrollAdapter>();
    std::vector<QorGeneralData::Model> models;
    for (int i = 0; i < 10'000; ++i) {
        // Indexes 0, 3, 6 and so on become expandable, which makes 3,334 of the 10,000 rows; the
        // other 6,666 are plain.
        if (i % 3)
            models.push_back(std::make_shared<BasicModel>("Plain"));
        else
            models.push_back(std::make_shared<BasicExpandableModel>(300.0f, "Opening"));
    }
    list.data.ResetItems(std::move(models));
    screen.run(10);
    auto& view = *list.node().get<ScrollView>();
    float position = 0;
    report("ui.adapter_scroll_frame", secondsPerCall([&] {
                                          // The list moves 60 a frame up to 700,020 and then
                                          // starts again at 0. Rows of 200 and 144 with 20 between
                                          // them come to about two million, so the end is never
                                          // reached and rows keep changing.
                                          position = position > 700000 ? 0 : position + 60;
                                          view.scrollTo({0, position}, Seconds(0));
                                          screen.world.frame();
                                      }) * 1000,
           "ms");
});

}
