#pragma once
#include <string>

// The residents' portraits, below `content`/images/people, from what people/faces.json says of each.
int renderFaces(const std::string& content);
