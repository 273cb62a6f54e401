#pragma once
#include "engine/time/Time.h"
#include "models/GameDataRecords.h"

namespace Game {

// The rule against spam, for one player: at most so many messages in so many seconds. The game applies the rule to
// itself, and the server checks it again.
class ChatPace {
public:
    // Whether one more message would be too much; if not, it is counted. Two messages may come closer together by
    // `delays`, as can happen on their way, so that a player who keeps to the rules is not muted.
    bool isTooMuch(const std::vector<AntiSpamParams>& rules, Instant now, Duration delays = {});

private:
    std::vector<Instant> sent;  // in the last rule's time
};

}
