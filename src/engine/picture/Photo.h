#pragma once
#include "engine/picture/Image.h"

namespace engine {

// A camera writes its picture as the sensor saw it, and beside it how it was held: the Exif orientation, 1 to 8. 1 is
// upright; so is a file that does not say.
int photoOrientation(std::string_view jpeg);
Image turnedUpright(Image photo, int orientation);

}
