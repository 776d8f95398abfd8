// Knows which screens are shown, which one is in front, and which belong to which game state.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Ref.h"

class BaseFrame;
class D_Frame;
class FormBase;
class HeadUpDisplay;

// Null for a screen that is none.
HeadUpDisplay* headUpDisplay(const char* screen);

class FrameManager : public engine::Ref {
public:
    static FrameManager* Instance();

    // Chooses the folder of layout files for the window's shape.
    void Init();
    // Every layout's name follows this folder, which ends in "/".
    const std::string& folder() const;
    bool _loadFitInfo(int width, int height);

    D_Frame* CreateFrame(const std::string& layout);

    // A screen is being shown: it may close others first, and brings the shade.
    void AppendShowFrame(BaseFrame* frame);
    void CloseFrame(FormBase* frame, bool animated);
    void CloseAllFrame();
    bool IsClosingAll() const { return m_bClosingAll; }
    // Whatever this closes brings nobody back.
    void closeTogether(const std::function<void()>& close);
    void Forget(BaseFrame* frame);

    // Guides, notices and automatic pop-ups wait while one is shown.
    bool IsShowPop();
    // For screens that count as a pop-up only now and then.
    void addPopTest(std::function<bool()> test) { m_popTests.push_back(std::move(test)); }
    // The pop-up that the player is busy with, or null.
    BaseFrame* GetCurPopFrame();
    // What lies in front of everything else and can be closed, or null.
    BaseFrame* GetFrontFrame() const;
    // The last screen shown that is neither a pop frame nor the toasts; or null.
    BaseFrame* GetCurFrame() const { return m_pCurFrame; }
    // All that were shown since the last CloseAllFrame, closed ones too, in the order in which they came.
    const std::vector<BaseFrame*>& GetShownFrames() const { return m_shown; }

    // Last thing in every frame: shown screens load what they put off.
    void LoadFrameData();
    void ScreenOffsetChanged(int left, int right);
    // One stage of creating the global screens; true when done. The counter starts at 0.
    bool LoadGameUI(int& stage);
    void LangChange();
    // Another one than this, which the shade parts from the game.
    bool isWindowOpen(const BaseFrame* besides) const;

    // Opens and closes the screens that belong to a game state (GameStateScreens.cpp).
    void SetGameState(int state);
    // What a feature does on entering a state beyond the table: onState(11, [] {
    // ArenaFrame::Instance()->Show(2); });
    void onState(int state, std::function<void()> enter) { m_onState[state] = std::move(enter); }

private:
    void returnToCity();

    std::vector<BaseFrame*> m_shown;
    BaseFrame* m_pCurFrame = nullptr;
    bool m_bClosingAll = false;
    std::vector<std::function<bool()>> m_popTests;
    std::map<int, std::function<void()>> m_onState;
};
