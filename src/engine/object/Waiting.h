#pragma once

// How much of this process still waits for something. Whatever is over leaves as little as it found; tests compare.
namespace engine {

int waitingCallbacks();  // listeners, tweens and what follows a promise, while their owners live
int waitingPromises();   // neither settled nor let go

}
