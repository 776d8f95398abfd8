// Short messages above everything else: toasts, and the bulletin that runs across the screen.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class MsgInfoFrame : public BaseFrame {
public:
    static MsgInfoFrame* Instance();

    // Stays for a second and fades in another; a new one replaces it.
    void ShowMsg(const std::string& text);
    void ShowMsgWithTextID(uint32_t textId);

    // Runs the text across the screen this many times; an empty text or 0 stops it.
    void ShowBulletin(const std::string& text, int passes, int pauseSeconds);
    // Shows the player's current notice if it changed.
    void ReFlashBulletin();

private:
    MsgInfoFrame() : BaseFrame("MsgInfo.xml") {}
};
