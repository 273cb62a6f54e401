#pragma once
#include <functional>

#include "engine/random/Random.h"
#include "models/CourseConfig.h"
#include "models/Inventory.h"
#include "models/UserSummary.h"
#include "server/GameServer.h"

// Golfers who are always there: they stand on the other tee, lead the board, and are overtaken. To clients they are
// players like all others. Nothing of them is stored. Each is worked out from his number, and so is where he stands at
// any instant and what he does on any occasion: the same on every machine, and after a month without a server.
namespace Game {

struct ResidentRanks;

struct Resident {
    struct Standing {
        int tour = 1, division = 1;  // as in the game data, from 1
        int trophies = 0;            // of all tours together
    };
    struct Score {
        int strokes = 0;  // as many as a player may take: up to 4 over par
        float feet = 0;   // from the cup to where his ball comes to rest when the nearer one decides
    };

    int number = 0;  // from 0 on
    std::string id, name;
    std::string picture;            // its path on the server: see pictureAddress
    std::string country, language;  // "AT", "de"
    Instant joined{};
    int firstHour = 0, hours = 0;  // in which he plays, UTC; past midnight for some
    float skill = 0;               // 0 to 1: of the lowest division to the highest; most have a middling one

    bool isUp(Instant when) const;  // within his hours
    // Trophies change with his matches, the division with each Monday at 4:00 UTC, never by more than one.
    Standing standing(Instant when) const;
    int trophies(Instant when) const;  // of his standing; cheaper

    // His own row of random numbers for an occasion: a tournament's id, a day, a club. The same whenever it is asked
    // for.
    Random chance(std::string_view occasion) const;
    // What he takes for a hole. All holes of one occasion share his good or bad day; a hole that is played twice, as in
    // another round or on a second tie-breaker, is another occasion.
    Score strokes(const CourseConfigItem::HoleInfo& hole, std::string_view occasion) const;

    struct Record {
        int played = 0, won = 0;  // matches, in all
    };
    Record record(int trophies, Instant when) const;  // with the trophies that he has at that time

    // Clubs, ball and pins that go with his skill.
    Inventory inventory() const;
    UserSummary summary(Instant when) const;

private:
    friend struct ResidentList;
    const ResidentRanks* ranks = nullptr;
    float levelOn(double day) const;
};

// All of them, by their numbers. The first call makes them, which takes some milliseconds.
const std::vector<Resident>& allResidents(GameServer& server);
const Resident* findResident(GameServer& server, std::string_view id);  // none for players and strangers

// Some of them, in the order of chance: the same whenever one asks for the same. Fewer when not so many fit.
//     residents(server, tournament.id, tournament.start, 100,
//               [](const Resident&, const Resident::Standing& then) { return then.division == 3; });
using AmongResidents = std::function<bool(const Resident&, const Resident::Standing&)>;
std::vector<const Resident*> residents(GameServer& server, std::string_view occasion, Instant when, int howMany,
                                       const AmongResidents& among = {});

}
