#pragma once
#include "engine/interface/Button.h"
#include "ui/views/UIScreen.h"

namespace Game {

// On what offers to link the account with the social network.
class FacebookConnectController : public Component {
public:
    void connectToFacebook();
    void created() override;
    static void describe(Fields<FacebookConnectController>& f);

private:
    Ref<Button> fbConnectButton;
};

// Offers it where friends are to be found there.
class FBConnectModalController : public UIScreen {
public:
    struct LoadData {
        std::optional<Promise<>> onClosePromise;  // resolved however it goes
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<FBConnectModalController>& f);

private:
    Ref<FacebookConnectController> fbConnectController;
    LoadData loadData;
};

}
