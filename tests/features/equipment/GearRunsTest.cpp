
/*
 * Random runs of the equipment under bad conditions, checked by bookkeeping. A run has several
 * lives, each a new game against the same stored data, in which the player sends commands without
 * waiting, holes are played on the server and the link gets into trouble. A tally adds up what the
 * server announces as won or used, and after a life has settled the document must fit it to the
 * coin and the card. The choices come from one random source in a fixed order, so another draw
 * anywhere changes the rest of the run.
 */
#include "../../Switches.h"
#include "GearGame.h"
#include "OwnChallenges.h"
#include "engine/log/Log.h"
#include "features/equipment/service/PinRules.h"
#include "server/GameDataPage.h"

// A player upgrades, chooses, plays and claims in a hurry, while links are cut, processes die and the server starts
// anew. Each run follows from its number alone: GEAR_RUNS="4711 1" ./test GearRuns plays run 4711 again.
using namespace Game;

namespace {

const std::string course = "heron";

// What the player was given and has used, counted beside the server. All that they have must follow from it.
struct Tally {
    // Cards count a club's whole history, including the one that is the club itself. Coins are
    // what ever came in, since expectWhole adds the spent ones back.
    std::int64_t coins = 0;
    std::map<std::string, int> cards, balls, pins;

    void add(const RewardedItem& things) {
        coins += things.virtualCoins;
        for (auto& pack : things.clubCardPacks) cards[pack.club] += int(pack.count);
        for (auto& pack : things.ballCardPacks) balls[pack.ball] += int(pack.count);
        for (auto& pack : things.pinCardPacks) pins[pack.pin] += int(pack.count);
    }
    void add(const GearUsedUp& used) {
        // The basic ball never runs out, so using it must not lower a count.
        if (used.ballId != "basic") --balls[used.ballId];
        for (auto& pin : used.pinIds) --pins[pin];
    }
};

// Entries with quantity 0 are kept. The tally keeps its zeros too, so the two maps can be compared
// as they are.
template <class T>
std::map<std::string, int> quantities(const Map<std::string, std::shared_ptr<T>>& owned) {
    std::map<std::string, int> counts;
    for (auto& [id, item] : owned) counts[id] = item->quantity;
    return counts;
}

class GearRun {
public:
    // Multiplying moves neighbouring run numbers far apart, and adding 1 keeps run 0 from starting
    // at 0.
    explicit GearRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) {}

    void play() {
        startServer();
        {
            // This first game only reads what a new player owns, and it ends with the block before
            // the first life begins.
            GearGame first({.server = &*server, .frameTime = 0.05f});
            const User& user = first.document();
            tally.coins = user.globalProgress->virtualCoins;
            // A club from the start counts as one card, the same as expectWhole counts for a club
            // at level 1 without points. Pins begin at none.
            for (auto& [id, club] : user.inventory->clubs) tally.cards[id] = 1;
            tally.balls = quantities(user.inventory->balls);
        }
        // The upper bound is left out, as the index in anyOf needs it to be. So there are one to
        // three lives, and after each the server starts anew one time in three.
        for (int lives = random.between(1, 4); lives > 0; --lives) {
            live();
            if (random.between(0, 3) == 0) startServer();
        }
        // Whatever the lives left behind, a new login must show a whole inventory, the same on
        // both sides. This also covers lives that ended without a check.
        GearGame last({.server = &*server, .frameTime = 0.05f});
        expectWhole(last);
        EXPECT_EQ(writeJson(*last.user().inventory), writeJson(*last.document().inventory));
    }

private:
    // As after a crash: what it knows, it reads from the disk.
    void startServer() {
        // The folder is the same for each server of a run, so the new one finds what the old one
        // wrote. The listeners belong to the server and have to be added again, or the tally would
        // miss what follows.
        server.reset();
        server.emplace(GameServer::Settings{.folder = own.disk.part<DataFolder>().inside("server"),
                                            .content = own.folder.string(),
                                            .bundles = own.bundles.string()});
        server->hear<ThingsWon>([this](ServerCall&, const ThingsWon& won) { tally.add(won.things); });
        server->hear<GearUsedUp>([this](ServerCall&, const GearUsedUp& used) { tally.add(used); });
    }

    void live() {
        GearGame game({.server = &*server, .frameTime = 0.05f});
        game.openPinPlaces();
        // Points from earlier lives are taken off at the end, so that only what this life was told
        // about is compared.
        int earned = 0, claimedBefore = pointsClaimed(game.document());
        bool isTroubled = false;
        for (int steps = random.between(10, 40); steps > 0 && game.failures.empty(); --steps) {
            // One or two actions go out in the same moment, and the short time that passes
            // afterwards often ends before their answers are there.
            for (int hurry = random.between(1, 3); hurry > 0; --hurry) act(game, earned);
            if (random.between(0, 3) == 0) playHole(game);
            game.run(random.between(0.0f, 0.6f));
            isTroubled |= trouble(game);
        }
        if (random.between(0, 3) == 0) return;  // the process dies with all that is on its way
        // The link is made good again and twenty seconds pass, so that what is still on its way
        // arrives before the two sides are compared.
        game.link->weather() = {};
        game.run(20);
        // The server's books must balance even when the game was told to start anew. Only the
        // comparisons with the client are left out then.
        expectWhole(game);
        if (!game.failures.empty()) return;  // it was told to start anew
        // The left side is what the server has written down, the right side what the answers told
        // the player. A claim paid twice or an answer that got lost would set them apart.
        EXPECT_EQ(pointsClaimed(game.document()) - claimedBefore, earned) << "each claim paid once";
        EXPECT_EQ(writeJson(*game.user().inventory), writeJson(*game.document().inventory));
        if (game.document().courseMastery)
            EXPECT_EQ(writeJson(*game.user().courseMastery), writeJson(*game.document().courseMastery));
    }

    template <class T>
    std::string anyOf(const Map<std::string, T>& all) {
        // An empty map gives an empty id, which act uses for a club that nobody has.
        return all.empty() ? "" : (all.begin() + random.between(0, int(all.size())))->first;
    }

    void act(GearGame& game, int& earned) {
        auto& inventory = game.inventory();
        User& user = game.user();
        const GlobalGameData& data = gameDataOf(*server);
        // One time in three the action is sent twice in a row. Where the choice is drawn before
        // the sending, both are the same request. Where it is drawn inside, as for clubs and
        // balls, the second may be another choice that has to win.
        const bool isTwice = random.between(0, 3) == 0;
        auto ask = [isTwice](auto send) {
            send();
            if (isTwice) send();
        };
        // One time in five the map is empty and so is the id, which asks for an upgrade of a club
        // that the player doesn't own.
        const std::string club =
            anyOf(random.between(0, 5) ? user.inventory->clubs : Map<std::string, std::shared_ptr<InventoryClub>>());
        switch (random.between(0, 6)) {
            case 0:
            case 1: {
                const auto owned = inventory.getUserInventoryClub(user, club);
                // Fixed before the sending, so a double request asks for the same level twice and
                // may be paid for once only.
                const int level = owned ? owned->level + 1 : 2;
                return ask([&] { inventory.upgradeClub(user, club, level).ifPossible(); });
            }
            case 2: return ask([&] { inventory.selectClub(user, anyOf(data.clubProgressionConfig)).ifPossible(); });
            case 3:
                return ask(
                    [&] { inventory.selectBall(user, anyOf(data.ballProgressionConfig), "infoModal").ifPossible(); });
            // One time in four the pin is empty, which clears a place. The place runs from 0 to 3,
            // and 3 doesn't exist, so refusals are part of the run.
            case 4: {
                const std::string pin = random.between(0, 4) ? anyOf(data.pinProgressionConfig) : "";
                const int place = random.between(0, 4);
                return ask([&] { inventory.selectPin(user, pin, place).ifPossible(); });
            }
            default: return claim(game, earned, ask);
        }
    }

    template <class Ask>
    void claim(GearGame& game, int& earned, Ask ask) {
        const auto* progress =
            game.user().courseMastery ? game.user().courseMastery->courseProgress.get(course) : nullptr;
        if (!progress) return;
        // A finished tier goes first. Points are claimed only when no tier reward is waiting.
        if (!progress->pendingTierRewards.empty()) {
            const CourseMasteryTier tier = progress->pendingTierRewards.front();
            return ask([&] { game.mastery().claimCourseMasteryTierCompletionReward(course, tier).ifPossible(); });
        }
        if (progress->pendingClaims.empty()) return;
        // A copy, so that both sendings name the same claim whatever happens to the list in
        // between.
        const auto pending =
            progress->pendingClaims[std::size_t(random.between(0, int(progress->pendingClaims.size())))];
        ask([&] {
            game.mastery()
                .claimCourseMasteryChallengePoints(course, pending.challengeId, pending.completedTier)
                .then(&game.listener, [&earned](int points) { earned += points; })
                .ifPossible();
        });
    }

    // A hole played and a gift, both in one call on the server. The gift keeps coins and cards
    // coming, so that later upgrades have something to spend.
    void playHole(GearGame& game) {
        game.asServer([&](ServerCall& call) {
            // The counter gives each hole a match of its own, also across the lives of a run.
            const Occasion on{
                .mode = PlayedIn::Match, .id = "match-" + std::to_string(++matches), .course = course, .par = 4};
            useUpGear(call, on);
            // Two to five strokes on a par 4, so from an eagle to one over par. Some holes earn
            // claims and some break the streak.
            HolePlayed hole{.on = on, .strokes = random.between(2, 6), .isGreenInRegulation = true};
            hole.shots = {{.on = on, .kind = ShotPlayed::Kind::Drive, .yards = 280, .isForTheRecord = true}};
            call.server.tell(call, hole);
            RewardedItem things;
            things.virtualCoins = random.between(0, 2000);
            things.clubCardPacks = {{anyOf(gameDataOf(*server).clubProgressionConfig), random.between(1, 30)}};
            things.ballCardPacks = {{"breeze", 1}};
            things.pinCardPacks = {{anyOf(gameDataOf(*server).pinProgressionConfig), 2}};
            giveReward(call, things);
        });
    }

    // Four of the twelve numbers bring trouble: a cut at once, a cut after some messages, slow
    // messages, or a server that has forgotten who is signed in.
    bool trouble(GearGame& game) {
        auto& weather = game.link->weather();
        switch (random.between(0, 12)) {
            case 0: return game.link->cutSockets(), true;
            case 1: return weather.messagesUntilCut = random.between(1, 12), true;
            case 2: return weather.delay = seconds(random.between(0.0f, 0.8f)), true;
            case 3: return server->forgetSessions(), true;
            default: return false;
        }
    }

    // The list of courses is asked for once in a run and then kept. The points are the sum over
    // the tiers that the player has claimed of each challenge.
    int pointsClaimed(const User& user) {
        if (courses.empty()) {
            GearGame somebody({.server = &*server, .frameTime = 0.05f});
            courses = somebody.answerTo(somebody.mastery().getCourseMasteryInfo());
        }
        const auto* progress = user.courseMastery ? user.courseMastery->courseProgress.get(course) : nullptr;
        int points = 0;
        if (progress)
            for (auto& challenge : courses.at(course).challengeList)
                for (auto& [tier, worth] : challenge.coursePoints)
                    if (progress->hasClaimed(challenge.id, tier)) points += worth;
        return points;
    }

    void expectWhole(GearGame& game) {
        const User& user = game.document();
        const Inventory& inventory = *user.inventory;
        const GlobalGameData& data = gameDataOf(*server);
        std::int64_t spent = 0;
        for (auto& [id, club] : inventory.clubs) {
            // Counts back from the club to its cards: the points left, one for the club itself and
            // the cards of each level reached. With a level 2 that takes 3 cards and 150 coins, a
            // club at level 2 with 12 points comes to 12 + 1 + 3 = 16 cards and 150 coins spent.
            int cards = club->upgradePoints + 1;
            for (auto& level : data.clubProgressionConfig.at(id))
                if (level->level > 1 && level->level <= club->level) cards += level->instances, spent += level->cost;
            EXPECT_EQ(cards, tally.cards[id]) << id;
        }
        // What is left and what the levels cost must be what ever came in. An upgrade charged
        // twice would leave the sum too small, a free one too large.
        EXPECT_EQ(user.globalProgress->virtualCoins + spent, tally.coins);
        EXPECT_EQ(quantities(inventory.balls), tally.balls);
        EXPECT_EQ(quantities(inventory.pins), tally.pins);

        const InventoryBag& bag = inventory.selectedBag();
        // Eight clubs and eight types together mean that no type is doubled and none is missing.
        std::set<ClubType> types;
        for (auto& id : bag.selectedClubIds) types.insert(data.clubProgressionConfig.at(id).front()->clubType);
        EXPECT_EQ(types.size(), 8u) << "one of each type";
        EXPECT_EQ(bag.selectedClubIds.size(), 8u);
        EXPECT_TRUE(inventory.balls.contains(bag.selectedBallId)) << bag.selectedBallId;
        std::vector<std::shared_ptr<PinProgressionItem>> worn;
        for (auto& id : bag.selectedPinIds) {
            if (id.empty()) continue;
            const auto pin = data.pinProgressionConfig.at(id);
            // Each pin is compared with those before it, so a pair is looked at once and a pin
            // never with itself.
            EXPECT_EQ(clashOf(*pin, worn), PinClash::None) << id;
            worn.push_back(pin);
        }
    }

    Random random;
    // Declared before the server, which reads and writes in its folders and must be gone before
    // they are.
    OwnChallenges own;
    std::optional<GameServer> server;
    Map<std::string, CourseMasteryInfo> courses;
    Tally tally;
    int matches = 0;
};

}

TEST(GearRuns, EverythingIsPaidOnceAndNothingIsLost) {
    // Runs 0 to 9, unless the switch gives another first run and count.
    int first = 0, count = 10;
    switches::gearRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        LogCapture quiet;
        GearRun(seed).play();
        // Stops at the first run that fails, so the number in the trace is the one to play again.
        ASSERT_FALSE(HasFailure());
    }
}
