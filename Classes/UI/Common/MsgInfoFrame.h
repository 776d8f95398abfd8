// Short messages in front of the other screens: toasts, and the bulletin that runs across the screen.
#pragma once

#include <optional>

#include "Classes/UI/Base/BaseFrame.h"

class D_Image;
class D_Label;
class D_ListBox;

class MsgInfoFrame : public BaseFrame {
public:
    MsgInfoFrame() : BaseFrame("MsgInfo.xml") {}
    static MsgInfoFrame* Instance() { return single<MsgInfoFrame>(); }
    bool IsNoNeedToStore(int) const override { return true; }

    // Stays for a second and fades in another; a new one replaces it.
    void ShowMsg(const std::string& text);
    void ShowMsgWithTextID(uint32_t textId);
    void LoadFrame() override;

    // Runs the text across the screen this many times, with pauses between them.
    void ShowBulletin(const std::string& text, int passes, int pauseSeconds = 0);
    void StopBulletin();
    // Shows the player's current notice if it changed.
    void ReFlashBulletin();
    // `ending` shows the result of a battle in the middle of the screen. While it is visible, news run above
    // it.
    void setBattleEnding(D_Canvas* ending) { m_ending = ending; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _showMsg(const std::string& text);
    void _showMsgMidCompleted();
    void _showMsgCompleted();
    void _bulletinPlay();
    void _bulletinPlayCompleted();
    static bool isAboveBattle();
    float toastPlace(float height) const;
    void placeBulletin(float);
    bool isEndingShown() const;
    bool isUnderToast() const;
    void fadeBulletin();

    D_Canvas* m_toast = nullptr;
    D_Label* m_text = nullptr;
    float m_fontSize = 0;
    D_Image* m_back = nullptr;
    D_Label* m_oneLine = nullptr;  // invisible; as high as one line of text

    engine::Weak<D_Canvas> m_ending;
    D_Canvas* m_bulletin = nullptr;
    D_ListBox* m_bulletinList = nullptr;  // cuts the running text at its edges
    D_Label* m_bulletinText = nullptr;
    bool m_playing = false;
    int m_passes = 0, m_pause = 0;
    float m_toastY = 0, m_bulletinY = 0;  // the Y positions that the layout gives
    std::optional<uint32_t> m_notice;     // id of the notice that is running
};
