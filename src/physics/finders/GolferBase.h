#pragma once
#include <memory>

#include "engine/world/Component.h"
#include "physics/ball/Ball.h"
#include "physics/finders/ClubBag.h"
#include "physics/shots/ShotSetupDataModel.h"

namespace Game {

// A golfer as the physics sees one: a ball, a bag of clubs and the shot being set up. All classes of golfers derive
// from it.
class GolferBase : public Component {
public:
    Ref<Ball> ball;
    Ref<ClubBag> clubBag;
    std::shared_ptr<ShotSetupDataModel> shotSetupData = std::make_shared<ShotSetupDataModel>();

    virtual bool isPutting() const = 0;
    // The value of a club in this golfer's hands: miles per hour, yards, or points. Without a club, that of the
    // selected one.
    virtual float getClubStat(ClubStatType stat, const ClubProgressionItem* club = nullptr) const = 0;
    virtual bool playsWithoutFlag() const { return false; }  // their next ball passes through the pole
    bool teeShot() const { return shotSetupData->IsTeeShot; }
};

}
