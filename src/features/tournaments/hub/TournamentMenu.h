#pragma once
#include "menu/MenuEntries.h"

namespace Game {

// What tournaments bring to the menus: the way in, what runs now, and what has become of those that are over.
void addTournamentsTo(MenuEntries& menu);

std::vector<MenuEntries::Reminder> tournamentReminders();

}
