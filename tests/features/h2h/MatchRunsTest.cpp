
/*
 * Plays random matches against a server that counts what it hears, and compares the counts when
 * all is over. MatchRun moves its players on frame by frame: each plays, has the verdicts on its
 * shots judged, looks for a next match and now and then meets trouble. After some minutes the
 * trouble stops and the matches under way may end. Then each shot and each end must have been
 * counted once per player, the players must agree on how a match ended, and the coins must add up.
 * One random stream decides everything, which is what makes a run repeatable.
 */
#include "../../Switches.h"
#include "MatchClient.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/h2h/TourRules.h"
#include "features/progression/Deeds.h"
#include "features/store/server/Rewards.h"

// Two players, or one and a resident, play match after match under every kind of trouble. Each run follows from its
// number alone: MATCH_RUNS="4711 1" ./test MatchRuns plays run 4711 again, MATCH_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

// What the server has counted.
struct CountedDeeds {
    // The keys name the occasion and the player, and for a shot also hole and stroke: "m7 p1 0.2"
    // would be stroke 2 on hole 0. A value above 1 means that the server has counted the same
    // thing twice.
    std::map<std::string, int> shots, ends;
    int bagsWithoutSlot = 0;  // whose winner has claimed coins instead
};
// The page below is built with a server and knows no MatchRun, so the two meet through this
// pointer. It is null outside a run, and the page then counts nothing.
CountedDeeds* counted = nullptr;
struct CountingPage : ServerPage {
    explicit CountingPage(GameServer& server) {
        auto where = [](const ServerCall& call, const Occasion& on) { return on.id + " " + call.player.id; };
        server.hear<HolePlayed>([where](ServerCall& call, const HolePlayed& hole) {
            if (!counted) return;
            for (auto& shot : hole.shots)
                ++counted->shots[where(call, hole.on) + " " + std::to_string(hole.on.holeIndex) + "." +
                                 std::to_string(shot.stroke)];
        });
        server.hear<MatchPlayed>([where](ServerCall& call, const MatchPlayed& match) {
            if (counted) ++counted->ends[where(call, match.on)];
        });
        // Other kinds of grants give null in the cast and are passed over. The comparison adds 1
        // for a match that was won while no slot was free for its bag, and 0 otherwise.
        server.hear<GrantClaimed>([](ServerCall&, const GrantClaimed& claimed) {
            const auto match = std::dynamic_pointer_cast<const H2HMatchRewardGrant>(claimed.grant);
            if (!counted || !match) return;
            const h2HRewardsDefn& won = match->h2HRewardsDefn;
            counted->bagsWithoutSlot += won.placementType == h2HRewardsDefn::PlacementType::WON &&
                                        won.mysteryBagAwardType == h2HRewardsDefn::MysteryBagAwardType::NONE_MAXED_OUT;
        });
    }
};
const ServerPageClass<CountingPage> countingPage;

class MatchRun {
public:
    // Spreads neighbouring run numbers over the 64-bit range: run 0 starts from 1, run 1 from
    // 2654435762. Changing this formula changes what each run number plays.
    MatchRun(int seed, bool isForTwo) : random(std::uint64_t(seed) * 2654435761u + 1) {
        // Must be set before the first player is made, since that one brings up the server and the
        // counting with it.
        counted = &deeds;
        players.push_back(std::make_unique<MatchClient>("Ada", LocalGame::Options{.frameTime = 0.1f}));
        // Bob is given the first player's game and joins its server instead of having one of his
        // own.
        if (isForTwo)
            players.push_back(std::make_unique<MatchClient>(
                "Bob", LocalGame::Options{.frameTime = 0.1f, .with = players.front().get()}));
        for (auto& player : players) {
            giveCoins(*player);
            // The lambda keeps a reference to the client itself, not to the loop's variable,
            // because it is called long after the loop has ended.
            player->strokes = [this, &player = *player](int hole, int shot) { return strokeOf(player, hole, shot); };
        }
        // allCoins also claims what is open, so grants from before the run are in the first count
        // and do not look like a gain later.
        coinsAtFirst = allCoins();
    }
    // The counting stops before the games go down. The players are removed from the back because a
    // vector promises no order for destroying its elements, and Bob must be gone before the server
    // he uses.
    ~MatchRun() {
        counted = nullptr;
        while (!players.empty()) players.pop_back();  // the first one has the server
    }

    // Runs in two parts: trouble for 200 to 900 seconds of game time, which at 0.1 seconds a frame
    // is 2000 to 9000 frames, then calm until nobody is in a match. The links are mended in
    // between, since a link that stayed down would keep a match from ending.
    void play() {
        isTroubled = true;
        for (const double end = now() + random.between(200.0f, 900.0f); now() < end && !HasFailure();) frame();
        isTroubled = false;
        for (auto& player : players) player->link->weather() = {};
        // Both sides are asked: the client must have stopped playing, and the server must no
        // longer hold an active match for the player.
        const bool isOver = runUntil([this] {
            return std::ranges::none_of(players, [](auto& player) {
                return player->isPlaying() || player->player().template get<User>().h2hUserData->activeMatch;
            });
        });
        EXPECT_TRUE(isOver) << players.front()->report();
        for (auto& [match, its] : ends)
            for (auto& [who, end] : its) EXPECT_EQ(end, its.begin()->second) << match;
        for (auto& [where, times] : deeds.shots) EXPECT_EQ(times, 1) << where;
        for (auto& [where, times] : deeds.ends) EXPECT_EQ(times, 1) << where;
        // This needs a line of its own before the comparison. Claiming the last grants can still
        // raise bagsWithoutSlot, which the expected sum reads.
        const std::int64_t atLast = allCoins();  // claims what is left
        // What Ada and Bob win from each other leaves the sum as it was, so only stakes from
        // residents and coins in place of bags may change it. With a stake of 100, two wins and
        // one loss against residents give +100, and each bag without a slot adds its coins.
        EXPECT_EQ(atLast, coinsAtFirst + wonFromResidents +
                              deeds.bagsWithoutSlot * coinsInsteadOfBag(*players.front()->tour()));
        if (HasFailure()) std::cout << history;
    }
    // Counts the matches whose end at least one player has seen.
    int matches() const { return int(ends.size()); }

private:
    static bool HasFailure() { return testing::Test::HasFailure(); }
    // The players share one stream of numbers. An added, dropped or reordered draw therefore
    // changes all that follows in the run, and a known run number then plays something else.
    bool chance(double share) { return random.unit() < float(share); }
    double now() const { return players.front()->world.time.real; }
    void note(MatchClient& player, const std::string& what) {
        history += std::to_string(now()) + " " + *player.signedInAs + " " + what + "\n";
    }

    void giveCoins(MatchClient& player) {
        const Failure failure = player.server.attempt(
            "a test's gift", [&] { player.player().change<User>().globalProgress->virtualCoins = 100'000; });
        EXPECT_FALSE(failure);
    }
    std::int64_t allCoins() {
        std::int64_t all = 0;
        for (auto& player : players) {
            const Failure failure = player->server.attempt("a test's count", [&] {
                // The ids are gathered before claiming, so that the list is not changed while the
                // loop walks over it. The coins are read afterwards, when the claimed ones are in.
                std::vector<std::int64_t> ids;
                for (auto& grant : player->player().get<User>().rewards->rewardsToClaim) ids.push_back(grant->grantId);
                claimGrants(player->server.callOf(player->player()), ids);
                all += player->player().get<User>().globalProgress->virtualCoins;
            });
            EXPECT_FALSE(failure) << failure.message();
        }
        return all;
    }

    // The same for a shot whenever it is asked for.
    MatchClient::Stroke strokeOf(MatchClient& player, int hole, int shot) {
        // The plan belongs to match, player, hole and shot, so a client that was killed and asks
        // again gets the same stroke. On hole 0 the chance to hole out grows from 0.2 at shot 0 to
        // 1 at shot 4, so the hole comes to an end; on later holes it stays at 0.2. Once the
        // trouble is over, new plans are always taken.
        auto& chosen = plans[player.session()->matchInfo->id + " " + *player.signedInAs][{hole, shot}];
        if (!chosen)
            chosen = MatchClient::Stroke{.isHoled = hole == 0 ? chance(0.2 + 0.2 * shot) : chance(0.2),
                                         .feet = random.between(1.0f, 60.0f),
                                         .isTaken = !isTroubled || chance(0.97),
                                         .after = random.between(0.0f, 38.0f),
                                         .flight = random.between(1.0f, 9.0f)};
        return *chosen;
    }

    // The first player's frame moves the shared game on, then each player acts. The verdicts are
    // judged before goOn, because goOn clears shotAt when a match has ended and the judging needs
    // it. A player whose link is down is not started anew for a failure until the link is back.
    void frame() {
        players.front()->frame();
        for (auto& player : players) {
            if (!player->failures.empty() && !isDown(*player)) startAnew(*player, "is told that something failed");
            player->playOn();
            judgeVerdicts(*player);
            goOn(*player);
            // At ten frames a second, 0.004 means trouble about once in 25 seconds for each
            // player.
            if (isTroubled && chance(0.004)) trouble(*player);
        }
    }
    bool runUntil(const std::function<bool()>& isSo) {
        for (const double end = now() + 900; now() < end && !isSo();) frame();
        return isSo();
    }
    bool isDown(MatchClient& player) { return player.link->weather().isDown; }

    // A shot that was in time is never refused.
    void judgeVerdicts(MatchClient& player) {
        const auto match = player.session();
        if (!match) return;
        for (auto& event : match->log.events()) {
            const auto* verdict = dynamic_cast<const ShotInputCompleteEvent*>(event.get());
            if (!verdict || verdict->userId != match->localUserId) continue;
            const std::pair shot(verdict->holeIndex, verdict->shotIndex);
            auto& plan = plans[match->matchInfo->id + " " + *player.signedInAs][shot];
            // The complaint needs all of it: the server says that no shot came, the verdict is
            // about the shot the client has at hand, and the plan was to take it. A shot that was
            // left out on purpose may well be lost.
            if (!verdict->receivedShot && player.shotAt == shot && plan && plan->isTaken)
                ADD_FAILURE() << *player.signedInAs << " has lost shot " << shot.first << "." << shot.second << " of "
                              << match->matchInfo->id << "\n"
                              << history;
        }
    }

    void goOn(MatchClient& player) {
        const auto match = player.session();
        // emplace succeeds only the first time this player sees the end of this match. So the note
        // is written and the coins are reckoned once, though end() goes on giving an answer in
        // later frames.
        if (const auto end = player.end(); end && ends[match->matchInfo->id].emplace(match->localUserId, *end).second) {
            note(player, "ends " + match->matchInfo->id + " with " + end->winner + " " + end->forfeiter);
            player.readyFor = player.shotAt = std::nullopt;
            // Only a match against a resident changes the players' sum: the stake is added for a
            // win and taken off for a loss. A tie has no winner and moves nothing.
            if (match->isOpponentABot && !end->winner.empty())
                wonFromResidents +=
                    end->winner == match->localUserId ? match->h2hConfig->coinCost : -match->h2hConfig->coinCost;
        }
        // The draw stands last, so no number is used up unless the player is really free to ask.
        // At 0.02 a frame that takes about 5 seconds on average.
        if (player.isPlaying() || !isTroubled || !player.isIn() || isAsking[&player] || !chance(0.02)) return;
        if (player.user().h2hUserData->activeMatch) return;  // the start leads there first
        const auto finished = match && player.end() ? match->matchInfo->id : "";
        // One request at a time for each player. The answer, the refusal or a new start clears the
        // flag; if one of them did not, the player would ask for no further match.
        isAsking[&player] = true;
        auto joined = player.speaks([&] {
            const bool isAgain = !finished.empty() && chance(0.5);
            note(player, isAgain ? "wants a rematch" : "looks for a match");
            return isAgain ? player.h2h().rematch(player.tour(), finished, CurrencyType::Virtual, false)
                           : player.h2h().joinMatch(player.tour(), CurrencyType::Virtual, false);
        });
        joined
            .then(&player.listener,
                  [this, &player](const std::shared_ptr<const MatchInfo>& info) {
                      note(player, "plays " + info->id);
                      isAsking[&player] = false;
                  })
            .catchError(&player.listener, [this, &player](const Failure& failure) {
                note(player, "is refused: " + failure.message());
                isAsking[&player] = false;
            });
    }

    // Draws one kind of trouble. Delay and a missing link stay in force after the call, until
    // another draw changes them or play mends the links. Some draws do nothing, such as giving up
    // while no match is on.
    void trouble(MatchClient& player) {
        auto& weather = player.link->weather();
        switch (random.between(0, 10)) {
            case 0: note(player, "is cut"), player.link->cutSockets(); break;
            case 1: weather.delay = seconds(random.between(0.0f, 0.8f)); break;
            case 2: weather.messagesUntilCut = random.between(1, 12); break;
            case 3:
            case 4:
                // The note is written before the flip, so it names the state that is about to
                // begin.
                note(player, weather.isDown ? "has a link again" : "has no link");
                weather.isDown = !weather.isDown;
                player.link->cutSockets();
                break;
            case 5: startAnew(player, "is killed"); break;
            case 6:
                if (player.isPlaying() && chance(0.3)) {
                    note(player, "gives up");
                    player.speaks([&] { player.h2h().sendForfeitMatchAction(); });
                }
                break;
            case 7:
                note(player, "cancels");
                player.speaks([&] { player.h2h().cancelMatch(); });
                break;
            case 8:
                if (player.end()) {
                    note(player, "wants no rematch");
                    player.speaks([&] { player.h2h().rejectRematch(player.session()->matchInfo->id); });
                }
                break;
            case 9:
                if (!chance(0.3)) break;
                note(player, "sees the server start anew");
                // With two players this is the server of both, so the other one's session is
                // forgotten too, though the note names just one.
                player.server.forgetSessions();
                break;
        }
    }

    // As the process does after a fatal message, or when it was killed.
    void startAnew(MatchClient& player, const std::string& why) {
        note(player, why + ", and starts anew");
        // The request of the old process gets no answer that counts, so the player must be free to
        // ask again.
        isAsking[&player] = false;
        player.startAnew();
    }

    Random random;
    CountedDeeds deeds;
    std::vector<std::unique_ptr<MatchClient>> players;
    std::map<std::string, std::map<std::pair<int, int>, std::optional<MatchClient::Stroke>>> plans;
    std::map<std::string, std::map<std::string, MatchClient::End>> ends;  // by match, as each player has seen it
    std::map<MatchClient*, bool> isAsking;
    std::int64_t coinsAtFirst = 0, wonFromResidents = 0;
    bool isTroubled = false;
    std::string history;
};

}

// By default runs 0 to 5 are played: 0 and 3 with one player against residents, 1, 2, 4 and 5 with
// two. The first failing run ends the test, so its history is the last thing printed.
TEST(MatchRuns, EachMatchHasOneEndAndNoCoinIsLost) {
    int first = 0, count = 6, matches = 0;
    switches::matchRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        // Declared before the run so that it is destroyed after it and still catches what is
        // logged while the games shut down.
        engine::LogCapture quiet;
        MatchRun run(seed, seed % 3 != 0);
        run.play();
        matches += run.matches();
        ASSERT_FALSE(HasFailure());
    }
    // Guards against runs that pass because hardly anything was played: six runs must see at least
    // seven matches. Fewer runs may be too short for such a demand.
    if (count >= 6) EXPECT_GT(matches, count);
}
