#pragma once
#include "account/AuthServiceApi.h"

namespace Game {

class UIView;

enum class PhoneFor { Verification, Recovery };

// Everything that the settings offer for an account: securing it, recovering another one, signing out and deleting it.
// Make an object and call one method; it then leads the player through the questions and modals:
//     AccountManagementController().doAccountManagement();
class AccountManagementController {
public:
    AccountManagementController();  // remembers how the player is signed in now

    void doAccountManagement() const;
    void doDeleteAccount() const;  // or tells when it happens, if the player has asked for it already
    static void keepAccount();     // after all
    void connectToNetwork(SNID network) const;
    void findAnotherAccount() const;  // by its phone number; asks first if nothing leads back to the present one
    bool canChangeAccount() const { return !isLoggedIntoFacebook; }

    // Opens the modal for a phone number, or the one for the code if a code is on its way.
    static void openPhoneModal(PhoneFor purpose);
    // Offers to link the account with the social network, and says why. Resolves when the modal has closed.
    static Promise<> openFacebookModal();
    // A step at home that tells the player once that the account will be deleted. They may have forgotten.
    static std::function<Promise<>(UIView& home)> reminderOfDeletion();

private:
    bool isGuest() const { return !isLoggedIntoApple && !isLoggedIntoFacebook; }
    const char* howItIsSecured() const;  // the key of a text
    void openSecurePopup() const;
    void openChangePopup() const;
    void openUnlinkPopup() const;
    void leaveFor(std::function<void()> another) const;
    void goToFirstAccount() const;
    void confirmLink(SNID network, const NetworkUserInfo& info) const;
    void requestDeletion() const;

    bool isLoggedIntoFacebook = false, isLoggedIntoApple = false, isSecuredViaPhone = false;
};

}
