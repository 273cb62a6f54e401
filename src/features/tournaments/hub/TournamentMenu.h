#pragma once
#include "menu/MenuEntries.h"

namespace Game {

// What tournaments add to the menus: the way to them, banners of those that run now, and results of past ones.
void addTournamentsTo(MenuEntries& menu);

std::vector<MenuEntries::Reminder> tournamentReminders();

}
