#pragma once
#include <algorithm>
#include <chrono>
#include <utility>

namespace engine {

// Shares out the one thread of a server among its connections. Whoever needs little is answered at once. Those who have
// used up what they may use take turns with each other, and half of the time stays free for everybody else: a flood costs
// others no more than the one question that is being answered.
class ServerTurns {
public:
    using Clock = std::chrono::steady_clock;
    using Moment = Clock::time_point;
    using Span = Clock::duration;

    static constexpr Span allowance = std::chrono::milliseconds(250);  // at once; a start of the game needs a tenth
    static constexpr int refill = 20;  // a twentieth of the time that passes is added to it

    struct Share {  // of one connection
        Span left = allowance, last{};
        Moment counted{};
    };

    // After each question that was answered.
    void spend(Share& share, Moment now, Span cost) {
        count(share, now);
        share.left -= cost, share.last = cost;
    }
    // Until the connection's next question may be read; mostly 0.
    Span waitOf(Share& share, Moment now) {
        constexpr Span least = std::chrono::microseconds(100), longest = std::chrono::seconds(1);
        count(share, now);
        if (share.left >= Span()) return Span();
        const Moment turn = std::max(now, next);
        next = turn + 2 * std::max(share.last, least);
        return std::min(turn - now, longest);
    }

private:
    static void count(Share& share, Moment now) {
        const Span passed = now - std::exchange(share.counted, now);
        share.left = std::min(allowance, share.left + std::min(passed, allowance * refill) / refill);
    }
    Moment next{};  // when another one may have a turn
};

}
