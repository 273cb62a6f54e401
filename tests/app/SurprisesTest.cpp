#include "../RandomUser.h"
#include "../SecondDevice.h"
#include "../Switches.h"
#include "../WayHome.h"
#include "account/server/AccountPage.h"
#include "app/StartupManager.h"
#include "core/services/ServiceLocator.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/server/Friends.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameServer.h"

// Three players battle, talk in their club, wait for each other, see films and look for opponents, by touches alone. At
// any moment an account may end, its player may come in on a second device, or the link, the game or the server may
// fail. SURPRISES="0 500" ./test Surprises plays five hundred such evenings, "4711 1" plays that one again.
using namespace Game;

namespace {

class SurprisingEvening {
public:
    explicit SurprisingEvening(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {
        startServer();
        for (int i = 0; i < 3; ++i)
            players.push_back(std::make_unique<Phone>(
                Phone::Options{.server = &*server, .with = i ? players.front().get() : nullptr}));
    }
    ~SurprisingEvening() {
        second.reset();
        while (!players.empty()) players.pop_back();  // the first one has the clock
    }

    void play(int steps) {
        while (steps-- > 0 && !testing::Test::HasFailure()) {
            Phone& phone = *players[std::size_t(random.between(0, 3))];
            story += "\n" + std::to_string(int(phone.world.time.real)) + " " + nameOf(phone) + ": ";
            if (phone.canTap("playButton")) {
                settle(phone);
                goSomewhere(phone);
            } else if (!phone.canTap("acceptButton") || random.between(0, 3) == 0 || !tap(phone, "acceptButton")) {
                touchSomething(phone);
            }
            if (random.between(0, 3) == 0) surprise(phone);
            if (random.between(0, 4) == 0) expectToComeHome(phone);
        }
        for (auto& player : players)
            if (!testing::Test::HasFailure()) expectToComeHome(*player);
    }
    std::string story;

private:
    void startServer() { server.emplace(GameServer::Settings{.folder = disk.part<DataFolder>().inside("server")}); }
    std::string nameOf(Phone& phone) {
        return std::string(
            1, char('A' + (std::ranges::find(players, &phone, &std::unique_ptr<Phone>::get) - players.begin())));
    }

    // Makes the player a friend of the others, with money, and a member of their club. This is also done for the new
    // player whom a phone has once an account has ended.
    void settle(Phone& phone) {
        const std::string id = phone.user()->id;
        if (!server->findPlayer(id) || !settled.insert(id).second) return;  // a moment later the game starts anew
        phone.asServer([&](ServerCall& call) {
            Reward purse;
            purse.things.virtualCoins = 100'000, purse.things.premium = 500;
            giveReward(call, purse);
            for (auto& id : settled)
                if (id != call.player.id && server->findPlayer(id))
                    makeFriends(call, id, Friend::Source::ingame, server->now());
        });
        World::Scope inHand(phone.world);
        auto& clubs = getService<GuildServiceApi>();
        if (club.empty())
            clubs.createGuild({.name = "Quiet Nine", .joinMode = GuildJoinMode::PUBLIC, .minimumJoinDivisionId = 1})
                .then(&founding, [this](const std::string& id) { club = id; })
                .ifPossible();
        else
            clubs.joinGuild(club).then([](const GuildInfoPointer&) {}).ifPossible();
        phone.rest(1);
    }

    bool tap(Phone& phone, const std::string& name) {
        if (!phone.runUntil([&] { return phone.canTap(name); }, 2)) return false;
        story += name + ", ";
        phone.tap(name, random.unit() < 0.5f ? 0.1 : 1);
        return true;
    }
    void touchSomething(Phone& phone) {
        const auto names = phone.choices();
        names.empty() ? phone.rest(1) : void(tap(phone, names[std::size_t(random.between(0, int(names.size())))]));
    }
    void goSomewhere(Phone& phone) {
        switch (random.between(0, 5)) {
            case 0: tap(phone, "playButton") && tap(phone, "headToHeadButton") && tap(phone, "playFlag"); break;
            case 1: tap(phone, "playButton") && tap(phone, "BattleWidget") && tap(phone, "flag"); break;
            case 2: tap(phone, "friends") && tap(phone, "challengeButton") && tap(phone, "playFlag"); break;
            case 3:
                if (!tap(phone, "FreeRewardsButton") || !phone.runUntil([&] { return phone.canTap("claimReward"); }, 3))
                    break;
                phone.drag("claimReward", {0, -600});
                tap(phone, "watchButton") && tap(phone, "allow");
                break;
            default: tap(phone, "clubs");
        }
    }

    void surprise(Phone& phone) {
        auto& weather = phone.link->weather();
        switch (random.between(0, 7)) {
            case 0: endAccount(phone); break;
            case 1: comeInElsewhere(phone); break;
            case 2:
                story += "(hangs) ", weather.isHanging = true, pass(random.between(1.0f, 40.0f)), weather = {};
                break;
            case 3:
                story += "(no link) ", weather.isDown = true, phone.link->cutSockets();
                pass(random.between(1.0f, 40.0f)), weather = {};
                break;
            case 4: restartServer(); break;
            case 5: story += "(killed) ", phone.killAndStart(); break;
            default: story += "(cut) ", weather.messagesUntilCut = random.between(1, 6);
        }
    }
    void pass(double seconds) { players.front()->rest(seconds); }

    // The new server knows what it has on the disk, and nobody's session.
    void restartServer() {
        story += "(the server starts anew) ";
        for (auto& player : players) player->link->weather().isDown = true, player->link->cutSockets();
        startServer();
        pass(random.between(1.0f, 20.0f));
        for (auto& player : players) player->link->weather() = {};
    }
    // The player asked for this thirty days ago: the account ends when they come in the next time, which is now.
    void endAccount(Phone& phone) {
        ServerPlayer* atServer = phone.user() ? server->findPlayer(phone.user()->id) : nullptr;
        if (!atServer) return;
        story += "(their account ends) ";
        server->attempt("a test", [&] { atServer->change<Account>().deletionTime = server->now(); });
        phone.link->cutSockets();
        pass(2);
    }
    void comeInElsewhere(Phone& phone) {
        if (!phone.user()) return;
        story += "(another device) ";
        phone.rest(1);  // the first one may be taking the game back right now
        phone.runUntil([] { return StartupManager::gameReady(); });
        second.emplace(sameAccountAs(phone));
        second->rest(1);
        second.reset();
    }

    // Half of the time nothing comes through until the player is home.
    void expectToComeHome(Phone& phone) {
        phone.link->weather() = {};
        const bool isCut = random.between(0, 2) == 0;
        story += isCut ? "goes home without a link by " : "goes home by ";
        phone.link->weather().isHanging = isCut;
        WayHome home(phone);
        home.go();
        phone.link->weather() = {};
        story += home.story;
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << story;
        EXPECT_LT(home.passed(), WayHome::longest) << story;
    }

    Random random;
    World disk;
    std::optional<GameServer> server;  // with the recorded golf, which a phone's own one lacks
    std::set<std::string> settled;
    std::string club;
    Object founding;
    std::vector<std::unique_ptr<Phone>> players;
    std::optional<Phone> second;
};

}

TEST(Surprises, LockNobodyInAndStopNobodyElse) {
    int first = 0, count = 3;
    switches::surprises.read(first, count);
    for (int seed = first; seed < first + count && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("evening " + std::to_string(seed));
        LogCapture log;
        SurprisingEvening evening(seed);
        evening.play(40);
        for (auto& [level, line] : log.lines)
            EXPECT_TRUE(level < LogLevel::Error || line.find("fails on the server") == line.npos)
                << line << evening.story;
    }
}
