#include "Design.h"

#include <functional>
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
    std::vector<std::vector<float>> groups;
    std::vector<std::string> names;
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
            if (!(one >> value) || !one.eof()) fail("\"" + word + "\" is no number");
            all.push_back(value);
        }
        return all;
    }
    std::string text(const std::string& key, const std::string& fallback) {
        auto found = values.find(key);
        if (found == values.end()) return fallback;
        std::string value = found->second;
        values.erase(found);
        return value;
    }
    std::vector<float> list(const std::string& key, std::size_t size) {
        auto all = numbers(text(key, ""));
        if (!all.empty() && all.size() != size) fail(key + " takes " + std::to_string(size) + " numbers");
        return all;
    }
    float single(const std::string& key, float fallback) {
        auto all = list(key, 1);
        return all.empty() ? fallback : all[0];
    }
    std::optional<Color> color(const std::string& key) {
        const std::string name = text(key, "");
        if (name.empty()) return std::nullopt;
        const auto color = engine::readColor(name);
        if (!color) fail("\"" + name + "\" is no colour");
        return color;
    }
    void need(std::size_t least, std::size_t most) const {
        if (groups.empty()) fail("needs a place");
        for (const auto& group : groups)
            if (group.size() < least || group.size() > most) fail("a place has the wrong count of numbers");
    }
};

Line readLine(const std::string& file, int number, const std::string& text) {
    Line line{file, "", number, {}, {}, {}};
    std::istringstream words(text);
    words >> line.kind;
    for (std::string word; words >> word;) {
        if (word.starts_with("//")) break;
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

}

Design readDesign(const std::vector<DesignText>& texts) {
    Design hole;
    std::vector<Line> lines;
    std::vector<Vec3> corners;
    for (const DesignText& source : texts) {
        std::istringstream in(source.text);
        int number = 0;
        for (std::string row; std::getline(in, row);) {
            ++number;
            auto first = row.find_first_not_of(" \t");
            if (first == std::string::npos || row.compare(first, 2, "//") == 0) continue;
            Line line = readLine(source.file, number, row);
            // The way comes first: every other place is given along it and beside it.
            if (line.kind == "line") {
                line.need(3, 3);
                for (const auto& p : line.groups) corners.push_back({p[0], p[2], p[1]});
            } else {
                lines.push_back(std::move(line));
            }
        }
    }
    if (corners.size() < 2) throw std::runtime_error("the line \"line\" needs at least two places x,z,height");
    hole.way = Way(corners);
    const float end = hole.way.length();
    hole.greenHeight = corners.back().y;
    hole.greenMark = hole.way.at({end, 0});
    hole.tees = {hole.way.at({90, 0}), hole.way.at({45, 0}), hole.way.at({0, 0})};
    hole.teeHeights.fill(corners.front().y);

    auto place = [&](const std::vector<float>& p) { return hole.way.at({p[0], p[1]}); };
    auto circles = [&](const Line& line) {
        std::vector<Circle> all;
        line.need(3, 3);
        for (const auto& p : line.groups) all.push_back({place(p), p[2]});
        return all;
    };
    auto way = [&](const Line& line) {
        std::vector<Vec3> points;
        line.need(2, 2);
        for (const auto& p : line.groups) points.push_back({place(p).x, 0, place(p).y});
        std::vector<Vec2> flat;
        for (const Vec3& p : smoothWay(points)) flat.push_back({p.x, p.z});
        return flat;
    };
    Line pins;
    std::map<std::string, std::function<void(Line&)>> kinds{
        {"hole",
         [&](Line& l) {
             hole.par = int(l.single("par", 4));
             hole.seed = unsigned(l.single("seed", 1));
             hole.sun = l.single("sun", 60);
             hole.woods = l.text("woods", "lime");
             hole.goldenSide = l.text("golden", "right") == "left" ? -1 : 1;
         }},
        {"morning",
         [&](Line& l) {
             hole.sunHeight = l.single("sun", hole.sunHeight);
             Morning& morning = hole.morning;
             morning.haze = l.single("haze", morning.haze);
             morning.clouds = l.single("clouds", morning.clouds);
             morning.mountains = l.single("mountains", morning.mountains);
             morning.turn = l.single("turn", morning.turn);
             HoleDay& day = hole.day;
             day.light = l.single("light", day.light);
             day.gold = l.single("gold", day.gold);
             day.plants = l.single("plants", day.plants);
             day.stripes = l.single("stripes", day.stripes);
             day.shades = l.text("shades", day.shades);
             day.sky = l.text("sky", day.sky);
         }},
        {"thrownback",
         [&](Line& l) {
             if (const auto grass = l.color("grass")) hole.thrownBack.grass = grass;
             if (const auto sand = l.color("sand")) hole.thrownBack.sand = sand;
         }},
        {"fog",
         [&](Line& l) {
             CourseFog fog = hole.day.fog.value_or(CourseFog());
             fog.FogTint = l.color("tint").value_or(fog.FogTint);
             fog.FogTint.a = l.single("most", fog.FogTint.a);
             fog.FogStartDistance = l.single("from", fog.FogStartDistance);
             fog.FogFalloff = l.single("over", fog.FogFalloff);
             hole.day.fog = fog;
         }},
        {"tee",
         [&](Line& l) {
             const char* names[] = {"front", "middle", "back"};
             for (int i = 0; i < 3; ++i)
                 if (auto p = l.list(names[i], 2); !p.empty()) hole.tees[std::size_t(i)] = place(p);
             // Terraces: the further ahead, the lower.
             constexpr float stepDown = 0.1f;
             const float height = l.single("height", corners.front().y);
             for (std::size_t i = 0; i < 3; ++i)
                 hole.teeHeights[i] = height - stepDown * std::max(hole.way.nearest(hole.tees[i]).along, 0.0f);
         }},
        {"fairway",
         [&](Line& l) {
             l.need(2, 3);
             std::vector<Design::Width> widths;
             for (const auto& p : l.groups) widths.push_back({p[0], p[1], p.size() > 2 ? p[2] : 0});
             if (widths.size() < 2) l.fail("needs two places along,width[,side]");
             hole.fairways.push_back(widths);
         }},
        // The green's places count from the end of the way.
        {"green",
         [&](Line& l) {
             for (auto& p : l.groups) p[0] += end;
             hole.green = Outline(circles(l), 22);
             hole.tilt = l.single("tilt", 180);
             if (auto p = l.list("through", 3); !p.empty()) hole.greenMark = {p[0], p[2]}, hole.greenHeight = p[1];
         }},
        {"pins",
         [&](Line& l) {
             l.need(2, 2);
             for (const auto& p : l.groups) hole.pins.push_back(hole.way.at({p[0] + end, p[1]}));
             pins = l;
         }},
        {"bunker",
         [&](Line& l) {
             hole.bunkers.push_back({Outline(circles(l), 10), l.single("depth", 3.4f)});
         }},
        {"water", [&](Line& l) { hole.water.push_back(Outline(circles(l), 50)); }},
        {"island", [&](Line& l) { hole.islands.push_back(Outline(circles(l), 40)); }},
        {"hill",
         [&](Line& l) {
             float height = l.single("height", 8);
             for (const Circle& c : circles(l)) hole.hills.push_back({c.centre, c.radius, height});
         }},
        {"path", [&](Line& l) { hole.paths.push_back(Strip(way(l), 8)); }},
        {"trees",
         [&](Line& l) {
             l.need(2, 3);
             if (l.names.size() != 1) l.fail("needs one kind");
             const float light = l.single("light", 1);
             for (const auto& p : l.groups)
                 hole.plants.push_back({l.names[0], place(p), p.size() > 2 ? p[2] : 0, light});
             l.names.clear();
         }},
        {"landmark",
         [&](Line& l) {
             l.need(2, 4);
             auto kind = l.names.size() == 1 ? engine::enumValue<Landmark::Kind>(l.names[0]) : std::nullopt;
             if (!kind) l.fail("needs a kind that there is");
             for (const auto& p : l.groups)
                 hole.landmarks.push_back({*kind, place(p), p.size() > 2 ? p[2] : 0, p.size() > 3 ? p[3] : 1});
             l.names.clear();
         }},
        {"board",
         [&](Line& l) {
             l.need(2, 4);
             for (const auto& p : l.groups)
                 hole.boards.push_back({place(p), p.size() > 2 ? p[2] : 0, p.size() > 3 ? p[3] : 1});
         }},
        {"clearing",
         [&](Line& l) {
             for (const Circle& c : circles(l)) hole.clearings.push_back({c.centre, c.radius});
         }},
    };
    for (Line& line : lines) {
        auto kind = kinds.find(line.kind);
        if (kind == kinds.end()) line.fail("no such thing on a hole");
        kind->second(line);
        if (!line.values.empty()) line.fail("knows no \"" + line.values.begin()->first + "\"");
        if (!line.names.empty()) line.fail("can't use \"" + line.names[0] + "\"");
    }
    if (hole.green.isEmpty()) throw std::runtime_error("the line \"green\" is missing");
    if (pins.kind.empty()) throw std::runtime_error("the line \"pins\" is missing");
    if (hole.pins.size() != 3) pins.fail("needs three places, and has " + std::to_string(hole.pins.size()));
    constexpr float closestToEdge = 5;  // feet: the cup and the ground around it are cut out of the green
    for (std::size_t i = 0; i < hole.pins.size(); ++i)
        if (const float outside = hole.green.distance(hole.pins[i], 1000); outside > -closestToEdge)
            pins.fail("place " + std::to_string(i + 1) + " " +
                      (outside > 0 ? "is off the green" : "is less than 5 feet from the green's edge"));
    return hole;
}

}
