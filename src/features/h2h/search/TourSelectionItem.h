#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Face.h"
#include "features/h2h/MatchScreens.h"
#include "features/store/PriceLabel.h"
#include "models/CourseConfig.h"
#include "models/User.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

// One tour: where it is played, what a win brings and what it costs, how far the player has come on it, and the way in.
// A locked one says what opens it.
class TourSelectionItem : public Component {
public:
    std::function<void(const std::shared_ptr<const H2HConfigItem>&, const CurrencyPrice& fee)> onTourSelected;

    void setData(std::shared_ptr<const H2HConfigItem> newTour, bool isFriendTour);
    // Called also when a match has changed the tour's trophies, and when a time begins or ends in which none are lost.
    void refresh(const User& user, bool isLocked);
    void markAsNext(bool isNext);  // the one that the flag stands on

    CurrencyPrice coinFee() const;
    CurrencyPrice ticketFee() const;
    void onEnterButton() { enter(coinFee()); }
    void onEnterButtonSponsorship() { enter(ticketFee()); }
    static void describe(auto& f) {
        using Item = TourSelectionItem;
        f("nameLabel", &Item::nameLabel), f("courseLabel", &Item::courseLabel), f("windLabel", &Item::windLabel);
        f("teeLabel", &Item::teeLabel), f("needleLabel", &Item::needleLabel), f("needlePart", &Item::needlePart);
        f("prizeLabel", &Item::prizeLabel), f("trophiesLabel", &Item::trophiesLabel),
            f("unlockText", &Item::unlockText);
        f("stakesLabel", &Item::stakesLabel), f("safeNote", &Item::safeNote);
        f("ground", &Item::ground), f("tourLogo", &Item::tourLogo);
        f("openPart", &Item::openPart), f("lockedPart", &Item::lockedPart), f("winPart", &Item::winPart);
        f("playFlag", &Item::playFlag), f("flagLabel", &Item::flagLabel);
        f("coinPrice", &Item::coinPrice), f("ticketPrice", &Item::ticketPrice);
        f("downloadBar", &Item::downloadBar), f("ticketCount", &Item::ticketCount), f("mostSign", &Item::mostSign);
        f("ticketPart", &Item::ticketPart);
        f("clubPart", &Item::clubPart), f("clubPointsLabel", &Item::clubPointsLabel);
        f.method("onEnterButton", &Item::onEnterButton);
        f.method("onEnterButtonSponsorship", &Item::onEnterButtonSponsorship);
    }

private:
    void enter(const CurrencyPrice& fee);
    void showClubPoints();
    std::string whatOpensIt(const User& user) const;

    std::shared_ptr<const H2HConfigItem> tour;
    bool isFriendTour = false;
    Ref<Label> nameLabel, courseLabel, windLabel, teeLabel, needleLabel, prizeLabel, trophiesLabel, stakesLabel,
        unlockText, clubPointsLabel, flagLabel, ticketCount;
    Ref<Graphic> ground;
    Ref<WebImage> tourLogo;
    Ref<Node> openPart, lockedPart, winPart, safeNote, clubPart, mostSign, ticketPart, needlePart;
    Ref<Button> playFlag;
    Ref<PriceLabel> coinPrice, ticketPrice;
    Ref<DownloadBarController> downloadBar;
};

// The sign of a tour, round, in the tour's two colours: Components/TourSign.
class TourSign final : public Component {
public:
    void show(const std::shared_ptr<const H2HConfigItem>& tour) {  // none hides it
        node().setActive(tour != nullptr);
        if (!tour) return;
        Face& ground = *node().get<Face>();
        ground.setColor(tour->getColor1());
        ground.setOutline(ground.outline, tour->getColor2());
        logo->setResourceImageDefaultOnFail(tourLogoOf(*tour));
    }
    static void describe(auto& f) { f("logo", &TourSign::logo); }

private:
    Ref<WebImage> logo;
};

}
