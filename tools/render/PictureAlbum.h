#pragma once
#include <set>
#include <string>

#include "Order.h"
#include "engine/math/Palette.h"
#include "engine/picture/GraphicsDevice.h"
#include "engine/picture/Scenery.h"
#include "engine/world/World.h"

// Pictures of a game while it is played: FILE-aim.png, FILE-swing.png and so on. Meanwhile nobody looks, and nothing is
// drawn: without a graphics card that is what takes the time.
class PictureAlbum : public engine::Object {
public:
    PictureAlbum(engine::World& world, std::string file) : world(world), file(std::move(file)) {
        world.beforeDrawing.subscribe(this, [this] {
            if (isLooking) return device().clear(engine::Palette::turf);
            resting.cameras = std::exchange(cameras(), {});
        });
        // Without a device the interface is laid out, and no more. What loads between two frames needs it again.
        world.mainCamera.subscribe(this, [this] {
            if (isLooking) return;
            resting.graphics = std::exchange(this->world.part<engine::Graphics>(), {});
            this->world.interfaceDrawing.unsubscribe(this);
            this->world.interfaceDrawing.subscribe(this, [this] { goOn(); });  // as the last one
        });
    }
    // Takes a picture only the first time that it is asked for.
    void take(const std::string& name) {
        if (!taken.insert(name).second) return;
        writePng(fileWith(file, "-" + name), look());
    }
    engine::Image look(int frames = 3) {  // what is made when it is first seen needs that many
        isLooking = true;
        for (int i = 0; i < frames; ++i) world.frame();
        isLooking = false;
        return device().read();
    }
    bool has(const std::string& name) const { return taken.contains(name); }

private:
    void goOn() {
        if (isLooking) return;
        world.part<engine::Graphics>() = std::exchange(resting.graphics, {});
        cameras() = std::exchange(resting.cameras, {});
    }
    std::vector<engine::Camera*>& cameras() { return world.part<engine::Scenery>().cameras; }
    engine::GraphicsDevice& device() { return world.part<engine::Graphics>().device(); }

    engine::World& world;
    std::string file;
    std::set<std::string> taken;
    bool isLooking = false;
    struct {
        std::vector<engine::Camera*> cameras;
        engine::Graphics graphics;
    } resting;
};
