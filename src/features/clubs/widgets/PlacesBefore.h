#pragma once
#include <optional>

#include "models/Model.h"

namespace Game {

// The places in the clubs' tables as the player left them, to show who has risen or fallen since. An object compares
// with the visit before the one in which it was made.
class PlacesBefore {
public:
    struct Place {
        std::string id;  // of a member or a club
        int rank = 0;
        std::optional<bool>& hasRisen;  // stays empty for who keeps their place, or was not there
    };
    // A table is of one kind, such as "members". Of each kind only the last table is kept, so that in a new season
    // nobody has moved.
    void mark(const std::string& kind, const std::string& table, const std::vector<Place>& places);

private:
    struct Kept {
        std::string table;
        Map<std::string, int> ranks;
        static void describe(auto& f) { f("table", &Kept::table), f("ranks", &Kept::ranks); }
    };
    std::map<std::string, Kept> before;  // by kind
};

}
