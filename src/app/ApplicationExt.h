#pragma once

namespace Game::ApplicationExt {

void Quit();
void neverSleep();         // keeps the screen on
void resetSleepTimeout();  // as the device is set

}
