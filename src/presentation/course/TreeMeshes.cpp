/*
 * Makes the meshes of five kinds of plant from short tables and sines, so the same kind and level
 * give the same mesh each time. shapeOf lays out shelves of leaves and pieces of wood in feet
 * about the plant's foot; TreeBuilder does all its work in its constructor and leaves the result
 * in `mesh`, which treeMesh hands out. Shelves become domes and wood becomes tubes, except for
 * cards, where both become flat pieces that the vertex shader spreads towards the eye. The shapes
 * and the tables of heights and radii at the end describe the same plants and must be changed
 * together.
 */
#include "presentation/course/TreeMeshes.h"

#include "engine/math/Functions.h"

namespace Game {

namespace {

using engine::cosine;
using engine::pi;
using engine::sine;
using TreeKind = HoleScene::Plant::Kind;

// Its `middle` is that of the flat bottom.
struct Shelf {
    Vec3 middle;
    float radius, height;
};
struct Branch {
    Vec3 from, to;
    // Radii in feet at `from` and at `to`, not thicknesses: points are set this far from the axis
    // on each side.
    float width, widthAbove;
};
// Pieces that go on from one another share a place and a width there, as the pine's two do at 16
// feet with 0.9, or a step would show at the bend.
struct Shape {
    std::vector<Shelf> shelves;
    std::vector<Branch> wood;  // the first is the trunk; the second goes on from it where it bends
};

// Trunks start a foot below the ground, so that no gap shows on a slope. The grove has no table
// and is worked out after the switch.
Shape shapeOf(TreeKind kind) {
    switch (kind) {
        case TreeKind::Lime:
            return {{{{1, 12.5f, 0}, 10.6f, 7},
                     {{-5.5f, 18.5f, 3}, 9, 8},
                     {{5, 21.5f, -2.5f}, 9.6f, 8.5f},
                     {{-3, 23.5f, -5}, 8, 7.5f},
                     {{-0.5f, 29.5f, 0.5f}, 9, 8.5f}},
                    {{{0, -1, 0}, {0.5f, 23, 0}, 1.15f, 0.6f}}};
        case TreeKind::Plume:
            return {{{{0, 9.5f, 0}, 6.3f, 7.2f},
                     {{0.3f, 17, 0.2f}, 6.9f, 8},
                     {{-0.3f, 24.8f, -0.2f}, 6.5f, 8},
                     {{0.2f, 32.4f, 0.3f}, 5.6f, 7.8f},
                     {{-0.1f, 39.6f, 0}, 4.4f, 7.6f},
                     {{0, 46.2f, 0}, 2.8f, 7.8f}},
                    {{{0, -1, 0}, {0, 14, 0}, 0.95f, 0.7f}}};
        case TreeKind::Pine:
            return {{{{2.4f, 34.5f, 0}, 11.5f, 7.5f},
                     {{-8.2f, 26, 2.5f}, 7.6f, 5},
                     {{10, 28, -2}, 7.8f, 5.2f},
                     {{3.5f, 21.8f, 4}, 5.5f, 3.8f}},
                    {{{0, -1, 0}, {1.7f, 16, 0}, 1.25f, 0.9f},
                     {{1.7f, 16, 0}, {2.4f, 35.5f, 0}, 0.9f, 0.5f},
                     {{1.6f, 20, 0}, {-7, 27, 2.2f}, 0.45f, 0.25f},
                     {{2, 22, 0}, {9, 29, -1.8f}, 0.45f, 0.25f}}};
        case TreeKind::Bush:
            return {{{{0, -0.3f, 0}, 5.2f, 4.3f}, {{5, -0.3f, 1.2f}, 3.7f, 3.1f}, {{-4.3f, -0.3f, -1.4f}, 3.5f, 2.7f}},
                    {}};
        case TreeKind::Grove: break;
    }
    // A row on each side that grows from the ground, as a wood's edge has no trunks, and taller crowns between them.
    Shape grove;
    // Six crowns in each of the rows -1, 0 and 1. For i = 0 the sines are 0: row -1, 43.2 feet to
    // the left and 9 back, from 2 feet under the ground up to 17, with a radius of 11.5. The
    // middle row starts at 9 feet and reaches about 31.
    for (int i = 0; i < 18; ++i) {
        const int row = i / 6 - 1;
        const bool isTall = row == 0;
        const float across = float(i % 6) - (isTall ? 2.2f : 2.7f) + 0.3f * sine(float(i) * 2.1f);
        const float foot = isTall ? 9 : -2, top = (isTall ? 31.0f : 17.0f) + 4 * sine(float(i) * 1.7f);
        grove.shelves.push_back({{across * 16, foot, 9 * float(row) + 3 * sine(float(i) * 5)},
                                 11.5f + 2 * sine(float(i) * 2.7f),
                                 top - foot});
    }
    return grove;
}

// A shelf as a dome: rings of corners below its top, given as shares of its height and radius.
struct Dome {
    struct Ring {
        float height, radius;
    };
    int sides;
    std::vector<Ring> rings;
};

// Rings run from the hem upwards, and addDome relies on that order. More sides go to wide shelves,
// whose corners would show sooner. The grove is asked about only after the two finest levels, as
// treeMesh never builds one in them.
Dome domeOf(TreeDetail detail, bool isGrove, float radius) {
    if (detail == TreeDetail::Close)
        return {radius > 5 ? 20 : 14, {{0, 0.96f}, {0.17f, 1.01f}, {0.46f, 0.92f}, {0.78f, 0.68f}}};
    if (detail == TreeDetail::Near) return {radius > 7.2f ? 9 : 7, {{0, 1}, {0.40f, 0.95f}, {0.82f, 0.66f}}};
    if (isGrove) return {6, {{0, 1}, {0.55f, 0.90f}, {0.86f, 0.55f}}};  // tall crowns, which would look like gables
    return {6, {{0, 1}, {0.62f, 0.82f}}};
}

// Depends on the number of the shelf alone, so a shelf keeps its tone when the tree changes its
// level of detail. The first three get about 0.82, 0.52 and 0.15, so neighbours differ clearly.
float shelfTone(std::size_t shelf) { return 0.5f + 0.5f * sine(float(shelf) * 2.4f + 0.7f); }

class TreeBuilder {
public:
    TreeBuilder(TreeKind kind, TreeDetail detail)
        : shape(shapeOf(kind)), detail(detail), isGrove(kind == TreeKind::Grove), height(treeHeight(kind)) {
        for (std::size_t i = 0; i < shape.shelves.size(); ++i) {
            if (detail == TreeDetail::Card)
                addCard(shape.shelves[i], i);
            else
                addDome(shape.shelves[i], i);
        }
        // Relies on TreeDetail running from fine to coarse. Of the pine's four pieces, the two of
        // the trunk stay and the two boughs go.
        if (detail > TreeDetail::Near && shape.wood.size() > 2) shape.wood.resize(2);  // far away only the trunk shows
        constexpr int trunkSides[] = {9, 5, 3, 1};
        for (const Branch& branch : shape.wood) {
            if (detail == TreeDetail::Card)
                addFlatTrunk(branch);
            else
                addTrunk(branch, entryFor(detail, trunkSides));
        }
    }
    TreeMesh mesh;

private:
    // Corners have 16 bits, so a mesh may hold 65536 points at most; beyond that the number would
    // wrap without notice. The largest here, a close Plume, has 462.
    std::uint16_t add(const TreeVertex& vertex) {
        mesh.points.push_back(vertex);
        return std::uint16_t(mesh.points.size() - 1);
    }
    // Clockwise as seen from the front.
    void triangle(std::uint16_t a, std::uint16_t b, std::uint16_t c) {
        mesh.corners.insert(mesh.corners.end(), {a, b, c});
    }

    // Sets the points ring by ring, then one at the top and one beneath, and joins them. Each side
    // takes two triangles for each ring: a close dome of 20 sides and 4 rings has 82 points and
    // 160 triangles.
    void addDome(const Shelf& shelf, std::size_t number) {
        const bool isClose = detail == TreeDetail::Close;
        const Dome dome = domeOf(detail, isGrove, shelf.radius);
        const int sides = dome.sides, rings = int(dome.rings.size());
        const float shift = float(number) * 1.9f, tone = shelfTone(number);
        auto vertex = [&](int side, float up, float out) {
            const float turn = float(side) / float(sides) * 2 * pi;
            // Whole numbers of waves around the rim make it close on itself. The bulges, up to a
            // fifth of the radius, hang on the shelf's number and not on the detail, so the
            // outline stays much the same from level to level.
            const float rim = shelf.radius * (1 + 0.13f * sine(3 * turn + shift) + 0.07f * sine(5 * turn + shift * 2));
            // From close by, boughs stand out of the crown, and its hem hangs unevenly.
            const auto bough = [&](float at) {
                return isClose ? sine(7 * turn + shift * 3 + at * 4) + 0.6f * sine(9 * turn + shift + at * 9) : 0;
            };
            // The last factor lets the ups and downs fade towards the top, where the dome must
            // meet its single top point. At the hem they reach 0.08 of the height.
            const float radius = rim * out * (1 + 0.045f * bough(up)), high = up + 0.05f * bough(up + 1) * (1 - up);
            const Vec3 offset(cosine(turn + shift) * radius, high * shelf.height, sine(turn + shift) * radius);
            // As on an ellipsoid whose middle lies a little below the rim.
            Vec3 normal = engine::normalized(Vec3(offset.x / (shelf.radius * shelf.radius),
                                                  (offset.y + 0.12f * shelf.height) / (shelf.height * shelf.height),
                                                  offset.z / (shelf.radius * shelf.radius)));
            return leaf(shelf.middle + offset, normal, up, tone);
        };
        const int first = int(mesh.points.size());
        for (const Dome::Ring& ring : dome.rings)
            for (int side = 0; side < sides; ++side) add(vertex(side, ring.height, ring.radius));
        // The remainder brings the side after the last back to the first: with 6 sides, side 6 of
        // ring 1 is point first + 6.
        auto at = [&](int ring, int side) { return std::uint16_t(first + ring * sides + side % sides); };
        std::uint16_t top = add(leaf(shelf.middle + Vec3(0, shelf.height, 0), {0, 1, 0}, 1, tone));
        Vec3 below = shelf.middle + Vec3(0, 0.12f * shelf.height, 0);
        // Raised by 12% of the height, so the underside is slightly hollow. The negative height in
        // the shelf darkens it, and tells the shader for near trees that this point is no end of
        // the crown and must not fray.
        std::uint16_t under = add(leaf(below, {0, -1, 0}, -0.35f, tone));
        for (int side = 0; side < sides; ++side) {
            for (int ring = 0; ring + 1 < rings; ++ring) {
                triangle(at(ring, side), at(ring + 1, side), at(ring + 1, side + 1));
                triangle(at(ring, side), at(ring + 1, side + 1), at(ring, side + 1));
            }
            triangle(at(rings - 1, side), top, at(rings - 1, side + 1));
            // Runs the other way round than the outer triangles, as it is seen from below.
            triangle(at(0, side), at(0, side + 1), under);
        }
    }

    TreeVertex leaf(const Vec3& place, const Vec3& normal, float inShelf, float tone) const {
        return {place, normal, Vec2(0), inShelf, place.y / height, tone, 1};
    }

    // Even entries of `ring` lie at the lower end, odd ones at the upper. Both rings are level
    // even where the branch leans, so pieces that meet fit together. The ends stay open. All wood
    // has the tone 0.5, which the shader also uses as the time of the sway, so joined pieces move
    // as one.
    void addTrunk(const Branch& branch, int sides) {
        std::vector<std::uint16_t> ring;
        for (int side = 0; side < sides; ++side) {
            float turn = float(side) / float(sides) * 2 * pi;
            Vec3 out(cosine(turn), 0, sine(turn));
            ring.push_back(add({branch.from + out * branch.width, out, Vec2(0), 0, branch.from.y / height, 0.5f, 0}));
            ring.push_back(add({branch.to + out * branch.widthAbove, out, Vec2(0), 1, branch.to.y / height, 0.5f, 0}));
        }
        for (std::size_t side = 0; side < std::size_t(sides); ++side) {
            std::size_t next = (side + 1) % std::size_t(sides);
            triangle(ring[side * 2], ring[side * 2 + 1], ring[next * 2 + 1]);
            triangle(ring[side * 2], ring[next * 2 + 1], ring[next * 2]);
        }
    }

    // All points share the middle of the shelf as their place; only `corner` tells them apart, and
    // the shader spreads them from there. The arc takes three triangles, the bottom the fourth.
    void addCard(const Shelf& shelf, std::size_t number) {
        // Half an ellipse in four triangles, from left over the top to the right.
        constexpr float turns[] = {180, 138, 96, 52, 0};
        const float tone = shelfTone(number), shift = 0.08f * sine(float(number) * 2.2f);
        auto vertex = [&](float right, float up) {
            Vec3 normal(right * 0.8f, up * 1.15f - 0.1f, 0);
            // Near the top the other two parts alone are longer than 1: at (0, 1) the upward one
            // is 1.05. The lower limit keeps the root real and the normal leaning a little towards
            // the eye.
            normal.z = std::sqrt(std::max(1 - normal.x * normal.x - normal.y * normal.y, 0.05f));
            return add({shelf.middle,
                        normal,
                        {right * shelf.radius, up * shelf.height},
                        up,
                        (shelf.middle.y + up * shelf.height) / height,
                        tone,
                        1});
        };
        std::uint16_t first = vertex(-1, 0), last = first;
        for (int i = 1; i < 5; ++i) {
            float turn = turns[i] * engine::degrees;
            std::uint16_t next = vertex(cosine(turn) * (1 + shift), sine(turn));
            if (i > 1) triangle(first, last, next);
            last = next;
        }
        if (isGrove) return;  // that of its crowns is never seen
        // A slightly drawn-in bottom keeps the row of far trees from looking cut with a ruler.
        triangle(first, last, vertex(0.1f + shift, -0.08f));
    }

    void addFlatTrunk(const Branch& branch) {
        std::uint16_t corner[4];
        int i = 0;
        // Gives lower left, lower right, upper left, upper right, the order the two triangles
        // count on. The normals lean apart, so the flat piece is shaded as if it were round.
        for (const auto& [place, width] : {std::pair{branch.from, branch.width}, {branch.to, branch.widthAbove}})
            for (float side : {-1.0f, 1.0f})
                corner[i++] = add({place, {side * 0.7f, 0, 0.7f}, {side * width, 0}, 0, place.y / height, 0.5f, 0});
        triangle(corner[0], corner[2], corner[3]);
        triangle(corner[0], corner[3], corner[1]);
    }

    Shape shape;
    TreeDetail detail;
    bool isGrove;
    float height;
};

}

// A grove has no finer level than Middle: asked for Close or Near it gives the same mesh as for
// Middle, while Card stays Card.
TreeMesh treeMesh(TreeKind kind, TreeDetail detail) {
    return TreeBuilder(kind, kind == TreeKind::Grove ? std::max(detail, TreeDetail::Middle) : detail).mesh;
}

// The top of the highest shelf of each kind: 29.5 + 8.5 = 38 for Lime, -0.3 + 4.3 = 4 for Bush.
// Heights in the tree are divided by this, so a shape that outgrows its entry would pass 1 at its
// top and sway and shade too strongly.
float treeHeight(TreeKind kind) {
    constexpr float heights[] = {38, 54, 42, 4, 35};
    return entryFor(kind, heights);
}

// Rough reach of the crown from the foot, in feet, not a strict bound. The pine's shelf at (10,
// -2) with a radius of 7.8 comes to 18 before its rim is made uneven.
float treeRadius(TreeKind kind) {
    constexpr float radii[] = {14, 7, 18, 8, 55};
    return entryFor(kind, radii);
}

}
