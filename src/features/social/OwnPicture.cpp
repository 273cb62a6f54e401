#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/social/ProfilePicController.h"

namespace Game {

namespace {

// Shows the player's own picture on the Avatar of its node.
class OwnPicture final : public Component {
public:
    static void describe(Fields<OwnPicture>&) {}

private:
    void started() override {
        const auto* services = ServiceLocator::instance();
        if (!services || !services->hasService<UserServiceApi>()) return;  // a preview
        const auto id = getService<UserServiceApi>().getUserId();
        node().get<ProfilePicController>()->setUserAndImage(id.value_or(""), "").ifPossible();
    }
};
const ComponentClass<OwnPicture> ownPictureClass("OwnPicture");

}

}
