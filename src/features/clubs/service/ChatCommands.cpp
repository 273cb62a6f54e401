/*
 * Counts a player's recent messages against each rule's window, and remembers a message only if no
 * rule stops it, so refused attempts do not prolong the wait.
 */
#include "features/clubs/service/ChatCommands.h"

#include <algorithm>
#include <functional>

namespace Game {

bool ChatPace::isTooMuch(const std::vector<AntiSpamParams>& rules, Instant now, Duration delays) {
    auto isWithin = [=](int window) {
        return [=](Instant when) { return now - when <= std::chrono::seconds(window) - delays; };
    };
    // Older times are dropped for good, so the last rule must have the longest window.
    if (!rules.empty()) std::erase_if(sent, std::not_fn(isWithin(rules.back().durationInSecs)));
    for (auto& rule : rules)
        if (std::ranges::count_if(sent, isWithin(rule.durationInSecs)) >= rule.maxAllowed) return true;
    sent.push_back(now);
    return false;
}

}
