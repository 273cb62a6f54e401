#pragma once
#include "ui/views/InputLockManager.h"

namespace Game {

// Keeps touches away until the work is done, and shows that something is going on. Whatever follows on the returned
// promise runs without the lock.
template <class T>
Promise<T> lockedWhile(const std::string& key, const Promise<T>& work) {
    auto lock = std::make_shared<InputLock>(key);
    return work.finally(detached([lock] { lock->release(); }));
}

}
