#pragma once
#include "core/services/ServiceLocator.h"

namespace Game {

// Some services of a test in place of the game's own, as long as this lives.
//     OtherServices services;
//     services.own.registerService<RewardServiceApi>(claims);
//     services.keep<UserServiceApi, InventoryServiceApi>();  // all others are missing
struct OtherServices {
    ~OtherServices() { own.node().destroy(); }
    template <class... T>
    void keep() {
        (own.registerService<T>(std::shared_ptr<T>(std::shared_ptr<void>(), &games.getService<T>())), ...);
    }
    ServiceLocator& games = *ServiceLocator::instance();
    ServiceLocator& own = Node::create("services of a test").add<ServiceLocator>();
};

}
