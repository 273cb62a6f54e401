#pragma once
#include "engine/interface/TextField.h"
#include "features/social/ReportUser.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Lets the player report somebody: what is offensive, a note if they like, and a box that confirms that they mean it.
class ReportUserModalController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ReportUserModalController>& f);

private:
    void onPlayerPicture(bool isOn) { select(ReportedArea::PLAYER_PICTURE, isOn); }
    void onPlayerName(bool isOn) { select(ReportedArea::PLAYER_NAME, isOn); }
    void onClubPicture(bool isOn) { select(ReportedArea::GUILD_PICTURE, isOn); }
    void onClubName(bool isOn) { select(ReportedArea::GUILD_NAME, isOn); }
    void onClubChat(bool isOn) { select(ReportedArea::CHAT, isOn); }
    void onAcknowledgement(bool isOn);
    void onSubmit();

    void select(ReportedArea area, bool isOn);
    void updateSubmitButton();

    ReportUserLoadData loadData;
    std::vector<ReportedArea> selectedReportAreas;
    bool isAcknowledgeStatementSelected = false;
    Ref<Toggle> playerPicture, playerName, clubPicture, clubName, clubChat;  // in the order of the areas
    Ref<TextField> note;
    Event<> onEnableSubmitButton, onDisableSubmitButton;
};

}
