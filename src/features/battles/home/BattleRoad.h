#pragma once
#include "features/battles/home/BattleFacts.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// What a tap on a battle leads to: the window that takes the fee, the lobby, the running battle or its standings. Where
// there is no way, the player hears why. The screen with the rows owns this object. Only one tap is followed at a time:
// further ones do nothing meanwhile.
class BattleRoad : public Object {
public:
    static constexpr const char *enterLockKey = "BATTLE_HOME_ENTER_BATTLE_LOCK",
                                *purchaseLockKey = "BATTLE_PURCHASE_LOCK";

    // `bar` shows how far the holes are downloaded. The node around it is visible only during the download.
    void setup(DownloadBarController& bar, Node& shownWhileDownloading);
    void enter(const BattleDivision& newDivision);

private:
    void tellOutOfReach();
    void showStandings();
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
