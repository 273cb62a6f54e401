#pragma once
#include "menu/MenuEntries.h"

// Reminders that the device shows while the game is not running: bags that can be opened, and offers that end.
namespace Game {

std::vector<MenuEntries::Reminder> bagReminders();
std::vector<MenuEntries::Reminder> pinChestReminders();
std::vector<MenuEntries::Reminder> offerReminders();

}
