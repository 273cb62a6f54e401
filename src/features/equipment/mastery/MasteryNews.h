#pragma once

// For each button that leads to the player's own courses.
namespace Game {

void openCourseMastery();  // or the window that says when it opens
bool hasMasteryNews();     // the player has never been there, or can claim something

}
