/*
 * Reads the text of a hole into a Design. The rows of kind "line" are gathered first from all
 * texts, because they make the way, and nearly every other place is given as a distance along it
 * and a distance beside it. The other rows then go, in their order, to a handler chosen by their
 * first word, and at the end the green and pins are checked. Handlers take the values they know
 * out of the row, so whatever remains is reported as a mistake. Any mistake throws and ends the
 * reading.
 */
#include "Design.h"

#include <map>
#include <sstream>
#include <stdexcept>

#include "engine/math/Palette.h"

namespace Game::coursemaker {

namespace {

// One line of the text: words that are numbers joined by commas, and key=value pairs.
struct Line {
    std::string file, kind;
    int number = 0;
    // One group for each word of numbers: "120,-30 140,-25" gives two groups of two.
    std::vector<std::vector<float>> groups;
    std::vector<std::string> names;
    // Shrinks while a row is read, as text() takes out what it returns.
    std::map<std::string, std::string> values;

    [[noreturn]] void fail(const std::string& why) const {
        throw std::runtime_error(file + ":" + std::to_string(number) + ": " + kind + ": " + why);
    }
    std::vector<float> numbers(const std::string& text) const {
        std::vector<float> all;
        std::istringstream in(text);
        for (std::string word; std::getline(in, word, ',');) {
            std::istringstream one(word);
            float value;
            // The second test refuses a number with something behind it, such as "5ft". Two commas
            // in a row fail too, as an empty word holds no number. Empty text gives an empty list
            // without failing.
            if (!(one >> value) || !one.eof()) fail("\"" + word + "\" is no number");
            all.push_back(value);
        }
        return all;
    }
    // Takes the value out of the row, so that read() can tell known keys from unknown ones. A key
    // can therefore be asked for only once: a second call would get the fallback.
    std::string text(const std::string& key, const std::string& fallback) {
        auto found = values.find(key);
        if (found == values.end()) return fallback;
        std::string value = found->second;
        values.erase(found);
        return value;
    }
    // Gives either nothing, when the key is absent or has no value, or exactly `size` numbers, so
    // callers need only test for empty before they index.
    std::vector<float> list(const std::string& key, std::size_t size) {
        auto all = numbers(text(key, ""));
        if (!all.empty() && all.size() != size) fail(key + " takes " + std::to_string(size) + " numbers");
        return all;
    }
    float single(const std::string& key, float fallback) {
        auto all = list(key, 1);
        return all.empty() ? fallback : all[0];
    }
    // Nothing means that the row doesn't name the colour; a name that can't be read fails instead.
    std::optional<Color> color(const std::string& key) {
        const std::string name = text(key, "");
        if (name.empty()) return std::nullopt;
        const auto color = engine::readColor(name);
        if (!color) fail("\"" + name + "\" is no colour");
        return color;
    }
    // Handlers call this before they index into a group, as a row may have any count of numbers
    // until then.
    void need(std::size_t least, std::size_t most) const {
        if (groups.empty()) fail("needs a place");
        for (const auto& group : groups)
            if (group.size() < least || group.size() > most) fail("a place has the wrong count of numbers");
    }
};

// The row "trees oak 120,-30,5 light=0.8 // old" gives the kind "trees", the name "oak", one group
// of three numbers and the value "0.8" for light; the rest is dropped.
Line readLine(const std::string& file, int number, const std::string& text) {
    Line line{file, "", number, {}, {}, {}};
    std::istringstream words(text);
    words >> line.kind;
    for (std::string word; words >> word;) {
        if (word.starts_with("//")) break;
        // Tested before numbers and names, and split at the first sign only, so a value may hold
        // further ones. A key given twice keeps its last value.
        auto equals = word.find('=');
        if (equals != std::string::npos)
            line.values[word.substr(0, equals)] = word.substr(equals + 1);
        else if (word[0] == '-' || (word[0] >= '0' && word[0] <= '9'))
            line.groups.push_back(line.numbers(word));
        else
            line.names.push_back(word);
    }
    return line;
}

class Reader {
public:
    explicit Reader(const std::vector<DesignText>& texts) {
        std::vector<Line> lines;
        for (const DesignText& source : texts) {
            std::istringstream in(source.text);
            int number = 0;
            for (std::string row; std::getline(in, row);) {
                // Counts empty rows and remarks too, so that the number in a message is the row in
                // the file.
                ++number;
                const auto first = row.find_first_not_of(" \t\r");
                if (first == std::string::npos || row.compare(first, 2, "//") == 0) continue;
                Line line = readLine(source.file, number, row);
                // The way comes first: every other place is given along it and beside it.
                if (line.kind == "line")
                    readCorners(line);
                else
                    lines.push_back(std::move(line));
            }
        }
        // Must run after all corners are known and before any other row is read: place() and the
        // green's and pins' rows need the way and its length.
        beginWay();
        for (Line& line : lines) read(line);
        check();
    }
    Design hole;

private:
    void readCorners(const Line& line) {
        line.need(3, 3);
        // The text gives x,z,height but the vector has the height in the middle: "10,20,3" becomes
        // (10,3,20).
        for (const auto& p : line.groups) corners.push_back({p[0], p[2], p[1]});
    }
    // What the way alone says of the hole, until other lines say more.
    void beginWay() {
        // Also guards front() and back() below, which need a corner.
        if (corners.size() < 2) throw std::runtime_error("the line \"line\" needs at least two places x,z,height");
        hole.way = Way(corners);
        end = hole.way.length();
        hole.greenHeight = corners.back().y;
        hole.greenMark = hole.way.at({end, 0});
        // Front, middle and back, in the order that readTee uses. These places and the heights
        // below hold when there is no tee row.
        hole.tees = {hole.way.at({90, 0}), hole.way.at({45, 0}), hole.way.at({0, 0})};
        hole.teeHeights.fill(corners.front().y);
    }

    using Read = void (Reader::*)(Line&);
    // Looks up the handler, runs it, and then fails on whatever it has left. A new kind of row
    // needs an entry in this table, and its handler has to ask for every key it allows.
    void read(Line& line) {
        static const std::map<std::string, Read> kinds{
            {"hole", &Reader::readHole},   {"morning", &Reader::readMorning},   {"thrownback", &Reader::readThrownBack},
            {"fog", &Reader::readFog},     {"tee", &Reader::readTee},           {"fairway", &Reader::readFairway},
            {"green", &Reader::readGreen}, {"pins", &Reader::readPins},         {"bunker", &Reader::readBunker},
            {"water", &Reader::readWater}, {"island", &Reader::readIsland},     {"hill", &Reader::readHill},
            {"path", &Reader::readPath},   {"trees", &Reader::readTrees},       {"landmark", &Reader::readLandmark},
            {"board", &Reader::readBoard}, {"clearing", &Reader::readClearing},
        };
        const auto kind = kinds.find(line.kind);
        if (kind == kinds.end()) line.fail("no such thing on a hole");
        (this->*kind->second)(line);
        if (!line.values.empty()) line.fail("knows no \"" + line.values.begin()->first + "\"");
        // Handlers that use names clear them for this test.
        if (!line.names.empty()) line.fail("can't use \"" + line.names[0] + "\"");
    }

    // --- places

    Vec2 place(const std::vector<float>& p) const { return hole.way.at({p[0], p[1]}); }
    std::vector<Circle> circles(const Line& line) const {
        std::vector<Circle> all;
        line.need(3, 3);
        for (const auto& p : line.groups) all.push_back({place(p), p[2]});
        return all;
    }
    std::vector<Vec2> way(const Line& line) const {
        std::vector<Vec3> points;
        line.need(2, 2);
        // smoothWay takes points in space, so the flat place goes in with height 0, its y as z,
        // and the loop below takes it out again.
        for (const auto& p : line.groups) points.push_back({place(p).x, 0, place(p).y});
        std::vector<Vec2> flat;
        for (const Vec3& p : smoothWay(points)) flat.push_back({p.x, p.z});
        return flat;
    }
    // For numbers at the end of a group that may be left out.
    static float numberAt(const std::vector<float>& group, std::size_t index, float fallback) {
        return group.size() > index ? group[index] : fallback;
    }

    // --- the hole and its day

    void readHole(Line& line) {
        // Unlike the rows for morning and fog, this one falls back to fixed values: a second
        // "hole" row that gives only par sets the others back to these.
        hole.par = int(line.single("par", 4));
        hole.seed = unsigned(line.single("seed", 1));
        hole.sun = line.single("sun", 60);
        hole.woods = line.text("woods", "lime");
        hole.goldenSide = line.text("golden", "right") == "left" ? -1 : 1;
    }
    void readMorning(Line& line) {
        // The fallback is what the hole has already, so several rows add up, and a later text can
        // change one value and leave the others.
        hole.sunHeight = line.single("sun", hole.sunHeight);
        Morning& morning = hole.morning;
        morning.haze = line.single("haze", morning.haze);
        morning.clouds = line.single("clouds", morning.clouds);
        morning.mountains = line.single("mountains", morning.mountains);
        morning.turn = line.single("turn", morning.turn);
        HoleDay& day = hole.day;
        day.light = line.single("light", day.light);
        day.gold = line.single("gold", day.gold);
        day.plants = line.single("plants", day.plants);
        day.stripes = line.single("stripes", day.stripes);
        day.shades = line.text("shades", day.shades);
        day.sky = line.text("sky", day.sky);
    }
    void readThrownBack(Line& line) {
        if (const auto grass = line.color("grass")) hole.thrownBack.grass = grass;
        if (const auto sand = line.color("sand")) hole.thrownBack.sand = sand;
    }
    void readFog(Line& line) {
        // A row without any values still gives the day a fog, with the defaults of CourseFog.
        CourseFog fog = hole.day.fog.value_or(CourseFog());
        fog.FogTint = line.color("tint").value_or(fog.FogTint);
        // Has to follow the tint, which replaces the whole colour with its alpha. Without "most",
        // the tint's own alpha stays.
        fog.FogTint.a = line.single("most", fog.FogTint.a);
        fog.FogStartDistance = line.single("from", fog.FogStartDistance);
        fog.FogFalloff = line.single("over", fog.FogFalloff);
        hole.day.fog = fog;
    }

    // --- where it is played

    void readTee(Line& line) {
        const char* names[] = {"front", "middle", "back"};
        // A tee that the row doesn't name keeps its place, but all three get their heights anew
        // below.
        for (std::size_t i = 0; i < 3; ++i)
            if (const auto p = line.list(names[i], 2); !p.empty()) hole.tees[i] = place(p);
        // Terraces: the further ahead, the lower.
        constexpr float stepDown = 0.1f;
        const float height = line.single("height", corners.front().y);
        // With height 10, a tee 45 feet along lies at 5.5 and one 90 feet along at 1. A tee behind
        // the beginning counts as 0, so it isn't raised above the given height.
        for (std::size_t i = 0; i < 3; ++i)
            hole.teeHeights[i] = height - stepDown * std::max(hole.way.nearest(hole.tees[i]).along, 0.0f);
    }
    void readFairway(Line& line) {
        line.need(2, 3);
        std::vector<Design::Width> widths;
        for (const auto& p : line.groups) widths.push_back({p[0], p[1], numberAt(p, 2, 0)});
        // A width needs a second place to run to. Each row adds a fairway of its own.
        if (widths.size() < 2) line.fail("needs two places along,width[,side]");
        hole.fairways.push_back(widths);
    }
    void readGreen(Line& line) {
        // Done before circles() turns the numbers into places. On a way of 400 feet, -10 becomes
        // 390. A group has at least one number here, since numbers() fails on a word without any.
        for (auto& p : line.groups) p[0] += end;  // its places count from the end of the way
        hole.green = Outline(circles(line), 22);
        hole.tilt = line.single("tilt", 180);
        // Given in the world as x,height,z, not along the way, and with the height in the middle,
        // unlike the corners of the "line" rows. Without it the mark and height from beginWay
        // stay.
        if (const auto p = line.list("through", 3); !p.empty()) hole.greenMark = {p[0], p[2]}, hole.greenHeight = p[1];
    }
    void readPins(Line& line) {
        line.need(2, 2);
        // Counted from the end of the way, as for the green.
        for (const auto& p : line.groups) hole.pins.push_back(hole.way.at({p[0] + end, p[1]}));
        // Kept for check(), which can judge the pins only once the green is known and then names
        // this row in its messages. Of several rows, the last is named.
        pins = line;
    }

    // --- what lies and stands there

    void readBunker(Line& line) { hole.bunkers.push_back({Outline(circles(line), 10), line.single("depth", 3.4f)}); }
    void readWater(Line& line) { hole.water.push_back(Outline(circles(line), 50)); }
    void readIsland(Line& line) { hole.islands.push_back(Outline(circles(line), 40)); }
    void readHill(Line& line) {
        const float height = line.single("height", 8);
        // One height for all circles of the row; hills of different heights need rows of their
        // own.
        for (const Circle& c : circles(line)) hole.hills.push_back({c.centre, c.radius, height});
    }
    void readPath(Line& line) { hole.paths.push_back(Strip(way(line), 8)); }
    void readTrees(Line& line) {
        line.need(2, 3);
        if (line.names.size() != 1) line.fail("needs one kind");
        const float light = line.single("light", 1);
        // The light belongs to the whole row, the third number to its own place.
        for (const auto& p : line.groups) hole.plants.push_back({line.names[0], place(p), numberAt(p, 2, 0), light});
        line.names.clear();
    }
    void readLandmark(Line& line) {
        line.need(2, 4);
        // A missing name, more than one, or a word that is no kind all end as nothing, and so in
        // the one message below.
        const auto kind = line.names.size() == 1 ? engine::enumValue<Landmark::Kind>(line.names[0]) : std::nullopt;
        if (!kind) line.fail("needs a kind that there is");
        // The third and fourth number may be left out and are then 0 and 1; boards do the same.
        for (const auto& p : line.groups)
            hole.landmarks.push_back({*kind, place(p), numberAt(p, 2, 0), numberAt(p, 3, 1)});
        line.names.clear();
    }
    void readBoard(Line& line) {
        line.need(2, 4);
        for (const auto& p : line.groups) hole.boards.push_back({place(p), numberAt(p, 2, 0), numberAt(p, 3, 1)});
    }
    void readClearing(Line& line) {
        for (const Circle& c : circles(line)) hole.clearings.push_back({c.centre, c.radius});
    }

    // Runs after all rows, because the order of the green and pins in the text is free.
    void check() const {
        constexpr float closestToEdge = 5;  // feet: the cup and the ground around it are cut out of the green
        if (hole.green.isEmpty()) throw std::runtime_error("the line \"green\" is missing");
        // A row that was read always has a kind, so an empty one means that there was no such row.
        if (pins.kind.empty()) throw std::runtime_error("the line \"pins\" is missing");
        if (hole.pins.size() != 3) pins.fail("needs three places, and has " + std::to_string(hole.pins.size()));
        for (std::size_t i = 0; i < hole.pins.size(); ++i)
            if (const float outside = hole.green.distance(hole.pins[i], 1000); outside > -closestToEdge)
                pins.fail("place " + std::to_string(i + 1) + " " +
                          (outside > 0 ? "is off the green" : "is less than 5 feet from the green's edge"));
    }

    std::vector<Vec3> corners;  // of the way
    float end = 0;              // of the way, feet from its beginning
    Line pins;
};

}

// The constructor does all the reading, so a Design comes back only when every row was read and
// the checks have passed.
Design readDesign(const std::vector<DesignText>& texts) { return Reader(texts).hole; }

}
