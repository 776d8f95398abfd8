// Shown while the server looks for an opponent: the time that this has taken, and after a moment a button to
// cancel.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class InterludeBattleFrame : public BaseFrame {
public:
    InterludeBattleFrame();
    static InterludeBattleFrame* Instance() { return single<InterludeBattleFrame>(); }

    void PlayStart();  // opens the screen; does nothing if it is open
    void PlayEnd();    // fades it out, and then closes it
    void Close(bool animated = false) override;

protected:
    void _initUI() override;

private:
    using BaseFrame::Show;
    void update(float seconds) override;  // called in each frame
    void cancel();

    bool m_ends = false;                   // the screen is fading out
    float m_waited = 0;                    // seconds since the search began
    float m_nextLogo = 0, m_nextText = 0;  // seconds until these change
    // The numbers of the next picture and of the dots after the text. The next search continues with them.
    int m_logo = 0, m_dots = 0;
};
