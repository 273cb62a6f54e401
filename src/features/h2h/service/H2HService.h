/*
 * Keeps in one object what match play needs between calls: the join that waits, the current match,
 * its chat, the game data and the tally for the leaderboards. The tour questions are answered from
 * the game data that handleGlobalGameData has stored. Rewards are added to the tally while there
 * is a current match, until getAndResetLBTrackingInfo takes them out.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/service/H2HTopic.h"
#include "features/matches/MatchServiceApi.h"
#include "models/GameDataServiceApi.h"
#include "models/SidebandData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class H2HService final : public Object, public H2HServiceApi {
public:
    H2HService();

    // H2HTours.cpp
    bool isValid() const override { return globalGameData != nullptr; }
    // Throws std::out_of_range as long as there is no game data, so ask isValid() first. The two
    // methods below fall back to tour 1 instead.
    bool isTourEntryLocked(const User& user, int tour) const override;
    int getMaxTourUnlocked() const override;
    int getHighestTourUnlocked(const User& user) const override;
    Promise<H2HUserData> debugSetTourValuesCommand(User& user, int tour, std::optional<int> trophies,
                                                   std::optional<std::int64_t> coinsEarned) override;
    Promise<H2HUserData> debugResetH2HUserDataCommand(User& user) override;
    LeaderboardTrackingInfo getAndResetLBTrackingInfo() override;
    std::vector<CourseHoleInfo> getRegulationCourseHoleInfos() override;
    std::vector<CourseHoleInfo> getTieBreakerCourseHoleInfos() override;

    // H2HService.cpp
    JoinedMatch joinMatch(const std::shared_ptr<const H2HConfigItem>& tour, CurrencyType currency,
                          bool usingMasteryPin) override;
    JoinedMatch rematch(const std::shared_ptr<const H2HConfigItem>& tour, const std::string& matchId,
                        CurrencyType currency, bool usingMasteryPin) override;
    JoinedMatch resumeMatch() override;
    Promise<std::string> initiateFriendMatch(const H2HConfigItem& tour, const std::string& friendId,
                                             const CurrencyPrice& entryCost, const std::string& status) override;
    JoinedMatch joinMatchByUserLobbyId(const std::shared_ptr<const H2HConfigItem>& tour, const std::string& userLobbyId,
                                       CurrencyType currency, bool usingMasteryPin) override;
    void cancelMatch() override;
    void rejectRematch(const std::string& matchId) override;
    Promise<> sendForfeitMatchAction() override;
    H2HMatchSessionPointer getCurrentMatchSession() const override { return currentMatchSession; }

    // H2HChat.cpp
    void leaveChat(const H2HMatchSession& session) override;
    void rejectBotRematch() override;
    InGameChatData getInGameChatData() override;
    void sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& item) override;

private:
    struct MatchRequestNode {  // the one join that waits for an answer
        std::string requestId;
        Promise<std::shared_ptr<MatchInfo>> promise;
    };

    // False once the player has given up: the news of how the match ended may never come.
    bool isPlaying() const {
        // The session is tested first because it is null without a match, and the other two tests
        // look into it.
        return currentMatchSession && !currentMatchSession->hasLocalUserLeft &&
               !currentMatchSession->log.matchCompleteEvent();
    }
    JoinedMatch join(const std::shared_ptr<const H2HConfigItem>& tour, JoinH2HMatchRequest request);
    void handleJoinResponse(const JoinH2HMatchResponse& response);
    void setupMatchHandlers(std::shared_ptr<const H2HConfigItem> tour, std::shared_ptr<MatchInfo> matchInfo,
                            std::optional<CurrencyType> paidIn);

    void joinChat(const H2HMatchSession& session);
    void trackRewards(const std::vector<std::shared_ptr<RewardGrant>>& grants);
    void handleSidebandData(const SidebandData& sideband);
    void handleGlobalGameData(GameData gameData);
    // The reference leads into globalGameData, so don't keep it beyond the next
    // handleGlobalGameData.
    const H2HConfigItem& tourOf(int tour) const;
    Promise<H2HUserData> setTourValues(User& user, const SetTourValueCommand::Params& values);
    void addHoles(std::vector<CourseHoleInfo>& holes, MatchHoleType type) const;  // each of them once

    UserServiceApi& userService;
    ConnectionServiceApi& connectionService;
    MatchServiceApi& matchService;
    ChatServiceApi& chatService;
    // Null until handleGlobalGameData brings it, and null again if that is called with none;
    // isValid() tests just this.
    GameData globalGameData;
    std::optional<MatchRequestNode> pendingMatchRequest;
    // May be null, so trackRewards, handleSidebandData and isPlaying check it before use.
    std::shared_ptr<H2HMatchSession> currentMatchSession;
    InGameChatData inGameChatData;  // as it was last asked for

    LeaderboardTrackingInfo leaderboardTrackingInfo;
    // Stays filled when the tally is taken out; otherwise a grant told again after that would
    // count a second time.
    std::set<std::int64_t> trackedGrants;  // grants are told again while they wait

    // Published by setTourValues with all entries, but by handleSidebandData with just those that
    // have changed.
    Published<TourEntriesUpdatedEvent> tourEntriesUpdated;
    std::vector<ChatMessage> chat;  // all that was said in the match
    // Tells the whole chat and not just the latest message, as it stands when the callback runs.
    // It captures this, so it is tied to this one object.
    Published<H2HChatMessagesUpdatedEvent> chatUpdated{[this](auto& tell) { tell({{}, chat}); }};
};

}
