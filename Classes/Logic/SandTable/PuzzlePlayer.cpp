#include "Classes/Logic/SandTable/PuzzlePlayer.h"

#include "Classes/Platform/base/NotBuilt.h"

PuzzlePlayer* GetPuzzlePlayer() {
    NOT_BUILT("PuzzlePlayer");
    static PuzzlePlayer player;
    return &player;
}
