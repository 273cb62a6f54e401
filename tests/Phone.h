#pragma once
#include <gtest/gtest.h>

#include <set>

#include "engine/files/Folder.h"
#include "engine/input/Input.h"
#include "engine/net/LocalLink.h"
#include "engine/world/World.h"
#include "net/Misheard.h"
#include "server/ServerState.h"

namespace Game {

class GameServer;
struct ServerCall;
struct User;

// The whole game as a player uses it, by touches and keys alone. It runs with the real local server, on a clock that
// only these calls move. Each call waits until what it did has come to rest.
//     Phone ada, bob({.with = &ada});  // on one server and in the main menu; both run whenever one of them does
//     ada.tap("settings");             // a name or a text
//     EXPECT_TRUE(ada.shows(settingsScreen)) << ada.whatIsThere();
//     ada.write("userNameInputField", "Ada");
//     ada.press(Key::Enter);
//     EXPECT_EQ(ada.onServer().get<User>().username, ada.user()->username);
//     ada.link->weather().messagesUntilCut = 3;  // see LocalLink
//     bob.killAndStart();
struct Phone {
    // A new player begins in the tutorial. A player who has only learned that finds most of the game still locked by
    // the golf school.
    enum class Player { KnowsTheGame, HasLearned, IsNew };
    struct Options {
        GameServer* server = nullptr;    // without one, that of the other phone or a new one
        Phone* with = nullptr;           // on the same clock; outlives this one
        std::filesystem::path folder{};  // of its data; without one, nothing outlives the phone
        std::shared_ptr<Device>
            device{};  // a plain one with a network; without a network it stays where the start ends
        Player player = Player::KnowsTheGame;
    };
    Phone() : Phone(Options{}) {}
    explicit Phone(GameServer& server) : Phone(Options{.server = &server}) {}
    explicit Phone(Options options);
    ~Phone();

    // --- time
    void frame();  // of all phones that lie together
    bool runUntil(const std::function<bool()>& isTrue, double atMost = 30);
    void rest(double seconds = 1);
    void reachMenu();  // or the tutorial
    void startAnew();  // as after a change of the account
    // The system ends the process, and the player opens the game again. The game finds what was on the disk at this
    // moment, and the server hears no farewell. Days may pass meanwhile, if there is only one phone.
    void killAndStart(Duration away = {});

    // --- hands
    // Touches what is there, or comes within some seconds. It is found by its name or its text.
    void tap(const std::string& name, double thenRest = 1);
    void tapText(std::string_view file, std::string_view key);
    void play(const std::string& mode, double thenRest = 1);  // from home: the flag, then a card of the mode selection
    void drag(const std::string& name, Vec2 pixels);          // from there, in a third of a second
    void write(const std::string& field, const std::string& text);  // in place of what is there
    void type(const std::string& text);
    void press(Key key);

    // --- eyes
    // Whether the view lies on its layer, or comes within some seconds, and can be used. The view is named by its path,
    // or by the end of it.
    bool shows(std::string_view path);
    bool shows(std::string_view file, std::string_view key);  // that text, now
    bool canTap(const std::string& name);
    bool findsText(const std::string& text);
    // The text of a field or a label, or all texts inside of what has this name; none while that is hidden.
    std::string textOf(const std::string& name);
    std::string whatIsThere();  // to tap
    // All that can be tapped, except the way to a hole. Buttons that share a name are told apart by their texts.
    std::vector<std::string> choices();

    // --- the player's own data
    std::shared_ptr<User> user();  // none while the game starts
    ServerState& onServer();       // the player's document there
    // Does to the player what a page of the server may do by itself, such as in a timer. What lies in the call's
    // sideband reaches the player.
    //     ada.asServer([](ServerCall& call) { giveReward(call, coins); });
    void asServer(const std::function<void(ServerCall&)>& change, double thenRest = 1);
    bool isSecured();
    std::string code();  // that was sent to the player
    // All that proves, or has proved, who the player is.
    std::set<std::string> secrets();
    std::string filesWith(const std::string& text);

    World shelf;  // keeps what the phone and its own server have on the disk, unless there is a folder for it
    const std::shared_ptr<GameServer> ownServer;
    GameServer& server;
    Misheard way;  // to the server
    const Options options;
    const std::shared_ptr<std::vector<Phone*>> table;
    std::optional<World> process;
    World& world;  // of the process that runs now
    World::Scope scope{world};
    std::shared_ptr<LocalLink> link;

private:
    World& startProcess(Instant now);
    void begin();
    std::optional<Vec2> placeOf(const std::string& name);
    void touch(InputKind kind, Vec2 place);
};

}
