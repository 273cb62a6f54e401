/*
 * Decides whether the bytes of an upload are a picture to accept, by length and first bytes before
 * anything is decoded, and turns stored base64 back into a reply.
 */
#include "server/SentPictures.h"

#include "core/tasks/ZipUtils.h"
#include "engine/picture/Image.h"
#include "server/CommandAsked.h"

namespace Game {

bool canBeShown(std::string_view bytes) {
    constexpr std::string_view pngBegins = "\x89PNG\r\n\x1a\n";
    constexpr int longestSide = 256;  // points; few bytes may hold many, and each game that shows them unpacks them
    if (bytes.size() > largestPicture || !bytes.starts_with(pngBegins)) return false;
    try {
        const engine::Image size = engine::decodeImageSize(bytes);
        return std::max(size.width, size.height) <= longestSide;
    } catch (const std::runtime_error&) {
        return false;
    }
}

std::string nameOfPicture(std::string_view path) {
    // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole name stays. The name then
    // ends at its first dot.
    path.remove_prefix(path.rfind('/') + 1);
    return std::string(path.substr(0, path.find('.')));
}

engine::HttpResponse answerWithPicture(const std::string& base64) {
    if (base64.empty()) return {.status = 404};
    return {.status = 200, .headers = {{"Content-Type", "image/png"}}, .body = ZipUtils::decodeStringToBytes(base64)};
}

}
