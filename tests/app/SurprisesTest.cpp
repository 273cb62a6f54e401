#include <fstream>
#include "../RandomUser.h"
#include "../SecondDevice.h"
#include "account/server/AccountPage.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/server/Friends.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameServer.h"

// Three who battle, talk in their club, wait for each other, see films and look for opponents, by touches alone. At any
// moment an account may end, its player may come in on a second device, and the link, the game or the server may fail.
// SURPRISES="0 500" ./test Surprises plays five hundred such evenings, "4711 1" that one again.
using namespace Game;

namespace {

constexpr double longestWayHome = 10;  // seconds

class Evening {
public:
    explicit Evening(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {
        for (int i = 0; i < 3; ++i) players.push_back(std::make_unique<Phone>(optionsOf(i)));
        for (auto& player : players) settle(*player);
    }
    ~Evening() {
        second.reset();
        while (!players.empty()) players.pop_back();  // the first one has the server
    }

    void play(int steps) {
        while (steps-- > 0 && !testing::Test::HasFailure()) {
            Phone& phone = *players[std::size_t(random.between(0, 3))];
            story += "\n" + std::to_string(int(phone.world.time.real)) + " " + nameOf(phone) + ": ";
            if (!phone.user())
                phone.rest(1);
            else if (phone.canTap("playButton"))
                goSomewhere(phone);
            else
                touchSomething(phone);
            if (random.between(0, 3) == 0) surprise(phone);
            if (random.between(0, 4) == 0) expectToComeHome(phone);
        }
        for (auto& player : players) expectToComeHome(*player);
    }
    std::string story;

private:
    Phone::Options optionsOf(int number) {
        return number ? Phone::Options{.with = players.front().get()} : Phone::Options{.server = &server};
    }
    std::string nameOf(Phone& phone) {
        return std::string(1, char('A' + (std::ranges::find(players, &phone, &std::unique_ptr<Phone>::get) - players.begin())));
    }

    // A friend of the others, with money, and in the club.
    void settle(Phone& phone) {
        phone.asServer([&](ServerCall& call) {
            Reward purse;
            purse.things.virtualCoins = 100'000, purse.things.premium = 500;
            giveReward(call, purse);
            for (auto& other : players)
                if (other.get() != &phone && other->user() && server.findPlayer(other->user()->id))
                    makeFriends(call, other->user()->id, Friend::Source::ingame, server.now());
        });
    }

    void touchSomething(Phone& phone) {
        const auto names = phone.choices();
        if (names.empty()) return phone.rest(1);
        tap(phone, names[std::size_t(random.between(0, int(names.size())))]);
    }
    void tap(Phone& phone, const std::string& name) {
        story += name + ", ";
        if (phone.canTap(name)) phone.tap(name, random.unit() < 0.5f ? 0.1 : 1);
    }
    void goSomewhere(Phone& phone) {
        switch (random.between(0, 5)) {
            case 0: tap(phone, "playButton"), tap(phone, "headToHeadButton"), tap(phone, "playFlag"); break;
            case 1: tap(phone, "playButton"), tap(phone, "BattleWidget"), tap(phone, "flag"); break;
            case 2: tap(phone, "friends"), tap(phone, "challengeButton"), tap(phone, "playFlag"); break;
            case 3: tap(phone, "FreeRewardsButton"), tap(phone, "watchButton"); break;
            default: tap(phone, "clubs");
        }
    }

    void surprise(Phone& phone) {
        auto& weather = phone.link->weather();
        switch (random.between(0, 7)) {
            case 0: endAccount(phone); break;
            case 1: comeInElsewhere(phone); break;
            case 2: story += "(hangs) ", weather.isHanging = true, pass(random.between(1.0f, 40.0f)), weather = {}; break;
            case 3:
                story += "(no link) ", weather.isDown = true, phone.link->cutSockets();
                pass(random.between(1.0f, 40.0f)), weather = {};
                break;
            case 4: story += "(the server starts anew) ", server.forgetSessions(), pass(1); break;
            case 5: story += "(killed) ", phone.killAndStart(); break;
            default: story += "(cut) ", weather.messagesUntilCut = random.between(1, 6);
        }
    }
    void pass(double seconds) { players.front()->rest(seconds); }

    // He has asked for it thirty days ago: it ends when he comes in the next time, which is now.
    void endAccount(Phone& phone) {
        if (!phone.user()) return;
        story += "(his account ends) ";
        if (ServerPlayer* his = server.findPlayer(phone.user()->id))
            server.attempt("a test", [&] { his->change<Account>().deletionTime = server.now(); });
        phone.link->cutSockets();
        pass(2);
    }
    void comeInElsewhere(Phone& phone) {
        story += "(another device) ";
        second.emplace(sameAccountAs(phone));
        second->rest(1);
        second.reset();
    }

    // By what he sees; nobody presses a key that is not there. Of two buttons he tries the other one when the first has led
    // nowhere.
    void expectToComeHome(Phone& phone) {
        static constexpr const char* ways[] = {
            "leaveButton", "quietButton", "plainButton", "saveExitButton", "cancelButton", "exitButton",      "backButton",
            "closeButton", "home",        "next",        "flagButton",     "continueButton", "SecondaryButton", "PrimaryButton",
            "settingsButton"};
        phone.link->weather() = {};
        story += "goes home by ";
        std::map<std::string, int> taken;
        const double begin = phone.world.time.real;
        while (!phone.canTap("playButton") && phone.world.time.real < begin + 3 * longestWayHome) {
            std::string way;
            for (const char* each : ways)
                if (phone.canTap(each) && (way.empty() || taken[each] < taken[way])) way = each;
            if (way.empty()) {
                phone.frame();
                continue;
            }
            ++taken[way];
            story += way + ", ";
            phone.tap(way, 0.3);
        }
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << story;
        EXPECT_LT(phone.world.time.real - begin, longestWayHome) << story;
    }

    Random random;
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    std::vector<std::unique_ptr<Phone>> players;
    std::optional<Phone> second;
};

}

TEST(Surprises, LockNobodyInAndStopNobodyElse) {
    int first = 0, count = 1;
    if (const char* wanted = std::getenv("SURPRISES")) std::sscanf(wanted, "%d %d", &first, &count);
    for (int seed = first; seed < first + count && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("evening " + std::to_string(seed));
        LogCapture log;
        Evening evening(seed);
        evening.play(40);
        std::ofstream("/tmp/lk/story." + std::to_string(seed)) << evening.story;  // TEMP
        for (auto& [level, line] : log.lines)
            EXPECT_TRUE(level < LogLevel::Error || line.find("fails on the server") == line.npos) << line << evening.story;
    }
}
