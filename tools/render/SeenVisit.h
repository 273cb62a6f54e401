#pragma once
#include "../../tests/app/Visit.h"
#include "Order.h"
#include "PictureAlbum.h"
#include "WindowShape.h"
#include "engine/interface/Pictures.h"

// A visit on a phone with a screen, which is drawn only while somebody looks.
class SeenVisit : public Game::Visit {
public:
    SeenVisit(const std::string& steps, const Order& order) : Visit(steps, order.language), order(order) {}

protected:
    // In each shape that is asked for; what comes in with a move is there by then. `part`: see lookAs.
    void inEachShape(const std::function<void(Shape)>& look, int part = 1) {
        for (const Shape shape : order.shapes()) {
            lookAs(shape.width, shape.height);
            player().rest(0.3);
            pictures().look();  // what is made when it is first seen is made for a small picture, which is quicker
            lookAs(shape.width, shape.height, part);
            look(shape);
        }
        lookAs(order.shapes()[0].width, order.shapes()[0].height);
        player().rest(0.2);
    }
    PictureAlbum& pictures() { return *album; }

private:
    void begins() override {
        engine::World& world = player().world;
        world.part<engine::Graphics>().use(graphics);
        album.emplace(world, order.picture);
        world.part<engine::Pictures>().forget();
    }
    void ends() override { album.reset(); }
    void lookAs(int width, int height, int part = sketch) final {
        Visit::lookAs(width, height, part);
        setWindowShape(*graphics, width / part, height / part);
    }

    const Order order;
    const std::shared_ptr<engine::GraphicsDevice> graphics = std::make_shared<engine::GraphicsDevice>(
        engine::GraphicsDevice::Settings{.width = order.largestWindow().width,
                                         .height = order.largestWindow().height,
                                         .window = engine::GraphicsDevice::Settings::Window::Hidden});
    std::optional<PictureAlbum> album;
};
