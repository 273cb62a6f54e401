/*
 * Fills a screen with the two players, the tour and the name of the tiebreaker hole, all taken
 * from the match session in its load data. Loading prepares the contents, showing starts the
 * sounds of a tie and the screen's own music, and hiding brings back the music of play.
 */
#include "core/tasks/InTime.h"
#include "engine/interface/Button.h"
#include "features/h2h/match/MatchChat.h"
#include "features/h2h/results/MatchGains.h"
#include "features/h2h/results/MatchResults.h"
#include "features/h2h/results/MatchupRows.h"
#include "features/h2h/search/TourSelectionItem.h"
#include "presentation/audio/SoundComponents.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Shown after a hole that ended in a tie: it says that another hole decides, and closes by itself.
class HoleResultsScreenController final : public UIScreen {
public:
    void onChat() { chat.open(); }
    // Resolves at once without closing anything, so the back button can't skip the screen.
    Promise<> onBackButton() override { return Promise<>::resolved(); }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Without a state the contents are left alone, but the base class below still gets its
        // call, so that loading can go on.
        if (const auto* given = data.as<HoleResultsData>(); given && given->state) {
            const H2HMatchSession& match = given->state->getMatchSession();
            // Added before the base class begins to load, so that the rows of the players count as
            // part of the loading.
            addLoadDependency(inTime(players->show(match)));
            holeLabel->setText(MatchupRows::holeOf(match, MatchHoleType::TIEBREAKER));
            tourSign->show(match.h2hConfig);
            // A lesson has no chat, and neither has a match without a channel.
            chatButton->node().setActive(!match.isInTutorial && !match.matchInfo->chatChannelId.empty());
        }
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void beginShow() override {
        UIScreen::beginShow();
        playResult(this, h2HRewardsDefn::PlacementType::TIED);
        ScreenMusic::play(SoundClipTypes::PG_MusicLoop);
    }

    void beginHide() override {
        UIScreen::beginHide();
        // Undoes the change of music made in beginShow, so the two must stay a pair.
        ScreenMusic::play(SoundClipTypes::GP_MusicLoop);
    }

    static void describe(Fields<HoleResultsScreenController>& f) {
        f.inherit<UIScreen>();
        f("players", &HoleResultsScreenController::players), f("tourSign", &HoleResultsScreenController::tourSign);
        f("holeLabel", &HoleResultsScreenController::holeLabel);
        f("chatButton", &HoleResultsScreenController::chatButton);
        f.method("onChat", &HoleResultsScreenController::onChat);
    }

private:
    Ref<MatchupRows> players;
    Ref<TourSign> tourSign;
    Ref<Label> holeLabel;
    Ref<Button> chatButton;
    H2HChatOpener chat;
};
static const ComponentClass<HoleResultsScreenController> holeResultsScreenClass("HoleResultsScreenController");

}
