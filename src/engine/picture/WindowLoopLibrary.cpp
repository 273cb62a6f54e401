#include <SDL2/SDL.h>

#include <thread>

#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/picture/GraphicsContext.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"
#include "engine/sound/SoundDevice.h"

namespace engine {

namespace {

using SteadyClock = std::chrono::steady_clock;

constexpr int restTime = 1000;                      // ms between two looks at the clock while the game is put aside
constexpr int leastWidth = 270, leastHeight = 480;  // points of a window whose texts can be read
// Between two pictures while the player does something else. The window may still be seen, beside others.
constexpr auto behindOthers = std::chrono::milliseconds(33), behindOthersWithoutCard = std::chrono::milliseconds(100);
constexpr auto looksAfterDevices = std::chrono::seconds(1);

// Pictures a second where the processor draws them.
constexpr int mostWithoutCard = 30;
constexpr double leastWithoutCard = 12;

bool isWatched(SDL_Window* window) {
    return SDL_GetWindowFlags(window) & (SDL_WINDOW_INPUT_FOCUS | SDL_WINDOW_MOUSE_FOCUS);
}

// Shows the pictures at the pace of the screen. Where the graphics driver waits for the screen, this never does;
// virtual machines, remote desktops and drawing without a graphics card don't, and would use all cores for nothing.
class Pace {
public:
    explicit Pace(SDL_Window* window) : window(window) {
        SDL_GL_SetSwapInterval(1);
        findRate();
    }
    void findRate() {  // of the screen on which the window is now
        SDL_DisplayMode mode;
        const bool isKnown = SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0;
        int rate = isKnown && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
        if (isSlow) rate = std::min(rate, mostWithoutCard);
        between = std::chrono::microseconds(1'000'000 / rate) - early;
    }
    double period() const { return Seconds(between + early).count(); }
    void waitForNext() {
        const bool isWatched = engine::isWatched(window);
        const auto before = next;
        next += isWatched ? between : isSlow ? behindOthersWithoutCard : behindOthers;
        if (const auto now = SteadyClock::now(); next <= now)
            next = now;
        else if (isWatched)
            std::this_thread::sleep_until(next);
        else
            waitForPlayer(next), next = SteadyClock::now();  // the next pictures come at their usual pace
        if (isSlow && isWatched) leaveOtherCores(before);
    }

private:
    // So that a driver that does wait finds the picture ready for the next turn of the screen.
    static constexpr auto early = std::chrono::milliseconds(1);

    // A click on the window ends the rest.
    static void waitForPlayer(SteadyClock::time_point until) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(until - SteadyClock::now());
        if (left.count() > 0) SDL_WaitEventTimeout(nullptr, int(left.count()));
    }
    // As many pictures as one core can draw, but no fewer than a flight needs. While the player holds something, or
    // moves the mouse, they come as fast as they can.
    void leaveOtherCores(SteadyClock::time_point lastPicture) {
        constexpr double newest = 0.1;  // weight of the last picture, since a single one may be a whole hole that came
        const double now = double(std::clock()) / CLOCKS_PER_SEC;  // what all threads have worked
        aPicture += (std::min(now - std::exchange(worked, now), 1 / leastWithoutCard) - aPicture) * newest;
        if (SDL_GetMouseState(nullptr, nullptr) != 0) return;
        waitForPlayer(lastPicture + std::chrono::duration_cast<SteadyClock::duration>(Seconds(aPicture)));
        next = std::max(next, SteadyClock::now());
    }

    SDL_Window* window;
    const bool isSlow = isWindowDrawnByProcessor();
    SteadyClock::duration between;
    SteadyClock::time_point next = SteadyClock::now();
    double worked = double(std::clock()) / CLOCKS_PER_SEC, aPicture = 0;  // seconds
};

// A window opens where its player left it, as large as it was, unless that screen is gone or has become too small.
class WindowPlace {
public:
    WindowPlace(Preferences& preferences, SDL_Window* window, int otherWindows)
        : preferences(preferences), window(window) {
        SDL_SetWindowMinimumSize(window, leastWidth, leastHeight);
        openFirst();
        if (!preferences.has("window.x")) standBeside(otherWindows);
        const int width = preferences.number("window.width"), height = preferences.number("window.height");
        const SDL_Rect last{preferences.number("window.x"), preferences.number("window.y"), width, height};
        for (int screen = 0; screen < SDL_GetNumVideoDisplays(); ++screen) {
            SDL_Rect room, seen;
            if (SDL_GetDisplayUsableBounds(screen, &room) != 0 || !SDL_IntersectRect(&room, &last, &seen)) continue;
            if (seen.w < width / 2 || seen.h < height / 2) continue;
            if (width > room.w || height > room.h) {
                fill(room, width, height);
            } else {
                SDL_SetWindowSize(window, width, height);
                const auto [left, top] = border();
                SDL_SetWindowPosition(window, last.x + left, last.y + top);
            }
        }
        if (preferences.number("window.full")) toggleFullScreen();
    }
    bool isFull() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN; }
    void toggleFullScreen() {
        if (!isFull()) remember();
        SDL_SetWindowFullscreen(window, isFull() ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
    void save() {
        if (!isFull() && !(SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED)) remember();
        preferences.set("window.full", int(isFull()));
        preferences.save();
    }

private:
    // As large as there is room for, in this shape. In the middle of the screen it keeps clear of its title bar, too.
    void fill(const SDL_Rect& room, int width, int height) {
        const float share = std::min(float(room.w) / float(width), float(room.h - 2 * titleBarHeight) / float(height));
        width = int(float(width) * share), height = int(float(height) * share);
        SDL_SetWindowSize(window, width, height);
        SDL_SetWindowPosition(window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
    }
    void openFirst() {
        SDL_Rect room;
        int width = 0, height = 0;
        SDL_GetWindowSize(window, &width, &height);
        if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) == 0) fill(room, width, height);
    }
    // To the right of the others, and on from the left edge where the screen ends.
    void standBeside(int others) {
        SDL_Rect room;
        if (others == 0 || SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room) != 0) return;
        int x = 0, y = 0, width = 0;
        SDL_GetWindowPosition(window, &x, &y);
        SDL_GetWindowSize(window, &width, nullptr);
        const int free = std::max(room.w - width, 1);
        SDL_SetWindowPosition(window, room.x + (x - room.x + others * width) % free, y);
    }
    struct Border {
        int left = 0, top = 0;
    };
    Border border() const {
        Border border;
        SDL_GetWindowBordersSize(window, &border.top, &border.left, nullptr, nullptr);
        return border;
    }
    // With its title bar, which a new window may not have yet: it would come lower at each start.
    void remember() {
        int x = 0, y = 0, width = 0, height = 0;
        SDL_GetWindowPosition(window, &x, &y);
        const auto [left, top] = border();
        x -= left, y -= top;
        SDL_GetWindowSize(window, &width, &height);
        preferences.set("window.x", x), preferences.set("window.y", y);
        preferences.set("window.width", width), preferences.set("window.height", height);
    }

    Preferences& preferences;
    SDL_Window* window;
};

bool asksForFullScreen(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || event.key.repeat) return false;
    const SDL_Keysym& key = event.key.keysym;
    return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT);
}

// A phone says when the game is put aside and when it is back. On a desktop it is while its window is minimised.
std::optional<bool> isPutAside(const SDL_Event& event) {
    if (event.type == SDL_APP_WILLENTERBACKGROUND) return true;
    if (event.type == SDL_APP_DIDENTERFOREGROUND) return false;
    if (event.type != SDL_WINDOWEVENT) return std::nullopt;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_MINIMIZED: return true;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_FOCUS_GAINED: return false;
        default: return std::nullopt;
    }
}

// False when the window was closed.
bool handle(World& world, GraphicsDevice& device, const SDL_Event& event) {
    if (event.type == SDL_QUIT) return false;
    if (const auto isPaused = isPutAside(event); isPaused && *isPaused != world.isPaused()) {
        world.pause(*isPaused);
        world.part<SoundDevice>().pause(*isPaused);
    }
    if (event.type == SDL_WINDOWEVENT) {
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) world.focus(true);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) world.focus(false);
    }
    world.part<Input>().take(event, Vec2(device.width(), device.height()));
    return true;
}

void showFrame(World& world, GraphicsDevice& device, float seconds, double period) {
    const auto begin = SteadyClock::now();
    world.frame(seconds);
    device.show();
    const Seconds took = SteadyClock::now() - begin;
    world.part<WindowFrame>() = {isWatched(device.window()) ? took.count() : 0, period};
}

}

WindowEnd runInWindow(World& world, int otherWindows) {
    GraphicsDevice& device = world.part<Graphics>().device();
    WindowPlace place(world.part<Preferences>(), device.window(), otherWindows);
    world.frame();  // the window opens in its place and with a picture
    SDL_ShowWindow(device.window());
    Pace pace(device.window());
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);           // they know when the mouse was clicked
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window forward counts, too
    auto last = SteadyClock::now(), nextLook = last;
    bool isCardLost = false;
    auto& full = world.part<FullScreen>();
    full.isOn = place.isFull();
    auto take = [&](const SDL_Event& event) {
        if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_MOVED) pace.findRate();
        if (!asksForFullScreen(event)) return handle(world, device, event);
        full.wantsOther = !full.wantsOther;
        return true;
    };
    for (bool isOpen = true; isOpen && !isCardLost && !world.settings().device->wantsToQuit();) {
        SDL_Event event;
        if (world.isPaused() && SDL_WaitEventTimeout(&event, restTime)) isOpen &= take(event);
        while (SDL_PollEvent(&event)) isOpen &= take(event);
        // Under a pointer that holds something, another size would be a movement: it comes when the player lets go,
        // which may be where this window doesn't hear it.
        if (full.wantsOther && SDL_GetGlobalMouseState(nullptr, nullptr) == 0)
            place.toggleFullScreen(), full.wantsOther = false;
        full.isOn = place.isFull();
        if (world.isPaused()) {
            for (auto& reminder : world.part<Reminders>().takeDue()) tellOnDesktop(reminder.text);
            continue;
        }
        const auto now = SteadyClock::now();
        if (now >= nextLook) {
            nextLook = now + looksAfterDevices;
            world.part<SoundDevice>().pause(false);  // goes on with another device when this one is gone
            isCardLost = hasWindowLostCard();
        }
        showFrame(world, device, std::chrono::duration<float>(now - std::exchange(last, now)).count(), pace.period());
        pace.waitForNext();
    }
    place.save();
    world.quit();
    return isCardLost ? WindowEnd::CardLost : WindowEnd::Closed;
}

}
