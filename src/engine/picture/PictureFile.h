#pragma once
#include "engine/picture/Image.h"

namespace engine {

class Content;

// A picture of the content by its name there: "boards/wind" is pictures/boards/wind.png. An empty one where it is missing
// or damaged, which is told.
Image readPicture(const Content& content, const std::string& name);

}
