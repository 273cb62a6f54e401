/*
 * Lets the game reach the menu and then has FlowManager ask its questions, pressing the popups'
 * buttons and watching whether the promise resolves, which popup comes next and which link is
 * opened. Each test makes its calls in one game, so what an earlier answer left in the settings
 * decides what comes later. modal() and answer() let time pass, as a popup counts only once it has
 * finished showing.
 */
#include "account/UserServiceApi.h"
#include "app/GameStart.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "models/GameDataServiceApi.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

struct Browser final : Device {
    std::string opened;
    void open(const std::string& link) override { opened = link; }
};

// In the main menu, signed in.
struct FlowQuestionsTest : testing::Test {
    FlowQuestionsTest() {
        start.begin();
        EXPECT_TRUE(start.reachesTheMenu());
        const auto data = getService<GameDataServiceApi>().getCachedGlobalGameData();
        // Writes into the cached data itself, which the game reads too, so the link needs no
        // change on the server.
        const_cast<GlobalGameData&>(*data).settings["androidRateUsURL"] = ratingPage;
    }
    std::string modal() {
        start.run(0.6f);
        const auto* view = start.shown(LayerType::Popups);
        return view ? view->name() : "";
    }
    void answer(std::string_view button) {
        EXPECT_TRUE(start.press(LayerType::Popups, button)) << button;
        start.run(0.6f);
    }

    static constexpr const char* ratingPage = "https://example.org/rate";
    StartServer server;
    LogCapture log;
    std::shared_ptr<Browser> device = std::make_shared<Browser>();
    GameStart start{server, server.disk.part<DataFolder>().at("player"), device};
};

}

TEST_F(FlowQuestionsTest, ARatingIsAskedForAtMostOnceADayAndNeverAfterANo) {
    auto& flow = *FlowManager::instance();
    const auto settings = getService<UserServiceApi>().getUser()->clientSettings;
    auto asked = flow.showRateUsModalIfAllowed();
    EXPECT_EQ(modal(), "PreRateUsModal");
    answer("PrimaryButton");
    EXPECT_EQ(modal(), "RateUsModal");
    // A no to the second question only puts off the next time: dontShowRateUs stays unset, and the
    // question returns below.
    answer("SecondaryButton");
    EXPECT_TRUE(asked.isResolved());
    EXPECT_TRUE(flow.showRateUsModalIfAllowed().isResolved()) << "not again today";

    // A moment one second in the past ends the pause without a day having to go by.
    settings->rateUsCooldown = TimeUtil::gameTimeNow() - 1s;
    asked = flow.showRateUsModalIfAllowed();
    EXPECT_EQ(modal(), "PreRateUsModal");
    start.shown(LayerType::Popups)->layer->unloadAndHideCurrentView();
    start.run(1);
    EXPECT_TRUE(asked.isResolved()) << "closed without an answer";

    settings->rateUsCooldown = TimeUtil::gameTimeNow() - 1s;
    asked = flow.showRateUsModalIfAllowed();
    EXPECT_EQ(modal(), "PreRateUsModal");
    // A no to the first question is for good, and the end of the pause does not bring it back.
    answer("SecondaryButton");
    EXPECT_TRUE(asked.isResolved());
    settings->rateUsCooldown = TimeUtil::gameTimeNow() - 1s;
    EXPECT_TRUE(flow.showRateUsModalIfAllowed().isResolved());
    EXPECT_EQ(modal(), "");
    const auto& saved = server.server->player("player-1").get<User>();
    EXPECT_TRUE(saved.clientSettings && saved.clientSettings->dontShowRateUs);

    // The pause already lies in the past, so only the flag has to be taken back.
    settings->dontShowRateUs = false;
    asked = flow.showRateUsModalIfAllowed();
    for (const char* question : {"PreRateUsModal", "RateUsModal"}) {
        EXPECT_EQ(modal(), question);
        // Still empty at the second question, so the link opens only after both have been agreed
        // to.
        EXPECT_EQ(device->opened, "");
        answer("PrimaryButton");
    }
    EXPECT_TRUE(asked.isResolved());
    EXPECT_EQ(device->opened, ratingPage);
    EXPECT_TRUE(settings->dontShowRateUs) << "who has rated is not asked again";
}

TEST_F(FlowQuestionsTest, WhoWasToldWhyIsNotToldAgain) {
    auto& flow = *FlowManager::instance();
    flow.verifyAccountAuthentication();
    EXPECT_EQ(modal(), "GenericModal");
    answer("plainButton");  // "Cancel"
    EXPECT_EQ(modal(), "");
    // Cancelling does not count as having been told, so the explanation comes again.
    flow.verifyAccountAuthentication();
    EXPECT_EQ(modal(), "GenericModal");
    answer("flagButton");
    EXPECT_EQ(modal(), "StartAccountVerification");
    start.shown(LayerType::Popups)->layer->unloadAndHideCurrentView();
    start.run(1);
    // After agreeing it does count, and this call goes straight to the verification.
    flow.verifyAccountAuthentication();
    EXPECT_EQ(modal(), "StartAccountVerification");
}
