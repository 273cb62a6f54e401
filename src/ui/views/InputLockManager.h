#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Who does what the player waits for. The lock screen only speaks of the connection where the server may be it.
enum class LockedBy { Server, Device };

// The list of those who want no touches to reach the screens now (`world.part<InputLocks>()`). Each key is taken once,
// and given back by whoever took it. The lock screen follows this list.
class InputLocks {
public:
    struct Held {
        std::string key;
        bool showVisual;
        LockedBy by;
    };

    void add(std::string key, bool showVisual = true, LockedBy by = LockedBy::Server) {
        if (has(key)) return;
        locks.push_back({std::move(key), showVisual, by});
        changed();
    }
    void remove(const std::string& key) {
        if (std::erase_if(locks, [&](auto& held) { return held.key == key; })) changed();
    }
    void removeAll() {
        if (!std::exchange(locks, {}).empty()) changed();
    }
    bool has(const std::string& key) const {
        return std::ranges::any_of(locks, [&](auto& held) { return held.key == key; });
    }
    bool isLocked() const { return !locks.empty(); }
    const std::vector<Held>& held() const { return locks; }  // in the order taken
    engine::Event<> changed;

private:
    std::vector<Held> locks;
};

// The screen on top of everything that keeps touches away while input is locked.
class InputLockController : public UIScreen {
public:
    Ref<CanvasGroup> lockVisual;  // shows that something is going on
    bool isLocked = false;        // the lock screen is up
    bool isLockVisible = false;   // its visual is shown

    void activateLockScreen();
    void showLockVisual();
    using UIScreen::hide;
    void hide(bool reverseAnimation = false) override;
    void update() override;  // lights the dots of the visual in turn
    void destroyed() override;
    static void describe(Fields<InputLockController>& f);

private:
    void fadeVisual(float alpha);
    Tween anim;
};

// Keeps touches away from the screens while something runs that they would disturb. Any code may take a lock under a
// key of its own, and must give it back; an InputLock does that by itself. The visual only shows when the lock lasts
// long, and then stays for a moment.
class InputLockManager : public SceneBehaviourSingleton<InputLockManager> {
public:
    float showVisualWaitTime = 0.2f;  // seconds of game time before the visual shows
    float visualHoldTime = 0.8f;      // further seconds for which it stays
    Ref<InputLockController> inputLockView;

    void addLock(const std::string& key, bool showVisual = true, LockedBy by = LockedBy::Server) {
        locks().add(key, showVisual, by);
    }
    void removeLock(const std::string& key) { locks().remove(key); }
    void removeAllLocks();
    // Locks count as soon as the lock screen has loaded, also those that were taken before.
    bool hasLock(const std::string& key) const { return isInitialized && locks().has(key); }
    bool isLocked() const { return isInitialized && locks().isLocked(); }
    bool errorIfLocked() const { return isLocked(); }

    void created() override;
    void update() override;
    static void describe(Fields<InputLockManager>& f);

private:
    InputLocks& locks() const { return world().part<InputLocks>(); }
    void locksChanged();
    void unlockScreen();
    bool isInitialized = false;
    std::optional<float> lockElapsedSeconds;  // time since the lock screen went up
};

// A lock that ends together with this object, whatever happens. Two locks at the same time must have different keys.
class InputLock {
public:
    InputLock() = default;
    explicit InputLock(std::string key, bool showVisual = true, LockedBy by = LockedBy::Server);
    InputLock(InputLock&& other) noexcept
        : manager(std::exchange(other.manager, {})), lockKey(std::move(other.lockKey)) {}
    InputLock& operator=(InputLock&& other) noexcept {
        std::swap(manager, other.manager), std::swap(lockKey, other.lockKey);
        return *this;
    }
    ~InputLock() { release(); }
    void release();
    const std::string& key() const { return lockKey; }

private:
    Ref<InputLockManager> manager;
    std::string lockKey;
};

// Keeps touches away until the work is done, and shows that something is going on. Whatever follows on the returned
// promise runs without the lock.
template <class T>
Promise<T> lockedWhile(const std::string& key, const Promise<T>& work, LockedBy by = LockedBy::Server) {
    auto lock = std::make_shared<InputLock>(key, true, by);
    return work.finally(detached([lock] { lock->release(); }));
}

}
