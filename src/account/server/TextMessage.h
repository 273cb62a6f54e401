#pragma once
#include <string>

namespace Game {

// Reported when the server has written to a telephone. Whoever has a way to one hears it and takes the message there:
//     server.hear<TextMessage>([](ServerCall&, const TextMessage& message) { ... });
struct TextMessage {
    std::string number, text;
};

}
