#pragma once
#include "engine/picture/Renderer.h"
#include "engine/tween/Tween.h"

namespace Game {

using namespace engine;

// Moves the "_MainTex" of all renderers from its node down: a little sideways at random, or one picture after the
// other.
class TextureAnimator : public Component {
public:
    enum class AnimationType { ANIMATE_SCALE, ANIMATE_TEXTURES };
    AnimationType animationType = AnimationType::ANIMATE_SCALE;
    bool loop = false;
    float frameSeconds = 1;              // for each picture; 0 stands still
    std::vector<MaterialName> textures;  // whose pictures are shown

    int frame() const { return shown; }
    void created() override;
    void update() override;
    static void describe(Fields<TextureAnimator>& f);

private:
    void setUpTween(std::size_t index);
    std::vector<Ref<Renderer>> renderers;
    int shown = 0;
    float deltaTime = 0;
};

}
