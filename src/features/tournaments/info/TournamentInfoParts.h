#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/tournaments/TournamentInfo.h"
#include "models/RewardGrants.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// What the player's place in a tournament has won, from the end until they have seen it. It is a member of the
// tournament's screen, and ends with it.
class PrizeToCollect : public Object {
public:
    // Looks for what waits by now. Players who have won nothing have nothing to collect: once they have seen the final
    // table, the news of the end goes by itself. When that table has closed, they hear what their place is worth in the
    // cup.
    void look(const TournamentInfo& tournament, const std::optional<Promise<>>& finalTable);
    void collect();  // whatever fails on the way, `changed` comes

    bool isThere() const { return grant != nullptr; }  // also while it is collected
    bool isBeingCollected() const { return isCollecting; }
    bool hasFailed() const { return hasFailedBefore; }  // then the player may go, and come back for it
    Event<> changed;

private:
    std::shared_ptr<TournamentRewardGrant> grant;
    bool isCollecting = false, hasFailedBefore = false;
};

// The button that leads to somebody else's round of a tournament while it is played. The schedule says whose, and that
// changes as time goes on. It is a member of the tournament's screen, and ends with it.
class RoundToWatch : public Object {
public:
    void setup(Button& button, Label& label, DownloadBarController& downloadBar, Node& whileDownloading);
    void show(const TournamentInfo& tournament);  // as the schedule has it now
    void hide();
    void watch(TournamentInfoPointer tournament);

private:
    std::string watchedUser;  // whom the button names
    bool isOnTheWay = false;
    Ref<Button> button;
    Ref<Label> label;
    Ref<DownloadBarController> downloadBar;
    Ref<Node> whileDownloading;
};

}
