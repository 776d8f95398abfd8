// The ground on which a battle is fought, apart from those who fight: where one looks, in which light, and what
// happens there when it is over.
#pragma once

#include "Classes/Battle/kernel/Units.h"

namespace BattleGround {

// Brings a cell into view; if given, so near that the map is as wide as so many windows.
void lookAt(battle::Point cell, float seconds, float windows = 0);

// The light: of the evening, or of the moon and lit windows.
void eveningFalls();
void nightFalls();

// The music of the end, for whoever hears of it. Where it was fought, the winners cheer.
void celebrate(bool won, bool repeatsMusic = false);

}  // namespace BattleGround
