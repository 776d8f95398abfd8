// The base of screens, pop-ups and overlays: an object with one layout file, which is loaded when it is first
// needed.
//
//     class GoblinFrame : public FormBase {
//     public:
//         GoblinFrame() : FormBase("Goblin.xml") {}
//         static GoblinFrame* Instance() { return single<GoblinFrame>(); }
//
//     protected:
//         void _initUI() override {
//             FormBase::_initUI();
//             find(m_reward, "RewardCanvas.List");
//             onClick("TakeBtn", &GoblinFrame::_takeClick);
//         }
//
//     private:
//         void _takeClick(D_Control*) { … }
//         D_ListBox* m_reward;
//     };
//
// The feature's install function adds it by name, Screens::add("GoblinFrame", …), so that game states can
// open and close it, and a test can look for missing controls.
//
// In screens, functions named `Resp…` or `Server_Resp…` handle messages of the servers, and those named
// `_…Click` or `_…Evt` handle taps.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Widgets/D_Frame.h"

struct ScreenTarget;

// The sound of a click.
enum ClickSound { Silent = 0, Tap = 158 };

// Does what `BaseFrame::onClick` does, for controls that a screen has no path to, such as those in lists, and
// for helper classes that aren't screens. Once `owner` is deleted, taps do nothing.
void onTap(D_Control* control, engine::Ref* owner, std::function<void()> tapped, int sound = Tap);

extern bool g_bDoShowFrame;  // a screen is being closed to make room for another

class BaseFrame : public engine::Ref {
public:
    ~BaseFrame() override;

    // Opens the screen with current data.
    virtual void Show();
    // Opens the screen on a page, or for a building or hero, as "Go there" buttons request it.
    virtual void ShowFor(const ScreenTarget&) { Show(); }
    // `animated` is for windows, which then pulse before they disappear.
    virtual void Close(bool animated = false);
    // Taps the arrow back, or else the close button: their handlers know which screen to return to, and what
    // to ask first.
    virtual void onBackKey();
    virtual bool IsShow() const { return m_pFrame && m_bShow; }
    // An exclusive screen closes the other exclusive ones when it opens, unless it is a pop frame.
    virtual bool IsMutex() const { return m_bMutex; }
    // Called again and again while the screen is shown, for example to load what isn't needed at once.
    virtual void LoadFrame() {}
    // Shows the screen again as it was. A `Refreshable` screen also refreshes its data.
    virtual void ShowFrame();
    // The camera cut-out takes this much of the left and of the right edge.
    virtual void ScreenOffsetChanged(int /*left*/, int /*right*/) {}

    // When the player enters a mode from which he returns, the open screens close, and open again afterwards.
    // Returns true if this screen is left out, as are overlays and the screens of the new mode. `state` is
    // the `E_Game_State` of that mode.
    virtual bool IsNoNeedToStore(int /*state*/) const { return false; }
    // The order in which screens open again after a mode that has closed them.
    enum RecoverOrder { MainScreensFirst, ThenChat, ThenOthers };
    virtual RecoverOrder GetFrameRecoverOrder() const { return ThenOthers; }

    // Whether the layout makes this screen a pop frame, which closes with the screen to which it is attached.
    // Loads the layout if that hasn't happened yet.
    bool IsPopFrame();
    // Attaches a pop frame to this screen. For other screens it does nothing.
    void SetPopFrame(BaseFrame* frame);
    // Attaches this pop frame to a screen. `SetPopFrame` calls it.
    void SetMainFrame(BaseFrame* frame);
    BaseFrame* GetMainFrame() const { return m_pMainFrame; }
    BaseFrame* GetPopFrame() const { return m_pPopFrame; }
    bool IsShade() const { return m_bShade; }                    // whether this is a window
    bool darkensOthers() const { return m_bShade && m_bMutex; }  // only exclusive windows darken the others

    void Center();
    void SetEnabled(bool enabled);                // whether its controls take touches
    D_Frame* layout() const { return m_pFrame; }  // null until the screen is first needed
    // The control at the path. If the layout lacks it, an empty control takes the calls. To store the
    // pointer, use `find`.
    template <class T = D_Control>
    T* get(const std::string& path) const {
        return root()->Find<T>(path);
    }

protected:
    explicit BaseFrame(std::string layoutFile);

    // The one object of its class; it lives until the program ends.
    template <class T>
    static T* single() {
        static engine::Ptr<T> screen = engine::Ptr<T>::adopt(new T);
        return screen;
    }

    // `_initUI` finds controls and binds handlers, once. `_initData` reads the model when `Show` opens the
    // screen. `_setText` sets texts, at first and after a change of language. Call the base first.
    virtual void _initUI();
    virtual void _initData() {}
    virtual void _setText();
    // Opens the screen, or calls `_initData` if it is already open. A `Show` with arguments stores them and
    // then calls this function. It doesn't call overrides of `Show()`, so they can use it, too.
    virtual void openOrUpdate();

    // Stores the control at the path. If the layout lacks it, the log names it, and an empty control takes
    // the calls.
    template <class T>
    void find(T*& control, const std::string& path) {
        control = root()->Find<T>(path);
        if (!control->getParent()) m_standIns.emplace_back(control);
    }
    // The control at the path, or null if the layout may lack it: the log doesn't name it.
    template <class T = D_Control>
    T* optional(const std::string& path) const {
        return m_pFrame ? dynamic_cast<T*>(m_pFrame->GetControl(path)) : nullptr;
    }
    // These change controls by path, as D_Canvas does for the cells of lists. If the layout lacks a control,
    // nothing happens.
    void setText(const std::string& path, const std::string& text);
    void setText(const std::string& path, uint32_t textId);
    void setPicture(const std::string& path, const std::string& file);
    void show(const std::string& path, bool shown = true);
    // A disabled control is grey, and ignores touches.
    void enable(const std::string& path, bool on = true);

    // Binds a handler for taps, and lets the control take touches. In a list only a tap counts, not the drag
    // that scrolls it. The sound is Tap, Silent or a number of the sound table.
    template <class C>
    void onClick(const std::string& path, void (C::*handler)(D_Control*), int sound = Tap) {
        onClick(root()->Find(path), handler, sound);
    }
    template <class C>
    void onClick(D_Control* control, void (C::*handler)(D_Control*), int sound = Tap) {
        if (!control) return;
        control->SetTouchEnable(true);
        control->SetClickSound(sound);
        control->AppendEvent(EvtClick, static_cast<C*>(this), handler);
    }
    void onClick(const std::string& path, std::function<void()> tapped, int sound = Tap);

    // Between these two calls, controls only store which pictures they show; `_endShow` loads them.
    void _beginShow();
    void _endShow();
    void _reflashFont();  // after a change of the language or font
    // Handles a tap on an icon: opens the text that explains it.
    void _IconClick(D_Control* icon);
    // Moves a control that the layout binds to one of the edges away from the camera cut-out.
    void _screenOffsetChangedControl(D_Control* control, int left, int right);

    void comeBack();  // shows the screen as it was, without new data
    void attach();    // shows the layout, in front of other screens

    D_Frame* m_pFrame = nullptr;
    std::string m_strLayoutFile;
    bool m_bCenter = false;  // is placed in the middle of the screen
    bool m_bMutex = false;   // see `IsMutex`
    bool m_bShade = false;   // see `IsShade`
    bool m_bShow = false;
    int64_t m_nShowUserId = 0;  // the player at the time when it was last shown

private:
    void _init();
    D_Canvas* root() const;
    D_Frame* emptyFrame() const;

    bool m_bInited = false;
    uint8_t m_nLang;  // language and font in which the texts were set
    bool m_bFontTTF;
    int m_edition = 0;                  // the `dataEdition` whose texts were set
    BaseFrame* m_pPopFrame = nullptr;   // the pop frame that was attached to this screen last
    BaseFrame* m_pMainFrame = nullptr;  // the screen to which this pop frame is attached
    // The empty controls that `find` has made in place of missing ones. They live as long as the screen.
    std::vector<engine::Ptr<D_Control>> m_standIns;
};
