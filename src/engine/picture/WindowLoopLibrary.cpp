#include <SDL2/SDL.h>

#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/WindowLoop.h"
#include "engine/sound/SoundDevice.h"

namespace engine {

namespace {

// False when the window was closed.
bool handle(World& world, GraphicsDevice& device, const SDL_Event& event) {
    if (event.type == SDL_QUIT) return false;
    if (event.type == SDL_APP_WILLENTERBACKGROUND || event.type == SDL_APP_DIDENTERFOREGROUND) {
        const bool isPaused = event.type == SDL_APP_WILLENTERBACKGROUND;
        world.pause(isPaused);
        world.part<SoundDevice>().pause(isPaused);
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
    world.part<SoundDevice>().open(SoundDevice::Output::Speakers);
    auto last = std::chrono::steady_clock::now();
    for (bool isOpen = true; isOpen && !world.settings().device->wantsToQuit();) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) isOpen &= handle(world, device, event);
        const auto now = std::chrono::steady_clock::now();
        world.frame(std::chrono::duration<float>(now - last).count());
        last = now;
        device.show();
    }
    world.quit();
}

}
