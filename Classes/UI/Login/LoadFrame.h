// The loading screen at the start of the game: a progress bar and tips.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class D_Image;
class D_Label;

class LoadFrame : public BaseFrame {
public:
    LoadFrame() : BaseFrame("load.xml") {}
    static LoadFrame* Instance() { return single<LoadFrame>(); }

    // The bar shows the progress as a part of `maximum`. A new maximum is drawn with the next progress.
    void SetProgressMax(int maximum) { m_maximum = maximum; }
    void ModifyProgressMax(int change) { m_maximum += change; }
    void SetProgressCur(int progress);
    void ModifyProgressCur(int change) { SetProgressCur(m_progress + change); }

    // Also closes the login screen, which is behind it.
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void draw();

    int m_maximum = 0, m_progress = 0;
    int m_tip = -1;  // index of the tip that is shown; -1: none yet
    D_Canvas* m_support = nullptr;
    D_Image* m_bar = nullptr;
    D_Label *m_percent = nullptr, *m_tipLabel = nullptr, *m_version = nullptr;
};
