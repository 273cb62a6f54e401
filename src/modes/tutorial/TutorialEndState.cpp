/*
 * Registers the state's class by name and makes its interface when the state loads.
 */
#include "modes/tutorial/TutorialEndState.h"

#include "modes/tutorial/TutorialEndStateUI.h"

namespace Game {

static const ComponentClass<TutorialEndState> tutorialEndStateClass("TutorialEndState");

void TutorialEndState::load() { ui = makeStateUI<TutorialEndStateUI>("TutorialEndStateUI", ownerNode()); }

}
