// What counts for the tasks on the Notice Board.
#pragma once

namespace sample {

class Account;

// Every task of this kind comes closer.
void advanceTasks(Account& me, int kind, int count);

void renewBoard(Account& me);  // with other tasks, and for as long as any

}  // namespace sample
