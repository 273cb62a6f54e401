#pragma once
#include "assets/WebImage.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "ui/views/AwaitedScreen.h"

namespace Game {

struct CrestalCupTimesUpLoadData {
    std::string crestalCupId;
};

// A cup is over.
class CrestalCupTimesUpModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    static void describe(Fields<CrestalCupTimesUpModalController>& f);

private:
    Ref<WebImage> crestalCupLogo;
    Ref<Label> body;
};

// A cup that has ended while the player was elsewhere, told when he is home: the window above, and then each part of
// the cup with its page and its bag.
namespace CrestalCupEnd {

std::vector<std::string> waiting();
// Resolves when he is home again, whatever went wrong on the way.
Promise<> show(UIView& home, const std::string& grantId);

}

}
