#pragma once
#include "engine/picture/Material.h"
#include "engine/picture/Model.h"
#include "engine/picture/Scenery.h"
#include "engine/world/Component.h"

namespace engine {

class DetailGroup;

// Base of the components that show something in the world, on the layer of their node.
class Renderer : public Component, public Drawable {
public:
    ~Renderer() override { withdraw(); }

    // What several renderers may share. Without one they show the plain material. A mesh of several parts takes one
    // material for each; those that are missing are like the last.
    const MaterialPointer& sharedMaterial(std::size_t part = 0);
    void setMaterial(MaterialPointer material, std::size_t part = 0);
    // A copy for this renderer alone, made at the first call.
    Material& ownMaterial(std::size_t part = 0);
    std::size_t materialCount() const { return looks.size(); }

    MaterialName materialName() const { return looks[0].name; }
    void setMaterialName(MaterialName name);
    std::vector<MaterialName> materialNames() const;
    void setMaterialNames(std::vector<MaterialName> names);

    // These values hold over the material's, for this renderer only. Those of one of its parts hold over these.
    Properties values;
    Properties& valuesOf(std::size_t part);
    int order = 0;  // among what is transparent: the higher is drawn later

    LayerMask layers() const override;
    bool isSeenBy(const View& view) override;
    Ref<DetailGroup> detailGroup;  // that may show another version of the same thing instead

    // A keyword that its shaders get because of how it draws.
    virtual std::string_view way() const { return {}; }
    void makeReady();  // compiles its shaders now, and not when it is first seen
    static void describe(Fields<Renderer>& f);

protected:
    void enabled() override;
    void disabled() override { withdraw(); }
    // Everything but the triangles.
    DrawItem item(const View& view, const Vec3& middle, std::size_t part = 0);

private:
    struct Look {
        MaterialName name;
        MaterialPointer shown;
        bool isOwn = false;
        Properties values;
    };
    Look& lookOf(std::size_t part);  // made when missing
    void withdraw();
    std::vector<Look> looks{1};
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
    bool onlyWidthGrows = false;    // by leastRadius
    bool restsOnGround = false;     // goes up while it grows: a ball stays on the grass
    float rise = 0, risePower = 1;  // it hangs this many feet up something that grows with another power
    bool isGround = false;          // shades and marks lie on it

    void draw(Scenery& scenery, const View& view, DrawList& list) override;
    void receive(const View& view, const Vec3& low, const Vec3& high, const DrawItem& decal, DrawList& list) override;
    static void describe(Fields<MeshRenderer>& f);

protected:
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
    float sinks = 0;           // degrees by which the loose end hangs down; both ends stay upright

    static void describe(Fields<ClothRenderer>& f);

    std::string_view way() const override { return "CLOTH"; }

private:
    void prepareValues() override;
};

// A mesh that follows joints: nodes below this one, named as in the mesh's file. Those that are missing are made, at
// rest.
class SkinnedMeshRenderer final : public MeshRenderer {
public:
    static constexpr int mostJoints = 64;
    Node* joint(std::string_view name);  // none when the skeleton has no such joint
    static void describe(Fields<SkinnedMeshRenderer>& f) { f.inherit<MeshRenderer>(); }

    std::string_view way() const override { return "SKIN"; }

private:
    void created() override { findJoints(); }
    void prepareValues() override;
    void findJoints();
    std::vector<Ref<Node>> joints;
};

}
