#pragma once
#include <functional>

#include "assets/StreamedAssets.h"
#include "engine/async/Routine.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Picture.h"

namespace Game {

// Pictures for sharing: with a caption written over them, or from an address. They are drawn on a canvas that nobody
// sees, "HiddenScreenshotCanvas", which is made when it is needed first.
namespace CustomScreenshot {

// None when there is no picture.
Texture2D overlayText(const Texture2D& texture, const std::string& textToAdd = "");
// What the canvas shows within the picture's rectangle, one point for one point of the picture.
Texture2D captureHiddenScreenshotCanvasImage(Canvas& screenshotCanvas, const Picture& img);
// Calls back with none when the picture cannot be had.
Routine downloadImage(std::string url, std::function<void(Texture2D)> callback);

}

}
