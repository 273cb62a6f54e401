#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "ui/views/InputLocks.h"
#include "ui/views/UIScreen.h"

namespace Game {

// The screen over everything that keeps touches away while input is locked.
class InputLockController : public UIScreen {
public:
    Ref<CanvasGroup> lockVisual;  // says that something is going on
    bool isLocked = false;        // the screen is up
    bool isLockVisible = false;   // and so is the visual

    void activateLockScreen();
    void showLockVisual();
    using UIScreen::hide;
    void hide(bool reverseAnimation = false) override;
    void update() override;  // lights the visual's dots in turn
    void destroyed() override;
    static void describe(Fields<InputLockController>& f);

private:
    void fadeVisual(float alpha);
    Tween anim;
};

// Keeps touches from the screens while something runs that they would disturb. Anybody may take a lock by a key of its
// own and gives it back; an InputLock does so by itself. The visual shows only when it takes long, and then stays for a
// moment.
class InputLockManager : public SceneBehaviourSingleton<InputLockManager> {
public:
    float showVisualWaitTime = 0.2f;  // seconds of game time that input has been locked
    float visualHoldTime = 0.8f;      // seconds beyond these
    Ref<InputLockController> inputLockView;

    void addLock(const std::string& key, bool showVisual = true) { locks().add(key, showVisual); }
    void removeLock(const std::string& key) { locks().remove(key); }
    void removeAllLocks();
    // Locks count from when the lock screen has loaded; those taken before count then.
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
    std::optional<float> lockElapsedSeconds;  // of the time since the screen went up
};

// A lock that ends with this object, whatever happens. Keys of two at a time must differ.
class InputLock {
public:
    InputLock() = default;
    explicit InputLock(std::string key, bool showVisual = true);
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

}
