/*
 * Runs a game server on a content folder of its own, with two phones playing on it, so that a test
 * can rewrite a content file and see what the players get. A test usually builds an entry with
 * fromNowOn or replaced, hands it to write, which also lets the server's minute pass, and then
 * looks with bothSee or at one phone. The members build on each other in the order of their
 * declaration and are destroyed in reverse, so the phones go before their server.
 */
#pragma once
#include "../HolesOnly.h"
#include "../Phone.h"
#include "../features/h2h/PhoneInMatch.h"
#include "OwnContent.h"
#include "core/text/Translation.h"
#include "server/WrittenContent.h"

namespace Game {

// Who runs the server writes files, and players see it where they are: neither the server nor a game starts anew.
struct HostsFiles : testing::Test {
    static constexpr const char *remote = "events/remote.json", *messages = "events/messages.json",
                                *maintenance = "events/maintenance.json", *offers = "events/offers.json",
                                *miniGolf = "events/minigolf.json", *letters = "events/letters.json",
                                *reminders = "events/reminders.json", *suspensions = "events/suspensions.json",
                                *codes = "events/codes.json", *tournaments = "events/tournaments.json",
                                *release = "events/release.json", *texts = "Data/Localization/en.lang";

    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    // Most event files start empty, so what a test writes stands alone in them. Mini golf,
    // tournaments and texts start as copies of the real content, because tests alter single places
    // in them.
    const Folder content{contentWith(disk, {{remote, "{}"},
                                            {messages, "{}"},
                                            {maintenance, "{}"},
                                            {offers, "{}"},
                                            {letters, "{}"},
                                            {reminders, "{}"},
                                            {suspensions, "{}"},
                                            {codes, "{}"},
                                            {miniGolf, *Folder("content").read(miniGolf)},
                                            {tournaments, *Folder("content").read(tournaments)},
                                            {texts, *Folder("content").read(texts)}})};
    std::optional<GameServer> server;
    std::optional<Phone> ada, bob;

    HostsFiles() {
        startServer();
        ada.emplace(Phone::Options{.server = &*server});
        bob.emplace(Phone::Options{.with = &*ada});
    }
    // A second call would end the running server and build the next one in the same place, on the
    // same state folder.
    void startServer() {
        server.emplace(GameServer::Settings{.folder = disk.inside("state"),
                                            .content = content.at(""),
                                            .made = holesOnly(disk),
                                            .bundles = disk.at("bundles").string()});
    }
    std::vector<Phone*> both() { return {&*ada, &*bob}; }

    // Into a pocket, or out of it again.
    static void putAside(Phone& phone, bool isAside) {
        World::Scope inHand(phone.world);
        phone.world.pause(isAside);
    }

    void write(const std::string& file, const std::string& text) {  // the server looks within a minute
        content.write(file, text);
        ada->rest(62);
    }
    // The span starts at the server's present time and lasts two hours (PT2H), so waiting after a
    // write does not outlast it. The entry goes in as it is: "pause" and "{}" give {"pause":
    // {"first": ..., "length": "PT2H", "entries": [{}]}}.
    std::string fromNowOn(const std::string& name, const std::string& entry) {
        return "{\"" + name + "\": {\"first\": \"" + toText(server->now()) +
               "\", \"length\": \"PT2H\", \"entries\": [" + entry + "]}}";
    }
    std::string mistakes() {  // that the server has found
        std::string all;
        for (auto& each : mistakesIn(*server)) all += "\n" + each;
        return all;
    }
    bool bothSee(const std::string& text, double atMost = 120) {  // what takes turns may come to one after the other
        // Ada is asked first, and Bob only once she has seen it. Each has the full time, so 120
        // can become 240 in all.
        return std::ranges::all_of(
            both(), [&](Phone* phone) { return phone->runUntil([&] { return phone->findsText(text); }, atMost); });
    }
    bool bothSee(std::string_view file, std::string_view key, double atMost = 120) {
        return bothSee(translated(file, key), atMost);
    }
    std::string translated(std::string_view file, std::string_view key) {
        World::Scope inHand(ada->world);
        return translate(file, key);
    }

    // Starts from the real content, not from what a test wrote before, so two calls for one file
    // do not add up. Only the first match is replaced. Without a match the check fails and
    // text.replace throws, which ends the test.
    static std::string replaced(const char* file, const std::string& what, const std::string& by) {
        std::string text = *Folder("content").read(file);
        const auto at = text.find(what);
        EXPECT_NE(at, text.npos);
        return text.replace(at, what.size(), by);
    }
    std::string withOtherPlayButton() {  // "Tee off"
        // Both sides leave out the closing quote, so the one in the file stays and the line
        // remains valid.
        return replaced(texts, "\"menu.play\": \"" + translated("menu", "play"), "\"menu.play\": \"Tee off");
    }

    void meetInAMatch() {
        for (Phone* phone : both()) phone->play("headToHeadButton");
        for (Phone* phone : both()) phone->tap("playFlag", 0);
        // Two empty matches would be equal too, hence the first condition. A failure here leaves
        // only this helper; the calling test goes on.
        ASSERT_TRUE(ada->runUntil([&] { return !matchOf(*ada).empty() && matchOf(*ada) == matchOf(*bob); }, 10))
            << ada->whatIsThere();
        ada->rest(8);
    }
};

}
