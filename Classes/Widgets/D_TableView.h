// The scrolling table inside every list box. Only visible items are in the scene; removed ones are stored for
// reuse.
#pragma once

#include "Classes/Widgets/D_Canvas.h"
#include "engine/views/ScrollView.h"

enum D_TableViewVFillOrder { FillTopDown = 0, FillBottomUp = 1 };
enum D_TableViewHFillOrder { FillLeftRight = 0, FillRightLeft = 1 };

class D_TableView : public engine::ScrollView, public engine::ScrollViewDelegate {
public:
    using Items = std::vector<engine::Ptr<D_Canvas>>;

    D_TableView() = default;
    ~D_TableView() override;
    bool InitWithViewSize(engine::Size size);
    void SetCanvas(D_Canvas* owner) { m_owner = owner; }

    // Set the size of all items. The function with two numbers does nothing if the size is already set.
    bool SetItemSize(int width, int height);
    bool SetItemSize(engine::Size size);
    void SetTableViewVFillOrder(D_TableViewVFillOrder order);
    void SetTableViewHFillOrder(D_TableViewHFillOrder order);
    D_TableViewVFillOrder GetVFillOrder() const { return m_vertical; }
    D_TableViewHFillOrder GetHFillOrder() const { return m_horizontal; }
    void SetScrollEnabled(bool on) { m_scrolls = on; }
    void SetEnabled(bool on);

    // For items in sight and out of sight. Handlers are called for each item on every step of scrolling, so
    // repeated calls must do no harm.
    void AppendEvent(int kind, const EventHandler& handler);

    D_Canvas* AppendItem(bool toEnd);
    D_Canvas* GetFreeItem();          // adds a removed item again, at the end; null if none is stored
    D_Canvas* RemoveItem(int index);  // returns the item, which is stored for reuse
    void RemoveAllItem();
    D_Canvas* GetItem(int index) const;
    int GetItemIndex(const D_Canvas* item) const;
    const Items& items() const { return m_items; }
    const Items& freeItems() const { return m_free; }

    void AdjustViewAtIndex(int index, bool animated);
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
    void _updateContentSize(bool reset);
    bool _checkOutCell();
    engine::Point _offsetFromIndex(int index) const;
    int _indexFromOffset(engine::Point point) const;
    void updateVisible();
    void show(int first, int last);
    void comeIntoSight(int index);
    void goOutOfSight(D_Canvas* item);
    void callAll(const std::vector<EventHandler>& handlers, D_Canvas* item);
    engine::Ptr<D_Canvas> takeOut(int index);
    bool isShown() const;
    bool isLongerThanView() const;
    bool vertical() const { return direction_ != Across; }

    float m_width = 0, m_height = 0;  // size of an item
    Items m_items, m_free;
    bool m_clicked = false, m_enabled = true, m_scrolls = true, m_wasStopped = false;
    D_TableViewVFillOrder m_vertical = FillTopDown;
    D_TableViewHFillOrder m_horizontal = FillLeftRight;
    engine::Weak<D_Canvas> m_owner;
    engine::Point m_pulled;  // how far the present finger has moved the content
    int m_first = 0, m_last = 0;
    std::vector<EventHandler> m_inSight, m_outOfSight;
};
