#pragma once
#include "engine/async/Routine.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// Sends an invitation by whatever means the device has. `imageName` names a picture on the content host. "none", or a
// picture that cannot be fetched, is left out.
class ShareController : public Component {
public:
    void launchShareModal(const std::string& analyticFrom, const std::string& subject, const std::string& msg,
                          const std::string& imageName);
    static void sendAnalyticsInviteShare(const std::string& analyticFrom, const std::string& platform, bool isExternal);
    static void describe(Fields<ShareController>&) {}

private:
    void share(const std::string& analyticFrom, const std::string& subject, const std::string& msg,
               const std::string& picturePath);
};

}
