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
        const auto* users = serviceIfAny<UserServiceApi>();
        if (!users) return;  // a preview
        node().get<ProfilePicController>()->setUserAndImage(users->getUserId().value_or(""), "").ifPossible();
    }
};
const ComponentClass<OwnPicture> ownPictureClass("OwnPicture");

}

}
