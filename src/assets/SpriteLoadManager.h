#pragma once
#include <deque>

#include "assets/StreamedAssets.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Pictures.h"

namespace Game {

// Makes sprites from pictures, a few in each frame. Each request names a source, and the sources take turns, so that a
// screen with dozens of pictures does not hold up another one.
class SpriteLoadManager : public SceneBehaviourSingleton<SpriteLoadManager> {
public:
    static constexpr int MAX_SPRITES_PER_FRAME = 2;

    Promise<SpritePointer> createSpriteAsync(Texture2D texture, const Object* source = nullptr);
    void update() override;

private:
    struct Request {
        Texture2D texture;
        Promise<SpritePointer> promise;
    };
    struct Queue {
        const Object* source;
        std::deque<Request> requests;  // never empty
    };
    std::deque<Queue> creatingSpritePromises;  // in the order of their turns
};

}
