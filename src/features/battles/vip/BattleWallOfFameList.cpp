/*
 * Shows the wall of fame as a list, with a panel for the details of one entry and a window that
 * holds both. show turns entries into row data; each row first writes what it knows and then asks
 * for the player's name and picture. A tap travels from the row up to the list's onMoreInfo, and
 * the owner of the list passes the entry to the panel. Rows and panel can be given another entry
 * while an answer is on its way, so both check that it still belongs to them.
 */
#include "features/battles/vip/BattleWallOfFameList.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "engine/math/Palette.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/UserInfoManager.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BattleWallOfFameListItem> wallOfFameItemClass("BattleWallOfFameListItem");
static const ComponentClass<BattleWallOfFameList> wallOfFameListClass("BattleWallOfFameList");
static const ComponentClass<BattleWallOfFamePlayerInfo> wallOfFameInfoClass("BattleWallOfFamePlayerInfo");

// Applies to the rows only; the details show the name in full.
static constexpr int longestWallName = 14;
static constexpr const char* wallFrame = "battleFeatured.1";

// "50%", "37.50%"
static std::string shareDefeated(const BattleWallOfFameEntry& entry) {
    // Keeps the division below from running with zero players.
    if (entry.totalPlayers < 1) return inPercent("0");
    // Multiplying by 100 as a float avoids whole-number division. 3 of 8 give 37.5, which differs
    // from its floor and so gets two decimals; 1 of 2 gives exactly 50 and gets none.
    const float percent = 100 * float(entry.playersDefeated) / float(entry.totalPlayers);
    return inPercent(GolfTextUtil::getDecimalText(percent, percent == std::floor(percent) ? 0 : 2));
}

// --- a row

void BattleWallOfFameListItem::describe(Fields<BattleWallOfFameListItem>& f) {
    using Row = BattleWallOfFameListItem;
    f("highlight", &Row::highlight), f("rank", &Row::rank), f("username", &Row::username);
    f("points", &Row::points), f("date", &Row::date);
    f("profilePicController", &Row::profilePicController);
    f.method("onMoreInfo", &Row::onMoreInfo);
}

// Writes all that is in the entry itself. Name and picture are set back to placeholders, so that a
// row used again does not show its former player until UpdateDirtyData has an answer.
void BattleWallOfFameListItem::UpdateImmediateData() {
    const auto& row = *data();
    highlight->setColor(row.useHighlight ? Palette::dew : Palette::cream);
    rank->setText(toOrdinal(row.rank, NumberFormat::Thousands));
    points->setText(toText(row.entry.points, NumberFormat::Thousands));
    date->setText(shortDate(row.entry.battleStartTime));
    username->setText(translate("common", "retrieving"));
    profilePicController->reset();
}

void BattleWallOfFameListItem::UpdateDirtyData() {
    // Held by the callback as well, both to keep the data alive and to recognise them later.
    const auto shown = sharedData();
    // OnUpdateComplete is called on this path too, so that an update without a request also comes
    // to its end.
    if (shown->entry.userId.empty() || !UserInfoManager::instance()) return OnUpdateComplete();
    UserInfoManager::instance()
        ->getSocialUserInfoData(shown->entry.userId)
        .then(this,
              [this, shown](const SocialUserInfo& player) {
                  // Compares the pointers, not the contents: if the row has been given other data
                  // since, the answer is dropped.
                  if (sharedData() != shown) return;
                  username->setText(NameUtil::trimToLength(player.name, longestWallName));
                  profilePicController->setUserAndImageOverrideFrameAndIcon(player, wallFrame).ifPossible();
              })
        .ifPossible()
        .finally(this, [this] { OnUpdateComplete(); });
}

void BattleWallOfFameListItem::onMoreInfo() {
    // The row does not know the details panel. It hands its entry to the list above it, and a row
    // without data does nothing.
    if (data()) node().findAbove<BattleWallOfFameList>()->onMoreInfo(data()->entry);
}

void BattleWallOfFameList::show(const std::vector<BattleWallOfFameEntry>& entries,
                                const std::function<bool(const BattleWallOfFameEntry&)>& isMarked) {
    Data rows;
    for (const BattleWallOfFameEntry& entry : entries) {
        // The rank is the size after adding, so the first entry gets 1 and the third gets 3.
        // Nothing is sorted here: the entries must arrive best first. isMarked is called at once
        // and not kept.
        const auto& row = rows.emplace_back(std::make_shared<BattleWallOfFameListItemData>());
        row->entry = entry, row->rank = int(rows.size()), row->useHighlight = isMarked(entry);
    }
    setData(std::move(rows));
}

// --- its details

void BattleWallOfFamePlayerInfo::describe(Fields<BattleWallOfFamePlayerInfo>& f) {
    using Info = BattleWallOfFamePlayerInfo;
    f("profilePicController", &Info::profilePicController), f("username", &Info::username);
    f("playersDefeated", &Info::playersDefeated), f("totalPlayers", &Info::totalPlayers);
    f("division", &Info::division), f("date", &Info::date), f("divisionImage", &Info::divisionImage);
    f("ballImage", &Info::ballImage);
    f.method("close", &Info::close);
}

// Plays its sound even if the panel is already hidden, which is why callers test isActive first.
void BattleWallOfFamePlayerInfo::close() {
    UISounds::playSfx("sfx_UI_specialClickOpen");
    node().setActive(false);
}

void BattleWallOfFamePlayerInfo::setData(const BattleWallOfFameEntry& entry) {
    // The same text is the translation key and the end of the image path, so both resources have
    // to use the same spelling.
    const std::string type(enumText(entry.division));
    node().setActive(true);
    username->setText(translate("common", "retrieving"));
    profilePicController->reset();
    playersDefeated->setText(shareDefeated(entry));
    totalPlayers->setText(toText(entry.totalPlayers, NumberFormat::Thousands));
    division->setText(translate("leagues", type));
    date->setText(shortDate(entry.battleStartTime));
    divisionImage->setResourceImageDefaultOnFail("Images/divisions/type_" + type);
    // Without an id there is nothing to load, and the default image is set directly.
    if (entry.ballId.empty())
        ballImage->setToDefaultImage();
    else
        GolfUIUtil::loadBallImageSetDefaultOnFail(entry.ballId, ballImage.get());
    if (auto* players = UserInfoManager::instance())
        players->getSocialUserInfoData(entry.userId)
            .then(this,
                  [this, asked = ++request](const SocialUserInfo& player) {
                      if (asked != request) return;
                      username->setText(player.name);
                      profilePicController->setUserAndImageOverrideFrameAndIcon(player, wallFrame).ifPossible();
                  })
            .ifPossible();
}

// The players who have done best in battles with featured players.
class BattleWallOfFameModalController final : public UIScreen {
public:
    Promise<> onBackButton() override {
        // The details lie over the list, so the first press closes them and the next one the
        // window.
        if (playerInfo->node().isActive())
            playerInfo->close();
        else
            dismiss();
        return Promise<>::resolved();
    }

    // Without an answer the wall is empty.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<BattleWallOfFameLoadData>()) loadData = *given;
        // Connected before the list is filled, so that no row can be tapped without effect.
        list->onMoreInfo.subscribe(this, [this](const BattleWallOfFameEntry& entry) { playerInfo->setData(entry); });
        noEntriesText->setActive(true);
        // Made a load dependency, unlike the request on the results screen, which starts only when
        // its page is opened.
        addLoadDependency(getService<BattleServiceApi>()
                              .getBattleWallOfFameEntries()
                              .then(this,
                                    [this](const std::vector<BattleWallOfFameEntry>& entries) {
                                        noEntriesText->setActive(entries.empty());
                                        list->show(entries, [this](const BattleWallOfFameEntry& entry) {
                                            // Marks the entries of one battle, whoever played it,
                                            // whereas the results screen marks those of one user.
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
