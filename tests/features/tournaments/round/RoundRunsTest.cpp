
/*
 * Plays rounds while random troubles strike, and checks that no stroke, ball or pin is lost or
 * taken twice. After giveGear(), play() loops over entering, checking the shot and striking, while
 * maybeTrouble() runs in each frame that the finger plays. Some troubles only change the link or
 * the clock; others throw Interrupted, and recover() does what the trouble noted before the throw
 * demands. In the end the link is restored, one more stroke is played if the round is still open,
 * and the tally is held against the server's card and the gear left.
 */
#include "../../../Switches.h"
#include "RoundByTouches.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/tournaments/round/RoundTerms.h"
#include "ui/views/UIManager.h"

// Somebody plays rounds by touches under every kind of trouble. Each run follows from its number alone:
// ROUND_RUNS="4711 1" ./test RoundRuns plays run 4711 again, ROUND_RUNS="0 1000" the first thousand.
using namespace Game;

namespace {

// Carries nothing itself: what happened stands in RoundRun::trouble, which is set before each
// throw.
struct Interrupted {};  // what the finger was doing

class RoundRun {
public:
    // Multiplied in 64 bits, so that neighbouring runs start far apart: run 0 gives 1, run 1 gives
    // 2654435762. A draw added or moved anywhere changes what a known number plays.
    explicit RoundRun(int seed) : random(std::uint64_t(seed) * 2654435761u + 1) { giveGear(); }

    void play() {
        round.inEachFrame = [this] { maybeTrouble(); };
        isTroubled = true;
        enter();
        // seconds grows only in maybeTrouble(), so this measures the time in which the finger
        // plays. Entering and recovering are not counted.
        for (const double end = seconds + random.between(60.0f, 240.0f); seconds < end && !HasFailure();) {
            try {
                if (!round.mode())
                    enter();
                else if (round.isTurn())
                    seeShot(), round.hit();
                else
                    wait(random.between(1, 60));
            } catch (const Interrupted&) {
                recover();
            }
        }
        isTroubled = false;
        // Takes back delay, held replies and a coming cut together. It must precede the rest, or
        // what is under way might not arrive.
        phone.link->weather() = {};
        phone.rest(20);           // what is under way arrives
        if (!round.onServer()) {  // over, or never begun
            EXPECT_TRUE(round.tally.empty() || round.tally.size() == 9u) << history;
            return;
        }
        if (!round.mode()) phone.killAndStart(), round.listen(), enter();
        ASSERT_TRUE(round.waitForTurn()) << history << (round.mode() ? round.mode()->getDebuggingInfo() : "no mode");
        agree();
        round.hit();
        phone.rest(3);
        agree();
        const Inventory& left = *phone.onServer().get<User>().inventory;
        // A tally of {4, 5, 1} and an earlier round of {3} touch 3 + 1 = 4 holes, so 86 of the 90
        // balls and pins must be left. Holes with 0 strokes do not count.
        int holes = holesTouched(round.tally);  // each takes one ball and one pin
        for (auto& each : round.earlier) holes += holesTouched(each);
        EXPECT_EQ(gearGiven - left.balls.at(ball)->quantity, holes) << history;
        EXPECT_EQ(gearGiven - left.pins.at(pin)->quantity, holes) << history;
    }

    std::string history;

private:
    static constexpr int gearGiven = 90;
    static constexpr const char *ball = "dewdrop", *pin = "compass_1";
    static bool HasFailure() { return testing::Test::HasFailure(); }
    bool chance(double share) { return random.unit() < float(share); }
    static int holesTouched(const std::vector<int>& tally) {
        return int(std::ranges::count_if(tally, [](int strokes) { return strokes > 0; }));
    }
    void note(const std::string& what) { history += std::to_string(seconds) + " " + what + "\n"; }

    void giveGear() {
        phone.asServer([](ServerCall& call) {
            User& user = call.player.change<User>();
            user.globalProgress->virtualCoins = 10'000;
            Inventory& inventory = *user.inventory;
            inventory.balls[ball] = std::make_shared<InventoryBall>(InventoryBall{ball, gearGiven});
            inventory.pins[pin] = std::make_shared<InventoryPin>(InventoryPin{pin, gearGiven});
            inventory.selectedBag().selectedBallId = ball;
            inventory.selectedBag().selectedPinIds = {pin, "", ""};
        });
        // The gear was given at the server; the phone starts again to have it, and listen() ties
        // finger and tally to the new start.
        phone.killAndStart();
        round.listen();
    }

    void enter() {
        const std::size_t before = round.earlier.size();
        if (round.enter()) return note(round.earlier.size() > before ? "begins a round" : "goes on");
        note("cannot enter");
        // The weather may be what kept the player out, so it is cleared before the restart. The
        // loop in play() then tries again.
        phone.link->weather() = {};
        phone.killAndStart();
        round.listen();
    }

    void agree() {
        const auto server = round.onServer();
        auto card = server ? RoundByTouches::strokesOn(*server) : std::vector<int>();
        if (!server) return;
        // Both lists are filled with 0 to the same length, so a card of {4, 0}, whose second hole
        // has just begun, equals a tally of {4}. A stroke too many still shows: {4, 1} is not {4,
        // 0}.
        card.resize(std::max(card.size(), round.tally.size()));
        auto tally = round.tally;
        tally.resize(card.size());
        EXPECT_EQ(card, tally) << history;
    }
    // The next shot begins where the last one ended, with the wind of its stroke and the ball of its hole.
    void seeShot() {
        const auto& mode = *round.mode();
        const Golfer& golfer = *mode.getGolfer();
        const auto match = getService<TournamentServiceApi>().getCurrentMatchSession()->matchInfo;
        const int hole = mode.getCurrentHoleIndex(), strokes = mode.getStrokes();
        const auto wind = roundWind(match->matchCourseInfo.holes.at(std::size_t(hole)), strokes);
        ASSERT_TRUE(wind);
        // A resistance of 25 gives (100 - 25) / 100 = 0.75, so a wind of 8 must be felt as 6.
        const float felt = float(100 - golfer.getBallStatInt(BallStatType::WindResistance)) / 100;
        EXPECT_FLOAT_EQ(golfer.shotSetupData->wind->speed, wind->speed * felt) << history;
        const std::string blows = writeJson(*wind);
        // The first sight of a shot stores its wind. Each later one, such as after a kill, must
        // find the same text, or a restart would give the player another wind.
        EXPECT_EQ(winds.try_emplace({match->id, hole, strokes}, blows).first->second, blows) << history;
        EXPECT_EQ(golfer.ball->ballId, ball) << history;
        // On a hole's first stroke the ball lies on the tee, while next still tells of the hole
        // before.
        if (strokes == 0) return;
        const Vec3 here = golfer.ball->position();
        EXPECT_LT(glm::distance(here, round.next), 1)
            << writeJson(here) << " in place of " << writeJson(round.next) << "\n"
            << history;
    }

    void maybeTrouble() {
        seconds += phone.world.time.realDelta;
        auto& weather = phone.link->weather();
        // Lifted only in frames of the finger; recover() lifts it itself, since waiting on the
        // phone does not come through here.
        if (weather.isHanging && seconds > heldUntil) weather.isHanging = false;
        if (!round.mode()) trouble = Trouble::RoundGone, throw Interrupted();
        // About one frame in 333 draws a trouble.
        if (!isTroubled || !chance(0.003)) return;
        switch (random.between(0, 9)) {
            case 0: note("is cut"), phone.link->cutSockets(); break;
            case 1: weather.delay = engine::seconds(random.between(0.0f, 0.8f)); break;
            case 2: weather.messagesUntilCut = random.between(1, 12); break;
            case 3:
                note("replies are held back");
                weather.isHanging = true, heldUntil = seconds + random.between(0.2f, 5.0f);
                break;
            case 4:
                note("puts the game aside");
                phone.world.pause(true);
                phone.world.frame(random.between(0.1f, 30.0f));
                phone.world.pause(false);
                break;
            // Thrown rather than done here, because listen() replaces the very finger whose
            // callback is running. The throw first unwinds its gesture.
            case 5: trouble = Trouble::Killed; throw Interrupted();
            case 6: trouble = Trouble::ServerGone; throw Interrupted();
            case 7: trouble = Trouble::Left; throw Interrupted();
            case 8: trouble = Trouble::BegunAnew; throw Interrupted();
        }
    }
    void recover() {
        phone.link->weather().isHanging = false;
        switch (trouble) {
            case Trouble::RoundGone: note("is back in the menu"); return phone.reachMenu();
            case Trouble::ServerGone:
                // The server forgets its sessions, some time passes, and then the phone is killed
                // as well.
                note("the server starts anew");
                phone.server.forgetSessions();
                phone.rest(random.between(0.0f, 3.0f));
                [[fallthrough]];
            case Trouble::Killed:
                if (round.countedAt == phone.world.time.real) phone.frame();  // a stroke is on the disk a frame later
                note("is killed");
                phone.killAndStart();
                round.listen();
                return;
            case Trouble::Left:
                note("leaves the round");
                // When the menu offers no way out, the mode is left directly, so that the run goes
                // on in either case.
                if (!choosesInPauseMenu("saveExitButton") && round.mode()) round.mode()->exitMode();
                phone.runUntil([this] { return !round.mode(); }, 20);
                return;
            case Trouble::BegunAnew: beginAnew(); return;
        }
    }
    bool choosesInPauseMenu(const char* button) {
        if (!round.mode()) return false;
        phone.press(Key::Back);
        if (!phone.canTap(button)) return false;
        phone.tap(button, 1);
        return true;
    }
    void closeWindows() {
        phone.rest();
        // At most four times, so that a window which stays open cannot hold up the run.
        for (int i = 0; i < 4 && UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView(); ++i)
            phone.press(Key::Back);
    }
    // It costs coins, and cannot be done more than three times.
    void beginAnew() {
        const auto before = round.onServer();
        if (!before || !choosesInPauseMenu("restartButton")) {
            closeWindows();
            return note("cannot begin anew");
        }
        if (phone.canTap("restartButton")) phone.tap("restartButton", 1);
        phone.runUntil(
            [&] {
                const auto now = round.onServer();
                // The new round is known by another token at the server, whatever the screen shows
                // meanwhile.
                return now && now->token != before->token;
            },
            15);
        const auto now = round.onServer();
        if (!now || now->token == before->token) {
            closeWindows();
            return note("has not begun anew");
        }
        note("begins anew");
        // enter() is not called on this way, so the tally is put aside here. Its holes still count
        // for the gear used, and the new round starts from an empty one.
        round.earlier.push_back(std::exchange(round.tally, {}));
        phone.rest(4);  // while the notice shows, the old hole is still there, and takes no touches
        phone.runUntil([this] { return round.mode(); }, 20);
    }

    enum class Trouble { RoundGone, Killed, ServerGone, Left, BegunAnew } trouble{};
    LogCapture log;
    Random random;
    Phone phone;
    RoundByTouches round{phone};
    bool isTroubled = false;
    double seconds = 0, heldUntil = 0;
    std::map<std::tuple<std::string, int, int>, std::string> winds;  // by match, hole and stroke

    void wait(int frames) { round.finger->wait(frames); }
};

}

TEST(RoundRuns, NoStrokeIsLostOrCountsTwice) {
    int first = 0, count = 3;
    // Without the switch, runs 0 to 2 are played. With "4711 1" it is run 4711 alone, and its
    // history is printed even when it passes.
    switches::roundRuns.read(first, count);
    for (int seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("run " + std::to_string(seed));
        RoundRun run(seed);
        run.play();
        if (count == 1) std::cout << run.history;
        // A failed ASSERT inside play() only leaves play(). This check is what ends the loop at
        // the first run that fails.
        ASSERT_FALSE(testing::Test::HasFailure());
    }
}
