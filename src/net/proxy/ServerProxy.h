#pragma once
#include "net/proxy/Topic.h"
#include "net/transport/TransportLayer.h"

namespace Game {

// The rest of the client talks to the server through this class. Each message goes out with a new id. Incoming messages
// go to their topic, to the handler for failures or to the subclass. Main thread only. All calls run in the world of
// the game that made this object, even if they come from outside a frame, or from another player's game in the same
// process.
class ServerProxy : public Object {
public:
    ServerProxy(std::function<std::string()> urlSupplier, std::function<void(HttpHeaders&)> requestDecorator);

    void start() { inOwnWorld(&TransportLayer::start); }
    void stop() { inOwnWorld(&TransportLayer::stop); }
    void pause() { inOwnWorld(&TransportLayer::pause); }
    Promise<> resume() { return inOwnWorld(&TransportLayer::resume); }
    bool closeSocket() { return inOwnWorld(&TransportLayer::closeSocket); }

    // Returns the id of the sent message. The message belongs to the proxy from now on, because it may be sent again,
    // and is written on another thread.
    template <class M>
    std::string sendApplicationMessage(M message) {
        registerByUse<ApplicationMessage, M>();
        return send(std::make_shared<M>(std::move(message)));
    }

    bool connected() const { return transportLayer.sessionEstablished(); }
    const std::string& serverId() const { return transportLayer.serverId(); }
    const auto& connectionLogs() const { return transportLayer.connectionLogs(); }
    Event<bool>& connectionStatusChanged() { return transportLayer.sessionEstablishedChanged; }

    // Throws std::logic_error if the id is already in use.
    void addTopic(std::string_view id);
    // Throws std::out_of_range if no feature has named this id.
    Topic& getTopic(std::string_view id);
    template <class T>
    Topic& topic();

protected:
    virtual bool handleApplicationMessage(const ApplicationMessage& message) = 0;  // false if it has no use for it
    virtual void handleServiceException(const std::optional<ServiceException>& exception) = 0;
    virtual void handleRequestException(RequestExceptionPointer exception) = 0;

    // The topics that all features have named.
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
