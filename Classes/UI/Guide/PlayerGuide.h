// Dims the screen around what a guide points at. Owns the layers for guides, which are above that of the
// screens.
#pragma once

#include <functional>

#include "Classes/UI/Base/Effects.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Layer.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_Label;

constexpr int GuideTouchPriority = -222;  // guides get touches before the dimming and the screens

class PlayerGuide : public engine::Sprite, public engine::TouchDelegate {
public:
    static PlayerGuide* Instance();

    // Adds the layers to the scene, above that of the screens.
    static void Init(engine::Node* scene);
    // Creates what dims the screen, when called for the first time. `SetVisible` calls this function.
    void init();
    // The parent of the guides' screens.
    engine::Layer* touchLayer() const { return m_touchLayer; }

    // Shows or hides the dimming. `skip`: with a button by which the player can hide the dimming. No guide
    // has that button at present.
    void SetVisible(bool shown, bool skip);
    void showDimming() { SetVisible(true, false); }
    void hideDimming() { SetVisible(false, true); }
    bool isShown() const { return m_shown; }  // whether the screen is dimmed
    void stopPulse() { m_pulse.stop(); }
    // Whether a dialog with a question is open. Until it is answered, guides are hidden and take no touches.
    static bool isQuestionOpen();
    void showLayers(bool shown);  // shows or hides all of a guide: its screen, and the dimming

    // Sets the part that stays bright, by its bottom left corner: a rectangle, or a circle with the shorter
    // side as its diameter.
    void onSetSpriteAndPositionEx(float width, float height, engine::Point corner, bool circle);
    // Sets the part that stays bright by its middle, and makes it a little smaller. Without a size, nothing
    // is dimmed.
    void onSetSpriteAndPosition(float width, float height, engine::Point middle, bool circle);
    // False: only the pulse around the bright part is shown. Steps that are shown after a pause
    // (`GuideStep::later`) don't dim the screen.
    void setDimming(bool dims) { m_dims = dims; }
    // Whether a part of the screen stays bright, and which one.
    bool hasFocus() const { return m_focusSize.width != 0 && m_focusSize.height != 0; }
    engine::Rect focus() const { return hasFocus() ? m_focus->boundingBox() : engine::Rect{}; }

    bool touchBegan(engine::Touch* touch) override;
    void onEnter() override;
    void onExit() override;

private:
    void _btnSkipClick(D_Control*);
    void makeSkipButton();
    // `anchor`: which point of the bright part is placed at `at`. `part`: how much of width and height it
    // takes.
    void focusOn(float width, float height, engine::Point at, bool circle, engine::Point anchor, float part);

    bool m_shown = false, m_dims = true;
    engine::Ptr<engine::Layer> m_overlayLayer, m_touchLayer;  // for the dimming, and for the guides' screens
    engine::Ptr<D_Canvas> m_skip;
    engine::Weak<D_Label> m_skipLabel;
    engine::Ptr<engine::RenderTexture> m_dimmer;
    engine::Ptr<engine::Sprite> m_circle, m_square;  // the shapes that the bright part can have
    engine::Sprite* m_focus = nullptr;               // `m_circle` or `m_square`
    engine::Size m_focusSize;
    Effects m_pulse;  // pulses around the bright part
};

// The first child of the guides' layer. While the screen given to `SetTouchEvt` is shown, touches go to its
// handler. No screen is given at present, so it takes no touches. But it is as large as the window while a
// guide is shown, so that the wheel of a mouse scrolls nothing away from under the hand.
class GuideTouchNode : public engine::Node, public engine::TouchDelegate {
public:
    static GuideTouchNode* Instance();
    using Handler = std::function<void(engine::Touch*)>;
    void SetTouchEvt(BaseFrame* frame, Handler handler);

    bool touchBegan(engine::Touch* touch) override;
    void onEnter() override;
    void onExit() override;

private:
    BaseFrame* m_frame = nullptr;
    Handler m_handler;
};
