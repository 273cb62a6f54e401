#pragma once
#include <filesystem>

#include "engine/files/Folder.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// A server with the game's own content but other messages.
class OwnNews {
public:
    explicit OwnNews(const std::string& messages) {
        namespace fs = std::filesystem;
        const fs::path content = shelf.part<DataFolder>().at("content"), events = content / "events";
        fs::create_directories(events);
        link("content", content);
        link("content/events", events);
        fs::remove(events / "messages.json");
        Folder(events).write("messages.json", messages);
        server.emplace(GameServer::Settings{.content = content.string(),
                                            .made = (content / "nothing").string(),
                                            .bundles = shelf.part<DataFolder>().at("bundles").string()});
    }
    GameServer& operator*() { return *server; }

private:
    static void link(const std::filesystem::path& from, const std::filesystem::path& to) {
        for (auto& each : std::filesystem::directory_iterator(from))
            if (!std::filesystem::exists(to / each.path().filename()))
                std::filesystem::create_symlink(std::filesystem::absolute(each.path()), to / each.path().filename());
    }
    World shelf;
    std::optional<GameServer> server;
};

// One of each kind, and one with a picture that nobody has.
inline constexpr const char* oneOfEach = R"({
    "tip": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "MOTDMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880, "link": "bag",
        "imageURL": "/images/news/wind.png", "header": {"en": "A tip", "de": "Ein Tipp"}, "body": {"en": "Aim well."}}]},
    "broken": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "MOTDMessageItem", "channels": ["Main Menu"], "cooldownInMin": 2880,
        "imageURL": "/images/news/nobody.png", "header": {"en": "A broken tip"}}]},
    "story": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "NewsMessageItem", "imageURL": "/images/news/nobody.png", "header": {"en": "A story"}, "description": {"en": "It is short"}, "body": {"en": "Once."}}]},
    "gift": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "RewardMessageItem", "iconURL": "/images/news/nobody.png", "header": {"en": "A gift"}, "body": {"en": "For you"}, "rewardId": "coins_small",
        "rewardType": "coins"}]},
    "alert": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "AlertMessageItem", "channels": ["Main Menu"], "header": {"en": "Tonight"}, "description": {"en": "Rest"}}]},
    "event": {"first": "1970-01-01T00:00:00Z", "length": "P100000D", "entries": [{
        "type": "EventMessageItem", "channels": ["Main Menu"], "toasterImage": "/images/news/rings.png", "header": {"en": "Windy week"}}]}})";

}
