#include "features/news/server/MessageList.h"

namespace Game {

namespace {

constexpr const char* file = "messages.json";

// None for an empty entry, which stands for a time without a message.
std::shared_ptr<MessageItem> read(const Json& written) {
    if (!written.as<Json::Object>()) throw std::runtime_error("expected an object");
    if (written.size() == 0) return nullptr;
    Json message = written;
    for (const char* text : {"header", "description", "body", "modalButtonText"})
        if (written[text].as<Json::Object>()) message[text] = writeJson(written[text]);
    auto item = fromJson<std::shared_ptr<MessageItem>>(message);
    if (!item) throw std::runtime_error("there is no such type of message: " + written["type"].asText());
    return item;
}

}

MessageList::MessageList(GameServer& server) : calendar(server, file) {
    calendar.tryAll([](const Calendar<WrittenMessage>::Run& run) { read(*run.entry); });
}

MessageList::Messages MessageList::on(Instant when) const { return between(when, when); }

MessageList::Messages MessageList::between(Instant from, Instant to) const {
    Messages messages;
    auto runs = calendar.between(from, to);
    std::ranges::reverse(runs);
    for (auto& run : runs) {
        auto message = read(*run.entry);
        if (!message) continue;
        message->id = run.id();
        message->startDate = run.start();
        message->purgeTime = run.end();
        // Clients take a text that was changed while it shows for a new one.
        message->updateVersion = int(std::hash<std::string>()(writeJson<Json>(*run.entry)) % 1'000'000'000);
        messages.push_back(std::move(message));
    }
    std::ranges::stable_sort(messages, {}, &MessageItem::order);
    return messages;
}

}
