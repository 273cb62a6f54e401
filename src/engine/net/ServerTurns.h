#pragma once
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <utility>

namespace engine {

// Shares out the one thread of a server among its connections. A connection that needs little is answered at once.
// Those that have used up their share stand in a line, and one after the other has a turn. Whoever has it is answered one
// question each time that nobody else asks. So a flood costs others no more than the question that is being answered,
// however many connections it comes over.
class ServerTurns {
public:
    using Clock = std::chrono::steady_clock;
    using Moment = Clock::time_point;
    using Span = Clock::duration;

    static constexpr Span allowance = std::chrono::milliseconds(250);  // at once; a start of the game needs a tenth
    static constexpr int refill = 20;  // a twentieth of the time that passes is added to it
    // Most questions take some microseconds, and standing in line for each of them would take longer than the answers.
    static constexpr Span lengthOfTurn = std::chrono::milliseconds(1);

    struct Share {  // of one connection
        Span left = allowance;
        Moment counted{};
        std::uint64_t turn = 0;  // the latest one that it had
    };

    void spend(Share& share, Moment now, Span cost) {  // after each question that was answered
        count(share, now);
        share.left = std::max(share.left - cost, -allowance);  // after a pause it is soon like all others
        if (share.turn != turn) return;
        leftOfTurn -= cost;
        goesOn = leftOfTurn > Span();
    }
    bool hasToWait(Share& share, Moment now) const {  // in line, with its next one
        count(share, now);
        return share.left < Span() && (share.turn != turn || leftOfTurn <= Span());
    }

    // `then` keeps the share's owner. Who has left meanwhile takes no turn. True when it is the only one in line: somebody
    // has to call `next` once nobody else has a question.
    bool wait(Share& share, std::function<bool()> hasLeft, std::function<void()> then) {
        line.push_back({std::move(hasLeft), [this, &share, then = std::move(then)] {
                            share.turn = ++turn, leftOfTurn = lengthOfTurn;
                            then();
                        }});
        return line.size() == 1;
    }
    // Likewise, when further ones wait.
    bool next() {
        if (std::exchange(goesOn, false)) return true;  // with the turn that there is, if it still asks
        while (line.size() > 1 && line.front().hasLeft()) line.pop_front();
        const auto first = std::exchange(line.front(), {});  // keeps its place while it is answered
        if (!first.hasLeft()) first.begin();
        line.pop_front();
        return !line.empty();
    }

private:
    static void count(Share& share, Moment now) {
        const Span passed = now - std::exchange(share.counted, now);
        share.left = std::min(allowance, share.left + std::min(passed, allowance * refill) / refill);
    }

    struct Waiting {
        std::function<bool()> hasLeft;
        std::function<void()> begin;
    };
    std::deque<Waiting> line;
    std::uint64_t turn = 1;  // counted
    Span leftOfTurn{};
    bool goesOn = false;  // the turn had a question since `next` was called
};

}
