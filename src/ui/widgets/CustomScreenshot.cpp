/*
 * Writes a text over a picture by laying out both on a hidden canvas, drawing that canvas into an
 * off-screen target and copying out the picture's rectangle; it can also load a picture from an
 * address. Size, sprite and text are set first, because the capture takes its scale and rectangle
 * from the picture as it then stands. The calls share one canvas, so each switches it on, and
 * clears the sprite and switches it off at the end.
 */
#include "ui/widgets/CustomScreenshot.h"

#include "assets/AssetManager.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Label.h"
#include "engine/world/World.h"

namespace Game::CustomScreenshot {

namespace {

constexpr std::string_view canvasName = "HiddenScreenshotCanvas";

Node& hiddenCanvas() {
    World& world = World::current();
    if (Node* found = world.findNode(canvasName)) return *found;
    Node& made = Blueprint::load(world, "Blueprints/Common/" + std::string(canvasName))->instantiate();
    made.keepOnSceneLoad();
    return made;
}

// How many pixels a unit needs so that the whole picture fits on the canvas.
float scaleFor(Vec2 pixels, Vec2 units) { return std::max({1.0f, pixels.x / units.x, pixels.y / units.y}); }

}

Texture2D overlayText(const Texture2D& texture, const std::string& textToAdd) {
    if (!texture || texture->isEmpty()) return nullptr;
    Node& canvas = hiddenCanvas();
    canvas.setActive(true);
    auto* image = canvas.child("Image")->get<Picture>();
    // A picture of 2000 by 1000 pixels on a canvas of 1000 by 800 units has scale 2 and gets 1000
    // by 500 units. A picture that fits already gets one unit for each pixel, as the scale never
    // falls below 1.
    Vec2 pixels(float(texture->width), float(texture->height)),
        size = pixels / scaleFor(pixels, canvas.get<Canvas>()->size());
    image->element().setSize({Extent::fixed(size.x), Extent::fixed(size.y)});
    image->setSprite(World::current().part<Pictures>().make(*texture));
    canvas.child("Image/CodeText")->get<Label>()->setText(textToAdd);
    Texture2D captured = captureHiddenScreenshotCanvasImage(*canvas.get<Canvas>(), *image);
    image->setSprite(SpritePointer());
    canvas.setActive(false);
    return captured;
}

Texture2D captureHiddenScreenshotCanvasImage(Canvas& screenshotCanvas, const Picture& img) {
    World& world = World::current();
    GraphicsDevice& device = world.part<Graphics>().device();
    const Sprite* shown = img.sprite().get();
    // Gets back the scale of the layout: 2000 pixels shown 1000 units wide give 2, so the target
    // has two pixels per unit and the picture keeps its detail.
    float scale = shown && img.element().width() > 0 ? std::max(1.0f, shown->size.x / img.element().width()) : 1;
    // Takes the shape of the screen, so that the canvas and everything that differs on wide screens stay as they are.
    Vec2 units = screenshotCanvas.size();
    int width = int(std::ceil(units.x * scale)), height = int(std::ceil(units.y * scale));
    auto target = device.target(width, height, false);
    RenderTarget* before = device.target();
    device.drawTo(target.get());
    device.clear({0, 0, 0, 1});
    screenshotCanvas.draw(device, {float(width), float(height)});
    Image whole = target->read();
    device.drawTo(before);

    Rect box = img.element().worldRect();
    Vec2 corner = screenshotCanvas.toPixels({box.min.x, box.max.y});
    int left = int(std::lround(corner.x)), top = int(std::lround(corner.y));
    auto captured = std::make_shared<Image>(std::min(width, int(std::lround(box.width() * scale))),
                                            std::min(height, int(std::lround(box.height() * scale))));
    for (int y = 0; y < captured->height; ++y)
        for (int x = 0; x < captured->width; ++x) {
            // Rounding, or a picture that reaches past the canvas, can lead outside the target;
            // the nearest edge pixel is used then.
            const std::uint8_t* from = whole.at(std::clamp(left + x, 0, width - 1), std::clamp(top + y, 0, height - 1));
            std::uint8_t* to = captured->at(x, y);
            std::copy_n(from, 3, to);
            to[3] = 255;
        }
    return captured;
}

// The address and the callback are taken by value, since the routine goes on after its caller has
// returned.
Routine downloadImage(std::string url, std::function<void(Texture2D)> callback) {
    Promise<Texture2D> loading = AssetManager::instance()->loadTexture(url);
    auto isSettled = [loading] { return !loading.isPending(); };
    co_await until(isSettled);
    Texture2D texture;
    if (loading.isResolved()) texture = loading.value();
    if (callback) callback(texture);
}

}
