/*
 * Drives generic popups and the generic keyboard through the UI manager and checks what the player
 * sees and what the caller is told. A test opens a popup, runs the world until it stands, finds it
 * in the popup layer, and presses a button or closes it another way. The answer is a promise that
 * settles after the modal has hidden, so the tests run on before they read it. An analytics
 * service registered by the fixture records what an opening posts, and the popup layer is the
 * shared place where the helpers look up the modal.
 */
#include "core/AnalyticsServiceApi.h"
#include "engine/interface/ScrollView.h"
#include "ui/modals/GenericModalController.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {

struct Events final : Game::AnalyticsServiceApi {
    std::vector<std::string> posted;
    void postGeneralEventWithDefaultUser(const std::string& name, const AnalyticsParameters& parameters) override {
        posted.push_back(name + " " + parameters.at("MODAL_TYPE").asText() + " " + parameters.at("TITLE").asText());
    }
};

struct GenericModalTest : ViewFixture {
    std::shared_ptr<Events> analytics = std::make_shared<Events>();
    UILayer& popups = *ui.getUILayer(LayerType::Popups);
    GenericModalTest() { managers.add<Game::ServiceLocator>().registerService<Game::AnalyticsServiceApi>(analytics); }

    // Looks afresh at each call, and gives null once the popup has gone; buttons() and press()
    // need an open one.
    GenericModalController* modal() { return popups.node().findBelow<GenericModalController>(); }
    // The horizontal group comes before the vertical one, so an index counts through both in that
    // order, whichever of them the modal has filled.
    std::vector<Button*> buttons() {
        std::vector<Button*> found;
        for (const char* group : {"card/content/horizontalButtonGroup", "card/content/verticalButtonGroup"})
            for (auto* button : modal()->node().child(group)->findAllBelow<Button>()) found.push_back(button);
        return found;
    }
    // Lays out first, because the tap goes to the pixel at the button's middle and that needs the
    // places of this moment.
    void press(std::size_t index) {
        interface.get<Canvas>()->layOutNow();
        tap(interface.get<Canvas>()->toPixels(Element::of(buttons().at(index)->node())->worldRect().center()));
    }
};

}

TEST_F(GenericModalTest, AnswersWithTheButtonOnceItHasHidden) {
    int actions = 0;
    auto data = std::make_shared<GenericModalData>("Leave the match?", "Ken wins hole 4.", true);
    // A throwing action must neither keep the modal open nor lose the answer. As a rejecting
    // button it answers with nullopt instead of its id LEAVE.
    data->addButton("LEAVE", "Leave", ActionType::REJECT, [&] {
        ++actions;
        throw std::runtime_error("it closes all the same");
    });
    data->addButton("KEEP", "Keep playing", [&] { ++actions; });  // the flag, and so the first
    // Index 0 is KEEP although it was added second, and index 1 is LEAVE. Each round adds one
    // action, so the count is 1 and then 2.
    for (std::size_t index : {0u, 1u}) {
        auto answer = ui.openGenericPopup(data);
        run(1);
        ASSERT_TRUE(modal());
        EXPECT_EQ(buttons().size(), 2u);
        press(index);
        // Further clicks during the hiding must run no action, or the count below would be higher.
        for (Button* button : buttons()) button->onClick();  // it closes already
        EXPECT_TRUE(answer.isPending());
        run(1);
        ASSERT_TRUE(answer.isResolved());
        EXPECT_EQ(answer.value(), index == 0 ? std::optional<std::string>("KEEP") : std::nullopt);
        EXPECT_EQ(actions, int(index) + 1);
        EXPECT_FALSE(modal());
        EXPECT_FALSE(input.isLocked());
    }
    EXPECT_EQ(analytics->posted.back(), "opened-generic-modal action Leave the match?");
}

TEST_F(GenericModalTest, AnswersWithNoneHoweverElseItGoes) {
    struct {
        const char* how;
        std::function<void()> close;
    } cases[] = {
        {"its cross", [&] { modal()->dismiss(); }},
        {"the back key", [&] { popups.unloadAndHideCurrentView(); }},
        {"all closed", [&] { popups.unloadAndHideAllViews(); }},
        {"destroyed", [&] { modal()->node().destroy(); }},
    };
    for (auto& each : cases) {
        auto answer = ui.openGenericPopup("Title", "Message");
        run(1);
        each.close();
        run(1);
        ASSERT_TRUE(answer.isResolved()) << each.how;
        EXPECT_EQ(answer.value(), std::nullopt);
    }
    // Closed before the world has run on, so the popup may not have been shown yet; its answer
    // must still settle.
    auto closedAtOnce = ui.openGenericPopup("Title", "Message");
    popups.unloadAndHideCurrentView();
    run(1);
    EXPECT_TRUE(closedAtOnce.isResolved());
    // A blueprint without the modal's controller makes the opening fail. Forgetting the loaded
    // blueprints is needed for the new text to be read.
    folder.write("blueprints/Blueprints/Modals/GenericModal.blueprint", "Node  at=fill\n");
    world.part<Blueprints>().forget();
    auto cannotOpen = ui.openGenericPopup("Title", "Message");
    run(1);
    EXPECT_TRUE(cannotOpen.isResolved());
}

TEST_F(GenericModalTest, ShowsWhatItsDataAsksFor) {
    struct {
        std::string first, second;
        std::size_t buttons;
    } cases[] = {{"Yes", "No", 2}, {"Yes", "", 1}, {"", "", 0}};
    for (auto& each : cases) {
        ui.openGenericPopup("", "Message", false, each.first, {}, each.second);
        run(1);
        EXPECT_EQ(buttons().size(), each.buttons);
        Button& scrim = *modal()->node().child("veil")->get<Button>();
        EXPECT_EQ(scrim.interactable(), each.buttons > 0);
        EXPECT_FALSE(modal()->node().child("card/closeButton")->isActiveInTree());
        popups.unloadAndHideAllViews(), run(1);
    }
    // Three popups with two events each.
    EXPECT_EQ(analytics->posted.size(), 6u);  // this form tells of an alert and of an action

    for (bool isSignIn : {true, false}) {  // below each other in any case, with one flag on top
        auto stacked = std::make_shared<GenericModalData>(true, SoundClipTypes::popupEnter, isSignIn);
        if (isSignIn) stacked->addButton("sign", "Sign in", GenericButtonData::Action(), ButtonType::APPLE);
        stacked->addButton("Leave", ActionType::REJECT);
        stacked->addButton("Stay");
        stacked->addButton("Ask later");
        ui.openGenericPopup(stacked), run(1);
        interface.get<Canvas>()->layOutNow();
        std::vector<std::string> names;
        // Starts far above the screen so that the first button passes the gap check; each later
        // one must leave 16 below the one before.
        float above = 1e9f;
        for (Button* button : buttons()) {
            names.push_back(button->name() + " " + button->node().findBelow<Label>()->text());
            Rect place = Element::of(button->node())->worldRect();
            EXPECT_GE(above - place.max.y, 16);
            const float pole = button->name() == "flagButton" ? 14 : 0;  // stands left of its cloth
            // The card's 888 less 48 on both sides is 792; the flag's cloth is 14 narrower, 778,
            // as its pole takes the rest.
            EXPECT_NEAR(place.width() + pole, 888 - 2 * 48, 0.5f);
            above = place.min.y;
        }
        // Without a sign-in button, Stay moves ahead of the rejecting Leave and gets the flag.
        // With one, the Apple button leads and the others keep the order in which they were added.
        const std::vector<std::string> withFlag{"flagButton Stay", "plainButton Leave", "plainButton Ask later"},
            signIn{"appleButton Sign in", "plainButton Leave", "plainButton Stay", "plainButton Ask later"};
        EXPECT_EQ(names, isSignIn ? signIn : withFlag);
        EXPECT_FALSE(modal()->node().child("card/content/head/titleText")->isActive());
        popups.unloadAndHideAllViews(), run(1);
    }
}

TEST_F(GenericModalTest, AButtonIsNoSoundAndANameNoMark) {
    // The title's markup must stay plain letters: if it were obeyed, the line would grow past 150.
    // Retry must land as the button's text, and a button given only by its text answers with "1".
    auto answer = ui.openGenericPopup("<size=300%>Ken", "No connection", true, "Retry");
    run(1);
    EXPECT_EQ(buttons().at(0)->node().findBelow<Label>()->text(), "Retry");
    Label& title = *modal()->node().child("card/content/head/titleText")->get<Label>();
    EXPECT_LT(title.element().height(), 150);
    EXPECT_EQ(title.lineCount(), 1);
    press(0);
    run(1);
    EXPECT_EQ(answer.value(), "1");
}

TEST_F(GenericModalTest, ALongMessageScrollsAboveItsButtons) {
    std::string message;
    for (int i = 0; i < 80; ++i) message += "The course is closed until the greens have dried. ";
    ui.openGenericPopup("Closed", message), run(1);
    const Rect screen = interface.get<Canvas>()->element().worldRect(), button = buttons().at(0)->element().worldRect();
    EXPECT_GT(button.min.y, screen.min.y);
    ScrollView& scroll = *modal()->node().findBelow<ScrollView>();
    EXPECT_TRUE(scroll.isActive());
    EXPECT_GT(scroll.content->height(), scroll.window().height());
}

TEST_F(GenericModalTest, NobodyWritesBehindAModal) {
    auto& field = Node::create("field", &screens.node()).add<TextField>();
    world.frame();
    field.focus();
    ASSERT_TRUE(field.isWriting());
    ui.openGenericPopup("Title", "Message"), run(1);
    EXPECT_FALSE(field.isWriting());
}

TEST_F(GenericModalTest, EachModalHasItsOwnVeil) {
    auto warning = std::make_shared<GenericModalData>("Leave?", "Ken wins.", true);
    warning->isWarning = true;
    ui.openGenericPopup(warning), run(1);
    Node& first = modal()->node();
    auto veil = [](Node& modal) { return modal.child("veil")->get<CanvasGroup>()->alpha(); };
    EXPECT_EQ(first.child("card/content/head/titleText")->get<Label>()->color(), Palette::hazard);
    EXPECT_EQ(veil(first), 1);
    ui.openGenericPopup("Second", "Message");
    run(0.1);
    Node& second = *popups.node().children().back();
    EXPECT_GT(veil(second), 0);
    EXPECT_LT(veil(second), 1);
    run(1);
    popups.unloadAndHideCurrentView();
    run(0.1);
    EXPECT_LT(veil(second), 1);
    EXPECT_EQ(veil(first), 1);
}

TEST_F(GenericModalTest, OneTextIsWrittenAtATime) {
    std::vector<std::string> heard;
    auto hear = [&](const char* who) {
        return [&, who](bool isConfirmed, const std::string& text) {
            heard.push_back(std::string(who) + (isConfirmed ? "+" : "-") + text);
        };
    };
    // The second request is refused within its call, so it is heard before the first one's opening
    // text. That text is then reported once before any letter is typed.
    ui.openGenericKeyboard("Heron", hear("first"), [&](const std::string& text) { heard.push_back(text); });
    ui.openGenericKeyboard("Lake", hear("second"));
    run(0.1);
    world.part<Input>().push({.kind = InputKind::Text, .text = "s"});
    run(0.1);
    ui.forceCancelAnyOpenGenericKeyboard();
    run(0.1);
    EXPECT_EQ(heard, (std::vector<std::string>{"second-", "Heron", "Herons", "first-Herons"}));
    ui.openGenericKeyboard("Bay", hear("third"));
    run(0.1);
    interface.findBelow<TextField>()->node().parent()->child("buttons/ok")->get<Button>()->click();
    EXPECT_EQ(heard.back(), "third+Bay");

    struct Phone final : TouchKeyboard {
        Status state = Status::visible;
        Status status() const override { return state; }
        std::string text() const override { return "typed"; }
        void hide() override { state = Status::canceled; }
    };
    struct {
        TouchKeyboard::Status end;
        const char* heard;
    } cases[] = {{TouchKeyboard::Status::done, "x+typed"}, {TouchKeyboard::Status::lostFocus, "x-typed"}};
    // The typed text comes back either way; done makes it confirmed and lostFocus does not.
    for (auto& each : cases) {
        run(0.1);
        // The keyboard belongs to whoever opened it; this pointer is used only while the text is
        // still being edited.
        Phone* phone = nullptr;
        world.part<TouchKeyboards>().open = [&](const std::string&, int) {
            auto made = std::make_unique<Phone>();
            phone = made.get();
            return made;
        };
        ui.openGenericKeyboard("", hear("x"));
        run(0.1);
        phone->state = each.end;
        run(0.1);
        EXPECT_EQ(heard.back(), each.heard);
    }
}
