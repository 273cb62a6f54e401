/*
 * Plays a network between a game and a Peer on a single thread, by the world's clock. Requests,
 * replies and socket texts all join one queue in Line, each with a due time, and step() runs them
 * from the front when they are due and, for sockets, when the line speed has let their bytes
 * through. A socket consists of an End, which the server writes to, and a ClientEnd that the game
 * holds; both send through the same queue. Line also keeps the open exchanges, whose time limits
 * it checks in each step, and the open sockets, so that it can cut them together.
 */
#include "engine/net/LocalLink.h"

#include "engine/net/Http.h"
#include "engine/world/World.h"

namespace engine {

// One HTTP exchange, seen by its caller.
struct LocalLink::Exchange {
    HttpRequest request;
    Promise<HttpResponse> promise;
    double began = 0;
    // Set when the request reaches a peer that answers the door; until then connectTimeout
    // applies.
    bool isConnected = false;

    void end(HttpEnd end, std::string error = {}) {
        promise.resolveIfPending(HttpResponse{.end = end, .error = std::move(error)});
    }
    void checkTime(double now) {
        auto isOver = [now](double since, Duration limit) { return now - since >= toSeconds(limit); };
        if (request.cancel.stop_requested())
            end(HttpEnd::Aborted);
        else if (!isConnected && isOver(began, request.connectTimeout))
            end(HttpEnd::ConnectTimedOut, "no connection in time");
        else if (request.timeout && isOver(began, *request.timeout))
            end(HttpEnd::TimedOut, "no answer in time");
        else if (request.stallTimeout && isOver(began, *request.stallTimeout))
            end(HttpEnd::TimedOut, "stalled");
    }
    void arrive(Peer::Reply reply) {
        // The exchange may have timed out or been cancelled while the reply was under way.
        if (!promise.isPending()) return;
        HttpResponse response = std::move(reply.response);
        // A body of 1000 bytes that breaks after 400 arrives as 400 bytes and Failed. A break at
        // or past its end changes nothing.
        if (reply.breaksAfter && *reply.breaksAfter < response.body.size()) {
            response.body.resize(*reply.breaksAfter);
            response.end = HttpEnd::Failed;
            response.error = "the connection broke";
        }
        if (request.onData) {
            // Taken out, so that the head handed to onData has no body.
            std::string body = std::exchange(response.body, {});
            try {
                for (std::size_t at = 0; at < body.size() && promise.isPending() && !request.cancel.stop_requested();
                     at += HttpRequest::fragmentSize)
                    request.onData(response, std::string_view(body).substr(at, HttpRequest::fragmentSize));
            } catch (...) {
                return promise.reject(Failure::current());
            }
        }
        // onData itself may have asked for the stop.
        if (request.cancel.stop_requested())
            end(HttpEnd::Aborted);
        else
            promise.resolve(std::move(response));
    }
};

struct LocalLink::Line : std::enable_shared_from_this<Line> {
    Line(World& world, Peer& peer) : world(world), peer(peer) {}

    // What a socket sends has a length, and takes its time on a slow line.
    void later(std::function<void()> action, std::shared_ptr<End> end = {}, std::size_t bytes = 0) {
        double due = world.time.real + toSeconds(weather.delay);
        // Never due before the one in front, which keeps the order when the delay shrinks: after a
        // message due at 3.0, one that would be due at 1.6 waits until 3.0 as well.
        if (!underWay.empty()) due = std::max(due, underWay.back().due);
        underWay.push_back({due, std::move(action), std::move(end), bytes});
    }
    void awaitFrame() {
        world.post([weak = weak_from_this()] {
            if (auto line = weak.lock()) line->frame();
        });
    }
    void frame() {
        // Each frame books the next one, before the step, so that a throw in there does not end
        // the chain.
        awaitFrame();
        step();
    }
    void step() {
        stepPeer();
        // The bytes that fit through since the last step: 1000 a second over half a second make
        // 500. A second step at the same moment gets none.
        auto room = std::size_t(weather.bytesPerSecond * (world.time.real - std::exchange(lastStep, world.time.real)));
        auto arrives = [this, &room] {
            // moveOn() comes last, as it uses up room and tells the client about the bytes. Only
            // the front message is looked at, so a long text holds up everything behind it.
            return !underWay.empty() && !weather.isHanging && underWay.front().due <= world.time.real &&
                   moveOn(underWay.front(), room);
        };
        // The count is fixed beforehand: what the actions send waits for a later step even without
        // delay, and two ends that answer each other cannot keep this loop going.
        for (std::size_t count = underWay.size(); count > 0 && arrives(); --count) {
            auto action = std::move(underWay.front().action);
            // Out of the queue before it runs, since the action may add messages or step again.
            underWay.pop_front();
            action();
        }
        auto open = exchanges;  // callbacks ask for more
        for (auto& exchange : open) exchange->checkTime(world.time.real);
        std::erase_if(exchanges, [](auto& exchange) { return !exchange->promise.isPending(); });
    }
    struct Message {
        double due;
        std::function<void()> action;
        // Empty for HTTP, which the line speed does not slow down.
        std::shared_ptr<End> end;
        std::size_t bytesLeft;
    };
    bool moveOn(Message& message, std::size_t& room) const;  // true once all of it is there
    // Whether this message arrives, or is the one at which the link breaks.
    bool carries() {
        ++messagesCarried;
        // With 3, two messages pass and the third is lost in the cut. The counter then rests at 0,
        // so no other cut follows.
        if (weather.messagesUntilCut == 0 || --weather.messagesUntilCut > 0) return true;
        cutSockets();
        return false;
    }
    void cutSockets();
    void stepPeer() { peer.step(world.clock().utc() + weather.clockAhead); }

    World& world;
    Peer& peer;
    Weather weather;
    double lastStep = 0;
    int messagesCarried = 0;
    std::deque<Message> underWay;
    std::vector<std::shared_ptr<Exchange>> exchanges;
    std::vector<std::shared_ptr<End>> ends;  // of open sockets
};

// The server's end of a socket, which also knows the client's callbacks.
class LocalLink::End final : public Peer::Client, public std::enable_shared_from_this<End> {
public:
    End(std::weak_ptr<Line> line, SocketEvents events) : line(std::move(line)), events(std::move(events)) {}

    void send(std::string text) override {
        const std::size_t bytes = text.size();
        toClient(
            [text = std::move(text)](End& end) {
                // Counted on arrival, not when sent. A cut here has already finished this socket.
                if (auto on = end.line.lock(); on && !on->carries()) return;
                if (end.events.received) end.events.received(text);
            },
            bytes);
    }
    void close(std::string reason = {}) override {
        toClient([reason](End& end) { end.finish([&](SocketEvents& events) { events.closed(1000, reason); }); });
    }
    // Acts at once, unlike close(), which queues behind the texts sent before it. Whatever is
    // still under way finds isOver set and is dropped.
    void cut() override {
        finish([](SocketEvents& events) { events.failed("the connection broke"); });
    }

    void open(SocketRequest request) {
        toServer([request = std::move(request)](End& end, Line& line) {
            if (line.weather.isDown) return end.finish([](SocketEvents& events) { events.failed("nobody answers"); });
            end.isOpen = true;
            // Queued before the peer hears of the socket, so that `opened` reaches the client
            // ahead of any text the peer sends from within its own `opened`.
            end.toClient([](End& end) {
                if (end.events.opened) end.events.opened();
            });
            line.peer.opened(end, request);
        });
    }
    template <class F>
    void toClient(F action, std::size_t bytes = 0) {
        send(bytes, [self = shared_from_this(), action = std::move(action)](Line&) {
            if (!self->isOver) action(*self);
        });
    }
    template <class F>
    void toServer(F action, std::size_t bytes = 0) {
        send(bytes, [self = shared_from_this(), action = std::move(action)](Line& line) {
            if (!self->isOver) action(*self, line);
        });
    }
    // Both ends hear of it, the client last.
    template <class F>
    void finish(F tell) {
        // Runs once, even when the peer cuts the socket again while it is told about the end.
        if (std::exchange(isOver, true)) return;
        auto last = std::exchange(events, {});
        auto on = line.lock();
        auto self = shared_from_this();  // the list may hold the last one
        if (on) std::erase(on->ends, self);
        // A peer that never heard of the opening hears nothing of the end.
        if (on && isOpen) on->peer.closed(*this);
        // Empty after silence(): a client that has let go of its socket is told nothing.
        if (last.closed) tell(last);
    }
    void silence() { events = {}; }
    void pong() {
        // Does nothing on arrival; its 2 bytes reach `heard` through moved() and so answer the
        // ping.
        toClient([](End&) {}, 2);
    }

    bool hasEnded() const { return isOver; }
    void moved(std::size_t bytes) {
        if (events.heard) events.heard(bytes);
    }

private:
    void send(std::size_t bytes, std::function<void(Line&)> action) {
        // A bare pointer, because the action lies in the Line's own queue and a shared one would
        // keep the Line alive in a circle.
        if (auto on = line.lock())
            on->later([on = on.get(), action = std::move(action)] { action(*on); }, shared_from_this(), bytes);
    }

    std::weak_ptr<Line> line;
    SocketEvents events;
    bool isOpen = false, isOver = false;
};

class LocalLink::ClientEnd final : public Socket {
public:
    explicit ClientEnd(std::shared_ptr<End> end) : end(std::move(end)) {}
    ~ClientEnd() override {
        // Callbacks stop at once, while the cut travels as a message, so texts sent earlier still
        // reach the server first.
        end->silence();
        end->toServer([](End& end, Line&) { end.cut(); });
    }
    void send(std::string text) override {
        const std::size_t bytes = text.size();
        end->toServer(
            [text = std::move(text)](End& end, Line& line) {
                if (line.carries()) line.peer.received(end, text);
            },
            bytes);
    }
    void ping() override {
        end->toServer([](End& end, Line&) { end.pong(); });
    }
    void close() override {
        // Goes to the server's end and back. Both sides hear of the closing when it returns.
        end->toServer([](End& end, Line&) { end.close(); });
    }

private:
    std::shared_ptr<End> end;
};

// The peer sees only path and query. An address that cannot be read counts as "/".
static std::string targetOf(const std::string& address) {
    auto url = readUrl(address);
    return url ? url->target : "/";
}

// The first frame is booked out here, as weak_from_this() is empty while Line is still being
// constructed.
LocalLink::LocalLink(World& world, Peer& peer) : line(std::make_shared<Line>(world, peer)) { line->awaitFrame(); }
LocalLink::~LocalLink() {
    // Walks a list taken out of the Line, because finish() erases from the one in there.
    for (auto& end : std::exchange(line->ends, {})) {
        end->silence();
        end->cut();  // the server must not write to it any more
    }
}
// An extra step between frames; it books no further frame.
void LocalLink::deliver() { line->step(); }
LocalLink::Weather& LocalLink::weather() { return line->weather; }

Promise<HttpResponse> LocalLink::send(HttpRequest request) {
    auto exchange = std::make_shared<Exchange>();
    exchange->request = std::move(request);
    exchange->request.url = targetOf(exchange->request.url);
    exchange->began = line->world.time.real;
    line->exchanges.push_back(exchange);
    // Holds the Line weakly, since this lies in its own queue.
    line->later([exchange, weak = std::weak_ptr(line)] {
        auto line = weak.lock();
        // Given up on the way: the peer never sees the request.
        if (!line || !exchange->promise.isPending()) return;
        if (line->weather.isDown) return exchange->end(HttpEnd::Failed, "nobody answers");
        exchange->isConnected = true;
        // The peer may answer later, even after the link is gone. The reply then travels back with
        // a delay of its own.
        line->peer.request(exchange->request, [exchange, weak](Peer::Reply reply) {
            if (auto line = weak.lock()) line->later([exchange, reply = std::move(reply)] { exchange->arrive(reply); });
        });
    });
    return exchange->promise;
}

std::unique_ptr<Socket> LocalLink::open(SocketRequest request, SocketEvents events) {
    auto end = std::make_shared<End>(line, std::move(events));
    line->ends.push_back(end);
    request.url = targetOf(request.url);
    end->open(std::move(request));
    return std::make_unique<ClientEnd>(end);
}

bool LocalLink::Line::moveOn(Message& message, std::size_t& room) const {
    // The message of an ended socket passes without using up room, as its action does nothing any
    // more.
    if (!message.end || message.end->hasEnded()) return true;
    // With room for 500 bytes, a text of 800 moves on by 500, reports them and keeps 300 for later
    // steps. A message of 0 bytes passes even without room.
    const std::size_t part = weather.bytesPerSecond > 0 ? std::min(message.bytesLeft, room) : message.bytesLeft;
    room -= std::min(part, room);
    message.bytesLeft -= part;
    if (part > 0) message.end->moved(part);
    return message.bytesLeft == 0;
}

void LocalLink::Line::cutSockets() {
    // cut() erases from `ends`, so the loop runs over a list taken out of it.
    for (auto& end : std::exchange(ends, {})) end->cut();
}
void LocalLink::cutSockets() { line->cutSockets(); }
int LocalLink::messagesCarried() const { return line->messagesCarried; }

}
