/*
 * Takes random words from getentropy in stretches, so a span of 100 words needs two calls, 64 and
 * then 36, and an empty span none.
 */
#include "engine/random/SystemRandom.h"

#include <sys/random.h>

#include <stdexcept>

namespace engine {

void fillWithSystemRandom(std::span<std::uint32_t> words) {
    constexpr std::size_t mostAtOnce = 64;  // words: the system gives 256 bytes a call
    for (; !words.empty(); words = words.subspan(std::min(words.size(), mostAtOnce)))
        if (getentropy(words.data(), std::min(words.size(), mostAtOnce) * sizeof(std::uint32_t)) != 0)
            throw std::runtime_error("The system gives no random bytes.");
}

}
