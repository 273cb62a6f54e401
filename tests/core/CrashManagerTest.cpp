/*
 * Sends failures and breadcrumbs through CrashManager and looks at what comes out on two sides:
 * the reports that reach a reporter, and the lines in the captured log. The first test walks
 * through the windows of 120 seconds, in which only one failure is passed on. Its steps build on
 * each other, since each report begins the window that the next step must respect or outlast.
 */
#include "core/CrashManager.h"

#include "core/CoreFixture.h"
#include "core/events/EventBus.h"
#include "core/time/TimeUtil.h"

using namespace Game;

namespace {

struct Reporter : CrashReporter {
    void setUser(const std::string& id, const std::string&) override { user = id; }
    void report(const Failure& handled, const Metadata& buildInfo) override {
        reports.push_back(handled.message() + " " + std::to_string(buildInfo.at("buildNumber")));
    }
    std::string user;
    std::vector<std::string> reports;
};

struct CrashTest : CoreFixture {
    // Members are initialised before this body runs, so the reporter already exists here.
    CrashTest() { CrashManager::setReporter(reporter); }
    std::shared_ptr<Reporter> reporter = std::make_shared<Reporter>();
    LogCapture console;
};

}

TEST_F(CrashTest, OneReportInTwoMinutesWhateverTheClockDoes) {
    CrashManager::setUsername("early", "");
    CrashManager::init({.platformInitString = "key", .buildNumber = 5});
    CrashManager::setUsername("ann", "Ann");
    EXPECT_EQ(reporter->user, "ann");
    auto fail = [](const char* text) { CrashManager::logNonFatalHandledException(std::runtime_error(text)); };
    fail("a");
    clock->advance(119);
    int lines = int(console.lines.size());
    // At 119 seconds this leaves neither a report nor a log line. It doesn't prolong the window
    // either: "b" passes one second later.
    fail("dropped");
    EXPECT_EQ(int(console.lines.size()), lines);
    clock->advance(1);
    fail("b");
    TimeUtil::setCurrentServerTimeOffsetAndLatency(-5h, {});  // the server's clock says that it is earlier
    // No time has passed on the manual clock since "b", but a server time before the start of the
    // window doesn't hold a report back.
    fail("c");
    clock->advance(120);
    CrashManager::logNonFatalHandledException(Failure());  // nothing, but it begins a window
    fail("dropped");
    clock->advance(120);
    struct Shot : EventBase {};
    EventBus& bus = manager<EventBusRef>().eventBus;
    bus.Subscribe<Shot>(&managers, [](const Shot&) { throw std::runtime_error("subscriber"); });
    bus.Publish(Shot());
    EXPECT_EQ(reporter->reports, (std::vector<std::string>{"a 5", "b 5", "c 5", "subscriber 5"}));
    EXPECT_TRUE(
        console.contains("BreadCrumb:fatalException. but not Force quitting app anymore, exception: 'subscriber'"));
    EXPECT_TRUE(console.contains("invoked from => CrashManagerTest.cpp:"));
    CrashManager::stoppingGame();
    clock->advance(120);
    fail("stopped");
    EXPECT_EQ(reporter->reports.size(), 4u);
}

TEST_F(CrashTest, BreadcrumbsStopWhereTheyGrowTooLong) {
    using enum CrashManager::CrashLogType;
    auto last = [&] { return console.lines.empty() ? "" : console.lines.back().second; };
    // Without a type an empty breadcrumb logs nothing; with one it is written as EMPTY.
    CrashManager::leaveBreadcrumb("");
    EXPECT_EQ(last(), "");
    CrashManager::leaveBreadcrumb("", Log);
    EXPECT_EQ(last(), "BreadCrumb:[Log][EMPTY][]");
    CrashManager::leaveBreadcrumb("SetGameState", State, {{"from", "Aim"}, {"to", "Flight"}});
    EXPECT_EQ(last(), "BreadCrumb:[State][SetGameState][(from,Aim)(to,Flight)]");
    CrashManager::leaveBreadcrumb("0123456789", State,
                                  {{"a", std::string(3000, 'x')}, {"b", std::string(3000, 'y')}, {"c", "z"}});
    // 31 characters up to the bracket that opens the pairs, two pairs of 3004 and the closing
    // bracket make 6040. The third pair is left out whole.
    EXPECT_EQ(last().size(), 6040u);
    EXPECT_EQ(last().find("(c"), std::string::npos);
}
