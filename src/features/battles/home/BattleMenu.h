#pragma once
#include "features/battles/BattleServiceApi.h"
#include "menu/MenuEntries.h"

namespace Game {

// What battles bring to the menus: the way in, who waits for others to play, and what the device reminds of.
void addBattlesTo(MenuEntries& menu);

// In a few words: that he plays or waits in one, or when the next one begins.
std::string battleNews(const std::vector<BattleInfoPointer>& schedule);

std::vector<MenuEntries::Reminder> battleReminders(const std::vector<BattleInfoPointer>& schedule);

}
