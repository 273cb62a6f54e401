#include "engine/log/CrashLog.h"

#include <gtest/gtest.h>

#include <csignal>

using namespace engine;

// No compiler can tell that it never ends.
static int callMyself(volatile int* outer) {
    volatile int here[1000]{*outer};
    return here[0] < 0 ? 0 : callMyself(here) + here[0];
}

// The system still sees the same end, for its core dump and for whoever has started the program.
TEST(CrashLogDeathTest, TellsTheCallsThatLedToTheEnd) {
    volatile int zero = 0;
    EXPECT_EXIT((logCrashes(), callMyself(&zero)), testing::KilledBySignal(SIGSEGV),
                "crash: Segmentation fault.*\n.*engine_tests\\(");
    EXPECT_EXIT((logCrashes(), std::abort()), testing::KilledBySignal(SIGABRT), "crash: Aborted.*\n.*engine_tests\\(");
}
