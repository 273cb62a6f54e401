#pragma once
#include <array>

#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "engine/world/Component.h"
#include "features/social/ProfilePicController.h"
#include "menu/HomeArrival.h"
#include "menu/MenuTabs.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Markers by which a screen says which parts of the menu bar it wants. A screen without markers has the whole bar.
class HudProfileShouldShow : public Component {
public:
    bool displayHud = true;                // the bar itself
    bool displayUserProfileInHud = false;  // the player's name and picture on it
    static void describe(auto& f) {
        f.optional("displayHud", &HudProfileShouldShow::displayHud);
        f.optional("displayUserProfileInHud", &HudProfileShouldShow::displayUserProfileInHud);
    }
};

class NavigationShouldShow : public Component {
public:
    bool showNavigation = false;  // the places along the lower edge
    static void describe(auto& f) { f.optional("showNavigation", &NavigationShouldShow::showNavigation); }
};

// A part of the menu bar that slides in from the edge and out again. Out of sight it costs nothing and takes no touch.
class SlidingPart : public Component {
public:
    Vec2 away{0};  // where it waits out of sight, relative to its place
    bool isWanted = false;

    bool isAtRest() const { return share == (isWanted ? 1 : 0); }
    void beginSlide() { from = share, setShare(share); }
    void moveOn(float progress) { setShare(mix(from, isWanted ? 1.0f : 0.0f, progress)); }
    void created() override { setShare(0); }
    static void describe(auto& f) { f("away", &SlidingPart::away); }

private:
    void setShare(float newShare);
    float share = 0, from = 0;  // 1 when it is in its place
};

// The bar of the menus. At the top it shows the player and what they own, along the bottom the places to go to. It is
// loaded once and follows the screens: each screen says by its markers which parts of the bar it wants. While a hole is
// played there is no bar.
class HudController : public UIView, public HudControls {
public:
    enum class HudDisplayState { DEFAULT, TRANSITION, FULLY_SHOWN, FULLY_HIDDEN };
    static constexpr Seconds slideTime = 0.18s;

    // A newer slide replaces the one that is running. All promises are settled when the last slide is over.
    using UIView::hide;
    using UIView::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void showTopHud(const ViewPromise& promise, bool forceShowBackButton, bool hideBottomHud);
    // Shows the places, or the back button instead. Only works while the bar is there and does not slide.
    void showNavigation(bool doShow, bool instant = false) override;
    void showUserProfileOverlay(bool doShow);

    void gotoMainMenu();
    void onBack();
    void setBackAction(std::function<void()> action) { backAction = std::move(action); }
    void localizeText() { tabs->localizeText(); }

    HudDisplayState displayState() const { return hudDisplayState; }
    ResultRow& results() const { return *resultRow; }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void update() override;
    static void describe(Fields<HudController>& f);

private:
    void slide(const ViewPromise& promise);
    void slideIsOver();
    void viewBegins(UIView& view);
    void follow(UIView& view);
    void showPlayer(const SocialUserInfo& player);
    void showTrophies();

    std::array<SlidingPart*, 4> parts() const;

    Ref<SlidingPart> wallet, player, back, navigation;
    Ref<MenuTabs> tabs;
    Ref<ResultRow> resultRow;
    Ref<Label> nameLabel, trophyLabel;
    Ref<ProfilePicController> picture;

    HudDisplayState hudDisplayState = HudDisplayState::DEFAULT;
    Tween hudTween;
    std::vector<ViewPromise> waiting;  // settled at the end of the slide
    Ref<UIView> followed;              // the screen whose markers count now
};

inline constexpr Window<> menuHud{"Blueprints/Screens/MainMenu/HUD", LayerType::HUD};

}
