// Whether a guide leads the player by the hand, so that nothing else may ask for him. StepManager knows.
#pragma once

bool isGuided();
