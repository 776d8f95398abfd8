// Short messages in front of the other screens: toasts, and the bulletin, news that run across the screen.
// Most code shows a toast by `say` (Say.h).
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

    // Show a toast in place of the last one. It stays for a second and fades in another.
    void ShowMsg(const std::string& text);
    void ShowMsgWithTextID(uint32_t textId);
    void LoadFrame() override;

    // Runs the text across the screen `passes` times, with pauses between them.
    void ShowBulletin(const std::string& text, int passes, int pauseSeconds = 0);
    void StopBulletin();
    // Runs the present notice of `scrollingNotices`, if that has changed. A text that other code has passed
    // to `ShowBulletin` isn't interrupted.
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
    void _showMsgMidCompleted();  // begins to fade the toast
    void _showMsgCompleted();     // hides the toast
    float toastPlace(float height) const;
    static bool isAboveBattle();  // whether a battle is on the screen, without a window over it

    void _bulletinPlay();  // lets the text cross the bar once more; after the last time, hides the bar
    void _bulletinPlayCompleted();      // called when the text has crossed the bar
    void placeBulletin(float seconds);  // called each frame
    void fadeBulletin();
    bool isEndingShown() const;
    bool isUnderToast() const;

    D_Canvas* m_toast = nullptr;
    D_Label* m_text = nullptr;
    float m_fontSize = 0;  // font size of toasts outside of battles
    D_Image* m_back = nullptr;
    D_Label* m_oneLine = nullptr;  // invisible; as high as one line of text

    engine::Weak<D_Canvas> m_ending;
    D_Canvas* m_bulletin = nullptr;
    D_ListBox* m_bulletinList = nullptr;  // cuts the running text at its edges
    D_Label* m_bulletinText = nullptr;
    bool m_playing = false;               // a bulletin is running, or pauses between two passes
    int m_passes = 0;                     // passes that haven't begun yet
    int m_pause = 0;                      // seconds between two passes
    float m_bulletinLight = 1;            // 0 while the loading screen covers the map
    float m_toastY = 0, m_bulletinY = 0;  // the Y positions that the layout gives
    // Id of the notice that is running; empty while another text runs, or none.
    std::optional<uint32_t> m_notice;
};
