#pragma once
#include <string>

// Draws the residents' portraits into `content`/images/people, from what people/faces.json says of each.
int renderFaces(const std::string& content);
