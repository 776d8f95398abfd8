// Dims the screen around what a guide points at, and owns the layers that guides stand on, above all screens.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Layer.h"

class BaseFrame;
class D_Canvas;
class D_Control;
class D_Label;

class PlayerGuide : public engine::Sprite, public engine::TouchDelegate {
public:
    static PlayerGuide* Instance();

    // Once, after the layer of the screens is there.
    static void Init(engine::Node* scene);
    engine::Layer* touchLayer() const { return m_touchLayer; }
    bool init();

    void SetVisible(bool shown, bool skip);
    // Whether a question in front of everything is answered first. No guide is seen or touched meanwhile.
    static bool isQuestionOpen();
    void stepAside(bool aside);
    bool isShown() const { return m_shown; }
    // What stays bright, by its bottom left corner. In a square or a circle; a circle takes the shorter side.
    void onSetSpriteAndPositionEx(float width, float height, engine::Point corner, bool circle);
    // The same by its middle, a little smaller. No size: nothing is dimmed.
    void onSetSpriteAndPosition(float width, float height, engine::Point middle, bool circle);
    // What has just been won isn't dimmed.
    void setDimming(bool dims) { m_dims = dims; }
    bool hasFocus() const { return m_focusSize.width != 0 && m_focusSize.height != 0; }
    engine::Rect focus() const { return hasFocus() ? m_focus->boundingBox() : engine::Rect{}; }

    bool touchBegan(engine::Touch* touch) override;
    void onEnter() override;
    void onExit() override;

private:
    void _btnSkipClick(D_Control*);
    void makeSkipButton();
    void focusOn(float width, float height, engine::Point at, bool circle, engine::Point anchor, float part);

    bool m_shown = false, m_dims = true;
    engine::Ptr<engine::Layer> m_overlayLayer, m_touchLayer;
    engine::Ptr<D_Canvas> m_skip;
    engine::Weak<D_Label> m_skipLabel;
    engine::Ptr<engine::RenderTexture> m_dimmer;
    engine::Ptr<engine::Sprite> m_circle, m_square;
    engine::Sprite* m_focus = nullptr;  // one of the two
    engine::Size m_focusSize;
    Effects m_pulse;
};

// The first child of the guides' layer. Whoever wants to hear of every touch while his screen is shown says
// so here.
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
