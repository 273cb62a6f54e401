#pragma once
#include "Phone.h"

namespace Game {

// Another device on which the same player is signed in:
//     Phone second(sameAccountAs(ada));
inline Phone::Options sameAccountAs(Phone& first) {
    static int number = 0;
    const auto folder = first.shelf.part<DataFolder>().at("device-" + std::to_string(++number));
    std::filesystem::copy(first.options.folder, folder, std::filesystem::copy_options::recursive);
    return {.with = &first, .folder = folder};
}

}
