#pragma once
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <utility>
#include <vector>

namespace engine {

// Shares out the one thread of a server among its connections. A connection that needs little is answered at once.
// Those that have used up their share stand in line, and have a turn when nobody else asks. So a flood costs others no
// more than the question that is being answered, however many connections it comes over. Where several shares wait, each
// gets as much time as the others: who asks little waits for few of the long questions.
class ServerTurns {
public:
    using Clock = std::chrono::steady_clock;
    using Moment = Clock::time_point;
    using Span = Clock::duration;

    static constexpr Span allowance = std::chrono::milliseconds(250);  // at once; a start of the game needs a tenth
    static constexpr int refill = 20;  // a twentieth of the time that passes is added to it
    // Most questions take some microseconds, and standing in line for each of them would take longer than the answers.
    static constexpr Span lengthOfTurn = std::chrono::milliseconds(1);
    static constexpr Span leastCost = std::chrono::microseconds(10);  // of a turn, also where nothing was measured

    struct Share {  // of one connection, or of many that together may only have as much as one
        Span left = allowance;
        Moment counted{};
        std::uint64_t latestTurn = 0;
        Span served{};  // in its turns; who comes to the line begins where the others are
    };

    void spend(Share& share, Moment now, Span cost) {  // after each question that was answered
        count(share, now);
        share.left = std::max(share.left - cost, -allowance);  // after a pause it is soon like all others
        if (share.latestTurn != turns) return;
        level = share.served += cost;
        leftOfTurn -= cost;
        goesOn = leftOfTurn > Span();
    }
    bool hasToWait(Share& share, Moment now) const {  // in line, with its next one
        count(share, now);
        return share.left < Span() && (share.latestTurn != turns || leftOfTurn <= Span());
    }

    // `then` keeps the share's owner. Who has left meanwhile takes no turn. True when nobody else is in line: somebody
    // has to call `next` once nobody else has a question.
    bool wait(Share& share, std::function<bool()> hasLeft, std::function<void()> then) {
        auto queue = std::ranges::find(line, &share, &Queue::share);
        if (queue == line.end()) {
            share.served = std::max(share.served, level);
            queue = line.insert(line.end(), {&share, {}});
        }
        queue->waiting.push_back({std::move(hasLeft), std::move(then)});
        return !std::exchange(isAwaited, true);
    }
    // Likewise, when further ones wait.
    bool next() {
        if (std::exchange(goesOn, false)) return true;  // with the turn that there is, if it still asks
        const auto least = std::ranges::min_element(line, {}, [](const Queue& each) { return each.share->served; });
        if (least != line.end()) beginTurn(*least->share);
        return isAwaited = !line.empty();
    }

private:
    struct Waiting {
        std::function<bool()> hasLeft;
        std::function<void()> begin;
    };
    struct Queue {
        Share* share;
        std::deque<Waiting> waiting;
    };

    static void count(Share& share, Moment now) {
        const Span passed = now - std::exchange(share.counted, now);
        share.left = std::min(allowance, share.left + std::min(passed, allowance * refill) / refill);
    }

    void beginTurn(Share& share) {
        share.latestTurn = ++turns;
        leftOfTurn = lengthOfTurn;
        level = share.served += leastCost;
        do {  // where many have one share, as many of them as the turn is long
            goesOn = false;
        } while (beginFirst(&share) && goesOn);
    }
    bool beginFirst(const Share* share) {  // false when nobody is there any more
        for (;;) {
            const auto queue = std::ranges::find(line, share, &Queue::share);
            if (queue == line.end()) return false;
            const Waiting first = std::move(queue->waiting.front());  // keeps its share until it has begun
            queue->waiting.pop_front();
            if (queue->waiting.empty()) line.erase(queue);
            if (first.hasLeft()) continue;
            first.begin();
            return true;
        }
    }

    std::vector<Queue> line;  // by share; none without somebody who waits
    std::uint64_t turns = 1;  // that have begun
    Span leftOfTurn{};
    Span level{};            // how much the share of the latest turn was served
    bool isAwaited = false;  // `next` will be called
    bool goesOn = false;     // the turn had a question since `next` was called
};

}
