#pragma once
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"

namespace Game {

using namespace engine;

// The face of a wooden board: a node inside the board. Where no boards are allowed, the whole board is removed.
class BannerAd : public Component {
public:
    Color adColorTint{1, 1, 1, 1};

    void show(const std::string& picture);  // "boards/heron"
    const std::string& picture() const { return shown; }
    bool isSeenBy(const Camera& camera) const;  // large enough, from the front, and nothing is in the way

    void created() override;
    void destroyed() override;
    static void describe(auto& f) { f("adColorTint", &BannerAd::adColorTint); }

private:
    std::string shown;
};

}
