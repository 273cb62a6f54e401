/*
 * Makes bags by hand for a player of a local server. bagsOf hands out the player's own list by
 * reference, and what bag returns can be put into it.
 */
#pragma once
#include "features/store/MysteryBoxUserData.h"
#include "models/User.h"
#include "server/GameServer.h"

inline std::shared_ptr<Game::MysteryBoxEntry> bag(int slot, Game::BagType type, bool isLocked,
                                                  engine::Instant openTime) {
    auto entry = std::make_shared<Game::MysteryBoxEntry>();
    entry->id = "picture-" + std::to_string(slot), entry->slotIndex = slot, entry->bagType = type;
    entry->locked = isLocked, entry->openTime = openTime, entry->tier = 1, entry->numClubCards = 5;
    return entry;
}

inline auto& bagsOf(Game::ServerPlayer& player) {
    auto& boxes = player.change<Game::User>().mysteryBoxUserData;
    /* Stored in the player's data, so that the reference returned below outlives this call. */
    if (!boxes) boxes = std::make_shared<Game::MysteryBoxUserData>();
    return boxes->entries;
}
