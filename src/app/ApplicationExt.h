#pragma once

namespace Qorvane::ApplicationExt {

void Quit();
void neverSleep();         // keeps the screen on
void resetSleepTimeout();  // as the device is set

}
