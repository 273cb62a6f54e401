#pragma once

namespace Game {

class AssetManager;

// Connects the courses with the asset manager. When a hole is loaded in the background, its shapes are built on other
// threads.
void connectCourses(AssetManager& manager);

}
