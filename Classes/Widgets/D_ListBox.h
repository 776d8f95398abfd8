// A list of equal items, each a copy of one template. Removed items are reused, so set every control of an
// item after `Append`, and bind its handlers again.
#pragma once

#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_TableView.h"

class D_ListBox : public D_Control {
public:
    // `direction`: the `ScrollView::Direction` in which it scrolls, `Across` or `Down`.
    D_ListBox(float width, float height, int direction = engine::ScrollView::Down);
    ~D_ListBox() override;

    bool SetTemplate(D_Canvas* canvas);  // false if the list already has a template
    D_Canvas* GetTemplate() const { return m_template; }
    // Returns how many cells a row has; on a long phone there can be more. `name` is the pattern of their
    // names, which are numbered from 1: "Item_%d".
    size_t CellsInRow(const char* name) const;

    // Adds an item at the end, and returns it. The item is empty if the layout has no template. Scrolls to
    // the first item, or with `toEnd` to the last one.
    D_Canvas* Append(bool toEnd = false);
    // Replaces all items by `count` new ones. `restore` scrolls to `offset`, which `GetViewOffset` has
    // returned before. False for a negative count.
    bool Build(int count, bool restore = false, engine::Point offset = {});
    void Remove(int index);
    void RemoveAll();
    int Count() const { return int(m_table->items().size()); }
    D_Canvas* Data(int index) const { return m_table->GetItem(index); }  // null if no item has this index
    // Returns the item's index; -1 if it isn't in the list.
    int GetItemPos(const D_Canvas* item) const { return m_table->GetItemIndex(item); }
    const D_TableView::Items& GetItems() const { return m_table->items(); }
    // Removed items, for reuse.
    const D_TableView::Items& GetFreeItems() const { return m_table->freeItems(); }

    // True in an item's click handler, unless the finger has dragged the list. A slow drag counts as a click,
    // too.
    bool IsClicked() const { return m_table->isClicked(); }
    // Whether the finger has dragged the list. A slow drag doesn't count.
    bool IsMoved() const { return m_table->isMoved(); }

    engine::Point GetViewOffset() const;
    // `animated` is ignored.
    void AdjustViewOffset(engine::Point offset, bool animated = false);
    void AdjustViewAtIndex(int index, bool animated = false) { m_table->AdjustViewAtIndex(index, animated); }
    void SetScrollEnabled(bool on) { m_table->SetScrollEnabled(on); }
    // Draws a shade over each edge behind which there are more items.
    void SetShowEdgeShade(bool show);
    bool IsShowEdgeShade() const { return m_showShades; }
    engine::Point ShadeBefore() const;  // how far to scroll so that the first item isn't under the shade
    // Makes a vertical list longer or shorter; the upper edge stays where it is.
    void SetLowerEdge(float y);
    // Centres a row of cards that doesn't fill its list.
    void GatherFew(bool on) { m_gathersFew = on; }
    // If the list has items, shows empty places for those that would still fit into it.
    void ShowPlaces(bool on) { m_showsPlaces = on; }
    virtual void SetViewSize(engine::Size itemSize);  // in spite of its name, sets the size of the items
    int GetDirection() const { return m_direction; }
    D_TableView* table() const { return m_table; }
    void ReflashFont() override;

    void AppendEvent(int kind, const EventHandler& handler) override;
    using D_Control::AppendEvent;
    void SetEnabled(bool enabled) override;
    bool SetCanvas(D_Canvas* canvas) override;
    void setRectTouch(const engine::Rect& rect) override;
    void releaseTexture() override;
    void reloadTexture() override;
    void setVisible(bool visible) override;
    void drawTree(engine::Renderer& renderer) override;

private:
    void needTemplate();  // gives the list an empty template if it has none
    D_Canvas* addItem(bool toEnd);
    void initItem(D_Canvas* item);
    static void _appendSub(D_Canvas* parent, D_Control* original);  // adds a copy of the original
    // Shows all controls of a reused item again, without their handlers.
    static void _resetSub(D_Canvas* canvas, D_Canvas* original);
    void updateTextures(D_Canvas* item);
    void arrangeRows();  // called after each change of the items
    void gather();       // see `GatherFew`
    void showPlaces();   // see `ShowPlaces`
    void addPlace(int row, const engine::Rect& ground);
    void placeShades();
    void updateShades();

    engine::Ptr<D_Canvas> m_template;
    engine::Ptr<D_Canvas> m_inner;  // contains the table and the empty places
    engine::Ptr<D_TableView> m_table;
    // The shades over the left and the right edge, or over the upper and the lower one.
    std::vector<engine::Ptr<D_Image>> m_shades;
    std::vector<engine::Rect> m_grounds;           // areas of the cards in a row
    std::vector<engine::Ptr<D_Control>> m_places;  // empty places behind all rows that fit
    int m_direction;
    bool m_showShades = true, m_gathersFew = false, m_showsPlaces = false;
};

// Gives a list without a template an empty one, so that screens can still fill its items.
void prepareStandIn(D_ListBox* list);
