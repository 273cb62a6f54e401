#pragma once
#include "account/UserServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"

namespace Game {

class InventoryService final : public Object, public InventoryServiceApi {
public:
    InventoryService();
    std::shared_ptr<ClubProgressionItem> getClubProgressionItem(const std::string& clubId, int level) const override;
    std::shared_ptr<BallProgressionItem> getBallProgressionItem(const std::string& ballId) const override;
    std::shared_ptr<PinProgressionItem> getPinProgressionItem(const std::string& pinId) const override;

private:
    void apply(const SidebandData& sideband);

    UserServiceApi& users;
    GameDataServiceApi& gameData;
};

}
