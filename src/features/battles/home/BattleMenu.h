#pragma once
#include "features/battles/BattleServiceApi.h"
#include "menu/MenuEntries.h"

namespace Game {

// What battles add to the menus: the way in, a banner when somebody waits for others, and the device's reminders.
void addBattlesTo(MenuEntries& menu);

// In a few words: that the player is in a battle or waits for one, or when the next one begins.
std::string battleNews(const std::vector<BattleInfoPointer>& schedule);

std::vector<MenuEntries::Reminder> battleReminders(const std::vector<BattleInfoPointer>& schedule);

}
