// Manages all screens: which are shown, which one is in front, and which belong to which game state.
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

// The screen with this name; null if it isn't a `HeadUpDisplay` (Screens.h).
HeadUpDisplay* headUpDisplay(const char* screen);

class FrameManager : public engine::Ref {
public:
    static FrameManager* Instance();

    // Chooses the folder of layout files for the window's shape.
    void Init();
    // The folder with the layout files; ends in "/".
    const std::string& folder() const;
    // Chooses that folder by the aspect ratio, from ui_fit.xml. False if that file names none.
    bool _loadFitInfo(int width, int height);

    // Loads a layout file of that folder. Null if it is missing or damaged.
    D_Frame* CreateFrame(const std::string& layout);

    // Called when a screen is about to be shown. An exclusive window closes the other ones, and the shade is
    // placed below it.
    void AppendShowFrame(BaseFrame* frame);
    // Called when a window begins to close: closes its pop frames and the shade, and lets the maps show the
    // buttons of the chosen object again. `staysDark`: the shade stays open.
    void CloseFrame(FormBase* frame, bool animated, bool staysDark);
    void closePopFrames(const BaseFrame* screen);  // those that are attached to this screen
    void CloseAllFrame();                          // except short messages
    bool IsClosingAll() const { return m_bClosingAll; }
    // While `close` runs, no screen can open, so that the closed ones don't open others again.
    void closeTogether(const std::function<void()>& close);
    void Forget(BaseFrame* frame);  // for a deleted screen, and for `GetRewardFrame` when it closes

    // Whether a pop-up is shown. Guides, notices and automatic pop-ups wait until none is.
    bool IsShowPop();
    // For screens that only sometimes count as a pop-up.
    void addPopTest(std::function<bool()> test) { m_popTests.push_back(std::move(test)); }
    // The pop-up that the player is busy with, or null.
    BaseFrame* GetCurPopFrame();
    // The front window, pop frame or other screen that can be closed, or null.
    BaseFrame* GetFrontFrame() const;
    // The last screen shown, except pop frames, the shade and short messages. Mostly null once that screen
    // has closed.
    BaseFrame* GetCurFrame() const { return m_pCurFrame; }
    // Screens in the order in which they opened. Some are closed by now.
    const std::vector<BaseFrame*>& GetShownFrames() const { return m_shown; }

    // Calls `LoadFrame` of the shown screens, in every frame.
    void LoadFrameData();
    // Moves controls away from the camera cut-out, which takes `left` and `right` pixels at the edges.
    void ScreenOffsetChanged(int left, int right);
    bool LoadGameUI(int& stage);  // see `preloadScreens` (Preload.h)
    // Opens all shown screens again, in the present language. Nothing calls it at present.
    void LangChange();
    // Whether a window is open that darkens the others, apart from `besides`.
    bool isWindowOpen(const BaseFrame* besides) const;
    // Whether the closing animation of a window is running. `IsShow` is false by then.
    bool isWindowClosing() const;

    // Opens and closes the screens that belong to an `E_Game_State` (GameStateScreens.cpp).
    void SetGameState(int state);
    // Sets what a feature does when the game enters a state. Each state has only one such function:
    //     onState(StateUpdate, [] { LoginFrame::Instance()->CloseEx(); });
    void onState(int state, std::function<void()> enter) { m_onState[state] = std::move(enter); }

private:
    void returnToCity();  // in GameStateScreens.cpp

    std::vector<BaseFrame*> m_shown;  // see `GetShownFrames`
    BaseFrame* m_pCurFrame = nullptr;
    bool m_bClosingAll = false;
    std::vector<std::function<bool()>> m_popTests;
    std::map<int, std::function<void()>> m_onState;
};
