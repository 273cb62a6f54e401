/*
 * Fetches the wall of fame and shows it as a list, with a panel for the details of one entry. The
 * window's load depends on the request, whose answer fills the list and hides the text for an
 * empty wall. A tapped row goes through the list's event to the panel, and the back button deals
 * with that panel before the window.
 */
#include "core/services/ServiceLocator.h"
#include "features/battles/vip/BattleWallOfFameList.h"
#include "features/battles/windows/BattleWindows.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The players who have done best in battles with featured players.
class BattleWallOfFameModalController final : public UIScreen {
public:
    Promise<> onBackButton() override {
        // While the details are open, back closes them and keeps the window; it takes a press that
        // finds them inactive to dismiss it.
        if (playerInfo->node().isActive())
            playerInfo->close();
        else
            dismiss();
        return Promise<>::resolved();
    }

    // Without an answer the wall is empty.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // The window may be opened without data; loadData then keeps its defaults, and no battle
        // has been named for marking.
        if (const auto* given = data.as<BattleWallOfFameLoadData>()) loadData = *given;
        list->onMoreInfo.subscribe(this, [this](const BattleWallOfFameEntry& entry) { playerInfo->setData(entry); });
        // Set before the request, so that the text is already there if no answer comes.
        noEntriesText->setActive(true);
        addLoadDependency(getService<BattleServiceApi>()
                              .getBattleWallOfFameEntries()
                              .then(this,
                                    [this](const std::vector<BattleWallOfFameEntry>& entries) {
                                        noEntriesText->setActive(entries.empty());
                                        // Opened for battle "b7", this marks the rows whose
                                        // battleId is "b7".
                                        list->show(entries, [this](const BattleWallOfFameEntry& entry) {
                                            return entry.battleId == loadData.battleId;
                                        });
                                    })
                              .ifPossible());
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    static void describe(Fields<BattleWallOfFameModalController>& f) {
        using Window = BattleWallOfFameModalController;
        f.inherit<UIScreen>();
        f("list", &Window::list), f("noEntriesText", &Window::noEntriesText), f("playerInfo", &Window::playerInfo);
    }

private:
    BattleWallOfFameLoadData loadData;
    Ref<BattleWallOfFameList> list;
    Ref<Node> noEntriesText;
    Ref<BattleWallOfFamePlayerInfo> playerInfo;
};
static const ComponentClass<BattleWallOfFameModalController> wallOfFameModalClass("BattleWallOfFameModalController");

}
