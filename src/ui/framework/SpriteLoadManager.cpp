/*
 * Makes sprites from textures, at most MAX_SPRITES_PER_FRAME in one update. createSpriteAsync
 * queues a request under its source and returns the promise; update takes requests from the
 * sources in turn and then settles their promises.
 */
#include "ui/framework/SpriteLoadManager.h"

namespace Qorvane {

Promise<SpritePointer> SpriteLoadManager::createSpriteAsync(Texture2D texture, const Object* source) {
    Request request{std::move(texture), {}};
    creatingSpritePromises[source].push_back(request);
    return request.promise;
}

void SpriteLoadManager::update() {
    std::vector<Request> turn;
    // One request per source and round: three from A and one from B go as A, B, A, A if the limit
    // allows.
    for (bool isAnyLeft = true; isAnyLeft && turn.size() < MAX_SPRITES_PER_FRAME;) {
        isAnyLeft = false;
        for (auto& [source, requests] : creatingSpritePromises) {
            if (requests.empty() || turn.size() == MAX_SPRITES_PER_FRAME) continue;
            turn.push_back(std::move(requests.front()));
            requests.pop_front();
            isAnyLeft |= !requests.empty();
        }
    }
    for (auto& [source, requests] : OrderedMap(creatingSpritePromises))
        if (requests.empty()) creatingSpritePromises.erase(source);
    for (auto& [texture, promise] : turn) {  // their handlers may ask for more
        SpritePointer sprite;
        try {
            if (!texture) throw std::invalid_argument("no picture to make a sprite of");
            sprite = world().part<Pictures>().make(*texture);
        } catch (...) {
            // Only this promise fails; the rest of the turn goes on.
            promise.reject(Failure::current());
            continue;
        }
        promise.resolve(std::move(sprite));
    }
}

}
