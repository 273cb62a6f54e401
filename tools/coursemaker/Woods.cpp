/*
 * Plants a hole from its description: named plants first, then a golden tree, trees that shade the
 * grass before the tees, woods near the way and groves further off. Forester collects them in one
 * list, and the order matters, because the tee trees and the woods keep clear of the golden tree
 * they find there. Candidates come from searches beside the way or from a jittered grid, and tests
 * of distance, sight and shade turn them down. Chance is drawn from the place, and on the grid
 * from the hole's seed too, so the same description gives the same plants.
 */
#include "Woods.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/math/Functions.h"
#include "engine/random/Random.h"
#include "presentation/course/LandmarkMeshes.h"
#include "presentation/course/TreeMeshes.h"

namespace Game::coursemaker {

namespace {

constexpr float goldenDistance = 450;  // feet from the cup: 150 yards
constexpr float woodDepth = 400;       // further from the way stand groves only
constexpr float groveDepth = 2100;

Plant::Kind kindNamed(std::string_view name) {
    // The index becomes the kind, so plantNames must keep the order of the enum.
    for (int i = 0; i < 5; ++i)
        if (name == plantNames[i]) return Plant::Kind(i);
    throw std::runtime_error("no tree is called \"" + std::string(name) + "\"");
}

class Forester {
public:
    explicit Forester(const Survey& survey) : land(survey.land), hole(land.design), sun(sunDirection(hole)) {
        for (Vec2 pin : hole.pins) cup += pin / float(hole.pins.size());
        // Splits at commas without trimming: "lime,pine" gives two kinds, while a space after the
        // comma makes the name unknown and throws. At least one kind is there afterwards, which
        // addTeeTrees() and standKind() rely on.
        for (std::size_t at = 0; at != std::string::npos;) {
            std::size_t end = hole.woods.find(',', at);
            kinds.push_back(kindNamed(std::string_view(hole.woods).substr(at, end - at)));
            at = end == std::string::npos ? end : end + 1;
        }
    }

    std::vector<Plant> plant() {
        // Named plants stand where the text puts them, without the tests for play and shade.
        for (const auto& one : hole.plants) {
            Plant& plant = add(kindNamed(one.kind), one.place);
            if (one.scale > 0) plant.scale = one.scale;
            plant.light = one.light;
        }
        addGoldenTree();
        addTeeTrees();
        addWoods();
        addGroves();
        return std::move(plants);
    }

private:
    // The reference points into the list and holds until the next plant is added.
    Plant& add(Plant::Kind kind, Vec2 place) {
        int x = int(std::floor(place.x)), z = int(std::floor(place.y));
        // Multiplied by its own size below, the tint is drawn towards 0 but keeps its sign: a
        // random 0.75 gives 0.5 and then 0.25.
        float tint = (engine::randomAt(x, z, 31) - 0.5f) * 2;
        plants.push_back({kind, land.ground(place), 360 * engine::randomAt(x, z, 32),
                          0.85f + 0.35f * engine::randomAt(x, z, 33), tint * std::abs(tint)});
        return plants.back();
    }

    // Beside the fairway, 150 yards from the middle of the pins. Short holes have none.
    void addGoldenTree() {
        if (hole.par < 4) return;
        constexpr float nearest = 24, furthest = 70;  // feet beside what is mown
        Vec2 best{0, 0};
        // Each find lowers this limit, so the place closest to the play wins. If it is still 70 at
        // the end, there is no golden tree.
        float least = furthest;
        for (float along = hole.way.length(); along > 60; along -= 2)
            for (float side = 30; side < 180; side += 2) {
                Vec2 place = hole.way.at({along, side * float(hole.goldenSide)});
                if (std::abs(glm::length(place - cup) - goldenDistance) > 2) continue;
                Site site = land.site(place);
                if (site.play() < nearest || site.play() >= least) continue;
                if (site.bunker < 14 || site.path < 8 || site.water < 14) continue;
                least = site.play();
                best = place;
            }
        if (least == furthest) return;
        Plant& golden = add(Plant::Kind::Lime, best);
        golden.isGolden = true;
        golden.scale = 0.9f;
        golden.tint = 0;
    }

    // Beside the tees on the sun's side: their long shades on the grass before the player give the first look its depth.
    void addTeeTrees() {
        constexpr int most = 2;
        constexpr float apart = 26;  // feet between two shades
        constexpr float least = 12;  // feet of shade that are worth a tree
        std::vector<Vec2> chosen;
        while (chosen.size() < most) {
            Vec2 best{0, 0};
            Plant::Kind bestKind = kinds[0];
            float longest = least;
            for (float along = 30; along < 200; along += 5)
                for (float side = 50; side < 86; side += 4) {
                    // sunDirection() turns to the right for a positive sun, and a positive side is
                    // right of the way too.
                    const Vec2 place = hole.way.at({along, hole.sun > 0 ? side : -side});
                    if (isInPlay(place, land.site(place))) continue;
                    // All shades are parallel, so the distance between two of them is measured
                    // across their direction.
                    const Vec2 away = shadeDirection(), beside(away.y, -away.x);
                    if (std::any_of(chosen.begin(), chosen.end(),
                                    [&](Vec2 other) { return std::abs(glm::dot(place - other, beside)) < apart; }))
                        continue;
                    for (Plant::Kind kind : kinds)
                        if (const float seen = shadeBeforeTee(place, kind); seen > longest)
                            longest = seen, best = place, bestKind = kind;
                }
            if (longest == least) return;
            chosen.push_back(best);
            // shadeBeforeTee() measured a tree of scale 1, so the random scale from add() has to
            // go.
            add(bestKind, best).scale = 1;
        }
    }

    // Feet of a tree's shade that a player on the back tee sees; none when it falls on a tee.
    float shadeBeforeTee(Vec2 place, Plant::Kind kind) const {
        constexpr float stride = 3;
        constexpr float behind = 58, width = 0.2f;  // the eye's place, and half of what it sees at a distance of one
        const auto tree = HoleScene::Plant::Kind(kind);
        // With the sun 30 degrees up, a foot of height casts 1.73 feet, so a tree of 50 feet casts
        // about 87.
        const float length = treeHeight(tree) * shadeLength();
        float seen = 0;
        for (float far = 0; far < length; far += stride) {
            const Vec2 shade = place + shadeDirection() * far;
            if (land.site(shade).tee < treeRadius(tree) * 0.8f) return 0;
            const auto at = hole.way.nearest(shade);
            // The view widens with the distance from the eye: 42 feet along the way, which is 100
            // from the eye, it reaches 20 feet to each side.
            if (at.along > 0 && at.along < 150 && std::abs(at.side) < width * (at.along + behind)) seen += stride;
        }
        return seen;
    }

    // For a foot of height.
    float shadeLength() const { return engine::cosine(hole.sunHeight * engine::degrees) / sun.y; }
    Vec2 shadeDirection() const { return -engine::normalized(Vec2(sun.x, sun.z)); }

    // The tee trees ask isInPlay() alone, since shades() would refuse the very shade near the tees
    // that they are chosen for.
    bool isOpen(Vec2 place, const Site& site) const { return isInPlay(place, site) || shades(place); }

    bool isInPlay(Vec2 place, const Site& site) const {
        if (site.water < 10 || site.path < 9 || site.bunker < 12 || site.play() < 24) return true;
        float length = hole.way.length();
        // The clear strip begins 130 feet behind the start and widens on each side from 38 feet
        // there to 58 at 260 feet along.
        if (site.along > -130 && site.along < length + 20 && site.off < 38 + 20 * step(0, 260, site.along)) return true;
        for (Vec2 tee : hole.tees)
            if (isBeforePlayer(place, tee)) return true;
        for (const auto& clearing : hole.clearings)
            if (glm::length(place - clearing.centre) < clearing.radius) return true;
        for (const auto& landmark : hole.landmarks)
            if (glm::length(place - landmark.place) < landmarkRadius(landmark.kind) * landmark.scale + 16 ||
                isBefore(place, landmark.place))
                return true;
        // Sees the golden tree only once it is planted, so addGoldenTree() must run before the
        // steps that ask this.
        for (const Plant& other : plants) {
            const Vec2 foot(other.foot.x, other.foot.z);
            if (other.isGolden && (glm::length(place - foot) < 70 || isBefore(place, foot))) return true;
        }
        return isBefore(place, cup);
    }

    // Cameras stand behind each tee and look down to where the fairway is reached.
    bool isBeforePlayer(Vec2 place, Vec2 tee) const {
        constexpr float behind = 140, beside = 36, reached = 430;
        const Vec2 way = hole.way.at({std::min(reached, hole.way.length()), 0}) - tee, to = place - tee;
        const float length = glm::length(way), far = glm::dot(to, way) / length;
        return far > -behind && far < length && std::abs(to.x * way.y - to.y * way.x) / length < beside;
    }

    // From the back tee flag and golden tree are seen.
    bool isBefore(Vec2 place, Vec2 seen) const {
        constexpr float beside = 30;
        const Vec2 way = seen - hole.tees[2], to = place - hole.tees[2];
        // A fraction of the way: with the flag 400 feet off, a place 100 feet ahead and 20 beside
        // gives 0.25 and blocks the view, while one beyond the flag does not.
        const float far = glm::dot(to, way) / glm::dot(way, way);
        return far > 0 && far < 1 && glm::length(to - way * far) < beside;
    }

    // A putt is read in the sun, and a tee shot starts in it.
    bool shades(Vec2 place) const {
        // The kind is not chosen yet when this is asked, so the shade is walked for one fixed
        // height.
        constexpr float tallest = 52;
        for (float length = 0; length < tallest * shadeLength(); length += 12) {
            const Vec2 shade = place + shadeDirection() * length;
            if (hole.green.distance(shade, 40) < 14) return true;
            for (Vec2 tee : hole.tees)
                if (glm::length(shade - tee) < 30) return true;
        }
        return false;
    }

    Plant::Kind standKind(Vec2 place) const {
        // The noise changes slowly over the ground, so neighbours tend to be of one kind. With
        // three kinds, 0.5 stays 0.5 and picks the second; 0.9 becomes 1.1, is cut to 0.999 and
        // picks the third. Cutting below 1 keeps the index in range.
        float at = noise(place / 170.0f, hole.seed + 21) * 1.5f - 0.25f;
        return kinds[std::size_t(std::clamp(at, 0.0f, 0.999f) * float(kinds.size()))];
    }

    void addWoods() {
        constexpr float spacing = 31;
        eachCell(spacing, woodDepth, [&](Vec2 place, float luck) {
            Site site = land.site(place);
            if (site.off > woodDepth || isOpen(place, site)) return;
            float depth = std::min({site.play(), site.path + 20, site.water + 30});
            float stand = noise(place / 150.0f, hole.seed + 22);
            // From 0.06 at the edge, a stray tree, up to 0.91 deep in a stand. That stays below
            // 0.965, so trees never take the luck that is left for bushes.
            float density = 0.06f + 0.85f * step(40, 130, depth) * step(0.36f, 0.56f, stand);
            if (luck < density)
                add(standKind(place), place);
            else if (luck > 0.965f && site.rough() > -6)
                add(Plant::Kind::Bush, place);
        });
    }

    void addGroves() {
        constexpr float spacing = 118;
        eachCell(spacing, groveDepth, [&](Vec2 place, float luck) {
            float off = hole.way.nearest(place).off;
            // The 70 feet to water are more than half of a grove's 100.
            if (off < woodDepth + 40 || off > groveDepth || land.site(place).water < 70) return;
            if (luck < 0.35f + 0.6f * step(0.35f, 0.6f, noise(place / 600.0f, hole.seed + 23)))
                add(Plant::Kind::Grove, place);
        });
    }

    // One place in each square of a grid that covers the way and what lies within `depth` of it.
    template <class F>
    void eachCell(float spacing, float depth, F&& visit) {
        Vec2 low = hole.way.at({0, 0}), high = low;
        for (float along = 0; along <= hole.way.length(); along += 50) {
            low = glm::min(low, hole.way.at({along, 0}));
            high = glm::max(high, hole.way.at({along, 0}));
        }
        // Squares are counted from the origin of the land and not from the low corner, so a square
        // keeps its chance when the way grows longer.
        for (int z = int(std::floor((low.y - depth) / spacing)); float(z) * spacing < high.y + depth; ++z)
            for (int x = int(std::floor((low.x - depth) / spacing)); float(x) * spacing < high.x + depth; ++x) {
                Vec2 shift{engine::randomAt(x, z, hole.seed + 24), engine::randomAt(x, z, hole.seed + 25)};
                // Each place stays between 0.15 and 0.85 of its square, so neighbours are at least
                // 0.3 of the spacing apart: 9.3 feet in the woods.
                visit((Vec2(float(x), float(z)) + 0.15f + shift * 0.7f) * spacing,
                      engine::randomAt(x, z, hole.seed + 26));
            }
    }

    // The order of these three counts: hole is read from land, and sun is worked out from hole.
    const Land& land;
    const Design& hole;
    Vec3 sun;
    Vec2 cup{0, 0};  // the middle of the pins
    std::vector<Plant::Kind> kinds;
    std::vector<Plant> plants;
};

}

Vec3 sunDirection(const Design& hole) {
    Vec2 ahead = engine::normalized(hole.way.at({hole.way.length(), 0}) - hole.way.at({0, 0}));
    float turn = hole.sun * engine::degrees, up = hole.sunHeight * engine::degrees;
    float sine = engine::sine(turn), cosine = engine::cosine(turn);
    // Turned to the right by the angle: ahead (0, 1) with a turn of 90 degrees gives (1, 0). The
    // cosine here and the sine below make the whole direction one long.
    Vec2 flat = Vec2(ahead.x * cosine + ahead.y * sine, ahead.y * cosine - ahead.x * sine) * engine::cosine(up);
    return {flat.x, engine::sine(up), flat.y};
}

std::vector<Plant> plant(const Survey& survey) { return Forester(survey).plant(); }

}
