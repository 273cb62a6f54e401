#pragma once
#include "engine/interface/Button.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Stands on a part of the interface that offers to link the account with the social network.
class FacebookConnectController : public Component {
public:
    void connectToFacebook();
    void created() override;
    static void describe(Fields<FacebookConnectController>& f);

private:
    Ref<Button> fbConnectButton;
};

// Offers to link the account with the social network, so that the player finds friends there.
class FBConnectModalController : public UIScreen {
public:
    struct LoadData {
        std::optional<Promise<>> onClosePromise;  // always resolves
    };
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;
    static void describe(Fields<FBConnectModalController>& f);

private:
    LoadData loadData;
};
inline constexpr Window<FBConnectModalController::LoadData> fbConnectModal{"Blueprints/Modals/FBConnectModal"};

}
