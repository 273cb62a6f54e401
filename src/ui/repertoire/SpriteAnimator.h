#pragma once
#include "engine/interface/Picture.h"

namespace Game {

using namespace engine;

// Plays a flip-book of pictures on the picture beside it, in game time. Without `loop` it stays at the last page.
class SpriteAnimator : public Component {
public:
    bool loop = false;
    float frameSeconds = 1;
    std::vector<PictureName> sprites;  // at least one

    int frame() const { return page; }
    void created() override { spr = node().get<Picture>(); }
    void update() override;
    static void describe(Fields<SpriteAnimator>& f);

private:
    Ref<Picture> spr;
    int page = 0;
    float deltaTime = 0;
};

}
