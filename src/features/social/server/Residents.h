#pragma once
#include <functional>

#include "engine/random/Random.h"
#include "models/CourseConfig.h"
#include "models/Inventory.h"
#include "models/UserSummary.h"
#include "server/GameServer.h"

// Golfers who are always there: players meet them on the tee, find them at the top of boards, and overtake them. To
// clients they are players like all others. Who they are, where they stand at any time and what they do on any occasion
// is worked out from each one's number. So it is the same on every machine, and after a month without a server. Only
// what their matches against players have changed is stored.
namespace Game {

struct ResidentRanks;

struct Resident {
    struct Standing {
        int tour = 1, division = 1;  // as in the game data, from 1
        int trophies = 0;            // of all tours together, without what matches against players have changed
    };
    struct Score {
        int strokes = 0;  // as many as a player may take: up to 4 over par
        float feet = 0;   // from the cup to where the ball rests, when the nearer one wins
    };

    int number = 0;  // from 0 on
    std::string id, name;
    std::string picture;            // its path on the server: see pictureAddress
    std::string country, language;  // "AT", "de"
    Instant joined{};
    int firstHour = 0, hours = 0;  // when they play, UTC; past midnight for some
    float skill = 0;               // from 0 (lowest division) to 1 (highest); most are in the middle

    bool isUp(Instant when) const;  // within their hours
    // Trophies change with the resident's matches. The division changes on Mondays at 4:00 UTC, never by more than one.
    Standing standing(Instant when) const;
    int trophies(Instant when) const;  // those of `standing`; cheaper

    // The resident's own random numbers for an occasion, such as a tournament's id, a day or a club; always the same.
    Random chance(std::string_view occasion) const;
    // The strokes for a hole. All holes of one occasion share the resident's good or bad day. A hole that is played
    // twice, as in another round or on a second tie-breaker, is another occasion.
    Score strokes(const CourseConfigItem::HoleInfo& hole, std::string_view occasion) const;

    struct Record {  // as everybody sees it, with the matches against players
        int trophies = 0, played = 0, won = 0;
        static void describe(auto& f) {
            f("trophies", &Record::trophies), f("played", &Record::played), f("won", &Record::won);
        }
    };
    Record record(GameServer& server, Instant when) const;

    // Clubs, ball and pins that suit the resident's skill.
    Inventory inventory() const;
    UserSummary summary(GameServer& server, Instant when) const;

private:
    friend struct ResidentList;
    const ResidentRanks* ranks = nullptr;
    float matchesADay = 0;  // beside those that brought the trophies
    float levelOn(double day) const;
};

// All of them, by their numbers. The first call makes them, which takes some milliseconds.
const std::vector<Resident>& allResidents(GameServer& server);
const Resident* findResident(GameServer& server, std::string_view id);  // none for players and strangers

// A match against a player has ended. `match`: the trophies that the resident has since then, and what it adds to the
// number of matches.
void noteMatch(GameServer& server, const Resident& resident, const Resident::Record& match);

// Some residents, chosen at random, but always the same ones for the same arguments. Fewer when not so many fit.
//     residents(server, tournament.id, tournament.start, 100,
//               [](const Resident&, const Resident::Standing& then) { return then.division == 3; });
using AmongResidents = std::function<bool(const Resident&, const Resident::Standing&)>;
std::vector<const Resident*> residents(GameServer& server, std::string_view occasion, Instant when, int howMany,
                                       const AmongResidents& among = {});

}
