#pragma once
#include "engine/async/Promise.h"
#include "ui/views/Window.h"

// The modals to which the settings of an account lead.
namespace Game {

using namespace engine;

// Offers to link the account with the social network, so that the player finds friends there.
struct FBConnectLoadData {
    std::optional<Promise<>> onClosePromise;  // always resolves
};
inline constexpr Window<FBConnectLoadData> fbConnectModal{"Blueprints/Modals/FBConnectModal"};

// The last question before an account is deleted.
struct ConfirmAccountDeleteLoadData {
    enum class Resolution { Canceled, ConfirmedDelete };
    struct ResolutionData {
        Resolution resolution = Resolution::Canceled;  // also if the modal is closed otherwise
        std::string enteredEmail = "NA";
    };
    Promise<ResolutionData> resolutionPromise{"account deletion"};
    bool showInputBox = false;
    std::string bodyText;
    std::string titleText{};  // empty: the usual title
};
inline constexpr Window<ConfirmAccountDeleteLoadData> confirmAccountDeleteModal{
    "Blueprints/Modals/ConfirmAccountDeleteModal"};

}
