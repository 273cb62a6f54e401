#pragma once
#include "account/UserServiceApi.h"
#include "core/events/Published.h"
#include "features/equipment/InventoryEvents.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

struct SelectBallCommand : ClientCommand {
    struct Params {
        std::string ballId, from;
        static void describe(Fields<Params>& f) { f("ballId", &Params::ballId), f("from", &Params::from); }
    };
};

class InventoryService final : public Object, public InventoryServiceApi {
public:
    InventoryService();
    std::shared_ptr<ClubProgressionItem> getClubProgressionItem(const std::string& clubId, int level) const override;
    std::shared_ptr<BallProgressionItem> getBallProgressionItem(const std::string& ballId) const override;
    std::shared_ptr<PinProgressionItem> getPinProgressionItem(const std::string& pinId) const override;
    Promise<InventoryBag> selectBall(const std::string& ballId, const std::string& from) override;

private:
    void apply(const SidebandData& sideband);

    void selectBalls(Inventory& inventory, const Map<int, std::string>& ballIds);  // by the bag's index

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    GameDataServiceApi& gameData;
    Published<InventoryBallSelectedEvent> ballSelected;
};

}
