/*
 * Draws the school's card from the player's document and the school service, and keeps no state of
 * its own between two draws. Two events and a change of language each lead to updateUI(), which
 * reads the present state anew. created() subscribes but draws nothing itself; describe() offers
 * updateUI() by name next to open(), so both can be called from outside. Whether a next step is
 * left is told through one of two events.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/leaderboards/qschool/QSchoolTexts.h"
#include "features/store/RewardServiceApi.h"
#include "ui/localization/LocManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/ProgressBars.h"

namespace Game {

namespace {

// The school's card at home: the next thing that opens. The card disappears when the school is over. Its badge counts
// the rewards that wait there.
class QSchoolWidgetController : public Component {
public:
    void open() { openWindow(qSchoolScreen); }
    void created() override {
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { updateUI(); });
        hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const GlobalRewardsToClaimUpdatedEvent&) { updateUI(); });
        if (auto* texts = LocManager::instance()) texts->onLocalizationUpdated.subscribe(this, [this] { updateUI(); });
    }
    static void describe(Fields<QSchoolWidgetController>& f) {
        using W = QSchoolWidgetController;
        f("qSchoolCard", &W::qSchoolCard), f("progressBar", &W::progressBar), f("unitText", &W::unitText);
        f("nextFeatureText", &W::nextFeatureText), f("growl", &W::growl), f("growlText", &W::growlText);
        f.event("onIsNotLastFeature", &W::onIsNotLastFeature), f.event("onIsLastFeature", &W::onIsLastFeature);
        f.method("open", &W::open), f.method("updateUI", &W::updateUI);
    }

private:
    void updateUI() {
        auto& school = getService<QSchoolServiceApi>();
        const User& user = player();
        const bool isThere = school.isAvailable() && !school.isQSchoolCompleteAndClaimed();
        qSchoolCard->setActive(isThere);
        // The lines below read user.qSchool; with the card hidden they are not reached.
        if (!isThere) return;
        const auto waiting = schoolGrantsOf(user).size();
        growl->setActive(waiting > 0);
        growlText->setText(std::to_string(waiting));
        const auto steps = school.getUserQSchoolItems();
        const auto active = std::ranges::find(steps, user.qSchool->activeItemId, &QSchoolItem::id);
        // No step has the player's active id, so there is nothing left to announce. The texts and
        // the bar keep what they had, and the listeners of onIsLastFeature decide what is seen.
        if (active == steps.end()) return onIsLastFeature();
        onIsNotLastFeature();
        nextFeatureText->setText(getLocalizedDescription(*active));
        // With 3 matches played of 5 the bar gets 3 and 5, while the text names the whole 5, not
        // the 2 that are left.
        progressBar->setFillAmountInstant(float(user.qSchool->itemProgress), float(active->h2hRequired));
        unitText->setText(translate("qschool", "widget.matches", {{"value", std::to_string(active->h2hRequired)}}));
    }

    Event<> onIsNotLastFeature, onIsLastFeature;
    Ref<Node> qSchoolCard, growl;
    Ref<Label> nextFeatureText, unitText, growlText;
    Ref<ProgressBarController> progressBar;
};
const ComponentClass<QSchoolWidgetController> widgetClass("QSchoolWidgetController");

}

}
