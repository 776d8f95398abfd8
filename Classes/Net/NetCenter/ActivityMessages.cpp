#include "Classes/Net/NetCenter/ActivityMessages.h"

#include "Classes/Net/Message.h"

void RequesCompleteActiveTask(int32_t task) { send(request(1911, task)); }

void RequestBattleNum() { send(request(1054)); }
