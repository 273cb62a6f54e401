#include <sys/resource.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <map>
#include <set>

#include "engine/net/GatheredWrites.h"
#include "engine/net/PortLoad.h"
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
// Bytes that are read or given back at a time. Who has more to say goes on when nobody else has a question.
constexpr std::size_t piece = 1 << 16;
// Bytes, each way. The system takes no more of an answer at once, so that each piece that leaves says that somebody reads.
constexpr int mostInSystem = 1 << 17;
constexpr long descriptorsOfOthers = 64;  // files that the peer opens, and what the process has anyway
constexpr std::size_t mostParts = 32;     // of the peer, that have turns of their own
constexpr int mostAtOnce = 64;            // connections that come in before those inside go on
constexpr int mostOnArrival = 8;          // messages; a new client has signed in by then

// Those who wait for a moment in which nobody else has a question.
struct Line {
    explicit Line(asio::io_context& context) : quiet(context) {}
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
        quiet.async_wait([this](Error error) {
            if (!error && turns.next()) waitForQuiet();
        });
    }
    asio::steady_timer quiet;
};

struct Shares {
    ServerTurns::Share questions, pieces;
};

struct Clocked {
    asio::io_context& context;
    Peer& peer;
    std::chrono::steady_clock::duration opening, silence, message;  // ServerPort::Limits
    std::shared_ptr<PortLoad> load;
    SystemClock clock{};
    std::set<std::shared_ptr<void>> waiting{};  // connections whose request has no answer yet
    Line questions{context}, pieces{context};   // of large messages: nobody asks behind these
    // Each of all together, since everybody may come over many connections: those who come in, guests who are inside, and
    // who asks for the same part of the peer. A picture does not wait for what takes long elsewhere.
    Shares arrivals{}, guests{}, elsewhere{};
    std::map<std::string, Shares, std::less<>> parts{};  // by the first word of the addresses that the peer has
    Shares& sharesOf(std::string_view address) {
        const auto part = parts.find(partOf(address));
        return part == parts.end() ? elsewhere : part->second;
    }
    void has(std::string_view address) {
        if (parts.size() < mostParts) parts.try_emplace(std::string(partOf(address)));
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

HttpHeaders headersOf(const auto& message) {
    HttpHeaders headers;
    for (auto& field : message) headers.add(std::string(field.name_string()), std::string(field.value()));
    return headers;
}

// Nobody waits for what the system still has to send: it would keep that for minutes.
void forgetUnsent(auto& socket, bool isWanted) {
    Error ignored;
    socket.set_option(asio::socket_base::linger(isWanted, 0), ignored);
}

class ServedSocket final : public Peer::Client,
                           public PortLoad::Client,
                           public std::enable_shared_from_this<ServedSocket> {
public:
    ServedSocket(TcpSocket socket, Clocked& server)
        : PortLoad::Client(server.load), socket(std::move(socket)), server(server) {}

    void start(const http::request<http::string_body>& handshake) {
        forgetUnsent(socket.next_layer(), true);  // one that is closed with a word waits for the other side's anyway
        // Its own clock for silence hears no pings, and clients whose players do nothing send nothing else.
        socket.set_option(websocket::stream_base::timeout{server.opening, websocket::stream_base::none(), false});
        socket.control_callback([this](auto, auto) { heardAt = std::chrono::steady_clock::now(); });
        socket.read_message_max(largestMessage);
        socket.auto_fragment(false);
        socket.async_accept(
            handshake, [self = shared_from_this(),
                        request = SocketRequest{std::string(handshake.target()), headersOf(handshake)}](Error error) {
                if (error) return;
                self->isOpen = true;
                self->listen();
                self->server.answer(self->server.arrivals, [&](Peer& peer) { peer.opened(*self, request); });
                self->read();
            });
    }
    void send(std::string text) override {
        if (!isOpen || isDropped()) return;
        unsentBytes += text.size();
        unsent.push_back(std::move(text));
        if (unsentBytes > mostUnsent) return drop();
        writeSoon();
        count();
    }
    void close(std::string reason) override {
        reason.resize(std::min(reason.size(), longestReason));
        if (!isOpen || std::exchange(isClosing, true)) return;
        turn = Turn::Theirs;
        socket.next_layer().isLast();
        write();
        socket.async_close({websocket::close_code::normal, reason},
                           [self = shared_from_this()](Error) { self->end(); });
    }
    void cut() override { drop(); }
    void keepPlace() override {
        if (!isClosing) turn = Turn::Ours;
    }
    void end() override {
        if (std::exchange(isOpen, false)) server.now().closed(*this);
    }

private:
    void breakOff() override {
        while (unsent.size() > 1) unsent.pop_back();  // the first one may be on its way
        if (!isReading) {                             // else the reading fails, and tells
            buffer = {};
            asio::post(server.context, [self = shared_from_this()] { self->end(); });
        }
        Error ignored;
        socket.next_layer().close(ignored);
    }
    void count() { holds(unsentBytes + (isUnfinished ? buffer.capacity() : 0)); }

    // Whoever is sent away is no longer heard: closing drops what still comes, and takes no longer than opening.
    void read() {
        if (isClosing) return;
        isReading = true;
        heardAt = std::chrono::steady_clock::now();
        socket.async_read_some(buffer, piece, [self = shared_from_this()](Error error, std::size_t) {
            self->isReading = false;
            // It may have been dropped after these bytes had come: then nothing fails, and nobody else tells.
            if (error || self->isDropped()) return self->end();
            if (self->socket.is_message_done()) return self->take();
            if (!std::exchange(self->isUnfinished, true)) self->awaitRest();
            self->count();
            if (self->buffer.size() < piece) return self->read();
            self->server.pieces.wait(self->share().pieces, self, &ServedSocket::read);
        });
    }
    void listen() {
        silence.expires_at(heardAt + server.silence);
        silence.async_wait([weak = weak_from_this()](Error error) {
            auto self = weak.lock();
            if (!self || error || self->isDropped() || self->isClosing) return;
            const bool isSilent = std::chrono::steady_clock::now() >= self->heardAt + self->server.silence;
            isSilent ? self->drop() : self->listen();
        });
    }
    void take() {
        if (std::exchange(isUnfinished, false)) rest.cancel();
        std::string text = beast::buffers_to_string(buffer.data());
        buffer.clear();
        if (text.size() > piece) buffer.shrink_to_fit();
        count();
        if (socket.got_text() && !isClosing)
            server.answer(share(), [&](Peer& peer) { peer.received(*this, std::move(text)); });
        ++messages;
        server.inTurn(share(), shared_from_this(), &ServedSocket::read);
    }
    Shares& share() {
        if (turn == Turn::Ours) return own;
        return messages <= mostOnArrival ? server.arrivals : server.guests;
    }
    void awaitRest() {
        rest.expires_after(server.message);
        rest.async_wait([weak = weak_from_this()](Error error) {
            if (auto self = weak.lock(); self && !error && self->isUnfinished) self->drop();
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
        if (!isClosing) socket.next_layer().isFirstOf(unsent);
        socket.text(true);
        socket.async_write(asio::buffer(unsent.front()), [self = shared_from_this()](Error error, std::size_t) {
            if (error) return;  // the read fails too
            self->unsentBytes -= self->unsent.front().size();
            self->unsent.pop_front();
            self->hasMoved();
            self->count();
            self->isWriting = false;
            self->write();
        });
    }

    websocket::stream<GatheredWrites<TcpSocket>> socket;
    Clocked& server;
    beast::flat_buffer buffer;
    bool isUnfinished = false;                // the message in the buffer
    asio::steady_timer rest{server.context};  // of it
    asio::steady_timer silence{server.context};
    std::chrono::steady_clock::time_point heardAt = std::chrono::steady_clock::now();
    std::deque<std::string> unsent;  // the first one is being written
    std::size_t unsentBytes = 0;
    Shares own;
    int messages = 0;  // that were taken
    bool isOpen = false, isClosing = false, isReading = false, isWriting = false, writesSoon = false;
};

// One connection: HTTP requests one after the other, until one of them makes it a WebSocket.
class ServedConnection : public PortLoad::Client, public std::enable_shared_from_this<ServedConnection> {
public:
    ServedConnection(TcpSocket socket, Clocked& server)
        : PortLoad::Client(server.load), stream(std::move(socket)), server(server) {}

    void read() {
        parser.emplace();
        parser->body_limit(largestMessage);
        parser->eager(true);
        turn = Turn::Theirs;
        stream.expires_after(server.opening);
        readOn();
    }

private:
    void readOn() {
        const bool hadHead = parser->is_header_done();
        isReading = true;
        http::async_read_some(stream, buffer, *parser, [self = shared_from_this(), hadHead](Error error, std::size_t) {
            self->isReading = false;
            if (error) return;
            auto& parser = *self->parser;
            self->holds(parser.get().body().size());
            if (self->isDropped()) return;
            if (parser.is_done()) {
                self->turn = Turn::Ours;
                self->stream.expires_never();
                return self->server.inTurn(self->share(), self, &ServedConnection::answer);
            }
            if (!hadHead && parser.is_header_done()) self->stream.expires_after(self->server.message);
            if (parser.get().body().size() < piece) return self->readOn();
            self->server.pieces.wait(self->share().pieces, self, &ServedConnection::readOn);
        });
    }
    Shares& share() {
        const auto& message = parser->get();
        if (websocket::is_upgrade(message)) return server.arrivals;
        return server.sharesOf({message.target().data(), message.target().size()});
    }
    void answer() {
        Shares& asked = share();
        auto message = parser->release();
        if (websocket::is_upgrade(message))
            return std::make_shared<ServedSocket>(stream.release_socket(), server)->start(message);
        HttpRequest request{.method = message.method() == http::verb::post ? HttpMethod::POST : HttpMethod::GET,
                            .url = std::string(message.target()),
                            .headers = headersOf(message),
                            .body = std::move(message.body())};
        server.waiting.insert(shared_from_this());
        // The peer may keep it for longer than the port lives.
        auto send = [weak = weak_from_this(), address = request.url](Peer::Reply reply) {
            auto self = weak.lock();
            if (!self) return;
            if (reply.response.status == 200) self->server.has(address);
            self->server.waiting.erase(self);
            self->write(std::move(reply));
        };
        server.answer(asked, [&](Peer& peer) { peer.request(request, std::move(send)); });
    }
    void write(Peer::Reply reply) {
        const auto& [response, breaksAfter] = reply;
        std::string text = "HTTP/1.1 " + std::to_string(response.status) + " " +
                           std::string(http::obsolete_reason(http::status(response.status))) + "\r\n";
        for (auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
        text += "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n";
        breaks = breaksAfter.has_value();
        const std::string_view body =
            std::string_view(response.body).substr(0, breaksAfter.value_or(std::string::npos));
        text += body.substr(0, piece);
        unsentBytes = text.size();
        unsent.push_back(std::move(text));
        for (std::size_t at = piece; at < body.size(); at += piece) {
            unsent.emplace_back(body.substr(at, piece));
            unsentBytes += unsent.back().size();
        }
        turn = Turn::Theirs;
        forgetUnsent(stream.socket(), true);
        writeOn();
    }
    void writeOn() {
        hasMoved();
        holds(unsentBytes);
        if (unsent.empty()) {
            forgetUnsent(stream.socket(), false);
            return breaks ? drop() : read();
        }
        stream.expires_after(server.message);
        stream.async_write_some(asio::buffer(unsent.front()) + taken,
                                [self = shared_from_this()](Error error, std::size_t bytes) {
                                    if (error) return;
                                    self->taken += bytes;
                                    if (self->taken == self->unsent.front().size()) {
                                        self->unsentBytes -= std::exchange(self->taken, 0);
                                        self->unsent.pop_front();
                                    }
                                    self->writeOn();
                                });
    }
    void breakOff() override {
        while (unsent.size() > 1) unsent.pop_back();
        if (!isReading) parser.reset();
        Error ignored;
        stream.socket().close(ignored);
    }

    beast::basic_stream<asio::ip::tcp, Executor> stream;
    Clocked& server;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    std::deque<std::string> unsent;  // pieces of the answer
    std::size_t taken = 0;           // bytes of the first one
    std::size_t unsentBytes = 0;     // of all of them
    bool breaks = false;             // after these
    bool isReading = false;
};

}

class ServerPort::Service {
public:
    Service(Peer& peer, int port, Limits limits)
        : server{context,
                 peer,
                 span(limits.opening),
                 span(limits.silence),
                 span(limits.message),
                 std::make_shared<PortLoad>(limits.held)},
          mostConnections(std::size_t(limits.connections ? limits.connections : systemLimit())),
          acceptor(context, {asio::ip::address_v4::loopback(), std::uint16_t(port)}) {
        acceptor.set_option(asio::socket_base::send_buffer_size(mostInSystem));  // its connections begin with these
        acceptor.set_option(asio::socket_base::receive_buffer_size(mostInSystem));
        acceptor.non_blocking(true);
    }

    ~Service() { server.load->endAll(); }

    static std::chrono::steady_clock::duration span(Duration time) {
        return std::chrono::duration_cast<std::chrono::steady_clock::duration>(time);
    }

    static long systemLimit() {
        rlimit descriptors{};
        getrlimit(RLIMIT_NOFILE, &descriptors);
        return std::max(long(descriptors.rlim_cur) - descriptorsOfOthers, 1L);
    }

    bool hasRoom() const { return server.load->connections() <= mostConnections; }
    void accept() {
        isAccepting = hasRoom();
        if (!isAccepting) return;  // the next step looks again
        acceptor.async_wait(acceptor.wait_read, [this](Error error) {
            if (error == asio::error::operation_aborted) return;
            // One after the other they would wait for what everybody else says in between.
            for (int more = mostAtOnce; more > 0 && !error && hasRoom(); --more)
                if (TcpSocket socket = acceptor.accept(error); !error) welcome(std::move(socket));
            if (error && error != asio::error::would_block) return void(isAccepting = false);
            accept();
        });
    }
    void welcome(TcpSocket socket) {
        Error ignored;
        socket.set_option(asio::ip::tcp::no_delay(true), ignored);
        if (server.load->connections() >= mostConnections) server.load->makePlace();
        std::make_shared<ServedConnection>(std::move(socket), server)->read();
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
    const std::size_t mostConnections;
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
