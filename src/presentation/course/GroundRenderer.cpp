#include "presentation/course/GroundRenderer.h"

#include "engine/picture/SceneShader.h"
#include "presentation/course/GroundShader.h"

namespace Game {

using namespace engine;

namespace {

struct GroundVertex {
    Vec3 point;
    std::int8_t normal[4];
    Vec2 way;
};

TexturePointer layerTexture(GraphicsDevice& device, const GroundPicture& picture, std::array<GroundPicture::Layer, 4> layers) {
    std::vector<float> values;
    values.reserve(std::size_t(picture.size) * std::size_t(picture.size) * 4);
    for (int z = 0; z < picture.size; ++z)
        for (int x = 0; x < picture.size; ++x)
            for (auto layer : layers) values.push_back(picture.at(layer, x, z));
    return device.texture(Texture::Settings{picture.size, picture.size, PixelFormat::Rgba16F}, values.data());
}

TexturePointer makeTurf(Scenery& scenery) {
    constexpr int size = 1024;
    GraphicsDevice& device = scenery.device();
    auto target = device.target(device.texture(Texture::Settings{size, size, PixelFormat::Rgba8, Filter::Mipmaps, Wrap::Repeat}));
    auto program = device.program("turf", sceneShader(turfVertex), sceneShader(turfFragment));
    View whole = View::flat(Vec3(0), Quat(1, 0, 0, 0), 1, size, size, 0, 1);
    scenery.writeFrame(whole);
    program->set("noise", scenery.noise());
    device.drawTo(target.get());
    device.draw(scenery.wholePicture(), *program, {}, 0, 3);
    target->color()->buildMipmaps();
    return target->color();
}

}

GroundRenderer::GroundRenderer(Scenery& scenery, const HoleScene& scene) {
    GraphicsDevice& device = scenery.device();
    program = device.program("ground", sceneShader(groundVertex), sceneShader(groundFragment));
    mirrored = device.program("ground", sceneShader(groundVertex), sceneShader(groundFragment), {"MIRROR"});

    const Mesh& ground = scene.ground;
    std::vector<GroundVertex> points;
    for (std::size_t i = 0; i < ground.points.size(); ++i) {
        Vec3 normal = ground.normals[i] * 127.0f;
        points.push_back({ground.points[i], {std::int8_t(normal.x), std::int8_t(normal.y), std::int8_t(normal.z), 0},
                          ground.secondCoordinates[i]});
    }
    mesh = device.geometry({{device.buffer(GpuBuffer::Use::Vertices, points), sizeof(GroundVertex),
                             {{0, 3, 0}, {1, 3, 12, VertexInput::Byte}, {2, 2, 16}}}},
                           device.buffer(GpuBuffer::Use::Indices, ground.corners), Geometry::Index::Long);
    corners = int(ground.corners.size());
    for (const auto& part : ground.parts) {
        Tile tile{Vec3(1e9f), Vec3(-1e9f), int(part.first), int(part.count)};
        for (std::uint32_t i = part.first; i < part.first + part.count; ++i) {
            tile.low = glm::min(tile.low, ground.points[ground.corners[i]]);
            tile.high = glm::max(tile.high, ground.points[ground.corners[i]]);
        }
        tiles.push_back(tile);
    }

    const GroundPicture& layers = scene.picture;
    using Layer = GroundPicture::Layer;
    values.set("outlines", layerTexture(device, layers, {Layer::Fairway, Layer::Green, Layer::Bunker, Layer::Water}));
    values.set("slopes", layerTexture(device, layers, {Layer::Tee, Layer::Path, Layer::SlopeX, Layer::SlopeZ}));
    values.set("turf", makeTurf(scenery));
    values.set("square", Vec4(layers.cornerX, layers.cornerZ, 1 / (layers.cell * float(layers.size)), float(layers.size)));
}

template <class F>
void GroundRenderer::visit(const View& view, F&& call) const {
    for (const Tile& tile : tiles) {
        if (view.purpose == View::Purpose::Mirror && tile.high.y < 0) continue;
        if (view.sees(tile.low, tile.high)) call(tile);
    }
}

void GroundRenderer::draw(const View& view, DrawList& list) {
    DrawItem item;
    item.queue = Queue::solid + 100;  // after the trees, which hide much of it
    item.geometry = mesh.get();
    item.program = view.purpose == View::Purpose::Mirror ? mirrored.get() : program.get();
    item.values[0] = &values;
    visit(view, [&](const Tile& tile) {
        item.first = tile.first;
        item.count = tile.count;
        item.distance = glm::length(glm::clamp(view.eye, tile.low, tile.high) - view.eye);
        list.add(item);
    });
}

void GroundRenderer::drawAgain(const View& view, const Vec3& low, const Vec3& high, DrawItem decal, DrawList& list) {
    decal.geometry = mesh.get();
    decal.state.scissor = view.around(low, high);  // a tile may fill the screen
    if (decal.state.scissor && (decal.state.scissor->width <= 0 || decal.state.scissor->height <= 0)) return;
    visit(view, [&](const Tile& tile) {
        if (tile.high.x < low.x || tile.high.z < low.z || tile.low.x > high.x || tile.low.z > high.z) return;
        decal.first = tile.first;
        decal.count = tile.count;
        list.add(decal);
    });
}

}
