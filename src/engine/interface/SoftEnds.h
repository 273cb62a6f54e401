#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/ScrollView.h"

namespace engine {

// On the window of an upright scroll view, beside its mask: what goes on beyond an end fades out there.
class SoftEnds final : public Component {
public:
    float length = 64;  // units

    void created() override;
    void lateUpdate() override;
    static void describe(auto& f) { f.optional("length", &SoftEnds::length); }

private:
    Ref<ScrollView> view;
    Ref<Mask> mask;
    Vec3 seen{-1};  // the content's place and height, and the window's height
};

}
