/*
 * Reports failures to a GameFatalMessageManager and checks the message shown, the player's answer
 * and the restart asked for. Connection, Configuration and Restarts replace what the manager talks
 * to; Restarts only writes down the reasons, so the same world lives on through several cases. The
 * usual order is begin(), a failure, some time for the popup, shown(), answer(), and time again
 * until the restart is asked for.
 */
#include "app/GameFatalMessageManager.h"
#include "app/ReloadManager.h"
#include "assets/AssetSettings.h"
#include "core/events/EventHub.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Button.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "ui/views/ViewFixture.h"

using namespace Game;

namespace {

struct Connection final : ConnectionServiceApi {
    GameServerProxy* serverProxy() override { return nullptr; }
    void stop() override { isStopped = true; }
    void pause() override {}
    Promise<> resume() override { return Promise<>::resolved(); }
    void setMaintenanceWindowId(std::int64_t) override {}
    bool isStopped = false;
};

struct Configuration final : RuntimeConfigServiceApi {
    std::optional<RuntimeConfig> getCachedRuntimeConfig() const override { return std::nullopt; }
    bool isInMaintenanceMode() const override { return isInMaintenance; }
    bool isInMaintenance = false;
};

struct Restarts final : ReloadManager {
    bool willReloadNextFrame() const override { return !reasons.empty(); }
    // Keeps what follows the last colon and space, so "Fatal: system.error" would become
    // "system.error". A reason has to contain that separator.
    void schedule(const std::string& reason) override { reasons.push_back(reason.substr(reason.rfind(": ") + 2)); }
    std::vector<std::string> reasons;
};

// Texts are their own keys here.
struct FatalMessageTest : ViewFixture {
    FatalMessageTest() {
        // The services are registered before begin() starts the manager, which may look for them.
        auto& services = managers.add<ServiceLocator>();
        services.registerService<ConnectionServiceApi>(connection);
        services.registerService<RuntimeConfigServiceApi>(configuration);
        begin();
    }
    // The first message wins for as long as a manager lives, so each case needs a new one. The old
    // one gets a frame to go before the next is added.
    void begin() {
        if (messages) messages->destroy();
        world.frame();
        messages = &managers.add<GameFatalMessageManager>();
        messages->startRoutine(messages->startupInitializer());
        world.frame();  // from here on it hears of failures
        restarts.reasons.clear();
    }
    std::string shown() {
        std::string text;
        // Joins the labels in the order they are found, as in title|body|button.
        for (auto* label : layer.node().findAllBelow<Label>()) text += (text.empty() ? "" : "|") + label->text();
        return text;
    }
    void answer() {
        for (Button* button : layer.node().findAllBelow<Button>())
            if (button->node().name() == "flagButton") return button->onClick();
    }

    std::shared_ptr<Connection> connection = std::make_shared<Connection>();
    std::shared_ptr<Configuration> configuration = std::make_shared<Configuration>();
    Restarts& restarts = managers.add<Restarts>();
    UILayer& layer = *ui.getUILayer(LayerType::FatalMessage);
    Ref<GameFatalMessageManager> messages;
    Published<ServiceExceptionEvent> failures;
};

}

TEST_F(FatalMessageTest, EachFailureHasItsMessageAndEndsInARestart) {
    using enum RequestErrorCode;
    struct Case {
        RequestErrorCode code;
        const char *message, *reason;
    };
    // The body of the forced upgrade is a single label put together from three texts, hence no
    // bars between them.
    for (auto& [code, message, reason] :
         {Case{INVALID_SESSION_ID, "common.alert|system.duplicateSession|common.continue", "INVALID SESSION"},
          Case{UPGRADE_REQUIRED,
               "system.forcedupdate-title|"
               "system.forcedupdate-body-startsystem.forcedupdate-body+androidsystem.forcedupdate-body-end|"
               "system.forcedupdate-go",
               "FORCED UPGRADE"},
          Case{SERVICE_ERROR, "common.alert|system.error|common.ok", "system.error"},
          Case{MAINTENANCE_MODE, "system.maintenance-title|system.maintenance-body|common.ok",
               "system.maintenance-body"},
          Case{SESSION_NOT_FOUND, "system.cantConnectToServer-title|system.cantConnectToServer-body|common.ok",
               "system.cantConnectToServer-body"}}) {
        begin();
        failures.publish({.exception = std::make_shared<RequestException>(code)});
        run(1);
        EXPECT_EQ(shown(), message);
        // The message alone asks for no restart; that waits for the answer.
        EXPECT_TRUE(connection->isStopped && messages->busy() && restarts.reasons.empty());
        answer();
        run(1);
        EXPECT_EQ(restarts.reasons, std::vector<std::string>{reason});
    }
}

TEST_F(FatalMessageTest, TheFirstOneWins) {
    input.addLock("purchase");
    // An aborted download brings no message, so the manager stays free for the next report.
    messages->showFatalDLCMessage(DownloadAbortedException());
    EXPECT_FALSE(messages->busy());
    configuration->isInMaintenance = true;
    // Maintenance goes before the error code: without it SERVICE_ERROR would show system.error.
    // The three reports that follow change nothing.
    messages->showFatalGameServerMessage(RequestErrorCode::SERVICE_ERROR);
    messages->showDefaultFatalPopup();
    messages->showFatalDLCMessage(std::runtime_error("no bundle"));
    failures.publish({.exception = std::make_shared<RequestException>(RequestErrorCode::SESSION_EXPIRED)});
    run(1);
    EXPECT_EQ(shown(), "system.maintenance-title|system.maintenance-body|common.ok");
    // The purchase lock from the beginning has to be gone, or the player could be kept from
    // pressing the button.
    EXPECT_FALSE(input.isLocked());
    answer();
    run(1);
    EXPECT_EQ(restarts.reasons.size(), 1u);
}

TEST_F(FatalMessageTest, TheGameStartsAnewAlsoWhenTheMessageCannotBeShown) {
    // The popup's blueprint now names a kind that does not exist, so there is no button to press
    // and the restart has to come without an answer.
    write("Modals/GenericModal", "NoSuchKind\n");
    messages->showDefaultFatalPopup();
    run(1);
    EXPECT_EQ(restarts.reasons, std::vector<std::string>{"system.cantConnectToServer-body - ex"});
}
