#include "../../Phone.h"
#include "features/social/reports/ReportUserModalController.h"
#include "features/social/server/ReportPage.h"
#include "features/social/server/Residents.h"
#include "server/GameServer.h"
#include "ui/views/UIManager.h"

using namespace Game;

// One that was taken is kept with what it is about. One that was refused stays open as it is, and says so.
TEST(Reports, AreKeptOrSaidToHaveFailed) {
    Phone ada;
    std::string resident;
    ada.asServer(
        [&](ServerCall& call) { resident = residents(call.server, "a test", call.server.now(), 1).front()->id; });
    auto report = [&](const std::string& whom) {
        loadWindow(reportUserModal, {whom, {ReportedArea::CHAT}, ReportUserContext{"A mean line.", "", 7}})
            .ifPossible();
        ada.rest();
        ada.write("note", "Not nice");
        const auto windows = ada.world.findAll<ReportUserModalController>();
        ASSERT_EQ(windows.size(), 1u);
        auto* window = windows.front();
        for (Toggle* toggle : window->node().findAllBelow<Toggle>())
            if (toggle->node().parent()->name() == "acknowledgement") toggle->setOn(true);
        ada.tap("submitButton", 7);
    };
    report("nobody-at-all");
    EXPECT_TRUE(ada.shows(reportUserModal)) << ada.whatIsThere();
    EXPECT_EQ(ada.textOf("note"), "Not nice");
    ada.tap("closeButton", 3);

    report(resident);
    EXPECT_FALSE(ada.canTap("submitButton")) << ada.whatIsThere();
    const auto& kept = ada.server.shared().get<ContentReport>("1");
    EXPECT_EQ(kept.report.flaggedUserId, resident);
    EXPECT_EQ(kept.report.notes, "Not nice");
    ASSERT_TRUE(kept.report.context);
    EXPECT_NE(kept.report.context->find("A mean line."), std::string::npos);
    EXPECT_FALSE(ada.server.shared().has<ContentReport>("2"));
}
