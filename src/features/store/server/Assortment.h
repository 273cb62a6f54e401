#pragma once
#include "features/store/server/Goods.h"
#include "models/User.h"
#include "server/Calendar.h"

namespace Game {

// What each player can buy at this moment: the goods that are always there, those of the day, special offers and his
// own ones. What he has had as often as he may is not among them.
class Assortment {
public:
    struct Day {
        int coins = 0, gems = 0;  // for nothing
        static void describe(Fields<Day>& f) { f("coins", &Day::coins), f("gems", &Day::gems); }
    };
    explicit Assortment(GameServer& server)
        : days(server, "storedays.json"),
          offers(server, "offers.json"),
          server(server),
          goods(server),
          seasons(server, "seasons.json") {}

    // Begins and ends what is due for him; the sideband tells what has changed of User::store.
    std::vector<Good> of(ServerCall& call);
    void welcome(ServerCall& call);                           // he comes in: he may have been away for long
    static bool knows(ServerPlayer& player);                  // he was welcome once
    bool isOnNewTour(const ServerCall& call) const;           // since he was told what there is
    void count(ServerCall& call, const StoreItemDefn& item);  // he has bought it

    Calendar<Day> days;
    Calendar<SpecialOffer> offers;

private:
    void renew(ServerCall& call, int day);
    void begin(ServerCall& call, const OwnOffer& own);
    std::vector<std::string> chooseClubs(const ServerCall& call, int tour) const;
    static bool hasHadEnough(const ServerCall& call, const StoreItemDefn& item);

    GameServer& server;
    const Goods goods;
    const Calendar<Empty> seasons;  // each sells a pass of its own
};

}
