#include "app/BackKey.h"
#include "app/InAppLinks.h"
#include "app/StandInFlow.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "menu/DeepLinkingServiceApi.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {

// Holds a single link: a new arrival replaces one that was not followed yet, and null means that
// none is waiting.
struct Links final : DeepLinkingServiceApi {
    std::shared_ptr<DeepLinkDescription> getDeepLinkDescription() const override { return link; }
    void clearDeepLink() override { link = nullptr; }
    std::optional<std::string> getReferrerCode() const override { return std::nullopt; }
    void setDeepLinkDescriptionFromString(const std::string& command) override { arrive(command); }
    void arrive(std::string command) {
        link = std::make_shared<DeepLinkDescription>();
        link->command = std::move(command);
    }
    std::shared_ptr<DeepLinkDescription> link;
};

struct LinksAndKeysTest : ViewFixture {
    LinksAndKeysTest() {
        managers.add<ServiceLocator>().registerService<DeepLinkingServiceApi>(deepLinks);
        write("Popup", "UIScreen  at=fill\n");
        write("Stays", "SampleScreen  at=fill ignoreBackButton=true\n");
        write("Screens/Store/StoreScreen", "UIScreen  at=fill\n");
    }
    void open(const char* name, LayerType layer) {
        ui.loadViewIntoLayer(std::string("Blueprints/") + name, layer);
        // Gives the view time to load and appear, so the next step acts on a finished screen.
        run(0.6);
    }
    void press() {
        // Down and up get a frame each, then handle() is called by hand, and a second passes in
        // which a closing view can go.
        world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Back});
        world.frame();
        world.part<Input>().push({.kind = InputKind::KeyUp, .key = Key::Back});
        world.frame();
        backKey.handle();
        run(1);
    }
    std::string nameOn(LayerType type) {
        const auto* view = ui.getUILayer(type)->getCurrentView();
        // An empty layer gives an empty string, so two names can be joined: "B" for popups plus
        // screen says that no popup is left and B still stands.
        return view ? view->name() : "";
    }

    std::shared_ptr<Links> deepLinks = std::make_shared<Links>();
    StandInFlow& flow = managers.add<StandInFlow>();
    BackKey& backKey = managers.add<BackKey>();
    DeepLinkGuide& guide = managers.add<DeepLinkGuide>();
};

}

TEST_F(LinksAndKeysTest, TheBackKeyTakesOneThingAway) {
    open("A", LayerType::Screen);
    open("B", LayerType::Screen);
    const auto answer = ui.openGenericPopup("Leave the match?", "Ken wins hole 4.");
    run(0.6);
    press();
    EXPECT_EQ(nameOn(LayerType::Popups) + nameOn(LayerType::Screen), "B");
    EXPECT_TRUE(answer.isResolved() && !answer.value()) << "no button was pressed";
    press();
    EXPECT_EQ(nameOn(LayerType::Screen), "A") << "the screen leaves the key to its layer";
    open("Stays", LayerType::Screen);
    press();
    EXPECT_EQ(nameOn(LayerType::Popups) + nameOn(LayerType::Screen), "Stays") << "the server has not allowed to leave";
    // Now the key brings up a question over the screen that ignores it, and the next press takes
    // the question away without quitting the game.
    backKey.allowQuit = true;
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "GenericModal");
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "");
    EXPECT_FALSE(Device::current().wantsToQuit());
}

// That would decline an invitation which the player has never read.
TEST_F(LinksAndKeysTest, TheBackKeyLeavesAloneWhatNobodyHasSeen) {
    write("Invitation", "SampleScreen  at=fill lockOnLoad=false\n");
    // The popup takes a hundred frames to load, so the first press() comes too early and must
    // leave it alone; two seconds later the same key closes it.
    ui.loadViewIntoLayer("Blueprints/Invitation", LayerType::Popups, SampleData{.framesToLoad = 100});
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "Invitation");
    run(2);
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "");
}

TEST_F(LinksAndKeysTest, WhoLeavesAFieldWithTheKeyLeavesNothingElse) {
    write("Form", "UIScreen  at=fill\n  TextField field  at=top margin=48\n");
    open("Form", LayerType::Popups);
    // The first press only takes the focus from the field, and the second closes the form.
    ui.getUILayer(LayerType::Popups)->getCurrentView()->node().findBelow<TextField>()->focus();
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "Form");
    press();
    EXPECT_EQ(nameOn(LayerType::Popups), "");
}

TEST_F(LinksAndKeysTest, InAppLinksLeadToTheirPlacesOrSayWhyNot) {
    auto& links = world.part<InAppLinks>();
    links.add("cup", {"cup", [](const InAppLinks::Parts& parts) -> Promise<> {
                          // The link is split at its slash: "cup" has one part and is accepted,
                          // "cup/final" has two and ends as a link that doesn't exist.
                          if (parts.size() > 1) throw InAppLinks::NoSuchLink();
                          return Promise<>::resolved();
                      }});
    links.addScreen("news", "Blueprints/Screens/News/NewsScreen");
    flow.unreachable = {"Blueprints/Screens/News/NewsScreen"};
    // Each row has the link, the screen that the flow should have opened and the message of the
    // refusal, empty where there is none. "CUP" is accepted like "cup", so case does not matter.
    for (auto& [link, opened, refusal] : std::initializer_list<std::tuple<const char*, const char*, const char*>>{
             {"Modes", "Blueprints/Screens/MainMenu/ModeSelectScreen", ""},
             {"news", "", "Unable to load news screen with the following link 'news'."},
             {"CUP", "", ""},
             {"cup/final", "", "Link doesn't exist."},
             {"nowhere", "", "Link doesn't exist."},
             {"", "", "Link is null or empty."}}) {
        flow.opened.clear();
        const auto answer = links.open(link);
        EXPECT_EQ(answer.isRejected() ? answer.failure().message() : "", refusal);
        answer.ifPossible();
        EXPECT_EQ(flow.opened, opened);
    }
    // Resolves although the news screen is still unreachable, so a web address is not taken for
    // the link "news".
    EXPECT_TRUE(links.open("HTTPS://golf.example/News").isResolved());
}

TEST_F(LinksAndKeysTest, ALinkFromOutsideWaitsForItsMomentAndIsFollowedOnce) {
    deepLinks->arrive("store");
    guide.follow();
    EXPECT_EQ(deepLinks->link->level, 0) << "the start is not over";
    guide.isReady = true;
    open("Popup", LayerType::Popups);
    guide.follow();
    EXPECT_EQ(deepLinks->link->level, 0) << "something is open";
    press();
    guide.follow();
    run(1);
    EXPECT_EQ(nameOn(LayerType::Popups), "StoreScreen");
    EXPECT_FALSE(input.isLocked());
    // The link was used up when the store opened, so following again must not bring the store
    // back.
    press();
    guide.follow();
    EXPECT_EQ(nameOn(LayerType::Popups), "");

    deepLinks->arrive("mainmenu");
    guide.follow();
    EXPECT_EQ(flow.opened, "Blueprints/Screens/MainMenu/MainMenuScreen");
    deepLinks->arrive("rewards");
    guide.follow();
    EXPECT_TRUE(guide.rewardRequested());
    open("A", LayerType::Gameplay);
    deepLinks->arrive("store");
    guide.follow();
    EXPECT_FALSE(deepLinks->link) << "nobody is taken out of a game";
}
