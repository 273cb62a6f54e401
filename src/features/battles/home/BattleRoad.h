#pragma once
#include "features/battles/home/BattleFacts.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// What a tap on a battle leads to: the window that takes the fee, the lobby, the running battle or its standings. Where
// there is no way, the player hears why. A member of the screen that has the rows; it ends with it. One at a time: what is
// tapped meanwhile does nothing.
class BattleRoad : public Object {
public:
    static constexpr const char *enterLockKey = "BATTLE_HOME_ENTER_BATTLE_LOCK",
                                *purchaseLockKey = "BATTLE_PURCHASE_LOCK";

    // The bar shows the holes on their way, within an element that is there only then.
    void setup(DownloadBarController& bar, Node& shownWhileDownloading);
    void enter(const BattleDivision& newDivision);

private:
    void refuse();
    void confirm();
    void pay(const BattleEnterLoadData::Choice& choice);
    void join(const BattleEnterLoadData::Choice& choice);
    void play();
    void toLobby();
    Promise<> fetchHoles();
    void end() { underWay = false; }

    BattleDivision division;
    Ref<DownloadBarController> downloadBar;
    Ref<Node> whileDownloading;
    bool underWay = false;
};

}
