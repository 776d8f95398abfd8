// The bag's small window that asks how many pieces of an item to sell, use or open.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/CountStepper.h"

class BaseFrame;
class D_Label;

class AmountPop {
public:
    void init(BaseFrame* bag, D_Canvas* pop, std::function<void(bool shown)> shows);
    void sell(uint16_t item);
    void use(uint16_t item);
    void openGifts(uint16_t item);
    void hide() { m_shows(false); }

private:
    enum Mode { Sell, Use, Open };
    void show(Mode mode, uint16_t item, uint32_t title, uint32_t button);
    void changed();
    void confirm();
    int mostToOpen() const;  // how many pieces can be opened at once
    void openOne();
    void openMany();

    D_Canvas* m_pop = nullptr;
    std::function<void(bool)> m_shows;
    CountStepper m_stepper;
    Mode m_mode = Sell;
    uint16_t m_item = 0;
    int m_perPiece = 0;  // how much of a resource one piece gives; 0: it gives something else
};
