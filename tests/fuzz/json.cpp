// A document of any content is read the same way again once it was written, or refused with a JsonError.
#include "engine/describe/Json.h"
#include "models/GlobalGameData.h"
#include "models/SidebandData.h"

using namespace engine;

template <class T>
static void goRound(std::string_view text) {
    try {
        std::string written = writeJson(readJson<T>(text));
        if (writeJson(readJson<T>(written)) != written) std::abort();
    } catch (const JsonError&) {
    }
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    goRound<Json>(text);
    goRound<Game::SidebandData>(text);
    return 0;
}
