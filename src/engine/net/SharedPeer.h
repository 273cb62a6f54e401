#pragma once
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/system/error_code.hpp>

#include "engine/net/Peer.h"
#include "engine/net/PortLoad.h"
#include "engine/time/Time.h"

// For ServerPort alone, whose source includes Boost.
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

// Those who wait for a moment in which nobody else has a question.
class QuietLine {
public:
    explicit QuietLine(boost::asio::io_context& context) : quiet(context) {}
    template <class C>
    void wait(ServerTurns::Share& share, const std::shared_ptr<C>& client, void (C::*then)()) {
        const auto hasLeft = [client] { return client->isDropped(); };
        if (turns.wait(share, hasLeft, [client, then] { (client.get()->*then)(); })) waitForQuiet();
    }
    ServerTurns turns;

private:
    // A timer without a delay comes behind all questions that are here by then.
    void waitForQuiet() {
        quiet.expires_after({});
        quiet.async_wait([this](boost::system::error_code error) {
            if (!error && turns.next()) waitForQuiet();
        });
    }
    boost::asio::steady_timer quiet;
};

// The peer behind a port, as all connections of the port ask it, in turn.
struct SharedPeer {
    // The very one that is used: one that holds any kind takes a tenth of the time of a short message.
    using Executor = boost::asio::io_context::executor_type;
    static constexpr std::size_t largestMessage = 4 << 20;  // bytes, of either kind
    // Bytes that are read or given back at a time. Who has more to say goes on when nobody else has a question.
    static constexpr std::size_t piece = 1 << 16;

    struct Shares {
        ServerTurns::Share questions, pieces;
    };

    boost::asio::io_context& context;
    Peer& peer;
    std::chrono::steady_clock::duration opening, silence, message;  // ServerPort::Limits
    std::shared_ptr<PortLoad> load;
    SystemClock clock{};
    std::set<std::shared_ptr<void>> waiting{};      // connections whose request has no answer yet
    QuietLine questions{context}, pieces{context};  // of large messages: nobody asks behind these
    // Each of all together, since everybody may come over many connections: those who come in, guests who are inside, and
    // who asks for the same part of the peer. A picture does not wait for what takes long elsewhere.
    Shares arrivals{}, guests{}, elsewhere{};
    std::map<std::string, Shares, std::less<>> parts{};  // by the first word of the addresses that the peer has

    Shares& sharesOf(std::string_view address) {
        const auto part = parts.find(partOf(address));
        return part == parts.end() ? elsewhere : part->second;
    }
    void has(std::string_view address) {
        constexpr std::size_t most = 32;  // parts that have turns of their own
        if (parts.size() < most) parts.try_emplace(std::string(partOf(address)));
    }
    static std::string_view partOf(std::string_view address) {  // "/images" of "/images/a.png"
        return address.substr(0, address.find_first_of("/?", 1));
    }
    Peer& now() {
        peer.step(clock.utc());
        return peer;
    }

    template <class F>
    void answer(Shares& share, F ask) {
        Peer& ready = now();
        const auto begin = ServerTurns::Clock::now();
        ask(ready);
        const auto end = ServerTurns::Clock::now();
        questions.turns.spend(share.questions, end, end - begin);
    }
    template <class C>
    void inTurn(Shares& share, const std::shared_ptr<C>& client, void (C::*then)()) {
        if (client->isDropped()) return;
        if (questions.turns.hasToWait(share.questions, ServerTurns::Clock::now()))
            questions.wait(share.questions, client, then);
        else
            (client.get()->*then)();
    }
};

}
