#pragma once
#include "engine/describe/Fields.h"
#include "models/Model.h"

// What the player's document holds about friends, beside the friends themselves (FriendData.h).
namespace Game {

// The player's results against friends, and against others who may become friends.
struct FriendChallengeUserData {
    struct Stats {
        std::int64_t wins = 0, losses = 0, ties = 0, coinsWon = 0;  // in friendly matches
        std::int64_t winsForTrophies = 0, lossesForTrophies = 0;    // in all others
        static void describe(auto& f) {
            f("wins", &Stats::wins), f("losses", &Stats::losses), f("ties", &Stats::ties);
            f("coinsWon", &Stats::coinsWon);
            f("winsForTrophies", &Stats::winsForTrophies), f("lossesForTrophies", &Stats::lossesForTrophies);
        }
    };
    Map<std::string, Stats> stats;  // by the other's id
    static void describe(auto& f) { f("stats", &FriendChallengeUserData::stats); }
};

struct UpdatedFriendChallengeStats {
    std::string first;  // the friend's id
    FriendChallengeUserData::Stats second;
    static void describe(auto& f) {
        f("first", &UpdatedFriendChallengeStats::first), f("second", &UpdatedFriendChallengeStats::second);
    }
};

struct GiftEntry {
    std::string senderUserId;
    int coins = 0;
    Instant claimTime{};  // when it can be claimed
    static void describe(auto& f) {
        f("senderUserId", &GiftEntry::senderUserId), f("coins", &GiftEntry::coins);
        f("claimTime", &GiftEntry::claimTime);
    }
};

struct GiftUserData {
    std::vector<GiftEntry> pendingGifts;
    Map<std::string, Instant> acceptedGiftTimestamps;  // by friend, the latest time
    std::set<std::string> sentInitialGiftUserIds;      // friends who have had a first gift from the player

    // Whether any gift has passed between the player and this friend, in either direction.
    bool hasExchangedWith(const std::string& friendId) const {
        return sentInitialGiftUserIds.contains(friendId) || acceptedGiftTimestamps.contains(friendId) ||
               std::ranges::count(pendingGifts, friendId, &GiftEntry::senderUserId) > 0;
    }
    static void describe(auto& f) {
        f("pendingGifts", &GiftUserData::pendingGifts);
        f("acceptedGiftTimestamps", &GiftUserData::acceptedGiftTimestamps);
        f("sentInitialGiftUserIds", &GiftUserData::sentInitialGiftUserIds);
    }
};

struct ReferralUserData {
    std::string code;                         // the player's own, by which others find them
    std::string referrerUserId;               // the player whose code brought this one here, or empty
    std::vector<std::string> invitedUserIds;  // who has come by the player's code
    static void describe(auto& f) {
        f("code", &ReferralUserData::code), f("referrerUserId", &ReferralUserData::referrerUserId);
        f("invitedUserIds", &ReferralUserData::invitedUserIds);
    }
};

}
