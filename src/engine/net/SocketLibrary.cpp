/*
 * Carries WebSocket clients for the game on one thread of their own, which runs an io_context. The
 * game holds a SystemSocket, whose calls are posted to that thread and reach a Connection there.
 * The Connection looks up the host, connects, does the TLS handshake if the address is secure,
 * then the WebSocket handshake, and reads until an error or a goodbye. What happens goes back
 * through a Listener that both ends share, the one object here that is locked, as the game may
 * silence it while the thread is telling something.
 */
#include <linux/sockios.h>
#include <sys/ioctl.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <thread>

#include "engine/net/Http.h"
#include "engine/net/Network.h"
#include "engine/net/TextSocket.h"

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Error = boost::system::error_code;

// Caps what is read, through `read_message_max`: a longer message ends the connection with an
// error.
constexpr std::size_t largestMessage = 64 << 20;  // bytes; a player's whole document has a few hundred thousand

// Texts and pings are lost in less: a hanging server's system takes those too.
constexpr std::size_t leastOfTransfer = 1000;  // bytes, from one ping to the next

// Sees the bytes of a connection pass.
class Meter {
public:
    std::function<void(std::size_t bytes)> received;
    std::size_t written = 0;

private:
    friend class beast::rate_policy_access;
    // No limit in either direction: the stream asks its policy how much it may transfer, and this
    // one only counts.
    static std::size_t available_read_bytes() { return std::numeric_limits<std::size_t>::max(); }
    static std::size_t available_write_bytes() { return std::numeric_limits<std::size_t>::max(); }
    void transfer_read_bytes(std::size_t bytes) const {
        if (received && bytes > 0) received(bytes);
    }
    void transfer_write_bytes(std::size_t bytes) { written += bytes; }
    void on_timer() const {}
};
using Stream = beast::basic_stream<asio::ip::tcp, asio::io_context::executor_type, Meter>;

// Hears from a connection what happens to it.
class Listener {
public:
    explicit Listener(SocketEvents events) : events(std::move(events)) {}

    // Waits for a callback that is running on another thread, since callbacks run under the same
    // lock. Once it returns, none can begin.
    void silence() {  // after it no event comes any more
        std::lock_guard lock(mutex);
        events = {};
    }
    template <class F, class... Args>
    void tell(F SocketEvents::*event, Args&&... args) {
        std::lock_guard lock(mutex);
        if (auto& handler = events.*event) handler(std::forward<Args>(args)...);
    }
    // All handlers are taken out before the last one is called. So whatever ends the connection
    // first is told, and later errors or a second ending find nothing to call.
    void end(std::string reason) {
        std::lock_guard lock(mutex);
        if (auto failed = std::exchange(events, {}).failed) failed(std::move(reason));
    }
    void endClosed(int code, std::string reason) {
        std::lock_guard lock(mutex);
        if (auto closed = std::exchange(events, {}).closed) closed(code, std::move(reason));
    }

private:
    // Recursive, because a handler runs while it is locked and may come back to this listener on
    // the same thread.
    std::recursive_mutex mutex;
    SocketEvents events;
};

// Lives on the thread of the sockets, kept by its own operations. The game's end of it is a SystemSocket.
class Connection {
public:
    explicit Connection(std::shared_ptr<Listener> listener) : listener(std::move(listener)) {}
    virtual ~Connection() = default;
    virtual void start(SocketRequest request, Url url) = 0;
    virtual void send(std::string text) = 0;
    virtual void ping() = 0;
    virtual void close() = 0;
    virtual void cut() = 0;

protected:
    void end(std::string reason) { listener->end(std::move(reason)); }
    const std::shared_ptr<Listener> listener;
};

// `Layer` is the bare TCP stream or TLS on top of it. Each pending operation holds a `self`, so
// the object goes only after its last handler has.
template <class Layer>
class StreamConnection final : public Connection, public std::enable_shared_from_this<StreamConnection<Layer>> {
public:
    template <class... Args>
    StreamConnection(std::shared_ptr<Listener> listener, asio::io_context& context, Args&... args)
        : Connection(std::move(listener)), resolver(context), socket(context, args...) {}

    void start(SocketRequest wanted, Url address) override {
        request = std::move(wanted);
        url = std::move(address);
        resolver.async_resolve(url.host, url.port, [self = this->shared_from_this()](Error error, auto places) {
            // Without this, a look-up that ends after `cut` would open the closed socket again by
            // connecting.
            if (self->isCut) return;
            if (error) return self->end(error.message());
            beast::get_lowest_layer(self->socket).async_connect(places, [self](Error error, auto&&) {
                if (error) return self->end(error.message());
                self->connected();
            });
        });
    }

    void send(std::string text) override {
        // Texts may be added before the handshake is done. They stay in line, and `shakeHands`
        // sends them once the connection is open.
        socket.add(std::move(text));
        if (isOpen) socket.sendSoon(this->shared_from_this());
    }

    void ping() override {
        if (!isOpen) return;
        // Comes before the check below, so that the progress of a long text is also told while an
        // earlier ping is still stuck behind it.
        countDelivered();
        if (isPinging) return;  // it waits for a long text
        isPinging = true;
        socket.async_ping({}, [self = this->shared_from_this()](Error) { self->isPinging = false; });
    }

    void close() override {
        // Ends in `failed` rather than `closed`, as there was no WebSocket to say goodbye on.
        // `SocketThread::open` relies on this for an address it can't read.
        if (!isOpen) return end("closed before it was open");
        if (socket.isClosing()) return;
        const auto self = this->shared_from_this();
        // The pending read may notice the goodbye as well. Both lead to `closedCleanly`, and the
        // listener passes on only the first.
        socket.closeBehindText(websocket::close_code::normal, self, [self](Error error) {
            if (!error) self->closedCleanly();
        });
    }

    void cut() override {
        Error ignored;
        isCut = true;  // a look-up that has begun can't be cancelled
        resolver.cancel();
        beast::get_lowest_layer(socket).socket().close(ignored);
    }

private:
    // What left for the system says nothing about the other end; what the other end has confirmed does.
    void countDelivered() {
        // SIOCOUTQ gives the bytes that the other end has not confirmed yet. With 500,000 written
        // and 120,000 of them under way, 380,000 have arrived; if 300,000 had at the last ping,
        // 80,000 are told. Had it been 379,500, the 500 new ones would be below `leastOfTransfer`
        // and not told, yet `delivered` moves on, so small amounts never add up over several
        // pings.
        auto& tcp = beast::get_lowest_layer(socket);
        int underWay = 0;
        if (::ioctl(tcp.socket().native_handle(), SIOCOUTQ, &underWay) != 0) return;
        const std::size_t now = tcp.rate_policy().written - std::size_t(underWay), bytes = now - delivered;
        delivered = now;
        if (bytes >= leastOfTransfer) listener->tell(&SocketEvents::heard, bytes);
    }

    void connected() {
        auto& tcp = beast::get_lowest_layer(socket);
        Error ignored;
        tcp.socket().set_option(asio::ip::tcp::no_delay(true), ignored);
        // Holds a plain `this`: a shared pointer kept in the connection's own socket would keep it
        // alive for good. As it is set before the handshakes, `heard` can come before `opened`.
        tcp.rate_policy().received = [this](std::size_t bytes) { listener->tell(&SocketEvents::heard, bytes); };
        tcp.expires_never();  // its clock and the WebSocket's own must not both run
        if constexpr (std::is_same_v<Layer, Stream>) {
            shakeHands();
        } else {
            auto& secure = socket.next_layer();
            // The name has to be set before the handshake, as a server with several names picks
            // its certificate by it. The callback then refuses a certificate made out to another
            // host.
            SSL_set_tlsext_host_name(secure.native_handle(), url.host.c_str());
            secure.set_verify_callback(asio::ssl::host_name_verification(url.host));
            secure.async_handshake(asio::ssl::stream_base::client, [self = this->shared_from_this()](Error error) {
                if (error) return self->end(error.message());
                self->shakeHands();
            });
        }
    }

    void shakeHands() {
        // Turns off the WebSocket's own time limits and its idle pings. A silent other end is thus
        // not given up here; the socket's owner has to judge by `heard`.
        socket.set_option(
            websocket::stream_base::timeout{websocket::stream_base::none(), websocket::stream_base::none(), false});
        socket.read_message_max(largestMessage);
        // Each text leaves as a single frame, so a ping can't slip in between its parts and has to
        // wait for the end.
        socket.auto_fragment(false);
        socket.set_option(
            websocket::stream_base::decorator([headers = request.headers](websocket::request_type& handshake) {
                // `set` replaces a field of the same name, so where a name comes twice, the last
                // value stays.
                for (auto& [name, value] : headers) handshake.set(name, value);
            }));
        std::string host = url.host + ":" + url.port;
        socket.async_handshake(host, url.target, [self = this->shared_from_this()](Error error) {
            if (error) return self->end(error.message());
            // `opened` is told before the first read begins, so no text can come ahead of it. The
            // last step sends what was added while connecting.
            self->isOpen = true;
            self->listener->tell(&SocketEvents::opened);
            self->read();
            self->socket.sendSoon(self);
        });
    }

    void read() {
        socket.async_read(buffer, [self = this->shared_from_this()](Error error, std::size_t) {
            if (error == websocket::error::closed) return self->closedCleanly();
            if (error) return self->end(error.message());
            std::string text = beast::buffers_to_string(self->buffer.data());
            // A read appends to the buffer, so without this the next text would begin with the old
            // one. Binary messages are emptied out here too, but not told.
            self->buffer.consume(self->buffer.size());
            if (self->socket.got_text()) self->listener->tell(&SocketEvents::received, std::move(text));
            // The next read begins only after the handler has returned. That keeps texts in order,
            // but a slow handler holds up all sockets of the thread.
            self->read();
        });
    }

    void closedCleanly() { listener->endClosed(socket.reason().code, std::string(socket.reason().reason.c_str())); }

    asio::ip::tcp::resolver resolver;
    TextSocket<Layer> socket;
    SocketRequest request;
    Url url;
    beast::flat_buffer buffer;
    std::size_t delivered = 0;  // bytes
    bool isOpen = false, isPinging = false, isCut = false;
};

// The connection is made later, on the other thread, so both sides share a pointer to the place
// where it will be put.
class SystemSocket final : public Socket {
public:
    using Begin = std::function<std::shared_ptr<Connection>()>;  // on the thread of the sockets
    SystemSocket(asio::io_context& context, std::shared_ptr<Listener> listener, Begin begin)
        : context(context), listener(std::move(listener)) {
        // Posted before anything else. One thread runs what is posted in order, so each later call
        // finds the connection in its place.
        asio::post(context, [connection = connection, begin = std::move(begin)] { *connection = begin(); });
    }
    ~SystemSocket() override {
        // Silenced first, so that the errors which `cut` causes in pending operations are not told
        // as `failed`.
        listener->silence();
        call([](Connection& connection) { connection.cut(); });
    }
    void send(std::string text) override {
        call([text = std::move(text)](Connection& connection) mutable { connection.send(std::move(text)); });
    }
    void ping() override {
        call([](Connection& connection) { connection.ping(); });
    }
    void close() override {
        call([](Connection& connection) { connection.close(); });
    }

private:
    template <class F>
    void call(F function) {
        asio::post(context,
                   [connection = connection, function = std::move(function)]() mutable { function(**connection); });
    }
    asio::io_context& context;  // the link outlives its sockets
    std::shared_ptr<Listener> listener;
    std::shared_ptr<std::shared_ptr<Connection>> connection = std::make_shared<std::shared_ptr<Connection>>();
};

}

class SystemLink::SocketThread {
public:
    SocketThread() : thread([this] { context.run(); }) {}
    ~SocketThread() {
        working.reset();
        // Drops what has not run yet, goodbyes included. The thread is then joined as the first of
        // the members to go, while the context still exists.
        context.stop();
    }

    std::unique_ptr<Socket> open(SocketRequest request, SocketEvents events) {
        auto listener = std::make_shared<Listener>(std::move(events));
        // Runs on the thread of the sockets, so a bad address is not refused by `open` itself: the
        // caller gets a socket, and `failed` follows.
        auto begin = [this, listener, request = std::move(request)] {
            const auto url = readUrl(request.url);
            std::shared_ptr<Connection> connection;
            if (url && url->isSecure())
                connection =
                    std::make_shared<StreamConnection<asio::ssl::stream<Stream>>>(listener, context, security());
            else
                connection = std::make_shared<StreamConnection<Stream>>(listener, context);
            if (url)
                connection->start(request, *url);
            else
                connection->close();
            return connection;
        };
        return std::make_unique<SystemSocket>(context, std::move(listener), std::move(begin));
    }

private:
    // Made for the first secure connection: reading all certificates takes 20 ms. Without any, every one is refused.
    asio::ssl::context& security() {
        if (secure) return *secure;
        Error ignored;
        secure.emplace(asio::ssl::context::tls_client);
        secure->set_verify_mode(asio::ssl::verify_peer);
        secure->set_default_verify_paths(ignored);
        return *secure;
    }

    asio::io_context context{1};
    // Keeps `run` from returning while there is no socket, which would end the thread for good.
    asio::executor_work_guard<asio::io_context::executor_type> working = asio::make_work_guard(context);
    std::optional<asio::ssl::context> secure;  // used on the thread only
    // Must stay the last member: it uses the context as soon as it is constructed, and is joined
    // before the others are destroyed.
    std::jthread thread;
};

// Defined here, where SocketThread is complete, so that the header gets by with its name.
void SystemLink::End::operator()(SocketThread* thread) const { delete thread; }

SystemLink::SystemLink(World& world) : world(world) {}
SystemLink::~SystemLink() = default;

std::unique_ptr<Socket> SystemLink::open(SocketRequest request, SocketEvents events) {
    // Sets the pointer without a lock, so calls of `open` must not overlap.
    if (!sockets) sockets.reset(new SocketThread());
    return sockets->open(std::move(request), std::move(events));
}

}
