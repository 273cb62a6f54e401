#pragma once
#include "net/proxy/Topic.h"
#include "net/transport/TransportLayer.h"

namespace Game {

// The server as the rest of the client sees it: messages go out with a fresh id, and what comes in reaches its topic,
// the failures' handler or the subclass. Main thread only. Whoever calls it, also from outside a frame or from another
// player's game in this process, speaks for the game that made it.
class ServerProxy : public Object {
public:
    ServerProxy(std::function<std::string()> urlSupplier, std::function<void(HttpHeaders&)> requestDecorator);

    void start() { inOwnWorld(&TransportLayer::start); }
    void stop() { inOwnWorld(&TransportLayer::stop); }
    void pause() { inOwnWorld(&TransportLayer::pause); }
    Promise<> resume() { return inOwnWorld(&TransportLayer::resume); }
    bool closeSocket() { return inOwnWorld(&TransportLayer::closeSocket); }

    // Gives the id under which it goes. The message is the proxy's own from here on: it may be sent again, and is
    // written on another thread.
    template <class M>
    std::string sendApplicationMessage(M message) {
        registerByUse<ApplicationMessage, M>();
        return send(std::make_shared<M>(std::move(message)));
    }

    bool connected() const { return transportLayer.sessionEstablished(); }
    const std::string& serverId() const { return transportLayer.serverId(); }
    const auto& connectionLogs() const { return transportLayer.connectionLogs(); }
    Event<bool>& connectionStatusChanged() { return transportLayer.sessionEstablishedChanged; }

    // Throws std::logic_error when the id is taken.
    void addTopic(std::string_view id);
    // Throws std::out_of_range for an id that no feature has named.
    Topic& getTopic(std::string_view id);
    template <class T>
    Topic& topic();

protected:
    virtual bool handleApplicationMessage(const ApplicationMessage& message) = 0;  // false when it is none of its own
    virtual void handleServiceException(const std::optional<ServiceException>& exception) = 0;
    virtual void handleRequestException(RequestExceptionPointer exception) = 0;

    // Of all features, as they named them.
    static std::vector<std::string_view>& topicNames();

    World& world = World::current();

private:
    template <class R>
    R inOwnWorld(R (TransportLayer::*call)()) {
        World::Scope scope(world);
        return (transportLayer.*call)();
    }
    template <class T>
    struct TopicName {
        static inline const bool isListed = (topicNames().push_back(T::id), true);
    };

    std::string send(std::shared_ptr<ApplicationMessage> message);
    void handleReceivedMessage(const ApplicationMessage& message);

    std::unordered_map<std::string, std::unique_ptr<Topic>> topics;
    TransportLayer transportLayer;
};

template <class T>
Topic& ServerProxy::topic() {
    (void)&TopicName<T>::isListed;
    return getTopic(T::id);
}

template <class M>
void Topic::sendMessage(M message) {
    message.topic = topicId;
    serverProxy.sendApplicationMessage(std::move(message));
}

}
