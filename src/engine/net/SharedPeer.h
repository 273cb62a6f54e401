#pragma once
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/system/error_code.hpp>
#include <map>
#include <set>

#include "engine/net/Peer.h"
#include "engine/net/PortLoad.h"
#include "engine/net/ServerTurns.h"
#include "engine/time/Time.h"

// For ServerPort alone, whose source includes Boost.
namespace engine {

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
