#pragma once
#include <typeindex>
#include <unordered_map>

#include "net/transport/TransportMessages.h"

namespace Game {

class ServerProxy;

// A named channel for the server's pushes. The feature that owns it names it once, and subscribes to messages by their
// class:
//     struct DivoTopic { static constexpr std::string_view id = "divo"; };
//     proxy.topic<DivoTopic>().subscribe<DivoConfigUpdatedMessage>(this, [this](const DivoConfigUpdatedMessage& push) {
//     ... });
class Topic {
public:
    Topic(ServerProxy& serverProxy, std::string id) : serverProxy(serverProxy), topicId(std::move(id)) {}
    const std::string& id() const { return topicId; }

    template <class M>
    void subscribe(Object* owner, std::type_identity_t<std::function<void(const M&)>> handler) {
        registerByUse<ApplicationMessage, M>();
        handlers[typeid(M)].subscribe(owner, [handler = std::move(handler)](const ApplicationMessage& message) {
            handler(static_cast<const M&>(message));
        });
    }
    template <class M>
    void sendMessage(M message);

    bool handleReceivedMessage(const ApplicationMessage& message);  // false if nobody has subscribed to its class

private:
    ServerProxy& serverProxy;
    std::string topicId;
    std::unordered_map<std::type_index, Event<const ApplicationMessage&>> handlers;
};

}
