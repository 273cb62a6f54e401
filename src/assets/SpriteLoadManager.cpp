/*
 * Collects requests for sprites in one queue per source and makes at most two sprites in each
 * update. A source gives one request per turn and then goes to the back. The promise handed out
 * with the request settles in the update that reaches it.
 */
#include "assets/SpriteLoadManager.h"

namespace Game {

Promise<SpritePointer> SpriteLoadManager::createSpriteAsync(Texture2D texture, const Object* source) {
    Request request{std::move(texture), {}};
    auto queue = std::ranges::find(creatingSpritePromises, source, &Queue::source);
    if (queue == creatingSpritePromises.end()) queue = creatingSpritePromises.insert(queue, {source, {}});
    queue->requests.push_back(request);
    return request.promise;
}

void SpriteLoadManager::update() {
    std::vector<Request> turn;
    // With A1, A2, A3 from one source and B1 from another, the first update takes A1 and B1, the
    // next one A2 and A3.
    while (turn.size() < MAX_SPRITES_PER_FRAME && !creatingSpritePromises.empty()) {
        Queue first = std::move(creatingSpritePromises.front());
        creatingSpritePromises.pop_front();
        turn.push_back(std::move(first.requests.front()));
        first.requests.pop_front();
        if (!first.requests.empty()) creatingSpritePromises.push_back(std::move(first));  // goes behind the others
    }
    for (auto& [texture, promise] : turn) {  // handlers may ask for more sprites
        SpritePointer sprite;
        try {
            if (!texture) throw std::invalid_argument("no picture to make a sprite of");
            sprite = world().part<Pictures>().make(texture);
        } catch (...) {
            promise.reject(Failure::current());
            continue;
        }
        promise.resolve(std::move(sprite));
    }
}

}
