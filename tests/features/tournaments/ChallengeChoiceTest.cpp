/*
 * Checks what a challenge offers to a player and how lists of challenges are sorted and filtered.
 * The fixture turns the computed offer into a short text, and the first test then changes the
 * challenge and the player's records step by step, so each expectation rests on the state left by
 * the lines before it. The sorting test builds three challenges that differ in fee and age and
 * compares their ids. A separate test asks that each filter and sort has a readable name.
 */
#include "Phone.h"
#include "TournamentWindowsFixture.h"
#include "features/matches/MatchUserData.h"
#include "features/tournaments/challenge/TournamentVipSort.h"
#include "features/tournaments/entry/RoundOffer.h"

using namespace Game;

namespace {

struct ChallengeChoice : TournamentWindowsFixture {
    Challenge challenge{.id = "sprint", .attemptsPerPurchase = 3};
    ChallengeChoice() { player->user->challenge = std::make_shared<ChallengeUserData>(); }
    std::string offer() const {
        // Indexed by the number of the kind, so the words must stand in the same order as the
        // values of that enumeration.
        static constexpr const char* kinds[] = {"closed", "continue", "again", "enter"};
        const ChallengeOffer now = ChallengeOffer::of(challenge, *player->user);
        std::string text = kinds[int(now.kind)] + std::string(now.isFree ? " free" : "");
        for (const auto& cost : {now.price, now.tickets})
            if (cost) text += " " + std::to_string(int(cost->price)) + " " + std::string(enumText(cost->currency));
        return text;
    }
    // The age is in days before now, so a larger number means an earlier time of creation.
    static ChallengePointer named(const char* id, std::vector<CurrencyPrice> fees, int age) {
        auto made = std::make_shared<Challenge>();
        made->id = id, made->entryFees = std::move(fees);
        made->metadata = Challenge::Metadata{.timeCreated = TimeUtil::now() - std::chrono::days(age)};
        return made;
    }
};

}

TEST_F(ChallengeChoice, SaysWhatATryCosts) {
    using enum CurrencyType;
    EXPECT_EQ(offer(), "enter free");
    challenge.entryFees = {{2, SponsorshipTicketsChallenge}};
    EXPECT_EQ(offer(), "enter 2 SponsorshipTicketsChallenge");
    challenge.entryFees = {{500, Virtual}, {1, SponsorshipTicketsChallenge}};
    EXPECT_EQ(offer(), "enter 500 Virtual 1 SponsorshipTicketsChallenge");
    // With a price in real money the ticket is no longer offered, unlike the case with coins
    // above.
    challenge.entryFees = {{5, RealMoney}, {1, SponsorshipTicketsChallenge}};
    EXPECT_EQ(offer(), "enter 5 RealMoney");
    // The token has the same number as the price, 5, and that makes the try free; the price itself
    // is still reported.
    player->user->challenge->realMoneyTokens = {5};  // such as after an entry that the server refused
    EXPECT_EQ(offer(), "enter free 5 RealMoney");

    // The token from above is still there, but the fee is now in coins, so the try is not free.
    challenge.entryFees = {{500, Virtual}};
    auto& entry = player->user->challenge->entries["sprint"];
    entry.retriesRemaining = 2;
    EXPECT_EQ(offer(), "again 500 Virtual") << "they have paid for them, whatever became of the first one";
    // The token names a match that the player's match records do not have, and so there is nothing
    // to continue.
    entry.activeMatch = TournamentUserData::ActiveMatchData{.matchToken = "token"};
    EXPECT_EQ(offer(), "again 500 Virtual") << "that round is over";
    player->user->matchUserData = std::make_shared<MatchUserData>();
    // The subscript alone creates an empty record under that token, and its presence is enough to
    // make the round one that goes on.
    player->user->matchUserData->activeMatches["token"];
    EXPECT_EQ(offer(), "continue 500 Virtual");
    // A closing time in the past outranks the round that could be continued a moment ago.
    challenge.closeTime = TimeUtil::now() - 1s;
    EXPECT_EQ(offer(), "closed 500 Virtual");
}

// Their texts are found by the names of these enumerations.
TEST(ChallengeChoices, EachHasAName) {
    // The names are asked for while a phone exists. One that still contains "filter." or "sort."
    // counts as a text that was not found.
    Phone phone;
    for (const auto each : {TournamentVipSort::VipFilters::COMPLETE, TournamentVipSort::VipFilters::NOT_COMPLETE,
                            TournamentVipSort::VipFilters::FREE, TournamentVipSort::VipFilters::LEAVING_SOON})
        EXPECT_EQ(SimpleFilter(std::string(enumText(each))).Name().find("filter."), std::string::npos);
    using enum TournamentVipSort::VipSorts;
    for (const auto each : {AGE, ALPHABETICAL, ENTRY_COST_VIRTUAL, ENTRY_COST_PREMIUM, ENTRY_COST_REAL})
        EXPECT_EQ(SimpleSort(std::string(enumText(each)), true).Name().find("sort."), std::string::npos);
}

TEST_F(ChallengeChoice, SortsAndFilters) {
    using enum CurrencyType;
    // The tests below refer to these by index: 0 is "old", 1 is "free" and 2 is "gems".
    const TournamentVipSort::Challenges all{named("old", {{500, Virtual}}, 9), named("free", {}, 5),
                                            named("gems", {{20, Premium}}, 1)};
    const auto sorted = [&](const char* sort, bool isAscending) {
        std::string ids;
        for (auto& each : TournamentVipSort::getSortedChallengesList(all, sort, isAscending)) ids += each->id + " ";
        return ids;
    };
    // Descending goes by the time of creation, not by the number of days, so the youngest, one day
    // old, comes first.
    EXPECT_EQ(sorted("AGE", false), "gems free old ");
    EXPECT_EQ(sorted("ENTRY_COST_VIRTUAL", true), "free old gems ") << "what cannot be paid like that comes last";
    EXPECT_EQ(sorted("ENTRY_COST_PREMIUM", true), "free gems old ");
    // An unknown sort leaves the list in the order in which it was given.
    EXPECT_EQ(sorted("NO_SUCH_SORT", true), "old free gems ");

    player->user->challenge->entries["old"].timesCompleted = 1;
    const auto passes = [&](int index, std::vector<std::string> filters, std::vector<std::string> words = {}) {
        return TournamentVipSort::isChallengeInFilter(*all[std::size_t(index)], filters, *player->user, words);
    };
    EXPECT_TRUE(passes(0, {"COMPLETE"}));
    EXPECT_FALSE(passes(1, {"COMPLETE"}));
    // This player has no entry for "free", which counts as not completed. Several filters must all
    // hold, so the pair of opposites below lets nothing through.
    EXPECT_TRUE(passes(1, {"NOT_COMPLETE", "FREE"}));
    EXPECT_FALSE(passes(0, {"COMPLETE", "NOT_COMPLETE"}));
    EXPECT_FALSE(passes(0, {"LEAVING_SOON"}));
    // The case of a search word does not matter, but each word has to be found: "new" alone is
    // enough to fail the next line.
    EXPECT_TRUE(passes(0, {}, {"OLD"}));
    EXPECT_FALSE(passes(0, {}, {"old", "new"}));
}
