#pragma once
#include "features/social/GiftUserData.h"

namespace Game {

// Whether any gift has passed between the player and this friend, in either direction.
inline bool haveExchangedGifts(const GiftUserData& gifts, const std::string& friendId) {
    return gifts.sentInitialGiftUserIds.contains(friendId) || gifts.acceptedGiftTimestamps.contains(friendId) ||
           std::ranges::count(gifts.pendingGifts, friendId, &GiftEntry::senderUserId) > 0;
}

}
