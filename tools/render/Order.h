#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/device/Device.h"

struct Shape {
    int width, height;
};
inline constexpr Shape usualShapes[] = {{1080, 1920}, {1080, 2400}, {1536, 2048}};

// What somebody wants a picture of.
struct Order {
    std::string blueprint, picture, language = "en", state;
    std::vector<std::string> taps;
    int width = 1080, height = 1920;
    bool hasSize = false;
    double every = 0;   // seconds between the pictures of a film; 0 makes none
    float seconds = 1;  // that pass before the picture is taken, and after each tap: what fades in is there by then
    bool isWindow() const { return picture == "window"; }
    std::vector<Shape> shapes() const {  // the one that is asked for, or all that players usually have
        return hasSize ? std::vector{Shape{width, height}}
                       : std::vector(std::begin(usualShapes), std::end(usualShapes));
    }
    Shape largestWindow() const {  // has room for each of them
        Shape all{0, 0};
        for (const Shape shape : shapes()) all = {std::max(all.width, shape.width), std::max(all.height, shape.height)};
        return all;
    }
};

// What somebody wants to see of a hole without the interface.
struct HoleOrder {
    std::string course, file;
    int number = 1;
    int width = 720, height = 1280;
};

// One file of several: "tee.png" with "-aim" is "tee-aim.png".
inline std::string fileWith(std::string file, const std::string& name) {
    return file.insert(std::min(file.rfind('.'), file.size()), name);
}

// None when the words make no sense. Names behind --tap go on until the next option or the picture.
std::optional<Order> readOrder(const std::vector<std::string>& words);

struct PictureDevice final : engine::Device {
    explicit PictureDevice(const Order& order) : order(order) {}
    std::string language() const override { return order.language; }
    engine::Device::Screen screen() const override { return {.width = order.width, .height = order.height}; }
    const Order& order;
};
