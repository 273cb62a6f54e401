// What anybody may send: frames to the client, frames to the server, and JSON of both kinds. Nothing but a refusal may
// come of it.
#include "engine/log/Log.h"
#include "net/commands/ClientCommand.h"
#include "net/transport/TransportMessages.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

// Drops whatever the server answers, as only the handling of the input matters here.
struct QuietClient final : Peer::Client {
    void send(std::string) override {}
    void close(std::string) override {}
    void cut() override {}
};

void readAsClient(std::string_view text) {
    try {
        auto frame = Game::readFrame(text);
        // What came in may be spaced or ordered differently, so it is not compared itself: the
        // text written once has to equal the text written after reading that again.
        std::string again = Game::writeFrame(frame);
        if (Game::writeFrame(Game::readFrame(again)) != again) std::abort();
    } catch (const JsonError&) {
    }
}

void readAsServer(std::string_view text) {
    static GameServer server;
    static QuietClient client;
    // Opening and the first message happen once, while this static is initialised. Later inputs
    // reach the same server and client, so the state one input leaves behind is there for the
    // next.
    static bool isOpen =
        (server.opened(client, {"/ws-api/", {{"network-id", "ANONYMOUS_DEVICE"}, {"authorization", "x"}}}),
         server.received(client, R"({"type":"ClientInitMessage"})"), true);
    if (isOpen) server.received(client, std::string(text));
}

}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    LogCapture quiet;
    Game::registerByUse<Game::ApplicationMessage, ClientCommandResponse>();
    readAsClient(text);
    readAsServer(text);
    return 0;
}
