/*
 * Answers in three ways whether a feature is still closed: a check that opens a popup, a text with
 * the matches left, and a sign on a button. Each asks isUnlockedBySchool() afresh, so they agree;
 * the sign asks again at each QSchoolUpdatedEvent.
 */
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "ui/views/UIManager.h"

namespace Game {

// Has a side effect: on false the popup is already open, so the caller just stops.
bool passesSchool(QSchoolUnlock feature) {
    if (isUnlockedBySchool(feature)) return true;
    openWindow(qSchoolLockedPopup, {feature});
    return false;
}

std::string matchesUntilOpen(QSchoolUnlock feature) {
    if (isUnlockedBySchool(feature)) return "";
    // With 3 played of 10 needed the text gets 7.
    const auto [played, needed] = getService<QSchoolServiceApi>().getProgress(feature);
    return translate("qschool", "locked.matches-left", {{"value", std::to_string(needed - played)}});
}

namespace {

// The lock on a button that leads to a feature, until the player's matches have opened it: Components/SchoolLock.
class SchoolLock final : public Component {
public:
    void created() override {
        show();
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { show(); });
    }
    static void describe(Fields<SchoolLock>& f) {
        f.optional("feature", &SchoolLock::feature);
        f("sign", &SchoolLock::sign);
    }

private:
    void show() { sign->setActive(!isUnlockedBySchool(feature)); }
    QSchoolUnlock feature{};
    Ref<Node> sign;
};
const ComponentClass<SchoolLock> schoolLockClass("SchoolLock");

}

}
