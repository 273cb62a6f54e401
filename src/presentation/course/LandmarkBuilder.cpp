/*
 * Grows one mesh out of flat and round pieces. All of them end in addQuad, which appends four
 * points and two triangles and stamps them with the current isRock, so that flag has to be set
 * before a piece is added. The order of a quad's corners decides its normal and thus the side it
 * faces. Rocks are stacks of round pieces and begin a new part of the mesh.
 */
#include "presentation/course/LandmarkBuilder.h"

#include "engine/math/Functions.h"
#include "engine/picture/Material.h"

namespace Game {

static Vec3 linear(std::uint32_t rgb) { return Vec3(inLight(Color::rgb(rgb))); }

namespace landmarkColors {
const Vec3 cream = linear(0xF4E7CB), plaster = linear(0xE2CFB2), pine = linear(0x3E7F78), slate = linear(0x6C8DA3),
           wood = linear(0x9A735A), dark = linear(0x33504C), brass = linear(0xE2A940), glass = linear(0xFFE3A0),
           sail = linear(0xFBF3E0), grass = linear(0x8DBB58), straw = linear(0xCDBB7A), stone = linear(0xC3B2A6);
}

void LandmarkBuilder::quad(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, const Vec3& color) {
    const Vec3 normal = normalized(glm::cross(c - a, d - b));  // two corners may be one
    addQuad({a, b, c, d}, {normal, normal, normal, normal}, color);
}
void LandmarkBuilder::sheet(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, const Vec3& color) {
    quad(a, b, c, d, color);
    quad(d, c, b, a, color);
}
void LandmarkBuilder::addQuad(const std::array<Vec3, 4>& corners, const std::array<Vec3, 4>& normals,
                              const Vec3& color) {
    // Corners are 16 bits wide, so one mesh can hold no more than 65536 points.
    const auto first = std::uint16_t(mesh.points.size());
    for (std::size_t i = 0; i < 4; ++i) mesh.points.push_back({corners[i], normals[i], color, isRock});
    for (int i : {0, 1, 2, 0, 2, 3}) mesh.corners.push_back(std::uint16_t(first + i));
}

// Four walls and a top; there is no underside.
void LandmarkBuilder::box(const Vec3& bottom, const Vec3& size, const Vec3& color) {
    const float x = size.x / 2, z = size.z / 2, y = size.y;
    auto at = [&](float sx, float sy, float sz) { return bottom + Vec3(sx * x, sy * y, sz * z); };
    quad(at(-1, 0, -1), at(-1, 1, -1), at(1, 1, -1), at(1, 0, -1), color);
    quad(at(1, 0, 1), at(1, 1, 1), at(-1, 1, 1), at(-1, 0, 1), color);
    quad(at(-1, 0, 1), at(-1, 1, 1), at(-1, 1, -1), at(-1, 0, -1), color);
    quad(at(1, 0, -1), at(1, 1, -1), at(1, 1, 1), at(1, 0, 1), color);
    quad(at(-1, 1, -1), at(-1, 1, 1), at(1, 1, 1), at(1, 1, -1), color);
}

// Looks along -z and has no depth, so it has to stand a little before its wall: the lighthouse's
// annexe has its front at z = -5 and its windows at -5.1.
void LandmarkBuilder::window(const Vec3& bottom, float width, float height) {
    const Vec3 half(width / 2, 0, 0), up(0, height, 0);
    quad(bottom - half, bottom - half + up, bottom + half + up, bottom + half, landmarkColors::dark);
}

void LandmarkBuilder::roof(const Vec3& bottom, Vec3 size, Ridge ridge, const Vec3& color, const Vec3& wall) {
    constexpr float over = 2.2f;  // beyond the walls
    auto at = [&](float along, float up, float across) {
        // A quarter turn, not a swap of the axes: a swap would mirror the roof and turn its faces
        // inside out.
        return bottom + (ridge == Ridge::X ? Vec3(along, up, across) : Vec3(across, up, -along));
    };
    if (ridge == Ridge::Z) std::swap(size.x, size.z);
    // The slope goes on past the wall at the same pitch. The boathouse's roof rises 13 feet over a
    // half width of 14, so its eaves hang 2.2 * 13 / 14 = 2.04 feet below the wall's top.
    const float x = size.x / 2, z = size.z / 2, drop = over * size.y / z;
    for (float end : {-1.0f, 1.0f}) {
        const Vec3 left = at(end * x, 0, -end * z), right = at(end * x, 0, end * z);
        // A triangle, made by giving one corner twice; multiplying z by `end` turns each gable
        // outward.
        quad(left, at(end * x, size.y, 0), right, right, wall);
    }
    const float far = x + over, wide = z + over;
    quad(at(-far, -drop, -wide), at(-far, size.y, 0), at(far, size.y, 0), at(far, -drop, -wide), color);
    quad(at(far, -drop, wide), at(far, size.y, 0), at(-far, size.y, 0), at(-far, -drop, wide), color);
}

void LandmarkBuilder::round(const Vec3& middle, const std::vector<Ring>& rings, int sides,
                            const std::vector<Vec3>& colors, float uneven) {
    const float own = middle.x * 0.7f + middle.z * 1.3f;
    auto turnOf = [sides](int side) { return 2 * pi * float(side) / float(sides); };
    auto at = [&](const Ring& ring, int side) {
        // The corner after the last is the first again, bit for bit, so no crack opens where the
        // round closes.
        const float turn = turnOf(side % sides);
        // Whole waves, 3 and 5 to a turn, meet themselves again after one round. With uneven =
        // 0.09 the radius changes by at most 0.09 * 1.6, about 14 percent, and `own` gives rocks
        // in different places different outlines.
        const float out = ring.radius * (1 + uneven * (sine(3 * turn + own) + 0.6f * sine(5 * turn + 2 * own)));
        return middle + Vec3(sine(turn) * out, ring.height, -cosine(turn) * out);
    };
    for (std::size_t i = 0; i + 1 < rings.size(); ++i) {
        const float rise = rings[i + 1].height - rings[i].height, in = rings[i].radius - rings[i + 1].radius;
        auto normal = [&](int side) {
            const float turn = turnOf(side);
            // At right angles to the slope between two rings: equal heights with a shrinking
            // radius face straight up, equal radii face straight out.
            return normalized(Vec3(sine(turn) * rise, in, -cosine(turn) * rise));
        };
        for (int side = 0; side < sides; ++side) {
            const std::array<Vec3, 4> corners{at(rings[i], side), at(rings[i + 1], side), at(rings[i + 1], side + 1),
                                              at(rings[i], side + 1)};
            const Vec3 &color = colors[std::size_t(side) % colors.size()], before = normal(side),
                       after = normal(side + 1);
            // The smooth normals belong to a true circle, so a dented side takes its own flat one.
            if (uneven > 0)
                quad(corners[0], corners[1], corners[2], corners[3], color);
            else
                addQuad(corners, {before, before, after, after}, color);
        }
    }
}

void LandmarkBuilder::rock(const Vec3& foot, float radius, float height) {
    using namespace landmarkColors;
    constexpr float widths[] = {1.12f, 1, 0.86f, 0.95f, 0.8f}, tops[] = {0.16f, 0.4f, 0.55f, 0.82f, 1};
    constexpr int sides = 12;
    constexpr float uneven = 0.09f;
    float from = -16;
    // The first part, at 0, is there from the start; only later rocks add one, which lets each
    // fade by itself.
    if (!mesh.corners.empty()) mesh.parts.push_back(std::uint32_t(mesh.corners.size()));
    for (int i = 0; i < 5; ++i) {
        const float wide = radius * widths[i], top = height * tops[i];
        const Vec3 aside(sine(float(i) * 2.1f + foot.x), 0, cosine(float(i) * 1.7f));
        const Vec3 middle = foot + aside * (radius * 0.07f);
        const bool isTop = i == 4;
        isRock = 1;
        round(middle, {{wide * 0.97f, from}, {wide, top - 1.5f}, {wide * 0.95f, top}}, sides, {stone}, uneven);
        isRock = 0;
        // Begins at the radius and height where the wall ended, around the same middle, so the
        // dents of both match.
        round(middle, {{wide * 0.95f, top}, {wide * 0.5f, top + (isTop ? 1.6f : 0.2f)}, {0, top + (isTop ? 2 : 0.2f)}},
              sides, {isTop ? grass : straw}, uneven);
        // The next shelf starts 2 feet below this one's top, so no gap shows between them.
        from = top - 2;
    }
}

}
