/*
 * A picture is made by walking parallel rays through a field of distances. For each pixel paint
 * sends a small grid of rays through colorAt, which asks club again and again how far the nearest
 * surface is and goes on by a little less, until it touches or gives up. club puts neck, ferrule,
 * shaft and grip onto the head that the type selects, and tells which part was nearest, so that
 * the rarity's metal can colour it. The same field yields the normals and the shade in corners, so
 * a changed shape needs no other change to be lit.
 */
#include "ClubModel.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <span>

#include "engine/math/Palette.h"
#include "engine/math/Vector.h"

// The club is described by how far any point is from its surface. Its head looks at the viewer, toe to the left, and is
// seen from a little above; the picture reaches from -1 to 1, and y points up.
namespace ClubModel {

using namespace engine;
using Game::CardType;
using Game::ClubType;

namespace {

enum class Part { Head, Face, Line, Shaft, Ferrule, Grip };

struct Hit {
    float distance;
    Part part;
};
Hit nearer(const Hit& a, const Hit& b) { return a.distance < b.distance ? a : b; }

// --- shapes

float capsule(const Vec3& p, const Vec3& a, const Vec3& b, float radiusA, float radiusB) {
    // The nearest point on the line from a to b is found first, held to its ends by the clamp, and
    // the radius there is mixed from both: halfway between 0.06 and 0.05 it is 0.055. The two ends
    // must differ, or this divides by zero.
    const Vec3 along = b - a;
    const float at = std::clamp(glm::dot(p - a, along) / glm::dot(along, along), 0.0f, 1.0f);
    return glm::length(p - a - along * at) - lerp(radiusA, radiusB, at);
}
float ellipsoid(const Vec3& p, const Vec3& radii) {
    // An estimate, exact for a sphere: with radius 2 and a point 3 from the middle, inner is 1.5
    // and outer 0.75, which gives 1. In the very middle outer is 0, so the height stands in for
    // the quotient.
    const float inner = glm::length(p / radii), outer = glm::length(p / (radii * radii));
    return outer > 0 ? inner * (inner - 1) / outer : -radii.y;
}
float joined(float a, float b, float soft) {
    // A minimum with a soft seam. Where a and b differ by soft or more it is the plain minimum;
    // where they are equal it is lowest, a quarter of soft below them: 0.1 and 0.1 with soft 0.08
    // give 0.08, which fills the corner between two shapes.
    const float share = std::max(soft - std::abs(a - b), 0.0f) / soft;
    return std::min(a, b) - share * share * soft * 0.25f;
}
// Keeps what lies in both shapes, with a rounded edge: it is a soft maximum. So b has to be below
// 0 on the side that stays.
float cut(float a, float b, float soft) { return -joined(-a, -b, soft); }

// Below 0 inside. The corners run around it in either direction.
float outline(const Vec2& p, std::span<const Vec2> corners) {
    float nearest = glm::dot(p - corners[0], p - corners[0]), sign = 1;
    // j starts at the last corner, so the edge that closes the outline is measured too.
    for (std::size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
        const Vec2 edge = corners[j] - corners[i], from = p - corners[i];
        const Vec2 off = from - edge * std::clamp(glm::dot(from, edge) / glm::dot(edge, edge), 0.0f, 1.0f);
        nearest = std::min(nearest, glm::dot(off, off));
        // An edge counts as crossed only if the point is level with or above one end and below the
        // other. Thus a corner shared by two edges is not counted twice, and a level edge not at
        // all. An odd number of crossings leaves the sign at -1, which is inside.
        const bool isAbove = p.y >= corners[i].y, isBelow = p.y<corners[j].y, isLeft = edge.x * from.y> edge.y * from.x;
        if ((isAbove && isBelow && isLeft) || (!isAbove && !isBelow && !isLeft)) sign = -sign;
    }
    return sign * std::sqrt(nearest);
}

// --- heads. Their sole lies at 0, their heel to the right.

struct Iron {
    float toe, top, loft, thickness, sole;  // how far and high the toe is; radians; how thick above and below
    int lines;
};

Hit blade(const Vec3& p, const Iron& iron) {
    const float tilt = iron.loft;
    // Instead of leaning the blade back, the point is turned by the loft the other way, so that
    // the blade can be measured upright, with its face at q.z = 0.
    const Vec3 q(p.x, p.y * std::cos(tilt) - p.z * std::sin(tilt), p.y * std::sin(tilt) + p.z * std::cos(tilt));
    constexpr float round = 0.05f;
    constexpr float corner = 0.10f;  // how round it is as seen from the front
    const std::array<Vec2, 6> corners{{{0.22f, corner + 0.04f},
                                       {-iron.toe + 0.20f, corner + 0.03f},
                                       {-iron.toe + corner, corner + 0.12f},
                                       {-iron.toe + corner + 0.03f, iron.top - corner - 0.05f},
                                       {-iron.toe + corner + 0.11f, iron.top - corner},
                                       {0.20f, corner + 0.06f}}};
    // The corners are drawn in by the radius and the outline is then grown by it, which rounds
    // them. Whoever moves one has to count that radius in.
    const float shape = outline({q.x, q.y}, corners) - corner;
    const float thick = lerp(iron.sole, iron.thickness, std::clamp(q.y / 0.3f, 0.0f, 1.0f));
    // thick is half the depth, measured from a middle that lies as far behind the face. So the
    // face stays in place and extra metal goes backwards: the sand wedge's 0.17 makes its sole
    // 0.34 deep, while from 0.3 upwards it is 0.08.
    const Vec2 out(shape, std::abs(q.z + thick) - thick + round);
    const float distance = std::min(std::max(out.x, out.y), 0.0f) + glm::length(glm::max(out, Vec2(0))) - round;
    Part part = Part::Head;
    if (q.z > -0.02f && shape < -0.005f) {
        part = Part::Face;
        // Grooves lie 0.075 apart from 0.12 upwards, and height counts them from 0. With 3 lines
        // they are at 0.12, 0.195 and 0.27; the limit of 2.5 stops a fourth. A groove reaches 0.16
        // of that spacing to each side, which is 0.012.
        const float height = (q.y - 0.12f) / 0.075f, line = std::abs(height - std::round(height));
        const bool isLine = height > -0.3f && height < float(iron.lines) - 0.5f && line < 0.16f;
        if (isLine && q.x < 0.08f && q.x > -iron.toe + 0.09f && shape < -0.035f) part = Part::Line;
    }
    return {distance, part};
}

struct Wood {
    Vec3 radii;
    float face;  // how far in front of its middle
    int lines;
};

Hit wood(const Vec3& p, const Wood& wood) {
    // The middle is moved back by face, so that the front plane crosses z = 0 at the height of the
    // middle.
    const Vec3 q = p - Vec3(-0.14f, wood.radii.y * 0.82f, -wood.face);
    float distance = ellipsoid(q, wood.radii);
    distance = cut(distance, q.z + q.y * 0.22f - wood.face, 0.05f);  // the face, leaning back
    distance = cut(distance, -q.y - wood.radii.y * 0.72f, 0.05f);    // the sole
    Part part = Part::Head;
    // The lines are spread evenly about the middle: 4 of them start at height 1.5 for q.y = 0 and
    // so lie at -0.1125, -0.0375, 0.0375 and 0.1125.
    if (q.z + q.y * 0.22f > wood.face - 0.02f) {
        part = Part::Face;
        // The middle, where the ball is hit, is free.
        const float height = q.y / 0.075f + float(wood.lines - 1) / 2, line = std::abs(height - std::round(height));
        const float aside = std::abs(q.x) / wood.radii.x;
        if (height > -0.3f && height < float(wood.lines) - 0.5f && line < 0.16f && aside > 0.16f && aside < 0.46f)
            part = Part::Line;
    }
    return {distance, part};
}

Hit mallet(const Vec3& p) {
    constexpr float round = 0.04f, height = 0.15f, width = 0.62f;
    // height is half of what the head measures, so with its middle lifted by as much it stands on
    // 0 and ends at 0.30.
    const Vec3 q = p - Vec3(-0.12f, height, 0);
    // Half a disc behind a straight face.
    const float disc = glm::length(Vec2(q.x, q.z * 1.15f)) - width + round;
    const float plan = cut(disc, q.z + round, 0.02f);
    const Vec2 out(plan, std::abs(q.y) - height + round);
    const float distance = std::min(std::max(out.x, out.y), 0.0f) + glm::length(glm::max(out, Vec2(0))) - round;
    Part part = q.z > -0.03f ? Part::Face : Part::Head;
    if (q.y > height - 0.03f && std::abs(q.x) < 0.028f && q.z < -0.06f) part = Part::Line;
    return {distance, part};
}

Hit head(ClubType type, const Vec3& p) {
    switch (type) {
        case ClubType::Driver: return wood(p, {{0.66f, 0.36f, 0.66f}, 0.46f, 4});
        case ClubType::Wood: return wood(p, {{0.56f, 0.27f, 0.50f}, 0.33f, 3});
        case ClubType::RoughIron: return wood(p, {{0.46f, 0.33f, 0.28f}, 0.15f, 5});
        case ClubType::LongIron: return blade(p, {0.62f, 0.42f, 0.30f, 0.035f, 0.06f, 3});
        case ClubType::ShortIron: return blade(p, {0.60f, 0.56f, 0.42f, 0.035f, 0.07f, 5});
        case ClubType::Wedge: return blade(p, {0.56f, 0.70f, 0.62f, 0.035f, 0.09f, 6});
        case ClubType::SandWedge: return blade(p, {0.68f, 0.78f, 0.78f, 0.04f, 0.17f, 8});
        case ClubType::Putter: return mallet(p);
    }
    // A value outside the cases gets no head: 1 is too far to count as touched, so only the parts
    // around the shaft are seen.
    return {1, Part::Head};
}

// --- the whole club

constexpr Vec2 shaftEnd(0.80f, 1.31f);

Hit club(ClubType type, const Vec3& p) {
    const Vec3 heel = type == ClubType::Putter ? Vec3(0.14f, 0.26f, -0.10f) : Vec3(0.22f, 0.16f, -0.05f);
    const Vec3 end(shaftEnd.x, shaftEnd.y, heel.z), along = glm::normalize(end - heel);
    const Vec3 neck = heel + along * (type == ClubType::Putter ? 0.06f : 0.26f);
    Hit result = head(type, p);
    // The neck melts into the head and keeps the part that the head gave for this point. What
    // follows is joined by the plain minimum, so its edges and colours stay sharp.
    result.distance = joined(result.distance, capsule(p, heel, neck, 0.085f, 0.062f), 0.08f);
    result = nearer(result, {capsule(p, neck, neck + along * 0.07f, 0.062f, 0.05f), Part::Ferrule});
    result = nearer(result, {capsule(p, neck, end, 0.036f, 0.042f), Part::Shaft});
    return nearer(result, {capsule(p, end - along * 0.42f, end, 0.066f, 0.085f), Part::Grip});
}

// --- light and colour

struct Metal {
    Color body, face, line, ferrule;
    float gloss;
};
Metal metalOf(CardType rarity) {
    switch (rarity) {
        case CardType::common:
            return {Color::rgb(0xB9C2BE), Color::rgb(0xD9DEDA), Color::rgb(0x7C8984), Palette::pebble, 0.75f};
        case CardType::rare:
            return {Color::rgb(0x3D84AE), Color::rgb(0xBFD8E3), Color::rgb(0x2B6C94), Palette::cream, 0.9f};
        case CardType::epic:
            return {Color::rgb(0x8C5BB4), Palette::lightBrass, Color::rgb(0x9A6C1E), Palette::brass, 1.0f};
        // Any other rarity gets a dull grey with little gloss.
        default: return {Color::rgb(0x7F8B85), Color::rgb(0x9AA59F), Color::rgb(0x65716B), Color::rgb(0x65716B), 0.25f};
    }
}
Color colorOf(Part part, const Metal& metal) {
    switch (part) {
        case Part::Face: return metal.face;
        case Part::Line: return metal.line;
        case Part::Shaft: return Color::rgb(0xB4BDB8);
        case Part::Ferrule: return metal.ferrule;
        case Part::Grip: return Palette::pine;
        default: return metal.body;
    }
}

const Vec3 sun = glm::normalize(Vec3(-0.5f, 0.75f, 0.62f));  // as all of the interface is lit
// scale must leave room for the whole club: the picture's right edge lies at 0.045 + 0.88 = 0.925,
// and the grip reaches 0.80 + 0.085 = 0.885.
constexpr float pitch = 0.52f, scale = 0.88f;                // from above, radians; of the picture
constexpr Vec3 middle(0.045f, 0.54f, 0);
constexpr float farthest = 6, touching = 0.0015f;

Vec3 normalAt(ClubType type, const Vec3& p) {
    constexpr float step = 0.004f;
    // The distance grows fastest straight away from the surface, so its change along the three
    // axes gives the normal. Each one costs six calls of club.
    auto along = [&](const Vec3& axis) {
        return club(type, p + axis * step).distance - club(type, p - axis * step).distance;
    };
    return glm::normalize(Vec3(along({1, 0, 0}), along({0, 1, 0}), along({0, 0, 1})));
}

std::optional<Color> colorAt(ClubType type, const Metal& metal, Vec2 place) {
    const Vec3 look(0, -std::sin(pitch), -std::cos(pitch)), upwards(0, std::cos(pitch), -std::sin(pitch));
    // Rays differ in where they start, not in direction, so nothing shrinks with depth. They begin
    // 3 before the middle and may go 6 far.
    const Vec3 eye = middle + Vec3(place.x, 0, 0) * scale + upwards * place.y * scale - look * (farthest / 2);
    float way = 0;
    for (int steps = 0; steps < 160 && way < farthest; ++steps) {
        const Vec3 p = eye + look * way;
        const Hit hit = club(type, p);
        if (hit.distance > touching) {
            // Several of the shapes give estimates rather than true distances, and a full step
            // could leap through a thin part.
            way += hit.distance * 0.8f;
            continue;
        }
        const Vec3 normal = normalAt(type, p), mirrored = glm::reflect(look, normal);
        const float lit = std::max(glm::dot(normal, sun), 0.0f), sky = normal.y * 0.5f + 0.5f;
        // What lies close by keeps light away.
        const float open = std::clamp(club(type, p + normal * 0.12f).distance / 0.12f, 0.0f, 1.0f);
        const bool isMetal = hit.part != Part::Grip;
        const float gloss = isMetal ? (hit.part == Part::Shaft ? 0.6f : metal.gloss) : 0.15f;
        const float shine = gloss * (0.55f * std::pow(std::max(glm::dot(mirrored, sun), 0.0f), 18.0f) +
                                     0.10f * std::clamp((mirrored.y - 0.1f) * 3, 0.0f, 1.0f));
        // In the open, the point 0.12 above the surface is 0.12 away and nothing is lost. In a
        // corner where only 0.03 is left, open is 0.25 and the light falls to 0.79. Shine is added
        // afterwards and equally to all channels, so it whitens.
        const float bright = (0.40f + 0.20f * sky + 0.42f * lit) * lerp(0.72f, 1.0f, open);
        const Color base = colorOf(hit.part, metal);
        auto part = [&](float value) { return std::clamp(value * bright + shine, 0.0f, 1.0f); };
        return Color(part(base.r), part(base.g), part(base.b), 1);
    }
    return std::nullopt;
}

}

Image paint(ClubType type, CardType rarity) {
    constexpr int fine = 3;  // rays beside each other in a pixel
    const Metal metal = metalOf(rarity);
    Image image(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            Vec4 sum(0);
            for (int ray = 0; ray < fine * fine; ++ray) {
                const Vec2 at(float(x) + (float(ray % fine) + 0.5f) / fine,
                              float(y) + (float(ray / fine) + 0.5f) / fine);
                // Rows count downwards but y points up, hence the swapped sign: row 0 is near 1,
                // the last near -1.
                const Vec2 place(at.x * 2 / side - 1, 1 - at.y * 2 / side);
                if (const auto color = colorAt(type, metal, place)) sum += Vec4(color->r, color->g, color->b, 1);
            }
            // Only rays that met the club are averaged, so edges keep their full colour and alpha
            // alone tells how much is covered: 3 of 9 rays give 85. Without a hit there is nothing
            // to divide by.
            if (sum.w == 0) continue;
            std::uint8_t* pixel = image.at(x, y);
            for (int channel = 0; channel < 3; ++channel)
                pixel[channel] = std::uint8_t(sum[channel] / sum.w * 255 + 0.5f);
            pixel[3] = std::uint8_t(sum.w / (fine * fine) * 255 + 0.5f);
        }
    return image;
}

}
