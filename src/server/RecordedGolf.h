#pragma once
#include "engine/files/Folder.h"
#include "engine/files/ZipFile.h"
#include "engine/random/Random.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

// Shots that the shot maker has played in advance on one hole. When a player watches a resident, these real shots are
// shown. The records have no golfer, time or `manifestId`; the page that sends one fills them in.
//     const RecordedGolf golf(groundOf(server, match).made, "heron", 3);
//     if (auto* round = golf.findRound(tee, strokes, resident.skill))
//         for (ReplayShotData& shot : golf.shotsOf(*round)) ...
// Make a new object whenever you need one: reading takes less than a millisecond, and so does a shot. For the list of
// recordings see `content/shots`.
class RecordedGolf {
public:
    struct Round {  // from the tee into the cup; a lost ball is played again, and counts once
        int number = 0, tee = 0, pin = 0, strokes = 0;
        float skill = 0;  // the residents' scale from 0 to 1
        static void describe(Fields<Round>& f);
    };
    struct Shot {
        int number = 0, pin = 0;
        Vec3 from;
        float feet = 0;  // distance from the cup where it rests; 0: holed
        static void describe(Fields<Shot>& f);
    };

    // The results of golfers with the same skill, one after the other, in winds from all directions.
    struct Tries {
        int tee = 0, pin = 0;
        float skill = 0, wind = 0;  // mph
        std::vector<int> strokes;   // for the hole; more than 4 over par counts as that many
        std::vector<float> feet;    // distance from the cup, for the single shot that decides a tie
        static void describe(Fields<Tries>& f);
    };

    // `made` is the folder of files that tools make from the content. If nothing was recorded, the object is empty.
    RecordedGolf(const std::string& made, const std::string& course, int hole);

    const std::vector<Round>& rounds() const { return list.rounds; }
    const std::vector<Shot>& shots() const { return list.shots; }  // grouped by place, the nearest first
    // Among the rounds with this number of strokes, finds the one whose golfer is closest to this skill. None if there
    // is no such round.
    const Round* findRound(int tee, int strokes, float skill) const;
    // Finds the shot from this place to this pin that comes to rest closest to this distance. None if no shot was
    // recorded from this place.
    const Shot* findShot(const Vec3& from, int pin, float feet) const;

    // Draws a random result from golfers of about this skill in about this wind. None if there are no results. Without
    // a pin, all pins count.
    std::optional<int> drawStrokes(int tee, std::optional<int> pin, float skill, float wind, Random& chance) const;
    std::optional<float> drawFeet(int tee, int pin, float skill, float wind, Random& chance) const;

    // These throw std::runtime_error if the file is damaged.
    std::vector<ReplayShotData> shotsOf(const Round& round) const;
    ReplayShotData recordOf(const Shot& shot) const;

    // --- used by the shot maker
    struct List {
        std::string state;  // identifies everything that the records were made from
        std::vector<Round> rounds;
        std::vector<Shot> shots;
        std::vector<Tries> tries;
        static void describe(Fields<List>& f);
    };
    struct Content {  // the records, in the order of the list
        List list;
        std::vector<std::vector<ReplayShotData>> rounds;
        std::vector<ReplayShotData> shots;
    };
    const std::string& state() const { return list.state; }
    static void write(const std::string& made, const std::string& course, int hole, const Content& content);

private:
    ReplayShotData read(const std::string& name) const;
    template <class T>
    std::optional<T> draw(std::vector<T> Tries::*results, const Tries& like, Random& chance) const;

    std::unique_ptr<ZipFile> file;  // null without records
    List list;
};

}
