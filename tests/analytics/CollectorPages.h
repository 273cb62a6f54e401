/*
 * Lets a test ask the game server's collector over the phone's own network and read back the page
 * it shows for a player. The events are cut out of the page's markup, so knownEvents depends on
 * how each list item is written.
 */
#pragma once
#include "../Phone.h"
#include "engine/net/Network.h"
#include "models/User.h"
#include "net/services/BuildSettings.h"

namespace Game {

// `request.url` is the rest of the address.
inline HttpResponse askCollector(Phone& phone, HttpRequest request) {
    World::Scope inHand(phone.world);
    request.url = phone.world.part<BuildSettings>().fallbackGameServerUrl + "/collect/" + request.url;
    const auto answer = phone.world.part<Network>().send(std::move(request));
    phone.runUntil([&] { return !answer.isPending(); });
    return answer.value();
}

// What stands on the player's own page.
inline std::string pageOf(Phone& phone) { return askCollector(phone, {.url = phone.user()->id}).body; }

struct KnownEvent {
    std::string name, service;
};
// In the order of time.
inline std::vector<KnownEvent> knownEvents(Phone& phone) {
    const std::string page = pageOf(phone);
    // Gives the text from the end of the mark to the next '<': with "<b>", the item
    // "<li><b>login</b>" yields "login".
    const auto after = [&](std::string_view mark, std::size_t from) {
        const std::size_t begin = page.find(mark, from) + mark.size();
        return page.substr(begin, page.find('<', begin) - begin);
    };
    std::vector<KnownEvent> events;
    for (std::size_t at = 0; (at = page.find("<li><b>", at)) != page.npos; ++at)
        events.push_back({after("<b>", at), after("<i>", at)});
    return events;
}

}
