/*
 * Turns elapsed game time into whole pages and sets the current page's sprite in each update.
 */
#include "ui/repertoire/SpriteAnimator.h"

#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<SpriteAnimator> spriteAnimatorClass("SpriteAnimator");
}

void SpriteAnimator::describe(Fields<SpriteAnimator>& f) {
    f.optional("loop", &SpriteAnimator::loop);
    f.optional("frameSeconds", &SpriteAnimator::frameSeconds);
    f.optional("sprites", &SpriteAnimator::sprites);
}

void SpriteAnimator::update() {
    if (sprites.empty() || frameSeconds <= 0) return;
    deltaTime += world().time.delta;
    // One long frame can turn several pages. With 0.5 s a page, 1.2 s turns two and keeps 0.2 s;
    // from page 2 of 0 to 2 that leads to 1 in a loop, else it stays at 2.
    int turned = int(deltaTime / frameSeconds), count = int(sprites.size());
    deltaTime -= float(turned) * frameSeconds;
    page = loop ? (page + turned) % count : std::min(page + turned, count - 1);
    if (spr) spr->setSprite(sprites[std::size_t(page)].path);
}

}
