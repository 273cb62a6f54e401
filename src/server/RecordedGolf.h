#pragma once
#include "engine/files/Folder.h"
#include "engine/files/ZipFile.h"
#include "engine/random/Random.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

// What the shot maker has played ahead of time on one hole, for where somebody watches a resident: real balls fly.
// Golfer, time and `manifestId` are missing in the records; the page that sends one fills them in.
//     const RecordedGolf golf(server.settings().made, "heron", 3);
//     if (auto* round = golf.findRound(tee, strokes, resident.skill))
//         for (ReplayShotData& shot : golf.shotsOf(*round)) ...
// Read anew by whoever needs it, in less than a millisecond; a shot takes as long. `content/shots` says what there is.
class RecordedGolf {
public:
    struct Round {  // from the tee into the cup; a ball that went lost is played again, and counts once
        int number = 0, tee = 0, pin = 0, strokes = 0;
        float skill = 0;  // as residents have it, 0 to 1
        static void describe(Fields<Round>& f);
    };
    struct Shot {
        int number = 0, pin = 0;
        Vec3 from;
        float feet = 0;  // from the cup to where it rests; 0 in it
        static void describe(Fields<Shot>& f);
    };

    // How golfers of one skill fared, one after the other, in a wind that came from everywhere.
    struct Tries {
        int tee = 0, pin = 0;
        float skill = 0, wind = 0;  // mph
        std::vector<int> strokes;   // for the hole; who needed more than 4 over par has that many
        std::vector<float> feet;    // from the cup, of the single shot that decides a tie
        static void describe(Fields<Tries>& f);
    };

    // `made`: what tools make of the content. Nothing is in it where nothing was recorded.
    RecordedGolf(const std::string& made, const std::string& course, int hole);

    const std::vector<Round>& rounds() const { return list.rounds; }
    const std::vector<Shot>& shots() const { return list.shots; }  // the nearest first, place by place
    // Of all with so many strokes the one whose golfer is most like this one; none when nobody took as many.
    const Round* findRound(int tee, int strokes, float skill) const;
    // The one from this place to this pin that rests nearest to that distance; none from other places.
    const Shot* findShot(const Vec3& from, int pin, float feet) const;

    // What one of them does who plays about as well in about this wind, by chance; none where nobody has tried. No pin:
    // to any of them.
    std::optional<int> drawStrokes(int tee, std::optional<int> pin, float skill, float wind, Random& chance) const;
    std::optional<float> drawFeet(int tee, int pin, float skill, float wind, Random& chance) const;

    // Throw std::runtime_error when the file is damaged.
    std::vector<ReplayShotData> shotsOf(const Round& round) const;
    ReplayShotData recordOf(const Shot& shot) const;

    // --- for the shot maker
    struct List {
        std::string state;  // of all that the records were made from
        std::vector<Round> rounds;
        std::vector<Shot> shots;
        std::vector<Tries> tries;
        static void describe(Fields<List>& f);
    };
    struct Content {  // the records in the order of the list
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

    std::unique_ptr<ZipFile> file;  // none without records
    List list;
};

}
