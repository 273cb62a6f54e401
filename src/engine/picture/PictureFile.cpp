/*
 * Reads a PNG of the content and decodes it; a missing file or a std::runtime_error is told with
 * its path and gives an empty Image.
 */
#include "engine/picture/PictureFile.h"

#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"

namespace engine {

Image readPicture(const Content& content, const std::string& name) {
    const std::string path = "pictures/" + name + ".png";
    try {
        if (const auto file = content.read(path)) return decodeImage(*file);
        tellContentMistake(path + ": is missing");
    } catch (const std::runtime_error& error) {
        tellContentMistake(path + ": " + error.what());
    }
    return {};
}

}
