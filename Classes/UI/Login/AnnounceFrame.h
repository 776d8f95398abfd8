// Messages that the player has to know before he can play, or while he does: maintenance, updates, news.
#pragma once

#include "Classes/Logic/Start/StartNews.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_Image;
class D_Label;
class D_ListBox;

class AnnounceFrame : public BaseFrame {
public:
    AnnounceFrame() : BaseFrame("Announce.xml") { m_bCenter = true; }
    static AnnounceFrame* Instance() { return single<AnnounceFrame>(); }

    void SetAnnounce(const std::string& text);  // sets the message; call it before `Show`
    void Show(E_AnnounceType type);             // `type` decides on the title and the buttons
    E_AnnounceType type() const { return m_eType; }

protected:
    void _initUI() override;
    void _initData() override;

private:
    using BaseFrame::Show;  // hidden, since a message needs its type
    void _clickEvt(D_Control* control);
    // Does what the button is for. Returns false if the game now updates its files: no notice may open then.
    bool act(const D_Control* button);
    static void openUpdate();  // opens the page with the new version, and ends the game
    void fitText();

    E_AnnounceType m_eType = AnnounceNone;
    std::string m_text;
    D_Canvas* m_pBkgCanvas = nullptr;
    D_Control *m_pFuncBtn = nullptr,                     // the only button
        *m_pFuncBtn2 = nullptr, *m_pFuncBtn3 = nullptr;  // the left and the right one, if there are two
    D_Label *m_pFuncLabel = nullptr, *m_pFuncLabel2 = nullptr, *m_pFuncLabel3 = nullptr;
    D_Image* m_pFuncBkg3 = nullptr;
    D_Label *m_pAnnounceLabel = nullptr, *m_pTitleLabel = nullptr;
    D_ListBox* m_list = nullptr;  // its only row is the message, so that a long one can be scrolled
};
