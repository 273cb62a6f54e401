#pragma once
#include "engine/interface/Button.h"
#include "features/h2h/match/H2HChatModalConroller.h"
#include "features/h2h/results/MatchResults.h"
#include "features/h2h/results/MatchupRows.h"
#include "features/h2h/search/TourSign.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Shown after a hole that ended in a tie: it says that another hole decides, and closes by itself.
class HoleResultsScreenController final : public UIScreen {
public:
    void onChat() { chat.open(); }
    Promise<> onBackButton() override { return Promise<>::resolved(); }
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void beginShow() override;
    void beginHide() override;
    static void describe(Fields<HoleResultsScreenController>& f);

private:
    Ref<MatchupRows> players;
    Ref<TourSign> tourSign;
    Ref<Label> holeLabel;
    Ref<Button> chatButton;
    H2HChatOpener chat;
};

}
