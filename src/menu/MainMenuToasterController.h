#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "menu/MenuEntries.h"
#include "ui/scrolling/MarqueeScroll.h"
#include "ui/views/UIView.h"

namespace Game {

// The strip above the flag. It shows what is going on now, one thing after the other: the banners of MenuEntries, and
// the cards that features have for this place. Home never waits for it; later entries join when they are ready.
class MainMenuToasterController : public UIView {
public:
    void onToasterClicked();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void update() override;
    static void describe(Fields<MainMenuToasterController>& f);

private:
    struct Turn {
        std::string id;
        int rank = 0;
        Instant start = Instant::max();
        std::optional<MenuEntries::Banner> banner;  // none: a card of its own
        Ref<Node> card;
    };

    void refresh();
    std::vector<Turn> whatRuns();
    bool hasPicture(const std::string& address);
    const Turn* next() const;
    void change(const std::string& wanted);
    void bringIn(const Turn& turn);
    enum class Slide { In, Out };
    Tween slide(const Ref<Node>& card, Slide way);
    void startTitle(const std::string& title);
    void fill(const MenuEntries::Banner& banner);
    void letLongTitleRun();  // through its place; with reduced motion it ends in an ellipsis

    struct OwnCard {
        MenuEntries::Widget widget;
        Ref<Node> node;
    };
    Ref<Node> toasterWidgets;  // the cards that features have
    Ref<Node> toasterButton;   // the card that shows the banners
    Ref<WebImage> picture;
    Ref<Label> titleLabel, caption, timerLabel;
    Ref<MarqueeScroll> longTitle;
    Ref<Node> timer;
    std::vector<OwnCard> ownCards;
    std::map<std::string, Promise<Texture2D>> pictures;  // by address
    std::vector<Turn> turns;                             // in their order
    std::string showing;                                 // the id of the current card; empty for none
    std::size_t place = 0;                               // index of the current card
    std::string shownPicture;
    float autoCycleTime = 10;  // seconds for each card, unless the game data says another
    double nextAutoCycle = 0;  // game time
    Tween motion;
};

}
