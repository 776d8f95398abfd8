// Lets other features change the player's tasks on the Notice Board.
#pragma once

namespace sample {

class Account;

// Adds `count` to the progress of the player's tasks of this kind. `kind`: the id of a task without its last
// two digits, or the `Deed` (server/Deeds.h) with the same number.
void advanceTasks(Account& me, int kind, int count);

void renewBoard(Account& me);  // puts up a new board, with its full time

}  // namespace sample
