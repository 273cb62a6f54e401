/*
 * Runs the loopback port on the one thread that calls `run`. Service accepts connections and steps
 * the peer by a timer. Each ServedConnection reads a request, checks its host, gives it to the
 * peer, writes the answer in pieces and starts over; an upgrade passes its TCP socket on to a
 * ServedSocket. All of them share one SharedPeer, whose PortLoad counts places and bytes and may
 * drop a connection in the middle of a call, so code after `holds` must expect that.
 */
#include <sys/resource.h>

#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/net/Peer.h"
#include "engine/net/ServedSocket.h"
#include "engine/text/PlainText.h"

namespace engine {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using Error = boost::system::error_code;
using TcpSocket = ServedSocket::TcpSocket;

// Also the longest pause, apart from work under way, before accepting is tried again.
constexpr auto stepTime = std::chrono::milliseconds(10);
// Bytes, each way. The system takes no more of an answer at once, so that each piece that leaves says that somebody reads.
constexpr int mostInSystem = 1 << 17;
constexpr long descriptorsOfOthers = 64;  // files that the peer opens, and what the process has anyway
constexpr int mostAtOnce = 64;            // connections that come in before those inside go on

HttpHeaders headersOf(const auto& message) {
    HttpHeaders headers;
    for (auto& field : message) headers.add(std::string(field.name_string()), std::string(field.value()));
    return headers;
}

// A browser says under which name it came here. Anybody could let a name of theirs lead to this machine, and their page
// would then read what is served for this machine alone. Who says no name is no browser.
bool isForThisMachine(const HttpHeaders& headers) {
    // `localhost:8080` passes whatever its port, and `[::1]:8080` is compared as `::1`. A name
    // that readUrl cannot read is refused.
    const std::string* host = headers.find("Host");
    if (!host) return true;
    const auto address = readUrl("http://" + *host);
    return address &&
           (isSameWord(address->host, "localhost") || address->host == "127.0.0.1" || address->host == "::1");
}

// What the system has not sent yet when a connection is closed. It would keep that for minutes.
enum class Unsent { Sent, Forgotten };
// Lingering for 0 seconds makes the close throw away what is unsent and reset the connection. With
// lingering off, the close returns at once and the system goes on sending.
void whenClosed(auto& socket, Unsent unsent) {
    Error ignored;
    socket.set_option(asio::socket_base::linger(unsent == Unsent::Forgotten, 0), ignored);
}

// One connection: HTTP requests one after the other, until one of them makes it a WebSocket.
class ServedConnection final : public PortLoad::Client, public std::enable_shared_from_this<ServedConnection> {
public:
    ServedConnection(TcpSocket socket, SharedPeer& server)
        : PortLoad::Client(server.load), stream(std::move(socket)), server(server) {}

    // A parser serves one message only, so each request gets a new one. The buffer stays, as it
    // may already hold the start of the next request. The deadline covers the wait for a request
    // and its whole head; it is not renewed by single bytes.
    void read() {
        parser.emplace();
        parser->body_limit(SharedPeer::largestMessage);
        parser->eager(true);
        turn = Turn::Theirs;
        stream.expires_after(server.opening);
        readOn();
    }

private:
    static constexpr std::size_t piece = SharedPeer::piece;

    void readOn() {
        // Remembered so that the longer deadline is set just once, by the read that completes the
        // head. Later pieces of the body do not extend it.
        const bool hadHead = parser->is_header_done();
        isReading = true;
        http::async_read_some(stream, buffer, *parser, [self = shared_from_this(), hadHead](Error error, std::size_t) {
            self->isReading = false;
            // Nothing new is started, so the connection goes with its last pointer and gives up
            // its place in the destructor.
            if (error) return;
            auto& parser = *self->parser;
            self->holds(parser.get().body().size());
            // A drop in `holds` has reset the parser, as no read is pending. The reference above
            // is then dead and must not be touched.
            if (self->isDropped()) return;
            if (parser.is_done()) {
                // From here the client waits for the port: makePlace passes it over, and no
                // deadline runs while the peer thinks.
                self->turn = Turn::Ours;
                self->stream.expires_never();
                return self->server.inTurn(self->share(), self, &ServedConnection::answer);
            }
            if (!hadHead && parser.is_header_done()) self->stream.expires_after(self->server.message);
            if (parser.get().body().size() < piece) return self->readOn();
            self->server.pieces.wait(self->share().pieces, self, &ServedConnection::readOn);
        });
    }
    // Needs a parser with a complete head. That holds for both callers: the body has begun or the
    // message is done.
    SharedPeer::Shares& share() {
        const auto& message = parser->get();
        if (websocket::is_upgrade(message)) return server.arrivals;
        return server.sharesOf({message.target().data(), message.target().size()});
    }
    void answer() {
        // Must come before the release, which takes the message out of the parser.
        SharedPeer::Shares& asked = share();
        auto message = parser->release();
        HttpHeaders headers = headersOf(message);
        // Stands before the upgrade, so that pages under a foreign name get no WebSocket either.
        if (!isForThisMachine(headers))
            return write({{.status = 403, .body = "This server has no other name than localhost and 127.0.0.1."}});
        if (websocket::is_upgrade(message)) {
            // The option stays with the socket when it changes hands, so a WebSocket that is cut
            // leaves nothing behind in the system. Until this object is gone, both count as
            // connections.
            whenClosed(stream.socket(), Unsent::Forgotten);
            return std::make_shared<ServedSocket>(stream.release_socket(), server)
                ->start(message, {std::string(message.target()), std::move(headers)});
        }
        HttpRequest request{.method = message.method() == http::verb::post ? HttpMethod::POST : HttpMethod::GET,
                            .url = std::string(message.target()),
                            .headers = std::move(headers),
                            .body = std::move(message.body())};
        // No read or write is pending while the peer thinks, and its callback holds only a weak
        // pointer. This set keeps the connection alive until the answer.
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
    // Content-Length names the full body even when the answer is to break: of 1000 bytes with
    // `breaksAfter` 400, the head promises 1000, 400 are sent and the connection is cut, so the
    // client can tell.
    void write(Peer::Reply reply) {
        const auto& [response, breaksAfter] = reply;
        std::string text = "HTTP/1.1 " + std::to_string(response.status) + " " +
                           std::string(http::obsolete_reason(http::status(response.status))) + "\r\n";
        for (auto& [name, value] : response.headers) text += name + ": " + value + "\r\n";
        text += "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n";
        breaks = breaksAfter.has_value();
        const std::string_view body =
            std::string_view(response.body).substr(0, breaksAfter.value_or(std::string::npos));
        // The first piece travels with the head. The rest is split so that memory is freed, and
        // the count falls, with each piece that is taken.
        text += body.substr(0, piece);
        unsentBytes = text.size();
        unsent.push_back(std::move(text));
        for (std::size_t at = piece; at < body.size(); at += piece) {
            unsent.emplace_back(body.substr(at, piece));
            unsentBytes += unsent.back().size();
        }
        turn = Turn::Theirs;
        whenClosed(stream.socket(), Unsent::Forgotten);
        writeOn();
    }
    // Sends one portion and comes back until nothing is left. If `holds` drops the connection, one
    // piece is still there, the write on the closed socket fails, and the handler lets go.
    void writeOn() {
        hasMoved();
        holds(unsentBytes);
        if (unsent.empty()) {
            // The last bytes may still be in the system. They shall arrive even if the connection
            // is closed now, as it is for an answer that breaks.
            whenClosed(stream.socket(), Unsent::Sent);
            return breaks ? drop() : read();
        }
        // Renewed for each portion, so a slow reader gets everything as long as it keeps taking
        // some.
        stream.expires_after(server.message);
        // The system may take only part: after 300 of 1000 bytes the next write begins at 300.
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
    // The first piece stays, since a pending write may still read from it. Likewise the parser
    // stays while a read uses it.
    void breakOff() override {
        while (unsent.size() > 1) unsent.pop_back();
        if (!isReading) parser.reset();
        Error ignored;
        stream.socket().close(ignored);
    }

    beast::basic_stream<asio::ip::tcp, SharedPeer::Executor> stream;
    SharedPeer& server;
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
        // The loop in `accept` goes on until nobody is waiting. A blocking call would then halt
        // the only thread.
        acceptor.non_blocking(true);
    }

    // Open WebSockets report `closed` to the peer here, while the server they do it through still
    // exists.
    ~Service() { server.load->endAll(); }

    static std::chrono::steady_clock::duration span(Duration time) {
        return std::chrono::duration_cast<std::chrono::steady_clock::duration>(time);
    }

    // A soft limit of 1024 descriptors leaves 960 connections; a very low one still leaves 1.
    static long systemLimit() {
        rlimit descriptors{};
        getrlimit(RLIMIT_NOFILE, &descriptors);
        return std::max(long(descriptors.rlim_cur) - descriptorsOfOthers, 1L);
    }

    // Equality counts as room, because the one who comes in can push another out. With 960 places
    // all taken, the next is let in and makePlace drops somebody. If nobody can go, there are 961,
    // and accepting pauses until one leaves.
    bool hasRoom() const { return server.load->connections() <= mostConnections; }
    void accept() {
        isAccepting = hasRoom();
        if (!isAccepting) return;  // the next step looks again
        acceptor.async_wait(acceptor.wait_read, [this](Error error) {
            if (error == asio::error::operation_aborted) return;
            // One after the other they would wait for what everybody else says in between.
            for (int more = mostAtOnce; more > 0 && !error && hasRoom(); --more)
                if (TcpSocket socket = acceptor.accept(error); !error) welcome(std::move(socket));
            // would_block only says that nobody else is waiting. After other errors, such as too
            // few descriptors, an immediate new wait could fire again and again, so the next step
            // tries instead.
            if (error && error != asio::error::would_block) return void(isAccepting = false);
            accept();
        });
    }
    void welcome(TcpSocket socket) {
        Error ignored;
        socket.set_option(asio::ip::tcp::no_delay(true), ignored);
        // Before the new connection is made, since its constructor enters it in the list from
        // which one is chosen.
        if (server.load->connections() >= mostConnections) server.load->makePlace();
        std::make_shared<ServedConnection>(std::move(socket), server)->read();
    }
    // Sets itself again after the work is done, so steps never pile up. The pending timer also
    // keeps `run` from returning for lack of work.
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
    SharedPeer server;
    const std::size_t mostConnections;
    bool isAccepting = false;
    asio::basic_socket_acceptor<asio::ip::tcp, SharedPeer::Executor> acceptor;
    asio::steady_timer timer{context};
};

ServerPort::ServerPort(Peer& peer, int port, Limits limits) : service(std::make_unique<Service>(peer, port, limits)) {}
ServerPort::~ServerPort() = default;
// Asks the socket, so that port 0 yields the number which the system has chosen.
int ServerPort::port() const { return service->acceptor.local_endpoint().port(); }
void ServerPort::run() {
    service->accept();
    service->step();
    service->context.run();
}
// Handlers that have not run stay in the context and are destroyed with it, together with the
// connections they hold.
void ServerPort::stop() { service->context.stop(); }

}
