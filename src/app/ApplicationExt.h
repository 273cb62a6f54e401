#pragma once

namespace Game::ApplicationExt {

void Quit();
void neverSleep();         // keeps the screen on
void resetSleepTimeout();  // back to the device's own setting

}
