// Shows a part of content that may be larger, and can be dragged, flung and zoomed.
#pragma once

#include <string>
#include <vector>

#include "engine/render/EdgeFades.h"
#include "engine/scene/Layer.h"

namespace engine {

class ScrollView;

// Called after each change, and also after some calls that changed nothing. May set offset and zoom itself.
class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;
    virtual void scrollViewDidScroll(ScrollView*) {}
    virtual void scrollViewDidZoom(ScrollView*) {}
};

class ScrollView : public Layer {
public:
    // `container` holds the content; null: a new node.
    static ScrollView* create(Size view, Node* container = nullptr);
    ScrollView();
    bool init(Size view, Node* container = nullptr);
    void setContainer(Node* container);
    Node* getContainer() const { return container_; }

    void setViewSize(Size size);
    Size getViewSize() const { return m_view; }
    void setContentSize(Size size) override;  // sets the container's size
    Size getContentSize() const override;

    enum Direction { Across = 0, Down = 1, BothWays = 2 };
    void setDirection(int direction);                   // a `Direction`
    void setBounce(bool bounce) { m_bounce = bounce; }  // whether the content can leave its limits
    void setDelegate(ScrollViewDelegate* delegate);

    // The container's position: at (0, 0) the bottom-left corners meet.
    void setContentOffset(Point offset, bool animated = false);
    void moveContentOffset(Point offset, float seconds);
    Point getContentOffset() const;
    virtual Point minOffset();
    virtual Point maxOffset();
    // Returns the offset within these limits that is nearest to `offset`. Content that is smaller than the
    // view stays at its top right.
    Point inRange(Point offset);

    // Zooms around the view's centre. Both limits are 1 until set, so that lists don't zoom.
    void setZoomScale(float scale, bool animated = false);
    void moveZoomScale(float scale, float seconds);
    float getZoomScale() const;
    void setMinScale(float scale) { m_minScale = scale; }
    void setMaxScale(float scale) { m_maxScale = scale; }
    // A timed zoom calls this each frame, with the new scale. `key` is always "zoomScale".
    virtual void updateTweenAction(float value, const char* key);

    // Sets over which lengths the content fades towards the view's edges.
    void setFades(const EdgeFades& fades) { m_fades = fades; }
    void stopScrolling();
    Rect viewInWorld() const;

    bool touchBegan(Touch* touch) override;
    void touchMoved(Touch* touch) override;
    void touchEnded(Touch* touch) override;
    void touchCancelled(Touch* touch) override;
    void onExit() override;
    void drawTree(Renderer& renderer) override;
    bool isTouchedBeforeContent() const override { return true; }

protected:
    std::vector<Touch*> touches_;
    // `touchPoint_`: where the next step of a drag or a pinch begins; `scrollDistance_`: the last step of a
    // drag; the insets: how far fingers can move the content, which then springs back to its limits.
    Point touchPoint_, scrollDistance_, minInset_, maxInset_;
    float touchLength_ = 0;  // between two fingers
    bool dragging_ = false;  // one finger is down, not two: it may drag
    bool moved_ = false;     // the finger has moved so far that it drags, and doesn't tap
    Node* container_ = nullptr;
    int direction_ = BothWays;
    // Forgets touches whose end the view didn't get, since it was removed from the dispatcher meanwhile.
    // Called before a new touch begins.
    void forgetLostTouches();
    // Whether the finger counts as dragging the content, and not as tapping.
    virtual bool isDraggedBy(const Touch& finger) const;
    // Moves the content back into its limits. Called when no finger holds it and it doesn't glide.
    virtual void backIntoRange();
    // Stops the gliding after a drag; false if there was none.
    bool stopGliding() { return std::exchange(m_glideSpeed, {}) != Point(); }

private:
    // A change that takes time: of the offset, or of the zoom, which is stored in x.
    struct Way {
        bool active = false;
        float elapsed = 0, seconds = 0;
        Point from, to;
        // Returns which part of the way is done, up to 1.
        float advance(float dt);
    };
    void tell(void (ScrollViewDelegate::*event)(ScrollView*), bool changed);
    void place(Point offset);
    void zoomAbout(Point world, float scale);
    void measureInsets();
    void pull(Point step);
    void forget(Touch* touch);
    void begin(Way& way, Point from, Point to, float seconds);
    void move(float dt);  // called each frame while the content glides, or while an animated change lasts
    Point alongDirection(Point step) const;

    EdgeFades m_fades;
    Size m_view;
    bool m_bounce = true;
    ScrollViewDelegate* m_delegate = nullptr;
    Weak<Ref> m_delegateRef;
    float m_minScale = 1, m_maxScale = 1;
    int m_notifying = 0;  // how many calls of the delegate are running, one inside the other
    Way m_offsetWay, m_zoomWay;
    Point m_glideSpeed;  // of the content after a drag, in units a second
};

}  // namespace engine
