// What counts for the tasks on the Notice Board.
#pragma once

namespace sample {

class Account;

// Every task of this kind comes closer.
void helpTasks(Account& me, int kind, int count);

void pinUpBoard(Account& me);  // with other tasks, and for as long as any

// Two things from the bag. True: it was of use, and is used up.
bool stampTask(Account& me, int task);  // it is done, whatever it wanted; once for each board
bool endPause(Account& me);             // three times a day

}  // namespace sample
