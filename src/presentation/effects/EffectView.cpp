/*
 * Hands the picture to the virtual cameras of effects and gives it back when none of them plays
 * any longer. The blend time and camera that `show` stores are what the last `end` restores.
 */
#include "presentation/effects/EffectView.h"

#include "engine/picture/Camera.h"
#include "physics/course/CourseParts.h"

namespace Game {

void EffectView::show(VirtualCamera& camera) {
    camera.priority = shown;
    camera.setEnabled(true);
    std::erase_if(playing, [&](const Ref<VirtualCamera>& each) { return !each || each == &camera; });
    playing.push_back(camera);
    auto& cameras = CourseParts::current().cameras;
    CameraBrain* brain = cameras ? cameras->brain() : nullptr;
    if (playing.size() > 1 || !brain) return;
    blendTimeBefore = std::exchange(brain->blendTime, blendTime);
    const Node* current = cameras->currentCamera();
    cameraBefore = current ? current->get<Camera>() : nullptr;
    if (cameraBefore) cameraBefore->setEnabled(false);
    if (Camera* real = cameras->brainsCamera()) real->setEnabled(true);
}

void EffectView::end(VirtualCamera* camera) {
    if (camera) {
        camera->priority = resting;
        camera->setEnabled(false);
    }
    // If nothing was erased, this camera wasn't playing, and the stored values must not be
    // restored a second time. With null, entries whose camera has been destroyed still go, so they
    // can't hold the picture.
    if (!std::erase_if(playing, [&](const Ref<VirtualCamera>& each) { return !each || each == camera; })) return;
    auto& cameras = CourseParts::current().cameras;
    CameraBrain* brain = cameras ? cameras->brain() : nullptr;
    if (!playing.empty() || !brain) return;
    brain->blendTime = blendTimeBefore;
    if (Camera* real = cameras->brainsCamera()) real->setEnabled(false);
    if (cameraBefore) cameraBefore->setEnabled(true);
    cameraBefore = nullptr;
}

}
