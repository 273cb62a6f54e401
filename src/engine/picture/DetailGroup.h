#pragma once
#include "engine/picture/Renderer.h"

namespace engine {

// Shows one of several versions of a thing, by how high it stands in the picture: the nearer, the finer. Each view
// chooses for itself.
class DetailGroup final : public Component {
public:
    struct Level {
        std::vector<Ref<Renderer>> renderers;
        // Share of the picture's height below which the next level takes over; after the last, nothing is shown.
        float until = 0;
        static void describe(auto& f) { f("renderers", &Level::renderers), f("until", &Level::until); }
    };
    float size = 1;      // feet, before the node's scale
    Vec3 middle{0};      // of the thing, from its node
    float softness = 0;  // share of the picture's height over which two levels mix

    std::function<float(const View&)> left;  // how much of it is shown at most, 0 to 1: less where it is in the way

    const std::vector<Level>& levels() const { return all; }
    void setLevels(std::vector<Level> levels);

    float heightIn(const View& view) const;  // share of the picture's height
    // From 0, where it is not shown, to 1.
    float shareOf(const Renderer& renderer, const View& view) const;
    static void describe(Fields<DetailGroup>& f);

private:
    void created() override { setLevels(std::move(all)); }
    std::vector<Level> all;
};

}
