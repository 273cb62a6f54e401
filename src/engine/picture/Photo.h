#pragma once
#include "engine/picture/Image.h"

namespace engine {

// Reads the player's own pictures: HEIC and WebP as well as what `decodeImage` reads, which is enough for all that
// others send. WebP and JPEG come as they were stored, and `photoOrientation` tells how they were held; HEIC comes
// upright. Throws std::runtime_error like `decodeImage`.
Image decodePhoto(std::string_view data, int mostPixels);

}
