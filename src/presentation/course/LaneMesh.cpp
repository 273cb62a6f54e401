/*
 * Builds the meshes of a mini golf lane and of a bumper post from coloured polygons. Joiner
 * collects points, normals, colours and triangles; its shapes all end in face or flat, which add
 * one polygon each and keep the three point arrays equally long. laneMesh runs a profile along
 * each edge of the lane, then lays the pads and pools; postMesh turns a profile round an upright
 * axis. Heights count from the felt at 0, so what lies on it is lifted by a small fraction of a
 * foot.
 */
#include "presentation/course/LaneMesh.h"

#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/picture/Material.h"

namespace Game {

namespace {

const Vec4 railWood = inLight(Color::rgb(0xB98457)), woodTop = inLight(Color::rgb(0xD3A274)),
           woodFoot = inLight(Color::rgb(0x8A5F46)), brassTop = inLight(Color::rgb(0xF0BE5C)),
           railBrass = inLight(Palette::brass), darkBrass = inLight(Color::rgb(0x9A6A22)),
           railCream = inLight(Palette::cream), shallowWater = inLight(Color::rgb(0x7FC4C9)),
           deepWater = inLight(Color::rgb(0x4F9FB4));

// A point, its normal and its colour share one index in `mesh`. Polygons share no points, so each
// keeps its own normals and colour, and neighbours meet in a hard edge.
class Joiner {
public:
    Mesh mesh;

    // Corners clockwise as seen from the front.
    void face(std::initializer_list<Vec3> corners, std::initializer_list<Vec3> normals, const Vec4& color) {
        const auto first = std::uint32_t(mesh.points.size());
        mesh.points.insert(mesh.points.end(), corners);
        mesh.normals.insert(mesh.normals.end(), normals);
        // Fills only the new places; the colours of earlier polygons stay. It must follow the
        // insert of the points, whose number it takes over.
        mesh.colors.resize(mesh.points.size(), color);
        // A fan from the first corner: four corners give 0 1 2 and 0 2 3. It fills the outline
        // rightly only if that is convex.
        for (std::uint32_t i = 2; i < corners.size(); ++i)
            mesh.corners.insert(mesh.corners.end(), {first, first + i - 1, first + i});
    }

    // What a border is like from the felt outwards: feet aside and up, and the colour from there to the next point.
    struct Rib {
        // The colour of the last rib goes unused, as no strip begins there.
        float aside, up;
        Vec4 color;
    };
    using Profile = std::vector<Rib>;

    // Sweeps the profile along one edge, with a strip for each pair of neighbouring ribs. The ends
    // move out along fromAside and toAside, not along the edge's own perpendicular, so two edges
    // that share such a direction at their corner meet without a gap.
    void border(const MiniGolfLane::Edge& edge, const Profile& profile, bool isOpenBefore, bool isOpenBehind) {
        const Vec2 way = normalized(edge.to - edge.from), aside(-way.y, way.x);
        auto at = [](Vec2 place, Vec2 out, const Rib& rib) {
            const Vec2 on = place + out * rib.aside;
            return Vec3(on.x, rib.up, on.y);
        };
        for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
            const Rib &a = profile[i], &b = profile[i + 1];
            // The normal is the strip's slope turned by a quarter. A level strip going outwards,
            // rise (1, 0), looks up; one going up, rise (0, 1), looks back at the felt; one going
            // down looks outwards. Neighbouring ribs must not coincide, or there is no direction
            // to normalize.
            const Vec2 rise = normalized(Vec2(b.aside - a.aside, b.up - a.up));
            const Vec3 normal(-rise.y * aside.x, rise.x, -rise.y * aside.y);
            face({at(edge.from, edge.fromAside, a), at(edge.from, edge.fromAside, b), at(edge.to, edge.toAside, b),
                  at(edge.to, edge.toAside, a)},
                 {normal, normal, normal, normal}, a.color);
        }
        const Vec3 ahead(way.x, 0, way.y);
        // Closes a cut end with a fan from the first rib. The two ends are seen from opposite
        // sides, so the cap at `from` lists its corners backwards to stay clockwise.
        for (std::size_t i = 1; i + 1 < profile.size(); ++i) {
            const Rib &a = profile[0], &b = profile[i], &c = profile[i + 1];
            if (isOpenBehind)
                face({at(edge.to, edge.toAside, a), at(edge.to, edge.toAside, b), at(edge.to, edge.toAside, c)},
                     {ahead, ahead, ahead}, railWood);
            if (isOpenBefore)
                face({at(edge.from, edge.fromAside, c), at(edge.from, edge.fromAside, b),
                      at(edge.from, edge.fromAside, a)},
                     {-ahead, -ahead, -ahead}, railWood);
        }
    }

    void flat(const std::vector<Vec2>& corners, float height, const Vec4& color) {  // clockwise, as seen from above
        const auto first = std::uint32_t(mesh.points.size());
        for (Vec2 corner : corners) mesh.points.push_back({corner.x, height, corner.y});
        mesh.normals.resize(mesh.points.size(), up);
        mesh.colors.resize(mesh.points.size(), color);
        for (std::uint32_t i = 2; i < corners.size(); ++i)
            mesh.corners.insert(mesh.corners.end(), {first, first + i - 1, first + i});
    }

    // Three arrows on a plate; diamonds on one that pushes any way.
    void pad(const MiniGolfLane::Pad& pad) {
        constexpr float wide = MiniGolfLane::Pad::width / 2, length = MiniGolfLane::Pad::length, overFelt = 0.012f;
        // Turn 0 looks along z and 90 along x; `aside` is to the right of it.
        const Vec2 ahead(sine(pad.turn * degrees), cosine(pad.turn * degrees)), aside(ahead.y, -ahead.x);
        auto at = [&](float x, float z) { return Vec2(pad.x, pad.z) + aside * x + ahead * z; };
        auto plate = [&](float x, float z) { return std::vector{at(-x, -z), at(-x, z), at(x, z), at(x, -z)}; };
        // Each layer lies 0.003 feet over the one below, since faces at one height would flicker
        // through each other.
        flat(plate(wide, length / 2), overFelt, darkBrass);
        flat(plate(wide - 0.05f, length / 2 - 0.05f), overFelt + 0.003f, railBrass);
        if (pad.isForAnyWay) {
            float height = overFelt + 0.003f;
            // The height grows before each diamond is laid: 0.018, 0.021, 0.024, so the smaller
            // ones lie on top.
            for (auto& [size, color] : {std::pair(0.48f, railCream), {0.34f, railBrass}, {0.18f, railCream}})
                flat({at(0, -size), at(-size, 0), at(0, size), at(size, 0)}, height += 0.003f, color);
            return;
        }
        // The arrows begin at -0.52, -0.18 and 0.16, and the last tip is at 0.16 + 0.2 + 0.16 =
        // 0.52, so the three sit evenly about the pad's middle.
        constexpr float thick = 0.16f, rise = 0.2f, from = -0.52f, apart = 0.34f;
        for (int arrow = 0; arrow < 3; ++arrow) {
            const float z = from + apart * float(arrow);
            for (float side : {-1.0f, 1.0f}) {
                std::vector half{at(0, z + rise), at(0, z + rise + thick), at(side * (wide - 0.14f), z + thick),
                                 at(side * (wide - 0.14f), z)};
                // Mirrored to the left, the corners run the wrong way round; reversed, they are
                // clockwise again, as flat needs them.
                if (side < 0) std::ranges::reverse(half);
                flat(half, overFelt + 0.006f, railCream);
            }
        }
    }

    // A rim of cream, and water that grows lighter towards it.
    void pool(const MiniGolfLane::Pool& pool) {
        constexpr float rim = 0.07f, overFelt = 0.014f, shore = 0.16f;
        auto grown = [&](float by) {
            // Only the size of a copy changes, so outer[i] is the partner of inner[i]. A negative
            // `by` shrinks the pool.
            MiniGolfLane::Pool larger = pool;
            larger.width += 2 * by, larger.length += 2 * by;
            return larger.corners();
        };
        const auto inner = pool.corners(), outer = grown(rim);
        for (std::size_t i = 0; i < inner.size(); ++i) {
            const std::size_t next = (i + 1) % inner.size();
            flat({outer[i], outer[next], inner[next], inner[i]}, overFelt, railCream);
            // With corners clockwise from above this points into the pool: from (0, 0) to (0, 1)
            // it is (1, 0). The walls are seen from over the water, so they face inwards.
            const Vec2 a = inner[i], b = inner[next], in = normalized(Vec2(b.y - a.y, a.x - b.x));
            const Vec3 normal(in.x, 0, in.y);
            face({{a.x, overFelt, a.y}, {b.x, overFelt, b.y}, {b.x, -0.2f, b.y}, {a.x, -0.2f, a.y}},
                 {normal, normal, normal, normal}, woodFoot);
        }
        flat(inner, -MiniGolfLane::Pool::depth, shallowWater);
        // A second sheet just above the first and 0.16 feet smaller on each side, which leaves the
        // lighter water as a strip along the shore.
        flat(grown(-shore), -MiniGolfLane::Pool::depth + 0.004f, deepWater);
    }

    // Turned on a lathe: from the foot up.
    void turn(Vec2 middle, float radius, const Profile& profile) {
        constexpr int sides = 28;
        auto out = [](int side) {
            const float angle = 2 * pi * float(side) / sides;
            return Vec3(sine(angle), 0, cosine(angle));
        };
        for (std::size_t i = 0; i + 1 < profile.size(); ++i) {
            const Rib &a = profile[i], &b = profile[i + 1];
            const Vec2 rise = normalized(Vec2((b.aside - a.aside) * radius, b.up - a.up));
            for (int side = 0; side < sides; ++side) {
                // Sides are counted clockwise from above; seen from outside, the next one is on
                // the left.
                const Vec3 right = out(side), left = out(side + 1), foot(middle.x, 0, middle.y);
                auto at = [&](const Vec3& way, const Rib& rib) {
                    return foot + way * (rib.aside * radius) + up * rib.up;
                };
                // Each side has the normal of its own direction, so light runs smoothly round the
                // post but breaks from band to band. Where the profile narrows, rise.x is negative
                // and the normal leans upwards.
                const Vec3 normalLeft = left * rise.y - up * rise.x, normalRight = right * rise.y - up * rise.x;
                face({at(left, a), at(left, b), at(right, b), at(right, a)},
                     {normalLeft, normalLeft, normalRight, normalRight}, a.color);
            }
        }
    }
};

}

// The edges must follow one another round the lane, because the neighbours of an edge are taken to
// be those before and after it in the list.
Mesh laneMesh(const MiniGolfLane& lane) {
    using Side = MiniGolfLane::Side;
    // `foot` is 0.1 feet below the lawn, and rail and bank begin a little below the felt, so that
    // no gap shows on either side.
    constexpr float wide = MiniGolfLane::railWidth, high = MiniGolfLane::railHeight,
                    foot = -MiniGolfLane::overLawn - 0.1f, edge = 0.035f;
    const Joiner::Profile rail{{0, -0.02f, railWood},        {0, high - edge, woodTop},     {edge, high, woodTop},
                               {wide - edge, high, woodTop}, {wide, high - edge, woodFoot}, {wide, foot, railWood}};
    // The added ribs lie on the straight stretches of the rail's shape: they change the colour
    // there, not the form.
    const Joiner::Profile bank{{0, -0.02f, railWood},         {0, 0.06f, railCream},
                               {0, 0.22f, railWood},          {0, high - edge, woodTop},
                               {edge, high, woodTop},         {0.1f, high, brassTop},
                               {wide - 0.1f, high, woodTop},  {wide - edge, high, woodTop},
                               {wide, high - edge, woodFoot}, {wide, foot, railWood}};
    const Joiner::Profile sill{{0, 0.004f, woodTop}, {wide, 0.004f, woodFoot}, {wide, foot, railWood}};
    Joiner joiner;
    const auto edges = lane.edges();
    for (std::size_t i = 0; i < edges.size(); ++i) {
        const Side side = edges[i].side;
        // Only a rail or bank beside an open side shows its cut end. A sill gets no cap.
        auto isOpen = [&](std::size_t other) { return side != Side::Open && edges[other].side == Side::Open; };
        // The size is added before 1 is taken away, so the unsigned index can't fall below 0: edge
        // 0 of 4 has edge 3 before it.
        joiner.border(edges[i],
                      side == Side::Rail   ? rail
                      : side == Side::Bank ? bank
                                           : sill,
                      isOpen((i + edges.size() - 1) % edges.size()), isOpen((i + 1) % edges.size()));
    }
    for (const auto& pad : lane.pads) joiner.pad(pad);
    for (const auto& pool : lane.pools) joiner.pool(pool);
    joiner.mesh.measure();
    // A member is not moved by itself on return; without std::move the arrays would be copied.
    return std::move(joiner.mesh);
}

// With a ring of rubber where the ball meets it.
Mesh postMesh(float radius) {
    Joiner joiner;
    // The ribs at 1 are the widest, from 0.1 to 0.17 feet up, so the post is as wide as the given
    // radius there. The last rib, at 0, closes the top.
    joiner.turn({}, radius,
                {{0.95f, -0.02f, darkBrass},
                 {0.95f, 0.03f, darkBrass},
                 {0.62f, 0.05f, railBrass},
                 {0.62f, 0.07f, railCream},
                 {1, 0.1f, railCream},
                 {1, 0.17f, railCream},
                 {0.62f, 0.2f, railBrass},
                 {0.56f, 0.44f, brassTop},
                 {0.72f, 0.46f, railBrass},
                 {0.74f, 0.52f, brassTop},
                 {0.56f, 0.59f, brassTop},
                 {0, 0.63f, brassTop}});
    joiner.mesh.measure();
    return std::move(joiner.mesh);
}

}
