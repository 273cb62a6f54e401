/*
 * Writes the scene of a hole, and apart from it the scene of its boards, as blueprint text. A
 * Writer gathers the lines in one string, and the depth given with each line sets its indent and
 * so what it belongs to. Each add function appends one part of the scene below the root node, so a
 * line at depth 2 or 3 belongs to the last shallower line before it, and the order of the calls
 * within a function can't be changed freely. Numbered names count from 1.
 */
#include "Blueprint.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Functions.h"
#include "engine/math/Palette.h"
#include "engine/text/PlainText.h"
#include "physics/ground/Cup.h"
#include "presentation/course/LandmarkMeshes.h"

namespace Game::coursemaker {

namespace {

std::string written(float number) {
    // There is always a point in this text, so cutting zeros can't reach the whole part: 10 goes
    // from "10.000" over "10." to "10". A tiny negative such as -0.0001 ends as "-0", which the
    // last line turns into "0".
    std::string all = engine::formatted("%.3f", double(number));
    all.erase(all.find_last_not_of('0') + 1);
    if (all.back() == '.') all.pop_back();
    return all == "-0" ? "0" : all;
}
std::string written(const Vec3& v) { return written(v.x) + "," + written(v.y) + "," + written(v.z); }

class Writer {
public:
    // Every blueprint starts with this root at depth 0, so all that follows must be at depth 1 or
    // deeper.
    explicit Writer(const std::string& hole) {
        line(0, "// Made by the course maker from content/" + hole + ".txt: change that one.");
        line(0, "Node");
    }
    void line(int depth, const std::string& words) { all += std::string(std::size_t(depth) * 2, ' ') + words + "\n"; }

    // `more` goes unchanged behind each position, so it must bring its own leading space, as the
    // tees' rotation does.
    void places(const std::string& group, const std::string& each, const std::vector<Vec3>& list,
                const std::string& more = {}) {
        line(1, "Node " + group);
        for (std::size_t i = 0; i < list.size(); ++i)
            line(2, "Node " + each + std::to_string(i + 1) + "  position=" + written(list[i]) + more);
    }
    // The name serves twice, for the node and for the piece within the mesh file, so the file must
    // hold a piece of exactly that name.
    void collider(int depth, const std::string& name, const char* layer, const std::string& mesh,
                  const std::string& material) {
        line(depth,
             "MeshCollider " + name + "  layer=\"" + layer + "\" mesh=" + mesh + "/" + name + " material=" + material);
    }
    void boundary(int depth, const std::string& name, const HolePlaces::Outline& outline) {
        // The box starts from the first point, so an outline must have at least one. The corners
        // (0,0), (4,1) and (2,5) give minX=0 maxX=4 minY=0 maxY=5.
        Vec2 low = outline[0], high = outline[0];
        for (Vec2 point : outline) low = glm::min(low, point), high = glm::max(high, point);
        line(depth, "Node " + name);
        line(depth + 1, "+ Boundary  minX=" + written(low.x) + " maxX=" + written(high.x) + " minY=" + written(low.y) +
                            " maxY=" + written(high.y));
        for (Vec2 point : outline) line(depth + 2, "vertexData  x=" + written(point.x) + " y=" + written(point.y));
    }

    std::string all;
};

// The turns about x and y that make a node look along a direction.
std::string lookAngles(const Vec3& direction) {
    // The length over the ground, never negative, so the turn about x stays between -90 and 90.
    // The direction (0,-1,1) gives "45,0,0": looking down is a positive turn. (1,0,0) gives
    // "0,90,0".
    const float flat = std::sqrt(direction.x * direction.x + direction.z * direction.z);
    return written(engine::arcTangent2(-direction.y, flat) * engine::toDegrees) + "," +
           written(engine::arcTangent2(direction.x, direction.z) * engine::toDegrees) + ",0";
}

constexpr const char* playableArea = "Playable Area";  // the layer of all ground

// What the hole itself knows, beside its pins and tees.
void addHole(Writer& out, const std::string& name, const HolePlaces& places, const Design::ThrownBack& thrownBack) {
    constexpr float birdsLow = 40, birdsHigh = 90;  // feet over the tee
    // The last tee in the list is the measure for the birds' heights, so the list can't be empty.
    // With it at 12 the birds get 52 to 102.
    const float tee = places.tees.back().y;
    std::string curves;
    for (int index : places.aimerCurves) curves += (curves.empty() ? "" : ",") + std::to_string(index);
    out.line(1, "+ Hole  AimerCurveStartIndex=" + curves + " CourseData.Clouds.UseShadows=true");
    out.line(2, "BirdBoundaries.Radius=700 BirdBoundaries.MinSuggestedAltitude=" + written(tee + birdsLow) +
                    " BirdBoundaries.MaxSuggestedAltitude=" + written(tee + birdsHigh));
    // One table for both loops below, so that the name which the hole refers to and the name of
    // the probe itself stay the same. A colour that isn't set leaves out both.
    const std::pair<const char*, std::optional<Color>> probes[] = {{"TerrainProbe", thrownBack.grass},
                                                                   {"BunkerProbe", thrownBack.sand}};
    for (const auto& [probe, color] : probes)
        if (color) out.line(2, formatted("HoleLightParams.%s=%s", probe, probe));
    for (const Vec3& point : places.aimerLocators)
        out.line(2, "aimerLocatorPoints  x=" + written(point.x) + " y=" + written(point.y) + " z=" + written(point.z));
    out.line(1, "+ HoleScenery  hole=" + name);
    for (const auto& [probe, color] : probes)
        if (color) out.line(1, formatted("LightProbe %s  color=", probe) + engine::hexText(*color));
    // The node looks against places.sun, hence the minus.
    out.line(1, "Node Sun  rotation=" + lookAngles(-places.sun));
}

void addGround(Writer& out, const std::string& name, const HolePlaces& places,
               const std::vector<std::string>& terrains) {
    const std::string solid = name + "-solid";
    out.line(1, "Node TerrainRoot");
    for (const std::string& terrain : terrains) out.collider(2, terrain, playableArea, solid, terrain);
    // Goes by the same list as the hazard outlines in addBoundaries, so a hole has either both or
    // neither.
    if (!places.hazards.empty()) out.collider(2, "Water", "Water Geo", solid, "Water");
    // One piece per pin, numbered like the pins and lids in addPins.
    for (std::size_t i = 1; i <= places.pins.size(); ++i)
        out.collider(2, "CupSide" + std::to_string(i), playableArea, solid, "CupSide");
    out.line(1, "Node TreesRoot");
    out.line(2, "+ PlantColliders  mesh=" + name);
}

void addLandmarks(Writer& out, const std::vector<Landmark>& landmarks) {
    if (!landmarks.empty()) out.line(1, "Node Landmarks");
    for (std::size_t i = 0; i < landmarks.size(); ++i) {
        const Landmark& landmark = landmarks[i];
        const auto bodies = landmarkBodies(landmark.kind);
        // A kind without bodies gets no node, but the count goes on: if the second of three has
        // none, Landmark1 and Landmark3 remain.
        if (bodies.empty()) continue;
        out.line(2, "Node Landmark" + std::to_string(i + 1) + "  layer=\"Trunk Physics\" position=" +
                        written(landmark.place) + " rotation=0," + written(landmark.turn) + ",0");
        // The scale is worked into each box, its middle as well as its size, since the node above
        // carries only place and turn.
        for (const LandmarkBody& body : bodies)
            out.line(3, "+ BoxCollider  center=" + written(body.middle * landmark.scale) +
                            " size=" + written(body.size * landmark.scale) + " material=Concrete");
    }
}

// The floor of a cup is a box of its own, and the only thing on its layer.
void addPins(Writer& out, const std::string& name, const std::vector<Vec3>& pins) {
    constexpr float thick = 0.4f, overlap = 0.073f;  // feet: it reaches under the wall
    // The middle of the box lies half its thickness below the cup's depth, so its top is exactly
    // the cup's floor: for a depth of 0.5 it would reach from -0.9 up to -0.5. The positions are
    // relative to the pin's node, so one text fits all pins.
    const std::string side = written(2 * (Cup::radius + overlap)),
                      floor = "center=0," + written(-Cup::depth - thick / 2) + ",0 size=" + side + "," +
                              written(thick) + "," + side;
    out.line(1, "Node Pins");
    for (std::size_t i = 0; i < pins.size(); ++i) {
        out.line(2, "Node Pin" + std::to_string(i + 1) + "  layer=Cup position=" + written(pins[i]));
        out.line(3, "+ BoxCollider  " + floor + " material=CupBottom");
    }
    out.line(1, "Node Cuplids");
    for (std::size_t i = 1; i <= pins.size(); ++i)
        out.collider(2, "CupLid" + std::to_string(i), playableArea, name + "-solid", "Green");
}

void addWildlife(Writer& out, const Wildlife& life) {
    out.line(1, "Node BirdRoot");
    out.line(2, "GolfAssets/Birds/Flock  position=" + written(life.flock.place) + " rotation=0," +
                    written(life.flock.direction) + ",0");
    // For birds that need only a place; the flock above is written by hand because it also has a
    // direction.
    auto add = [&out](const char* kind, const Vec3& place) {
        out.line(2, std::string("GolfAssets/Birds/") + kind + "  position=" + written(place));
    };
    for (const Vec3& place : life.circling) add("Circling", place);
    if (life.treeFlock) add("TreeFlock", *life.treeFlock);
    for (const Vec3& place : life.songbirds) add("Songbird", place);
    for (const Vec3& place : life.shores) add("Shore", place);
}

void addBoundaries(Writer& out, const HolePlaces& places) {
    out.line(1, "BoundaryManager HoleBoundaryManager");
    out.boundary(2, "OuterBoundary", places.outerBoundary);
    out.boundary(2, "cameraBoundary", places.cameraBoundary);
    // This node is written even when there are no hazards; it is then simply without children.
    out.line(2, "Node Hazards");
    for (std::size_t i = 0; i < places.hazards.size(); ++i)
        out.boundary(3, "Hazard" + std::to_string(i + 1), places.hazards[i]);
}

}

std::string holeBlueprint(const std::string& name, const HolePlaces& places, const Wildlife& life,
                          const std::vector<std::string>& terrains, const Design::ThrownBack& thrownBack) {
    // The calls below only append, and each begins its own nodes at depth 1, so none relies on
    // what another has left open.
    Writer out(name);
    addHole(out, name, places, thrownBack);
    addGround(out, name, places, terrains);
    addLandmarks(out, places.landmarks);
    // All tees share the one direction of the hole, in degrees about y.
    out.places("Tees", "Tee", places.tees, " rotation=0," + written(places.direction) + ",0");
    addPins(out, name, places.pins);
    out.places("FairwayCamLocators", "FairwayCamera", places.fairwayCameras);
    out.places("GreenCamLocators", "GreenCamera", places.greenCameras);
    addWildlife(out, life);
    addBoundaries(out, places);
    return out.all;
}

std::string boardsBlueprint(const std::string& name, const std::vector<PlacedBoard>& boards) {
    // Without boards the result is still a blueprint, with just the root node.
    Writer out(name);
    for (std::size_t i = 0; i < boards.size(); ++i)
        out.line(1, "GolfAssets/Boards/Board board" + std::to_string(i + 1) + "  position=" + written(boards[i].foot) +
                        " rotation=0," + written(boards[i].turn) + ",0 scale=" + written(boards[i].scale));
    return out.all;
}

}
