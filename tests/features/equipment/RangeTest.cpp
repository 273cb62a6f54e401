/*
 * Measures gear by simulated shots on an endless flat fairway and fails when a piece of it changes
 * too little. DrivingRange swaps one club, ball or pin, hit prepares and launches a shot through
 * the game's own swing and spin states, fly simulates it, and feel gathers a set of shots into one
 * Felt. Two such sets are turned into gains, in feet and in percent, from which most picks the
 * number to judge and row makes a line of the printed table. Clubs are compared level by level,
 * balls and pins with a beginner's plain gear.
 */
#include <gtest/gtest.h>

#include "core/math/MathUtil.h"
#include "physics/simulation/ShotRecorder.h"
#include "play/PlayedHole.h"
#include "play/states/AimSwingState.h"
#include "play/states/PuttingState.h"
#include "play/states/SwingState.h"
#include "play/ui/FullSwingUI.h"

// What cards promise must be felt. Here the same shots are hit with every level of each club, every ball and every pin,
// and compared with a beginner's; the table that it prints says what each of them changes. Additions to the game data
// have to pass it, too.
namespace Game {

namespace {

constexpr float windSpeed = 10;  // mph

// What a player feels of the gear, in feet where nothing else is said.
struct Felt {
    float carry = 0;                   // as far as the card says
    float fullCarry = 0;               // with all the power that the club has
    float miss = 0;                    // when the needle stands where the light middle ends
    float run = 0;                     // after the first bounce
    float runBack = 0;                 // the same, with all the backspin that there is
    float runOn = 0;                   // with all the topspin
    float curl = 0;                    // how far it bends at most
    float sideJump = 0;                // with all the sidespin
    float drift = 0;                   // in a wind from the side
    float needle = 0, puttNeedle = 0;  // seconds there and back
    float middle = 0, puttMiddle = 0;  // shares of the arc that count as its middle
};

struct Gain {
    const char* what;
    float amount;  // above 0 is better
};
// Each difference is turned so that better is positive: a miss that shrinks from 30 to 24 gives
// +6, a carry that grows from 600 to 606 gives +6 too. The names must match those of promiseOf.
std::vector<Gain> feetGained(const Felt& now, const Felt& before) {
    return {{"carry", now.carry - before.carry},     {"straighter", before.miss - now.miss},
            {"stops", before.runBack - now.runBack}, {"runs", now.runOn - before.runOn},
            {"curl", now.curl - before.curl},        {"sidespin", now.sideJump - before.sideJump},
            {"wind", before.drift - now.drift}};
}
std::vector<Gain> percentGained(const Felt& now, const Felt& before) {
    // From 0.20 to 0.25 is 25 percent. Where there was nothing before, any positive value counts
    // as 100, which avoids a division by zero, and nothing to nothing is 0.
    auto percent = [](float value, float of) { return of > 0 ? (value / of - 1) * 100 : value > 0 ? 100 : 0; };
    return {{"needle", percent(now.needle, before.needle)},
            {"putt needle", percent(now.puttNeedle, before.puttNeedle)},
            {"white middle", percent(now.middle, before.middle)},
            {"putt middle", percent(now.puttMiddle, before.puttMiddle)}};
}
// Of one of them, or the greatest.
float most(const std::vector<Gain>& gains, std::string_view what = "") {
    // Starting at 0 means that losses do not show: a list where everything got worse gives 0. So
    // does a name that the list lacks, such as "wind" among the percentages.
    float amount = 0;
    for (auto& gain : gains)
        if (what.empty() || gain.what == what) amount = std::max(amount, gain.amount);
    return amount;
}

std::string row(const std::string& name, const Felt& now, const Felt& before) {
    // Pads the name to 26 columns. Taking the larger of 26 and the length first keeps the unsigned
    // difference from wrapping: 10 letters get 16 blanks, 30 letters get none.
    std::string text = name + std::string(std::max<std::size_t>(26, name.size()) - name.size(), ' ');
    char cell[64];
    for (auto [gains, unit] : {std::pair(feetGained(now, before), " ft"), {percentGained(now, before), "%"}})
        for (auto& [what, amount] : gains)
            if (std::abs(amount) >= 0.05f) {
                std::snprintf(cell, sizeof cell, "  %s %+.1f%s", what, double(amount), unit);
                text += cell;
            }
    return text + "\n";
}

// Flat short grass without end, and somebody on it.
struct DrivingRange : PlayedHole {
    // The ground is a square of two triangles that share the diagonal from corner 0 to corner 2.
    // The members below are already built when this body runs, so the beginner's bag can be taken
    // in hand at the end; objectData is given to the swing before its setup.
    DrivingRange() {
        constexpr float size = 3000;
        auto ground = std::make_shared<CollisionMesh>(
            std::vector<Vec3>{{-size, 0, -size}, {-size, 0, size}, {size, 0, size}, {size, 0, -size}},
            std::vector<std::uint32_t>{0, 1, 2, 0, 2, 3});
        world.part<PhysicsScene>().add("ground", ground, "Fairway", layerNamed("Playable Area"));
        GolfGameSettings::instance()->setPhysicsTuningData(data().physicsTuningsData);
        swing.objectData = swingData;
        swing.setup();
        hold(bag);
    }

    void hold(const Inventory& inventory) {
        ClubFactory::destroyClubBag(player->clubBag.get());
        player->clubBag = ClubFactory::createClubBag(inventory, *player);
    }
    // Starts from the beginner's bag each time, so levels do not pile up. The club of the same
    // type is removed before the new id is inserted: the other way round the new one would go as
    // well, or its id would not be found in clubs. Replacing the entry leaves bag itself
    // unchanged.
    void hold(const std::shared_ptr<ClubProgressionItem>& level) {
        Inventory changed = bag;
        auto& ids = changed.selectedBag().selectedClubIds;
        std::erase_if(ids, [&](auto& id) { return changed.clubs.at(id)->config->clubType == level->clubType; });
        ids.insert(level->clubId);
        changed.clubs[level->clubId] = std::make_shared<InventoryClub>(
            InventoryClub{.clubId = level->clubId, .level = level->level, .config = level});
        hold(changed);
    }
    // The ball is given twice, to the player for the stats and to the shot's ball parameters
    // together with its corMult; both must name the same ball.
    void holdBall(const std::shared_ptr<BallProgressionItem>& ball) {
        player->inventoryBall =
            std::make_shared<InventoryBall>(InventoryBall{.ballId = ball->ballId, .quantity = 1, .config = ball});
        player->shotSetupData->ballParameters.updateBallConfig(ball->ballId, ball->corMult);
    }
    // Hands over a list of one, and the pins test relies on this replacing the pin worn before.
    // Null gives a pin without id or config.
    void wear(const std::shared_ptr<PinProgressionItem>& pin) {
        auto worn = std::make_shared<InventoryPin>();
        if (pin) worn->pinId = pin->pinId, worn->quantity = 1, worn->config = pin;
        worn->statConfig = std::dynamic_pointer_cast<StatPinProgressionItem>(pin);
        player->updatePins(std::vector<std::shared_ptr<InventoryPin>>{worn});
    }

    // The sign of forwardSpin chooses the side: above 0 is topspin, below 0 backspin. A default
    // Shot is straight, without spin or wind.
    struct Shot {  // shares of all that there is
        float accuracy = 0, curl = 0, forwardSpin = 0, sideSpin = 0, wind = 0;
        std::optional<float> power{};  // none: as much as the aim needs
    };
    // A landing at the origin means not landed yet, which works because the ball starts there.
    struct Flight {
        Vec3 landing{0}, rest{0};
        float widest = 0;
    };
    // One object serves many shots, so whatever the last one left must be set again first: ball
    // position, swing type, club, parameters and wind. feel, for one, ends with the putter in
    // hand.
    Flight hit(ClubType type, const Shot& shot) {
        ShotSetupDataModel& setup = *player->shotSetupData;
        player->ball->placeBallAtPosition(Vec3(0));
        setups->handleSwingTypeChange(*player, SwingType::Full);
        setups->handleClubChange(*player, type);
        setup.playerParameters.reset();
        setup.spinnaBounceParameters.reset();
        const float carry =
            player->getClubStat(ClubStatType::CarryDistance) * player->getBallStat(BallStatType::PowerMulti);
        // The card's distance is in yards: 200 with a ball factor of 1.05 aims 210 yards, or 630
        // feet, ahead.
        setup.aimPosition = forward * carry * GolfPhysicsUtils::YARDS_TO_FEET;
        setup.shot = std::make_shared<ShotDefault>(player->ball->position(), setup.aimPosition);
        setup.wind = Wind();
        // Computed after aim, shot and still air are set, since it reads the setup. The wind of
        // this shot follows only before the flight.
        setup.playerParameters.power =
            shot.power ? *shot.power : ShotSetupManager::computePowerNow(setup, player->ball->position());

        swing.setGolfer(*player);
        swing.onEnterState();
        swing.handlePowerChange(0);
        swing.handleAccuracyChange(shot.accuracy, FullSwingUI::MIN_ACCURACY_DEAD_ZONE,
                                   FullSwingUI::MAX_ACCURACY_DEAD_ZONE);
        swing.handleCurlChange(shot.curl * swing.getMaxCurl());
        swing.launchBall(0, shot.accuracy, shot.curl);
        swing.onExitState();
        spin.setGolfer(*player);
        // These stats are percentages: a backspin of 40 with forwardSpin at -1 gives -0.4. A
        // forwardSpin of 0 picks BackSpin, but the product is 0 anyway.
        auto stat = [&](ClubStatType which) { return player->getClubStat(which) / 100; };
        spin.handleBounceParamsSet(
            shot.forwardSpin * stat(shot.forwardSpin > 0 ? ClubStatType::TopSpin : ClubStatType::BackSpin),
            shot.sideSpin * player->getBallStat(BallStatType::BounceSideSpin) / 100);
        Wind wind;
        // Square to the line of play, so the wind shows as a sideways shift of the landing.
        wind.setAngle(90, forward);
        wind.setSpeed(shot.wind * windSpeed);
        player->setEffectiveWind(wind);
        return fly();
    }
    Flight fly() {
        constexpr float offTheGround = 0.5f;  // seconds: the club may have touched the grass
        BallSimConfig config = BallSimConfig::createDefault();
        config.speed = SimSpeed::Blocking;
        config.type = BallSimType::Full;
        // Works on a copy of the setup, so the player's own is not the one being simulated.
        BallSimulation simulation("range", player->ball->position(), config, forward * 100000.0f,
                                  std::make_shared<ShotSetupDataModel>(*player->shotSetupData));
        Flight flight;
        Object listener;
        simulation.onTick.subscribe(&listener, [&](BallSimulation& sim) {
            flight.widest = std::max(flight.widest, std::abs(sim.position().x));
        });
        simulation.onCollision.subscribe(&listener, [&](BallSimulation& sim, const BallSimulationCollide&) {
            // Keeps the first contact after half a second. One at 0.1 seconds is ignored, one at 5
            // seconds is taken, and the bounces that follow find landing already set.
            if (flight.landing == Vec3(0) && sim.elapsed > offTheGround) flight.landing = sim.position();
        });
        // In Blocking speed this one call plays the flight to its end, so the position read next
        // is where the ball lies.
        simulation.advance(1);
        flight.rest = simulation.position();
        return flight;
    }

    Felt feel(ClubType type) {
        Felt felt;
        // The plain shot is the base for the others. Forward is z and sideways is x.
        const Flight straight = hit(type, {});
        felt.carry = straight.landing.z;
        felt.run = straight.rest.z - straight.landing.z;
        felt.fullCarry = hit(type, {.power = 1}).landing.z;
        felt.miss = std::abs(hit(type, {.accuracy = FullSwingUI::MAX_ACCURACY_DEAD_ZONE}).landing.x);
        auto run = [&](const Shot& shot) {
            const Flight flight = hit(type, shot);
            return flight.rest.z - flight.landing.z;
        };
        felt.runBack = run({.forwardSpin = -1});
        felt.runOn = run({.forwardSpin = 1});
        felt.curl = hit(type, {.curl = 1}).widest;
        const Flight jump = hit(type, {.sideSpin = 1});
        felt.sideJump = std::abs(jump.rest.x - jump.landing.x);
        // Measured from the landing of the straight shot, so a sideways offset that exists without
        // wind is not counted as drift.
        felt.drift = std::abs(hit(type, {.wind = 1}).landing.x - straight.landing.x);

        // Hit once more, so that the swing state has entered with a plain shot before its needle
        // is read.
        hit(type, {});
        felt.needle = swing.getNeedleSpeed();
        const float sweetSpot = player->getBallStat(BallStatType::SwingSweetSpot);
        // The tolerance covers a share of what the sweet spot leaves: with 0.2 and a tolerance of
        // 0.1 the middle is 0.2 + 0.1 * 0.8 = 0.28.
        felt.middle = sweetSpot + SwingState::TOLERANCE * (1 - sweetSpot);
        // Comes last, because the values above belong to the full club; the next hit picks its own
        // club again.
        setups->handleClubChange(*player, ClubType::Putter);
        putting.setGolfer(*player);
        felt.puttNeedle = putting.getNeedleSpeed();
        felt.puttMiddle = putting.getStraightZone();
        return felt;
    }

    const Inventory bag = beginnersBag();
    AimSwingSubStateLoadData swingData;
    SwingState& swing = Node::create("swing").add<SwingState>();
    AimSwingState& spin = Node::create("spin").add<AimSwingState>();
    PuttingState& putting = Node::create("putting").add<PuttingState>();
};

constexpr ClubType fullClubs[] = {ClubType::Driver,    ClubType::Wood,  ClubType::LongIron, ClubType::ShortIron,
                                  ClubType::RoughIron, ClubType::Wedge, ClubType::SandWedge};

// The rarer a thing, the more one must feel of it.
float leastFeet(CardType rarity) { return rarity == CardType::epic ? 8.0f : rarity == CardType::rare ? 5.0f : 3.0f; }
// Rarity plays no part here, unlike in feet.
constexpr float leastPercent = 5;

// Names the gain that a pin has to show, the club's modifier before the ball's. The text must
// equal a name in feetGained or percentGained, or most finds 0 and the pin fails; an empty one
// lets the greatest gain count.
std::string_view promiseOf(const StatPinProgressionItem& pin) {
    switch (pin.clubModifier) {
        case ClubStatType::CarryDistance: return "carry";
        case ClubStatType::Accuracy: return "straighter";
        case ClubStatType::BackSpin: return "stops";
        case ClubStatType::TopSpin: return "runs";
        case ClubStatType::Curl: return "curl";
        default: break;
    }
    switch (pin.ballModifier) {
        case BallStatType::PowerMulti: return "carry";
        case BallStatType::WindResistance: return "wind";
        case BallStatType::BounceSideSpin: return "sidespin";
        case BallStatType::SwingNeedleSpeed: return "needle";
        case BallStatType::PuttNeedleSpeed: return "putt needle";
        case BallStatType::SwingSweetSpot: return "white middle";
        case BallStatType::PuttSweetSpot: return "putt middle";
        default: return "";  // all of a side
    }
}

}

TEST(DrivingRange, EachLevelOfAClubIsFelt) {
    constexpr float least = 2.6f;  // a yard on its card, which is rounded
    DrivingRange range;
    std::map<ClubType, Felt> beginners;
    // Measured before any other club is held, while the range still has the beginner's bag.
    for (ClubType type : fullClubs) beginners[type] = range.feel(type);
    std::string table;
    for (auto& [id, levels] : DrivingRange::data().clubProgressionConfig) {
        const ClubType type = levels.front()->clubType;
        const bool isLent = DrivingRange::data().luckyShotClubProgressionConfig.get(id);
        if (type == ClubType::Putter || levels.front()->cardType == CardType::beginner || isLent) continue;
        // Moves on with the levels: the first is compared with the beginner's club, the second
        // with the first, and so on. A level that adds too little fails even if it is far better
        // than the beginner's.
        Felt before = beginners.at(type);
        for (auto& level : levels) {
            range.hold(level);
            const Felt now = range.feel(type);
            const std::string name = id + " " + std::to_string(level->level);
            table += row(name, now, before);
            EXPECT_GE(most(feetGained(now, before)), least) << name;
            // Yards on the card, feet on the range: 200 must land between 598 and 602 with full
            // power.
            EXPECT_NEAR(now.fullCarry, level->carryDistance * 3, 2) << name << " lands where its card says";
            before = now;
        }
    }
    std::printf("What each level adds to the one before, the first one to a beginner's club:\n%s", table.c_str());
}

TEST(DrivingRange, EachBallAndPinIsFelt) {
    DrivingRange range;
    std::map<ClubType, Felt> plain;
    for (ClubType type : fullClubs) plain[type] = range.feel(type);
    std::string table;
    // Compares with the club that shows the difference most.
    auto compare = [&](const std::string& name, CardType rarity, std::string_view promise) {
        float bestFeet = 0, bestPercent = 0;
        std::string best;
        for (ClubType type : fullClubs) {
            const Felt now = range.feel(type);
            const float feet = most(feetGained(now, plain[type]), promise),
                        percent = most(percentGained(now, plain[type]), promise);
            // Must come before bestFeet is raised, or no later club could be greater. For a
            // promise in percent the feet stay 0, so the row of the first club is kept.
            if (best.empty() || feet > bestFeet)
                best = row(name + ", " + std::string(enumText(type)), now, plain[type]);
            bestFeet = std::max(bestFeet, feet), bestPercent = std::max(bestPercent, percent);
        }
        table += best;
        // The small allowance lets a rounded 4.999 percent pass as 5.
        EXPECT_TRUE(bestFeet >= leastFeet(rarity) || bestPercent >= leastPercent - 0.01f) << best;
    };
    const GlobalGameData& data = DrivingRange::data();
    for (auto& [id, ball] : data.ballProgressionConfig) {
        if (ball->metadata.hidden || ball->cardType == CardType::beginner) continue;
        range.holdBall(ball);
        compare(id, ball->cardType, "");
    }
    // Back to the basic ball, or the last ball's gain would be added to every pin. The balls come
    // first because the loop below leaves its last pin on.
    range.holdBall(data.ballProgressionConfig.at("basic"));
    for (auto& [id, pin] : data.pinProgressionConfig) {
        const auto stat = std::dynamic_pointer_cast<StatPinProgressionItem>(pin);
        // Pins of the other kind do not change a shot's stats, so there is nothing to measure.
        if (!stat) continue;
        range.wear(pin);
        compare(id, pin->cardType, promiseOf(*stat));
    }
    std::printf("What each ball and pin gives a beginner:\n%s", table.c_str());
}

}
