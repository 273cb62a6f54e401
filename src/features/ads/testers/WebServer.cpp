/*
 * Answers HTTP requests with the text that a given function returns. The constructor takes the
 * path and the port out of the prefix and begins to listen; `Run` then serves on a thread of its
 * own, and `Stop` ends that thread before it drops the listener. A stopped server stays stopped:
 * `Run` does nothing without a listener, and `port` gives 0.
 */
#include "features/ads/testers/WebServer.h"

#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/Peer.h"
#include "engine/text/PlainText.h"

namespace Game {

class WebServer::Answers final : public Peer {
public:
    Answers(std::string path, Responder responder) : path(std::move(path)), responder(std::move(responder)) {}

    void step(Instant) override {}
    void request(const HttpRequest& request, std::function<void(Reply)> answer) override {
        Reply reply;
        try {
            // Compares beginnings only: with the path "/a", a request for "/ab" gets 200 too.
            reply.response.status = request.url.starts_with(path) ? 200 : 404;
            if (reply.response.status == 200) reply.response.body = responder(request);
            reply.response.headers.add("Content-Type", "text/html; charset=utf-8");
        } catch (...) {
            // The body is still empty here if the responder threw, since the assignment never took
            // place, and no content type was added.
            reply.response.status = 500;
        }
        answer(std::move(reply));
    }
    void opened(Client& client, const SocketRequest&) override { client.cut(); }
    void received(Client&, std::string) override {}
    void closed(Client&) override {}

private:
    const std::string path;
    const Responder responder;
};

WebServer::WebServer(const std::string& prefix, Responder responder) {
    const auto url = readUrl(prefix);
    const auto port = url ? readNumber<std::uint16_t>(url->port) : std::nullopt;
    if (!port) throw std::invalid_argument(prefix + " is no address to listen at");
    answers = std::make_unique<Answers>(url->target, std::move(responder));
    // The port is given the answers by reference, so they are made first and, as the earlier
    // member, destroyed last.
    listener = std::make_unique<ServerPort>(*answers, *port);
}

WebServer::~WebServer() { Stop(); }

int WebServer::port() const { return listener ? listener->port() : 0; }

void WebServer::Run() {
    if (!listener || running.joinable()) return;
    logInfo("Kicking up a webserver real quick.");
    running = std::thread([port = listener.get()] {
        try {
            port->run();
        } catch (const std::exception&) {  // it has stopped listening
        }
    });
}

void WebServer::Stop() {
    if (!listener) return;
    listener->stop();
    // The thread uses a plain pointer to the listener, so the join must come after `stop`, which
    // lets `run` return, and before the reset.
    if (running.joinable()) running.join();
    listener.reset();
}

}
