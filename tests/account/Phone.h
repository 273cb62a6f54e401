/*
 * Runs a game world frame by frame and works it as a player would: it looks up a place by name or
 * text, pushes pointer and key events there, and lets frames pass. Waiting is measured in the
 * world's own time, which runs on a manual clock and without threads. Requests go over a LocalLink
 * to the given GameServer, whose data some methods read directly. Several methods first put this
 * world in scope, since services and parts are looked up in the current world.
 */
#pragma once
#include <gtest/gtest.h>

#include <set>

#include "account/AccountPage.h"
#include "account/AuthServiceApi.h"
#include "account/GuestService.h"
#include "account/SkipTutorial.h"
#include "account/UserServiceApi.h"
#include "app/BootFlowManager.h"
#include "app/ReloadManager.h"
#include "app/StartupManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/interface/TapPlace.h"
#include "engine/interface/TextField.h"
#include "engine/net/LocalLink.h"
#include "net/Misheard.h"
#include "net/services/BuildSettings.h"

namespace Game {

// The whole game in a player's hands, over the real server: in the main menu, unless the device has no network.
//     Phone phone(server);
//     phone.tap("settings");
//     phone.write("userNameInputField", "Ada");
struct Phone {
    explicit Phone(GameServer& server, std::shared_ptr<Device> device = std::make_shared<Device>(),
                   const std::filesystem::path& folder = {})
        : server(server),
          world{{.clock = std::make_shared<ManualClock>(),
                 .dataFolder = folder,
                 .device = std::move(device),
                 .usesThreads = false}},
          link(std::make_shared<LocalLink>(world, way)) {
        // The server's rule for newcomers, the link and the address must be in place before the
        // boot scene loads, because the start already talks to the server.
        skipTutorial(server);
        world.part<Network>().use(link);
        world.part<BuildSettings>().useServer("http://server");
        BootFlowManager::loadBootScene(world);
        // Without a network there is no wait for the menu, which would end in a failed
        // expectation.
        if (world.settings().device->network() != Device::Network::None) reachMenu();
    }
    // The condition is asked before the first frame, so one that already holds costs no time, and
    // once more at the end, so it must bear being asked repeatedly. atMost is in seconds of the
    // world's time.
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 30) {
        World::Scope inHand(world);
        for (double end = world.time.real + atMost; !isTrue() && world.time.real < end;) world.frame();
        return isTrue();
    }
    void reachMenu() {
        EXPECT_TRUE(runUntil([] { return Game::StartupManager::gameReady(); }));
        rest();
    }
    void startAnew() {
        World::Scope inHand(world);
        ReloadManager::reloadNextFrame("a test");
        // The reload happens only in a coming frame. Without this rest, gameReady() could still
        // answer for the old run and reachMenu() would return at once.
        rest();
        reachMenu();
    }
    void rest(double seconds = 1) {
        runUntil([] { return false; }, seconds);
    }

    // What is there, or comes within some seconds, by its name or its text.
    void tap(const std::string& name) {
        World::Scope inHand(world);
        std::optional<Vec2> place;
        // If nothing turns up, the assertion leaves tap() before place is used, but the calling
        // test goes on.
        ASSERT_TRUE(runUntil([&] { return (place = placeToTap(world, name)).has_value(); }, 10))
            << name << "; there is:" << allToTap(world);
        // Down and up get a frame each, so that the game sees the press before the release.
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
        // Clears up to twenty characters; a longer text would keep its beginning.
        for (int i = 0; i < 20; ++i) world.part<Input>().push({.kind = InputKind::KeyDown, .key = Key::Backspace});
        type(text);
    }
    void type(const std::string& text) {
        // Sends one event for each code point, so a combining mark arrives apart from its letter.
        for (char32_t letter : decodeUtf8(text))
            world.part<Input>().push({.kind = InputKind::Text, .text = encodeUtf8({&letter, 1})});
        rest(0.2);
    }
    std::string whatIsThere() {
        World::Scope inHand(world);
        return allToTap(world);
    }
    // All of it but the way to a hole; buttons of one name by their texts.
    std::vector<std::string> choices() {
        // The list is split at white space, so a name with a space in it would come out as two.
        std::istringstream there(whatIsThere());
        std::vector<std::string> names{std::istream_iterator<std::string>(there), {}};
        for (auto* label : world.findAll<Label>())
            if (!label->isEmpty() && canTap(label->text())) names.push_back(label->text());
        std::erase_if(names, [](const std::string& name) { return name == "playButton" || name == "Play"; });
        return names;
    }
    bool canTap(const std::string& name) {
        World::Scope inHand(world);
        return placeToTap(world, name).has_value();
    }
    void press(Key key) {
        for (InputKind kind : {InputKind::KeyDown, InputKind::KeyUp}) {
            world.part<Input>().push({.kind = kind, .key = key});
            world.frame();
        }
        rest();
    }
    bool findsText(const std::string& text) {
        auto labels = world.findAll<Label>();
        return std::ranges::any_of(labels, [&](auto* label) { return label->text() == text; });
    }
    bool shows(std::string_view file, std::string_view key) {
        World::Scope inHand(world);
        return findsText(translate(file, key));
    }
    std::string textOf(const std::string& field) {
        for (auto* each : world.findAll<TextField>())
            if (each->node().name() == field) return each->text();
        // Tells a missing field from an empty one.
        return "no such field";
    }
    std::shared_ptr<User> user() {
        World::Scope inHand(world);
        auto* services = ServiceLocator::instance();  // none while the game starts anew
        return services && services->hasService<UserServiceApi>() ? getService<UserServiceApi>().getUser() : nullptr;
    }
    // Needs a game that has started: unlike user(), it does not check that the services are there.
    bool isSecured() {
        World::Scope inHand(world);
        return getService<AuthServiceApi>().isAccountSecured();
    }
    // Reads the code from the server's own record, in place of the message a player would get;
    // empty if there is no user.
    std::string code() { return user() ? server.player(user()->id).get<PhoneCode>().code : ""; }
    // All that proves, or has proved, who the player is.
    std::set<std::string> secrets() {
        // One credential kept under two keys counts once.
        std::set<std::string> all;
        for (const char* key : {GuestService::GUEST_CREDENTIAL_KEY, GuestService::ORIGINAL_GUEST_CREDENTIALS_KEY,
                                GuestService::DEVICE_GUEST_CREDENTIALS_KEY})
            if (world.part<CredentialStore>().has(key)) all.insert(world.part<CredentialStore>().get(key));
        return all;
    }
    // Gives the names with a space after each, so an empty result means that no file holds the
    // text. A file that can't be read counts as empty.
    std::string filesWith(const std::string& text) {
        std::string names;
        const auto folder = world.part<DataFolder>().at("");
        for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string name = std::filesystem::relative(entry.path(), folder).string();
            if (!entry.is_regular_file()) continue;
            if (Folder(folder).read(name).value_or("").find(text) != text.npos) names += name + " ";
        }
        return names;
    }

    // Members are built in this order: way needs server, and link needs both way and world. They
    // go in reverse, so the scope ends before its world.
    GameServer& server;
    Misheard way{server};
    World world;
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link;
};

}
