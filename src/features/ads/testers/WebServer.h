#pragma once
#include <memory>
#include <thread>

#include "engine/net/Http.h"

namespace engine {
class ServerPort;
}

namespace Game {

using namespace engine;

// Shows a page to browsers on this machine, and to nobody else.
class WebServer {
public:
    // Returns the text of the page. It is called on another thread, so it must not touch anything of the game. When it
    // throws, the answer is empty, with status 500.
    using Responder = std::function<std::string(const HttpRequest& request)>;

    // Listens from here on, at a prefix such as "http://127.0.0.1:5668/"; port 0 is any free one. Throws
    // std::runtime_error when the port is taken.
    WebServer(const std::string& prefix, Responder responder);
    ~WebServer();
    int port() const;

    void Run();   // answers, until `Stop`
    void Stop();  // waits for the answer that is being given

private:
    class Answers;
    std::unique_ptr<Answers> answers;
    std::unique_ptr<ServerPort> listener;  // none once it was stopped
    std::thread running;
};

}
