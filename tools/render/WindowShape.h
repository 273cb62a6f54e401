#pragma once

namespace engine {
class GraphicsDevice;
}

// Of a hidden window, up to the size with which it was made.
void setWindowShape(const engine::GraphicsDevice& device, int width, int height);
