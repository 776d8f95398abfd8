// What every screen, pop-up and overlay is: an object bound to one layout file, which is loaded when it is
// first shown.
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
// Its feature's front door adds it by name, Screens::add("GoblinFrame", …), so that game states can open and
// close it, and a test can look for missing controls.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Widgets/D_Frame.h"

struct ScreenTarget;

// What a click sounds like.
enum ClickSound { Silent = 0, Tap = 158 };

// onClick for the pieces that screens are made of. Nothing happens once the owner is gone.
void onTap(D_Control* control, engine::Ref* owner, std::function<void()> tapped, int sound = Tap);

extern bool g_bDoShowFrame;  // the frame manager is closing screens to make room for another

class BaseFrame : public engine::Ref {
public:
    ~BaseFrame() override;

    // Shows the screen and refreshes its data.
    virtual void Show();
    // Opens it on a page, for a building, a hero…: what "go there" buttons ask for.
    virtual void ShowFor(const ScreenTarget&) { Show(); }
    virtual void Close(bool animated = false);
    // As its arrow back does, or else its cross: they know where he came from, and what to ask first.
    virtual void onBackKey();
    virtual bool IsShow() const { return m_pFrame && m_bShow; }
    // An exclusive screen closes the other exclusive ones when it opens.
    virtual bool IsMutex() const { return m_bMutex; }
    // Once a frame while shown: the place to load what needn't be there at once.
    virtual void LoadFrame() {}
    // Shows the screen again as it was, without refreshing its data.
    virtual void ShowFrame();
    virtual void ScreenOffsetChanged(int, int) {}

    // When a mode is entered on top of this state, its screens close and come back afterwards, the main one
    // first. Overlays and the mode's own screens say that they stay.
    virtual bool IsNoNeedToStore(int) const { return false; }
    virtual int GetFrameRecoverOrder() const { return 2; }  // 0 main screens, 1 chat

    // A pop frame is attached to another screen and closes with it.
    bool IsPopFrame();
    void SetPopFrame(BaseFrame* frame);
    void SetMainFrame(BaseFrame* frame);
    BaseFrame* GetMainFrame() const { return m_pMainFrame; }
    BaseFrame* GetPopFrame() const { return m_pPopFrame; }
    bool IsShade() const { return m_bShade; }

    void Center();
    void SetEnabled(bool enabled);
    D_Frame* layout() const { return m_pFrame; }
    // The control at the path, or a stand-in for one that the layout lacks. To keep it, use find.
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

    // Find controls and bind handlers, once; read the model, at every Show; set texts, at first and after a
    // change of language. Call the base first.
    virtual void _initUI();
    virtual void _initData() {}
    virtual void _setText();

    // The control at the path. One that the layout lacks is named in the log, and a stand-in takes its calls.
    template <class T>
    void find(T*& control, const std::string& path) {
        control = root()->Find<T>(path);
        if (!control->getParent()) m_standIns.emplace_back(control);
    }
    // Null, without a word, when the layout does without it.
    template <class T = D_Control>
    T* optional(const std::string& path) const {
        return m_pFrame ? dynamic_cast<T*>(m_pFrame->GetControl(path)) : nullptr;
    }
    // By path, as D_Canvas has them for the cells of lists: a layout may lack the control.
    void setText(const std::string& path, const std::string& text) { root()->SetText(path, text); }
    void setText(const std::string& path, uint32_t textId) { root()->SetText(path, textId); }
    void setPicture(const std::string& path, const std::string& file) { root()->SetPicture(path, file); }
    void show(const std::string& path, bool shown = true) { root()->Show(path, shown); }
    // Off: grey, and deaf to touches.
    void enable(const std::string& path, bool on = true) { root()->Enable(path, on); }

    // Also switches the control's touch on. In a list only a tap counts, not the drag that moves the list.
    // The sound is Tap, Silent or a number of the sound table.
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
    void onClick(const std::string& path, std::function<void()> tapped, int sound = Tap) {
        onTap(root()->Find(path), this, std::move(tapped), sound);
    }

    // Between the two, controls only remember their pictures.
    void _beginShow();
    void _endShow();
    void _reflashFont();
    // For icons whose tag is a kind of resource: explains it.
    void _IconClick(D_Control* icon);
    // For screens that make room for a cut-out: moves what the layout binds to one of the edges.
    void _screenOffsetChangedControl(D_Control* control, int left, int right);

    void comeBack();
    void attach();  // to the layer, in front of what is there

    D_Frame* m_pFrame = nullptr;
    std::string m_strLayoutFile;
    bool m_bCenter = false;
    bool m_bMutex = false;
    bool m_bShade = false;
    bool m_bShow = false;
    int64_t m_nShowUserId = 0;  // who played when it was last shown

private:
    void _init();
    D_Canvas* root() const;
    D_Frame* emptyFrame() const;

    bool m_bInited = false;
    uint8_t m_nLang;
    bool m_bFontTTF;
    BaseFrame* m_pPopFrame = nullptr;
    BaseFrame* m_pMainFrame = nullptr;
    std::vector<engine::Ptr<D_Control>> m_standIns;
};
