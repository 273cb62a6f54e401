/*
 * Describes what is to be played, as main.cpp reads it from the list, and the places that matches
 * lead to. A Wanted holds the holes, and each hole its rounds and single shots. The describe
 * functions tie each member to its written name, so a renamed key no longer fits the lists that
 * exist.
 */
#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/describe/Fields.h"
#include "models/GlobalGameData.h"

// What shall be played: content/shots/README.md tells more.
namespace Game::shotmaker {

struct WantedHole {
    struct Round {
        int tee = 0, pin = 0;
        static void describe(Fields<Round>& f) { f("tee", &Round::tee), f("pin", &Round::pin); }
    };
    // playShots starts at from if it is given, else at tee, and at tee 0 if there is neither.
    struct Place {
        int pin = 0;
        std::optional<int> tee;
        std::optional<Vec3> from;
        static void describe(Fields<Place>& f) {
            f("pin", &Place::pin), f("tee", &Place::tee), f("from", &Place::from);
        }
    };
    std::string course;
    int hole = 0;
    std::vector<Round> rounds;
    std::vector<Place> shots;
    static void describe(Fields<WantedHole>& f) {
        f("course", &WantedHole::course), f("hole", &WantedHole::hole);
        f("rounds", &WantedHole::rounds), f("shots", &WantedHole::shots);
    }
};

// Meets a hole by tee alone; the pins come from that hole's rounds.
struct Field {  // of a tournament
    int tee = 0;
    std::set<float> winds;  // mph
    static void describe(Fields<Field>& f) { f("tee", &Field::tee), f("winds", &Field::winds); }
};

struct Wanted {
    // The last one plays the rounds ordered below par, the first those at par or over. With none,
    // main.cpp plays nothing.
    std::vector<float> skills;
    std::vector<float> feet;  // from the cup, at which shots shall end
    std::vector<Field> fields;
    std::vector<WantedHole> holes;
    static void describe(Fields<Wanted>& f) {
        f("skills", &Wanted::skills), f("feet", &Wanted::feet), f("fields", &Wanted::fields);
        f("holes", &Wanted::holes);
    }
};

// Where matches and tournaments lead on a hole: what its residents are drawn from.
struct MatchPlace {
    int tee = 0, pin = 0;
    bool decidesTies = false;
    // The two ends of each range that the tours give, nothing between them.
    std::set<float> winds;  // mph
    static void describe(Fields<MatchPlace>& f) {
        f("tee", &MatchPlace::tee), f("pin", &MatchPlace::pin);
        f("decidesTies", &MatchPlace::decidesTies), f("winds", &MatchPlace::winds);
    }
};
std::vector<MatchPlace> matchPlacesOn(const WantedHole& hole, const GlobalGameData& data);

}
