/*
 * Fills the testers' menu with buttons that change the account: lessons, tours, league, cup,
 * tournaments and the match being played. Each action takes the menu's text field, reads words
 * from it if it needs values, and sends a command through one of the services. Its promise ends in
 * a short English sentence for the menu. Some actions chain further requests, so that the tester
 * sees the resulting place in the league and not just that a command was sent. Buttons for a
 * running round or match also carry a test that decides whether they are shown.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "debug/DebugServiceApi.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/progression/FtueServiceApi.h"
#include "features/progression/GolfFTUEManager.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "play/modes/GameModeBaseDriver.h"
#include "ui/views/FlowManager.h"

namespace Game {

namespace {

using Said = Promise<std::string>;

DebugServiceApi& commands() { return getService<DebugServiceApi>(); }

// The tutorial, the first match, and the lessons at home. A tester who is in the tutorial gets home.
Said endLessons(const std::string&) {
    auto& stages = getService<FtueServiceApi>();
    // All three requests are started before any answer is awaited, so none depends on the order of
    // the others.
    const std::vector all{stages.updateStage(FtueServiceApi::TUTORIAL_STAGE_COMPLETE),
                          stages.updateStage(FtueServiceApi::H2H_STAGE_COMPLETE),
                          GolfFTUEManager::instance()->debugMarkAllStepsComplete()};
    return allOf(all).then([](const std::vector<bool>& areOver) {
        // One refusal is enough to stop here, and a tester in the tutorial then stays in it.
        if (std::ranges::count(areOver, false)) return std::string("The server has not taken it");
        const auto* mode = GameModeManager::getCurrentGameMode();
        // Only the tutorial has to be left this way. There may be no game mode at all, so the
        // pointer is tested first.
        if (mode && mode->kind() == GameModeKind::Tutorial) FlowManager::instance()->tutorialStageComplete();
        return std::string("All lessons are over");
    });
}

Said openEverything(const std::string&) {
    // The lessons are ended only after the skip has succeeded, since each step waits for the one
    // before.
    return getService<QSchoolServiceApi>()
        .skipQSchoolItem({})
        .then([] { return endLessons({}); })
        .then([](const std::string&) { return std::string("Battles, tournaments, clubs and all else are open"); });
}

Said done(const Promise<>& work) {
    return work.then([] { return std::string("Done"); });
}

// --- tours

std::string toursOf(const H2HUserData& tours) {
    std::string all;
    for (auto& [tour, entry] : tours.entries)
        all += (all.empty() ? "Tour " : ", tour ") + std::to_string(tour) + ": " + std::to_string(entry.trophies);
    return all + " trophies";
}
Said setTour(const std::string& text) {
    TesterWords words(text);
    // Each call takes the next word, so the order of these two decides which is which: "2 150"
    // means tour 2 with 150 trophies. An empty field sets tour 1 to 100.
    const int tour = words.number(1), trophies = words.number(100);
    return getService<H2HServiceApi>().debugSetTourValuesCommand(player(), tour, trophies, {}).then(toursOf);
}

// --- the league

std::string ownLeague() {
    const auto& league = player().leagueUserData;
    // Both levels are optional: a player may have league data and yet no current league. The
    // message ends up below the button.
    if (!league || !league->currentLeague) throw std::runtime_error("The player is in no league");
    return league->currentLeague->leagueId;
}
Said tellPlace(const std::string& leagueId) {
    return getService<LeagueServiceApi>().getLeagueLeaderboard(leagueId).then([](const LeagueLeaderboard& table) {
        const auto place = table.indexOf(player().id);
        if (!place) throw std::runtime_error("The player is not in their league");
        // The index counts from 0, so the first entry is told as place 1.
        return "Place " + std::to_string(*place + 1) + " of " + std::to_string(table.entries.size()) + " with " +
               std::to_string(table.entries[std::size_t(*place)].coins) + " coins";
    });
}
Said setLeague(int coins, int matches) {
    // The league's id is taken before the answer is handled, so the table read afterwards is that
    // of the league the player was in when the button was pressed.
    return commands().setLeagueProgress(coins, matches).then(detached([league = ownLeague()] {
        return tellPlace(league);
    }));
}
Said leadLeague(const std::string&) {
    return getService<LeagueServiceApi>().getLeagueLeaderboard(ownLeague()).then([](const LeagueLeaderboard& table) {
        constexpr int lead = 1000;  // how far ahead; the others play on
        // Takes the first entry as the one with the most coins, so this relies on the table being
        // sorted by coins, highest first. If that entry has 4200, the player gets 5200.
        const std::int64_t most = table.entries.empty() ? 0 : table.entries.front().coins;
        const auto own = table.indexOf(player().id);
        // The number of matches is passed on as it stands, because the command sets both values
        // and would otherwise change it. A player who is not in the table gets 0.
        const int matches = own ? table.entries[std::size_t(*own)].gamesPlayed : 0;
        // The table counts coins in 64 bits but the command takes an int, so the sum is held at
        // the largest int before the cast.
        return setLeague(int(std::min<std::int64_t>(most + lead, std::numeric_limits<int>::max())), matches);
    });
}

// --- the cup, tournaments, battles, matches

std::optional<int> rankIn(TesterWords& words) {
    const int rank = words.number(0);
    // A missing word, 0 or a negative number all mean no rank. "0 3" therefore sends none for
    // tournaments and 3 for battles.
    return rank > 0 ? std::optional(rank) : std::nullopt;
}
Said setCupRanks(const std::string& text) {
    TesterWords words(text);
    // Two separate initializers are read from left to right. As arguments of one call, the two
    // reads would have no fixed order and the ranks could be swapped.
    const auto tour = rankIn(words), battle = rankIn(words);
    return done(commands().setCrestalCupRanks(tour, battle));
}
Said setRatings(const std::string& text) {
    TesterWords words(text);
    // The division must come first. If the field starts with a number, oneOf throws and lists the
    // names it knows.
    const auto division = words.oneOf(DivisionType::Amateur);
    std::vector<float> percentiles;
    // The default of -1 marks the end of the text, so a negative number typed by the tester ends
    // the list too. The literal's f also makes the words be read as float. "Pro 0.1 0.25" gives
    // two shares.
    for (float next = words.number(-1.0f); next >= 0; next = words.number(-1.0f)) percentiles.push_back(next);
    return done(commands().setTournamentRatingHistory(division, percentiles));
}
// The server gives no answer, even if the pin does not count.
Said usePracticePin(const std::string&) {
    return commands().usePracticePin().then([] {
        return std::string("The next shots are practice, if the tournament allows it and they have such a pin");
    });
}
Said scheduleBattle(const std::string& text) {
    return commands().scheduleBattleCommand(TesterWords(text).number(120)).then([] {
        return std::string("It stands in the list of battles");
    });
}

std::string matchId() {
    const auto match = getService<H2HServiceApi>().getCurrentMatchSession();
    // A session can exist without its match info, so both are tested before the id is read.
    if (!match || !match->matchInfo) throw std::runtime_error("There is no match");
    return match->matchInfo->id;
}
// A round here is a tournament's session, while a match below is known by the kind of the game
// mode. The menu asks both tests anew each time it opens, so they must cope with there being no
// session or mode.
bool isInRound() { return getService<TournamentServiceApi>().getCurrentMatchSession() != nullptr; }
bool isInMatch() {
    const auto* mode = GameModeManager::getCurrentGameMode();
    return mode && mode->kind() == GameModeKind::HeadToHead;
}

}

// Call this again after the buttons have been cleared. While the menu is off, `add` drops each
// entry, so calling it in a normal game has no effect.
void addAccountButtons(DebugButtons& testers) {
    testers.add("Account", {"Open everything", openEverything});
    testers.add("Account", {"End all lessons", endLessons});
    testers.add("Account", {"Begin as a new player", [](const std::string&) {
                                return commands().resetUser().then([](bool isDone) {
                                    return std::string(isDone ? "The game starts anew" : "Only for testers");
                                });
                            }});
    testers.add("Friends",
                {"Have none, as a new player", [](const std::string&) { return done(commands().resetFriendData()); }});
    testers.add("Battles", {"The next one begins in so many seconds, such as 120", scheduleBattle});
    testers.add("Tours", {"Trophies: tour and number, such as 2 150", setTour});
    testers.add("Tours", {"Begin all tours anew", [](const std::string&) {
                              return getService<H2HServiceApi>().debugResetH2HUserDataCommand(player()).then(toursOf);
                          }});
    testers.add("League", {"Take the first place", leadLeague});
    testers.add("League", {"Coins and matches, such as 5000 12", [](const std::string& text) {
                               TesterWords words(text);
                               // Missing words count as 0, so an empty field sets both coins and
                               // matches to 0.
                               const int coins = words.number(0), matches = words.number(0);
                               return setLeague(coins, matches);
                           }});
    testers.add("Cup", {"Places in tournaments and battles, such as 1 3", setCupRanks});
    testers.add("Cup", {"End it now", [](const std::string&) { return done(commands().endCrestalCup()); }});
    testers.add("Tournaments", {"Ratings: division and shares, such as Pro 0.1 0.25", setRatings});
    // The test is passed as a function, not called here, because a round may begin or end long
    // after the buttons are added.
    testers.add("Round", {"Use the practice pin", usePracticePin}, isInRound);
    testers.add(
        "Round",
        {"Use the practice pin no more", [](const std::string&) { return done(commands().cancelPracticePin()); }},
        isInRound);
    testers.add("Round",
                {"The computer golfer holes out",
                 [](const std::string&) { return done(commands().toggleH2HDebugForceCpuHoleOut(matchId())); }},
                isInMatch);
    testers.add("Round",
                {"The computer golfer is slow, or no more",
                 [](const std::string&) {
                     // One button serves both ways, so the text follows the answer and tells the
                     // tester which state holds now.
                     return commands().toggleH2HDebugCpuSlowPlay(matchId()).then([](bool isSlow) {
                         return std::string(isSlow ? "They take their time" : "They play as always");
                     });
                 }},
                isInMatch);
}

}
