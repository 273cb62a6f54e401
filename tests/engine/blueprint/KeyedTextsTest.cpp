/*
 * Checks that texts given by key are looked up again when the language changes, in labels, tabs,
 * states and component fields, while literal and code-set texts stay.
 */
#include "engine/blueprint/KeyedTexts.h"

#include <gtest/gtest.h>

#include "engine/blueprint/Blueprint.h"
#include "engine/blueprint/States.h"
#include "engine/files/Folder.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"

using namespace engine;

namespace {
struct Notices : Component {
    std::vector<std::string> lines;
    static void describe(Fields<Notices>& f) { f("lines", &Notices::lines); }
};
const ComponentClass<Notices> noticesClass("Notices");
}

TEST(KeyedTexts, AllThatIsOpenFollowsTheLanguage) {
    World outer;
    Folder folder = outer.part<DataFolder>();
    World world{{.contentFolders = {folder.at(""), "content"}}};
    World::Scope scope(world);
    // The lookup below captures this by reference, so changing it changes later answers:
    // "stage.won" gives "en stage-won", then "de stage-won".
    std::string language = "en ";
    world.part<TextSource>().find = [&](auto file, auto key) {
        return std::optional(language + std::string(file) + "-" + std::string(key));
    };
    // Quotes mark literal text and keep "2, 3" one item. The plain label equals the English title,
    // so matching by content would wrongly translate it.
    folder.write("blueprints/Blueprints/Stage.blueprint", R"(
Node  at=fill
  + Notices  lines=stage.first,"2, 3",stage.last
  state won  title.text=stage.won
  Label title  text=stage.title
  Label player  text=stage.nobody
  Label plain  text="en stage-title"
  Label hint  active=false text=stage.hint
  Tabs tabs  tabs=stage.holes,"18"
)");
    Node& canvas = Node::create("canvas");
    canvas.add<Canvas>();
    Node& stage = Blueprint::load(world, "Stage")->instantiate(&canvas);
    auto text = [&](std::string_view name) { return stage.child(name)->findBelow<Label>(Inactive::Include)->text(); };
    auto change = [&](std::string to) { language = std::move(to), changeTexts(world); };
    // Text set by code cuts the label's tie to its key.
    stage.child("player")->get<Label>()->setText("Robin");
    setState(stage, "won");

    change("de ");
    struct {
        const char *name, *text;
    } expected[] = {{"title", "de stage-won"},
                    {"player", "Robin"},
                    {"plain", "en stage-title"},
                    {"hint", "de stage-hint"},
                    {"tabs", "de stage-holes"}};
    for (auto& each : expected) EXPECT_EQ(text(each.name), each.text);
    auto& lines = stage.get<Notices>()->lines;
    EXPECT_EQ(lines, (std::vector<std::string>{"de stage-first", "2, 3", "de stage-last"}));
    // The next change must refresh the remaining entries without restoring the removed one.
    lines.pop_back();
    change("ja ");
    EXPECT_EQ(lines, (std::vector<std::string>{"ja stage-first", "2, 3"}));
    EXPECT_EQ(text("title"), "ja stage-won");
    // Leaving the state must bring back the title's own key in the present language, not the
    // English text it had before.
    stage.get<States>()->leave();
    EXPECT_EQ(text("title"), "ja stage-title");
    change("en ");
    EXPECT_EQ(text("title"), "en stage-title");
}
