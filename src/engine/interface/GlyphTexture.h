#pragma once
#include "engine/picture/GraphicsDevice.h"
#include "engine/text/GlyphAtlas.h"

namespace engine {

class World;

// The glyphs as the graphics system has them (`world.part<GlyphTexture>()`).
class GlyphTexture {
public:
    explicit GlyphTexture(World& world);
    const TexturePointer& get(GraphicsDevice& device);  // with everything that was drawn so far

private:
    GlyphAtlas& atlas;
    TexturePointer texture;
};

}
