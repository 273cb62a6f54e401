#include "features/social/reports/ReportUserModalController.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/describe/Json.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

static const ComponentClass<ReportUserModalController> reportUserModalClass("ReportUserModalController");
static const ViewExample reportExample(reportUserModal, [] {
    return ViewData(ReportUserLoadData{"player-012", {ReportedArea::CHAT}, ReportUserContext{"What a mean line."}});
});

static constexpr float noticeSeconds = 2;

void ReportUserModalController::describe(Fields<ReportUserModalController>& f) {
    using R = ReportUserModalController;
    f.inherit<UIScreen>();
    f("playerPicture", &R::playerPicture), f("playerName", &R::playerName), f("clubPicture", &R::clubPicture);
    f("clubName", &R::clubName), f("clubChat", &R::clubChat), f("note", &R::note);
    f.event("onEnableSubmitButton", &R::onEnableSubmitButton);
    f.event("onDisableSubmitButton", &R::onDisableSubmitButton);
    f.method("onPlayerPicture", &R::onPlayerPicture), f.method("onPlayerName", &R::onPlayerName);
    f.method("onClubPicture", &R::onClubPicture), f.method("onClubName", &R::onClubName);
    f.method("onClubChat", &R::onClubChat), f.method("onAcknowledgement", &R::onAcknowledgement);
    f.method("onSubmit", &R::onSubmit);
}

void ReportUserModalController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                          const ViewData& restoreState) {
    if (const auto* given = data.as<ReportUserLoadData>()) loadData = *given;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void ReportUserModalController::afterLoad() {
    UIScreen::afterLoad();
    const Ref<Toggle> toggles[] = {playerPicture, playerName, clubPicture, clubName, clubChat};
    for (ReportedArea area : loadData.defaultSelectedReportedAreas) toggles[std::size_t(area)]->setOn(true);
    updateSubmitButton();
}

void ReportUserModalController::select(ReportedArea area, bool isOn) {
    std::erase(selectedReportAreas, area);
    if (isOn) selectedReportAreas.push_back(area);
    updateSubmitButton();
}
void ReportUserModalController::onAcknowledgement(bool isOn) {
    isAcknowledgeStatementSelected = isOn;
    updateSubmitButton();
}
void ReportUserModalController::updateSubmitButton() {
    selectedReportAreas.empty() || !isAcknowledgeStatementSelected ? onDisableSubmitButton() : onEnableSubmitButton();
}

void ReportUserModalController::onSubmit() {
    if (!isAcknowledgeStatementSelected || selectedReportAreas.empty()) return;
    std::optional<std::string> context, info;
    if (loadData.chatData && std::ranges::count(selectedReportAreas, ReportedArea::CHAT))
        context = writeJson(*loadData.chatData);
    if (!note->text().empty()) info = note->text();
    lockedWhile("REPORT_CONTENT_LOCK", getService<FlaggedContentServiceApi>().reportUserContent(
                                           loadData.flaggedUserId, selectedReportAreas, info, context))
        .catchError(this, [](const Failure&) { return FlaggedContentResult(); })  // the report did not arrive
        .then(this, [this](const FlaggedContentResult& result) {
            // If the server refuses the report, the window stays open, so that the player can try again.
            const bool isSent = result.success && !result.exception;
            auto told = UIManager::instance()->showNotification(std::make_shared<NotificationLoadData>(
                std::nullopt, translate("report", isSent ? "sent" : "failed"), 0, noticeSeconds));
            if (isSent) told.finally(this, [this] { dismiss(); });
        });
}

}
