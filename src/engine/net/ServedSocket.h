/*
 * Carries one client's WebSocket between Beast and the peer. After the handshake it reads piece by
 * piece until a message is whole, hands it to the peer, and reads again when its turn comes. What
 * the peer sends waits in the TextSocket. Both directions are counted for the PortLoad, which may
 * drop this client within that very call. However the connection ends, `end` tells the peer.
 * Pending operations hold a shared pointer to it, the timers only a weak one.
 */
#pragma once
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>

#include "engine/net/SharedPeer.h"
#include "engine/net/TextSocket.h"

namespace engine {

// The server's end of a WebSocket. Kept by its own operations.
class ServedSocket final : public Peer::Client,
                           public PortLoad::Client,
                           public std::enable_shared_from_this<ServedSocket> {
    using Error = boost::system::error_code;
    using Options = boost::beast::websocket::stream_base;
    using Timer = boost::asio::steady_timer;
    static constexpr std::size_t longestReason = 120;    // bytes, of a close frame
    static constexpr std::size_t mostUnsent = 16 << 20;  // bytes that a client has asked for and does not read
    static constexpr int mostOnArrival = 8;              // messages; a new client has signed in by then

public:
    using TcpSocket = boost::asio::basic_stream_socket<boost::asio::ip::tcp, SharedPeer::Executor>;

    // The callback can do with a plain `this`, since it sits in a member. `askedAt` is set from
    // the start, so that for makePlace mere pings and the taking of bytes do not count as asking.
    ServedSocket(TcpSocket connection, SharedPeer& server)
        : PortLoad::Client(server.load), socket(std::move(connection)), server(server) {
        socket.hasSent = [this] {
            hasMoved();
            count();
        };
        askedAt = Clock::now();
    }

    template <class Request>
    void start(const Request& handshake, SocketRequest request) {
        // Its own clock for silence hears no pings, and clients whose players do nothing send nothing else.
        socket.set_option(Options::timeout{server.opening, Options::none(), false});
        // Beast calls this only from within a read, for pings, pongs and close frames.
        socket.control_callback([this](auto, auto) { heardAt = std::chrono::steady_clock::now(); });
        socket.read_message_max(SharedPeer::largestMessage);
        socket.auto_fragment(false);
        // If the handshake fails, the peer has never heard of this client, so `end` is not needed.
        // `isOpen` comes before `opened`, because `send` and `close` do nothing without it and the
        // peer may use them at once.
        socket.async_accept(handshake, [self = shared_from_this(), request = std::move(request)](Error error) {
            if (error) return;
            self->isOpen = true;
            self->listen();
            self->server.answer(self->server.arrivals, [&](Peer& peer) { peer.opened(*self, request); });
            self->read();
        });
    }
    // The client may be gone when this returns: it is dropped for more than 16 MiB of its own
    // unsent bytes, or by `count` when the whole port holds too much.
    void send(std::string text) override {
        if (!isOpen || isDropped()) return;
        socket.add(std::move(text));
        if (socket.unsentBytes() > mostUnsent) return drop();
        socket.sendSoon(shared_from_this());
        count();
    }
    void close(std::string reason) override {
        // A control frame has room for 125 bytes, two of which are the code.
        reason.resize(std::min(reason.size(), longestReason));
        if (!isOpen || socket.isClosing()) return;
        // Who is leaving has no more claim to a place and may be the first to make room.
        isKnown = false, keepsPlaceUntil = {};
        const auto self = shared_from_this();
        socket.closeBehindText({boost::beast::websocket::close_code::normal, reason}, self,
                               [self](Error) { self->end(); });
    }
    void cut() override { drop(); }
    void hasAsked() override { askedAt = Clock::now(); }
    void keepPlace() override { isKnown = !socket.isClosing(); }
    void keepPlaceFor(Duration time) override {
        if (!socket.isClosing()) keepsPlaceUntil = Clock::now() + std::chrono::duration_cast<Clock::duration>(time);
    }
    // A failed read, a finished close, a drop and the end of the port can all lead here. The
    // exchange lets the peer hear `closed` once, and not at all before the handshake is done.
    void end() override {
        if (std::exchange(isOpen, false)) server.now().closed(*this);
    }

private:
    // Runs after `leave`, so isDropped() is already true. A pending read still writes into the
    // buffer, which therefore stays until that read has failed. Without one, `end` is posted and
    // not called, since the drop may come from inside a call of the peer, such as its `send`.
    void breakOff() override {
        socket.forgetUnsent();
        if (!isReading) {  // else the reading fails, and tells
            buffer = {};
            boost::asio::post(server.context, [self = shared_from_this()] { self->end(); });
        }
        Error ignored;
        socket.next_layer().close(ignored);
    }
    // Capacity, not size, is what the memory costs: 1000 unsent bytes and a half-read message in a
    // buffer of 4096 make 5096.
    void count() { holds(socket.unsentBytes() + (isUnfinished ? buffer.capacity() : 0)); }

    // Whoever is sent away is no longer heard: closing drops what still comes, and takes no longer than opening.
    void read() {
        if (socket.isClosing()) return;
        isReading = true;
        heardAt = std::chrono::steady_clock::now();
        socket.async_read_some(buffer, SharedPeer::piece, [self = shared_from_this()](Error error, std::size_t) {
            self->isReading = false;
            // It may have been dropped after these bytes had come: then nothing fails, and nobody else tells.
            if (error || self->isDropped()) return self->end();
            if (self->socket.is_message_done()) return self->take();
            // The timer starts with the first incomplete piece and is not renewed by later ones:
            // the limit is for the whole message.
            if (!std::exchange(self->isUnfinished, true)) self->awaitRest();
            self->count();
            if (self->buffer.size() < SharedPeer::piece) return self->read();
            self->server.pieces.wait(self->share().pieces, self, &ServedSocket::read);
        });
    }
    // The timer is not moved at each sign of life but looks again when it fires. With 8 s of
    // silence allowed and a ping at 5 s, it fires at 8 s and is set to 13 s.
    void listen() {
        silence.expires_at(heardAt + server.silence);
        silence.async_wait([weak = weak_from_this()](Error error) {
            auto self = weak.lock();
            if (!self || error || self->isDropped() || self->socket.isClosing()) return;
            if (std::chrono::steady_clock::now() < self->heardAt + self->server.silence) return self->listen();
            self->drop();
        });
    }
    void take() {
        if (std::exchange(isUnfinished, false)) rest.cancel();
        std::string text = boost::beast::buffers_to_string(buffer.data());
        buffer.clear();
        // One long message should not leave its memory with a client that then says little.
        if (text.size() > SharedPeer::piece) buffer.shrink_to_fit();
        count();
        // Binary messages are read and counted, but the peer does not get them.
        if (socket.got_text() && !socket.isClosing())
            server.answer(share(), [&](Peer& peer) { peer.received(*this, std::move(text)); });
        ++messages;
        server.inTurn(share(), shared_from_this(), &ServedSocket::read);
    }
    // Decides on whose account the work goes. A known client has its own; others share `arrivals`
    // while `messages` is 0 to 8, and `guests` from 9 on.
    SharedPeer::Shares& share() {
        if (isKnown) return own;
        return messages <= mostOnArrival ? server.arrivals : server.guests;
    }
    void awaitRest() {
        rest.expires_after(server.message);
        // A timer that has already run out can no longer be cancelled, so the flag is asked as
        // well.
        rest.async_wait([weak = weak_from_this()](Error error) {
            if (auto self = weak.lock(); self && !error && self->isUnfinished) self->drop();
        });
    }

    TextSocket<TcpSocket> socket;
    SharedPeer& server;
    boost::beast::flat_buffer buffer;
    bool isUnfinished = false;   // the message in the buffer
    Timer rest{server.context};  // of it
    Timer silence{server.context};
    std::chrono::steady_clock::time_point heardAt = std::chrono::steady_clock::now();
    SharedPeer::Shares own;
    int messages = 0;  // that were taken
    // `isOpen` holds from the handshake until `end`; `isReading` while Beast uses the buffer.
    bool isOpen = false, isReading = false;
};

}
