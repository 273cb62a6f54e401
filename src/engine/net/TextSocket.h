#pragma once
#include <boost/asio/post.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <boost/beast/websocket/teardown.hpp>

// For files that include Boost anyway.
namespace engine {

// The layer below a TextSocket. Short messages that are sent at the same time leave in one call of the system, which
// takes longer than all else that is done for them.
template <class Stream>
class GatheredWrites : public Stream {
public:
    using Stream::Stream;
    explicit GatheredWrites(Stream&& stream) : Stream(std::move(stream)) {}

    // To be called before each message is written, the first one of these. If the next one is short, too, it waits for
    // that one, which then has to follow.
    void beginFirstOf(const std::deque<std::string>& messages) {
        constexpr std::size_t longest = 4096, most = 65'536;  // bytes of a message, and of all that wait together
        isMoreToCome =
            messages.size() > 1 && std::max(messages[0].size(), messages[1].size()) <= longest && waiting.size() < most;
    }
    void waitForNoMore() { isMoreToCome = false; }

    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        if (!isMoreToCome && waiting.empty()) {
            Stream::async_write_some(buffers, std::forward<Handler>(handler));
            return;
        }
        const std::size_t size = boost::asio::buffer_size(buffers), before = waiting.size();
        waiting.resize(before + size);
        boost::asio::buffer_copy(boost::asio::buffer(waiting.data() + before, size), buffers);
        auto done = [handler = std::decay_t<Handler>(std::forward<Handler>(handler)),
                     size](boost::system::error_code error) mutable { handler(error, error ? 0 : size); };
        if (isMoreToCome)
            return boost::asio::post(this->get_executor(), [done = std::move(done)]() mutable { done({}); });
        auto text = std::make_unique<std::string>(std::exchange(waiting, {}));
        const auto all = boost::asio::buffer(*text);
        boost::asio::async_write(static_cast<Stream&>(*this), all,
                                 [text = std::move(text), done = std::move(done)](
                                     boost::system::error_code error, std::size_t) mutable { done(error); });
    }

private:
    std::string waiting;
    bool isMoreToCome = false;
};

// The WebSocket asks for these by name.
template <class Stream>
void teardown(boost::beast::role_type role, GatheredWrites<Stream>& stream, boost::system::error_code& error) {
    using boost::beast::websocket::teardown;
    teardown(role, static_cast<Stream&>(stream), error);
}
template <class Stream, class Handler>
void async_teardown(boost::beast::role_type role, GatheredWrites<Stream>& stream, Handler&& handler) {
    using boost::beast::websocket::async_teardown;
    async_teardown(role, static_cast<Stream&>(stream), std::forward<Handler>(handler));
}

// A WebSocket that sends texts in their order. The owner of each call lives until that is done.
template <class Layer>
class TextSocket : public boost::beast::websocket::stream<GatheredWrites<Layer>> {
    using Stream = boost::beast::websocket::stream<GatheredWrites<Layer>>;

public:
    using Stream::Stream;
    using Owner = std::shared_ptr<void>;

    std::function<void()> hasSent;  // one of the texts

    void add(std::string text) {
        bytes += text.size();
        unsent.push_back(std::move(text));
    }
    std::size_t unsentBytes() const { return bytes; }
    void forgetUnsent() {  // all but the first one, which may be on its way
        for (; unsent.size() > 1; unsent.pop_back()) bytes -= unsent.back().size();
    }

    // Behind all that is added right now, so that it leaves together.
    void sendSoon(Owner owner) {
        if (isWriting || std::exchange(sendsSoon, true)) return;
        boost::asio::post(this->get_executor(), [this, owner = std::move(owner)]() mutable {
            sendsSoon = false;
            send(std::move(owner));
        });
    }
    // Says goodbye. `closed` gets the error, if there was one.
    template <class Closed>
    void closeBehindText(const boost::beast::websocket::close_reason& reason, Owner owner, Closed closed) {
        isEnding = true;
        this->next_layer().waitForNoMore();
        send(std::move(owner));
        this->async_close(reason, std::move(closed));
    }
    bool isClosing() const { return isEnding; }

private:
    void send(Owner owner) {
        if (unsent.empty() || std::exchange(isWriting, true)) return;
        if (!isEnding) this->next_layer().beginFirstOf(unsent);
        this->async_write(boost::asio::buffer(unsent.front()),
                          [this, owner = std::move(owner)](boost::system::error_code error, std::size_t) mutable {
                              if (error) return;  // the read fails too, and tells
                              bytes -= unsent.front().size();
                              unsent.pop_front();
                              isWriting = false;
                              if (hasSent) hasSent();
                              send(std::move(owner));
                          });
    }

    std::deque<std::string> unsent;  // the first one is being written
    std::size_t bytes = 0;           // of all of them
    bool isEnding = false, isWriting = false, sendsSoon = false;
};

}
