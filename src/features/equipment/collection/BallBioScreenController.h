/*
 * Declares the window for a single ball of a collection, the data that an opener must hand over,
 * and the screen behind it. The data travels from the opener into beginLoad, and the drawing
 * methods, the buttons and the analytics then work from that one stored object.
 */
#pragma once
#include "engine/interface/Button.h"
#include "features/equipment/BallCollectionLoadData.h"
#include "features/equipment/balls/BallAttributesController.h"
#include "features/equipment/balls/UIBall3D.h"
#include "features/equipment/collection/BallCollectionHeaderController.h"
#include "features/equipment/collection/RarityDots.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// BallCollectionItemController fills this by position, as ball, player and buy button, so a change
// in the order of the fields has to be made there too.
struct BallBioLoadData {
    // Required: beginLoad rejects the load when it is null.
    std::shared_ptr<BallProgressionItem> ballProgressionItem;
    BallCollectionLoadData player;  // whose collection it is
    // Decided by the opener. The screen shows or hides the button by this value and doesn't ask
    // the store again.
    bool showBuyButton = false;
};
inline constexpr Window<BallBioLoadData> ballBioScreen{"Blueprints/Screens/BallCollection/BallBioScreen"};

// One ball of a collection, and what the player has done with it.
class BallBioScreenController : public UIScreen {
public:
    void onBuyButtonClicked();
    void onBallInfoButtonClicked();  // its page on the web

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginHide() override;
    static void describe(Fields<BallBioScreenController>& f);

private:
    void showBall();
    void showFigures();
    void tell(const std::string& action) const;

    std::shared_ptr<const BallBioLoadData> loadData;
    bool isOwn = false;

    Ref<BallCollectionHeaderController> header;
    Ref<UIBall3D> ball3D;
    Ref<RarityDots> rarity;
    Ref<BallAttributesController> ballAttributes;
    Ref<Label> ballNameLabel, dateReleased, quantityLabel, noStatsText, unownedTextLabel;
    Ref<Label> longestDrive, longestPutt, eagleCount, birdieCount, albatross, holeInOnes;
    Ref<Node> buyButtonContainer, StatsGrid, StatsUnownedGrid, ballInfoIcon;
};

}
