/*
 * Sends messages through the transport layer and hands on what arrives. A message with a topic
 * goes to that topic's handlers, a server error to handleServiceException, and the rest, such as
 * replies to commands, to handleApplicationMessage. A topic has to be added before a message for
 * it arrives, because getTopic throws for an unknown one.
 */
#include "net/proxy/ServerProxy.h"

#include "core/text/Guid.h"

namespace Game {

ServerProxy::ServerProxy(std::function<std::string()> urlSupplier, std::function<void(HttpHeaders&)> requestDecorator)
    : transportLayer(
          {.urlSupplier = std::move(urlSupplier),
           .requestDecorator = std::move(requestDecorator),
           .messageHandler = [this](const ApplicationMessage& message) { handleReceivedMessage(message); },
           .requestExceptionHandler =
               [this](RequestExceptionPointer exception) { handleRequestException(std::move(exception)); }}) {
    registerByUse<ApplicationMessage, ServerErrorMessage>();
}

std::string ServerProxy::send(std::shared_ptr<ApplicationMessage> message) {
    World::Scope scope(world);
    // Keeps a copy of the new id, since the message is moved away on the next line. CommandQueue
    // finds the command of a reply by this id.
    std::string id = message->id = newGuid();
    transportLayer.sendEncapsulatedMessage(std::move(message));
    return id;
}

std::vector<std::string_view>& ServerProxy::topicNames() {
    // Created on the first call, so static initializers in other files can add names in whatever
    // order they run.
    static std::vector<std::string_view> names;
    return names;
}

void ServerProxy::addTopic(std::string_view id) {
    std::string name(id);
    if (topics.contains(name)) throw std::logic_error("Topic ID is taken: " + name);
    topics[name] = std::make_unique<Topic>(*this, name);
}

Topic& ServerProxy::getTopic(std::string_view id) {
    auto found = topics.find(std::string(id));
    if (found == topics.end()) throw std::out_of_range("Invalid topic ID " + std::string(id));
    return *found->second;
}

bool Topic::handleReceivedMessage(const ApplicationMessage& message) {
    // Looks up the message's actual class, so a handler registered for a base class is not found
    // here.
    auto found = handlers.find(typeid(message));
    if (found == handlers.end() || !found->second.hasListeners()) return false;
    found->second(message);
    return true;
}

void ServerProxy::handleReceivedMessage(const ApplicationMessage& message) {
    if (message.topic)
        getTopic(*message.topic).handleReceivedMessage(message);
    else if (auto* error = dynamic_cast<const ServerErrorMessage*>(&message))
        handleServiceException(error->exception);
    else
        handleApplicationMessage(message);
}

}
