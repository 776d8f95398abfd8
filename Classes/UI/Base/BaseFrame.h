// What every screen, pop-up and overlay is: an object bound to one layout file, which is loaded when it is
// first shown.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Callback.h"

class D_Control;
class D_Frame;

class BaseFrame : public engine::Ref {
public:
    ~BaseFrame() override;

    // Shows the screen and refreshes its data.
    virtual void Show();
    virtual void Close(bool animated = false);
    virtual bool IsShow() const;
    // An exclusive screen closes the other exclusive ones when it opens.
    virtual bool IsMutex() const { return m_bMutex; }
    // Once a frame while shown: the place to load what needn't be there at once.
    virtual void LoadFrame() {}
    // Shows the screen again as it was, without refreshing its data.
    virtual void ShowFrame();
    virtual void ScreenOffsetChanged(int left, int right);

    // When a mode is entered on top of this state, its screens close and come back afterwards, the main one
    // first. Overlays and the mode's own screens say that they stay.
    virtual bool IsNoNeedToStore(int) const { return false; }
    virtual int GetFrameRecoverOrder() const { return 2; }  // 0 main screens, 1 chat

    // A pop frame is attached to another screen and closes with it.
    bool IsPopFrame();
    void SetPopFrame(BaseFrame* frame);
    BaseFrame* GetMainFrame() const { return m_pMainFrame; }

protected:
    explicit BaseFrame(std::string layoutFile) : m_strLayoutFile(std::move(layoutFile)) {}

    // Find controls and bind handlers, once; read the model, at every Show; set texts, at first and after a
    // change of language. Call the base first.
    virtual void _initUI();
    virtual void _initData() {}
    virtual void _setText();

    D_Frame* m_pFrame = nullptr;
    std::string m_strLayoutFile;
    bool m_bCenter = false;
    bool m_bMutex = false;
    bool m_bShade = false;
    bool m_bShow = false;
    BaseFrame* m_pPopFrame = nullptr;
    BaseFrame* m_pMainFrame = nullptr;
};
