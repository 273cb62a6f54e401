#pragma once
#include "engine/time/Time.h"
#include "models/GameDataRecords.h"

namespace Game {

// The rule against spam, for one player: at most so many messages in so many seconds. The game keeps to it by itself,
// and the server sees to it.
class ChatPace {
public:
    // Whether one more would be too much; if not, it counts. On their way two messages may come closer together by
    // `delays`: who keeps to the rules is not muted for that.
    bool isTooMuch(const std::vector<AntiSpamParams>& rules, Instant now, Duration delays = {});

private:
    std::vector<Instant> sent;  // in the last rule's time
};

}
