#pragma once
#include "engine/picture/Material.h"
#include "engine/picture/Model.h"
#include "engine/picture/Scenery.h"
#include "engine/world/Component.h"

namespace engine {

// Base of the components that show something in the world, on the layer of their node.
class Renderer : public Component, public Drawable {
public:
    ~Renderer() override { withdraw(); }

    // What several renderers may share. Without one they show the plain material.
    const MaterialPointer& sharedMaterial();
    void setMaterial(MaterialPointer material);
    // A copy for this renderer alone, made at the first call.
    Material& ownMaterial();

    MaterialName materialName() const { return name; }
    void setMaterialName(MaterialName name);

    Properties values;  // over the material's, for this renderer only
    int order = 0;      // among what is transparent: the higher is drawn later

    LayerMask layers() const override;
    static void describe(Fields<Renderer>& f);

protected:
    void enabled() override;
    void disabled() override { withdraw(); }
    // Everything but the triangles.
    DrawItem item(const View& view, const Vec3& middle, std::string_view way = {});

private:
    void withdraw();
    MaterialName name;
    MaterialPointer shown;
    bool isOwn = false;
    Scenery* scenery = nullptr;
};

// Shows a mesh at its node.
class MeshRenderer : public Renderer {
public:
    MeshName meshName() const { return name; }
    void setMeshName(MeshName name);
    void setModel(ModelPointer model) { shown = std::move(model); }
    const ModelPointer& model();

    // What must be seen from afar grows with the distance, at most by this factor and with this power ...
    float growFrom = 0, growMost = 5.5f, growPower = 1;
    // ... and never gets smaller on the screen than this many units of a canvas 1080 wide, counted from its middle.
    float leastRadius = 0;
    bool onlyWidthGrows = false;  // by leastRadius
    bool restsOnGround = false;  // goes up while it grows: a ball stays on the grass
    float rise = 0, risePower = 1;  // it hangs this many feet up something that grows with another power

    void draw(Scenery& scenery, const View& view, DrawList& list) override;
    static void describe(Fields<MeshRenderer>& f);

protected:
    virtual std::string_view way() const { return {}; }
    virtual void prepareValues() {}

private:
    MeshName name;
    ModelPointer shown;
    bool isLooked = false;
};

// A mesh that hangs at its left edge and waves. Coordinates of its picture run from there to the right.
class ClothRenderer final : public MeshRenderer {
public:
    float waveHeight = 0.16f;  // feet, at the loose end
    float waves = 1;           // over the length of the cloth
    float speed = 0.8f;        // waves a second

    static void describe(Fields<ClothRenderer>& f);

private:
    std::string_view way() const override { return "CLOTH"; }
    void prepareValues() override;
};

// A mesh that follows joints: nodes below this one, named as in the mesh's file. Those that are missing are made, at rest.
class SkinnedMeshRenderer final : public MeshRenderer {
public:
    static constexpr int mostJoints = 64;
    Node* joint(std::string_view name);  // none when the skeleton has no such joint
    static void describe(Fields<SkinnedMeshRenderer>& f) { f.inherit<MeshRenderer>(); }

private:
    void created() override { findJoints(); }
    std::string_view way() const override { return "SKIN"; }
    void prepareValues() override;
    void findJoints();
    std::vector<Ref<Node>> joints;
};

}
