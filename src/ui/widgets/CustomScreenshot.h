#pragma once
#include <functional>

#include "assets/StreamedAssets.h"
#include "engine/async/Routine.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Picture.h"

namespace Game {

// Makes pictures for sharing, with a caption written over them or from an address. They are drawn on a canvas that
// nobody sees, "HiddenScreenshotCanvas". It is made when it is needed for the first time.
namespace CustomScreenshot {

// None if there is no picture.
Texture2D overlayText(const Texture2D& texture, const std::string& textToAdd = "");
// Takes the part of the canvas within the picture's rectangle, pixel for pixel.
Texture2D captureHiddenScreenshotCanvasImage(Canvas& screenshotCanvas, const Picture& img);
// Calls back without a picture if it cannot be had.
Routine downloadImage(std::string url, std::function<void(Texture2D)> callback);

}

}
