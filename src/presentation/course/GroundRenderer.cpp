/*
 * Cuts a hole's ground mesh into tiles and draws those that a view sees. The constructor is given
 * no device: it packs vertices, turns picture layers into half floats and sorts tiles by the
 * surfaces near them. `upload` then hands this to the device over several frames and empties its
 * own copies, so it can run only once and must come before drawing, which needs the mesh and
 * programs it makes. All drawing goes through `visit`, which picks the tiles: `draw` chooses a
 * shader for each, while `drawAgain` and `drawNow` put the caller's shader on the same triangles.
 */
#include "presentation/course/GroundRenderer.h"

#include <glm/gtc/packing.hpp>

#include "engine/math/Functions.h"
#include "engine/object/LoadedThing.h"
#include "engine/picture/SceneShader.h"

namespace Game {

// The fragment shader fades its blades to nothing at this same number, so a tile that changes
// between the programs with and without NEAR shows no jump. Change both together.
static constexpr float bladesUntil = 0.098f;  // feet that a pixel covers: 3 cm, as the shader has it

// Weaves four layers into one RGBA picture, row by row along x: layer c of point (x, z) lands at
// (z * size + x) * 4 + c. The order of `layers` thus decides which channel the shader finds each
// one in.
static std::vector<std::uint16_t> layerPoints(const GroundPicture& picture,
                                              std::array<GroundPicture::Layer, 4> layers) {
    std::vector<std::uint16_t> points;
    // Multiplied as size_t, since the product could outgrow an int on a large picture.
    points.reserve(std::size_t(picture.size) * std::size_t(picture.size) * 4);
    for (int z = 0; z < picture.size; ++z)
        for (int x = 0; x < picture.size; ++x)
            for (auto layer : layers) points.push_back(glm::packHalf1x16(picture.at(layer, x, z)));
    return points;
}

// One picture's rows, as many in a frame as it has time for.
static Routine uploadRows(TexturePointer texture, std::vector<std::uint16_t>* halves) {
    // A point takes 8 bytes, four half floats. At a width of 1024 a row has 8192 bytes, so 128
    // rows go up in a frame. A row of more than 1 MiB would give 0 rows and a loop that never
    // advances, hence the least of 1. The vector behind `halves` must outlive the routine, which
    // reads it again after each pause.
    constexpr int bytesAtOnce = 1 << 20;
    const int width = texture->width(), rows = std::max(bytesAtOnce / (width * 8), 1);
    for (int row = 0; row < texture->height(); row += rows) {
        // The last strip may be shorter: 300 rows in strips of 128 go as 128, 128 and 44.
        texture->write(0, row, width, std::min(rows, texture->height() - row),
                       &(*halves)[std::size_t(row) * std::size_t(width) * 4]);
        co_await nextFrame();
    }
    *halves = {};
}

// Does the slow work ahead of `upload`: packing, boxes, kinds of tiles and half floats. The values
// set here are plain numbers; textures join them in `upload`.
GroundRenderer::GroundRenderer(const HoleScene& scene)
    : isUsualDay(scene.day.isUsual()),
      indices(scene.ground.corners),
      layerSize(scene.picture.size),
      groves(scene),
      green(scene.picture) {
    const Mesh& ground = scene.ground;
    for (std::size_t i = 0; i < ground.points.size(); ++i) {
        // A normal shrinks to a signed byte for each axis, and the cast drops the fraction: 0.5
        // becomes 63. The fourth byte is padding that keeps `way` at offset 16, where `upload`
        // tells the device to look for it.
        Vec3 normal = ground.normals[i] * 127.0f;
        vertices.push_back({ground.points[i],
                            {std::int8_t(normal.x), std::int8_t(normal.y), std::int8_t(normal.z), 0},
                            ground.secondCoordinates[i]});
    }
    // Each part of the mesh becomes a tile, a run of `count` indices from `first`. The box starts
    // inside out, so that its first corner sets both ends; a part without corners would stay that
    // way and touch nothing.
    for (const auto& part : ground.parts) {
        Tile tile{Vec3(1e9f), Vec3(-1e9f), int(part.first), int(part.count)};
        for (std::uint32_t i = part.first; i < part.first + part.count; ++i) {
            tile.low = glm::min(tile.low, ground.points[ground.corners[i]]);
            tile.high = glm::max(tile.high, ground.points[ground.corners[i]]);
        }
        // Needs the finished box, so it comes after the loop over the corners.
        tile.kind = kindOf(tile, scene);
        tiles.push_back(tile);
    }
    const GroundPicture& layers = scene.picture;
    using Layer = GroundPicture::Layer;
    // The shader unpacks these by channel: x, y, z, w are fairway, green, bunker and water here,
    // then tee, path and the two slopes below. Reordering a list means changing `readPlace` as
    // well.
    outlines = layerPoints(layers, {Layer::Fairway, Layer::Green, Layer::Bunker, Layer::Water});
    slopes = layerPoints(layers, {Layer::Tee, Layer::Path, Layer::SlopeX, Layer::SlopeZ});
    values.set("greenSquare", green.square);
    // `makePrograms` reads this back to decide on FELT, so it has to be set before `upload`.
    if (scene.rails) values.set("rails", *scene.rails);
    // The shader turns its stripes by this pair; 0 degrees gives (1, 0), which turns nothing.
    const float turn = scene.day.stripes * degrees;
    values.set("mower", Vec2(cosine(turn), sine(turn)));
    // The third number turns feet into a share of the picture: 512 points of 2 feet make a side of
    // 1024, so a place 256 feet from the corner lies at 0.25.
    values.set("square",
               Vec4(layers.cornerX, layers.cornerZ, 1 / (layers.cell * float(layers.size)), float(layers.size)));
}

// Finds the plainest shader that still has every surface found near the tile. Laid wins over mown
// and mown over wild, because LAID programs are built with MOWN too. Only every fourth point is
// read; as the layers hold feet to an outline, a point also notices surfaces that lie between it
// and the next, up to `reach` away.
GroundRenderer::Tile::Kind GroundRenderer::kindOf(const Tile& tile, const HoleScene& scene) {
    constexpr float reach = 20;    // feet: outlines are soft from afar
    constexpr float steep = 0.6f;  // feet up for each foot: beyond, rock begins
    constexpr int step = 4;        // points
    const GroundPicture& picture = scene.picture;
    const float side = picture.cell * float(picture.size);
    const Vec2 corner(picture.cornerX, picture.cornerZ), low = Vec2(tile.low.x, tile.low.z) - corner,
                                                         high = Vec2(tile.high.x, tile.high.z) - corner;
    // Tiles beyond the picture, or reaching no more than one cell into it, have no outlines to
    // read.
    if (low.x >= side - picture.cell || low.y >= side - picture.cell || high.x <= picture.cell ||
        high.y <= picture.cell)
        return Tile::Kind::outer;
    // A tile may hang over the picture's edge; the clamp keeps its points within the rows that
    // exist.
    const auto pointAt = [&](float feet) { return std::clamp(int(feet / picture.cell), 0, picture.size - 1); };
    auto kind = Tile::Kind::wild;
    for (int z = pointAt(low.y); z <= pointAt(high.y); z += step)
        for (int x = pointAt(low.x); x <= pointAt(high.x); x += step) {
            const auto isNear = [&](GroundPicture::Layer layer) { return picture.at(layer, x, z) < reach; };
            // Rock shows in the shader where the normal's y falls below 0.80, a slope of 0.75.
            // Taking 0.6 as steep leaves a margin, since neither the wild nor the mown program
            // draws rock.
            const Vec2 slope(picture.at(GroundPicture::SlopeX, x, z), picture.at(GroundPicture::SlopeZ, x, z));
            if (isNear(GroundPicture::Bunker) || isNear(GroundPicture::Path) || glm::length(slope) > steep)
                return Tile::Kind::laid;
            // No return here: a later point may still make the tile laid.
            if (isNear(GroundPicture::Fairway) || isNear(GroundPicture::Green) || isNear(GroundPicture::Tee))
                kind = Tile::Kind::mown;
        }
    return kind;
}

// Builds two programs for each kind of tile, without and with NEAR, from the same pair of sources.
// What holds for the whole hole, FELT and USUAL_DAY, is decided once and added to all eight.
void GroundRenderer::makePrograms(GraphicsDevice& device) {
    const bool isFelt = values.get<Vec3>("rails") != Vec3(0);
    const std::string vertex = sceneShader(groundVertex), fragment = sceneShader(groundFragment);
    auto withKeywords = [&](std::vector<std::string> keywords) {
        if (isFelt) keywords.emplace_back("FELT");
        if (isUsualDay) keywords.emplace_back("USUAL_DAY");
        return device.program("ground", vertex, fragment, std::move(keywords));
    };
    // In the order of Tile::Kind, as `draw` uses the kind's number as the index.
    const std::vector<std::string> kinds[] = {{"OUTER"}, {}, {"MOWN"}, {"MOWN", "LAID"}};
    for (std::size_t kind = 0; kind < programs.size(); ++kind) {
        auto keywords = kinds[kind];
        programs[kind][0] = withKeywords(keywords);
        keywords.emplace_back("NEAR");
        programs[kind][1] = withKeywords(keywords);
    }
    // One program serves every kind of tile in the mirror, so it has to know all the surfaces of
    // play. Without USUAL_DAY it turns its stripes by `mower`, which is set on any day.
    mirrored = device.program("ground", vertex, fragment, {"MOWN", "LAID", "MIRROR"});
}

// Programs, mesh and groves go up in one step, the large layers strip by strip after it. The
// object must stay alive and in place until the routine ends, because it works on members across
// its pauses.
Routine GroundRenderer::upload(Scenery& scenery) {
    GraphicsDevice& device = scenery.device();
    makePrograms(device);
    // The offsets follow Vertex: the point at 0, the bytes of the normal at 12, `way` at 16.
    // Indices are 32 bits wide.
    mesh = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, vertices),
                             sizeof(Vertex),
                             {{0, 3, 0}, {1, 3, 12, VertexInput::Byte}, {2, 2, 16}}}},
                           device.buffer(GpuBuffer::Use::Indices, indices), Geometry::Index::Long);
    LoadedThing::isCalled(mesh.get(), "ground");
    vertices = {};
    indices = {};
    values.set("turf", grassTiles(scenery).turf);
    values.set("blades", grassTiles(scenery).blades);
    if (!groves.points.empty()) {
        constexpr int size = GroveShade::size;
        const auto shade = device.texture(Texture::Settings{size, size, PixelFormat::R8}, groves.points.data());
        LoadedThing::isCalled(shade.get(), "ground: shade of groves");
        values.set("groves", shade);
        values.set("land", groves.square);
        groves.points = {};
    }
    co_await nextFrame();

    struct Layers {
        const char* name;
        int size;  // points in a row
        std::vector<std::uint16_t>* points;
    };
    // Holds pointers to the members, so that `uploadRows` empties the members themselves and no
    // copy.
    const Layers all[] = {{"greenHeights", int(green.square.w), &green.points},
                          {"outlines", layerSize, &outlines},
                          {"slopes", layerSize, &slopes}};
    for (const Layers& layers : all) {
        if (layers.points->empty()) continue;  // the shaders read 0
        TexturePointer texture = device.texture(Texture::Settings{layers.size, layers.size, PixelFormat::Rgba16F});
        LoadedThing::isCalled(texture.get(), std::string("ground: ") + layers.name);
        // The texture gets its name before its rows arrive, so the ground is whole only when
        // `upload` has ended.
        values.set(layers.name, texture);
        co_await uploadRows(texture, layers.points);
    }
}

// Calls `call` for each tile whose box the view sees. A mirror also skips tiles wholly below
// height 0; of those that reach above it, the MIRROR shader discards the points under the water.
template <class F>
void GroundRenderer::visit(const View& view, F&& call) const {
    for (const Tile& tile : tiles) {
        if (view.purpose == View::Purpose::Mirror && tile.high.y < 0) continue;
        if (view.sees(tile.low, tile.high)) call(tile);
    }
}

// Passes nothing from `values`: what the shader needs beyond the triangles is up to the caller.
void GroundRenderer::drawNow(GraphicsDevice& device, const View& view, ShaderProgram& with,
                             const DrawState& state) const {
    visit(view, [&](const Tile& tile) { device.draw(*mesh, with, state, tile.first, tile.count); });
}

// Whole tiles count, so the box usually reaches beyond the square. If no tile touches it, the box
// comes back inside out, from 1e9 to -1e9, and the caller has to expect that.
std::pair<Vec3, Vec3> GroundRenderer::boxAround(Vec2 low, Vec2 high) const {
    Vec3 from(1e9f), to(-1e9f);
    for (const Tile& tile : tiles) {
        if (!tile.touches(low, high)) continue;
        from = glm::min(from, tile.low);
        to = glm::max(to, tile.high);
    }
    return {from, to};
}

// The items point to the mesh, the programs and `values`, so this object must outlive the drawing
// of the list.
void GroundRenderer::draw(const View& view, DrawList& list) {
    DrawItem item;
    item.queue = engine::Queue::solid + 100;  // after the trees, which hide much of it
    item.geometry = mesh.get();
    item.values[0] = &values;
    const bool isMirror = view.purpose == View::Purpose::Mirror;
    visit(view, [&](const Tile& tile) {
        // The point of the box closest to the eye: with x from 0 to 10 and the eye at 14, x is 10.
        // An eye within the box is its own nearest point, at distance 0. A pixel covers the least
        // ground there, so if blades are too fine at this point, they are too fine on the whole
        // tile.
        const Vec3 nearest = glm::clamp(view.eye, tile.low, tile.high);
        const bool hasBlades = view.pixelAt(nearest) < bladesUntil;
        item.program = (isMirror ? mirrored : programs[std::size_t(tile.kind)][hasBlades]).get();
        item.first = tile.first;
        item.count = tile.count;
        item.distance = glm::length(nearest - view.eye);
        list.add(item);
    });
}

// `decal` is a copy, so filling in mesh, scissor and triangles leaves the caller's item as it was.
void GroundRenderer::drawAgain(const View& view, const Vec3& low, const Vec3& high, DrawItem decal, DrawList& list) {
    decal.geometry = mesh.get();
    decal.state.scissor = view.around(low, high);  // a tile may fill the screen
    // Nothing of the box is on the screen. Without any scissor the tiles are still drawn, only not
    // cut.
    if (decal.state.scissor && (decal.state.scissor->width <= 0 || decal.state.scissor->height <= 0)) return;
    visit(view, [&](const Tile& tile) {
        // Compares x and z alone, so the box's height does not matter here. The return skips this
        // one tile, not the rest.
        if (!tile.touches({low.x, low.z}, {high.x, high.z})) return;
        decal.first = tile.first;
        decal.count = tile.count;
        list.add(decal);
    });
}

}
