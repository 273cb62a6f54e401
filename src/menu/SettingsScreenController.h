#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"

namespace Game {

class UserNameController;

// What the player can change about himself: his name, how his account is found again, and whether there is one at all.
class SettingsScreenController : public UIScreen {
public:
    void onSecureAccount();
    void onDeleteAccount();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<SettingsScreenController>& f);

private:
    void showSecurity();
    Ref<UserNameController> userName;
    Ref<Label> securedLabel;
};

}
