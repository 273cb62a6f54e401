#include "server/CommandAsked.h"

#include <algorithm>
#include <utility>

namespace Game {

static constexpr std::size_t kilobyte = 1 << 10, megabyte = 1 << 20;

std::size_t mostBytesOf(std::string_view name) {
    constexpr std::pair<std::string_view, std::size_t> largeOnes[] = {
        // contains shots
        {"ProcessUserMatchActionCommand", 2 * megabyte},  // all shots of a resident on one hole
        // Mostly 18 KB, and 80 KB if a finger moves for the whole of its 40 seconds. Players keep many of them.
        {"SaveReplayShotCommand", 200 * kilobyte},
        {"SpectatorStreamMessage", megabyte},
        {"TakeLuckyShotCommand", megabyte},
        {"TakeMiniGameShotCommand", megabyte},
        // contains a picture, as text
        {"CreateGuildCommand", largestPicture * 4 / 3 + 32 * kilobyte},
        {"ModifyGuildSettingsCommand", largestPicture * 4 / 3 + 32 * kilobyte},
        {"UpdateUserProfileImageCommand", largestPicture * 4 / 3 + 32 * kilobyte},
    };
    const auto* found = std::ranges::find(largeOnes, name, &std::pair<std::string_view, std::size_t>::first);
    return found == std::end(largeOnes) ? 32 * kilobyte : found->second;
}

}
