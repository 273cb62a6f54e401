/*
 * Checks what RoundOffer::of() offers a player, by changing the fixture's open tournament and the
 * player's entry and asking again after each change. offer() turns the result into a short text,
 * so that kind, price and tickets are compared at once. Steps within a test build on the ones
 * before, so their order counts.
 */
#include "TournamentWindowsFixture.h"
#include "features/tournaments/entry/RoundOffer.h"

using namespace Game;

namespace {

struct RoundOfferTest : TournamentWindowsFixture {
    using Stage = TournamentUserData::StageData;
    // The names stand in the order of the offer's kinds, whose number is the index, so a new kind
    // needs its name in the same place. The price comes before the tickets, and a missing one adds
    // nothing.
    std::string offer() const {
        static constexpr const char* kinds[] = {"nothing", "soon",     "processing", "continue",
                                                "replay",  "buy back", "enter"};
        const RoundOffer now = RoundOffer::of(*open, {open->config, DivisionType::Amateur});
        std::string text = kinds[int(now.kind)];
        for (const auto& cost : {now.price, now.tickets})
            if (cost) text += " " + std::to_string(int(cost->price)) + " " + std::string(enumText(cost->currency));
        return text;
    }
    TournamentConfigItem::DivisionConfig& division() { return open->config->divisions[0]; }
    void playSecondStage() {
        const Instant now = TimeUtil::now();
        // Now lies in the second stage: the first ended an hour ago, and five hours are left.
        open->config->stages = {{now - 2h, now - 1h}, {now - 1h, now + 5h}};
        addHoles(9).rebuyPrice = CurrencyPrice{500, CurrencyType::Virtual};
    }
};

}

TEST_F(RoundOfferTest, SaysWhatARoundCosts) {
    open->userEligible = true;
    division().maxReplays = 2;
    division().replayCost = CurrencyPrice{100, CurrencyType::Virtual};
    division().sponsorshipCost = CurrencyPrice{1, CurrencyType::SponsorshipTicketsTournament};
    division().cost = CurrencyPrice{0, CurrencyType::Virtual};
    // A price of 0 is not named, and the ticket price isn't either, although it is set.
    EXPECT_EQ(offer(), "enter");
    division().cost = CurrencyPrice{250, CurrencyType::Virtual};
    EXPECT_EQ(offer(), "enter 250 Virtual 1 SponsorshipTicketsTournament");
    division().cost = CurrencyPrice{5, CurrencyType::RealMoney};
    EXPECT_EQ(offer(), "enter 5 RealMoney");
    tournaments->player.realMoneyTokens = {5};  // such as after an entry that the server refused
    EXPECT_EQ(offer(), "enter");

    // A waiting match comes before a replay or a new entry.
    entry().activeMatch = TournamentUserData::ActiveMatchData{};
    entry().stages[0] = Stage{.roundsStarted = 1};
    EXPECT_EQ(offer(), "continue");
    entry().activeMatch.reset();
    entry().stages[0] = Stage{.roundsStarted = 1, .roundsCompleted = 1};
    EXPECT_EQ(offer(), "replay 100 Virtual");
    // One entry and two replays make three rounds, so with maxReplays at 2 nothing is left.
    entry().stages[0] = Stage{.roundsStarted = 3, .roundsCompleted = 3};
    EXPECT_EQ(offer(), "nothing");
}

// A player who missed the cut pays for the next stage, also where the entry was free.
TEST_F(RoundOfferTest, TheCutDecidesTheNextStage) {
    division().cost = CurrencyPrice{0, CurrencyType::Virtual};
    playSecondStage();
    const struct {
        // The fields are rounds started, rounds completed and a flag. While the flag is false the
        // first stage still counts as being processed.
        Stage first;
        std::optional<int> eliminatedAt;
        const char* offer;
    } cases[] = {
        {{}, {}, "nothing"},
        {{1, 1, false}, {}, "processing"},
        {{1, 1, true}, {}, "enter"},
        {{1, 1, true}, 0, "buy back 500 Virtual"},
    };
    for (auto& [first, eliminatedAt, expected] : cases) {
        entry().stages[0] = first;
        // Set in each case, also to nothing, so that no cut is left over from the one before.
        entry().eliminatedStageIndex = eliminatedAt;
        EXPECT_EQ(offer(), expected);
    }
}

TEST_F(RoundOfferTest, SomeMayNotEnter) {
    using enum RoundOffer::Refusal;
    // With no entry, a full division is reported ahead of the missing qualification, which shows
    // only once the division has room.
    auto refusal = [&] { return RoundOffer::of(*open, {open->config, DivisionType::Amateur}).refusal; };
    open->filledDivisions = {DivisionType::Amateur};
    EXPECT_EQ(refusal(), None) << "they are in already";
    tournaments->player.activeEntries.clear();
    EXPECT_EQ(refusal(), DivisionFull);
    open->filledDivisions.clear();
    EXPECT_EQ(refusal(), NotQualified);
    open->userEligible = true;
    EXPECT_EQ(refusal(), None);
}
