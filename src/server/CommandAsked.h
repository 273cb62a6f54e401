#pragma once
#include <cstddef>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Game {

// Told before a command or a message of a player is taken, the login included. A page that throws a ServerRefusal keeps
// the player out, such as one who is suspended.
//     server.hear<CommandAsked>([](ServerCall& call, const CommandAsked& asked) { throw KeptOut("..."); });
struct CommandAsked {
    std::string_view name;  // "UserLoginCommand"
};

// Of a picture that a player uploads, in bytes: 256 points in each direction, as badly compressed as can be.
constexpr std::size_t largestPicture = 4 * 256 * 256 + 4096;

// The most bytes that an honest client needs for the parameters of this command, or for this message.
std::size_t mostBytesOf(std::string_view name);

// Removes repeated ids from a client's question and keeps their order. Our own client never asks for more than this
// number at a time.
inline constexpr std::size_t mostAskedAtOnce = 250;

template <class Ids>
std::vector<std::string> once(const Ids& ids, std::size_t most = mostAskedAtOnce) {
    std::vector<std::string> all;
    std::set<std::string_view> known;
    for (auto& id : ids)
        if (all.size() < most && known.insert(id).second) all.push_back(id);
    return all;
}

}
