#pragma once
#include "engine/files/Content.h"
#include "engine/math/Vector.h"
#include "engine/world/Node.h"

namespace engine {

// How nodes move over some seconds: a bird's wings, a golfer's swing. Nodes are found by their names below the
// player's.
struct Clip {
    struct Track {
        enum class What { position, rotation, scale };
        std::string node;
        What what = What::position;
        bool jumps = false;         // from one value to the next, with nothing between
        std::vector<float> times;   // ascending
        std::vector<Vec4> values;   // a rotation as x, y, z, w
        Vec4 at(float time) const;  // before the first and after the last time it stays
    };
    std::string name;
    float length = 0;  // seconds
    std::vector<Track> tracks;
};
using ClipPointer = std::shared_ptr<const Clip>;

// All clips of a binary glTF file, in our world's axes. Throws std::runtime_error when the file is damaged. From any
// thread.
std::vector<Clip> readClips(std::string_view glb);

// The name of a clip, as blueprints write it: "birds/gull" is the first clip of meshes/birds/gull.glb,
// "birds/gull/glide" is the clip "glide" in it.
using ClipName = PathOf<Clip>;

// Plays clips on the nodes below its own, one at a time:
//     + ClipPlayer  clip=birds/gull loops=true
//       moments  time=0.4 onReached=sound.play
class ClipPlayer final : public Component {
public:
    struct Moment {
        float time = 0;  // seconds within the clip
        Event<> onReached;
        static void describe(auto& f) { f("time", &Moment::time), f.event("onReached", &Moment::onReached); }
    };
    bool loops = false, playsWhenEnabled = true;
    float speed = 1;  // below 0: backwards
    float blend = 0;  // seconds in which a new clip takes over from the pose before
    std::vector<Moment> moments;
    Event<> onEnd;  // not of one that loops

    ClipName clipName() const { return name; }
    void setClipName(ClipName name);
    const ClipPointer& clip() const { return played; }
    void setClip(ClipPointer clip);

    void play();                    // from the beginning; backwards from the end
    void stop() { plays = false; }  // everything stays where it is
    bool isPlaying() const { return plays; }
    float time = 0;  // seconds within the clip

    static void describe(Fields<ClipPlayer>& f);

private:
    void enabled() override;
    void update() override;
    void pass(float from, float to);
    void pose();

    struct Joint {
        Ref<Node> node;
        Vec4 before;
    };
    ClipName name;
    ClipPointer played;
    std::vector<Joint> joints;  // one for each track
    float blended = 0;
    bool plays = false;
};

}
