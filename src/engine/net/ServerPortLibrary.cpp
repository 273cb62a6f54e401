#include <sys/resource.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "engine/net/GatheredWrites.h"
#include "engine/net/ServerPort.h"
#include "engine/net/ServerTurns.h"
#include "engine/time/Clock.h"

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using Error = boost::system::error_code;
// With the very executor that is used: one that holds any kind takes a tenth of the time of a short message.
using Executor = asio::io_context::executor_type;
using TcpSocket = asio::basic_stream_socket<asio::ip::tcp, Executor>;

constexpr auto stepTime = std::chrono::milliseconds(10);
constexpr std::size_t largestMessage = 4 << 20;  // bytes, of either kind
constexpr std::size_t longestReason = 120;       // bytes, of a close frame
constexpr std::size_t mostUnsent = 16 << 20;     // bytes that a client has asked for and does not read
constexpr long descriptorsOfOthers = 64;         // files that the peer opens, and what the process has anyway

class ServedSocket;

struct Clocked {
    asio::io_context& context;
    Peer& peer;
    std::chrono::steady_clock::duration opening, silence;
    std::size_t mostUnread;                                                 // ServerPort::Limits::unread
    std::shared_ptr<std::size_t> unread = std::make_shared<std::size_t>();  // connections outlive this
    SystemClock clock{};
    std::vector<std::weak_ptr<ServedSocket>> sockets{};
    std::set<std::shared_ptr<void>> waiting{};              // connections whose request has no answer yet
    std::shared_ptr<int> places = std::make_shared<int>();  // every connection holds one
    ServerTurns turns{};
    ServerTurns::Share requests{};  // of all requests together, since each may come over a connection of its own
    asio::steady_timer quiet{context};
    Peer& now() {
        peer.step(clock.utc());
        return peer;
    }

    template <class F>
    void answer(ServerTurns::Share& share, F ask) {
        Peer& ready = now();
        const auto begin = ServerTurns::Clock::now();
        ask(ready);
        const auto end = ServerTurns::Clock::now();
        turns.spend(share, end, end - begin);
    }
    void inTurn(ServerTurns::Share& share, std::function<void()> then) {
        if (!turns.hasToWait(share, ServerTurns::Clock::now())) return then();
        if (turns.wait(share, std::move(then))) waitForQuiet();
    }
    // A timer without a delay comes behind all questions that are here by then.
    void waitForQuiet() {
        quiet.expires_after({});
        quiet.async_wait([this](Error error) {
            if (!error && turns.next()) waitForQuiet();
        });
    }
};

HttpHeaders headersOf(const auto& message) {
    HttpHeaders headers;
    for (auto& field : message) headers.add(std::string(field.name_string()), std::string(field.value()));
    return headers;
}

class ServedSocket final : public Peer::Client, public std::enable_shared_from_this<ServedSocket> {
public:
    ServedSocket(TcpSocket socket, Clocked& server) : socket(std::move(socket)), server(server) {}
    ~ServedSocket() override { *unread -= unsentBytes; }

    void start(const http::request<http::string_body>& handshake) {
        std::erase_if(server.sockets, [](auto& each) { return each.expired(); });
        server.sockets.push_back(weak_from_this());
        socket.set_option(websocket::stream_base::timeout{server.opening, server.silence, false});
        socket.read_message_max(largestMessage);
        socket.auto_fragment(false);
        socket.async_accept(
            handshake, [self = shared_from_this(),
                        request = SocketRequest{std::string(handshake.target()), headersOf(handshake)}](Error error) {
                if (error) return;
                self->isOpen = true;
                self->server.answer(self->server.requests, [&](Peer& peer) { peer.opened(*self, request); });
                self->read();
            });
    }
    void send(std::string text) override {
        if (!isOpen || isCut) return;
        unsentBytes += text.size();
        *unread += text.size();
        unsent.push_back(std::move(text));
        if (unsentBytes > mostUnsent) return cut();
        writeSoon();
        if (*unread > server.mostUnread) cutWorst();
    }
    void close(std::string reason) override {
        reason.resize(std::min(reason.size(), longestReason));
        if (!isOpen) return;
        isClosing = true;
        socket.next_layer().isMoreToCome = false;
        write();
        socket.async_close({websocket::close_code::normal, reason},
                           [self = shared_from_this()](Error) { self->end(); });
    }
    void cut() override {
        isCut = true;
        while (unsent.size() > 1) forget(unsent.back()), unsent.pop_back();  // the first one may be on its way
        Error ignored;
        socket.next_layer().close(ignored);
    }

    void end() {
        if (std::exchange(isOpen, false)) server.now().closed(*this);
    }

private:
    void forget(const std::string& text) {
        unsentBytes -= text.size();
        *unread -= text.size();
    }
    void cutWorst() {
        std::shared_ptr<ServedSocket> worst = shared_from_this();
        for (auto& weak : server.sockets)
            if (auto each = weak.lock(); each && !each->isCut && each->unsentBytes > worst->unsentBytes) worst = each;
        worst->cut();
    }
    void read() {
        socket.async_read(buffer, [self = shared_from_this()](Error error, std::size_t) {
            if (error) return self->end();
            std::string text = beast::buffers_to_string(self->buffer.data());
            self->buffer.consume(self->buffer.size());
            if (self->socket.got_text())
                self->server.answer(self->share, [&](Peer& peer) { peer.received(*self, std::move(text)); });
            self->server.inTurn(self->share, [self] { self->read(); });
        });
    }
    // Behind all that is said to this question, so that it leaves together.
    void writeSoon() {
        if (isWriting || std::exchange(writesSoon, true)) return;
        asio::post(server.context, [self = shared_from_this()] {
            self->writesSoon = false;
            self->write();
        });
    }
    void write() {
        if (unsent.empty() || std::exchange(isWriting, true)) return;
        socket.next_layer().isMoreToCome =
            !isClosing && unsent.size() > 1 && std::max(unsent[0].size(), unsent[1].size()) <= Gathered::longest;
        socket.text(true);
        socket.async_write(asio::buffer(unsent.front()), [self = shared_from_this()](Error error, std::size_t) {
            if (error) return;  // the read fails too
            self->forget(self->unsent.front());
            self->unsent.pop_front();
            self->isWriting = false;
            self->write();
        });
    }

    using Gathered = GatheredWrites<TcpSocket>;
    websocket::stream<Gathered> socket;
    Clocked& server;
    std::shared_ptr<void> place = server.places;
    beast::flat_buffer buffer;
    std::deque<std::string> unsent;  // the first one is being written
    std::size_t unsentBytes = 0;
    const std::shared_ptr<std::size_t> unread = server.unread;
    ServerTurns::Share share;
    bool isOpen = false, isCut = false, isClosing = false, isWriting = false, writesSoon = false;
};

// One connection: HTTP requests one after the other, until one of them makes it a WebSocket.
class ServedConnection : public std::enable_shared_from_this<ServedConnection> {
public:
    ServedConnection(TcpSocket socket, Clocked& server) : stream(std::move(socket)), server(server) {}

    void read() {
        parser.emplace();
        parser->body_limit(largestMessage);
        stream.expires_after(server.opening);
        http::async_read(stream, buffer, *parser, [self = shared_from_this()](Error error, std::size_t) {
            if (error) return;
            self->stream.expires_never();
            self->server.inTurn(self->server.requests, [self] { self->answer(self->parser->release()); });
        });
    }

private:
    void answer(http::request<http::string_body> message) {
        if (websocket::is_upgrade(message))
            return std::make_shared<ServedSocket>(stream.release_socket(), server)->start(message);
        HttpRequest request{.method = message.method() == http::verb::post ? HttpMethod::POST : HttpMethod::GET,
                            .url = std::string(message.target()),
                            .headers = headersOf(message),
                            .body = std::move(message.body())};
        server.waiting.insert(shared_from_this());
        auto send = [weak =
                         weak_from_this()](Peer::Reply reply) {  // the peer may keep it for longer than the port lives
            auto self = weak.lock();
            if (!self) return;
            self->server.waiting.erase(self);
            self->write(std::move(reply));
        };
        server.answer(server.requests, [&](Peer& peer) { peer.request(request, std::move(send)); });
    }
    void write(Peer::Reply reply) {
        auto& [response, breaksAfter] = reply;
        text = "HTTP/1.1 " + std::to_string(response.status) + " " +
               std::string(http::obsolete_reason(http::status(response.status))) + "\r\n";
        for (auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
        text += "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n";
        text += std::string_view(response.body).substr(0, breaksAfter.value_or(response.body.size()));
        asio::async_write(stream, asio::buffer(text),
                          [self = shared_from_this(), breaks = breaksAfter.has_value()](Error error, std::size_t) {
                              Error ignored;
                              if (error || breaks)
                                  self->stream.socket().close(ignored);
                              else
                                  self->read();
                          });
    }

    beast::basic_stream<asio::ip::tcp, Executor> stream;
    Clocked& server;
    std::shared_ptr<void> place = server.places;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    std::string text;
};

}

class ServerPort::Service {
public:
    Service(Peer& peer, int port, Limits limits)
        : server{context, peer, std::chrono::duration_cast<std::chrono::steady_clock::duration>(limits.opening),
                 std::chrono::duration_cast<std::chrono::steady_clock::duration>(limits.silence), limits.unread},
          mostConnections(limits.connections ? limits.connections : systemLimit()),
          acceptor(context, {asio::ip::address_v4::loopback(), std::uint16_t(port)}) {}

    ~Service() {
        for (auto& weak : server.sockets)
            if (auto socket = weak.lock()) socket->end();
    }

    static long systemLimit() {
        rlimit descriptors{};
        getrlimit(RLIMIT_NOFILE, &descriptors);
        return std::max(long(descriptors.rlim_cur) - descriptorsOfOthers, 1L);
    }

    void accept() {
        isAccepting = server.places.use_count() <= mostConnections;
        if (!isAccepting) return;  // the next step looks again
        acceptor.async_accept([this](Error error, TcpSocket socket) {
            if (error == asio::error::operation_aborted) return;
            if (error) return void(isAccepting = false);
            Error ignored;
            socket.set_option(asio::ip::tcp::no_delay(true), ignored);
            std::make_shared<ServedConnection>(std::move(socket), server)->read();
            accept();
        });
    }
    void step() {
        timer.expires_after(stepTime);
        timer.async_wait([this](Error error) {
            if (error) return;
            server.now();
            if (!isAccepting) accept();
            step();
        });
    }

    asio::io_context context{1};  // the last to go: connections need it when they end
    Clocked server;
    const long mostConnections;
    bool isAccepting = false;
    asio::basic_socket_acceptor<asio::ip::tcp, Executor> acceptor;
    asio::steady_timer timer{context};
};

ServerPort::ServerPort(Peer& peer, int port, Limits limits) : service(std::make_unique<Service>(peer, port, limits)) {}
ServerPort::~ServerPort() = default;
int ServerPort::port() const { return service->acceptor.local_endpoint().port(); }
void ServerPort::run() {
    service->accept();
    service->step();
    service->context.run();
}
void ServerPort::stop() { service->context.stop(); }

}
