#pragma once
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "menu/HudMarkers.h"
#include "ui/views/HudControls.h"

namespace Game {

// The bar over all menus: who plays, and what he owns. It follows the screens: each says by its markers whether it
// wants the bar; a game that is played has none.
class HudController : public UIView, public HudControls {
public:
    static constexpr Seconds fadeTime = 0.24s;

    void onSettingsPress();

    using UIView::hide;
    using UIView::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void showNavigation(bool, bool) override {}  // there are no other places yet

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<HudController>& f);

private:
    void follow(const UIView& screen);
    void showPlayer(const SocialUserInfo& player);

    Ref<Label> nameLabel;
    Ref<ProfilePicController> picture;
};

}
