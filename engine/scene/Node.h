// What stands on the scene: a place among its parent's children, a transform, and schedules of its own.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Geometry.h"

namespace engine {

class Action;

class Node : public Ref {
public:
    static Node* create() { return autoreleased(new Node); }
    Node() = default;
    ~Node() override;

    // --- Place. The position is where the anchor point stands, or, placed by corner, the bottom-left corner
    // of the unturned, unscaled box; the anchor is then only the pivot.
    virtual void setPosition(Point position);
    virtual void setPosition(float x, float y) { setPosition(Point{x, y}); }
    Point getPosition() const { return m_position; }
    // The joint ones don't call setScaleX and setScaleY.
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    virtual void setScaleX(float scale);
    virtual void setScaleY(float scale);
    float getScale() const { return m_scaleX; }
    float getScaleX() const { return m_scaleX; }
    float getScaleY() const { return m_scaleY; }
    // Degrees, clockwise, kept as given. One axis turned by 180 mirrors.
    void setRotation(float degrees);
    void setRotationX(float degrees);
    void setRotationY(float degrees);
    float getRotation() const { return m_rotationX; }
    float getRotationX() const { return m_rotationX; }
    float getRotationY() const { return m_rotationY; }
    void setAnchor(Point anchor);
    Point getAnchor() const { return m_anchor; }
    void setPlacedByCorner(bool byCorner);
    bool isPlacedByCorner() const { return m_byCorner; }
    virtual void setContentSize(Size size);
    virtual Size getContentSize() const { return m_size; }

    virtual void setVisible(bool visible) { m_visible = visible; }
    bool isVisible() const { return m_visible; }
    void setTag(int32_t tag) { m_tag = tag; }
    int32_t getTag() const { return m_tag; }
    void setUserData(void* data) { m_userData = data; }
    void* getUserData() const { return m_userData; }

    // --- Tree. Children are drawn by z, equal ones as they came; those below 0 lie behind their parent's own
    // picture.
    void setZ(int32_t z);
    int32_t getZ() const { return m_z; }
    virtual void addChild(Node* child) { addChild(child, child->m_z); }
    virtual void addChild(Node* child, int32_t z) { addChild(child, z, child->m_tag); }
    virtual void addChild(Node* child, int32_t z, int32_t tag);
    void reorder(Node* child, int32_t z);
    // With clean-up the actions and own schedules below go; without, they wait.
    void removeChild(Node* child, bool cleanup = true);
    void removeChildren(bool cleanup = true);
    void remove(bool cleanup = true);
    Node* findChild(int32_t tag) const;
    // The live list: copy it before calling out.
    const std::vector<Node*>& children() const { return m_children; }
    Node* getParent() const { return m_parent; }

    // The node, or one above it, joins or leaves the running scene.
    virtual void onEnter();
    virtual void onExit();
    bool isEntered() const { return m_entered; }

    // --- Spaces. The world is the window.
    const Transform& toParentTransform() const;
    Transform toWorldTransform() const;
    Point toWorld(Point local) const { return toWorldTransform().apply(local); }
    Point toLocal(Point world) const;
    Point toLocalFromAnchor(Point world) const;
    Point toParent(Point local) const { return toParentTransform().apply(local); }
    Rect boundingBox() const;  // in the parent

    // --- Time. Only while the node is in the running scene.
    Action* run(Action* action);
    void stopActions();
    void stopActions(int32_t tag);
    Action* findAction(int32_t tag) const;
    void schedule(Callback<void(float)> callback, float interval = 0);
    void unschedule(const Callback<void(float)>& callback);
    void scheduleUpdate();
    void unscheduleUpdate();

    // --- Drawing
    // What the node itself shows, in its own space.
    virtual void draw(const Transform&) {}
    // The node and all below it, given the space of its parent. For nodes that change how their children are
    // drawn.
    virtual void visit(const Transform& parent);
    // Brings the children into drawing order.
    void sortChildren();
    // A touch meets such a node before its own content, so that a drag may begin on anything in it.
    virtual bool isTouchedBeforeContent() const { return false; }

private:
    void cleanUp();
    void forgetTime();

    Point m_position, m_anchor;
    Size m_size;
    float m_scaleX = 1, m_scaleY = 1, m_rotationX = 0, m_rotationY = 0;
    bool m_byCorner = false, m_visible = true, m_entered = false, m_unsorted = false, m_usesTime = false;
    mutable bool m_moved = true;
    mutable Transform m_transform;

    int32_t m_z = 0, m_tag = -1;
    uint64_t m_arrival = 0;
    void* m_userData = nullptr;
    Node* m_parent = nullptr;
    std::vector<Node*> m_children;  // retained
};

}  // namespace engine
