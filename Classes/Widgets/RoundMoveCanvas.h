// A carousel: copies of one template on a ring, the one in front largest.
#pragma once

#include <vector>

#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/QZRoundView.h"

// Called when a drag begins to turn the ring, each frame while it turns by itself, and when it has come to
// rest.
class RoundMoveCanvasDelegate {
public:
    virtual ~RoundMoveCanvasDelegate() = default;
    virtual void roundViewStartRotate() = 0;
    virtual void roundViewRotating() = 0;
    virtual void roundViewEndRotate() = 0;
};

class RoundMoveCanvas : public D_Canvas, public QZRoundViewDelegate {
public:
    // `startAngle`: where the first item is on the ring, in degrees.
    RoundMoveCanvas(float width, float height, float startAngle);
    ~RoundMoveCanvas() override;

    // Sets the canvas that each item copies. Call this and `SetRoundCanvas` once, before the first `Append`:
    // a second call, or one with null, changes nothing and returns false.
    bool SetTemplate(D_Canvas* canvas);
    // Sets the control of the layout that marks the area of the ring.
    bool SetRoundCanvas(D_Control* area);
    void SetDelegate(RoundMoveCanvasDelegate* delegate) { m_delegate = delegate; }

    // Adds an item, and returns it. `respread` distributes all items evenly, which is only needed after the
    // last one.
    D_Control* Append(bool respread);
    using D_Canvas::Append;
    D_Control* GetTopChild() const;  // the item in front; null as long as there are none
    // Turn the carousel by one item.
    void ClockwiseRotate();
    void AnticlockwiseRotate();
    void RelocateContainer(bool animated);        // turns it until the nearest item is in front
    QZRoundView* ring() const { return m_ring; }  // null before `SetRoundCanvas`

    void setVisible(bool visible) override;
    void relocateNode(const std::vector<engine::Point>& places) override;
    void roundViewStartRotate() override;
    void roundViewRotating() override;
    void roundViewEndRotate() override;

private:
    engine::Ptr<D_Canvas> m_template;
    engine::Ptr<D_Control> m_area;
    engine::Ptr<QZRoundView> m_ring;
    RoundMoveCanvasDelegate* m_delegate = nullptr;
    float m_startAngle;
    std::vector<engine::Ptr<D_Control>> m_items;  // in the order of the ring's places
};
