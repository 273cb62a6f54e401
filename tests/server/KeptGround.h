/*
 * Runs a server and a phone over one temporary folder, so that a test can change holes under a
 * running game and compare the release on the disk with the one in the game. Hole files go into
 * the made folder, the server packs them into bundles, and the phone gets its releases from that
 * server. start() takes all of it down and builds it again, while the state, the bundles and the
 * phone's folder stay, so a test can also see what outlives a restart.
 */
#pragma once
#include <regex>

#include "../HoleFiles.h"
#include "../features/replay/Keeper.h"
#include "OwnContent.h"
#include "assets/AssetManager.h"
#include "server/ContentPacker.h"
#include "server/GameServer.h"

namespace Game {

// A tournament of two holes. While somebody plays it, the host makes both anew.
struct KeptGround : testing::Test {
    // Must stay the first member: disk refers to a part of it, and made and content are worked out
    // from disk in this order.
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    const Folder made = disk.inside("made");
    const std::string content =
        contentWith(disk, {{"events/tournaments.json", "{" + cup("Cup") + "," + cup("Later") + "}"},
                           {"events/battles.json", battlesOnTheseHoles()},
                           {"events/luckyshot.json", luckyShotsOnOneHole()}});
    std::optional<GameServer> server;
    std::optional<Phone> phone;
    std::optional<RoundByTouches> round;

    // Gives a single member without outer braces, so that several can be joined by commas. The
    // English name inside is the same for each; a series is told apart by its key.
    static std::string cup(const std::string& name) {
        return "\"" + name + R"(": {"first": "2026-05-01T00:00:00Z", "stages": ["P5D"], "entries": [{
            "name": {"en": "Cup"}, "holes": [[{"course": "heron", "hole": 1}, {"course": "whisper", "hole": 3}]],
            "config": {"closeDuration": "P1D", "divisions": [
                {"divisionType": "Amateur", "cost": {"price": 0, "currency": "Virtual"}, "maxReplays": 3,
                 "replayCost": {"price": 0, "currency": "Virtual"}, "stages": [{}]}]}}]})";
    }
    static std::string battlesOnTheseHoles() {
        // The match ends at the first closing bracket, so it fits lists of holes that have no list
        // within.
        static const std::regex holes(R"(\[\{"course"[^\]]*\])");
        return std::regex_replace(
            *Folder("content").read("events/battles.json"), holes,
            R"([{"course": "heron", "hole": 1}, {"course": "heron", "hole": 2}, {"course": "whisper", "hole": 3}])");
    }
    static std::string luckyShotsOnOneHole() {
        Json all = readJson(*Folder("content").read("events/luckyshot.json"));
        auto& days = *all["daily"]["entries"].as<Json::List>();
        days.resize(1);
        days[0]["cups"] = Json::List{Json::object({{"x", 0}})};  // older files say where the flag is; nobody reads it
        return writeJson(all);
    }
    KeptGround() {
        for (int hole : {1, 2, 7}) make("heron", hole, hole);
        for (int hole : {1, 3, 4}) make("whisper", hole, hole);  // where the first matches lead
        start();
    }
    void start() {
        // The round uses the phone and the phone points to the server, so they go in this order.
        round.reset(), phone.reset(), server.reset();
        server.emplace(GameServer::Settings{.folder = disk.inside("state"),
                                            .content = content,
                                            .made = made.at("").string(),
                                            .bundles = disk.at("bundles").string()});
        phone.emplace(Phone::Options{.server = &*server, .folder = disk.at("phone")});
        enterAs("Cup");
    }
    void enterAs(const std::string& series) { round.emplace(*phone, series); }

    // A hole of the course becomes what another one is.
    void make(const std::string& course, int hole, int like) {
        const auto nameOf = [](const char* word, int number) { return word + std::to_string(number); };
        const std::pair<std::string, std::string> names[] = {{nameOf("hole-0", like), nameOf("hole-0", hole)},
                                                             {nameOf("Hole0", like), nameOf("Hole0", hole)}};
        // The search goes on one character further, because a hole made like itself replaces
        // hole-01 by hole-01 and would be found there forever. Numbers have one digit, as the zero
        // before them is fixed.
        const auto renamed = [&](std::string text) {
            for (auto& [from, to] : names)
                for (auto at = text.find(from); at != text.npos; at = text.find(from, at + 1))
                    text.replace(at, from.size(), to);
            return text;
        };
        // Reads from build/content and not from made, so whisper 3 can become 4 and then 4 become
        // 3, without the second copying what the first has written.
        for (auto& path : filesOfHole(course, like)) {
            const std::string text = *Folder("build/content").read(path);
            made.write(renamed(path), path.ends_with(".blueprint") ? renamed(text) : text);
        }
    }
    int released() const { return ContentPacker::released(disk.inside("bundles")); }
    int loaded() const { return AssetManager::instance()->getManifestId(); }
    Vec3 cupInPlay() { return round->mode()->getGolfer()->ball->holePosition; }
    // Is 0 when the server has no round, so a comparison makes sense while one is going on.
    int strokes() {
        int all = 0;
        const auto there = round->onServer();
        for (int each : there ? RoundByTouches::strokesOn(*there) : std::vector<int>()) all += each;
        return all;
    }
};

// All holes become others.
struct ChangedHoles : KeptGround {
    void changeAllHoles() {
        make("heron", 1, 5), make("heron", 2, 6), make("heron", 7, 3);
        make("whisper", 1, 2), make("whisper", 3, 4), make("whisper", 4, 3);
    }
};

}
