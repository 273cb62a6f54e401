#include "engine/net/PortLoad.h"

namespace engine {

PortLoad::Client::Client(std::shared_ptr<PortLoad> portLoad) : load(std::move(portLoad)) {
    place = load->clients.insert(load->clients.end(), this);
}

void PortLoad::Client::leave() {
    const auto left = std::exchange(load, nullptr);
    if (!left) return;
    left->bytes -= bytes;
    left->clients.erase(place);
}

void PortLoad::Client::holds(std::size_t now) {
    if (!load) return;
    if (bytes == 0) hasMoved();
    load->bytes += now - std::exchange(bytes, now);
    const auto keeper = load;  // this one may be the first to go
    while (keeper->bytes > keeper->mostBytes) {
        // Who asks for much and takes it at once costs less than who holds a little for long.
        Client* worst = keeper->worst([](const Client& each, double still) { return double(each.bytes) * still; });
        if (!worst) return;
        worst->drop();
    }
}

void PortLoad::makePlace() {
    // Anybody can come over any number of connections. Once strangers have more than this part of the places, a client
    // whom the peer knows counts as having asked so much later.
    constexpr std::size_t partOfStrangers = 4;  // one place in so many
    constexpr auto later = std::chrono::minutes(5);
    const auto strangers = std::size_t(std::ranges::count(clients, false, &Client::isKnown));
    const bool areMany = strangers > clients.size() / partOfStrangers;
    const auto now = Client::Clock::now();
    Client *quietest = nullptr, *youngest = nullptr;  // the youngest stranger whose place is kept
    auto since = Client::Clock::time_point::max();
    for (Client* each : clients) {
        if (each->turn != Client::Turn::Theirs) continue;
        if (each->keepsPlaceUntil > now) {
            if (!each->isKnown) youngest = each;
            continue;
        }
        auto its = each->askedAt.value_or(each->movedAt);
        if (areMany && each->isKnown) its += later;
        if (its < since) since = its, quietest = each;
    }
    // Strangers could keep all places at once. Then one of them goes rather than a client who is known and active.
    if (since > now && youngest) quietest = youngest;
    if (quietest) quietest->drop();
}

PortLoad::Client* PortLoad::worst(double (*cost)(const Client& each, double secondsStill)) const {
    constexpr double least = 0.01;  // s; also who has just moved holds something
    const auto now = Client::Clock::now();
    Client* found = nullptr;
    double most = 0;
    for (Client* each : clients) {
        const double costs = cost(*each, least + std::chrono::duration<double>(now - each->movedAt).count());
        if (costs > most) most = costs, found = each;
    }
    return found;
}

void PortLoad::endAll() {
    for (Client* each : std::vector(clients.begin(), clients.end())) each->end();  // one's end may drop another
}

}
