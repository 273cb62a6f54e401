/*
 * Passes the new size on to SDL for the device's own window.
 */
#include "WindowShape.h"

#include <SDL2/SDL_video.h>

#include "engine/picture/GraphicsDevice.h"

void setWindowShape(const engine::GraphicsDevice& device, int width, int height) {
    SDL_SetWindowSize(device.window(), width, height);
}
