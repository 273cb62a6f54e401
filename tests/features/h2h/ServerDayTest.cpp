/*
 * Simulated players drive a real GameServer through hours of its own time, and the heap and the
 * time per server step after the first hour are compared with those at the end. Each player is a
 * small state machine: connect, ask for a match, play it, claim the rewards, then pause or leave.
 * What they do reaches the server as client messages, but what to do next is read directly from
 * the server's records. The test calls server.step() and then the step() of each player, 250 ms of
 * simulated time apart, so nothing waits for real time.
 */
#include <gtest/gtest.h>

#include "../../LeftBehind.h"
#include "../../Switches.h"
#include "SentShot.h"
#include "account/SkipTutorial.h"
#include "account/UserCommands.h"
#include "account/server/AccountPage.h"
#include "features/h2h/server/H2HReferee.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchCommands.h"
#include "features/store/server/Rewards.h"
#include "net/transport/TransportMessages.h"
#include "server/GameDataPage.h"

// Players who come, play match after match and go again: the server needs no more memory and time for it at the end
// than at the beginning. SERVER_DAY="200 24" ./test ServerDay is a whole day of 200 players, some ten minutes; with a
// folder behind that the state lies there, to see what grows.
using namespace Game;

namespace {

// A player who sends what a client sends, and looks into the server's own records in place of listening.
class Regular : public Peer::Client {
public:
    Regular(GameServer& server, int number)
        : server(server), random(std::uint64_t(number) + 1), name(std::to_string(number)) {}

    // Counts only numbered messages, for acknowledge(). A text without that word gives npos, which
    // is far above 60, so it is not counted.
    void send(std::string text) override {
        if (text.find("EncapsulatedMessage") < 60) ++heard;
    }
    void close(std::string reason) override { ADD_FAILURE() << "refused: " << reason; }
    // Only sets a flag: leave() then runs from the next step(), not from within the server's own
    // call.
    void cut() override { isCut = true; }

    // Does at most one thing a call, besides the acknowledgement. The cut is handled before the
    // sleep check, so a sleeping player also leaves at once, and leave() then sets a new time to
    // wake.
    void step() {
        if (std::exchange(isCut, false)) leave();
        if (server.now() < wakesAt) return;
        if (!isThere) return come();
        acknowledge();
        if (match.empty()) return join();
        play();
    }
    int matches = 0;

private:
    template <class M>
    void frame(M message) {
        message.timestamp = server.now();
        server.received(*this, writeFrame(std::make_shared<M>(std::move(message))));
    }
    // Wraps a message in a numbered envelope. The sequence number is the count of those sent
    // before on this connection, so the first has 0 and the id "0 of 7" for player 7.
    template <class M>
    void tell(M message) {
        registerByUse<ApplicationMessage, M>();
        message.id = std::to_string(sent) + " of " + name;
        EncapsulatedMessage numbered;
        numbered.sequenceNumber = sent++;
        numbered.applicationMessage = std::make_shared<M>(std::move(message));
        frame(std::move(numbered));
    }
    template <class C>
    void command(const typename C::Params& params = {}) {
        ClientCommandRequest request;
        request.command = makeCommand<C>(params);
        tell(std::move(request));
    }
    void act(std::shared_ptr<UserMatchAction> action) {
        action->matchId = match, action->userId = id, action->createdTime = server.now();
        command<ProcessUserMatchActionCommand>({std::move(action)});
    }
    // Numbers begin at 0, so after three heard messages it acknowledges 2. With none heard it must
    // send nothing, as the number would be -1.
    void acknowledge() {
        if (heard == 0) return;
        AckMessage ack;
        ack.ackSequenceNumber = heard - 1;
        frame(std::move(ack));
    }
    void sleep(float least, float most) { wakesAt = server.now() + seconds(random.between(least, most)); }

    // Both counters start again with each connection. The id is read from the login record right
    // after the login command, so the server must have handled that command by the time received()
    // returns. The coins are filled up at each coming, so that no player runs out of them over a
    // long day.
    void come() {
        sent = heard = 0;
        server.opened(*this, {"/ws-api/",
                              {{"network-id", "ANONYMOUS_DEVICE"},
                               {"authorization", "the-players-secret-token-" + name},
                               {"Session-Id", name}}});
        isThere = true;
        frame(ClientInitMessage());
        frame(StartMessage());
        command<UserLoginCommand>();
        id = server.shared().get<NetworkLogin>(guestLoginName("the-players-secret-token-" + name)).playerId;
        (void)server.attempt("a test's gift",
                             [this] { server.player(id).change<User>().globalProgress->virtualCoins = 1'000'000; });
    }
    // Forgets the match only here: if it is still running on the server, join() finds it again
    // after the return. isWaiting may stay set, which does no harm, since the pause of at least 60
    // seconds outlasts the 30 seconds that join() waits.
    void leave() {
        server.closed(*this);
        isThere = false;
        match.clear();
        sleep(60, 1200);
    }
    // Looks first for a running match that has this player on one side, whether just made or left
    // earlier, and subscribes to it. Otherwise it asks for one, and asks again only when 30
    // seconds have gone by without a match.
    void join() {
        for (auto& each : server.shared().names<H2HMatch>()) {
            const H2HMatch& there = server.shared().get<H2HMatch>(each);
            if (!there.endedAt && std::ranges::count(there.sides, id, &H2HSide::userId)) match = each;
        }
        if (!match.empty()) return command<StartMatchSubscriptionCommand>({match});
        if (isWaiting && server.now() < joinedAt + 30s) return;
        JoinH2HMatchRequest request;
        request.topic = std::string(H2HTopic::id);
        request.matchConfigId = gameDataOf(server).h2hConfig.at(1)->matchConfigId;
        request.currencyType = CurrencyType::Virtual;
        tell(std::move(request));
        isWaiting = true, joinedAt = server.now();
    }
    // A match that is gone from the records counts as ended. A turn takes two visits: without an
    // inputEnd the player reports ready and sleeps 6 to 20 seconds, and a later step sends the
    // shot. Who has holed out does nothing more until the match has ended.
    void play() {
        const bool isKnown = server.shared().has<H2HMatch>(match);
        const H2HMatch* there = isKnown ? &server.shared().get<H2HMatch>(match) : nullptr;
        if (!there || there->endedAt) return end();
        const bool isFirst = there->sides[0].userId == id;
        const H2HSide &own = there->sides[isFirst ? 0 : 1], &other = there->sides[isFirst ? 1 : 0];
        // A resident has no client of its own, so the player's client sends its shots, as long as
        // the server has no time set for them.
        if (other.isResident && !there->residentShootsAt) sendResident(other);
        if (own.isHoled) return;
        if (!own.awaited.inputEnd) {
            if (server.now() < own.stillAt) return;
            auto ready = std::make_shared<UserShotReadyAction>();
            place(*ready, own);
            act(ready);
            return sleep(6, 20);
        }
        // The chance to hole out grows with the strokes, which keeps holes short: 0.2 with none,
        // 0.6 after two.
        act(shot(own,
                 {.isHoled = random.unit() < 0.2f + 0.2f * float(own.strokes()), .feet = random.between(3.0f, 60.0f)},
                 &own));
    }
    static void place(UserShotAction& action, const MatchPlayer& who) {
        action.stageIndex = who.awaited.holeIndex, action.holeAttempt = who.awaited.attempt;
        action.shotIndex = who.awaited.shotIndex;
    }
    // With `from` null, fly() lets the ball start at the tee; otherwise it starts where that
    // player's last shot left it.
    std::shared_ptr<StrokePlayUserShotTakenAction> shot(const MatchPlayer& who, const Stroke& stroke,
                                                        const MatchPlayer* from) {
        const auto& played =
            server.shared().get<MatchInfo>(match).matchCourseInfo.holes.at(std::size_t(who.awaited.holeIndex));
        const auto& course = *gameDataOf(server).courseConfig.get(played.course);
        auto taken = std::make_shared<StrokePlayUserShotTakenAction>();
        place(*taken, who);
        fly(*taken, {server.settings().made, course->asset, played.hole, played.tee, played.pin}, stroke, from);
        return taken;
    }
    // Sends four shots in one list, of which only the last, i == 3, is holed. The shots carry the
    // resident's id, and so does the list.
    void sendResident(const H2HSide& other) {
        auto list = std::make_shared<BotShotListAction>();
        list->stageIndex = other.awaited.holeIndex;
        for (int i = 0; i < 4; ++i) {
            list->botShotList.push_back(shot(other, {.isHoled = i == 3, .feet = 20}, nullptr));
            list->botShotList.back()->userId = other.userId;
        }
        list->matchId = match, list->userId = other.userId, list->createdTime = server.now();
        command<ProcessUserMatchActionCommand>({std::move(list)});
    }
    // The messages still need `match`, so it is cleared only after them. Claiming the grants keeps
    // the list of unclaimed rewards from growing with each match, which would look like a leak of
    // the server.
    void end() {
        ++matches;
        command<StopMatchSubscriptionCommand>({match});
        RejectH2HRematchMatchRequest done;
        done.topic = std::string(H2HTopic::id), done.matchId = match;
        tell(std::move(done));
        (void)server.attempt("a test's claim", [this] {
            // The ids are gathered first, so that no loop runs over the list of grants while they
            // are claimed.
            std::vector<std::int64_t> ids;
            ServerPlayer& player = server.player(id);
            for (auto& grant : player.get<User>().rewards->rewardsToClaim) ids.push_back(grant->grantId);
            claimGrants(server.callOf(player), ids);
        });
        match.clear(), isWaiting = false;
        // One time in five the player goes away after a match; otherwise the next search begins 5
        // to 120 seconds later.
        if (random.unit() < 0.2f) return leave();
        sleep(5, 120);
    }

    GameServer& server;
    Random random;
    const std::string name;
    std::string id, match;
    bool isThere = false, isCut = false, isWaiting = false;
    int sent = 0, heard = 0;
    Instant wakesAt{}, joinedAt{};
};

}

TEST(ServerDay, NeedsNoMoreAtItsEndThanAfterItsFirstHour) {
    int players = 12;
    double hours = 3;
    std::string folder;
    switches::serverDay.read(players, hours, folder);
    GameServer server({.folder = !folder.empty() ? std::optional(Folder(folder)) : std::nullopt});
    skipTutorial(server);
    // A fixed date, so the simulated day does not depend on when the test runs.
    Instant now = std::chrono::sys_days(std::chrono::year(2026) / 5 / 2);
    server.step(now);
    std::vector<std::unique_ptr<Regular>> regulars;
    for (int i = 0; i < players; ++i) regulars.push_back(std::make_unique<Regular>(server, i));

    struct Cost {
        double megabytes = 0, microseconds = 0;  // a step of the server without what clients send
    };
    // Of the last ten minutes, without the slowest tenth: now and then a step makes tables anew.
    auto playFor = [&](Duration length) {
        // The last 600 seconds at 250 ms give 2400 samples, of which 2160 remain after the slowest
        // tenth is dropped. The steady clock measures real time, while `now` is the server's. What
        // the players do comes after the measurement and is not in it.
        std::vector<double> steps;
        const Instant end = now + length;
        while (now < end) {
            now += 250ms;
            const auto start = std::chrono::steady_clock::now();
            server.step(now);
            if (now > end - 600s)
                steps.push_back(
                    std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
            for (auto& regular : regulars) regular->step();
        }
        double mean = 0;
        std::ranges::sort(steps);
        steps.resize(steps.size() * 9 / 10);
        for (double each : steps) mean += each / double(steps.size());
        return Cost{double(bytesOfHeap()) / 1e6, mean};
    };
    // Both calls move the same `now` on, so the second goes on where the first stopped: with 3
    // hours it plays the remaining 2.
    const Cost first = playFor(1h), last = playFor(seconds(float((hours - 1) * 3600)));
    int matches = 0;
    for (auto& regular : regulars) matches += regular->matches;
    std::printf(
        "%d players, %.0f hours, %d matches: %.1f MB and %.0f us a step after the first hour, %.1f MB and %.0f us "
        "at the end\n",
        players, hours, matches / 2, first.megabytes, first.microseconds, last.megabytes, last.microseconds);
    // `matches` counts each match once per player, so this asks for more than four on average for
    // each. The line printed above halves it for the same reason.
    EXPECT_GT(matches, players * 4);
    // The address sanitizer's heap tells nothing, and a short run that shares the machine has no steady times.
    if (first.megabytes > 0) EXPECT_LT(last.megabytes, 2 * first.megabytes);
    // Times are compared only when the switch is given. The 20 microseconds leave room where the
    // first mean is very small.
    if (switches::serverDay) EXPECT_LT(last.microseconds, 2 * first.microseconds + 20);
    for (auto& regular : regulars) server.closed(*regular);
}
