#pragma once
#include "menu/MenuEntries.h"

// What the device reminds the player of while the game rests: bags that can be opened, and offers that end.
namespace Game {

std::vector<MenuEntries::Reminder> bagReminders();
std::vector<MenuEntries::Reminder> pinChestReminders();
std::vector<MenuEntries::Reminder> offerReminders();

}
