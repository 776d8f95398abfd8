// A node of the tree that forms the scene: position, drawing order, visibility, actions and schedules.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/actions/Action.h"
#include "engine/base/Geometry.h"
#include "engine/scene/Scheduler.h"

namespace engine {

class Renderer;

class Node : public Ref {
public:
    static Node* create();
    Node();
    ~Node() override;
    bool init() { return true; }

    // The position of the anchor point in the parent, whose box begins at (0, 0). After
    // setPlacedByCorner(true): the position of the bottom-left corner, as it is without rotation and scale.
    virtual void setPosition(Point position);
    virtual void setPosition(float x, float y) { setPosition(Point{x, y}); }
    Point getPosition() const { return m_position; }
    float getPositionX() const { return m_position.x; }
    float getPositionY() const { return m_position.y; }
    void setPositionX(float x) { setPosition(Point{x, m_position.y}); }
    void setPositionY(float y) { setPosition(Point{m_position.x, y}); }

    // These don't call setScaleX and setScaleY, which some classes override for other purposes.
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    float getScale() const { return m_scaleX; }
    virtual void setScaleX(float scale);
    virtual void setScaleY(float scale);
    float getScaleX() const { return m_scaleX; }
    float getScaleY() const { return m_scaleY; }

    // Degrees, clockwise; may exceed 360. A y rotation of 180 alone mirrors left and right.
    void setRotation(float degrees);
    float getRotation() const { return m_rotationX; }
    void setRotationX(float degrees);
    void setRotationY(float degrees);
    float getRotationX() const { return m_rotationX; }
    float getRotationY() const { return m_rotationY; }
    // Narrows the picture towards its centre, in addition to the x scale: for cards that turn over.
    void setFlipScale(float factor);

    // The pivot of scale and rotation, in parts of the content size.
    void setAnchor(Point anchor);
    Point getAnchor() const { return m_anchor; }
    void setPlacedByCorner(bool byCorner);
    virtual void setContentSize(Size size);
    virtual Size getContentSize() const { return m_size; }

    // A hidden node and its descendants aren't drawn, and get no new touches; actions and schedules go on.
    virtual void setVisible(bool visible) { m_visible = visible; }
    bool isVisible() const { return m_visible; }
    bool isVisibleInTree() const;

    void setZ(int z) { m_z = z; }  // for a child that isn't added yet; later: reorder
    int getZ() const { return m_z; }
    void setTag(int tag) { m_tag = tag; }
    int getTag() const { return m_tag; }

    // A child that has another parent leaves it, and keeps its actions. Children with z below 0 are drawn
    // behind the parent's picture.
    virtual void addChild(Node* child);
    virtual void addChild(Node* child, int z);
    virtual void addChild(Node* child, int z, int tag);
    // A child that gets a new z is drawn in front of the other children with this z. If it has this z already,
    // nothing changes.
    void reorder(Node* child, int z);
    // `cleanup` ends the actions and own schedules of the subtree; otherwise they go on once it is in the
    // running scene again.
    void removeChild(Node* child, bool cleanup = true);
    void removeChildren(bool cleanup = true);
    void remove(bool cleanup = true);
    // Null if no child has this tag.
    Node* findChild(int tag) const;
    // The list itself, new children at its end: copy it before you call code that may change it.
    const std::vector<Node*>& children() const { return m_children; }
    Node* getParent() const { return m_parent; }

    // Called when the node, or an ancestor with it, has joined or leaves the running scene.
    virtual void onEnter();
    virtual void onExit();
    bool isEntered() const { return m_entered; }

    Point toWorld(Point local) const { return toWorldTransform().apply(local); }
    Point toLocal(Point world) const;
    Point toParent(Point local) const { return toParentTransform().apply(local); }
    Transform toParentTransform() const;
    Transform toWorldTransform() const;
    Rect boundingBox() const;  // in the parent's coordinates

    // Actions and own schedules only run while the node is in the running scene. `run` returns its
    // parameter.
    Action* run(Action* action);
    void stopActions();
    void stopActions(int tag);
    void stopAction(Action* action);
    // Null if no action of this node has this tag.
    Action* findAction(int tag) const;
    int runningActions() const;  // the number of this node's actions

    // See Scheduler::schedule.
    void schedule(const Callback<void(float)>& callback, float interval = 0);
    void unschedule(const Callback<void(float)>& callback);
    void unscheduleAll();
    void scheduleUpdate();
    void cleanup();  // ends the actions and own schedules of the whole subtree

    // Draws the node's own picture, at drawTransform().
    virtual void draw(Renderer&) {}
    // Draws the subtree. Classes that clip or redirect it override this.
    virtual void drawTree(Renderer& renderer);
    // Shows the subtree only where the mask's picture is, in the window. Null: everywhere.
    void setMask(Node* mask);
    // Brings the children into drawing order.
    void sortChildren();
    // Updates the transforms of the subtree, and draws what is visible of it.
    void visit(Renderer& renderer, const Transform& parent, bool parentMoved);
    // Lets the next frame compute the transform again, after a change, or after `visit` has drawn the node
    // elsewhere, such as into a texture.
    void markMoved() { m_moved = true; }
    // The transform to the window or texture in which the last `visit` has drawn the node.
    const Transform& drawTransform() const { return m_drawTransform; }

    // The order of touches: nodes that are drawn later get them first, but scrolling views before their
    // content.
    virtual bool isTouchedBeforeContent() const { return false; }
    // Numbers the visible nodes of the subtree from `last` + 1 up, and sets `last` to the highest number. The
    // node with the highest `touchOrder` gets a touch first.
    void numberForTouch(uint32_t& last);
    uint32_t touchOrder() const { return m_touchOrder; }

private:
    friend class ActionManager;
    Transform localTransform() const;
    void detach(Node* child, bool cleanup);
    Scheduler::Handle findOwn(const Callback<void(float)>& callback) const;

    // What `visit` reads is stored together: with thousands of nodes, access to memory takes most of the
    // time.
    Point m_position, m_anchor;
    Size m_size;
    float m_scaleX = 1, m_scaleY = 1, m_flipScale = 1;
    // Cosine and sine of the rotation: they change seldom, and computing them takes longer than the rest of a
    // transform.
    float m_cosX = 1, m_sinX = 0, m_cosY = 1, m_sinY = 0;
    bool m_visible = true, m_byCorner = false, m_unsorted = false;
    bool m_moved = true;     // since the last `visit`
    bool m_drawable = true;  // its transform is finite
    bool m_entered = false;
    Transform m_drawTransform;
    std::vector<Node*> m_children;
    Ptr<Node> m_mask;

    Node* m_parent = nullptr;
    float m_rotationX = 0, m_rotationY = 0;
    int m_z = 0, m_tag = -1;
    uint32_t m_arrival = 0;  // orders children with the same z: the last one to arrive has the highest number
    uint32_t m_touchOrder = 0;
    std::vector<Scheduler::Handle> m_schedules;
    // Contains null for actions that have ended in this frame.
    std::vector<Ptr<Action>> m_actions;
    int m_actionPlace = -1;  // index among the nodes with actions; -1: has none
};

}  // namespace engine
