#pragma once
#include "models/Inventory.h"
#include "physics/finders/GolferBase.h"

namespace Game {

enum class InGamePlayerType { LOCAL, REMOTE, CPU, CPU_SIM };

// Somebody in a match: a person at this device or elsewhere, or the computer.
class InGamePlayer : public GolferBase {
public:
    int playerIndex = 0;
    InGamePlayerType ingamePlayerType = InGamePlayerType::LOCAL;

    bool isLocal() const { return ingamePlayerType == InGamePlayerType::LOCAL; }
    bool isRemote() const { return ingamePlayerType == InGamePlayerType::REMOTE; }
    bool isCPU() const { return ingamePlayerType == InGamePlayerType::CPU; }
    virtual void cleanup() { node().destroy(); }
};

class AimingArrow;
class GolferAvatar;
class GolfTee;
class PuttPullBackLine;

// A player on the course: the ball, tee and bag, the ball type and pins in use, and the shot being prepared. Stats of
// clubs and balls are read here only, the effect of the pins included.
class Golfer : public InGamePlayer {
public:
    static constexpr int windTrophyRestriction = 300;
    // Set from the remote configuration. The world keeps one.
    struct Rules {
        bool useOldPuttingLogic = false;
    };

    Ref<GolferAvatar> avatar;
    Ref<GolfTee> tee;
    Ref<AimingArrow> aimingArrow;
    Ref<PuttPullBackLine> pullBackLine;
    std::shared_ptr<InventoryBall> inventoryBall;
    std::optional<std::vector<std::shared_ptr<InventoryPin>>> equippedPins;  // a slot may be empty
    std::map<std::string, std::shared_ptr<InventoryPin>> allInventoryPins;
    int totalMaxTrophies = 0;
    std::shared_ptr<Club> selectedClub;

    float getClubStat(ClubStatType stat, const ClubProgressionItem* club = nullptr) const override;
    float getBallStat(BallStatType stat, const InventoryBall* ball = nullptr) const;
    int getBallStatInt(BallStatType stat, const InventoryBall* ball = nullptr) const;  // halves to even
    float checkForPinModifiers(BallStatType stat, const std::string& ballId, float value) const;
    float checkForPinModifiers(ClubStatType stat, ClubType clubType, float value) const;

    bool isOnGreen() const;
    bool isHoldingPutter() const;
    bool isPutting() const override;

    void setBall(std::shared_ptr<InventoryBall> newBall, bool preloadBall);
    void setPins(const std::vector<std::string>& inventoryPins,
                 const std::map<std::string, std::shared_ptr<InventoryPin>>& newInventoryPins);
    void updatePins(std::vector<std::shared_ptr<InventoryPin>> pins) { equippedPins = std::move(pins); }
    void updatePins(const std::optional<std::vector<std::string>>& inventoryPins);
    std::optional<std::vector<std::string>> getEquippedPinIds() const;  // an empty slot gives an empty text
    std::optional<std::vector<std::shared_ptr<const PinProgressionItem>>> getEquippedPinConfigs() const;

    void setEffectiveWind(const Wind& wind);
    void updateClubBagPhysicsParams();
    void placeBallOnTee(const Vec3& teePosition, bool isPlayer);
    static GolfTee* createDefaultTee();
    void setAvatarInfo(const std::string& userId, bool autoEnableAndDisableOnLaunch);
    void displayAvatar(bool isShown);
    void animateAvatarOffOnDeactivate(bool isAnimated);
    void setBallTrailBasedOnCarryTime();
    void cleanup() override;  // removes the ball too, and the bag if it was made for this golfer

    void created() override;
    void started() override;
};

}
