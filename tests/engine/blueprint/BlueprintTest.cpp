/*
 * Writes blueprint texts into a data folder, loads them and checks the nodes, members, events and
 * states that come of them. The components and records at the top tell by `describe` which members
 * and methods a text may name, and the constants below them register the components. The later
 * tests give faulty texts: by default loading throws all mistakes together, while with
 * `leavesOutMistakes` it logs them and builds what it can.
 */
#include "engine/blueprint/Blueprint.h"

#include <gtest/gtest.h>

#include "engine/blueprint/States.h"
#include "engine/files/Folder.h"
#include "engine/interface/Element.h"
#include "engine/interface/Label.h"
#include "engine/log/Log.h"
#include "engine/math/Curve.h"

using namespace engine;

namespace {

struct TestButton : Component {
    Event<> onClick;
    Event<bool> onToggle;
    static void describe(Fields<TestButton>& f) {
        f.event("onClick", &TestButton::onClick), f.event("onToggle", &TestButton::onToggle);
    }
};
// The one number tells which method ran last: On adds 1, Show sets 10 or -10, and Name sets the
// length of its text.
struct TestPanel : Component {
    int shown = 0;
    void On() { ++shown; }
    void Show(bool isShown) { shown = isShown ? 10 : -10; }
    void Name(const std::string& name) { shown = int(name.size()); }
    static void describe(Fields<TestPanel>& f) {
        f.method("On", &TestPanel::On), f.method("Show", &TestPanel::Show), f.method("Name", &TestPanel::Name);
    }
};
struct UITestPart : Component {
    static void describe(Fields<UITestPart>&) {}
};
// A plain record, no component. Its fields are looked up by name inside one element of the list,
// so each `Stat` piece fills one record.
struct TestStat {
    Ref<Label> statName, statValue;
    static void describe(Fields<TestStat>& f) {
        f("statName", &TestStat::statName), f("statValue", &TestStat::statValue);
    }
};
// Filled from a line such as `delays  delay=0.5 callback=claim`; the event is bound to methods
// just like that of a button.
struct TestDelay {
    float delay = 0;
    Event<> callback;
    static void describe(Fields<TestDelay>& f) {
        f("delay", &TestDelay::delay), f.event("callback", &TestDelay::callback);
    }
};
// Records may hold lists of records: `pauses` lines stand indented below the `choices` line they
// belong to.
struct TestOptions {
    int loops = 1;
    Curve curve;
    std::vector<TestDelay> pauses;
    static void describe(Fields<TestOptions>& f) {
        f("loops", &TestOptions::loops), f("curve", &TestOptions::curve), f("pauses", &TestOptions::pauses);
    }
};
// Has each sort of member that a blueprint can fill: references, lists of nodes and of records,
// nested settings, a piece to make later, events and methods.
struct TestScreen : Component {
    Ref<Label> title;
    Ref<TestButton> claimButton;
    Ref<TestPanel> testPanel;
    Ref<UITestPart> uiTestPart;
    std::vector<Ref<Node>> pages;
    std::vector<TestStat> stats;
    std::vector<TestDelay> delays;
    TestOptions options;
    std::vector<TestOptions> choices;
    // Holds the piece called Row, which is not built along with the screen but made on demand with
    // `instantiate`.
    BlueprintRef Row;
    Event<> onNews, onRewards;
    // -1 is no argument used here, so a tap that never came can be told from one that did.
    int claims = 0, tapped = -1;
    bool toggled = false, wasComplete = false;
    void claim() { ++claims; }
    void tap(int which) { tapped = which; }
    void toggle(bool isOn) { toggled = isOn; }
    // Notes what is already filled in when `created` runs, since a look after loading could not
    // tell the order.
    void created() override { wasComplete = title && claimButton && !stats.empty(); }
    static void describe(Fields<TestScreen>& f) {
        f("title", &TestScreen::title), f("claimButton", &TestScreen::claimButton), f("pages", &TestScreen::pages),
            f("stats", &TestScreen::stats);
        // These may be missing; a member given without `optional` makes a mistake when no element
        // bears its name.
        f.optional("testPanel", &TestScreen::testPanel), f.optional("uiTestPart", &TestScreen::uiTestPart);
        f("delays", &TestScreen::delays), f("options", &TestScreen::options), f("choices", &TestScreen::choices),
            f("Row", &TestScreen::Row);
        f.event("onNews", &TestScreen::onNews), f.event("onRewards", &TestScreen::onRewards);
        f.method("claim", &TestScreen::claim), f.method("tap", &TestScreen::tap),
            f.method("toggle", &TestScreen::toggle);
    }
};
// Adds nothing of its own; it stands for a derived screen that takes the place of its base in a
// blueprint that extends another.
struct BetterScreen : TestScreen {
    static void describe(Fields<BetterScreen>& f) { f.inherit<TestScreen>(); }
};
struct SmallScreen : Component {
    Ref<Label> title;
    void claim() {}
    static void describe(Fields<SmallScreen>& f) {
        f("title", &SmallScreen::title), f.method("claim", &SmallScreen::claim);
    }
};
const ComponentClass<TestButton> testButton("TestButton");
const ComponentClass<TestPanel> testPanel("TestPanel");
const ComponentClass<UITestPart> uiTestPart("UITestPart");
// Registered with a prefix, yet the blueprints write only the last part, `TestScreen`.
const ComponentClass<TestScreen> testScreen("Test.Screens.TestScreen");
const ComponentClass<BetterScreen> betterScreen("BetterScreen");
const ComponentClass<SmallScreen> smallScreen("SmallScreen");

struct BlueprintTest : testing::Test {
    // The order of these members matters: the folder comes from the outer world, and the world
    // under test takes that folder as its content. The scope comes last, so it ends before the
    // world it makes current.
    World outer;
    Folder folder = outer.part<DataFolder>();
    World world{{.clock = std::make_shared<ManualClock>(), .contentFolders = {folder.at("")}}};
    World::Scope scope{world};

    void write(const std::string& path, std::string_view text) {
        folder.write("blueprints/" + path + ".blueprint", text);
    }
    Node& make(const std::string& path) { return Blueprint::load(world, path)->instantiate(); }
    // Gives the whole message, one mistake to a line. Each call writes over the same file, so
    // messages begin with `Wrong` whatever the text is.
    std::string mistakesIn(std::string_view text) {
        write("Blueprints/Wrong", text);
        try {
            Blueprint::load(world, "Wrong");
            return "";
        } catch (const BlueprintError& error) {
            return error.what();
        }
    }
};

// Used whole by two tests and line by line by a third, which looks for exact line beginnings;
// changed blanks here would make its search miss. Blocks without indentation after the first are
// pieces that the screen can use by name.
constexpr std::string_view screen = R"(TestScreen  at=fill options.loops=3
    options.curve=0:0,0.5:2,1:1   // more settings of the line above
  delays  delay=0.5 callback=claim
  delays  delay=1.5 callback=hint.Show(true)
  + TestPanel
  + UITestPart
  Label title  at=top margin=48 text="Stage 1" color=ink/60%
  TestButton claimButton  at=bottom size=fill,144 onClick=claim,hint.On onToggle=toggle
  Node pages  layout=column gap=8
    state onNews  news.active=true
    state onRewards  rewards.active=true
    Node news  active=false
    Node rewards  active=false
  Node stats  layout=row
    Stat
    Stat  statName.text="Players"
  Node hint
    + TestPanel

Node Stat
  Label statName  text="Putts"
  Label statValue
  TestButton  onClick=tap(7)

Node Row  size=fill,96
  Label name
)";

}

TEST_F(BlueprintTest, AWholeScreenFindsItsMembersByName) {
    write("Blueprints/Screens/TestOne", screen);
    Node& root = make("Blueprints/Screens/TestOne");
    TestScreen& made = *root.get<TestScreen>();
    // The root is called after the file, not after its kind.
    EXPECT_EQ(root.name(), "TestOne");
    EXPECT_TRUE(made.wasComplete);  // before `created`
    EXPECT_EQ(made.title->text(), "Stage 1");
    EXPECT_EQ(made.options.loops, 3);
    EXPECT_NEAR(made.options.curve.at(0.5f), 2, 1e-5f);
    EXPECT_EQ(made.testPanel.get(), root.get<TestPanel>());  // called like its class
    EXPECT_EQ(made.uiTestPart.get(), root.get<UITestPart>());
    ASSERT_EQ(made.pages.size(), 2u);
    EXPECT_EQ(made.pages[1]->name(), "rewards");
    ASSERT_EQ(made.stats.size(), 2u);
    EXPECT_EQ(made.stats[0].statName->text(), "Putts");
    // The second Stat sets its own text from outside; the first keeps what the piece says.
    EXPECT_EQ(made.stats[1].statName->text(), "Players");

    TestPanel& hint = *root.child("hint")->get<TestPanel>();
    made.claimButton->onClick();
    EXPECT_EQ(made.claims, 1);
    // One click calls both methods on the line, `claim` on the screen and `On` in the hint.
    EXPECT_EQ(hint.shown, 1);
    made.claimButton->onToggle(true);
    EXPECT_TRUE(made.toggled);
    ASSERT_EQ(made.delays.size(), 2u);
    made.delays[1].callback();
    // The line gives the argument: Show(true) sets 10, whatever On had counted before.
    EXPECT_EQ(hint.shown, 10);
    // Index 0 is the claim button, which stands earlier in the text; 1 is the button in the first
    // Stat.
    root.findAllBelow<TestButton>()[1]->onClick();
    EXPECT_EQ(made.tapped, 7);  // a method above the piece, with a fixed argument

    Node& row = made.Row.instantiate(&root);
    EXPECT_EQ(row.name(), "Row");
    EXPECT_TRUE(row.child("name"));
}

TEST_F(BlueprintTest, StatesSayWhatDiffersAndTakeItBack) {
    write("Blueprints/TestTwo", screen);
    // The short name finds the file below Blueprints as well as the full path does in the test
    // above.
    Node& root = make("TestTwo");
    TestScreen& made = *root.get<TestScreen>();
    // The state bears the name of the event, and that alone connects them; the screen has no code
    // for it.
    made.onNews();
    EXPECT_TRUE(made.pages[0]->isActive());
    made.onRewards();
    // The new state first takes back what the old one had changed.
    EXPECT_FALSE(made.pages[0]->isActive());
    EXPECT_TRUE(made.pages[1]->isActive());
    // Leaving the state gives the page back what its own line says, active=false.
    EXPECT_TRUE(setState(*root.child("pages"), ""));
    EXPECT_FALSE(made.pages[1]->isActive());

    write("Blueprints/Wide", "Node  size=10,10\n  tablet  size=20,20 active=false\n");
    Node& wide = make("Wide");
    // The `tablet` line applies to a node that already exists and is undone by the next change of
    // shape; nothing is loaded again.
    world.part<ScreenShape>().set(true);
    EXPECT_FALSE(wide.isActive());
    world.part<ScreenShape>().set(false);
    EXPECT_TRUE(wide.isActive());
}

TEST_F(BlueprintTest, AKindOfItsOwnExposesWhatItWants) {
    // `expose` says what a user of the kind may reach: `text` goes to the heading, and elements
    // written inside a Card land in its content.
    write("Kit/Card",
          "Node  size=fill,fit\n  expose  text=heading.text children=content\n  Label heading\n  Label secret  "
          "text=\"inner\"\n  Node content  layout=column\n");
    write("Blueprints/Uses",
          "TestScreen\n  Card first  text=\"One\"\n    Label title  text=\"inside\"\n    TestButton claimButton\n  "
          "Card stats\n  Node pages\n\nNode Row\n");
    Node& root = make("Uses");
    Node& card = *root.child("first");
    EXPECT_EQ(card.child("heading")->get<Label>()->text(), "One");
    // Though it now lies inside the card's content, the screen above still finds it as its member.
    EXPECT_EQ(card.child("content/title")->get<Label>(), root.get<TestScreen>()->title.get());

    // A blueprint can be the root of another. BetterScreen derives from the TestScreen already
    // there and replaces it, so one is left, with the members filled in again.
    write("Blueprints/Extends", "Uses\n  + BetterScreen  options.loops=9\n");
    Node& extended = make("Extends");
    EXPECT_EQ(extended.findAllBelow<TestScreen>().size(), 1u);
    auto* better = extended.get<BetterScreen>();
    ASSERT_TRUE(better);
    EXPECT_EQ(better->options.loops, 9);
    EXPECT_TRUE(better->title);
}

TEST_F(BlueprintTest, EachRecordOfAListHasListsOfItsOwn) {
    write("Blueprints/Choices",
          "TestScreen\n  choices  loops=1\n    pauses  delay=0.5\n    pauses  delay=1\n  choices  loops=2\n"
          "    pauses  delay=2\n  Label title\n  TestButton claimButton\n  Node stats\n  Node pages\n\nNode Row\n");
    auto& choices = make("Choices").get<TestScreen>()->choices;
    ASSERT_EQ(choices.size(), 2u);
    ASSERT_EQ(choices[0].pauses.size(), 2u);
    // The third pause belongs to the second choice and is not added to the list before it.
    ASSERT_EQ(choices[1].pauses.size(), 1u);
    EXPECT_EQ(choices[1].pauses[0].delay, 2);
}

TEST_F(BlueprintTest, AllMistakesComeAtOnceWithTheirLines) {
    // Three faults in one text: a missing member, an unknown method and an unknown kind. Loading
    // goes on after each, and the message lists them by line.
    std::string three = mistakesIn(
        "SmallScreen  at=fill\n  Label titel  text=\"x\"\n  TestButton claimButton  onClick=clam\n  Lable other\n");
    EXPECT_EQ(
        three,
        "Wrong.blueprint:1: SmallScreen needs an element \"title\" (Label); did you mean \"titel\" in line 2?\n"
        "Wrong.blueprint:3: claimButton.onClick: nothing above it has a method \"clam\"; did you mean \"claim\"?\n"
        "Wrong.blueprint:4: unknown kind \"Lable\"; did you mean \"Label\"?");
    // Knows a single text, stage.title. A text without quotes is looked up here by file and key,
    // so stage.titel has to be told as missing.
    world.part<TextSource>().find = [](std::string_view file, std::string_view key) {
        return file == "stage" && key == "title" ? std::optional<std::string>("Stage") : std::nullopt;
    };
    struct Case {
        std::string text, expected;
    };
    // Each expected text is only a part of the message, so the cases pin down the line number or
    // the hint where these matter.
    for (auto& [text, expected] :
         {Case{"Node  sise=10\n", ":1: Wrong.sise: unknown key \"sise\"; did you mean \"size\"?"},
          {"Node\n  Label title  text=stage.titel\n", ":2: title.text: there is no text \"stage.titel\""},
          {"Node\n  Label title  textSize=big\n", "expected a number"},
          {"Node\n  Label a\n  Label a\n", ":3: two neighbours are called \"a\""},
          {"Node\n  + Nothing\n", "unknown component \"Nothing\""},
          {"Node\n  Piece\n\nNode Piece\n  Piece\n", "\"Piece\" contains itself"},
          {"Node\n  state a  x.active=true\n", "unknown key \"x\""},
          {"Node\n  TestButton  onClick=panel.On\n", "there is no element \"panel\""},
          {"Node\n  TestButton  onToggle=panel.Name\n  Node panel\n    + TestPanel\n", "takes another argument"},
          {"Node\n  TestButton  onToggle=panel.TestPanel.Name\n  Node panel\n    + TestPanel\n",
           "takes another argument"},
          {"Node\n  TestButton  onClick=panel.TestPanel.On(5)\n  Node panel\n    + TestPanel\n", "takes no argument"},
          {"Node\n   Label odd\n", ":2: blanks before \"Label\": 3; they are read as 2"},
          {"Node  at = top\n", "is no setting"},
          {"", "an empty blueprint"}})
        EXPECT_NE(mistakesIn(text).find(expected), std::string::npos) << text << "\n" << mistakesIn(text);
    // No suggestion may follow: the nearest known word would be the very one that was written.
    EXPECT_TRUE(mistakesIn("SmallScreen  title.textSize=9\n").ends_with("unknown key \"title\"")) << "that word itself";
    // The counterpart to the case above with stage.titel: the right key loads without a mistake.
    EXPECT_EQ(mistakesIn("Node\n  Label title  text=stage.title\n"), "");
}

TEST_F(BlueprintTest, InAGameAMistakeCostsItsSettingAndNoMore) {
    world.part<Blueprints>().leavesOutMistakes = true;  // as in the game's program
    write("Blueprints/Wrong",
          "SmallScreen  sise=10\n  Label title  text=\"Stage\" textSize=big\n   TestButton claim  onClick=clam\n");
    // Has to listen before the blueprint is loaded, as the mistakes are logged on the way.
    LogCapture log;
    Node& root = make("Wrong");
    // Only the faulty textSize is dropped; the text on the same line still applies.
    EXPECT_EQ(root.get<SmallScreen>()->title->text(), "Stage");
    EXPECT_TRUE(root.child("claim")) << "with a blank too many it still stands beside the line above";
    for (const char* mistake :
         {":1: Wrong.sise", ":2: title.textSize", ":3: blanks before \"TestButton\"", ":3: claim.onClick"})
        EXPECT_TRUE(log.contains("content/blueprints/Blueprints/Wrong.blueprint" + std::string(mistake))) << mistake;

    // A line with wrong blanks goes where it was meant to.
    std::function<std::string(Node&)> outline = [&](Node& node) {
        std::string text = node.name() + std::to_string(node.components().size()) + "(";
        for (Node* child : node.children()) text += outline(*child);
        return text + ")";
    };
    write("Blueprints/Wrong", screen);
    // Comes between writing the file anew and loading the same path again.
    world.part<Blueprints>().forget();
    // The outline of the faultless text is the measure for all the slips below.
    const std::string right = outline(make("Wrong"));
    // Each pair moves one line too far left or right, or starts it with a tab. All of them must
    // still give the same tree.
    for (auto [line, slip] : {std::pair{"  delays  delay=0.5", "delays  delay=0.5"},
                              {"  + UITestPart", "\t+ UITestPart"},
                              {"  + UITestPart", " + UITestPart"},
                              {"  + UITestPart", "    + UITestPart"},
                              {"    + TestPanel", "  + TestPanel"},
                              {"    + TestPanel", "   + TestPanel"},
                              {"  Label title", "    Label title"},
                              {"  TestButton claimButton", "TestButton claimButton"},
                              {"Node Row", " Node Row"}}) {
        std::string text(screen);
        // The line break before the search text ties it to the start of a line, so `  + TestPanel`
        // with two blanks does not match the one with four. The + 1 leaves that break in place.
        text.replace(text.find("\n" + std::string(line)) + 1, std::strlen(line), slip);
        write("Blueprints/Wrong", text);
        world.part<Blueprints>().forget();
        EXPECT_EQ(outline(make("Wrong")), right) << slip;
    }
    EXPECT_TRUE(log.contains("a tab; it counts as two blanks"));

    write("Kit/Sign", "Node\n  expose text=words.text\n  Label words\n");
    write("Blueprints/Wrong", "Node\n  Sign sign\n    Label here\n");  // which takes no elements inside
    world.part<Blueprints>().forget();
    // Sign exposes no `children`, yet the label is kept and can be found from the root.
    EXPECT_TRUE(make("Wrong").child("here"));

    // What code counts on has to be there.
    for (const char* text : {"SmallScreen\n  Label titel\n", "Node\n  Lable title\n", "Node\n  + Nothing\n", ""}) {
        world.part<Blueprints>().forget();
        EXPECT_NE(mistakesIn(text), "") << text;
    }
}
