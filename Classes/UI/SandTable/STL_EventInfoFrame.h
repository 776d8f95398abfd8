// A find on the Sand Table, and the key that opens it.
#pragma once

#include "Classes/UI/Base/FormBase.h"

struct T_STL_Event;

class STL_EventInfoFrame : public FormBase {
public:
    STL_EventInfoFrame() : FormBase("STL_EventInfo.xml") {}
    static STL_EventInfoFrame* Instance() { return single<STL_EventInfoFrame>(); }

    // Does nothing if there is no find in the cell. `target.id` is the cell.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    const T_STL_Event* event() const;  // the find in `m_cell`; null: there is none now
    void unlock();                     // uses the key, or tells the player that he has none

    int m_cell = 0;
};
