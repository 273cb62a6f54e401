#include <gtest/gtest.h>

#include "account/AccountPage.h"
#include "account/GuestService.h"
#include "account/UserServiceApi.h"
#include "account/screens/AccountManagementController.h"
#include "app/BootFlowManager.h"
#include "app/StartupManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "engine/log/Log.h"
#include "engine/net/LocalLink.h"
#include "net/services/BuildSettings.h"
#include "server/GameServer.h"

// The whole game in a player's hands, over the real server: all that follows the first question is touched.
using namespace Game;

namespace {

struct Phone {
    explicit Phone(GameServer& server) : server(server), link(std::make_shared<LocalLink>(world, server)) {
        world.part<Network>().use(link);
        world.part<BuildSettings>().useServer("http://server");
        BootFlowManager::loadBootScene(world);
        reachMenu();
    }
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 30) {
        World::Scope inHand(world);
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
        return isTrue();
    }
    void reachMenu() {
        EXPECT_TRUE(runUntil([] { return Game::StartupManager::gameReady(); }));
        rest();
    }
    void rest(double seconds = 1) {
        runUntil([] { return false; }, seconds);
    }

    // What is there, or comes within some seconds, by its name or its text.
    void tap(const std::string& name) {
        World::Scope inHand(world);
        std::optional<Vec2> place;
        ASSERT_TRUE(runUntil([&] { return (place = placeToTap(world, name)).has_value(); }, 10))
            << name << "; there is:" << allToTap(world);
        for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
            world.part<Input>().push({.kind = kind, .pointer = 1, .position = *place});
            world.frame();
        }
        rest();
    }
    void tapText(std::string_view file, std::string_view key) {
        World::Scope inHand(world);
        tap(translate(file, key));
    }
    void write(const std::string& field, const std::string& text) {
        tap(field);
        World::Scope inHand(world);
        for (int i = 0; i < 20; ++i) world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Backspace});
        world.part<Input>().push({.kind = InputKind::Text, .text = text});
        rest(0.2);
    }
    template <class F>
    auto asks(F call) {
        World::Scope inHand(world);
        return call();
    }
    std::shared_ptr<User> user() {
        return asks([] { return getService<UserServiceApi>().getUser(); });
    }
    std::string code() { return server.player(user()->id).get<PhoneCode>().code; }
    std::string token() { return world.part<CredentialStore>().get(GuestService::GUEST_CREDENTIAL_KEY); }

    GameServer& server;
    World world{{.clock = std::make_shared<ManualClock>(), .usesThreads = false}};
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link;
};

void manage(Phone& phone) {
    phone.asks([] { AccountManagementController().doAccountManagement(); });
}

TEST(AccountByTouch, SecuredFoundOnAnotherDeviceAndKeptFromDeletion) {
    LogCapture log;
    GameServer server;
    Phone old(server);
    const std::string number = "2079460000";
    manage(old);
    old.tapText("settings", "secured-button");
    old.write("phoneNumberInputField", number);
    old.tap("submitBtn");
    old.write("codeInputField", old.code() == "111111" ? "222222" : "111111");
    old.tap("submitBtn");
    old.tapText("common", "ok");  // that was not the code
    old.tap("noCodeReceivedBtn");
    old.tap("resendCodeBtn");
    old.tapText("common", "ok");
    old.write("codeInputField", old.code());
    old.tap("submitBtn");
    old.tapText("common", "ok");
    EXPECT_TRUE(old.asks([] { return getService<AuthServiceApi>().isAccountSecured(); }));
    server.player(old.user()->id).change<User>().globalProgress->virtualCoins = 4321;

    Phone other(server);
    EXPECT_NE(other.user()->id, old.user()->id);
    manage(other);
    other.tapText("auth", "phone");
    other.write("phoneNumberInputField", number);
    other.tap("submitBtn");
    other.write("codeInputField", other.code());
    other.tap("submitBtn");
    other.tapText("common", "ok");  // and the game starts anew by itself
    other.reachMenu();
    EXPECT_EQ(other.user()->username, old.user()->username);
    EXPECT_EQ(other.user()->globalProgress->virtualCoins, 4321);

    auto deletionTime = [&] { return server.player(other.user()->id).get<Account>().deletionTime; };
    for (bool isMeant : {false, true}) {
        other.asks([] { AccountManagementController().doDeleteAccount(); });
        other.tapText("auth", isMeant ? "delete-account.confirm.delete" : "delete-account.confirm.keep");
        EXPECT_EQ(deletionTime().has_value(), isMeant);
    }
    other.tapText("common", "ok");
    other.asks([] { AccountManagementController().doDeleteAccount(); });
    other.tapText("auth", "delete-account.complete.cancel-button");
    other.tapText("common", "ok");
    EXPECT_FALSE(deletionTime());
    for (Phone* phone : {&old, &other}) EXPECT_FALSE(log.contains(phone->token()));
}

TEST(AccountByTouch, WhoSignedOutComesBackByTheLoginScreen) {
    GameServer server;
    Phone phone(server);
    const std::string id = phone.user()->id, name = phone.user()->username;
    manage(phone);
    phone.tapText("auth", "switch-accounts-v3");
    phone.tapText("auth", "play-as-guest");
    phone.reachMenu();
    EXPECT_EQ(phone.user()->id, id);
    EXPECT_EQ(phone.user()->username, name);
}

}
