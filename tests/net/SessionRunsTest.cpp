/*
 * Plays clients against a GameServer while links are cut, slowed or hung and client processes end,
 * then compares what the client saw with what the server wrote down. The ledger commands append a
 * number to the player's Ledger and push it back, so a lost or repeated call shows in the list of
 * numbers. Life issues the calls and collects answers, pushes and failures; expectWhole judges a
 * life that ended well. SessionRun strings several lives together, hands the resend list of one to
 * the next and keeps in mustArrive the numbers that may no longer be missing.
 */
#include <cstdlib>

#include "../Switches.h"
#include "LocalGame.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"

// Sessions under every kind of trouble. Each run follows from its number alone: SESSION_RUNS="4711 1" ./test
// SessionRuns plays run 4711 again, SESSION_RUNS="0 10000" the first ten thousand.
using namespace Game;

namespace {

struct LedgerEntry {
    int number = 0;
    std::string note;
    static void describe(Fields<LedgerEntry>& f) { f("number", &LedgerEntry::number), f("note", &LedgerEntry::note); }
};
struct LedgerReadCommand : ClientCommand {  // may overtake others
    using Params = LedgerEntry;
    using Result = LedgerEntry;
    static constexpr Kind kind = Question;
};
struct LedgerBuyCommand : LedgerReadCommand {
    static constexpr Kind kind = Deed;
};
struct LedgerShotCommand : LedgerBuyCommand {
    static constexpr bool isPersistent = true;
};
struct LedgerFailCommand : LedgerBuyCommand {};  // does all that the others do, and fails then

// What the server has done for the player, in order. The client gets all of it at login, and each change as a push.
struct Ledger {
    std::vector<int> numbers;
    static void describe(Fields<Ledger>& f) { f("numbers", &Ledger::numbers); }
};
struct LedgerLoginCommand : ClientCommand {
    using Result = Ledger;
};
struct LedgerTopic {
    static constexpr std::string_view id = "ledger";
};
struct LedgerChangedMessage : Game::ApplicationMessage {
    int number = 0;
    static void describe(Fields<LedgerChangedMessage>& f) {
        f.inherit<ApplicationMessage>(), f("number", &LedgerChangedMessage::number);
    }
};

struct LedgerPage : ServerPage {
    explicit LedgerPage(GameServer& server) {
        // One handler serves reads, deeds and shots, since all take and give a LedgerEntry.
        // Pushing the same number that is appended lets a client keep an exact copy of the ledger,
        // and the echoed entry lets Life::ask compare it with what it sent.
        auto write = [](ServerCall& call, const LedgerEntry& entry) {
            call.player.change<Ledger>().numbers.push_back(entry.number);
            LedgerChangedMessage push;
            push.number = entry.number;
            call.player.push<LedgerTopic>(push);
            return entry;
        };
        server.on<LedgerReadCommand>(write);
        server.on<LedgerBuyCommand>(write);
        server.on<LedgerShotCommand>(write);
        // The work is done before the throw, yet the checks expect neither the entry in the ledger
        // nor its push at the client. Even numbers end in a plain exception and odd ones in a
        // refusal: 1,000,000 throws runtime_error, 1,000,001 throws ServerRefusal.
        server.on<LedgerFailCommand>([write](ServerCall& call, const LedgerEntry& entry) -> LedgerEntry {
            write(call, entry);
            if (entry.number % 2) throw ServerRefusal("REFUSED", std::to_string(entry.number));
            throw std::runtime_error(std::to_string(entry.number));
        });
        server.on<LedgerLoginCommand>([](ServerCall& call, const Empty&) { return call.player.get<Ledger>(); });
    }
};
const ServerPageClass<LedgerPage> ledgerPage;

constexpr const char* player = "player-1";
constexpr int firstFailing = 1'000'000;  // the others have smaller numbers

// One life of the client's process against a server that lives longer.
struct Life {
    Life(GameServer& server, std::string resendList) : game({&server, std::move(resendList), 0.05f}) {
        // Subscription and login command come before the sign-in, so both handlers are in place
        // before the server has a player to answer.
        game.connection->serverProxy()->topic<LedgerTopic>().subscribe<LedgerChangedMessage>(
            &game.listener, [this](const LedgerChangedMessage& push) {
                // Until the login answer is in, pushes are ignored; that answer replaces the list
                // with the whole ledger, and later pushes extend it.
                if (isLoggedIn) ledger.push_back(push.number);
            });
        game.connection->runCommand<LedgerLoginCommand>().done(&game.listener, [this](const Ledger& all) {
            ledger = all.numbers;
            isLoggedIn = true;
        });
        game.signInAs("Ada");
    }
    template <class C>
    void ask(int number, std::string note = {}) {
        ++asked;
        const LedgerEntry entry{number, std::move(note)};
        game.connection->runCommand<C>(entry).done(&game.listener, [this, entry](const LedgerEntry& answer) {
            EXPECT_EQ(answer.number, entry.number);
            EXPECT_TRUE(answer.note == entry.note);
            answers.push_back(answer.number);
        });
    }
    void askAny(int number, int kind, std::string note = {}) {
        if (kind == 0)
            ask<LedgerReadCommand>(number, std::move(note));
        else if (kind == 1)
            ask<LedgerBuyCommand>(number, std::move(note));
        else
            ask<LedgerShotCommand>(number, std::move(note));
    }
    // Counts up from firstFailing within one life, 1,000,000, then 1,000,001 and so on, which is
    // the list that expectWhole rebuilds from vain.
    void askInVain() { ask<LedgerFailCommand>(firstFailing + vain++); }

    // Of what was asked in vain, in the order in which the server said so.
    std::vector<int> refusals() const {
        std::vector<int> numbers;
        // Failures with another cause than a ServiceApiException are skipped. The number is read
        // after the last '=' of the message; without one, rfind gives npos, adding 1 wraps it to
        // 0, and reading starts at the beginning.
        for (auto& failure : game.failures)
            if (auto* said = failure->cause.as<ServiceApiException>())
                numbers.push_back(std::atoi(said->what() + std::string_view(said->what()).rfind('=') + 1));
        return numbers;
    }
    // True once a failure has some other cause than the server's answer. expectWhole forbids that,
    // while troubledLife ends the life early and skips the strict checks.
    bool hasFailed() const { return game.failures.size() > refusals().size(); }
    // Each call must end once, as an answer or as a failure: with 12 asked, 11 answers and 1
    // failure are enough, while a 13th outcome would make the sum miss asked.
    bool isDone() const { return isLoggedIn && int(answers.size() + game.failures.size()) == asked; }

    LocalGame game;
    std::vector<int> ledger, answers;
    int asked = 0, vain = 0;
    bool isLoggedIn = false;
};

// Callers choose the kind as number % 3, so of 0 to 5 the reads are 0 and 3, and the deeds and
// shots are 1, 2, 4 and 5.
std::vector<int> ofKind(const std::vector<int>& numbers, bool isRead) {
    std::vector<int> found;
    for (int number : numbers)
        if ((number % 3 == 0) == isRead) found.push_back(number);
    return found;
}

// What must hold while the session lives: everything once, each kind in order, and the client knows what the server
// knows.
void expectWhole(Life& life, const std::vector<int>& ledger, int first, int last) {
    std::vector<int> expected;
    for (int number = first; number < last; ++number) expected.push_back(number);
    // Numbers below first stem from earlier lives. Reads may overtake deeds, so the two are
    // compared apart: 1, 0, 2, 3 passes, but 2, 1 does not.
    std::vector<int> present;
    for (int number : ledger)
        if (number >= first) present.push_back(number);
    EXPECT_EQ(ofKind(present, true), ofKind(expected, true));
    EXPECT_EQ(ofKind(present, false), ofKind(expected, false));
    // Answers may come in another order than the calls, so they are sorted in place; a missing or
    // repeated one still shows.
    std::ranges::sort(life.answers);
    EXPECT_EQ(life.answers, expected);
    EXPECT_EQ(life.ledger, ledger);
    EXPECT_FALSE(life.hasFailed()) << life.game.report();
    std::vector<int> refused;
    for (int i = 0; i < life.vain; ++i) refused.push_back(firstFailing + i);
    EXPECT_EQ(life.refusals(), refused);
}

std::string noise(Random& random, int length) {
    std::string text;
    while (int(text.size()) < length) text += char(random.between('a', 'z'));
    return text;
}

TEST(Session, TheSameEndWhereverTheLinkIsCut) {
    int messages = 0;
    // The bound starts at 0 and is set by the first round, which counts the messages it carried.
    // The rounds after it then cut at message 1, 2 and so on up to that count.
    for (int cut = 0; cut <= messages; ++cut) {
        SCOPED_TRACE("cut at message " + std::to_string(cut));
        GameServer server;
        Life life(server, {});
        life.game.link->weather().messagesUntilCut = cut;
        for (int number = 0; number < 12; ++number) life.askAny(number, number % 3);
        ASSERT_TRUE(life.game.runUntil([&] { return life.isDone(); })) << life.game.report();
        life.game.run(3);
        expectWhole(life, server.player(player).get<Ledger>().numbers, 0, 12);
        if (cut == 0) messages = life.game.link->messagesCarried();
        if (HasFailure()) return;
    }
    // Guards the test itself: a first round that carried few messages would leave few places to
    // cut.
    EXPECT_GT(messages, 40);
}

class SessionRun {
public:
    // Widened to 64 bits before multiplying, so that large run numbers do not overflow an int. Run
    // 0 seeds with 1, run 1 with 2654435762.
    explicit SessionRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {}

    void play() {
        // With three lives the calls get true, true, false: the last troubled life always has to
        // end well.
        for (int lives = random.between(1, 4); lives > 0; --lives) troubledLife(lives > 1);
        Life last(server, resendList);  // in fair weather
        ASSERT_TRUE(last.game.runUntil([&] { return last.isDone() && last.game.resendList().empty(); }))
            << last.game.report();
        last.game.run(1);
        auto& ledger = server.player(player).get<Ledger>().numbers;
        EXPECT_EQ(last.ledger, ledger);
        // A number that was neither answered nor stored when its life ended may be missing, but
        // none may stand in the ledger twice.
        for (int number = 0; number < next; ++number) {
            int times = int(std::ranges::count(ledger, number));
            EXPECT_LE(times, 1) << "number " << number;
            if (mustArrive.contains(number)) EXPECT_EQ(times, 1) << "number " << number;
        }
        for (int number : ledger) EXPECT_LT(number, firstFailing);
    }

private:
    // Delay, slowness and a pending cut stay in force for the following steps, while hanging,
    // being down and pausing end within their case. Draws 9 and 10 change nothing. An added or
    // moved draw shifts those after it, so known run numbers would then play other runs.
    void trouble(Life& life) {
        auto& weather = life.game.link->weather();
        switch (random.between(0, 10)) {
            case 0: life.game.link->cutSockets(); break;
            case 1: weather.delay = seconds(random.between(0.0f, 0.8f)); break;
            case 2: weather.messagesUntilCut = random.between(1, 12); break;
            case 3:
                // Braces evaluate their parts from left to right, so these two draws keep a fixed
                // order and the run stays repeatable.
                server.faults.cutAt = {{random.between(0, 30), random.between(0, 2)
                                                                   ? ServerFaults::Cut::BeforeAcknowledging
                                                                   : ServerFaults::Cut::AfterAcknowledging}};
                break;
            case 4: server.faults.notReadyAnswers = random.between(1, 6), life.game.link->cutSockets(); break;
            case 5:
                life.game.connection->pause();
                life.game.run(random.between(0.0f, 5.0f));
                life.game.connection->resume();
                break;
            case 6:
                weather.isHanging = true;
                life.game.run(random.between(0.5f, 9.0f));
                weather.isHanging = false;
                break;
            case 7:
                weather.isDown = true, life.game.link->cutSockets();
                life.game.run(random.between(0.5f, 6.0f));
                weather.isDown = false;
                break;
            case 8: weather.bytesPerSecond = weather.bytesPerSecond > 0 ? 0 : 3'000; break;
            default: break;
        }
    }

    void troubledLife(bool mayEndBadly) {
        Life life(server, resendList);
        int first = next;
        enum class End { Well, ProcessDies, SessionForgotten };
        // 0, 1 and 2 pick the End of that value, and anything higher means Well. Without
        // mayEndBadly it is 0, which is Well too.
        const int chance = mayEndBadly ? random.between(0, 4) : 0;
        const End end = chance < 3 ? End(chance) : End::Well;
        for (int steps = random.between(4, 16); steps > 0 && !life.hasFailed(); --steps) {
            for (int count = random.between(0, 4); count > 0; --count, ++next)
                life.askAny(next, next % 3, random.between(0, 12) ? "" : noise(random, random.between(2'000, 30'000)));
            if (random.between(0, 4) == 0) life.askInVain();
            life.game.run(random.between(0.0f, 1.5f));
            trouble(life);
        }
        // A dying process gets no time to settle: calls still under way are left open, and finish
        // records what is known at this moment.
        if (end == End::ProcessDies) return finish(life);
        if (end == End::SessionForgotten) server.forgetSessions();
        life.game.link->weather().delay = {};
        bool isDone = life.game.runUntil(
            [&] { return life.hasFailed() || (life.isDone() && life.game.resendList().empty()); }, 300);
        EXPECT_TRUE(isDone) << life.game.report();
        if (end == End::Well && !life.hasFailed()) {
            life.game.run(2);
            expectWhole(life, server.player(player).get<Ledger>().numbers, first, next);
        }
        finish(life);
    }

    // The process is gone; what it had answered or stored must not be.
    void finish(Life& life) {
        // Answered numbers must already be in the ledger, and stored ones must get there in a
        // later life, so both go into mustArrive. An empty list is no JSON text and is replaced
        // before parsing. Faults belong to the server, which outlives the life, so they are
        // cleared here.
        resendList = life.game.resendList();
        mustArrive.insert(life.answers.begin(), life.answers.end());
        Json stored = resendList.empty() ? Json::list() : readJson<Json>(resendList);
        for (std::size_t i = 0; i < stored.size(); ++i) mustArrive.insert(int(stored[i]["params"]["number"].asInt()));
        server.faults = {};
    }

    Random random;
    GameServer server;
    std::string resendList;
    std::set<int> mustArrive;
    int next = 0;
};

TEST(SessionRuns, NothingIsLostAndNothingHappensTwice) {
    int first = 0, count = 25;
    switches::sessionRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        engine::LogCapture quiet;
        SessionRun(seed).play();
        // An ASSERT inside play only leaves play, so this stops the loop at the first failing run,
        // whose number the trace names.
        ASSERT_FALSE(HasFailure());
    }
}

}
