/*
 * Builds each landmark from fixed figures in feet around its own origin, and tells what room it
 * takes and where it stops a ball. landmarkMesh picks a builder by kind and lets it fill a fresh
 * LandmarkBuilder. The boxes of landmarkBodies are written by hand in the same coordinates, so a
 * change to a builder's figures has to be carried over there. Turn and scale are not applied here.
 */
#include "presentation/course/LandmarkMeshes.h"

#include "engine/math/Functions.h"
#include "presentation/course/LandmarkBuilder.h"

namespace Game {

namespace {

using namespace landmarkColors;
using Kind = Landmark::Kind;
using Builder = LandmarkBuilder;

// The tower narrows upward, and the cap begins at 49, a foot below the tower's end at 50, to cover
// the joint.
void buildMill(Builder& b) {
    b.round({0, 0, 0}, {{15, -10}, {14.5f, 7}}, 8, {stone});
    b.round({0, 0, 0}, {{13.5f, 7}, {9, 50}}, 8, {cream, plaster});
    b.round({0, 0, 0}, {{10.4f, 49}, {9.6f, 54}, {6, 60}, {0, 63}}, 12, {pine});
    b.round({0, 0, 0}, {{19, 17}, {19, 18.2f}, {13, 18.2f}}, 12, {wood});
    b.window({0, 24, -12.2f}, 4, 7);
    b.window({0, 36, -11}, 3.4f, 6);
    const Vec3 hub(0, 53, -13.5f);
    // The axle runs from z = -14.5 back to -8.5, which is inside the cap.
    b.box(hub - Vec3(0, 1.2f, -2), {2.4f, 2.4f, 6}, wood);
    for (int arm = 0; arm < 4; ++arm) {
        // The arms start 28 degrees from upright and follow one another by 90, so none stands
        // straight up.
        const float turn = (28 + 90 * float(arm)) * engine::degrees;
        const Vec3 out(sine(turn), cosine(turn), 0), aside(out.y, -out.x, 0);
        // A flat strip in the plane of the wheel: `from` and `to` count along the arm, `left` and
        // `right` across it. A smaller depth is nearer the front, so spar (-0.3), rungs (-0.2) and
        // sail (0) never share a plane and cannot flicker.
        auto plank = [&](float from, float to, float left, float right, float depth, const Vec3& color) {
            const Vec3 z(0, 0, depth), a = hub + z + out * from + aside * left, c = hub + z + out * to + aside * right,
                                       up = hub + z + out * to + aside * left,
                                       low = hub + z + out * from + aside * right;
            b.sheet(a, up, c, low, color);
        };
        plank(0, 39, -0.9f, 0.9f, -0.3f, wood);
        plank(8, 38, 0.9f, 8, 0, sail);
        // Rungs at 8, 15.4, 22.8, 30.2 and 37.6.
        for (float rung = 8; rung < 39; rung += 7.4f) plank(rung, rung + 0.9f, 0.9f, 8, -0.2f, wood);
    }
}

void buildLighthouse(Builder& b) {
    b.round({0, 0, 0}, {{16, -12}, {14, 5}, {11.5f, 5}}, 12, {stone});
    const float bands[] = {5, 22, 38, 54, 68};
    // Colours of a round piece change around it, not upward, so each band is a piece of its own.
    // Both ends take their radius from the same line, 11.15 feet at height 5 and 6.74 at 68, so
    // the bands meet.
    for (int i = 0; i < 4; ++i) {
        auto wide = [](float height) { return 11.5f - height * 0.07f; };
        b.round({0, 0, 0}, {{wide(bands[i]), bands[i]}, {wide(bands[i + 1]), bands[i + 1]}}, 16,
                {i % 2 ? pine : cream});
    }
    b.round({0, 0, 0}, {{6.7f, 66}, {10, 69}, {10, 70.5f}, {4.6f, 70.5f}}, 16, {plaster});
    // The three colours repeat around twelve sides, which makes every third one a brass post.
    b.round({0, 0, 0}, {{4.6f, 70.5f}, {4.6f, 79}}, 12, {glass, glass, brass});
    b.round({0, 0, 0}, {{6.4f, 78.5f}, {4, 83}, {0, 87}}, 12, {pine});
    b.box({24, -8, 4}, {26, 20, 18}, cream);
    b.roof({24, 12, 4}, {26, 9, 18}, Builder::Ridge::X, slate, cream);
    b.window({18, 3, -5.1f}, 4, 6);
    b.window({30, 3, -5.1f}, 4, 6);
}

void buildPavilion(Builder& b) {
    // Pairs of rings with one radius are risers, pairs with one height are treads: three steps of
    // 2 feet above the ground, then the floor at 6.
    b.round({0, 0, 0}, {{27, -10}, {27, 2}, {24, 2}, {24, 4}, {21, 4}, {21, 6}, {0, 6}}, 16, {stone});
    for (int i = 0; i < 8; ++i) {
        // The half step of 22.5 degrees puts a gap, not a column, in the middle of the front.
        const float turn = (22.5f + 45 * float(i)) * engine::degrees;
        b.round(Vec3(sine(turn), 0, cosine(turn)) * 17.0f, {{1.9f, 6}, {1.5f, 9}, {1.4f, 27}, {2.1f, 29}}, 8, {cream});
    }
    b.round({0, 0, 0}, {{19.5f, 29}, {20.5f, 33}, {18, 33}}, 20, {cream});
    b.round({0, 0, 0}, {{18, 33}, {16.4f, 39}, {12, 44.5f}, {6, 47.6f}, {1.2f, 48.6f}, {1.2f, 52}, {0, 54}}, 20,
            {pine});
}

void buildArch(Builder& b) {
    b.isRock = 1;
    constexpr float inner = 15, outer = 27, half = 7, springs = 24;
    for (float side : {-1.0f, 1.0f}) b.box({side * 21, -14, 0}, {13, springs + 14, half * 2 + 1.5f}, stone);
    constexpr int stones = 14;
    for (int i = 0; i < stones; ++i) {
        const float from = pi * float(i) / stones, to = pi * float(i + 1) / stones;
        // Each stone has its own outer edge, 27 feet for the first and 27 + 1.6 * sine(2.3) = 28.2
        // for the second, so the outline is stepped.
        const float rough = outer + 1.6f * sine(float(i) * 2.3f);
        auto at = [&](float turn, float out, float z) {
            return Vec3(cosine(turn) * out, springs + sine(turn) * out, z);
        };
        // Front, back, outside and inside of the stone; the order of corners differs so that each
        // looks outward.
        b.quad(at(from, inner, -half), at(to, inner, -half), at(to, rough, -half), at(from, rough, -half), stone);
        b.quad(at(from, rough, half), at(to, rough, half), at(to, inner, half), at(from, inner, half), stone);
        b.quad(at(from, rough, -half), at(to, rough, -half), at(to, rough, half), at(from, rough, half), stone);
        b.quad(at(to, inner, -half), at(from, inner, -half), at(from, inner, half), at(to, inner, half), stone);
    }
    // Two lower blocks go on from the right leg, from x = 27 to 59 and on to 73, and a single
    // stack stands apart on the left.
    b.box({43, -14, 0}, {32, 30, half * 2 - 3}, stone);
    b.box({66, -14, 0}, {14, 20, half * 2 - 3}, stone);
    b.box({-40, -14, -6}, {11, 18, 10}, stone);
    // The flag stays with the builder, so it is put back for whatever is added next.
    b.isRock = 0;
}

void buildBoathouse(Builder& b) {
    for (float x : {-13.0f, 0.0f, 13.0f})
        for (float z : {-20.0f, 0.0f, 20.0f}) b.box({x, -12, z}, {1.6f, 18, 1.6f}, wood);
    b.box({0, 5, 0}, {34, 1.4f, 50}, wood);
    b.box({0, 6.4f, 2}, {28, 15, 40}, cream);
    b.roof({0, 21.4f, 2}, {28, 13, 40}, Builder::Ridge::Z, pine, cream);
    b.window({0, 6.5f, -18.2f}, 14, 11);
    b.window({0, 24, -18.2f}, 4, 5);
    // The jetty runs from z = -92 to -24 and so overlaps the deck, which ends at -25, by a foot.
    b.box({0, 5, -58}, {8, 1, 68}, wood);
    // Five posts on each side, from z = -90 to -26; they end at 9, 3 feet above the planks.
    for (float z = -90; z < -24; z += 16)
        for (float x : {-4.0f, 4.0f}) b.box({x, -12, z}, {1, 21, 1}, wood);
}

void buildBalloon(Builder& b) {
    const Vec3 up(0, 150, 0);
    std::vector<Builder::Ring> rings;
    constexpr int count = 12;
    for (int i = 0; i <= count; ++i) {
        const float t = float(i) / count, turn = t * pi;
        // Round above, drawn down to its mouth.
        const float radius = 31 * power(std::max(sine(turn), 0.0f), t < 0.5f ? 1.25f : 0.9f);
        // The mouth stays 5 feet wide from its middle, and the last ring closes to a point.
        rings.push_back({i == 0 ? 5 : i == count ? 0 : std::max(radius, 5.0f), 14 + 68 * (0.5f - 0.5f * cosine(turn))});
    }
    b.round(up, rings, 20, {cream, cream, pine, pine, cream, cream, brass, brass});
    b.box(up - Vec3(0, 6, 0), {8, 7, 8}, wood);
    // The ropes reach from 151 to 166 feet and so end just inside the mouth at 164.
    for (float x : {-3.6f, 3.6f})
        for (float z : {-3.6f, 3.6f}) b.box(up + Vec3(x, 1, z), {0.5f, 15, 0.5f}, wood);
}

void buildBridge(Builder& b) {
    constexpr float half = 96, width = 8, parapet = 3.2f;
    constexpr int pieces = 64;
    // 28 feet high in the middle and 17 at both ends.
    auto deck = [](float x) { return 17 + 11 * (1 - x * x / (half * half)); };
    // Three arches between piers.
    auto soffit = [&](float x) {
        for (auto [middle, radius] : {std::pair{0.0f, 25.0f}, {-55.0f, 20.0f}, {55.0f, 20.0f}}) {
            const float to = (x - middle) / radius;
            // An arch springs at height 1 and its crown lies 5 feet below the deck: 1 + (28 - 6) =
            // 23 in the middle. Outside the arches the pier goes down to -10.
            if (std::abs(to) < 1) return 1 + (deck(middle) - 6) * std::sqrt(1 - to * to);
        }
        return -10.0f;
    };
    b.isRock = 1;
    for (int i = 0; i < pieces; ++i) {
        const float x = -half + 2 * half * float(i) / pieces, next = -half + 2 * half * float(i + 1) / pieces;
        // Both ends are sampled 0.01 feet inside the piece. An arch ends at x = 75 exactly, where
        // a joint lies, and there the piece before it must still find the arch and not the pier.
        // Neither end may hang more than 12 feet below the piece's middle.
        const float under = soffit((x + next) / 2 - 0.01f), from = std::max(soffit(x + 0.01f), under - 12),
                    to = std::max(soffit(next - 0.01f), under - 12), top = deck(x) + parapet,
                    topNext = deck(next) + parapet;
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 a(x, from, side * width), c(next, topNext, side * width), up(x, top, side * width),
                low(next, to, side * width);
            // Seen from the other side the same corners run the other way round, so they are given
            // in reverse.
            if (side < 0)
                b.quad(a, up, c, low, stone);
            else
                b.quad(low, c, up, a, stone);
        }
        // The top lies at the height of the parapets over the whole width.
        b.quad(Vec3(x, top, -width), Vec3(x, top, width), Vec3(next, topNext, width), Vec3(next, topNext, -width),
               stone);
        b.quad(Vec3(next, to, -width), Vec3(next, to, width), Vec3(x, from, width), Vec3(x, from, -width), stone);
    }
    b.isRock = 0;
}

void buildClubhouse(Builder& b) {
    b.box({0, -12, 0}, {118, 14, 46}, stone);
    b.box({0, 2, 4}, {108, 17, 34}, cream);
    b.roof({0, 19, 4}, {108, 15, 34}, Builder::Ridge::X, pine, cream);
    b.box({0, 2, -2}, {32, 26, 40}, cream);
    b.roof({0, 28, -2}, {32, 14, 40}, Builder::Ridge::Z, pine, cream);
    b.box({0, 36, 8}, {11, 18, 11}, cream);
    b.round({0, 0, 8}, {{9, 53}, {5, 60}, {0, 68}}, 4, {slate});
    b.window({0, 43, 2.3f}, 5, 5);
    b.window({0, 2, -22.2f}, 9, 12);
    b.window({0, 20, -22.2f}, 7, 7);
    // A veranda on both sides, with windows behind it.
    for (float side : {-1.0f, 1.0f}) {
        const float from = side < 0 ? -56.0f : 17.0f, to = from + 39;
        // Leans from 16 feet at the wall down to 12 at the posts; a sheet, since it is seen from
        // below too.
        b.sheet({from, 12, -23}, {from, 16, -13}, {to, 16, -13}, {to, 12, -23}, slate);
        // Five posts and four windows on each side, both 9.2 feet apart and set off by 5, so a
        // window stands about midway between two posts.
        for (float x = from + 1; x <= to; x += 9.2f) b.box({x, 2, -22}, {1.1f, 10.2f, 1.1f}, cream);
        for (float x = from + 6; x < to; x += 9.2f) b.window({x, 3.5f, -13.1f}, 4.6f, 7.5f);
    }
}

// Each rock is a part of its own and can fade without the others.
void buildNeedles(Builder& b) {
    b.rock({0, 0, 0}, 17, 66);
    b.rock({31, 0, 9}, 11, 43);
    b.rock({-25, 0, 14}, 9, 30);
    b.rock({49, 0, -4}, 6.5f, 20);
}

// Shared with landmarkBodies, so rocks and boxes move together.
constexpr float gateHalf = 104;  // from the middle of the line to each rock

void buildGate(Builder& b) {
    b.rock({-gateHalf, 0, 0}, 29, 54);
    b.rock({-gateHalf - 42, 0, 20}, 21, 34);
    b.rock({gateHalf, 0, 10}, 27, 48);
    b.rock({gateHalf + 36, 0, 34}, 24, 66);
}

}

LandmarkMesh landmarkMesh(Kind kind) {
    // In the order of the kinds, as are the radii below; a new kind needs an entry in both tables
    // and a case in landmarkBodies.
    constexpr void (*builds[])(Builder&) = {buildMill,    buildLighthouse, buildPavilion,  buildArch,    buildBoathouse,
                                            buildBalloon, buildBridge,     buildClubhouse, buildNeedles, buildGate};
    Builder builder;
    entryFor(kind, builds)(builder);
    // A member is not moved out by itself on return; without the move all its vectors would be
    // copied.
    return std::move(builder.mesh);
}

LandmarkMesh teeStoneMesh() {
    Builder b;
    // Begins 0.3 feet underground, so that no gap shows on sloping ground.
    b.round({0, 0, 0}, {{0.46f, -0.3f}, {0.55f, 0.12f}, {0.50f, 0.34f}, {0.30f, 0.48f}, {0, 0.52f}}, 12, {glass});
    return std::move(b.mesh);
}

float landmarkRadius(Kind kind) {
    constexpr float radii[] = {40, 34, 28, 60, 60, 34, 100, 66, 56, 34};
    return entryFor(kind, radii);
}

// Boxes are coarser than the shapes: the mill's is 21 feet wide for a tower that narrows from 27
// to 18, and its sails stop nothing.
std::vector<LandmarkBody> landmarkBodies(Kind kind) {
    switch (kind) {
        case Kind::Mill: return {{{0, 28, 0}, {21, 60, 21}}};
        case Kind::Lighthouse: return {{{0, 40, 0}, {18, 84, 18}}, {{24, 6, 4}, {26, 24, 18}}};
        case Kind::Pavilion: return {{{0, 22, 0}, {34, 48, 34}}};
        // Two legs and a crown that begins at 39, just where the inner curve ends (24 + 15), so a
        // ball can fly through the arch.
        case Kind::Arch: return {{{-21, 16, 0}, {13, 44, 15}}, {{36, 12, 0}, {44, 32, 14}}, {{0, 45, 0}, {40, 12, 14}}};
        case Kind::Boathouse: return {{{0, 14, 2}, {28, 34, 40}}};
        case Kind::Balloon: return {};
        case Kind::Bridge: return {{{0, 20, 0}, {150, 16, 16}}};
        case Kind::Clubhouse: return {{{0, 10, 2}, {108, 30, 40}}};
        case Kind::Needles:
            return {{{0, 28, 0}, {26, 70, 26}}, {{31, 16, 9}, {17, 50, 17}}, {{-25, 10, 14}, {14, 36, 14}}};
        case Kind::Gate:
            return {{{-gateHalf, 20, 0}, {44, 66, 44}},
                    {{-gateHalf - 42, 10, 20}, {32, 46, 32}},
                    {{gateHalf, 18, 10}, {42, 58, 42}},
                    {{gateHalf + 36, 26, 34}, {36, 78, 36}}};
    }
    return {};
}

}
