// The bag's small window that asks how many pieces of an item to sell, use or open.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/Widgets/D_Canvas.h"

class BaseFrame;
class D_Control;
class D_ListBox;

class AmountPop {
public:
    // `list`: the bag's items, which take no touches while the small window is open.
    void init(BaseFrame* bag, D_ListBox* list);
    // These open the window for an item that the player has. `sell` does nothing if no piece can be sold now.
    void sell(uint16_t item);
    void use(uint16_t item);
    void openGifts(uint16_t item);
    void hide() { setShown(false); }
    bool isShown() const { return m_pop->isVisible(); }

private:
    enum Mode { Sell, Use, Open };
    void show(Mode mode, uint16_t item);
    void setShown(bool shown);
    void showCount();
    void confirm();          // sells or uses the chosen number
    int mostToOpen() const;  // how many parcels can be opened at once
    void openOne();
    void openMany();  // opens all parcels, batch after batch

    D_Canvas* m_pop = nullptr;     // the small window
    D_Control* m_shade = nullptr;  // between the small window and the bag
    D_ListBox* m_list = nullptr;   // the bag's items
    CountStepper m_stepper;
    Mode m_mode = Sell;
    uint16_t m_item = 0;
    int m_perPiece = 0;  // how much of a resource one piece gives; 0: it gives something else
};
