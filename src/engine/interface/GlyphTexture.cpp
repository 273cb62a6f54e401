/*
 * Keeps a one-channel texture in step with the glyph atlas, made at the first request and then
 * written only in the rows that `takeChanges` reports.
 */
#include "engine/interface/GlyphTexture.h"

#include "engine/object/LoadedThing.h"
#include "engine/world/World.h"

namespace engine {

GlyphTexture::GlyphTexture(World& world) : atlas(world.part<GlyphAtlas>()) {}

const TexturePointer& GlyphTexture::get(GraphicsDevice& device) {
    constexpr int side = GlyphAtlas::side;
    GlyphAtlas::Rows rows = atlas.takeChanges();
    if (!texture) {
        texture = device.texture(Texture::Settings{.width = side, .height = side, .format = PixelFormat::R8}, nullptr);
        LoadedThing::isCalled(texture.get(), "letters");
        // A new texture starts without data, so the whole atlas goes in, whatever changed.
        rows = {0, side};
    }
    if (rows.first < rows.end)
        texture->write(0, rows.first, side, rows.end - rows.first, &atlas.pixels()[std::size_t(rows.first) * side]);
    return texture;
}

}
