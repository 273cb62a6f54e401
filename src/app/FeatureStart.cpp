#include "app/FeatureStart.h"

namespace Game {

static std::vector<Feature>& features() {
    static std::vector<Feature> features;
    return features;
}

Feature::Feature(std::string name, void (*start)(FeatureStart&)) : name(std::move(name)), start(start) {
    features().insert(std::ranges::upper_bound(features(), this->name, {}, &Feature::name), *this);
}
const std::vector<Feature>& Feature::all() { return features(); }

}
