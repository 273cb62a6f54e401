#include <cstdio>

#include "Screen.h"
#include "SeenVisit.h"

namespace {

class PicturedVisit final : public SeenVisit {
public:
    using SeenVisit::SeenVisit;

private:
    void looks(const std::string& name) override {
        inEachShape([&](Shape shape) {
            pictures().take(name + "-" + std::to_string(shape.width) + "x" + std::to_string(shape.height));
        });
        // Helps the author of the next step.
        std::fprintf(stderr, "%s\n  can be tapped:%s\n", name.c_str(), player().whatIsThere().c_str());
    }
};

}

// A walk through the game with pictures in three shapes, or only in the one that is asked for.
int renderVisit(const std::vector<std::string>& words) {
    const auto order = readOrder(words);
    if (!order || order->isWindow())
        return std::fprintf(stderr, "usage: render visit STEPS.txt FILE.png [--size 1080x1920] [--language en]\n"), 2;
    PicturedVisit(order->blueprint, *order).walk();
    return testing::Test::HasFailure();
}
