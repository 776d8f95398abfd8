// What a machine can see of a screen: texts that don't fit, buttons that nobody can hit, pictures that are
// missing or out of shape.
#pragma once

#include <string>
#include <vector>

class D_Canvas;
class D_Control;

// Listens to what the servers send: players keep their names, and talk as they like, in every language.
void hearPeople();

// What the game says in its present language: after a change, none of it may be left on any screen.
void rememberTexts();

// As the layout names it.
std::string pathOf(const D_Control* control);

// One line for each fault of what is shown now.
std::vector<std::string> faultsOf(D_Canvas* root);
