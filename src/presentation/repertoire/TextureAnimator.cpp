/*
 * Animates the main texture of the renderers found when the component is created. In ANIMATE_SCALE
 * each renderer gets its own endless chain of tweens, and update does nothing. In ANIMATE_TEXTURES
 * no tween runs; update counts time and copies the picture of the current material into each
 * renderer.
 */
#include "presentation/repertoire/TextureAnimator.h"

#include "engine/random/Random.h"
#include "engine/world/Node.h"
#include "engine/world/World.h"

namespace Game {

static const ComponentClass<TextureAnimator> textureAnimator("TextureAnimator");

void TextureAnimator::describe(Fields<TextureAnimator>& f) {
    f("animationType", &TextureAnimator::animationType);
    f.optional("loop", &TextureAnimator::loop);
    f.optional("frameSeconds", &TextureAnimator::frameSeconds);
    f.optional("textures", &TextureAnimator::textures);
}

void TextureAnimator::created() {
    for (Renderer* renderer : node().findAllBelow<Renderer>()) renderers.push_back(renderer);
    // Renderers are collected in both modes, as update needs them too.
    if (animationType != AnimationType::ANIMATE_SCALE) return;
    for (std::size_t i = 0; i < renderers.size(); ++i) setUpTween(i);
}

// Sideways by a little, again and again, each time from where it came to.
void TextureAnimator::setUpTween(std::size_t index) {
    constexpr float furthest = 0.03f;
    auto& random = world().part<Random>();
    // A renderer that is gone ends its chain here, while the others go on.
    if (!renderers[index]) return;
    const Vec4 from = renderers[index]->values.get("_MainTex_ST", Vec4(1, 1, 0, 0));
    // The third number is the sideways offset; the scale in the first two stays. Steps add up:
    // 0.02 and then 0.03 leave it at 0.05.
    const Vec4 to = from + Vec4(0, 0, random.between(-furthest, furthest), 0);
    tween(this, from, to, Seconds(random.between(0.3f, 0.7f)), [this, index](const Vec4& place) {
        if (renderers[index]) renderers[index]->values.set("_MainTex_ST", place);
    }).onComplete([this, index] { setUpTween(index); });
}

void TextureAnimator::update() {
    // A frame time of zero would keep the loop below from ending.
    if (animationType != AnimationType::ANIMATE_TEXTURES || textures.empty() || frameSeconds <= 0) return;
    // Catches up after a slow frame and keeps the rest: 0.25 seconds at 0.1 a picture make two
    // steps and leave 0.05. Without loop the last picture stays.
    for (deltaTime += world().time.delta; deltaTime >= frameSeconds; deltaTime -= frameSeconds)
        shown = shown + 1 < int(textures.size()) ? shown + 1 : loop ? 0 : shown;
    const auto material = world().part<Materials>().find(textures[std::size_t(shown)].path);
    for (const auto& renderer : renderers)
        if (renderer) renderer->values.set("_MainTex", material->values.get<TexturePointer>("_MainTex"));
}

}
