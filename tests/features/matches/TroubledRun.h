/*
 * Drives two games on one server frame by frame, and from one seeded random source draws troubles
 * such as cut sockets, late messages, restarts and pauses. A derived class plays through playOn;
 * playFor runs with trouble and then mends links and ends pauses, playInPeace runs without. A
 * failed check ends both loops. playRuns repeats such runs for consecutive seeds, so a failing one
 * can be played again by its number.
 */
#pragma once
#include <cstdlib>
#include <iostream>

#include "../../Switches.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "models/User.h"
#include "net/LocalGame.h"

namespace Game {

// Two players go from one event to the next under every kind of trouble. Each run follows from its number alone. A
// derived class says what they play, and what must hold at the end. `Client` is a LocalGame that can start anew.
template <class Client>
class TroubledRun {
public:
    // A vector promises no order in which it destroys its elements, so they are taken from the
    // back by hand.
    virtual ~TroubledRun() {
        while (!players.empty()) players.pop_back();  // the first one has the server
    }

protected:
    TroubledRun(int seed, float troubleInAFrame)
        : random(std::uint64_t(seed) * 2654435761u + 1), troubleInAFrame(troubleInAFrame) {
        constexpr float frameTime = 0.1f;
        players.push_back(std::make_unique<Client>("Ada", LocalGame::Options{.frameTime = frameTime}));
        players.push_back(
            std::make_unique<Client>("Bob", LocalGame::Options{.frameTime = frameTime, .with = players.front().get()}));
        for (auto& player : players) player->player().template change<User>().globalProgress->virtualCoins = purse;
    }

    // What the player does in this frame.
    virtual void playOn(Client& player, bool isDown) = 0;
    virtual void troubleOfItsOwn(Client&) {}
    virtual void forget(Client&) {}  // the player's game has started anew

    static bool hasFailure() { return testing::Test::HasFailure(); }
    bool chance(double share) { return random.unit() < float(share); }
    double now() const { return players.front()->world.time.real; }
    void note(Client& player, const std::string& what) {
        history += std::to_string(now()) + " " + *player.signedInAs + " " + what + "\n";
    }

    void playFor(double seconds) {
        for (const double end = now() + seconds; now() < end && !hasFailure();) frame(true);
        // Peace begins with default weather and nobody aside. A link left down would otherwise
        // stay down, since in this class nothing but trouble() puts it up again.
        for (auto& player : players) player->link->weather() = {}, takeUp(*player);
    }
    void playInPeace(int frames) {
        while (frames-- > 0 && !hasFailure()) frame(false);
    }
    // The pause is forgotten first, or the new game would later be resumed without having been
    // paused. forget() comes last, when the new game is there.
    void startAnew(Client& player, const std::string& why) {
        note(player, why + ", and starts anew");
        aside.erase(&player);
        player.startAnew();
        forget(player);
    }
    static void expectEachOnce(const std::map<std::string, int>& counted) {
        for (auto& [where, times] : counted) EXPECT_EQ(times, 1) << where;
    }

    static constexpr std::int64_t purse = 1'000'000;
    Random random;
    std::vector<std::unique_ptr<Client>> players;
    std::string history;

private:
    void frame(bool isTroubled) {
        players.front()->frame();
        for (auto& player : players) {
            const bool isDown = player->link->weather().isDown;
            if (const auto until = aside.find(player.get()); until != aside.end()) {
                // A player who is aside neither plays nor meets trouble, and a failure waits until
                // they are back.
                if (now() < until->second) continue;
                takeUp(*player);
            }
            // While the link is down a failure is left standing; the restart comes in a frame that
            // finds the link up.
            if (!player->failures.empty() && !isDown) startAnew(*player, "is told that something failed");
            playOn(*player, isDown);
            if (isTroubled && chance(troubleInAFrame)) trouble(*player);
        }
    }
    void takeUp(Client& player) {
        // erase returns 0 for a player who is not aside, so resume() follows a pause and nothing
        // else.
        if (!aside.erase(&player)) return;
        note(player, "takes the game up again");
        player.speaks([&] { player.connection->resume(); });
    }
    void trouble(Client& player) {
        auto& weather = player.link->weather();
        switch (random.between(0, 9)) {
            case 0: note(player, "is cut"), player.link->cutSockets(); break;
            case 1: weather.delay = seconds(random.between(0.0f, 0.8f)); break;
            case 2: weather.messagesUntilCut = random.between(1, 12); break;
            case 3:
                // Written before the switch, so the words tell the state to come: a link that is
                // down now "has a link again".
                note(player, weather.isDown ? "has a link again" : "has no link");
                weather.isDown = !weather.isDown;
                player.link->cutSockets();
                break;
            case 4: startAnew(player, "is killed"); break;
            case 5: note(player, "sees the server start anew"), player.server.forgetSessions(); break;
            case 6:
                note(player, "puts the game aside");
                player.speaks([&] { player.connection->pause(); });
                // Put aside at 12.0 with 5 drawn, the player comes back in the first frame at or
                // after 17.0.
                aside[&player] = now() + random.between(1.0f, 40.0f);
                break;
            default: troubleOfItsOwn(player);
        }
    }

    const float troubleInAFrame;
    std::map<Client*, double> aside;  // until when
};

// Plays the runs that the environment asks for, as "4711 1", or the first ones. Returns how much was played in all of
// them.
template <class Run>
int playRuns(const Switch& wanted, int count) {
    int first = 0, played = 0;
    wanted.read(first, count);
    for (int seed = first; seed < first + count && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        // Declared before the run, so it is still there while the run is torn down.
        engine::LogCapture quiet;
        Run run(seed);
        run.play();
        played += run.played();
    }
    return played;
}

}
