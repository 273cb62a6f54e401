/*
 * Runs analytics against a simulated phone and reads the outcome in two places: the log that the
 * server keeps for the player, and a recording provider handed to a service that the test builds
 * itself. Posted events wait in the service and reach the providers while the phone rests, so the
 * tests rest before they read what was delivered. The remaining tests check which events count as
 * a change of the profile, and that a player's cohort follows from the experiments in a server's
 * content.
 */
#include "analytics/AnalyticsService.h"

#include "../HolesOnly.h"
#include "../Phone.h"
#include "../server/OwnContent.h"
#include "analytics/AnalyticsUtils.h"
#include "analytics/ExperimentService.h"
#include "analytics/ExperimentUserData.h"
#include "analytics/repertoire/MockAnalyticsProvider.h"
#include "debug/server/DebugPage.h"

using namespace Game;

namespace {

// What the support finds in the player's log on the server since it was asked last: names of events, and "profile" for
// all that is known of the player.
std::string newInLog(Phone& phone, std::size_t& seen) {
    std::string told;
    const auto& lines = phone.onServer().get<ClientLog>(ClientLog::file).lines;
    // `seen` belongs to the caller and moves past every line, also the skipped ones, so the next
    // call starts where this one stopped.
    for (; seen < lines.size(); ++seen) {
        const std::string& line = lines[seen].message;
        if (!line.starts_with("ServerLogAnalytics(")) continue;
        // The name stands between the arrow and the next blank: "--> login ..." gives "login".
        // Lines marked (P) are told as "profile" and make no use of this position.
        const std::size_t begin = line.find("--> ") + 4;
        told +=
            (told.empty() ? "" : " ") +
            (line.starts_with("ServerLogAnalytics(P)") ? "profile" : line.substr(begin, line.find(' ', begin) - begin));
    }
    return told;
}

// A place that remembers what it got.
struct Notebook final : AnalyticsProvider {
    explicit Notebook(bool isBroken = false) : isBroken(isBroken) {}
    bool isBroken;
    std::string notes;
    AnalyticsParameters latest;

    void note(const std::string& what) { notes += (notes.empty() ? "" : " ") + what; }
    void initialize(const GameData&) override {
        // Throwing here skips readyForEvents, so the service must go on without this provider; the
        // test expects its notes to stay empty.
        if (isBroken) throw std::runtime_error("it is closed today");
        readyForEvents();
        note("start");
    }
    void handleUserLogin(const User&) override { note("player"); }
    void postEvent(GeneralAnalyticsEvent& event) override {
        // Thrown before anything is noted, so the event leaves no trace here, and the events
        // posted after it must arrive all the same.
        if (event.eventName == "unreadable") throw std::runtime_error("what is that?");
        note(event.eventName);
        latest = event.parameters;
    }
    void postEvent(AdAnalyticsEvent& event) override { note("film:" + event.currency); }
    void postEvent(SpendAnalyticsEvent& event) override { note("spent:" + std::to_string(int(event.spendValue))); }
    bool updateUserProfile(const User&, const AnalyticsParameters& details) override {
        note(details.contains("HOLES_IN_ONE") ? "summary" : "profile");
        return true;
    }
};

}

TEST(AnalyticsService, TheServersLogTellsWhenSomebodyCameAndHadABreak) {
    Phone phone;
    std::size_t seen = 0;
    phone.rest(2);
    EXPECT_EQ(newInLog(phone, seen), "profile login profile first-login-today");
    phone.tap("profile");  // what is known of the player goes with the next event
    phone.world.pause(true);
    phone.world.pause(false);
    phone.rest(3);
    EXPECT_EQ(newInLog(phone, seen), "profile paused resumed");
    // The server's log outlives the restart, so `seen` still fits and only what the new start adds
    // is told.
    phone.killAndStart();
    phone.rest(2);
    EXPECT_EQ(newInLog(phone, seen), "profile login") << "the same day";
    phone.killAndStart(std::chrono::hours(24));
    phone.rest(2);
    EXPECT_EQ(newInLog(phone, seen), "profile login profile first-login-today");
}

TEST(AnalyticsService, EachPlaceGetsEverythingOnceItIsReady) {
    Phone phone;
    // The broken provider stands first in the list, which shows that its exception does not keep
    // the later ones from their events.
    auto broken = std::make_shared<Notebook>(true), notebook = std::make_shared<Notebook>();
    AnalyticsService service({broken, std::make_shared<MockAnalyticsProvider>(), notebook});
    // Two edge cases travel in one event: a PLATFORM of the caller's own, which must survive the
    // parameters that the service adds, and a null, which must not arrive at all.
    service.postGeneralEventWithDefaultUser("early", {{"PLATFORM", "paper"}, {"NOTHING", nullptr}});
    EXPECT_EQ(notebook->notes, "") << "nothing is sent at once";
    phone.rest(2.5);
    EXPECT_EQ(notebook->notes, "start player summary early");
    EXPECT_EQ(notebook->latest["PLATFORM"], Json("paper")) << "who told it knows better";
    EXPECT_EQ(notebook->latest["IS_CLIENT"], Json("true"));
    EXPECT_EQ(notebook->latest["UID"], Json(phone.user()->id));
    EXPECT_FALSE(notebook->latest.contains("NOTHING"));

    notebook->notes.clear();
    service.postGeneralEventWithDefaultUser("unreadable", {});
    service.postSpendEventWithDefaultUser(5, {});
    service.postAdEventWithDefaultUser("seen", 0.1, "USD");
    service.postGeneralEventWithDefaultUser("language-select", {});  // which changes what is known of the player
    phone.rest(1.5);
    // The profile stands first although the event that changes it was posted last. Of the film
    // only the currency shows, because the notebook writes nothing else of it.
    EXPECT_EQ(notebook->notes, "profile spent:5 film:USD language-select");

    notebook->notes.clear();
    service.postGeneralEventWithDefaultUser("last", {});
    // No rest lies between the post and destroy. What was posted before must still arrive, what is
    // posted afterwards must not.
    service.destroy();
    service.postGeneralEventWithDefaultUser("late", {});
    phone.rest(1.5);
    EXPECT_EQ(notebook->notes, "last");
    EXPECT_EQ(broken->notes, "");
}

TEST(AnalyticsService, AProfileChangesWithWhatHappened) {
    engine::World world;
    engine::World::Scope scope(world);
    // The event is built with a null first argument: the answers below come from its name and
    // parameters alone.
    auto changes = [](const char* name, const AnalyticsParameters& parameters) {
        return AnalyticsUtils::shouldUpdateUserProfile(GeneralAnalyticsEvent(nullptr, name, parameters));
    };
    EXPECT_TRUE(changes("ftue-step-complete", {{"WHAT", "tutorialComplete"}}));
    EXPECT_FALSE(changes("ftue-step-complete", {{"WHAT", "putt"}}));
    // A value that is no text counts as no match instead of an error.
    EXPECT_FALSE(changes("ftue-step-complete", {{"WHAT", 3}}));
    EXPECT_TRUE(changes("tournament", {{"CONTEXT", "tournament_score_posted"}}));
    EXPECT_FALSE(changes("tournament", {}));
    EXPECT_TRUE(changes("upgrade-club", {}));
    EXPECT_FALSE(changes("enter-menu", {}));
    EXPECT_EQ(parameterText({{"A", 1}, {"B", "x"}}), "[A=1][B=x]");
}

// Written by the host, as long as it runs.
TEST(ExperimentService, KnowsThePlayersGroup) {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    // With a single group in the experiment, the expected answer does not depend on how players
    // are spread over groups.
    const std::string content = contentWith(disk, {{"events/experiments.json", R"({"greens": {
        "first": "2026-01-01T00:00:00Z", "length": "P365D", "entries": [{"groups": {"long": {"size": 3}}}]}})"}});
    GameServer server{{.content = content, .made = holesOnly(disk), .bundles = disk.at("bundles").string()}};
    Phone phone(server);
    // The question is put with "greens-0", the key from the content with a number appended. A name
    // that belongs to no experiment gives nullopt and does not throw.
    EXPECT_EQ(getService<ExperimentServiceApi>().getCohortId("greens-0"), "long");
    EXPECT_EQ(getService<ExperimentServiceApi>().getCohortId("short-greens"), std::nullopt);
}
