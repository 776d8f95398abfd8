// Progress for the tasks on the Notice Board.
#pragma once

namespace sample {

class Account;

// Adds progress to the player's tasks of a kind: the number of a `Deed`, and a task's id without its last two
// digits.
void advanceTasks(Account& me, int kind, int count);

void renewBoard(Account& me);  // puts up a new board, with its full time

}  // namespace sample
