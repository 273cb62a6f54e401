#pragma once
#include <algorithm>
#include <chrono>
#include <deque>
#include <functional>
#include <utility>

namespace engine {

// Shares out the one thread of a server among its connections. A connection that needs little is answered at once.
// Those that have used up their share stand in a line; one of them has its turn each time that nobody else has a
// question. So a flood costs others no more than that turn: a millisecond, and the question that is being answered.
class ServerTurns {
public:
    using Clock = std::chrono::steady_clock;
    using Moment = Clock::time_point;
    using Span = Clock::duration;

    static constexpr Span allowance = std::chrono::milliseconds(250);  // at once; a start of the game needs a tenth
    static constexpr int refill = 20;  // a twentieth of the time that passes is added to it
    // Most questions take some microseconds, and standing in line for each of them would take longer than the answers.
    static constexpr Span turn = std::chrono::milliseconds(1);

    struct Share {  // of one connection
        Span left = allowance;
        Span leftOfTurn{};
        Moment counted{};
    };

    static void spend(Share& share, Moment now, Span cost) {  // after each question that was answered
        count(share, now);
        share.left = std::max(share.left - cost, -allowance);  // after a pause it is soon like all others
        share.leftOfTurn -= std::min(cost, share.leftOfTurn);
    }
    static bool hasToWait(Share& share, Moment now) {  // in line, with its next one
        count(share, now);
        return share.left < Span() && share.leftOfTurn <= Span();
    }

    // `then` keeps the share's owner. True when it is the only one in line: somebody has to call `next` once nobody
    // else has a question.
    bool wait(Share& share, std::function<void()> then) {
        line.push_back([&share, then = std::move(then)] {
            share.leftOfTurn = turn;
            then();
        });
        return line.size() == 1;
    }
    // Likewise, when further ones wait.
    bool next() {
        const auto begin = std::move(line.front());
        line.front() = nullptr;  // keeps its place while it is answered
        begin();
        line.pop_front();
        return !line.empty();
    }

private:
    static void count(Share& share, Moment now) {
        const Span passed = now - std::exchange(share.counted, now);
        share.left = std::min(allowance, share.left + std::min(passed, allowance * refill) / refill);
    }

    std::deque<std::function<void()>> line;
};

}
