#pragma once
#include "app/FatalMessageManager.h"
#include "engine/async/Promise.h"
#include "net/commands/RequestException.h"

namespace Game {

struct GenericModalData;

class GameFatalMessageManager final : public FatalMessageManager {
public:
    bool busy() const override { return isBusy; }
    void showDefaultFatalPopup() override;
    void showFatalGameServerMessage(RequestErrorCode errorCode) override;
    void showFatalDLCMessage(const Failure& failure) override;
    // Also works before there is an interface: then the system shows the message, and the game ends.
    static void showFatalOutOfSpaceMessage(const Failure& failure);

    void created() override;
    Routine startupInitializer();

private:
    struct Message {
        std::string title, body;
        std::string button{};  // "OK" when it is empty
    };
    static void alertAndQuit();
    bool claimMessage();
    void handleServiceExceptionEvent(const RequestException& failure);
    void showRequestMessage(RequestErrorCode errorCode);
    static Message messageOf(RequestErrorCode errorCode);
    void showAndReload(const Message& message, const std::string& reason, std::function<void()> buttonPressed = {});
    Promise<std::optional<std::string>> openFatalPopup(std::shared_ptr<GenericModalData> modal);

    bool isBusy = false;
};

}
