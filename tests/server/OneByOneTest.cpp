/*
 * Pays prizes to three players in one attempt, where one payment throws, and checks that repeating
 * the attempt leaves out that player for that day and nobody else.
 */
#include "server/OneByOne.h"

#include <gtest/gtest.h>

using namespace Game;

namespace {

struct Prizes {
    std::vector<std::string> paid;
    static void describe(Fields<Prizes>& f) { f("paid", &Prizes::paid); }
};

}

// Bob's prize of Monday cannot be paid. All others have theirs once, and Bob has that of Tuesday.
TEST(OneByOne, LeavesOutWhomItFailsForOnThatOccasionAlone) {
    LogCapture log;
    GameServer server;
    OneByOne apart;
    const auto payAll = [&](const std::string& day) {
        return !server.attempt("the prizes", [&] {
            for (const std::string who : {"Ada", "Bob", "Eve"})
                apart(day, who, [&] {
                    // The entry is added before the throw, so its absence from the final list
                    // shows that a failed payment is undone.
                    server.shared().change<Prizes>().paid.push_back(day + " " + who);
                    if (day + who == "MondayBob") throw std::runtime_error("there is no such prize");
                });
        });
    };
    EXPECT_FALSE(payAll("Monday"));
    EXPECT_TRUE(payAll("Monday"));
    EXPECT_TRUE(payAll("Tuesday"));
    // Monday was tried twice, and yet Ada's prize of that day must stand here once.
    EXPECT_EQ(server.shared().get<Prizes>().paid,
              (std::vector<std::string>{"Monday Ada", "Monday Eve", "Tuesday Ada", "Tuesday Bob", "Tuesday Eve"}));
    EXPECT_TRUE(log.contains("leaves out Bob at Monday"));
}
