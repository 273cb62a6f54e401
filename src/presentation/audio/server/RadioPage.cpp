#include "presentation/audio/RadioPlayer.h"
#include "server/GameServer.h"

namespace Game {

namespace {

// There is no voice service behind this server, so a token only tells which channel and player it was asked for.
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
