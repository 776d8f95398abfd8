#include "Classes/UI/Base/BattleFinale.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/UI/Base/Effects.h"

void BattleFinale::shine(Effects& effects, engine::Node* on, bool won, Victory victory) {
    constexpr int defeat = 57;
    effects.play(won ? int(victory) : defeat, on);
}

void BattleFinale::show(Effects& effects, engine::Node* on, bool won, Victory victory, bool repeatsMusic) {
    shine(effects, on, won, victory);
    BattleGround::celebrate(won, repeatsMusic);
}

void BattleFinale::raiseFlag(Effects& effects, engine::Node* flag, bool won, bool repeatsMusic) {
    constexpr int rises = 8, falls = 12, stars[] = {29, 30, 31};
    effects.play(won ? rises : falls, flag);
    if (won)
        for (int star : stars) effects.add(star, flag);
    BattleGround::celebrate(won, repeatsMusic);
}
