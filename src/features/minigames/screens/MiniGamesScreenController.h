/*
 * Declares the screen that lists the small games, the items it consists of and the window by which
 * other code opens it. The screen owns the choice of the flagged item, while each item knows only
 * its own game and draws itself when told to. For each update show() comes before markAsNext(),
 * since the flag depends on the answers of all items.
 */
#pragma once
#include "engine/interface/Button.h"
#include "features/minigames/screens/LuckyShotRewardsListItemController.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// One small game in the list: its name, the best reward that can be won now, and the button that opens it.
class MiniGameListItem : public Component {
public:
    // Decides which event the item shows and which mode it starts; it keeps the enum's zero value
    // unless another is set.
    MiniGames miniGame{};

    // False if there is nothing to play today.
    bool show();
    void markAsNext(bool isNext);  // whether it has the flag
    void onPlayBtn();
    // The auto parameter makes this a template, so its body has to stay in the header.
    static void describe(auto& f) {
        f.optional("miniGame", &MiniGameListItem::miniGame);
        f("logo", &MiniGameListItem::logo);
        f("titleLabel", &MiniGameListItem::titleLabel);
        f("descriptionLabel", &MiniGameListItem::descriptionLabel);
        f("courseLabel", &MiniGameListItem::courseLabel);
        f("shotsLabel", &MiniGameListItem::shotsLabel);
        f("shotsBadge", &MiniGameListItem::shotsBadge);
        f("lock", &MiniGameListItem::lock);
        f("difficulty", &MiniGameListItem::difficulty);
        f("difficultyLabel", &MiniGameListItem::difficultyLabel);
        f("rewardsController", &MiniGameListItem::rewardsController);
        f("playFlag", &MiniGameListItem::playFlag);
        f("playButton", &MiniGameListItem::playButton);
        f("downloadBar", &MiniGameListItem::downloadBar);
        f.method("onPlayBtn", &MiniGameListItem::onPlayBtn);
    }

private:
    Ref<WebImage> logo;
    Ref<Label> titleLabel, descriptionLabel, courseLabel, shotsLabel, difficultyLabel;
    Ref<Node> shotsBadge, lock, difficulty;
    Ref<LuckyShotRewardsListItemController> rewardsController;
    // Two looks of the same button, with and without the flag; markAsNext() shows one of them.
    Ref<Button> playFlag, playButton;
    Ref<DownloadBarController> downloadBar;
};

class MiniGamesScreenController : public MenuScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<MiniGamesScreenController>& f);

private:
    void showGames();
    std::vector<Ref<MiniGameListItem>> miniGamesList;
    Ref<Node> nothingToday;
};

// Inline, so that all files that include this share one object.
inline constexpr Window<> miniGamesScreen{"Blueprints/Screens/MainMenu/MiniGamesSelectionScreen", LayerType::Screen};

}
