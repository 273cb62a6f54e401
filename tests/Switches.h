/*
 * Lets environment variables change how long, how often or on what some tests run. Each constant
 * joins the name of a variable to a line that starts with an example of its value. Nothing is
 * stored: a test asks whether the variable is set, takes its text, or has values read into
 * variables that already hold its defaults. So a test runs in its usual way when nobody sets
 * anything.
 */
#pragma once
#include <cstdlib>
#include <sstream>

// What some tests can be asked for beside their usual run, by environment variables: RANDOM_USE="4711 1" ./test
// RandomUse. `./test --switches` prints the list below, so each stands on one line.
struct Switch {
    // Both point to string literals, which live as long as the program. That lets the constants
    // below be `constexpr`, and `inline` makes each of them one object for all files that include
    // this.
    const char *name, *does;

    // Looks into the environment at each call, so a change made by `setenv` while the tests run
    // counts from then on. Such a change may also end the life of the text returned before; copy
    // it if it has to last.
    const char* text() const { return std::getenv(name); }  // none when nobody asks
    // Being set is what counts, not the value: "0" and even an empty text mean yes.
    explicit operator bool() const { return text(); }
    // Reads the values of a text such as "4711 1" into these. Those that the text lacks stay as they are.
    template <class... Values>
    void read(Values&... values) const {
        // The values are filled from left to right, in the order of the arguments. With first = 0
        // and count = 2, the text "7" gives 7 and 2, because the second read meets the end and
        // leaves its variable alone. A word that is no number is different: it puts 0 into a
        // number and ends the reading there, so defaults after it survive. Without the variable
        // nothing is touched.
        if (const char* words = text()) {
            std::istringstream in(words);
            (void)(in >> ... >> values);
        }
    }
};

// "0 1000" are the first thousand runs, "4711 1" is number 4711 once more.
namespace switches {
// The first number is the seed to begin with, the second how many seeds to play: "17 1" plays only
// 17. Without it the seeds 0 to 2 play.
inline constexpr Switch accountUse{"ACCOUNT_USE", "0 1000: touches whatever there is while somebody signs in"};
inline constexpr Switch askedStrokes{"ASKED_STROKES", "8: the computer golfer plays each number of strokes so often"};
inline constexpr Switch awayRuns{"AWAY_RUNS", "0 1000: the window is minimised anywhere in play, on slow machines"};
inline constexpr Switch battleRates{"BATTLE_RATES", "all 300: how 300 players of each league fare in battles"};
inline constexpr Switch battleRuns{"BATTLE_RUNS", "0 1000: battles through cuts and killed games"};
inline constexpr Switch battleStates{"BATTLE_STATES", "all: every surprise in each state of a battle"};
inline constexpr Switch battles{"BATTLES", "1000: prints how a thousand battles end, and how far shots lead in them"};
inline constexpr Switch clubRuns{"CLUB_RUNS", "0 1000: members of clubs under every kind of trouble"};
inline constexpr Switch clubs{"CLUBS", "all: prints a week of all clubs, by which divisions and points are set"};
inline constexpr Switch contentMistakes{"CONTENT_MISTAKES", "0 1000: a mistake in the content; all can be played"};
inline constexpr Switch courseWalk{"COURSE_WALK", "heron 4 (or all): a golfer plays from each tee to each pin"};
inline constexpr Switch duelRuns{"DUEL_RUNS", "0 1000: two on one hole, one by touches and one by recorded shots"};
inline constexpr Switch evenings{"EVENINGS", "3 30 100: evenings by touches on these days"};
inline constexpr Switch everyScreen{"EVERY_SCREEN", "StoreScreen: only screens whose path has this in it"};
inline constexpr Switch field{"FIELD", "all: prints which place a score takes in each division of a tournament"};
inline constexpr Switch film{"FILM", "all: films as much as it takes to judge the cameras"};
inline constexpr Switch flood{"FLOOD", "3600: so many seconds in which ten hostile clients ask for whatever they can"};
inline constexpr Switch gearFrames{"GEAR_FRAMES", "1: something arrives at every tenth frame of a shot"};
inline constexpr Switch gearRuns{"GEAR_RUNS", "0 1000: clubs, balls and pins are used and bought under trouble"};
inline constexpr Switch golfLanes{"GOLF_LANES", "3: plays every lane of mini golf so often"};
inline constexpr Switch holeVisits{"HOLE_VISITS", "20: comes to a hole so often, and finds what stays in the memory"};
inline constexpr Switch homeRuns{"HOME_RUNS", "0 1000: comes home with whatever has happened meanwhile"};
inline constexpr Switch keepPictures{"KEEP_PICTURES", "1: keeps the pictures of holes as those that are right"};
// Asked only whether it is set, so any value makes the test stop at each change instead of every
// tenth.
inline constexpr Switch killedStarts{"KILLED_STARTS", "all: game and server end at each change of the disk"};
inline constexpr Switch leagueWindows{"LEAGUE_WINDOWS", "QSchoolScreen: only windows whose path has this in it"};
inline constexpr Switch luckyShots{"LUCKY_SHOTS", "50: plays so many lucky shots; where good and bad swings end"};
inline constexpr Switch matchClocks{"MATCH_CLOCKS", "all (or 80 20): whatever happens to the clocks of a match"};
inline constexpr Switch matchMix{"MATCH_MIX", "mix.raw: keeps what one hears of a match; 48 kHz, 2 floats"};
inline constexpr Switch matchRuns{"MATCH_RUNS", "0 1000: match after match; each ends once, no coin is lost"};
inline constexpr Switch matchStates{"MATCH_STATES", "all: every surprise in each state of a match"};
inline constexpr Switch miniGameVisits{"MINI_GAME_VISITS", "50: comes to the mini games so often"};
inline constexpr Switch month{"MONTH", "average 9: nine matches an evening; what sources bring, modes pay"};
inline constexpr Switch powerCuts{"POWER_CUTS", "0 1000: fails the server's power a thousand times"};
inline constexpr Switch questions{"QUESTIONS", "1: prints how long each command takes at its largest"};
inline constexpr Switch randomShots{"RANDOM_SHOTS", "2000: so many shots from anywhere on each hole end on the ground"};
// Read like the one for accounts, as the first seed and the number of seeds; without it,
// `eachRandomUser` uses the seeds from 0 on and the count its caller gives.
inline constexpr Switch randomUse{"RANDOM_USE", "0 1000: hours of random touches, keys, pauses and failing screens"};
inline constexpr Switch recordedShots{"RECORDED_SHOTS", "all: looks at every recorded shot"};
inline constexpr Switch reloads{"RELOADS", "0 200: the game starts anew in the middle of play"};
inline constexpr Switch roundRuns{"ROUND_RUNS", "0 1000: rounds by touches under every kind of trouble"};
inline constexpr Switch roundSeconds{"ROUND_SECONDS", "300: how long somebody plays"};
inline constexpr Switch roundStep{"ROUND_STEP", "10: a surprise in every tenth frame of a shot"};
inline constexpr Switch searchedRounds{"SEARCHED_ROUNDS", "20: a golfer who only searches plays each hole so often"};
inline constexpr Switch serverDay{"SERVER_DAY", "200 24 [folder]: 24 hours of 200 players; the server stays quick"};
inline constexpr Switch sessionRuns{"SESSION_RUNS", "0 10000: commands through cuts, delays and killed processes"};
inline constexpr Switch shotFilm{"SHOT_FILM", "shot.webm: keeps the film of a shot"};
inline constexpr Switch startRuns{"START_RUNS", "all: everything that can go wrong in a start"};
inline constexpr Switch storeRuns{"STORE_RUNS", "0 1000: customers under every kind of trouble"};
inline constexpr Switch surprises{"SURPRISES", "0 500: three players whose accounts, devices and links end anywhere"};
inline constexpr Switch swingLies{"SWING_LIES",
                                  "1000: swings from so many lies of all holes, in three shapes of screen"};
inline constexpr Switch thoughtStep{"THOUGHT_STEP", "10: stops the computer golfer's thoughts in every tenth frame"};
inline constexpr Switch tournamentRuns{"TOURNAMENT_RUNS", "0 1000: rounds of tournaments; each shot counts once"};
inline constexpr Switch watchMoments{"WATCH_MOMENTS", "all: looks at a rival's putt after each frame"};
inline constexpr Switch watchedHoles{"WATCHED_HOLES", "9: how many holes somebody watches"};
inline constexpr Switch watchedTimes{"WATCHED_TIMES", "20: how often somebody comes to watch"};
inline constexpr Switch winRates{"WIN_RATES", "200: prints how many matches each hand wins"};
}
