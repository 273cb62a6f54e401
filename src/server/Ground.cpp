/*
 * Records on which release a named thing began and finds that release's folder again later.
 * groundOf prefers the record and otherwise gives what players get now. A record whose folder is
 * gone counts as none.
 */
#include "server/Ground.h"

#include "server/ContentPacker.h"

namespace Game {

namespace {

constexpr Duration isAskedFor = std::chrono::days(7);  // after the end: players who were away hear how it went

// In the shared state, by the name of what has begun.
struct BegunOn {
    int manifestId = 0;
    Instant until{};
    static void describe(Fields<BegunOn>& f) { f("manifestId", &BegunOn::manifestId), f("until", &BegunOn::until); }
};

// None if that release is gone.
std::optional<Ground> released(const GameServer& server, int manifestId) {
    const Folder bundles(server.settings().bundles);
    const std::string folder = ContentPacker::groundName(manifestId);
    if (manifestId <= 0 || !bundles.exists(folder)) return std::nullopt;
    return Ground{manifestId, bundles.at(folder).string()};
}

// A server without a state of its own, as tests have them, packs nothing before a client asks for it.
Ground forPlayers(GameServer& server) {
    const auto& settings = server.settings();
    // This ground has manifestId 0, which keepGround does not record.
    if (!settings.folder) return {.made = settings.made};
    if (const auto held = released(server, server.shared().get<HeldRelease>().manifestId)) return *held;
    return released(server, ContentPacker::released(Folder(settings.bundles))).value_or(Ground{.made = settings.made});
}

}

Ground keepGround(GameServer& server, const std::string& name, Instant until) {
    // Gives back what is already kept, so a second call changes neither the release nor until:
    // what began on 12 stays on 12 when 13 is out. If 12 is gone, the record is replaced.
    const Ground ground = groundOf(server, name);
    if (ground.manifestId > 0 && server.shared().get<BegunOn>(name).manifestId != ground.manifestId)
        server.shared().change<BegunOn>(name) = {ground.manifestId, until};
    return ground;
}

void keepGround(GameServer& server, const std::string& name, Instant until, int manifestId) {
    // Replaces whatever was kept under this name, unlike the function above.
    if (released(server, manifestId)) server.shared().change<BegunOn>(name) = {manifestId, until};
}

Ground groundOf(GameServer& server, const std::string& name) {
    const bool hasBegun = !name.empty() && server.shared().has<BegunOn>(name);
    const auto kept = hasBegun ? released(server, server.shared().get<BegunOn>(name).manifestId) : std::nullopt;
    return kept ? *kept : forPlayers(server);
}

void leaveGround(GameServer& server, const std::string& name) {
    if (server.shared().has<BegunOn>(name)) server.shared().remove<BegunOn>(name);
}

static bool isLongOver(GameServer& server, const std::string& name) {
    return server.shared().get<BegunOn>(name).until < server.now() - isAskedFor;
}

std::set<int> releasesInUse(GameServer& server) {
    // The held release counts even if nothing began on it. When none is held, the set contains 0.
    std::set<int> ids{server.shared().get<HeldRelease>().manifestId};
    for (auto& name : server.shared().names<BegunOn>())
        if (!isLongOver(server, name)) ids.insert(server.shared().get<BegunOn>(name).manifestId);
    return ids;
}

void forgetOldGround(GameServer& server) {
    // By the same test as in releasesInUse, so forgetting these leaves that set as it was.
    for (auto& name : server.shared().names<BegunOn>())
        if (isLongOver(server, name)) leaveGround(server, name);
}

}
