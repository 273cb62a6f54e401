/*
 * Plays purchases of rounds through the real screens against a server with a written schedule. For
 * each row of the table prepare() sets the player's record on the server, open() shows the
 * tournament, and taps lead from its button through the window, if there is one. What the buttons
 * say, which commands go out and what the server's wallet holds afterwards are then compared with
 * the row. Two further tests use the same helpers for a fee that changes under an open window and
 * for a tournament that is about to end.
 */
#include <regex>

#include "../../PassTime.h"
#include "../../Phone.h"
#include "../../server/OwnEvents.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Label.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/TournamentWindows.h"
#include "ui/views/UIManager.h"

// What a round costs, from the button to the wallet: one table of price, entry, ticket, replay, stage and division.
using namespace Game;

namespace {

// All of them run. Each division wins coins, or the window would not ask.
std::string series(const std::string& name, const std::string& times, const std::string& amateur,
                   const std::string& rookie) {
    // Shared by both divisions. It begins and ends with a comma, so the amateur and rookie parts
    // must begin with a key and have no comma at their end.
    const std::string division = R"(, "maxReplays": 1, "sponsorshipCost":
        {"price": 2, "currency": "SponsorshipTicketsTournament"}, "replayCost": {"price": 100, "currency": "Virtual"}, )";
    return "\"" + name + R"(": {"first": "2026-04-30T12:00:00Z", )" + times + R"(, "entries": [{
        "holes": [[{"course": "heron", "hole": 1}], [{"course": "heron", "hole": 2}]],
        "prizes": [{"maxRank": 10, "coins": 500}], "purses": {"Amateur": 1000, "Rookie": 2000},
        "config": {"divisions": [{"divisionType": "Amateur")" +
           division + amateur + R"(}, {"divisionType": "Rookie")" + division + rookie + "}]}}]}";
}
std::string cost(const std::string& price, const std::string& currency) {
    // Yields a JSON member without braces or commas around it, so that it fits into a division as
    // series() builds it.
    return R"("cost": {"price": )" + price + R"(, "currency": ")" + currency + "\"}";
}
std::string schedule() {
    const std::string day = R"("length": "P2D")", free = cost("0", "Virtual");
    // The second stage costs 300 only for those behind the cut line of the first. The entry itself
    // is free.
    const std::string buyBack =
        free + R"(, "stages": [{"cutLine": 5}, {"rebuyPrice": {"price": 300, "currency": "Virtual"}}])";
    return "{" + series("coins", day, cost("200", "Virtual"), cost("600", "Virtual")) + "," +
           series("free", day, free, free) + "," + series("gems", day, cost("5", "Premium"), cost("5", "Premium")) +
           "," + series("money", day, cost("4.99", "RealMoney"), cost("4.99", "RealMoney")) + "," +
           series("cup", R"("stages": ["PT6H", "P2D"])", buyBack, buyBack) + "}";
}

struct Wallet {
    std::int64_t coins = 0, gems = 0, tickets = 0;
    friend bool operator==(const Wallet&, const Wallet&) = default;
};
std::ostream& operator<<(std::ostream& out, const Wallet& wallet) {
    return out << wallet.coins << " coins, " << wallet.gems << " gems, " << wallet.tickets << " tickets";
}

// Enough for every price in the table. A case that needs a poorer player sets held itself.
constexpr Wallet purse{5000, 50, 5};
constexpr int amateur = 0, rookie = 3;  // the highest league

// The order matters: prepare() takes everything after HasToken for a player with a finished round.
enum class Before { Nothing, HasToken, HasPlayed, IsThrough, MissedCut };

// A null choice ends the case at the button, where no window may open. An empty one means that the
// button acts without a window, and the commands and the wallet are still checked. Otherwise it
// names the button to tap in the window.
struct Case {
    const char *what, *tournament;
    int league;
    Before before;
    const char *button, *says;  // on the tournament's screen
    const char *choice, *asks;  // in the window behind it; none when there is none
    const char* commands;       // that go out
    Wallet paid{};
    Wallet held = purse;
};

struct RoundPrices : testing::Test {
    OwnEvents events{"tournaments.json", schedule()};

    // On the window, or the screen when there is none.
    static std::string said(const std::string& name) {
        std::string text;
        UIManager& interface = *UIManager::instance();
        const UIView* view = interface.getUILayer(LayerType::Popups)->getCurrentView();
        if (!view) view = interface.getUILayer(LayerType::Screen)->getCurrentView();
        // Joins the labels below every element of that name with spaces, so a button with the
        // labels "Join" and "200" reads "Join 200". Empty labels are left out.
        for (const Element* element : view->node().findAllBelow<Element>())
            if (element->node().name() == name)
                for (const Label* label : element->node().findAllBelow<Label>())
                    if (!label->isEmpty()) text += (text.empty() ? "" : " ") + label->text();
        return text;
    }
    static void prepare(Phone& phone, const Case& each) {
        auto& user = phone.onServer().change<User>();
        // The league decides the division and so the fee: for "coins" it is 200 in the lowest and
        // 600 at rookie.
        user.leagueUserData->maxDivisionIdReached = each.league;
        user.globalProgress->virtualCoins = each.held.coins, user.globalProgress->premium = each.held.gems;
        user.globalProgress->sponsorshipTicketsTournament = each.held.tickets;
        if (!user.courseMastery) user.courseMastery = std::make_shared<CourseMasteryUserData>();
        user.courseMastery->masteryPinCount = 99;  // without pins to choose from there is no window behind the button
        user.tournamentUserData = std::make_shared<TournamentUserData>();
        // The token has the same amount as the entry to "money", which then costs nothing more.
        if (each.before == Before::HasToken) user.tournamentUserData->realMoneyTokens = {4.99f};
        if (each.before > Before::HasToken) {
            const std::string id = std::string(each.tournament) + "-0";
            TournamentEntry& entry = user.tournamentUserData->activeEntries[id];
            // The entry is one of the Amateur division, so the cases with a finished round use
            // that league.
            entry.tournamentId = id, entry.tournamentInstanceId = id + ".Amateur";
            // One round started and one completed. The flag is false only for HasPlayed, whose
            // stage still runs. MissedCut also gets the index of the stage where the player went
            // out.
            entry.stages[0] = {1, 1, each.before != Before::HasPlayed};
            if (each.before == Before::MissedCut) entry.eliminatedStageIndex = 0;
        }
        // Comes last, so that the client starts with the record as changed above.
        phone.startAnew();
    }
    static Wallet wallet(Phone& phone) {
        // Read from the server's record and not from what the screen shows, so that it tells what
        // was really charged.
        const auto& progress = *phone.onServer().get<User>().globalProgress;
        return {progress.virtualCoins, progress.premium, std::int64_t(progress.sponsorshipTicketsTournament)};
    }
    static void open(Phone& phone, const std::string& id) {
        const auto tournament = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(id);
        ASSERT_TRUE(tournament);
        // Goes straight to the tournament's screen, without the list.
        loadWindow(tournamentInfoScreen, {tournament});
        ASSERT_TRUE(phone.shows(tournamentInfoScreen)) << phone.whatIsThere();
    }
    // "Play 0 1 Virtual": stage, round and currency
    static std::string commandsIn(const std::string& message) {
        // The quotes may have a backslash before them, as in JSON that is carried inside a string.
        static const std::regex command(R"re("type":"(\w+)TournamentCommand)re"),
            value(R"re(\\?"(stageIndex|replayNumber|currencyType)\\?":\\?"?(\w+))re");
        std::string all;
        for (std::sregex_iterator it(message.begin(), message.end(), command), end; it != end; ++it) {
            all += (all.empty() ? "" : " ") + (*it)[1].str();
            // Other commands give only their name, so buying back after a cut reads "Rejoin Play 1
            // 0 Virtual": stage index 1, no round of it before, paid in coins.
            if ((*it)[1] != "Play") continue;
            for (std::sregex_iterator each(message.begin(), message.end(), value); each != end; ++each)
                all += (*each)[2] == "SponsorshipTicketsTournament" ? " Tickets" : " " + (*each)[2].str();
        }
        return all;
    }
};

}

TEST_F(RoundPrices, AreTheSameFromTheButtonToTheWallet) {
    using enum Before;
    // These are names of elements, apart from second, which is the text expected on the restart
    // button, and atOnce.
    constexpr const char *price = "priceButton", *tickets = "sponsorshipButton", *flag = "continueButton",
                         *again = "restartButton", *free = "freeButton", *ticket = "restartButtonSponsorship",
                         *second = "Another round 1/1", *atOnce = "";  // without a window
    // Rounds without a fee go out with RealMoney as their currency, whether they are free, paid by
    // a token or the next stage after a cut that was made. In the last row 199 coins face a fee of
    // 200, so no command may go out and nothing is paid.
    const Case cases[] = {
        {"for coins", "coins", amateur, Nothing, price, "Join 200", "fee", "Join 200", "Play 0 0 Virtual", {200}},
        {"higher up", "coins", rookie, Nothing, price, "Join 600", "fee", "Join 600", "Play 0 0 Virtual", {600}},
        {"for tickets", "coins", amateur, Nothing, tickets, "Join 2", "fee", "Join 2", "Play 0 0 Tickets", {0, 0, 2}},
        {"free", "free", amateur, Nothing, flag, "Play", free, "Play", "Play 0 0 RealMoney"},
        {"for gems", "gems", amateur, Nothing, price, "Join 5", "fee", "Join 5", "Play 0 0 Premium", {0, 5}},
        {"bought before", "money", amateur, HasToken, flag, "Play", free, "Play", "Play 0 0 RealMoney"},
        {"sold by nobody", "money", amateur, Nothing, price, "Join ?"},
        {"once more", "coins", amateur, HasPlayed, again, second, again, "Start over 100", "Play 0 1 Virtual", {100}},
        {"the same", "coins", amateur, HasPlayed, again, second, ticket, "Start over 2", "Play 0 1 Tickets", {0, 0, 2}},
        {"the next stage", "cup", amateur, IsThrough, flag, "Play", atOnce, "", "Play 1 0 RealMoney"},
        {"cut", "cup", amateur, MissedCut, price, "Play on 300", "fee", "Join 300", "Rejoin Play 1 0 Virtual", {300}},
        {"too dear", "coins", amateur, Nothing, price, "Join 200", "fee", "Join 200", "", {}, {199, 0, 0}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // Each case has its own phone, so that no purchase reaches the next one.
        Phone phone(*events);
        prepare(phone, each);
        std::string commands;
        // Set after prepare(), so commands from the start of the game are not counted. Messages
        // without a tournament command add nothing.
        phone.way.isAsked = [&](const std::string& message) {
            const std::string more = commandsIn(message);
            if (!more.empty()) commands += (commands.empty() ? "" : " ") + more;
        };
        open(phone, std::string(each.tournament) + "-0");
        // A failed ASSERT in open() leaves only that function, so the test has to stop by itself.
        if (HasFatalFailure()) return;
        phone.rest();
        // said() reads a popup before the screen, so one left open would hide the button that is
        // checked next.
        if (UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView())
            phone.press(Key::Back);  // the player's place
        EXPECT_EQ(said(each.button), each.says);
        phone.tap(each.button);
        if (!each.choice) {
            EXPECT_FALSE(UIManager::instance()->getUILayer(LayerType::Popups)->getCurrentView());
            continue;
        }
        if (*each.choice) {
            EXPECT_EQ(said(each.choice), each.asks) << phone.whatIsThere();
            // Opening the window must not cost anything yet. Only the choice in it pays.
            EXPECT_EQ(wallet(phone), each.held);
            phone.tap(each.choice, 2);
        }
        EXPECT_EQ(commands, each.commands);
        // In "once more" 5000 coins less 100 leave 4900, with 50 gems and 5 tickets untouched.
        EXPECT_EQ(wallet(phone), (Wallet{each.held.coins - each.paid.coins, each.held.gems - each.paid.gems,
                                         each.held.tickets - each.paid.tickets}));
        // This matters for "bought before", where the entry must use up the token.
        EXPECT_TRUE(phone.onServer().get<User>().tournamentUserData->realMoneyTokens.empty());
    }
}

// A fee that nobody can read is like the one beside it, until the host has mended it.
TEST_F(RoundPrices, MendedWhileTheWindowIsOpenAreNotTaken) {
    const auto all = [](const char* fee) {
        return "{" + series("coins", R"("length": "P2D")", cost(fee, "Virtual"), cost("200", "Virtual")) + "}";
    };
    // This test has its own host, since it rewrites the schedule while the phone runs. The first
    // fee is a text where a number belongs.
    OwnEvents host("tournaments.json", all("\"nine hundred\""));
    Phone phone(*host);
    // prepare() reads only the tournament, the league, the state before and the purse, so the
    // other fields are left blank.
    prepare(phone, {"for coins", "coins", amateur, Before::Nothing, "", "", nullptr, nullptr, ""});
    open(phone, "coins-0");
    if (HasFatalFailure()) return;
    phone.rest();
    phone.tap("priceButton");
    host.content.write("events/tournaments.json", all("900"));
    // The window stays open meanwhile and still stands for the old fee.
    phone.rest(70);
    phone.tap("fee", 2);
    // A round sold at either fee, 200 or 900, would have changed the purse.
    EXPECT_EQ(wallet(phone), purse);
    EXPECT_TRUE(phone.shows("tournaments", "alert-expired")) << phone.whatIsThere();
}

// The second round as well as the first one.
TEST_F(RoundPrices, WithLittleTimeLeftTheGameAsksFirst) {
    Phone phone(*events);
    // With one finished round the screen has the restart button that is tapped below.
    prepare(phone, {"once more", "coins", amateur, Before::HasPlayed, "", "", nullptr, nullptr, ""});
    open(phone, "coins-0");
    if (HasFatalFailure()) return;
    phone.rest();
    phone.press(Key::Back);  // the player's place
    const auto tournament = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule("coins-0");
    // Counted back from the tournament's own end, so it holds whatever the schedule's length is.
    passTimeUntil(phone.world, tournament->config->getEndTime() - std::chrono::minutes(30));
    phone.rest(10);
    phone.tap("restartButton");
    EXPECT_TRUE(phone.shows("tournaments", "alert-ending-soon")) << phone.whatIsThere();
    phone.tapText("tournaments", "play-round");
    // The window with the prices comes only after the player has agreed to play in the time that
    // is left.
    EXPECT_TRUE(phone.shows(restartModal)) << phone.whatIsThere();
}
