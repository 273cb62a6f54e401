#pragma once
#include "assets/WebImage.h"
#include "ui/views/UIView.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

// The button that leads from the home screen to course mastery: the player's mastery pin, with a badge while something
// there is new or can be claimed.
class CourseMasteryToasterController : public UIView {
public:
    void onCourseMasteryBtn();
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<CourseMasteryToasterController>& f);

private:
    void showMastery();

    Ref<WebImage> courseMasteryImage;
    Ref<RadialProgressBar> masteryProgressBar;
    Ref<Node> growl;
};

}
