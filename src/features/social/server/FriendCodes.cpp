#include "features/social/server/FriendCodes.h"

#include "features/social/SocialUserData.h"
#include "features/store/server/Rewards.h"
#include "server/Chances.h"

namespace Game {

namespace {

constexpr std::size_t codeLength = 6;
// Without letters and digits that could be mistaken for others when a code is read out or written down.
constexpr std::string_view codeLetters = "ACDEFHJKMNPRTWXY3479";

struct FriendCode {  // in the shared state, by the code
    std::string playerId;
    static void describe(Fields<FriendCode>& f) { f("playerId", &FriendCode::playerId); }
};
struct Referrals {          // of a player
    int paid = 0;           // bags received for others who joined
    bool isRepaid = false;  // who brought this player has been rewarded
    bool isOver = false;    // who brought this player has ended their account
    static void describe(Fields<Referrals>& f) {
        f("paid", &Referrals::paid), f("isRepaid", &Referrals::isRepaid), f("isOver", &Referrals::isOver);
    }
};

std::shared_ptr<ReferralUserData>& referralsOf(ServerPlayer& player) {  // begun if there are none
    auto& data = player.change<User>().referralUserData;
    if (!data) data = std::make_shared<ReferralUserData>();
    return data;
}
// The player hears of the change with this call.
ReferralUserData& changeReferrals(ServerCall& call) {
    return *(call.sideband().referralUserData = referralsOf(call.player));
}

// For both: at once for who comes with a code, and for its owner when the newcomer has played for a while.
Reward invitationBag(GameServer& server) {
    Reward reward;
    reward.bags.push_back({.type = friendLimits(server).friendInviteRewardBagType});
    return reward;
}

// Friends who came by a player's code say so in that player's list of friends.
void nameInvited(GameServer& server, ServerPlayer& referrer, const std::string& invitedId) {
    const auto& data = referrer.get<User>().referralUserData;
    const bool hasRoom = data && int(data->invitedUserIds.size()) < friendLimits(server).maxFriends;
    if (hasRoom && !std::ranges::count(data->invitedUserIds, invitedId))
        changeReferrals(server.callOf(referrer)).invitedUserIds.push_back(invitedId);
}

}

void giveFriendCode(ServerCall& call) {
    const std::string& id = call.player.id;
    if (auto& data = call.player.get<User>().referralUserData; data && !data->code.empty()) return;
    ServerState& shared = call.server.shared();
    Random chance = chanceOf(id, "friend code", call.server.now());
    std::string code;
    do {
        code.clear();
        while (code.size() < codeLength) code += codeLetters[std::size_t(chance.between(0, int(codeLetters.size())))];
    } while (shared.has<FriendCode>(code));
    shared.change<FriendCode>(code).playerId = id;
    referralsOf(call.player)->code = code;
}

std::string playerWithCode(GameServer& server, const std::string& friendCode) {
    std::string code;
    for (char letter : friendCode)
        if (letter != ' ') code += char(letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter);
    const std::string id = code.size() == codeLength ? server.shared().get<FriendCode>(code).playerId : "";
    return server.findPlayer(id) ? id : "";
}

FriendRefusal useFriendCode(ServerCall& call, const std::string& friendCode) {
    const std::string owner = playerWithCode(call.server, friendCode);
    if (owner.empty()) return ServiceException{"", "INVALID_REFERRAL_CODE", "friends"};
    if (const auto refusal = askToBeFriends(call, owner, Friend::Source::AcceptedInvite)) return refusal;
    if (!referralsOf(call.player)->referrerUserId.empty() || call.player.get<Referrals>().isOver) return std::nullopt;
    changeReferrals(call).referrerUserId = owner;
    auto grant = std::make_shared<AcceptedReferralRewardGrant>();
    grant->reason = GrantReason::acceptedReferralBonus;
    grant->referrerUserId = owner;
    addGrant(call, grant, invitationBag(call.server));
    thankReferrer(call);
    return std::nullopt;
}

void thankReferrer(ServerCall& call) {
    const User& user = call.player.get<User>();
    ServerPlayer* referrer =
        user.referralUserData ? call.server.findPlayer(user.referralUserData->referrerUserId) : nullptr;
    if (!referrer) return;
    nameInvited(call.server, *referrer, call.player.id);
    const auto& limits = friendLimits(call.server);
    const int trophies = user.h2hUserData ? user.h2hUserData->getTotalTrophies() : 0;
    if (trophies < limits.numTrophiesUntilReferrerReward || call.player.get<Referrals>().isRepaid ||
        referrer->get<Referrals>().paid >= limits.inviteRewardLimit)
        return;
    call.player.change<Referrals>().isRepaid = true;
    ++referrer->change<Referrals>().paid;
    auto grant = std::make_shared<SentReferralRewardGrant>();
    grant->reason = GrantReason::sentReferralBonus;
    grant->userId = call.player.id;
    addGrant(call.server.callOf(*referrer), grant, invitationBag(call.server));
}

void forgetReferrals(ServerCall& call) {
    const auto gone = call.player.get<User>().referralUserData;
    if (!gone) return;
    GameServer& server = call.server;
    server.shared().remove<FriendCode>(gone->code);
    if (ServerPlayer* referrer = server.findPlayer(gone->referrerUserId))
        std::erase(changeReferrals(server.callOf(*referrer)).invitedUserIds, call.player.id);
    for (auto& id : gone->invitedUserIds)
        if (ServerPlayer* invited = server.findPlayer(id)) {
            changeReferrals(server.callOf(*invited)).referrerUserId.clear();
            invited->change<Referrals>().isOver = true;
        }
}

}
