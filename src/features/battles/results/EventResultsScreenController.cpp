/*
 * Fills the screen at the end of a battle from the EventResultsLoadData that it is opened with.
 * The player's part is filled at once, while the winner's name and the clubs are asked for and
 * appear when they arrive. The load waits for the clubs but not for the winner. Parts that depend
 * on an answer start hidden and are switched on by the code that has something to put there, so a
 * missing answer leaves no empty row. When the screen has closed, it resolves the promise that its
 * opener may have passed along.
 */
#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/clubs/ClubPicController.h"
#include "features/clubs/GuildRecords.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "features/store/StoreUIUtil.h"
#include "models/User.h"
#include "play/ui/GolfTextUtil.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"

namespace Game {

static std::string placeText(int rank) {
    return translate("battle", "event-results-placed", {{"rank", toOrdinal(rank, NumberFormat::Thousands)}});
}

// How a battle has ended for the player: the place, the winner, and the bag. Where clubs play as well, also which club
// has won, and what the player's own club gets. The blueprint says which of these two parts it shows.
class EventResultsScreenController final : public UIScreen {
public:
    bool showPlayerResults = true, showClubResults = true;

    Promise<> onBackButton() override {
        // The answer is given at once and does not wait until the screen is gone.
        dismiss();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Copied, as the answers that arrive later still read it. Data of another type leaves the
        // default values in place.
        if (const auto* given = data.as<EventResultsLoadData>()) loadData = *given;
        playerPart->setActive(showPlayerResults);
        // Hidden whatever the blueprint says; showRow() brings it back as soon as one of the clubs
        // has something to show.
        clubPart->setActive(false);
        if (showPlayerResults) showPlayer();
        // Added before the base class begins the load, so that the clubs are among the things it
        // waits for.
        if (showClubResults) addLoadDependency(askForClubs().ifPossible());
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void beginShow() override {
        UIScreen::beginShow();
        // The sound belongs to the bag: a player who gets just coins hears none. Without a rank
        // the comparison with 1 is false, which gives the sound for collecting.
        if (showPlayerResults && loadData.bagTypeToClaim)
            UISounds::playSfx(loadData.usersRank == 1 ? "Golf_UI_Royale_WinnerScreen"
                                                      : "Golf_UI_Royale_CollectRewards");
        if (showClubResults && loadData.triggerClubSfx) UISounds::playSfx("Golf_PG_Royale_WinnerFX");
    }

    void closed() override {
        // The opener need not pass a promise, and one that is settled already is left as it is.
        if (loadData.dismissPromise) loadData.dismissPromise->resolveIfPending();
    }

    static void describe(Fields<EventResultsScreenController>& f) {
        using S = EventResultsScreenController;
        f.inherit<UIScreen>();
        // Optional, so a blueprint that leaves these out keeps both parts on.
        f.optional("showPlayerResults", &S::showPlayerResults), f.optional("showClubResults", &S::showClubResults);
        f("playerPart", &S::playerPart), f("eventWinnerRect", &S::eventWinnerRect);
        f("eliminatedTextRect", &S::eliminatedTextRect), f("bagContainer", &S::bagContainer);
        f("rays", &S::rays), f("clubPart", &S::clubPart);
        f("winningClub", &S::winningClub), f("userClub", &S::userClub);
        f("placeField", &S::placeField), f("rewardField", &S::rewardField), f("winnerField", &S::winnerField);
        f("continueLabel", &S::continueLabel), f("winnerProfile", &S::winnerProfile), f("bagImage", &S::bagImage);
        f("winningClubName", &S::winningClubName), f("clubPlaceField", &S::clubPlaceField);
        f("clubRewardField", &S::clubRewardField), f("winningClubLogo", &S::winningClubLogo);
        f("userClubLogo", &S::userClubLogo);
    }

private:
    void showPlayer() {
        const auto& rank = loadData.usersRank;
        placeField->setText(rank ? placeText(*rank) : translate("battle", "event-results-not-placed"));
        // Stays hidden until askForWinner() has a name to show.
        eventWinnerRect->setActive(false);
        // An end before the last stage means that the player did not get through.
        eliminatedTextRect->setActive(!loadData.isLastStage);
        // The same two conditions decide in rewardText() whether a prize is named. Change them
        // together, or the button offers to collect something that the text does not mention.
        const bool hasWon = loadData.bagTypeToClaim || loadData.coinsToClaim > 0;
        rays->setActive(hasWon);
        continueLabel->setText(translate("common", hasWon ? "button-collect-rewards" : "button-continue"));
        showReward();
        // Before the last stage there is no winner of the battle to ask for.
        if (loadData.isLastStage && !loadData.winnerUserId.empty()) askForWinner();
    }

    void showReward() {
        const auto& bag = loadData.bagTypeToClaim;
        bagContainer->setActive(bag.has_value());
        if (bag) bagImage->setResourceImageDefaultOnFail(StoreUIUtil::bagPicture(*bag));
        rewardField->setText(rewardText(), Marks::Read);
    }

    // What the player has won; else how close they have come.
    std::string rewardText() const {
        const auto won = [](const std::string& what) {
            return translate("battle", "event-results-reward", {{"bag", what}});
        };
        // The bag goes before the coins: with a bag and 500 coins, the text names the bag alone.
        if (const auto& bag = loadData.bagTypeToClaim) return won(BagTypeUtil::getBagTypeDisplayName(*bag));
        if (loadData.coinsToClaim > 0)
            return won(StoreUIUtil::getPriceText({float(loadData.coinsToClaim), CurrencyType::Virtual}));
        // Reached with neither bag nor coins. The best shot is shown if there was one, otherwise
        // the text says that there is no reward.
        if (!loadData.bestShot) return translate("battle", "event-results-no-reward");
        return translate("battle", "event-results-best-shot",
                         {{"distance", GolfTextUtil::getPuttingFormattedDistance(*loadData.bestShot, false)}});
    }

    void askForWinner() {
        if (loadData.winnerUserId == getService<UserServiceApi>().getUserId()) return;  // the player's place says so
        // Without the manager the winner's part simply stays hidden.
        if (auto* players = UserInfoManager::instance())
            players->getSocialUserInfoData(loadData.winnerUserId)
                .then(this,
                      [this](const SocialUserInfo& winner) {
                          // Switched on together with the name; the picture may follow later.
                          eventWinnerRect->setActive(true);
                          winnerField->setText(translate("battle", "event-results-winner", {{"name", winner.name}}));
                          winnerProfile->setUserAndImage(winner).ifPossible();
                      })
                .ifPossible();
    }

    // Whatever is missing of the clubs is left out.
    Promise<> askForClubs() {
        auto& service = getService<BattleServiceApi>();
        return service.getBattleInfo(loadData.battleId).then(this, [this, &service](const BattleInfoPointer& battle) {
            // The comparison relies on the order of BattleState: whatever comes after ACTIVE
            // counts as over. A player who is out while the battle still runs therefore sees no
            // clubs. The config is tested first because it may be missing.
            if (!battle->config || !battle->config->guildBonusEnabled || battle->state <= BattleState::ACTIVE)
                return Promise<>::resolved();
            // A table that came with the data saves the request.
            if (loadData.battleGuildLeaderboard) return showClubs(*loadData.battleGuildLeaderboard);
            // Stages count from 0, so a battle of 3 stages is asked for stage 2, its last.
            return service.getGuildLeaderboard(loadData.battleId, loadData.stageCount - 1)
                .then(this, [this](const BattleGuildLeaderboardResult& clubs) { return showClubs(clubs); });
        });
    }

    Promise<> showClubs(const BattleGuildLeaderboardResult& clubs) {
        auto& guilds = getService<GuildServiceApi>();
        std::vector<Promise<>> all;
        // Both rows are hidden first, as either may have nothing to show.
        winningClub->setActive(false), userClub->setActive(false);
        // The entries come with the best club first. Its row appears when the name is there, since
        // the row would say nothing without it.
        if (!clubs.topEntries.empty())
            all.push_back(guilds.getGuildSummary(clubs.topEntries.front().guildId)
                              .then(this,
                                    [this](const GuildSummary& club) {
                                        winningClubName->setText(club.name);
                                        winningClubLogo->setImageUrl(club.logo).ifPossible();
                                        showRow(*winningClub);
                                    })
                              .ifPossible());
        const std::string own = player().guildUserData->activeGuild;
        const auto found = std::ranges::find(clubs.userLocalEntries, own, &BattleGuildLeaderboardEntry::guildId);
        // A player without a club, or whose club is not in the table, sees the winning club alone.
        // What has been asked for so far is still waited for.
        if (own.empty() || found == clubs.userLocalEntries.end()) return allOf(all);
        clubPlaceField->setText(placeText(found->rank));
        // The place is known already, so this row does not wait for the club's logo.
        showRow(*userClub);
        all.push_back(
            guilds.getGuildSummary(own)
                .then(this, [this](const GuildSummary& club) { userClubLogo->setImageUrl(club.logo).ifPossible(); })
                .ifPossible());
        // Points that came with the data are used at once. Otherwise they are fetched, and the
        // callback takes a copy of the entry, because the table behind the reference need not live
        // until the answer.
        if (loadData.activeGuildSeasonPointsConfig)
            showClubReward(*found, loadData.activeGuildSeasonPointsConfig);
        else
            all.push_back(
                guilds.getGuildSeasonConfigWithGuildId(own)
                    .then(this, [this, club = *found](auto& season) { showClubReward(club, season->pointsConfig); })
                    .ifPossible());
        return allOf(all);
    }
    // Shows the part around the row as well, which beginLoad() has hidden; a visible row inside a
    // hidden part would not be seen.
    void showRow(Node& club) { club.setActive(true), clubPart->setActive(true); }

    void showClubReward(const BattleGuildLeaderboardEntry& club,
                        const std::optional<GuildSeasonConfig::PointsConfig>& points) {
        // Without a points config the reward reads 0. With 4 members and 50 points for each, the
        // text names 4, 50 and a total of 200.
        const int perMember = points ? battleBonusOf(*points, club.rank) : 0;
        clubRewardField->setText(
            translate("battle", "event-results-club-reward",
                      {{"memCount", std::to_string(club.participatingMemberCount)},
                       {"perMem", std::to_string(perMember)},
                       {"total", toText(club.participatingMemberCount * perMember, NumberFormat::Thousands)}}));
    }

    EventResultsLoadData loadData;

    Ref<Node> rays, playerPart, eventWinnerRect, eliminatedTextRect, bagContainer, clubPart, winningClub, userClub;
    Ref<Label> placeField, rewardField, winnerField, continueLabel;
    Ref<ProfilePicController> winnerProfile;
    Ref<WebImage> bagImage;
    Ref<Label> winningClubName, clubPlaceField, clubRewardField;
    Ref<ClubPicController> winningClubLogo, userClubLogo;
};
static const ComponentClass<EventResultsScreenController> eventResultsClass("EventResultsScreenController");

}
