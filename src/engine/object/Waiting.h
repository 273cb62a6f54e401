#pragma once

// Counts what still waits for something in this process. Whatever has ended must leave no more than there was before
// it; tests compare the numbers.
namespace engine {

int waitingCallbacks();  // listeners, tweens and what follows a promise, while their owners live
int waitingPromises();   // neither settled nor let go

}
