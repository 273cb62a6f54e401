/*
 * Reorders a mesh's triangles by their distance from a camera, so that blending draws the near
 * ones over the far ones. started gives the renderer a mesh of its own, and lateUpdate picks the
 * camera, sorts that mesh and reports the change. Without a mesh or a camera nothing is sorted.
 */
#include "presentation/repertoire/TransparentSorter.h"

#include <algorithm>

#include "engine/picture/Camera.h"
#include "physics/course/CourseParts.h"

namespace Game {

static const ComponentClass<TransparentSorter> transparentSorter("TransparentSorter");

void TransparentSorter::started() {
    auto* renderer = node().get<MeshRenderer>();
    if (!renderer || !renderer->model()) return;
    // Sorting rewrites the corner list, which other nodes may share through the same model. The
    // renderer and this component hold the same copy.
    model = std::make_shared<Model>(renderer->model()->mesh);
    renderer->setModel(model);
}

// Each triangle stands where its farthest corner does. Those that are as far away keep their order.
void TransparentSorter::SortTriangles(Mesh& mesh, const Node& node, const Vec3& eye) {
    struct Triangle {
        float far;
        std::array<std::uint32_t, 3> corners;
    };
    // The triangles are copied out first, because writing them back in order overwrites the list
    // they came from.
    std::vector<Triangle> triangles(mesh.corners.size() / 3);
    for (std::size_t i = 0; i < triangles.size(); ++i) {
        auto& [far, corners] = triangles[i];
        std::copy_n(mesh.corners.begin() + std::ptrdiff_t(i) * 3, 3, corners.begin());
        far = 0;
        // Measured in world space, where the eye is given. Corners 2, 5 and 3 away make it 5.
        for (std::uint32_t corner : corners) far = std::max(far, glm::distance(node.toWorld(mesh.points[corner]), eye));
    }
    std::ranges::stable_sort(triangles, std::greater(), &Triangle::far);
    for (std::size_t i = 0; i < triangles.size(); ++i)
        std::ranges::copy(triangles[i].corners, mesh.corners.begin() + std::ptrdiff_t(i) * 3);
}

void TransparentSorter::lateUpdate() {
    if (!model) return;
    auto& cameras = CourseParts::current().cameras;
    if (CameraUsed == ReferenceCamera::MainCamera) {
        // If no camera is found in this frame, the last one stays in use.
        if (const auto* main = world().find<Camera>()) currentCamera = main->node();
    } else if (Node* current = cameras ? cameras->currentCamera() : nullptr) {
        currentCamera = current;
    }
    if (!currentCamera) return;
    SortTriangles(model->mesh, node(), currentCamera->position());
    // The mesh was edited in place, so the model has to be told.
    model->changed();
}

}
