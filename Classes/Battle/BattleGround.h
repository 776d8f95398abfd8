// The ground on which a battle is fought, apart from those who fight: in which light it lies, and what happens
// there when it is over.
#pragma once

namespace BattleGround {

// The light: of the evening, or of the moon and lit windows.
void eveningFalls();
void nightFalls();

// The music of the end, for whoever hears of it. Where it was fought, the winners cheer.
void celebrate(bool won, bool repeatsMusic = false);

}  // namespace BattleGround
