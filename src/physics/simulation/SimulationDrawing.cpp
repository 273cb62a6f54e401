/*
 * Draws the steps of a simulation as coloured lines in the world: frameStart() opens a node for a
 * step, addLine() hangs lines under the latest one, and clear() removes them all.
 */
#include "physics/simulation/SimulationDrawing.h"

#include "engine/picture/LineRenderer.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"
#include "physics/ground/GolfPhysicsUtils.h"

namespace Game {

void SimulationDrawing::frameStart(float elapsed) {
    Node* all = World::current().findNode("DebugData");
    if (!all) all = &Node::create("DebugData");
    frames.push_back(Node::create("Time " + numberText(elapsed), all));
}

void SimulationDrawing::addLine(std::string name, const Vec3& start, const Vec3& end, const Color& startColor,
                                const Color& endColor) {
    // Lines need an open frame: before the first frameStart(), or once the frame's node is gone,
    // they are dropped.
    if (frames.empty() || !frames.back()) return;
    auto& line = Node::create(std::move(name), frames.back().get()).add<LineRenderer>();
    line.setPoints({start, end});
    line.width = 1;
    line.widths = Curve::linear(0, 0.15f, 1, 0.05f);  // feet
    line.colors = Gradient(std::vector<Gradient::Key>{{0, startColor}, {1, endColor}});
}

void SimulationDrawing::clear() {
    for (auto& frame : frames)
        if (frame) frame->destroy();
    frames.clear();
}

}
