#pragma once
#include "server/EventTimes.h"
#include "server/GameServer.h"

namespace Game {

// What a file in content/events has said about its series, one version after the other. The server's state keeps them for
// as long as a time that began with one may count for somebody.
class SeriesHistory {
public:
    struct Version {
        Instant since{};
        JsonText series;  // empty: it was taken out
        friend bool operator==(const Version&, const Version&) = default;
        static void describe(Fields<Version>& f) { f("since", &Version::since), f("series", &Version::series); }
    };
    using Versions = std::vector<Version>;

    // Of series that count at once, only the present version is known.
    SeriesHistory(GameServer& server, std::string file, std::function<bool(const std::string& series)> countsAtOnce);
    SeriesHistory(const SeriesHistory&) = delete;
    ~SeriesHistory();

    // The file was read: takes its series as they are now. One that is no longer there was taken out, but not if a
    // mistake in the file may hide it.
    void take(const Map<std::string, JsonText>& sound, const std::set<std::string>& unsound);

    const Map<std::string, Versions>& series() const { return all; }
    const EventTimes& times() const { return known; }

private:
    void store();
    void workOutTimes();

    GameServer& server;
    const std::string file;
    const std::function<bool(const std::string&)> countsAtOnce;
    Map<std::string, Versions> all;
    EventTimes known;
    GameServer::Timer firstStep = 0;
    bool hasBegun = false;  // the server knows the time from then on
};

}
