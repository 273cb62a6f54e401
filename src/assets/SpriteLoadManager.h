#pragma once
#include <deque>

#include "assets/StreamedAssets.h"
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/interface/Pictures.h"

namespace Game {

// Makes sprites of pictures, a few a frame. Who asks names a source, and the sources take turns: a screen with dozens
// of pictures does not hold up another.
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
        std::deque<Request> requests;  // at least one
    };
    std::deque<Queue> creatingSpritePromises;  // in the order of their turns
};

}
