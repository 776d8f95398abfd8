// Knows which screens are shown, which one is in front, and which belong to which game state.
#pragma once

#include <string>
#include <vector>

#include "engine/base/Ref.h"

class BaseFrame;
class D_Frame;
class FormBase;

class FrameManager : public engine::Ref {
public:
    static FrameManager* Instance();

    // Chooses the folder of layout files for the window's shape.
    void Init();
    // Every layout's name follows this folder, which ends in "/".
    const std::string& folder() const { return m_strFolder; }

    D_Frame* CreateFrame(const std::string& layout);
    void AppendShowFrame(BaseFrame* frame);
    void CloseFrame(FormBase* frame, bool animated);
    void CloseAllFrame();
    bool IsShowPop();
    // The pop-up in front, the one that the back key closes; or null.
    BaseFrame* GetCurPopFrame();
    // The last screen shown that is neither a pop frame nor the toasts; or null.
    BaseFrame* GetCurFrame() const { return m_pCurFrame; }
    int shownCount() const { return 0; }
    // In the order in which they came.
    std::vector<BaseFrame*> GetShownFrames() const { return {}; }

    // Last thing in every frame: shown screens load what they put off.
    void LoadFrameData();
    void ScreenOffsetChanged(int left, int right);
    // One stage of creating the global screens; true when done. The counter starts at 0.
    bool LoadGameUI(int& stage);
    // Opens and closes the screens that belong to a game state.
    void SetGameState(int state);
    void LangChange();

private:
    std::string m_strFolder;
    BaseFrame* m_pCurFrame = nullptr;
};
