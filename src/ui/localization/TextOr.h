#pragma once
#include "core/text/Translation.h"
#include "ui/localization/LocManager.h"

namespace Game {

// The text for that key if there is one, else `otherwise`.
inline std::string textOr(std::string_view file, const std::string& key, const std::string& otherwise) {
    const auto* texts = LocManager::instance();
    return texts && texts->hasTranslation(file, key) ? translate(file, key) : otherwise;
}

}
