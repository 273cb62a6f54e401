#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleServiceApi.h"
#include "ui/views/UILayer.h"

namespace Game {

// A ball, and how many of the waiting players use it.
class BattlePopularGearItem final : public Component {
public:
    void setData(int players, const std::string& ballId, int totalPlayers);
    void setDefault();
    static void describe(Fields<BattlePopularGearItem>& f);

private:
    Ref<Label> percentage;
    Ref<WebImage> gearImage;
};

// Which balls are played in the lobby, and what the player has chosen, which can still be changed here.
class BattleLobbyGear final : public Component {
public:
    void setup(const std::string& newBattleId);
    void onSwapBall();
    void onSwapPin();
    void onHideBag() { closeBag(); }
    bool closeBag();  // false when none was open

    void created() override;
    static void describe(Fields<BattleLobbyGear>& f);

private:
    void open(UIView& bag);
    void showOwnBall();
    void showOwnPins(const std::vector<std::shared_ptr<InventoryPin>>& slots);
    void updateLobbyUI();

    std::string battleId, selectedBallId;
    bool hasNewBall = false;  // which the lobby's latest figures leave out
    Map<std::string, int> balls;
    std::vector<Ref<BattlePopularGearItem>> popularGear;
    Ref<Label> gearInfo, pinGearInfo;
    Ref<WebImage> userGolfBall;
    std::vector<Ref<WebImage>> pinImages;
    Ref<Node> popularPart, overview, bag;
    Ref<UILayer> bags;
    Ref<UIView> ballBag, pinBag;
};

}
