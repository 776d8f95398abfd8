// The scrolling table inside every list box. Only visible items are in the scene; removed ones are stored for
// reuse.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "engine/views/ScrollView.h"

// Where the first item is, in a vertical and in a horizontal list. A chat is filled from its lower edge up.
enum D_TableViewVFillOrder { FillTopDown = 0, FillBottomUp = 1 };
enum D_TableViewHFillOrder { FillLeftRight = 0, FillRightLeft = 1 };

class D_TableView : public engine::ScrollView, public engine::ScrollViewDelegate {
public:
    using Items = std::vector<engine::Ptr<D_Canvas>>;

    D_TableView() = default;
    ~D_TableView() override;
    bool InitWithViewSize(engine::Size size);
    void SetCanvas(D_Canvas* owner) { m_owner = owner; }  // the canvas that contains the table

    // Set the size of all items. The function with two numbers does nothing if the size is already set.
    bool SetItemSize(int width, int height);
    bool SetItemSize(engine::Size size);
    void SetTableViewVFillOrder(D_TableViewVFillOrder order);
    void SetTableViewHFillOrder(D_TableViewHFillOrder order);
    D_TableViewVFillOrder GetVFillOrder() const { return m_verticalOrder; }
    D_TableViewHFillOrder GetHFillOrder() const { return m_horizontalOrder; }
    void SetScrollEnabled(bool on) { m_scrolls = on; }  // whether a finger can scroll the table
    void SetEnabled(bool on);                           // also enables or disables all items

    // For items in sight and out of sight. Handlers are called for each item on every step of scrolling, so
    // repeated calls must do no harm.
    void AppendEvent(int kind, const EventHandler& handler);

    // Adds an empty item at the end, and returns it; null before `SetItemSize`. Scrolls to the first item, or
    // with `toEnd` to the last one.
    D_Canvas* AppendItem(bool toEnd);
    D_Canvas* GetFreeItem();          // adds a removed item again, at the end; null if none is stored
    D_Canvas* RemoveItem(int index);  // returns the item, which is stored for reuse
    void RemoveAllItem();
    D_Canvas* GetItem(int index) const;            // null if no item has this index
    int GetItemIndex(const D_Canvas* item) const;  // -1 if the item isn't in the table
    const Items& items() const { return m_items; }
    const Items& freeItems() const { return m_free; }

    // Scrolls an item to the edge where the list begins.
    void AdjustViewAtIndex(int index, bool animated = false);
    void ReflashOffset(bool toEnd);  // scrolls to the first or the last item
    void reloadData();               // shows all items anew, and so calls their handlers again
    void ReflashFont();
    void releaseTexture();
    void reloadTexture();

    // These only look at single movements: a slow drag counts as a click. D_Control::isTapped looks at the
    // whole touch.
    bool isClicked() const { return m_clicked; }
    bool isMoved() const { return moved_; }
    // True for a finger that moves farther than a tap, in any direction, even if all items are already
    // visible; and for one that has stopped the list while it was gliding. False if scrolling is disabled.
    bool isDraggedBy(const engine::Touch& finger) const override;
    bool isInSight(int index) const { return index >= m_first && index <= m_last; }

    engine::Point minOffset() override;
    engine::Point maxOffset() override;
    void setVisible(bool visible) override;
    void onExit() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchMoved(engine::Touch* touch) override;
    void touchEnded(engine::Touch* touch) override;
    void registerWithTouchDispatcher() override;
    void scrollViewDidScroll(engine::ScrollView* view) override;
    void scrollViewDidZoom(engine::ScrollView*) override {}

protected:
    void backIntoRange() override;

private:
    // Lets a list be rebuilt with one update at its end.
    friend class D_ListBox;
    // Makes the content as large as its items. Then scrolls to the first item, or without `reset` only as far
    // as needed to leave no empty space.
    void _updateContentSize(bool reset = true);
    // Scrolls back if the view is beyond the items. Returns false if that wasn't needed, and not all items
    // fit into the view.
    bool _checkOutCell();
    engine::Point _offsetFromIndex(int index) const;    // the position of an item in the content
    int _indexFromOffset(engine::Point point) const;    // the item at a position; -1 without items
    engine::Point nextView(engine::Point point) const;  // the point a whole view further in the list
    void updateVisible();
    void show(int first, int last);  // adds these items to the scene, and removes the others
    void comeIntoSight(int index);
    void goOutOfSight(D_Canvas* item);
    void callAll(const std::vector<EventHandler>& handlers, D_Canvas* item);
    engine::Ptr<D_Canvas> takeOut(int index);
    void drag(const engine::Touch& finger);
    bool isShown() const;
    bool isLongerThanView() const;
    bool isVertical() const { return direction_ != Across; }

    float m_itemWidth = 0, m_itemHeight = 0;  // 0 until they are set
    Items m_items, m_free;
    bool m_clicked = false, m_enabled = true, m_scrolls = true;
    bool m_wasStopped = false;  // the last touch has stopped the list while it was gliding
    D_TableViewVFillOrder m_verticalOrder = FillTopDown;
    D_TableViewHFillOrder m_horizontalOrder = FillLeftRight;
    engine::Weak<D_Canvas> m_owner;
    engine::Point m_pulled;       // how far the present finger has moved the content
    int m_first = 0, m_last = 0;  // the items in sight
    std::vector<EventHandler> m_inSight, m_outOfSight;
};
