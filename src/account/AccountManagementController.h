#pragma once
#include "account/AuthServiceApi.h"

namespace Game {

enum class PhoneFor { Verification, Recovery };

// What the settings offer for an account: securing it, finding another one, signing out, having it deleted. Make one,
// and ask it for one thing; from there it leads through questions and modals by itself:
//     AccountManagementController().doAccountManagement();
class AccountManagementController {
public:
    AccountManagementController();  // how the player is signed in now

    void doAccountManagement() const;
    void doDeleteAccount() const;
    void connectToNetwork(SNID network) const;
    bool canChangeAccount() const { return !isLoggedIntoFacebook; }

    // The modal for a phone number, or for the code when one is on its way.
    static void openPhoneModal(PhoneFor purpose);

private:
    void openSecurePopup() const;
    void openChangePopup() const;
    void openUnlinkPopup() const;
    void openDeletedPopup() const;
    void confirmLink(SNID network, const NetworkUserInfo& info) const;
    void requestDeletion() const;

    bool isLoggedIntoFacebook = false, isLoggedIntoApple = false, isSecuredViaPhone = false;
};

}
