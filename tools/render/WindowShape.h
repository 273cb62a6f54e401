#pragma once

namespace engine {
class GraphicsDevice;
}

// Sets the size of a hidden window, up to the one with which it was made.
void setWindowShape(const engine::GraphicsDevice& device, int width, int height);
