/*
 * Opens sample pages from their blueprints, taps, types and swipes on them as a player would, and
 * checks what the cards then show. A test calls open() first, which loads a page and finds its
 * scroll view; the helpers then look up cards and elements by name or labels by text. Because the
 * widgets move over time, the tests run the world between an action and its check, and the length
 * of that run is part of what is tested. Some checks look at a moment in the middle of a movement,
 * others at its end.
 */
#include "engine/describe/Json.h"
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/TextField.h"
#include "engine/math/Palette.h"
#include "engine/picture/Camera.h"
#include "ui/views/InputLockManager.h"
#include "ui/widgets/VisibilityManager.h"
#include "ui/widgets/WidgetFixture.h"

using namespace Game;

namespace {

// The pages of widgets in a player's hands: each card answers as it promises.
struct SamplePagesTest : WidgetFixture {
    Ref<Node> page;
    Ref<ScrollView> scroll;  // its first
    std::map<std::string, std::string> texts =
        readJson<std::map<std::string, std::string>>(*Folder("content/blueprints/Blueprints/Samples").read("en.lang"));

    SamplePagesTest() {
        world.part<Blueprints>().isPreview = true;  // the pages are seen without anybody who opens them
        // Keys are joined as file and key, such as "sample.you". at() throws for a text that the
        // language file lacks instead of giving an empty one.
        world.part<TextSource>().find = [this](std::string_view file, std::string_view key) {
            return std::optional(texts.at(std::string(file) + "." + std::string(key)));
        };
    }
    // Has to come before card(), text() and tapOn(), which reach their nodes through the scroll
    // view found here. Layout and the 0.3 seconds come before anything is measured or tapped.
    void open(const char* name) {
        page = Blueprint::load(world, name)->instantiate(&root);
        scroll = page->findBelow<ScrollView>();
        canvas.layOutNow();
        run(0.3);
    }
    // The name must be that of a direct child of the scrolled content.
    Node& card(const char* name) { return *scroll->content->node().child(name); }
    // Finds the first element with exactly this name, hidden ones included, since tests also ask
    // about parts that are switched off. Throwing puts the missing name into the failure.
    Element& element(Node& inside, std::string_view name) {
        for (Element* each : inside.findAllBelow<Element>(Inactive::Include))
            if (each->node().name() == name) return *each;
        throw std::runtime_error("there is no " + std::string(name));
    }
    std::string text(const char* inCard, std::string_view name) {
        return element(card(inCard), name).node().get<Label>()->text();
    }
    // Searches the whole interface, not just one card, and gives null if no label has exactly this
    // text. Tests also use that to show that a row is absent.
    Label* label(std::string_view wanted) {
        for (Label* each : root.findAllBelow<Label>())
            if (each->text() == wanted) return each;
        return nullptr;
    }
    // Does not scroll, so the button has to be in view already. A failed ASSERT leaves just this
    // method, and the calling test goes on.
    void press(std::string_view wanted) {  // a button with this text
        Label* text = label(wanted);
        ASSERT_TRUE(text) << "there is no button " << wanted;
        tap(middle(*Element::of(text->node())));
        run(1);
    }
    void tapOn(const char* inCard, std::string_view name) {
        Element& wanted = element(card(inCard), name);
        // Scrolls without a movement. The middle is read after the short run, when the element
        // stands in its new place.
        scroll->bringIntoView(wanted, Seconds(0));
        run(0.1);
        tap(middle(wanted));
        // Enough for the tap itself. A test that waits for an animation has to run on.
        run(0.1);
    }
};

}

TEST_F(SamplePagesTest, HelpersFollowWhatTheyShow) {
    open("Samples/WidgetsHelpers");
    EXPECT_EQ(text("Power", "share"), "40");
    const Element& strength = element(card("Power"), "strength");
    // 0.4 of the width beyond the middle is nine tenths of the way along, enough to change the
    // advice.
    tap(middle(strength) + Vec2(strength.width() * 0.4f, 0));
    run(0.1);
    EXPECT_EQ(text("Power", "advice"), "per cent: it may fly wide");

    tapOn("Wind", "blows");
    EXPECT_TRUE(element(card("Wind"), "TimerPill").node().isActive());
    tapOn("Wind", "blows");
    EXPECT_FALSE(element(card("Wind"), "TimerPill").node().isActive());

    tapOn("Way", "SecondaryButton");
    run(0.8);
    EXPECT_EQ(text("Way", "lie"), "The ball lies on the green.");
    EXPECT_LT(element(card("Way"), "line").height(), 200);

    // The text is set from code and not typed, and both the copy and the plate must still follow
    // it within 0.6 seconds.
    element(card("Initials"), "field").node().get<TextField>()->setTextSilently("Marta K.");
    run(0.6);
    EXPECT_EQ(text("Initials", "copy"), "Marta K.");
    EXPECT_GT(element(card("Initials"), "plate").width(), 200);

    tapOn("Colour", "Dot");
    EXPECT_EQ(text("Colour", "word"), "It will be easy to find.");
    tapOn("Colour", "Dot");
    EXPECT_EQ(text("Colour", "word"), "Choose a colour");

    tapOn("Bag", "QuietButton");
    run(0.4);
    EXPECT_EQ(element(card("Bag"), "more").height(), 112);

    // Three quick taps must leave one note, not three. Two seconds later it is gone again.
    for (int i = 0; i < 3; ++i) tapOn("Cheer", "SecondaryButton");
    run(0.4);
    EXPECT_EQ(element(card("Cheer"), "note").node().children().size(), 1u);
    run(2);
    EXPECT_EQ(text("Cheer", "coins"), "1,250");
    EXPECT_TRUE(element(card("Cheer"), "note").node().children().empty());
}

TEST_F(SamplePagesTest, StatesAreToldInTurn) {
    open("Samples/WidgetsShown");
    auto alpha = [&](const char* name) { return element(card("Order"), name).node().get<CanvasGroup>()->alpha(); };
    // Time for all three to appear, so that the button starts them anew from a finished state.
    run(2);
    EXPECT_EQ(alpha("third"), 1);
    tapOn("Order", "SecondaryButton");
    run(0.4);  // the last one is still to come
    EXPECT_GT(alpha("first"), alpha("third"));
    run(1);
    EXPECT_EQ(alpha("third"), 1);

    tapOn("Duel", "SecondaryButton");
    EXPECT_EQ(text("Duel", "reach"), "230 yd");
    EXPECT_EQ(element(card("Duel"), "bar").node().get<Graphic>()->color(), Palette::mown);

    // Each tap moves the prize on by one step, and the third one pays.
    const char* words[] = {"Two more.", "One more.", "500 coins are yours."};
    for (const char* word : words) {
        tapOn("Prize", "PrimaryButton");
        EXPECT_EQ(text("Prize", "word"), word);
    }
}

TEST_F(SamplePagesTest, WhatMovesArrivesAndComesBack) {
    open("Samples/WidgetsMoves");
    // Hides the fixture's press() in this test: it takes a card and the number of a button in it,
    // and scrolls there first.
    auto press = [&](const char* inCard, int which) {
        auto buttons = card(inCard).findAllBelow<Button>();
        scroll->bringIntoView(*Element::of(buttons.at(std::size_t(which))->node()), Seconds(0));
        run(0.1);
        tap(middle(*Element::of(buttons.at(std::size_t(which))->node())));
        run(1);
    };
    press("Wheel", 0);
    EXPECT_EQ(element(card("Wheel"), "lamp").node().get<Graphic>()->color(), Palette::sand);
    // The Y of the up direction is the cosine of the tilt, so 0.99 or more means upright to within
    // about 8 degrees.
    EXPECT_NEAR(element(card("Wheel"), "Prize").node().up().y, 1, 0.01);
    run(1.5);
    // The lamp's colour was for a moment only and has gone back by now; one channel is enough to
    // tell.
    EXPECT_NEAR(element(card("Wheel"), "lamp").node().get<Graphic>()->color().b, Palette::brass.b, 0.01);

    // The first button shows the back and the second the front. The third round proves that the
    // card can be turned again after coming back.
    for (int side : {0, 1, 0}) {
        press("Sides", side);
        EXPECT_EQ(element(card("Sides"), "cardBack").node().isActive(), side == 0);
        EXPECT_EQ(element(card("Sides"), "cardFront").node().isActive(), side == 1);
    }

    // Four rows of 72 and one more for the sum. The second button folds both away to nothing.
    EXPECT_EQ(element(card("Scores"), "sheet").height(), 4 * 72);
    EXPECT_EQ(element(card("Scores"), "sum").height(), 72);
    press("Scores", 1);
    EXPECT_EQ(element(card("Scores"), "sheet").height() + element(card("Scores"), "sum").height(), 0);

    const float before = element(card("Flight"), "line").height();
    press("Flight", 0);
    EXPECT_GT(element(card("Flight"), "line").height(), before + 400);
    // An X above one half means that the needle leans more than 30 degrees to the side.
    EXPECT_GT(element(card("Flight"), "needle").node().up().x, 0.5f);

    press("Letter", 0);
    EXPECT_GT(element(card("Letter"), "sheet").width(), 800);
    press("Letter", 1);
    EXPECT_NEAR(element(card("Letter"), "sheet").width(), 144, 0.1);
}

TEST_F(SamplePagesTest, ControlsTakeWhatTheyAreGiven) {
    open("Samples/WidgetsControls");
    tapOn("Course", "choice");
    run(0.3);
    // Names are compared with their capitals: "choice" is what opens the list, "Choice" the first
    // entry in it.
    tapOn("Course", "Choice");
    run(0.3);
    EXPECT_EQ(text("Course", "label"), "Cliff Bay");
    EXPECT_GE(element(card("Course"), "list").anchoredPosition().y, 336);  // out of its window again

    tapOn("Holes", "back");
    EXPECT_FALSE(element(card("Holes"), "out").node().isActive());
    EXPECT_TRUE(element(card("Holes"), "home").node().isActive());

    const Element& stake = element(card("Stake"), "Slider");
    scroll->bringIntoView(stake, Seconds(0));
    run(0.1);
    // 0.49 of the width beyond the middle is 99 hundredths of the way along, and 0.99 of 500 is
    // the 495 in the text field.
    tap(middle(stake) + Vec2(stake.width() * 0.49f, 0));
    run(0.1);
    EXPECT_EQ(element(card("Stake"), "TextField").node().get<TextField>()->text(), "495");

    tapOn("Gift", "send");
    run(0.5);
    EXPECT_EQ(text("Gift", "note"), "Marta has it.");
    // Once sent, the gift cannot be sent again until the other button resets the card.
    EXPECT_FALSE(element(card("Gift"), "send").node().get<Button>()->interactable());
    tapOn("Gift", "SecondaryButton");
    EXPECT_TRUE(element(card("Gift"), "send").node().get<Button>()->interactable());

    tapOn("Paint", "SecondaryButton");
    run(0.4);
    EXPECT_EQ(element(card("Paint"), "paint").node().get<Graphic>()->color(), Palette::brass);

    tapOn("Rules", "IconButton");
    run(0.4);
    // Opening the row adds 112 to its 104.
    EXPECT_EQ(element(card("Rules"), "row").height(), 104 + 112);
    tapOn("Rules", "fold");
    run(0.4);
    EXPECT_EQ(element(card("Rules"), "fold").node().findBelow<Label>()->text(), "↓");

    tapOn("Map", "Toggle");
    // The toggle switches off the face on the map and leaves the label as it was.
    EXPECT_FALSE(element(card("Map"), "map").node().findBelow<Face>()->isEnabled());
    EXPECT_TRUE(element(card("Map"), "map").node().findBelow<Label>()->isEnabled());
}

TEST_F(SamplePagesTest, WhatIsInTheMiddleCanBeTaken) {
    open("Samples/WidgetsChoice");
    // The outermost choices are the hard cases, as one side of them is empty, and yet each must be
    // able to reach the middle.
    for (const char* end : {"Last", "First"}) {
        press(end);
        press("Take it");
        std::vector<float> signs;
        for (Element* each : root.findAllBelow<Element>())
            if (each->node().name() == "sign") signs.push_back(each->worldRect().center().x);
        // Exactly one sign may be there, so the one from the first round must be gone in the
        // second.
        ASSERT_EQ(signs.size(), 1u) << end;
        EXPECT_NEAR(signs[0], Element::of(root)->worldRect().center().x, 2) << end;
    }
}

TEST_F(SamplePagesTest, ARoundCarriesThePlayerUpTheList) {
    open("Samples/WidgetsStandings");
    run(1);
    const std::string own = texts.at("sample.you");
    auto* light = page->child("light")->get<CanvasGroup>();
    // True if the player's label exists and its centre lies within the window of the list. A row
    // beyond the edge does not count, and neither does one that is missing.
    auto isInSight = [&] {
        const Label* name = label(own);
        return name && scroll->window().worldRect().contains(Element::of(name->node())->worldRect().center());
    };
    EXPECT_FALSE(isInSight());
    press("Play a round");
    run(3);
    ASSERT_TRUE(isInSight());
    EXPECT_TRUE(label("730 points"));
    // The ride up the list must not leave the input locked behind it.
    EXPECT_FALSE(world.part<InputLocks>().isLocked());

    tap(middle(*Element::of(label(own)->node())));
    run(0.5);
    EXPECT_EQ(element(*page, "toolTip").node().get<CanvasGroup>()->alpha(), 1);

    tap(middle(element(*page, "IconButton")));  // to another division
    run(0.5);
    // Another division hides the tip and has no row for the player, so the next button has to find
    // the way back as well.
    EXPECT_EQ(element(*page, "toolTip").node().get<CanvasGroup>()->alpha(), 0);
    EXPECT_FALSE(label(own));
    press("Where am I?");
    ASSERT_TRUE(isInSight());
    EXPECT_EQ(light->alpha(), 1);
    // The row need not meet the centre exactly, but has to stand within 40 of it.
    EXPECT_NEAR(middle(element(*page, "center")).y, middle(*Element::of(label(own)->node())).y, 40);
    tap({540, 100});
    run(0.3);
    EXPECT_EQ(light->alpha(), 0);
}

TEST_F(SamplePagesTest, ASceneDoesAsItsButtonsSay) {
    open("Samples/WidgetsScene");
    Node* scene = world.findNode("scene");
    // The scene stands on its own in the world and not below the page, so it is looked up by name.
    ASSERT_TRUE(scene && !scene->parent());
    const Node& ball = *scene->child("ball");
    const float tee = ball.position().x;
    press("Putt");
    run(1);
    EXPECT_GT(ball.position().x, tee + 6);
    press("Take back");
    EXPECT_NEAR(ball.position().x, tee, 0.01);
    EXPECT_FALSE(Camera::main()) << "the scene is on the screen";
    // Takes the scene along although it is no child of the page. The reference to the ball must
    // not be used from here on.
    page->destroy();
    run(0.1);
    EXPECT_FALSE(world.findNode("scene"));
}

TEST_F(SamplePagesTest, ASeasonFollowsWhatHappens) {
    open("Samples/WidgetsSeason");
    // Returns a copy of the rectangle, so each call measures anew and an earlier result does not
    // change.
    const auto rect = [&](const char* inCard, std::string_view name) {
        return element(card(inCard), name).worldRect();
    };
    tapOn("Way", "SecondaryButton");
    run(1);
    EXPECT_GT(rect("Way", "grown").width(), 800);
    // The sign moves with the end of the bar but must not stick out of its card.
    EXPECT_LT(rect("Way", "sign").max.x, Element::of(card("Way"))->worldRect().max.x);

    tapOn("Cup", "SecondaryButton");
    run(0.6);
    EXPECT_NEAR(element(card("Cup"), "letters").node().get<Label>()->color().b, Palette::lightBrass.b, 0.01);

    tapOn("Rewards", "second");
    run(0.4);
    // The chosen reward grows to 440, twice its usual 220, and its neighbour still ends 36 before
    // the card's edge.
    EXPECT_NEAR(rect("Rewards", "second").width(), 440, 1);
    EXPECT_NEAR(rect("Rewards", "third").max.x, Element::of(card("Rewards"))->worldRect().max.x - 36, 1);
    tapOn("Rewards", "third");
    run(0.4);
    EXPECT_NEAR(rect("Rewards", "second").width(), 220, 1);

    auto* agree = element(card("Terms"), "agree").node().get<Button>();
    EXPECT_FALSE(agree->interactable());
    ScrollView& terms = *card("Terms").findBelow<ScrollView>();
    // The terms scroll within a page that scrolls too, so their window is brought into view before
    // it is swiped.
    scroll->bringIntoView(terms.window(), Seconds(0));
    run(0.1);
    swipe(middle(terms.window()), middle(terms.window()) - Vec2(0, 400));
    run(1);
    // The button is freed by reading down to the end, not by time.
    EXPECT_TRUE(agree->interactable());

    const auto& sky = element(card("Weather"), "sky").node();
    EXPECT_EQ(sky.get<CanvasGroup>()->alpha(), 1);
    tapOn("Weather", "Toggle");
    run(0.5);
    EXPECT_EQ(sky.get<CanvasGroup>()->alpha(), 0);
    // At alpha 0 the face is switched off as well, and the second tap has to bring back both.
    EXPECT_FALSE(sky.findBelow<Face>()->isEnabled());
    tapOn("Weather", "Toggle");
    run(0.5);
    EXPECT_EQ(sky.get<CanvasGroup>()->alpha(), 1);
    EXPECT_TRUE(sky.findBelow<Face>()->isEnabled());
}
