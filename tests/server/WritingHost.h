#pragma once
#include <regex>

#include "../HolesOnly.h"
#include "../account/SkipTutorial.h"
#include "OwnContent.h"
#include "engine/world/World.h"
#include "server/GameServer.h"

namespace Game {

// What hosts do to a file. Nothing of it may reach what has begun.
struct HostsChange {
    const char* what;
    std::function<void(Json::List& entries)> toEntries;
    std::function<void(std::string& file)> toText{};
    bool isMended = false;  // some minutes after the server has started anew
};
inline const HostsChange hostsChanges[] = {
    {"an entry more", [](Json::List& entries) { entries.insert(entries.begin(), entries.back()); }},
    {"an entry less",
     [](Json::List& entries) {
         if (entries.size() > 1) entries.erase(entries.begin());
     }},
    {"another order", [](Json::List& entries) { std::ranges::reverse(entries); }},
    {"other holes, prices and prizes",
     {},
     [](std::string& file) {
         file = std::regex_replace(file, std::regex(R"x(("hole": |\["heron", |\["whisper", )\d)x"), "$017");
         file = std::regex_replace(
             file, std::regex(R"x(("price": |"purses": \{"[A-Za-z]+": |"coins": |"freeShots": )(\d))x"), "$017$2");
         file = std::regex_replace(
             file, std::regex(R"x("(dawn|heather|harbour|lantern|kestrel|brook|winter|spring|summer)")x"), "\"frost\"");
     }},
    {"other times",
     {},
     [](std::string& file) {
         file = std::regex_replace(file, std::regex(R"x(("length": |"interval": |"stages": \[)"PT?\d+)x"), "$1\"P3");
     }},
    {"a quote too few",
     {},
     [](std::string& file) {
         if (const auto quote = file.rfind("\"entries"); quote != file.npos) file.erase(quote, 1);
     }},
    {"a wrong word for a time",
     {},
     [](std::string& file) { file = std::regex_replace(file, std::regex(R"x("P(\d))x"), "\"$1"); }},
    {"a slip that is mended", {}, [](std::string& file) { file.resize(file.size() / 2); }, true},
};

// Writes all files of content/events while the server runs, and starts it anew.
struct WritingHost {
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    std::map<std::string, std::string> own;  // the files as the game has them
    std::optional<Folder> content;
    std::optional<GameServer> server;

    WritingHost() {
        for (auto& each : std::filesystem::directory_iterator("content/events"))
            if (each.path().extension() == ".json") {
                const std::string file = "events/" + each.path().filename().string();
                own[file] = *Folder("content").read(file);
            }
        content.emplace(contentWith(disk, own));
        start();
    }
    void start() {
        const std::string made = holesOnly(disk);  // battles are played from where recorded shots begin
        std::error_code isThere;
        std::filesystem::create_directory_symlink(std::filesystem::absolute("build/content/shots"), made + "/shots",
                                                  isThere);
        server.emplace(GameServer::Settings{.folder = disk.inside("state"),
                                            .content = content->at(""),
                                            .made = made,
                                            .bundles = disk.at("bundles").string()});
        skipTutorial(*server);
    }
    void writeAll(const HostsChange& change) {
        for (auto& [file, text] : own) content->write(file, changed(change, text));
    }
    void putBack() {
        for (auto& [file, text] : own) content->write(file, text);
    }
    void endAll(const std::string& file, bool isTakenOut) {
        Json all = readJson(own.at(file));
        Json::Object left;
        for (auto& [name, series] : *all.as<Json::Object>()) {
            const bool takesPlace = std::as_const(series)["first"].as<std::string>() != nullptr;
            if (takesPlace && isTakenOut) continue;
            if (takesPlace) series["calledOff"] = Json::List{toText(server->now()), toText(server->now() + 5min)};
            left[name] = series;
        }
        content->write(file, writeJson(Json(left)));
    }
    static std::string changed(const HostsChange& change, std::string text) {
        if (change.toText) {
            change.toText(text);
            return text;
        }
        Json all = readJson(text);
        if (auto* members = all.as<Json::Object>())
            for (auto& [name, member] : *members) {
                auto* list = member.as<Json::List>();
                for (const char* its : {"entries", "rows"})
                    if (std::as_const(member)[its].as<Json::List>()) list = member[its].as<Json::List>();
                if (list && !list->empty()) change.toEntries(*list);
            }
        return writeJson(all);
    }
};

}
