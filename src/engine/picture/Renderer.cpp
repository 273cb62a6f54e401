/*
 * Turns components into DrawItems. A Renderer joins the Scenery while enabled and keeps one Look
 * for each part, whose material is looked up at first use. MeshRenderer::draw() tests a sphere
 * against the view, lets a subclass set its values in prepareValues(), and adds one item for the
 * whole mesh or one for each part; receive() lays a projector's decal on the same mesh. Items
 * point into the renderer and its materials, so these must stay in place until the list is drawn.
 */
#include "engine/picture/Renderer.h"

#include "engine/math/Functions.h"
#include "engine/picture/DetailGroup.h"
#include "engine/world/World.h"

namespace engine {

namespace {
const ComponentClass<MeshRenderer> meshRenderer("MeshRenderer");
const ComponentClass<ClothRenderer> clothRenderer("ClothRenderer");
const ComponentClass<SkinnedMeshRenderer> skinnedMeshRenderer("SkinnedMeshRenderer");

// How far a mesh reaches from its node to the side.
float reachAside(const Mesh& mesh, const Mat4& place) {
    // The larger of the two sides, in world feet: from -2 to 3 at a scale of 2 gives 6.
    return std::max({-mesh.low.x, mesh.high.x, 0.0f}) * glm::length(Vec3(place[0]));
}
}

void Renderer::enabled() {
    scenery = &world().part<Scenery>();
    scenery->add(*this);
}

void Renderer::withdraw() {
    // The pointer is emptied first, so being disabled and then destroyed removes the renderer
    // once; one that was not enabled has nothing to remove.
    if (scenery) std::exchange(scenery, nullptr)->remove(*this);
}

LayerMask Renderer::layers() const { return maskOf(node().layer); }

bool Renderer::isSeenBy(const View& view) {
    if (!(layers() & view.layers) || (view.root && !node().isInside(*view.root))) return false;
    if (!detailGroup) return true;
    const float share = detailGroup->shareOf(*this, view);
    // The items point to these values, so the share reaches the shader without a further step. A
    // share of 0 hides the renderer.
    values.set("_Fade", share);
    return share > 0;
}

void Renderer::makeReady() {
    for (std::size_t part = 0; part < looks.size(); ++part)
        world().part<Scenery>().makeReady(*sharedMaterial(part), way());
}

// Asking for part 2 of a single look adds parts 1 and 2 with the same material. They are not
// marked as own, so ownMaterial() copies before it changes anything. Growth may move the looks: do
// not hold a reference from valuesOf() across it.
Renderer::Look& Renderer::lookOf(std::size_t part) {
    while (part >= looks.size()) looks.push_back({looks.back().name, looks.back().shown, false, {}});
    return looks[part];
}

const MaterialPointer& Renderer::sharedMaterial(std::size_t part) {
    // Unlike lookOf() this adds nothing: with two looks, part 5 shows the second. It relies on
    // there being at least one look, which setMaterialNames() sees to.
    Look& look = looks[std::min(part, looks.size() - 1)];
    if (!look.shown) {
        auto& materials = world().part<Materials>();
        look.shown = look.name.path.empty() ? materials.plain() : materials.find(look.name.path);
    }
    return look.shown;
}

void Renderer::setMaterial(MaterialPointer material, std::size_t part) {
    Look& look = lookOf(part);
    look.shown = std::move(material);
    // The name follows the material, so materialNames() tells what is shown. Setting null clears
    // both, and the next sharedMaterial() gives the plain one.
    look.name.path = look.shown ? look.shown->name : "";
    look.isOwn = false;
}

Material& Renderer::ownMaterial(std::size_t part) {
    Look& look = lookOf(part);
    // The reference to the look stays good here because sharedMaterial() does not grow the vector.
    if (!look.isOwn) look.shown = std::make_shared<Material>(*sharedMaterial(part));
    look.isOwn = true;
    return *look.shown;
}

Properties& Renderer::valuesOf(std::size_t part) { return lookOf(part).values; }

void Renderer::setMaterialName(MaterialName name) { setMaterialNames({std::move(name)}); }

std::vector<MaterialName> Renderer::materialNames() const {
    std::vector<MaterialName> names;
    for (const Look& look : looks) names.push_back(look.name);
    return names;
}

void Renderer::setMaterialNames(std::vector<MaterialName> names) {
    // Own copies and the values of single parts go with the old looks.
    looks.clear();
    for (MaterialName& name : names) looks.push_back({std::move(name), nullptr, false, {}});
    if (looks.empty()) looks.resize(1);
}

DrawItem Renderer::item(const View& view, const Vec3& middle, std::size_t part) {
    const Material& material = view.replacement ? *view.replacement : *sharedMaterial(part);
    DrawItem item;
    item.queue = material.queue;
    item.order = order;
    item.distance = glm::length(middle - view.eye);
    // A replacement gets the keyword of way() as well, so it is compiled for joints or cloth like
    // the material it stands for. The scenery is set only between enabled() and withdraw().
    item.program = &material.program(*scenery, way());
    item.state = {.blend = material.blend,
                  .testsDepth = material.testsDepth,
                  .writesDepth = material.writesDepth,
                  .cull = material.cull};
    item.place = &node().worldMatrix();
    // From weak to strong: ShaderProgram::take() searches from the end, so a part's values win
    // over the renderer's and those over the material's. It skips the null of a part without a
    // look.
    item.values = {&material.values, &values, part < looks.size() ? &looks[part].values : nullptr};
    return item;
}

void Renderer::describe(Fields<Renderer>& f) {
    f.property("material", &Renderer::materialName, &Renderer::setMaterialName);
    f.property("materials", &Renderer::materialNames, &Renderer::setMaterialNames);
    f.optional("order", &Renderer::order);
}

void MeshRenderer::setMeshName(MeshName path) {
    name = std::move(path);
    shown = nullptr;
    isLooked = false;
}

const ModelPointer& MeshRenderer::model() {
    // A failed search is remembered too, so a missing mesh is not looked for in each frame;
    // setMeshName() allows a new try.
    if (!shown && !isLooked && !name.path.empty()) {
        shown = world().part<Models>().find(name.path);
        isLooked = true;
    }
    return shown;
}

void MeshRenderer::draw(Scenery& scenery, const View& view, DrawList& list) {
    if (!model()) return;
    const Mesh& mesh = shown->mesh;
    const Mat4& place = node().worldMatrix();
    const float scale =
        std::max({glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))});
    const Vec3 middle = node().toWorld(mesh.centre());
    // Half the diagonal of the box, by its most stretched axis. A box of 2 by 2 by 1 has 1.5; with
    // growFrom above 0 and growMost at 5.5 it is tested with 8.25.
    const float radius = glm::length(mesh.high - mesh.low) * 0.5f * scale;
    // What grows must not vanish at the edge of the picture; joints may carry a mesh far from its rest.
    const float reach =
        radius * (growFrom > 0 ? growMost : 1) + rise * growMost + leastRadius * 2 * view.pixelAt(middle);
    if (way() != "SKIN" && !view.sees(middle, reach)) return;

    prepareValues();
    // The last number is how far the mesh reaches below its node: a lowest point of -0.5 at a
    // scale of 2 gives 1, one above the node gives 0.
    values.set("grow", Vec4(growFrom, growMost, growPower, restsOnGround ? std::max(-mesh.low.y, 0.0f) * scale : 0));
    values.set("rise", Vec2(rise, risePower));
    values.set("atLeast", Vec3(leastRadius, reachAside(mesh, place), onlyWidthGrows));
    const Geometry& geometry = shown->geometry(scenery.device());
    // With a single material the parts need no calls of their own. Otherwise each draws its range
    // of corners, and with three parts and two materials the third part takes the second material.
    const bool isOne = materialCount() == 1 || mesh.parts.size() < 2;
    for (std::size_t part = 0; part < (isOne ? 1 : mesh.parts.size()); ++part) {
        DrawItem one = item(view, middle, part);
        one.geometry = &geometry;
        one.primitive = mesh.isLines ? Primitive::Lines : Primitive::Triangles;
        one.first = isOne ? 0 : int(mesh.parts[part].first);
        one.count = int(isOne ? mesh.corners.size() : mesh.parts[part].count);
        list.add(one);
    }
}

void MeshRenderer::receive(const View& view, const Vec3& low, const Vec3& high, const DrawItem& decal, DrawList& list) {
    if (!isGround || !model()) return;
    const Vec3 middle = node().toWorld(shown->mesh.centre());
    const float radius = glm::length(node().toWorld(shown->mesh.high) - middle);
    // The clamp finds the point of the box nearest to the middle. For a box that ends at x = 10
    // and a middle at x = 13 that is 3 feet away, so a radius of 4 touches it.
    if (glm::length(glm::clamp(middle, low, high) - middle) > radius || !view.sees(middle, radius)) return;
    // Shader, blending and values stay the projector's; only the triangles and their place are
    // this mesh's.
    DrawItem mark = decal;
    mark.place = &node().worldMatrix();
    mark.geometry = &shown->geometry(world().part<Graphics>().device());
    mark.count = int(shown->mesh.corners.size());
    mark.state.depthOffset = -1;  // it is not placed to the last bit as the surface is
    list.add(mark);
}

void MeshRenderer::describe(Fields<MeshRenderer>& f) {
    f.inherit<Renderer>();
    f.property("mesh", &MeshRenderer::meshName, &MeshRenderer::setMeshName);
    f.optional("growFrom", &MeshRenderer::growFrom);
    f.optional("growMost", &MeshRenderer::growMost);
    f.optional("growPower", &MeshRenderer::growPower);
    f.optional("leastRadius", &MeshRenderer::leastRadius);
    f.optional("onlyWidthGrows", &MeshRenderer::onlyWidthGrows);
    f.optional("restsOnGround", &MeshRenderer::restsOnGround);
    f.optional("rise", &MeshRenderer::rise);
    f.optional("risePower", &MeshRenderer::risePower);
    f.optional("isGround", &MeshRenderer::isGround);
}

void ClothRenderer::prepareValues() {
    // Two flags beside each other do not wave alike.
    const Vec3 place = node().position();
    // The last number shifts the wave by place: 10 feet along x make 3.7.
    values.set("wave", Vec4(waveHeight, waves, speed, place.x * 0.37f + place.z * 0.61f));
    const Mat4& size = node().worldMatrix();
    const float lengthPerHeight = glm::length(Vec3(size[0])) / std::max(glm::length(Vec3(size[1])), 1e-4f);
    // The fall is measured along the cloth but given in its heights. At 30 degrees, a node scaled
    // 6 along and 3 upright gets 0.87 and 0.5 * 2 = 1. Without sinking it is 1 and 0.
    values.set("hang", Vec2(cosine(sinks * degrees), sine(sinks * degrees) * lengthPerHeight));
}

void ClothRenderer::describe(Fields<ClothRenderer>& f) {
    f.inherit<MeshRenderer>();
    f.optional("waveHeight", &ClothRenderer::waveHeight);
    f.optional("waves", &ClothRenderer::waves);
    f.optional("speed", &ClothRenderer::speed);
    f.optional("sinks", &ClothRenderer::sinks);
}

// Places in joints match those in the skeleton, and a parent must come before its children there,
// as it is looked up among the joints already found. Nodes that exist keep their pose. It runs at
// creation and again on demand while the list is empty, for a mesh that comes later.
void SkinnedMeshRenderer::findJoints() {
    joints.clear();
    if (!model()) return;
    const auto& skeleton = model()->mesh.skeleton;
    for (std::size_t i = 0; i < std::min<std::size_t>(skeleton.size(), mostJoints); ++i) {
        const auto& joint = skeleton[i];
        Node& above = joint.parent < 0 ? node() : *joints[std::size_t(joint.parent)];
        Node* found = above.child(joint.name);
        if (!found) {
            found = &Node::create(joint.name, &above);
            found->setLocalPosition(joint.position);
            found->setLocalRotation(joint.rotation);
            found->setLocalScale(joint.scale);
        }
        joints.emplace_back(found);
    }
}

Node* SkinnedMeshRenderer::joint(std::string_view name) {
    if (joints.empty()) findJoints();
    for (auto& joint : joints)
        if (joint && joint->name() == name) return joint.get();
    return nullptr;
}

void SkinnedMeshRenderer::prepareValues() {
    if (joints.empty()) findJoints();
    const Mat4 home = glm::inverse(node().worldMatrix());
    std::vector<Vec4>& rows = values.array("bones");
    rows.clear();
    for (std::size_t i = 0; i < joints.size(); ++i) {
        // From the mesh at rest into the joint, with the joint into the world, and back into this
        // node, whose own matrix the item brings as its place. A joint whose node is gone leaves
        // its corners at rest.
        Mat4 moved = joints[i] ? home * joints[i]->worldMatrix() * model()->mesh.skeleton[i].toJoint : Mat4(1);
        // glm stores columns; this writes rows and leaves out the fourth, which is 0, 0, 0, 1 for
        // such matrices. 64 joints make 192 vectors.
        for (int row = 0; row < 3; ++row) rows.push_back({moved[0][row], moved[1][row], moved[2][row], moved[3][row]});
    }
    // Without joints the shader still gets one that moves nothing.
    if (rows.empty()) rows = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
}

}
