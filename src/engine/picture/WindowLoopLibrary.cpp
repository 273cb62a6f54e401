#include <SDL2/SDL.h>

#include "engine/device/Device.h"
#include "engine/device/Reminders.h"
#include "engine/input/Input.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"
#include "engine/sound/SoundDevice.h"

namespace engine {

namespace {

constexpr int restTime = 1000;  // ms between two looks at the clock while the game is put aside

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

}

void runInWindow(World& world) {
    GraphicsDevice& device = world.part<Graphics>().device();
    SDL_GL_SetSwapInterval(1);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);  // they know when the mouse was clicked
    world.part<SoundDevice>().open(SoundDevice::Output::Speakers);
    auto last = std::chrono::steady_clock::now();
    for (bool isOpen = true; isOpen && !world.settings().device->wantsToQuit();) {
        SDL_Event event;
        if (world.isPaused() && SDL_WaitEventTimeout(&event, restTime)) isOpen &= handle(world, device, event);
        while (SDL_PollEvent(&event)) isOpen &= handle(world, device, event);
        if (world.isPaused()) {
            for (auto& reminder : world.part<Reminders>().takeDue()) tellOnDesktop(reminder.text);
            continue;
        }
        const auto now = std::chrono::steady_clock::now();
        world.frame(std::chrono::duration<float>(now - last).count());
        last = now;
        device.show();
    }
    world.quit();
}

}
