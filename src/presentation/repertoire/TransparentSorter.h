#pragma once
#include "engine/picture/Renderer.h"

namespace Game {

using namespace engine;

// Draws the triangles of the transparent mesh beside it from far to near. For small meshes: it sorts them in each
// frame.
class TransparentSorter : public Component {
public:
    enum class ReferenceCamera { MainCamera, CurrentCamera, GolfCamera };
    ReferenceCamera CameraUsed = ReferenceCamera::MainCamera;  // the last two are the one that the game looks through

    static void SortTriangles(Mesh& mesh, const Node& node, const Vec3& eye);

    void started() override;
    void lateUpdate() override;
    static void describe(auto& f) { f.optional("CameraUsed", &TransparentSorter::CameraUsed); }

private:
    std::shared_ptr<Model> model;  // its own copy
    Ref<Node> currentCamera;
};

}
