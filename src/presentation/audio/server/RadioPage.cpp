#include "presentation/audio/RadioPlayer.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// Without a voice service behind the server a token only says for whom and what it was asked.
class RadioPage : public ServerPage {
public:
    explicit RadioPage(GameServer& server) {
        server.on<GetRadioTokenCommand>([](ServerCall&, const GetRadioTokenCommand::Params& params) {
            return GetRadioTokenCommand::Result{params.channel_name + "/" + std::to_string(params.userId)};
        });
    }
};
const ServerPageClass<RadioPage> radioPage;

}

}
