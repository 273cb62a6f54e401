#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/tournaments/TournamentInfo.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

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
