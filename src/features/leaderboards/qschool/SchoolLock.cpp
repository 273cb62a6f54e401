#include "core/events/Hear.h"
#include "features/leaderboards/QSchoolServiceApi.h"

namespace Game {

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
