#include "Classes/Platform/Ask.h"

#include "Classes/Data/TextTables.h"
#include "Classes/UI/Common/ExitFrame.h"

void askPlayer(uint32_t question, const std::function<void()>& then) {
    ExitFrame::Instance()->ask(GetTextInfo(question), then);
}
