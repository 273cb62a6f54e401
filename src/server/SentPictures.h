#pragma once
#include <string>
#include <string_view>

#include "engine/net/Http.h"

// Pictures that players send, such as a photo of themselves. Pages keep them as text and serve them by their names.
namespace Game {

bool canBeShown(std::string_view bytes);                            // a PNG that is not too large
std::string nameOfPicture(std::string_view path);                   // "/images/clubs/club-7.png" is "club-7"
engine::HttpResponse answerWithPicture(const std::string& base64);  // there is none without text

}
