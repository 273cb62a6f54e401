/*
 * Plays many random visits to home and checks after each that nothing is lost, told wrongly, paid
 * twice or left in the way. Arrivals acts as the player: it picks what is due, taps at random, and
 * counts on every frame it steps how long a guest window lies over a foreign screen. Ledger keeps
 * the books on the rewards that were promised. Phone, guest and ledger are made once and live
 * through all visits, while each visit has its own random seed; the first visit that fails ends
 * the run.
 */
#include "../Switches.h"
#include "GuestFeature.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/InputLockManager.h"

using namespace Game;

namespace {

// The layer may have no view, so watch() checks the result for null.
UIView* viewOn(LayerType type) { return UIManager::instance()->getUILayer(type)->getCurrentView(); }

// Rewards that home claims by itself, and what has come of them: each coin reaches the wallet once.
struct Ledger {
    // The books open with what the wallet holds now, so the ledger must be made before the first
    // promise.
    explicit Ledger(Phone& phone) : phone(phone), expected(wallet()) {}

    std::int64_t wallet() const { return phone.onServer().get<User>().globalProgress->virtualCoins; }
    void promise(std::shared_ptr<RewardGrant> grant, GrantReason reason, int coins) {
        phone.asServer(
            [&](ServerCall& call) {
                Reward reward;
                reward.things.virtualCoins = coins;
                grant->reason = reason;
                // The coins are kept under the number that addGrant returns, which settle() later
                // looks for among the waiting grants.
                open[addGrant(call, std::move(grant), reward)] = coins;
            },
            0);
    }
    void settle() {
        const auto& waiting = phone.onServer().get<User>().rewards->rewardsToClaim;
        // A grant that no longer waits on the server counts as claimed, and only then are its
        // coins expected. With 1000 in the wallet and 150 promised, 1000 is expected while the
        // grant waits and 1150 once it is gone.
        std::erase_if(open, [&](auto& each) {
            if (std::ranges::count(waiting, each.first, [](auto& grant) { return grant->grantId; })) return false;
            expected += each.second;
            ++claimed;
            return true;
        });
    }

    Phone& phone;
    std::map<std::int64_t, int> open;  // coins by grant
    std::int64_t expected;
    int claimed = 0;
};

// Comes home again and again, with this and that to tell, and does something at any moment.
struct Arrivals {
    Phone& phone;
    GuestFeature& guest;
    Random random;
    std::string story;
    int framesAstray = 0;  // a window lies over a screen that did not ask for it
    int worst = 0;

    void watch() {
        phone.frame();
        const UIView *window = viewOn(LayerType::Popups), *screen = viewOn(LayerType::Screen);
        const bool isAstray = window && window->path == "Guest/Window" && window->doneShowing &&
                              !(screen && screen->path == mainMenuScreen);
        // Only frames in a row count: one good frame sets the count back to 0, and worst keeps the
        // longest stretch.
        framesAstray = isAstray ? framesAstray + 1 : 0;
        worst = std::max(worst, framesAstray);
    }
    void pass(float seconds) {
        for (double end = phone.world.time.real + seconds; phone.world.time.real < end;) watch();
    }
    void doSomething() {
        static constexpr const char* links[] = {"modes", "store/coins", "bag", "nowhere"};
        auto* flow = FlowManager::instance();
        // Every choice is drawn from the visit's own generator and noted in the story, which a
        // failed check prints. Another draw in between would change all that follows for the same
        // seed.
        const int what = random.between(0, 10);
        story += std::to_string(what) + " ";
        switch (what) {
            case 0:
            case 1: hit("playButton"); break;
            case 2: hit("bag"); break;
            case 3: hit("store"); break;
            case 4: hit("closeButton"); break;
            case 5: flow->loadHyperlink(links[random.between(0, 4)]).ifPossible(); break;
            case 6: phone.link->cutSockets(); break;
            case 7: phone.world.pause(true), pass(0.1f), phone.world.pause(false); break;
            case 8: hit("missionsCard"); break;
            default: phone.press(Key::Back);
        }
    }
    // A random choice may name a button that is hidden or covered just now; then nothing happens.
    void hit(const char* name) {
        if (phone.canTap(name)) phone.tap(name, 0);
    }
    // Takes one step a second, for at most 20 steps. The order matters: a window that can be
    // closed is closed before playButton is taken as the sign of being home, and Back is the last
    // resort.
    bool comesHome() {
        for (int tries = 0; tries < 20; ++tries) {
            pass(1);
            if (phone.canTap("home") && viewOn(LayerType::Screen)->path != mainMenuScreen)
                phone.tap("home", 0);
            else if (phone.canTap("closeButton"))
                phone.tap("closeButton", 0);
            else if (phone.canTap("playButton"))
                return true;
            else
                phone.press(Key::Back);
        }
        return false;
    }
    // What is due comes at once, late or never.
    void prepare() {
        guest.due.clear(), guest.results.clear(), guest.diary.clear();
        for (const char* what : {"message", "offer", "challenge"})
            if (random.unit() < 0.5f) guest.due.push_back(what);
        for (const char* what : {"unlock", "tournament 1", "tournament 2"})
            if (random.unit() < 0.3f) guest.results.push_back(what);
        guest.windowsFail = random.unit() < 0.1f;
        phone.link->weather().isHanging = random.unit() < 0.1f;
    }
};

}

// HOME_RUNS="0 1000" ./test HomeRuns comes home a thousand times, "4711 1" that time again.
TEST(HomeRuns, WhateverIsDueAndWhateverIsTappedHomeStaysInOrder) {
    int first = 0, count = 25;
    switches::homeRuns.read(first, count);
    LogCapture log;
    std::optional<Phone> phone;
    std::optional<GuestFeature> guest;
    std::optional<Ledger> ledger;
    std::size_t told = 0;
    for (int seed = first; seed < first + count && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE("arrival " + std::to_string(seed));
        // The references in guest and ledger point to the phone, so it is made first and, being
        // declared first, destroyed last.
        if (!phone) phone.emplace(), guest.emplace(*phone), guest->joins(), ledger.emplace(*phone);
        World::Scope inHand(phone->world);
        Arrivals player{*phone, *guest, Random(std::uint64_t(seed) + 1)};
        ASSERT_TRUE(player.comesHome()) << phone->whatIsThere();
        // Home is left before anything becomes due, so that the tap on home below begins a fresh
        // visit.
        phone->tap("bag", 1);
        player.prepare();
        // The amounts follow from the seed: seed 95 gives 1 + 95 % 90 = 6 coins here and 100 + 95
        // = 195 below.
        if (player.random.unit() < 0.4f)
            ledger->promise(std::make_shared<MysteryBoxRewardGrant>(), GrantReason::mysteryBox, 1 + seed % 90);
        if (player.random.unit() < 0.4f)
            ledger->promise(std::make_shared<H2HMatchRewardGrant>(), GrantReason::h2hMatch, 100 + seed % 900);
        phone->tap("home", 0);
        for (int step = player.random.between(0, 6); step > 0; --step)
            player.pass(player.random.between(0.0f, 1.5f)), player.doSomething();
        // The weather must clear first, or the way home and the checks below would wait for a
        // server that is silent.
        phone->link->weather().isHanging = false;
        EXPECT_TRUE(player.comesHome()) << player.story << phone->whatIsThere();
        EXPECT_LE(player.worst, 15) << "a window stays where nobody asked for it: " << player.story;
        EXPECT_TRUE(phone->runUntil([] { return !InputLockManager::instance()->isLocked(); }, 30)) << player.story;
        // Results stay in the list after they were told, so every new visit within the story may
        // tell them again; 8 leaves room for that.
        for (auto& result : guest->results)
            EXPECT_LE(std::ranges::count(guest->diary, result), 8) << "each visit tells it once: " << player.story;
        for (auto& what : guest->due) EXPECT_EQ(std::ranges::count(guest->diary, what), 0) << player.story;
        told += guest->diary.size();
        // Must come before the comparison, since it moves the coins claimed during this visit into
        // expected.
        ledger->settle();
        EXPECT_EQ(ledger->wallet(), ledger->expected) << "each reward is paid once: " << player.story;
        EXPECT_TRUE(phone->runUntil([&] {
            return phone->user() && phone->user()->globalProgress->virtualCoins == ledger->wallet();
        })) << "the player sees another wallet: "
            << player.story;
        phone->tap("playButton", 1);
        EXPECT_TRUE(phone->shows(modeSelectScreen)) << player.story << phone->whatIsThere();
        phone->press(Key::Back);
    }
    // Guards against a run that passes because nothing happened. With 25 visits at least 12
    // windows and 8 claims are needed; with a single visit both bounds are 0, so one seed can be
    // run alone.
    EXPECT_GE(told, std::size_t(count) / 2) << "hardly anything was to be seen";
    EXPECT_GE(ledger ? ledger->claimed : 0, count / 3) << "hardly anything was claimed";
}
