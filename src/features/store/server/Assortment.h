#pragma once
#include "features/progression/server/SeasonTrack.h"
#include "features/store/server/Goods.h"
#include "models/User.h"
#include "server/Calendar.h"

namespace Game {

// What each player can buy at this moment: the goods that are always there, those of the day, special offers and the
// player's own offers. Goods that the player has bought as often as allowed are left out.
class Assortment {
public:
    struct Day {
        int coins = 0, gems = 0;  // free of charge
        static void describe(auto& f) { f("coins", &Day::coins), f("gems", &Day::gems); }
    };
    explicit Assortment(GameServer& server);

    // Starts and ends the player's offers if they are due, and returns everything on sale. The sideband tells what has
    // changed in User::store.
    std::vector<Good> of(ServerCall& call);
    // Offers that stay on the shelf until they come again. Nobody can buy them yet.
    StoreItems toCome(const ServerCall& call, const std::vector<Good>& onSale) const;
    void welcome(ServerCall& call);                  // the player comes in, perhaps after a long time
    static bool knows(ServerPlayer& player);         // `welcome` was called for this player before
    bool isOnNewTour(const ServerCall& call) const;  // since the player last got the list
    // The player has bought it.
    void count(ServerCall& call, const Good& good);

    // Called when other goods are on sale: their time has come or is over, or a host has written them anew.
    void whenChanged(const std::function<void()>& hearer);

private:
    void renew(ServerCall& call, int day);
    void begin(ServerCall& call, const OwnOffer& own);
    std::vector<std::string> chooseClubs(const ServerCall& call, int tour) const;
    static void add(std::vector<Good>& all, const ServerCall& call, Good good, Instant end, const std::string& time);
    void addOffers(std::vector<Good>& all, ServerCall& call, int tour) const;
    void addOwnOffers(std::vector<Good>& all, const ServerCall& call, int tour) const;
    void addDaily(std::vector<Good>& all, const ServerCall& call, int tour, const Calendar<Day>::Run& day) const;
    static bool hasHadEnough(const ServerCall& call, const Good& good);

    Calendar<Day> days;
    Calendar<SpecialOffer> offers;
    GameServer& server;
    const Goods goods;
    Calendar<SeasonDay> seasons;  // each sells its own pass
};

}
